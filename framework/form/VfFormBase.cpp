/*
 * Ties a form to its engine, its settings, its soft keys, its children's results and its touches.
 * Touches go to the engine first and reach the form when the engine leaves them to it. Soft keys
 * are chosen from a job under way, then from the engine, then from the setting of the current
 * state or type, and the form's hooks can still change them. A result callback waits in the table
 * of the form that will hear it, until that form's own update finds the child finishing.
 */
#include "framework/form/VfFormBase.h"

#include "base/java/lang/JSystem.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/text/Language.h"
#include "framework/VeltoEngine.h"
#include "framework/form/FormManager.h"
#include "framework/form/engine/VfActionFormEngine.h"
#include "framework/form/engine/VfBootFormEngine.h"
#include "framework/form/engine/VfDialogFormEngine.h"
#include "framework/form/engine/VfGameFormEngine.h"
#include "framework/form/engine/VfTalkFormEngine.h"
#include "framework/form/engine/VfTitleFormEngine.h"
#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::form {

using common::cfg::Config;
using surface::VfGamePad;
using surface::VfGameView;
using teskel::form::FormManagerBase;
using teskel::ui::Canvas;
using teskel::ui::IApplication;
using ui::SoftButton;
using ui::VfSoftLabel;
using States = ThreadController::States;

namespace {

Ref<engine::FormEngine> CreateEngine(FormStyles style) {
    using Roles = VeltoEngine::Types::FormEngine;
    if (style == FormStyles::Boot) return Roles::Boot.Create();
    if (style == FormStyles::Title) return Roles::Title.Create();
    if (style == FormStyles::Game) return Roles::Game.Create();
    if (style == FormStyles::Action) return Roles::Action.Create();
    // Styles without a branch above, such as Popup and FullDialog, share this engine.
    return Roles::Dialog.Create();
}

void Append(std::vector<VfFormBase::Setting>& list, VfFormBase::Setting setting) {
    // At finds a setting by its index alone, so the number must equal the place it is about to
    // take: after 0 and 1 only 2 is accepted. A gap or a duplicate throws.
    if (setting.id_ != static_cast<int32_t>(list.size()))
        throw ArgumentException(setting.idObj_.ToString() + u" is named out of order");
    list.push_back(std::move(setting));
}

const VfFormBase::Setting* At(const std::vector<VfFormBase::Setting>& list, int32_t index) {
    // The cast makes a negative index huge, so one comparison turns away both -1 and an index past
    // the end.
    return static_cast<size_t>(index) < list.size() ? &list[static_cast<size_t>(index)] : nullptr;
}

// A form that doesn't know a touch value fails with a bare number; the log tells which one it was.
template <class Access>
auto NamingFailure(int32_t type, Access access) {
    try {
        return access();
    } catch (const std::exception&) {
        teskel::util::Log::Info(VfGameView::GetTouchValueName(type));
        // Rethrows the same exception, so the caller still sees its original type.
        throw;
    }
}

}  // namespace

const TypeInfo& VfFormBase::Type() {
    static const TypeInfo type = TypeInfo::Class<VfFormBase>(u"velto.framework.form.VfFormBase");
    return type;
}

VfFormBase::VfFormBase(int32_t id, FormStyles style) : FormBase(id) {
    // Engine is therefore set before the body of a subclass's constructor runs, which can replace
    // it with SetEngine.
    SetFormStyle(style);
}

VfFormBase::~VfFormBase() {
    // Somebody else may still hold the engine. Its Form must not go on pointing to a form that is
    // gone.
    Attach(nullptr);
}

String VfFormBase::ToString() const {
    return GetTypeName() + u" type=" + type_.ToString() + u",state=" + state_.ToString();
}

// ---- Style, engine and job

void VfFormBase::SetFormStyle(FormStyles style) {
    FormStyle = style;
    // Even the same style again brings a fresh engine; what the old one had stored is not carried
    // over.
    Attach(CreateEngine(style));
}

