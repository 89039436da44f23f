/*
 * Holds what the pad knows rather than what it paints: its life as the one current instance, the
 * input mode, the stored choice of the full pad, the captions of the soft keys and the measures of
 * sprites and cells. The constructor publishes the object before it reads the scale and the
 * setting, and the destructor takes both pointer and listener back. Captions are read from the
 * canvas at each call, so nothing here has to be refreshed when a form changes them.
 */
#include "framework/surface/VfGamePad.h"

#include <algorithm>

#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/R/Framework/System.h"
#include "framework/surface/SurfaceManager.h"
#include "host/files/Preferences.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using teskel::io::PlayerPrefs;
using teskel::ui::Canvas;
using teskel::ui::IApplication;

namespace {

// Any device other than keyboard or joystick, such as a mouse, gives `otherwise`.
KeyModes KeyModeOfLastDevice(KeyModes otherwise) {
    const Canvas::InputDevices device = Canvas::GetInstance().GetCurrentInputDevice();
    if (device == Canvas::InputDevices::Keyboard) return KeyModes::Keyboard;
    return device == Canvas::InputDevices::Joystick ? KeyModes::Joystick : otherwise;
}

}  // namespace

const TypeInfo& VfGamePad::Type() {
    static const TypeInfo type = TypeInfo::Class<VfGamePad>(u"velto.framework.surface.VfGamePad");
    return type;
}

void VfGamePad::Load() {
    if (!R::Framework::System::resource) R::Framework::System::Load();
}

VfGamePad::VfGamePad() {
    constexpr int32_t kFontSize = 11;
    instance_ = this;
    font_.SetSize(kFontSize, false);
    if (IApplication* application = IApplication::GetCurrentApp()) {
        scaleRatio_ = application->GetScaleRatio();
        // The listener captures a bare `this` and is registered under that pointer, which the
        // destructor needs to remove it.
        if (Config::DEBUG) application->AddUpdatedEvent(this, [this] { Updated(); });
    }
    LoadSetting();
}

VfGamePad::~VfGamePad() {
    if (IApplication* application = IApplication::GetCurrentApp()) application->RemoveUpdatedEvent(this);
    // A newer pad may have put itself here already, and its pointer must survive the end of the
    // older one.
    if (instance_ == this) instance_ = nullptr;
}

// The order of the tests decides. On x86 only the last device counts, and the default mode is
// ignored. Elsewhere a full pad on the screen wins over a joystick, and the default mode matters
// only if the last device was neither keys nor joystick.
KeyModes VfGamePad::GetKeyMode() const {
    if (Config::Platform() == common::cfg::Platforms::x86) return KeyModeOfLastDevice(KeyModes::None);
    if (FullPad && Style == Styles::Full) return KeyModes::Keyboard;
    if (Canvas::GetInstance().IsJoystickEnable()) return KeyModes::Joystick;
    // A player who changes from the mouse to the keys needs the cursor, too.
    if (!Config::TESKEL_EDITOR) return KeyModeOfLastDevice(defaultKeyMode_);

    const std::string emulated = host::Preferences::Main().GetText("JOYSTICK_EMULATION");
    if (emulated == "keyboard") return KeyModes::Keyboard;
    return emulated == "joystick" ? KeyModes::Joystick : KeyModeOfLastDevice(defaultKeyMode_);
}

// A list with commas, of which only the first field is in use.
void VfGamePad::LoadSetting() {
    const String setting = PlayerPrefs::GetString(PREF_SETTING);
    // Without a stored setting the field keeps its value. Otherwise " 1 ,x" gives true, and a
    // first field other than 1 gives false.
    if (!setting.IsNullOrEmpty()) PullFullPad = setting.Split(u',').front().Trim() == u"1";
}

void VfGamePad::SaveSetting() const {
    PlayerPrefs::SetString(PREF_SETTING, String::Of(PullFullPad ? 1 : 0));
    PlayerPrefs::Save();
}

bool VfGamePad::IsWebName(const String& label, bool anyCase) {
    constexpr std::u16string_view WEB_NAMES[] = {u"ｻｲﾄ", u"site", u"web"};
    // Only the shown character is lowered, so the names in the table must be in lower case
    // themselves. The whole caption has to match: with `anyCase` "WEB" does, but "website"
    // doesn't.
    const auto same = [&](char16_t shown, char16_t name) {
        return (anyCase ? ToLower(shown) : shown) == name;
    };
    return std::ranges::any_of(
        WEB_NAMES, [&](auto name) { return std::ranges::equal(label.ViewOrEmpty(), name, same); });
}

String VfGamePad::GetSoftLabel(int32_t id) {
    const auto shown = [](int32_t key) { return Canvas::GetInstance().GetSoftLabel(key - ID_SOFT1); };
    if (id >= ID_SOFT1 && id <= ID_SOFT4) return shown(id);
    // Only a null third caption gives way to the fourth. An empty one, of a disabled key, still
    // holds the place.
    if (id == ID_SOFTM) return shown(shown(ID_SOFT3).IsNull() ? ID_SOFT4 : ID_SOFT3);
    if (id != ID_WEB) return nullptr;
    // The first match in key order wins, and case counts here. Without a match the first soft key
    // stands in.
    for (int32_t key = ID_SOFT1; key <= ID_SOFT4; key++)
        if (IsWebName(shown(key), false)) return shown(key);
    return shown(ID_SOFT1);
}

void VfGamePad::ShowCommand(const String& labels, bool show) {
    for (const String& label : labels.Split(u','))
        if (!label.IsNullOrEmpty()) commandVisibility_[label] = show;
}

void VfGamePad::SetLayoutMode(int32_t mode) {
    if (mode != 0 && mode != 1) return;
    if (SurfaceManager* manager = SurfaceManager::GetInstance()) manager->SetLayoutMode(mode == 1);
    IApplication* application = IApplication::GetCurrentApp();
    if (application && mode == 0) application->SetScaleRatio(std::numeric_limits<float>::quiet_NaN());
}

// ---- Sprites and measures

void VfGamePad::Draw(Graphics& g, float x, float y, Seb& seb, int32_t frame, int32_t anchor, float scale) {
    const float factor = GetSideSoftScale() * scale / 100;
    // The scale needs a name to last until the sprite is drawn, as a temporary would end with its
    // own statement.
    const auto scaled = teskel::ui::pushed::Scale(g, factor);
    seb.DrawAnchor(g, x, y, frame, anchor);
}

VfGamePad::RectF VfGamePad::GetBRect(const Seb& seb, int32_t frame) {
    // The same factor as in `Draw` when that is given `kSpriteScale`; with another scale the
    // measured box and the picture differ.
    return seb.GetBRect(frame) * (GetSideSoftScale() * kSpriteScale / 100);
}

// From 0 to 104 with padding 4 and three cells, each is 32 wide; index 1 has offset 36 and so runs
// from 36 to 68 with its center at 52. An index past the end gives the last cell. A single cell
// keeps its edges unrounded.
VfGamePad::Cell VfGamePad::GetDivisionArea(float left, float right, float padding, int32_t index,
                                           int32_t max) {
    if (max != 1) {
        const float width = (right - left - (max - 1) * padding) / max;
        const float offset = (width + padding) * std::min(index, max - 1);
        // The right edge is counted from the old left one, so it must be set first. The 0.1 keeps
        // a sum that falls just short of a whole number from losing a unit.
        right = left + ToInt(width + offset + 0.1f);
        left += ToInt(offset + 0.1f);
    }
    return {left, right, left + (right - left) * 0.5f};
}

}  // namespace tarnwick::velto::framework::surface
