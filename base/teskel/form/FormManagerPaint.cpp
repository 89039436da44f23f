// The paint of the form stack: the screen's surfaces, and on the game's view all forms that can be seen.
#include "base/Finally.h"
#include "base/R/Library/Veltolib.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/ad/InterstitialAd.h"
#include "base/teskel/form/BackgroundChange.h"
#include "base/teskel/graphics/Material.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using surface::SurfaceBase;
using surface::SurfaceManagerBase;
using ui::Canvas;
using ui::Graphics;

namespace {

// Starts the figures of one paint afresh, so they don't add up over frames. checkCount_ runs from
// 0 to INT32_MAX - 1 and then begins again at 0, so adding 1 to it can't overflow.
void CountDrawing() {
    if (Config::COUNT_ENABLE) {
        Config::drawImageCount_ = Config::drawStringCount_ = Config::drawShapeCount_ = 0;
        Config::drawImageArea_ = Config::drawSourceImageArea_ = 0;
    }
    Config::checkCount_ = (Config::checkCount_ + 1) % INT32_MAX;
}

// A pattern wherever the surfaces leave the screen free.
void DrawStorefrontBackground(Graphics& g) {
    // The pattern is a picture of the library. Without its resource the free parts of the screen
    // stay as they are.
    if (!R::Library::Veltolib::resource) return;
    R::Library::Veltolib::SteamBg()->DrawRepeat(g, 0, 0, ui::IApplication::GetWidth(),
                                                ui::IApplication::GetHeight(), 0);
}

}  // namespace

// Surfaces are laid out before the canvas begins its paint, and Paint runs only if BeginPaint
// gives a Graphics. Drawn follows after the inner block, thus after EndPaint has set the top form
// ready; an exception from the block skips it and all below.
void FormManagerBase::OnDraw() {
    if (formStack_.empty()) return;
    {
        // Also a paint that fails lets the top form go on.
        const Finally end([this] { EndPaint(); });
        Canvas& canvas = Canvas::GetInstance();
        if (background_) canvas.SetSoftLabel(u"", u"", nullptr, nullptr);
        PreDraw();
        CountDrawing();
        SurfaceManagerBase* surfaces = canvas.surfaceManager_;
        if (surfaces) surfaces->ClearTouchComponent();
        // Skips the layout and the painting of a single call, since EndPaint clears the flag. The
        // top form is still set ready for its next update.
        if (!drawskip_) {
            if (surfaces) surfaces->DoAdjustSurfaceLayout();
            if (Graphics* g = canvas.BeginPaint()) Paint(*g);
        }
    }
    Drawn();
    ui::ResourceManager::CloseJarCache();
    // Comes last because End empties the form stack, which the paint above still reads.
    if (IsEnding()) End();
}

// The counterpart of UpdateForm, which leaves an updated form in MODE_DRAW. UpdateTopForm passes
// over a form in that mode, so without this call the top form would be updated once and then stand
// still.
void FormManagerBase::EndPaint() {
    const Ref<FormBase> top = GetTopForm();
    if (top && top->IsAlive()) top->SetProcessMode(MODE_PREUPDATE);
    drawskip_ = false;
}

void FormManagerBase::Paint(Graphics& g) {
    Canvas& canvas = Canvas::GetInstance();
    // Runs even if a surface throws, so that a paint which was begun is also ended. Images and
    // materials are cleared away only after the canvas has ended its paint.
    const Finally end([&] {
        canvas.EndPaint();
        ui::Image::UnuseExpirationImages();
        graphics::MaterialManager::RemoveInvalidMaterials();
    });
    canvas.ResetJoystickButtonDraw();
    // A change of the surfaces asks for one full drawing. The exchange takes the request back, so
    // the next frame isn't affected.
    if (std::exchange(surfaceChanged_, false)) drawall_ = true;
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM) DrawStorefrontBackground(g);
    ui::Joystick::UpdateOnceButtons();
    SurfaceManagerBase* surfaces = canvas.surfaceManager_;
    if (surfaces) {
        surfaces->BeginTouchRegist(g);
        surfaces->Draw(g);
    }
    // Lies between the begin and the end of the touch registration, so what this form registers
    // belongs to the same round as the touches of the surfaces. It is drawn after them and thus
    // covers them.
    DrawPrintForm(g);
    if (surfaces) {
        surfaces->EndTouchRegist(g);
        surfaces->DrawComponents(g);
    }
    ad::InterstitialAd::DrawLoading(g);
    canvas.DrawJoystickButtons(g);
    canvas.DrawTouchEffect(g);
    DrawProfiler(g);
}

