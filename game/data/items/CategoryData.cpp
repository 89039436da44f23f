/*
 * Gathers the items of a category by searching the item table.
 */
#include "game/data/items/CategoryData.h"

#include "game/data/items/ItemData.h"

namespace tarnwick::data {

void CategoryData::OnNewGame() {
    items_ = ItemData::InCategory(id_);
}

}  // namespace tarnwick::data
