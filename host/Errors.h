#pragma once

#include <cstdint>
#include <string_view>

namespace tarnwick::host {

// The errors that the program caught and survived. The game goes on for the player's sake, but a run without
// a window fails when there was any. So the code that catches an error for good notes it here, unless the
// error is an expected answer, such as that of an optional file that is missing.
class Errors {
public:
    // Writes "Error in CONTEXT: WHAT" to the log and counts it. Any thread.
    static void Note(std::string_view context, std::string_view what);
    static int64_t Count();
};

}  // namespace tarnwick::host
