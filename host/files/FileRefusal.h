// A FileError that names the file, and tells what a player could do about it.
#pragma once

#include "host/files/Files.h"

namespace tarnwick::host {

constexpr int64_t kLargestFile = 256 << 20;  // more than anything that the game keeps; Files::Read refuses it

class FileRefusal : public FileError {
public:
    enum class Reason { Other, Denied, NoRoom, Damaged };

    FileRefusal(const std::string& what, const std::string& path, int error);  // an errno
    FileRefusal(const std::string& what, const std::string& path, const std::string& why,
                Reason reason = Reason::Other)
        : FileError(what + " " + path + ": " + why, reason == Reason::Denied), reason_(reason), path_(path) {}

    Reason Why() const { return reason_; }
    const std::string& Path() const { return path_; }

private:
    Reason reason_;
    std::string path_;
};

}  // namespace tarnwick::host
