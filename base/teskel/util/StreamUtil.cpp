/*
 * Moves blocks and texts between streams and memory, with a length in front where the caller asks
 * for one. ReadString and WriteString rest on the same block form, so null and empty stay
 * different on the way out and back. Reads of a known size end in ReadUpTo or in bytes taken
 * straight from the stream.
 */
#include "base/teskel/util/StreamUtil.h"

namespace tarnwick::velto::teskel::util {

using java::io::EOFException;

namespace {

// A length from damaged data must not take more memory than the data that follow it.
constexpr size_t kFirstStep = 64 * 1024;

[[noreturn]] void ThrowEndOfData(size_t requested, size_t read) {
    throw EOFException(u"request[" + String::Of(uint64_t{requested}) + u"] read[" +
                       String::Of(uint64_t{read}) + u"]");
}

// Fills `to` as far as the data reach and returns how far that is.
size_t ReadUpTo(java::io::InputStream& stream, std::span<uint8_t> to) {
    size_t read = 0;
    // A stream may give less than was asked for, so one read isn't enough; a negative count is the
    // end.
    while (read < to.size()) {
        const int32_t count = stream.Read(to.subspan(read));
        if (count < 0) break;
        read += static_cast<size_t>(count);
    }
    return read;
}

}  // namespace

void StreamUtil::ReadFully(InputStream& stream, std::span<uint8_t> to) {
    const size_t read = ReadUpTo(stream, to);
    if (read < to.size()) ThrowEndOfData(to.size(), read);
}

Bytes StreamUtil::Read(InputStream& stream, int32_t size) {
    if (size == -1) return nullptr;
    if (size < 0) throw OverflowException(u"block of " + String::Of(size) + u" bytes");
    const auto total = static_cast<size_t>(size);
    // Take gives null when the stream can't hand out the bytes directly; then they are collected
    // below.
    if (const uint8_t* bytes = stream.Take(total)) return Bytes::Of(std::span(bytes, total));
    std::vector<uint8_t> collected;
    while (collected.size() < total) {
        const size_t before = collected.size();
        // The buffer doubles only after it was filled. For 200000 bytes it grows to 65536, 131072
        // and 200000; a false length of two billion before a few bytes fails at the first step.
        collected.resize(std::min(total, std::max(kFirstStep, 2 * before)));
        const size_t read = ReadUpTo(stream, std::span(collected).subspan(before));
        if (before + read < collected.size()) ThrowEndOfData(total, before + read);
    }
    return Bytes::Of(std::span<const uint8_t>(collected));
}

Bytes StreamUtil::Read(InputStream& stream, const Bytes& buffer, int32_t size) {
    if (size == -1) return nullptr;
    // Checked before anything is read, so a bad size leaves the stream where it was.
    if (size < 0 || size > buffer.Length()) {
        throw ArgumentOutOfRangeException(String::Of(size) + u" bytes into " + String::Of(buffer.Length()));
    }
    ReadFully(stream, buffer.Span().first(static_cast<size_t>(size)));
    return buffer;
}

Bytes StreamUtil::Read(InputStream& stream, bool size) {
    // ReadInt gives an int32_t, which picks the overload with an exact size. A bool picks this
    // one, so the argument's type decides what is read.
    if (size) return Read(stream, ReadInt(stream));
    std::vector<uint8_t> all;
    uint8_t part[1024];
    for (int32_t count; (count = stream.Read(part)) >= 0;)
        all.insert(all.end(), part, part + count);
    return Bytes::Of(std::span<const uint8_t>(all));
}

void StreamUtil::Write(OutputStream& os, const Bytes& data, bool size) {
    if (!size) {
        os.Write(data);
    } else if (data.IsNull()) {
        WriteInt(os, -1);
    } else {
        WriteBlock(os, data.Span());
    }
}

void StreamUtil::WriteBlock(OutputStream& os, std::span<const uint8_t> data) {
    WriteInt(os, static_cast<int32_t>(data.size()));
    os.Write(data);
}

void StreamUtil::WriteString(OutputStream& os, const String& text) {
    // Null is the length -1 and an empty text the length 0.
    if (text.IsNull()) return WriteInt(os, -1);
    // The length counts UTF-8 bytes and not characters, so the conversion has to come first.
    const std::string utf8 = text.ToUtf8();
    WriteBlock(os, std::span(reinterpret_cast<const uint8_t*>(utf8.data()), utf8.size()));
}

String StreamUtil::ReadString(InputStream& stream) {
    const Bytes bytes = Read(stream, true);
    if (bytes.IsNull()) return nullptr;
    return String::FromUtf8(
        {reinterpret_cast<const char*>(bytes.begin()), static_cast<size_t>(bytes.Length())});
}

}  // namespace tarnwick::velto::teskel::util
