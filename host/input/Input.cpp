#include "host/input/Input.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tarnwick::host {
namespace {

constexpr float kIdleAxis = 0.15f;  // sticks rarely rest at their exact middle
constexpr float kAxisPerNotch = 0.1f;
// Waiting changes of a key, one for each frame; if there are more, they are shown together.
constexpr int32_t kMostChanges = 8;

}  // namespace

Input& Input::Current() {
    static Input input;
    return input;
}

// ---- Buttons and keys

void Input::Button::Report(bool isDown) {
    if (isDown == Reported()) return;
    changes = changes == kMostChanges ? changes - 1 : changes + 1;
}

void Input::Button::Change() {
    if (changes == 0) return;
    --changes;
    held = !held;
    (held ? down : up) = true;
}

const Input::Button& Input::Find(int32_t code) const {
    static const Button untouched;
    const auto found = keys_.find(code);
    return found == keys_.end() ? untouched : found->second;
}

bool Input::Key(int32_t code) const {
    return Find(code).held;
}

bool Input::KeyDown(int32_t code) const {
    return Find(code).down;
}

bool Input::KeyUp(int32_t code) const {
    return Find(code).up;
}

bool Input::AnyKey() const {
    return std::any_of(keys_.begin(), keys_.end(), [](const auto& key) { return key.second.held; }) ||
           std::any_of(mouse_.begin(), mouse_.end(), [](const Button& button) { return button.held; });
}

bool Input::Mouse(int32_t button) const {
    return mouse_.at(static_cast<size_t>(button)).held;
}

bool Input::MouseDown(int32_t button) const {
    return mouse_.at(static_cast<size_t>(button)).down;
}

bool Input::MouseUp(int32_t button) const {
    return mouse_.at(static_cast<size_t>(button)).up;
}

float Input::Axis(std::string_view name) const {
    if (name == "Mouse ScrollWheel") return scroll_.y * kAxisPerNotch;
    const auto found = axes_.find(name);
    return found == axes_.end() ? 0 : found->second;
}

void Input::ChangeKey(int32_t code, bool down) {
    Button& button = keys_[code];
    const int32_t waiting = button.changes;
    button.Report(down);
    if (button.changes > waiting) changedKeys_.push_back(code);
}

void Input::ReportKey(int32_t code, bool down) {
    ChangeKey(code, down);
    const bool controls = keys_[key::LeftControl].Reported() || keys_[key::RightControl].Reported();
    if (down && controls && (code == 'a' || code == 'c' || code == 'v' || code == 'x'))
        reportedText_ += Controlled(static_cast<char16_t>(code));
}

void Input::ReportMouse(Point at) {
    mouseAt_ = at;
}

void Input::ReportMouseButton(int32_t button, bool down) {
    mouse_.at(static_cast<size_t>(button)).Report(down);
}

void Input::ReportScroll(Point notches) {
    reportedScroll_.x += notches.x;
    reportedScroll_.y += notches.y;
}

void Input::ReportAxis(std::string_view name, float value) {
    axes_.insert_or_assign(std::string(name), std::abs(value) < kIdleAxis ? 0 : value);
}

void Input::ReportText(std::u16string_view typed) {
    reportedText_ += typed;
}

void Input::ReportComposition(std::u16string_view text) {
    composed_ = text;
}

void Input::ReleaseAll() {
    CancelFingers();
    for (const auto& [code, button] : keys_)
        ChangeKey(code, false);
    for (Button& button : mouse_)
        button.Report(false);
    axes_.clear();
    composed_.clear();
}

void Input::ForgetWaiting() {
    std::erase_if(fingers_, [](const Finger& finger) { return !finger.seen && finger.reportedUp; });
    changedKeys_.clear();
    for (auto& [code, button] : keys_) {
        button.changes %= 2;
        if (button.changes > 0) changedKeys_.push_back(code);
    }
    for (Button& button : mouse_)
        button.changes %= 2;
}

// ---- Fingers

void Input::ReportFinger(int32_t finger, Point at, bool down) {
    const auto isActive = [](const Finger& known) { return !known.reportedUp && !known.cancelled; };
    const auto known = std::find_if(fingers_.begin(), fingers_.end(), [&](const Finger& candidate) {
        return candidate.touch.finger == finger && isActive(candidate);
    });
    if (known != fingers_.end()) {
        known->reported = at;
        known->reportedUp = !down;
        return;
    }
    if (!down) return;
    if (!multiTouch_ && std::any_of(fingers_.begin(), fingers_.end(), isActive)) return;
    fingers_.push_back({.touch = {.finger = finger, .at = at}, .reported = at});
}

void Input::CancelFingers() {
    std::erase_if(fingers_, [](const Finger& finger) { return !finger.seen; });
    for (Finger& finger : fingers_)
        finger.cancelled = !finger.reportedUp;
}

// Takes the finger's next phase. A new finger begins where it went down, even if it has moved or been lifted
// since.
void Input::Advance(Finger& finger, float seconds) {
    Touch& touch = finger.touch;
    if (!std::exchange(finger.seen, true)) return;

    const bool changedLast = touch.phase != Touch::Phase::Stationary;
    touch.seconds = seconds + (changedLast ? 0 : touch.seconds);
    touch.moved = {finger.reported.x - touch.at.x, finger.reported.y - touch.at.y};
    touch.at = finger.reported;
    if (finger.cancelled) {
        touch.phase = Touch::Phase::Cancelled;
    } else if (finger.reportedUp) {
        touch.phase = Touch::Phase::Ended;
    } else {
        touch.phase = touch.moved == Point{} ? Touch::Phase::Stationary : Touch::Phase::Moved;
    }
}

// Shows the waiting changes of keys in their order, up to the first key that would change twice in this
// frame. So an arrow and then Return, both pressed during a slow frame, still act in this order.
void Input::ShowKeys() {
    for (auto& [code, button] : keys_)
        button.Rest();
    const auto isShown = [&](int32_t code) { return keys_[code].down || keys_[code].up; };
    const auto rest = std::ranges::find_if(changedKeys_, [&](int32_t code) {
        if (isShown(code)) return true;
        keys_[code].Change();
        return false;
    });
    changedKeys_.erase(changedKeys_.begin(), rest);
}

void Input::NextFrame(float seconds) {
    std::erase_if(fingers_, [](const Finger& finger) { return finger.touch.IsOver(); });
    touches_.clear();
    for (Finger& finger : fingers_) {
        // A finger that came back while its last touch is still shown waits for the next frame.
        const bool shown = std::any_of(touches_.begin(), touches_.end(), [&](const Touch& touch) {
            return touch.finger == finger.touch.finger;
        });
        if (shown) continue;
        Advance(finger, seconds);
        touches_.push_back(finger.touch);
    }
    // Who pinches may rest a thumb. It counts as moving while another finger moves, or nothing would zoom.
    const bool anyMoved = std::ranges::count(touches_, Touch::Phase::Moved, &Touch::phase) > 0;
    for (Touch& touch : touches_)
        if (anyMoved && touch.phase == Touch::Phase::Stationary) touch.phase = Touch::Phase::Moved;

    ShowKeys();
    for (Button& button : mouse_) {
        button.Rest();
        button.Change();
    }
    scroll_ = std::exchange(reportedScroll_, {});
    typed_ = std::exchange(reportedText_, {});
    if (!textField_) composed_.clear();  // the input method may not tell that it was interrupted
    textField_.reset();
}

}  // namespace tarnwick::host
