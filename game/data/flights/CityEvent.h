// What a tour meets in a city when the friendship with it passes a mark: a new customer, a request, a gift.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class Character;

class CityEvent : public BaseDataOf<CityEvent> {
public:
#define FIELDS "game/data/flights/CityEvent.def"
#include "game/data/Members.inc"

    void ChangeState(int32_t state) {
        state_ = state;
    }
    Character* GetCharacter() const;  // whom the tour meets; null for nobody

protected:
    void OnNewGame() override {
        state_ = STATE_UNFINDED;
    }
};

}  // namespace tarnwick::data