void FormManagerBase::DrawPrintForm(Graphics& g) {
    if (!printForm_) return;
    const auto absolute = ui::pushed::NoOrigin(g);
    // Whatever clip the surfaces left behind would cut off a form that may cover the whole screen.
    g.ClearClip();
    try {
        DoMethod(*printForm_, CallMethodType::Draw, &g);
    } catch (const std::exception& error) {
        // An error in what lies over the screen must not prevent the screen itself from being drawn.
        util::Log::Survived(printForm_->GetTypeName(), error);
    }
}

void FormManagerBase::DrawProfiler(Graphics& g) {
    const SurfaceManagerBase* surfaces = Canvas::GetInstance().surfaceManager_;
    // The figures are placed on the first surface, and front() of an empty list is undefined, so
    // the list must be checked before it is read.
    if (!util::Profiler::Visible() || !surfaces || surfaces->surfaceList_.empty()) return;
    const SurfaceBase& first = *surfaces->surfaceList_.front();
    util::Profiler::Draw(g, first.x_, first.y_, first.width_, first.height_);
}

void FormManagerBase::Draw(Graphics& g) {
    // While forms change in the background, none of them is touched here. The early return also
    // leaves drawall_ set, so a full drawing that was asked for still happens once the forms are
    // back.
    if (background_) {
        // Zero stands for a loading display that hasn't started. The first paint notes the time,
        // and DrawLoading counts from it.
        if (asyncBeginTime_ == 0) asyncBeginTime_ = java::lang::JSystem::CurrentTimeMillis();
        return DrawLoading(g, 255, Graphics::BLACK, u"Loading");
    }
    try {
        DrawForms(g);
        DrawFloatingComponents(g);
    } catch (const std::exception& error) {
        util::Log::Survived(u"the drawing of forms", error);
    }
    // Reached after a failed drawing too, since its exception was caught above.
    drawall_ = false;
}

// The highest form that hides all below it.
int32_t FormManagerBase::FirstDrawn() const {
    // Without the framework's rule the drawing starts at the bottom, and DrawForms sorts out by
    // itself what is hidden.
    if (!Config::FRAMEWORK) return 0;
    // Form 0 needs no test, as it is the answer when nothing above it hides it. With four forms of
    // which only form 2 fills the screen, the result is 2, and forms 0 and 1 aren't drawn. A form
    // that isn't alive can't count, because DrawForms skips it and would leave a hole.
    for (int32_t i = GetFormsNum() - 1; i > 0; i--) {
        const Ref<FormBase> form = GetForm(i);
        if (form->IsFilledScreen() && form->IsAlive() && !form->IsShowLowerForm()) return i;
    }
    return 0;
}

// The top form. What was pushed above a form that waits is not seen yet.
int32_t FormManagerBase::LastDrawn(int32_t first) const {
    // With five forms, first 1 and form 3 waiting, the last one drawn is 3, and form 4 stays
    // unseen. If nothing waits, or the waiting form lies below first, the top form is the last.
    const int32_t waiting = Config::FRAMEWORK && IsWait() ? GetFormIndex(GetWaitForm()) : -1;
    return waiting >= first ? waiting : GetFormsNum() - 1;
}

void FormManagerBase::DrawForms(Graphics& g) {
    if (Config::FRAMEWORK) drawall_ = false;
    // Each form starts with this font, whatever the one before it has set.
    const ui::Font font = g.GetFont();
    const int32_t first = FirstDrawn(), last = LastDrawn(first);
    // Down to here, every form shows the one below it.
    int32_t shown = last;
    // If last is 4, and forms 4 and 3 show what is below but form 2 doesn't, shown ends at 2.
    // Forms 2 to 4 are then drawn, and those below only if drawall_ is set or they hide the rest.
    while (shown > first && GetForm(shown)->IsShowLowerForm())
        shown--;
    // The number of forms is read anew in each round, because drawing a form may shorten the
    // stack.
    for (int32_t i = first; i <= last && i < GetFormsNum(); i++) {
        const Ref<FormBase> form = GetForm(i);
        const bool hides = Config::FRAMEWORK ? form->IsFilledScreen() : form->CheckMainWindow();
        if (!form->IsAlive() || (!drawall_ && i < shown && !hides)) continue;
        SurfaceBase* surface = SurfaceManagerBase::currentSurface_;
        // Only the last form takes touches, unless the surface insists on those of a lower one.
        // While the stack waits, none does.
        const bool touchless = IsWait() || (i < last && surface && !surface->CanForceRegistTouch(*form));
        const CurrentForm current(currentForm_, form);
        g.SetFont(font);
        try {
            const SurfaceBase::Touchless scope(touchless ? surface : nullptr);
            DrawForm(g, *form);
        } catch (const std::exception& error) {
            // The report of its error may lie above it, and the player must see that to go on.
            util::Log::Survived(u"the drawing of " + form->GetTypeName(), error);
        }
    }
}

