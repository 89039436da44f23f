/*
 * Keeps written bytes in a deque of fixed chunks and remembers the place of the next byte as a
 * chunk number and a pointer into that chunk. WriteBlock fills the open chunk and moves on to the
 * next, Size derives the count from the same two values, and ToByteArray copies out by index.
 */
#include "base/teskel/io/ByteListOutputStream.h"

namespace tarnwick::velto::teskel::io {

ByteListOutputStream::ByteListOutputStream(int32_t size) {
    if (size < 1) throw ArgumentOutOfRangeException(u"chunks for " + String::Of(size) + u" bytes");
    // Rounds up to whole chunks: 256 bytes need 1, 257 need 2.
    list_.resize((static_cast<size_t>(size) + BUFFER_SIZE - 1) / BUFFER_SIZE);
    Open(0);
}

int32_t ByteListOutputStream::Size() const {
    if (list_.empty()) return 0;
    // Full chunks before the open one, plus the way into it: chunk 2 with 10 bytes gives 522.
    return static_cast<int32_t>(clst_ * BUFFER_SIZE + static_cast<size_t>(next_ - list_[clst_].data()));
}

// The pointers stay valid while the list grows, because a deque doesn't move its elements when one
// is added at the end.
void ByteListOutputStream::Open(size_t chunk) {
    clst_ = chunk;
    next_ = list_[chunk].data();
    end_ = next_ + BUFFER_SIZE;
}

void ByteListOutputStream::WriteBlock(std::span<const uint8_t> bytes) {
    if (list_.empty()) throw InvalidOperationException(u"the stream is closed");
    while (!bytes.empty()) {
        // A full chunk is left only when another byte comes. Chunks made in advance are used
        // before new ones are added.
        if (next_ == end_) {
            if (clst_ + 1 == list_.size()) list_.emplace_back();
            Open(clst_ + 1);
        }
        const size_t part = std::min(bytes.size(), static_cast<size_t>(end_ - next_));
        next_ = std::copy_n(bytes.begin(), part, next_);
        bytes = bytes.subspan(part);
    }
}

Bytes ByteListOutputStream::ToByteArray(int32_t index, int32_t length, Bytes dst) const {
    if (index < 0) throw ArgumentOutOfRangeException(u"byte " + String::Of(index));
    if (dst.IsNull()) dst = Bytes(length);
    auto at = static_cast<size_t>(index);
    for (uint8_t& byte : dst.Span(0, length)) {
        // Beyond the last chunk the rest of `dst` stays as it was.
        if (at / BUFFER_SIZE >= list_.size()) break;
        byte = list_[at / BUFFER_SIZE][at % BUFFER_SIZE];
        at++;
    }
    return dst;
}

void ByteListOutputStream::Reset() {
    if (list_.empty()) return;
    list_.resize(1);
    Open(0);
}

void ByteListOutputStream::Close() {
    list_.clear();
    next_ = end_ = nullptr;
}

}  // namespace tarnwick::velto::teskel::io
