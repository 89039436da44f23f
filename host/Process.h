// Another program that works for this one. It ends with the object that stands for it, and so does all that
// it has started itself.
#pragma once

#include <sys/types.h>

#include <optional>
#include <string>
#include <vector>

namespace tarnwick::host {

class Process {
public:
    // The program, then its arguments, which no shell ever sees. An error when it can't be started.
    explicit Process(std::vector<std::string> command);
    ~Process();
    Process(const Process&) = delete;
    Process& operator=(const Process&) = delete;

    // What it has printed since the last call, a part at a time and without waiting for more. Null once it
    // has ended.
    std::optional<std::string> Read();

private:
    bool HasEnded() const;

    pid_t id_ = 0;
    int output_ = -1;
};

}  // namespace tarnwick::host
