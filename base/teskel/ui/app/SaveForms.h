// The forms that were open when an automatic save was asked for. It waits while a window covers them, and
// gives up when they have left: then another game may be running.
#pragma once

#include <memory>
#include <vector>

namespace tarnwick::velto::teskel::form {
class FormBase;
}

namespace tarnwick::velto::teskel::ui {

// UI thread. Without a form stack, as in tools, nothing is in the way.
class SaveForms {
public:
    void Capture();
    bool IsOnTop() const;
    bool HaveLeft() const;

private:
    std::vector<std::weak_ptr<form::FormBase>> forms_;
};

}  // namespace tarnwick::velto::teskel::ui
