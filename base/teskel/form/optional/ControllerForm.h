// Explains how a controller moves a cursor over the screen. It closes when that mode ends.
#pragma once

#include "base/teskel/form/optional/OverlayForm.h"

namespace tarnwick::velto::teskel::form {

class ControllerForm : public OverlayForm {
public:
    static constexpr int32_t FRAME_MAX = 24;

    static const TypeInfo& Type();

    static void Start();              // shows it, once in a run
    static inline bool disp = false;  // it was shown

    ControllerForm() : OverlayForm(FORMID_CONTROLLER) {}

    const TypeInfo* GetType() const override { return &Type(); }
    bool Update() override;
    void Draw(Graphics& g) override;

private:
    int32_t frame_ = 0;
};

}  // namespace tarnwick::velto::teskel::form
