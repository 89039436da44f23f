// Lets forms leave and start on a thread of their own while the stack shows a loading screen. Only the forms'
// own work is done there; the stack takes the results when all of it has ended.
#pragma once

#include <atomic>
#include <vector>

#include "base/java/lang/JThread.h"
#include "base/teskel/form/FormManagerBase.h"

namespace tarnwick::velto::teskel::form {

class FormManagerBase::BackgroundChange {
public:
    struct Turn {
        Ref<FormBase> form;
        CallMethodType kind;
        bool called = false;
        bool accepted = false;
    };

    BackgroundChange(FormManagerBase& manager, std::vector<Turn> turns);
    ~BackgroundChange();  // interrupts what still runs, and waits for it
    BackgroundChange(const BackgroundChange&) = delete;
    BackgroundChange& operator=(const BackgroundChange&) = delete;

    bool IsEnded() const { return ended_; }
    // ---- Once it has ended
    const std::vector<Turn>& Turns() const { return turns_; }
    const std::exception_ptr& Error() const { return error_; }

private:
    void Run();

    FormManagerBase& manager_;
    std::vector<Turn> turns_;
    std::exception_ptr error_;
    std::atomic<bool> stopped_ = false;
    std::atomic<bool> ended_ = false;
    java::lang::JThread thread_;
};

}  // namespace tarnwick::velto::teskel::form
