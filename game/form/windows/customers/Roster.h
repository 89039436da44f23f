// Lists of customers in the order of their cities, for the customer list and the invitation to a fair. A row
// is a character's id or a heading, on which the cursor never rests.
#pragma once

#include "game/form/windows/shared/Rows.h"

namespace tarnwick::form::roster {

constexpr int32_t kLocals = -1, kFirstCity = 1000;  // headings; to the second a city's id is added
constexpr bool IsHeading(int32_t row) {
    return row < 0 || row >= kFirstCity;
}

// Only characters whom the player has found.
Ints Make(const std::vector<data::Character*>& characters, bool withHeadings);
Ints MakeFairCustomerList(bool withHeadings);

void MoveCursor(SubForm& w, const Ints& rows);
data::Character* ChosenCharacter(const SubForm& w, const Ints& rows);  // null for none

// ---- Drawing

constexpr RowStyle kRows{.rows = SubForm::SHOW_CUSTOMER_H, .top = 9, .hidesFinger = true};

void DrawHeading(Graphics& g, const WindowInfo& window, const Row& row, int32_t heading);
// Face and name. From then on the character counts as seen by the player.
void DrawCustomer(Graphics& g, const WindowInfo& window, const Row& row, data::Character& chara,
                  int32_t color);
// The number of fans left of x, and right of it a gauge that is full when the next fan comes.
void DrawFans(Graphics& g, const data::Character& chara, int32_t x, int32_t y, int32_t width);

}  // namespace tarnwick::form::roster
