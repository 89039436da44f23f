/*
 * Reads the game's files from Storage, either as an archive to look into or as a text, and
 * converts between UTF-8 bytes and strings.
 */
#include "base/teskel/util/text/language/Assets.h"

#include "base/java/lang/JString.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util::language {

using io::Storage;

std::optional<JarInflater> OpenArchive(const String& name) {
    // Asked before the read, so that nothing is loaded when there is no deciphering.
    if (!io::AssetReader::IsDeciphering()) return std::nullopt;
    const Bytes data = Storage::Read(Storage::MEDIA_RESOURCE, name);
    if (data.IsNull()) return std::nullopt;
    return JarInflater(data);
}

String ReadAsset(const String& name) {
    const Bytes data = Storage::Read(Storage::MEDIA_RESOURCE, name);
    // A missing file gives null, which ReadNeededAsset turns into its exception. GetString detects
    // the encoding, while DecodeUtf8 takes UTF-8 for granted.
    return data.IsNull() ? String() : StringUtil::GetString(data).Replace(u"\r", u"");
}

String ReadNeededAsset(const String& name) {
    const String text = ReadAsset(name);
    if (text.IsNull()) throw IOException(name + u" is missing.");
    return text;
}

String DecodeUtf8(const Bytes& data) {
    return java::lang::JString::New(data).Replace(u"\r", u"");
}

Bytes EncodeUtf8(const String& text) {
    const std::string bytes = text.ToUtf8();
    return Bytes::Of(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
}

}  // namespace tarnwick::velto::teskel::util::language
