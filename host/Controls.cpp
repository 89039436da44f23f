/*
 * Draws boxes, labels, buttons and text fields and answers touches on them, without an object for
 * any control. The caller names the event with BeginEvent() and then calls its controls: on
 * Repaint they draw, on other events buttons and fields only look at the touches. What must last
 * between calls is one shared state, in which controls are known by name, so names have to differ.
 * Typing is taken in on Repaint by the field with the focus, and the caller has to keep the
 * returned text and pass it in next time. The state has no lock, so calls belong on one thread.
 */
#include "host/Controls.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "host/Application.h"
#include "host/Clock.h"
#include "host/Drawing.h"
#include "host/Input.h"
#include "host/Screen.h"

namespace tarnwick::host {
namespace {

constexpr Color kButton{0.22f, 0.23f, 0.27f, 1}, kPressed{0.32f, 0.36f, 0.46f, 1};
constexpr Color kField{0.05f, 0.05f, 0.06f, 1};
constexpr Color kFrame{0.4f, 0.42f, 0.48f, 1}, kFocused{0.95f, 0.75f, 0.3f, 1};
constexpr int64_t kBlinkTicks = Clock::kTicksPerSecond / 2;

// An empty name means that no control has the focus or is pressed; `finger` counts only while
// `pressed` has a name. The caret can lie beyond the text until Edit() brings it back.
struct {
    GuiEvent event = GuiEvent::Repaint;
    std::string focus;
    size_t caret = 0;  // in the text of the field that has the focus
    std::string pressed;
    int32_t finger = 0;  // that pressed it
} state;

bool IsRepaint() {
    return state.event == GuiEvent::Repaint;
}

bool Contains(const Rect& area, const Point& at) {
    // Touches count y from the bottom of the screen, areas from the top: on a screen 600 high, a
    // touch at 550 is 50 below the top. The right and lower edges don't belong to the area, so
    // controls side by side never share a touch.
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
            // Overwrites the name that a control asked earlier may have put here, which is how the
            // last one wins.
            state.pressed = name;
            state.finger = touch.finger;
        }
        const bool isOver = touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled;
        // Only the finger that pressed the control can release it. The press ends wherever that
        // finger goes up, but it is a click only inside the area and if the touch wasn't
        // cancelled.
        if (isOver && touch.finger == state.finger && state.pressed == name) {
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
    // The frame is what the smaller box leaves uncovered: a twentieth of the height, so 3 at a
    // height of 60, and at least 1.
    Controls::Box(Inside(at, std::max(std::round(at.height / 20), 1.0f)), color);
}

// ---- Writing

size_t LetterAfter(std::u16string_view text, size_t at) {
    // A letter can take more than one char16_t, so the caret may only move by whole letters. At
    // the end of the text this returns the end. `at` must not lie beyond it, or substr() throws.
    std::u16string_view rest = text.substr(at);
    if (!rest.empty()) Text::TakeLetter(rest);
    return text.size() - rest.size();
}

// Letters can only be taken off the front, so this walks from the start and keeps the last
// beginning before `at`. At 0 it returns 0, so a backspace there erases nothing.
size_t LetterBefore(std::u16string_view text, size_t at) {
    size_t letter = 0;
    for (size_t next = 0; next < at; next = LetterAfter(text, next))
        letter = next;
    return letter;
}

// The text with what was written in this frame.
std::u16string Edit(std::u16string text) {
    size_t& caret = state.caret;
    // Focus() sets a caret beyond any text, and the caller may pass in a shorter text than last
    // time.
    caret = std::min(caret, text.size());
    const auto erase = [&](size_t from, size_t to) {
        text.erase(from, to - from);
        caret = from;
    };
    const Input& input = Input::Current();
    for (const char16_t typed : input.Typed()) {
        // Backspace arrives among the typed characters and is handled in their order, so "ab" and
        // a backspace leave "a". Other control characters are dropped.
        if (typed == u'\b') erase(LetterBefore(text, caret), caret);
        if (typed >= u' ') text.insert(caret++, 1, typed);
    }
    // While an input method is at work, these keys are left to it, and the caret stays where the
    // composed text will go.
    if (Controls::IsComposing()) return text;
    if (input.KeyDown(key::Delete)) erase(caret, LetterAfter(text, caret));
    if (input.KeyDown(key::Left)) caret = LetterBefore(text, caret);
    if (input.KeyDown(key::Right)) caret = LetterAfter(text, caret);
    if (input.KeyDown(key::Home)) caret = 0;
    if (input.KeyDown(key::End)) caret = text.size();
    return text;
}

// What an input method still works on is shown where it will go, underlined. A text that is too long is moved
// so that the caret stays in sight.
void DrawWriting(const Rect& at, const std::u16string& text, const TextStyle& style) {
    const std::u16string before = text.substr(0, state.caret), &composed = Input::Current().Composition();
    const float start = Text::Measure(before, style).width, length = Text::Measure(composed, style).width;
    const float line = std::max(std::round(static_cast<float>(style.size) / 12), 1.0f);
    // Keeps room for the caret's own line: with 90 before the caret, 20 composed, a line of 1 and
    // a field 100 wide, the text moves by 11 and the caret ends exactly at the edge.
    const float moved = std::max(start + length + line - at.width, 0.0f);
    const float bottom = at.y + (at.height + static_cast<float>(style.size)) / 2;

    Drawing::Current().BeginGroup(at);
    // Within the group, places count from its corner; the boxes after EndGroup() have to add at.x
    // themselves.
    Drawing::Current().DrawLabel({-moved, 0, 1, at.height}, before + composed + text.substr(state.caret),
                                 style);
    Drawing::Current().EndGroup();
    // If the beginning of the composed text has moved out on the left, the underline starts at the
    // field's edge. With nothing composed its width is 0.
    const float underlined = std::max(start - moved, 0.0f);
    Controls::Box({at.x + underlined, bottom, start + length - moved - underlined, line}, style.color);
    // On for half a second and off for the next. In frame time the clock stands still between
    // frames, so the blinking is the same in each run.
    if (Clock::Ticks() / kBlinkTicks % 2 == 0) {
        Controls::Box(
            {at.x + start + length - moved, bottom - style.size, line, static_cast<float>(style.size)},
            style.color);
    }
}

}  // namespace

void Controls::BeginEvent(GuiEvent event) {
    state.event = event;
    if (event == GuiEvent::MouseDown) state.pressed.clear();  // a control that is gone may have kept it
}

void Controls::Box(const Rect& at, const Color& color) {
    if (!IsRepaint()) return;
    const float left = at.x, right = at.x + at.width;
    // Areas count from the top, vertices from the bottom: with a screen height of 600, a box at y
    // 20 with height 30 reaches from 580 down to 550.
    const float top = static_cast<float>(Screen::Height()) - at.y, bottom = top - at.height;
    // Without a depth test, what is drawn later covers what came before, which FramedBox() relies
    // on.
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
    // Two lines of size 20 in a height of 100 start 30 below the top. If the lines are higher than
    // the area, they stick out equally above and below.
    float y = centred ? at.y + (at.height - size * static_cast<float>(lines.size())) / 2 : at.y;
    for (const std::u16string_view line : lines) {
        const float x = centred ? at.x + (at.width - Text::Measure(line, style).width) / 2 : at.x;
        Drawing::Current().DrawLabel({x, y, 1, size}, line, style);
        y += size;
    }
}

// True only in the event in which the finger goes up on the button, never on Repaint. The pressed
// colour stays while the finger slides off, since the press lasts until it is lifted.
bool Controls::Button(std::string_view name, const Rect& at, std::u16string_view text,
                      const TextStyle& style) {
    if (!IsRepaint()) return IsClicked(name, at);
    FramedBox(name, at, state.pressed == name ? kPressed : kButton);
    Label(at, text, style, true);
    return false;
}

std::u16string Controls::TextField(std::string_view name, const Rect& at, const std::u16string& text,
                                   const TextStyle& style) {
    if (!IsRepaint()) {
        if (IsClicked(name, at)) Focus(name);
        return text;
    }
    FramedBox(name, at, kField);
    TextStyle centred = style;
    centred.align = TextStyle::Align::MiddleLeft;
    const Rect inside = Inside(at, std::round(at.height / 8));
    if (state.focus != name) {
        Drawing::Current().BeginGroup(inside);
        Drawing::Current().DrawLabel({0, 0, 1, inside.height}, text, centred);
        Drawing::Current().EndGroup();
        return text;
    }
    Input::Current().ExpectText(at);
    // Must come before DrawWriting(), which cuts the text at the caret and needs it to lie within.
    const std::u16string edited = Edit(text);
    DrawWriting(inside, edited, centred);
    return edited;
}

void Controls::Focus(std::string_view name) {
    // A tap on the field that already has the focus leaves the caret where it is.
    if (state.focus == name) return;
    state.focus = name;
    state.caret = std::u16string::npos;  // the end of any text
}

bool Controls::IsComposing() {
    return !Input::Current().Composition().empty();
}

}  // namespace tarnwick::host
