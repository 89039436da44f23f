// Aircraft that come in to land, the runways that they hold meanwhile, and the ship.
#include "framework/world/Camera.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/TourData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/appdata/Flights.h"

namespace tarnwick::ui {

using namespace flights;
using game::Human;
using map::GameMap;
using map::RunWay;
using velto::teskel::type::Dir;
using velto::teskel::type::Point;
using velto::teskel::type::PointF;

namespace {

constexpr int32_t kApproachCells = 13;  // over which an aircraft sinks before it touches down

// The point that lies this many cells after the start of the runway, in the direction of landing.
Point Along(const RunWay& runway, int32_t cells) {
    // The count may be negative, which lies before the runway: a touchdown at cell 4 with an
    // approach of 13 gives cell -9. Vertical runways run the other way in Y.
    Point point = runway.GetStartPoint();
    point.X += cells * GameMap::STEP_X;
    point.Y += cells * (runway.IsHorizontal() ? GameMap::STEP_Y : -GameMap::STEP_Y);
    return point;
}

// Rounded down: a runway of 13 cells gives 6, one of 12 gives 5.
int32_t HalfLength(const RunWay& runway) {
    return ((runway.IsHorizontal() ? runway.Width() : runway.Height()) - 1) / 2;
}

// The runway to which a new aircraft is flown. Best is one that leads to a free hangar, then one that no
// aircraft uses, then the least busy. Null only if there is no runway.
Ref<RunWay> RunwayForDelivery(AppData& app) {
    // The penalties are steps of different size, so that one criterion outweighs the next as long
    // as `busy_` stays below 1000. A held runway with a way to a hangar and `busy_` 2 scores 1002,
    // and still beats an unused one without a way, at 10,000.
    constexpr int32_t kHeld = 1000, kNoWayToHangar = 10'000;
    const auto hangars = app.GetVacantHangars();
    std::vector<Ref<RunWay>> best;
    int32_t least = INT32_MAX;
    for (const Ref<RunWay>& runway : app.map_().runways_) {
        if (runway->isConstructing_) continue;
        const int32_t trouble = runway->busy_ + (runway->usingPlane_ ? kHeld : 0) +
                                (app.CheckRunwayConnect(*runway, hangars) ? 0 : kNoWayToHangar);
        // Cleared only for a strictly lower score, so equally good runways gather in the list and
        // one of them is drawn at the end.
        if (trouble < least) best.clear();
        least = std::min(least, trouble);
        if (trouble == least) best.push_back(runway);
    }
    return best.empty() ? nullptr : Any(best);
}

// An aircraft in the air that heads for the cell `touchDown` of the runway.
Ref<Human> MakeApproaching(GameMap& airport, int32_t model, const RunWay& runway, int32_t touchDown,
                           bool hovers) {
    // The aircraft has neither tasks nor a place in the world yet. The caller adds both.
    const Ref<Human> plane = New<Human>(RefTo(&airport), Human::TYPE_PLANE, model);
    plane->dir_ = runway.IsHorizontal() ? Dir::RIGHT : Dir::UP;
    plane->Position = Along(runway, touchDown - kApproachCells);
    plane->Position.H = hovers ? Human::HELI_ALTITUDE : Human::PLANE_ALTITUDE;
    plane->SetPropellerSpeed(100);
    return plane;
}

// Sends the aircraft to the start of its approach and then down, and takes the runway for it. Each
// call raises `busy_` by one, which UsingOffRunway lowers again.
void ClearToLand(const Ref<Human>& plane, RunWay& runway, int32_t touchDown) {
    plane->task_().AddFly(Along(runway, touchDown - kApproachCells), false);
    plane->task_().AddLanding(runway.GetId());
    runway.usingPlane_ = plane;
    runway.usingOffWait_ = 0;
    runway.busy_++;
}

// Flies to the middle of the runway and waits there in the air, without taking the runway.
void HoverOver(Human& plane, const RunWay& runway, int32_t touchDown) {
    constexpr int32_t kHoverFrames = 10;
    plane.task_().AddFly(Along(runway, touchDown + HalfLength(runway)), true);
    plane.task_().AddWait(kHoverFrames);
    // `isDelivery_` decides the goal, so it must be set before this is called, as BuyAirplane
    // does.
    plane.isDelivery_ ? plane.task_().AddGoHangar() : plane.task_().AddGoSpot();
}

// An aircraft that had to circle is due already. It gets a few minutes more, so that it doesn't appear right
// at the edge of the runway.
int64_t FramesUntilDue(const TimeTable& flight) {
    constexpr int64_t kAfterHolding = 10 * GameCalender::TIME_MINUTE;
    const int64_t early = flight.GetAppearTime() - HotelTime::Time();
    // Never negative: an aircraft that is late counts as due now, or in ten minutes of game time
    // if it was holding.
    return std::max(early, flight.holding_ ? kAfterHolding : 0) / AppData::FRAME_TIME;
}

std::vector<Human::Crew> PeopleAboard(const TimeTable& flight) {
    using data::QuestData;
    std::vector<Human::Crew> aboard;
    // On a tour, the members of the quest travel in place of the flight's own crew list.
    if (flight.questId_ != -1 && QuestData::Get(flight.questId_).type_ == QuestData::Types::Tour) {
        for (const auto& row : QuestData::Get(flight.questId_).Tour().members_)
            aboard.push_back({row[data::TourData::kMember]});
        return aboard;
    }
    for (const Character* chara : flight.crew_)
        aboard.push_back({chara->id_});
    return aboard;
}

std::vector<Human::Crew> PickTrippers() {
    constexpr int32_t kFewest = 4, kMost = 8;
    std::vector<int32_t> regulars;
    for (const Character& chara : Character::data())
        if (IsRegular(chara) && TravelsFreely(chara)) regulars.push_back(chara.id_);
    std::vector<Human::Crew> aboard;
    // Four to eight people. The list isn't shortened by a draw, so the same regular can come up
    // more than once, and without regulars nobody is aboard.
    for (int32_t left = kFewest + VfUtil::Random(kMost - kFewest + 1); left > 0 && !regulars.empty(); left--)
        aboard.push_back({Any(regulars)});
    return aboard;
}

}  // namespace

Ref<Human> AppData::AppearPlane(const Ref<TimeTable>& plan, RunWay& runway) {
    constexpr int32_t kTouchDown = 4;
    // A flight with an aircraft of its own uses that one's data, any other the model noted in the
    // plan.
    const AirplaneData& model = plan->plane_ ? *plan->plane_->data_ : *plan->data_;
    const bool hovers = model.FliesVertically();
    const Ref<Human> plane = MakeApproaching(map_(), model.id_, runway, kTouchDown, hovers);
    const PointF heading = (Along(runway, 1) - Along(runway, 0)).Normalize();
    plane->rapid_ = model.GetBaseSpeed();
    // Moved back along the approach by as far as it flies until it is due: at a speed of 2 and
    // with 150 frames left, by 300. The speed therefore has to be set first.
    plane->Position -= heading * (plane->rapid_ * static_cast<float>(FramesUntilDue(*plan)));
    plane->airlineCompany_ = plan->airlineCompany_;
    plane->owner_ = plan->owner_;
    plane->inviteQuestId_ = plan->questId_;
    if (plan->plane_) plane->planeId_ = plan->plane_->id_;
    plane->plan_ = plan;
    plane->crew_ = PeopleAboard(*plan);
    world_->Add(plane);
    hovers ? HoverOver(*plane, runway, kTouchDown) : ClearToLand(plane, runway, kTouchDown);

    plan->appear_ = true;
    plan->appearFrame_ = 1;
    // Reset only now, because FramesUntilDue above still needs to know whether the flight was
    // holding.
    plan->holding_ = plan->retry_ = false;
    return plane;
}

Ref<Human> AppData::BuyAirplane(int32_t planeId) {
    constexpr int32_t kTouchDown = 2, kUndisturbedFrames = 20;
    // The state of the delivery is stored before a runway is sought, so it stands even if there is
    // none and the result is null.
    S::SetDeliverPlane(planeId);
    S::SetDeliverState(1);
    S::SetBuyPlaneLock(0);
    const Ref<RunWay> runway = RunwayForDelivery(*this);
    if (!runway) return nullptr;

    const bool isBalloon = AirplaneData::Get(planeId).Check(AirplaneData::FLAG_BALLOON);
    // A balloon comes in at the altitude of helicopters and hovers, so it doesn't take the runway.
    // Other aircraft land and hold it.
    const Ref<Human> plane = MakeApproaching(map_(), planeId, *runway, kTouchDown, isBalloon);
    plane->airlineCompany_ = &AirlineData::My();
    plane->rapid_ = Human::PLANE_BASE_SPEED;
    plane->isDelivery_ = true;
    isBalloon ? HoverOver(*plane, *runway, kTouchDown) : ClearToLand(plane, *runway, kTouchDown);
    world_->Add(plane);
    // The camera follows the delivery, and for 20 frames touches are ignored.
    world_->Camera().SetFollowTarget(plane, 1, 0, 0);
    Screens().IgnoreTouches(kUndisturbedFrames);
    return plane;
}

// The ship comes along the coast, stops at the pier, and sails on.
void AppData::AppearShip() {
    constexpr int32_t kFirstRow = 25, kMooringFrames = 20;
    const auto piers = map_().GetFinishedList(data::ChipModel::ID_PIER);
    // Only a finished pier counts. With several, the first one is served.
    if (piers.empty()) return;
    const map::Building& pier = *piers.front();
    // Every stop lies in the column next to the pier, slightly shifted, so the ship keeps to one
    // line: from row 25 to the row before the pier, then to the last row of the map.
    const auto offshore = [&](int32_t row) { return GetCellCenter(pier.xi_ + 1, row) + Point(-10, -5); };
    const Point berth = offshore(pier.yi_ - 1), end = offshore(map_().Height() - 1);

    const Ref<Human> ship = New<Human>(RefTo(&map_()), Human::TYPE_VEHICLE, data::VehicleData::ID_WATER_BUS);
    ship->Position = offshore(kFirstRow);
    game::HumanTask& tasks = ship->task_();
    // The tasks form the whole voyage: sail in, wait, let people off, wait, sail on, vanish.
    tasks.AddCarMove(berth.X, berth.Y, true);
    tasks.AddWait(kMooringFrames);
    tasks.AddGetOff();
    tasks.AddWait(kMooringFrames);
    tasks.AddCarMove(end.X, end.Y, false);
    tasks.AddRemove();
    ship->crew_ = PickTrippers();
    world_->Add(ship);
    S::SetShipCount(S::ShipCount() + 1);
}

// Called with the aircraft that is done with its runway. With a wait, the runway stays assigned to
// it and only the waiting time is noted. Without one, it is freed at once.
void AppData::UsingOffRunway(const Human& plane, int32_t wait) {
    for (const Ref<RunWay>& runway : map_().runways_) {
        if (runway->usingPlane_.Get() != &plane) continue;
        runway->busy_ = std::max(runway->busy_ - 1, 0);
        if (wait > 0) {
            runway->usingOffWait_ = wait;
        } else {
            // This may bring in a delivery that was waiting, which can take this very runway
            // before the loop goes on.
            flights::FreeRunway(*this, *runway);
        }
    }
}

// Orders an aircraft. If a finished runway is unused it comes at once, otherwise its id is stored
// until FreeRunway finds it. There is room for one such id, so a second order would replace it.
// The message is shown in both cases.
void flights::SendFor(const AirplaneData& model) {
    AppData& app = AppData::GetInstance();
    const auto isFree = [](const Ref<RunWay>& runway) {
        return !runway->isConstructing_ && !runway->usingPlane_;
    };
    if (std::ranges::any_of(app.map_().runways_, isFree)) {
        app.BuyAirplane(model.id_);
    } else {
        S::SetBuyPlaneReserved(model.id_);
    }
    data::Tell(Character::ID_PUMPKIN,
               form::Macro::LT(u"『<co=60,100,200><0></co>』を輸送してます", model.GetModelAndName()));
}

// Gives up the runway and then lets the waiting delivery come, if there is one; -1 means none. The
// runway is cleared first, so that RunwayForDelivery no longer counts it as held.
void flights::FreeRunway(AppData& app, RunWay& runway) {
    runway.usingPlane_ = nullptr;
    if (S::BuyPlaneReserved() == -1) return;
    app.BuyAirplane(S::BuyPlaneReserved());
    // Cleared after the purchase, which still reads the id from there.
    S::SetBuyPlaneReserved(-1);
}

}  // namespace tarnwick::ui
