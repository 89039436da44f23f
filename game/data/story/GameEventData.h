// Something that happens in the world and is told on television: a boom, a festival, a power cut.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class GameEventData : public BaseDataOf<GameEventData> {
public:
#define FIELDS "game/data/story/GameEventData.def"
#include "game/data/Members.inc"

protected:
    void OnNewGame() override {
        value_ = executeMonth_ = count_ = wait_ = 0;
        execute_ = false;
        facilityId_ = cityId_ = -1;
    }
};

}  // namespace tarnwick::data
