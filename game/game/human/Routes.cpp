// Where an aircraft goes: to a hangar, to a stand or to a runway. Each of the three functions queues all
// tasks of the manoeuvre at once.
#include "game/S.h"
#include "game/game/human/Airside.h"
#include "game/ui/Fukidashi.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace airside;

namespace {

constexpr int32_t kPause = 10;  // frames around a start or a stop of the engines
constexpr RouteGroup kTaxiways = Ways(ChipModel::RouteGroups::Taxiway);
constexpr RouteGroup kTaxiwaysAndRunways =
    Ways(ChipModel::RouteGroups::Taxiway, ChipModel::RouteGroups::Runway);

void SetOut(Human& plane, RouteGroup ways) {
    plane.routeGroup_ = ways;
    plane.ChangeState(Human::STATE_NORMAL);
}

std::vector<Point> CornersTo(const Human& plane, const Point& goal) {
    std::vector<Location> cells;
    return plane.map_().GetPlaneRoute(Point(plane.Position), goal, cells, -1);
}

void Taxi(Human& plane, const std::vector<Point>& corners, bool stops) {
    // The last corner is recognised by its address, not by its value, so a route that passes the
    // same point twice still has only one stop. An empty route adds no task.
    for (const Point& corner : corners)
        plane.task_().AddTaxing(corner.X, corner.Y, stops && &corner == &corners.back());
}

Location CellAt(const Point& point) {
    return AppData::GetCellLocation(point.X, point.Y);
}

// A helicopter or a balloon flies on in its direction, turns once, and comes down on the place.
void FlyTo(Human& plane, const map::Building& place) {
    constexpr int32_t kSlowing = 10, kSlowingFrames = 21, kNoRunway = -1;
    const Point goal = place.GetCenter(), half(0, GameMap::STEP_Y / 2);
    // Both points are moved by half a cell in Y before the lookup, and the same half is taken off
    // the corner again, so that the corner fits the aircraft's own position.
    const Location from = CellAt(Point(plane.Position) + half), to = CellAt(goal + half);
    const bool alongX = plane.dir_ == Dir::RIGHT || plane.dir_ == Dir::LEFT;
    // Each leg changes one cell coordinate. From cell (2, 3) to (7, 9) the corner is (2, 9) when
    // facing RIGHT or LEFT, and (7, 3) otherwise.
    const Point corner = AppData::GetCellCenter(alongX ? from.Xi : to.Xi, alongX ? to.Yi : from.Yi) - half;
    const PointF way = WayTo(plane.Position, corner);

    HumanTask& tasks = plane.task_();
    // An aircraft already in the air skips the start of the engines and the climb.
    if (plane.Position.H <= 1) {
        tasks.AddPropSpeed(kFullPower);
        tasks.AddAscend();
    }
    tasks.AddDir(Human::GetHumanDirect(way.X, way.Y));
    tasks.AddFly(corner, false);
    if (place.ModelId() == ChipModel::ID_SPOT)
        tasks.AddMarshallerChange(static_cast<int32_t>(Marshaller::Straight));
    tasks.AddFly(goal, true);
    tasks.AddWait(kPause);
    tasks.AddBalloonDir();
    tasks.AddLanding(kNoRunway);
    tasks.AddPropSpeed(kSlowing);
    tasks.AddWait(kSlowingFrames);
    tasks.AddPropSpeed(kStopped);
    tasks.AddWait(kPause);
}

// An aircraft keeps the runway until it has left it.
void NoteRunway(Human& plane) {
    if (plane.map_().GetRunway(plane)) plane.landingCheck_ = true;
}

}  // namespace

