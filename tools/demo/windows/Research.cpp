/*
 * Opens the laboratory windows for research, aircraft improvement, analysis and parts upgrades.
 * The openers write progress, stock and fitted parts into shared game data first, so that work
 * appears under way. SomeKind gives the upgrade scenes one common kind of part, before and after.
 */
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/items/ItemData.h"
#include "game/data/items/PartsData.h"
#include "game/game/Parts.h"
#include "game/game/Store.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace data;
using game::Parts;

const PartsData& SomeKind() {
    // Needs a table that isn't empty.
    return *PartsData::data().begin();
}

void Laboratory() {
    for (ItemData* subject : ItemData::researchItems_)
        subject->Find();
    // The last subject is changed after the loop, so Find can't undo its state.
    ItemData& running = *ItemData::researchItems_.back();
    running.state_ = ItemData::STATE_RESEARCH;
    // Two thirds done: a time of 90 gives 180 / 3 = 60.
    running.researchProgress_ = running.GetResearchTime() * 2 / 3;
    Open(SubForm::TYPE_LABORATORY);
}

std::function<void()> Improvement(AirplaneData::ImproveTypes underWay, int32_t modelId = 2) {
    return [=] {
        AirplaneData& model = AirplaneData::Get(modelId);
        model.acquire_ = true;
        // This and the type are set before GetImproveTime is called, so it works from the new
        // values. A time of 90 then gives a progress of 30.
        model.improveCapacity_ = 1;
        model.improveType_ = underWay;
        model.improveProgress_ = model.GetImproveTime() / 3;
        Open(SubForm::TYPE_PLANE_IMPROVE).planeData_ = &model;
    };
}

void Upgrade() {
    const Parts material(SomeKind(), 1);
    // Two go into the store, and a separate third is fitted to the first finished check-in
    // counter, which must exist.
    game::Store::GetInstance().Add(material);
    game::Store::GetInstance().Add(material);
    AppData::GetInstance().map_().GetFinishedList(ChipModel::ID_CHECKIN_COUNTER).at(0)->parts_ =
        New<Parts>(material);
    Open(SubForm::TYPE_UPGRADE_PARTS_SELECT);
}

}  // namespace

Scenes ResearchScenes() {
    // Reading the list inside the lambda waits until the scene runs.
    const auto analysed = [] { Open(SubForm::TYPE_ANALYZE_FINISH).item_ = ItemData::analyzeItems_.at(0); };
    const auto upgraded = [] { Open(SubForm::TYPE_UPGRADE_PARTS_FINISH).parts_ = New<Parts>(SomeKind(), 2); };
    return {
        {"labo", Laboratory},
        {"labo-end", Laboratory, "Up Up Up"},
        {"labo-improvement", Improvement(AirplaneData::ImproveTypes::None)},
        {"labo-improvement-balloon",
         Improvement(AirplaneData::ImproveTypes::None, AirplaneData::ID_VELTOBALLOON), "Down"},
        {"labo-improving", Improvement(AirplaneData::ImproveTypes::Quality)},
        {"labo-analysis", Plain(SubForm::TYPE_ANALYZE_SELECT)},
        {"labo-analysing", analysed, "", 5},
        {"labo-analysed", analysed, "", 60},
        {"labo-upgrade", Upgrade},
        {"labo-materials", Upgrade, "Return +10 Return Up"},
        {"labo-materials-asked", Upgrade, "Return +10 Return Up Return LeftShift"},
        {"labo-upgraded", upgraded},
    };
}

}  // namespace tarnwick::demo::windows
