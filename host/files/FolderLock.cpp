#include "host/files/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "host/files/Files.h"

namespace tarnwick::host {

// The folder itself is what is locked, so nothing is left behind. A file system that knows no such locks must
// not keep anybody from playing.
FolderLock::FolderLock(const std::string& folder) {
    Files::CreateFolder(folder);
    file_ = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file_ < 0) throw FileError("Can't open", folder, errno);
    held_ = ::flock(file_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    ::close(file_);
}

}  // namespace tarnwick::host
