// The entry of a text as a form of its own, for an opener that waits for its children. It closes when the
// player is done.
#pragma once

#include "game/form/MyFormBase.h"

namespace tarnwick::system::form {

class KeyboardForm : public tarnwick::form::MyFormBase {
public:
    static constexpr int32_t FORMID_KEYBOARD = 910;

    static Ref<KeyboardForm> MakeKeyboardForm(int32_t inputID, const String& title, const String& text,
                                              int32_t maxLength);

    KeyboardForm() : MyFormBase(FORMID_KEYBOARD, FormStyles::Dialog) {}

    String ToString() const override { return u"KeyboardForm"; }
    bool Init() override;
    bool Update() override;

    int32_t inputID_ = -1;  // the opener's
    String resultText_;     // null until the end; the first text when he went back
    bool isChange_ = false;

private:
    int32_t frame_ = 0;
    String title_, text_;
    int32_t maxLength_ = 0;
};

}  // namespace tarnwick::system::form
