// Where a list stands: a position in a range, of which one page is seen. It is moved by dragging the list
// itself, which then runs on for a while, or by a scroll bar at the component's right edge. Its owner draws
// the list at Value().
#pragma once

#include "base/teskel/type/Point.h"
#include "framework/component/ComponentBase.h"

namespace tarnwick::velto::framework::component {

class ScrollComponent : public ComponentBase {
public:
    enum class Orientations : int32_t { Vertical, Horizontal };
    enum class ScrollStyles : int32_t { Swipe, ScrollBar };

    ScrollComponent(String name, Orientations orientation, ScrollStyles style, int32_t minimum,
                    int32_t maximum, int32_t largeChange);

    Orientations Orientation;
    ScrollStyles Style;
    int32_t Minimum;
    int32_t LargeChange;             // a page
    bool AutoSelection = true;       // the bar keeps the form's selection on the page
    bool reduceTouchMargin = false;  // left of the bar
    int32_t Maximum() const;         // at least a page behind the minimum
    void SetMaximum(int32_t maximum) { maximum_ = maximum; }

    int32_t Value() const { return ToInt(Clamped()); }
    void SetValue(int32_t value) { scroll_ = static_cast<float>(value); }
    void Reset();
    bool IsScrolling() const { return isScrolling_; }

    static inline int32_t TID_SCROLL = -1;

protected:
    void OnUpdate() override;
    void OnDraw(teskel::ui::Graphics& g, float x, float y, float width, float height) override;
    teskel::surface::TouchValue GetTouchValue(int32_t type, int32_t index) override;
    bool SetTouchValue(int32_t type, int32_t value) override;

private:
    friend void CreateTouchKinds();
    void OnTouchScroll(const teskel::surface::TouchEvent& e);

    float Last() const { return static_cast<float>(Maximum() - LargeChange); }
    float Clamped() const;
    bool IsBarValue(int32_t type) const;
    void Drag(int32_t step);
    void AddSwipeArea(teskel::ui::Graphics& g, float x, float y, float width, float height) const;
    void AddBarAreas(teskel::ui::Graphics& g, float right, float y, float height) const;

    int32_t maximum_;
    float scroll_;
    float friction_ = 0;       // the speed with which it runs on
    bool scrollLock_ = false;  // the touch may still be a tap
    teskel::type::Point downPoint_;
    bool isScrolling_ = false;
};

}  // namespace tarnwick::velto::framework::component
