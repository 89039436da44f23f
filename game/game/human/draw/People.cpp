// Customers and staff: the pose that their walk, their task and the ground give them; then body, bag and
// marks.
#include "base/teskel/ui/app/IApplication.h"
#include "game/Announcements.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/people/Character.h"
#include "game/game/HumanTask.h"
#include "game/game/human/draw/Drawing.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/MapChip.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/BodySet.h"

namespace tarnwick::game {

using namespace draw;
using data::Character;
using data::ChipModel;
using R::Body;
using ui::AppDraw;
using ui::BodySet;
using velto::teskel::ui::IApplication;
using velto::teskel::ui::Seb;

namespace {

struct Pose {
    int32_t seb, frame;

    bool Is(int32_t group) const { return BodySet::CheckGroup(seb, group); }
};

// Some characters of the story have no pictures of a body, and walk about as a face.
bool IsOnlyFace(const Character& chara) {
    return chara.bodies_[0] == -1 && chara.talk_ != -1;
}

bool CarriesGoods(const Human& person) {
    return person.isCarry_ && person.gadget_.item_ != -1;
}

bool IsHiddenByFacility(const Human& person) {
    const auto building = person.GetBuilding();
    return building && building->CheckBlindArea(person.Position.X, person.Position.Y);
}

// Unless a task or the ground says otherwise.
Pose OwnPose(const Human& person) {
    constexpr int32_t kLoadedPorter = 4;  // frames further on
    const bool isWalking = person.MoveDistance() > 0;
    const bool isSitting = !isWalking && person.posture_ == Human::Postures::Sit;
    const bool isPorter = person.type_ == Human::TYPE_WORKER && person.charaId_ == Character::ID_PORTER;
    const bool isCycling =
        person.type_ == Human::TYPE_CUSTOMER && person.Character().type_ == Character::TYPE_BICYCLE;

    int32_t seb =
        BodySet::GetSeb(isCycling              ? Body::BICYCLE_U
                        : isPorter             ? Body::PORTER_WALK_U
                        : CarriesGoods(person) ? (isWalking ? Body::CARRY_WALK_U : Body::CARRY_STAND_U)
                                               : (isWalking ? Body::WALK_U : Body::STAND_U),
                        person.dir_);
    if (isSitting && !isCycling) seb = person.dir_ == Dir::DOWN ? Body::SIT_D : Body::SIT_R;
    const int32_t steps = isCycling   ? person.moveFrame_
                          : isWalking ? person.moveMotionFrame_ * 4
                                      : person.frame_;
    const int32_t frame = BodySet::GetFrame(seb, steps, true);
    if (isPorter) return {seb, frame % kLoadedPorter + (person.carry_.empty() ? 0 : kLoadedPorter)};
    return {seb, isSitting ? 0 : frame};
}

// On the head of a figure in that pose, whose feet are at (x, y).
void DrawSweat(Graphics& g, float x, float y, const Pose& pose, int32_t dir) {
    constexpr int32_t kUsualHead = -32;
    const auto layers = Body::seb()[pose.seb]->GetSprites(pose.frame);
    const auto head =
        std::ranges::find_if(layers, [](const auto& layer) { return layer.TexId == 0 || layer.TexId == 1; });
    const auto lower = static_cast<float>(head == layers.end() ? 0 : head->Y - kUsualHead);
    (FacesScreenRight(dir) ? Body::SweatR() : Body::SweatL())
        ->Draw(g, x, y + lower, IApplication::TotalFrames() / 5 % 2, -1);
}

// One drawing of one agent.
class Person {
public:
    Person(Graphics& g, Human& person);
    void Draw();

private:
    void FollowTask();
    void KeepToWalkway();
    void StandOnFloor();
    float Raised(const PointF& point) const { return point.Y - point.H - floor_; }

    void DrawAsleep();
    void DrawAwake();
    void DrawAlone() { AppDraw::DrawChara(g_, at_.X, Raised(at_), pose_.seb, pose_.frame, person_); }
    void DrawParty();
    int32_t BackpackOf(size_t member) const;

    bool ShowsBag() const;
    void DrawBag();
    void DrawMarks();

