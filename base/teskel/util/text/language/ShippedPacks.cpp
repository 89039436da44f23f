/*
 * Lists the csv files at the top of an archive, leaving out those in folders, and joins files with
 * the same title and language code into one pack. AddPacks notes both names in Files with a comma
 * between them, and ReadPack splits that string again. The order in it carries meaning: the first
 * name is read as the pack's own translations, the second as the copied ones.
 */
#include "base/teskel/util/text/language/ShippedPacks.h"

#include <algorithm>

#include "base/teskel/util/text/language/Scanner.h"

namespace tarnwick::velto::teskel::util::language {

bool IsPackName(const String& name) {
    Scanner scanner(name);
    // A path stops the stem at its first slash, colon or blank, so the rest isn't ".csv".
    const String stem = scanner.While([](char16_t c) {
        return IsLetter(c) || IsDigit(c) || c == u'_' || c == u'-' || c == u'(' || c == u')';
    });
    return !stem.IsNullOrEmpty() && scanner.Rest() == u".csv";
}

void AddPacks(const JarInflater& archive, std::vector<Language::PackFiles>& packs) {
    // Packs listed before the call can't become twins. An index is kept because push_back may
    // invalidate iterators.
    const auto others = std::ssize(packs);
    for (const String& file : archive.GetFiles()) {
        if (file.Contains(u"/") || !file.EndsWith(u".csv")) continue;
        Language::LanguagePackInfo info = Language::GetLanguagePackInfo(archive.GetData(file));
        if (info.Code.IsNull())
            throw FormatException(file + u" has no @language. It begins with lines such as @language,fr-FR");
        if (info.Title.IsNull() || info.Title.Trim().IsNullOrEmpty()) info.Title = info.Code;
        const auto twin =
            std::find_if(packs.begin() + others, packs.end(), [&](const Language::PackFiles& pack) {
                return pack.Title == info.Title && pack.Code == info.Code;
            });
        if (twin == packs.end()) {
            packs.push_back({info.Title, file, info.Code});
        } else {
            // With a.csv and a(cpy).csv, Files becomes "a.csv,a(cpy).csv", whichever of them comes
            // first in the archive.
            twin->Files = file.Contains(u"(cpy)") ? twin->Files + u"," + file : file + u"," + twin->Files;
        }
    }
}

std::shared_ptr<LanguagePack> ReadPack(const JarInflater& archive, const String& files,
                                       const ReadText& read) {
    const auto data = [&](const String& name) {
        if (!archive.Exist(name)) throw IOException(name + u" is missing.");
        return archive.GetData(name);
    };
    const std::vector<String> names = files.Split(u',');
    return std::make_shared<LanguagePack>(data(names[0]), names.size() > 1 ? data(names[1]) : nullptr, read);
}

}  // namespace tarnwick::velto::teskel::util::language
