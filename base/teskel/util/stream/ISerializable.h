// Classes that write themselves into records and read themselves back, field by field in the same order, with
// the operations of StreamUtil.
#pragma once

#include "base/String.h"

namespace tarnwick {

namespace java::io {
class InputStream;
class OutputStream;
}  // namespace java::io

namespace velto::teskel::util {

class ISerializable {
public:
    virtual ~ISerializable() = default;
    virtual void Serialize(java::io::OutputStream& stream) const = 0;
    virtual void Deserialize(java::io::InputStream& stream) = 0;
};

// Classes that travel as one text: scripts, formulas and other cells of the content tables.
class ITextSerializable {
public:
    virtual ~ITextSerializable() = default;
    virtual String Pack() const = 0;
    virtual void UnPack(const String& text) = 0;
};

}  // namespace velto::teskel::util
}  // namespace tarnwick
