/*
 * Wraps POSIX calls and std::filesystem so that a missing file is a plain answer and other
 * failures become a FileError. Write() fills a neighbour of the target, flushes it and lets
 * Rename() put it in place; Rename() in turn falls back on Write() when the two names lie on
 * different disks. Assets stands on top of Files: it lists its tree once, answers questions from
 * the sorted list, and reads only names found there. Both folders and that list are shared by all
 * threads under one mutex.
 */
#include "host/files/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <system_error>

namespace tarnwick::host {
namespace {

namespace fs = std::filesystem;

// ListTree() hides names with this ending, and the next Write() or Delete() of the file removes
// what was left under it.
constexpr std::string_view kNewSuffix = ".new~";

void Check(const std::error_code& error, const char* what, const std::string& path) {
    if (error) throw FileError(what, path, error.value());
}

// A link that leads in a circle is no more a file than one that leads nowhere.
bool IsMissing(int error) {
    // ENOTDIR means that an earlier part of the path is a file, as in "a.txt/b", where nothing can
    // lie.
    return error == ENOENT || error == ENOTDIR || error == ELOOP;
}

// Owns an open file and closes it at the end of the scope. A failed open leaves a negative number,
// and the caller must look at errno before any other call changes it.
class Descriptor {
public:
    // O_CLOEXEC keeps the file from programs started meanwhile. 0644 counts only with O_CREAT.
    Descriptor(const std::string& path, int flags) : number_(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~Descriptor() {
        if (number_ >= 0) ::close(number_);
    }
    // A copy would close the number twice, the second time perhaps when it already belongs to
    // another file.
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    int Number() const { return number_; }

private:
    int number_;
};

// The file that takes another one's place when it is complete. If that fails it goes: the rest of a file that
// found no room must not keep the disk full. One that a killed write has left goes first, as it may belong to
// another user.
struct Neighbour {
    // The ending is put behind the whole path, so the neighbour lies in the target's folder, as
    // rename() can't cross file systems.
    explicit Neighbour(const std::string& path) : Path(path + std::string(kNewSuffix)) { Remove(); }
    ~Neighbour() { Remove(); }  // nothing once it was renamed
    void Remove() const { ::unlink(Path.c_str()); }
    const std::string Path;
};

void WriteAll(int file, std::span<const uint8_t> data, const std::string& path) {
    while (!data.empty()) {
        // The system may take less than it was given: if 4 of 10 bytes were written, the loop goes
        // on with the other 6. EINTR is only a signal that came between.
        const ssize_t written = ::write(file, data.data(), data.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) throw FileError("Can't write", path, errno);
        data = data.subspan(static_cast<size_t>(written));
    }
    // The content must be on the disk before the renaming, or a crash could leave the name with a
    // file that is incomplete.
    if (::fsync(file) != 0) throw FileError("Can't write", path, errno);
}

// Makes the renaming itself last. Some file systems can't do it for folders; then nothing more can be done.
void FlushFolder(const std::string& folder) {
    // A bare file name has no folder part and lies in the working folder.
    const Descriptor file(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY);
    if (file.Number() >= 0) ::fsync(file.Number());
}

template <class Iterator, class Accept>
std::vector<std::string> ListNames(const std::string& folder, Accept accept) {
    std::vector<std::string> names;
    std::error_code error;
    Iterator entry(folder, error);
    if (error && IsMissing(error.value())) return names;
    Check(error, "Can't list", folder);
    // After an error increment() makes the iterator equal to the end, so the loop stops and the
    // check behind it throws; half a list is never returned.
    for (; entry != Iterator(); entry.increment(error)) {
        if (accept(*entry)) names.push_back(entry->path().lexically_relative(folder).generic_string());
    }
    Check(error, "Can't list", folder);
    // Folders are read in no certain order, and the searches in Assets need a sorted list.
    std::sort(names.begin(), names.end());
    return names;
}

// Unset and empty variables look the same, so that either leads to the next choice.
std::string Environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::string WithoutSlash(std::string path) {
    // Keeps the "/" of the root itself, while "/data//" becomes "/data".
    while (path.size() > 1 && path.back() == '/')
        path.pop_back();
    return path;
}

// A chosen folder is taken as it is; the others get "/tarnwick" added. A HOME of "/home/player"
// gives "/home/player/.local/share/tarnwick", and without HOME the working folder is used.
std::string DefaultDataFolder() {
    if (const std::string chosen = Environment("TARNWICK_DATA"); !chosen.empty()) return chosen;
    if (const std::string shared = Environment("XDG_DATA_HOME"); !shared.empty()) return shared + "/tarnwick";
    const std::string home = Environment("HOME");
    return (home.empty() ? fs::current_path().string() : home + "/.local/share") + "/tarnwick";
}

std::string DefaultAssetFolder() {
    if (const std::string chosen = Environment("TARNWICK_CONTENT"); !chosen.empty()) return chosen;
    std::error_code error;
    // A program at "/opt/game/bin/run" leads to "/opt/game/content". If the link can't be read,
    // the path stays empty and the result is "content" in the working folder.
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    return (program.parent_path().parent_path() / "content").string();
}

// The mutex guards all members. An empty folder name means that it isn't decided yet.
struct FolderNames {
    std::mutex mutex;
    std::string data;
    std::string assets;
    std::vector<std::string> assetNames;  // sorted
    bool assetsListed = false;
};

FolderNames& Names() {
    static FolderNames names;
    return names;
}

// Calls `use` with the sorted names of all assets.
template <class Use>
auto WithAssetNames(Use use) {
    FolderNames& names = Names();
    // Asked before the lock is taken, because Folder() locks the same mutex, which can't be locked
    // twice by one thread.
    const std::string folder = Assets::Folder();
    std::lock_guard lock(names.mutex);
    if (!names.assetsListed) {
        // If this throws, assetsListed stays false and the next question tries again.
        names.assetNames = Files::ListTree(folder);
        names.assetsListed = true;
    }
    // Still under the lock, so `use` must not call anything that takes it, such as
    // Assets::Folder().
    return use(names.assetNames);
}

FileError::Reason ReasonOf(int error) {
    if (error == EACCES || error == EPERM || error == EROFS) return FileError::Reason::Denied;
    // A used-up quota and a file beyond the allowed size count as a full disk.
    const bool full = error == ENOSPC || error == EDQUOT || error == EFBIG;
    return full ? FileError::Reason::NoRoom : FileError::Reason::Other;
}

// The file to which a path leads by links, also when it isn't there yet.
std::string FollowLinks(const std::string& path) {
    // Ends the walk when links lead in a circle.
    constexpr int kLongestChain = 40;
    fs::path target = path;
    std::error_code error;
    // A relative link counts from its own folder: "/saves/a" with the content "b" gives
    // "/saves/b". An absolute one replaces the whole path. Without this walk, rename() would
    // replace the link instead of the file behind it.
    for (int link = 0; link < kLongestChain && fs::is_symlink(target, error); link++)
        target = target.parent_path() / fs::read_symlink(target, error);
    return target.string();
}

}  // namespace

FileError::FileError(const std::string& what, const std::string& path, int error)
    : FileError(what, path, std::generic_category().message(error), ReasonOf(error)) {}

std::optional<Bytes> Files::Read(const std::string& path) {
    const Descriptor file(path, O_RDONLY | O_NONBLOCK);  // or a pipe would wait for its writer
    if (file.Number() < 0 && IsMissing(errno)) return std::nullopt;
    if (file.Number() < 0) throw FileError("Can't read", path, errno);

    struct stat info {};
    // Asks the open file and not the path, so the answers hold for the file that is read, even if
    // another takes its name.
    if (::fstat(file.Number(), &info) != 0) throw FileError("Can't read", path, errno);
    if (S_ISDIR(info.st_mode)) return std::nullopt;
    if (!S_ISREG(info.st_mode)) throw FileError("Can't read", path, "It is a pipe or a device");
    // Checked before memory of that size is asked for.
    if (info.st_size > kLargestFile) throw FileError("Can't read", path, "It is too large");
    Bytes data(static_cast<size_t>(info.st_size));
    size_t filled = 0;
    while (filled < data.size()) {
        const ssize_t count = ::read(file.Number(), data.data() + filled, data.size() - filled);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) throw FileError("Can't read", path, errno);
        if (count == 0) break;  // the file became shorter meanwhile
        filled += static_cast<size_t>(count);
    }
    // Cuts off the zeros that were never filled. What was added to the file after its size was
    // asked isn't read.
    data.resize(filled);
    return data;
}

void Files::Write(const std::string& path, std::span<const uint8_t> data) {
    const std::string target = FollowLinks(path), folder = fs::path(target).parent_path().string();
    if (!folder.empty()) CreateFolder(folder);

    // Lives until the end of the method, so that it is removed on each way out, also by an
    // exception.
    const Neighbour neighbour(target);
    {
        // The inner block closes the file before it is renamed. Errors name the path the caller
        // gave, not the neighbour.
        const Descriptor file(neighbour.Path, O_WRONLY | O_CREAT | O_TRUNC);
        if (file.Number() < 0) throw FileError("Can't write", path, errno);
        WriteAll(file.Number(), data, path);
    }
    Rename(neighbour.Path, target);
}

void Files::Rename(const std::string& path, const std::string& newPath) {
    const std::string target = FollowLinks(newPath);
    if (::rename(path.c_str(), target.c_str()) == 0)
        return FlushFolder(fs::path(target).parent_path().string());
    if (errno != EXDEV) throw FileError("Can't write", newPath, errno);
    // Write() comes back to Rename() with a neighbour from the target's own folder, so the copy
    // doesn't take this way again. The old file goes only after the new one is complete.
    Write(target, Read(path).value_or(Bytes()));  // the link leads to another disk
    Delete(path);
}

bool Files::Exists(const std::string& path) {
    // An empty file has the length 0 and exists; a folder has -1 and doesn't.
    return Length(path) >= 0;
}

bool Files::FolderExists(const std::string& path) {
    std::error_code error;
    // A folder that can't be looked at counts as none, without an exception.
    return fs::is_directory(path, error);
}

int64_t Files::Length(const std::string& path) {
    struct stat info {};
    if (::stat(path.c_str(), &info) != 0) {
        if (IsMissing(errno)) return -1;
        throw FileError("Can't look at", path, errno);
    }
    return S_ISDIR(info.st_mode) ? -1 : static_cast<int64_t>(info.st_size);
}

void Files::CreateFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    // The system says only that something of this name exists.
    if (std::error_code none; error && fs::is_symlink(path, none) && !fs::exists(path, none))
        throw FileError("Can't make the folder", path, "it is a link to nowhere");
    Check(error, "Can't make the folder", path);
}

