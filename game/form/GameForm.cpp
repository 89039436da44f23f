#include "base/teskel/form/UnaskedForms.h"
#include "framework/map/data/ModelCore.h"
#include "game/form/play/Play.h"
#include "game/form/play/build/Screen.h"
#include "game/savedata/SaveManager.h"
#include "game/surface/GamePad.h"
#include "game/ui/Soft.h"

namespace tarnwick::form {

using namespace play;
using ui::Soft;

namespace {

bool IsBuilding(int32_t state) {
    return state == GameForm::STATE_BUILD || state == GameForm::STATE_BUILD_RANGE ||
           state == GameForm::STATE_BUILD_AREA || state == GameForm::STATE_DESTRUCT ||
           state == GameForm::STATE_REPLACE;
}

bool CanRotate(const GameForm& screen) {
    if (screen.state_ == GameForm::STATE_BUILD_AREA) return true;
    if (screen.state_ != GameForm::STATE_BUILD && screen.state_ != GameForm::STATE_REPLACE) return false;
    return screen.replaceRunway_ || (screen.buildModel_ && screen.buildModel_->Core()->CheckRotate());
}

}  // namespace

const TypeInfo& GameForm::Type() {
    static const TypeInfo type = TypeInfo::Class<GameForm>(u"form.GameForm", &VfFormBase::Type());
    return type;
}

// Rules and windows may use the play screen before it has been shown for the first time.
GameForm::GameForm() : draft_(std::make_unique<build::Draft>()) {
    MyFormBase::Init();
    world_ = apdat_->world_;
}

GameForm::~GameForm() = default;

const GameForm::Settings* GameForm::GetSetting() const {
    static const Settings settings = Settings()
                                         .State(STATE_MAIN, Soft::NONE, Soft::MENU)
                                         .State(STATE_BUILD, Soft::NONE, Soft::MODORU)
                                         .State(STATE_BUILD_RANGE, Soft::NONE, Soft::MODORU)
                                         .State(STATE_BUILD_AREA, Soft::NONE, Soft::MODORU)
                                         .State(STATE_DESTRUCT, Soft::NONE, Soft::MODORU)
                                         .State(STATE_CATCH, Soft::NONE, Soft::NONE)
                                         .State(STATE_GUIDE_SPOT, Soft::NONE, Soft::MODORU)
                                         .State(STATE_REPLACE, Soft::NONE, Soft::MODORU)
                                         .State(STATE_EXTENTION, Soft::NONE, Soft::NONE);
    return &settings;
}

void GameForm::OnUpdateSoftLabel(int32_t& left, int32_t& right) {
    if (CanRotate(*this)) left = Soft::ROTATE.Id;
    if (state_ == STATE_BUILD_RANGE && buildRoadStart_) left = Soft::CANCEL.Id;  // cancels only that corner
    if (!IsMainState()) return;
    for (int32_t* key : {&left, &right})
        if (*key == Soft::NONE.Id && !pad_->IsOverlapStyle()) *key = Soft::EMPTY.Id;
    if (AppData::Check(savedata::SaveData::FLAG_CHART)) left = Soft::MAP.Id;
}

void GameForm::OnChangeState(int32_t before) {
    const bool builds = IsBuildState();
    GameMap& map = apdat_->map_();
    map.showWall_ = !builds;
    map.showBlindChip_ = map.placing_ = builds;
    map.SetGrid(builds);
    // The player builds in a light that doesn't depend on the hour.
    if (builds != IsBuilding(before)) map.UpdateLigting();
    ResetOffscreen();

    // The player may press once too often for the window that he comes from. So the map forgets the select
    // key at first, and the first tap confirms nothing. In play he may tap at once.
    if (before == STATE_MAIN && state_ != STATE_CATCH) velto::teskel::form::UnaskedForms::Add(*this, true);
    world_->Camera().SetClickEnable(before != STATE_MAIN);
    // While the player builds, a tap moves the cursor together with the view. In play it chooses what it
    // hits.
    world_->Camera().SetCursorToTouchEnable(!builds);

    // The clock stands while one builds, and with it the automatic save of the day.
    if (IsBuilding(before) && !builds) apdat_->requestAutoSave_ = true;

    if (builds) {
        showRank_ = AppData::GetPopularity();
        rankAddFrame_ = 0;
        rankPointList_.clear();
    }
    if (IsMainState()) mcInfo_ = MCINFO_NONE;
    frame_ = 0;
    dialog_ = nullptr;
    drawSelectFrame_ = isBuildTrack_ = false;
    draft_->marksNothing = state_ == STATE_GUIDE_SPOT;
    // These are forgotten, or the next state would act on what was touched and not on what is under the
    // cursor.
    onTouchChip_ = nullptr;
    onTouchHuman_ = nullptr;
    if (before == STATE_EXTENTION) EndExtention(*this);
    if (before == STATE_GUIDE_SPOT) savedata::SaveManager::ForgetQuestionsForPlaces();
}

bool GameForm::IsBuildState() const {
    return IsBuilding(state_);
}

void GameForm::ResetOffscreen() {
    if (world_) world_->Refresh();
}

}  // namespace tarnwick::form