void VfFormBase::Attach(const Ref<engine::FormEngine>& engine) {
    // The old engine may have been attached to another form since, and then its Form is not ours
    // to clear.
    if (Engine && Engine->Form == this) Engine->Form = nullptr;
    Engine = engine;
    if (Engine) Engine->Form = this;
}

States VfFormBase::ThreadState() const {
    return Thread ? Thread->State() : States::None;
}

// ---- Types and states

VfFormBase::Settings& VfFormBase::Settings::Type(const Id& id, const SoftButton& left,
                                                 const SoftButton& right, bool show,
                                                 std::vector<int32_t> options) {
    Append(Types, {id.Value, id, left.Id, right.Id, show, std::move(options)});
    return *this;
}

VfFormBase::Settings& VfFormBase::Settings::State(const Id& id, const SoftButton& left,
                                                  const SoftButton& right, bool show,
                                                  std::vector<int32_t> options) {
    Append(States, {id.Value, id, left.Id, right.Id, show, std::move(options)});
    return *this;
}

const VfFormBase::Setting* VfFormBase::TypeSetting() const {
    const Settings* settings = GetSetting();
    return settings ? At(settings->Types, type_) : nullptr;
}

const VfFormBase::Setting* VfFormBase::StateSetting() const {
    const Settings* settings = GetSetting();
    return settings ? At(settings->States, state_) : nullptr;
}

const VfFormBase::Setting* VfFormBase::CurrentSetting() const {
    const Setting* state = StateSetting();
    // A form whose class names no states, or whose state_ is not among them, takes its keys from
    // the type.
    return state ? state : TypeSetting();
}

void VfFormBase::ChangeState(const Id& state) {
    // Repeating the current state does nothing, so OnChangeState runs for real changes only.
    if (state == state_) return;
    const int32_t before = state_;
    // Set before the hook runs, so the hook sees the new state in state_ and gets the old number
    // as its argument.
    state_ = state;
    OnChangeState(before);
}

void VfFormBase::ChangeState(int32_t index) {
    const Settings* settings = GetSetting();
    // Goes through the Id in the table, so that state_ gets the name along with the number.
    if (const Setting* state = settings ? At(settings->States, index) : nullptr) ChangeState(state->idObj_);
}

// ---- Soft keys

void VfFormBase::SetSoftLabel(int32_t left, int32_t right, int32_t third, int32_t fourth) {
    // On a console, a game can only be ended by the system.
    const auto sideKey = [](int32_t id) -> const String& {
        // Only the left and right keys pass through here; the third and fourth are looked up
        // unchanged.
        return VfSoftLabel::Get(Config::IsConsole() && VfSoftLabel::SYURYOU == id ? VfSoftLabel::NONE.Id : id)
            .Name;
    };
    SetSoftLabel(sideKey(left), sideKey(right), VfSoftLabel::Get(third).Name, VfSoftLabel::Get(fourth).Name);
}

std::pair<int32_t, int32_t> VfFormBase::ChooseSoftLabels() {
    const int32_t none = VfSoftLabel::NONE.Id;
    // While a job of the form or of its engine is under way, neither the settings nor the engine's
    // labels count. Both keys are empty, unless the job can be interrupted: then the left one
    // offers MODORU.
    if (ThreadState() != States::None || (Engine && Engine->ThreadState() != States::None)) {
        // The form's own job decides while it is running. In another state it gives way to the
        // engine's job, if there is an engine, and that one may be null.
        const Ref<ThreadController> job =
            ThreadState() == States::Running || !Engine ? Thread : Engine->Thread;
        const bool offersBack = job && job->IsRunningWith(&ThreadController::ModeSetting::Interruption);
        return {none, offersBack ? VfSoftLabel::MODORU.Id : none};
    }
    const Setting* setting = CurrentSetting();
    std::optional<SoftButton> left, right;
    // Each side is chosen by itself: an engine that fills in only the left key leaves the right
    // one to the setting. With CustomSoft it isn't asked, and both come from the setting.
    if (Engine && !Engine->CustomSoft) Engine->GetSoftLabels(left, right);
    return {left ? left->Id : (setting ? setting->SoftL : none),
            right ? right->Id : (setting ? setting->SoftR : none)};
}

