// The framework's form, from which every screen and window of the game derives. To the library's it adds an
// engine, types and states that bring their soft keys with them, children that report a result, and a job in
// the background. Whatever Init, Update and Finish return, each counts as done after one call.
//
//     static inline const Id STATE_MAIN{0, u"form.PlayForm", u"STATE_MAIN"};
//     const Settings* GetSetting() const override {
//         static const Settings settings = Settings().State(STATE_MAIN, Soft::MAP, Soft::MENU);
//         return &settings;
//     }
//     Push(New<Question>(), [this](VfFormBase& answer) { if (answer.result_ == 0) Sell(); });
#pragma once

#include <functional>

#include "base/teskel/form/FormBase.h"
#include "base/teskel/type/Alignment.h"
#include "base/teskel/type/Point.h"
#include "framework/form/engine/FormEngine.h"
#include "framework/surface/KeyModes.h"

namespace tarnwick::velto::teskel::ui {
class Canvas;
class IApplication;
}  // namespace tarnwick::velto::teskel::ui

namespace tarnwick::velto::framework::script {
class DelayScript;
}

namespace tarnwick::velto::framework::form {

class VfFormBase : public teskel::form::FormBase {
public:
    using Graphics = teskel::ui::Graphics;
    using Id = teskel::ui::Id;
    using TouchEvent = teskel::surface::TouchEvent;

    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    explicit VfFormBase(FormStyles style) : VfFormBase(-1, style) {}
    VfFormBase(int32_t id, FormStyles style);
    ~VfFormBase() override;

    String ToString() const override;  // class, type and state

    int32_t update_ = 0;       // calls of Update
    int32_t draw_ = 0;         // calls of Draw
    int32_t loopCounter_ = 0;  // for the animations of subclasses
    bool IsBootForm = false;
    bool untilActiveHide_ = true;                              // a dialog is not seen before it has run once
    teskel::type::Point Position = teskel::type::Point::Null;  // of a dialog's corner; empty: in the middle
    teskel::type::Point Offset;                                // added to it

    // ---- Style, engine and job
    FormStyles FormStyle = FormStyles::Dialog;
    Ref<engine::FormEngine> Engine;  // may be null
    Ref<ThreadController> Thread;    // null unless the form has jobs

    void SetFormStyle(FormStyles style);  // with a new engine of that style
    template <class T>
    Ref<T> SetEngine(const Ref<T>& engine) {
        Attach(engine);
        return engine;
    }
    template <class T = engine::FormEngine>
    Ref<T> GetEngine() const {
        return Cast<T>(Engine);
    }
    ThreadController::States ThreadState() const;

    // ---- Types and states
    struct Setting {
        int32_t id_;
        Id idObj_;
        int32_t SoftL, SoftR;  // numbers of VfSoftLabel
        bool Show;             // the pad shows its soft keys
        std::vector<int32_t> Option;
    };
    // The types and states of one class, both named in the order of their numbers, from 0.
    struct Settings {
        std::vector<Setting> Types, States;

        Settings& Type(const Id& id, const ui::SoftButton& left, const ui::SoftButton& right,
                       bool show = true, std::vector<int32_t> options = {});
        Settings& State(const Id& id, const ui::SoftButton& left, const ui::SoftButton& right,
                        bool show = true, std::vector<int32_t> options = {});
    };
    // The settings of a class replace all those of its bases.
    virtual const Settings* GetSetting() const { return nullptr; }

    Id type_;
    Id state_;
    const Setting* TypeSetting() const;  // null when there is none, like the next two
    const Setting* StateSetting() const;
    const Setting* CurrentSetting() const;  // the state's before the type's
    void ChangeState(const Id& state);
    void ChangeState(int32_t index);  // nothing for an unknown one

    // ---- Soft keys. They follow the form by themselves after each update.
    using FormBase::SetSoftLabel;
    void SetSoftLabel(int32_t left, int32_t right, int32_t third = -1, int32_t fourth = -1);
    void UpdateSoftLabel();
    void RefreshSoftLabel() override { UpdateSoftLabel(); }

