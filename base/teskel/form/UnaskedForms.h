// Forms that nobody asked for: they come up over whatever the player is doing. What he presses before he has
// had half a second to notice one was meant for that, and is forgotten.
//
//     UnaskedForms::Add(*window);
//     manager.Push(window);
//
// Where time goes by frames a program plays, and that looks before it presses: it is heard at once.
// UI thread only.
#pragma once

#include <map>

#include "base/teskel/form/FormBase.h"

namespace tarnwick::velto::teskel::form {

class UnaskedForms {
public:
    static void Add(FormBase& form);
    // The same for a question that comes instead of what the player expected. It also hears nothing while he
    // goes on with keys, for a moment longer. It has nothing to hand over, and isn't counted among the
    // others.
    static void AddQuestion(FormBase& form);
    static bool Contains(const Ref<FormBase>& form);
    static bool IsUnnoticed(const Ref<FormBase>& form);

    static void BeforeUpdate(const Ref<FormBase>& form);  // the stack's call, once a frame
    static void StayHidden(FormBase& form);  // called in each update until which it paints nothing

    static inline bool ProgramsAreSlowToo = false;  // a test may treat itself like a person

private:
    static void Watch(FormBase& form, bool isQuestion);

    // An update is followed by a paint. Time counts from the next one: only then is the picture on the
    // screen, however long it took to make.
    struct Sight {
        bool isPainted = false, isNoticed = false;
        int64_t since = 0, wentOnAt = 0;
        bool isQuestion = false;
    };
    using Form = std::weak_ptr<FormBase>;

    static inline std::map<Form, Sight, std::owner_less<Form>> forms_;
    static inline Form top_;  // of the last update
};

}  // namespace tarnwick::velto::teskel::form
