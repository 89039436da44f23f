/*
 * Looks up what an item does to a model, by way of the record that shares the item's id. Without a
 * record all parts of the result stay null.
 */
#include "game/data/items/ItemEffectData.h"

#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"

namespace tarnwick::data {

ItemEffectData::Effect ItemEffectData::GetEffect(const ChipModel& model, const ItemData& item) {
    return GetEffect(model.id_, item);
}

ItemEffectData::Effect ItemEffectData::GetEffect(int32_t modelId, const ItemData& item) {
    Effect effect;
    effect.Record = Find(item.id_);
    if (!effect.Record) return effect;
    // The model id stands in the first cell of an entry's first row, so an entry must not be
    // empty.
    for (const Ints2& rows : effect.Record->effect_)
        if (rows[0][0] == modelId) effect.Rows = rows;  // the last one that fits counts
    if (!effect.Record->specials_.IsNullOrEmpty()) effect.Specials = effect.Record->specials_;
    return effect;
}

}  // namespace tarnwick::data
