// A kind of part with which a facility can be fitted.
#pragma once

#include <algorithm>

#include "game/data/Records.h"
#include "game/data/facilities/ChipModel.h"

namespace tarnwick::data {

class PartsData : public BaseDataOf<PartsData> {
public:
#define FIELDS "game/data/items/PartsData.def"
#include "game/data/Members.inc"

    bool CheckEquip(const ChipModel& model) const {
        return std::ranges::count(facilities_, model.id_) > 0;
    }

protected:
    void OnNewGame() override {
        state_ = STATE_UNFINDED;
        if (Check(FLAG_INIT_SALE)) sales_ = true;
    }
};

}  // namespace tarnwick::data
