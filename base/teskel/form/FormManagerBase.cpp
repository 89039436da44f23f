/*
 * Keeps the order of the forms and moves each through its modes. Changes to the stack mostly just
 * reorder formStack_ and set modes; the calls to the forms follow in ExecuteInitAndFinish, which
 * goes through LetInOrOut and DoMethod, and Settle turns each answer into the next mode or takes
 * the form off. A change in the background makes the same calls from a list of turns, and
 * TakeBackgroundChange settles them once it has ended. Events and the back key travel down a copy
 * of the stack until a form takes them.
 */
#include "base/teskel/form/FormManagerBase.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/BackgroundChange.h"
#include "base/teskel/form/QuitQuestion.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/surface/SurfaceBase.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/app/WebBox.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using system::VeltoBase;
using ui::AppEventType;
using ui::Canvas;
using ui::Dialog;
using ui::IApplication;
using util::Profiler;

FormManagerBase::FormManagerBase() {
    instance_ = this;
}

FormManagerBase::~FormManagerBase() {
    // The background change holds a reference to this manager, so it goes first, while the stack
    // and instance_ still stand.
    background_ = nullptr;
    // A manager made later has taken over instance_ in its constructor and must keep it.
    if (instance_ == this) instance_ = nullptr;
}

// ---- The stack

Ref<FormBase> FormManagerBase::GetForm(int32_t index) const {
    if (index < 0 || index >= GetFormsNum()) ThrowIndexOutOfRange(index, GetFormsNum());
    return formStack_[static_cast<size_t>(index)];
}

int32_t FormManagerBase::GetFormIndex(const Ref<FormBase>& form) const {
    const auto found = std::find(formStack_.begin(), formStack_.end(), form);
    return found == formStack_.end() ? -1 : static_cast<int32_t>(found - formStack_.begin());
}

bool FormManagerBase::Push(const Ref<FormBase>& position, const Ref<FormBase>& form, bool before) {
    // The block refers to the caller's arguments, so it must have run by the time RunOnUiThread
    // returns. The same holds for Pop and ChangeCurrentForm.
    IApplication::RunOnUiThread([&] {
        if (!termination_ || As<DialogForm>(form)) Insert(position, form, before);
    });
    return true;
}

// Puts the form in its place and shows the soft keys of whichever form is then on top, which need
// not be this one. Init is not called here; MODE_INIT leaves that to ExecuteInitAndFinish.
void FormManagerBase::Insert(const Ref<FormBase>& position, const Ref<FormBase>& form, bool before) {
    // Erasing comes first, so that the index below is counted in the stack without the form. With
    // A, B, C from the bottom, pushing C above A leaves A, B; A has index 0, C goes in at 1, and
    // the result is A, C, B.
    std::erase(formStack_, form) > 0 ? Keep(*form) : form->SetProcessMode(MODE_INIT);

    // A position that is null, not alive or not on the stack is ignored: the form then goes to the
    // top, or with `before` to the bottom.
    const int32_t anchor = position && position->IsAlive() ? GetFormIndex(position) : -1;
    const int32_t end = before ? 0 : GetFormsNum();
    const int32_t index = anchor < 0 ? end : anchor + (before ? 0 : 1);
    formStack_.insert(formStack_.begin() + index, form);
    form->formManager_ = this;

    drawall_ = true;
    if (GetFormsNum() == 1 || formStack_.front()->GetProcessMode() == MODE_FINISH)
        Canvas::GetInstance().SetSoftLabel(u"", u"", nullptr, nullptr);
    ShowSoftLabel(*GetTopForm());
}

// The form was told to close, but hasn't been asked to finish yet. So it can stay.
void FormManagerBase::Keep(FormBase& form) {
    if (form.GetProcessMode() != MODE_FINISH) return;
    // A form whose Init was already accepted carries on without a second one; any other still
    // needs its first.
    form.SetProcessMode(form.initialized_ ? MODE_PREUPDATE : MODE_INIT);
}

