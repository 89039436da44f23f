/*
 * Turns the name of a file into a list of candidate paths, by density and language, and reads the
 * first one that is stored. GetData and GetCustomResource both go through ReadFirst, which tries
 * the paths of GetAccessFilesList in their order; only GetData deciphers. Exist doesn't look at
 * variants: it asks a list of names that is loaded at its first call and kept under a lock until
 * ForgetFileList drops it. Whether packs are deciphered hangs on one flag, which SetSecurity has
 * to set before the first pack is read.
 */
#include "base/teskel/io/AssetReader.h"

#include <array>
#include <atomic>
#include <mutex>
#include <optional>
#include <unordered_set>

#include "base/Number.h"
#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/teskel/util/codec/Encrypter.h"
#include "base/teskel/util/diagnostics/DisplayMetrics.h"
#include "base/teskel/util/text/Language.h"
#include "host/files/Files.h"

namespace tarnwick::velto::teskel::io {

using common::cfg::Config;
using util::DisplayMetrics;
using util::Encrypter;
using util::Language;

namespace {

// Indexed by the DPI_ constants, so the order has to be theirs, from 0 for ldpi to 3 for xhdpi.
constexpr std::array<std::u16string_view, 4> DPI_FOLDERS = {u"drawable-ldpi", u"drawable-mdpi",
                                                            u"drawable-hdpi", u"drawable-xhdpi"};

// Atomic, because SetSecurity may write it while other threads read files.
std::atomic<bool> encrypt_ = false;

// Names has three states: no value means not loaded yet, an empty set means that there is no list
// to go by, and a filled set decides alone.
struct FileList {
    std::mutex Lock;
    std::optional<std::unordered_set<String>> Names;  // without extension; empty when no list ships
};

// A static inside the function is made at the first call, by one thread only, whatever the order
// in which other globals start.
FileList& KnownFiles() {
    static FileList files;
    return files;
}

int32_t DensityBucket() {
    const int32_t dotsPerInch = ToInt(DisplayMetrics::Density() * 160 + 0.5f);
    if (dotsPerInch < 140) return AssetReader::DPI_LDPI;
    if (dotsPerInch < 190) return AssetReader::DPI_MDPI;
    return dotsPerInch < 250 ? AssetReader::DPI_HDPI : AssetReader::DPI_XHDPI;
}

String WithoutExtension(const String& path) {
    const int32_t dot = path.LastIndexOf(u'.');
    return dot < 0 ? path : path.Substring(0, dot);
}

// No slash is put between the root folder and the name, so a root folder has to end with its own.
std::string AssetName(const String& name) {
    return (u"Data/" + Config::ROOT_FOLDER + name).ToUtf8();
}

Bytes ReadAsset(const std::string& name) {
    const auto data = host::Assets::Read(name);
    return data ? Bytes::Of(*data) : nullptr;
}

// The asset at exactly this path, which may be stored without its extension; empty when there is none.
std::string FindExactly(const String& path) {
    const String name = Config::ConvertExtension(path).Trim();
    // The full name goes first, so a file stored with its extension wins over one stored without
    // it.
    for (const String& stored : {name, WithoutExtension(name)}) {
        if (std::string asset = AssetName(stored); host::Assets::Exists(asset)) return asset;
    }
    return "";
}

// `folder` is put straight in front of each path and must be empty or end with a slash. The search
// ends at the first asset that exists, even if reading it then gives null.
Bytes ReadFirst(const String& folder, const String& file) {
    for (const String& path : AssetReader::GetAccessFilesList(file)) {
        if (const std::string asset = FindExactly(folder + path); !asset.empty()) return ReadAsset(asset);
    }
    return nullptr;
}

// Judges the name that was asked for, not the variant that was found: "xls.dat" counts even when
// it comes from a language folder, "maps/xls.dat" doesn't.
bool IsEnciphered(const String& file) {
    if (!encrypt_ || file.Contains(u"/")) return false;
    if (Config::DEBUG && file == u"save.bytes") return false;
    return file.EndsWith(u".dat") || file.EndsWith(u".bytes");
}

std::unordered_set<String> ReadFileList() {
    std::unordered_set<String> names;
    const Bytes list = ReadAsset(AssetName(u"filelist"));
    if (list.IsNullOrEmpty()) return names;
    const std::string_view text(reinterpret_cast<const char*>(list.begin()), list.Span().size());
    for (const String& line : String::FromUtf8(text).Split(u'\n')) {
        if (const String name = line.Trim(); name.Length() > 0) names.insert(WithoutExtension(name));
    }
    return names;
}

// The language packs come first, then the language's own folder, and last the empty prefix for
// files that all languages share.
std::vector<String> LanguagePrefixes() {
    std::vector<String> prefixes;
    const Array<String> packFolders = Language::GetLanguagePackFolders();
    if (Language::UseResourceLanguage() && !packFolders.IsNull()) {
        for (const String& folder : packFolders)
            prefixes.push_back(folder + u"/");
    }
    prefixes.push_back(Language::GetFolder() + u"/");
    prefixes.push_back(u"");
    return prefixes;
}

}  // namespace

Bytes AssetReader::GetData(const String& file) {
    const Bytes data = ReadFirst(u"", file);
    // Decode works on the array itself; its result isn't needed, and `data` is plain afterwards.
    if (!data.IsNull() && IsEnciphered(file)) Encrypter::Decode(data);
    return data;
}

Ref<java::io::InputStream> AssetReader::GetInputStream(const String& file) {
    // GetData alone would also accept a variant from a density or language folder, so the exact
    // name is tested first.
    const Bytes data = Exist(file) ? GetData(file) : nullptr;
    if (data.IsNull()) return nullptr;
    return New<java::io::ByteArrayInputStream>(data);
}

Bytes AssetReader::GetCustomResource(const String& customFolder, const String& file) {
    return ReadFirst((customFolder + u"/").Replace(u"\\", u"/"), file.Replace(u"\\", u"/"));
}

bool AssetReader::Exist(const String& file) {
    const String name = Config::ConvertExtension(file).Trim();
    FileList& files = KnownFiles();
    // Held while the list is read as well, so that threads asking at the same time wait for one
    // reading and don't each start their own.
    const std::lock_guard lock(files.Lock);
    if (!files.Names) files.Names = ReadFileList();
    if (files.Names->empty()) return !FindExactly(name).empty();
    // The set holds names without extension. "xls.dat" is found as "xls" by the second test; a
    // name given without extension but with a dot of its own needs the first.
    return files.Names->contains(name) || files.Names->contains(WithoutExtension(name));
}

void AssetReader::ForgetFileList() {
    FileList& files = KnownFiles();
    const std::lock_guard lock(files.Lock);
    files.Names.reset();
}

Array<String> AssetReader::GetAccessFilesList(const String& file) {
    String folder = u"";
    String name;
    // `name` lags one part behind, and its null start marks the first turn: "a/b/c.png" ends as
    // folder "a/b/" and name "c.png".
    for (const String& part : Config::ConvertExtension(file).Split(u'/')) {
        if (!name.IsNull()) folder = folder + name + u"/";
        name = part.Trim();
    }

    // The display's own density, then the finer ones, then the coarser ones, then pictures for all.
    std::vector<String> densities;
    const int32_t own = DensityBucket();
    const auto add = [&](int32_t bucket) {
        densities.push_back(String(DPI_FOLDERS[static_cast<size_t>(bucket)]) + u"/");
    };
    for (int32_t bucket = own; bucket <= DPI_XHDPI; ++bucket)
        add(bucket);
    for (int32_t bucket = own - 1; bucket >= DPI_LDPI; --bucket)
        add(bucket);
    densities.push_back(u"");

    const std::vector<String> languages = LanguagePrefixes();
    std::vector<String> paths;
    // Density is the outer loop, so a picture of the right density without a language comes before
    // a translated one of another density. On an mdpi display the densities run 1, 2, 3, 0, none;
    // with two prefixes that makes 10 paths.
    for (const String& density : densities) {
        for (const String& language : languages)
            paths.push_back(folder + density + language + name);
    }
    return Array<String>::Of(paths);
}

void AssetReader::SetSecurity(const Array<int64_t>& /*crcTable*/, bool encrypt) {
    encrypt_ = encrypt;
}

bool AssetReader::IsDeciphering() {
    return encrypt_;
}

}  // namespace tarnwick::velto::teskel::io
