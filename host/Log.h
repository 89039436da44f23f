#pragma once

#include <functional>
#include <string_view>

namespace tarnwick::host {

// Writes one line (UTF-8) to the log. Any thread may call it, lines are never mixed, and it never fails.
void LogLine(std::string_view text);

// Sends the log elsewhere than to standard error; an empty function sends it back there. For tests and tools.
void SetLogSink(std::function<void(std::string_view)> sink);

}  // namespace tarnwick::host
