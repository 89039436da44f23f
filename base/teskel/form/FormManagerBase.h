// The stack of forms through which every screen runs. Once a frame the application calls Execute, which lets
// forms in and out and updates the top one, and OnDraw, which paints all that can be seen. Forms are pushed,
// popped and exchanged from any thread; everything else here belongs to the UI thread.
//
//     manager.Push(New<TitleForm>());          first updated in the same step
//     manager.ChangeCurrentForm(play);         the only live form from now on
#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/teskel/form/FormBase.h"
#include "base/teskel/form/UpdateLock.h"
#include "base/teskel/ui/app/AppEvent.h"

namespace tarnwick::velto::teskel::form {

class FormManagerBase : public UpdateLock {
public:
    // A form's way through the stack. Each paint sets the top form back from MODE_DRAW to MODE_PREUPDATE.
    static constexpr int32_t MODE_INIT = 0;       // pushed, Init not yet accepted
    static constexpr int32_t MODE_PREUPDATE = 1;  // waits for the next step
    static constexpr int32_t MODE_UPDATE = 2;
    static constexpr int32_t MODE_DRAW = 3;    // updated, waits for the paint
    static constexpr int32_t MODE_FINISH = 4;  // leaves as soon as Finish is accepted

    enum class CallMethodType { Init, Update, Draw, Resume, Suspend, Finish };

    static FormManagerBase* GetInstance() { return instance_; }  // null before there is one
    // Its top and current form; null also without a stack.
    static Ref<FormBase> Top() { return instance_ ? instance_->GetTopForm() : nullptr; }
    static Ref<FormBase> Current() { return instance_ ? instance_->GetCurrentForm() : nullptr; }

    FormManagerBase();
    virtual ~FormManagerBase();
    FormManagerBase(const FormManagerBase&) = delete;
    FormManagerBase& operator=(const FormManagerBase&) = delete;

    // ---- The stack. Index 0 is the bottom.
    Ref<FormBase> GetTopForm() const { return formStack_.empty() ? nullptr : formStack_.back(); }
    Ref<FormBase> GetDownForm() const { return formStack_.empty() ? nullptr : formStack_.front(); }
    // The form that runs or draws at this moment, else the top one.
    Ref<FormBase> GetCurrentForm() const { return currentForm_ ? currentForm_ : GetTopForm(); }
    Ref<FormBase> GetForm(int32_t index) const;
    int32_t GetFormsNum() const { return static_cast<int32_t>(formStack_.size()); }
    int32_t GetFormIndex(const Ref<FormBase>& form) const;  // -1 when it is not on the stack

    // ---- Changes. They show at once; forms are initialised and finished in the next step. Any thread may
    // call Push, Pop and ChangeCurrentForm, which always return true. Once the player has chosen to quit,
    // only dialogs enter: the last messages.
    bool Push(const Ref<FormBase>& form) { return Push(nullptr, form, false); }
    // Directly above `position`, or with `before` below it. A form on the stack moves and keeps its mode; one
    // that was about to leave stays.
    bool Push(const Ref<FormBase>& position, const Ref<FormBase>& form, bool before);
    bool Pop(const Ref<FormBase>& form = nullptr);  // null: the top one
    // All other forms leave. The top form itself starts anew, one from deeper in the stack goes on as it is.
    // With `async` forms leave and start on a thread of their own, behind a loading screen.
    bool ChangeCurrentForm(const Ref<FormBase>& form, bool async = false);

    bool RemoveAllForms();    // except dialogs
    void RemoveAllDialogs();  // down to the next main window
    void MoveToTop(const Ref<FormBase>& form);
    void MoveToDown(const Ref<FormBase>& form);

    // A form outside the stack that is painted over everything; null removes it.
    void SetPrintForm(const Ref<FormBase>& form);

