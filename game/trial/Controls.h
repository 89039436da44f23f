// Where a player would have to click: the touch areas of the last paint, as points of the screen.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/teskel/type/Point.h"

namespace tarnwick::trial {

struct Control {
    int32_t id, value;
    velto::teskel::type::Point at;  // a point on the area that isn't covered by another one

    std::string TapLine() const;  // for an input script
};

// Areas that are outside the screen or fully covered are left out.
std::vector<Control> ControlsInReach();
std::optional<Control> FindControl(int32_t id, std::optional<int32_t> value = std::nullopt);

}  // namespace tarnwick::trial
