// Keeps a second program from working in the same data folder: each would write over the other's saves. The
// system gives the lock back when the program ends, also when it is killed.
#pragma once

#include <string>

namespace tarnwick::host {

class FolderLock {
public:
    // Makes the folder when it is missing. A FileError when that can't be done.
    explicit FolderLock(const std::string& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    bool IsHeld() const { return held_; }  // false: another program has it

private:
    int file_;
    bool held_;
};

}  // namespace tarnwick::host
