// The ship's passengers step onto the pier. Most come to see the airport, and some of those decide to fly.
#include "game/game/human/Airside.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game::airside {

namespace {

// On another airline's flight, twice as many seats can be sold as its passengers take when they arrive.
bool HasSeatLeft(const TimeTable& flight) {
    // Quest flights and those whose data has FLAG_HELI take no visitor, however many seats are
    // free.
    if (flight.questId_ != -1 || (flight.data_ && flight.data_->Check(AirplaneData::FLAG_HELI))) return false;
    const int32_t booked = ui::CountOf(flight.passengerList_);
    // With GetSeatNum() at 50, the flight still takes a visitor at 99 bookings, but not at 100.
    if (flight.IsOtherPlane()) return booked < 2 * flight.airlineCompany_->GetSeatNum();
    // A flight without a plane has no capacity to compare with, so it counts as full.
    return flight.plane_ && booked < flight.plane_->GetCapacity();
}

void PerhapsBook(const Ref<Human>& visitor) {
    constexpr int32_t kOneIn = 3;
    // This copies the list, but not the flights in it. Full ones can be erased here without
    // leaving the real timetable, while a booking below still reaches the real flight.
    std::vector<Ref<TimeTable>> flights = AppData::GetInstance().depatureTimeTable_;
    std::erase_if(flights,
                  [](const Ref<TimeTable>& flight) { return flight->IsOver() || !HasSeatLeft(*flight); });
    if (flights.empty() || VfUtil::Random(kOneIn) != 0) return;

    const Ref<TimeTable> flight = ui::Any(flights);
    flight->passengerList_.emplace_back(New<Passenger>(visitor->Character()))->human_ = visitor;
    visitor->baggage_ = flight->IsOtherPlane() ? Human::Baggages::SuitCase : Human::Baggages::SuitCase2;
    visitor->reserved_ = true;
    visitor->backpack_ = visitor->Character().gender_;
    visitor->plan_ = flight;
}

// Sends the visitor along the front of the terminal.
void HeadForAirport(const Ref<Human>& visitor) {
    // Only an exit in column 0 will do. Without one the visitor gets neither a route nor a
    // booking.
    const auto path = ui::FirstOf(visitor->map_().entryPoints_[GameMap::kOnFoot],
                                  [](const auto& one) { return one.exitData_->loc_.Xi == 0; });
    if (!path) return;
    const Point end = path->GetExitPosition(visitor.Get());
    visitor->task_().AddPasserRoute(path->exit_.Xi, path->exit_.Yi, Location::Null, false, true, end.X,
                                    end.Y);
    PerhapsBook(visitor);
}

void HeadForTown(Human& visitor) {
    const GameMap& airport = visitor.map_();
    const auto path = ui::FirstOf(airport.entryPoints_[GameMap::kOnFoot], [&](const auto& one) {
        return one.exitData_->loc_.Yi == airport.Height() - 1 && !one.CheckRoutePort();
    });
    if (!path) return;
    WalkTo(visitor, path->GetExitPosition(&visitor));
    visitor.task_().AddRemove();
}

}  // namespace

void GoAshore(Human& ship) {
    constexpr int32_t kOneInPassesBy = 6, kOneInIsBrief = 5;
    constexpr Point kGangway(-28, -2);
    const Ref<Human> visitor = MakeAgent(ship, Human::TYPE_CUSTOMER, ship.crew_.front().charaId, kFootways);
    // The front entry has been read, so it can go now. GetOff sees by the empty list that the ship
    // is done, and doesn't call this with an empty one.
    ship.crew_.erase(ship.crew_.begin());
    visitor->Position = ship.Position + PointF(kGangway);
    visitor->dir_ = Dir::LEFT;
    // Random(6) is 0 for about one visitor in six, who goes to town. The others go to the airport.
    visitor->forceGuest_ = VfUtil::Random(kOneInPassesBy) != 0;
    visitor->longVisitGuest_ = VfUtil::Random(kOneInIsBrief) != 0;
    MoveTo(*visitor, visitor->Position - PointF(Point(GameMap::STEP_X, GameMap::STEP_Y)));
    visitor->forceGuest_ ? HeadForAirport(visitor) : HeadForTown(*visitor);
    ship.GetWorld().Add(visitor);
}

}  // namespace tarnwick::game::airside
