/*
 * Draws the library's own sprites, which Load must have fetched first because the accessors reach
 * through a reference that is null until then. The two waiting marks keep their angle in static
 * fields shared by all callers: one advances with the clock, the other by one step with each draw.
 * Scales, turns and render modes are set on the caller's context and taken back when their block
 * ends. The privacy button also registers its touch area whenever it is drawn.
 */
#include "base/R/Library/Veltolib.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/FormBase.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"

namespace tarnwick::R::Library {

using velto::common::cfg::Config;
using velto::teskel::form::FormManagerBase;
using velto::teskel::graph::Graph;
using velto::teskel::surface::SurfaceManagerBase;
using velto::teskel::surface::TouchEvent;
using velto::teskel::surface::TouchOption;
using velto::teskel::type::Point;
using velto::teskel::type::Rect;
using velto::teskel::ui::Canvas;
using velto::teskel::ui::Matrix;
namespace pushed = velto::teskel::ui::pushed;

namespace {

constexpr int32_t kStepMillis = 100, kStepDegrees = 30, kStepsOfTurn = 12;
constexpr int32_t kConnectingPause = 10'000;  // a mark that wasn't drawn for so long begins upright again
constexpr int32_t kNewTextFrames = 16;
constexpr int32_t kPrivacyTouch = 310;

float ScreenScale() {
    const auto* app = velto::teskel::ui::IApplication::GetCurrentApp();
    return app != nullptr ? app->GetScaleRatio() / 100 : 1;
}

void OpenPrivacyPage() {
    Canvas::OpenBrowser(Config::URL_PRIVACY + u"?pid=" + String::Of(Config::PID));
}

}  // namespace

void Veltolib::Load() {
    constexpr int32_t kValidFrames = 40;
    BuiltInTable::Load();
    for (const auto& image : img()) {
        // Only an image that keeps its file can be loaded again, so only such an image may expire.
        if (image && image->useBin_) image->SetExpiration(true, kValidFrames);
    }
}

// ---- Waiting

void Veltolib::DrawConnectingAnim(Graphics& g, bool bg) {
    const auto* surface = SurfaceManagerBase::currentSurface_;
    if (surface == nullptr) ThrowNullReference();
    const Point middle{surface->GetGameWidth() / 2, surface->GetGameHeight() / 2};
    DrawConnectingAnim(g, static_cast<float>(middle.X), static_cast<float>(middle.Y), bg);
}

// Works from the time passed, not from the number of calls, so drawing twice in a frame doesn't
// turn the mark faster.
void Veltolib::AdvanceConnecting() {
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    if (now - lastConnectingTime_ > kConnectingPause) {
        lastConnectingTime_ = now;
        connectingFrame_ = 0;
        return;
    }
    // Only whole steps are taken off the time: after 250 ms the mark moves 2 steps and the time
    // 200 ms, which leaves 50 ms for the next call.
    const int64_t steps = (now - lastConnectingTime_) / kStepMillis;
    connectingFrame_ += static_cast<int32_t>(steps);
    lastConnectingTime_ += steps * kStepMillis;
}

void Veltolib::DrawConnectingAnim(Graphics& g, float x, float y, bool bg) {
    AdvanceConnecting();
    if (bg) ConnectingBg()->Draw(g, x, y);
    // The background is drawn before this turn so that it stands still. The frame count keeps
    // growing, so frame 13 gives 390 % 360 = 30 degrees.
    const auto turned =
        pushed::Transform(g, Matrix::Rotate(static_cast<float>(connectingFrame_ * kStepDegrees % 360), 0, 0));
    ConnectingAnim()->Draw(g, x, y, 0, -1);
}

void Veltolib::DrawAutoSaveAnim(Graphics& g, bool bg, bool scaling) {
    constexpr int32_t kSide = 61, kMarkTop = 37;
    const float s = scaling ? ScreenScale() : 1;
    const auto x = static_cast<float>(autosaveX_), y = static_cast<float>(autosaveY_);
    const auto scaled = pushed::Scale(g, s);
    autosaveFrame_ = (autosaveFrame_ + 1) % kStepsOfTurn;
    if (bg) {
        g.SetColor(0, 0, 0, 128);
        g.FillRect(s * (x - kSide / 2), s * y, kSide, kSide);
    }
    {
        // This block takes back the half size and the turn before the save sign is drawn, which
        // stays upright.
        const auto half = pushed::Scale(g, 0.5f);
        const auto turned =
            pushed::Transform(g, Matrix::Rotate(static_cast<float>(autosaveFrame_ * kStepDegrees), 0, 0));
        ConnectingAnim()->Draw(g, s * x, s * (y + kMarkTop), 0, -1);
    }
    AutoSave()->Draw(g, s * x, s * y, 0, -1);
}

// ---- Buttons

void Veltolib::DrawPrivacyPolicy(Graphics& g, int32_t x, int32_t y, int32_t touchId, int32_t anchor) {
    constexpr int32_t kMargin = 10;
    auto* surface = SurfaceManagerBase::currentSurface_;
    if (surface == nullptr) ThrowNullReference();
    const Rect size = PrivacyPolicy()->GetBRect();
    const Point corner = Graphics::GetAnchorPosition(x, y, size.Width, size.Height, anchor);
    const bool pressed = surface->CheckTouch(touchId, kPrivacyTouch);
    PrivacyPolicy()->Draw(g, static_cast<float>(corner.X), static_cast<float>(corner.Y), pressed ? 1 : 0, -1);

    // The callback captures nothing, so it can run after this call has returned; it acts on
    // release, not on the first touch.
    const auto option =
        TouchOption::Create(TouchOption::FLAG_SAME_ID)->OnTouchEvent([](const TouchEvent& event) {
            if (event.type == TouchEvent::TYPE_UP) OpenPrivacyPage();
        });
    // The picture is drawn relative to the context's origin but the area belongs to the surface,
    // hence the added origin. The margin counts on both sides: a width of 100 becomes 120.
    surface->AddTouchComponent(touchId, corner.X + g.GetOriginX() - kMargin,
                               corner.Y + g.GetOriginY() - kMargin, size.Width + 2 * kMargin,
                               size.Height + 2 * kMargin, kPrivacyTouch, option);
}

void Veltolib::DrawButtons(Graphics& g, float x, float y, int32_t buttonFrame, int32_t layer,
                           bool autoKeyReverse, bool force) {
    constexpr int32_t kAlwaysShown = 7;
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM && buttonFrame != kAlwaysShown && !force) return;
    Canvas& canvas = Canvas::GetInstance();
    int32_t button = buttonFrame;
    // Both tests read buttonFrame, not button: if the cancel key is 0, button 1 becomes 0 and
    // isn't mapped a second time to the OK key.
    if (autoKeyReverse && buttonFrame == 1) button = canvas.GetJoystickKeyCancel();
    if (autoKeyReverse && buttonFrame == 0) button = canvas.GetJoystickKeyOK();
    if (layer == 1 && button >= 16 && button <= 19) button += 16;

