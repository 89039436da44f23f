// Where a player would have to click: the touch areas of the last paint, as points of the screen.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/teskel/type/Point.h"

namespace tarnwick::trial {

struct Control {
    int32_t id, value;
    velto::teskel::type::Point at;  // on it, and on none that would be asked before it

    std::string TapLine() const;  // for an input script
};

// Without those that are off the screen or wholly covered.
std::vector<Control> ControlsInReach();
std::optional<Control> FindControl(int32_t id, std::optional<int32_t> value = std::nullopt);

}  // namespace tarnwick::trial
