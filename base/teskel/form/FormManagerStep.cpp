// The step of the form stack: once a frame, forms enter and leave and the top one is updated.
#include <algorithm>
#include <exception>

#include "base/Finally.h"
#include "base/Number.h"
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/BackgroundChange.h"
#include "base/teskel/form/UnaskedForms.h"
#include "base/teskel/panel/FepPanel.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/system/notification/ui/NotifyManager.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/app/SaveRecorderBase.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "base/teskel/util/diagnostics/Profiler.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using java::lang::JSystem;
using panel::FepPanel;
using ui::Canvas;
using ui::IApplication;
using ui::SaveRecorderBase;

// What is the same during a whole step, however many passes it has and however it ends.
struct FormManagerBase::Step {
    Step() = default;
    // A copy would give the same locks back a second time when it is destroyed.
    Step(const Step&) = delete;
    Step& operator=(const Step&) = delete;
    // A step that broke off gives the lock back, but saves nothing: the game may be half updated.
    ~Step() {
        SaveRecorderBase* recorder = SaveRecorderBase::GetInstance();
        // Above 0 means that an exception is just leaving the step. After an orderly end, Unlock
        // has already set locks to 0, and nothing is left to do here.
        if (recorder && std::uncaught_exceptions() > 0) recorder->DropRequests();
        for (; recorder && locks > 0; locks--)
            recorder->Unlock(false);
    }

    void Lock() {
        SaveRecorderBase* recorder = SaveRecorderBase::GetInstance();
        if (!recorder) return;
        recorder->Lock();
        locks++;
    }
    // Also does the saves that were asked for meanwhile.
    void Unlock() {
        if (SaveRecorderBase* recorder = SaveRecorderBase::GetInstance()) recorder->Unlock(true);
        locks = 0;
    }

    // Counts the passes that have locked the recorder since the last Unlock.
    int32_t locks = 0;
    // This and waitCounted make sure that what belongs to a step happens once in it, though
    // ExecutePass may run several times.
    bool serviceUpdated = false;
    bool waitCounted = false;
};

// Usually two passes: the first updates the top form and leaves it in MODE_DRAW, the second finds
// nothing more to update and ends the step. The time and the form noted afterwards are what
// CountUpdates uses in the next step to tell how much time was lost.
void FormManagerBase::Execute() {
    Step step;
    while (!ExecutePass(step)) {
    }
    endUpdateTime_ = JSystem::CurrentTimeMillis();
    const Ref<FormBase> top = GetTopForm();
    const bool slowedByKey = Config::DEBUG_SLOW && Canvas::GetInstance().CheckKeyState(Canvas::KEY_ASTERISK);
    // With null here, the next update counts as a fresh start: no lost time is made up for, and
    // the rest of the frame rate is dropped.
    endUpdateForm_ = top && top->IsAlive() && !slowedByKey ? top.Shared() : nullptr;
}

// Whether the step is done: a form that was updated, or a new one on top, takes another pass.
bool FormManagerBase::ExecutePass(Step& step) {
    if (IsEnding()) {
        End();
        return true;
    }
    const bool dialogIsOpen = Config::GUI_DIALOG && ui::Dialog::Current();
    if (formStack_.empty() && !dialogIsOpen) return true;
    if (!IsVisible()) {
        SleepUnseen();
        return true;
    }

    PrepareScreen();
    BeginPass();
    // Taken anew in each pass and given back together in EndStep. A return before that leaves the
    // locks to the destructor of Step, which asks for no save.
    step.Lock();
    DoResume();
    ExecuteInitAndFinish();
    // Asked again, because resuming a form or letting one enter or leave may have ended the
    // application.
    if (IsEnding()) {
        End();
        return true;
    }
    if (showTerminationDialog_ && AskQuit()) return true;
    if (std::exchange(choseToQuit_, false)) Quit();
    ExecuteInitAndFinish();

    if (!IsHeldBack()) {
        const Ref<FormBase> top = GetTopForm();
        if (!std::exchange(step.serviceUpdated, true)) UpdateService();
        // If the service has changed the top form, the new one first goes through resume and init
        // in another pass before it is updated.
        if (GetTopForm() != top) return false;
        // The order matters: a text entry that takes the place of the update also keeps ProcWait
        // from being called in this pass, and a waiting stack updates no form.
        if (!IsTextEntered() && !IsWaiting(step) && UpdateTopForm()) return false;
    }
    return EndStep(step);
}

bool FormManagerBase::IsEnding() {
    const IApplication* application = IApplication::GetCurrentApp();
    return application && application->IsTermination();
}

