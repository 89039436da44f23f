// What the pad's buttons do when they are touched.
#include "base/Finally.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/ad/AdMobView.h"
#include "base/teskel/form/ScreenCapture.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "base/teskel/util/text/Language.h"
#include "framework/R/Framework/System.h"
#include "framework/form/FormManager.h"
#include "framework/surface/TouchEffectManager.h"
#include "framework/surface/VfGamePad.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::FormManager;
using java::lang::JSystem;
using R::Framework::System;
using teskel::ad::AdMobView;
using teskel::form::ScreenCapture;
using teskel::surface::TouchComponent;
using teskel::surface::TouchEvent;
using teskel::ui::Canvas;
using teskel::util::Language;

namespace {

// A touch can end in either way, and a key that it holds down has to be released in both.
bool IsOver(const TouchEvent& e) {
    return e.type == TouchEvent::TYPE_LOST || e.type == TouchEvent::TYPE_CANCEL;
}

// The advertisers' banner stays out of the pictures.
void CaptureView() {
    // The order matters: the banner has to be gone before the capture starts. The setting itself
    // returns at once, but the view is updated only if no capture is still running, since that
    // could put the banner back into the picture.
    Canvas& canvas = Canvas::GetInstance();
    const bool advertises = std::exchange(Config::ADMOB_ENABLE, false);
    AdMobView::UpdateAdMobView();
    ScreenCapture::Capture(canvas.Surfaces().front(), {}, nullptr, false, true);
    Config::ADMOB_ENABLE = advertises;
    if (!ScreenCapture::IsCapturing()) AdMobView::UpdateAdMobView();
}

}  // namespace

void VfGamePad::OnTouchEvent(const TouchEvent& e) {
    const TouchComponent& area = *e.component;
    const int32_t id = area.id;
    // A kind with a method of its own takes the whole event. Nothing below happens for it, neither
    // key input nor press effect.
    if (const TouchComponentData* kind = Kinds().Find(id); kind && kind->Method)
        return kind->Method(RefTo(this), *this, id, e.type, area.value, e);

    Canvas& canvas = Canvas::GetInstance();
    canvas.BeginPhysicalInput();
    // Closes the physical input on each way out, so the key calls below all fall between begin and
    // end.
    const Finally end([&] { canvas.EndPhysicalInput(); });
    const bool click = e.type == TouchEvent::TYPE_CLICK;
    // The cross counts as a keyboard, so that screens show their cursor.
    if (IsArrow(id) || (id == ID_SELECT && click))
        canvas.SetCurrentInputDevice(Canvas::InputDevices::Keyboard);

    // Comes in addition to the branches below, not instead of them.
    if (id == ID_WEB) OnTouchSite(e);
    if ((id >= ID_SOFT1 && id <= ID_DEBUG) || id == ID_SELECT) {
        // Soft keys and the select key act once, on the click, with the key code that AddTouch
        // stored as the area's value. Arrows and held keys follow the finger down and up instead.
        if (click) canvas.KeyClick(area.value);
    } else if (IsArrow(id)) {
        OnTouchArrow(e);
    } else if (id == ID_SKIP || id == ID_SKIP2 || id == ID_DIALOG) {
        OnTouchHeldKey(e);
    } else {
        OnTouchSwitch(e);
    }
    if (click && area.paintX != TouchComponent::kUnpainted) AddPressEffect(area);
}

// Held for long on the title, the site's key calls for help.
void VfGamePad::OnTouchSite(const TouchEvent& e) {
    constexpr int64_t kHoldMillis = 5000;
    // Zero means that no hold is being timed. A press starts the clock, and a lost or cancelled
    // touch stops it.
    if (e.type == TouchEvent::TYPE_DOWN) webTouchBegin_ = JSystem::CurrentTimeMillis();
    if (IsOver(e)) webTouchBegin_ = 0;
    if (e.type != TouchEvent::TYPE_ON || webTouchBegin_ == 0 || !CheckFirstTouch(ID_WEB)) return;
    const auto top = As<form::VfFormBase>(FormManager::GetInstance().GetTopForm());
    // The hold has to be longer than the limit: at exactly 5000 milliseconds nothing happens yet.
    if (!top || top->FormStyle != form::FormStyles::Title ||
        JSystem::CurrentTimeMillis() - webTouchBegin_ <= kHoldMillis)
        return;
    // Cleared before the call, so one hold asks for support once, although the finger stays down
    // and TYPE_ON may come again.
    webTouchBegin_ = 0;
    if (auto* application = teskel::ui::IApplication::GetCurrentApp()) application->OnSupport();
}

