// The pages that tell how to play.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class ManualData : public BaseDataOf<ManualData> {
public:
#define FIELDS "game/data/story/ManualData.def"
#include "game/data/Members.inc"
};

}  // namespace tarnwick::data
