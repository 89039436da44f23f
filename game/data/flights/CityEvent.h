// What a tour meets in a city when the friendship with it passes a mark: a new customer, a request, a gift.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class CityEvent : public BaseDataOf<CityEvent> {
public:
#define FIELDS "game/data/flights/CityEvent.def"
#include "game/data/Members.inc"

protected:
    void OnNewGame() override {
        state_ = STATE_UNFINDED;
    }
};

}  // namespace tarnwick::data
