// The second half of an agent's frame: its counters, one step of its tasks, and what follows from that.
#include "base/teskel/graph/Graph.h"
#include "game/data/story/QuestData.h"
#include "game/game/human/Airside.h"
#include "game/game/human/draw/Figure.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::game {

using namespace airside;
using data::QuestData;
using ui::Fukidashi;

namespace {

// Values of errLine_: the first stands while the update runs and the second once it has returned,
// so an update that was broken off leaves the first behind.
constexpr int32_t kInUpdate = 1000, kUpdated = -1;

// ---- An aircraft

// Two pictures alternate. A rotor at full speed has a blurred pair of its own.
void TurnPropeller(Human& plane) {
    const int32_t speed = plane.propSpeed_;
    if (speed == 0) {
        plane.propCount_ = plane.propFrame_ = 0;
        return;
    }
    const bool isRotor = FliesVertically(plane);
    const int32_t interval =
        isRotor ? (speed <= 10 ? 3 : 2) : velto::teskel::graph::Graph::Easing(4, 1, 100, speed, 0);
    if (++plane.propCount_ < interval) return;
    // Pictures 1 and 2 are the normal pair, 3 and 4 the blurred one. A rotor that slows down at
    // picture 4 goes to 5, which is past the end of the normal pair, and so back to 1.
    const int32_t first = isRotor && speed > 50 ? 3 : 1;
    if (++plane.propFrame_ >= first + 2) plane.propFrame_ = first;
    plane.propCount_ = 0;
}

void FindInvitedGuest(const Human& plane) {
    QuestData& quest = QuestData::Get(plane.inviteQuestId_);
    // Once the guest is found, the search is skipped in later frames.
    if (quest.type_ != QuestData::Types::Invite || quest.state_ != QuestData::STATE_CHALLENGE || quest.human_)
        return;
    for (const Ref<Human>& agent : plane.GetWorld().GetObjects<Human>())
        if (IsCustomer(*agent) && agent->inviteQuestId_ == plane.inviteQuestId_) quest.human_ = agent;
}

void UpdateAircraft(Human& plane) {
    constexpr int32_t kRunwayRetry = 40;
    const bool isParked = plane.state_ == Human::STATE_HOME;
    TurnPropeller(plane);
    if (plane.GetPlaneData()->Check(AirplaneData::FLAG_BALLOON))
        plane.balloonFrame_ = plane.CheckBalloonShake() ? plane.balloonFrame_ + 1 : 0;
    if (isParked && !plane.plan_) {
        if (const Ref<Airplane> own = plane.GetPlane())
            plane.plan_ = AppData::GetInstance().GetNextFlight(own, TimeTable::Types::Departure);
    }
    // At -1 the beacon waits for the plane to leave the ground. From then on the counter is no
    // longer -1, so it keeps running after a landing too.
    if (plane.beaconFrame_ != -1 || plane.Position.H > 1) plane.beaconFrame_++;
    // 0 means that no runway is wanted. From 1 on the counter runs, and the plane asks again at
    // 40, 80, 120 and so on.
    if (plane.reserveGoRunway_ >= 1 && ++plane.reserveGoRunway_ % kRunwayRetry == 0) plane.GoRunWay();
    if (isParked && plane.IsInvited()) FindInvitedGuest(plane);
}

// Called in each frame while landingCheck_ is set. The plane must be both within the runway it
// holds and on a runway cell to keep it; otherwise the runway is given back and the check ends. A
// plane that holds none just ends the check.
void FreeRunwayOnceOff(Human& plane) {
    const Ref<map::RunWay> held = plane.map_().GetRunway(plane);
    const Point at(plane.Position);
    if (held && plane.map_().GetRunway(at.X, at.Y) == held && ModelUnder(plane) == ChipModel::ID_RUNWAY)
        return;
    AppData::GetInstance().UsingOffRunway(plane, 0);
    plane.landingCheck_ = false;
}

// ---- A customer

void PassEntrance(Human& customer) {
    // Entering takes two steps: standing in the gate sets passingGate_, and the first frame out of
    // it again counts as having entered. passedGate_ then keeps DoEnter from running twice.
    if (customer.passedGate_ || !(customer.reserved_ || customer.guestCheckForce_ || customer.forceGuest_))
        return;
    if (customer.map_().GetGate(customer.GetLocation())) {
        customer.passingGate_ = true;
    } else if (customer.passingGate_) {
        customer.passedGate_ = true;
        customer.DoEnter();
    }
}

void Greet(Human& customer) {
    constexpr int32_t kFrames = 20;
    const std::array greetings{Fukidashi::WAKUWAKU, Fukidashi::TANOSIMI, Fukidashi::KONNICHIWA};
    // The exchange sets greeting_ to 0, so he greets once and not in each frame that he spends in
    // the entrance.
    customer.SetFukidashi(map::At(greetings, VfUtil::Random(3)), kFrames,
                          std::exchange(customer.greeting_, 0));
}

// Returns the facility in the frame in which the payment is due, else null.
Ref<map::Building> TakeIfDue(const Human& customer, std::optional<Human::DelayedPayment>& delayed) {
    // With a wait of 3, two calls return null and the third one pays.
    if (!delayed || --delayed->wait > 0) return nullptr;
    // Copied out and cleared before the checks, so a payment whose facility is gone is dropped and
    // not tried again.
    const Human::DelayedPayment due = *std::exchange(delayed, std::nullopt);
    const Ref<map::Building> facility = customer.map_().GetBuildingFromLocation(due.xi, due.yi);
    return due.dropped == 0 && facility && facility->ModelId() == due.modelId ? facility : nullptr;
}

void UpdateCustomer(Human& customer) {
    constexpr int32_t kLodgingEffectFrames = 40;
    // Takes the appetite from 0 to 100 in HOUR_SECOND * 100 frames.
    constexpr float kAppetitePerFrame = 100.0f / (AppData::HOUR_SECOND * 100);

    // The chip is tested for null first, since off the map ChipUnder is null as well and the two
    // would be equal.
    if (!customer.guestChecked_ && customer.guestCheckChip_ &&
        ChipUnder(customer) == customer.guestCheckChip_)
        customer.CheckGuest();
    PassEntrance(customer);
    if (customer.greeting_ > 0 && ModelUnder(customer) == ChipModel::ID_ENTRANCE) Greet(customer);
    if (int32_t& frame = customer.lodgingEffectFrame_; frame > 0)
        frame = frame >= kLodgingEffectFrames ? 0 : frame + 1;
    if (const Ref<map::Building> facility = TakeIfDue(customer, customer.addSatisfactionDelay_))
        customer.PaySatisfaction(*facility);
    if (const Ref<map::Building> facility = TakeIfDue(customer, customer.payChargeDelay_))
        customer.PayCharge(*facility, 0);
    customer.UpdateSatisfactionBar();
    if (customer.temperFrame_ > 0) customer.temperFrame_++;
    customer.appetite_ = std::min(customer.appetite_ + kAppetitePerFrame, 100.0f);
}

// ---- Every agent

void Follow(Human& follower) {
    constexpr float kFramesToCatchUp = 5;
    const PointF before = follower.Position;
    if (const PointF point = follower.GetTrackPoint(); !point.IsEmpty()) {
        // A fifth of the gap, but no less than the normal speed: somebody 50 behind moves by 10,
        // and slows down as he gets closer.
        const float step = std::max((point - before).Length() / kFramesToCatchUp, follower.GetMoveSpeed());
        follower.Move(point.X, point.Y, step);
    }
    // Whoever has moved keeps the direction of his walk. Only somebody who stood still is turned
    // towards the leader.
    if (follower.Position != before) return;
    const PointF toLeader = follower.track_->Position - before;
    follower.dir_ = Human::GetHumanDirect(toLeader.X, toLeader.Y);
}

// The water begins in the middle of the bath's front cell.
bool IsInBathWater(const Human& agent, const map::MapChip* chip) {
    // With the front cell at Yi 8 and the bath facing down, the water is where Y is below 8.5.
    if (!chip || chip->ModelId() != ChipModel::ID_BATH) return false;
    const PointF cell = agent.Map->GetCellLocationF(agent.Position);
    const Location front = chip->Building()->RightBottom();
    return chip->GetRotation() == Dir::DOWN ? cell.Y < static_cast<float>(front.Yi) + 0.5f
                                            : cell.X < static_cast<float>(front.Xi) + 0.5f;
}

// If true, the agent's tasks have been removed.
bool HasFadedOut(Human& agent) {
    // Here 0 means that the agent isn't fading. Once set to 1, the counter goes up to 29 and then
    // wraps to 0, and that one frame returns true.
    constexpr int32_t kGoneAt = 30;
    if (agent.delaySleep_ < 1) return false;
    agent.delaySleep_ = (agent.delaySleep_ + 1) % kGoneAt;
    if (agent.delaySleep_ != 0) return false;
    if (agent.type_ == Human::TYPE_PLANE) FlyAway(agent);
    agent.ClearQueue();
    agent.task_().Clear();
    return true;
}

// An agent without a home is removed, and one who belongs to a group goes back to its leader. Only
// the others are put to bed, which needs the home that was tested first.
void GoToBedOrVanish(Human& agent) {
    if (!agent.home_) return agent.Dispose();
    if (agent.groupParent_) return agent.GatherGroup(*agent.groupParent_);
    Point bed;
    agent.home_->GetUsagePosition(0, 0, bed, agent.dir_);
    agent.Position = bed;
    agent.ChangeState(Human::STATE_SLEEP);
}

// The faster somebody walks, the faster his legs move. On a moving walkway he stands still.
void AnimateWalk(Human& agent, const map::MapChip* chip) {
    constexpr int32_t kPictures = 4, kFramesPerPicture = 4;
    // Written this way round so that a distance that is not a number counts as standing still.
    if (!(agent.MoveDistance() > 0)) {
        agent.moveFrame_ = agent.moveMotionFrame_ = agent.moveMotionWait_ = 0;
        return;
    }
    // Wraps to 0 just before the largest value, so the counter can't overflow.
    agent.moveFrame_ = (agent.moveFrame_ + 1) % std::numeric_limits<int32_t>::max();
    agent.moveMotionWait_++;
    const data::Character* chara = agent.GetCharacter();
    if (!chara) return;
    if (IsRunningWalkway(chip)) {
        agent.moveMotionFrame_ = agent.moveMotionWait_ = 0;
    } else if (agent.moveMotionWait_ >=
               ToInt(chara->GetMoveSpeed() * kFramesPerPicture / agent.GetMoveSpeed() + 0.9f)) {
        // The wait shrinks as the real speed grows: about 4 frames per picture at the character's
        // own speed, about 2 at double speed.
        agent.moveMotionFrame_ = (agent.moveMotionFrame_ + 1) % kPictures;
        agent.moveMotionWait_ = 0;
    }
}

bool HasReachedGate(const Human& passenger) {
    return passenger.targetBuild_ && passenger.targetBuild_->ModelId() == ChipModel::ID_BOARDING_GATE &&
           (passenger.targetNodeArrived_ || passenger.targetQueueArrived_);
}

// Vehicles take this short way and skip the rest of the update. They have no bed, so one that has
// faded out is removed at once.
void UpdateVehicle(Human& vehicle) {
    vehicle.task_().Update();
    vehicle.frame_++;
    if (HasFadedOut(vehicle)) vehicle.Dispose();
    vehicle.RecordPosition();
}

}  // namespace

