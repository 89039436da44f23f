// Forms that nobody asked for: they come up over whatever the player is doing. What he presses before he can
// have noticed one was meant for that, and is forgotten.
//
//     UnaskedForms::Add(*window);
//     FormManager::GetInstance().Push(window);
//
// Where time goes by frames a program plays, and that looks before it presses: it is heard at once.
// UI thread only.
#pragma once

#include <map>

#include "framework/form/VfFormBase.h"

namespace tarnwick::velto::framework::form {

class UnaskedForms {
public:
    static void Add(VfFormBase& form);
    static bool Contains(const Ref<teskel::form::FormBase>& form);
    static bool IsUnnoticed(const Ref<teskel::form::FormBase>& form);
    static void BeforeUpdate(VfFormBase& form);

    static inline bool ProgramsAreSlowToo = false;  // a test may treat itself like a person

private:
    using Form = std::weak_ptr<teskel::form::FormBase>;
    // How many updates each still needs until it is noticed.
    static inline std::map<Form, int32_t, std::owner_less<Form>> forms_;
};

}  // namespace tarnwick::velto::framework::form
