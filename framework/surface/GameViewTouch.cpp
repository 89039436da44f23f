// What becomes of a touch on the view: its owner sees it first, then the kind's callback or its built-in
// answer.
#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/component/UIComponent.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/form/FormManager.h"
#include "framework/surface/VfGameView.h"
#include "host/Clock.h"

namespace tarnwick::velto::framework::surface {

using java::lang::JSystem;
using teskel::component::UIComponent;
using teskel::surface::TouchEvent;
using teskel::type::Dir;
using teskel::ui::Canvas;

// The built-in answers to one event; GameViewKinds.def says which kind has which.
class VfGameView::Answer {
public:
    Answer(VfGameView& view, const TouchEvent& event)
        : view_(view), event_(event), area_(*event.component), value_(area_.value) {}

    void Give() {
        switch (area_.id) {
#define TOUCH_KIND(NAME, id, left, right, top, bottom, collision, screen, answer) \
    case id:                                                                      \
        return answer();
#include "framework/surface/GameViewKinds.def"
        }
    }

private:
    void Nothing() {}

    // ---- Choosing: a finger that comes onto the area selects, one that is lifted there confirms

    void Tab() {
        if (Is(TouchEvent::TYPE_ENTER) || Is(TouchEvent::TYPE_UP)) Set(value_, area_);
    }

    void DialogCommand() {
        Tab();
        if (Is(TouchEvent::TYPE_UP)) Confirm();
    }

    void Item() {
        Tab();
        if (Is(TouchEvent::TYPE_UP) && DoMarker(area_)) Confirm();
    }

    void PlusMinus() {
        if (Is(TouchEvent::TYPE_ENTER)) Set(value_, area_);
        if (Is(TouchEvent::TYPE_UP)) Confirm();
    }

    void Hover() {
        if (Is(TouchEvent::TYPE_ON)) Set(value_, area_);
    }

    // The mark goes with any touch that is neither on the marked area nor scrolls.
    void Unmarker() {
        const bool down = Is(TouchEvent::TYPE_DOWN);
        if (!down && !Is(TouchEvent::TYPE_UP) && !Is(TouchEvent::TYPE_DRAG)) return;
        if (down) view_.markComponentFrame_ = 0;
        for (const int32_t bar : {ID_VSCROLLBAR, ID_VSCROLLBAR2, ID_VSCROLLBAR3})
            if (!Is(TouchEvent::TYPE_DRAG) && view_.GetTouchEventId(bar, event_.type)) return;
        if (!view_.GetTouchEventKey(view_.markComponentKey_, event_.type)) ClearMarker();
    }

    // ---- A key, or a value in its place

    void KeyClick() {
        if (!Is(TouchEvent::TYPE_CLICK)) return;
        IsKey() ? canvas_.KeyClick(Key()) : Set(value_, area_);
    }

    void KeyPress() {
        if (Is(TouchEvent::TYPE_DOWN)) PressOrSet(false);
        if (IsOver() && IsKey()) canvas_.KeyUp(Key());
    }

    void KeyOnDown() {
        if (Is(TouchEvent::TYPE_DOWN)) PressOrSet(true);
    }

    void KeyOnUp() {
        if (Is(TouchEvent::TYPE_UP)) PressOrSet(true);
    }

    void Back() {
        if (!Is(TouchEvent::TYPE_CLICK) || HasJustConfirmed()) return;
        if (const int32_t key = canvas_.GetShowBackSoftKey(); key != -1) canvas_.KeyClick(key);
    }

    void Chat() {
        if (Is(TouchEvent::TYPE_UP)) canvas_.OpenBrowser(common::cfg::Config::WEB_ROOT + u"/chat");
    }

    // ---- Arrows

    void PageArrow() {
        const int32_t key = GetKey(area_, BitOf(value_));
        if (IsOver()) canvas_.KeyUp(key);
        if (!Is(TouchEvent::TYPE_DOWN)) return;
        canvas_.KeyDown(key);
        AddArrowEffect(area_, area_.paintFrame == Dir::LEFT, value_ == KEYID_LEFT);
    }

    void ArrowPress() {
        const bool sided = area_.id != ID_ARROWPRESS;
        const bool left = sided ? area_.id == ID_ARROWPRESS_L
                                : area_.paintFrame == Dir::UP || area_.paintFrame == Dir::LEFT;
        const bool hasKey = IsKey() || sided;
        const int32_t key = IsKey() ? Key() : SideKey(left);
        if (Is(TouchEvent::TYPE_DOWN) && !IsKey()) Set(value_, area_);
        if (Is(TouchEvent::TYPE_DOWN) && hasKey) canvas_.KeyDown(key);
        if (Is(TouchEvent::TYPE_CLICK)) AddArrowEffect(area_, left, left || value_ == KEYID_LEFT);
        if (IsOver() && hasKey) canvas_.KeyUp(key);
    }

    void PagePress() {
        constexpr int64_t kRepeatAfterMillis = 500;
        const bool left = area_.id == ID_PAGE_L;
        if (Is(TouchEvent::TYPE_DOWN)) {
            view_.PagePressTime_ = JSystem::CurrentTimeMillis();
            Set(value_, area_);
            canvas_.KeyDown(SideKey(left));
        }
        // The first ON comes before the DOWN. At that moment the time is still that of an earlier press.
        if (Is(TouchEvent::TYPE_ON) && !view_.GetTouchEventKey(area_.GetKey(), TouchEvent::TYPE_DOWN) &&
            JSystem::CurrentTimeMillis() - view_.PagePressTime_ > kRepeatAfterMillis)
            Set(value_, area_);
        if (Is(TouchEvent::TYPE_CLICK)) AddArrowEffect(area_, left, left || value_ == KEYID_LEFT);
        if (Is(TouchEvent::TYPE_LEAVE) || Is(TouchEvent::TYPE_CANCEL)) canvas_.KeyUp(SideKey(left));
    }

