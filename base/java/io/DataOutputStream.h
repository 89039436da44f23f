// Numbers and texts written to another stream, most significant byte first. The other stream must outlive it.
#pragma once

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::java::io {

class DataOutputStream : public OutputStream {
    using StreamUtil = velto::teskel::util::StreamUtil;

public:
    explicit DataOutputStream(OutputStream& stream) : target_(stream) {}

    void WriteBoolean(bool v) { StreamUtil::WriteBoolean(target_, v); }
    void WriteByte(int32_t v) { StreamUtil::WriteByte(target_, v); }
    void WriteChar(int32_t v) { StreamUtil::WriteShort(target_, v); }
    void WriteShort(int32_t v) { StreamUtil::WriteShort(target_, v); }
    void WriteUnsignedShort(int32_t v) { StreamUtil::WriteShort(target_, v); }
    void WriteInt(int32_t v) { StreamUtil::WriteInt(target_, v); }
    void WriteLong(int64_t v) { StreamUtil::WriteLong(target_, v); }
    void WriteFloat(float v) { StreamUtil::WriteFloat(target_, v); }
    void WriteDouble(double v) { StreamUtil::WriteDouble(target_, v); }
    // A 16-bit count of bytes, then the text in UTF-8. A text that needs more than 65,535 bytes is an error.
    void WriteUTF(const String& str);

    void Flush() override { target_.Flush(); }
    void Close() override { target_.Close(); }

protected:
    void WriteBlock(std::span<const uint8_t> bytes) override { target_.Write(bytes); }

private:
    OutputStream& target_;
};

}  // namespace tarnwick::java::io
