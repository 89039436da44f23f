// Something that happens in the world and is told on television: a boom, a festival, a power cut.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class GameEventData : public BaseDataOf<GameEventData> {
public:
#define FIELDS "game/data/story/GameEventData.def"
#include "game/data/Members.inc"

    bool IsGood() const;  // it raises something

    struct TermValue {
        int32_t Current = 0;  // how good the airport's facilities are at what the event is about
        int32_t Term = 0;     // how good they must be, which is more each time; 0 if nothing is needed
    };
    TermValue GetTermValue() const;
    bool CheckOccurCondition() const;  // whether it may be chosen today
    void Choice();   // it was chosen: it begins, and chooses its city and its facility model
    void Execute();  // when the television has told about it

protected:
    void OnNewGame() override {
        value_ = executeMonth_ = count_ = wait_ = 0;
        execute_ = false;
        facilityId_ = cityId_ = -1;
    }
};

}  // namespace tarnwick::data
