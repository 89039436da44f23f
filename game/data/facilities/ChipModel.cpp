#include "game/data/facilities/ChipModel.h"

#include <algorithm>
#include <functional>

#include "base/teskel/util/time/TimeUtil.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/resource/Resource.h"

namespace tarnwick::data {

using resource::Resource;
using velto::framework::map::data::ModelCore;

// ---- Loading

void ChipModel::OnLoad(DataPointer&) {
    if (animationInterval_ < 1) {
        animationInterval_ = 1;
    } else if (useTime_ > 1) {
        useTime_ += useTime_ % animationInterval_ - 1;
    }
    frame_ = std::max(frame_, 0);
    isSeasonMood_ =
        std::ranges::any_of(seasonBonus_, [](int32_t bonus) { return bonus != SEASONBONUS_NORMAL; });
}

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
    customerZoneAffinity_ = firstAffinity_.Clone();
    for (int32_t& affinity : customerZoneAffinity_)
        affinity *= AFFINITY_UNIT;
    for (const int32_t design : designs_)
        if (design >= kFirstDesign) Get(design - kFirstDesign).designGroup_ = this;
    if (outdoorModelId_ != -1) Get(outdoorModelId_).realModel_ = this;
    BeginShopAndStock();

    chargeUp_ = qualityUp_ = moodUp_ = satisfactUpCount_ = 0;
    itemUseNum_.clear();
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
    if (!HasLines(saleTerms_) && saleNumFirst_ >= 0) {
        SetSaleNum(saleNumFirst_, false);
        acquired_ = saleNumFirst_ > 0;
        saleNew_ = false;
    }
    stocks_.clear();
    for (int32_t i = 0; i < firstHaveNum_; i++) {
        PushStock(number_++, 0, u"");
        acquired_ = true;
        new_ = saleNew_ = false;
    }
}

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
    goodsFind_ = Bools(goods_.Length());
    goodsSlotNum_ = goodsSlotNumInit_;
    bestGoodsQuality_ = 0;
    goodsLog_.clear();
}

// ---- Stock and shop

ChipModel& ChipModel::Root() const {
    const ChipModel* model = this;
    for (int32_t steps = data().Length(); model->designGroup_; model = model->designGroup_)
        if (--steps < 0) throw velto::framework::data::DataException(name_ + u" is a design of itself");
    return const_cast<ChipModel&>(*model);
}

void ChipModel::ChangeState(int32_t state) {
    if (state == STATE_FINDED && state_ != STATE_FINDED) new_ = true;
    state_ = state;
}

void ChipModel::PushStock(int32_t number, int64_t date, const String& name) {
    ChipModel& root = Root();
    root.stocks_.emplace_back(number, date != 0 ? date : velto::teskel::util::TimeUtil::GetTimeMillis(),
                              name);
    root.acquired_ = true;
    if (root.state_ == STATE_UNFINDED) root.ChangeState(STATE_FINDED);
}

void ChipModel::SetSaleNum(int32_t num, bool) {
    saleNum_ = std::max(num, 0);
    sales_ = true;
    outOfStock_ = num > 0 ? 0 : kSoldOut;
}

// ---- Goods

int32_t ChipModel::GetGoodsSlotNum() const {
    constexpr int32_t kSlotsWhenBought = 3;
    const ItemData* upgrade = ItemData::Find(ItemData::ID_DISH_SLOT_UP);
    const bool bought = upgrade && upgrade->buyNum_ > 0;
    return bought && goodsSlotNum_ > 0 ? std::max(goodsSlotNum_, kSlotsWhenBought) : goodsSlotNum_;
}

void ChipModel::SetGoodsFind(int32_t goodsId, bool value) {
    const auto found = std::ranges::find(goods_, goodsId);
    if (found != goods_.end()) goodsFind_[found - goods_.begin()] = value;
}

// ---- The map

Ref<ModelCore> ChipModel::MakeCore() {
    using Flags = ModelCore::Flags;
    const auto core = New<ModelCore>(MAPFOLDER, *this, type_, seb_, Ints::Of({frame_}), sizeWidth_,
                                     sizeHeight_, spaces_, rotation_);
    core->SetRoute(moveGroups_, moveCostOK_, moveCostNG_);
    core->SetEditor(frame_, random_, 1);
    if (Check(FLAG_BUILDING)) core->SetFlag(Flags::Building, true);
    core->SetFlag(Flags::Destructible, Check(FLAG_DESTRUCT));
    core->SetFlag(Flags::Lowest, Check(FLAG_LOWEST));
    core->SetFlag(Flags::Underlayer, Check(FLAG_UNDER_LAYER));
    core->SetFlag(Flags::NonStatics, !Check(FLAG_STATICS));
    core->SetFlag(Flags::NonDynamics, !Check(FLAG_DYNAMICS) && chargeType_ == ChargeTypes::None);
    core->SetBuildInfo(buildTime_, false);
    return core;
}

Ref<velto::teskel::ui::ResourceManager> ChipModel::GetResource(int32_t seb) const {
    constexpr int32_t kFirstSeasonal = 1000, kFirstGraded = 2000;
    if (seb == -1) return nullptr;
    return seb < kFirstSeasonal ? Resource::chip
           : seb < kFirstGraded ? Resource::seasonChip
                                : Resource::chip2;
}

}  // namespace tarnwick::data
