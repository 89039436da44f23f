// A party is one agent with a figure for each member. Where they must go one by one, some split off into an
// agent of their own, and join it again afterwards.
#include <ranges>

#include "framework/world/Camera.h"
#include "game/game/human/Walkers.h"

namespace tarnwick::game {

using namespace walkers;

namespace {

// ---- Splitting

// Whether the members are close to where they are drawn. Only then may they become agents of their own,
// because otherwise they would be seen to jump.
bool IsNearItsFigures(const Human& party) {
    constexpr float kNear = 10;
    return (party.Position - party.groupChara_.front().pos_).Length2() < kNear * kNear;
}

void ShareVisit(const Human& leader, Human& member) {
    member.flag_ = leader.flag_;
    member.reserved_ = leader.reserved_;
    member.reservedStay_ = leader.reservedStay_;
    member.tension_ = leader.tension_;
    member.costume_ = leader.costume_;
    member.customerType_ = leader.customerType_;
    member.passedGate_ = leader.passedGate_;
    member.home_ = leader.home_;
    member.lodgingDaysMax_ = leader.lodgingDaysMax_;
    member.lodgingDays_ = leader.lodgingDays_;
    member.inviteQuestId_ = leader.inviteQuestId_;
    member.temper_ = leader.temper_;
    member.routeGroup_ = leader.routeGroup_;
    member.wakeupTime_ = leader.wakeupTime_;
    member.bedTime_ = leader.bedTime_;
    if (leader.backpack_ != -1) member.backpack_ = member.Character().gender_;
}

void HandOverSecond(Human& leader, Human& member) {
    member.groupChara_.push_back(leader.groupChara_[1]);
    leader.groupChara_.erase(leader.groupChara_.begin() + 1);
}

// ---- Meeting again

std::optional<Point> PointNamedBy(const Human& partner) {
    const auto gather = partner.task_().Search(HumanTask::ID_GATHER);
    return gather ? std::optional<Point>(Unpack<parameters::Gather>(gather->I).at) : std::nullopt;
}

std::optional<Point> AgreedPoint(const Human& agent) {
    if (agent.groupParent_) return PointNamedBy(*agent.groupParent_);
    for (const Ref<Human>& member : agent.groupChildren_ | std::views::reverse)
        if (const auto point = PointNamedBy(*member)) return point;
    return std::nullopt;
}

// The point to which an agent is on its way: its room, or else the street.
std::optional<Point> Heading(const Human& agent) {
    constexpr int32_t kOutside = 1;  // of an entrance's groups of nodes
    if (agent.home_) return agent.home_->GetUsagePosition(0, 0);
    const RouteMap::NearList entrances =
        agent.GetPassableBuildings(agent.map_().GetModelList(ChipModel::ID_ENTRANCE), RouteMap::kNoLimit);
    if (entrances.empty()) return std::nullopt;
    return entrances.front().Building->GetUsagePosition(kOutside, 0);
}

std::optional<Point> MeetingPoint(const Human& agent) {
    if (const auto agreed = AgreedPoint(agent)) return agreed;
    if (const auto heading = Heading(agent)) {
        for (const Point& point : agent.GetRoute(heading->X, heading->Y)) {
            const map::MapChip* chip = agent.map_().GetCell(point);
            if (chip && chip->Check(ChipModel::FLAG_GATHER)) return point;
        }
    }
    if (!agent.home_ || agent.Check(Human::FLAG_EXIT)) return Point(agent.Position);
    return std::nullopt;
}

void TurnBackOnFacility(Human& agent, const Point& point) {
    const Ref<map::VfBuilding> facility = agent.GetBuilding();
    if (!facility) return;
    const Location cell = agent.Map->GetCellLocation(point);
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        const Location beside = cell + Dir::GetCellOffset(dir);
        if (agent.Map->GetBuildingFromLocation(beside.Xi, beside.Yi) != facility) continue;
        agent.task_().AddDir(Opposite(dir));
        return;
    }
}

}  // namespace

void Human::ResetGroup() {
    groupChara_.clear();
    for (const int32_t member : Character().group_)
        groupChara_.emplace_back(*this, data::Character::Get(member));
}

bool Human::CheckDisbandGroup() const {
    const data::Character* chara = GetCharacter();
    return chara && (groupParent_ || std::ssize(groupChara_) < chara->group_.Length());
}

Ref<Human> Human::GetDisbandGroupHuman() const {
    if (!CheckDisbandGroup()) return nullptr;
    return groupParent_ || groupChildren_.empty() ? groupParent_ : groupChildren_.front();
}

Ref<Human> Human::DisbandGroup(bool byGender) {
    if (groupChara_.size() < 2) return nullptr;
    const auto staysWithLeader = [&, gender = GetGender()](const GroupHuman& figure) {
        return byGender && figure.chara_->gender_ == gender;
    };
    if (std::ranges::all_of(groupChara_, staysWithLeader)) return nullptr;

    const bool isNear = IsNearItsFigures(*this);
    if (isNear) Position = groupChara_[0].pos_;
    const auto member = New<Human>(Map, type_, groupChara_[1].chara_->id_);
    member->Position = isNear ? groupChara_[1].pos_ : Position;
    member->dir_ = isNear ? groupChara_[1].dir_ : dir_;
    member->groupParent_ = RefTo(this);
    ShareVisit(*this, *member);

    HandOverSecond(*this, *member);
    if (groupChara_.size() >= 2 && !staysWithLeader(groupChara_[1])) HandOverSecond(*this, *member);
    groupChildren_ = {member};
    GetWorld().Add(member);
    return member;
}

bool Human::GatherGroupAction() {
    const std::optional<Point> point = CheckDisbandGroup() ? MeetingPoint(*this) : std::nullopt;
    if (!point) return false;
    WalkTo(*this, *point);
    TurnBackOnFacility(*this, *point);
    task_().AddGather(point->X, point->Y);
    return true;
}

// A member who was away in the morning may have been given a seat of his own. If he kept it, all bags of that
// flight would wait for his. Whoever follows him goes on with his party.
void Human::GatherGroup(Human& other) {
    if (other.groupParent_.Get() == this) return other.GatherGroup(*this);
    if (groupParent_.Get() != &other) return;
    if (plan_) std::erase(plan_->passengerList_, plan_->TicketOf(*this));
    std::ranges::copy(std::exchange(groupChara_, {}), std::back_inserter(other.groupChara_));
    std::erase(other.groupChildren_, RefTo(this));
    auto& camera = GetWorld().Camera();
    if (camera.FollowTarget().Get() == this) camera.SetFollowTarget(RefTo(&other), 1, kCameraCatchFrames, 0);
    Dispose();
}

}  // namespace tarnwick::game
