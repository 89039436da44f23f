/*
 * Works out the capacity, service, price and colour of a model and carries its improvements
 * through. StartImprove sets the type, UpdateImproves counts the steps, and CompleteImprove raises
 * the count that capacity, service and the next cost are worked out from. Service also includes a
 * bonus shared by all models, which RewardPerfection raises for a model that is fully improved.
 * Price and colour depend on the aircraft in the game that point back to the model.
 */
#include "game/data/flights/AirplaneData.h"

#include "base/teskel/graph/Graph.h"
#include "framework/util/VfUtil.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using form::Macro;
using velto::framework::util::VfUtil;
using velto::teskel::graph::Graph;

// ---- What it can do and what it costs

int32_t AirplaneData::GetCapacity(int32_t improveCount) const {
    const int32_t made = improveCount == -1 ? improveCapacity_ : improveCount;
    // The item's buyNum_ is added for every model after the easing, so the result can exceed
    // capacityMax_.
    const int32_t extraSeats = ItemData::Get(ItemData::ID_PLANE_SEAT_UP).buyNum_;
    return Graph::Easing(capacity_, capacityMax_, capacityImproveMax_, made, 0) + extraSeats;
}

int32_t AirplaneData::GetService(int32_t improveCount) const {
    const int32_t made = improveCount == -1 ? improveQuality_ : improveCount;
    return Graph::Easing(quality_, qualityMax_, qualityImproveMax_, made, 0) +
           IMPROVE_SERVICE_BONUS * S::ImproveBonus();
}

int32_t AirplaneData::GetFuleCostRank() const {
    return fuelEconomy_ <= 100 ? 4 : fuelEconomy_ <= 200 ? 3 : fuelEconomy_ <= 400 ? 2 : 1;
}

int32_t AirplaneData::GetPrice() const {
    constexpr int32_t kLeastRise = 20'000;
    int32_t price = price_;
    // Each one owned adds the same amount, taken from price_ and not from the sum so far. With a
    // price_ of 100,000 and two owned, each adds 50,000 + 20,000, so 240,000 goes into the
    // rounding.
    for (const Ref<game::Airplane>& owned : Game().GetAirplanes())
        if (owned->data_ == this) price += price_ / 2 + kLeastRise;
    return InThisWeather(VfUtil::GetRoundValue(price));
}

int32_t AirplaneData::GetColor() const {
    int32_t color = -1;
    // The loop runs on after a match, so the last one in the list decides.
    for (const Ref<game::Airplane>& plane : Game().airplanes_)
        if (plane->data_ == this) color = plane->color_;
    return color != -1 ? color : AirlineData::My().GetColor(-1);
}

String AirplaneData::GetExplain() const {
    return Macro::Replace(explain_, GetModelAndName());
}

String AirplaneData::GetCapacityText() const {
    if (type_ == Types::Passenger) return Macro::LT(u"<0>席", GetCapacity());
    return type_ == Types::Freighter ? String::Of(GetCapacity()) + u"個" : u"";
}

// ---- Improvements

namespace {

// The cost eases from first to last over possible - 1, because made is at most possible - 1 when
// there is still something to pay for. With 5 possible, made runs from 0 to 4, and the fifth
// improvement costs the full last value.
int32_t NextCost(int32_t first, int32_t last, int32_t possible, int32_t made) {
    return made < possible ? VfUtil::GetRoundValue(Graph::Easing(first, last, possible - 1, made, 0) / 5 * 5)
                           : 0;
}

}  // namespace

int32_t AirplaneData::GetImproveRatio() const {
    const int32_t possible = capacityImproveMax_ + qualityImproveMax_;
    // The division rounds down, so 100 is reached only when nothing is left: 5 of 6 give 83. A
    // model that cannot be improved gives 0 and therefore never earns the bonus in
    // RewardPerfection.
    return possible == 0 ? 0 : (improveCapacity_ + improveQuality_) * 100 / possible;
}

int32_t AirplaneData::GetImproveCapacityCost() const {
    return NextCost(capacityCostInit_, capacityCostMax_, capacityImproveMax_, improveCapacity_);
}

int32_t AirplaneData::GetImproveQualityCost() const {
    return NextCost(qualityCostInit_, qualityCostMax_, qualityImproveMax_, improveQuality_);
}

void AirplaneData::StartImprove(ImproveTypes type) {
    improveType_ = type;
    improveProgress_ = 0;
    BeginLaboWork(LaboWork::Improvement, id_);
}

void AirplaneData::UpdateImproves() {
    // Progress is counted only for a model being improved, as the second condition is not
    // evaluated for the others. The return ends the pass, so models further down the table gain no
    // step in this call.
    for (AirplaneData& model : data())
        if (model.IsImproving() && ++model.improveProgress_ >= model.GetImproveTime())
            return model.CompleteImprove();
}

void AirplaneData::CompleteImprove() {
    const int32_t delay = TellFinished(
        Character::ID_TAVISA, Macro::LT(u"『<co=60,100,200><0></co>』の改良が完了", GetModelAndName()));
    // The event needs the type, so it must be started before improveType_ is cleared below.
    ui::AppData::ExecEvent(EventData::ID_PLANE_IMPROVE, nullptr,
                           Ints::Of({id_, static_cast<int32_t>(improveType_)}), delay);
    if (improveType_ == ImproveTypes::Quality) improveQuality_++;
    if (improveType_ == ImproveTypes::Capacity) improveCapacity_++;
    improveType_ = ImproveTypes::None;
    EndLaboWork(LaboWork::Improvement, id_);
    ui::AppData::TryExecEvent(EventData::ID_NEWS_IMPROVE_AIRPLANE, name_);
}

void AirplaneData::RewardPerfection() const {
    if (GetImproveRatio() < 100) return;
    // The bonus is a single number for the whole game, so one perfected model raises the service
    // of all.
    S::SetImproveBonus(S::ImproveBonus() + 1);
    ui::AppData::ExecEvent(EventData::ID_IMPROVE_BONUS, name_ + u"\t" + String::Of(IMPROVE_SERVICE_BONUS));
}

}  // namespace tarnwick::data
