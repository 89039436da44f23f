// A screen with pages and a cursor, both of which a touch can set.
#pragma once

#include "game/form/MyFormBase.h"

namespace tarnwick::form {

class PagedForm : public MyFormBase {
protected:
    PagedForm(FormStyles style, int32_t select) : MyFormBase(style), select_(select) {}

    int32_t* TouchedField(int32_t kind) override;

    int32_t page_ = 0, select_;
};

}  // namespace tarnwick::form
