/*
 * A person's look is put together in layers: the pose from its walk and load, then what its task
 * wants, then the walkway and the floor, then sleep, and last the bare face. Later layers replace
 * what earlier ones chose, so their order in the constructor decides which one wins. A Figure is
 * built anew from the agent whenever it is needed and changes nothing in it. NoteFigure builds one
 * as well, but to store on the agent what has to last: the state of the bag and the places of a
 * party.
 */
#include "game/game/human/draw/Figure.h"

#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/MapChip.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game::draw {

using data::Character;
using R::Body;
using ui::BodySet;
using velto::teskel::ui::Seb;

namespace {

bool CarriesGoods(const Human& person) {
    return person.isCarry_ && person.gadget_.item_ != -1;
}

bool IsHiddenByFacility(const Human& person) {
    const auto building = person.GetBuilding();
    return building && building->CheckBlindArea(person.Position.X, person.Position.Y);
}

// The pose of a person, if neither its task nor the ground wants another one.
Pose OwnPose(const Human& person) {
    constexpr int32_t kLoadedPorter = 4;  // from this frame on, the porter has bags
    const bool isWalking = person.MoveDistance() > 0;
    const bool isSitting = !isWalking && person.posture_ == Human::Postures::Sit;
    const bool isPorter = person.type_ == Human::TYPE_WORKER && person.charaId_ == Character::ID_PORTER;
    const bool isCycling =
        person.type_ == Human::TYPE_CUSTOMER && person.Character().type_ == Character::TYPE_BICYCLE;

    // The first match wins: a cyclist stays on the bicycle and a porter keeps his own pictures,
    // even when carrying goods. GetSeb then picks the picture for the direction.
    int32_t seb =
        BodySet::GetSeb(isCycling              ? Body::BICYCLE_U
                        : isPorter             ? Body::PORTER_WALK_U
                        : CarriesGoods(person) ? (isWalking ? Body::CARRY_WALK_U : Body::CARRY_STAND_U)
                                               : (isWalking ? Body::WALK_U : Body::STAND_U),
                        person.dir_);
    // There are two sitting pictures in use: SIT_D when facing down, SIT_R for the other
    // directions. A cyclist isn't seated, whatever his posture.
    if (isSitting && !isCycling) seb = person.dir_ == Dir::DOWN ? Body::SIT_D : Body::SIT_R;
    // Walking is animated by the steps made, so the legs stop with the person; somebody standing
    // is animated by his running frame count.
    const int32_t steps = isCycling   ? person.moveFrame_
                          : isWalking ? person.moveMotionFrame_ * 4
                                      : person.frame_;
    const int32_t frame = BodySet::GetFrame(seb, steps);
    // Frames 0 to 3 show the porter without bags, 4 to 7 with them: frame 6 becomes 2 when he
    // carries nothing and 6 when he is loaded.
    if (isPorter) return {seb, frame % kLoadedPorter + (person.carry_.empty() ? 0 : kLoadedPorter)};
    return {seb, isSitting ? 0 : frame};
}

}  // namespace

bool Pose::Is(int32_t group) const {
    return BodySet::CheckGroup(seb, group);
}

bool IsOnlyFace(const Human& person) {
    // This test must come first, as the character is looked up only for customers.
    if (person.type_ != Human::TYPE_CUSTOMER) return false;
    const Character& chara = person.Character();
    return chara.bodies_[0] == -1 && chara.talk_ != -1;
}

Figure::Figure(const Human& person)
    : isHidden(IsHiddenByFacility(person)),
      isAsleep(person.CheckZzz()),
      isOnlyFace(IsOnlyFace(person)),
      pose(OwnPose(person)),
      at(person.Position) {
    FollowTask(person);
    // The depth is taken after the task has moved the feet, but before the walkway moves them: the
    // shift to a belt affects only the place on the screen, and the depth there is corrected by
    // `nearer`.
    depth = DepthAt(person, at);
    KeepToWalkway(person);
    StandOnFloor(person);
    depth += nearer;
    // Sleep comes after the floor, because FallAsleep has to see whether the task or the ground
    // has already laid the person down.
    if (isAsleep) FallAsleep(person);
    if (isOnlyFace) pose = {R::Resident::TALK, person.frame_ / 12 % 2};
}

