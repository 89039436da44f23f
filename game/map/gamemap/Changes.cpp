// The passes that follow every batch of edits, in their order, and those among them that concern affinities.
#include <algorithm>
#include <functional>

#include "base/teskel/util/diagnostics/Log.h"
#include "game/R.h"
#include "game/S.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/facilities/CombinationData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using data::CombinationData;

// The sum over all zones of customers, in the steps that the player sees.
int32_t AffinitySteps(const Building& facility) {
    int32_t steps = 0;
    if (facility.affinityBonus_.IsNull()) return steps;
    for (const int32_t bonus : facility.affinityBonus_)
        steps += bonus / ChipModel::AFFINITY_UNIT;
    return steps;
}

void ShowAffinityChange(Building& facility, int32_t steps) {
    constexpr int32_t kFramesUp = 30, kFramesDown = 35;
    if (steps < 0) facility.SetFukidashi(ui::Fukidashi::AFFINITY_DOWN, kFramesDown, 0);
    if (steps <= 0) return;
    facility.SetFukidashi(ui::Fukidashi::AFFINITY_UP, kFramesUp, 0);
    ui::AppData::PlaySe(R::Sound::AFFINITY);
}

bool HasEntrance(const std::vector<int32_t>& models) {
    return std::ranges::count(models, ChipModel::ID_ENTRANCE) > 0;
}

}  // namespace

void GameMap::OnEdited() {
    if (IsSetuped()) UpdateWalls();
}

void GameMap::OnMapChanged(const Rect& area) {
    const auto change = GetMapChangeInfo();
    if (IsSetuped()) FollowLand(HasEntrance(change->AddModels) || HasEntrance(change->RemoveModels));
    UpdateMapChanged(area, true);
}

// The view ends a little beyond the player's land. The routes of people who come and go begin there.
void GameMap::FollowLand(bool entrancesChanged) {
    const Rect before = Lot().Range();
    UpdateLot();
    const bool hasGrown = Lot().Range() != before;
    if (hasGrown) UpdateViewRange();
    if (!hasGrown && !entrancesChanged) return;
    UpdateGates();
    UpdateEntryPoints();
}

void GameMap::UpdateMapChanged(const Rect& area, bool show) {
    if (S::Multithread() != 0) {
        UpdateAllInTurn(area, show);
    } else {
        if (!fastUpdate_) UpdateAroundCombination();
        if (!fastUpdate_) UpdateMood(show);
        if (!fastUpdate_) UpdateAffinity(show);
        UpdateMapchipBorders(area);
        UpdateLigting(area);
        UpdateEntrances();
        UpdateApron();
    }
    fastUpdate_ = false;
}

// The same work in another order, which a save can ask for. If one task fails, the others still run, and the
// apron is left out. All run on this thread, because nearly every task needs the one before it, and because
// they start balloons and events.
void GameMap::UpdateAllInTurn(const Rect& area, bool show) {
    const std::function<void()> tasks[] = {
        [&] { UpdateAroundCombination(); },
        [&] { UpdateMood(show); },
        [&] { UpdateAffinity(show); },
        [&] {
            UpdateMapchipBorders();
            UpdateLigting(area);
        },
    };
    for (const auto& task : tasks) {
        try {
            task();
        } catch (const std::exception& error) {
            velto::teskel::util::Log::Survived(u"GameMap.UpdateMapChanged", error);
        }
    }
}

GameMap::List GameMap::ActiveFacilities(int64_t flag) const {
    List facilities;
    for (const Ref<VfBuilding>& building : VfMap::GetBuildings()) {
        const auto& facility = static_cast<const Building&>(*building);
        if (facility.Check(flag) && !facility.IsConstructing() && !facility.IsRunwayMap())
            facilities.push_back(Cast<Building>(building));
    }
    return facilities;
}

void GameMap::UpdateAroundCombination() {
    std::ranges::fill(combinations_, 0);
    for (const auto& facility : GetBuildings()) {
        const auto& known = facility->Model().combinations_;
        if (!known.IsNull() && known.Length() > 0 && !facility->IsConstructing() && !facility->IsRunwayMap())
            facility->UpdateCombinations();
    }
    for (CombinationData& combination : CombinationData::data()) {
        if (At(combinations_, combination.id_) <= 0 || combination.state_ != CombinationData::STATE_UNFINDED)
            continue;
        combination.ChangeState(CombinationData::STATE_FINDED);
        combination.new_ = true;
    }
}

void GameMap::UpdateAffinity(bool show) {
    for (const auto& facility : ActiveFacilities(ChipModel::FLAG_VISIT)) {
        const int32_t before = AffinitySteps(*facility);
        facility->UpdateAroundAffinity();
        if (show) ShowAffinityChange(*facility, AffinitySteps(*facility) - before);
    }
}

}  // namespace tarnwick::map
