/*
 * Keeps the root components of one screen, passes updates and draws on to them, and hands stack
 * changes to the form manager. Components are updated from last to first but drawn from first to
 * last, so what is painted on top is updated earlier. Both loops allow for components being
 * removed while they run, and hold a reference to the current one. The joystick part keeps a key
 * code for each button, which can be silenced for a few frames.
 */
#include "base/teskel/form/FormBase.h"

#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Joystick.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "host/input/Input.h"

namespace tarnwick::velto::teskel::form {

using common::cfg::Config;
using ui::IApplication;
using ui::Joystick;

const std::array<FormBase::JoystickButton, FormBase::JOYIDX_END> FormBase::joystickBase_{
    {{host::key::KeypadEnter}, {host::key::Backspace}, {'m'}, {host::key::KeypadEnter}}};

FormBase::FormBase(int32_t id) : id_(id) {}

FormBase::~FormBase() {
    // A component may have moved to another form by now, and that link must stay. The others would
    // be left pointing at a form that is gone.
    for (const auto& component : components_)
        if (component->Form() == this) component->SetForm(nullptr);
}

String FormBase::GetTypeName() const {
    return GetType() ? GetType()->SimpleName() : String(u"FormBase");
}

// ReadySample comes first, so that the time for building the name isn't counted.
bool FormBase::BeginSample(const String& call) const {
    // Leaves before the name is built, so a disabled profiler costs no string work.
    if (!util::Profiler::Enabled()) return false;
    util::Profiler::ReadySample();
    return util::Profiler::BeginSample(GetTypeName() + call);
}

bool FormBase::CheckMainWindow() const {
    return !Config::FRAMEWORK;
}

bool FormBase::IsSubFormEx() const {
    // Walks up the base types. Without the form editor the loop doesn't run at all, and the answer
    // is false.
    for (const TypeInfo* type = GetType(); type && Config::USE_FORMEDITOR; type = type->Base)
        if (type->SimpleName() == u"SubFormEx") return true;
    return false;
}

bool FormBase::IsAlive() const {
    return formProcMode_ != FormManagerBase::MODE_INIT && formProcMode_ != FormManagerBase::MODE_FINISH;
}

bool FormBase::CheckUsable() const {
    // Unlike IsAlive this accepts MODE_INIT, so a form can set its soft labels while it starts.
    return formManager_ && formProcMode_ != FormManagerBase::MODE_FINISH;
}

bool FormBase::Push(const Ref<FormBase>& form) {
    // The result is true even without a manager, so it doesn't tell whether anything was pushed.
    if (formManager_) formManager_->Push(RefTo(this), form, false);
    return true;
}

bool FormBase::Pop() {
    if (formManager_) formManager_->Pop(RefTo(this));
    return true;
}

void FormBase::SetSoftLabel(const String& left, const String& right, const String& soft3,
                            const String& soft4) {
    if (!CheckUsable()) return;
    leftSoftLabel_ = left;
    rightSoftLabel_ = right;
    softLabel3_ = soft3;
    softLabel4_ = soft4;
    // This doesn't wait, because a form may be started in the background.
    ui::IApplication::RunOnUiThread(
        [=] { ui::Canvas::GetInstance().SetSoftLabel(left, right, soft3, soft4); }, false);
}

void FormBase::SetFrameRate(int32_t frameRate, int32_t updateFrameRate, bool frameSkip) {
    frameRate_ = frameRate;
    // -1 means the same rate as for drawing: (30, -1) updates at 30 too.
    updateFrameRate_ = updateFrameRate == -1 ? frameRate : updateFrameRate;
    frameSkip_ = frameSkip;
}

Ref<component::UIComponent> FormBase::AddComponent(const Ref<UIComponent>& component,
                                                   UIComponent::DisplayModes mode, int32_t layer) {
    // Set before the search for duplicates, so adding a component again still changes its mode and
    // layer.
    component->DisplayMode = mode;
    component->Layer = layer;
    // A form that starts anew adds its components again, which must not run twice then.
    if (std::find(components_.begin(), components_.end(), component) != components_.end()) return component;
    components_.push_back(component);
    // The form is set before the component hears of its new container, so Form() already answers
    // in OnAddComponent.
    component->SetForm(this);
    component->InvokeAddComponent(*this);
    return component;
}

component::IComponentContainer::List FormBase::FindComponents(const Matches& matches, bool onlyFirst) {
    List found;
    const auto search = [&](const List& components, bool floating) {
        for (const auto& component : components) {
            if (onlyFirst && !found.empty()) return;
            if (floating && component->DisplayMode != UIComponent::DisplayModes::Float) continue;
            if (matches(*component)) found.push_back(component);
        }
    };
    search(components_, false);
    // Other forms contribute only their floating components. This form is skipped, because all of
    // its own were searched above.
    for (int32_t i = 0; formManager_ && i < formManager_->GetFormsNum(); i++) {
        const Ref<FormBase> form = formManager_->GetForm(i);
        if (form.Get() != this) search(form->components_, true);
    }
    return found;
}

void FormBase::UpdateComponents() {
    for (size_t i = components_.size(); i-- > 0;) {
        if (i >= components_.size()) continue;  // an update removed some
        // The copied reference keeps the component alive even if its update takes it off the form.
        const auto component = components_[i];
        if (component->DisplayMode != UIComponent::DisplayModes::Float) component->Update();
    }
}

void FormBase::DrawComponents(ui::Graphics& g) {
    DrawComponents(g, INT32_MIN, INT32_MAX);
}

// Both limits are included. Layers only filter here; the order of painting is that of the list.
void FormBase::DrawComponents(ui::Graphics& g, int32_t beginLayer, int32_t lastLayer) {
    for (size_t i = 0; i < components_.size();) {
        const auto component = components_[i];
        if (component->DisplayMode == UIComponent::DisplayModes::Form && component->Layer >= beginLayer &&
            component->Layer <= lastLayer)
            component->Draw(g);
        // If A removes itself from A, B, C while drawing, B is now at 0, so i stays there and B
        // isn't missed.
        if (i < components_.size() && components_[i] == component) i++;  // else the next one has moved up
    }
}

int32_t FormBase::GetJoystickKeycode(int32_t index) const {
    constexpr int32_t kSilentFrames = 5;
    const JoystickButton& button = joystick_.at(static_cast<size_t>(index));
    // Cancelled in frame 100, a button gives 0 up to frame 104 and its key code again from 105. An
    // assigned one is never silent.
    const bool silent = Joystick::AutoDisplayAssign && !button.assigned &&
                        IApplication::TotalFrames() - button.cancelFrame < kSilentFrames;
    return silent ? 0 : button.keycode;
}

void FormBase::SetJoystickKeycode(int32_t index, int32_t keycode) {
    JoystickButton& button = joystick_.at(static_cast<size_t>(index));
    button.keycode = keycode;
    // From now on SetAutoCancelJoystick has no effect on this button.
    button.assigned = true;
}

void FormBase::SetAutoCancelJoystick(int32_t button) {
    if (button < 0 || button >= JOYIDX_END || !Joystick::AutoDisplayAssign) return;
    JoystickButton& cancelled = joystick_[static_cast<size_t>(button)];
    // Calling this again in later frames starts the silence anew, so it lasts as long as the calls
    // go on.
    if (!cancelled.assigned) cancelled.cancelFrame = IApplication::TotalFrames();
}

}  // namespace tarnwick::velto::teskel::form
