// A kind of item.
#pragma once

#include "game/data/Records.h"

namespace tarnwick::data {

class ItemData;

class CategoryData : public BaseDataOf<CategoryData> {
public:
#define FIELDS "game/data/items/CategoryData.def"
#include "game/data/Members.inc"

protected:
    void OnNewGame() override;
};

}  // namespace tarnwick::data
