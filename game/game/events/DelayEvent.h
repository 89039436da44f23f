// A scripted event that waits for its hour, as a save holds it.
#pragma once

#include "game/game/GameRecord.h"

namespace tarnwick::game {

class DelayEvent : public GameRecord {
public:
    DelayEvent() = default;
    DelayEvent(int32_t delayId, int32_t line, int32_t wait, int32_t hour, int32_t rideChara,
               const String& args, const Array<int32_t>& argi);

    void Describe(saved::Fields& fields) override;

    int32_t delayId_ = -1;
    int32_t line_ = 0;
    int32_t wait_ = 0;
    int32_t hour_ = -1;
    int32_t rideChara_ = -1;
    String args_ = u"";
    Array<int32_t> argi_{0};
};

}  // namespace tarnwick::game
