/*
 * Prepares facility models for play and works out the values the rest of the game asks them for.
 * Loading first tidies each row, then sorts the whole table into static lists shared by all
 * models. A new game resets what the last one left behind, ties designs and outdoor models to
 * their partners by pointer, and derives each model's combinations, goods and parts from the other
 * tables. The getters further down change nothing: they join the table's values with what items
 * have added since.
 */
#include "game/data/facilities/ChipModel.h"

#include <algorithm>
#include <functional>

#include "framework/map/Grid.h"
#include "game/Macro.h"
#include "game/data/Rules.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using form::Macro;
using velto::framework::map::At;

// ---- Loading

void ChipModel::OnLoad(DataPointer&) {
    // Only an interval of at least 1 reaches the remainder in the other branch, so it never
    // divides by 0.
    if (animationInterval_ < 1) {
        animationInterval_ = 1;
    } else if (useTime_ > 1) {
        useTime_ += useTime_ % animationInterval_ - 1;
    }
    frame_ = std::max(frame_, 0);
    // Lets the mood getters skip the seasons for a model whose bonuses are all normal.
    isSeasonMood_ =
        std::ranges::any_of(seasonBonus_, [](int32_t bonus) { return bonus != SEASONBONUS_NORMAL; });
}

// Runs on the complete table, since each list is a filter over all records. The indoor and outdoor
// lists split the visited models between them without overlap.
void ChipModel::OnLoadAll() {
    autoSales_ = data().Where([](const ChipModel& model) { return HasLines(model.saleTerms_); });
    gardens_ = data().With(FLAG_GARDEN);
    allRangeMoods_ =
        data().Where([](const ChipModel& model) { return model.Check(FLAG_GARDEN) && model.moodAllRange_; });
    inVisitBuilds_ = data().Where(std::mem_fn(&ChipModel::CheckInVisit));
    outVisitBuilds_ = data().Where(std::mem_fn(&ChipModel::CheckOutVisit));
    visitBuilds_ = data().With(FLAG_VISIT);
    roadCheckBuilds_ = data().With(FLAG_ROAD_CHECK);
    guestRooms_ = data().Where([](const ChipModel& model) { return model.type_ == TYPE_GUEST_ROOM; });
}

// ---- A new game

void ChipModel::OnNewGame() {
    if (Check(FLAG_INIT)) state_ = STATE_FINDED;
    // A copy, because the scaling below and later changes must not reach the table's own values,
    // from which the next game starts again.
    customerZoneAffinity_ = firstAffinity_.Clone();
    for (int32_t& affinity : customerZoneAffinity_)
        affinity *= AFFINITY_UNIT;
    // An entry of 137 names model 37. Smaller entries than kFirstDesign are no designs and are
    // skipped. From here on Group() of the design leads to this model.
    for (const int32_t design : designs_)
        if (design >= kFirstDesign) Get(design - kFirstDesign).designGroup_ = this;
    // The link back makes CheckIndoorAndOutdoor() true for both models of the pair.
    if (outdoorModelId_ != -1) Get(outdoorModelId_).realModel_ = this;
    BeginShopAndStock();

    chargeUp_ = qualityUp_ = moodUp_ = satisfactUpCount_ = 0;
    itemUseNum_.clear();
    // -1 asks for a range that follows from the footprint: a model of 2 by 3 cells gets 5.
    if (moodRange_ == -1) moodRange_ = sizeWidth_ + sizeHeight_;
    ListCombinations();
    ListGoods();
    equipableParts_ =
        PartsData::data().Where([this](const PartsData& part) { return part.CheckEquip(*this); });
}

void ChipModel::BeginShopAndStock() {
    raiseUp_ = saleNum_ = buyNum_ = takeNum_ = 0;
    number_ = 1;
    saleNew_ = true;
    acquired_ = false;
    builded_ = !Check(FLAG_BUILDING);
    // A model without sale terms can be in the shop from the start. The flags are set after
    // SetSaleNum() so that these values are the ones that stay.
    if (!HasLines(saleTerms_) && saleNumFirst_ >= 0) {
        SetSaleNum(saleNumFirst_, false);
        acquired_ = saleNumFirst_ > 0;
        saleNew_ = false;
    }
    stocks_.clear();
    // Pieces are numbered from 1, so a first stock of two gets the numbers 1 and 2.
    for (int32_t i = 0; i < firstHaveNum_; i++) {
        PushStock(number_++, 0, u"");
        acquired_ = true;
        new_ = saleNew_ = false;
    }
}

// Say combination 7 has facility 3 inside and 5 and 9 around it. Model 3 then gets the partner row
// 7, 5, 9, and model 5 gets 7, 3. The places hold the combination with 0 for inside or 1 for
// around, once for each time the model is named.
void ChipModel::ListCombinations() {
    std::vector<Ints> places, partners;
    for (const CombinationData& combination : CombinationData::data()) {
        const auto inside = std::ranges::count(combination.facilities_, id_);
        const auto around = std::ranges::count(combination.aroundFacility_, id_);
        for (int32_t i = 0; i < inside; i++)
            places.push_back(Ints::Of({combination.id_, 0}));
        for (int32_t i = 0; i < around && combination.Check(CombinationData::FLAG_MUTUAL); i++)
            places.push_back(Ints::Of({combination.id_, 1}));
        if (inside + around == 0) continue;

        // A model named on both sides is treated as an inside one here.
        const Ints& others = inside > 0 ? combination.aroundFacility_ : combination.facilities_;
        const Ints& entry = partners.emplace_back(1 + others.Length());
        entry[0] = combination.id_;
        std::ranges::copy(others, entry.begin() + 1);
    }
    if (Check(FLAG_VISIT)) combinations_ = Ints2::Of(places);
    combinations2_ = Ints2::Of(partners);
}

