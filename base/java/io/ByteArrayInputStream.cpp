#include "base/java/io/ByteArrayInputStream.h"

namespace tarnwick::java::io {

ByteArrayInputStream::ByteArrayInputStream(std::span<const uint8_t> data)
    : begin_(data.data()), mark_(data.data()) {
    next_ = begin_;
    end_ = begin_ + data.size();
}

ByteArrayInputStream::ByteArrayInputStream(Bytes data)
    : ByteArrayInputStream(std::span<const uint8_t>(data.Span())) {
    data_ = std::move(data);
}

ByteArrayInputStream::ByteArrayInputStream(Bytes data, int32_t offset, int32_t length)
    : ByteArrayInputStream(std::move(data)) {
    if (offset < 0 || length < 0 || length > data_.Length() - offset) {
        throw ArgumentOutOfRangeException(u"bytes " + String::Of(offset) + u" + " + String::Of(length) +
                                          u" of " + String::Of(data_.Length()));
    }
    begin_ = mark_ = next_ = begin_ + offset;
    end_ = begin_ + length;
}

void ByteArrayInputStream::SetPosition(int64_t position) {
    if (position < 0) throw ArgumentOutOfRangeException(u"position " + String::Of(position));
    next_ = begin_ + std::min<int64_t>(position, end_ - begin_);
}

void ByteArrayInputStream::Close() {
    begin_ = mark_ = next_ = end_ = nullptr;
    data_ = nullptr;
}

}  // namespace tarnwick::java::io
