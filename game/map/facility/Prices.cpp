// What a visit costs, and what it is worth. A better mood raises both, but the higher they are, the less it
// adds.
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/GoodsData.h"
#include "game/game/Parts.h"
#include "game/map/Building.h"

namespace tarnwick::map {

using data::ChipModel;
using data::HalvedAbove;

// Turns the model's charge and quality, the parts and the mood into the price and worth of a
// visit. The charge and its bonus are separate figures, while GetTotalQuality joins quality and
// bonus before the parts are applied. Percentages are cut to whole numbers: a charge of 250 raised
// by 15 percent becomes 287.
int32_t Building::GetCharge() const {
    const int32_t charge = Model().GetCharge();
    if (!parts_) return charge;
    if (Model().chargeType_ == ChipModel::ChargeTypes::Point)
        return charge + parts_->GetInspirationAdd() + charge * parts_->GetInspirationUp() / 100;
    return charge + charge * parts_->GetChargeUp() / 100;
}

int32_t Building::GetChargeBonus() const {
    const int32_t share = GetCharge() * GetEnviromentBonus() / 100;
    if (Model().chargeType_ != ChipModel::ChargeTypes::Money)
        return HalvedAbove(10, HalvedAbove(5, MoodGained() / 3)) + share;
    const int32_t coin = ModelId() == ChipModel::ID_SPOT ? 100 : 10;
    // Dividing and multiplying by the coin rounds down, so 257 becomes 250, or 200 at a spot.
    return (HalvedAbove(500, HalvedAbove(300, MoodGained() * 10)) + share) / coin * coin;
}

int32_t Building::GetQuality() const {
    return Model().GetQuality();
}

// For quality 50, mood 40 over 20 and an environment bonus of 30, the terms start from 10 and 15.
int32_t Building::GetQualityBonus(int32_t baseQuality, int32_t baseMood, int32_t mood, int32_t envBonus) {
    return HalvedAbove(baseQuality, (mood - baseMood) / 2) + baseQuality * envBonus / 100;
}

int32_t Building::GetQualityBonus() const {
    int32_t bonus = GetQualityBonus(GetQuality(), Model().mood_, GetMood(), GetEnviromentBonus());
    if (!goodsInfo_.IsNull()) {
        for (const Ints& row : goodsInfo_)
            bonus += row[GINFO_QUALITY];
    }
    // Such models have already counted their goods through goodsInfo_.
    if (Model().HasGoods()) return bonus;
    for (const data::GoodsData* goods : goods_) {
        if (goods) bonus += goods->quality_;
    }
    return bonus;
}

int32_t Building::GetTotalQuality() const {
    if (totalQualityCache_ != -1) return totalQualityCache_;
    const int32_t quality = GetQuality() + GetQualityBonus();
    // The percentage comes before the fixed part: 200 with 10 percent and 5 gives 225.
    return parts_ ? quality + quality * parts_->GetQualityUp() / 100 + parts_->GetQualityAdd() : quality;
}

int32_t Building::GetHealBonus() const {
    return Model().type_ == ChipModel::TYPE_BENCH ? HalvedAbove(10, 2 * MoodGained()) : 0;
}

}  // namespace tarnwick::map
