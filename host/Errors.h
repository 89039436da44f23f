#pragma once

#include <cstdint>
#include <string_view>

namespace tarnwick::host {

// The errors that the program caught and survived. A player had better go on than lose his game, so a quiet
// run proves nothing: whoever is the last to catch an error tells it here, and a run without a window fails
// when there was any. Errors that are an answer, such as a missing file that may be missing, are not told.
class Errors {
public:
    // Writes "Error in CONTEXT: WHAT" to the log and counts it. Any thread.
    static void Note(std::string_view context, std::string_view what);
    static int64_t Count();
};

}  // namespace tarnwick::host