bool FormManagerBase::IsVisible() {
    const IApplication* application = IApplication::GetCurrentApp();
    return !application || application->Visibe();
}

void FormManagerBase::UpdateService() {
    system::VeltoBase& service = system::VeltoBase::GetInstance();
    service.Update();
    service.SetReserveSaveEnable(true);  // switching it off holds for one step
}

// Sleeps 100 ms in each step, so that a game nobody sees doesn't keep the processor busy.
// PrepareScreen resumes the sound as soon as the game is visible again.
void FormManagerBase::SleepUnseen() {
    constexpr int32_t kMillis = 100;
    Deactivate();
    ui::SoundPlayer::GetInstance().Suspend();
    IApplication::Sleep(kMillis);
}

void FormManagerBase::PrepareScreen() {
    ui::SoundPlayer::GetInstance().Resume();
    surface::SurfaceManagerBase* surfaces = Canvas::GetInstance().surfaceManager_;
    // The flag is set only if there is a surface manager, so the first layout is made up for when
    // one appears later.
    if (surfaces && !std::exchange(surfaceInitialized_, true)) surfaces->DoAdjustSurfaceLayout();
    if (auto* notices = system::notification::ui::NotifyManager::GetInstance()) notices->UpdateValues();
}

void FormManagerBase::DoResume() {
    const Ref<FormBase> top = GetTopForm();
    if (!resume_ || !top) return;
    const CurrentForm current(currentForm_, top);
    // resume_ is cleared only when the form accepts. After a refusal, or if the form isn't alive,
    // the next pass asks again.
    if (top->IsAlive() && DoMethod(*top, CallMethodType::Resume)) {
        resume_ = false;
    } else {
        WarnRefusal(*top, u"Resume");
    }
}

// Paused, in slow motion, or while forms change in the background, no form is updated. Touches and keys are
// still looked at.
bool FormManagerBase::IsHeldBack() {
    constexpr int32_t kPassesOfSlowMotion = 20;
    // Passes 1 to 19 are held back, and the 20th goes on to the other checks, so a pause still
    // holds in slow motion. slowCount_ moves only while slow_ is set.
    if (slow_ && ++slowCount_ % kPassesOfSlowMotion != 0) {
        Canvas::GetInstance().DecideKeyState();
    } else if (pause_ || background_) {
        PreUpdate();
    } else {
        return false;
    }
    OfferTouches();
    // A touch may have opened or closed a form, and no update follows here that would deal with
    // it.
    if (CheckInitOrFinish()) ExecuteInitAndFinish();
    return true;
}

// Whether a text entry takes the place of the update.
bool FormManagerBase::IsTextEntered() {
    if (!FepPanel::Current) return false;
    if (FepPanel::Current->Update()) ExecuteInitAndFinish();
    // Without an input panel of its own the update goes on, but UpdateForm then doesn't call the
    // form's Update as long as the text entry is open.
    if (!Config::GUI_INPUTPANEL) return false;
    PreUpdate();
    return true;
}

bool FormManagerBase::IsWaiting(Step& step) {
    if (!std::exchange(step.waitCounted, true)) ProcWait();
    return IsWait();
}

void FormManagerBase::DoTouchEvents() {
    const Ref<FormBase> top = GetTopForm();
    // Touches are offered only while the top form still awaits its update, or when there is none.
    if (!top || top->GetProcessMode() == MODE_PREUPDATE) OfferTouches();
    if (CheckInitOrFinish()) ExecuteInitAndFinish();
}

void FormManagerBase::OfferTouches() {
    if (surface::SurfaceManagerBase* surfaces = Canvas::GetInstance().surfaceManager_) surfaces->DoEvents();
}

// Whether a form was updated.
bool FormManagerBase::UpdateTopForm() {
    while (const Ref<FormBase> form = GetTopForm()) {
        if (form->GetProcessMode() == MODE_PREUPDATE) {
            OfferTouches();
            if (CheckInitOrFinish()) {
                ExecuteInitAndFinish();
                if (IsWait()) return false;
            }
            // A touch has put another form on top. It starts from the beginning, before PreUpdate
            // has settled the keys of this frame.
            if (GetTopForm() != form) continue;
            PreUpdate();
            if (form->GetProcessMode() == MODE_PREUPDATE) form->SetProcessMode(MODE_UPDATE);
        }
        // A form in MODE_DRAW had its update and waits for the paint. This is what ends the passes
        // of a step.
        if (form->GetProcessMode() != MODE_UPDATE) return false;
        UpdateForm(form);
        if (form->GetProcessMode() != MODE_FINISH) return true;
        // The form has finished itself, so the one below gets its update in the same pass instead
        // of losing a frame.
        ExecuteInitAndFinish();
        if (IsWait()) return false;
    }
    return false;
}

