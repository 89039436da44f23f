/*
 * Passes each line to the sink, or to standard error without one, under the mutex that also guards
 * a change of sink.
 */
#include "host/Log.h"

#include <cstdio>
#include <mutex>
#include <string>

namespace tarnwick::host {
namespace {

struct LogState {
    std::mutex mutex;
    std::function<void(std::string_view)> sink;
};

// Never destroyed, because threads may log until the process ends.
LogState& State() {
    static LogState& state = *new LogState;
    return state;
}

}  // namespace

void LogLine(std::string_view text) {
    LogState& state = State();
    std::lock_guard lock(state.mutex);
    // The sink runs under the lock and must not call LogLine() or SetLogSink() itself.
    if (state.sink) return state.sink(text);
    std::string line(text);
    line += '\n';
    std::fwrite(line.data(), 1, line.size(), stderr);
}

void SetLogSink(std::function<void(std::string_view)> sink) {
    LogState& state = State();
    std::lock_guard lock(state.mutex);
    state.sink = std::move(sink);
}

}  // namespace tarnwick::host