    // ---- The frame
    void Execute();
    void DoTouchEvents();  // offers the touches outside of a step
    virtual void OnDraw();
    void Draw(ui::Graphics& g);  // the forms; the game's view calls it during the paint

    // Frames a second: 120 while forms change, else what the top form asks for, else what was set here.
    int32_t GetTargetFps() const;
    void SetTargetFps(int32_t fps) { tagFps_ = fps; }
    int32_t GetFps() const { return fps_; }                // as measured over the last second
    bool IsFrameSkipped() const { return frameSkipped_; }  // in a further update of the same step
    void Deactivate() { endUpdateForm_.reset(); }  // the next step is not measured against the last one

    void DrawAllForms() { drawall_ = true; }
    void DrawSkip() { drawskip_ = true; }  // leaves one paint out
    bool IsDrawSkip() const { return drawskip_; }
    void SurfaceChanged() { surfaceChanged_ = true; }
    void StartVibrator() { vibrate_ = true; }  // at the end of the step
    void StopVibrator() { vibrate_ = false; }

    // ---- Waits: the top form is next updated in the n-th step from now
    virtual void SetWait(int32_t frames);
    void ProcWait();  // counts one down; for forms that update several times in a step
    bool IsWait() const { return wait_ > 0; }
    Ref<FormBase> GetWaitForm() const { return Ref<FormBase>(IsWait() ? waitForm_.lock() : nullptr); }

    // ---- What happens to the application
    static void ProcessEvent(ui::AppEventType type, std::vector<Value> args = {});
    void ProcessEvent(const ui::AppEvent& event);  // from the top form down, until one uses it up
    // If no form takes the key, the player is asked whether he wants to quit.
    void ProcessBackKey(bool terminate = true);
    void ShowTerminationDialog();
    bool CheckShowTerminationDialog() const { return showTerminationDialog_; }
    virtual bool DoTerminationDialog();  // true to quit
    bool Quit();  // without that question. False when the game can't be saved: then he is asked after all
    // From the top form down. If one form fails, the others are told all the same.
    void SuspendForms() { TellAll(CallMethodType::Suspend); }
    void ResumeForms() { TellAll(CallMethodType::Resume); }
    virtual void Resume();  // the top form resumes in the next step

    // ---- For developers
    void SetPause(bool pause);
    bool IsPause() const { return pause_; }
    void FrameAdvance();  // one step, while paused
    void SetSlow(bool slow);
    bool IsSlow() const { return slow_; }

    // ---- Changes in the background
    using AsyncMethod = std::function<void(ui::Graphics& g, int64_t elapsedMillis)>;
    bool IsFormChanging() const { return asyncChange_ || background_; }
    void SetAsyncMethod(AsyncMethod method) { asyncMethod_ = std::move(method); }  // draws the loading screen
    // The loading screen: a turning mark and a text, over the forms when `screenAlpha` is below 255.
    void DrawLoading(ui::Graphics& g, int32_t screenAlpha, int32_t screenColor, const String& text) const;
    void ExecuteInitAndFinish();  // lets forms in and out now

    // The one place where the stack calls a form. `g` is given for Draw only.
    virtual bool DoMethod(FormBase& form, CallMethodType kind, ui::Graphics* g = nullptr);

protected:
    virtual void PreUpdate();  // before the top form's update; decides which keys are pressed
    virtual void Updated() {}
    virtual void PreDraw() {}
    virtual void Drawn() {}
    virtual void OnProcessEvent(const ui::AppEvent&) {}
    virtual void OnWaitFinished() {}

private:
    class BackgroundChange;
    struct Step;

    // Marks the form that runs or draws, until the end of the block.
    class CurrentForm {
    public:
        CurrentForm(Ref<FormBase>& current, Ref<FormBase> form)
            : current_(current), before_(std::exchange(current, std::move(form))) {}
        ~CurrentForm() { current_ = before_; }
        CurrentForm(const CurrentForm&) = delete;
        CurrentForm& operator=(const CurrentForm&) = delete;

