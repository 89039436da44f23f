/*
 * Draws the buttons for game pad, keyboard and store review, which appear on desktop only, and
 * reacts to touches on them. Each draw method builds a TitleButton, which paints its picture and
 * then registers a touch area through the caller's delegate; the events come back to the free
 * functions here. The review button also depends on steamThanksState_, which mirrors a stored
 * preference and hides the button once it is 1.
 */
#include "base/teskel/ui/input/SteamInputManager.h"

#include <algorithm>

#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/form/optional/TrophyManagementForm.h"
#include "base/teskel/io/PlayerPrefs.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/text/Language.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using io::PlayerPrefs;
using R::Library::Veltolib;
using surface::TouchEvent;
using surface::TouchOption;

constexpr int32_t kGamePadValue = 20211130, kKeyboardValue = 20220329, kReviewValue = 20220418;
constexpr float kHalfSize = 0.5f;

bool IsDesktop() {
    return Config::Platform() == common::cfg::Platforms::x86;
}

Ref<TouchOption> WithMargin(int32_t margin, int32_t flag = 0) {
    return TouchOption::Create(flag)->Margin(margin, margin, margin, margin);
}

// One button for the length of a draw call. `value` together with the id names its touch area, and
// Draw uses the same pair to ask whether it is being pressed.
struct TitleButton {
    Seb& picture;
    float scale;
    int32_t value;
    Ref<TouchOption> option;

    void Draw(Graphics& g, int32_t x, int32_t y, int32_t id,
              const SteamInputManager::AddTouchDelegate& addTouch) const {
        constexpr float kPressedScale = 1.1f;
        constexpr int32_t kPressedLight = 64;
        const surface::SurfaceBase* surface = surface::SurfaceManagerBase::CurrentSurface();
        const bool pressed = surface && surface->CheckTouch(id, value);
        const float shown = pressed ? scale * kPressedScale : scale;
        {
            const auto scaled = pushed::Scale(g, shown);
            const auto bright = pushed::BlendMode(g, pressed ? Graphics::BLEND_COLOR : Graphics::BLEND_NONE,
                                                  Graphics::GetColorOfRGB(255, 255, 255, kPressedLight));
            picture.Draw(g, static_cast<float>(x), static_cast<float>(y), 0, -1);
        }
        const type::Rect box = picture.GetBRect();
        // The area uses `scale` and not the enlarged `shown`, so it stays the same size under the
        // finger. At 0.5, a box 200 wide gives an area of 100, while the pressed picture grows to
        // 110.
        addTouch(g, id, x + Scaled(box.X), y + Scaled(box.Y), Scaled(box.Width), Scaled(box.Height), value,
                 option);
    }
    int32_t Scaled(int32_t length) const { return ToInt(static_cast<float>(length) * scale); }
};

// A developer who holds one of the buttons gets the list of trophies.
void WatchHold(const TouchEvent& e) {
    constexpr int64_t kMillis = 3000;
    // Shared by all buttons that use this handler; 0 means that no hold is being timed.
    static int64_t downButtonTime = 0;
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    if (e.type == TouchEvent::TYPE_ENTER) downButtonTime = now;
    if (!Config::DEBUG || e.type != TouchEvent::TYPE_ON || downButtonTime == 0 ||
        now - downButtonTime <= kMillis)
        return;
    // Set back before the form opens, so one hold opens it once. Entered at 10000, it opens with
    // the first TYPE_ON later than 13000, and the next needs a new TYPE_ENTER.
    downButtonTime = 0;
    form::FormManagerBase::GetInstance()->Push(New<form::TrophyManagementForm>());
}

void OnKeyboardButton(const TouchEvent& e) {
    WatchHold(e);
    if (e.type == TouchEvent::TYPE_CLICK)
        Canvas::OpenBrowser(Config::CONTROLLER_MAP_PAGE + util::Language::GetLanguageCode());
}

void OnReviewButton(const TouchEvent& e) {
    if (e.type != TouchEvent::TYPE_CLICK) return;
    // Sets the state in memory and the stored preference together, so the button is gone from the
    // next draw on. Saving comes before the browser is opened.
    PlayerPrefs::SetInt(SteamInputManager::PREF_STEAM_REVIEW, SteamInputManager::steamThanksState_ = 1);
    PlayerPrefs::Save();
    Canvas::OpenBrowser(Config::DESKTOP_STORE_PAGE + Config::MAINPRODUCT_ID);
}

}  // namespace

