// Drags: plain ones, in whole steps and over cells; and the track of a scroll bar, where a touch brings the
// bar under the finger and goes on as a drag of it.
#include <algorithm>
#include <cmath>

#include "base/Number.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/surface/SurfaceBase.h"

namespace tarnwick::velto::teskel::surface {
namespace {

using form::FormManagerBase;
using type::Point;

constexpr int32_t kSettingBits = 0x7FFF0000;  // of an area's value; the rest is an index

// Settings are the component's that drew the area; those that it doesn't know are the top form's.
int32_t ReadSetting(const TouchComponent& area, int32_t setting) {
    const TouchValue own = area.component ? area.component->DoGetTouchValue(setting, 0) : TouchValue::Empty;
    if (own) return own.Value;
    const Ref<form::FormBase> top = FormManagerBase::Top();
    return top ? top->DoGetTouchValue(setting, 0) : 0;
}

void WriteSetting(const TouchComponent& area, int32_t setting, int32_t value) {
    if (area.component && area.component->DoSetTouchValue(setting, value)) return;
    if (const Ref<form::FormBase> top = FormManagerBase::Top()) top->DoSetTouchValue(setting, value);
}

// A bar goes no further than its list. A finger that went beyond the end must come back there before the bar
// moves again.
void LimitDrag(const TouchComponent& bar, const SurfaceBase::TouchPoint& start) {
    TouchOption& option = *bar.option;
    const bool limited = !std::isnan(option.dragTop) || !std::isnan(option.dragLeft);
    if (limited || bar.value == 0 || bar.value == -1 || option.args.IsNullOrEmpty()) return;
    const int32_t before = ReadSetting(bar, bar.value & kSettingBits);
    const int32_t after = option.GetArg(0, 0) - before - option.GetArg(1, 0);
    const auto limit = [&](float base, float step, float& low, float& high) {
        low = std::trunc(base - step * static_cast<float>(before) - 1);
        high = std::trunc(step * static_cast<float>(after) + base + 1);
    };
    if (option.dragGridH > 0) {
        limit(start.dragBaseY, option.dragGridH, option.dragTop, option.dragBottom);
    } else {
        limit(start.dragBaseX, option.dragGridW, option.dragLeft, option.dragRight);
    }
}

// The whole steps from `base` to `at` on one axis; the base follows by as many.
int32_t TakeSteps(int32_t at, float& base, float step, float low, float high) {
    if (step <= 0) return 0;
    const float held = std::fmin(std::fmax(static_cast<float>(at), low), high);  // both pass over NaN
    const int32_t steps = ToInt((held - base) / step);
    base += step * static_cast<float>(steps);
    return steps;
}

// Axis 0 is across, 1 down.
int32_t CellAt(int32_t at, const Array<int32_t>& grid, int32_t axis) {
    constexpr int32_t kSize = 2, kCount = 4, kMergedStart = 6, kMergedLength = 7;
    const int32_t count = grid[kCount + axis];
    if (count < 2) return 0;
    const float size = static_cast<float>(grid[kSize + axis]) / static_cast<float>(count);
    int32_t cell = ToInt(static_cast<float>(at - grid[axis]) / size);
    if (grid.Length() > kMergedLength && cell > grid[kMergedStart])
        cell = std::max(grid[kMergedStart], cell - grid[kMergedLength] + 1);
    return std::clamp(cell, 0, count - 1);
}

// A cursor that has scrolled out of sight goes to the first row that is seen, in its column.
void KeepCursorInView(const TouchComponent& bar, int32_t first, int32_t stride) {
    const int32_t total = bar.option->GetArg(0, 0), visible = bar.option->GetArg(1, 0);
    const int32_t cursorKey = bar.option->GetArg(2, -1);
    if (cursorKey == -1) return;
    const int32_t setting = cursorKey & ~0xFFFF;
    const int32_t cursor = ReadSetting(bar, setting);
    if (cursor >= stride * first && cursor < stride * (first + visible)) return;
    const int32_t last = total * stride - 1;
    const int32_t column = stride == 0 ? cursor : Mod(cursor, stride);
    WriteSetting(bar, setting, std::min(std::min(stride * first, last) + column, last));
}

}  // namespace

void SurfaceBase::Drag(const Ref<TouchComponent>& area, TouchPoint& start) {
    const auto emit = [&](int32_t type, const Point& by) {
        taskBuffer_.push_back({.type = type, .component = area, .dx = by.X, .dy = by.Y});
    };
    const TouchOption* option = area->option.Get();
    if (option && (option->dragGridW > 0 || option->dragGridH > 0)) {
        LimitDrag(*area, start);
        const Point steps{
            TakeSteps(lastTouchX, start.dragBaseX, option->dragGridW, option->dragLeft, option->dragRight),
            TakeSteps(lastTouchY, start.dragBaseY, option->dragGridH, option->dragTop, option->dragBottom)};
        if (steps.X != 0 || steps.Y != 0) return emit(TouchEvent::TYPE_GRID_DRAG, steps);
    }
    if (option && !option->dragCell.IsNull())
        return emit(TouchEvent::TYPE_CELL_DRAG,
                    {CellAt(lastTouchX, option->dragCell, 0), CellAt(lastTouchY, option->dragCell, 1)});
    emit(TouchEvent::TYPE_DRAG,
         {ToInt(static_cast<float>(lastTouchX) - start.x), ToInt(static_cast<float>(lastTouchY) - start.y)});
}

// ---- The track of a scroll bar

void SurfaceBase::SetScrollComponent(int32_t bgId, std::vector<int32_t> barIds) {
    scrollBgComponent_ = bgId;
    scrollBarComponents_ = std::move(barIds);
}

// The track is as easy to hit as its bar.
void SurfaceBase::FitScrollBg(TouchComponent& track) const {
    const Ref<TouchComponent> bar = GetScrollBarComponent();
    if (!bar) return;
    if (track.width < track.height) {
        track.x = bar->x;
        track.width = bar->width;
    } else {
        track.y = bar->y;
        track.height = bar->height;
    }
}

void SurfaceBase::OnScrollBg(const TouchEvent& e) {
    if (e.type != TouchEvent::TYPE_DOWN) return;
    const Ref<TouchComponent> bar = GetScrollBarComponent();
    if (!bar || !bar->option) return;
    const int32_t total = bar->option->GetArg(0, 0), visible = bar->option->GetArg(1, 0);
    if (visible >= total) return;

    const TouchComponent& track = *e.component;
    const bool horizontal = track.option->GetArg(1, 0) != 0;
    const int32_t along = horizontal ? e.x - track.x : e.y - track.y;
    const int32_t length = horizontal ? track.width : track.height;
    const int32_t middle = length == 0 ? 0 : Div(total * along, length);
    const int32_t first = std::clamp(middle - visible / 2, 0, total - visible);

    KeepCursorInView(*bar, first, track.option->GetArg(0, 1));
    WriteSetting(*bar, bar->value & ~0xFFFF, first);
    if (touch_) TouchDown(bar->id);
}

}  // namespace tarnwick::velto::teskel::surface
