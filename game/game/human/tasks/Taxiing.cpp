// An aircraft on the ground, between the runway and its stand or hangar.
#include "base/teskel/graph/Graph.h"
#include "framework/world/Camera.h"
#include "game/Macro.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/story/EventData.h"
#include "game/game/human/Airside.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/game/reports/DayReport.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::game::tasks {

using namespace airside;
using data::EventData;
using velto::teskel::graph::Graph;

namespace {

bool IsFollowedBy(const Task& task, const velto::teskel::ui::Id& id) {
    return task.Next && task.Next->Id == id;
}

// The signal changes only if it is the expected one. So a call repeated frame after frame takes
// effect once, and a signal that is already further on isn't set back.
void ChangeSignal(const Human& plane, Marshaller from, Marshaller to) {
    const Ref<Spot> stand = StandOf(plane);
    if (stand && stand->marshallerState_ == from) stand->ChangeMarshallerState(to);
}

// The highest speed in this frame. At the end of the last stretch the marshaller stops the aircraft.
float TaxiSpeed(const Human& plane, const Task& task) {
    // Between crawling and full speed the mean is 0.55 of full speed. Braking therefore begins 20
    // / 0.55, about 36.4, before the goal: at that mean it takes as long as 20 at full speed.
    constexpr float kCrawl = 0.1f, kStopSignalWay = 20, kBrakingWay = kStopSignalWay / (kCrawl * 0.5f + 0.5f);
    // A speed given with the task is used as it is, without braking and without a signal to stop.
    if (!task.F.IsNull() && task.F.Length() > 0) return task.F[0];
    const float speed = plane.GetMoveSpeed(), left = WayTo(plane.Position, TargetOf(task)).Length();
    const bool stops = Unpack<parameters::Taxing>(task.I).stops ||
                       IsFollowedBy(task, HumanTask::ID_GO_SPOT) ||
                       IsFollowedBy(task, HumanTask::ID_GO_HANGAR);
    if (!stops || left >= kBrakingWay) return speed;
    // On a stretch that another one follows, the aircraft may brake, but the marshaller doesn't
    // signal yet.
    if (left <= kStopSignalWay && !IsFollowedBy(task, HumanTask::ID_TAXING))
        ChangeSignal(plane, Marshaller::Straight, Marshaller::Stop);
    return Graph::Easing(kCrawl * speed, speed, kBrakingWay, left, 40.0f);
}

// ---- Finding a stand

bool PaysFees(const Human& plane) {
    return plane.airlineCompany_ && plane.airlineCompany_ != &AirlineData::My();
}

void BookArrival(Human& plane) {
    if (PaysFees(plane) && !plane.IsInvited()) {
        // The fee is queued before the passengers get off. Both come after the way to the stand,
        // which the callers have queued by then, because PayLandingFee looks for the stand under
        // the aircraft.
        plane.task_().AddPayLandingFee();
        AppData::GetInstance().dayReport_()->airlinePlanes_[plane.airlineCompany_->id_]++;
    }
    plane.task_().AddGetOff();
}

// The marshaller looks towards the aircraft on its last stretch.
int32_t MarshallerFacing(const Human& plane) {
    // If no stretch leads to another cell, this stays the answer. Otherwise the last one that does
    // decides. From (5,5) by way of (5,2) to (8,2), the first stretch gives DOWN and the second
    // LEFT, so he looks LEFT.
    int32_t facing = Opposite(plane.dir_);
    Location from = plane.GetLocation();
    for (auto task = plane.task_().First(); task; task = task->Next) {
        if (task->Id != HumanTask::ID_TAXING) continue;
        const Location to = plane.Map->GetCellLocation(TargetOf(*task));
        if (to.Yi != from.Yi) {
            facing = to.Yi < from.Yi ? Dir::DOWN : Dir::UP;
        } else if (to.Xi != from.Xi) {
            facing = to.Xi < from.Xi ? Dir::RIGHT : Dir::LEFT;
        }
        from = to;
    }
    return facing;
}

void AskForStand(Human& plane, int32_t waited) {
    constexpr int32_t kEvery = 100, kBalloonFrames = 40;
    // The callers come here after the search for a stand has failed. If some are vacant all the
    // same, the aircraft can't reach them, and the message says so.
    const bool isFull = AppData::GetInstance().GetVacantSpots().empty();
    const String lack = isFull ? String(u"<co=200,0,0>駐機場が不足しています！</co>")
                               : u"<co=200,0,0>空いている駐機場にエプロンがつながっていません！</co>";
    data::KeepTelling(kNoStandPopup, form::Macro::LT(lack));
    AppData::TryExecEvent(EventData::ID_RACK_SPOT);
    // SpotWaiting calls this every 10 frames, but the balloon appears only at 0, 100, 200 and so
    // on.
    if (waited % kEvery != 0) return;
    plane.SetFukidashi(isFull ? ui::Fukidashi::SPOTNAI : ui::Fukidashi::SPOT_NOROUTE, kBalloonFrames, 0);
}

// The player's own aircraft, and those with guests, wait all night for a stand, and try again in the morning.
// Others leave in the evening, or as soon as another one waits in the air.
bool GivesUp(const Human& plane) {
    constexpr int64_t kRetryAfter = 6 * GameCalender::TIME_HOUR;
    const int32_t hour = HotelTime::Calender().Hour();
    if (!plane.GetPlane() && !plane.IsInvited()) {
        // The hours are joined by "or" because the span runs past midnight, from the evening of
        // one day into the next.
        return hour >= HotelTime::CANCEL_ARRIVE_HOUR || hour <= HotelTime::STOP_HOUR ||
               std::ranges::any_of(AppData::GetInstance().arriveTimeTable_,
                                   [](const Ref<TimeTable>& flight) { return flight->holding_; });
    }
    if (hour != HotelTime::STOP_HOUR) return false;
    // Only an arrival that is still waiting is put off. If the aircraft gives up at 2:10, its new
    // time is 8:10.
    if (const Ref<TimeTable>& flight = plane.plan_; flight && flight->type_ == TimeTable::Types::Arrival &&
                                                    flight->state_ == TimeTable::States::ArriveWait) {
        flight->appear_ = false;
        flight->time_ = HotelTime::Time() + kRetryAfter;
        flight->retry_ = true;
    }
    return true;
}

// ---- A delivery

void HandOver(Human& plane, const Ref<map::Building>& hangar) {
    AirplaneData& model = AirplaneData::Get(plane.charaId_);
    const Ref<Airplane> record = AppData::GetInstance().RegistAirplane(model, AirlineData::My());
    record->hangar_ = hangar;
    // From now on GetPlane() finds the record, by which DeliveryFinish knows that the aircraft has
    // been handed over.
    plane.planeId_ = record->id_;
    if (model.Check(AirplaneData::FLAG_COLOR)) record->color_ = S::DeliveryPlaneColor();
    if (model.acquire_) return AppData::ExecEvent(EventData::ID_PLANE_DELIVER, model.GetModelAndName());
    // The script gets a single number for the ware: with 1000 ids per table, model 7 becomes 2007.
    const int32_t ware = 2 * data::kIdsPerTable + model.id_;  // for the script's [sale]
    AppData::ExecEvent(EventData::ID_NEWPLANE_DELIVER, model.GetModelAndName(), Array<int32_t>::Of({ware}));
}

}  // namespace

