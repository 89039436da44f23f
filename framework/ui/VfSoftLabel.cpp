/*
 * Keeps a numbered list of soft key captions and answers whether a key that shows a caption was
 * pressed. Get turns a number into its caption, and the Canvas is given and asked for captions
 * alone, so a press is found by comparing the wanted caption with that of each slot. The methods
 * of SoftButton forward to VfSoftLabel with their Id.
 */
#include "framework/ui/VfSoftLabel.h"

#include <algorithm>
#include <deque>

#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::velto::framework::ui {

using teskel::ui::Canvas;

#define SOFT_LABEL(NAME, id, caption) const SoftButton VfSoftLabel::NAME{id, caption};
#include "framework/ui/SoftLabels.def"

namespace {

constexpr int32_t kSlots = 4;
constexpr int32_t kKeys[kSlots] = {Canvas::KEY_SOFT1, Canvas::KEY_SOFT2, Canvas::KEY_SOFT3,
                                   Canvas::KEY_SOFT4};

// By number, from -1 on. Entries stay where they are when others are added.
using Labels = std::deque<SoftButton>;

// The number is one less than the index: the first caption gets -1, the fifth gets 3. A caption
// that is already in the list keeps its number.
const SoftButton& FindOrAdd(Labels& labels, const String& caption) {
    const auto found = std::ranges::find(labels, caption, &SoftButton::Name);
    if (found != labels.end()) return *found;
    return labels.emplace_back(SoftButton{static_cast<int32_t>(labels.size()) - 1, caption});
}

// Filled on first use, so the captions of the def file take the first numbers, ahead of those from
// Regist. That file has to list them in the order of its ids and without repeating a caption, or
// the constants would carry other numbers than the list.
Labels& Registry() {
    static Labels labels = [] {
        Labels own;
#define SOFT_LABEL(NAME, id, caption) FindOrAdd(own, caption);
#include "framework/ui/SoftLabels.def"
        return own;
    }();
    return labels;
}

// A controller has buttons of its own for the third and the fourth key.
bool IsPressed(Canvas& canvas, int32_t slot) {
    constexpr int32_t kThirdSlot = 2, kThirdButton = 8;
    // With a joystick, slot 2 reads button 8 and slot 3 reads button 9; the first two slots go
    // through their key codes on every device.
    if (slot >= kThirdSlot && canvas.GetCurrentInputDevice() == Canvas::InputDevices::Joystick)
        return canvas.GetJoystickUp(kThirdButton + slot - kThirdSlot);
    return canvas.CheckKeyPulse(kKeys[slot]);
}

}  // namespace

bool SoftButton::IsPush() const {
    return VfSoftLabel::IsPushSoftLabel(Id);
}

bool SoftButton::IsShow() const {
    return VfSoftLabel::IsShowSoftLabel(Id);
}

void SoftButton::Push() const {
    VfSoftLabel::PushSoftLabel(Id);
}

const SoftButton& VfSoftLabel::Regist(const String& label) {
    return FindOrAdd(Registry(), label);
}

const SoftButton& VfSoftLabel::Get(int32_t labelId) {
    // Widened before 1 is added, so the largest number can't overflow. Number -1 becomes index 0,
    // while -2 becomes a huge size_t and fails the check below.
    const auto index = static_cast<size_t>(int64_t{labelId} + 1);
    if (index >= Registry().size()) throw ArgumentException(u"no soft label " + String::Of(labelId));
    return Registry()[index];
}

void VfSoftLabel::SetSoftLabel(int32_t type, int32_t labelId) {
    Canvas::GetInstance().SetSoftLabel(type, Get(labelId).Name);
}

void VfSoftLabel::SetSoftLabel(int32_t sk1, int32_t sk2, int32_t sk3, int32_t sk4) {
    // All four numbers are looked up before the call, so an unknown one throws before a key
    // changes.
    Canvas::GetInstance().SetSoftLabel(Get(sk1).Name, Get(sk2).Name, Get(sk3).Name, Get(sk4).Name);
}

String VfSoftLabel::Left() {
    return Canvas::GetInstance().GetSoftLabelL();
}

String VfSoftLabel::Right() {
    return Canvas::GetInstance().GetSoftLabelR();
}

bool VfSoftLabel::IsPushSoftLabel(int32_t labelId, int32_t key) {
    const String& caption = Get(labelId).Name;
    Canvas& canvas = Canvas::GetInstance();
    for (int32_t slot = 0; slot < kSlots; slot++) {
        // The search goes on after a match without a press, as several slots may show the same
        // caption. The extra key is checked only under a match, and 0 stands for none.
        if (canvas.GetSoftLabel(slot) != caption) continue;
        if (IsPressed(canvas, slot) || (key != 0 && canvas.CheckKeyPulse(key))) return true;
    }
    return false;
}

bool VfSoftLabel::IsShowSoftLabel(int32_t labelId, int32_t) {
    const String& caption = Get(labelId).Name;
    for (int32_t slot = 0; slot < kSlots; slot++)
        if (Canvas::GetInstance().GetSoftLabel(slot) == caption) return true;
    return false;
}

void VfSoftLabel::PushSoftLabel(int32_t labelId) {
    const String& caption = Get(labelId).Name;
    Canvas& canvas = Canvas::GetInstance();
    for (int32_t slot = 0; slot < kSlots; slot++)
        if (canvas.GetSoftLabel(slot) == caption) canvas.KeyClick(kKeys[slot]);
}

}  // namespace tarnwick::velto::framework::ui
