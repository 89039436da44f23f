#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace tarnwick::host {

// One line of text while somebody writes it: what keys do to it, in the way of every text field. Held keys
// repeat; Shift selects; Control with A, C, X and V selects all, copies, cuts and pastes. UI thread only.
class LineEditor {
public:
    // Whether the field may hold this text. A letter that would make it too long is refused.
    using Fits = std::function<bool(std::u16string_view text)>;

    void Begin();  // with a new text; the caret stands at its end

    // The text with what was typed and pressed in this frame.
    std::u16string Edit(std::u16string text, const Fits& fits);
    void Type(std::u16string& text, std::u16string_view typed, const Fits& fits);  // at the caret
    // To a place in the text. With `selects`, the selection then reaches to there; else it ends.
    void MoveCaret(size_t to, bool selects);

    size_t Caret() const { return caret_; }
    size_t SelectionStart() const { return caret_ < from_ ? caret_ : from_; }
    size_t SelectionEnd() const { return caret_ < from_ ? from_ : caret_; }

private:
    bool IsPressed(int32_t key);
    void Command(std::u16string& text, char16_t command, const Fits& fits);
    void Paste(std::u16string& text, const Fits& fits);
    void Erase(std::u16string& text, size_t from, size_t to);
    void EraseSelection(std::u16string& text) { Erase(text, SelectionStart(), SelectionEnd()); }

    size_t caret_ = 0, from_ = 0;  // the selection lies between them
    int32_t heldKey_ = 0;
    int64_t repeatsAt_ = 0;
};

}  // namespace tarnwick::host
