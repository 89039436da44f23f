#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick::host {

using Bytes = std::vector<uint8_t>;

constexpr int64_t kLargestFile = 256 << 20;  // more than anything that the game keeps; Files::Read refuses it

// What the machine refused, in its own words. The reason tells what a player could do about it.
class FileError : public std::runtime_error {
public:
    enum class Reason { Other, Denied, NoRoom, Damaged };

    FileError(const std::string& what, const std::string& path, int error);  // an errno
    FileError(const std::string& what, const std::string& path, const std::string& why,
              Reason reason = Reason::Other)
        : std::runtime_error(what + " " + path + ": " + why), reason_(reason), path_(path) {}

    Reason Why() const { return reason_; }
    const std::string& Path() const { return path_; }

private:
    Reason reason_;
    std::string path_;
};

// Files of the player's machine, by absolute path with "/" between the parts. Any thread may use them, one
// file by one thread at a time. A missing file is an answer, also where a folder has its name; everything
// else that goes wrong is a FileError.
class Files {
public:
    static std::optional<Bytes> Read(const std::string& path);

    // Replaces the whole file, whose folders are made when missing. Killed at any moment, the machine holds
    // the old content or the new one, never a mixture.
    static void Write(const std::string& path, std::span<const uint8_t> data);

    // Takes the place of a file that has the new name.
    static void Rename(const std::string& path, const std::string& newPath);
    static bool Exists(const std::string& path);
    static bool FolderExists(const std::string& path);
    static int64_t Length(const std::string& path);  // -1 when missing

    static void CreateFolder(const std::string& path);
    static void Delete(const std::string& path);      // a file; nothing when missing
    static void DeleteTree(const std::string& path);  // a folder and all in it; nothing when missing

    // Names relative to the folder, sorted; nothing for a missing folder.
    static std::vector<std::string> ListTree(const std::string& folder);  // all files below it
    static std::vector<std::string> ListFolders(const std::string& folder);

    // The folder for everything the player keeps. The same in every run, unless the environment variable
    // TARNWICK_DATA or a test names another.
    static std::string DataFolder();
    static void SetDataFolder(std::string path);
};

// What the game ships with: a read-only tree of files, by names such as "Data/atlas/ImageAtlas0.png". Names
// count upper and lower case on every machine. Most questions are for files that don't exist, so misses are
// cheap.
class Assets {
public:
    static bool Exists(std::string_view name);
    static std::optional<Bytes> Read(std::string_view name);

    // Names of all assets that begin with `prefix`, sorted.
    static std::vector<std::string> List(std::string_view prefix);

    // The tree is "content" beside the folder of the program, unless TARNWICK_CONTENT or a test names
    // another.
    static std::string Folder();
    static void SetFolder(std::string path);
};

}  // namespace tarnwick::host
