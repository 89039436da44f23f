/*
 * Edits a text that the caller owns, keeping the caret, the selection's other end and the key
 * repeat between frames. Edit first pulls both ends into the text, then passes the frame's typed
 * text to Type, which hands control characters to Command, and last applies the arrows, Home, End
 * and Delete. Paste goes back through Type, so copied letters meet the same limit. Positions are
 * indices of UTF-16 units, moved by whole letters.
 */
#include "host/input/LineEditor.h"

#include <algorithm>

#include "host/Clock.h"
#include "host/drawing/Text.h"
#include "host/input/Clipboard.h"
#include "host/input/Input.h"

namespace tarnwick::host {
namespace {

constexpr int64_t kBeforeRepeat = Clock::kTicksPerSecond * 2 / 5,
                  kBetweenRepeats = Clock::kTicksPerSecond / 30;

size_t LetterAfter(std::u16string_view text, size_t at) {
    std::u16string_view rest = text.substr(at);
    if (!rest.empty()) Text::TakeLetter(rest);
    return text.size() - rest.size();
}

// Letters can only be taken forwards, so this walks from the start. With letters of 1, 2 and 1
// units, 3 leads back to 1. At 0 it stays 0, so Backspace there erases nothing.
size_t LetterBefore(std::u16string_view text, size_t at) {
    size_t letter = 0;
    for (size_t next = 0; next < at; next = LetterAfter(text, next))
        letter = next;
    return letter;
}

bool IsHeld(int32_t left, int32_t right) {
    return Input::Current().Key(left) || Input::Current().Key(right);
}

}  // namespace

void LineEditor::Begin() {
    // Beyond the end of any text; the next Edit brings both down to its size, which puts the caret
    // at the end.
    caret_ = from_ = std::u16string::npos;
}

void LineEditor::MoveCaret(size_t to, bool selects) {
    caret_ = to;
    if (!selects) from_ = to;
}

std::u16string LineEditor::Edit(std::u16string text, const Fits& fits) {
    const Input& input = Input::Current();
    // The caller may pass a shorter text than last time, and insert and substr throw on a position
    // past the end.
    caret_ = std::min(caret_, text.size());
    from_ = std::min(from_, text.size());
    Type(text, input.Typed(), fits);
    if (!input.Composition().empty()) return text;  // keys are the input method's

    const bool selects = IsHeld(key::LeftShift, key::RightShift), hasSelection = caret_ != from_;
    const auto move = [&](size_t to, size_t pastSelection) {
        // Without Shift an arrow only drops the selection: with 2 to 5 selected, Left goes to 2
        // and Right to 5.
        MoveCaret(hasSelection && !selects ? pastSelection : to, selects);
    };
    if (IsPressed(key::Left)) move(LetterBefore(text, caret_), SelectionStart());
    if (IsPressed(key::Right)) move(LetterAfter(text, caret_), SelectionEnd());
    if (input.KeyDown(key::Home)) MoveCaret(0, selects);
    if (input.KeyDown(key::End)) MoveCaret(text.size(), selects);
    if (!IsPressed(key::Delete)) return text;
    hasSelection ? EraseSelection(text) : Erase(text, caret_, LetterAfter(text, caret_));
    return text;
}

// Whether a key that moves or deletes acts in this frame: when it goes down, and again and again while it is
// held, as long as no other such key is pressed.
bool LineEditor::IsPressed(int32_t key) {
    const int64_t now = Clock::Ticks();
    if (Input::Current().KeyDown(key)) {
        // The key pressed last takes over the repeat; an earlier one that is still held stops
        // repeating.
        heldKey_ = key;
        repeatsAt_ = now + kBeforeRepeat;
        return true;
    }
    if (!Input::Current().Key(key) || key != heldKey_ || now < repeatsAt_) return false;
    // Counted from now, so a slow frame brings one repeat and no burst to catch up.
    repeatsAt_ = now + kBetweenRepeats;
    return true;
}

void LineEditor::Type(std::u16string& text, std::u16string_view typed, const Fits& fits) {
    while (!typed.empty()) {
        const std::u16string_view letter = typed.substr(0, LetterAfter(typed, 0));
        typed.remove_prefix(letter.size());
        if (letter[0] < u' ') {
            Command(text, letter[0], fits);
            continue;
        }
        EraseSelection(text);
        const std::u16string longer = std::u16string(text).insert(caret_, letter);
        if (fits && !fits(longer)) {
            // Skips to the next control character, which may make room. With room for three
            // letters, "abcde" followed by Backspace and "f" gives "abf".
            const auto next = std::ranges::find_if(typed, [](char16_t unit) { return unit < u' '; });
            typed.remove_prefix(static_cast<size_t>(next - typed.begin()));  // the rest has no room either
            continue;
        }
        text = longer;
        // The caret moves first and the other end follows it, so nothing is selected after typing.
        from_ = caret_ += letter.size();
    }
}

void LineEditor::Command(std::u16string& text, char16_t command, const Fits& fits) {
    const bool hasSelection = caret_ != from_;
    switch (command) {
        case u'\b':
            return hasSelection ? EraseSelection(text) : Erase(text, LetterBefore(text, caret_), caret_);
        case Input::Controlled(u'a'):
            from_ = 0;
            caret_ = text.size();
            return;
        case Input::Controlled(u'c'):
        case Input::Controlled(u'x'):
            // Without a selection the clipboard keeps what it has.
            if (!hasSelection) return;
            Clipboard::Current().Write(text.substr(SelectionStart(), SelectionEnd() - SelectionStart()));
            if (command == Input::Controlled(u'x')) EraseSelection(text);
            return;
        case Input::Controlled(u'v'):
            return Paste(text, fits);
        default:
            return;
    }
}

// Control characters at the end are dropped, because a copied line brings its line feed along. Line feeds and
// tabs inside the text become blanks.
void LineEditor::Paste(std::u16string& text, const Fits& fits) {
    const auto isControl = [](char16_t unit) { return unit < u' ' || (unit >= 0x7F && unit < 0xA0); };
    std::u16string copied = Clipboard::Current().Read();
    while (!copied.empty() && isControl(copied.back()))
        copied.pop_back();
    // Removed before the blanks are put in, so that a line break of \r\n becomes one blank and not
    // two.
    std::erase(copied, u'\r');
    // Type would carry out control characters as commands; a copied \b would erase a letter.
    std::ranges::replace_if(copied, isControl, u' ');
    Type(text, copied, fits);
}

void LineEditor::Erase(std::u16string& text, size_t from, size_t to) {
    text.erase(from, to - from);
    caret_ = from_ = from;
}

}  // namespace tarnwick::host
