// The player's aircraft, and the hangars and stands that there are for them.
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/game/Human.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/game/tours/Tourism.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using data::ChipModel;
using data::EventData;
using game::Airplane;
using game::Human;
using map::Building;

namespace {

// Follows the player's aircraft from registration to sale and finds free hangars and stands. An
// aircraft has a record in airplanes_ and may also have an agent of type TYPE_PLANE in the world;
// the GetAirplaneObject lookups lead from the record, its id or a flight to the agent.
// UpdateAirplanes moves the records on by the clock, through Land and FlyHomeInTime. A sold
// aircraft that can't leave at once stays in airplanes_ with sold_ set, so code that means the
// aircraft still owned has to skip it, as GetAirplanes does.
Ref<Human> FirstAircraft(AppData& app, const auto& test) {
    return FirstOf(app.world_->GetObjects<Human>(),
                   [&](const Human& agent) { return agent.type_ == Human::TYPE_PLANE && test(agent); });
}

void Land(AppData& app, const Ref<Airplane>& plane) {
    // The destination becomes the present city first; the test for home and the later flight back
    // both read it.
    plane->city_ = plane->toCity_;
    if (plane->city_ == data::CityData::ID_MY) return plane->ChangeState(Airplane::STATE_AIRPORT);
    plane->ChangeState(Airplane::STATE_COUNTRY);
    // Clears the result of an earlier tour before a new one is made. Retire also reads it, and
    // keeps an aircraft that still has one.
    plane->tourResult_ = nullptr;
    // Without a crew there is no tour, so nothing but the clock holds back the flight home.
    if (!plane->crews_.empty()) app.MakeTour(plane);
}

// Starts the flight home in time, so that the aircraft appears when its arrival is due. If its tour isn't
// over yet, it stays there and comes late.
void FlyHomeInTime(const AppData& app, const Ref<Airplane>& plane) {
    const auto arrival = FirstOf(app.arriveTimeTable_, [&](const game::TimeTable& flight) {
        return flight.plane_ == plane && flight.state_ == game::TimeTable::States::ArriveWait;
    });
    const auto isTouring = [&](const Ref<game::Tourism>& tour) { return tour->plane_ == plane; };
    // Without an arrival in ArriveWait there is nothing to be in time for, and the aircraft stays
    // where it is.
    if (!arrival || std::ranges::any_of(app.tours_, isTouring)) return;
    const int64_t flight = Airplane::GetCruisingTime(*plane, plane->city_);
    // With an appearance due at 15:00 and a flight of two hours, it leaves at 13:00. An aircraft
    // held up by its tour passes this test at the first update after the tour ends.
    if (HotelTime::Time() >= arrival->GetAppearTime() - flight) plane->StartCruising(data::CityData::ID_MY);
}

bool HasPassengers(const Human& agent) {
    using States = game::TimeTable::States;
    return agent.plan_ && (agent.plan_->state_ == States::Boarding || agent.plan_->state_ == States::End);
}

// An aircraft that is away, or has people aboard, brings them home first and leaves then.
void Retire(AppData& app, const Ref<Airplane>& plane) {
    // Frees the hangar at once, even if the aircraft is still away.
    plane->hangar_ = nullptr;
    plane->sold_ = true;
    app.RemoveDepatureTimeTable(plane, true);
    const Ref<Human> agent = app.GetAirplaneObject(plane);
    // It goes at once only if it is at the airport, has no tour result left and its agent isn't on
    // a flight that is boarding or at its end. Otherwise its arrival is kept as well, because
    // FlyHomeInTime needs that to bring it back.
    if (!plane->tourResult_ && plane->state_ == Airplane::STATE_AIRPORT &&
        !(agent && HasPassengers(*agent))) {
        if (agent) agent->Dispose();
        std::erase(app.airplanes_, plane);
        app.RemoveArriveTimeTable(plane);
    }
    // Done in both cases, so that no plan of the schedule still names the sold aircraft.
    for (const auto& plan : app.flightSchedule_->plans_)
        std::erase(plan->planes_, plane);
}

}  // namespace

Ref<Airplane> AppData::RegistAirplane(data::AirplaneData& model, data::AirlineData& owner) {
    // The Ref is copied out of the list, so it stays valid when airplanes_ grows and moves its
    // elements.
    const Ref<Airplane> plane = airplanes_.emplace_back(New<Airplane>(model));
    // S holds the next free id: if it says 7, this aircraft gets 7 and S says 8 afterwards.
    plane->id_ = S::AirplaneId();
    S::SetAirplaneId(plane->id_ + 1);
    plane->owner_ = &owner;
    // A running number within the model, separate from the id, which is shared by all models.
    plane->number_ = model.number_++;
    plane->returnTime_ = HotelTime::Time();
    plane->ChangeState(Airplane::STATE_AIRPORT);
    return plane;
}