bool FormManagerBase::Pop(const Ref<FormBase>& form) {
    IApplication::RunOnUiThread([&] {
        if (!formStack_.empty()) Leave(form ? form : GetTopForm());
    });
    return true;
}

// Only marks the form. It stays in formStack_ until Settle sees its Finish accepted, so indices
// don't shift here.
void FormManagerBase::Leave(const Ref<FormBase>& form) {
    form->SetProcessMode(MODE_FINISH);
    drawall_ = true;
    if (GetFormsNum() < 2) return;
    const auto next = std::find_if(formStack_.rbegin(), formStack_.rend(), [](const Ref<FormBase>& below) {
        return below->GetProcessMode() != MODE_FINISH;
    });
    if (next == formStack_.rend()) return;
    ShowSoftLabel(**next);
    // The uncovered form may have been updated already and be waiting for a paint. This lets the
    // next step update it again.
    if ((*next)->GetProcessMode() == MODE_DRAW) (*next)->SetProcessMode(MODE_PREUPDATE);
}

bool FormManagerBase::ChangeCurrentForm(const Ref<FormBase>& form, bool async) {
    IApplication::RunOnUiThread([&] {
        if (!termination_) Exchange(form, async);
    });
    return true;
}

// Marks all other forms to finish and leaves this one on top. It runs on the UI thread, through
// ChangeCurrentForm.
void FormManagerBase::Exchange(const Ref<FormBase>& form, bool async) {
    if (!form->GetTypeName().Contains(u"Boot")) ui::ActionReplay::Start(*form);
    asyncChange_ = async;
    // Has to be decided before the erase below, after which the form would never be found on the
    // stack.
    const bool startsAnew = form == GetCurrentForm() || GetFormIndex(form) < 0;
    std::erase(formStack_, form);
    for (const auto& other : formStack_)
        other->SetProcessMode(MODE_FINISH);
    if (startsAnew) {
        // The form is off the stack by now, so Insert gives it MODE_INIT even if it had been
        // initialised before.
        Insert(nullptr, form, false);
    } else {
        formStack_.push_back(form);
        // An earlier exchange or Pop may have marked this form to finish; that is taken back.
        Keep(*form);
        form->RefreshSoftLabel();
        ShowSoftLabel(*form);
    }
    KeepGameState(*form);
}

// The service wants to know whether a game is being played. Each screen brings back what held when it first
// became the current one.
void FormManagerBase::KeepGameState(FormBase& form) {
    VeltoBase& service = VeltoBase::GetInstance();
    if (form.isGame_) {
        service.SetGameState(*form.isGame_);
    } else {
        form.isGame_ = service.IsGamePlaying();
    }
}

bool FormManagerBase::RemoveAllForms() {
    for (const auto& form : formStack_)
        if (!As<DialogForm>(form)) form->SetProcessMode(MODE_FINISH);
    return true;
}

void FormManagerBase::RemoveAllDialogs() {
    // Pop only marks a form, so the remaining indices stay valid during the loop. The bottom form
    // is never popped, even if it is a dialog.
    for (int32_t i = GetFormsNum() - 1; i >= 1 && !GetForm(i)->CheckMainWindow(); i--)
        Pop(GetForm(i));
}

// Meant for a form that is already on the stack: unlike Insert, this sets neither its mode nor its
// formManager_.
void FormManagerBase::MoveToTop(const Ref<FormBase>& form) {
    std::erase(formStack_, form);
    formStack_.push_back(form);
    Moved();
}

void FormManagerBase::MoveToDown(const Ref<FormBase>& form) {
    std::erase(formStack_, form);
    formStack_.insert(formStack_.begin(), form);
    Moved();
}

void FormManagerBase::Moved() {
    ShowSoftLabel(*GetTopForm());
    drawall_ = true;
    softlabel_ = false;
}

