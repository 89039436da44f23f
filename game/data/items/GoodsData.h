// A dish or an article that facilities sell. The more of it is sold, the better it gets.
#pragma once

#include <array>

#include "game/data/Records.h"

namespace tarnwick::data {

class ChipModel;

class GoodsData : public BaseDataOf<GoodsData> {
public:
#define FIELDS "game/data/items/GoodsData.def"
#include "game/data/Members.inc"

    static inline const std::array<String, DISHCATE_END> DISHCATENAMES{u"料理", u"ｽｰﾌﾟ", u"飲物", u"ｽｲｰﾂ"};
    static constexpr std::array NEXT_LEVEL_EXP{30, 80, 150, 300};  // to leave each level
    static constexpr int32_t kModel = 0, kImage = 1, kFit = 2;     // in a row of facilities_

    void ChangeState(int32_t state);
    void Acquire(const ChipModel* seller);  // which may have a full menu now; null for none

    // ---- As this model sells it; -1 if it doesn't. Without a model: as the first one in the table does,
    // with a fit of 100.

    int32_t GetImage(const ChipModel* model) const;
    int32_t GetBuildAffinity(const ChipModel* model) const;  // percent
    // At the present level. With `bonus`, its percentage is added.
    int32_t GetQuality(const ChipModel* model, bool bonus = true) const;
    int32_t GetCharge(const ChipModel* model, bool bonus = true) const;

    int32_t GetGoodsAffinity(const GoodsData& goods) const;  // -1 if they have nothing to do with each other
    static int32_t GetCompatiIcon(int32_t value);            // the mark for a percentage; -1 for 100

    int32_t GetNextLevelExp() const;  // -1 at the last level
    void LevelUp();

protected:
    void OnNewGame() override;
};

}  // namespace tarnwick::data
