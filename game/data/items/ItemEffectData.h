// What an item does to a facility model on which it is used. It has the id of its item.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class ChipModel;
class ItemData;

class ItemEffectData : public BaseDataOf<ItemEffectData> {
public:
#define FIELDS "game/data/items/ItemEffectData.def"
#include "game/data/Members.inc"

    // Each is null where the item has none.
    struct Effect {
        const ItemEffectData* Record = nullptr;
        Ints2 Rows;  // the entry of effect_ for the model
        Ints2 Specials;
    };
    static Effect GetEffect(const ChipModel& model, const ItemData& item);
    static Effect GetEffect(int32_t modelId, const ItemData& item);
};

}  // namespace tarnwick::data
