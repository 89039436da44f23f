// Who closes a window by the select key may press it once too often, and would choose, unseen, in whatever
// lies below: the next thing in a shop, or the place for a new facility. There the key is heard again when he
// has paused for a moment, or pressed another one: who moves the cursor sees what he chooses. Clicks that go
// on and on are forgotten, too; a single one too many has a rule of its own, see VfGameView::Answer::Confirm.
//
// A window that the player has just opened hears him at once, since he may know his way. But where a single
// key spends something, the one that opened it may be pressed once too often as well.
//
// As with UnaskedForms, a program that plays frame by frame is heard at once. UI thread only.
#pragma once

#include <set>

#include "base/teskel/form/FormBase.h"
#include "host/drawing/Values.h"

namespace tarnwick::velto::teskel::form {

class HastyKeys {
public:
    // Such a key isn't heard on the form, even if it is new.
    static void ForgetOn(FormBase& form);
    static bool IsForgottenOn(const Ref<FormBase>& form);  // where a single key spends something
    // The select key only turns its pages. Without soft keys that goes without saying.
    static void AddPages(FormBase& form);
    static void BeforeUpdate(const Ref<FormBase>& form);  // the stack's call, once a frame

private:
    static bool FollowClick();             // false for none
    static int64_t Pause(bool isClicked);  // for which the next press isn't heard

    using Form = std::weak_ptr<FormBase>;
    using Forms = std::set<Form, std::owner_less<Form>>;
    static void Add(Forms& forms, FormBase& form);

    static inline Forms guarded_, paged_;
    static inline int64_t forgottenUntil_ = 0;  // in ticks of the clock, unless the player goes on
    static inline host::Point spot_;            // of the last click
    static inline bool areForgotten_ = false;

    static inline Form top_;                  // of the last update
    static inline bool isOnlyRead_ = false;   // it comes up by itself and leaves no choice
    static inline bool isSurprised_ = false;  // the player, by what came up or by the end of what he read
};

}  // namespace tarnwick::velto::teskel::form
