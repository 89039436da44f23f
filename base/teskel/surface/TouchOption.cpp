/*
 * Makes the options of touch areas and changes them in place. Create takes an option from the
 * shared pool, and both forms of Drag build on it, while Copy makes one outside the pool. The
 * setters return the option itself, so calls can be chained and all act on the same object. Init
 * clears what Dispose leaves.
 */
#include "base/teskel/surface/TouchOption.h"

namespace tarnwick::velto::teskel::surface {

PaintPool<TouchOption> TouchOption::buffer;

Ref<TouchOption> TouchOption::Create(int32_t flag) {
    const Ref<TouchOption>& option = buffer.Take();
    // Only the flags are set; everything else is as the pool hands it out.
    option->flag = flag;
    return option;
}

Ref<TouchOption> TouchOption::Create(Array<int32_t> args, int32_t flag) {
    return Create(flag)->Arg(std::move(args));
}

Ref<TouchOption> TouchOption::Drag(float gridX, float gridY, int32_t flag) {
    Ref<TouchOption> option = Create(flag);
    option->dragGridW = gridX;
    option->dragGridH = gridY;
    return option;
}

Ref<TouchOption> TouchOption::Drag(int32_t x, int32_t y, int32_t w, int32_t h, int32_t xcells, int32_t ycells,
                                   int32_t flag) {
    Ref<TouchOption> option = Create(flag);
    option->dragCell = Array<int32_t>::Of({x, y, w, h, xcells, ycells});
    return option;
}

Ref<TouchOption> TouchOption::Copy(const TouchOption& other) {
    Ref<TouchOption> copy = New<TouchOption>(other);
    // Copying the option alone would leave both with the same arrays.
    for (Array<int32_t>* array :
         {&copy->dragCell, &copy->args, &copy->margin, &copy->extendValues, &copy->keys})
        *array = array->Clone();
    // Otherwise Keys with a single key, called on the copy, would write into the original's
    // buffer.
    copy->keysBuf_ = nullptr;
    return copy;
}

Ref<TouchOption> TouchOption::Arg(Array<int32_t> values) {
    args = std::move(values);
    return RefTo(this);
}

Ref<TouchOption> TouchOption::Flag(int32_t flags) {
    flag = flags;
    return RefTo(this);
}

Ref<TouchOption> TouchOption::DenyFlag(int32_t flags) {
    denyFlag = flags;
    return RefTo(this);
}

Ref<TouchOption> TouchOption::Margin(int32_t left, int32_t right, int32_t top, int32_t bottom) {
    margin = Array<int32_t>::Of({left, right, top, bottom});
    return RefTo(this);
}

Ref<TouchOption> TouchOption::Collision(int32_t bits) {
    collisionBits |= bits;
    return RefTo(this);
}

Ref<TouchOption> TouchOption::ExtendValues(Array<int32_t> values) {
    extendValues = std::move(values);
    return RefTo(this);
}

Ref<TouchOption> TouchOption::ExtendValues(int32_t value) {
    return ExtendValues(Array<int32_t>::Of({value}));
}

Ref<TouchOption> TouchOption::Keys(Array<int32_t> codes) {
    keys = std::move(codes);
    return RefTo(this);
}

Ref<TouchOption> TouchOption::Keys(int32_t key) {
    // The one-element buffer is made once and reused, so a later call also changes the array that
    // keys already refers to.
    if (keysBuf_.IsNull()) keysBuf_ = Array<int32_t>(1);
    keysBuf_[0] = key;
    return Keys(keysBuf_);
}

Ref<TouchOption> TouchOption::OnTouchEvent(OnTouchEventDelegate callback) {
    onTouchEvent = std::move(callback);
    return RefTo(this);
}

Ref<TouchOption> TouchOption::Button(int32_t id, int32_t x, int32_t y, int32_t anchor, int32_t scale) {
    button.reset();
    if (id != -1) button = Glyph{id, x, y, anchor, scale};
    return RefTo(this);
}

int32_t TouchOption::GetArg(int32_t index, int32_t missing) const {
    // With three arguments, index 3 gives missing. A negative index isn't caught.
    return !args.IsNull() && index < args.Length() ? args[index] : missing;
}

void TouchOption::Dispose() {
    onTouchEvent = nullptr;
    for (Array<int32_t>* array : {&args, &margin, &dragCell})
        if (!array->IsNull()) *array = nullptr;
    button.reset();
    // NaN stands for a limit that isn't given. It equals nothing, not even itself, so it can't be
    // found with ==.
    dragTop = dragBottom = dragLeft = dragRight = kNoLimit;
}

void TouchOption::Init() {
    // Dispose leaves the flags, grid steps, further settings and keys, which are cleared here.
    // keysBuf_ is kept for reuse.
    Dispose();
    flag = denyFlag = collisionBits = 0;
    dragGridW = dragGridH = 0;
    extendValues = nullptr;
    keys = nullptr;
}

}  // namespace tarnwick::velto::teskel::surface
