// How a touch area differs from a plain one: its priority, how it is dragged, which key it stands for, who
// hears of it. Drawing code makes one for each area that it registers. UI thread only.
//
//     TouchOption::Create(TouchOption::FLAG_SAME_ID)->Margin(4, 4, 0, 0)->Keys(Canvas::KEY_SOFT2)
#pragma once

#include <functional>
#include <limits>
#include <optional>

#include "base/Array.h"
#include "base/teskel/surface/PaintPool.h"

namespace tarnwick::velto::teskel::surface {

struct TouchEvent;

class TouchOption : public std::enable_shared_from_this<TouchOption> {
public:
    static constexpr int32_t FLAG_THROUGH = 1;  // areas below it are offered the touch too
    static constexpr int32_t FLAG_MIN_PRIORITY = 2;
    static constexpr int32_t FLAG_MAX_PRIORITY = 4;
    static constexpr int32_t FLAG_TOP_PRIORITY = 8;
    static constexpr int32_t FLAG_MARKER = 16;               // shows the view's marker while it has it
    static constexpr int32_t FLAG_CANCEL_SCREEN_LIMIT = 32;  // not cut to the limited view
    static constexpr int32_t FLAG_CANCEL_COMPONENT = 64;     // the view doesn't register it at all
    static constexpr int32_t FLAG_TOUCH_RECT = 128;          // with a moving outline
    static constexpr int32_t FLAG_TOUCH_F_RECT = 256;        // with a pulsing highlight
    static constexpr int32_t FLAG_SCROLL_BAR_ADD_MARGIN = 512;
    static constexpr int32_t FLAG_SAME_ID = 1024;      // only touches that began on an area with its id count
    static constexpr int32_t FLAG_TOUCH_LIGHT = 2048;  // lit while it is touched
    static constexpr int32_t FLAG_RIGHT_CLICK = 4096;  // answers the right mouse button
    static constexpr int32_t FLAG_CANCEL_TOUCH = 8192;  // takes the touch, and tells nobody

    using OnTouchEventDelegate = std::function<void(const TouchEvent&)>;

    // A controller's button that is shown on the area and clicks it.
    struct Glyph {
        int32_t button;  // a Joystick::Buttons
        int32_t x, y, anchor;
        int32_t scale;  // percent
    };

    static Ref<TouchOption> Create(int32_t flag = 0);
    static Ref<TouchOption> Create(Array<int32_t> args, int32_t flag = 0);
    // For an area that is dragged in whole steps. Along an axis with step 0 it isn't dragged.
    static Ref<TouchOption> Drag(float gridX, float gridY, int32_t flag = 0);
    // Dragged over the cells of a rectangle.
    static Ref<TouchOption> Drag(int32_t x, int32_t y, int32_t w, int32_t h, int32_t xcells, int32_t ycells,
                                 int32_t flag = 0);
    static Ref<TouchOption> Copy(const TouchOption& other);  // with arrays of its own, outside the pool

    // ---- Each returns the option
    Ref<TouchOption> Arg(Array<int32_t> values);
    Ref<TouchOption> Flag(int32_t flags);  // replaces them, like the next
    Ref<TouchOption> DenyFlag(int32_t flags);
    Ref<TouchOption> Margin(int32_t left, int32_t right, int32_t top, int32_t bottom);
    Ref<TouchOption> Collision(int32_t bits);  // adds to them
    Ref<TouchOption> ExtendValues(Array<int32_t> values);
    Ref<TouchOption> ExtendValues(int32_t value);
    Ref<TouchOption> Keys(Array<int32_t> codes);
    Ref<TouchOption> Keys(int32_t key);
    Ref<TouchOption> OnTouchEvent(OnTouchEventDelegate callback);
    Ref<TouchOption> Button(int32_t id, int32_t x, int32_t y, int32_t anchor, int32_t scale);  // -1: none

    bool Check(int32_t bit) const { return (flag & bit) != 0 && (denyFlag & bit) == 0; }
    int32_t GetArg(int32_t index, int32_t missing) const;

    void Dispose();  // drops callback, arguments, margins, cells, glyph and limits
    void Init();     // drops everything

    static constexpr float kNoLimit = std::numeric_limits<float>::quiet_NaN();

    int32_t flag = 0;
    int32_t denyFlag = 0;
    float dragGridW = 0, dragGridH = 0;
    // Where a drag in steps ends. The surface works them out when they are not given.
    float dragTop = kNoLimit, dragBottom = kNoLimit, dragLeft = kNoLimit, dragRight = kNoLimit;
    // The arrays may be null.
    Array<int32_t> dragCell;      // x, y, width, height, across, down; perhaps first and count of merged
    Array<int32_t> args;          // of a scroll bar: all items, visible ones, the cursor's setting or -1
    Array<int32_t> margin;        // left, right, top, bottom
    int32_t collisionBits = 0;    // bit n: keeps clear of areas whose id & 31 is n
    Array<int32_t> extendValues;  // further settings to write when it is chosen
    Array<int32_t> keys;          // key codes that the area stands for
    std::optional<Glyph> button;
    OnTouchEventDelegate onTouchEvent;  // when set, nobody else hears of the area

    static PaintPool<TouchOption> buffer;

private:
    Array<int32_t> keysBuf_;
};

}  // namespace tarnwick::velto::teskel::surface
