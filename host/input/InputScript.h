#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace tarnwick::host {

// Plays a run without a window: what a player does, written down frame by frame. Positions are those of the
// picture, origin top left. Each line is a frame's number and one of
//   tap X Y | down X Y | move X Y | up X Y      the left mouse button, which is finger 0
//   key K | hold K | release K                  K: a letter, a sign, a name such as Return, or a code
//   type TEXT | wheel NOTCHES | stick AXIS VALUE | size WIDTH HEIGHT
// Empty lines and those that begin with # say nothing.
class InputScript {
public:
    explicit InputScript(const std::string& text);  // std::runtime_error naming a line it can't read

    void NextFrame();  // before each frame, the first is 0

private:
    struct Step {
        int32_t frame;
        std::function<void()> act;
    };

    static Step Read(const std::string& line);

    std::vector<Step> steps_;
    int32_t frame_ = 0;
};

}  // namespace tarnwick::host
