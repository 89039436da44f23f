// Whether to end the game. A key has brought it up, and Return is often the next one: so it begins on "No".
#pragma once

#include <functional>

#include "base/teskel/form/DialogForm.h"

namespace tarnwick::velto::teskel::form {

class QuitQuestion : public DialogForm {
public:
    // Call it when the player has said yes: saves his game and quits. If it can't be saved, he is told why
    // and asked once more. Who then closes the window again has answered, unless it was a double click.
    static void SaveAndQuit(std::function<void()> quit);
    static bool HasJustComeUp();  // that second question, in the last second

    // `loss` names what would be lost, and may be null. `quit` runs when the player says yes.
    QuitQuestion(const String& loss, std::function<void()> quit);

    bool Init() override;
    bool Finish() override;

private:
    const std::function<void()> quit_;
};

}  // namespace tarnwick::velto::teskel::form