    // ---- Children. Once a child is finishing, its opener hears of it before its own next update.
    using OnDialogResultDelegate = std::function<void(VfFormBase& child)>;
    using FormBase::Pop;
    using FormBase::Push;
    bool Push(const Ref<VfFormBase>& child, OnDialogResultDelegate onResult);
    bool Pop(int32_t result);

    int32_t result_ = -1;
    Ref<VfFormBase> dialog_;  // for subclasses to keep their child in, until its result was delivered
    Ref<script::DelayScript> script_;  // goes on when this form finishes

    // ---- Touches
    int32_t DoGetTouchValue(int32_t type, int32_t index) override;
    void DoSetTouchValue(int32_t type, int32_t value) override;
    bool DoTouchEvent(const TouchEvent& event);  // false when engine or form used it up

    // The arrows of a window with several pages. Whoever draws the window makes this.
    struct WindowPage {
        WindowPage() {}  // clang can't make an optional one without it

        int32_t add_ = 0;                            // by how many pages to turn in this update
        bool keyEnable_ = false;                     // the arrows press the left and the right key too
        int64_t beginLeft_ = 0, beginRight_ = 0;     // since when an arrow is held; 0 while it is not
        bool leftDown_ = false, rightDown_ = false;  // it was pressed since the last update
    };
    std::optional<WindowPage> windowPage_;
    void OnTouchPagePress(const TouchEvent& event);

    // ---- What the stack and the screen ask
    bool ProcessBackKey() override;
    bool CheckMainWindow() const override { return FormStyle < FormStyles::Dialog; }
    bool IsFilledScreen() const override { return CheckMainWindow() || FormStyle == FormStyles::FullDialog; }
    bool IsShowLowerForm() const override { return FormStyle == FormStyles::Popup; }
    virtual bool CanRotatateScreen() const;

    // ---- Shorthands for subclasses
    bool IsTop() const;
    bool IsActive() const;  // on top, in focus, and not kept waiting
    static bool IsKeyMode() { return GetKeyMode() != surface::KeyModes::None; }
    static surface::KeyModes GetKeyMode();
    static teskel::type::Alignment GetSensorHousing();
    static bool Jp();
    static bool En();
    static constexpr bool Check(int64_t flags, int64_t bit) { return (flags & bit) != 0; }
    static teskel::ui::IApplication& app_();
    static teskel::ui::Canvas& canvas_();

protected:
    virtual bool OnTouchEvent(const TouchEvent&) { return true; }  // false uses it up
    // The last chance to change the soft keys, as numbers of VfSoftLabel. Both functions are called, in this
    // order.
    virtual void OnUpdateSoftLabel(int32_t& /*left*/, int32_t& /*right*/) {}
    virtual void OnUpdateSoftLabel(int32_t& /*left*/, int32_t& /*right*/, int32_t& /*third*/) {}
    virtual void OnChangeState(int32_t /*before*/) {}
    // The form leaves, however it was closed. Its components are still there, and `script_` hasn't gone on.
    virtual void OnClose() {}

private:
    friend class FormManager;

    void Attach(const Ref<engine::FormEngine>& engine);
    std::pair<int32_t, int32_t> ChooseSoftLabels();

    // ---- The stack's calls with the engine's around them, in VfFormCalls.cpp
    void RunInit();
    void RunUpdate();
    void RunDraw(Graphics& g);
    void RunFinish();
    void DoInit();
    bool DoUpdate();
    void DoDraw(Graphics& g);
    bool DoResume() { return Resume(); }
    bool DoFinish();

    bool Step();
    bool DeliverResults();
    void TurnPages();
    bool WantsFastForward() const;
    bool FastForward();
    bool IsHiddenDialog() const;

    int32_t lastUpdateFrame_ = 0;  // of the application
    std::vector<std::pair<Ref<VfFormBase>, OnDialogResultDelegate>> onDialogResultTable_;
};

}  // namespace tarnwick::velto::framework::form
