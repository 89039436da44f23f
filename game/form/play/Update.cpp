// One frame of the play screen. It has one inner update, or two at double speed; keys count in the first.
#include <algorithm>

#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "framework/component/ToastComponent.h"
#include "framework/form/FormManager.h"
#include "framework/script/ScriptEngine.h"
#include "game/component/PopupMessage.h"
#include "game/data/Rules.h"
#include "game/data/story/EventData.h"
#include "game/form/ChartForm.h"
#include "game/form/DebugForm.h"
#include "game/form/SubForm.h"
#include "game/form/overlays/Kit.h"
#include "game/form/play/Play.h"
#include "game/game/events/BulletinBoard.h"
#include "game/resource/Resource.h"
#include "game/ui/Soft.h"

namespace tarnwick::form {

using namespace play;
using ui::Soft;

namespace {

// ---- Once a frame

void NotePresence() {
    if (S::Lasttime() != 0 && S::WakeupNow() == 1) S::SetWakeupNow(0);
    // The title finds the newest save by this time, so it never goes back, even when the computer's clock
    // does.
    S::SetLasttime(std::max(S::Lasttime(), java::lang::JSystem::CurrentTimeMillis()));
}

// The camera stops following a customer who leaves the player's land.
void KeepFollowing(GameForm& screen) {
    const Ref<Human> agent = Followed(screen);
    if (agent && agent->type_ == Human::TYPE_CUSTOMER) {
        const Location cell = agent->GetLocation();
        if (!agent->map_().CheckLot(cell.Xi, cell.Yi)) Follow(screen, nullptr);
    }
    if (screen.followPlane_ != agent) screen.followPlane_ = nullptr;
}

// Some models have an indoor and an outdoor form. The cursor has passed through a wall: where the other form
// fits has to be worked out again.
void KeepPermissionsCurrent(GameForm& screen) {
    const bool places = screen.state_ == GameForm::STATE_BUILD || screen.state_ == GameForm::STATE_REPLACE;
    if (places && screen.buildModel_ && screen.GetBuildModel() != screen.permissionBuildModel_)
        screen.UpdateBuildPermission();
}

void TurnTourStrip(int32_t tours) {
    if (tours >= 2 && (Pulses(Canvas::KEY_2) || Pulses(Canvas::KEY_X)))
        GameForm::tourViewScroll_ = (GameForm::tourViewScroll_ + 1) % tours;
}

// ---- In each inner update

void ZoomByItself(GameForm& screen, bool first) {
    constexpr int32_t kFrames = 6;
    int32_t& frame = screen.autoZoomFrame_;
    if (frame == -1) return;
    if (first) frame++;
    screen.world_->Camera().SetZoom(
        Graph::Easing(screen.autoZoomBegin_, screen.autoZoomTo_, kFrames, frame, 80));
    if (frame >= kFrames) frame = -1;
}

// The warning that there is no security check stays until one is finished and nobody waits for it any more.
void DropSecurityWarning(AppData& app) {
    const auto waits = [](const Ref<Human>& agent) {
        return agent->Check(Human::FLAG_NEED_SECURTYCHECK) && !agent->Check(Human::FLAG_EXIT);
    };
    if (app.popup_->Get(component::PopupMessage::KEY_SECURITY_CHECK) &&
        app.map_().GetFinishedNum(ChipModel::ID_SECURITY_CHECK) > 0 &&
        std::ranges::none_of(app.world_->GetObjects<Human>(), waits))
        data::StopTelling(component::PopupMessage::KEY_SECURITY_CHECK);
}

void UpdateCommands(GameForm& screen) {
    if (Pulses(Canvas::KEY_SELECT) && S::Scenemode() != 1) {
        SelectWithKey(screen);
    } else if (Soft::MENU) {
        screen.Push(New<SubForm>(SubForm::TYPE_MAIN_MENU));
    } else if (Soft::SAVE) {
        screen.Push(New<SubForm>(SubForm::TYPE_SAVE));
    } else if (Soft::MAP) {
        screen.formMan_->ChangeCurrentForm(screen.apdat_->frmChart_);
    }
}

void UpdateState(GameForm& screen, bool first) {
    if (screen.IsMainState()) {
        if (!screen.GameUpdate() && first) UpdateCommands(screen);
    } else if (screen.IsBuildState()) {
        screen.UpdateBuildState(first);
    } else if (screen.state_ == GameForm::STATE_GUIDE_SPOT && first) {
        UpdateGuideSpot(screen);
    }
}

void ShowNextInformation(GameForm& screen) {
    using Toast = velto::framework::component::ToastComponent;
    screen.mcInfo_ = (screen.mcInfo_ + 1) % GameForm::MCINFO_END;
    Toast::Clear();
    if (screen.mcInfo_ == GameForm::MCINFO_LEVEL)
        Toast::Add(GameForm::LT(u"景色を表示します"), Toast::Colors::Aqua);
    if (screen.mcInfo_ == GameForm::MCINFO_QUALITY)
        Toast::Add(GameForm::LT(u"人気と料金を表示します"), Toast::Colors::Aqua);
}

}  // namespace

bool GameForm::Update() {
    if (!IsAlive()) return true;
    PlayPropellers(*this);
    if (IsMainState() && velto::common::cfg::Config::DEBUG && Pulses(Canvas::KEY_0))
        return formMan_->Push(New<DebugForm>());

    const bool isFast = !std::exchange(touchSkip_, false) && S::GameSpeed() == 1 && IsMainState();
    if (resource::Resource::loadedChipResourceGrade_ != AppData::GetAirportGrade())
        AppData::LoadGradeResource();
    NotePresence();
    AppData::TryExecEvent(data::EventData::ID_NEWGAME);
    if (S::Scenemode() == 1) world_->Camera().SetSwipeEnable(false);

    _update(0);
    if (isFast && IsActive()) {
        formMan_->ProcWait();
        if (IsActive()) _update(1);
    }

    if (touchBuildDragEnd_ != world_->Cursor()) touchBuildDragEnd_ = Point::Null;
    KeepFollowing(*this);
    lastCursorLocation_ = GetCursorLocation();
    if (touchDisableWait_ > 0) touchDisableWait_--;
    if (buildEffectWait_ > 0) buildEffectWait_--;
    KeepPermissionsCurrent(*this);
    if (IsMainState()) TurnTourStrip(static_cast<int32_t>(apdat_->tours_.size()));
    return true;
}

// Almost every call here may open a window or change the state, so the state is asked again each time.
bool GameForm::_update(int32_t frameCount) {
    constexpr int32_t kWarningInterval = 20;
    const bool first = frameCount == 0;
    overlays::FitView();
    ComUpdate();
    if (dialog_ && !first) return true;
    dialog_ = nullptr;
    frame_ = (frame_ + 1) % INT32_MAX;
    if ((IsMainState() && !IsActive()) || (!first && !IsTop())) return true;

    world_->SetIsPlaying(IsMainState());
    ZoomByItself(*this, first);
    if (frame_ % kWarningInterval == 0) DropSecurityWarning(*apdat_);
    if (IsMainState() && !velto::framework::script::ScriptEngine::Update()) return true;
    if (IsMainState() || state_ == STATE_CATCH) apdat_->bulletinBoard_->Update();
    if (rankPointList_.empty()) FeedFairGauge();
    apdat_->UpdateFairGauge();
    UpdateComponents();
    UpdateRankPointPiece();

    if (state_ == STATE_CATCH || isBuildTrack_) Glide(*this, first);
    if (isBuildTrack_) return true;
    if (state_ == STATE_EXTENTION) UpdateExtention();
    if (state_ != STATE_CATCH && state_ != STATE_EXTENTION && S::Scenemode() != 1) MoveCursor(*this);
    UpdateState(*this, first);
    if (first && Soft::INFO) ShowNextInformation(*this);
    return true;
}

}  // namespace tarnwick::form
