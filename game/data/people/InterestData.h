// How something in a visitor's day, a meal or the evening, changes what they would like to do next.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class InterestData : public BaseDataOf<InterestData> {
public:
#define FIELDS "game/data/people/InterestData.def"
#include "game/data/Members.inc"
};

}  // namespace tarnwick::data
