// Whether to end the game. A key has brought it up, and Return is often the next one: so it begins on "No".
#pragma once

#include <functional>

#include "base/teskel/form/DialogForm.h"

namespace tarnwick::velto::teskel::form {

class QuitQuestion : public DialogForm {
public:
    // For whoever has the player's yes: has his play saved, and quits. Where it can't be saved, he reads why
    // and is asked once more.
    static void SaveAndQuit(std::function<void()> quit);

    // `loss` tells what would be lost; it may be null. `quit` runs after a yes.
    QuitQuestion(const String& loss, std::function<void()> quit);

    bool Init() override;
    bool Finish() override;

private:
    const std::function<void()> quit_;
};

}  // namespace tarnwick::velto::teskel::form
