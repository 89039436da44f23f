// What a finger did to a touch area. A tap is ENTER, ON, DOWN, then ON in every frame, and CLICK, UP, LEAVE,
// LOST when the finger is lifted.
#pragma once

#include <array>

#include "base/teskel/surface/TouchComponent.h"

namespace tarnwick::velto::teskel::surface {

struct TouchEvent {
    static constexpr int32_t TYPE_DOWN = 0;
    static constexpr int32_t TYPE_UP = 1;  // lifted on the area, wherever it began
    static constexpr int32_t TYPE_ENTER = 2;
    static constexpr int32_t TYPE_LEAVE = 3;
    static constexpr int32_t TYPE_MOVE = 4;       // on an area on which it didn't begin
    static constexpr int32_t TYPE_CLICK = 5;      // lifted close to where it began
    static constexpr int32_t TYPE_LOST = 6;       // left the area on which it began
    static constexpr int32_t TYPE_DRAG = 7;       // dx, dy: from where it began
    static constexpr int32_t TYPE_GRID_DRAG = 8;  // dx, dy: steps since the last such event
    static constexpr int32_t TYPE_CELL_DRAG = 9;  // dx, dy: the cell under it
    static constexpr int32_t TYPE_CANCEL = 10;    // the area was not registered again
    static constexpr int32_t TYPE_PINCH_START = 11;
    static constexpr int32_t TYPE_PINCH = 12;
    static constexpr int32_t TYPE_ON = 13;

    using PinchPoints = std::array<std::array<int32_t, 2>, 2>;  // x and y of two fingers, in pixels

    int32_t type = TYPE_DOWN;
    Ref<TouchComponent> component;
    int32_t x = 0, y = 0;  // in units of the surface
    int32_t dx = 0, dy = 0;
    float speedX = 0, speedY = 0;  // pixels a second, y up
    int32_t pinch = 0;             // by how much the fingers moved apart
    PinchPoints pinchPointBegin_{}, pinchPointNow_{};

    // Whether it says that the finger is on the area now.
    static constexpr bool IsPositive(int32_t type) {
        return type == TYPE_DOWN || type == TYPE_ENTER || type == TYPE_MOVE || type == TYPE_DRAG ||
               type == TYPE_GRID_DRAG || type == TYPE_CELL_DRAG;
    }
    bool IsPositive() const { return IsPositive(type); }

    void Init() { *this = {}; }
    String ToString() const;
};

}  // namespace tarnwick::velto::teskel::surface
