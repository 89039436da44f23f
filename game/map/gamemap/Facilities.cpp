// What the map does with its facilities as a whole, and for the agents that pass them.
#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/terminal/BoardingGate.h"
#include "game/map/building/terminal/Entrance.h"

namespace tarnwick::map {
namespace {

using building::BoardingGate;
using building::Entrance;
using data::ChipModel;

constexpr int32_t kSlideFrames = 5, kBarrierFrames = 1;  // until they are wide open

// A door's frame counts up to `length` and down again, and above `wide` it is fully open. If somebody comes
// then, it stays open. If somebody comes while it is closing, it opens again.
void HoldOpen(bool& opening, int32_t& frame, int32_t wide, int32_t length) {
    if (frame > wide) frame = opening ? wide : length;
    opening = true;
}

}  // namespace

void GameMap::RoadCheck() {
    for (const ChipModel* model : ChipModel::roadCheckBuilds_) {
        for (const auto& facility : GetModelList(model->id_))
            facility->RoadCheck();
    }
}

void GameMap::OnDoorEnter(MapObject&, int64_t, const Ref<VfBuilding>& build, const String& arg, const PointF&,
                          const PointF&, int32_t) {
    const int32_t modelId = build ? build->ModelId() : -1;
    if (modelId == ChipModel::ID_ENTRANCE) {
        Entrance& door = *build->GetExtension<Entrance>();
        HoldOpen(door.opening_, door.frame_, kSlideFrames, Entrance::TIMELENGTH);
    } else if (modelId == ChipModel::ID_BOARDING_GATE) {
        BoardingGate& gate = *build->GetExtension<BoardingGate>();
        if (arg == u"door")
            HoldOpen(gate.doorOpening_, gate.doorFrame_, kSlideFrames, BoardingGate::DOORTIMELENGTH);
        if (arg == u"gate")
            HoldOpen(gate.gateOpening_, gate.gateFrame_, kBarrierFrames, BoardingGate::GATETIMELENGTH);
    }
}

GameMap::List GameMap::GetVacantFacilities(int32_t modelId, int32_t nodeGroup) const {
    List facilities = GetModelList(modelId);
    std::erase_if(facilities, [&](const auto& facility) {
        return facility->GetQueueNum(nodeGroup, {.staying = true}) >= facility->GetUsageCapacity(nodeGroup);
    });
    return facilities;
}

GameMap::List GameMap::GetVacantRooms(bool /*includeInvite*/) const {
    List rooms = GetTypeMapChips(ChipModel::TYPE_GUEST_ROOM);
    std::erase_if(rooms, [](const auto& room) { return room->IsWorking(); });
    for (const auto& agent : GetObjects<game::Human>())
        std::erase(rooms, agent->home_);
    return rooms;
}

void GameMap::ResetQualityCache() {
    for (const Ref<VfBuilding>& building : VfMap::GetBuildings())
        static_cast<Building&>(*building).totalQualityCache_ = -1;
    lastCacheUpdateTime_ = -1;
}

void GameMap::SetQualityCache() {
    for (const Ref<VfBuilding>& building : VfMap::GetBuildings()) {
        auto& facility = static_cast<Building&>(*building);
        if (facility.Check(ChipModel::FLAG_VISIT) && !facility.IsConstructing())
            facility.totalQualityCache_ = facility.GetTotalQuality();
    }
}

}  // namespace tarnwick::map
