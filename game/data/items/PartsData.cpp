/*
 * Answers which facility models a part fits, by looking for the model's id in the part's own list.
 */
#include "game/data/items/PartsData.h"

#include <algorithm>

#include "game/data/facilities/ChipModel.h"

namespace tarnwick::data {

bool PartsData::CheckEquip(const ChipModel& model) const {
    return Holds(facilities_, model.id_);
}

std::vector<ChipModel*> PartsData::GetEquipModels() const {
    std::vector<ChipModel*> models = ChipModel::data().Where(
        [this](const ChipModel& model) { return IsFound(model) && CheckEquip(model); });
    // Models with the same sort_ keep the order of the model data.
    std::ranges::stable_sort(models, {}, &ChipModel::sort_);
    return models;
}

}  // namespace tarnwick::data
