/*
 * Lays out a table with a row for each age and a column for each gender, and draws hearts for its
 * cells. DrawGrid paints headings and backgrounds, and hands each cell's zone and position to the
 * caller's function, which can use Draw to fill it.
 */
#include "game/form/windows/shared/Hearts.h"

#include "framework/util/VfUtil.h"
#include "game/data/people/Character.h"
#include "game/data/people/CustomerZone.h"
#include "game/form/windows/shared/Lines.h"

namespace tarnwick::form::hearts {

using data::Character;
using data::CustomerZone;

void DrawGrid(Graphics& g, const WindowInfo& window, int32_t top,
              const std::function<void(const Cell&)>& draw) {
    constexpr int32_t kPitch = 20, kMint = Graphics::GetColorOfRGB(220, 240, 230);
    const auto small = pushed::FontSize(g, kRowFont);
    const auto& rows = CustomerZone::GENDER_SEPARATE_LIST;
    const int32_t count = std::ssize(rows);
    for (int32_t row = 0; row < count; row++) {
        // All zones of a row share an age, so the first one names it. An age of -1 stands for
        // groups and has no entry in AGENAMES.
        const int32_t y = window.Box.Top + top + kPitch * row, age = CustomerZone::Get(rows[row][0]).age_;
        DrawFitted(g, age == -1 ? String(u"団体") : Character::AGENAMES.at(age), window.Box.Left + 20, y, 33,
                   kAround, kInk);
        for (int32_t gender = 0; gender < std::ssize(rows[row]); gender++) {
            const auto column = velto::framework::util::VfUtil::GetDivisionArea(
                window.Box.Left + 39, window.Box.Right - 10, 10, gender, Character::GENDER_END);
            if (row == 0) {
                // One strip serves all rows but the last, so it is painted in the first row,
                // before any cell that lies on it. With 6 rows it is 95 high and ends 5 above the
                // strip of the last row.
                g.FillRect(column.Left, y - 2, column.Width(), kPitch * count - 25, kMint);
                g.DrawString(Character::GENDERNAMES.at(gender), column.Center(), y - 18, kAround,
                             gender == Character::GENDER_MALE ? Graphics::BLUE : Graphics::RED);
            } else if (row == count - 1) {
                // The last row has its own strips, and only in the columns for which it has a
                // zone.
                g.FillRect(column.Left, y - 2, column.Width(), 15, kMint);
            }
            draw({rows[row][gender], column.Left, column.Right, y});
        }
    }
}

void Draw(Graphics& g, int32_t x, int32_t y, int32_t halves, int32_t basic) {
    constexpr int32_t kMostHalves = 10, kPitch = 14;
    for (int32_t half = 0; half < std::min(halves, kMostHalves); half++) {
        // Two halves share one position, so the integer division has to come before the
        // multiplication: halves 2 and 3 both stand at x + 14.
        const int32_t left = x + half / 2 * kPitch;
        if (half % 2 == 0) R::Com::Affinity()->Draw(g, left, y, kEmptyMark, -1);
        // With 5 halves of which 3 are basic, the frames are 2, 3, 2, 5 and 4. The second heart is
        // thus half usual and half bonus, and the third shows its left half on the empty mark.
        R::Com::Affinity()->Draw(g, left, y, (half < basic ? kBasicHalf : kBonusHalf) + half % 2, -1);
    }
}

}  // namespace tarnwick::form::hearts