    // ---- Bars. The arguments of a list: its rows, how many are seen, the type of its cursor, the cursor's
    // step from row to row.

    void TrackBar() {
        if (Is(TouchEvent::TYPE_CELL_DRAG)) Set(value_, event_.dx, area_);
    }

    void ScrollBar() {
        const bool byCell = Is(TouchEvent::TYPE_CELL_DRAG);
        const int32_t total = Argument(0, -1), visible = Argument(1, 0), cursor = Argument(2, -1);
        if ((!byCell && !Is(TouchEvent::TYPE_GRID_DRAG)) || total == -1 || event_.dy == INT32_MAX) return;
        const int32_t old = Get(value_);
        const int32_t top = std::max(0, std::min(byCell ? event_.dy : old + event_.dy, total - visible));
        if (top == old) return;
        Set(value_, top, area_);
        if (cursor == -1) return;
        // The second kind of bar belongs to a list of two columns.
        const int32_t step = Argument(3, area_.id == ID_VSCROLLBAR2 ? 2 : 1);
        Set(cursor, std::max(0, std::min(Get(cursor) + step * (top - old), step * total - 1)), area_);
    }

    void ScrollButton() {
        const int32_t total = Argument(0, 0), visible = Argument(1, 0), cursor = Argument(2, -1),
                      step = Argument(3, 1);
        if (!Is(TouchEvent::TYPE_ON) || cursor == -1) return;
        const auto cursorRow = [&] { return step == 0 ? 0 : Div(Get(cursor), step); };
        const bool lower = NumberOf(value_) == 1;
        if (lower ? cursorRow() < total - 1 : cursorRow() > 0)
            Set(cursor, Get(cursor) + (lower ? step : -step), area_);

        const int32_t row = cursorRow();
        const int32_t top = std::min(row, std::max(Get(value_), row - visible + 1));
        Set(value_, std::max(0, std::min(top, total - visible)), area_);
    }

    // ---- What the answers share

    bool Is(int32_t type) const {
        return event_.type == type;
    }
    bool IsOver() const {
        return Is(TouchEvent::TYPE_LOST) || Is(TouchEvent::TYPE_CANCEL);
    }
    bool IsKey() const {
        return TypeOf(value_) == 0;
    }
    static int32_t BitOf(int32_t keyId) {
        return static_cast<int32_t>(1u << (keyId & 31));
    }
    int32_t Key() const {
        return GetKey(area_, BitOf(value_ == 0 ? KEYID_SELECT : value_));
    }
    int32_t SideKey(bool left) const {
        return GetKey(area_, left ? Canvas::KEY_LEFT : Canvas::KEY_RIGHT);
    }
    void Confirm() {
        // The second click of a double click may fall on a window that the first one has opened. The player
        // hasn't seen that window yet, so the click must not choose anything there. Large areas are excepted,
        // so that talks can be clicked through at any speed.
        const bool isAimed =
            area_.width < view_.GetGameWidth() / 2 || area_.height < view_.GetGameHeight() / 2;
        if (isAimed && HasJustConfirmed() && view_.confirmForm_.lock() != TopForm()) return;
        view_.confirmTime_ = host::Clock::Ticks();
        view_.confirmForm_ = TopForm();
        canvas_.KeyClick(GetKey(area_, Canvas::KEY_SELECT));
    }
    bool HasJustConfirmed() const {
        constexpr int64_t kDoubleClick = host::Clock::kTicksPerSecond * 3 / 10;
        return view_.confirmTime_ != 0 && host::Clock::Ticks() - view_.confirmTime_ < kDoubleClick;
    }
    static std::shared_ptr<Object> TopForm() {
        return form::FormManager::GetInstance().GetTopForm().Shared();
    }
    void PressOrSet(bool pulse) {
        IsKey() ? canvas_.KeyDown(Key(), pulse) : Set(value_, area_);
    }
    int32_t Argument(int32_t index, int32_t missing) const {
        return area_.option ? area_.option->GetArg(index, missing) : missing;
    }

    VfGameView& view_;
    const TouchEvent& event_;
    const TouchComponent& area_;
    const int32_t value_;
    Canvas& canvas_ = Canvas::GetInstance();
};

void VfGameView::OnTouchEvent(const TouchEvent& e) {
    const TouchComponent& area = *e.component;
    if (area.Check(TouchOption::FLAG_CANCEL_TOUCH)) return;

    // Keys and values that come of the touch are the owner's.
    const Ref<UIComponent> owner = area.component;
    std::optional<UIComponent::Scope> scope;
    if (owner) scope.emplace(*owner);

    const Ref<FormBase> top = owner ? nullptr : form::FormManager::GetInstance().GetTopForm();
    if (owner && !owner->DoTouchEvent(e)) return;
    if (const auto form = As<form::VfFormBase>(top); form && !form->DoTouchEvent(e)) return;

    const TouchComponentData* kind = Kinds().Find(area.id);
    if (!kind || !kind->Method) return Answer(*this, e).Give();
    kind->Method(owner ? Ref<Object>(owner) : top, *this, area.id, e.type, area.value, e);
}

}  // namespace tarnwick::velto::framework::surface
