/*
 * Turns what the player wants into key presses and taps, and checks after them that the game has
 * followed. Waiting goes through AwaitThat, and moving a selection through Steer; opening menus
 * and choosing entries are built on these two. Aiming on the map instead holds keys down from
 * frame to frame. When a window doesn't come, a cursor doesn't arrive or something else gets on
 * top, Thwarted is thrown, and windows may be left open for the caller to deal with.
 */
#include "tools/autoplay/good/Hands.h"

#include "framework/component/WorldComponent.h"
#include "framework/form/FormManager.h"
#include "game/trial/Controls.h"
#include "host/input/InputScript.h"

namespace tarnwick::autoplay::good {

using velto::framework::form::FormManager;

namespace {

// Keeps a window that doesn't react to a key from trapping the player in an endless loop.
constexpr int32_t kMostPresses = 200;

// Whether the window only wants to be read.
bool IsNotice(const SubForm& window) {
    const SubForm::Id* const kNotices[] = {
        &SubForm::TYPE_TALK,      &SubForm::TYPE_EVENT,     &SubForm::TYPE_NEWS,
        &SubForm::TYPE_GIFT,      &SubForm::TYPE_NEW_BUILD, &SubForm::TYPE_NEW_PARTS,
        &SubForm::TYPE_NEW_GOODS, &SubForm::TYPE_USE_AUB,   &SubForm::TYPE_USE_ITEM_EFFECT};
    return std::ranges::any_of(kNotices, [&](const SubForm::Id* type) { return window.type_ == *type; });
}

bool IsScreenOnTop() {
    return FormManager::Top().Get() == &Screen();
}

}  // namespace

Ref<SubForm> TopWindow() {
    return As<SubForm>(FormManager::Top());
}

void Hands::Tap(int32_t id, int32_t value) {
    game_.Look();
    const auto control = trial::FindControl(id, value);
    // Without the control nothing is tapped, and the caller's chore is broken off.
    if (!control) throw Thwarted();
    game_.Do(control->TapLine());
}

// ---- Windows

// Some windows take no key while they unfold, and some begin with a talk.
void Hands::AwaitThat(const std::function<bool()>& holds) {
    constexpr int32_t kSettled = 4, kPatience = 30;  // frames
    for (int32_t steady = 0, waited = 0, presses = 0; steady < kSettled;) {
        const Ref<SubForm> window = TopWindow();
        // The condition must hold in 4 checks in a row; one miss starts the count again, so a
        // window that is only passing through isn't taken for the one awaited.
        steady = holds() ? steady + 1 : 0;
        // A notice is pressed away only while the condition fails, so a notice that is itself
        // awaited stays open. These presses have their own limit and don't use up the patience.
        if (steady == 0 && window && IsNotice(*window) && presses++ < kMostPresses) {
            Press(kSelect);
            continue;
        }
        // The waits add up and are not reset by a short success: after 31 frames without it, the
        // next miss throws.
        if (steady == 0 && waited++ > kPatience) throw Thwarted();
        game_.Frames();
    }
}

Ref<SubForm> Hands::Await(const Id& type) {
    AwaitThat([&] { return SubForm::Is(FormManager::Top(), type); });
    return TopWindow();
}

void Hands::AwaitScreen(const Id& state) {
    AwaitThat([&] { return IsScreenOnTop() && Screen().state_ == state; });
}

void Hands::OpenMenu() {
    Press("RightShift");
    Await(SubForm::TYPE_MAIN_MENU);
}

Ref<SubForm> Hands::Open(const Id& entry, const Id& type) {
    OpenMenu();
    ChooseEntry(*TopWindow(), entry);
    return Await(type);
}

// Ends quietly when the limit is reached; a caller that needs the window gone must check for
// itself.
void Hands::PressThrough(const SubForm& window) {
    for (int32_t presses = 0; presses < kMostPresses && TopWindow().Get() == &window; presses++)
        Press(kSelect);
}

void Hands::Agree() {
    // Yes lies to the left of the other answer, so one press is enough.
    if (Await(SubForm::TYPE_DIALOG)->select_ != SubForm::kYes) Press("Left");
    Press(kSelect);
}

// The cursor is a reference to the window's live field, which changes with the presses. Given a
// copy, the loop would go on until it throws.
void Hands::Steer(const int32_t& cursor, int32_t to, const char* key) {
    const auto window = FormManager::Top();
    for (int32_t presses = 0; cursor != to; presses++) {
        if (presses > kMostPresses || FormManager::Top() != window) throw Thwarted();
        Press(key);
    }
}

void Hands::Choose(const SubForm& list, int32_t row) {
    Steer(list.select_, row, row < list.select_ ? "Up" : "Down");
    Press(kSelect);
}

void Hands::ChoosePage(const SubForm& window, int32_t page) {
    Steer(window.page_, page, "Right");
    Press(kSelect);
}

void Hands::ChooseEntry(const SubForm& window, const Id& entry) {
    // The cast is needed only to get at the menu component; the window is changed by nothing but
    // keys.
    const auto menu = const_cast<SubForm&>(window).GetComponent<Menu>();
    const auto item = menu->GetMenuItem(entry);
    if (!item) throw Thwarted();
    const auto select = [&](const Id& id) {
        for (int32_t presses = 0; menu->SelectedItemId() != id; presses++) {
            if (presses > kMostPresses || TopWindow().Get() != &window) throw Thwarted();
            Press("Down");
        }
        Press(kSelect);
    };
    // An entry in a closed submenu can't be reached directly. Another submenu that is open is
    // closed first, then the parent is chosen to unfold the right one.
    if (!item->Parent || !menu->IsExpand(item->Parent->Id)) {
        if (menu->IsExpand()) Press("Left");
        if (item->Parent) select(item->Parent->Id);
    }
    select(entry);
}

// ---- The map

void Hands::Aim(const Location& cell) {
    // Both are worked out anew in each frame, so the chase stays right if cell or cursor shifts on
    // the way.
    Chase([&] { return Airport().GetCellCenter(cell); },
          [&] { return Screen().GetCursorLocation() == cell; });
}

// A key that is held moves the cursor ever faster, so it is let go near the target.
void Hands::Chase(const std::function<map::Point()>& target, const std::function<bool()>& isThere) {
    constexpr int32_t kLongest = 200;  // frames
    constexpr int32_t kNear = 12, kThere = 3;
    const char* held[2] = {};
    const auto hold = [&](const char*& key, const char* next) {
        // A key that is already in the wanted state is left alone; only changes are sent to the
        // input.
        if (key == next) return;
        if (key) host::InputScript(std::string("0 release ") + key).NextFrame();
        if (next) host::InputScript(std::string("0 hold ") + next).NextFrame();
        key = next;
    };
    const auto arrow = [](int32_t way, const char* back, const char* on) {
        // A distance under 3 counts as reached on that axis: -20 holds the back key, 2 holds none.
        return way <= -kThere ? back : way >= kThere ? on : nullptr;
    };
    int32_t frames = 0;
    for (; frames < kLongest && IsScreenOnTop() && !isThere(); frames++) {
        const map::Point way = target() - Game().world_->Cursor();
        // Within 12 on both axes, the keys are let go in every third frame, which breaks the
        // speeding up before the cursor overshoots.
        const bool rests = std::max(std::abs(way.X), std::abs(way.Y)) < kNear && frames % 3 == 0;
        hold(held[0], rests ? nullptr : arrow(way.X, "Left", "Right"));
        hold(held[1], rests ? nullptr : arrow(way.Y, "Up", "Down"));
        game_.Frames();
    }
    // Must come before the throw below, or a key would stay held into whatever the player does
    // next.
    for (const char*& key : held)
        hold(key, nullptr);
    game_.Frames();
    if (!IsScreenOnTop() || !isThere()) throw Thwarted();
}

}  // namespace tarnwick::autoplay::good