void ChipModel::ListGoods() {
    std::vector<int32_t> sold;
    for (const GoodsData& goods : GoodsData::data()) {
        for (const Ints& seller : goods.facilities_) {
            if (seller[GoodsData::kModel] == id_ && seller[GoodsData::kImage] != -1 &&
                seller[GoodsData::kFit] >= 1)
                sold.push_back(goods.id_);
        }
    }
    goods_ = Ints::Of(sold);
    // Runs parallel to goods_, index by index, so it has to be made anew whenever that list
    // changes.
    goodsFind_ = Bools(goods_.Length());
    goodsSlotNum_ = goodsSlotNumInit_;
    bestGoodsQuality_ = 0;
    goodsLog_.clear();
}

// ---- What it is and what it is worth

const String& ChipModel::Explain() const {
    return Group().explain_.IsNullOrEmpty() ? explain_ : Group().explain_;
}

bool ChipModel::CheckRouteGroup(int32_t groupNo) const {
    return Holds(moveGroups_, groupNo);
}

int32_t ChipModel::GetMood(bool season) const {
    return season && isSeasonMood_ ? GetMood(ui::AppData::GetSeason()) : mood_ + moodUp_;
}

// A bonus below SEASONBONUS_VERY_BAD is itself the mood of that season and replaces mood_.
// Otherwise it picks a percentage: a mood of 30 at 150 percent is 45. What items added comes on
// top unscaled.
int32_t ChipModel::GetMood(int32_t season) const {
    const int32_t bonus = isSeasonMood_ ? seasonBonus_[season] : SEASONBONUS_NORMAL;
    if (bonus < SEASONBONUS_VERY_BAD) return bonus + moodUp_;
    return mood_ * At(SEASONBONUS, bonus - SEASONBONUS_VERY_BAD) / 100 + moodUp_;
}

int32_t ChipModel::GetAffinityRank(int32_t customerZone) const {
    // Affinity is kept in fractions of a rank, and the division rounds down, so only a completed
    // rank counts.
    return std::clamp(customerZoneAffinity_[customerZone], 0, AFFINITY_MAX) / AFFINITY_UNIT;
}

int32_t ChipModel::GetAffinityBonus(int32_t customerZone) const {
    return At(AFFINITY_BONUS_RATIO, GetAffinityRank(customerZone));
}

int32_t ChipModel::GetLatestExamPoint(int32_t exam) const {
    return latestExamPoints_.IsNull() ? -1 : latestExamPoints_[exam];
}

void ChipModel::SetLatestExamPoint(int32_t exam, int32_t pts) {
    if (latestExamPoints_.IsNull()) latestExamPoints_ = Ints(ui::AppData::EXAM_NUM);
    latestExamPoints_[exam] = pts;
}

String ChipModel::GetMoodName() {
    return Macro::LT(u"景色");
}

String ChipModel::GetChargeName() const {
    if (chargeType_ == ChargeTypes::Point) return Macro::LT(u"ﾋﾗﾒｷ");
    if (chargeType_ != ChargeTypes::Money) return u"";
    return type_ == TYPE_PRODUCTS ? Macro::LT(u"価格") : Macro::LT(u"料金");
}

String ChipModel::GetChargeValue(ChargeTypes type, int64_t value) {
    if (type == ChargeTypes::Point) return Macro::Comma(value) + u"P";
    return type == ChargeTypes::Money ? MoneyText(value) : String::Of(value);
}

// ---- Goods

int32_t ChipModel::GetGoodsSlotNum() const {
    // The upgrade lifts 1 or 2 slots to 3 and leaves 4 at 4. A model with no slots stays at 0, so
    // it doesn't turn into one that has goods.
    constexpr int32_t kSlotsWhenBought = 3;
    const ItemData* upgrade = ItemData::Find(ItemData::ID_DISH_SLOT_UP);
    const bool bought = upgrade && upgrade->buyNum_ > 0;
    return bought && goodsSlotNum_ > 0 ? std::max(goodsSlotNum_, kSlotsWhenBought) : goodsSlotNum_;
}

bool ChipModel::GetGoodsFind(int32_t goodsId) const {
    if (goods_.IsNull()) return false;
    const auto found = std::ranges::find(goods_, goodsId);
    return found != goods_.end() && goodsFind_[found - goods_.begin()];
}

void ChipModel::SetGoodsFind(int32_t goodsId, bool value) {
    const auto found = std::ranges::find(goods_, goodsId);
    // Goods that this model doesn't sell are ignored, which matters when a saved list names some
    // that have left the table.
    if (found != goods_.end()) goodsFind_[found - goods_.begin()] = value;
}

}  // namespace tarnwick::data
