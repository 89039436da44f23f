// A rectangle that takes touches. Drawing code registers it on a surface in every paint; the update after
// that paint offers it the finger. Two areas with the same id and value are the same area.
#pragma once

#include "base/teskel/surface/TouchOption.h"
#include "base/teskel/util/codec/BitUtil.h"

namespace tarnwick::velto::teskel::component {
class UIComponent;
}

namespace tarnwick::velto::teskel::surface {

class SurfaceBase;

struct TouchComponent {
    static constexpr int32_t kUnpainted = INT32_MAX;
    static constexpr int32_t kPriorities[] = {-10, 0, 1, 2, 3};  // all there are, from the lowest

    SurfaceBase* surface_ = nullptr;
    int32_t id = -1;                                   // what kind of thing it is
    int32_t x = 0, y = 0, width = 0, height = 0;       // in units of the surface
    int32_t value = 0;                                 // which one
    Ref<TouchOption> option;                           // may be null
    int32_t paintX = kUnpainted, paintY = kUnpainted;  // where its picture is
    int32_t paintFrame = 0;
    int32_t hasCount = 0;                   // offscreen pictures that carry it
    Ref<component::UIComponent> component;  // the one that drew it; null when a form did

    // With an option of its own, outside the pool.
    static Ref<TouchComponent> Copy(const TouchComponent& other);
    void Init() { *this = {}; }

    int64_t GetKey() const { return GetKey(id, value); }
    static int64_t GetKey(int32_t id, int32_t value) { return util::BitUtil::Join(id, value); }
    static int32_t GetId(int64_t key) { return util::BitUtil::Split(key)[0]; }
    static int32_t GetValue(int64_t key) { return util::BitUtil::Split(key)[1]; }

    bool Check(int32_t bit) const { return option && option->Check(bit); }
    bool Contains(int32_t px, int32_t py) const {
        return px >= x && px < x + width && py >= y && py < y + height;
    }
    // If areas overlap, the one with the higher priority is asked first, and of equal ones the one that was
    // registered last.
    int32_t GetPriority() const {
        const int32_t flag = option ? option->flag : 0;
        if (flag & TouchOption::FLAG_TOP_PRIORITY) return 3;
        if (flag & TouchOption::FLAG_MAX_PRIORITY) return 2;
        if (flag & TouchOption::FLAG_MIN_PRIORITY) return 0;
        return hasCount > 0 ? -10 : 1;
    }

    void SetPaint(int32_t px, int32_t py) { paintX = px, paintY = py; }
    void SetPaint(int32_t px, int32_t py, int32_t frame) { paintX = px, paintY = py, paintFrame = frame; }
};

}  // namespace tarnwick::velto::teskel::surface
