// What an item does to a facility model on which it is used. It has the id of its item.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class ItemEffectData : public BaseDataOf<ItemEffectData> {
public:
#define FIELDS "game/data/items/ItemEffectData.def"
#include "game/data/Members.inc"
};

}  // namespace tarnwick::data
