/*
 * Reads a text by its byte count and, when SAVEDATA_LOCALIZE is set, returns what
 * StreamUtil::ReadTranslate makes of it.
 */
#include "base/java/io/DataInputStream.h"

#include "base/common/cfg/Config.h"

namespace tarnwick::java::io {

String DataInputStream::ReadUTF() {
    const Bytes bytes = StreamUtil::Read(source_, ReadUnsignedShort());
    const auto text = String::FromUtf8({reinterpret_cast<const char*>(bytes.begin()), bytes.Span().size()});
    return velto::common::cfg::Config::SAVEDATA_LOCALIZE ? StreamUtil::ReadTranslate(text) : text;
}

}  // namespace tarnwick::java::io
