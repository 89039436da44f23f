// How much may be spent. Money must be saved for the next large thing, because otherwise small things would
// use it all up.
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "tools/autoplay/good/Chores.h"
#include "tools/autoplay/good/Layout.h"

namespace tarnwick::autoplay::good {
namespace {

using data::RankupData;

// What the next rank asks for in money, once all its other terms are met.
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

// In the first months the player needs these one after the other, and has only the money of the beginning for
// them.
int64_t MoneyForBasics() {
    int64_t money = 0;
    for (const int32_t id : {ChipModel::ID_HANGAR, ChipModel::ID_CHECKIN_COUNTER,
                             ChipModel::ID_ARRIVAL_COUNTER, ChipModel::ID_LABO})
        if (Built(id) == 0) money += ChipModel::Get(id).GetBuildPrice();
    return money;
}

int64_t MoneyForPlans() {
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
    return CanAfford(price + kNestEgg) && CanAfford(price + kNestEgg + MoneyForBasics() + MoneyForPlans());
}

// Whether it earns its price back within days. Then it is bought first, although money was being saved for
// something else.
bool CanRisk(int64_t price) {
    constexpr int64_t kShare = 3;
    return CanAfford(kShare * price + MoneyForBasics() + MoneyForRank());
}

}  // namespace tarnwick::autoplay::good
