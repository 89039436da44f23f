// How a customer chooses one of several facilities. For a counter, it takes the one where it is served
// soonest. To pass the time, it takes one of those that it likes best; a long way and a long queue count
// against a facility.
#include "base/teskel/util/collections/ArrayUtil.h"
#include "game/data/Rules.h"
#include "game/data/story/EventData.h"
#include "game/data/story/FairData.h"
#include "game/data/story/QuestData.h"
#include "game/game/events/Fair.h"
#include "game/game/human/Walkers.h"

namespace tarnwick::game {

using namespace walkers;
using BuildStay = Human::BuildStay;

namespace {

constexpr int32_t kLeisureRange = 20;  // cells on foot
constexpr int32_t kLongestQueue = 7;
// A customer would walk this much further to have one person less in front.
constexpr int32_t kCellsPerWaiter = 6;

int32_t QueueAt(const map::VfBuilding& facility, int32_t nodeGroup) {
    return facility.GetQueueNum(nodeGroup, {.staying = true});
}

// What the facilities of one choice are worth to a customer.
class Judge {
public:
    struct Verdict {
        const BuildStay* stay;
        int32_t points, nodeGroup, interest;
    };

    explicit Judge(const Human& customer) : customer_(customer), chara_(customer.Character()) {
        if (const Fair* fair = RunningFair(); fair && !customer.IsInvited())
            featured_ = data::FairData::Get(fair->fairId_).facility_;
    }

    // No result if the customer can't or won't use the facility.
    std::optional<Verdict> Rate(const BuildStay& stay) const {
        const map::Building& facility = *stay.Building;
        const ChipModel& model = facility.Model();
        if (customer_.groupChara_.size() >= 3 && !model.groupFamily_) return std::nullopt;

        const int32_t nodeGroup = PickNodeGroup(facility), queue = QueueAt(facility, nodeGroup);
        const int32_t affinity = facility.GetAffinityRank(customer_);
        if (queue > kLongestQueue || affinity == 0) return std::nullopt;

        const int32_t wish = customer_.interest_.Item(model);
        const int32_t interest = wish < 50 ? wish + 50 : data::HalvedAbove(100, wish);
        const int32_t appeal = Favoured(interest + Charm(facility, model, affinity), facility, model);
        return Verdict{&stay, appeal * Convenience(stay, queue) / 100, nodeGroup, interest};
    }

private:
    // Toilets are separate for men and women. In a restaurant, the second group is the large table.
    int32_t PickNodeGroup(const map::Building& facility) const {
        if (facility.ModelId() == ChipModel::ID_TOILET) return chara_.gender_;
        if (facility.ModelId() != ChipModel::ID_RESTAURANT) return 0;
        if (isGroup_) return 1;
        return VfUtil::RandomChoice(
            std::vector{QueueAt(facility, 0) <= 1 ? 200 : 1, QueueAt(facility, 1) <= 1 ? 100 : 1});
    }

    // A model that no customer has used yet attracts twice as much.
    int32_t Charm(const map::Building& facility, const ChipModel& model, int32_t affinity) const {
        int32_t charm = facility.GetMood() / 10 + affinity * 5 + 50;
        if (customer_.IsInvited()) charm += facility.GetTotalQuality() / 2;
        if (model.id_ == featured_) charm *= 2;
        if (IsBench(model)) charm = charm * ((model.data_[0] - 100) / 2 + 100) / 100;
        return model.gotoCount_ < 1 ? charm * 2 : charm;
    }

    // Until the first customer has been satisfied, all prefer the vending machine that the story begins with.
    int32_t Favoured(int32_t appeal, const map::Building& facility, const ChipModel& model) const {
        const CustomerTypes type = customer_.customerType_;
        if (type == CustomerTypes::Stay || type == CustomerTypes::Departure)
            appeal = appeal * model.visitorRatio_[0] / 100;
        if (type == CustomerTypes::Guest) appeal = appeal * model.visitorRatio_[1] / 100;
        if (customer_.IsInvited()) appeal += customer_.GetInviteSpotBonus(facility);
        if (chara_.id_ == data::Character::ID_GORREL && model.chargeType_ == ChipModel::ChargeTypes::Point)
            appeal += 50;
        const bool isFirstLesson = model.id_ == ChipModel::ID_VENDOR &&
                                   !AppData::CheckAlreadyEvent(data::EventData::ID_FIRST_SATISFACTION);
        return isFirstLesson ? appeal * 10 : appeal;
    }

