// Entering the build states, and turning what is about to be placed.
#include "framework/map/data/ModelCore.h"
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"

namespace tarnwick::form {

using namespace build;

namespace {

// The map is told, too, because the walls that it draws depend on what is being placed.
void Hold(GameForm& screen, ChipModel* model, ChipArea* area) {
    Airport().placedModel_ = screen.buildModel_ = model;
    screen.buildArea_ = area;
    screen.buildRoadStart_ = Location::Null;
    screen.buildTouchFrame_ = 0;
    screen.buildEffectWait_ = 0;
    screen.isBuildTrack_ = false;
    screen.world_->Refresh();
}

// A design is placed as the model whose design it is.
ChipModel* FirstOfItsDesigns(ChipModel* model) {
    if (!model) return nullptr;
    for (ChipModel& other : ChipModel::data())
        if (std::ranges::count(other.designs_, model->id_ + ChipModel::kFirstDesign) > 0) return &other;
    return model;
}

// A runway is longer than the view is wide.
void ZoomOut(GameForm& screen) {
    screen.autoZoomBegin_ = screen.world_->Camera().Zoom();
    screen.autoZoomTo_ = screen.world_->Camera().GetZoomMin();
    screen.autoZoomFrame_ = 0;
}

void GlideToFirstPlace(GameForm& screen) {
    for (const auto [x, y] : CellsOf(Airport().Bounds()))
        if (screen.buildPermissions_[y][x])
            return screen.world_->Camera().GlideTo(Airport().GetCellCenter(x, y));
}

void Pick(GameForm& screen, const MapChip& chip) {
    const Ref<Building> facility = chip.Building();
    screen.replaceRunway_ = RunwayOn(chip);
    screen.replaceFrom_ = screen.replaceRunway_ ? screen.replaceRunway_->end_
                          : facility            ? facility->RightBottom()
                                                : Location(chip.Xi(), chip.Yi());
    screen.moodCircleFrame_ = 0;
    play::Follow(screen, nullptr);  // or the view would go back to him, and take the cursor along
    // The cursor may be on any of its cells, but it is held by its anchor.
    const Point anchor = Airport().GetCellCenter(screen.replaceFrom_);
    if (screen.replaceRunway_) {
        screen.BuildMode(nullptr, &RunWay::Area(), screen.replaceRunway_->pattern_);
        screen.world_->SetCursor(anchor.X, anchor.Y);  // and the view, which zooms out around it
    } else {
        screen.BuildMode(&Real(*chip.Model()), nullptr, chip.Frame());
        if (screen.GetCursorLocation() != screen.replaceFrom_) screen.world_->SetCursor(anchor);
    }
}

// The same look in the next direction that the model has.
int32_t Turned(const ChipModel& model, int32_t frame) {
    const auto core = model.Core();
    const int32_t facing = core->GetRotation(frame);
    for (int32_t turns = 1; facing != -1 && turns < Dir::END; turns++) {
        const int32_t first = core->GetRotationFrame((facing + turns) % Dir::END);
        if (first != -1) return frame - core->GetRotationFrame(facing) + first;
    }
    return frame;
}

}  // namespace

bool GameForm::BuildMode(ChipModel* model, ChipArea* area, int32_t buildFrame) {
    if (state_ == STATE_MAIN || state_ == STATE_REPLACE) {
        world_->ResetCursor();
        if (model && model->Check(ChipModel::FLAG_GARDEN)) mcInfo_ = MCINFO_LEVEL;
        moodCircleFrame_ = 0;
        if (area) ZoomOut(*this);
    }
    model = FirstOfItsDesigns(model);
    Hold(*this, model, area);
    buildFrame_ = buildFrame != -1 ? buildFrame : model ? model->frame_ : 0;
    ChangeState(area                                     ? STATE_BUILD_AREA
                : model->Check(ChipModel::FLAG_CONTINUE) ? STATE_BUILD_RANGE
                                                         : STATE_BUILD);
    UpdateBuildPermission();
    if (model && model->id_ == ChipModel::ID_PIER) GlideToFirstPlace(*this);
    constructBlinkWait_ = 0;
    catchHuman_ = nullptr;
    return true;
}

bool GameForm::ReplaceMode(MapChip* from) {
    if (state_ == STATE_MAIN) {
        world_->ResetCursor();
        mcInfo_ = MCINFO_LEVEL;
    }
    if (from) {
        Pick(*this, *from);
    } else {
        // A hangar may stand in a runway's corner, and the next press would pick that up. So the cursor goes
        // to the last cell of the runway itself.
        if (replaceRunway_ && GetCursorLocation() == replaceRunway_->end_)
            for (const auto [x, y] : CellsOf(replaceRunway_->Cells()))
                if (replaceRunway_->Covers({x, y})) world_->SetCursor(Airport().GetCellCenter(x, y));
        Hold(*this, nullptr, nullptr);
        replaceFrom_ = Location::Null;
        replaceRunway_ = nullptr;
    }
    ChangeState(STATE_REPLACE);
    UpdateBuildPermission();
    return true;
}

bool GameForm::DestructMode() {
    if (state_ == STATE_MAIN) {
        world_->ResetCursor();
        destructThrowing_.clear();
        destructInFrame_ = 0;
        mcInfo_ = MCINFO_LEVEL;
    }
    Hold(*this, nullptr, nullptr);
    ChangeState(STATE_DESTRUCT);
    UpdateBuildPermission();
    catchHuman_ = nullptr;
    return true;
}

void GameForm::Rotate() {
    if (state_ == STATE_BUILD_AREA || (state_ == STATE_REPLACE && replaceRunway_)) {
        buildFrame_ = Mod(buildFrame_ + 1, static_cast<int32_t>(apdat_->runwayTemplate_.size()));
    } else {
        const ChipModel* model = state_ == STATE_BUILD     ? GetBuildModel()
                                 : state_ == STATE_REPLACE ? buildModel_
                                                           : nullptr;
        if (!model || !model->Core()->CheckRotate()) return;
        buildFrame_ = Turned(*model, buildFrame_);
    }
    constructBlinkWait_ = buildEffectWait_ = 0;
    UpdateBuildPermission();
}

}  // namespace tarnwick::form
