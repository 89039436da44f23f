// Facilities whose visitors are happier, or less happy, when they stand near each other. The player finds out
// about these by building.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class CombinationData : public BaseDataOf<CombinationData> {
public:
#define FIELDS "game/data/facilities/CombinationData.def"
#include "game/data/Members.inc"

    void ChangeState(int32_t state) {
        if (state_ == STATE_UNFINDED && state == STATE_FINDED && !Check(FLAG_INIT_FIND)) new_ = true;
        state_ = state;
    }

    bool IsGood() const;  // all zones together lose nothing by it
    String GetFacilityName() const {
        return GetFacilityName(facilities_);
    }
    static String GetFacilityName(const Ints& facilities);  // the first one's name is used for all
    String GetEffectRange() const;                          // which side gains

protected:
    void OnNewGame() override {
        state_ = Check(FLAG_INIT_FIND) ? STATE_FINDED : STATE_UNFINDED;
    }
};

}  // namespace tarnwick::data
