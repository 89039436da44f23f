// One sample of fingers or mouse, as the canvas hands it to the surfaces. Positions are pixels of the screen,
// origin top left.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace tarnwick::velto::teskel::surface {

struct MotionEvent {
    // The low byte of an action is its kind; the bits above name the pointers that go down or up.
    static constexpr int32_t ACTION_DOWN = 0, ACTION_UP = 1, ACTION_MOVE = 2;
    static constexpr int32_t ACTION_CANCEL = 3, ACTION_OUTSIDE = 4;
    static constexpr int32_t ACTION_POINTER_DOWN = 5, ACTION_POINTER_UP = 6;
    static constexpr int32_t ACTION_POINTER_1_DOWN = 0x005, ACTION_POINTER_1_UP = 0x006;
    static constexpr int32_t ACTION_POINTER_2_DOWN = 0x105, ACTION_POINTER_2_UP = 0x106;
    static constexpr int32_t ACTION_POINTER_3_DOWN = 0x205, ACTION_POINTER_3_UP = 0x206;
    static constexpr int32_t ACTION_POINTER_4_DOWN = 0x305, ACTION_POINTER_4_UP = 0x306;
    static constexpr int32_t ACTION_POINTER_5_DOWN = 0x405, ACTION_POINTER_5_UP = 0x406;

    struct Pointer {
        int32_t id = 0;
        float x = 0, y = 0;
        float deltaX = 0, deltaY = 0;  // since the last sample, y up; 0 for the mouse
        float deltaTime = 0;           // seconds
    };

    int32_t action = ACTION_DOWN;
    std::vector<Pointer> pointers;
    bool isMousePointer = false;
    bool isRightClick = false;

    int32_t GetAction() const { return action; }
    bool IsMousePointer() const { return isMousePointer; }
    int32_t GetPointerCount() const { return static_cast<int32_t>(pointers.size()); }

    // A pointer that isn't there reads as 0.
    Pointer GetPointer(int32_t index) const {
        return index >= 0 && index < GetPointerCount() ? pointers[static_cast<size_t>(index)] : Pointer{};
    }
    int32_t GetPointerId(int32_t index) const { return GetPointer(index).id; }
    float GetX(int32_t index = 0) const { return GetPointer(index).x; }
    float GetY(int32_t index = 0) const { return GetPointer(index).y; }
    float GetDeltaX(int32_t index = 0) const { return GetPointer(index).deltaX; }
    float GetDeltaY(int32_t index = 0) const { return GetPointer(index).deltaY; }
    float GetDeltaTime(int32_t index = 0) const { return GetPointer(index).deltaTime; }
};

}  // namespace tarnwick::velto::teskel::surface