void Files::Delete(const std::string& path) {
    if (FolderExists(path)) return;
    // Write() puts its neighbour beside the file behind the links, so it is looked for there.
    // Making the object already removes it.
    const Neighbour leftByAKilledWrite(FollowLinks(path));  // goes as well
    if (::unlink(path.c_str()) != 0 && !IsMissing(errno)) throw FileError("Can't delete", path, errno);
}

void Files::DeleteTree(const std::string& path) {
    std::error_code error;
    fs::remove_all(path, error);
    Check(error, "Can't delete", path);
}

std::vector<std::string> Files::ListTree(const std::string& folder) {
    return ListNames<fs::recursive_directory_iterator>(folder, [](const fs::directory_entry& entry) {
        std::error_code error;
        // An entry that can't be examined, such as a link to nowhere, is left out instead of
        // ending the list.
        return entry.is_regular_file(error) && !entry.path().native().ends_with(kNewSuffix);
    });
}

std::vector<std::string> Files::ListFolders(const std::string& folder) {
    return ListNames<fs::directory_iterator>(folder, [](const fs::directory_entry& entry) {
        std::error_code error;
        return entry.is_directory(error);
    });
}

std::string Files::DataFolder() {
    FolderNames& names = Names();
    std::lock_guard lock(names.mutex);
    // Decided at the first call; later changes of the environment have no effect. The result is a
    // copy, as another thread may set a new folder.
    if (names.data.empty()) names.data = WithoutSlash(DefaultDataFolder());
    return names.data;
}

