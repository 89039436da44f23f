// A piece of a screen that draws itself and takes touches: a button, a menu, a whole world. A form owns the
// roots of such trees, and updates and draws them; each component passes that on to its children. The touch
// areas that it registers while it draws are its own, and their events come to its OnTouchEvent.
//
// A component sleeps until it was drawn once. It is always made with New<…>. UI thread only.
#pragma once

#include <functional>

#include "base/teskel/component/IComponentContainer.h"
#include "base/teskel/component/UIOffscreen.h"
#include "base/teskel/surface/TouchValue.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/SizeF.h"

namespace tarnwick::velto::teskel::form {
class FormBase;
}
namespace tarnwick::velto::teskel::graphics {
struct OffscreenLayout;
}
namespace tarnwick::velto::teskel::surface {
class SurfaceBase;
struct TouchEvent;
}  // namespace tarnwick::velto::teskel::surface
namespace tarnwick::velto::teskel::ui {
class Graphics;
class Keypad;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::teskel::component {

class UIComponent : public Object, public IComponentContainer {
public:
    using DisplayModes = component::DisplayModes;
    enum class KeyInputModes : int32_t {
        Disable,
        Modeless,  // looks at the form's keys
        Modal      // has keys of its own, and takes them from the form while it is shown
    };
    using PreUpdateDelegate = std::function<void(UIComponent&)>;
    using PreDrawDelegate = std::function<void(UIComponent&, ui::Graphics&, surface::SurfaceBase*)>;

    explicit UIComponent(String name);
    ~UIComponent() override;

    String Name;
    DisplayModes DisplayMode = DisplayModes::Form;
    int32_t Layer = 0;
    DisplayModes DefaultDisplayMode = DisplayModes::Form;  // for AddComponent(component), like the next
    int32_t DefaultLayer = 0;
    KeyInputModes KeyInputMode = KeyInputModes::Disable;
    // Takes touches and is updated. While the component draws, a child has its parent's value here, and a
    // root has false if its form isn't on top.
    bool Enable = false;
    bool Origin = true;   // false: its position ignores where its owner draws
    int32_t Alpha = 255;  // also of its children
    int32_t BackColor = 0, ForeColor = 0;
    Value Tag, Option;  // for its owner to use
    PreUpdateDelegate PreUpdate;
    PreDrawDelegate PreDraw;

    const type::PointF& Position() const { return position_; }
    const type::SizeF& Size() const { return size_; }
    bool Visible() const { return visible_; }
    void SetPosition(const type::PointF& position);
    void SetPosition(float x, float y, float width, float height);
    void SetSize(const type::SizeF& size);
    void SetVisible(bool visible);

    // ---- The tree. Children are not moved with their parent.
    form::FormBase* Form() const { return form_; }  // null while it is on none
    UIComponent* Parent() const { return parent_; }
    using IComponentContainer::AddComponent;
    List& Components() override { return components_; }
    // A floating component is added to the form instead.
    Ref<UIComponent> AddComponent(const Ref<UIComponent>& component, DisplayModes mode,
                                  int32_t layer) override;
    void RemoveComponent(const Ref<UIComponent>& component) override {
        component->InvokeRemoveComponent(*this);
    }
    List FindComponents(const Matches& matches, bool onlyFirst) override;

    // Takes it out of form and parent, and ends it with its children. It may be added again all the same.
    void Dispose();
    bool IsDispose() const { return isDispose_; }
    // Disposing a kept component only takes it out of its form, so that the next form can add it as it is.
    bool Keep() const { return keep_; }
    void SetKeep(bool keep);
    static void RemoveKeepComponents();  // ends them for good

    // ---- The frame
    void Update(bool force = false);  // `force`: also when disabled, hidden or never drawn
    void Draw(ui::Graphics& g);
    int32_t DrawCount() const { return drawCount_; }

