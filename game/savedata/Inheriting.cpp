// What a new game gets from the earlier ones.
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/savedata/TakeData.h"

namespace tarnwick::savedata {

using namespace data;

namespace {

// The items are added one by one. No player has nearly as many, but a damaged record may contain any number.
constexpr int32_t kMostPieces = 1000;

// Calls `inherit` for each record of the table whose entry is set, with that entry.
template <class Record, class T>
void ForEachCarried(const Array<T>& set, auto inherit) {
    for (Record& record : Record::data())
        if (record.id_ < set.Length() && set[record.id_] > T{}) inherit(record, set[record.id_]);
}

// The player knows this kind of item from an earlier airport, so it isn't explained again.
void Give(ItemData& item, int32_t count) {
    for (const int32_t event : item.EventsOfFirst())
        EventData::Get(event).executed_ = true;
    item.AddStock(count);
}

void InheritItems(const TakeData& take) {
    ForEachCarried<ItemData>(take.takeItemNum_, Give);
}

void InheritCustomers(const TakeData& take) {
    constexpr int32_t kLoyalPercent = 20;
    ForEachCarried<Character>(take.bestFans_, [](Character& chara, int32_t fans) {
        if (chara.CheckNormalCustomer())
            chara.repeater_ = std::max(std::min(fans, Character::REPEATER_MAX) * kLoyalPercent / 100, 1);
    });
    ForEachCarried<Character>(take.clearPrize_, [](Character& chara, bool) {
        if (chara.clearPrize_ == -1) return;
        Give(ItemData::Get(chara.clearPrize_), chara.clearPrizeNum_);
        chara.clearPrizeAcquired_ = true;
    });
}

void InheritKnowledge(const TakeData& take) {
    for (const auto& [modelId, items] : take.useItemCheck_) {
        ChipModel* model = ChipModel::Find(modelId);
        for (const int32_t id : items)
            if (model && ItemData::Find(id)) model->AddItemUseNum(ItemData::Get(id), 0);
    }
    ForEachCarried<CombinationData>(take.combinations_, [](CombinationData& combination, bool) {
        combination.ChangeState(CombinationData::STATE_FINDED);
        combination.new_ = false;
    });
}

void InheritModels(const TakeData& take) {
    ForEachCarried<ChipModel>(take.takeModelNum_, [](ChipModel& model, int32_t count) {
        if (!model.Check(ChipModel::FLAG_TAKE)) return;
        model.takeNum_ = count = std::min(count, kMostPieces);
        model.ChangeState(ChipModel::STATE_FINDED);
        if (model.Check(ChipModel::FLAG_UNIQUE)) data::AddToStock(model, count);
    });
}

void InheritGoods(const TakeData& take) {
    ForEachCarried<GoodsData>(take.dishLevel_, [](GoodsData& goods, int32_t level) {
        goods.level_ = std::min(level, GoodsData::LEVEL_MAX);
    });
    ForEachCarried<GoodsData>(take.dishStock_, [](GoodsData& goods, int32_t stock) {
        if (!goods.Check(GoodsData::FLAG_TAKE)) return;
        goods.stock_ = stock;
        goods.ChangeState(GoodsData::STATE_FINDED);
    });
}

// Some kinds of parts come back in full number, but at the first level. Of the others, only the best one
// comes back.
void InheritParts(const TakeData& take) {
    const auto give = [](PartsData& kind, int32_t level, int32_t count) {
        kind.ChangeState(PartsData::STATE_FINDED);
        EventData::Get(EventData::ID_GET_PARTS).executed_ = true;
        for (; count > 0; count--)
            game::Store::GetInstance().Add(game::Parts(kind, level));
    };
    ForEachCarried<PartsData>(take.partsStock_, [&](PartsData& kind, int32_t count) {
        if (kind.Check(PartsData::FLAG_TAKE)) give(kind, 1, std::min(count, kMostPieces));
    });
    ForEachCarried<PartsData>(take.partsLevel_, [&](PartsData& kind, int32_t level) {
        if (!kind.Check(PartsData::FLAG_TAKE)) give(kind, std::min(level, kind.levelMax_), 1);
    });
}

}  // namespace

void TakeData::HandOn() const {
    InheritItems(*this);
    InheritCustomers(*this);
    if (takeMedals_ > 0) Give(ItemData::Get(ItemData::ID_MEDAL), takeMedals_);
    InheritKnowledge(*this);
    S::SetTakeVeltoballoon(takeBalloon_);
    AirplaneData::Get(AirplaneData::ID_VELTOBALLOON).takeNum_ = takeBalloon_;
    InheritModels(*this);
    InheritGoods(*this);
    InheritParts(*this);
}

}  // namespace tarnwick::savedata
