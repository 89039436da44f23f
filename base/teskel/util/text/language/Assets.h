// The files that ship with the game for its languages, by name, and the ways to read them.
#pragma once

#include <functional>
#include <optional>

#include "base/teskel/util/pack/JarInflater.h"

namespace tarnwick::velto::teskel::util::language {

inline constexpr char16_t kTablesArchive[] = u"xls.dat";
inline constexpr char16_t kTextsFile[] = u"text.txt";  // these two in that archive
inline constexpr char16_t kSoftLabelsFile[] = u"softkey.txt";
inline constexpr char16_t kPacksArchive[] = u"language.dat";
inline constexpr char16_t kFormatsFile[] = u"language_pack_format.txt";
inline constexpr char16_t kEnglishTemplate[] = u"language_pack_template_en.txt";
inline constexpr char16_t kJapaneseTemplate[] = u"language_pack_template_ja.txt";

// Nothing when the game has none, and in a program that runs without the key to the game's content.
std::optional<JarInflater> OpenArchive(const String& name);

String ReadAsset(const String& name);        // as a text without CR; null when missing
String ReadNeededAsset(const String& name);  // an error when missing
using ReadText = std::function<String(const String& name)>;

String DecodeUtf8(const Bytes& data);  // without CR
Bytes EncodeUtf8(const String& text);

}  // namespace tarnwick::velto::teskel::util::language
