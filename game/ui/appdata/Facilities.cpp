// What the airport can do with the facilities that are finished, and the work of its laboratories.
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::ChipModel;
using data::ItemData;
using map::building::Labo;

namespace {

// The laboratories that are neither being built nor changed.
std::vector<Ref<map::Building>> OpenLabos(const map::GameMap& map) {
    std::vector<Ref<map::Building>> labos = map.GetModelList(ChipModel::ID_LABO);
    std::erase_if(labos, [](const Ref<map::Building>& labo) { return labo->IsWorking(); });
    return labos;
}

// Hands the job to the first open laboratory without one and stops there. If all of them are busy,
// or there is none, the job is dropped and the caller isn't told.
void GiveToIdleLabo(const map::GameMap& map, Labo::Types type, const Labo::Subject& subject) {
    for (const Ref<map::Building>& building : OpenLabos(map)) {
        const Ref<Labo> labo = building->GetExtension<Labo>();
        if (labo->IsResearching()) continue;
        labo->researchType_ = type;
        labo->researchObject_ = subject;
        return;
    }
}

}  // namespace

// Adds up jobs from four sources: research items in STATE_RESEARCH, aircraft models being
// improved, and the entries of analyzeItems_ and upgradeParts_. It counts the jobs themselves and
// doesn't ask the laboratories, so a new kind of job has to be added here as well.
int32_t AppData::GetResearchNum() const {
    const size_t subjects = static_cast<size_t>(
        std::ranges::count(ItemData::researchItems_, ItemData::STATE_RESEARCH, &ItemData::state_));
    const size_t models =
        data::AirplaneData::data().Where(std::mem_fn(&data::AirplaneData::IsImproving)).size();
    return static_cast<int32_t>(subjects + models + analyzeItems_.size() + upgradeParts_.size());
}

// One job for each open laboratory, including those already researching: this is the ceiling to
// hold against GetResearchNum, not the number of idle ones. A laboratory being built or changed
// doesn't count.
int32_t AppData::GetResearchMax() {
    return static_cast<int32_t>(OpenLabos(map_()).size());
}

void AppData::SetLaboResearch(Labo::Types type, int32_t id) {
    GiveToIdleLabo(map_(), type, id);
}

void AppData::SetLaboResearch(Labo::Types type, const Ints& job) {
    GiveToIdleLabo(map_(), type, job);
}

int32_t AppData::GetSlotNum() {
    // The last slot needs a finished control tower. A second tower adds nothing.
    return map_().GetFinishedNum(ChipModel::ID_CONTROL_TOWER) > 0 ? LANDINGSLOT_MAX : LANDINGSLOT_MAX - 1;
}

int32_t AppData::GetArrivalCounters() {
    return map_().GetFinishedNum(ChipModel::ID_ARRIVAL_COUNTER);
}

int32_t AppData::GetBeltConveyors() {
    return map_().GetFinishedNum(ChipModel::ID_BELT_CONVEYOR);
}

int32_t AppData::GetImmigrationCounters() {
    return map_().GetFinishedNum(ChipModel::ID_IMMIGRATION);
}

}  // namespace tarnwick::ui