void FormManagerBase::UpdateForm(const Ref<FormBase>& form) {
    // Set after the first round, the flag tells later rounds that they make up for frames. It is
    // cleared even if the update throws.
    const Finally end([this] { frameSkipped_ = false; });
    const CurrentForm current(currentForm_, form);
    UnaskedForms::BeforeUpdate(form);
    const int32_t count = CountUpdates(*form);
    // Stops early when an update has put another form on top; the remaining rounds aren't carried
    // over to that one.
    for (int32_t i = 0; i < count && GetTopForm() == form; i++) {
        if (form->GetProcessMode() == MODE_DRAW) form->SetProcessMode(MODE_UPDATE);
        if (form->GetProcessMode() != MODE_UPDATE) return;
        const bool accepted = FepPanel::Current || DoMethod(*form, CallMethodType::Update);
        if (accepted && form->GetProcessMode() == MODE_UPDATE) form->SetProcessMode(MODE_DRAW);
        frameSkipped_ = true;
    }
}

// One, unless the form asks for its own number of updates a second or wants lost time made up for.
int32_t FormManagerBase::CountUpdates(const FormBase& form) {
    constexpr int64_t kLongestLoss = 999;  // milliseconds; after more the game just goes on
    const bool goesOn = endUpdateForm_.lock().get() == &form;
    if (!goesOn) frameRateBuf_ = 0;
    int32_t count = 1;
    if (form.updateFrameRate_ != -1) {
        const int32_t fps = GetTargetFps();
        const int32_t length = Div(1000, form.updateFrameRate_);
        // The milliseconds that no update has used go into frameRateBuf_. For 30 updates a second
        // at 20 frames, length is 33: the first frame has 50 - 33 = 17 left and updates once; the
        // next has 17 + 17 = 34, which gives a second update and leaves 1.
        const int32_t rest = Div(1000, fps) - length + frameRateBuf_;
        count = std::max(1, Div(form.updateFrameRate_, fps)) + Div(rest, length);
        frameRateBuf_ = Mod(rest, length);
    }
    if (!goesOn || !form.frameSkip_) return count;

    const int64_t lost = JSystem::CurrentTimeMillis() - endUpdateTime_;
    if (lost > kLongestLoss) return count;
    const int32_t fps = GetTargetFps();
    const int32_t rate = form.updateFrameRate_ == -1 ? fps : form.updateFrameRate_;
    // At most the time of two frames is made up for. At 30 frames, 100 ms lost count as 66, and 66
    // / 33 + 0.1 gives two updates. The 0.1 lets a loss just short of a whole frame count as one.
    const int64_t counted = std::min<int64_t>(lost, Div(2000, fps));
    return std::max(count, ToInt(static_cast<double>(counted) / Div(1000, rate) + 0.1));
}

bool FormManagerBase::EndStep(Step& step) {
    // A single advance lets one step through and then pauses again.
    if (std::exchange(frameAdvance_, false)) SetPause(true);
    step.Unlock();
    ReleaseWaiting();
    OnUpdated();
    // What OnUpdated has called may have ended the application.
    if (IsEnding()) End();
    return true;
}

// The application ends: the forms go without being finished.
void FormManagerBase::End() {
    background_ = nullptr;
    formStack_.clear();
}

void FormManagerBase::OnUpdated() {
    constexpr int64_t kSecond = 1000;
    Canvas& canvas = Canvas::GetInstance();
    if (std::exchange(softlabel_, true)) canvas.UpdateSoftLabel();
    canvas.BackLight(true);

    const int64_t now = JSystem::CurrentTimeMillis();
    if (now - profilerTime_ >= kSecond) {
        util::Profiler::SecondUpdate();
        profilerTime_ = now;
    }
    frameCount_++;
    // fps_ is the number of steps since the last count, taken once at least a second has passed;
    // it keeps its value in between.
    if (now - fpsTime_ >= kSecond) {
        fps_ = frameCount_;
        frameCount_ = 0;
        fpsTime_ = now;
    }
    if (std::exchange(vibrate_, false)) canvas.Vibrator(50);
    Updated();
}

void FormManagerBase::PreUpdate() {
    Canvas::GetInstance().DecideKeyState();
}

}  // namespace tarnwick::velto::teskel::form