    // ---- Touches and keys
    static Ref<UIComponent> Current;  // the one that is updated, drawn or touched; else null
    Ref<ui::Keypad> Keypad() const { return KeyInputMode == KeyInputModes::Modal ? keypad_ : nullptr; }

    // While this lives the component is the current one, and the canvas answers from its keypad if it has
    // one.
    class Scope {
    public:
        explicit Scope(UIComponent& component);
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        const Ref<UIComponent> before_;
        const Ref<ui::Keypad> keypadBefore_;
    };

    bool DoTouchEvent(const surface::TouchEvent& e) { return !Enable || OnTouchEvent(e); }  // false: used up
    surface::TouchValue DoGetTouchValue(int32_t type, int32_t index);
    bool DoSetTouchValue(int32_t type, int32_t value);  // whether the setting is its own

    // ---- Its own picture. On the top form it is painted in every frame, below it only when refreshed.
    UIOffscreen Offscreen{*this};
    bool RenderEnable = true;
    void Refresh(bool dynamicOnly = false);
    static inline bool RefreshLock = false;  // on: Refresh does nothing
    bool Blur() const;
    void SetBlur(bool blur);
    int32_t BlurCount() const;
    void SetBlurCount(int32_t frames);

    // ---- Containers call these
    void SetForm(form::FormBase* form);  // also of its children
    void InvokeAddComponent(IComponentContainer& container);
    void InvokeRemoveComponent(IComponentContainer& container);  // leaving the last one disposes it

protected:
    void Draw(ui::Graphics& g, float x, float y, float width, float height);

    virtual void OnPreUpdate() {}  // also while it sleeps
    virtual void OnUpdate() {}
    virtual void OnPreDraw(ui::Graphics&, surface::SurfaceBase*) {}  // also while it is hidden
    virtual void OnDraw(ui::Graphics&, float /*x*/, float /*y*/, float /*width*/, float /*height*/) {}
    virtual void OnDispose() {}

    virtual bool OnTouchEvent(const surface::TouchEvent&) { return true; }
    virtual surface::TouchValue GetTouchValue(int32_t /*type*/, int32_t /*index*/) { return {}; }
    virtual bool SetTouchValue(int32_t /*type*/, int32_t /*value*/) { return false; }

    virtual void PositionChanged() {}
    virtual void SizeChanged() {}
    virtual void VisibleChanged() {}
    virtual void OnAddComponent(IComponentContainer&) {}
    virtual void OnRemoveComponent(IComponentContainer&) {}

    virtual void OnOffscreenLayout(graphics::OffscreenLayout&) {}  // comes with the component's size
    virtual void OnStaticRender(ui::Graphics&, graphics::Offscreen&) {}
    virtual void OnPreDynamicRender(ui::Graphics&, graphics::Offscreen&) {}
    virtual void OnDynamicRender(ui::Graphics&, graphics::Offscreen&) {}

private:
    friend class UIOffscreen;
    enum class Refreshes { None, Dynamic, Full };

    bool IsOnTopForm() const;
    bool Answers() const { return Enable || Current.Get() == this; }
    void Detach();
    template <class Visit>
    void ForEachChild(Visit visit);

    graphics::OffscreenLayout OffscreenLayout();
    bool StaticRender(ui::Graphics& g, graphics::Offscreen& target);
    bool DynamicRender(ui::Graphics& g, graphics::Offscreen& target);
    bool HasNewPicture(const graphics::Offscreen& target) const;

    static List keepComponents_;

    type::PointF position_;
    type::SizeF size_;
    bool visible_ = true;
    int32_t drawCount_ = 0;
    const Ref<ui::Keypad> keypad_;

    form::FormBase* form_ = nullptr;
    UIComponent* parent_ = nullptr;
    List components_;
    int32_t parentContainers_ = 0;  // how many containers hold it
    bool keep_ = false;
    bool isDispose_ = false;

    Refreshes refresh_ = Refreshes::None;
    bool forceRender_ = false;
};

}  // namespace tarnwick::velto::teskel::component
