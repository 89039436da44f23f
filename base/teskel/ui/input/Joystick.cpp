/*
 * Answers questions about controller buttons by way of the canvas's keys, and draws pictures of
 * the buttons where the platform and the device in use call for them. Hints for one showing are
 * kept in a list that is read from the preferences when first needed. ShowOnceButton enters and
 * draws them, UpdateOnceButtons hides those that were seen, and each such change is saved at once.
 * Showing and updating share the list, the hint's form and the frame of its last drawing.
 */
#include "base/teskel/ui/input/Joystick.h"

#include <algorithm>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JInteger.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using common::cfg::Platforms;
using form::FormManagerBase;
using io::PlayerPrefs;
using Buttons = Joystick::Buttons;

int32_t KeyOf(Buttons button) {
    constexpr std::pair<Buttons, int32_t> kKeys[] = {
        {Buttons::A, Canvas::KEY_A},   {Buttons::B, Canvas::KEY_B},  {Buttons::X, Canvas::KEY_X},
        {Buttons::Y, Canvas::KEY_Y},   {Buttons::L, Canvas::KEY_L},  {Buttons::R, Canvas::KEY_R},
        {Buttons::ZL, Canvas::KEY_ZL}, {Buttons::ZR, Canvas::KEY_ZR}};
    for (const auto& [known, key] : kKeys)
        if (known == button) return key;
    return 0;  // never pressed
}

bool Shows(Buttons button) {
    return button != Buttons::None && Joystick::IsShown();
}

// "3,TitleForm_start,1". A damaged line is left out: its hint comes once more.
std::optional<Joystick::OnceButton> ReadOnceButton(const String& line) {
    // A comma inside the key would give more than three parts, and the line would be dropped.
    const std::vector<String> parts = line.Split(u',');
    if (parts.size() != 3) return std::nullopt;
    try {
        const auto button = static_cast<Buttons>(java::lang::JInteger::ParseInt(parts[0]));
        return Joystick::OnceButton{button, parts[1], java::lang::JInteger::ParseInt(parts[2]) != 0};
    } catch (const Exception&) {
        return std::nullopt;
    }
}

// Whether a hint needn't come again: its form has gone, or is on top and no longer draws the hint.
bool WasSeen(const Joystick::OnceButton& hint) {
    // The caller must have checked that form_ is set, as an empty optional can't be read.
    const auto form = hint.form_->lock();
    if (!form || !form->IsAlive()) return true;
    // While another form lies on top or the manager waits, the hint stays pending. Drawn at frame
    // 50, it can count as seen from frame 51.
    return form->CheckMainWindow() && form == FormManagerBase::Top().Shared() &&
           !FormManagerBase::GetInstance()->IsWait() && IApplication::TotalFrames() > hint.lastDrawFrame_;
}

}  // namespace

std::optional<std::vector<Joystick::OnceButton>> Joystick::onceButtons_;

bool Joystick::CheckKeyState(Buttons button) {
    // Going through the canvas puts the button under the same guards as the keys.
    return Canvas::GetInstance().CheckKeyState(KeyOf(button));
}

bool Joystick::CheckKeyPulse(Buttons button) {
    return Canvas::GetInstance().CheckKeyPulse(KeyOf(button));
}

bool Joystick::CheckKeyRepeat(Buttons button) {
    return Canvas::GetInstance().CheckKeyRepeat(KeyOf(button));
}

// ---- Pictures of buttons

bool Joystick::IsEmulated() {
    return util::Language::IsJoystickEmulation();
}

bool Joystick::IsShown() {
    const bool phone = Config::Platform() == Platforms::Android || Config::Platform() == Platforms::iOS;
    if (Config::TESKEL_EDITOR) return !phone || IsEmulated();
    if (Config::JOYSTICK_ENABLE) return !phone;
    // Elsewhere the device used last decides. Before any is known, pictures are shown except on
    // phones.
    const Canvas::InputDevices device = Canvas::GetCurrentInputDevice();
    return device == Canvas::InputDevices::Joystick || (device == Canvas::InputDevices::Unknown && !phone);
}

void Joystick::ShowButton(Graphics& g, Buttons button, float x, float y, int32_t scaleRatio) {
    constexpr int32_t kPercentOfPicture = 34;
    if (!Shows(button)) return;
    // The percentages are multiplied as whole numbers, so fractions are lost: a ratio of 100 gives
    // 0.34, and 75 gives 25 rather than 25.5, thus 0.25.
    const float scale = static_cast<float>(kPercentOfPicture * scaleRatio / 100) / 100;
    const auto scaled = pushed::Scale(g, scale);
    R::Library::Veltolib::DrawButtons(g, std::trunc(x), std::trunc(y), static_cast<int32_t>(button), 0, false,
                                      true);
}