    // Indexed by joystickButtonType_, so the order must follow its values; 2 picks set 19. Entry 0
    // is never read, as type 0 draws nothing.
    constexpr int32_t kPictures[] = {-1, BUTTONS_SWITCH, BUTTONS_PS4, BUTTONS_XBOX};
    const int32_t type = canvas.joystickButtonType_;
    if (type > 0 && type < static_cast<int32_t>(std::size(kPictures)))
        seb()[kPictures[type]]->Draw(g, x, y, button, 0);

    // Reached even if no picture was drawn; the form gets the mapped number, so 16 on layer 1
    // arrives as 32.
    if (!AutoCancelJoystick) return;
    if (const auto form = FormManagerBase::Current()) form->SetAutoCancelJoystick(button);
}

// ---- Marks

void Veltolib::DrawNewText(Graphics& g, float x, float y, int32_t frame, float scale) {
    // The caller's counter may simply run on: frame 35 shows picture 3.
    frame %= kNewTextFrames;
    const auto scaled = pushed::Scale(g, scale, scale != 1);
    NewText()->Draw(g, x, y, frame, -1);
}

void Veltolib::DrawTouchEffect(Graphics& g, float x, float y, int32_t frame, int32_t maxFrame) {
    constexpr int32_t kSide = 80;
    maxFrame = std::max(maxFrame, 1);
    const int32_t strength = Graph::Easing(255, 0, maxFrame, frame, 0);
    if (strength <= 0) return;
    const float grown =
        Graph::Easing(1.0f, 1.5f, static_cast<float>(maxFrame), static_cast<float>(frame), 0.0f);
    // At screen scale 1 the ripple starts 80 wide and grows towards 120, centred on (x, y).
    const float size = ScreenScale() * grown * kSide;
    g.SetRenderMode(Graphics::OP_ADD, strength, 255 - strength);
    // Without the reset the adding mode would stay on for later drawing, also when an error leaves
    // here.
    const Finally reset([&] { g.SetRenderMode(); });
    g.DrawScaledImage(img()[IMG_TOUCH_EFFECT], x - size / 2, y - size / 2, size, size, 0, 0, kSide, kSide);
}

}  // namespace tarnwick::R::Library
