// Who closes a window by the select key may press it once too often, and would choose, unseen, in whatever
// lies below: the next thing in a shop, or the place for a new facility. There the key is heard again when he
// has paused for a moment. Clicks have a rule of their own, see VfGameView::Answer::Confirm.
//
// As with UnaskedForms, a program that plays frame by frame is heard at once. UI thread only.
#pragma once

#include "base/teskel/form/FormBase.h"

namespace tarnwick::velto::teskel::form {

class HastyKeys {
public:
    static void BeforeUpdate(const Ref<FormBase>& form);  // the stack's call, once a frame

private:
    static inline std::weak_ptr<FormBase> top_;  // of the last update
    static inline int64_t pressed_ = 0;          // when the key last was, in ticks of the clock
    static inline bool areForgotten_ = false;
};

}  // namespace tarnwick::velto::teskel::form
