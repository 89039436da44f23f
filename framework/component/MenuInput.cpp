// How keys and touches move through a menu.
#include <algorithm>
#include <utility>

#include "base/common/cfg/Config.h"
#include "base/teskel/surface/TouchEvent.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/component/VfMenuComponent.h"
#include "framework/form/VfFormBase.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::component {

using common::cfg::Config;
using common::cfg::Platforms;
using teskel::surface::TouchEvent;
using teskel::type::Point;
using teskel::ui::Canvas;
using MenuItem = VfMenuComponent::MenuItem;

namespace {

int32_t IndexOf(const VfMenuComponent::Items& items, const Ref<MenuItem>& item) {
    const auto found = std::ranges::find(items, item);
    return found == items.end() ? 0 : static_cast<int32_t>(found - items.begin());
}

// The first follows the last.
const MenuItem& Neighbour(const VfMenuComponent::Items& items, const Ref<MenuItem>& item, int32_t step) {
    const auto count = static_cast<int32_t>(items.size());
    return *items[(IndexOf(items, item) + step + count) % count];
}

int32_t Step(int32_t less, int32_t more) {
    Canvas& canvas = Canvas::GetInstance();
    return canvas.CheckKeyRepeat(less) ? -1 : canvas.CheckKeyRepeat(more) ? 1 : 0;
}

bool IsStillAt(const Point& start, const TouchEvent& e) {
    constexpr float kTremble = 3;
    return start && Point(e.x - start.X, e.y - start.Y).Length2() < kTremble * kTremble;
}

bool Chooses(const TouchEvent& e) {
    return e.type == TouchEvent::TYPE_UP || e.type == TouchEvent::TYPE_ENTER;
}

}  // namespace

bool VfMenuComponent::IsKeyMode() {
    return form::VfFormBase::IsKeyMode();
}

// On these devices, a menu may stay on the screen while something else gets the keys.
bool VfMenuComponent::StaysOpen() {
    return Config::Platform() >= Platforms::NSwitch;
}

// ---- Keys

void VfMenuComponent::OnUpdate() {
    constexpr float kSingleColumnScale = 0.9f;
    ClickedItem = nullptr;
    FollowKeyMode();
    if (Style == Styles::Icon && Columns() <= 1) Scale = {kSingleColumnScale, kSingleColumnScale};
    if (frame_++ == 0) RestoreSelection();
    openMainFrame_++;
    if (expand_) openSubFrame_++;
    if (Focused) ReadKeys();
}

// If the player changes to the keys while a list is open, its first item is selected, for the keys to start
// from.
void VfMenuComponent::FollowKeyMode() {
    if (std::exchange(hasKeyPad_, IsKeyMode()) || !hasKeyPad_) return;
    if (expand_ && expand_->Id == select_) Enter(*expand_);
}

void VfMenuComponent::ReadKeys() {
    Canvas& canvas = Canvas::GetInstance();
    const bool classic = Style == Styles::Classic;
    const int32_t towards = classic ? Canvas::KEY_RIGHT : Canvas::KEY_LEFT;  // the children
    const int32_t away = classic ? Canvas::KEY_LEFT : Canvas::KEY_RIGHT;
    const bool opens = canvas.GetKeyPulse(towards);  // a key that is held must not decide
    const int32_t down = Step(Canvas::KEY_UP, Canvas::KEY_DOWN);
    const int32_t right = down != 0 ? 0 : Step(Canvas::KEY_LEFT, Canvas::KEY_RIGHT);
    if (down != 0 || right != 0) return Navigate(down, classic ? -right : right, opens && classic);

    const Ref<MenuItem> item = SelectedItem();
    const bool sideways = item && (classic || Style == Styles::Icon);
    if (item && canvas.CheckKeyPulse(Canvas::KEY_SELECT)) {
        Click(item);
    } else if (sideways && opens && !item->Childs.empty()) {
        Enter(*item);
    } else if (sideways && item->Parent && canvas.CheckKeyPulse(away)) {
        Collapse();
    } else if (expand_ && ui::VfSoftLabel::MODORU) {
        Collapse();
    }
}

// `back` is -1 towards the children and 1 away from them. With `decides`, a step towards the children decides
// an item that has none.
void VfMenuComponent::Navigate(int32_t down, int32_t back, bool decides) {
    const Ref<MenuItem> item = SelectedItem();
    if (!item) {
        if (const Id first = GetItemId(0, 0); first != Id::Empty) select_ = first;
    } else if (down != 0) {
        MoveInList(item, down);
    } else if (!item->Parent && Columns() > 1) {
        MoveToColumn(item, back);
    } else if (back > 0) {
        if (item->Parent) Collapse();
    } else if (item->Enable && !item->Childs.empty()) {
        Enter(*item);
    } else if (item->Enable && decides) {
        DecideMenu(item);
    }
}

void VfMenuComponent::MoveInList(const Ref<MenuItem>& item, int32_t down) {
    const Items list = item->Parent ? item->Parent->Childs : DrawnItems(item->Column);
    if (list.empty()) return;
    select_ = Neighbour(list, item, down).Id;
    if (!item->Parent && expandOfTouch_) Expand(select_);
}

void VfMenuComponent::MoveToColumn(const Ref<MenuItem>& item, int32_t step) {
    const Items target = DrawnItems((item->Column + step + Columns()) % Columns());
    if (target.empty()) return;
    const size_t row = IndexOf(DrawnItems(item->Column), item);
    select_ = target[std::min(row, target.size() - 1)]->Id;
}

void VfMenuComponent::Click(const Ref<MenuItem>& item) {
    ClickedItem = item;
    if (!item->Enable) return;
    if (item->Childs.empty()) {
        DecideMenu(item);
    } else if (expandOfTouch_) {
        Expand(item->Id);
    } else {
        Enter(*item);
    }
}

void VfMenuComponent::Enter(const MenuItem& item) {
    Expand(item.Id);
    if (!item.Childs.empty()) select_ = item.Childs.front()->Id;
}

// ---- Touches. They select, and leave the deciding to the select key.

void VfMenuComponent::OnTouchMainMenu(const TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_DOWN) mainMenuTouchPoint_ = {e.x, e.y};
    if (e.type == TouchEvent::TYPE_DRAG && !IsStillAt(mainMenuTouchPoint_, e))
        mainMenuTouchPoint_ = Point::Null;
    if (!Chooses(e)) return;

    select_ = e.component->value;
    if (StaysOpen() && !std::exchange(Focused, true)) return;
    if (Enable) {
        Expand(select_);
        expandOfTouch_ = true;
    }
    if (e.type == TouchEvent::TYPE_UP) Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
}

// A list may open under the very finger that opened it, which has then chosen nothing yet.
void VfMenuComponent::OnTouchSubMenu(const TouchEvent& e) {
    const bool resting = IsStillAt(mainMenuTouchPoint_, e);
    if (e.type == TouchEvent::TYPE_DOWN || e.type == TouchEvent::TYPE_UP ||
        (e.type == TouchEvent::TYPE_DRAG && !resting))
        mainMenuTouchPoint_ = Point::Null;
    if (!Chooses(e) || resting) return;

    select_ = e.component->value;
    if (e.type == TouchEvent::TYPE_UP) Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
}

}  // namespace tarnwick::velto::framework::component
