// A tab of the build window.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class BuildCategoryData : public BaseDataOf<BuildCategoryData> {
public:
#define FIELDS "game/data/facilities/BuildCategoryData.def"
#include "game/data/Members.inc"
};

}  // namespace tarnwick::data
