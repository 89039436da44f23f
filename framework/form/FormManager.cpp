/*
 * Runs the stack of forms by sending each kind of call to the matching method of a VfFormBase,
 * while other forms are left to the base class. Around the base's update it adds the slow motion
 * key before and the floating components after. The manager in use is found through instance_,
 * which the constructor sets. CloseWindows takes the stack down to a main window, or to nothing if
 * there is none.
 */
#include "framework/form/FormManager.h"

#include "base/common/cfg/Config.h"
#include "base/teskel/component/UIComponent.h"
#include "base/teskel/panel/FepPanel.h"
#include "base/teskel/ui/app/CommonControl.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "framework/script/ScriptEngine.h"

namespace tarnwick::velto::framework::form {

using teskel::component::UIComponent;
using teskel::form::FormBase;
using teskel::panel::FepPanel;
using teskel::ui::AppEventType;
using teskel::ui::Canvas;
using teskel::ui::CommonControl;
using teskel::ui::IApplication;

FormManager& FormManager::GetInstance() {
    static std::unique_ptr<FormManager> own;
    // The constructor sets instance_ itself, so own only keeps alive a manager that was made here.
    // One made elsewhere is returned without being owned.
    if (!instance_) own = std::make_unique<FormManager>();
    return *instance_;
}

FormManager::FormManager() {
    instance_ = this;
    SetTargetFps(FrameRate);
}

FormManager::~FormManager() {
    // A manager made later has taken instance_ over, and the older one must not clear it.
    if (instance_ == this) instance_ = nullptr;
}

void FormManager::CloseWindows() {
    if (FepPanel::Current) {  // it would hide what comes up if the game goes on
        IApplication::GetCurrentApp()->CancelGUI_Dialog();
        FepPanel::Current->Update();
    }
    ExecuteInitAndFinish();  // those that have just come up
    while (const Ref<FormBase> top = GetTopForm()) {
        const auto own = As<VfFormBase>(top);
        if (own) own->DeliverResults();  // of the window that was closed last
        if (own && own->CheckMainWindow() && own->state_ != 0) own->ChangeState(0);
        // Delivering results or changing the state may have put another form on top. The loop then
        // starts again with that one instead of popping a form that is no longer uppermost.
        if (GetTopForm() != top) continue;
        if (top->CheckMainWindow()) return;
        // The script is taken from the form before the form is popped, and set back to
        // repeatedLine_ if that has a value; otherwise its line stays as it is.
        if (const auto rest = own ? std::exchange(own->script_, nullptr) : nullptr)
            rest->line_ = rest->repeatedLine_.value_or(rest->line_);
        Pop(top);
        ExecuteInitAndFinish();
    }
}

void FormManager::SetWait(int32_t frames) {
    FormManagerBase::SetWait(frames);
    if (const auto form = As<VfFormBase>(GetCurrentForm())) form->untilActiveHide_ = false;
}

void FormManager::OnWaitFinished() {
    // The exchange empties waitScript_ before the script runs, so a script that sets up another
    // wait doesn't have its new entry wiped afterwards.
    if (waitScript_) script::ScriptEngine::instance().Execute(std::exchange(waitScript_, nullptr));
}

// Only Resume can answer false for a framework form; the other kinds report true once they have
// run. Draw needs a graphics object and throws without one.
bool FormManager::DoMethod(FormBase& form, CallMethodType kind, teskel::ui::Graphics* g) {
    auto* own = dynamic_cast<VfFormBase*>(&form);
    if (!own) return FormManagerBase::DoMethod(form, kind, g);
    switch (kind) {
        case CallMethodType::Init:
            own->RunInit();
            break;
        case CallMethodType::Update:
            own->RunUpdate();
            break;
        case CallMethodType::Draw:
            if (!g) ThrowNullReference();
            own->RunDraw(*g);
            break;
        case CallMethodType::Resume:
            return own->DoResume();
        case CallMethodType::Suspend:
            own->Suspend();
            break;
        case CallMethodType::Finish:
            own->RunFinish();
            break;
    }
    return true;
}

void FormManager::PreUpdate() {
    FormManagerBase::PreUpdate();
    if (!common::cfg::Config::DEBUG) return;
    const auto top = As<VfFormBase>(GetTopForm());
    // It also turns false when a window that isn't a main window comes on top, so slow motion ends
    // then even if the key stays down.
    const bool held =
        top && top->CheckMainWindow() && Canvas::GetInstance().CheckKeyState(Canvas::KEY_ASTERISK);
    // Only when the key changes, because the pad also has a switch for slow motion.
    if (std::exchange(onPushAsterisk_, held) != held) SetSlow(held);
}

void FormManager::Updated() {
    for (int32_t i = 0; i < GetFormsNum(); i++) {
        const Ref<FormBase> form = GetForm(i);
        const FormBase::List& components = form->Components();
        // Runs backwards over the live list, because an update may remove components. If the one
        // at 4 of five removes three, the size is 2, so 3 and 2 are skipped and 1 is next. The Ref
        // keeps a component alive that removes itself.
        for (size_t k = components.size(); k-- > 0;) {
            if (k >= components.size()) continue;  // an update removed some
            const Ref<UIComponent> component = components[k];
            if (component->DisplayMode == UIComponent::DisplayModes::Float) component->Update();
        }
    }
    FormManagerBase::Updated();
}

void FormManager::OnProcessEvent(const teskel::ui::AppEvent& event) {
    switch (event.Type) {
        case AppEventType::Hidden:
            return CommonControl::DoEvent(CommonControl::EVT_HIDDEN, 0);
        case AppEventType::Sleep:
            return CommonControl::DoEvent(CommonControl::EVT_SLEEP, 0);
        case AppEventType::Browser:
            // The address is the event's first argument, so a Browser event has to carry one.
            return CommonControl::DoEvent(CommonControl::EVT_BROWSER, 0, {{u"url", event.Args.at(0)}});
        case AppEventType::Exit:
            return CommonControl::DoEvent(CommonControl::EVT_EXIT, 0);
        case AppEventType::Resume:
            return CommonControl::DoEvent(CommonControl::EVT_RESUME, 0);
    }
}

}  // namespace tarnwick::velto::framework::form
