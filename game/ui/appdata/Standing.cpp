// The airport in a few numbers: its popularity, its mood, its grade. More of the same kind always counts for
// less.
#include <algorithm>

#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/data/story/RankupData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Standing.h"

namespace tarnwick::ui {

using data::Character;
using data::ChipModel;
using data::GoodsData;
using data::QuestData;
using map::Building;
using map::GameMap;

namespace {

// The sum of the values, each multiplied by a percentage: the first for the highest value, the second for the
// next, and the last for all others.
int32_t RankedSum(std::vector<int32_t> values, std::initializer_list<int32_t> percents) {
    // The values come as a copy, so sorting leaves the caller's list alone. Each product is cut to
    // a whole number by itself: 200, 100, 50 and 30 with 100, 50 and 10 percent give 200 + 50 + 5
    // + 3 = 258. No values give 0, but there must be at least one percentage.
    std::ranges::sort(values, std::greater());
    int32_t sum = 0;
    for (size_t rank = 0; rank < values.size(); rank++)
        sum += values[rank] * percents.begin()[std::min(rank, percents.size() - 1)] / 100;
    return sum;
}

// Ranks twice: the facilities of one model against each other, then the models. Two facilities of
// quality 80 and 60 give 80 + 30 = 110, a tenth of which is 11. If theirs is the only model, the
// result is 11 + 1 = 12.
int32_t FacilityPopularity(const GameMap& map) {
    std::vector<int32_t> models;
    for (const ChipModel* model : ChipModel::data().With(ChipModel::FLAG_VISIT)) {
        std::vector<int32_t> qualities;
        for (const Ref<Building>& facility : map.GetModelList(model->id_))
            qualities.push_back(facility->IsConstructing() ? model->GetQuality()
                                                           : facility->GetTotalQuality());
        // Models that the airport doesn't have are left out, because the size of this list is
        // added below as one point for each different model.
        if (!qualities.empty()) models.push_back(RankedSum(qualities, {100, 50, 10}) / 10);
    }
    return RankedSum(models, {100, 80, 60, 40, 30}) + static_cast<int32_t>(models.size());
}

int32_t DecorationPopularity(const GameMap& map) {
    int32_t sum = 0;
    for (const ChipModel& model : ChipModel::data()) {
        if (model.Check(ChipModel::FLAG_VISIT) || model.popularity_ <= 0) continue;
        // Larger decorations count by the cells they cover. Up to 2 points count in full, and of
        // what lies above 2 only half: ten pieces of 2 by 1 cells with popularity 50 make 20 * 50
        // / 100 = 10 points, which count as 2 + 8 / 2 = 6.
        const int32_t cells = std::max(map.GetModelNum(model.id_), 0) * model.sizeWidth_ * model.sizeHeight_;
        const int32_t points = cells * model.popularity_ / 100;
        sum += points < 3 ? points : 2 + (points - 2) / 2;
    }
    return sum;
}

// One point for each customer who was found. Six fans make a point, too; with many fans it takes more.
int32_t CustomerPopularity() {
    int32_t sum = 0, fans = 0;
    for (const Character* customer : Character::customers_) {
        if (!IsFound(*customer)) continue;
        sum++;
        fans += std::clamp(customer->repeater_, 0, Character::REPEATER_MAX);
    }
    // Each further point costs 0.2 more, and the rest of the fans must reach the whole price. With
    // 12 fans, 6 are spent and the 6 left don't reach 6.2, so they make one point; 13 fans make
    // two.
    for (float price = 6.0f; price <= static_cast<float>(fans); price += 0.2f) {
        fans -= ToInt(price);
        sum++;
    }
    return sum;
}

int32_t AchievementPopularity() {
    const auto guests = QuestData::data().Where([](const QuestData& quest) {
        return quest.state_ == QuestData::STATE_COMPLETED &&
               (quest.type_ == QuestData::Types::Invite || quest.type_ == QuestData::Types::Tour);
    });
    // Goods that are known from the start are no achievement and don't count.
    const auto newGoods = GoodsData::data().Where(
        [](const GoodsData& goods) { return IsFound(goods) && !goods.Check(GoodsData::FLAG_INIT_FIND); });
    return static_cast<int32_t>(guests.size() + newGoods.size());
}

}  // namespace

void AppData::UpdatePopularity() {
    const int32_t popularity = std::min(FacilityPopularity(map_()) + DecorationPopularity(map_()) +
                                            CustomerPopularity() + AchievementPopularity(),
                                        kMostPopularity);
    S::SetPopularity(popularity);

    // The gauge of the next fair only grows when the popularity is higher than ever before.
    if (!Check(savedata::SaveData::FLAG_FAIR)) return;
    // A stored 0 means that there is no record yet; today's value then becomes the record and the
    // gauge gains nothing. With a record of 120, a popularity of 135 adds 15 steps. If it falls to
    // 110 and returns to 135, nothing more is added, because the record is kept.
    const int32_t before = S::FairGaugePopularity() == 0 ? popularity : S::FairGaugePopularity();
    S::SetFairGaugeReserve(S::FairGaugeReserve() + std::max(popularity - before, 0) * FAIRGAUGE_POPULARITY);
    S::SetFairGaugePopularity(std::max(before, popularity));
}

int32_t AppData::GetPopularity() {
    return S::Popularity();
}

// Computed anew at each call, from finished facilities only. The percentages apply within one
// model; the sums of different models are added in full. All runways together form one more group.
int32_t AppData::GetAirportMood() {
    const std::initializer_list<int32_t> percents{100, 30, 10};
    int32_t sum = 0;
    for (const ChipModel& model : ChipModel::data()) {
        if (model.mood_ <= 0 || !(model.Check(ChipModel::FLAG_VISIT) || model.id_ == ChipModel::ID_SPOT))
            continue;
        std::vector<int32_t> moods;
        for (const Ref<Building>& facility : map_().GetFinishedList(model.id_))
            moods.push_back(facility->GetMood());
        sum += RankedSum(moods, percents);
    }
    std::vector<int32_t> runways;
    for (const Ref<map::RunWay>& runway : map_().runways_)
        runways.push_back(runway->GetMood());
    return sum + RankedSum(runways, percents);
}

int32_t AppData::GetAirportGrade() {
    // Ranks below 5 are grade 1, ranks 5 to 8 grade 2, higher ones grade 3.
    return S::Rank() < 5 ? 1 : S::Rank() > 8 ? 3 : 2;
}

bool AppData::IsRankMax() {
    // The highest rank is the one for which no further rank-up is listed.
    return !data::RankupData::Find(S::Rank());
}

bool AppData::CheckAllOpendCity() {
    using data::CityData;
    // The player's own city is left out of the search, so its state can't hold the result back.
    return !CityData::data().FirstWhere([](const CityData& city) {
        return city.id_ != CityData::ID_MY && city.state_ == CityData::STATE_UNFINDED;
    });
}

}  // namespace tarnwick::ui
