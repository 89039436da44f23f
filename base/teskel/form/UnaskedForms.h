// Forms that nobody asked for: they come up over whatever the player is doing. What he presses in the first
// half second in which he can see one was meant for what it covers, and is forgotten.
//
//     UnaskedForms::Add(*window);
//     manager.Push(window);
//
// Where the clock goes by frames, a program plays. It looks before it presses, so it is heard at once.
// UI thread only.
#pragma once

#include <map>

#include "base/teskel/form/FormBase.h"

namespace tarnwick::velto::teskel::form {

class UnaskedForms {
public:
    static void Add(FormBase& form);  // or once more, to begin the half second anew
    static bool Contains(const Ref<FormBase>& form);
    static bool IsDeaf(const Ref<FormBase>& form);
    static void BeforeUpdate(const Ref<FormBase>& form);  // the stack's call, once a frame

    // In updates; none for a program.
    static int32_t HalfASecond();
    static inline bool AlsoForPrograms = false;  // for tests of that half second

private:
    using Form = std::weak_ptr<FormBase>;
    // For how many more updates each form hears nothing.
    static inline std::map<Form, int32_t, std::owner_less<Form>> deafUpdates_;
};

}  // namespace tarnwick::velto::teskel::form