void Joystick::ShowFadeButton(Graphics& g, Buttons button, float x, float y, int32_t registerID,
                              int32_t scaleRatio) {
    if (!Shows(button)) return;
    // Nothing is drawn here; the canvas is given the place with origin and scale worked in. With
    // scale 200, origin 10 and x 40 that is 200 * 50 / 100 = 100.
    Canvas::GetInstance().SetJoystickButtonDraw(
        static_cast<int32_t>(button), ToInt(g.GetScale() * (g.GetOriginFX() + x) / 100),
        ToInt(g.GetScale() * (g.GetOriginFY() + y) / 100), registerID, scaleRatio);
}

// ---- Hints that are shown once

void Joystick::ShowOnceButton(Graphics& g, Buttons button, float x, float y, const String& key,
                              int32_t scaleRatio) {
    if (!Shows(button)) return;
    const Ref<form::FormBase> form = FormManagerBase::Current();
    // The form's type is part of the key, so the same caller's key on two forms makes two hints.
    // Without a form the key begins with the underscore.
    const String fullKey = (form ? form->GetTypeName() : String(u"")) + u"_" + key;
    std::vector<OnceButton>& hints = GetOnceButtons();
    auto hint = std::find_if(hints.begin(), hints.end(), [&](const OnceButton& known) {
        return known.button_ == button && known.key_ == fullKey;
    });
    if (hint == hints.end()) {
        // Inserting may move the list's storage, so the iterator is taken anew from the result.
        // The hint is saved while still visible, and so returns in the next run if this one ends
        // before it was seen.
        hint = hints.insert(hints.end(), {button, fullKey});
        SaveOnceButtons();
    }
    // Only the first form of this run is kept. A hint that was read from the preferences has none
    // until it is shown.
    if (!hint->form_ && form) hint->form_ = form.Shared();
    if (!hint->visible_) return;
    hint->lastDrawFrame_ = IApplication::TotalFrames();
    ShowButton(g, button, x, y, scaleRatio);
}

void Joystick::ShowOnceButtonZLZR(Graphics& g, float x, float y, float width, const String& key,
                                  int32_t scaleRatio) {
    constexpr float kGap = 12;
    // Both calls use the same key, but the button is part of the match, so each side is a hint of
    // its own. With x 100 and width 50 they stand at 88 and 162.
    ShowOnceButton(g, Buttons::ZL, x - kGap, y, key, scaleRatio);
    ShowOnceButton(g, Buttons::ZR, x + width + kGap, y, key, scaleRatio);
}

void Joystick::UpdateOnceButtons() {
    // If no one has asked for the list yet, no hint was shown in this run and there is nothing to
    // read it for.
    if (!onceButtons_) return;
    for (OnceButton& hint : *onceButtons_) {
        // A hint without a form hasn't been shown in this run and must stay; the test also has to
        // come before WasSeen, which reads the form.
        if (!hint.visible_ || !hint.form_ || !WasSeen(hint)) continue;
        hint.visible_ = false;
        SaveOnceButtons();
    }
}

std::vector<Joystick::OnceButton>& Joystick::GetOnceButtons() {
    if (onceButtons_) return *onceButtons_;
    // The list exists from here on even if nothing was stored, so the preferences aren't read
    // again at each call.
    onceButtons_.emplace();
    for (const String& line : PlayerPrefs::GetString(ONCEBUTTON_PREF_KEY).Trim().Split(u'\n'))
        if (const auto hint = ReadOnceButton(line)) onceButtons_->push_back(*hint);
    return *onceButtons_;
}

void Joystick::SaveOnceButtons() {
    // Without this, saving before the list was read would replace the stored hints with nothing.
    if (!onceButtons_) return;
    String text = u"";
    for (const OnceButton& hint : *onceButtons_) {
        // The order must stay as ReadOnceButton expects it: button, key, then 1 for visible or 0
        // for seen.
        text = text + String::Of(static_cast<int32_t>(hint.button_)) + u"," + hint.key_ + u"," +
               String::Of(hint.visible_ ? 1 : 0) + u"\n";
    }
    PlayerPrefs::SetString(ONCEBUTTON_PREF_KEY, text.Trim());
    PlayerPrefs::Save();
}

void Joystick::ResetOnceButtons() {
    PlayerPrefs::DeleteKey(ONCEBUTTON_PREF_KEY);
    PlayerPrefs::Save();
    // Back to unread, so the next use starts with an empty list and all hints come again.
    // References from GetOnceButtons are no longer valid after this.
    onceButtons_.reset();
}

}  // namespace tarnwick::velto::teskel::ui