void FormManagerBase::ShowSoftLabel(const FormBase& form) {
    Canvas::GetInstance().SetSoftLabel(form.GetLeftSoftLabel(), form.GetRightSoftLabel(),
                                       form.GetSoftLabel3(), form.GetSoftLabel4());
}

void FormManagerBase::SetPrintForm(const Ref<FormBase>& form) {
    // Finish and Init are called once each here and their answers are ignored, since a print form
    // isn't on the stack and no later step would ask it again.
    if (printForm_) DoMethod(*printForm_, CallMethodType::Finish);
    printForm_ = form;
    if (printForm_) DoMethod(*printForm_, CallMethodType::Init);
}

// ---- Forms that enter and leave

bool FormManagerBase::CheckInitOrFinish() const {
    return std::any_of(formStack_.begin(), formStack_.end(),
                       [](const Ref<FormBase>& form) { return !form->IsAlive(); });
}

// Finishes from the top down, then initialises from the bottom up, so leaving forms are asked
// before new ones start. With A and B leaving and C new on top, the calls are B.Finish, A.Finish,
// C.Init. A form that Init pushes above itself still gets its turn, because the second loop reads
// the size anew each time.
void FormManagerBase::ExecuteInitAndFinish() {
    if (background_ && !TakeBackgroundChange()) return;
    if (asyncChange_) return StartBackgroundChange();
    if (!CheckInitOrFinish()) return;
    for (int32_t i = GetFormsNum() - 1; i >= 0; i--)
        LetInOrOut(i, MODE_FINISH, CallMethodType::Finish);
    for (int32_t i = 0; i < GetFormsNum(); i++)
        LetInOrOut(i, MODE_INIT, CallMethodType::Init);
}

void FormManagerBase::LetInOrOut(int32_t index, int32_t mode, CallMethodType kind) {
    if (index >= GetFormsNum()) return;  // others left meanwhile
    // This reference keeps the form alive when its own call takes it off the stack.
    const Ref<FormBase> form = GetForm(index);
    if (form->GetProcessMode() != mode) return;
    bool accepted = false;
    try {
        // GetCurrentForm answers with this form during the call. The mark ends with the try block,
        // so Expel already runs without it.
        const CurrentForm current(currentForm_, form);
        accepted = DoMethod(*form, kind);
    } catch (const std::exception&) {
        Expel(form);
        throw;
    }
    Settle(form, kind, accepted);
}

// A form that fails to enter or to leave would fail again in every step, before the report of its error is
// even shown.
void FormManagerBase::Expel(const Ref<FormBase>& form) {
    Leave(form);
    std::erase(formStack_, form);
}

// Turns the answer into the next mode. A refusal leaves the mode alone, which is why the form is
// asked again in the next step.
void FormManagerBase::Settle(const Ref<FormBase>& form, CallMethodType kind, bool accepted) {
    const int32_t mode = form->GetProcessMode();
    if (!accepted) {
        WarnRefusal(*form, kind == CallMethodType::Init ? String(u"Init") : String(u"Finish"));
    } else if (kind == CallMethodType::Finish) {
        form->initialized_ = false;
        // The form may have been pushed again meanwhile.
        if (mode == MODE_FINISH) {
            std::erase(formStack_, form);
        } else {
            // Keep had set MODE_PREUPDATE because initialized_ was still true during Finish. Now
            // that Finish is done, the form needs a new Init.
            form->SetProcessMode(MODE_INIT);
        }
    } else {
        form->initialized_ = true;
        // A form that popped itself during Init is in MODE_FINISH by now and must stay so.
        if (mode == MODE_INIT) form->SetProcessMode(MODE_PREUPDATE);
    }
    // These keys were pressed for another screen, so they are forgotten.
    Canvas& canvas = Canvas::GetInstance();
    for (const auto& surface : canvas.Surfaces())
        if (surface->IsGameSurface()) surface->ClearTouchComponent();
    canvas.ClearKeyBuffer();
}