void Figure::FollowTask(const Human& person) {
    const Ref<Task>& task = person.task_().First();
    if (!task || !task->Paint) return;
    paint = task->Paint.Get();
    // In what a task asks for, -1 means no wish. A new picture starts at frame 0 unless the task
    // names a frame too; a task may also just move the person.
    if (paint->Seb != -1) pose = {paint->Seb, 0};
    if (paint->Frame != -1) pose.frame = paint->Frame;
    at += paint->Pos;
}

// A moving walkway has a belt for each direction, to the right of the middle.
void Figure::KeepToWalkway(const Human& person) {
    const MapChip* chip = ChipUnder(person);
    if (!walkers::IsRunningWalkway(chip)) return;
    const PointF middle = chip->GetCenter(), along = Step(person.dir_).Normalize();
    // The feet are set onto the middle line at the point nearest to them, which keeps the progress
    // along the belt and drops the sideways part. Then they move three steps to the right, so
    // people going opposite ways are drawn on different belts.
    at = middle + along * along.Dot(at - middle) + StepToTheRight(person.dir_) * 3.f;
    if (FacesScreenRight(person.dir_)) nearer = 3;
}

void Figure::StandOnFloor(const Human& person) {
    floor = static_cast<float>(person.GetFloorHeight());
    const std::optional<Human::FloorInfo> ground = person.GetFloorInfo();
    if (!ground) return;
    // Somebody who is staying isn't raised by the ground, though the ground's pose and frame still
    // apply to him.
    if (!IsStaying(person)) floor += static_cast<float>(ground->height);
    // The task has precedence: the ground's picture is used only if the task didn't ask for one.
    if (ground->seb != -1 && (!paint || paint->Seb == -1))
        pose.seb = BodySet::GetSeb(ground->seb, person.dir_);
    // The ground's frame takes over the mirroring of the frame it replaces, so the person keeps
    // facing the same way.
    if (ground->frame != -1) pose.frame = Seb::GetFlipFrame(ground->frame, Seb::IsFlipFrame(pose.frame));
}

// Somebody who isn't lying down sleeps in a sitting pose.
void Figure::FallAsleep(const Human& person) {
    if (pose.Is(Body::SLEEP_D)) return;
    pose = {BodySet::GetSeb(Body::SLEEP_SIT_U, person.dir_),
            BodySet::GetFrame(Body::SLEEP_SIT_D, person.frame_)};
}

bool ShowsBag(const Human& person, const Figure& figure) {
    const Task::PaintInfo* paint = figure.paint;
    // A task puts the bag away with a 0 as its first argument. No arguments, or another first
    // value, leave it in sight.
    const bool isPutAway = paint && !paint->Args.IsNull() && paint->Args.Length() > 0 && paint->Args[0] == 0;
    return person.baggage_ != Human::Baggages::None && !figure.isHidden && !isPutAway &&
           !CarriesGoods(person) && person.costume_ == Human::Costumes::Plain &&
           person.Character().Check(Character::FLAG_BAG);
}

// ---- What outlives the frame

namespace {

// Once the owner has put the bag down, it stays there until he walks on.
void NoteBag(Human& person, const Pose& pose) {
    // Walking picks the bag up, and standing changes nothing. Any other pose puts it down, except
    // a plastic bag, which stays in the hand.
    if (pose.Is(Body::WALK_U))
        person.putTravelBag_ = false;
    else if (!pose.Is(Body::STAND_U) && person.baggage_ != Human::Baggages::PlasticBag)
        person.putTravelBag_ = true;
}

}  // namespace

void NoteFigure(Human& person) {
    const bool isParty = person.groupChara_.size() > 1, hasBag = person.baggage_ != Human::Baggages::None;
    // Without a party or a bag there is nothing to remember, so no Figure is built for most of
    // what this could be called for.
    if ((!isParty && !hasBag) || !person.Visible() || IsOnlyFace(person)) return;
    const Figure figure(person);
    if (hasBag && ShowsBag(person, figure)) NoteBag(person, figure.pose);
    // While the party is hidden or asleep, the places last noted stay as they are.
    if (isParty && !figure.isHidden && !figure.isAsleep) NotePlaces(person, figure.at);
}

}  // namespace tarnwick::game::draw
