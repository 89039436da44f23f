/*
 * Decides whether a world event may happen, which place it strikes and what follows once it has
 * been told. CheckOccurCondition filters by state, season, buildings, cities, script terms and
 * airplanes, and last compares the two numbers of GetTermValue: the worth of the placed facilities
 * and a term that grows with count_. Choice then fixes cityId_ and facilityId_, and Execute reads
 * them to fill in the script, so Choice has to come first. Execute also sets wait_ and raises
 * count_, which both feed back into the next check.
 */
#include "game/data/story/GameEventData.h"

#include <algorithm>

#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/map/Building.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::data {

using ui::AppData;
using velto::framework::util::VfUtil;

namespace {

// ---- Events that the airport must earn

struct Demand {
    int32_t event;
    AppData::Exams exam;  // whose ratios weigh the facilities; None: all count alike
    int32_t first, rise;  // for the first time, and more for each time after
};
constexpr Demand kDemands[] = {
    {GameEventData::ID_FOOD, AppData::Exams::Meal, 60, 40},
    {GameEventData::ID_SHOP, AppData::Exams::Facility, 40, 30},
    {GameEventData::ID_SERVICE, AppData::Exams::Service, 60, 40},
    {GameEventData::ID_MOOD, AppData::Exams::None, 40, 30},
};

// An event outside the table gets 0 for first and rise, so its term stays 0 and
// CheckOccurCondition doesn't compare any worth.
Demand DemandOf(int32_t event) {
    const auto demand = std::ranges::find(kDemands, event, &Demand::event);
    return demand != std::end(kDemands) ? *demand : Demand{event, AppData::Exams::None, 0, 0};
}

// The best facility of a model counts fully, and each further one less. For plants, all count the same.
int32_t Worth(const ChipModel& model, const Demand& demand) {
    // Values of 80, 50, 50, 50 and 50 give 80 + 30 + 15 + 5 + 5 = 135, because every place from
    // the fourth on keeps 10 percent.
    constexpr std::array kPercentByPlace{100, 60, 30, 10};
    const bool byMood = demand.event == GameEventData::ID_MOOD;
    const int32_t weight =
        demand.exam == AppData::Exams::None ? 100 : model.examRatios_[static_cast<int32_t>(demand.exam)];
    if (weight < 1 || (byMood && model.GetMood() < 1)) return 0;

    std::vector<int32_t> values;
    for (const Ref<map::Building>& facility : FacilitiesOf(model.id_))
        values.push_back(weight * (byMood ? facility->GetMood() : facility->GetTotalQuality()) / 100);
    std::ranges::sort(values, std::greater());

    const size_t lastPlace = byMood && model.Check(ChipModel::FLAG_GARDEN) ? 0 : kPercentByPlace.size() - 1;
    int32_t worth = 0;
    // Each facility adds at least 1, even when its share rounds down to 0, such as 10 percent of
    // 9.
    for (size_t place = 0; place < values.size(); place++)
        worth += std::max(kPercentByPlace[std::min(place, lastPlace)] * values[place] / 100, 1);
    return worth;
}

// ---- Where it happens

std::vector<int32_t> BuiltAmong(const Ints& models) {
    std::vector<int32_t> built;
    std::ranges::copy_if(models, std::back_inserter(built),
                         [](int32_t model) { return ChipModel::Get(model).PlacedNum() > 0; });
    return built;
}

// Cities that come late in the table are more likely, and those whose airline flies here.
int32_t PickCity(const Ints& allowed) {
    constexpr size_t kLikeliest = 5;
    constexpr int32_t kCity = 0, kWeight = 1;
    std::vector<Ints> cities;
    // A landing slot is worth as much as ten ids: city 30 with one weighs 500, city 38 without one
    // 480. If allowed is null or empty, every found city may be picked.
    for (const CityData& city : CityData::data())
        if (city.state_ != CityData::STATE_UNFINDED && (allowed.IsNullOrEmpty() || Holds(allowed, city.id_)))
            cities.push_back(Ints::Of({city.id_, city.id_ * 10 + (city.CheckLandingSlot() ? 200 : 100)}));
    // Execute checks for -1 before it looks up a city's name.
    if (cities.empty()) return -1;
    std::ranges::stable_sort(cities, std::greater(), [](const Ints& city) { return city[kWeight]; });
    cities.resize(std::min(cities.size(), kLikeliest));
    return cities[static_cast<size_t>(VfUtil::RandomChoice(cities, kWeight))][kCity];
}

// ---- What it costs

int32_t RepairCost(int32_t event) {
    constexpr int32_t kPerToilet = 1000, kPerCell = 500;
    if (event == GameEventData::ID_TOILE_TROUBLE)
        return kPerToilet * ChipModel::Get(ChipModel::ID_TOILET).PlacedNum();
    // A model of 2 by 2 cells that is placed three times adds 12 cells, which cost 6000.
    int32_t cells = 0;
    for (const ChipModel* model : ChipModel::visitBuilds_)
        cells += model->PlacedNum() * model->GetWidthNum() * model->GetHeightNum();
    return kPerCell * cells;
}

}  // namespace

