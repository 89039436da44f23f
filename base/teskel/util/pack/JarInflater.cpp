#include "base/teskel/util/pack/JarInflater.h"

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/lang/JString.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/text/Language.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::util {

using common::cfg::Config;
using io::AssetReader;
using io::Storage;
using java::io::ByteArrayInputStream;
using java::io::InputStream;

namespace {

[[noreturn]] void ThrowDamaged() {
    throw Exception(u"Jarファイルが破損しています");
}

// Reads as many bytes as the pack says. If the number is too high, reading ends with the data, and no memory
// is taken for the rest.
Bytes ReadBlock(InputStream& stream, int32_t size) {
    if (size < 0) ThrowDamaged();
    return StreamUtil::Read(stream, size);
}

// The asset itself, or the one with ".bytes" behind its name. Whatever the machine refuses is not there.
String FindAsset(const String& file) {
    try {
        for (const String& name : {file, file + u".bytes"}) {
            if (AssetReader::Exist(name)) return name;
        }
    } catch (const std::exception&) {
    }
    return nullptr;
}

Ref<InputStream> GetResourceAsStream(const String& file) {
    const String name = FindAsset(file);
    if (name.IsNull()) return nullptr;
    try {
        return AssetReader::GetInputStream(name);
    } catch (const std::exception&) {
        return nullptr;
    }
}

// The first of the library's packs that has this name in its own, "….NAME.bytes" or "….NAME".
Bytes ReadLibraryPack(const String& library, const String& name) {
    const std::string part = "." + name.ToUtf8();
    for (const std::string& asset : host::Assets::List("Library/" + library.ToUtf8() + ".")) {
        if (!asset.ends_with(part) && asset.find(part + ".bytes") == std::string::npos) continue;
        if (const auto pack = host::Assets::Read(asset)) return Bytes::Of(*pack);
    }
    return nullptr;
}

}  // namespace

JarInflater::JarInflater(const Bytes& data) {
    if (data.IsNull()) ThrowNullReference();
    ByteArrayInputStream stream(data);
    _load(stream);
}

JarInflater::JarInflater(InputStream& stream) {
    _load(stream);
}

JarInflater::JarInflater(const String& directory)
    : directory_(directory.EndsWith(u"/") ? directory : directory + u"/") {
    const String pack = directory_.Substring(0, directory_.Length() - 1) + u".dat";
    for (const String& file : {pack, directory_ + pack.Substring(pack.LastIndexOf(u'/') + 1)}) {
        const Ref<InputStream> stream = GetResourceAsStream(file);
        if (!stream) continue;
        _load(*stream);
        return;
    }
}

JarInflater::JarInflater(const String& library, const String& name) {
    Bytes pack = ReadLibraryPack(library, name);
    if (pack.IsNull()) {
        pack = Storage::Read(Storage::MEDIA_RESOURCE, name);
    } else {
        const int32_t dot = name.LastIndexOf(u'.');
        customFolder_ = u"lib\\" + (dot < 0 ? name : name.Substring(0, dot));
    }
    if (pack.IsNull()) throw Exception(u"No resource assmbly. \"" + name + u"\"");
    ByteArrayInputStream stream(pack);
    _load(stream);
}

void JarInflater::_load(InputStream& stream) {
    StreamUtil::ReadInt(stream);  // reserved
    const int32_t dataSize = StreamUtil::ReadInt(stream);
    const int32_t count = StreamUtil::ReadInt(stream);
    if (dataSize < 0 || count < 0) ThrowDamaged();

    std::vector<FileInfo> files;
    for (int32_t i = 0; i < count; i++)
        files.emplace_back().Name = java::lang::JString::New(ReadBlock(stream, StreamUtil::ReadInt(stream)));
    for (FileInfo& file : files)
        file.Offset = StreamUtil::ReadInt(stream);
    for (FileInfo& file : files)
        file.Size = StreamUtil::ReadInt(stream);
    for (FileInfo& file : files)
        file.Flag = StreamUtil::ReadUnsignedByte(stream);
    data_ = ReadBlock(stream, dataSize);

    // A later file takes the place of an earlier one with the same name.
    for (FileInfo& file : files) {
        const auto [place, isNew] = numbers_.try_emplace(file.Name.ToLower(), files_.size());
        if (isNew) files_.emplace_back();
        files_[place->second] = std::move(file);
    }
}

void JarInflater::Close() {
    data_ = nullptr;
    directory_ = nullptr;
    files_.clear();
    numbers_.clear();
}

String JarInflater::ConvertExtension(const String& name) const {
    if (name.IsNull()) return name;
    const String file = Config::ConvertExtension(name);
    const int32_t dot = file.LastIndexOf(u'.');
    if (directory_.IsNull() || dot < 0) return file;
    const String extension = file.Substring(dot).ToLower();
    return extension == u".inf" || extension == u".ini" ? file.Substring(0, dot) + u".txt" : file;
}

const JarInflater::FileInfo* JarInflater::_search(const String& name) const {
    if (name.IsNull() || files_.empty()) return nullptr;
    for (const String& path : AssetReader::GetAccessFilesList(name.Trim().ToLower())) {
        const auto found = numbers_.find(path.ToLower());
        if (found != numbers_.end()) return &files_[found->second];
    }
    return nullptr;
}

bool JarInflater::Exist(const String& name) const {
    const String file = ConvertExtension(name);
    if (!directory_.IsNull()) return !FindAsset(directory_ + file).IsNull();
    return _search(file) != nullptr;
}

Bytes JarInflater::GetData(const String& name) const {
    const String file = ConvertExtension(name);
    if (!directory_.IsNull()) {
        const Bytes loose = Storage::Read(Storage::MEDIA_RESOURCE, directory_ + file);
        if (!loose.IsNull()) return loose;
    }
    if (const FileInfo* info = _search(file)) return GetContent(*info, file);
    Log::Info(u"JarInflater.getData: [" + file + u"]が見つかりません");
    return nullptr;
}

Ref<InputStream> JarInflater::GetInputStream(const String& name) const {
    const String file = ConvertExtension(name);
    if (!directory_.IsNull()) {
        if (const Ref<InputStream> loose = GetResourceAsStream(directory_ + file)) return loose;
    }
    const FileInfo* info = _search(file);
    if (!info) return nullptr;
    return New<ByteArrayInputStream>(GetContent(*info, file));
}

int64_t JarInflater::GetSize(const String& name) const {
    const String file = ConvertExtension(name);
    if (!directory_.IsNull()) {
        const Bytes loose = Storage::Read(Storage::MEDIA_RESOURCE, directory_ + file);
        if (!loose.IsNull()) return loose.Length();
    }
    const FileInfo* info = _search(file);
    if (!info) return -1;
    const Bytes custom = GetCustomContent(*info);
    return custom.IsNull() ? info->Size : custom.Length();
}

Array<String> JarInflater::GetFiles() const {
    if (!directory_.IsNull() || data_.IsNull()) return nullptr;
    std::vector<String> names;
    for (const FileInfo& file : files_)
        names.push_back(file.Name.ToLower());
    return Array<String>::Of(names);
}

Bytes JarInflater::GetCustomContent(const FileInfo& file) const {
    return customFolder_.IsNull() ? Bytes() : AssetReader::GetCustomResource(customFolder_, file.Name);
}

Bytes JarInflater::GetContent(const FileInfo& file, const String& name) const {
    if (const Bytes custom = GetCustomContent(file); !custom.IsNull()) return custom;
    const Bytes content = GetData(file);
    return useLanguagePack_ ? Language::ConvertLanguagePack(name, content) : content;
}

Bytes JarInflater::GetData(const FileInfo& file) const {
    constexpr int64_t kLength = 4;  // stands before the content
    const int64_t room = int64_t{data_.Length()} - kLength - file.Offset;
    if (file.Offset < 0 || room < 0) ThrowDamaged();
    ByteArrayInputStream data(data_.Span().subspan(static_cast<size_t>(file.Offset)));
    const int32_t length = StreamUtil::ReadInt(data);
    if (length < 0 || length > room) ThrowDamaged();
    if ((file.Flag & FLAG_DEFLATE) && file.Size > 0)
        throw Exception(u"JarInflater.getInputStream() 圧縮には対応していません");
    return StreamUtil::Read(data, length);
}

}  // namespace tarnwick::velto::teskel::util
