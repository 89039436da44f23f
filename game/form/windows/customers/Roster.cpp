/*
 * Turns characters into one flat list of numbers, in which city headings and customers share the
 * same kind of row, then walks a cursor through it and draws it. Make filters, sorts and puts the
 * headings in; MoveCursor and ChosenCharacter tell the two kinds apart with IsHeading. Nothing is
 * kept here between calls: the place is in the window's select_ and scrollValue_, which count
 * rows, so they fit only the list they were set for. Drawing is not free of effects, since
 * DrawCustomer marks the character as read.
 */
#include "game/form/windows/customers/Roster.h"

#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/AppDraw.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form::roster {

using data::Character;
using data::CityData;

namespace {

// A key for each character's id. Customers are sorted by their city, then by their place in its list.
std::vector<int64_t> SortKeys() {
    // With sort_ 5, the customer at place 3 of city 2 gets 2 * 10,000 + 3 * 100 + 5 = 20,305.
    // Cities stay apart only while a list has fewer than 100 places.
    constexpr int64_t kCityWeight = 10'000, kPlaceWeight = 100;
    std::vector<int64_t> keys(Character::data().Length());
    // The id is used as an index, so ids have to lie between 0 and the number of characters - 1.
    for (const Character& chara : Character::data())
        keys[chara.id_] = chara.sort_;
    for (const CityData& city : CityData::data())
        for (int32_t place = 0; place < city.charas_.Length(); place++)
            if (int64_t* key = EntryAt(keys, city.charas_[place]))
                *key += city.id_ * kCityWeight + place * kPlaceWeight;
    return keys;
}

}  // namespace

Ints Make(const std::vector<Character*>& characters, bool withHeadings) {
    std::vector<Character*> sorted = characters;
    std::erase_if(sorted, [](const Character* chara) { return !IsFound(*chara); });
    const std::vector<int64_t> keys = SortKeys();
    // Stable, so customers with equal keys keep the order in which they were passed.
    std::ranges::stable_sort(sorted, {}, [&](const Character* chara) { return keys[chara->id_]; });

    std::vector<int32_t> rows;
    // Empty at first and so unequal to every city, even to -1. That gives the first customer a
    // heading too.
    std::optional<int32_t> city;
    for (const Character* chara : sorted) {
        if (withHeadings && city != chara->city_)
            rows.push_back(chara->city_ == -1 ? kLocals : kFirstCity + chara->city_);
        city = chara->city_;
        rows.push_back(chara->id_);
    }
    return Ints::Of(rows);
}

Ints MakeFairCustomerList(bool withHeadings) {
    std::vector<Character*> invitable = Character::customers_;
    std::erase_if(invitable, [](const Character* chara) {
        return chara->Check(Character::FLAG_VFAMILY | Character::FLAG_MAYOR);
    });
    return Make(invitable, withHeadings);
}

// The cursor never stays on a heading. A customer always follows one, so a second step is enough.
void MoveCursor(SubForm& w, const Ints& rows) {
    const int32_t count = rows.Length();
    if (count == 0) return;
    const int32_t step = StepOf(Canvas::KEY_UP, Canvas::KEY_DOWN);
    // The cursor is on row 1 and row 0 has just left the view. As the cursor cannot go up to a
    // heading, the up key then only scrolls it back into sight.
    const auto hidesFirstRow = [&] { return w.select_ == 1 && w.scrollValue_ == 1; };
    if (step < 0 && hidesFirstRow()) {
        w.scrollValue_ = 0;
        return;
    }

    // The clamp comes first because the list may have become shorter. Adding count keeps the sum
    // from going negative: in 5 rows, up from row 0 gives (0 - 1 + 5) % 5 = 4.
    w.select_ = (std::clamp(w.select_, 0, count - 1) + step + count) % count;
    // While the player drags the scroll bar, the cursor moves along and may meet a heading. Then it goes on
    // to the next row that is in sight.
    const bool isLastInSight = w.select_ == w.scrollValue_ + kRows.rows - 1;
    if (IsHeading(rows[w.select_]))
        w.select_ = (w.select_ + (step != 0 ? step : isLastInSight ? -1 : 1) + count) % count;
    w.ScrollUpdate(count, kRows.rows);
    // Going down past the end wraps to the heading in row 0 and on to row 1. If row 1 is then the
    // top one, the heading is brought back as well.
    if (step > 0 && hidesFirstRow()) w.scrollValue_ = 0;
}

Character* ChosenCharacter(const SubForm& w, const Ints& rows) {
    const int32_t* row = Chosen(w, rows);
    return row && !IsHeading(*row) ? &Character::Get(*row) : nullptr;
}

void DrawHeading(Graphics& g, const WindowInfo& window, const Row& row, int32_t heading) {
    const int32_t left = window.Box.Left + 7, width = window.Box.Width() - 14;
    g.FillRect(left, row.y, width, kRows.height, Graphics::GetColorOfRGB(255, 255, 200));
    g.FillRect(left, row.y + kRows.height, width, 1, Graphics::GetColorOfRGB(153, 153, 153));
    g.SetColor(kHeadingBlue);
    if (heading == kLocals) return g.DrawString(u"地域住民", left + 13, row.y + 2);
    // Takes off what Make added. kLocals has to be dealt with before, since it stands for no city.
    const CityData& city = CityData::Get(heading - kFirstCity);
    R::Com::CityIcon()->Draw(g, left + 5, row.y + 1, city.icon_, -1);
    g.DrawText(city.name_, left + 23, row.y + 2, 66, Graphics::ANCHOR_DEFAULT);
}

void DrawCustomer(Graphics& g, const WindowInfo& window, const Row& row, Character& chara, int32_t color) {
    {
        float x = window.Box.Left + 18, ground = row.y + 14;
        const auto narrower = pushed::Scale(g, 0.85f, chara.group_.Length() > 0);
        const auto together = pushed::LocalCoordinates(g, x, ground);
        ui::AppDraw::DrawChara(g, x, ground, R::Body::BUSTUP, 0, chara);
    }
    g.SetColor(color);
    g.DrawText(travel::NameAtHome(chara), window.Box.Left + 31, row.y + 2, 73, Graphics::ANCHOR_DEFAULT);
    // Read before SetRead, so that the badge still appears in the paint that marks the character
    // as read.
    if (chara.new_) DrawNewBadge(g, window.Box.Left - 1, row.y - 3);
    chara.SetRead(true);
}

void DrawFans(Graphics& g, const Character& chara, int32_t x, int32_t y, int32_t width) {
    constexpr int32_t kFilling = 1, kStrip = 2;
    ui::GUtil::DrawNumImage(g, R::Com::NumLevel(), chara.repeater_, x - 3, y + 1, 0, kFromRight);
    R::Com::EstimationGague()->DrawHorizontalLayer(g, x, y + 1, width, kStrip, 0);
    // The filling keeps 2 pixels free at each end, so a gauge 40 wide has room for 36. With a
    // maximum below 1 it is drawn full.
    const int32_t max = chara.GetSatisfactionMax(), room = width - 4;
    const int32_t length =
        max < 1 ? room : velto::teskel::graph::Graph::Easing(0, room, max, chara.satisfaction_, 0);
    if (length > 0) R::Com::EstimationGague()->DrawRepeat(g, x + 2, y + 3, length, -1, kFilling);
}

}  // namespace tarnwick::form::roster
