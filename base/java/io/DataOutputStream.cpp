/*
 * Writes a text behind its byte count, after checking that the count fits into 16 bits.
 */
#include "base/java/io/DataOutputStream.h"

#include "base/common/cfg/Config.h"

namespace tarnwick::java::io {

void DataOutputStream::WriteUTF(const String& str) {
    if (str.IsNull()) ThrowNullReference();
    if (velto::common::cfg::Config::SAVEDATA_LOCALIZE) StreamUtil::WriteTranslate(str);
    const std::string utf8 = str.ToUtf8();
    // Bytes count here, not characters: 30,000 characters of three bytes each make 90,000 and are
    // refused.
    if (utf8.size() > UINT16_MAX) {
        throw ArgumentException(u"a text of " + String::Of(uint64_t{utf8.size()}) + u" bytes");
    }
    WriteShort(static_cast<int32_t>(utf8.size()));
    target_.Write(std::span(reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size()));
}

}  // namespace tarnwick::java::io