    // In percent.
    int32_t Convenience(const BuildStay& stay, int32_t queue) const {
        constexpr int32_t kShortWalk = 60;  // frames
        int32_t bother = queue == 0 ? 0 : 30 * queue - 10;
        if (isGroup_) bother *= 2;
        if (stay.Building->ModelId() == featured_) bother /= 2;
        bother +=
            std::max(customer_.Map->GetMoveFrames(stay.Route, chara_.GetMoveSpeed()) - kShortWalk, 0) / 8;
        if (customer_.home_)
            bother += CellsBetween(customer_.home_->RightBottom(), stay.Building->RightBottom());
        return 100 - data::HalvedAbove(50, bother);
    }

    const Human& customer_;
    const data::Character& chara_;
    const bool isGroup_ = chara_.CheckGroupCustomer();
    int32_t featured_ = -1;  // the model of the fair
};

// Chooses by chance among those that have at least nine tenths of the best one's points. More points make a
// facility more likely.
Judge::Verdict PickAmongBest(std::vector<Judge::Verdict>& verdicts) {
    const Judge::Verdict best = *std::ranges::max_element(verdicts, {}, &Judge::Verdict::points);
    const float least = static_cast<float>(best.points) * 0.9f;
    std::erase_if(verdicts,
                  [&](const Judge::Verdict& verdict) { return static_cast<float>(verdict.points) < least; });
    std::vector<int32_t> weights;
    for (const Judge::Verdict& verdict : verdicts)
        weights.push_back(verdict.points);
    const int32_t drawn = VfUtil::RandomChoice(weights);
    return drawn < 0 ? best : map::At(verdicts, drawn);
}

// The entries whose facility can be reached, the nearest first, each with the way there.
std::vector<BuildStay> WithinReach(const Human& agent, std::vector<const BuildStay*> stays, int32_t seekMax) {
    const auto facilityOf = [](const BuildStay* stay) -> map::VfBuilding* { return stay->Building.Get(); };
    // The addresses only help to find a facility's entries quickly. The order of the result doesn't depend on
    // them.
    std::vector<const BuildStay*> index = stays;
    std::ranges::stable_sort(index, {}, facilityOf);
    const auto entriesOf = [&](map::VfBuilding* facility) {
        return std::ranges::equal_range(index, facility, {}, facilityOf);
    };

    std::vector<map::VfBuilding*> distinct;
    for (const BuildStay* stay : stays)
        if (entriesOf(facilityOf(stay)).front() == stay) distinct.push_back(facilityOf(stay));

    std::vector<BuildStay> reachable;
    reachable.reserve(stays.size());
    for (const RouteMap::RouteBuilding& way : agent.GetPassableBuildings(distinct, seekMax))
        for (const BuildStay* stay : entriesOf(way.Building.Get()))
            reachable.push_back({stay->Building, stay->StayAction, way});
    return reachable;
}

std::vector<const BuildStay*> StaysThat(const std::vector<BuildStay>& stays, const auto& test) {
    std::vector<const BuildStay*> those;
    those.reserve(stays.size());
    for (const BuildStay& stay : stays)
        if (test(stay)) those.push_back(&stay);
    return those;
}

}  // namespace

// ---- Counters

RouteMap::NearList Human::GetRouteBuildings(int32_t xi, int32_t yi, const Facilities& buildings) {
    NearList list;
    for (const Ref<Building>& building : buildings)
        list.push_back({.Building = building,
                        .Distance = CellsBetween({xi, yi}, building->RightBottom()),
                        .Pass = true});
    return list;
}

RouteMap::NearList Human::GetRouteBuildings(int32_t xi, int32_t yi, const ChipModel& model) const {
    return GetRouteBuildings(xi, yi, map_().GetFinishedList(model.id_));
}

RouteMap::NearList walkers::ReachableOrAll(const Human& agent, const Facilities& facilities) {
    RouteMap::NearList reachable = agent.GetPassableBuildings(facilities, RouteMap::kNoLimit);
    const Location here = agent.GetLocation();
    return reachable.empty() ? Human::GetRouteBuildings(here.Xi, here.Yi, facilities) : reachable;
}

Ref<map::Building> walkers::QuickestOf(const RouteMap::NearList& counters, const Human* guided) {
    if (counters.empty()) return nullptr;
    std::vector<int32_t> costs;
    for (const RouteMap::RouteBuilding& way : counters) {
        const int32_t bonus = guided ? guided->GetInviteSpotBonus(FacilityOf(*way.Building)) / 10 : 0;
        costs.push_back(way.Distance + kCellsPerWaiter * way.Building->GetQueueNum({.staying = true}) -
                        bonus);
    }
    const Array<int32_t> cheapest = velto::teskel::util::ArrayUtil::GetLowIndices(costs);
    return FacilityOf(map::At(counters, cheapest[VfUtil::Random(cheapest.Length())]).Building);
}

Ref<map::Building> Human::ChoiceBuild(const NearList& counters) {
    return QuickestOf(counters, IsInvited() ? this : nullptr);
}

// ---- Leisure

std::vector<BuildStay> Human::GetPassableBuildings(const std::vector<BuildStay>& stays,
                                                   int32_t seekMax) const {
    return WithinReach(*this, StaysThat(stays, [](const BuildStay&) { return true; }), seekMax);
}

std::vector<BuildStay> Human::GetChoiceBuildPassableList(const std::vector<BuildStay>& stays) const {
    const auto isOpen = [](const BuildStay& stay) { return !stay.Building->IsWorking(); };
    return WithinReach(*this, StaysThat(stays, isOpen), kLeisureRange);
}

std::optional<Human::ChoiceData> Human::ChoiceBuildPassableList(const std::vector<BuildStay>& reachable) {
    const Judge judge(*this);
    std::vector<Judge::Verdict> verdicts;
    verdicts.reserve(reachable.size());
    for (const BuildStay& stay : reachable)
        if (const auto verdict = judge.Rate(stay)) verdicts.push_back(*verdict);
    if (verdicts.empty()) return std::nullopt;
    const Judge::Verdict chosen = PickAmongBest(verdicts);
    return ChoiceData{*chosen.stay, chosen.points, chosen.nodeGroup, chosen.interest};
}

std::optional<Human::ChoiceData> Human::ChoiceBuild(const std::vector<BuildStay>& stays) {
    if (stays.empty()) return std::nullopt;
    return ChoiceBuildPassableList(GetChoiceBuildPassableList(stays));
}

void walkers::Visit(Human& agent, const Human::ChoiceData& choice) {
    const Ref<map::Building>& facility = choice.build_.Building;
    agent.visit_ = facility;
    agent.task_().AddQueue(facility, choice.groupId_, kAnyNode);
    agent.task_().AddStay(facility, choice.groupId_, 0, choice.build_.StayAction);
    agent.ChangeState(Human::STATE_NORMAL);
}

// The distance to the place that the player has chosen is measured from the facility's first cell.
int32_t Human::GetInviteSpotBonus(const Building& facility) const {
    const int32_t range = data::QuestData::Get(inviteQuestId_).GetGuideSpotRange();
    const Location offset = facility.LeftTop() - Location(S::GuidespotX(), S::GuidespotY());
    const int32_t distance =
        ToInt(std::sqrt(static_cast<float>(offset.Xi * offset.Xi + offset.Yi * offset.Yi)));
    return distance <= range ? 100 : distance == range + 1 ? 50 : 0;
}

// On a bench, a party sits close together and takes one seat. Children always sit on somebody's lap. Whose
// flight is called walks through the gate, past those who wait there.
int32_t Human::GetRequiredSeats(const VfBuilding& building, int32_t) const {
    if (building.ModelId() == ChipModel::ID_BOARDING_GATE && plan_ &&
        plan_->state_ != TimeTable::States::CheckIn)
        return 0;
    if (groupChara_.size() < 2 || IsBench(ChipModel::Get(building.ModelId()))) return 1;
    return static_cast<int32_t>(std::ranges::count_if(groupChara_, [](const GroupHuman& member) {
        return member.chara_->physique_ != data::Character::Physiques::Child;
    }));
}

}  // namespace tarnwick::game
