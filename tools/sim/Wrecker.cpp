#include "tools/sim/Wrecker.h"

#include "framework/component/WorldComponent.h"
#include "framework/map/data/ModelCore.h"
#include "game/form/play/build/Works.h"
#include "game/game/human/Walkers.h"
#include "game/trial/ModelAirport.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::sim {

using namespace form::build;
using game::Human;
using velto::framework::util::VfUtil;

namespace {

bool IsNeeded(const Building& facility) {
    return WhyNeeded(facility) != Refusal::None;
}

// A facility is in the list once for each agent that is in it, stands at it or goes there.
std::vector<Ref<Building>> FacilitiesInUse() {
    std::vector<Ref<Building>> used = data::FacilitiesOf(ChipModel::ID_PARKING);
    for (const Ref<Human>& agent : data::Game().world_->GetObjects<Human>())
        for (const Ref<Building>& facility : {game::walkers::FacilityOf(agent->targetBuild_), agent->home_,
                                              agent->plan_ ? agent->plan_->gate_ : nullptr})
            if (facility && !facility->IsDisposed() && !IsNeeded(*facility)) used.push_back(facility);
    return used;
}

// Where it stands, if nothing else must make way for that.
bool Turn(Building& facility) {
    const int32_t frame = facility.Core()->GetRotationFrame(VfUtil::Random(Dir::END));
    if (frame == -1 || frame == facility.Frame()) return false;
    const Placing turned{facility.Model(), frame, facility.RightBottom(), &facility};
    if (const Verdict verdict = Judge(turned); !verdict.IsAllowed() || !verdict.lost.empty()) return false;
    form::build::Move(turned);
    return true;
}

}  // namespace

void Wrecker::Step() {
    constexpr int32_t kStepsBetween = 150;
    constexpr size_t kMostRuins = 3;
    if (VfUtil::Random(kStepsBetween) != 0) return;
    const GameMap::Batch batch(Airport());
    repairs_.size() < kMostRuins ? Strike() : Repair();
}

void Wrecker::Strike() {
    if (const auto runways = Airport().runways_; runways.size() > 1 && VfUtil::Random(8) == 0)
        return PullDown(*ui::Any(runways));
    const auto used = FacilitiesInUse();
    if (used.empty()) return;
    const Ref<Building> facility = ui::Any(used);
    if (VfUtil::Random(3) == 0 && Turn(*facility)) return;
    if (VfUtil::Random(2) == 0) return PullDown(*facility);
    facility->Model().CheckInVisit() ? Move(*facility) : TakePlaceOfAnother(*facility);
}

void Wrecker::PullDown(Building& facility) {
    repairs_.push_back(
        [site = Placing{facility.Model(), facility.Frame(), facility.RightBottom()}] { Erect(site); });
    map::Demolish(*ChipAt(facility.RightBottom()));
}

// All that was pulled down is put back first, or the facility might be moved to where that has to go.
void Wrecker::Move(Building& facility) {
    while (!repairs_.empty())
        Repair();
    const auto site = trial::ModelAirport::FreeSite(facility.Model());
    if (site) form::build::Move({facility.Model(), facility.Model().frame_, *site, &facility});
}

// Moves the facility to where another one of its model stands, which is the only other place for a stand or a
// gate.
void Wrecker::TakePlaceOfAnother(Building& facility) {
    auto others = data::FacilitiesOf(facility.ModelId());
    std::erase_if(others, [&](const Ref<Building>& other) {
        return other.Get() == &facility || other->IsWorking() || IsNeeded(*other);
    });
    if (others.empty()) return PullDown(facility);
    const Building& other = *ui::Any(others);
    const Placing before{facility.Model(), facility.Frame(), facility.RightBottom()},
        after{other.Model(), other.Frame(), other.RightBottom(), &facility};
    map::Demolish(*ChipAt(after.at));
    form::build::Move(after);
    repairs_.push_back([before] { Erect(before); });
}

void Wrecker::Repair() {
    repairs_.front()();
    repairs_.pop_front();
}

// Sometimes he only shifts the runway by a cell along its length, under whatever is rolling there.
void Wrecker::PullDown(map::RunWay& runway) {
    if (!runway.IsHorizontal() && VfUtil::Random(2) == 0)
        return form::build::Move(runway, runway.pattern_, {runway.end_.Xi, runway.end_.Yi ^ 1});
    repairs_.push_back(
        [pattern = runway.pattern_, end = runway.end_] { Airport().BuildRunway(pattern, end); });
    Airport().Destruct(runway);
}

}  // namespace tarnwick::sim
