#include "base/teskel/util/pack/JarWriter.h"

#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::util {

using java::io::ByteArrayOutputStream;

namespace {

std::span<const uint8_t> BytesOf(std::string_view text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

}  // namespace

void JarWriter::Add(const String& name, std::span<const uint8_t> content) {
    if (!names_.insert(name.ToLower()).second) throw ArgumentException(u"the pack has two files " + name);
    if (data_.Size() + 4 + static_cast<int64_t>(content.size()) > INT32_MAX)
        throw OverflowException(u"the pack is too large for " + name);
    files_.push_back({name, static_cast<int32_t>(data_.Size()), static_cast<int32_t>(content.size()), 0});
    StreamUtil::WriteBlock(data_, content);
}

void JarWriter::Add(const String& name, std::string_view text) {
    Add(name, BytesOf(text));
}

Bytes JarWriter::ToByteArray() const {
    ByteArrayOutputStream pack;
    StreamUtil::WriteInt(pack, 0);  // reserved
    StreamUtil::WriteInt(pack, static_cast<int32_t>(data_.Size()));
    StreamUtil::WriteInt(pack, static_cast<int32_t>(files_.size()));
    for (const auto& file : files_)
        StreamUtil::WriteBlock(pack, BytesOf(file.Name.ToUtf8()));
    for (const auto& file : files_)
        StreamUtil::WriteInt(pack, file.Offset);
    for (const auto& file : files_)
        StreamUtil::WriteInt(pack, file.Size);
    for (const auto& file : files_)
        StreamUtil::WriteByte(pack, int32_t{file.Flag});
    pack.Write(data_.View());
    return pack.ToByteArray();
}

}  // namespace tarnwick::velto::teskel::util
