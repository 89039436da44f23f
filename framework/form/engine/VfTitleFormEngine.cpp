#include "framework/form/engine/VfTitleFormEngine.h"

#include <algorithm>

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/SteamInputManager.h"
#include "base/teskel/ui/input/XboxManager.h"
#include "framework/VeltoEngine.h"
#include "framework/form/FormManager.h"
#include "framework/form/engine/VfSpFormEngine.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"
#include "framework/system/form/LanguageForm.h"

namespace tarnwick::velto::framework::form::engine {

using common::cfg::Config;
using common::cfg::Platforms;
using surface::VfGameView;
using system::form::LanguageForm;
using teskel::form::DialogForm;
using teskel::ui::Canvas;
using teskel::ui::Dialog;
using teskel::ui::SteamInputManager;
using teskel::util::Language;

namespace {

// In the edition of the desktop store, the player can choose what the buttons of his controller do.
bool IsStoreEdition() {
    return Config::Platform() == Platforms::x86;
}

// On a console the player holds a button of the controller to reach the support; elsewhere it is the pad's
// key for the website. One console has this only for developers.
bool AsksForSupport() {
    constexpr int32_t kButton = 8, kFrames = 100;
    Canvas& canvas = Canvas::GetInstance();
    const bool held = canvas.GetJoystickPressCount(kButton) == kFrames;
    if (Config::Platform() == Platforms::PS4) return held;
    return Config::Platform() == Platforms::NSwitch && Config::DEBUG &&
           (held || canvas.CheckKeyPulse(Canvas::KEY_SOFT3));
}

void DrawStoreButtons(teskel::ui::Graphics& g) {
    const auto addTouch = [](teskel::ui::Graphics& on, auto... area) { VfGameView::AddTouch(&on, area...); };
    const auto absolute = teskel::ui::pushed::NoOrigin(g);
    SteamInputManager::DrawButton(g, 20, 20, VfGameView::ID_DLGCMD, addTouch);
    SteamInputManager::DrawKeyboardButton(g, 21, 51, VfGameView::ID_DLGCMD, addTouch);
}

}  // namespace

const TypeInfo& VfTitleFormEngine::Type() {
    static const TypeInfo type = TypeInfo::Class<VfTitleFormEngine>(
        u"velto.framework.form.engine.VfTitleFormEngine", &FormEngine::Type());
    return type;
}

void VfTitleFormEngine::DrawSubtitlesIfNeeded(Graphics& g, float x, float y) {
    constexpr int32_t kFontSize = 9, kBand = Graphics::GetColorOfRGB(0, 0, 0, 96);
    constexpr float kLeastWidth = 80, kHeight = 10;
    const String code = Language::GetLanguageCode();
    if (Language::Japanese() || code.IsNullOrEmpty() || code.StartsWith(u"en")) return;

    const auto font = teskel::ui::pushed::FontSize(g, kFontSize);
    const float width = std::max(g.StringWidthF(Config::APPLI_TITLE), kLeastWidth);
    g.FillRect(x - width / 2 - 1, y - 0.5f, width + 2, kHeight, kBand);
    g.DrawString(Config::APPLI_TITLE, x, y, Graphics::ANCHOR_CENTER, Graphics::WHITE);
}

void VfTitleFormEngine::DrawLanguageButtonIfNeeded(Graphics& g, int32_t offsetX, int32_t offsetY,
                                                   int32_t anchor) {
    LanguageForm::DrawButton(g, [self = RefTo(this)] { self->OnLanguageChanged(); }, anchor,
                             {offsetX, offsetY});
    isShownLanguageButton_ = Language::IsLanguageSwitch();
    if (IsStoreEdition()) DrawStoreButtons(g);
}

// Tables and pictures were loaded in the old language, so the game ends, as each platform lets it. The
// Japanese sentence is also the question before quitting, so translations know this message by another key.
void VfTitleFormEngine::OnLanguageChanged() const {
    static constexpr char16_t kTitle[] = u"ﾒｯｾｰｼﾞ";
    const String text = Language::Japanese() ? String(u"ゲームを終了します") : u"ゲームを終了します_";
    if (AllowReboot) return VeltoEngine::GetInstance().Reboot();
    switch (Config::Platform()) {
        case Platforms::NSwitch:
        case Platforms::PS4:
            return VfFormBase::app_().Gameover();
        case Platforms::iOS:
            FormManager::GetInstance().RemoveAllForms();
            return DialogForm::Start(Dialog::DIALOG_INFO, Language::LT(kTitle), Language::LT(text), nullptr);
        default:
            return Dialog::Tell(kTitle, text, [] { VfFormBase::app_().Terminate(); });
    }
}

void VfTitleFormEngine::PreInit() {
    teskel::component::UIComponent::RemoveKeepComponents();
}

void VfTitleFormEngine::PostUpdate() {
    if (Config::JOYSTICK_ENABLE && AsksForSupport()) VfSpFormEngine::Show();
    if (Config::JOYSTICK_ENABLE && isShownLanguageButton_ &&
        Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_ZR))
        FormManager::GetInstance().Push(New<LanguageForm>());
    if (IsStoreEdition() && Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SOFT3))
        SteamInputManager::ShowBindingPanel();
}

bool VfTitleFormEngine::PreDraw(Graphics&) {
    isShownLanguageButton_ = false;
    return true;
}

void VfTitleFormEngine::PostDraw(Graphics& g) {
    if (ShowGamerTag) teskel::ui::XboxManager::DrawGamerTag(g);
}

// A player who has used the keyboard on the title will need a cursor in the game, too.
void VfTitleFormEngine::PostFinish() {
    surface::VfGamePad* pad = surface::VfGamePad::GetInstance();
    if (pad && Canvas::GetInstance().HasKeyboard() && !Config::TESKEL_EDITOR)
        pad->SetDefaultKeyMode(surface::KeyModes::Keyboard);
}

bool VfTitleFormEngine::OnTouchEvent(const TouchEvent& e) {
    return LanguageForm::OnTouchButton(e);
}

}  // namespace tarnwick::velto::framework::form::engine
