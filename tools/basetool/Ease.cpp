/*
 * Prints the eased value of each frame from 0 to the length, so a length of 10 gives 11 lines.
 */
#include "base/teskel/graph/Graph.h"
#include "tools/basetool/Commands.h"

namespace tarnwick::basetool {

void Ease(const Arguments& arguments) {
    int32_t numbers[4];
    for (size_t i = 0; i < 4; i++) {
        const int64_t number = ToNumber(arguments[i]);
        numbers[i] = static_cast<int32_t>(number);
        // Refuses what 32 bits cannot hold; 4294967296 would otherwise pass as 0.
        if (numbers[i] != number) throw WrongUse();
    }
    const auto [v0, v1, length, edging] = numbers;
    // With 64 bits the counter can pass even the greatest length, and the loop ends.
    for (int64_t frame = 0; frame <= length; frame++)
        PrintLine(String::Of(
            velto::teskel::graph::Graph::Easing(v0, v1, length, static_cast<int32_t>(frame), edging)));
}

}  // namespace tarnwick::basetool
