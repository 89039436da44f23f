// A piece of the airport that is bought and placed as a whole: the runway.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::velto::teskel::ui {
class Image;
}

namespace tarnwick::data {

class ChipArea : public BaseDataOf<ChipArea> {
public:
#define FIELDS "game/data/facilities/ChipArea.def"
#include "game/data/Members.inc"

protected:
    void OnNewGame() override {
        builded_ = false;
        number_ = 0;
        state_ = Check(FLAG_INIT) ? STATE_FINDED : STATE_UNFINDED;
        if (Check(FLAG_INIT)) new_ = false;
    }
};

}  // namespace tarnwick::data
