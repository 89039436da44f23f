// Packs bits into bytes, the first into the lowest bit: maps store which cells a player owns this way.
#pragma once

#include "base/teskel/io/ByteListOutputStream.h"

namespace tarnwick::velto::teskel::io {

class BitArrayOutputStream {
public:
    void Write(int32_t b) {  // the lowest bit
        buf_ = static_cast<uint8_t>(buf_ | (b & 1) << len_);
        if (++len_ == 8) FinishByte();
    }

    // The byte being filled always comes last, even when it has no bit yet, and each call adds another one:
    // stored maps have that byte too.
    Bytes ToByteArray() {
        FinishByte();
        return blos_.ToByteArray();
    }
    Bytes ToByteArray(int32_t index, int32_t length, const Bytes& dst = nullptr) {
        FinishByte();
        return blos_.ToByteArray(index, length, dst);
    }

    int32_t Size() const { return blos_.Size(); }  // whole bytes
    void Reset() { blos_.Reset(); }                // keeps the byte being filled
    void Flush() {}
    void Close() { blos_.Close(); }

private:
    void FinishByte() {
        blos_.Write(buf_);
        buf_ = 0;
        len_ = 0;
    }

    ByteListOutputStream blos_;
    uint8_t buf_ = 0;
    int32_t len_ = 0;  // bits in it
};

}  // namespace tarnwick::velto::teskel::io
