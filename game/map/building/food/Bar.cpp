/*
 * Draws the drink that Tables shows for each stool and saves what the keeper is mixing along with
 * the tables.
 */
#include "game/map/building/food/Bar.h"

#include "game/game/Fields.h"
#include "game/map/Building.h"

namespace tarnwick::map::building {

void Bar::Reset() {
    Tables::Reset();
    cookTarget_ = cookDish_ = -1;
}

void Bar::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    for (int32_t seat = 0; seat < goods_.Length(); seat++) {
        const Dish* drink = Shown(seat);
        if (!drink) continue;
        const Point at = Facility().GetUsagePosition(0, seat) + Point(6, -3, 5);
        SetDepth(g, at);
        DrawFood(g, at, drink->Goods, drink->Frame);
    }
}

void Bar::Describe(Fields& fields) {
    constexpr int32_t kOrdersVersion = 12, kBytesBefore = 6 * sizeof(int32_t);
    IndexOrNone(fields, cookTarget_, goods_.Length());
    // An older record has 24 bytes here in place of the dish and the tables. They must be skipped,
    // or whatever is read next would start at the wrong byte.
    if (!fields.Since(kOrdersVersion)) return fields.Skip(kBytesBefore);
    GoodsOrNone(fields, cookDish_);
    Tables::Describe(fields);
}

}  // namespace tarnwick::map::building