    private:
        Ref<FormBase>& current_;
        const Ref<FormBase> before_;
    };

    // ---- The stack
    void Insert(const Ref<FormBase>& position, const Ref<FormBase>& form, bool before);
    static void Keep(FormBase& form);
    void Leave(const Ref<FormBase>& form);
    void Exchange(const Ref<FormBase>& form, bool async);
    void Moved();
    static void KeepGameState(FormBase& form);
    static void ShowSoftLabel(const FormBase& form);
    bool AskFromTop(const std::function<bool(FormBase&)>& ask);
    void TellAll(CallMethodType kind);

    // ---- Forms that enter and leave
    bool CheckInitOrFinish() const;
    void LetInOrOut(int32_t index, int32_t mode, CallMethodType kind);
    void Expel(const Ref<FormBase>& form);
    void Settle(const Ref<FormBase>& form, CallMethodType kind, bool accepted);
    void WarnRefusal(const FormBase& form, const String& method);
    void StartBackgroundChange();
    bool TakeBackgroundChange();

    // ---- The step
    bool ExecutePass(Step& step);
    bool EndStep(Step& step);
    void End();
    static bool IsEnding();
    static bool IsVisible();
    static void UpdateService();
    void SleepUnseen();
    void PrepareScreen();
    void DoResume();
    bool AskQuit();
    bool IsHeldBack();
    bool IsTextEntered();
    bool IsWaiting(Step& step);
    static void OfferTouches();
    bool UpdateTopForm();
    void UpdateForm(const Ref<FormBase>& form);
    int32_t CountUpdates(const FormBase& form);
    void OnUpdated();

    // ---- The paint
    void Paint(ui::Graphics& g);
    void EndPaint();
    void DrawPrintForm(ui::Graphics& g);
    static void DrawProfiler(ui::Graphics& g);
    void DrawForms(ui::Graphics& g);
    void DrawForm(ui::Graphics& g, FormBase& form);
    void DrawFloatingComponents(ui::Graphics& g);
    int32_t FirstDrawn() const;
    int32_t LastDrawn(int32_t first) const;

    static inline FormManagerBase* instance_ = nullptr;

    std::vector<Ref<FormBase>> formStack_;
    Ref<FormBase> currentForm_;
    Ref<FormBase> printForm_;

    bool resume_ = false;
    bool drawall_ = true;
    bool drawskip_ = false;
    bool surfaceChanged_ = false;
    bool surfaceInitialized_ = false;
    bool softlabel_ = true;  // the soft keys are refreshed at the end of the step
    bool showTerminationDialog_ = false;
    bool choseToQuit_ = false;  // and the question is still on the stack
    bool termination_ = false;
    bool notifiedExitEvent_ = false;
    bool warning_ = false;  // a refusal was shown to the player; one is enough
    bool vibrate_ = false;

    bool pause_ = false;
    bool frameAdvance_ = false;
    bool slow_ = false;
    int32_t slowCount_ = 0;

    int32_t wait_ = 0;
    std::weak_ptr<FormBase> waitForm_;

    int32_t tagFps_ = 0;
    int32_t fps_ = 0;
    int32_t frameCount_ = 0;
    int64_t fpsTime_ = 0;
    int64_t profilerTime_ = 0;
    int32_t frameRateBuf_ = 0;  // milliseconds that the last count of updates left over
    bool frameSkipped_ = false;
    int64_t endUpdateTime_ = 0;
    std::weak_ptr<FormBase> endUpdateForm_;  // on top at the end of the last step

    bool asyncChange_ = false;  // the next forms enter and leave in the background
    std::unique_ptr<BackgroundChange> background_;
    AsyncMethod asyncMethod_;
    int64_t asyncBeginTime_ = 0;  // of the loading screen; 0 before it was drawn
};

}  // namespace tarnwick::velto::teskel::form
