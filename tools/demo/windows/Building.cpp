// The build window, and the play screen in each state that it leads to.
#include "framework/form/FormManager.h"
#include "game/data/facilities/ChipArea.h"
#include "game/form/play/build/Screen.h"
#include "tools/demo/windows/Scene.h"

namespace tarnwick::demo::windows {
namespace {

using namespace form::build;
using form::GameForm;

constexpr int32_t kCherryTree = 116, kLighthouse = 137;

// Models with category -1 are passed over. Stock and the runway's preview are prepared before the
// window opens.
void OpenCatalogue() {
    for (ChipModel& model : ChipModel::data())
        if (model.buildCategory_ != -1) model.PushStock(model.Number(), 0, u"");
    RunWay::Area().CreatePreview();
    Open(SubForm::TYPE_BUILD);
}

// The cursor goes to the cell once the mode is entered.
std::function<void()> At(const Location& cell, const std::function<void(GameForm&)>& enter) {
    // Captures copies, because the function runs much later, when the cell and the mode given in
    // the table are gone. The game form is made current and the change completed first, so that
    // the mode is entered on a form already in place.
    return [=] {
        GameForm& screen = *data::Game().frmGame_;
        auto& forms = velto::framework::form::FormManager::GetInstance();
        forms.ChangeCurrentForm(RefTo(&screen));
        forms.ExecuteInitAndFinish();
        enter(screen);
        screen.world_->SetCursor(Airport().GetCellCenter(cell).X, Airport().GetCellCenter(cell).Y);
    };
}

// The corner matters for floors, which are laid from one corner to another: with the cell {18, 21}
// and the corner {15, 17}, the cursor stands at the first and the stretch starts at the second. It
// is set after BuildMode, as part of the mode already entered.
std::function<void()> Placing(int32_t modelId, const Location& cell,
                              const Location& corner = Location::Null) {
    return At(cell, [=](GameForm& screen) {
        screen.BuildMode(&ChipModel::Get(modelId), nullptr, -1);
        screen.buildRoadStart_ = corner;
    });
}

void PlaceFromStock() {
    data::AddToStock(ChipModel::Get(ChipModel::ID_CONTROL_TOWER), 3);
    // Placing only returns a function; the last pair of brackets runs it, once the stock is there.
    Placing(ChipModel::ID_CONTROL_TOWER, {26, 17})();
}

// The counterpart of Placing: the model is null and the area is given.
std::function<void()> BuildingRunway(const Location& cell) {
    return At(cell, [](GameForm& screen) { screen.BuildMode(nullptr, &RunWay::Area(), -1); });
}

// What stands on the first cell is looked up when the scene runs, in the airport just loaded, and
// not when the table is built. The cursor then goes to the second cell. A null pointer instead, as
// in "screen-build-move-pick", enters the mode with nothing picked.
std::function<void()> Moving(const Location& from, const Location& to) {
    return At(to, [=](GameForm& screen) { screen.ReplaceMode(ChipAt(from)); });
}

std::function<void()> Demolishing(const Location& cell) {
    return At(cell, &GameForm::DestructMode);
}

}  // namespace

// All cells refer to the airport that the album founds and saves, so a change to its layout can
// change what these scenes show or refuse. Names of scenes without a window must begin with
// "screen", or the album notes an error. The last number is the count of frames to run after the
// keys.
Scenes BuildingScenes() {
    return {
        {"catalogue-scenery", OpenCatalogue},
        {"catalogue-services", OpenCatalogue, "Right Right Right Down Down Down Down"},
        {"catalogue-shops", OpenCatalogue, "Left Left Left Left"},
        {"catalogue-airfield", OpenCatalogue, "Left"},
        {"catalogue-last-row", OpenCatalogue, "Left Up"},
        {"screen-build-shop", Placing(ChipModel::ID_CAFE, {26, 17}), "", 35},
        {"screen-build-refused", Placing(ChipModel::ID_CAFE, {30, 24}), "Return", 5},
        {"screen-build-tree", Placing(kCherryTree, {17, 16}), "", 68},
        {"screen-build-monument", Placing(kLighthouse, {26, 17}), "", 35},
        {"screen-build-stock", PlaceFromStock, "", 35},
        {"screen-build-stand", Placing(ChipModel::ID_SPOT, {20, 26})},
        {"screen-build-gate", Placing(ChipModel::ID_BOARDING_GATE, {4, 20}), "LeftShift", 15},
        {"screen-build-floor", Placing(ChipModel::ID_FLOOR, {18, 21}, {15, 17})},
        {"screen-build-floor-question", Placing(ChipModel::ID_FLOOR, {17, 21}, {15, 17}), "Return"},
        {"screen-build-runway", BuildingRunway({38, 17}), "", 35},
        {"screen-build-runway-refused", BuildingRunway({30, 24}), "", 35},
        {"screen-build-move-pick", At({19, 20}, [](GameForm& screen) { screen.ReplaceMode(nullptr); })},
        {"screen-build-move", Moving({19, 20}, {22, 19}), "", 35},
        {"screen-build-move-gate", Moving({22, 33}, {10, 14}), "", 35},
        {"screen-build-move-runway", Moving({30, 24}, {38, 18}), "", 35},
        {"screen-build-demolish", Demolishing({19, 24})},
        {"screen-build-demolish-runway", Demolishing({30, 24}), "Return"},
        {"screen-build-demolish-hangar", Demolishing({20, 30}), "Return"},
        {"screen-build-land", At({20, 14}, [](GameForm& screen) { screen.ExtentionMode(2); }), "", 14},
    };
}

}  // namespace tarnwick::demo::windows
