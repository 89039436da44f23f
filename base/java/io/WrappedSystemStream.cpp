/*
 * Passes the calls of a machine stream on to a library stream and counts the bytes that go
 * through. Each constructor sets just one of ist_ and ost_, so an adapter either reads or writes,
 * and the other direction throws. The count serves as the position unless there is an input stream
 * that can seek and tell its own.
 */
#include "base/java/io/WrappedSystemStream.h"

namespace tarnwick::java::io {

int32_t WrappedSystemStream::Read(std::span<uint8_t> to) {
    if (!ist_) throw NotSupportedException(u"the stream can't be read");
    // The library reports the end as -1 and the machine as 0; without the max, the count would
    // also drop by one there.
    const int32_t count = std::max(0, ist_->Read(to));
    position_ += count;
    return count;
}

void WrappedSystemStream::Write(std::span<const uint8_t> from) {
    if (!ost_) throw NotSupportedException(u"the stream can't be written");
    ost_->Write(from);
    position_ += static_cast<int32_t>(from.size());
}

// Does nothing over an input stream.
void WrappedSystemStream::Flush() {
    if (ost_) ost_->Flush();
}

void WrappedSystemStream::Close() {
    if (ist_) ist_->Close();
    if (ost_) ost_->Close();
}

int64_t WrappedSystemStream::Position() const {
    return ist_ && ist_->CanSeek() ? ist_->Position() : position_;
}

void WrappedSystemStream::SetPosition(int64_t position) {
    if (position == position_) return;
    if (position == markedPosition_ && ist_) {
        ist_->Reset();
    } else if (ist_ && ist_->CanSeek()) {
        ist_->SetPosition(position);
    } else {
        throw NotSupportedException(u"the stream can't go to another position");
    }
}

int64_t WrappedSystemStream::Length() const {
    throw NotSupportedException(u"the stream's length is unknown");
}

void WrappedSystemStream::SetLength(int64_t) {
    throw NotSupportedException(u"the stream's length can't be set");
}

int64_t WrappedSystemStream::Seek(int64_t offset, SeekOrigin origin) {
    switch (origin) {
        case SeekOrigin::Begin:
            SetPosition(offset);
            break;
        case SeekOrigin::Current:
            SetPosition(Position() + offset);
            break;
        case SeekOrigin::End:
            // This origin ends in an exception, because Length throws for input and output alike.
            SetPosition(Length() + offset);
            break;
    }
    return Position();
}

void WrappedSystemStream::OnMark(int32_t readLimit) {
    markedPosition_ = position_;
    if (ist_) ist_->Mark(readLimit);
}

}  // namespace tarnwick::java::io
