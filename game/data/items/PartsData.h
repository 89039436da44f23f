// A kind of part with which a facility can be fitted.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class ChipModel;

class PartsData : public BaseDataOf<PartsData> {
public:
#define FIELDS "game/data/items/PartsData.def"
#include "game/data/Members.inc"

    void ChangeState(int32_t state) {
        EnterState(*this, state);
    }
    bool CheckEquip(const ChipModel& model) const;
    std::vector<ChipModel*> GetEquipModels()
        const;  // that it fits and the player has found, as lists show them

protected:
    void OnNewGame() override {
        state_ = STATE_UNFINDED;
        if (Check(FLAG_INIT_SALE)) sales_ = true;
    }
};

}  // namespace tarnwick::data
