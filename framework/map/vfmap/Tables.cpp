// Finding buildings: by their place in the list or on the map, by model, by type and by flag.
#include <algorithm>

#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {
namespace {

// The empty reference is static because callers get a reference to it that must outlive the call.
const Ref<VfBuilding>& BuildingOn(const VfMapChip* chip) {
    static const Ref<VfBuilding> none;
    return chip ? chip->Building() : none;
}

}  // namespace

// The index -1, which IndexOf gives for an unlisted building, leads to the empty reference.
const Ref<VfBuilding>& VfMap::GetBuilding(int32_t index) const {
    return index == -1 ? BuildingOn(nullptr) : At(buildings_, index);
}

const Ref<VfBuilding>& VfMap::GetBuilding(float x, float y) const {
    return BuildingOn(GetMapChip(x, y));
}

const Ref<VfBuilding>& VfMap::GetBuildingFromLocation(int32_t xi, int32_t yi) const {
    return BuildingOn(GetChipFromLocation(xi, yi));
}

// A save asks once for every cell, so buildings remember where they were.
int32_t VfMap::IndexOf(const VfBuilding* building) const {
    if (!building) return -1;
    const auto remembers = [&] {
        // As an unsigned number a negative index becomes huge and fails the range check.
        const auto index = static_cast<size_t>(building->listIndex_);
        return index < buildings_.size() && buildings_[index].Get() == building;
    };
    // The remembered index is only a hint and is checked against the list. After a removal at 2,
    // the hints from 3 on are one too high; the first such question renumbers everything, and
    // later ones are answered at once.
    if (remembers()) return building->listIndex_;
    for (int32_t index = 0; const auto& listed : buildings_)
        listed->listIndex_ = index++;
    return remembers() ? building->listIndex_ : -1;
}

void VfMap::RemoveBuilding(VfBuilding& building) {
    const auto found = std::ranges::find(buildings_, &building, &Ref<VfBuilding>::Get);
    if (found == buildings_.end()) return;
    // The removed buildings are held weakly, so entries whose building is gone are dropped here.
    std::erase_if(removed_, [](const auto& removed) { return removed.expired(); });
    // This must come before the erase, which makes `found` invalid and may release the building.
    removed_.push_back(found->Shared());
    buildings_.erase(found);
    // Zero makes the next UpdateModelTable start afresh; until then the tables still list the
    // building.
    buildingsInTables_ = 0;
}

int32_t VfMap::GetBuildingListHash(const Buildings& list) {
    int32_t hash = 0;
    for (const auto& building : list) {
        // The 1 makes empty entries count. A lone building at (2,3) with model 5 gives 1, 33, 1026
        // and then 31811. Order matters too.
        hash = hash * 31 + 1;
        if (!building) continue;
        for (const int32_t number : {building->xi_, building->yi_, building->ModelId()})
            hash = hash * 31 + number;
    }
    return hash;
}

// As long as buildings have only been added, only the new ones are entered.
void VfMap::UpdateModelTable() {
    if (buildingsInTables_ == 0) {
        modelTable_.resize(Folder().Cores.size());
        std::ranges::for_each(modelTable_, &Buildings::clear);
        std::ranges::for_each(modelTypeTable_, &Buildings::clear);
    }
    // New buildings must stand at the end of the list: with 10 entered and 12 listed, only indices
    // 10 and 11 are read.
    for (; buildingsInTables_ < buildings_.size(); buildingsInTables_++) {
        const Ref<VfBuilding>& building = buildings_[buildingsInTables_];
        if (!building->Core()) continue;
        if (const int32_t type = building->Core()->type_; type != -1)
            At(modelTypeTable_, type).push_back(building);
        At(modelTable_, building->ModelId()).push_back(building);
    }
    // The lists by flag are gathered from the model table, so they are stale once it changes.
    modelFlagTable_.clear();
}

// A list is gathered on the first request for a flag and kept until the next UpdateModelTable,
// even when it is empty. It is ordered by model id.
Ref<const VfMap::Buildings> VfMap::GetBuildings(int64_t flag) {
    Ref<const Buildings>& kept = modelFlagTable_[flag];
    if (kept) return kept;
    Buildings list;
    for (int32_t id = 0; id < std::ssize(modelTable_); id++) {
        if (Folder().HasModel(id) && Folder().Cores[id]->Check(flag)) {
            list.insert(list.end(), modelTable_[id].begin(), modelTable_[id].end());
        }
    }
    return kept = New<Buildings>(std::move(list));
}

int32_t VfMap::GetModelNum(int32_t modelId, bool excludeConstructing) const {
    // A model that is no building gives -1, to tell it from a building of which there are none.
    if (!Folder().Core(modelId)->Check(data::ModelFlags::Building)) return -1;
    return static_cast<int32_t>(std::ranges::count_if(At(modelTable_, modelId), [&](const auto& building) {
        return !excludeConstructing || !building->IsConstructing();
    }));
}

VfMap::Buildings VfMap::GetModelList(int32_t modelId, bool excludeConstructing) const {
    if (!Folder().Core(modelId)->Check(data::ModelFlags::Building)) return {};
    // This is a copy, so leaving out buildings under construction does not touch the table.
    Buildings list = At(modelTable_, modelId);
    if (excludeConstructing)
        std::erase_if(list, [](const auto& building) { return building->IsConstructing(); });
    return list;
}

}  // namespace tarnwick::velto::framework::map
