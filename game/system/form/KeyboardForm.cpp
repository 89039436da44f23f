/*
 * Opens the game's input panel once and keeps what comes back for the opener to read.
 */
#include "game/system/form/KeyboardForm.h"

#include "game/panel/MainPanel.h"

namespace tarnwick::system::form {

Ref<KeyboardForm> KeyboardForm::MakeKeyboardForm(int32_t inputID, const String& title, const String& text,
                                                 int32_t maxLength) {
    const auto entry = New<KeyboardForm>();
    entry->inputID_ = inputID;
    entry->title_ = title;
    entry->text_ = text;
    entry->maxLength_ = maxLength;
    return entry;
}

bool KeyboardForm::Init() {
    frame_ = 0;
    return MyFormBase::Init();
}

bool KeyboardForm::Update() {
    // Only the first Update after Init opens the panel.
    if (frame_++ > 0) return true;
    New<tarnwick::panel::MainPanel>(title_, text_, maxLength_)
        ->Show(canvas_(), [self = RefTo(this)](const String& typed) {
            // Null means that the player went back. An empty text isn't null and counts as a
            // change, as does the old text entered again.
            self->isChange_ = !typed.IsNull();
            self->resultText_ = self->isChange_ ? typed : self->text_;
            self->Pop();
        });
    return true;
}

}  // namespace tarnwick::system::form
