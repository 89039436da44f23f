// The one door to whole files, by name: what the game ships with, files that it keeps, the records of its
// saves, and a heap in memory. Any thread may read and write, one file by one thread at a time.
//
//     const Bytes pack = Storage::Read(Storage::MEDIA_RESOURCE, u"map.dat");    null when missing
//
// Names pass through Config::ConvertExtension. A name that ends in "/" means a folder, one that begins with
// "/" is a whole path. A missing file is no error; denied access is a NotPermitException, whatever else the
// machine refuses an IOException. A file is replaced as a whole or stays as it was.
#pragma once

#include <string>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::velto::teskel::io {

class Storage {
public:
    static constexpr int32_t MEDIA_MEMORY = 0;  // cards of old devices; can't be opened
    static constexpr int32_t MEDIA_DATAFOLDER = 1;
    static constexpr int32_t MEDIA_HEAP = 2;      // for the life of the process, on one thread
    static constexpr int32_t MEDIA_RESOURCE = 3;  // read-only
    static constexpr int32_t MEDIA_RECORDSTORE = 4;

    // ---- One call for one file. `security` changes nothing here, nor does Setup: both are for old devices.
    static Bytes Read(int32_t media, const String& name) { return Read(media, false, name); }
    static Bytes Read(int32_t media, bool security, const String& name);
    static void Write(int32_t media, const String& name, const Bytes& data) {
        Write(media, false, name, data);
    }
    static void Write(int32_t media, bool security, const String& name, const Bytes& data);
    static bool Exists(int32_t media, const String& name);
    static void Delete(int32_t media, const String& name);

    // ---- An opened medium

    // Null for a medium that can't be opened. An application that runs inside another one gives its name and
    // gets a folder of its own.
    static Ref<Storage> Open(int32_t media, bool security = false, const String& assemblyName = nullptr);
    static String GetFolder(int32_t media);  // where the folders of the applications lie; null for 2 and 3

    Storage(int32_t media, bool /*security*/) : media_(media) {}
    Storage(const String& folder, int32_t media, bool security, const String& assemblyName = nullptr);

    // Null when the file is missing. The heap gives the very array that was written.
    Bytes Read(const String& name) const;
    void Write(const String& name, const Bytes& data) const;       // null makes an empty file
    void Rename(const String& name, const String& newName) const;  // of files on the disk; replaces one
    bool Exists(const String& name) const;
    void Delete(const String& name) const;      // a folder with all that is in it
    int32_t GetSize(const String& name) const;  // -1 when missing
    // The names of all files, "a/b" for those in folders; null for what the game ships with.
    Array<String> GetFiles() const;
    void Close() { folder_ = nullptr; }

    const String& Folder() const { return folder_; }

    // ---- Of old devices
    static constexpr int32_t ACCESS_UIM = 1;
    static constexpr int32_t ACCESS_PLATFORM = 2;
    static constexpr int32_t ACCESS_SERIES = 4;
    static constexpr int32_t SHARE_APPLICATION = 8;
    static constexpr int32_t SHARE_CONTENTS_PROVIDER = 16;
    static void Setup(int32_t /*access*/, int32_t /*share*/, const String& /*root*/) {}
    static bool _filenameCheck(const String& name);  // whether their card could hold the name: 8.3 characters

private:
    Bytes Load(const String& file) const;
    std::string PathOf(const String& file) const;

    String folder_;
    int32_t media_;
};

}  // namespace tarnwick::velto::teskel::io
