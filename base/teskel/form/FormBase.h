// A screen, window or dialog. The form stack initialises a form that was pushed, updates it while it is on
// top, draws it, and finishes it when it leaves; subclasses fill in what happens then. A form also owns the
// components of its screen, and says what its soft keys show and how often it wants to run.
#pragma once

#include <array>
#include <optional>

#include "base/teskel/component/UIComponent.h"
#include "base/teskel/surface/TouchValueAccessor.h"

namespace tarnwick::velto::teskel::ui {
struct AppEvent;
class Graphics;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::teskel::form {

class FormManagerBase;

class FormBase : public Object, public surface::TouchValueAccessor, public component::IComponentContainer {
public:
    using UIComponent = component::UIComponent;

    static constexpr int32_t FORMID_CONTROLLER = 200;
    static constexpr int32_t FORMID_LANGUAGESELECT = 201;
    static constexpr int32_t FORMID_GAMEOVER = 202;
    static constexpr int32_t FORMID_DIALOG = 203;
    static constexpr int32_t FORMID_SPLASH = 204;
    static constexpr int32_t FORMID_TROPHY = 205;
    static constexpr int32_t FORMID_SOCIAL = 206;
    static constexpr int32_t FORMID_TROPHY_MANAGER = 207;
    static constexpr int32_t FORMID_GRAPHICS_FONT = 208;
    static constexpr int32_t FORMID_ACCOUNT_DELETE = 209;
    static constexpr int32_t FORMID_REVIEW = 210;

    explicit FormBase(int32_t id);
    ~FormBase() override;

    int32_t GetId() const { return id_; }
    String GetTypeName() const;  // the class's own name, without its namespace

    // ---- What the stack calls. Init, Resume and Finish are asked again in the next step until they return
    // true; an Update that returns false runs again at once.
    virtual bool Init() { return true; }
    virtual bool Update() { return true; }
    virtual void Draw(ui::Graphics&) {}
    virtual void Suspend() {}  // the player leaves the application
    virtual bool Resume() { return true; }
    virtual bool Finish() { return true; }
    virtual void RefreshSoftLabel() {}  // the form came back to the top without a new Init

    // ---- What the stack asks. True from the first two means that the event ends here.
    virtual bool ProcessEvent(const ui::AppEvent&) { return false; }
    virtual bool ProcessBackKey() { return !CheckMainWindow(); }
    virtual bool CheckMainWindow() const;  // a whole screen, not a window over one
    virtual bool IsFilledScreen() const { return CheckMainWindow(); }  // hides what lies below
    virtual bool IsShowLowerForm() const { return false; }             // shows it all the same
    bool IsSubFormEx() const;                                          // made with the form editor

    // ---- On the stack
    int32_t GetProcessMode() const { return formProcMode_; }  // FormManagerBase::MODE_…
    void SetProcessMode(int32_t mode) { formProcMode_ = mode; }
    bool IsAlive() const;                        // initialised, and not about to finish
    bool CheckUsable() const;                    // was pushed, and is not about to finish
    bool IsUpdated() const { return updated_; }  // at least once
    bool Push(const Ref<FormBase>& form);        // directly above this one
    bool Pop();

    // Captions of the soft keys; nothing happens unless the form is usable. A null one has no key at all.
    void SetSoftLabel(const String& left, const String& right, const String& soft3 = nullptr,
                      const String& soft4 = nullptr);
    const String& GetLeftSoftLabel() const { return leftSoftLabel_; }
    const String& GetRightSoftLabel() const { return rightSoftLabel_; }
    const String& GetSoftLabel3() const { return softLabel3_; }
    const String& GetSoftLabel4() const { return softLabel4_; }

    // Frames and updates a second; -1 leaves them to the stack. With `frameSkip`, lost time is made up for by
    // further updates.
    void SetFrameRate(int32_t frameRate, int32_t updateFrameRate, bool frameSkip);
    void SetFrameRate(bool frameSkip) { frameSkip_ = frameSkip; }

    // ---- Settings that touch areas read and write
    int32_t GetTouchValue(int32_t /*type*/, int32_t /*index*/) override { return 0; }
    void SetTouchValue(int32_t /*type*/, int32_t /*value*/) override {}
    virtual int32_t DoGetTouchValue(int32_t type, int32_t index) { return GetTouchValue(type, index); }
    virtual void DoSetTouchValue(int32_t type, int32_t value) { SetTouchValue(type, value); }

    // ---- Components. Look-ups that find none among the form's own go on with the floating ones of the other
    // forms on the stack.
    using IComponentContainer::AddComponent;
    List& Components() override { return components_; }
    Ref<UIComponent> AddComponent(const Ref<UIComponent>& component, UIComponent::DisplayModes mode,
                                  int32_t layer) override;
    void RemoveComponent(const Ref<UIComponent>& component) override {
        component->InvokeRemoveComponent(*this);
    }
    List FindComponents(const Matches& matches, bool onlyFirst) override;

    void UpdateComponents();
    void DrawComponents(ui::Graphics& g);
    void DrawComponents(ui::Graphics& g, int32_t layer) { DrawComponents(g, layer, layer); }
    void DrawComponents(ui::Graphics& g, int32_t beginLayer, int32_t lastLayer);

    // ---- The keys that the controller's buttons stand for on this form; 0 is none
    static constexpr int32_t JOYIDX_A = 0;
    static constexpr int32_t JOYIDX_B = 1;
    static constexpr int32_t JOYIDX_X = 2;
    static constexpr int32_t JOYIDX_Y = 3;
    static constexpr int32_t JOYIDX_END = 4;

    int32_t GetJoystickKeycode(int32_t index) const;
    void SetJoystickKeycode(int32_t index, int32_t keycode);
    // The button is drawn on the form, and so has another meaning there. For some frames it doesn't press its
    // usual key, unless the form has given it one.
    void SetAutoCancelJoystick(int32_t button);

protected:
    // Begins a sample of the profiler, named after the class and the call; false while the profiler is off.
    bool BeginSample(const String& call) const;

    bool updated_ = false;

private:
    friend class FormManagerBase;
    friend class UnaskedForms;

    struct JoystickButton {
        int32_t keycode;
        int32_t cancelFrame = 0;
        bool assigned = false;
    };
    static const std::array<JoystickButton, JOYIDX_END> joystickBase_;

    const int32_t id_;
    int32_t formProcMode_ = 0;
    bool initialized_ = false;                // and not finished since
    int32_t deafUpdates_ = -1;                // for how many more UnaskedForms hushes it; -1 if it never did
    FormManagerBase* formManager_ = nullptr;  // the stack that it was pushed on
    String leftSoftLabel_ = u"";
    String rightSoftLabel_ = u"";
    String softLabel3_;
    String softLabel4_;
    int32_t frameRate_ = -1;
    int32_t updateFrameRate_ = -1;
    bool frameSkip_ = false;
    std::optional<bool> isGame_;  // whether a game was being played when the form became the current one
    List components_;
    std::array<JoystickButton, JOYIDX_END> joystick_ = joystickBase_;
};

}  // namespace tarnwick::velto::teskel::form
