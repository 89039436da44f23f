// What belongs to an evaluation, for the functions behind the properties. The game derives a class with its
// own fields and registers its type, because the arguments of a waiting script are saved.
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
