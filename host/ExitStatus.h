// With what status the program ends after errors: 1, unless one of them has a status of its own, by which a
// script can tell it.
#pragma once

#include <atomic>

namespace tarnwick::host {

class ExitStatus {
public:
    static void Set(int status) { status_ = status; }
    static int AfterErrors() { return status_; }

private:
    static inline std::atomic<int> status_ = 1;
};

}  // namespace tarnwick::host
