// The stack of forms through which every screen runs. So far only what the application object asks of it.
#pragma once

#include <cstdint>
#include <vector>

#include "base/teskel/ui/AppEvent.h"

namespace tarnwick::velto::teskel::form {

class FormManagerBase {
public:
    static FormManagerBase* GetInstance() { return instance_; }  // null before there is one

    FormManagerBase() { instance_ = this; }
    virtual ~FormManagerBase() {
        if (instance_ == this) instance_ = nullptr;
    }
    FormManagerBase(const FormManagerBase&) = delete;
    FormManagerBase& operator=(const FormManagerBase&) = delete;

    virtual int32_t GetFormsNum() const { return 0; }
    virtual void RemoveAllForms() {}

    // From the top form down; an error of one form doesn't keep the others from being told.
    virtual void SuspendForms() {}
    virtual void ResumeForms() {}
    virtual void Deactivate() {}  // the next step is not measured against the last one

    virtual int32_t GetTargetFps() const { return 20; }

    // Tells the application's forms; nothing without a form manager.
    static void ProcessEvent(ui::AppEventType type, std::vector<Value> args = {}) {
        if (instance_) instance_->ProcessEvent(ui::AppEvent{type, std::move(args)});
    }
    virtual void ProcessEvent(const ui::AppEvent&) {}

private:
    static inline FormManagerBase* instance_ = nullptr;
};

}  // namespace tarnwick::velto::teskel::form
