#include "base/java/io/OutputStream.h"

#include <cstring>

#include "base/java/io/WrappedSystemStream.h"

namespace tarnwick::java::io {

OutputStream::OutputStream(std::shared_ptr<SystemStream> wrapped) : wrapped_(std::move(wrapped)) {
    if (const auto* adapter = dynamic_cast<const WrappedSystemStream*>(wrapped_.get())) {
        adapted_ = adapter->OutputStream();
    }
}

void OutputStream::Write(std::span<const uint8_t> bytes) {
    if (bytes.empty()) return;
    if (uint8_t* room = Put(bytes.size())) {
        std::memcpy(room, bytes.data(), bytes.size());
    } else {
        WriteBlock(bytes);
    }
}

void OutputStream::Write(const Bytes& bytes, int32_t offset, int32_t length) {
    const std::span<uint8_t> all = bytes.Span();
    if (offset < 0 || length < 0 || length > bytes.Length() - offset) {
        throw ArgumentOutOfRangeException(u"bytes " + String::Of(offset) + u" + " + String::Of(length) +
                                          u" of " + String::Of(bytes.Length()));
    }
    Write(std::span<const uint8_t>(all.subspan(static_cast<size_t>(offset), static_cast<size_t>(length))));
}

void OutputStream::WriteBlock(std::span<const uint8_t> bytes) {
    if (adapted_) {
        adapted_->Write(bytes);
    } else if (wrapped_) {
        wrapped_->Write(bytes);
    } else {
        throw NotImplementedException();
    }
}

void OutputStream::Flush() {
    if (wrapped_) wrapped_->Flush();
}

void OutputStream::Close() {
    if (wrapped_) wrapped_->Close();
}

std::shared_ptr<SystemStream> OutputStream::GetWrappedStream() {
    return std::make_shared<WrappedSystemStream>(*this);
}

}  // namespace tarnwick::java::io