void FormManagerBase::DrawForm(Graphics& g, FormBase& form) {
    // Kept in a local, so that begin and end match even if the form changes the setting while it
    // draws.
    const bool collects = SurfaceManagerBase::autoGLRender_;
    if (collects) g.BeginGLRender(SurfaceManagerBase::autoGLRenderClipEnable_);
    const Finally end([&] {
        if (collects) g.EndGLRender();
    });
    DoMethod(form, CallMethodType::Draw, &g);
}

// Comes after DrawForms, so these components lie above all forms. It goes through the whole stack,
// including forms that DrawForms has left out.
void FormManagerBase::DrawFloatingComponents(Graphics& g) {
    for (int32_t i = 0; i < GetFormsNum(); i++) {
        const auto components = GetForm(i)->Components();
        for (const auto& component : components) {
            if (component->DisplayMode != component::UIComponent::DisplayModes::Float) continue;
            const SurfaceBase::Touchless scope(IsWait() ? SurfaceManagerBase::currentSurface_ : nullptr);
            component->Draw(g);
        }
    }
}

void FormManagerBase::DrawLoading(Graphics& g, int32_t screenAlpha, int32_t screenColor,
                                  const String& text) const {
    constexpr int32_t kFontSize = 8, kStepMillis = 100, kStepsOfTurn = 12;
    constexpr float kMargin = 4, kMarkAbove = 20, kMarkScale = 0.13f;
    const int64_t elapsed = java::lang::JSystem::CurrentTimeMillis() - asyncBeginTime_;
    // A method set for this purpose replaces the whole display and gets the milliseconds since
    // loading began.
    if (asyncMethod_) return asyncMethod_(g, elapsed);
    const SurfaceBase* surface = SurfaceManagerBase::currentSurface_;
    if (!surface) return;
    const auto width = static_cast<float>(surface->GetGameWidth());
    const auto height = static_cast<float>(surface->GetGameHeight());

    const auto absolute = ui::pushed::NoOrigin(g);
    if (screenAlpha > 0) {
        // Below 255 the colour is mixed with what is there: 100 gives the shares 100 and 155,
        // which add up to 255. At 255 nothing of the old picture would be left, so it is simply
        // replaced.
        const int32_t op = screenAlpha < 255 ? Graphics::OP_ADD : Graphics::OP_REPL;
        const auto fading = ui::pushed::RenderMode(g, op, screenAlpha, 255 - screenAlpha);
        g.FillRect(0, 0, width, height, screenColor);
    }
    const auto small = ui::pushed::FontSize(g, kFontSize);
    const float textWidth = g.StringWidthF(text);
    if (const auto& marks = R::Library::Veltolib::resource) {
        // The mark turns in twelve steps of 30 degrees, one every 100 ms. After 730 ms it is at
        // step 7, or 210 degrees; at 1200 ms it starts again from 0.
        const auto step = static_cast<float>(elapsed / kStepMillis % kStepsOfTurn);
        const auto tiny = ui::pushed::Scale(g, kMarkScale);
        const auto turned = ui::pushed::Transform(g, ui::Matrix::Rotate(step * 360 / kStepsOfTurn, 0, 0));
        // The mark stands above the middle of the text, which ends 4 pixels from the right edge.
        marks->DrawSeb(g, width - textWidth / 2 - kMargin, height - kMarkAbove,
                       R::Library::Veltolib::CONNECTING_ANIM);
    }
    g.DrawString(text, width - textWidth - kMargin, height - kMargin, Graphics::ANCHOR_BOTTOM,
                 Graphics::WHITE);
}

}  // namespace tarnwick::velto::teskel::form
