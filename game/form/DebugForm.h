// The page that a developer's key opens over the play screen. It has nothing to show, and leaves at once.
#pragma once

#include "framework/form/VfFormBase.h"

namespace tarnwick::form {

class DebugForm : public velto::framework::form::VfFormBase {
public:
    DebugForm() : VfFormBase(velto::framework::form::FormStyles::FullDialog) {}

    bool Init() override { return Pop(); }
};

}  // namespace tarnwick::form
