// The doors between the hall and the apron: through which gate a departure is boarded, through which exit an
// arrival comes in, and when a passenger goes there.
#include "framework/map/data/ChipObject.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/QuestData.h"
#include "game/game/human/Walkers.h"
#include "game/map/building/terminal/BoardingExit.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace walkers;
using map::building::BoardingExit;

namespace {

constexpr RouteGroup kApronWays = Ways(ChipModel::RouteGroups::Taxiway, ChipModel::RouteGroups::Apron);

std::optional<Location> CellOnMap(const Ref<Human>& agent) {
    if (!agent || agent->IsDisposed()) return std::nullopt;
    const Location cell = agent->GetLocation();
    return agent->Map->CheckDataRange(cell.Xi, cell.Yi) ? std::optional(cell) : std::nullopt;
}

std::optional<Location> CellOfAircraft(const Ref<TimeTable>& flight) {
    const std::optional<Location> cell = CellOnMap(flight->planeObject_);
    return cell ? cell : CellOnMap(AppData::GetInstance().GetAirplaneObject(flight));
}

// Those that still need it. On the board, a flight that has left keeps its gate.
int32_t FlightsAt(const Ref<map::Building>& door, const std::vector<Ref<TimeTable>>& flights) {
    return static_cast<int32_t>(std::ranges::count_if(
        flights, [&](const Ref<TimeTable>& flight) { return flight->gate_ == door && !flight->IsOver(); }));
}

// ---- A departure

// In steps, from the last search of the route map. None if that search didn't get there.
std::optional<int32_t> WayToFront(const map::Building& gate) {
    const Location front = gate.LeftTop() + Dir::GetCellOffset(gate.GetRotation() != 0 ? Dir::LEFT : Dir::UP);
    if (!gate.Map().CheckDataRange(front.Xi, front.Yi)) return std::nullopt;
    const auto& node = gate.Map().Route()->Get(front.Xi, front.Yi);
    return node.IsFix() ? std::optional<int32_t>(node.Dist) : std::nullopt;
}

// The gates that the first passenger at the airport can reach. It is assumed that the others can, too.
RouteMap::NearList OpenToPassengers(const TimeTable& flight, const Facilities& gates) {
    for (const Ref<TimeTable::Passenger>& passenger : flight.passengerList_) {
        const Ref<Human>& agent = passenger->human_;
        if (const auto cell = CellOnMap(agent))
            return agent->Map->Route()->GetPassableBuildings(agent.Get(), cell->Xi, cell->Yi, kFootways,
                                                             gates, RouteMap::kNoLimit);
    }
    return {};
}

// Most important is a way from the gate to the aircraft, then one from the hall to the gate. After that, a
// free gate is better, and then a near one.
Ref<map::Building> BestGate(const TimeTable& flight, const Location& aircraft, const Facilities& gates) {
    constexpr int32_t kNoWayToAircraft = 200'100, kNoWayFromHall = 100'000, kInUse = 10'000;
    AppData& app = AppData::GetInstance();
    app.map_().Route()->Update(aircraft.Xi, aircraft.Yi, kApronWays);
    std::vector<int32_t> costs;
    for (const Ref<map::Building>& gate : gates) {
        const int32_t way =
            WayToFront(*gate).value_or(kNoWayToAircraft + CellsBetween(gate->RightBottom(), aircraft));
        costs.push_back(way + kInUse * FlightsAt(gate, app.depatureTimeTable_));
    }
    const RouteMap::NearList open = OpenToPassengers(flight, gates);
    for (size_t i = 0; i < gates.size(); i++) {
        const auto leadsToThisGate = [&](const RouteMap::RouteBuilding& way) {
            return way.Building.Get() == gates[i].Get();
        };
        if (std::ranges::none_of(open, leadsToThisGate)) costs[i] += kNoWayFromHall;
    }
    return map::At(gates, std::ranges::min_element(costs) - costs.begin());
}

void AssignGate(TimeTable& flight, const std::optional<Location>& aircraft) {
    const Facilities gates = AppData::GetInstance().map_().GetFinishedList(ChipModel::ID_BOARDING_GATE);
    if (!gates.empty()) flight.gate_ = aircraft ? BestGate(flight, *aircraft, gates) : ui::Any(gates);
}

// ---- An arrival

// Near exits that have seldom been used are most likely. One that is in use is hardly ever chosen.
Ref<map::Building> PickExit(const RouteMap::NearList& exits) {
    constexpr int32_t kInUse = 1;
    std::vector<int32_t> weights;
    for (const RouteMap::RouteBuilding& way : exits) {
        const bool isInUse = FlightsAt(FacilityOf(way.Building), AppData::GetInstance().arriveTimeTable_) > 0;
        weights.push_back(
            isInUse ? kInUse : way.Distance + 5 * way.Building->GetExtension<BoardingExit>()->count_ + 10);
    }
    const int32_t highest = std::ranges::max(weights);
    for (int32_t& weight : weights)
        if (weight != kInUse) weight = highest - weight + 1;
    const Ref<map::Building> exit = FacilityOf(map::At(exits, VfUtil::RandomChoice(weights)).Building);
    exit->GetExtension<BoardingExit>()->count_++;
    return exit;
}

void AssignExit(TimeTable& flight, const std::optional<Location>& aircraft) {
    const map::GameMap& airport = AppData::GetInstance().map_();
    const Facilities exits = airport.GetFinishedList(ChipModel::ID_BOARDING_EXIT);
    if (exits.empty()) return;
    RouteMap::NearList near;
    if (aircraft)
        near = airport.Route()->GetPassableBuildings(nullptr, aircraft->Xi, aircraft->Yi, kApronWays, exits,
                                                     RouteMap::kNoLimit);
    flight.gate_ = near.empty() ? ui::Any(exits) : PickExit(near);
    flight.gateLoc_ = flight.gate_->RightBottom();
    map::At(flight.gate_->Objects(), 0)->Frame = BoardingExit::kOpen;
}

}  // namespace