void VfFormBase::UpdateSoftLabel() {
    auto [left, right] = ChooseSoftLabels();
    int32_t third = VfSoftLabel::EMPTY.Id;
    // The hooks change the same variables, so the second sees what the first has done. They run
    // while a job holds the form too, and after an update that threw.
    OnUpdateSoftLabel(left, right);
    OnUpdateSoftLabel(left, right, third);

    // A pad that lies over the view has the further key on the right.
    const VfGamePad* pad = VfGamePad::GetInstance();
    if (pad && pad->IsOverlapStyle())
        SetSoftLabel(left, right, VfSoftLabel::EMPTY.Id, third);
    else
        SetSoftLabel(left, right, third);
}

// ---- Children

bool VfFormBase::Push(const Ref<VfFormBase>& child, OnDialogResultDelegate onResult) {
    // If this form is being closed, it won't get the answer. So the next form below that stays open gets it.
    const FormManager& forms = FormManager::GetInstance();
    // The search goes down the stack, past finishing forms and those that are no VfFormBase, for
    // which As gives null. If forms 3 and 2 are finishing and 3 asks, form 1 hears the answer.
    Ref<VfFormBase> hearer = RefTo(this);
    for (int32_t i = forms.GetFormIndex(hearer);
         !hearer || hearer->GetProcessMode() == FormManagerBase::MODE_FINISH;) {
        // Nobody is left to hear the answer. The child still opens, but its callback is dropped.
        if (--i < 0) return Push(child);
        hearer = As<VfFormBase>(forms.GetForm(i));
    }
    // The callback may use this form, so the form is kept until then.
    if (hearer.Get() != this && onResult)
        onResult = [asker = RefTo(this), tell = std::move(onResult)](VfFormBase& closed) { tell(closed); };
    auto& table = hearer->onDialogResultTable_;
    // A child has one entry per table, so pushing it again replaces the callback instead of adding
    // a second call. An empty callback is entered too: DeliverResults then calls nothing, but
    // still clears dialog_.
    const auto known = std::ranges::find_if(table, [&](const auto& entry) { return entry.first == child; });
    if (known != table.end())
        known->second = std::move(onResult);
    else
        table.emplace_back(child, std::move(onResult));
    return Push(child);
}

bool VfFormBase::Pop(int32_t result) {
    // Stored before closing, because the opener's callback reads it from the finishing form.
    // DoInit puts it back to -1 when the form is opened again.
    result_ = result;
    return Pop();
}

// ---- Touches

int32_t VfFormBase::DoGetTouchValue(int32_t type, int32_t index) {
    type = VfGameView::TypeOf(type);
    if (type == VfGameView::VALUE_DUMMY) return 0;
    if (Engine) {
        const auto answer = Engine->GetTouchValue(type, index);
        // An answer that isn't Active leaves the question to the form. Only the form's own failure
        // is logged with the name of the value; one from the engine passes straight through.
        if (answer.Active) return answer.Value;
    }
    return NamingFailure(type, [&] { return GetTouchValue(type, index); });
}

void VfFormBase::DoSetTouchValue(int32_t type, int32_t value) {
    type = VfGameView::TypeOf(type);
    // True from the engine means it has taken the value, and the form isn't told.
    if (type == VfGameView::VALUE_DUMMY || (Engine && Engine->SetTouchValue(type, value))) return;
    NamingFailure(type, [&] { SetTouchValue(type, value); });
}

bool VfFormBase::DoTouchEvent(const TouchEvent& event) {
    // Once the engine returns false, the form's OnTouchEvent is not called.
    return (!Engine || Engine->OnTouchEvent(event)) && OnTouchEvent(event);
}

