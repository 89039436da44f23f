// Forms that nobody asked for: they come up over whatever the player is doing. What he presses in the first
// half second in which he can see one was meant for what it covers, and is forgotten. So is the select key in
// a form that he has opened himself, if one press too many would be paid for there.
//
//     UnaskedForms::Add(*window);
//     manager.Push(window);
//
// Where the clock goes by frames, a program plays. It looks before it presses, so it is heard at once.
// UI thread only.
#pragma once

#include "base/teskel/form/FormBase.h"

namespace tarnwick::velto::teskel::form {

class UnaskedForms {
public:
    // Or once more, to begin the half second anew. One that the player has asked for misses only the select
    // key, whether a key or a tap presses it, and only until he presses another key: that was meant for it.
    static void Add(FormBase& form, bool isAsked = false);
    static bool Contains(const Ref<FormBase>& form) { return form && form->deafUpdates_ != -1; }
    static bool IsDeaf(const Ref<FormBase>& form) { return form && form->deafUpdates_ > 0; }
    static void BeforeUpdate(const Ref<FormBase>& form);  // the stack's call, once a frame

    static inline bool AlsoForPrograms = false;  // for tests of that half second
};

}  // namespace tarnwick::velto::teskel::form
