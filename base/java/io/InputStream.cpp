/*
 * Serves reads from the window first and asks ReadBlock only once the window is empty. ReadFully
 * and Skip are loops over Read, which may give less than was asked for. Versions of nested blocks
 * lie on a stack, so that leaving a block brings back the one around it.
 */
#include "base/java/io/InputStream.h"

namespace tarnwick::java::io {

void ThrowEndOfData(size_t requested, size_t read) {
    throw EOFException(u"request[" + String::Of(uint64_t{requested}) + u"] read[" +
                       String::Of(uint64_t{read}) + u"]");
}

int32_t InputStream::Read(std::span<uint8_t> to) {
    // ReadBlock must get room for at least one byte, so an empty request ends here.
    if (to.empty()) return -1;
    const size_t count = std::min(to.size(), static_cast<size_t>(end_ - next_));
    // With 3 bytes left, a request for 8 returns 3; only the next one gets here.
    if (count == 0) return ReadBlock(to);
    std::memcpy(to.data(), next_, count);
    next_ += count;
    return static_cast<int32_t>(count);
}

int32_t InputStream::Read(const Bytes& to, int32_t offset, int32_t length) {
    return Read(to.Span(offset, length));
}

void InputStream::ReadFully(std::span<uint8_t> to) {
    size_t read = 0;
    while (read < to.size()) {
        const int32_t count = Read(to.subspan(read));
        if (count < 0) ThrowEndOfData(to.size(), read);
        read += static_cast<size_t>(count);
    }
}

int32_t InputStream::ReadOne() {
    uint8_t byte = 0;
    return ReadBlock({&byte, 1}) == 1 ? byte : -1;
}

int32_t InputStream::ReadBlock(std::span<uint8_t>) {
    throw NotImplementedException(u"the stream has no source");
}

int64_t InputStream::Skip(int64_t count) {
    int64_t skipped = 0;
    uint8_t scratch[1024];
    while (skipped < count) {
        // From memory, skipping 2,500 bytes takes steps of 1,024, 1,024 and 452.
        const auto step = static_cast<size_t>(std::min<int64_t>(count - skipped, sizeof scratch));
        const int32_t came = Read(std::span(scratch, step));
        if (came < 0) break;
        skipped += came;
    }
    return skipped;
}

void InputStream::Mark(int32_t) {}

void InputStream::Reset() {
    throw IOException();
}

int64_t InputStream::Position() {
    throw NotSupportedException(u"the stream has no position");
}

void InputStream::SetPosition(int64_t) {
    throw NotSupportedException(u"the stream has no position");
}

void InputStream::PushVersion(int32_t version) {
    versionStack_.push_back(version);
    version_ = version;
}

void InputStream::PopVersion() {
    if (versionStack_.empty()) return;
    versionStack_.pop_back();
    // The stack doesn't know of SetVersion, so a version set that way is lost here.
    version_ = versionStack_.empty() ? 0 : versionStack_.back();
}

}  // namespace tarnwick::java::io
