#pragma once

#include <string>
#include <string_view>

#include "host/drawing/Text.h"
#include "host/drawing/Values.h"
#include "host/input/GuiEvent.h"
#include "host/input/LineEditor.h"

namespace tarnwick::host {

// The few controls that work before and beside the game's own forms: the text entry, plain dialogs, the error
// screen. They are drawn and asked in every event of a frame's interface pass, and a click is answered in
// exactly one of them. Positions are pixels of the screen, origin top left. UI thread only.
class Controls {
public:
    static void Box(const Rect& at, const Color& color);
    // Wraps at the width of the rectangle.
    static void Label(const Rect& at, std::u16string_view text, const TextStyle& style, bool centred);

    // Named controls can hold the keyboard.
    static bool Button(std::string_view name, const Rect& at, std::u16string_view text,
                       const TextStyle& style);
    // The text as edited.
    static std::u16string TextField(std::string_view name, const Rect& at, const std::u16string& text,
                                    const TextStyle& style, const LineEditor::Fits& fits = {});
    // The same without a picture, for a field that closes before it is drawn: with what was written in this
    // frame and what an input method still works on.
    static std::u16string LastWords(std::string_view name, const std::u16string& text,
                                    const LineEditor::Fits& fits = {});

    static void Focus(std::string_view name);
    static bool HasFocus(std::string_view name);
    static bool IsComposing();  // an input method is at work: keys are its own

    static void BeginEvent(GuiEvent event);  // the frame loop tells which event follows
};

}  // namespace tarnwick::host