void Human::OnUpdate() {
    // Somebody aboard does nothing by himself. He is removed when his flight has left, is canceled
    // or no longer exists.
    if (state_ == STATE_RIDE) {
        using States = TimeTable::States;
        if (!plan_ || plan_->state_ == States::Canceled || plan_->state_ == States::Departed) Dispose();
        return;
    }
    errLine_ = kInUpdate;
    OnUpdate2();
    errLine_ = kUpdated;
}

void Human::OnUpdate2() {
    if (type_ == TYPE_VEHICLE) return UpdateVehicle(*this);
    if (type_ == TYPE_PLANE) UpdateAircraft(*this);
    // A guide stops being one when nobody follows him any more.
    if (Check(FLAG_TOUR_GUIDE) && trackers_.empty()) flag_ &= ~FLAG_TOUR_GUIDE;
    if (type_ == TYPE_CUSTOMER) UpdateCustomer(*this);

    task_().Update();
    // Comes after the tasks, so that a follower whose last task has just ended sets off in the
    // same frame. Tasks of his own go before following.
    if (track_ && task_().Empty()) Follow(*this);

    // Looked up after the moves above, so that costume and legs fit the cell where the agent is
    // now.
    const map::MapChip* chip = ChipUnder(*this);
    costume_ = IsInBathWater(*this, chip) ? Costumes::Naked : Costumes::Plain;
    // Nothing below may run after this, as the agent may have been disposed of or put to bed.
    if (HasFadedOut(*this)) return GoToBedOrVanish(*this);
    AnimateWalk(*this, chip);
    if (state_ == STATE_SLEEP) frame_++;
    // The call has done its work at the gate, and with the flag goes the faster walk that it gave.
    if (Check(FLAG_BOARDING_ANNOUNCE) && HasReachedGate(*this)) flag_ &= ~FLAG_BOARDING_ANNOUNCE;
    if (type_ == TYPE_PLANE && landingCheck_) FreeRunwayOnceOff(*this);
    RecordPosition();
    if (type_ != TYPE_PLANE) draw::NoteFigure(*this);
}

bool Human::CheckBalloonShake() const {
    constexpr float kSwaysAbove = 10;
    // The height alone isn't enough: while the first task is still the ascent, the balloon doesn't
    // sway.
    return type_ == TYPE_PLANE && GetPlaneData()->Check(AirplaneData::FLAG_BALLOON) &&
           Position.H >= kSwaysAbove && task_().FirstId() != HumanTask::ID_ASCEND;
}

}  // namespace tarnwick::game
