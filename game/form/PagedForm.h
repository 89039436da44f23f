// A screen with pages and a cursor, both of which a touch can set.
#pragma once

#include "game/form/MyFormBase.h"

namespace tarnwick::form {

class PagedForm : public MyFormBase {
public:
    int32_t GetTouchValue(int32_t type, int32_t index) override;
    void SetTouchValue(int32_t type, int32_t value) override;

protected:
    PagedForm(FormStyles style, int32_t select) : MyFormBase(style), select_(select) {}

    int32_t page_ = 0, select_;
};

}  // namespace tarnwick::form
