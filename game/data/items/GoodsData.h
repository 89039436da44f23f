// A dish or an article that facilities sell. It gets better by being sold.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::data {

class GoodsData : public BaseDataOf<GoodsData> {
public:
#define FIELDS "game/data/items/GoodsData.def"
#include "game/data/Members.inc"

    static inline const std::array<String, DISHCATE_END> DISHCATENAMES{u"料理", u"ｽｰﾌﾟ", u"飲物", u"ｽｲｰﾂ"};
    static constexpr std::array NEXT_LEVEL_EXP{30, 80, 150, 300};  // to leave each level
    static constexpr int32_t kModel = 0, kImage = 1, kFit = 2;     // in a row of facilities_

protected:
    void OnNewGame() override;
};

}  // namespace tarnwick::data