void SteamInputManager::Button::Update() {
    X = Y = 0;
    State = pulse_ = false;
}

// Turns a white glyph dark so that it can be seen on a light ground. A single visible pixel with a
// channel below 0.9 marks the picture as coloured, and the method returns before SetPixels.
// Otherwise 0.95 becomes 0.05; alpha is kept, and fully transparent pixels are left alone.
void SteamInputManager::Button::CreateVisibility(Image& img) {
    constexpr float kWhite = 0.9f;
    const Array<host::Color> pixels = img.GetPixels(0, 0, img.GetWidth(), img.GetHeight());
    for (host::Color& pixel : pixels) {
        if (pixel.a == 0) continue;
        if (std::min({pixel.r, pixel.g, pixel.b}) < kWhite) return;
        pixel = {1 - pixel.r, 1 - pixel.g, 1 - pixel.b, pixel.a};
    }
    img.SetPixels(0, 0, img.GetWidth(), img.GetHeight(), pixels);
}

// The argument isn't used: every mouse button gets the picture of the right click.
Ref<Image> SteamInputManager::GetMouseButtonImage(int32_t) {
    return Veltolib::RightClick()->GetImage(Veltolib::RightClick()->GetSprite(0, 0).TexId);
}

void SteamInputManager::DrawButton(Graphics& g, int32_t x, int32_t y, int32_t id,
                                   const AddTouchDelegate& addTouch) {
    constexpr int32_t kMargin = 15, kGlyphOffset = 14;
    if (!IsDesktop()) return;
    const Ref<TouchOption> option = WithMargin(kMargin)->OnTouchEvent(WatchHold);
    TitleButton{*Veltolib::ButtonGamePad(), kHalfSize, kGamePadValue, option}.Draw(g, x, y, id, addTouch);
    Joystick::ShowFadeButton(g, Joystick::Buttons::ZL, static_cast<float>(x - kGlyphOffset),
                             static_cast<float>(y - kGlyphOffset), id);
}

void SteamInputManager::DrawKeyboardButton(Graphics& g, int32_t x, int32_t y, int32_t id,
                                           const AddTouchDelegate& addTouch) {
    constexpr int32_t kMargin = 15;
    if (!IsDesktop()) return;
    const Ref<TouchOption> option = WithMargin(kMargin)->OnTouchEvent(OnKeyboardButton);
    TitleButton{*Veltolib::ButtonKeyboard(), kHalfSize, kKeyboardValue, option}.Draw(g, x, y, id, addTouch);
}

void SteamInputManager::DrawReviewButton(Graphics& g, int32_t x, int32_t y, float scale, int32_t anchor,
                                         int32_t id, const AddTouchDelegate& addTouch,
                                         Joystick::Buttons glyph) {
    constexpr int32_t kMargin = 5;
    constexpr float kSize = 0.15f;
    if (!IsDesktop()) return;
    // -1 means that the preference hasn't been read yet, so the store is asked once and not in
    // every frame.
    if (steamThanksState_ == -1) steamThanksState_ = PlayerPrefs::GetInt(PREF_STEAM_REVIEW);
    if (steamThanksState_ == 1) return;

    const Ref<TouchOption> option =
        WithMargin(kMargin, TouchOption::FLAG_MAX_PRIORITY)
            ->Button(static_cast<int32_t>(glyph), 0, 0, Graphics::ANCHOR_DEFAULT, 100)
            ->OnTouchEvent(OnReviewButton);
    const TitleButton button{*Veltolib::ButtonReview(), kSize * scale, kReviewValue, option};
    // Its picture is drawn about its middle.
    const auto shift = [&](int32_t length, int32_t low, int32_t high) {
        // Moves the middle so that the anchored edge lies on the given point. A box 400 wide at
        // 0.15 is 60 wide on the screen: ANCHOR_LEFT shifts it by +30, ANCHOR_RIGHT by -30, and
        // neither leaves it centred.
        return anchor & low ? button.Scaled(length) / 2 : anchor & high ? -button.Scaled(length) / 2 : 0;
    };
    const type::Rect box = button.picture.GetBRect();
    button.Draw(g, x + shift(box.Width, Graphics::ANCHOR_LEFT, Graphics::ANCHOR_RIGHT),
                y + shift(box.Height, Graphics::ANCHOR_TOP, Graphics::ANCHOR_BOTTOM), id, addTouch);
}

}  // namespace tarnwick::velto::teskel::ui
