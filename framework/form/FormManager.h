// The stack of forms that the game uses. It calls a framework form together with its engine, keeps floating
// components going, and passes what happens to the application on to the common control.
#pragma once

#include "base/teskel/form/FormManagerBase.h"
#include "framework/form/VfFormBase.h"

namespace tarnwick::velto::framework::form {

class FormManager : public teskel::form::FormManagerBase {
public:
    static FormManager& GetInstance();  // the one that exists; made when there is none

    FormManager();
    ~FormManager() override;

    int32_t FrameRate = 20;  // frames a second, and updates a frame when a developer skips ahead
    Ref<script::DelayScript> waitScript_;  // goes on when the wait ends

    // The topmost form of a class, or of a class and a type; null when there is none.
    using FormManagerBase::GetForm;
    template <class T>
    Ref<T> GetForm() const {
        return FindFromTop<T>([](const T&) { return true; });
    }
    template <class T>
    Ref<T> GetForm(const teskel::ui::Id& type) const {
        return FindFromTop<T>([&](const T& form) { return form.type_ == type; });
    }
    template <class T, class Matches>
    Ref<T> FindFromTop(Matches matches) const {
        for (int32_t i = GetFormsNum() - 1; i >= 0; i--)
            if (const Ref<T> form = As<T>(GetForm(i)); form && matches(*form)) return form;
        return nullptr;
    }

    // For the end of the program: from the top down, as their back key would close them. What a script was
    // saying stays in the list of ScriptEngine, and is said again after the next load, or when the game goes
    // on because it can't be saved.
    void CloseWindows();

    void SetWait(int32_t frames) override;
    bool DoMethod(teskel::form::FormBase& form, CallMethodType kind,
                  teskel::ui::Graphics* g = nullptr) override;

protected:
    void PreUpdate() override;
    void Updated() override;
    void OnWaitFinished() override;
    void OnProcessEvent(const teskel::ui::AppEvent& event) override;

private:
    static inline FormManager* instance_ = nullptr;

    bool onPushAsterisk_ = false;  // a developer holds the key for slow motion
};

}  // namespace tarnwick::velto::framework::form
