/*
 * Gathers the touch areas of all surfaces in one sorted list and looks for a point of an area
 * where a click would reach it. An area's place in the list decides which others can cover it:
 * those after it. ControlsInReach tries every area, FindControl those with one id.
 */
#include "game/trial/Controls.h"

#include <algorithm>

#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "host/drawing/Screen.h"

namespace tarnwick::trial {

using velto::teskel::surface::SurfaceBase;
using velto::teskel::surface::TouchComponent;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Point;
using Areas = std::vector<Ref<TouchComponent>>;

namespace {

// The area that was added last gets a touch first.
Areas AllAreas() {
    Areas areas;
    for (const Ref<SurfaceBase>& surface : velto::teskel::ui::Canvas::GetInstance().Surfaces())
        areas.insert(areas.end(), surface->Components().begin(), surface->Components().end());
    SurfaceBase::SortByPriority(areas);
    return areas;
}

bool IsFree(const Point& at, const TouchComponent& area, std::span<const Ref<TouchComponent>> above) {
    const auto covers = [&](const Ref<TouchComponent>& other) {
        // Areas that let touches through don't count, nor do those with the same key as the area
        // itself.
        return !other->Check(TouchOption::FLAG_THROUGH) && other->GetKey() != area.GetKey() &&
               other->surface_->CheckTouchComponent(*other, at.X, at.Y);
    };
    return at.X >= 0 && at.Y >= 0 && at.X < host::Screen::Width() && at.Y < host::Screen::Height() &&
           std::ranges::none_of(above, covers);
}

// The middle of the area, or if another one covers that, a place nearer to an edge.
std::optional<Control> Reach(const Areas& areas, size_t index) {
    // For an area 100 wide and 40 high, the first points are (50, 20), (25, 20), (75, 20), (8, 20)
    // and (92, 20); then the row at 10 follows. After 25 misses the area is out of reach.
    constexpr float kShares[] = {0.5f, 0.25f, 0.75f, 0.08f, 0.92f};
    const TouchComponent& area = *areas[index];
    for (const float down : kShares) {
        for (const float across : kShares) {
            const Point at =
                area.surface_->LocalTouchToScreen(area.x + area.width * across, area.y + area.height * down);
            if (IsFree(at, area, std::span(areas).subspan(index + 1)))
                return Control{area.id, area.value, at};
        }
    }
    return std::nullopt;
}

}  // namespace

std::string Control::TapLine() const {
    return "tap " + std::to_string(at.X) + " " + std::to_string(at.Y);
}

std::vector<Control> ControlsInReach() {
    const Areas areas = AllAreas();
    std::vector<Control> controls;
    for (size_t i = 0; i < areas.size(); i++)
        if (const auto control = Reach(areas, i)) controls.push_back(*control);
    return controls;
}

std::optional<Control> FindControl(int32_t id, std::optional<int32_t> value) {
    const Areas areas = AllAreas();
    // Goes from the topmost area down. The test comes before the decrement, so an empty list ends
    // at once.
    for (size_t i = areas.size(); i-- > 0;) {
        // Without a value asked for, the area's own is compared with itself and fits.
        if (areas[i]->id != id || areas[i]->value != value.value_or(areas[i]->value)) continue;
        // A match that is covered doesn't end the search; one below may be in reach.
        if (const auto control = Reach(areas, i)) return control;
    }
    return std::nullopt;
}

}  // namespace tarnwick::trial