void FormManagerBase::WarnRefusal(const FormBase& form, const String& method) {
    if (std::exchange(warning_, true)) return;
    native::VeltoPlugin::ShowToast(form.ToString() + u" の " + method + u"() で false が返されました。", 0);
}

// In the background, forms only do their own work. The stack is changed on the UI thread when that has ended.
void FormManagerBase::StartBackgroundChange() {
    asyncChange_ = false;
    asyncBeginTime_ = 0;
    // The turns have the same order as the loops in ExecuteInitAndFinish: Finish from the top
    // down, then Init from the bottom up.
    std::vector<BackgroundChange::Turn> turns;
    for (auto form = formStack_.rbegin(); form != formStack_.rend(); ++form)
        if ((*form)->GetProcessMode() == MODE_FINISH) turns.push_back({*form, CallMethodType::Finish});
    for (const auto& form : formStack_)
        if (form->GetProcessMode() == MODE_INIT) turns.push_back({form, CallMethodType::Init});
    background_ = std::make_unique<BackgroundChange>(*this, std::move(turns));
}

// Whether it has ended. Its error is raised here.
bool FormManagerBase::TakeBackgroundChange() {
    if (!background_->IsEnded()) return false;
    const auto change = std::exchange(background_, nullptr);
    // Turns that were never called are not settled; their forms keep their modes and are picked up
    // by a later ExecuteInitAndFinish.
    for (const auto& turn : change->Turns())
        if (turn.called) Settle(turn.form, turn.kind, turn.accepted);
    if (!change->Error()) return true;
    // The first turn not marked as called is taken for the one that failed. An error must
    // therefore leave at least one such turn, as the result of the search is used unchecked.
    Expel(std::ranges::find(change->Turns(), false, &BackgroundChange::Turn::called)->form);
    std::rethrow_exception(change->Error());
}

// ---- What happens to the application

void FormManagerBase::ProcessEvent(AppEventType type, std::vector<Value> args) {
    if (instance_) instance_->ProcessEvent(ui::AppEvent{type, std::move(args)});
}

void FormManagerBase::ProcessEvent(const ui::AppEvent& event) {
    // Exit is passed on once at most, however often it is raised.
    if (event.Type == AppEventType::Exit && std::exchange(notifiedExitEvent_, true)) return;
    OnProcessEvent(event);
    AskFromTop([&](FormBase& form) { return form.ProcessEvent(event); });
}

void FormManagerBase::ProcessBackKey(bool terminate) {
    if (ui::WebBox::ProcessBackKey()) return;
    // By default a window takes the key and a main window doesn't, so a dialog over a screen
    // swallows it, while a plain screen leads to the question below.
    const bool taken = AskFromTop([](FormBase& form) { return form.ProcessBackKey(); });
    if (!taken && terminate) ShowTerminationDialog();
}

bool FormManagerBase::AskFromTop(const std::function<bool(FormBase&)>& ask) {
    const auto forms = formStack_;  // an answer may change the stack
    // IsAlive is checked just before each form is asked, so a form that an answer from above has
    // popped is passed over.
    return std::any_of(forms.rbegin(), forms.rend(),
                       [&](const Ref<FormBase>& form) { return form->IsAlive() && ask(*form); });
}

void FormManagerBase::TellAll(CallMethodType kind) {
    // Forms that aren't alive are told too, unlike in AskFromTop. The copy keeps the loop valid if
    // a form changes the stack.
    const auto forms = formStack_;
    for (auto form = forms.rbegin(); form != forms.rend(); ++form) {
        try {
            DoMethod(**form, kind);
        } catch (const std::exception& error) {
            util::Log::Survived((*form)->GetTypeName(), error);
        }
    }
}

void FormManagerBase::Resume() {
    resume_ = true;
    Canvas& canvas = Canvas::GetInstance();
    if (canvas.surfaceManager_) canvas.surfaceManager_->ClearTouchComponent();
    canvas.ClearKeyBuffer();
}

void FormManagerBase::ShowTerminationDialog() {
    // Only a request: the question itself is put by AskQuit.
    showTerminationDialog_ = true;
    Deactivate();
}

