// Reads the files of a resource folder: pictures, sprite sets, lists, maps, tables, texts. The folder comes
// as a pack, one file with everything in it, or as loose files among the assets. JarWriter makes packs.
//
//     JarInflater jar(RecordStore::ReadRecord(1, rcId));       a pack
//     JarInflater jar(u"airplane");                            the folder "airplane/", or "airplane.dat"
//     const Bytes list = jar.GetData(u"img.inf");              null when it isn't there
//
// Names are found without regard to case, in the variant that fits the player's language and display, like
// every asset. Each call gives bytes of their own, which may be kept and changed. One thread at a time.
#pragma once

#include <unordered_map>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::util {

TARNWICK_EXCEPTION(JarFormatException, Exception);

class JarInflater {
public:
    static constexpr int8_t FLAG_DEFLATE = 1;  // the file is compressed, which no pack of ours is

    struct FileInfo {
        String Name;  // as it was stored
        int32_t Offset = 0;
        int32_t Size = 0;
        uint8_t Flag = 0;
    };

    // A damaged pack is an error, and so is null.
    explicit JarInflater(const Bytes& data);
    explicit JarInflater(java::io::InputStream& stream);
    // Loose files come first, then those of the folder's pack, if there is one. Lists that are stored as
    // ".inf" or ".ini" in packs are called ".txt" here.
    explicit JarInflater(const String& directory);
    // A pack that belongs to a library rather than to the game: "Library/VeltoLibrary.resource.NAME.bytes",
    // beside the game's own assets. Files below "lib/NAME" replace those in it.
    JarInflater(const String& library, const String& name);

    bool Exist(const String& name) const;  // of a folder: as a loose file
    Bytes GetData(const String& name) const;
    Ref<java::io::InputStream> GetInputStream(const String& name) const;
    int64_t GetSize(const String& name) const;  // -1 when missing

    Array<String> GetFiles() const;  // in lower case and in the pack's order; null for a folder
    const String& GetDirectory() const { return directory_; }  // ends in "/"; null for a pack

    // For tools: the files of the pack, and what each holds, without regard to language and display.
    const std::vector<FileInfo>& GetFileInfos() const { return files_; }
    Bytes GetData(const FileInfo& file) const;

    // Whether files of the pack come as the player's language pack has changed them. At first they do.
    bool UseLanguagePack() const { return useLanguagePack_; }
    void SetUseLanguagePack(bool use) { useLanguagePack_ = use; }

    void Close();  // from now on nothing is found
    void Dispose() { Close(); }

private:
    void _load(java::io::InputStream& stream);
    String ConvertExtension(const String& name) const;
    const FileInfo* _search(const String& name) const;
    Bytes GetContent(const FileInfo& file, const String& name) const;
    Bytes GetCustomContent(const FileInfo& file) const;

    std::vector<FileInfo> files_;
    std::unordered_map<String, size_t> numbers_;  // of the files, by name in lower case
    Bytes data_;
    String directory_;
    String customFolder_;
    bool useLanguagePack_ = true;
};

}  // namespace tarnwick::velto::teskel::util
