/*
 * Keeps the goods' id and their picture as single signed bytes, so an id above 127 wouldn't keep
 * its value.
 */
#include "game/map/human/Gadget.h"

#include "game/data/items/GoodsData.h"
#include "game/game/Fields.h"

namespace tarnwick::map::human {

Gadget::Gadget(const data::GoodsData* goods, int32_t item)
    : buildSet_(static_cast<int8_t>(goods ? goods->id_ : -1)), item_(static_cast<int8_t>(item)) {}

void Gadget::Describe(game::saved::Fields& fields) {
    fields(buildSet_, item_, cutlery_, case_);
}

}  // namespace tarnwick::map::human