    Graphics& g_;
    Human& person_;
    const Task::PaintInfo* paint_ = nullptr;
    const bool isHidden_;
    Pose pose_;
    PointF at_;
    float floor_ = 0;
    float depth_ = 0, nearer_ = 0;  // the latter on a moving walkway, before its rail
    PointF bagAt_;                  // of whoever holds the bag
    float bagDepth_ = 0;
};

Person::Person(Graphics& g, Human& person)
    : g_(g),
      person_(person),
      isHidden_(IsHiddenByFacility(person)),
      pose_(OwnPose(person)),
      at_(person.Position) {
    FollowTask();
    depth_ = person_.Map->GetDepthPosition(at_);
    KeepToWalkway();
    StandOnFloor();
    depth_ += nearer_;
    bagAt_ = at_;
    bagDepth_ = depth_;
}

void Person::Draw() {
    {
        const auto light = InItsLight(g_, person_);
        {
            const auto fade = Fading(g_, person_);
            g_.SetDepth(depth_);
            person_.CheckZzz() ? DrawAsleep() : DrawAwake();
        }
        if (ShowsBag()) DrawBag();
    }
    DrawMarks();
}

// ---- Pose and place

void Person::FollowTask() {
    const Ref<Task>& task = person_.task_().First();
    if (!task || !task->Paint) return;
    paint_ = task->Paint.Get();
    if (paint_->Seb != -1) pose_ = {paint_->Seb, 0};
    if (paint_->Frame != -1) pose_.frame = paint_->Frame;
    at_ += paint_->Pos;
}

// Each direction has its own belt, to the right of the middle.
void Person::KeepToWalkway() {
    if (!walkers::IsRunningWalkway(ChipUnder(person_))) return;
    const PointF middle = ChipUnder(person_)->GetCenter(), along = Step(person_.dir_).Normalize();
    at_ = middle + along * along.Dot(at_ - middle) + StepToTheRight(person_.dir_) * 3.f;
    if (FacesScreenRight(person_.dir_)) nearer_ = 3;
}

void Person::StandOnFloor() {
    floor_ = static_cast<float>(person_.GetFloorHeight());
    const std::optional<Human::FloorInfo> floor = person_.GetFloorInfo();
    if (!floor) return;
    if (!IsStaying(person_)) floor_ += static_cast<float>(floor->height);
    if (floor->seb != -1 && (!paint_ || paint_->Seb == -1))
        pose_.seb = BodySet::GetSeb(floor->seb, person_.dir_);
    if (floor->frame != -1) pose_.frame = Seb::GetFlipFrame(floor->frame, Seb::IsFlipFrame(pose_.frame));
}

// ---- The body

int32_t Person::BackpackOf(size_t member) const {
    constexpr size_t kChild = 2;
    return person_.backpack_ == -1 || member == kChild ? -1 : person_.groupChara_[member].chara_->gender_;
}

void Person::DrawAsleep() {
    const bool isLying = pose_.Is(Body::SLEEP_D);
    if (!isLying)
        pose_ = {BodySet::GetSeb(Body::SLEEP_SIT_U, person_.dir_),
                 BodySet::GetFrame(Body::SLEEP_SIT_D, person_.frame_, true)};
    person_.lastRenderSeb_ = pose_.seb;
    person_.lastRenderFrame_ = pose_.frame;
    if (isHidden_ && !isLying) return;

    const auto huddle = [&](size_t member, float dx, float dy) {
        AppDraw::DrawChara(g_, at_.X + dx, Raised(at_) + dy, pose_.seb, pose_.frame,
                           *person_.groupChara_[member].chara_, Human::Costumes::Plain, nullptr,
                           BackpackOf(member));
    };
    if (isLying || person_.groupChara_.size() < 2) {
        DrawAlone();
    } else if (person_.groupChara_.size() == 2) {
        huddle(1, -2, -1);
        huddle(0, 3, 2);
    } else {
        huddle(1, -4, -2);
        huddle(2, 0, 0);
        huddle(0, 3, 2);
    }
    R::Game::Zzz()->Draw(g_, at_.X, Raised(at_) - static_cast<float>(26 + person_.frame_ / 20 % 2));
}

bool IsInRain(const Human& person) {
    const ChipModel* model = GroundOf(person);
    if (ui::AppData::GetWeather() == ui::AppData::Weathers::Sunny || !model) return false;
    const bool isAbreast = person.groupChara_.size() > 1 && !model->groupLine_;
    return !model->Check(ChipModel::FLAG_INDOOR) && !(isAbreast && model->id_ == ChipModel::ID_WALL);
}

void Person::DrawAwake() {
    person_.lastRenderSeb_ = pose_.seb;
    person_.lastRenderFrame_ = pose_.frame;
    if (isHidden_) return;
    const bool isWalking = pose_.Is(Body::WALK_U);
    if ((isWalking || pose_.Is(Body::STAND_U)) && IsInRain(person_))
        pose_.seb = BodySet::GetSeb(isWalking ? Body::PARASOL_WALK_U : Body::PARASOL_STAND_U,
                                    BodySet::GetDir(pose_.seb));
    person_.groupChara_.size() > 1 ? DrawParty() : DrawAlone();
}

void Person::DrawParty() {
    const ChipModel* model = GroundOf(person_);
    const bool isInLine = model && model->groupLine_;
    const std::vector<Place> places = isInLine ? PlacesInLine(person_, at_) : PlacesSideBySide(person_);
    Pose pose = pose_;
    for (size_t i = 0; i < places.size(); i++) {
        Human::GroupHuman& member = person_.groupChara_[i];
        const PointF at = at_ + places[i].aside;
        const float depth = person_.Map->GetDepthPosition(places[i].depth) + nearer_;
        member.pos_ = {at.X, at.Y, person_.Position.H};
        member.dir_ = person_.dir_;
        g_.SetDepth(depth);
        AppDraw::DrawChara(g_, at.X, Raised(at), pose.seb, pose.frame, *member.chara_,
                           isInLine ? Human::Costumes::Plain : person_.costume_, &person_.gadget_,
                           BackpackOf(i));
        if (member.chara_->id_ == Character::ID_THIEF) {
            g_.SetDepth(depth + 1);
            DrawSweat(g_, at.X, Raised(at), pose, person_.dir_);
        }
        if (i > 0) continue;
        // The first holds the bag, and deals with the clerk for all.
        bagAt_ = at;
        bagDepth_ = depth;
        if (pose.Is(Body::HAND_U)) pose = {BodySet::GetSeb(Body::STAND_U, person_.dir_), 0};
    }
}

// ---- The bag

bool Person::ShowsBag() const {
    const bool isPutAway =
        paint_ && !paint_->Args.IsNull() && paint_->Args.Length() > 0 && paint_->Args[0] == 0;
    return person_.baggage_ != Human::Baggages::None && !isHidden_ && !isPutAway && !CarriesGoods(person_) &&
           person_.costume_ == Human::Costumes::Plain && person_.Character().Check(Character::FLAG_BAG);
}

void Person::DrawBag() {
    constexpr std::array kPhaseOfStep{0, 1, 0, 2};
    const Pose pose{person_.lastRenderSeb_, Seb::GetRemoveFlipFrame(person_.lastRenderFrame_)};
    const int32_t posedDir = BodySet::GetDir(pose.seb, person_.lastRenderFrame_);
    const int32_t dir = posedDir == -1 ? person_.dir_ : posedDir;
    const bool isWalking = pose.Is(Body::WALK_U), isStanding = pose.Is(Body::STAND_U);
    const bool isSuitCase = Human::IsSuitCase(person_.baggage_);
    const float depth = bagDepth_ + 0.5f;
    Seb& bag = *Human::GetBaggageSeb(person_.baggage_);

    if (isWalking) {
        person_.putTravelBag_ = false;
    } else if (!isStanding) {
        if (person_.baggage_ == Human::Baggages::PlasticBag && !person_.putTravelBag_) return;
        person_.putTravelBag_ = true;
    }
    const ChipModel* model = GroundOf(person_);
    if (person_.putTravelBag_ && model && model->type_ == ChipModel::TYPE_BENCH) {
        const PointF at = bagAt_ + Step(dir) * 2.f;
        g_.SetDepth(depth + (FacesAway(dir) ? -1.f : 1.f));
        return bag.Draw(g_, at.X, at.Y, dir == Dir::UP || dir == Dir::DOWN ? 1 : 0, -1);
    }

    PointF offset =
        Human::BAGGAGE_OFFSET[isSuitCase][FacesAway(dir)][isWalking ? kPhaseOfStep[pose.frame & 3] : 0];
    if (isStanding && !isSuitCase && !person_.putTravelBag_ && pose.frame == 1)
        offset.Y++;  // it breathes out
    if (FacesScreenRight(dir)) offset.X = -offset.X - (isSuitCase ? 1.f : 0.f);
    g_.SetDepth(depth + 1);
    bag.Draw(g_, bagAt_.X + offset.X, Raised(bagAt_) + offset.Y, FacesAway(dir) ? 1 : 0, -1);
}

// ---- Marks

void Person::DrawMarks() {
    constexpr int32_t kBadMood = 2, kGoodMood = 3;
    const PointF& feet = person_.Position;
    const bool isGood = person_.temper_ == Human::Temper::Good, isElated = isGood && person_.temperFrame_ > 0;
    if (person_.temper_ != Human::Temper::Normal && !isElated && person_.GetFukidashiId() == -1 &&
        person_.addSatisfactionFrame_ <= 0 && Screens().IsPlayScreenActive()) {
        SetDepth(g_, person_, at_, 1);
        map::DrawAt(g_, *R::Com::Temper(), person_.GetFukidashiPosition() + PointF(0, 0, 3),
                    isGood ? kGoodMood : kBadMood);
    }
    if (isElated || person_.Check(Human::FLAG_FIRE)) {
        SetDepth(g_, person_, feet, -2);
        R::Com::Aura()->Draw(g_, feet.X, Raised(feet), IApplication::TotalFrames() / 2 % 2, -1);
    }
    if (person_.Check(Human::FLAG_BOARDING_ANNOUNCE)) {
        SetDepth(g_, person_, feet, 1);
        DrawSweat(g_, feet.X, Raised(feet), {person_.lastRenderSeb_, person_.lastRenderFrame_}, person_.dir_);
    }
}

void DrawFace(Graphics& g, Human& person) {
    person.lastRenderSeb_ = R::Resident::TALK;
    person.lastRenderFrame_ = person.frame_ / 12 % 2;
    if (IsHiddenByFacility(person)) return;
    SetDepth(g, person, person.Position);
    person.DrawChara(g, ToInt(person.Position.X),
                     ToInt(person.Position.Y - static_cast<float>(person.GetFloorHeight())));
}

}  // namespace

void draw::DrawPerson(Graphics& g, Human& person) {
    if (person.type_ == Human::TYPE_CUSTOMER && IsOnlyFace(person.Character())) return DrawFace(g, person);
    Person(g, person).Draw();
}

void Human::DrawChara(Graphics& g, int32_t x, int32_t y) {
    const data::Character* chara = GetCharacter();
    if (!chara || lastRenderSeb_ == -1) return;
    if (IsOnlyFace(*chara)) return AppDraw::DrawResident(g, x, y, lastRenderSeb_, lastRenderFrame_, *chara);
    AppDraw::DrawChara(g, static_cast<float>(x), static_cast<float>(y), lastRenderSeb_, lastRenderFrame_,
                       *this);
}

Ref<Seb> Human::GetBaggageSeb(Baggages baggage) {
    constexpr std::array kSets{R::Bag::HUKURO, R::Bag::SUITCASE, R::Bag::BAG, R::Bag::SUITCASE2};
    const auto kind = static_cast<size_t>(baggage);
    return kind < kSets.size() ? R::Bag::seb()[kSets[kind]] : nullptr;
}

void Human::GetBaggageSeb(Ref<Seb>& seb, int32_t& frame) const {
    seb = GetBaggageSeb(baggage_);
    frame = 0;
}

}  // namespace tarnwick::game
