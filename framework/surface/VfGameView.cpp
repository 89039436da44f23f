/*
 * Sets up the view's kinds of touch areas and carries values between touches and their receivers.
 * A value travels as a type and a number; a component that is current can answer or take it before
 * the form does. The mark is one key together with the component that was current when it was set,
 * so there is at most one in the view. The static methods work on the one instance: clearing and
 * checking the mark tolerate its absence, while setting a mark or adding an effect throws.
 */
#include "framework/surface/VfGameView.h"

#include "base/teskel/component/UIComponent.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/R/Framework/System.h"
#include "framework/form/FormManager.h"
#include "framework/surface/TouchEffectManager.h"
#include "framework/surface/VfGamePad.h"

namespace tarnwick::velto::framework::surface {

using common::cfg::Config;
using form::FormManager;
using teskel::component::UIComponent;

const TypeInfo& VfGameView::Type() {
    static const TypeInfo type = TypeInfo::Class<VfGameView>(u"velto.framework.surface.VfGameView");
    return type;
}

TouchKinds VfGameView::BuiltInKinds() {
    TouchKinds kinds;
// The list that gives the header its ID constants is expanded again, now into one entry for each
// kind. The `answer` column is not used in this expansion.
#define TOUCH_KIND(NAME, id, left, right, top, bottom, collision, screen, answer) \
    kinds.Add({id, {left, right, top, bottom}, collision != 0, screen != 0, nullptr});
#include "framework/surface/GameViewKinds.def"

    // A mouse needs less room around a scroll bar than a finger.
    if (Config::Platform() == common::cfg::Platforms::x86) {
        // Margins are stored as left, right, top, bottom, so index 0 is the left side and index 1
        // below is the right. The results are used untested: these kinds must stay in the list.
        for (const int32_t bar : {ID_VSCROLLBAR, ID_VSCROLLBAR2, ID_VSCROLLBAR3})
            kinds.Find(bar)->Margin[0] = 2;
        kinds.Find(ID_SLIST)->Margin[1] = 5;
    }

    // In the order of their numbers.
    for (const std::u16string_view name :
         {u"KEY", u"SELECT", u"SELECT2", u"SELECT3", u"SCROLL", u"CATEGORY", u"QUALITY", u"GAMESPEED",
          u"BGM_VOLUME", u"SE_VOLUME", u"CURRENCY", u"ORIENTATION", u"PAGE", u"TAB", u"DUMMY"})
        kinds.AddValue(u"VALUE_" + String(name));
    // KEY to DUMMY stand for the types 1 to 15 of the header, so a name put in between would shift
    // those after it.
    return kinds;
}

VfGameView& VfGameView::Instance() {
    if (!instance_) ThrowNullReference();
    return *instance_;
}

void VfGameView::Load() {
    try {
        VfGamePad::Load();
    } catch (const std::exception& error) {
        // A failure is logged and goes no further, so the view can start without these pictures.
        // The next call tries again if the resource is still null.
        teskel::util::Log::Survived(u"the pictures of the pad", error);
    }
}

VfGameView::VfGameView() {
    instance_ = this;
    if (const auto* application = teskel::ui::IApplication::GetCurrentApp())
        scaleRatio_ = application->GetScaleRatio();
    SetScrollComponent(ID_SCROLLBG, {ID_VSCROLLBAR, ID_VSCROLLBAR2, ID_VSCROLLBAR3});
}

VfGameView::~VfGameView() {
    if (instance_ == this) instance_ = nullptr;
}

// ---- Values

Ref<teskel::form::FormBase> VfGameView::GetTouchValueAccessor() {
    // A form that is no longer alive is passed over in favour of one below it. When there is none,
    // callers read 0 and their writes reach no form.
    return FormManager::GetInstance().FindFromTop<FormBase>(
        [](const FormBase& form) { return form.IsAlive(); });
}

int32_t VfGameView::Get(int32_t type) {
    return Get(GetTouchValueAccessor(), type);
}

// The component's answer counts only if it is active; otherwise the form is asked. The number is
// cut off first, so 0x20003 asks for type 0x20000. A result of 0 may also mean that nobody
// answered.
int32_t VfGameView::Get(const Ref<FormBase>& accessor, int32_t type) {
    if (const auto current = UIComponent::Current) {
        const auto answer = current->DoGetTouchValue(TypeOf(type), 0);
        if (answer.Active) return answer.Value;
    }
    return accessor ? accessor->DoGetTouchValue(TypeOf(type), 0) : 0;
}

// Only the choice of form differs from `Get`: a current component still goes first.
int32_t VfGameView::GetShown(int32_t type) {
    const Ref<FormBase> drawing = FormManager::GetInstance().GetCurrentForm();
    return drawing && drawing->IsAlive() ? Get(drawing, type) : Get(type);
}

void VfGameView::Set(int32_t type, int32_t value, const TouchComponent& c) {
    Set(GetTouchValueAccessor(), type, value, c);
}

void VfGameView::Set(const Ref<FormBase>& accessor, int32_t type, int32_t value, const TouchComponent& c) {
    const auto current = UIComponent::Current;
    // A component that takes the value ends the call, and the further values of the option are
    // then not sent either.
    if ((current && current->DoSetTouchValue(TypeOf(type), value)) || !accessor) return;
    // Type 0 is a bare key number, which the form isn't told. The further values below are still
    // sent.
    if (TypeOf(type) != 0) accessor->DoSetTouchValue(TypeOf(type), value);
    if (!c.option || c.option->extendValues.IsNull()) return;
    // Each further value carries its own type, and its number is signed: 0x2FFFF arrives as type
    // 0x20000 with -1.
    for (const int32_t further : c.option->extendValues)
        accessor->DoSetTouchValue(TypeOf(further), NumberOf(further));
}

int32_t VfGameView::GetKey(const TouchComponent& c, int32_t defaultKey) {
    return c.option && !c.option->keys.IsNull() && c.option->keys.Length() > 0 ? c.option->keys[0]
                                                                               : defaultKey;
}

// ---- The mark

void VfGameView::SetMarker(int32_t id, int32_t value) {
    Instance().markComponentKey_ = TouchComponent::GetKey(id, value);
    // The owner is kept weakly, so a mark doesn't prolong the life of its component.
    Instance().markComponentCom_ = UIComponent::Current.Shared();
}

void VfGameView::ClearMarker() {
    if (!instance_) return;
    instance_->markComponentKey_ = -1;
    instance_->markComponentCom_.reset();
    instance_->markComponentFrame_ = 0;
}

bool VfGameView::CheckMarker(int64_t key) {
    // The key alone isn't enough, since two components may register the same id and value. Null on
    // both sides is a mark made outside any component.
    return instance_ && instance_->markComponentKey_ == key &&
           instance_->markComponentCom_.lock() == UIComponent::Current.Shared();
}

// An area without the flag passes at once. With it, the first tap sets the mark and returns false,
// and a second on the same area finds it and returns true. A tap on another marked kind moves the
// mark there. Confirming doesn't clear it.
bool VfGameView::DoMarker(const TouchComponent& com) {
    if (!com.Check(TouchOption::FLAG_MARKER) || CheckMarker(com.GetKey())) return true;
    SetMarker(com.id, com.value);
    return false;
}

// ---- Effects

Ref<VfTouchEffect> VfGameView::AddEffect(int32_t id, int32_t x, int32_t y, const Ref<Seb>& seb, int32_t frame,
                                         const TouchComponent* c) {
    constexpr float kScale = 0.75f;
    VfTouchEffect::Argument argument;
    if (seb) argument = VfTouchEffect::Picture{seb, frame, kScale, kScale};
    return TouchEffectManager::GetInstance().AddEffect(Instance(), id, x, y, c, std::move(argument));
}

// Direction and movement are independent: the first picks the frame, the second the sign of the
// speed, so an arrow that points left can drift right.
void VfGameView::AddArrowEffect(const TouchComponent& arrow, bool pointsLeft, bool movesLeft) {
    constexpr int32_t kLeftPressed = 1, kRightPressed = 3;
    constexpr float kSpeed = 10;
    const auto effect =
        AddEffect(VfTouchEffect::ID_BUTTON, arrow.paintX, arrow.paintY, R::Framework::System::Arrow(),
                  pointsLeft ? kLeftPressed : kRightPressed, &arrow);
    effect->vx_ = movesLeft ? -kSpeed : kSpeed;
}

}  // namespace tarnwick::velto::framework::surface