bool GameEventData::IsGood() const {
    // One positive effect is enough, even beside negative ones. Without any effects, Execute
    // treats the event as a bad one.
    return std::ranges::any_of(effects_, [](int32_t effect) { return effect > 0; });
}

GameEventData::TermValue GameEventData::GetTermValue() const {
    const Demand demand = DemandOf(id_);
    // After two food events, the term is 60 + 2 * 40 = 140.
    TermValue value{.Term = demand.first + count_ * demand.rise};
    for (const ChipModel& model : ChipModel::data())
        if (model.PlacedNum() > 0) value.Current += Worth(model, demand);
    return value;
}

bool GameEventData::CheckOccurCondition() const {
    const auto isFound = [](int32_t city) { return IsFound(CityData::Get(city)); };
    if (execute_ || wait_ > 0 || !season_[AppData::GetSeason()]) return false;
    // A null or empty list sets no limit. Otherwise one placed model, or below one found city, is
    // enough.
    if (!facilities_.IsNullOrEmpty() && BuiltAmong(facilities_).empty()) return false;
    if (!cities_.IsNullOrEmpty() && std::ranges::none_of(cities_, isFound)) return false;
    if (!TermsHold(termsScript_)) return false;
    if ((target_ == Targets::City || target_ == Targets::AllCity) && Game().GetAirplanesNum() < 1)
        return false;
    const auto [current, term] = GetTermValue();
    return term < 1 || current >= term;
}

void GameEventData::Choice() {
    // Cleared first, because Execute chooses the script's argument by them and could otherwise
    // name the place of an earlier occurrence.
    facilityId_ = cityId_ = -1;
    value_ = 0;
    // Only an event with a positive month_ is marked as running, and CheckOccurCondition refuses
    // it as long as the mark stays.
    if (month_ > 0) {
        execute_ = true;
        executeMonth_ = 0;
    }
    if (target_ == Targets::City) cityId_ = PickCity(cities_);
    if (const std::vector<int32_t> built = BuiltAmong(facilities_); !built.empty())
        facilityId_ = ui::Any(built);
}

void GameEventData::Execute() {
    constexpr int32_t kDaysOfGrace = 9;
    if (id_ == ID_TOILE_TROUBLE || id_ == ID_ELECTRIC_TROUBLE) {
        const int32_t loss = -RepairCost(id_);
        AppData::ExecuteScript(execsScript_, MoneyText(loss), Ints::Of({loss}));
    } else if (facilityId_ != -1) {
        // The facility goes before the city: if Choice found both, the script gets the facility's
        // name.
        AppData::ExecuteScript(execsScript_, ChipModel::Get(facilityId_).name_);
    } else {
        AppData::ExecuteScript(execsScript_, cityId_ != -1 ? CityData::Get(cityId_).name_ : u"");
    }
    // Two years give a wait of 24, and the event can't be chosen until that is back to 0.
    wait_ = waitYear_ * 12;
    if (!IsGood()) S::SetGameEventBadWait(kDaysOfGrace);
    count_++;
}

}  // namespace tarnwick::data
