/*
 * Draws boxes, labels, buttons and text fields and answers touches on them, without an object for
 * each control: a control is a name that the caller passes in again at every event. The repaint
 * draws and applies typing, the other events go through the frame's touches. The controls share
 * one `state`: the current event, the focused name with its editor and scroll offset, and the name
 * and finger of the last press. BeginEvent must come before the controls are asked, since they
 * branch on its event. A field's text stays with the caller, who passes it in and takes the edited
 * one back.
 */
#include "host/input/Controls.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "host/Clock.h"
#include "host/drawing/Drawing.h"
#include "host/drawing/Screen.h"
#include "host/input/Input.h"

namespace tarnwick::host {
namespace {

constexpr Color kButton{0.22f, 0.23f, 0.27f, 1}, kPressed{0.32f, 0.36f, 0.46f, 1};
constexpr Color kField{0.05f, 0.05f, 0.06f, 1}, kSelected{0.25f, 0.35f, 0.6f, 1};
constexpr Color kFrame{0.4f, 0.42f, 0.48f, 1}, kFocused{0.95f, 0.75f, 0.3f, 1};
constexpr int64_t kBlinkTicks = Clock::kTicksPerSecond / 2;

struct {
    GuiEvent event = GuiEvent::Repaint;
    std::string focus;
    LineEditor editor;   // of the field that has the focus
    float scrolled = 0;  // how many pixels its text is moved to the left
    std::string pressed;
    int32_t finger = 0;  // that pressed it
} state;

bool IsRepaint() {
    return state.event == GuiEvent::Repaint;
}

bool Contains(const Rect& area, const Point& at) {
    // Touches count y from the bottom, areas from the top. On a screen 600 high, a touch at y 580
    // lies 10 pixels below the top edge of an area at y 10.
    const float x = at.x - area.x, y = static_cast<float>(Screen::Height()) - at.y - area.y;
    return x >= 0 && y >= 0 && x < area.width && y < area.height;
}

// Whether a finger that went down on this control went up on it now. Of controls that overlap, the one asked
// last takes the finger.
bool IsClicked(std::string_view name, const Rect& at) {
    bool clicked = false;
    for (const Touch& touch : Input::Current().Touches()) {
        const bool inside = Contains(at, touch.at);
        if (touch.phase == Touch::Phase::Began && inside) {
            state.pressed = name;
            state.finger = touch.finger;
        }
        if (touch.IsOver() && touch.finger == state.finger && state.pressed == name) {
            // The press ends wherever the finger goes up, but only an end inside is a click.
            // Clearing the name also keeps a later event of the same frame, which sees the same
            // touches, from answering again.
            state.pressed.clear();
            clicked = inside && touch.phase == Touch::Phase::Ended;
        }
    }
    return clicked;
}

Rect Inside(const Rect& area, float border) {
    return {area.x + border, area.y + border, area.width - 2 * border, area.height - 2 * border};
}

void FramedBox(std::string_view name, const Rect& at, const Color& color) {
    Controls::Box(at, state.focus == name ? kFocused : kFrame);
    // The frame is what the smaller box leaves uncovered: a twentieth of the height, so 3 pixels
    // at 60, and at least 1.
    Controls::Box(Inside(at, std::max(std::round(at.height / 20), 1.0f)), color);
}

// ---- Writing

// Letters reach below their line, so only the field's sides cut the text.
void DrawLine(const Rect& at, std::u16string_view text, TextStyle style, float scrolled) {
    style.align = TextStyle::Align::MiddleLeft;
    Drawing::Current().BeginGroup(at);
    Drawing::Current().DrawLabel({-scrolled, 0, 1, at.height}, text, style);
    Drawing::Current().EndGroup();
}

// How far the field has moved its text to the left, so that the caret is in sight.
float Scrolled(float before, float caret, float composed, float width, float whole) {
    // `least` just brings the end of the composed text into sight, `most` keeps the caret in sight
    // and leaves no gap at the right. With width 100, caret 150, composed 1 and whole 201 they are
    // 51 and 101: a shift of 0 becomes 51, one of 80 stays. Composed text wider than the field
    // would put `least` above `most`, which std::clamp doesn't allow, hence the inner min.
    const float least = caret + composed - width, most = std::min(caret, std::max(whole - width, 0.0f));
    return std::max(std::clamp(before, std::min(least, most), most), 0.0f);
}

// Gives the gap nearest to x. With two letters 10 wide and x at 14, the first is passed, 4 remain,
// and that is in the left half of the second, so the caret goes between them. Left of the text
// gives 0, right of it the text's end.
size_t LetterAt(std::u16string_view text, float x, const TextStyle& style) {
    std::u16string_view rest = text;
    while (!rest.empty()) {
        const size_t at = text.size() - rest.size();
        const float advance = Text::Advance(Text::TakeLetter(rest), style);
        if (x < advance / 2) return at;
        x -= advance;
    }
    return text.size();
}

// Where the text of a field can be seen.
Rect TextArea(const Rect& field) {
    const float border = std::round(field.height / 8);
    return {field.x + border, field.y, field.width - 2 * border, field.height};
}

// A finger places the caret where it goes down, and selects as far as it is moved.
void PointIntoText(std::string_view name, const Rect& at, std::u16string_view text, const TextStyle& style) {
    for (const Touch& touch : Input::Current().Touches()) {
        const bool begins = touch.phase == Touch::Phase::Began && Contains(at, touch.at);
        if (begins) {
            // Must come before the caret is placed, because a change of focus resets the editor
            // and the scroll offset.
            Controls::Focus(name);
            state.pressed = name;
            state.finger = touch.finger;
        }
        // Once down, the finger keeps the caret even when it leaves the field; other fingers don't
        // move it.
        if (state.pressed != name || state.finger != touch.finger) continue;
        state.editor.MoveCaret(LetterAt(text, touch.at.x - TextArea(at).x + state.scrolled, style), !begins);
    }
}

// Text that an input method hasn't finished yet is shown where it will go, underlined.
void DrawWriting(const Rect& at, const std::u16string& text, const TextStyle& style) {
    const auto widthOf = [&](std::u16string_view part) { return Text::Measure(part, style).width; };
    const LineEditor& editor = state.editor;
    const std::u16string before = text.substr(0, editor.Caret()), &composed = Input::Current().Composition();
    // The caret must lie within the text, or substr throws. TextField calls Edit first, which sees
    // to that.
    const std::u16string shown = before + composed + text.substr(editor.Caret());
    const auto size = static_cast<float>(style.size);
    const float line = std::max(std::round(size / 12), 1.0f), top = at.y + (at.height - size) / 2;
    const float start = widthOf(before), length = widthOf(composed);
    // The extra `line` is the caret's own width, so that it still has room behind the last letter.
    state.scrolled = Scrolled(state.scrolled, start, length + line, at.width, widthOf(shown) + line);

    // Fills a part of the line, as far as it can be seen, `height` high and `below` the line's top.
    const auto mark = [&](float from, float to, float below, float height, const Color& color) {
        // These boxes aren't drawn in the group that cuts the text, so they are cut here. A part
        // wholly out of sight shrinks to nothing and is skipped.
        const float left = std::clamp(from - state.scrolled, 0.0f, at.width);
        const float right = std::clamp(to - state.scrolled, 0.0f, at.width);
        if (left < right) Controls::Box({at.x + left, top + below, right - left, height}, color);
    };
    const float selected = widthOf(text.substr(0, editor.SelectionStart()));
    const float selectedEnd = widthOf(text.substr(0, editor.SelectionEnd()));
    // Drawn before the text so as to lie beneath it. The ends are measured without the composed
    // text and would be off while there is some.
    if (composed.empty()) mark(selected, selectedEnd, 0, size, kSelected);
    DrawLine(at, shown, style, state.scrolled);
    mark(start, start + length, size, line, style.color);
    // Shown in every even half second of the clock, hidden in the odd ones.
    if (Clock::Ticks() / kBlinkTicks % 2 == 0)
        mark(start + length, start + length + line, 0, size, style.color);
}

}  // namespace

void Controls::BeginEvent(GuiEvent event) {
    state.event = event;
    // A control that no longer exists may still count as pressed.
    if (event == GuiEvent::MouseDown) state.pressed.clear();
}

void Controls::Box(const Rect& at, const Color& color) {
    if (!IsRepaint()) return;
    const float left = at.x, right = at.x + at.width;
    // Vertices count y from the bottom: with a screen 600 high, a box at y 10 that is 40 high
    // reaches from 550 to 590.
    const float top = static_cast<float>(Screen::Height()) - at.y, bottom = top - at.height;
    Drawing::Current().Use({.state = {.depthTest = false}});
    Drawing::Current().Draw(Drawing::List::Quads, std::array<Vertex, 4>{{{left, bottom, 0, 0, 0, color},
                                                                         {right, bottom, 0, 0, 0, color},
                                                                         {right, top, 0, 0, 0, color},
                                                                         {left, top, 0, 0, 0, color}}});
}

void Controls::Label(const Rect& at, std::u16string_view text, const TextStyle& style, bool centred) {
    if (!IsRepaint()) return;
    const float size = static_cast<float>(style.size);
    const std::vector<std::u16string_view> lines = Text::Wrap(at.width, text, style);
    // Two lines of size 20 in a rectangle 100 high begin 30 below its top. Lines that don't fit
    // begin above it.
    float y = centred ? at.y + (at.height - size * static_cast<float>(lines.size())) / 2 : at.y;
    for (const std::u16string_view line : lines) {
        const float x = centred ? at.x + (at.width - Text::Measure(line, style).width) / 2 : at.x;
        Drawing::Current().DrawLabel({x, y, 1, size}, line, style);
        y += size;
    }
}

bool Controls::Button(std::string_view name, const Rect& at, std::u16string_view text,
                      const TextStyle& style) {
    // A click is answered only outside the repaint, which returns false even for a pressed button.
    if (!IsRepaint()) return IsClicked(name, at);
    FramedBox(name, at, state.pressed == name ? kPressed : kButton);
    Label(at, text, style, true);
    return false;
}

std::u16string Controls::TextField(std::string_view name, const Rect& at, const std::u16string& text,
                                   const TextStyle& style, const LineEditor::Fits& fits) {
    if (!IsRepaint()) {
        // Typing waits for the repaint: Typed() is the same in all events of a frame, so editing
        // in each would insert it repeatedly.
        PointIntoText(name, at, text, style);
        return text;
    }
    FramedBox(name, at, kField);
    if (!HasFocus(name)) {
        DrawLine(TextArea(at), text, style, 0);
        return text;
    }
    // Needed in every frame, as Input forgets the field in NextFrame and drops the composition if
    // none was named.
    Input::Current().ExpectText(at);
    const std::u16string edited = state.editor.Edit(text, fits);
    DrawWriting(TextArea(at), edited, style);
    return edited;
}

std::u16string Controls::LastWords(std::string_view name, const std::u16string& text,
                                   const LineEditor::Fits& fits) {
    if (!HasFocus(name)) return text;
    std::u16string written = state.editor.Edit(text, fits);
    // Edit leaves the composition alone, so it is typed here as if finished, at the caret and
    // under the same limit.
    state.editor.Type(written, Input::Current().Composition(), fits);
    return written;
}

void Controls::Focus(std::string_view name) {
    // Asking again for the focus it already has keeps caret, selection and scroll offset.
    if (state.focus == name) return;
    state.focus = name;
    state.editor.Begin();
    state.scrolled = 0;
}

bool Controls::HasFocus(std::string_view name) {
    return state.focus == name;
}

bool Controls::IsComposing() {
    return !Input::Current().Composition().empty();
}

}  // namespace tarnwick::host