namespace airside {

// The nearest hangar that can be reached; if there is none, the nearest of the others.
Ref<map::Building> NearestHangar(const Human& plane, const Facilities& hangars) {
    const Location from = plane.GetLocationOnMap();
    const RouteMap::NearList near = plane.map_().Route()->GetNearBuildings(
        &plane, from.Xi, from.Yi, GameMap::kAirfield, hangars, RouteMap::kNoLimit);
    return near.empty() ? nullptr : FacilityOf(near.front().Building);
}

void TaxiTo(Human& plane, const Point& goal) {
    Taxi(plane, CornersTo(plane, goal), true);
}

void ShutDown(Human& plane) {
    plane.task_().AddWait(kPause);
    plane.task_().AddPropSpeed(kStopped);
    plane.task_().AddWait(kPause);
}

bool LeaveIfSold(Human& plane) {
    const Ref<Airplane> record = plane.GetPlane();
    if (!record || !record->sold_) return false;
    std::erase(AppData::GetInstance().airplanes_, record);
    plane.planeId_ = -1;
    // The result is not passed on: if no runway is found, GoRunWay sets reserveGoRunway_ to at
    // least 1, which keeps ActionPlane from choosing anything else.
    plane.GoRunWay();
    return true;
}

}  // namespace airside

// ---- What an idle one does

namespace {

// Takes the first match in the order of the timetable, without comparing times. A null record
// matches nothing, so another airline's aircraft gets no flight here.
Ref<TimeTable> NextDeparture(const Ref<Airplane>& record) {
    for (const Ref<TimeTable>& flight : AppData::GetInstance().depatureTimeTable_)
        if (record && flight->plane_ == record && flight->state_ == TimeTable::States::CheckIn) return flight;
    return nullptr;
}

bool PreparesDeparture(Human& plane) {
    constexpr int64_t kToStand = 7 * GameCalender::TIME_HOUR, kReady = 3 * GameCalender::TIME_HOUR;
    const TimeTable& flight = *plane.plan_;
    if (plane.state_ != Human::STATE_HOME || flight.type_ != TimeTable::Types::Departure ||
        flight.state_ != TimeTable::States::CheckIn)
        return false;
    // With 8 hours left nothing is done; with 5 the aircraft moves to a stand unless it is on one;
    // with 3 or fewer, even past the time, it waits for boarding. False tells ActionPlane to go
    // on, which may then take it back to its hangar.
    const int64_t left = flight.time_ - HotelTime::Time();
    if (left > kReady)
        return left <= kToStand && !Under(plane, ChipModel::ID_SPOT) && plane.GoApronSpot(true);
    plane.task_().AddBoardingIdle();
    return true;
}

bool NeedsStand(const Human& plane) {
    if (!plane.plan_) return false;
    return plane.plan_->state_ != TimeTable::States::CheckIn ||
           GameCalender(plane.plan_->time_).DayNumber() == HotelTime::Calender().DayNumber();
}

void ReturnToHangar(Human& plane) {
    constexpr float kNearEnough = 5;
    if (const auto stand = Under(plane, ChipModel::ID_SPOT); stand && stand == plane.home_) {
        if (NeedsStand(plane)) return;
        plane.home_ = nullptr;
    }
    // Comparing squares saves a root. An aircraft within 5 units of the hangar's centre counts as
    // being there; without this, each idle call would queue the same trip again.
    if (WayTo(plane.Position, plane.hangar_->GetCenter()).Length2() > kNearEnough * kNearEnough)
        plane.GoHangar(0);
}

}  // namespace

void Human::ActionPlane() {
    if (reserveGoRunway_ > 0) return;
    const Ref<Airplane> record = GetPlane();
    // A cancelled flight is dropped first, so that the same call can already take the next one.
    if (plan_ && plan_->state_ == TimeTable::States::Canceled) plan_ = nullptr;
    if (!plan_) plan_ = NextDeparture(record);

    if (isDelivery_ && !hangar_) {
        if (GoHangar(0)) return;
        // A helicopter has landed on the runway, and has to leave it.
        if (map_().GetRunway(*this)) return task_().AddGoHangar();
        if (!record) return task_().AddDeliveryFinish();  // it lives on its stand until there is a hangar
    }
    // As long as it has a flight, a sold aircraft isn't removed, because LeaveIfSold is asked only
    // without a plan.
    if (plan_ ? PreparesDeparture(*this) : LeaveIfSold(*this)) return;
    if (!plan_ && !record && !isDelivery_) {  // another airline's aircraft, whose flight was cancelled
        GoRunWay();
        return;
    }
    if (record) hangar_ = record->hangar_;
    // Requiring an empty task queue keeps a second manoeuvre from being queued behind one that
    // still runs.
    if (state_ == STATE_HOME && Stands(hangar_) && task_().Empty()) ReturnToHangar(*this);
}