void VfFormBase::OnTouchPagePress(const TouchEvent& event) {
    const bool left = event.component->id == VfGameView::ID_PAGE_L;
    const int32_t key = left ? Canvas::KEY_LEFT : Canvas::KEY_RIGHT;
    // Without a windowPage_ the arrows act purely as keys. With one, keyEnable_ decides whether
    // they press keys besides turning pages.
    const bool pressesKey = !windowPage_ || windowPage_->keyEnable_;
    const auto holdSince = [&](int64_t time) {
        if (windowPage_) (left ? windowPage_->beginLeft_ : windowPage_->beginRight_) = time;
    };
    if (event.type == TouchEvent::TYPE_DOWN) {
        if (pressesKey) canvas_().KeyDown(key);
        // Letting go doesn't clear this; TurnPages does. So a tap that begins and ends between two
        // updates still turns a page.
        if (windowPage_) (left ? windowPage_->leftDown_ : windowPage_->rightDown_) = true;
        // TurnPages measures the hold from here: pressed at 1000, the arrow turns a page in each
        // update from 1501 on.
        holdSince(java::lang::JSystem::CurrentTimeMillis());
    } else if (event.type == TouchEvent::TYPE_LEAVE || event.type == TouchEvent::TYPE_CANCEL) {
        // A cancelled touch has to release the key as well, or it would stay down.
        if (pressesKey) canvas_().KeyUp(key);
        holdSince(0);
    } else if (event.type == TouchEvent::TYPE_CLICK) {
        VfGameView::AddArrowEffect(*event.component, left, left);
    }
}

// ---- What the stack and the screen ask

bool VfFormBase::ProcessBackKey() {
    if (const auto talk = As<engine::VfTalkFormEngine>(Engine)) {
        // With a talk engine the key sets this flag and is used up; neither the pad nor the base
        // class gets to see it.
        talk->processNext_ = true;
        return true;
    }
    VfGamePad* pad = VfGamePad::GetInstance();
    if (!pad || pad->Style != VfGamePad::Styles::Full) return FormBase::ProcessBackKey();
    // A pad in the Full style takes the key before the base class does, and the changed setting is
    // saved at once.
    pad->PullFullPad = false;
    pad->SaveSetting();
    return true;
}

bool VfFormBase::CanRotatateScreen() const {
    return !Config::LANDSCAPE_GAME;
}

// ---- Shorthands

bool VfFormBase::IsTop() const {
    return FormManager::GetInstance().GetTopForm().Get() == this;
}

bool VfFormBase::IsActive() const {
    const IApplication* application = IApplication::GetCurrentApp();
    // Focus counts as given when there is no application, and on x86 whatever the application
    // says.
    const bool focus =
        !application || application->Focus() || Config::Platform() == common::cfg::Platforms::x86;
    return IsTop() && focus && !FormManager::GetInstance().IsWait();
}

surface::KeyModes VfFormBase::GetKeyMode() {
    const VfGamePad* pad = VfGamePad::GetInstance();
    // Without a pad the answer is None, which makes IsKeyMode false.
    return pad ? pad->GetKeyMode() : surface::KeyModes::None;
}

teskel::type::Alignment VfFormBase::GetSensorHousing() {
    return VfGameView::Instance().GetSensorHousing();
}

bool VfFormBase::Jp() {
    return teskel::util::Language::Japanese();
}

bool VfFormBase::En() {
    return teskel::util::Language::English();
}

IApplication& VfFormBase::app_() {
    IApplication* application = IApplication::GetCurrentApp();
    // A reference can't stand for a missing application, so callers get an exception instead. Code
    // that may run without one asks GetCurrentApp itself, as IsActive does.
    if (!application) ThrowNullReference();
    return *application;
}

Canvas& VfFormBase::canvas_() {
    return Canvas::GetInstance();
}

}  // namespace tarnwick::velto::framework::form
