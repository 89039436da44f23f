#include "game/data/items/ItemData.h"

#include <algorithm>

#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/CategoryData.h"
#include "game/formula/CustomFormula.h"

namespace tarnwick::data {

using formula::CustomFormula;
using velto::framework::savedata::VfSaveData;

std::vector<ItemData*> ItemData::InCategory(int32_t category) {
    return data().Where([=](const ItemData& item) { return item.category_ == category; });
}

// ---- Loading

void ItemData::OnLoadAll() {
    autoSales_ = data().Where(
        [](const ItemData& item) { return HasLines(item.saleTerms_) || HasLines(item.termsScript_); });
    equipItems_ = data().Where([](const ItemData& item) {
        return CategoryData::Get(item.category_).Check(CategoryData::FLAG_EQUIP);
    });
    medalItems_ = InCategory(CategoryData::ID_MEDAL);
    materials_ = InCategory(CategoryData::ID_ITEM);
    boxItems_ = InCategory(CategoryData::ID_BOX);
    analyzeItems_ = data().Where([](const ItemData& item) { return item.analyzePoint_ > 0; });
    researchItems_ = planeItems_ = researchItems2_ = InCategory(CategoryData::ID_RESEARCH);
    std::erase_if(planeItems_, [](const ItemData* item) {
        return ArgumentOf(item->execsScript_, CustomFormula::AIRPLANE) == -1;
    });
    std::erase_if(researchItems2_, [](const ItemData* item) { return item->researchCost_ != -1; });
    for (ItemData& item : data())
        item.LinkRelatives();
}

// The same calls can also name an area, a facility model or a part, which are no relatives.
void ItemData::LinkRelatives() {
    relativeModel_ = ChipModel::Find(ArgumentOf(execsScript_, CustomFormula::BUILD));
    if (relativeModel_) relativeModel_->relativeItem_ = this;
    for (const int32_t property : {CustomFormula::ITEM, CustomFormula::GIFT})
        if (ItemData* item = Find(ArgumentOf(execsScript_, property))) relativeItem_ = item;
}

// ---- Play

void ItemData::OnNewGame() {
    saleNum_ = buyNum_ = raiseUp_ = 0;
    saleNew_ = true;
    if (VfSaveData::State() != VfSaveData::States::NewGame) return;

    if (!HasLines(saleTerms_) && saleNumFirst_ >= 0) {
        SetSaleNum(saleNumFirst_, false);
        if (saleNumFirst_ > 0) acquired_ = true;
        saleNew_ = false;
    }
    if (firstStock_ > 0) {
        acquired_ = true;
        saleNew_ = false;
    }
    if (firstStock_ > 0 || (Check(FLAG_INIT_FIND) && category_ != CategoryData::ID_RESEARCH)) {
        ChangeState(STATE_FINDED);
        new_ = false;
    }
}

void ItemData::ChangeState(int32_t state) {
    if (state_ == STATE_UNFINDED && state == STATE_FINDED) {
        new_ = true;
        const auto isFound = [](const ItemData* item) { return item->state_ != STATE_UNFINDED; };
        if (category_ == CategoryData::ID_RESEARCH)
            researchFindNo_ = static_cast<int32_t>(std::ranges::count_if(researchItems2_, isFound));
    }
    state_ = state;
}

void ItemData::SetSaleNum(int32_t num, bool) {
    saleNum_ = std::max(num, 0);
    sales_ = true;
    outOfStock_ = num > 0 ? 0 : kSoldOut;
    if (Check(FLAG_SEED)) S::SetSeedArrivedCount(0);
}

}  // namespace tarnwick::data
