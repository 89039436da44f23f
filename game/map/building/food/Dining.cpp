/*
 * Draws the meal on the counter and leaves the four seats to Tables, with the first table at node
 * group 2.
 */
#include "game/map/building/food/Dining.h"

#include "game/R.h"
#include "game/game/Fields.h"

namespace tarnwick::map::building {

void Dining::Reset() {
    Tables::Reset();
    cookDish_ = -1;
}

void Dining::Render(Graphics& g, VfMapChip&, const Point& pos, int32_t) {
    if (cookDish_ != -1) {
        const PointF counter = pos + Point(26, -22, 5);
        SetDepth(g, counter);
        // On the counter a meal gets a plate whatever its goods say; at the seats, DrawPlate asks
        // plate_.
        R::Gadget::Plate()->Draw(g, counter.X, counter.Y - counter.H);
        DrawFood(g, counter, cookDish_, Dish::kFull);
    }
    DrawTablesForTwo(g, kFirstTable);
}

void Dining::Describe(Fields& fields) {
    GoodsOrNone(fields, cookDish_);
    Tables::Describe(fields);
}

}  // namespace tarnwick::map::building