Outcome MoveAircraft(Human& plane, Task& task) {
    const PointF goal = HumanTask::GoalOfMove(task);
    // The aircraft gains speed up to its limit, and the minimum keeps the last gain from passing
    // it. An aircraft that is already faster isn't slowed down here.
    if (const float speed = plane.GetMoveSpeed(); plane.rapid_ < speed)
        plane.rapid_ = std::min(plane.rapid_ + Human::PLANE_ACCEL, speed);
    const PointF step = WayTo(plane.Position, goal).Normalize() * plane.rapid_;
    // This has to be asked before Advance, while Position is still where the step begins.
    const bool arrives = Reaches(plane, step, goal);
    Advance(plane, step);
    plane.dir_ = Human::GetHumanDirect(step.X, step.Y);
    return EndsIf(arrives);
}

Outcome Taxing(Human& plane, Task& task) {
    constexpr float kAcceleration = 0.15f;
    // GoSpot has set IdentifyGate. At the start of the last stretch it becomes Straight, and near
    // the goal TaxiSpeed turns that into Stop. Each change needs the one before it.
    if (task.Count == 0 && !IsFollowedBy(task, HumanTask::ID_TAXING))
        ChangeSignal(plane, Marshaller::IdentifyGate, Marshaller::Straight);
    // Speed grows by at most 0.15 a frame but falls at once: an aircraft at 2 whose limit drops to
    // 0.8 goes on at 0.8.
    plane.rapid_ = std::min(plane.rapid_ + kAcceleration, TaxiSpeed(plane, task));
    const PointF goal = TargetOf(task);
    // While the way is blocked, Move isn't called. The aircraft stands still and the task tries
    // again in the next frame.
    return EndsIf(!plane.CheckTaxingBlock(goal, true, 1) && plane.Move(goal.X, goal.Y, plane.rapid_));
}

