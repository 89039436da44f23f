#include "host/Process.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <system_error>

extern char** environ;

namespace tarnwick::host {

Process::Process(std::vector<std::string> command) {
    std::vector<char*> arguments;
    for (std::string& argument : command)
        arguments.push_back(argument.data());
    arguments.push_back(nullptr);

    int pipe[2];
    if (::pipe2(pipe, O_CLOEXEC) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
    posix_spawn_file_actions_t actions;
    ::posix_spawn_file_actions_init(&actions);
    ::posix_spawn_file_actions_addopen(&actions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    ::posix_spawn_file_actions_adddup2(&actions, pipe[1], STDOUT_FILENO);
    posix_spawnattr_t attributes;
    ::posix_spawnattr_init(&attributes);
    ::posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);  // a group of its own
    const int error = ::posix_spawnp(&id_, arguments[0], &actions, &attributes, arguments.data(), environ);
    ::posix_spawnattr_destroy(&attributes);
    ::posix_spawn_file_actions_destroy(&actions);
    ::close(pipe[1]);
    output_ = pipe[0];
    if (error != 0) {
        ::close(output_);
        throw std::system_error(error, std::generic_category(), command.front());
    }
    ::fcntl(output_, F_SETFL, O_NONBLOCK);
}

Process::~Process() {
    ::kill(-id_, SIGKILL);
    ::waitpid(id_, nullptr, 0);
    ::close(output_);
}

// The ended process isn't waited for yet, so that its number isn't given to another one.
bool Process::HasEnded() const {
    siginfo_t ended{};
    return ::waitid(P_PID, static_cast<id_t>(id_), &ended, WEXITED | WNOHANG | WNOWAIT) != 0 ||
           ended.si_pid != 0;
}

std::optional<std::string> Process::Read() {
    // Asked before the pipe is read, or the last words could be missed. The pipe's own end tells nothing: it
    // stays open as long as a process that this one has started holds it.
    const bool ended = HasEnded();
    std::array<char, 1 << 16> buffer;
    const ssize_t count = ::read(output_, buffer.data(), buffer.size());
    if (count > 0) return std::string(buffer.data(), static_cast<size_t>(count));
    if (count < 0 && (errno == EAGAIN || errno == EINTR) && !ended) return "";
    return std::nullopt;
}

}  // namespace tarnwick::host
