/*
 * Implements the component tree and its frame: adding and removing, disposal, updating and
 * drawing. A parent holds its children by reference, while each child points back to its parent
 * and form, and Detach undoes both links. Drawing drives the start of a component's life: the
 * first visible Draw runs Update, and before it an unforced Update stops after the early hooks.
 * Since hooks may change the tree at any point, methods hold a reference to the component they
 * work on. Current and the canvas's keypad are switched for the length of a hook and then put
 * back.
 */
#include "base/teskel/component/UIComponent.h"

#include <algorithm>

#include "base/Finally.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "base/teskel/ui/text/Font.h"

namespace tarnwick::velto::teskel::component {

using surface::SurfaceManagerBase;
using ui::Canvas;
using ui::Graphics;

Ref<UIComponent> UIComponent::Current;
UIComponent::List UIComponent::keepComponents_;

UIComponent::UIComponent(String name) : Name(std::move(name)), keypad_(New<ui::Keypad>(this)) {}

UIComponent::~UIComponent() {
    // A child can outlive its parent through other references, so its pointer back is cleared,
    // unless it has moved to another parent meanwhile.
    for (const auto& child : components_)
        if (child->parent_ == this) child->parent_ = nullptr;
}

void UIComponent::SetPosition(const type::PointF& position) {
    position_ = position;
    PositionChanged();
}

void UIComponent::SetPosition(float x, float y, float width, float height) {
    SetPosition({x, y});
    SetSize({width, height});
}

void UIComponent::SetSize(const type::SizeF& size) {
    size_ = size;
    SizeChanged();
}

void UIComponent::SetVisible(bool visible) {
    visible_ = visible;
    VisibleChanged();
}

// ---- The tree

Ref<UIComponent> UIComponent::AddComponent(const Ref<UIComponent>& component, DisplayModes mode,
                                           int32_t layer) {
    // A floating component goes to the form if there is one; without a form it becomes a child
    // here like the others.
    if (mode == DisplayModes::Float && form_) return form_->AddComponent(component, mode, layer);
    component->DisplayMode = mode;
    component->Layer = layer;
    // Adding a child again only changes its mode and layer; it isn't listed twice, and the hook
    // doesn't run again.
    if (component->parent_ == this) return component;
    components_.push_back(component);
    component->parent_ = this;
    if (form_) component->SetForm(form_);
    // Comes last, so that OnAddComponent finds the parent, the form and the list already in place.
    component->InvokeAddComponent(*this);
    return component;
}

IComponentContainer::List UIComponent::FindComponents(const Matches& matches, bool onlyFirst) {
    List found;
    for (const auto& child : components_) {
        if (matches(*child)) found.push_back(child);
        if (onlyFirst && !found.empty()) break;
    }
    return found;
}

void UIComponent::SetForm(form::FormBase* form) {
    form_ = form;
    for (const auto& child : components_)
        child->SetForm(form);
}

void UIComponent::InvokeAddComponent(IComponentContainer& container) {
    parentContainers_++;
    OnAddComponent(container);
    Offscreen.Reset();
}

void UIComponent::InvokeRemoveComponent(IComponentContainer& container) {
    const auto self = RefTo(this);  // the container may hold the last other reference
    parentContainers_ = std::max(parentContainers_ - 1, 0);
    OnRemoveComponent(container);
    // Disposed only when the last container has let go, and after OnRemoveComponent, which still
    // sees the component whole.
    if (parentContainers_ == 0) Dispose();
    Offscreen.Reset();
}

void UIComponent::Detach() {
    // The erasures below may drop the last other reference, and the members are still written
    // after them.
    const auto self = RefTo(this);
    if (form_) std::erase(form_->Components(), self);
    if (parent_) std::erase(parent_->components_, self);
    SetForm(nullptr);
    parent_ = nullptr;
    parentContainers_ = 0;
}

void UIComponent::Dispose() {
    const auto self = RefTo(this);
    Detach();
    // A kept component is only taken out of the tree. It holds on to its children and isn't marked
    // as disposed.
    if (keep_) return;
    // The list is emptied first, because each child's Dispose calls Detach, which erases from the
    // parent's list and would upset the walk. Children go in reverse order and before OnDispose of
    // their parent.
    const List children = std::exchange(components_, {});
    std::for_each(children.rbegin(), children.rend(), [](const auto& child) { child->Dispose(); });
    OnDispose();
    Offscreen.Release();
    isDispose_ = true;
}

void UIComponent::SetKeep(bool keep) {
    keep_ = keep;
    const auto self = RefTo(this);
    // Listed once, however often it is set. Turning it off doesn't take the component off the
    // list.
    if (keep && std::count(keepComponents_.begin(), keepComponents_.end(), self) == 0)
        keepComponents_.push_back(self);
}

void UIComponent::RemoveKeepComponents() {
    // Takes the list over, so that hooks run by Dispose may call SetKeep without disturbing the
    // walk.
    const List kept = std::exchange(keepComponents_, {});
    std::for_each(kept.rbegin(), kept.rend(), [](const auto& component) {
        if (component->isDispose_) return;
        // Has to precede Dispose, which would otherwise stop after detaching.
        component->keep_ = false;
        component->Dispose();
    });
}

bool UIComponent::IsOnTopForm() const {
    return form_ == form::FormManagerBase::Top().Get();
}

// ---- The frame. Hooks may add, remove and dispose at will, so children are walked by index, and held.

UIComponent::Scope::Scope(UIComponent& component)
    : before_(std::exchange(Current, RefTo(&component))),
      keypadBefore_(Canvas::GetInstance().CurrentKeypad()) {
    // A component without a keypad of its own goes on with the current one.
    if (const Ref<ui::Keypad> own = component.Keypad()) Canvas::GetInstance().SetCurrentKeypad(own);
}

UIComponent::Scope::~Scope() {
    Canvas::GetInstance().SetCurrentKeypad(keypadBefore_);
    Current = before_;
}

template <class Visit>
void UIComponent::ForEachChild(Visit visit) {
    for (size_t i = 0; i < components_.size();) {
        const Ref<UIComponent> child = components_[i];
        visit(*child);
        // If B removes itself from A, B, C at index 1, C moves to index 1 and the index stays, so
        // C isn't skipped. The same holds when B removes A.
        if (i < components_.size() && components_[i] == child) i++;  // else the next one has moved up
    }
}

void UIComponent::Update(bool force) {
    const auto self = RefTo(this);
    if (KeyInputMode == KeyInputModes::Modal) keypad_->DecideKeyState();
    OnPreUpdate();
    if (PreUpdate) PreUpdate(*this);
    // Stands after the early hooks, so OnPreUpdate and PreUpdate also run for components that are
    // hidden, disabled or not yet drawn.
    if (!force && !(Enable && visible_ && drawCount_ != 0)) return;
    {
        const Scope scope(*this);
        OnUpdate();
    }
    ForEachChild([](UIComponent& child) {
        if (child.DisplayMode != DisplayModes::Float) child.Update();
    });
}

void UIComponent::Draw(Graphics& g) {
    const auto self = RefTo(this);
    const auto absolute = ui::pushed::NoOrigin(g, !Origin);
    // Puts back the font, Enable and Current even when a hook throws. Enable is overwritten below
    // for this drawing only.
    const Finally restore([&, font = g.GetFont(), enable = Enable, current = std::exchange(Current, self)] {
        g.SetFont(font);
        Enable = enable;
        Current = current;
    });
    g.SetFont(ui::Font());
    OnPreDraw(g, SurfaceManagerBase::CurrentSurface());
    if (PreDraw) PreDraw(*this, g, SurfaceManagerBase::CurrentSurface());
    // A child takes over its parent's state, and a component without a parent also has to be on
    // the top form. Under another form the whole tree is thus drawn disabled, except for floating
    // components, which keep their own setting.
    if (DisplayMode != DisplayModes::Float) Enable = parent_ ? parent_->Enable : Enable && IsOnTopForm();

    const auto translucent = ui::pushed::Opacity(g, Alpha, Alpha != 255);
    Draw(g, position_.X, position_.Y, size_.Width, size_.Height);
}

void UIComponent::Draw(Graphics& g, float x, float y, float width, float height) {
    if (!visible_) return;
    // PositionChanged and SizeChanged therefore run at each visible draw, even when nothing has
    // moved.
    SetPosition(x, y, width, height);
    // The count goes up before Update is called, whose test for drawCount_ would otherwise turn
    // this first update away.
    if (drawCount_++ == 0) {
        // The component hasn't been updated yet, and must not be drawn before that.
        Update();
        if (const Ref<graphics::Offscreen> target = Offscreen.Object()) target->Render();
    }
    // A fully transparent component draws neither itself nor its children, but has been placed,
    // counted and updated by now.
    if (Alpha < 1) return;
    {
        // Covers only the component's own OnDraw; each child makes this choice again from its own
        // Enable.
        const surface::SurfaceBase::Touchless touchless(Enable ? nullptr
                                                               : SurfaceManagerBase::CurrentSurface());
        OnDraw(g, x, y, width, height);
    }
    ForEachChild([&](UIComponent& child) {
        // Manual children are left to their owner, and floating ones are not drawn from here.
        if (child.DisplayMode == DisplayModes::Form) child.Draw(g);
    });
}

// ---- Settings that touch areas read and write

surface::TouchValue UIComponent::DoGetTouchValue(int32_t type, int32_t index) {
    // When Answers() is false the hook isn't called, and the reader gets the empty value.
    return Answers() ? GetTouchValue(type, index) : surface::TouchValue::Empty;
}

bool UIComponent::DoSetTouchValue(int32_t type, int32_t value) {
    return Answers() && SetTouchValue(type, value);
}

}  // namespace tarnwick::velto::teskel::component
