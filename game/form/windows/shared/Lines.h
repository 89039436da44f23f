// The small things that stand in many windows beside their rows: texts, marks, words over somebody's head,
// buttons.
#pragma once

#include "base/teskel/ui/text/Balloon.h"
#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

using velto::teskel::ui::Balloon;

// ---- Texts

// In the blue of headings.
inline void DrawCaption(Graphics& g, const String& text, float x, float y, int32_t anchor = kFromLeft) {
    g.DrawString(text, x, y, anchor, kHeadingBlue);
}
// If the text is wider than `width`, it is drawn smaller; x is where the anchor says. Doesn't change the
// colour of the context.
void DrawFitted(Graphics& g, const String& text, float x, float y, float width, int32_t anchor,
                int32_t color);
// In the middle of the line below the box.
void DrawFootnote(Graphics& g, const WindowInfo& window, const String& text, int32_t color = kHeadingBlue);
// Wrapped, and made smaller until it fits.
void DrawExplanation(Graphics& g, const String& text, float x, float y, float width, float height,
                     int32_t anchor = kCentred);
String Pieces(int64_t count);  // "3個"

// A balloon with a text, at this height above somebody's feet.
void Say(Graphics& g, int32_t x, int32_t y, int32_t height, const String& text,
         int32_t color = Balloon::COLOR_BLUE);

// ---- Marks

// Across the box.
void DrawRule(Graphics& g, const WindowInfo& window, int32_t y, int32_t inset = 2,
              int32_t color = Window::BorderColor());
// A blinking mark in the window's lower right corner, which asks the player to press a key.
void DrawPushMark(Graphics& g, const WindowInfo& window, int32_t aboveEdge = 5);
// Two arrows that end at `right`, for a row that leads to another window.
void DrawOnwardArrows(Graphics& g, int32_t right, int32_t y);
void DrawCard(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height);  // with round corners
void DrawNewBadge(Graphics& g, float x, float y);

// ---- Buttons

// Two commands side by side under the box, at this distance from its sides. In select_ they are 0 and 1.
void DrawTwoCommands(const SubForm& w, const WindowInfo& window, int32_t inset, const String& first,
                     const String& second);

}  // namespace tarnwick::form