// ---- To a hangar

bool Human::GoHangar(int32_t wait) {
    // The hangar in its record comes first, then the one it already has, and only if neither
    // stands, the nearest vacant one.
    if (const Ref<Airplane> record = GetPlane(); record && Stands(record->hangar_)) hangar_ = record->hangar_;
    if (!Stands(hangar_)) hangar_ = NearestHangar(*this, AppData::GetInstance().GetVacantHangars());
    if (!hangar_) return false;
    home_ = hangar_;
    SetOut(*this, kTaxiwaysAndRunways);

    HumanTask& tasks = task_();
    if (FliesVertically(*this)) {
        FlyTo(*this, *hangar_);
    } else {
        // The wait is split around the start of the engines: 30 gives 15 and 15 frames, 25 gives
        // 12 and 12.
        if (wait > 0) tasks.AddWait(wait / 2);
        if (propSpeed_ < kIdling) tasks.AddPropSpeed(kIdling);
        if (wait > 0) tasks.AddWait(wait / 2);
        TaxiTo(*this, hangar_->GetCenter());
        ShutDown(*this);
        ResetTaxingOrder(0);
    }
    if (isDelivery_) tasks.AddDeliveryFinish();
    tasks.AddSetBeacon(kBeaconOff);
    // The state changes only when this task's turn comes, so for ActionPlane the aircraft isn't
    // idle at home while it is under way.
    tasks.AddState(STATE_HOME);
    // This runs at once and not as a task, as it must see the runway on which the aircraft is now.
    NoteRunway(*this);
    return true;
}

// ---- To a stand

namespace {

// The stand from which an invited guest has the shortest walk to the place that the player has chosen for
// him.
Ref<map::Building> StandForGuest(const Human& plane, const Facilities& stands) {
    const bool departs = plane.plan_ && plane.plan_->type_ == TimeTable::Types::Departure;
    const Location sight(S::GuidespotX(), S::GuidespotY());
    Ref<map::Building> best;
    int32_t shortest = INT32_MAX;
    for (const Ref<map::Building>& gate :
         plane.map_().GetModelList(departs ? ChipModel::ID_BOARDING_GATE : ChipModel::ID_BOARDING_EXIT)) {
        const Location door = gate->RightBottom();
        for (const Ref<map::Building>& stand : stands) {
            const int32_t walk = CellsBetween(sight, door) + CellsBetween(door, stand->RightBottom());
            if (walk >= shortest) continue;
            shortest = walk;
            best = stand;
            break;
        }
    }
    // Null if the airport has no such gate; GoApronSpot then chooses as for other aircraft.
    return best;
}

RouteMap::NearList ReachableByTaxi(const Human& plane, const Location& from, const Facilities& places) {
    return plane.map_().Route()->GetPassableBuildings(&plane, from.Xi, from.Yi, GameMap::kAirfield, places,
                                                      RouteMap::kNoLimit);
}

// The start of the runway from which it will probably take off.
Location StandByCell(const Human& plane) {
    const GameMap& airport = plane.map_();
    // Looks first for the runway that the map holds for this aircraft, then for the one beneath
    // it. Without either, its own cell serves as the start, so both searches in HandiestStand
    // begin at the same place.
    Ref<RunWay> runway = airport.GetRunway(plane);
    if (!runway) runway = airport.GetRunway(ToInt(plane.Position.X), ToInt(plane.Position.Y));
    return runway ? CellAt(runway->GetStandByPoint()) : plane.GetLocationOnMap();
}

// A stand near the start of the runway. For an arrival, the way to the stand counts, too.
Ref<map::Building> HandiestStand(const Human& plane, const Facilities& stands, bool departs) {
    constexpr int32_t kNoWayOut = 1000, kWayInPercent = 80;
    if (stands.empty()) return nullptr;
    const RouteMap::NearList waysIn = ReachableByTaxi(plane, plane.GetLocationOnMap(), stands);
    if (waysIn.empty()) return nullptr;
    const RouteMap::NearList waysOut = ReachableByTaxi(plane, StandByCell(plane), stands);
    const auto costOf = [&](const RouteMap::RouteBuilding& in) {
        const auto out = std::ranges::find(waysOut, in.Building, &RouteMap::RouteBuilding::Building);
        // A stand without a way to the runway costs 1000 more, so that it normally loses to any
        // stand that has one.
        if (out == waysOut.end()) return in.Distance + kNoWayOut;
        // Take stand A with a way in of 50 and a way out of 20, and stand B with 10 and 40. For a
        // departure they cost 20 and 40, so A wins; for an arrival 20 + 40 = 60 and 40 + 8 = 48,
        // so B wins.
        return out->Distance + (departs ? 0 : in.Distance * kWayInPercent / 100);
    };
    return FacilityOf(std::ranges::min_element(waysIn, {}, costOf)->Building);
}

}  // namespace

