// How a framework form is initialised, updated, drawn and finished: its engine before and after it, its job,
// its children's results and its pages.
#include "base/Finally.h"
#include "base/R/Library/Veltolib.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/component/UIComponent.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "framework/data/BaseData.h"
#include "framework/form/FormManager.h"
#include "framework/main/VfAppData.h"
#include "framework/script/ScriptEngine.h"
#include "framework/surface/TouchEffectManager.h"
#include "framework/surface/VfGameView.h"
#include "framework/ui/VfTouchGuide.h"

namespace tarnwick::velto::framework::form {

using common::cfg::Config;
using surface::VfGameView;
using teskel::form::FormManagerBase;
using teskel::type::Point;
using teskel::ui::Canvas;
using teskel::ui::Graphics;
using teskel::util::Profiler;

namespace {

constexpr int32_t kDialogSide = 240;
constexpr int64_t kPageRepeatMillis = 501;  // an arrow that is held this long turns a page in every update

void Advance(int32_t& counter) {
    counter = (counter + 1) % INT32_MAX;
}

void RemoveTouchEffects() {
    teskel::ui::IApplication::RunOnUiThread(
        [] { surface::TouchEffectManager::GetInstance().RemoveSurface(VfGameView::GetInstance()); }, false);
}

void DrawWaitingFor(const Ref<ThreadController>& job, Graphics& g) {
    if (!job || !job->IsRunningWith(&ThreadController::ModeSetting::Draw)) return;
    // Drawn in the middle of the view, whatever origin a dialog has set.
    const auto absolute = teskel::ui::pushed::NoOrigin(g);
    R::Library::Veltolib::DrawConnectingAnim(g, true);
}

Point MiddleForDialog() {
    const VfGameView& view = VfGameView::Instance();
    return {(view.GetGameWidth() - kDialogSide) / 2, (view.GetGameHeight() - kDialogSide) / 2};
}

}  // namespace

// ---- Init

void VfFormBase::RunInit() {
    if (Engine) Engine->PreInit();
    DoInit();
    if (Engine) Engine->PostInit();
}

void VfFormBase::DoInit() {
    result_ = -1;
    canvas_().DecideKeyState();
    RemoveTouchEffects();
    Init();
}

// ---- Update

// While a job holds the form no key answers, and their captions say so.
void VfFormBase::RunUpdate() {
    if (FormStyle == FormStyles::Dialog) untilActiveHide_ = false;
    if (const auto job = Thread; job && !job->Update()) return UpdateSoftLabel();
    if (const auto engine = Engine) {
        if (std::exchange(engine->updated_, false)) engine->Frame++;
        if (const auto job = engine->Thread; job && !job->Update()) return UpdateSoftLabel();
        if (!engine->PreUpdate()) return;
    }
    if (IsAlive()) {
        const Profiler::Controller sample(BeginSample(u".Update"));
        DoUpdate();
    }
    if (const auto engine = Engine) {
        engine->PostUpdate();
        engine->updated_ = true;
    }
}

bool VfFormBase::DoUpdate() {
    // The hooks of the soft keys may fail too, so they don't run in a scope guard.
    bool result = true;
    std::exception_ptr error;
    try {
        result = Step();
    } catch (const std::exception&) {
        error = std::current_exception();
    }
    UpdateSoftLabel();
    if (const main::VfAppData* data = main::VfAppData::GetInstance()) data->touchGuide_->UpdateVisibility();
    if (error) std::rethrow_exception(error);
    return result;
}

bool VfFormBase::Step() {
    if (!std::exchange(updated_, true)) canvas_().ClearKeyBuffer();

    // A page arrow that was held while another form ran may have been let go unseen.
    const int32_t frame = teskel::ui::IApplication::TotalFrames();
    if (windowPage_ && lastUpdateFrame_ != 0 && frame - lastUpdateFrame_ >= 2)
        windowPage_->beginLeft_ = windowPage_->beginRight_ = 0;
    lastUpdateFrame_ = frame;

    if (!DeliverResults()) return true;
    TurnPages();
    if (WantsFastForward()) return FastForward();
    Advance(update_);
    return Update();
}

// Whether the update goes on: what a callback opened or closed comes first.
bool VfFormBase::DeliverResults() {
    std::vector<Ref<VfFormBase>> finished;
    for (const auto& [child, onResult] : onDialogResultTable_)
        if (child->GetProcessMode() == FormManagerBase::MODE_FINISH) finished.push_back(child);
    if (finished.empty()) return true;

    const bool wasTop = IsTop();
    for (const Ref<VfFormBase>& child : finished) {
        // Forgotten before it is told: the callback may fail, or open the same child again.
        if (child->GetProcessMode() != FormManagerBase::MODE_FINISH) continue;
        const auto entry =
            std::ranges::find_if(onDialogResultTable_, [&](const auto& e) { return e.first == child; });
        if (entry == onDialogResultTable_.end()) continue;
        const OnDialogResultDelegate onResult = std::move(entry->second);
        onDialogResultTable_.erase(entry);
        const Finally forget([&] {
            if (dialog_ == child && child->GetProcessMode() == FormManagerBase::MODE_FINISH)
                dialog_ = nullptr;
        });
        if (onResult) onResult(*child);
    }
    return IsTop() == wasTop && GetProcessMode() != FormManagerBase::MODE_FINISH;
}

void VfFormBase::TurnPages() {
    if (!windowPage_) return;
    const int64_t now = java::lang::JSystem::CurrentTimeMillis();
    const auto turns = [&](bool& pressed, int64_t heldSince) {
        return std::exchange(pressed, false) || (heldSince != 0 && now - heldSince >= kPageRepeatMillis);
    };
    WindowPage& page = *windowPage_;
    page.add_ = 0;
    if (turns(page.leftDown_, page.beginLeft_)) page.add_ = -1;
    if (turns(page.rightDown_, page.beginRight_)) page.add_ = 1;
}

bool VfFormBase::WantsFastForward() const {
    if (!Config::DEBUG) return false;
    const bool qualifies = !Config::USE_FORMEDITOR || FormStyle < FormStyles::Dialog;
    return canvas_().IsGameSkip() || (qualifies && canvas_().CheckKeyState(Canvas::KEY_4));
}

// A second of the game in one frame.
bool VfFormBase::FastForward() {
    const FormManager& forms = FormManager::GetInstance();
    const Finally end([] { canvas_().InvalidJoystick = false; });
    bool result = true;
    for (int32_t i = 0; i < forms.FrameRate && CheckUsable(); i++) {
        if (i > 0) canvas_().InvalidJoystick = true;
        Advance(update_);
        result = Update();
        if (!IsTop() || forms.IsWait()) break;
    }
    return result;
}

// ---- Draw

bool VfFormBase::IsHiddenDialog() const {
    if (untilActiveHide_) return true;
    const FormManager& forms = FormManager::GetInstance();
    for (int32_t i = forms.GetFormsNum() - 1; i >= 0 && forms.GetForm(i).Get() != this; i--) {
        const auto above = As<VfFormBase>(forms.GetForm(i));
        if (!above || above->FormStyle != FormStyles::Popup) return true;
    }
    return false;
}

void VfFormBase::RunDraw(Graphics& g) {
    const bool dialog = FormStyle == FormStyles::Dialog;
    if (dialog && IsHiddenDialog()) return;
    {
        if (dialog) {
            const Point corner = Position.IsEmpty() ? MiddleForDialog() : Position;
            g.PushOrigin(static_cast<float>(corner.X + Offset.X), static_cast<float>(corner.Y + Offset.Y));
        }
        const Finally popOrigin([&] {
            if (dialog) g.PopOrigin();
        });
        if (Engine && !Engine->PreDraw(g)) return;
        if (IsAlive()) {
            const Profiler::Controller sample(BeginSample(u".Draw"));
            DoDraw(g);
        }
        if (Engine) Engine->PostDraw(g);
    }
    if (Engine) DrawWaitingFor(Engine->Thread, g);
}

void VfFormBase::DoDraw(Graphics& g) {
    Advance(draw_);
    if (ThreadState() == ThreadController::States::None) return Draw(g);
    {
        const VfGameView::Touchless touchless(VfGameView::GetInstance());
        Draw(g);
    }
    DrawWaitingFor(Thread, g);
}

// ---- Finish

void VfFormBase::RunFinish() {
    if (Engine) Engine->PreFinish();
    DoFinish();
    if (Engine) Engine->PostFinish();
}

bool VfFormBase::DoFinish() {
    OnClose();
    RemoveTouchEffects();
    const List components = Components();
    for (auto component = components.rbegin(); component != components.rend(); ++component)
        RemoveComponent(*component);
    // On another thread the script can't run. It stays in the engine's list and goes on from there.
    const Ref<script::DelayScript> rest = std::exchange(script_, nullptr);
    if (rest && teskel::ui::UiThread::CheckUiThread()) script::ScriptEngine::instance().Execute(rest);
    const bool result = Finish();
    data::BaseData::ClearAlreadyRead(*this);
    // The children may have references to this form. And if it is opened again, their old answers must not
    // count.
    onDialogResultTable_.clear();
    dialog_ = nullptr;
    return result;
}

}  // namespace tarnwick::velto::framework::form
