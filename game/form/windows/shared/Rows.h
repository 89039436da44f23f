// The rows of a scrolled list: which are in sight, the band behind the chosen one, their touch areas and the
// finger. A window says how its list is laid out and draws only what stands in a row.
//
//     constexpr RowStyle kRows{.rows = SubForm::SHOW_CITY_H, .top = 7};
//     DrawRows(w, g, window, kRows, cities.Length(), [&](const Row& row) {
//         g.DrawString(NameOf(cities[row.index]), window.Box.Left + 10, row.y + 2);
//     });
//
//     w.ScrollControl(cities.Length(), kRows.rows);                      in the update
//     if (const auto* city = Chosen(w, cities); city && Selects()) …
#pragma once

#include <functional>
#include <optional>

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form {

struct RowStyle {
    int32_t rows;  // in sight
    int32_t top;   // of the first band, below the top of the window's box
    int32_t step = 18;
    int32_t left = 9, right = 9;  // between the band and the sides of the box
    int32_t height = 14;
    bool takesTwoTaps = false;    // the first tap only moves the cursor, the second chooses
    std::optional<int32_t> band;  // a colour of its own, on which the text stays dark
    bool keepsInk = false;        // the text keeps its colour on the usual band, too
    bool hidesFinger = false;     // while another window lies over this one
};

constexpr int32_t kPaleBand = Graphics::GetColorOfRGB(200, 200, 255);

struct Row {
    int32_t index;  // in the list
    int32_t y;      // the top of its band
    bool isChosen;
    int32_t ink;  // the colour of its text
};

// With its scroll bar. `draw` begins with the row's ink set.
void DrawRows(const SubForm& w, Graphics& g, const WindowInfo& window, const RowStyle& style, int32_t count,
              const std::function<void(const Row&)>& draw);

// ---- Its steps, for lists with headings, without a cursor, or in one of two panes

std::vector<Row> RowsInSight(const SubForm& w, const WindowInfo& window, const RowStyle& style,
                             int32_t count);
// Draws the band if the row is chosen, adds its touch area and sets the ink. If there is an `option`, it
// replaces the one of the style.
void BeginRow(Graphics& g, const WindowInfo& window, const RowStyle& style, const Row& row,
              WindowInfo::Option option = nullptr);
void DrawFinger(const SubForm& w, Graphics& g, const WindowInfo& window, const RowStyle& style,
                const Row& row);
// In a list without a cursor, the up and down keys scroll it.
void ScrollWithArrows(SubForm& w, int32_t count, int32_t rows);

// ---- A touch may have set an index that lies outside the list, if the list has become shorter since the
// paint

// Null if the index lies outside the list.
template <class List>
auto* EntryAt(List& list, int32_t index) {
    const bool isInside = index >= 0 && index < list.end() - list.begin();
    return isInside ? &*(list.begin() + index) : nullptr;
}

template <class List>
auto* Chosen(const SubForm& w, List& list) {
    return EntryAt(list, w.select_);
}

// ---- For lists where one press spends something. When somebody speaks over such a list, no row stays chosen
// until the player moves. Otherwise the key press that closes the talk could also buy what is in the row.

// Sets select_ to its complement. That is outside every list, and from there the down key goes back to the
// row.
void LeaveRow(SubForm& w);
void SpeakOver(SubForm& w, int32_t event);
void SpeakOverOnce(SubForm& w, int32_t event);

}  // namespace tarnwick::form
