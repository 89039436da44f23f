/*
 * Joins library streams and machine streams in both directions. Wrap puts an adapter without a
 * window over a machine stream, so reads and writes pass straight through; GetWrappedStream does
 * the opposite and lends the library stream to a new WrappedSystemStream. The two sides report the
 * end of the data differently, 0 for the machine and -1 for the library, and the adapters
 * translate.
 */
#include "base/java/io/SystemStream.h"

#include "base/java/io/DataInputStream.h"

namespace tarnwick::java::io {

namespace {

class SystemInputStream : public InputStream {
public:
    explicit SystemInputStream(std::shared_ptr<SystemStream> source) : source_(std::move(source)) {}

    void Mark(int32_t) override { mark_ = source_->Position(); }
    // Before the first Mark this goes to position 0.
    void Reset() override { source_->SetPosition(mark_); }
    bool CanSeek() override { return source_->CanSeek(); }
    int64_t Position() override { return source_->Position(); }
    void SetPosition(int64_t position) override { source_->SetPosition(position); }
    void Close() override { source_->Close(); }

protected:
    int32_t ReadBlock(std::span<uint8_t> to) override {
        // next_ and end_ stay null in this class, so nothing is read ahead and the source's
        // position is also the reader's.
        const int32_t count = source_->Read(to);
        return count > 0 ? count : -1;
    }

private:
    std::shared_ptr<SystemStream> source_;
    int64_t mark_ = 0;
};

class SystemOutputStream : public OutputStream {
public:
    explicit SystemOutputStream(std::shared_ptr<SystemStream> target) : target_(std::move(target)) {}

    void Flush() override { target_->Flush(); }
    void Close() override { target_->Close(); }

protected:
    void WriteBlock(std::span<const uint8_t> bytes) override { target_->Write(bytes); }

private:
    std::shared_ptr<SystemStream> target_;
};

}  // namespace

// If the stream wraps a library stream, that one is read directly: only it knows what is available.
std::unique_ptr<InputStream> InputStream::Wrap(std::shared_ptr<SystemStream> stream) {
    const auto* adapter = dynamic_cast<const WrappedSystemStream*>(stream.get());
    // The new stream refers to the library stream itself, so it can outlive the adapter but not
    // the library stream. Bytes read this way don't move the adapter's position_. An adapter over
    // an output stream has no InputStream() and goes on to the next line.
    if (adapter && adapter->InputStream()) return std::make_unique<DataInputStream>(*adapter->InputStream());
    return std::make_unique<SystemInputStream>(std::move(stream));
}

std::unique_ptr<OutputStream> OutputStream::Wrap(std::shared_ptr<SystemStream> stream) {
    return std::make_unique<SystemOutputStream>(std::move(stream));
}

std::shared_ptr<SystemStream> InputStream::GetWrappedStream() {
    return std::make_shared<WrappedSystemStream>(*this);
}

std::shared_ptr<SystemStream> OutputStream::GetWrappedStream() {
    return std::make_shared<WrappedSystemStream>(*this);
}

// ---- WrappedSystemStream

int32_t WrappedSystemStream::Read(std::span<uint8_t> to) {
    if (!ist_) throw NotSupportedException(u"the stream can't be read");
    const int32_t count = std::max(0, ist_->Read(to));
    position_ += count;
    return count;
}

void WrappedSystemStream::Write(std::span<const uint8_t> from) {
    if (!ost_) throw NotSupportedException(u"the stream can't be written");
    ost_->Write(from);
    position_ += static_cast<int32_t>(from.size());
}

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
    // Staying put is allowed even for a stream that can neither seek nor be reset.
    if (position == Position()) return;
    if (ist_ && ist_->CanSeek()) {
        ist_->SetPosition(position);
    } else if (ist_ && position == markedPosition_) {
        // With a mark at 100 and 140 bytes read, a stream that can't seek gets back to 100 through
        // Reset, while 120 throws.
        ist_->Reset();
        position_ = markedPosition_;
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
            // Length throws, so seeking from the end does too.
            SetPosition(Length() + offset);
            break;
    }
    return Position();
}

void WrappedSystemStream::OnMark(int32_t readLimit) {
    // The mark is kept in bytes counted here, the measure SetPosition compares for streams that
    // can't seek.
    markedPosition_ = position_;
    if (ist_) ist_->Mark(readLimit);
}

}  // namespace tarnwick::java::io
