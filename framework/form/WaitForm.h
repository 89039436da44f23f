// A window that shows nothing and holds a number of frames, for a game to wait with.
#pragma once

#include "framework/form/VfFormBase.h"

namespace tarnwick::velto::framework::form {

class WaitForm : public VfFormBase {
public:
    WaitForm() : VfFormBase(FormStyles::Dialog) {}

    int32_t wait_ = 0;
};

}  // namespace tarnwick::velto::framework::form
