#include "base/java/io/InputStream.h"

#include <cstring>

#include "base/java/io/WrappedSystemStream.h"

namespace tarnwick::java::io {

InputStream::InputStream(std::shared_ptr<SystemStream> wrapped) : wrapped_(std::move(wrapped)) {
    if (const auto* adapter = dynamic_cast<const WrappedSystemStream*>(wrapped_.get())) {
        adapted_ = adapter->InputStream();
    }
}

int32_t InputStream::Read(std::span<uint8_t> to) {
    if (to.empty()) return -1;
    const size_t count = std::min(to.size(), static_cast<size_t>(end_ - next_));
    if (count == 0) return ReadBlock(to);
    std::memcpy(to.data(), next_, count);
    next_ += count;
    return static_cast<int32_t>(count);
}

int32_t InputStream::Read(const Bytes& to, int32_t offset, int32_t length) {
    const std::span<uint8_t> bytes = to.Span();
    if (offset < 0 || length < 0 || length > to.Length() - offset) {
        throw ArgumentOutOfRangeException(u"bytes " + String::Of(offset) + u" + " + String::Of(length) +
                                          u" of " + String::Of(to.Length()));
    }
    return Read(bytes.subspan(static_cast<size_t>(offset), static_cast<size_t>(length)));
}

int32_t InputStream::ReadOne() {
    uint8_t byte = 0;
    return ReadBlock({&byte, 1}) == 1 ? byte : -1;
}

int32_t InputStream::ReadBlock(std::span<uint8_t> to) {
    if (adapted_) return adapted_->Read(to);
    if (!wrapped_) throw NotImplementedException();
    const int32_t count = wrapped_->Read(to);
    return count > 0 ? count : -1;
}

int64_t InputStream::Skip(int64_t count) {
    if (adapted_) return adapted_->Skip(count);
    int64_t skipped = 0;
    uint8_t scratch[1024];
    while (skipped < count) {
        const auto step = static_cast<size_t>(std::min<int64_t>(count - skipped, sizeof scratch));
        const int32_t came = Read(std::span(scratch, step));
        if (came < 0) break;
        skipped += came;
    }
    return skipped;
}

int32_t InputStream::Available() {
    return adapted_ ? adapted_->Available() : 0;
}

void InputStream::Mark(int32_t readLimit) {
    if (adapted_) {
        adapted_->Mark(readLimit);
    } else if (wrapped_) {
        mark_ = wrapped_->Position();
    }
}

void InputStream::Reset() {
    if (adapted_) {
        adapted_->Reset();
    } else if (wrapped_) {
        wrapped_->SetPosition(mark_);
    } else {
        throw IOException();
    }
}

bool InputStream::MarkSupported() {
    return adapted_ ? adapted_->MarkSupported() : CanSeek();
}

bool InputStream::CanSeek() {
    return wrapped_ && wrapped_->CanSeek();
}

int64_t InputStream::Position() {
    if (!wrapped_) throw NotSupportedException(u"the stream has no position");
    return wrapped_->Position();
}

void InputStream::SetPosition(int64_t position) {
    if (!wrapped_) throw NotSupportedException(u"the stream has no position");
    wrapped_->SetPosition(position);
}

void InputStream::Close() {
    if (wrapped_) wrapped_->Close();
}

void InputStream::PushVersion(int32_t version) {
    versionStack_.push_back(version);
    version_ = version;
}

void InputStream::PopVersion() {
    if (versionStack_.empty()) return;
    versionStack_.pop_back();
    version_ = versionStack_.empty() ? 0 : versionStack_.back();
}

std::shared_ptr<SystemStream> InputStream::GetWrappedStream() {
    return std::make_shared<WrappedSystemStream>(*this);
}

}  // namespace tarnwick::java::io
