#include "game/data/items/PartsData.h"

#include <algorithm>

#include "game/data/facilities/ChipModel.h"

namespace tarnwick::data {

bool PartsData::CheckEquip(const ChipModel& model) const {
    return Holds(facilities_, model.id_);
}

std::vector<ChipModel*> PartsData::GetEquipModels() const {
    std::vector<ChipModel*> models = ChipModel::data().Where([this](const ChipModel& model) {
        return model.state_ == ChipModel::STATE_FINDED && CheckEquip(model);
    });
    std::ranges::stable_sort(models, {}, &ChipModel::sort_);
    return models;
}

}  // namespace tarnwick::data