Outcome PropSpeed(Human& plane, Task& task) {
    plane.SetPropellerSpeed(Unpack<parameters::PropSpeed>(task.I).speed);
    return Outcome::Ends;
}

Outcome SetBeacon(Human& plane, Task& task) {
    const auto [frame] = Unpack<parameters::Beacon>(task.I);
    // A beacon that is already on keeps its frame, so that a repeated task doesn't start it anew.
    // Switching it off works at any time.
    if (frame == kBeaconOff || plane.beaconFrame_ == kBeaconOff) plane.beaconFrame_ = frame;
    return Outcome::Ends;
}

Outcome MarshallerChange(Human& plane, Task& task) {
    const auto [state] = Unpack<parameters::MarshallerChange>(task.I);
    if (const Ref<Spot> stand = StandOf(plane)) stand->ChangeMarshallerState(static_cast<Marshaller>(state));
    return Outcome::Ends;
}

Outcome GoSpot(Human& plane, Task&) {
    if (!plane.GoApronSpot()) {
        plane.task_().AddSpotWaiting();
        return Outcome::Ends;
    }
    BookArrival(plane);
    plane.task_().AddSetBeacon(kBeaconOff);
    // This must wait until GoApronSpot has succeeded, since the stand is used without a test for
    // null. MarshallerFacing also needs the taxi stretches to be queued.
    const Ref<Spot> stand = StandOf(plane);
    stand->marshallerDir_ = MarshallerFacing(plane);
    stand->ChangeMarshallerState(Marshaller::IdentifyGate);
    return Outcome::Ends;
}

Outcome SpotWaiting(Human& plane, Task& task) {
    constexpr int32_t kEvery = 10, kPatience = 200;
    if (task.Count % kEvery != 0) return Outcome::Stays;
    const Ref<Airplane> record = plane.GetPlane();
    // The hangar is open only to the player's aircraft that aren't sold, and only in the hour in
    // which GivesUp would send them away. It is tried before that.
    const bool mayUseHangar =
        record && !record->sold_ && HotelTime::Calender().Hour() == HotelTime::STOP_HOUR;
    if (plane.GoApronSpot() || (mayUseHangar && plane.GoHangar(0))) {
        BookArrival(plane);
        return Outcome::Ends;
    }
    AskForStand(plane, task.Count);
    // GivesUp is asked only after 200 frames. Its order matters, because it may also put off the
    // flight, which mustn't happen while the aircraft goes on waiting.
    if (task.Count < kPatience || !GivesUp(plane)) return Outcome::Stays;
    plane.SetFukidashiObject(nullptr);
    plane.task_().AddTakeoff();
    return Outcome::Ends;
}

Outcome GoHangar(Human& plane, Task&) {
    if (plane.GoHangar(0) || plane.GoApronSpot()) {
        plane.task_().AddSetBeacon(kBeaconOff);
    } else {
        plane.task_().AddSpotWaiting();
    }
    return Outcome::Ends;
}

