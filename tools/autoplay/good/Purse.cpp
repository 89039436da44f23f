// What may be spent. Small pleasures would eat up all money, were it not put by for the next large thing.
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "tools/autoplay/good/Chores.h"
#include "tools/autoplay/good/Layout.h"

namespace tarnwick::autoplay::good {
namespace {

using data::RankupData;

// Once nothing else stands between the airport and its next rank.
int64_t MoneyForRank() {
    if (AppData::IsRankMax()) return 0;
    const RankupData& next = RankupData::Get(S::Rank());
    int64_t money = 0;
    for (int32_t term = 0; term < next.terms_.Length(); term++) {
        const RankupData::Progress progress = next.GetProgress(term);
        if (progress.Complete() || next.termsComplete_[term]) continue;
        if (next.terms_[term][0] != RankupData::TERMID_MONEY) return 0;
        money = progress.Target;
    }
    return money;
}

// The first months offer these one after the other, and all out of the money that one begins with.
int64_t MoneyForBasics() {
    int64_t money = 0;
    for (const int32_t id : {ChipModel::ID_HANGAR, ChipModel::ID_CHECKIN_COUNTER,
                             ChipModel::ID_ARRIVAL_COUNTER, ChipModel::ID_LABO})
        if (Built(id) == 0) money += ChipModel::Get(id).GetBuildPrice();
    return money;
}

int64_t PutBy() {
    const ChipModel* novelty = NextNovelty();
    const data::QuestData* request = NextRequest();
    const ItemData& deed = ItemData::Get(ItemData::ID_LAND_EXPAND);
    return std::max<int64_t>({novelty ? novelty->GetBuildPrice() : 0, request ? request->GetCost() : 0,
                              deed.saleNum_ > 0 && IsCramped() ? deed.GetPrice() : 0, MoneyForRank()});
}

}  // namespace

bool CanAfford(int64_t price) {
    return S::Money() >= price + Game().GetTotalUpkeep();
}

bool CanSpare(int64_t price) {
    const AirplaneData* aircraft = NextAircraft();
    return CanSpareForFleet(price + (aircraft ? aircraft->GetPrice() : 0));
}

bool CanSpareForFleet(int64_t price) {
    constexpr int64_t kNestEgg = 30'000;  // for whatever turns up
    return CanAfford(price + kNestEgg) && CanAfford(price + kNestEgg + MoneyForBasics() + PutBy());
}

// By its yield it is paid for within days, so it is worth putting those needs off for a little.
bool CanRisk(int64_t price) {
    constexpr int64_t kShare = 3;
    return CanAfford(kShare * price + MoneyForBasics() + MoneyForRank());
}

}  // namespace tarnwick::autoplay::good