void AppData::UpdateAirplanes() {
    for (const Ref<Airplane>& plane : airplanes_) {
        if (plane->state_ == Airplane::STATE_FLIGHT && HotelTime::Time() >= plane->flightEndTime_)
            Land(*this, plane);
        // Tested anew after Land, which may just have put the aircraft into this state; it can
        // then start home in the same update. Sold aircraft are included, since they still have to
        // come back.
        if (plane->state_ == Airplane::STATE_COUNTRY) FlyHomeInTime(*this, plane);
    }
}

// Returns a list of its own, so a caller may sell aircraft while going through it.
AppData::List<Airplane> AppData::GetAirplanes() const {
    List<Airplane> kept = airplanes_;
    std::erase_if(kept, [](const Ref<Airplane>& plane) { return plane->sold_; });
    return kept;
}

int32_t AppData::GetAirplanesNum(bool includeDelivery) const {
    // Here -1 stands for no order. A delivery and a reservation together still add only one.
    const bool isOrdered = S::DeliverPlane() != -1 || S::BuyPlaneReserved() != -1;
    return CountOf(GetAirplanes()) + (includeDelivery && isOrdered);
}

int32_t AppData::GetAirplaneMax() {
    return map_().GetFinishedNum(ChipModel::ID_HANGAR);
}

// Searches all records, so it also finds an aircraft that is sold but not yet gone.
Ref<Airplane> AppData::GetAirplane(int64_t id) const {
    return FirstOf(airplanes_, [&](const Airplane& plane) { return plane.id_ == id; });
}

Ref<Human> AppData::GetAirplaneObject(const Ref<Airplane>& airplane) {
    if (!airplane) return nullptr;
    return FirstAircraft(*this, [&](const Human& agent) { return agent.planeId_ == airplane->id_; });
}

Ref<Human> AppData::GetAirplaneObject(int64_t id) {
    return FirstOf(world_->GetObjects<Human>(), [&](const Human& agent) { return agent.planeId_ == id; });
}

Ref<Human> AppData::GetAirplaneObject(const Ref<game::TimeTable>& plan) {
    return FirstAircraft(*this, [&](const Human& agent) { return agent.plan_ == plan; });
}

// Compares the building itself, not its model. A sold aircraft no longer occupies a hangar.
Ref<Airplane> AppData::GetHangarPlane(const Building& hangar) const {
    return FirstOf(airplanes_,
                   [&](const Airplane& plane) { return !plane.sold_ && plane.hangar_.Get() == &hangar; });
}

AppData::List<Building> AppData::GetVacantHangars(bool withLabo) {
    List<Building> hangars = map_().GetFinishedList(ChipModel::ID_HANGAR);
    std::erase_if(hangars, [&](const Ref<Building>& hangar) { return GetHangarPlane(*hangar) != nullptr; });
    if (!withLabo) return hangars;
    // Each aircraft item under research takes one vacant hangar away: with three vacant and two in
    // research, one is left. Once the list is empty, further items take nothing.
    for (const data::ItemData* subject : data::ItemData::planeItems_)
        if (subject->state_ == data::ItemData::STATE_RESEARCH && !hangars.empty())
            hangars.erase(hangars.begin());
    return hangars;
}

AppData::List<Building> AppData::GetVacantSpots() {
    List<Building> spots = map_().GetFinishedList(ChipModel::ID_SPOT);
    // A stand is taken as long as it is the home_ of an aircraft's agent, wherever that agent is
    // at the moment.
    for (const Ref<Human>& agent : world_->GetObjects<Human>())
        if (agent->type_ == Human::TYPE_PLANE) std::erase(spots, agent->home_);
    return spots;
}

bool AppData::HasHangarForAnother() {
    // A pending purchase will need a hangar itself, so one vacant hangar is then not enough and
    // two are.
    return std::ssize(GetVacantHangars(true)) > (IsPurchasePending() ? 1 : 0);
}

// Wider than the order that GetAirplanesNum counts: a purchase lock of 1 is enough here.
bool AppData::IsPurchasePending() {
    return S::DeliverPlane() != -1 || S::BuyPlaneReserved() != -1 || S::BuyPlaneLock() == 1;
}

void flights::Sell(const Ref<Airplane>& plane) {
    AppData& app = AppData::GetInstance();
    // Paid at once, even if Retire lets the aircraft come home first.
    app.AddMoney(plane->GetPurchasePrice(), AppData::REPORT_SHOP);
    Retire(app, plane);
}

void flights::Receive(const Airplane& plane) {
    AwardTrophiesFor(plane);
    const String name = plane.GetName();
    AppData::TryExecEvent(EventData::ID_FIRST_PLANE, name);
    // Relies on the new aircraft being registered already, so more than one means that it isn't
    // the only one. Sold ones don't count.
    if (AppData::GetInstance().GetAirplanes().size() > 1)
        AppData::TryExecEvent(EventData::ID_SECOND_PLANE, name);
    plane.data_->acquire_ = true;
}

void flights::AwardTrophiesFor(const Airplane& plane) {
    data::Award(AppData::TROPHY_AIRPLANE);
    if (plane.data_->Check(AirplaneData::FLAG_BALLOON)) data::Award(AppData::TROPHY_VELTO);
}

}  // namespace tarnwick::ui