// Asks the player whether to quit. Returns whether the step ends here.
bool FormManagerBase::AskQuit() {
    showTerminationDialog_ = false;
    if (!Config::GUI_DIALOG) {
        // This way the answer is there at once, and a no lets the step go on. The form pushed
        // below answers later, through choseToQuit_.
        if (!DoTerminationDialog()) return false;
        Quit();
        return true;
    }
    Push(New<QuitQuestion>(nullptr, [this] { choseToQuit_ = true; }));
    return true;
}

bool FormManagerBase::DoTerminationDialog() {
    const auto dialog = New<Dialog>(Dialog::DIALOG_YESNO, u"確認");
    dialog->SetText(u"ゲームを終了します");
    return dialog->ShowSelection() == Dialog::BUTTON_YES;
}

bool FormManagerBase::Quit() {
    if (QuitQuestion::HasJustComeUp()) return false;
    QuitQuestion::SaveAndQuit([this] {
        // Exit must go out before RemoveAllForms, since forms marked to finish are no longer asked
        // about events.
        ProcessEvent(AppEventType::Exit);
        termination_ = true;
        RemoveAllForms();
    });
    if (!termination_) ExecuteInitAndFinish();  // or the question is seen only once the window has the focus
    return termination_;
}

// ---- Waits, and what developers do to time

void FormManagerBase::SetWait(int32_t frames) {
    wait_ = frames;
    // Held weakly, so a wait doesn't keep a form alive that has left the stack.
    waitForm_ = GetCurrentForm().Shared();
}

void FormManagerBase::ProcWait() {
    // After SetWait(3) the first two calls leave 2 and 1, and the third reaches 0 and goes on.
    // Later calls stop at the first test, so the end of a wait is reported once.
    if (wait_ < 1 || --wait_ > 0) return;
    OnWaitFinished();
    // Forms that OnWaitFinished pushed or popped enter and leave right away.
    ExecuteInitAndFinish();
}

void FormManagerBase::SetPause(bool pause) {
    pause_ = pause;
    // Otherwise the time spent paused would count towards the next step.
    if (pause) Deactivate();
}

void FormManagerBase::FrameAdvance() {
    if (!pause_) return;
    frameAdvance_ = true;
    pause_ = false;
}

void FormManagerBase::SetSlow(bool slow) {
    // Slow motion can be switched on only in a debug configuration, but switched off in any.
    if (!slow || Config::DEBUG) slow_ = slow;
    slowCount_ = 0;
}

int32_t FormManagerBase::GetTargetFps() const {
    constexpr int32_t kWhileFormsChange = 120;
    if (IsFormChanging()) return kWhileFormsChange;
    // Asks the top form, not the one running. With tagFps_ at 60, a frameRate_ of 30 gives 30 and
    // -1 gives 60.
    const int32_t wanted = formStack_.empty() ? -1 : formStack_.back()->frameRate_;
    return wanted == -1 ? tagFps_ : wanted;
}

// ---- Calling a form

bool FormManagerBase::DoMethod(FormBase& form, CallMethodType kind, ui::Graphics* g) {
    switch (kind) {
        case CallMethodType::Init:
            return form.Init();
        case CallMethodType::Resume:
            return form.Resume();
        case CallMethodType::Finish:
            return form.Finish();
        case CallMethodType::Suspend:
            form.Suspend();
            return true;
        case CallMethodType::Update: {
            const Profiler::Controller sample(form.BeginSample(u".Update"));
            // Set before the call, so IsUpdated is already true within the first Update, and stays
            // true if that throws.
            form.updated_ = true;
            return form.Update();
        }
        case CallMethodType::Draw: {
            if (!g) ThrowNullReference();
            const Profiler::Controller sample(form.BeginSample(u".Draw"));
            form.Draw(*g);
            return true;
        }
    }
    return true;
}

}  // namespace tarnwick::velto::teskel::form
