/*
 * Puts newly chosen goods or parts into a facility, and draws how well an article suits a model.
 * ChangeGoodsParts pushes a child window over the caller's window and handles its answer in a
 * callback. For goods, the callback passes the chosen ids to SwapGoods, where the cost of the swap
 * decides whether the facility carries on or shuts to restock. The drawing functions keep no
 * state; what they show comes from the goods and the model they are given.
 */
#include "game/form/windows/goods/Goods.h"

#include <algorithm>

#include "framework/form/FormManager.h"
#include "game/data/Rules.h"
#include "game/data/people/Character.h"
#include "game/form/windows/shared/Answers.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/ui/AppDraw.h"
#include "game/ui/DataPack.h"
#include "game/ui/GUtil.h"

namespace tarnwick::form {

using data::ChipModel;
using data::GoodsData;
using data::Ints;
using game::Parts;
using map::Building;
using ui::AppDraw;

namespace {

// Rows are gathered in a vector first, and goodsInfo_ is replaced after the last lookup. Ids
// without a row are skipped, so the result can be shorter than goodsIds.
void KeepGoodsInfo(Building& facility, const Ints& goodsIds) {
    std::vector<Ints> kept;
    for (const int32_t id : goodsIds)
        if (const Ints row = facility.GetGoodsInfo(id); !row.IsNull()) kept.push_back(row);
    facility.goodsInfo_ = Array<Ints>::Of(kept);
}

// The old rows are dropped because the result window writes a fresh set when the new goods have
// been presented.
void CloseForRestocking(Building& facility) {
    facility.goodsInfo_ = Array<Ints>(0);
    facility.StartWorking(Building::WorkingModes::Upgrade, facility.Model().GetGoodsSwapTime(), false);
    facility.ResetObjects();
    facility.ClearQueue();
    data::Tell(data::Character::ID_TAVISA,
               SubForm::LT(u"<co=60,100,200><0></co>の商品を入れ替えます", facility.GetModelName()));
}

void SwapGoods(SubForm& w, Building& facility, const Ints& goodsIds) {
    // Must be worked out before goods_ is overwritten: the cost compares the ids with what the
    // facility still sells, and afterwards none would count as new.
    const bool bringsNewGoods = GetGoodsSwapCost(goodsIds, facility) > 0;
    facility.goods_ = Array<GoodsData*>(goodsIds.Length());
    // Entry n belongs to slot n, so an empty slot keeps its place and readers of goods_ have to
    // test for null.
    std::ranges::transform(goodsIds, facility.goods_.begin(), GoodsData::Find);
    if (!bringsNewGoods) return KeepGoodsInfo(facility, goodsIds);
    CloseForRestocking(facility);
    w.Close(1);
    AppData::PlaySe(R::Sound::COUNT);
}

void ChangeGoods(SubForm& w, const Ref<Building>& facility) {
    const auto slots = New<SubForm>(SubForm::TYPE_GOODS_CUSTOM);
    slots->chipModel_ = &facility->Model();
    slots->building_ = facility;
    // The callback holds slots by value, so list1_ and building_ are still there when it runs,
    // while w is held by reference and must outlive the child window.
    w.Push(slots, [&w, slots](auto&) {
        if (slots->result_ != -1) SwapGoods(w, *slots->building_, slots->list1_);
    });
}

// A row for each kind and level. If a part is fitted, an empty row at the top removes it.
Ref<ui::DataList> PartsAtHand(const Building& facility) {
    std::vector<Ref<Parts>> owned = game::Store::GetInstance().GetParts();
    // The fitted part counts among the owned ones, so it has a row of its own or adds to the
    // number of its equals.
    if (facility.parts_) owned.push_back(facility.parts_);
    const auto list = New<ui::DataList>(0);
    for (const Ref<Parts>& parts : owned) {
        // Level 3 of part 12 gives 1203. Sorting by this groups the kinds and orders each by
        // level; levels must stay below 100, or two kinds could share a key.
        const int64_t key = parts->level_ + 100 * parts->partsId_;
        const auto row = std::ranges::find(list->List, key, [](const auto& pack) { return pack->Sort; });
        if (row == list->List.end()) {
            list->List.push_back(ui::DataPack::Make(New<Parts>(*parts->Data(), parts->level_))->SetSort(key));
        } else {
            (*row)->SetNum((*row)->Num() + 1);
        }
    }
    list->Sort();
    // Goes in after the search and the sort, because a null row has no Sort to read.
    if (facility.parts_) list->List.insert(list->List.begin(), nullptr);
    return list;
}

void ChangeParts(SubForm& w, const Ref<Building>& facility) {
    const Ref<ui::DataList> list = PartsAtHand(*facility);
    if (list->List.empty()) return Refuse(u"設定できる施設用品を持っていません");
    w.equipEffect_ = nullptr;
    const auto choice = New<SubForm>(SubForm::TYPE_PARTS_SELECT);
    choice->dataList_ = list;
    choice->building_ = facility;
    choice->parts_ = facility->parts_;
    w.Push(choice, [&w, facility](auto& closed) {
        // The facility is read after the choice has closed, so the effect shows the part fitted by
        // then; after a removal parts_ is null and there is none.
        if (w.type_ == SubForm::TYPE_BUILD_INFO && closed.result_ == 1 && facility->parts_)
            w.equipEffect_ = Ints::Of({facility->parts_->partsId_, facility->parts_->level_, 0});
    });
}

}  // namespace

void ChangeGoodsParts(SubForm& w, const Ref<Building>& facility) {
    if (facility->Model().HasGoods()) ChangeGoods(w, facility);
    if (facility->Model().HasParts()) ChangeParts(w, facility);
}

// Charges per slot, not per kind. With 4 already on sale and a price of 50, the slots {4, 7, -1}
// cost 50: 4 is kept, the empty slot is free and 7 is new. Moving goods between slots costs
// nothing.
int32_t GetGoodsSwapCost(const Ints& goodsIds, const Building& facility) {
    const auto isNew = [&](int32_t id) {
        return id != goods::kNone && std::ranges::count(facility.goods_, GoodsData::Find(id)) == 0;
    };
    return std::ranges::count_if(goodsIds, isNew) * facility.Model().GetGoodsSwapCost();
}

void goods::DrawRatedIcon(Graphics& g, float x, float y, const GoodsData& goods, const ChipModel& model) {
    AppDraw::DrawIcon(g, x, y, goods, &model, GoodsData::GetCompatiIcon(goods.GetBuildAffinity(&model)));
}

void goods::DrawWorth(Graphics& g, const GoodsData& goods, const ChipModel& model, int32_t qualityX,
                      int32_t fitX, int32_t y) {
    // The result window marks goods as found when it completes, so figures replace the question
    // marks after that.
    if (!model.GetGoodsFind(goods.id_)) {
        for (const int32_t x : {qualityX, fitX})
            g.DrawString(u"？", x, y, kFromRight);
        return;
    }
    ui::GUtil::DrawNumImage(g, R::Com::Num18(), goods.GetQuality(&model), qualityX, y, 0, kFromRight);
    const int32_t mark = GoodsData::GetCompatiIcon(goods.GetBuildAffinity(&model));
    if (mark != -1) AppDraw::DrawCompatiIcon(g, fitX, y, mark, kFromRight);
}

void goods::DrawLevel(Graphics& g, const GoodsData& goods, int32_t x, int32_t y, int32_t gaugeWidth) {
    const auto small = pushed::Scale(g, 0.91f);
    R::Com::NumColor()->Draw(g, x, y, goods.level_, -1);
    const int32_t next = goods.GetNextLevelExp();
    // At -1 there is no further level, so the digit stands without a gauge.
    if (next != -1) AppDraw::DrawGauge(g, x + 10, y, gaugeWidth, Percent(goods.exp_, next), 0);
}

}  // namespace tarnwick::form