void Files::SetDataFolder(std::string path) {
    FolderNames& names = Names();
    std::lock_guard lock(names.mutex);
    // An empty path brings the default back at the next DataFolder().
    names.data = WithoutSlash(std::move(path));
}

bool Assets::Exists(std::string_view name) {
    return WithAssetNames([name](const std::vector<std::string>& names) {
        // std::less<> compares the view with the strings directly, without making a string for
        // each question.
        return std::binary_search(names.begin(), names.end(), name, std::less<>());
    });
}

// Only names in the list are read, so a name that leads out of the folder counts as missing.
std::optional<Bytes> Assets::Read(std::string_view name) {
    if (!Exists(name)) return std::nullopt;
    return Files::Read(Folder() + "/" + std::string(name));
}

std::vector<std::string> Assets::List(std::string_view prefix) {
    return WithAssetNames([prefix](const std::vector<std::string>& names) {
        std::vector<std::string> found;
        // Names with the same beginning stand together in sorted order. For "Fonts/" the search
        // starts at the first name not below it and ends at the first that begins otherwise; an
        // empty prefix gives all names.
        for (auto name = std::lower_bound(names.begin(), names.end(), prefix, std::less<>());
             name != names.end() && name->starts_with(prefix); ++name) {
            found.push_back(*name);
        }
        return found;
    });
}

std::string Assets::Folder() {
    FolderNames& names = Names();
    std::lock_guard lock(names.mutex);
    if (names.assets.empty()) names.assets = WithoutSlash(DefaultAssetFolder());
    return names.assets;
}

void Assets::SetFolder(std::string path) {
    FolderNames& names = Names();
    std::lock_guard lock(names.mutex);
    names.assets = WithoutSlash(std::move(path));
    // The list belongs to the old folder, so the next question must list the new one.
    names.assetsListed = false;
}

}  // namespace tarnwick::host