bool Human::GoApronSpot(bool depature) {
    constexpr int32_t kFramesToClear = 40;
    AppData& app = AppData::GetInstance();
    const Facilities vacant = app.GetVacantSpots();
    if (vacant.empty()) return false;
    const bool flies = FliesVertically(*this);
    Ref<Building> stand = IsInvited() ? StandForGuest(*this, vacant) : nullptr;
    if (!stand) stand = flies ? vacant.front() : HandiestStand(*this, vacant, depature);
    // Up to here home_, the state and the tasks are unchanged, so a caller can try something else
    // after false.
    if (!stand) return false;
    home_ = stand;
    SetOut(*this, kTaxiwaysAndRunways);

    if (flies) {
        FlyTo(*this, *stand);
        app.UsingOffRunway(*this, kFramesToClear);
    } else {
        TaxiTo(*this, stand->GetCenter());
        ShutDown(*this);
        ResetTaxingOrder(0);
        NoteRunway(*this);
    }
    task_().AddState(STATE_HOME);
    return true;
}

// ---- To a runway

namespace {

// The nearest one, unless it is in use or other aircraft are on their way to it. Null if there is none.
Ref<RunWay> ChooseRunway(const Human& plane) {
    constexpr int32_t kTaken = 1000, kForEachAhead = 8;
    const GameMap& airport = plane.map_();
    std::vector<map::MapChip*> starts;
    for (const Ref<RunWay>& runway : airport.runways_)
        if (map::MapChip* start = airport.GetCell(runway->GetStartPoint())) starts.push_back(start);
    if (starts.empty()) return nullptr;

    const auto runwayAt = [&](const map::VfMapChip* chip) {
        return airport.GetRunway(Location(chip->Xi(), chip->Yi()));
    };
    const Location from = plane.GetLocationOnMap();
    const RouteMap::NearList ways = airport.Route()->GetPassableMapchips(
        &plane, from.Xi, from.Yi, GameMap::kAirfield, starts, RouteMap::kNoLimit);
    // If none can be reached, one start is picked regardless of the distance, so that the aircraft
    // still gets a runway.
    if (ways.empty()) return runwayAt(ui::Any(starts));

    const auto costOf = [&](const RouteMap::RouteBuilding& way) {
        const Ref<RunWay> runway = runwayAt(way.Chip);
        if (!runway) return way.Distance;
        // A runway whose usingOffWait_ is not 0 doesn't count as taken, even while usingPlane_ is
        // set.
        const bool isTaken = runway->usingPlane_ && runway->usingOffWait_ == 0;
        // A taken runway at distance 30 with a busy_ of 2 costs 30 + 1000 + 16 = 1046 and loses to
        // a free one at distance 60.
        return way.Distance + (isTaken ? kTaken : 0) + kForEachAhead * runway->busy_;
    };
    return runwayAt(std::ranges::min_element(ways, {}, costOf)->Chip);
}

// Only an aircraft at its stand or in its hangar is pushed back. One that changes to another runway on its
// way turns by itself.
bool NeedsPushBack(const Human& plane, const Point& firstCorner) {
    if (!Stands(plane.home_)) return false;
    const Point half(GameMap::STEP_X / 2, GameMap::STEP_Y / 2);
    const int32_t way =
        Dir::GetDirect(CellAt(Point(plane.Position) + half), CellAt(firstCorner + half), false);
    return ModelOf(plane).Check(AirplaneData::FLAG_TOWING) && way == Opposite(plane.dir_);
}

// The tug pushes the aircraft for two cells. If the first corner is very near, it only pushes it there, and
// that corner is left out of the aircraft's way.
void SendTug(Human& plane, std::vector<Point>& corners) {
    constexpr float kVeryNear = 30;
    constexpr int32_t kBeforeNose = 5;
    const Ref<Human> tug = MakeAgent(plane, Human::TYPE_VEHICLE, VehicleData::ID_TOWING_CAR, kApron);
    tug->Position = plane.GetTowingPoint() + Dir::GetIsometricOffset(plane.dir_) * kBeforeNose;
    tug->dir_ = Opposite(plane.dir_);
    tug->towingPlane_ = RefTo(&plane);

    Point goal = corners.front();
    if (const PointF way = WayTo(plane.Position, goal); way.Length() > kVeryNear) {
        const float twoCells = Point(2 * GameMap::STEP_X, 2 * GameMap::STEP_Y).Length();
        goal = Point(plane.Position + way.Normalize() * twoCells);
    } else {
        // goal is a copy, so it stays valid when the corner is erased. Erasing keeps the aircraft
        // from being sent to a point to which it has been pushed already; TaxiOut must therefore
        // call this before it queues the corners.
        corners.erase(corners.begin());
    }
    tug->task_().AddPushBack(goal.X, goal.Y);
    plane.GetWorld().Add(tug);
}

void TaxiOut(Human& plane, RunWay& runway) {
    SetOut(plane, kTaxiways);
    // ChooseRunway reads this count and adds 8 to the distance for each aircraft, which spreads
    // the traffic over several runways.
    runway.busy_++;
    int32_t facing = 0;
    // facing is filled in by GetStandByPoint and used below to turn the aircraft at the end of its
    // way.
    std::vector<Point> corners = CornersTo(plane, runway.GetStandByPoint(facing));

    HumanTask& tasks = plane.task_();
    tasks.AddSetBeacon(kBeaconOn);
    if (NeedsPushBack(plane, corners.front())) {
        SendTug(plane, corners);
        // With a tug the engines start only after the push, and FLAG_EXIT is set before them;
        // without one the flag comes last.
        tasks.AddPushBackWait();
        tasks.AddFlagOn(Human::FLAG_EXIT);
        tasks.AddWait(kPause);
        tasks.AddPropSpeed(kIdling);
    } else {
        tasks.AddWait(kPause);
        tasks.AddPropSpeed(kIdling);
        tasks.AddWait(kPause);
        tasks.AddFlagOn(Human::FLAG_EXIT);
    }
    Taxi(plane, corners, false);
    tasks.AddDir(facing);
    tasks.AddStandByRunway(runway.GetId());
    plane.ResetTaxingOrder(0);
}

void LiftOff(Human& plane) {
    constexpr int32_t kSpinUpFrames = 20;
    for (const int32_t power : {kHalfPower, kFullPower}) {
        plane.task_().AddWait(kSpinUpFrames);
        plane.task_().AddPropSpeed(power);
    }
    plane.task_().AddTakeoff();
    SetOut(plane, kTaxiwaysAndRunways);
}

}  // namespace

bool Human::GoRunWay() {
    constexpr int32_t kComplaintFrames = 40;
    if (FliesVertically(*this)) {
        LiftOff(*this);
    } else if (const Ref<RunWay> runway = ChooseRunway(*this)) {
        TaxiOut(*this, *runway);
    } else {
        // max keeps a larger value that is already set. Anything above 0 makes ActionPlane return
        // at once.
        reserveGoRunway_ = std::max(reserveGoRunway_, 1);
        SetFukidashi(ui::Fukidashi::RUNWAY_NOROUTE, kComplaintFrames, 0);
        return false;
    }
    // This has to follow TaxiOut, because NeedsPushBack still looks at home_. If home_ and hangar_
    // are the same building, the second pass finds its list already empty. After a failure above,
    // both are kept.
    for (Ref<Building>* place : {&home_, &hangar_})
        if (const Ref<Building> left = std::exchange(*place, nullptr)) left->humans_.clear();
    reserveGoRunway_ = 0;
    return true;
}

}  // namespace tarnwick::game