// Since the aircraft set out, its hangar may have been taken, moved or demolished.
Outcome DeliveryFinish(Human& plane, Task&) {
    constexpr int32_t kAheadOfAll = -100;
    // The aircraft already has a record, so it isn't registered a second time.
    if (plane.GetPlane()) return Outcome::Ends;
    AppData& app = AppData::GetInstance();
    if (const auto here = Under(plane, ChipModel::ID_HANGAR); here && !app.GetHangarPlane(*here)) {
        HandOver(plane, here);
    } else if (const auto other = NearestHangar(plane, app.GetVacantHangars())) {
        TaxiTo(plane, other->GetCenter());
        ShutDown(plane);
        // The same task follows the new way, so the other hangar is checked on arrival too, and
        // the search goes on if it has been taken meanwhile.
        plane.task_().AddDeliveryFinish();
        plane.ResetTaxingOrder(kAheadOfAll);
    } else {
        // With no vacant hangar in reach, the player still gets the aircraft, but its record has
        // no hangar.
        HandOver(plane, nullptr);
    }
    return Outcome::Ends;
}

Outcome PayLandingFee(Human& plane, Task&) {
    const Ref<map::Building> stand = Under(plane, ChipModel::ID_SPOT);
    if (!stand || !PaysFees(plane)) return Outcome::Ends;
    // The bonus is a percentage, rounded down: a charge of 150 with a bonus of 25 gives 150 + 37 =
    // 187.
    const int32_t charge = stand->GetTotalCharge(), fee = charge + charge * plane.landingFeeBonus_ / 100;
    // The old best is kept for the next call, where a fee counts as a record only if it beats an
    // earlier one. With 187, a best of 150 is beaten, but one of 0 or 187 isn't.
    const int32_t before = std::exchange(stand->bestProfit_, std::max(stand->bestProfit_, fee));
    plane.AddMoney(fee, before > 0 && before < fee, true, AppData::REPORT_LANDING_FEE);
    if (plane.GetWorld().Camera().CheckHitPoint(plane.Position.X, plane.Position.Y))
        AppData::PlaySe(R::Sound::COIN);
    AppData::GetInstance().dayReport_()->airlineLandingFee_[plane.airlineCompany_->id_] += fee;
    return Outcome::Ends;
}

// If its tug no longer exists, the aircraft turns by itself.
Outcome PushBackWait(Human& plane, Task& task) {
    const auto [isReleased] = Unpack<parameters::PushBackWait>(task.I);
    return EndsIf(isReleased || std::ranges::none_of(Everybody(plane), [&](const Ref<Human>& tug) {
                      return tug->towingPlane_.Get() == &plane;
                  }));
}

// Since the aircraft set out, its runway may have been moved or demolished. Then it looks for another one.
Outcome StandByRunway(Human& plane, Task& task) {
    constexpr int32_t kPause = 5;
    const Ref<RunWay> runway = plane.map_().GetRunway(Unpack<parameters::StandByRunway>(task.I).runwayId);
    if (!runway) {
        plane.GoRunWay();
        return Outcome::Ends;
    }
    // The runway takes one aircraft at a time. It is tested and taken within one call, so two
    // waiting aircraft can't both get it.
    if (runway->usingPlane_) return Outcome::Stays;

    HumanTask& tasks = plane.task_();
    // These run in the order they are queued: to the start of the runway, turn, pause, full power,
    // pause, take off. The runway is taken from now on, not just from the take-off.
    TaxiTo(plane, runway->GetStartPoint());
    tasks.AddDir(runway->IsHorizontal() ? Dir::RIGHT : Dir::UP);
    tasks.AddWait(kPause);
    tasks.AddPropSpeed(kFullPower);
    tasks.AddWait(kPause);
    tasks.AddTakeoff();
    runway->usingPlane_ = RefTo(&plane);
    runway->usingOffWait_ = 0;
    return Outcome::Ends;
}

}  // namespace tarnwick::game::tasks
