/*
 * Gives a colour its text form, its stream form and its type record. The stream carries the packed
 * word as a single int, so all four channels travel together.
 */
#include "base/teskel/type/Color.h"

#include "base/TypeInfo.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::type {

// Alpha is written first, though the constructor takes it last.
String Color::ToString() const {
    return u"ARGB(" + String::Of(A()) + u"," + String::Of(R()) + u"," + String::Of(G()) + u"," +
           String::Of(B()) + u")";
}

void Color::Serialize(java::io::OutputStream& stream) const {
    util::StreamUtil::WriteInt(stream, color_);
}

void Color::Deserialize(java::io::InputStream& stream) {
    color_ = util::StreamUtil::ReadInt(stream);
}

const TypeInfo& Color::Type() {
    static const TypeInfo type = TypeInfo::Struct<Color>(u"velto.teskel.type.Color");
    return type;
}

}  // namespace tarnwick::velto::teskel::type
