// A map with chips and buildings of its own classes: it makes its parts as those, and its look-ups answer
// them.
//
//     class GameMap : public VfMapOf<Stage, Floor, MapChip, Building> …
//
// Lists come as copies, which may be walked while the map is edited.
#pragma once

#include "framework/component/WorldComponent.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfFloor.h"
#include "framework/map/VfMap.h"
#include "framework/map/route/RouteMap.h"

namespace tarnwick::velto::framework::map {

template <class Stage, class Floor, class MapChip, class Building>
class VfMapOf : public VfMap {
public:
    using List = std::vector<Ref<Building>>;

    Ref<VfStage> MakeStage() const final { return New<Stage>(); }
    Ref<VfFloor> MakeFloor() const final { return New<Floor>(); }
    Ref<VfMapChip> MakeChip() const final { return New<MapChip>(); }
    Ref<VfBuilding> MakeBuilding() const final { return New<Building>(); }

    // ---- Chips

    MapChip& GetMapchip(int32_t xi, int32_t yi) const { return *Own(&VfMap::GetMapchip(xi, yi)); }
    MapChip* GetMapChipFromLocation(int32_t xi, int32_t yi) const { return Own(GetChipFromLocation(xi, yi)); }
    MapChip* GetMapChip(float x, float y) const { return Own(VfMap::GetMapChip(x, y)); }
    MapChip* GetCell(float x, float y, bool touch = false) const { return Own(VfMap::GetCell(x, y, touch)); }
    MapChip* GetCell(const PointF& point, bool touch = false) const {
        return Own(VfMap::GetCell(point, touch));
    }

    // ---- Buildings

    Ref<Building> GetBuilding(int32_t index) const { return Own(VfMap::GetBuilding(index)); }
    Ref<Building> GetBuilding(float x, float y) const { return Own(VfMap::GetBuilding(x, y)); }
    Ref<Building> GetBuildingFromLocation(int32_t xi, int32_t yi) const {
        return Own(VfMap::GetBuildingFromLocation(xi, yi));
    }
    List GetBuildings() const { return Own(VfMap::GetBuildings()); }
    List GetBuildings(int64_t flag) { return Own(*VfMap::GetBuildings(flag)); }
    List GetTypeMapChips(int32_t type) const { return Own(VfMap::GetTypeMapChips(type)); }
    List GetModelList(int32_t modelId, bool excludeConstructing = false) const {
        return Own(VfMap::GetModelList(modelId, excludeConstructing));
    }
    List GetFinishedList(int32_t modelId) const { return GetModelList(modelId, true); }

    // By their distance from where the agent stands; see RouteMap.
    auto GetNearBuildings(const auto& agent, const auto& buildings, int32_t seekMax) const {
        const Location at = agent.GetLocation();
        return Route()->GetNearBuildings(&agent, at.Xi, at.Yi, buildings, seekMax);
    }
    auto GetPassableBuildings(const auto& agent, const auto& buildings, int32_t seekMax) const {
        const Location at = agent.GetLocation();
        return Route()->GetPassableBuildings(&agent, at.Xi, at.Yi, buildings, seekMax);
    }

    // ---- The other objects of its world

    // One of another class under this id is an error.
    template <class T = WorldObject>
    Ref<T> GetObject(int64_t id) const {
        return Cast<T>(GetWorld().GetObject(id));
    }
    template <class T>
    Ref<T> GetObject() const {
        return GetWorld().template GetObject<T>();
    }
    template <class T>
    Array<Ref<T>> GetObjects() const {
        return GetWorld().template GetObjects<T>();
    }

private:
    static MapChip* Own(VfMapChip* chip) { return static_cast<MapChip*>(chip); }
    static Ref<Building> Own(const Ref<VfBuilding>& building) {
        return Ref<Building>(std::static_pointer_cast<Building>(building.Shared()));
    }
    static List Own(const Buildings& buildings) {
        List list;
        list.reserve(buildings.size());
        for (const auto& building : buildings)
            list.push_back(Own(building));
        return list;
    }
};

}  // namespace tarnwick::velto::framework::map
