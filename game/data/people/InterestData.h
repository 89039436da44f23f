// How something in a visitor's day, a meal or the evening, changes what they would like to do next.
#pragma once

#include <map>

#include "game/data/Records.h"

namespace tarnwick::data {

class ChipModel;

class InterestData : public BaseDataOf<InterestData> {
public:
#define FIELDS "game/data/people/InterestData.def"
#include "game/data/Members.inc"

    static void OnLoadAll() {
        eventModels_.clear();
    }
    // The facility models that an event or a target stands for. Empty if it is one of Events.
    static const std::vector<ChipModel*>& GetModels(int32_t eventId);

private:
    static inline std::map<int32_t, std::vector<ChipModel*>> eventModels_;
};

}  // namespace tarnwick::data