void Human::UpdateGate(const Ref<TimeTable>& plan) {
    if (!plan || (plan->gate_ && !plan->gate_->IsDisposed())) return;
    plan->gate_ = nullptr;
    (plan->type_ == TimeTable::Types::Departure ? AssignGate : AssignExit)(*plan, CellOfAircraft(plan));
}

// ---- A passenger

bool Human::CheckBoardingGateTime() const {
    using States = TimeTable::States;
    return plan_ && plan_->gate_ && Check(FLAG_CHECK_IN) &&
           (plan_->state_ == States::CheckIn || plan_->state_ == States::Boarding) &&
           HotelTime::Time() >= plan_->GetBoardingGatherTime();
}

bool Human::GotoBoardingGate() {
    UpdateGate();
    const Ref<Building> gate = plan_ ? plan_->gate_ : nullptr;
    if (!gate) return false;
    if (GetPassableBuildings(std::array{gate}, RouteMap::kNoLimit).empty()) AllowApron(*this);
    task_().AddQueue(gate, 0, kAnyNode);
    task_().AddStay(gate, 0, kAnyNode, 0);
    return true;
}

void Human::RideOnAirplane() {
    flag_ |= FLAG_BOARDING;
    if (const auto ticket = plan_ ? plan_->TicketOf(*this) : nullptr) ticket->isBoarding_ = true;
    const data::QuestData* quest = InvitedTour(*this);
    const int32_t member = quest ? quest->Tour().Search(Character()) : -1;
    if (member == -1) return;
    quest->Tour().satisfaction_[member] = inviteSatisfaction_;
    quest->Tour().satisfactionMax_[member] = GetEvalMax();
}

void walkers::TakeConnectingFlight(Human& arrived) {
    const bool fliesOn = arrived.customerType_ == CustomerTypes::Transit || arrived.IsInvited();
    const Ref<TimeTable> next = arrived.plan_ && fliesOn ? arrived.plan_->departure_ : nullptr;
    arrived.plan_ = next && !next->IsOver() ? next : nullptr;
}

bool walkers::IsInternational(const TimeTable& flight) {
    return flight.city_ && !flight.city_->Check(data::CityData::FLAG_NATIONAL);
}

}  // namespace tarnwick::game
