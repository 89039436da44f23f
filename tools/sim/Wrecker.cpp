#include "tools/sim/Wrecker.h"

#include "framework/component/WorldComponent.h"
#include "game/data/Rules.h"
#include "game/game/human/Walkers.h"
#include "game/trial/ModelAirport.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::sim {

using data::ChipModel;
using game::Human;
using map::Building;
using map::GameMap;
using map::Location;
using velto::framework::util::VfUtil;

namespace {

GameMap& Airport() {
    return data::Game().map_();
}

bool IsNeeded(const Building& facility) {
    constexpr std::array kOneAtLeast{ChipModel::ID_ENTRANCE, ChipModel::ID_BOARDING_GATE,
                                     ChipModel::ID_BOARDING_EXIT, ChipModel::ID_CHECKIN_COUNTER};
    const int32_t model = facility.ModelId();
    return model == ChipModel::ID_HANGAR ||
           (std::ranges::count(kOneAtLeast, model) > 0 && Airport().GetModelNum(model, true) < 2);
}

// Each as often as there are agents in it, at it or bound for it.
std::vector<Ref<Building>> FacilitiesInUse() {
    std::vector<Ref<Building>> used = data::FacilitiesOf(ChipModel::ID_PARKING);
    for (const Ref<Human>& agent : data::Game().world_->GetObjects<Human>())
        for (const Ref<Building>& facility : {game::walkers::FacilityOf(agent->targetBuild_), agent->home_,
                                              agent->plan_ ? agent->plan_->gate_ : nullptr})
            if (facility && !facility->IsDisposed() && !IsNeeded(*facility)) used.push_back(facility);
    return used;
}

void Tidy() {
    Airport().updateApron_ = true;
    Airport().UpdateWalls();
}

}  // namespace

void Wrecker::Step() {
    constexpr int32_t kStepsBetween = 150;
    constexpr size_t kMostRuins = 3;
    if (VfUtil::Random(kStepsBetween) != 0) return;
    const GameMap::Batch batch(Airport());
    repairs_.size() < kMostRuins ? Strike() : Repair();
    Tidy();
}

void Wrecker::Strike() {
    if (const auto runways = Airport().runways_; runways.size() > 1 && VfUtil::Random(8) == 0)
        return PullDown(*ui::Any(runways));
    const auto used = FacilitiesInUse();
    if (used.empty()) return;
    const Ref<Building> facility = ui::Any(used);
    facility->Model().CheckInVisit() && VfUtil::Random(2) == 0 ? Move(*facility) : PullDown(*facility);
}

void Wrecker::PullDown(Building& facility) {
    const ChipModel& model = facility.Model();
    const int32_t frame = facility.Frame();
    const Location anchor = facility.RightBottom();
    map::MapChip& chip = Airport().GetMapchip(anchor.Xi, anchor.Yi);
    if (model.id_ == ChipModel::ID_PARKING) {
        Airport().DestructParking(chip);
        repairs_.push_back([=, &model] { Airport().BuildParking(model, frame, anchor); });
    } else {
        Airport().Destruct(chip);
        repairs_.push_back([=, &model] { Airport().Build(model.id_, anchor.Xi, anchor.Yi, frame, false); });
    }
}

// First all is put back, or its place might be taken.
void Wrecker::Move(Building& facility) {
    while (!repairs_.empty())
        Repair();
    const auto site = trial::ModelAirport::FreeSite(facility.Model());
    if (!site) return;
    Airport().Replace(facility.xi_, facility.yi_, site->Xi, site->Yi, -1);
    facility.ReplaceEnd();
}

void Wrecker::Repair() {
    repairs_.front()();
    repairs_.pop_front();
}

void Wrecker::PullDown(map::RunWay& runway) {
    repairs_.push_back(
        [pattern = runway.pattern_, end = runway.end_] { Airport().BuildRunway(pattern, end); });
    Airport().Destruct(runway);
}

}  // namespace tarnwick::sim
