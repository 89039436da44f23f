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
        int32_t Term = 0;     // what it takes, which is more each time; 0 for an event that asks nothing
    };
    TermValue GetTermValue() const;
    bool CheckOccurCondition() const;  // it may be drawn today
    void Choice();                     // it was: it begins, and picks its city and its facility model
    void Execute();                    // the television has told of it

protected:
    void OnNewGame() override {
        value_ = executeMonth_ = count_ = wait_ = 0;
        execute_ = false;
        facilityId_ = cityId_ = -1;
    }
};

}  // namespace tarnwick::data
