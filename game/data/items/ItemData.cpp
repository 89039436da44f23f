/*
 * Sorts the items into lists, links them to what their scripts give, and handles finding and
 * holding them. OnLoadAll builds the shared static lists and the links, on which the explanations
 * and the numbering of research subjects rely. Stock itself lies in game::Store: AddStock and
 * SubStock pass the change on, and AddStock also marks an unknown item as found and tries the
 * events that explain it. Research subjects take the same way in, but stop once they are found.
 */
#include "game/data/items/ItemData.h"

#include <algorithm>

#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/CategoryData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/Store.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using form::Macro;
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
    // All three lists start as the full set of subjects. The two below are then thinned out, the
    // last to subjects with a researchCost_ of -1, whose cost is computed.
    researchItems_ = planeItems_ = researchItems2_ = InCategory(CategoryData::ID_RESEARCH);
    std::erase_if(planeItems_, [](const ItemData* item) {
        return ArgumentOf(item->execsScript_, CustomFormula::AIRPLANE) == -1;
    });
    std::erase_if(researchItems2_, [](const ItemData* item) { return item->researchCost_ != -1; });
    for (ItemData& item : data())
        item.LinkRelatives();
}

// The same commands can also name an area, a facility model or a part. These aren't linked.
void ItemData::LinkRelatives() {
    relativeModel_ = ChipModel::Find(ArgumentOf(execsScript_, CustomFormula::BUILD));
    // The link goes both ways. If several items give the same model, the model keeps the last of
    // them in table order.
    if (relativeModel_) relativeModel_->relativeItem_ = this;
    // GIFT is tried after ITEM, so it wins where a script has both.
    for (const int32_t property : {CustomFormula::ITEM, CustomFormula::GIFT})
        if (ItemData* item = Find(ArgumentOf(execsScript_, property))) relativeItem_ = item;
}

// ---- A new game

void ItemData::OnNewGame() {
    saleNum_ = buyNum_ = raiseUp_ = 0;
    saleNew_ = true;
    // The counters above are reset on every call, but the first goods on sale and the opening
    // stock belong only to a game that really begins.
    if (VfSaveData::State() != VfSaveData::States::NewGame) return;

    if (!HasLines(saleTerms_) && saleNumFirst_ >= 0) {
        SetSaleNum(saleNumFirst_, false);
        if (saleNumFirst_ > 0) acquired_ = true;
        saleNew_ = false;
    }
    if (firstStock_ > 0) {
        AddStock(firstStock_);
        acquired_ = true;
        // Cleared after AddStock, which marks the item as found, so that what the player starts
        // with doesn't count as new.
        new_ = saleNew_ = false;
    }
    if (Check(FLAG_INIT_FIND) && category_ != CategoryData::ID_RESEARCH) BeginState(*this, true);
}

// ---- What it is

CategoryData& ItemData::GetCategoryData() const {
    return CategoryData::Get(category_);
}

bool ItemData::CheckCategory(int64_t flag) const {
    return GetCategoryData().Check(flag);
}

String ItemData::GetArg() const {
    return relativeModel_ ? relativeModel_->name_ : nullptr;
}

namespace {

// `depth` limits the search, because items may give each other in a ring.
String ExplainOf(const ItemData& item, int32_t depth) {
    String text = item.explain_;
    if (text.IsNullOrEmpty() && item.relativeModel_) text = item.relativeModel_->Explain();
    // The related item uses up all its own sources, its goods included, before this item's goods
    // are tried below. With a depth of 16 at the start, at most 16 links are followed.
    if (text.IsNullOrEmpty() && item.relativeItem_ && depth > 0)
        text = ExplainOf(*item.relativeItem_, depth - 1);
    if (!text.IsNullOrEmpty()) return Macro::LT(text, item.GetArg());
    const int32_t goods = ArgumentOf(item.execsScript_, CustomFormula::GOODS);
    return goods != -1 ? GoodsData::Get(goods).explain_ : u"";
}

}  // namespace

String ItemData::GetExplain() const {
    constexpr int32_t kDeepestGift = 16;
    return ExplainOf(*this, kDeepestGift);
}

String ItemData::GetNumText(int64_t count) const {
    if (id_ == ID_MONEY) return MoneyText(count);
    return Macro::LT(unit_.IsNullOrEmpty() ? u"<0>個" : unit_, Macro::Comma(count));
}

bool ItemData::IsSpecialEffect(const Ints& models, const ChipModel& model) {
    // The -1 counts only in first place: a list of -1 fits all models, while 3, 7 fits just those
    // two.
    return !models.IsNullOrEmpty() && (models[0] == -1 || Holds(models, model.id_));
}

// ---- Finding and holding it

void ItemData::ChangeState(int32_t state) {
    if (category_ == CategoryData::ID_RESEARCH && state_ == STATE_UNFINDED && state == STATE_FINDED) {
        const auto isFound = [](const ItemData* item) { return item->state_ != STATE_UNFINDED; };
        // Counted before EnterState marks this item, so the first subject found gets 0 and the
        // next 1. GetResearchCost takes this number as the place on its cost curve, so a change of
        // order here would shift the prices.
        researchFindNo_ = static_cast<int32_t>(std::ranges::count_if(researchItems2_, isFound));
        if (ui::AppData::Check(savedata::SaveData::FLAG_LABO))
            Tell(Character::ID_MOCHIPON, Macro::LT(u"『<co=60,100,200><0></co>』が研究出来ます", name_));
    }
    EnterState(*this, state);
}

bool ItemData::CheckAppear() const {
    // An item without a shop follows termsScript_, any other saleTerms_. Empty terms give false,
    // so such an item doesn't appear by this check.
    const Script& terms = saleShop_ == -1 ? termsScript_ : saleTerms_;
    return HasLines(terms) && TermsHold(terms);
}

void ItemData::AddStock(int32_t count, bool) {
    if (count < 0) return SubStock(-count);
    if (category_ != CategoryData::ID_RESEARCH) game::Store::GetInstance().Add(*this, count);
    // Only an unknown item is changed, so a subject that is being researched or is complete keeps
    // its state.
    if (state_ == STATE_UNFINDED) Find();
    if (category_ == CategoryData::ID_RESEARCH) return;
    for (const int32_t event : EventsOfFirst())
        ui::AppData::TryExecEvent(event, name_);
}

// Several events can apply to one item. The one for its category then comes before the one for its
// id.
std::vector<int32_t> ItemData::EventsOfFirst() const {
    std::vector<int32_t> events;
    if (category_ == CategoryData::ID_ITEM) events.push_back(EventData::ID_ITEM_EXPLAIN);
    if (category_ == CategoryData::ID_BOX && !Check(FLAG_TAKE))
        events.push_back(EventData::ID_ACQUIRE_PRESENT);
    if (id_ == ID_LAND_EXPAND) events.push_back(EventData::ID_GET_LANDTICKET);
    if (id_ == ID_PHONE) events.push_back(EventData::ID_PHONE_GET);
    if (id_ == ID_MEDAL) events.push_back(EventData::ID_ACQUIRE_MEDAL);
    return events;
}

void ItemData::SubStock(int32_t count) {
    game::Store::GetInstance().Sub(*this, count);
}

int32_t ItemData::GetStock() const {
    // The store counts in 64 bits. A stock of 3,000,000,000 is given as 2,147,483,647 instead of
    // wrapping round to a negative number.
    return static_cast<int32_t>(
        std::clamp<int64_t>(game::Store::GetInstance().GetStock(*this), INT32_MIN, INT32_MAX));
}

}  // namespace tarnwick::data
