// What a finger does to an area that was registered while drawing. So far what forms look at.
#pragma once

#include <functional>
#include <memory>

#include "base/Array.h"

namespace tarnwick::velto::teskel::surface {

struct TouchEvent;

struct TouchOption {
    static constexpr int32_t FLAG_SAME_ID = 1024;  // only touches that began on an area with its id count

    int32_t flag = 0;
    std::function<void(const TouchEvent&)> onTouchEvent;  // may be empty
    Array<int32_t> keys;          // key bits that the area stands for; may be null
    Array<int32_t> extendValues;  // further settings to write when it is chosen; may be null
};

struct TouchComponent {
    int32_t id = 0;
    int32_t value = 0;
    std::shared_ptr<TouchOption> option;  // may be null
};

struct TouchEvent {
    static constexpr int32_t TYPE_DOWN = 0;
    static constexpr int32_t TYPE_UP = 1;
    static constexpr int32_t TYPE_ENTER = 2;
    static constexpr int32_t TYPE_LEAVE = 3;
    static constexpr int32_t TYPE_CLICK = 5;
    static constexpr int32_t TYPE_CANCEL = 10;

    int32_t type = TYPE_DOWN;
    const TouchComponent& component;
};

}  // namespace tarnwick::velto::teskel::surface
