// An aircraft waits at its stand through check-in and boarding. Passengers walk to it, or come by the stand's
// bus.
#include "game/Macro.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/human/Airside.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/game/human/tasks/Waiting.h"

namespace tarnwick::game {

using namespace airside;
using States = TimeTable::States;

// ---- The bus

namespace airside {

Ref<Human> SendBus(const Human& plane, Spot& stand, const Point& at) {
    const Ref<Human> bus = MakeAgent(plane, Human::TYPE_VEHICLE, VehicleData::ID_PASSENGER_BUS, kApron);
    bus->Position = at;
    // The shared plan_ is what ties bus, aircraft and passengers together. BusOf, SendAboard and
    // RideIdle all go by it.
    bus->plan_ = plane.plan_;
    bus->inviteQuestId_ = plane.inviteQuestId_;
    stand.bus_ = bus;
    return plane.GetWorld().Add(bus);
}

Ref<Human> BusOf(const Human& traveller) {
    // Works for the aircraft as well as for a passenger, as both carry the plan_ of the flight.
    for (const Ref<Human>& agent : Everybody(traveller))
        if (IsVehicle(*agent, VehicleData::ID_PASSENGER_BUS) && agent->plan_ == traveller.plan_) return agent;
    return nullptr;
}

Point BusStop(const map::Building& gate) {
    return gate.map_().GetCellCenter(gate.LeftTop() + Dir::GetCellOffset(GameMap::Facing(gate)));
}

void SendAboard(Human& bus) {
    // The list must not be empty. The entry is removed before the rider is looked for, so a rider
    // who can't be found, or an aircraft that is gone, doesn't hold up those behind.
    const int32_t charaId = bus.crew_.front().charaId;
    bus.crew_.erase(bus.crew_.begin());
    const Ref<Human> plane = AppData::GetInstance().GetAirplaneObject(bus.plan_);
    for (const Ref<Human>& rider : Everybody(bus)) {
        const bool isNext = rider->state_ == Human::STATE_RIDE && rider->charaId_ == charaId;
        if (!plane || !isNext || rider->plan_ != bus.plan_) continue;
        // The rider appears where the bus stands and then walks to the aircraft. One call lets off
        // one rider.
        rider->Position = bus.Position;
        KeepTo(*rider, ChipModel::RouteGroups::Apron);
        rider->task_().AddFlagOn(Human::FLAG_SKIP_OK);
        WalkTo(*rider, Point(plane->Position));
        rider->task_().AddRideOnAirplane(plane->Id());
        return rider->ChangeState(Human::STATE_NORMAL);
    }
}

data::QuestData* RequestedTour(const TimeTable& flight) {
    data::QuestData* quest = data::QuestData::Find(flight.questId_);
    return quest && quest->type_ == data::QuestData::Types::Tour ? quest : nullptr;
}

// A passenger who hasn't checked in by now misses the flight. But if the flight was made for a requested
// tour, it waits until midnight for members who are still in line.
bool IsExpectedAboard(const Human& traveller) {
    // Bus and aircraft both ask this, the bus through RideIdle and the aircraft through
    // IsYetToBoard, so they wait by the same rule.
    if (traveller.Check(Human::FLAG_CHECK_IN)) return true;
    const Ref<TimeTable>& flight = traveller.plan_;
    return flight && RequestedTour(*flight) && traveller.inviteQuestId_ == flight->questId_ &&
           !traveller.Check(Human::FLAG_EXIT) && HotelTime::Time() < GameCalender(flight->time_).At(24);
}

std::vector<data::Character*> PassengersAboard(const TimeTable& flight) {
    std::vector<data::Character*> aboard;
    for (const Ref<Passenger>& passenger : flight.passengerList_)
        if (passenger->isBoarding_) aboard.push_back(passenger->chara_);
    return aboard;
}

}  // namespace airside

void Human::RideOnBus() {
    const Ref<Human> bus = BusOf(*this);
    if (!bus) return;
    // Riders are appended here and SendAboard takes them from the front, so they get off in the
    // order in which they got on. Without a bus, the passenger's state is left as it is.
    bus->crew_.push_back({charaId_});
    ChangeState(STATE_RIDE);
}

namespace tasks {
namespace {

// ---- Check-in

void Announce(TimeTable& flight) {
    if (!flight.announce_ && HotelTime::Time() >= flight.GetAnnounceTime()) {
        // Only the message depends on this. The flag and the counter go on for other flights too,
        // as WaitForCheckIn needs them to call the passengers.
        if (flight.questId_ != -1 || !flight.IsOtherPlane()) {
            AppData::GetInstance().bulletinBoard_->SetMessage(
                form::Macro::LT(u"<0>行き <co=60,100,200><1></co>の搭乗を開始します。",
                                flight.city_->name_ + u"\t" + flight.GetFlightNo()));
        }
        flight.announce_ = true;
        flight.announceFrame_ = 0;
    }
    // Counts from the very frame of the announcement, which therefore ends with 1 and not 0.
    if (flight.announce_) flight.announceFrame_++;
}

void BringBusToGate(const Human& plane, TimeTable& flight) {
    constexpr int64_t kAhead = 30 * GameCalender::TIME_MINUTE;
    if (flight.busChecked_ || HotelTime::Time() < flight.GetBoardingTime() - kAhead) return;
    // Set before the stand and the gate are looked at, so the question is settled once per flight.
    // With boarding at 10:00 it comes up at 9:30, and a stand that has no bus then gets none
    // later.
    flight.busChecked_ = true;
    const Ref<map::Building> place = Under(plane, ChipModel::ID_SPOT);
    const Ref<Spot> stand = place ? place->GetExtension<Spot>() : nullptr;
    if (!stand || !stand->IsShowBus() || !flight.gate_) return;
    const Ref<Human> bus = SendBus(plane, *stand, BusStop(*flight.gate_));
    bus->dir_ = (GameMap::Facing(*flight.gate_) + 3) % Dir::END;
    bus->task_().AddRideIdle();
}

void OpenGate(const Human& plane, TimeTable& flight) {
    // The state changes first, so boarding begins even if the aircraft has no stand with a
    // marshaller to turn towards it.
    flight.ChangeState(States::Boarding);
    const Ref<Spot> stand = StandOf(plane);
    if (!stand) return;
    stand->marshallerDir_ = Opposite(plane.dir_);
    stand->ChangeMarshallerState(Marshaller::Idle);
}

bool IsGoingToFacility(const Human& customer) {
    if (!customer.targetBuild_ || customer.targetNodeArrived_) return false;
    const ChipModel& model = FacilityOf(*customer.targetBuild_).Model();
    return model.Check(ChipModel::FLAG_VISIT) || IsBench(model);
}

void CallToGate(const Human& plane) {
    // The colour is above the range of int32_t and so needs the explicit cast.
    constexpr int32_t kStartledFrames = 20, kBlue = static_cast<int32_t>(0xFF0C45FB);
    for (const Ref<Human>& customer : Everybody(plane)) {
        if (!IsCustomer(*customer) || customer->plan_ != plane.plan_ || customer->CheckDisbandGroup())
            continue;
        // The flag goes to each customer of the flight who passes the test above, also to those
        // who aren't sent off now because they carry goods, need the security check or have
        // already reached their facility.
        customer->flag_ |= Human::FLAG_BOARDING_ANNOUNCE;
        if (!IsGoingToFacility(*customer) || customer->isCarry_ ||
            customer->Check(Human::FLAG_NEED_SECURTYCHECK))
            continue;
        // The old errand must be dropped before the way to the gate is planned, or clearing would
        // take the new tasks away with it.
        customer->ClearQueue();
        customer->task_().Clear();
        if (customer->GotoBoardingGate()) {
            customer->SetFukidashi(u"！", kStartledFrames, 0, kBlue,
                                   velto::framework::world::objects::BalloonStyle::Normal);
        }
    }
}

void WaitForCheckIn(Human& plane, TimeTable& flight) {
    constexpr int32_t kUnderstood = 60;  // frames after the announcement
    plane.UpdateGate();
    Announce(flight);
    BringBusToGate(plane, flight);
    if (HotelTime::Time() >= flight.GetBoardingTime()) OpenGate(plane, flight);
    const bool hasOpened = flight.state_ == States::Boarding;
    // The call goes out once: at count 60, or at the opening if that comes sooner. If the gate
    // opens at count 25, it comes then, and from the next frame on BoardingIdle no longer gets
    // here. If it opens at 80, the call has already been made.
    if (flight.announceFrame_ == kUnderstood || (hasOpened && flight.announceFrame_ < kUnderstood))
        CallToGate(plane);
}

// ---- Boarding

bool IsYetToBoard(const Passenger& passenger) {
    const Ref<Human>& agent = passenger.human_;
    // The agent is checked before IsExpectedAboard, which needs a living one.
    return !passenger.isBoarding_ && agent && !agent->IsDisposed() && IsExpectedAboard(*agent);
}

// True when everybody is aboard. Passengers whose bus no longer exists board directly.
bool FinishBoarding(const Human& plane, const Task& task) {
    constexpr int32_t kEvery = 20;
    const Ref<Passenger> next = NextToBoard(*plane.plan_);
    if (!next) return true;
    // Looking for the bus goes through all agents, so it is done only in every 20th frame, and
    // only if the next passenger is still marked as riding.
    if (next->human_->state_ != Human::STATE_RIDE || task.Frame % kEvery != 0 || BusOf(plane)) return false;
    for (const Ref<Passenger>& passenger : plane.plan_->passengerList_) {
        if (!IsYetToBoard(*passenger) || passenger->human_->state_ != Human::STATE_RIDE) continue;
        passenger->human_->RideOnAirplane();
        passenger->human_->Dispose();
    }
    return true;
}

void NoteTakings(Airplane& record, const TimeTable& flight) {
    record.lastCruiseCrewNum_ = static_cast<int32_t>(PassengersAboard(flight).size());
    record.lastCruiseProfit_ = 0;
    // Adds up the fares of the whole list, while the number above counts only those aboard.
    for (const Ref<Passenger>& passenger : flight.passengerList_)
        record.lastCruiseProfit_ += passenger->fare_;
}

void PlanReturn(const TimeTable& flight) {
    const Ref<TimeTable> arrival = flight.MakeArrive();
    arrival->questId_ = flight.questId_;
    if (const data::QuestData* tour = RequestedTour(flight)) {
        // A tour comes back a month after the day of its departure, at a fixed hour. Other flights
        // keep the time that MakeArrive has given them.
        arrival->time_ =
            GameCalender(flight.time_).At(HotelTime::TOUR_ARRIVE_HOUR) + GameCalender::TIME_MONTH;
        // If the tour has failed because somebody is missing, the others come back like ordinary passengers.
        if (tour->state_ != data::QuestData::STATE_CHALLENGE) arrival->questId_ = -1;
    }
    arrival->crew_ = PassengersAboard(flight);
    AppData& app = AppData::GetInstance();
    app.arriveTimeTable_.push_back(arrival);
    app.UpdateFlightNo();
}

// Tells the player why the aircraft leaves empty: without a security check, nobody can board an international
// flight.
void ExplainEmptySeats(const GameMap& airport, const TimeTable& flight) {
    // Speaks up only if seats were booked and nobody came. A flight without bookings, or one made
    // for a quest, gives no hint.
    if (flight.questId_ != -1 || flight.passengerList_.empty() || !PassengersAboard(flight).empty()) return;
    if (IsInternational(flight) && airport.GetModelNum(ChipModel::ID_SECURITY_CHECK) == 0)
        AppData::TryExecEvent(data::EventData::ID_PASSENGER_ZERO_SECURITY, flight.city_->name_);
}

// A requested tour fails if one of its members has missed the flight.
void CallOffIncompleteTour(const TimeTable& flight) {
    data::QuestData* tour = RequestedTour(flight);
    // An empty passenger list satisfies all_of, so such a tour isn't called off here.
    if (tour && !std::ranges::all_of(flight.passengerList_, &Passenger::isBoarding_))
        tour->CallOff(data::EventData::ID_TOUR_MISSED);
}

void CloseDoors(Human& plane, TimeTable& flight) {
    plane.ChangeState(Human::STATE_NORMAL);
    flight.ChangeState(States::End);
    if (const Ref<Spot> stand = StandOf(plane)) stand->ChangeMarshallerState(Marshaller::Go);
    if (const Ref<Airplane> record = plane.GetPlane(); record && flight.questId_ == -1)
        NoteTakings(*record, flight);
    if (!flight.IsOtherPlane()) {
        // Has to come before PlanReturn, which reads the state of the quest to decide whether the
        // return flight still belongs to the tour.
        CallOffIncompleteTour(flight);
        PlanReturn(flight);
        ExplainEmptySeats(plane.map_(), flight);
    }
    plane.GoRunWay();
    if (const AirlineData* airline = plane.airlineCompany_;
        airline && airline->id_ == AirlineData::ID_AIRSHIP)
        AppData::ExecEvent(airline->GetReturnEvent());
}

}  // namespace

Ref<Passenger> NextToBoard(const TimeTable& flight) {
    // Goes by the order of the list. Someone already on the way out is passed over and doesn't
    // keep the aircraft waiting.
    for (const Ref<Passenger>& passenger : flight.passengerList_)
        if (IsYetToBoard(*passenger) && !passenger->human_->Check(Human::FLAG_EXIT)) return passenger;
    return nullptr;
}

Outcome BoardingIdle(Human& plane, Task& task) {
    const Ref<TimeTable> flight = plane.plan_;
    // An aircraft without a flight is treated like a canceled one, which also keeps the branches
    // below from using a null flight.
    switch (flight ? flight->state_ : States::Canceled) {
        case States::Canceled:
            return Outcome::Ends;
        case States::CheckIn:
            // OpenGate changes the state in here, so the Boarding branch takes over in the next
            // frame.
            WaitForCheckIn(plane, *flight);
            return Outcome::Stays;
        case States::Boarding:
            plane.UpdateGate();  // the gate may have been demolished
            if (!FinishBoarding(plane, task)) return Outcome::Stays;
            CloseDoors(plane, *flight);
            return Outcome::Ends;
        case States::End:
            plane.GoRunWay();
            return Outcome::Ends;
        default:
            return Outcome::Stays;
    }
}

Outcome RideIdle(Human& bus, Task&) {
    bool hasRiders = false;
    for (const Ref<Human>& customer : Everybody(bus)) {
        if (!IsCustomer(*customer) || customer->plan_ != bus.plan_ || !IsExpectedAboard(*customer)) continue;
        // One expected passenger outside is enough to keep the bus. With two of three aboard it
        // stays, and it leaves in the frame in which the third is found riding.
        if (customer->state_ != Human::STATE_RIDE) return Outcome::Stays;
        hasRiders = true;
    }
    // Without riders or without an aircraft, the bus just fades out at the gate. Passengers still
    // marked as riding are then put aboard by FinishBoarding.
    if (const Ref<Human> plane = AppData::GetInstance().GetAirplaneObject(bus.plan_); plane && hasRiders) {
        KeepTo(bus, ChipModel::RouteGroups::Apron);
        WalkTo(bus, plane->GetBusPoint());
        bus.task_().AddDir(plane->dir_);
        bus.task_().AddGetOff();
    }
    bus.task_().AddFadeOut(kQuickFade);
    return Outcome::Ends;
}

}  // namespace tasks
}  // namespace tarnwick::game