void VfGamePad::OnTouchArrow(const TouchEvent& e) {
    // A reference into the pad's state, one flag for each arrow. The index needs the arrows' ids
    // to follow ID_UP without a gap.
    bool& down = TapCursorState[static_cast<size_t>(e.component->id - ID_UP)];
    // Entering counts as pressing once an arrow has been pressed. A finger that goes down on the
    // left arrow and slides to the upper one releases the first by leaving it and presses the
    // second by entering.
    const bool slidOn = TapCursorKey && e.type == TouchEvent::TYPE_ENTER;
    // `down` pairs each KeyDown with one KeyUp: a second press while it is set does nothing, and
    // neither does leaving an arrow that wasn't pressed.
    if (!down && (e.type == TouchEvent::TYPE_DOWN || slidOn)) {
        Canvas::GetInstance().KeyDown(e.component->value);
        TapCursorKey = down = true;
    } else if (down && (e.type == TouchEvent::TYPE_LEAVE || IsOver(e))) {
        Canvas::GetInstance().KeyUp(e.component->value);
        down = false;
    }
}

// The key stays pressed, although forms that open clear the keys.
void VfGamePad::OnTouchHeldKey(const TouchEvent& e) {
    Canvas& canvas = Canvas::GetInstance();
    const int32_t key = e.component->value;
    // The canvas is asked for the key's state, as no flag is kept here. If the key is up while the
    // first touch still rests on the area, it is pressed again.
    const bool lostKey =
        e.type == TouchEvent::TYPE_ON && !canvas.CheckKeyState(key) && CheckFirstTouch(e.component->id);
    if (e.type == TouchEvent::TYPE_DOWN || lostKey) canvas.KeyDown(key);
    if (IsOver(e)) canvas.KeyUp(key);
}

void VfGamePad::OnTouchSwitch(const TouchEvent& e) {
    constexpr int64_t kLongPressMillis = 500;
    FormManager& forms = FormManager::GetInstance();
    const auto on = [&](int32_t type, int32_t id) { return e.type == type && e.component->id == id; };
    const auto clicked = [&](int32_t id) { return on(TouchEvent::TYPE_CLICK, id); };
    const auto pressed = [&](int32_t id) { return on(TouchEvent::TYPE_DOWN, id); };

    // Both handles flip the same setting, which is saved at once.
    if (clicked(ID_PAD) || clicked(ID_PAD_MINI)) {
        PullFullPad = !PullFullPad;
        SaveSetting();
    }
    if (clicked(ID_HITTEST)) visibleTouchRange_ = !visibleTouchRange_;
    if (clicked(ID_INFO)) infomation_ = !infomation_;
    if (clicked(ID_CAPTCHA)) CaptureView();
    if (clicked(ID_SLOW)) forms.SetSlow(!forms.IsSlow());
    // Goes round the pages: with three of them 0, 1, 2 and back to 0. optionPageMax_ must not be
    // 0.
    if (clicked(ID_OPTION)) optionPage_ = (optionPage_ + 1) % optionPageMax_;
    if (clicked(ID_LAYOUT)) SetLayoutMode(layoutMode_ = 1 - layoutMode_);
    if (pressed(ID_TRANSLATE)) Language::SetTranslateEnable(!Language::TranslateEnable());
    if (pressed(ID_PROFILE)) teskel::util::Profiler::ChangePattern();
    // Effects are cleared both when the pause begins and when it ends.
    if (pressed(ID_PAUSE)) {
        forms.SetPause(!forms.IsPause());
        TouchEffectManager::GetInstance().Clear();
    }

    // Hiding the keys also hides the frame rate, unless ID_FPS or a long press does it.
    if (pressed(ID_HIDE)) hideOnTime_ = JSystem::CurrentTimeMillis();
    if (clicked(ID_HIDE) || clicked(ID_FPS)) {
        const bool longPress =
            hideOnTime_ != 0 && JSystem::CurrentTimeMillis() - hideOnTime_ > kLongPressMillis;
        // Must be read before hide_ flips. With the keys visible, a click after 200 milliseconds
        // hides them and the frame rate; after 800 it hides just the keys. With the keys hidden, a
        // click brings both back.
        Config::SHOW_FPS = hide_ || clicked(ID_FPS) || longPress;
        hide_ = !hide_;
    }
}

void VfGamePad::AddPressEffect(const TouchComponent& area) {
    const int32_t look = LookOf(area.id);
    const float scale = GetSideSoftScale() * kSpriteScale / 100;
    // Looks from kCrossLook on are frames of the full pad's picture, counted from there. The
    // others have three frames each in the button's picture, and the third is used: look 2 gives
    // frame 8. In the tiny style the effect is narrowed across, as the key is.
    const bool ofCross = look >= kCrossLook;
    TouchEffectManager::GetInstance().AddEffect(
        *this, VfTouchEffect::ID_BUTTON, area.paintX, area.paintY, &area,
        VfTouchEffect::Picture{ofCross ? System::FullPad() : System::Button(),
                               ofCross ? look - kCrossLook : look * 3 + 2,
                               Style == Styles::Tiny ? scale * TINY_SCALE : scale, scale});
}

}  // namespace tarnwick::velto::framework::surface
