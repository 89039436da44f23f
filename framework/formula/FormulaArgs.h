// What an evaluation carries along for the hooks of the properties. The game derives a class with fields of
// its own and registers its type, for a script that waits takes its arguments into the save.
#pragma once

#include "base/Ref.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick::velto::framework::formula {

class FormulaArgs : public Object, public teskel::util::ISerializable {
public:
    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

protected:
    virtual void OnSerialize(java::io::OutputStream& /*stream*/) const {}
    virtual void OnDeserialize(java::io::InputStream& /*stream*/) {}
};

}  // namespace tarnwick::velto::framework::formula
