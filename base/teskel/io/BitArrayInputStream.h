// Reads the bits that BitArrayOutputStream packed.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::io {

class BitArrayInputStream {
public:
    explicit BitArrayInputStream(Bytes buf, int32_t offset = 0) : buf_(std::move(buf)), index_(offset) {}

    // The next bit, or -1 at the end.
    int32_t Read() {
        if (index_ >= buf_.Length()) return -1;
        const int32_t bit = buf_[index_] >> bit_ & 1;
        bit_ = (bit_ + 1) % 8;
        if (bit_ == 0) index_++;
        return bit;
    }
    int64_t Skip(int64_t n) {  // how many bits were there to skip
        int64_t skipped = 0;
        while (skipped < n && Read() >= 0)
            skipped++;
        return skipped;
    }
    void Close() { buf_ = nullptr; }  // reading is an error afterwards

private:
    Bytes buf_;
    int32_t index_;
    int32_t bit_ = 0;  // the next one in the current byte
};

}  // namespace tarnwick::velto::teskel::io
