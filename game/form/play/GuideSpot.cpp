// The last step of inviting a guest or booking a tour: the player chooses the place that they are shown. Only
// then is it paid for, so backing out costs nothing.
#include "game/R.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/form/play/Play.h"
#include "game/form/windows/shared/Travel.h"
#include "game/ui/Soft.h"

namespace tarnwick::form {

using namespace play;
using data::QuestData;

namespace {

// Starts the invitation. It replaces the request that was running.
void Invite(QuestData& quest, const GameForm::InviteObject& object, const MapChip& spot) {
    if (QuestData* running = AppData::GetChallengeQuest()) running->Cancel();
    S::SetGuidespotX(spot.Xi());
    S::SetGuidespotY(spot.Yi());
    const bool isTour = quest.type_ == QuestData::Types::Tour;
    if (isTour) {
        quest.Tour().city_ = object.city;
        quest.Tour().airplane_ = object.airplane;
    }
    S::SetTalkChara(isTour ? data::TourData::kFirstSpeaker + quest.Tour().id_ : quest.Guest().id_);
    quest.PayAndStart();
    if (data::HasLines(quest.executeScript_)) {
        AppData::ExecuteScript(quest.executeScript_);
    } else {
        AppData::ExecEvent(data::EventData::ID_INVITE_START, quest.GetName());
    }
    travel::AdviseSecurityCheck(object.city);
}

}  // namespace

void GameForm::GuideSpotMode(QuestData& invite, const InviteObject& object) {
    if (IsMainState()) {
        world_->ResetCursor();
        mcInfo_ = MCINFO_LEVEL;
    }
    moodCircleFrame_ = 0;
    buildModel_ = nullptr;  // the cursor is one cell, whatever was built last
    inviteQuest_ = &invite;
    inviteObject_ = object;
    ChangeState(STATE_GUIDE_SPOT);
}

void play::UpdateGuideSpot(GameForm& screen) {
    const MapChip* spot = screen.GetCursorChip();
    if (Pulses(Canvas::KEY_SELECT) && spot && screen.CanInvite(*spot)) {
        Invite(*screen.inviteQuest_, screen.inviteObject_, *spot);
        screen.ChangeState(GameForm::STATE_MAIN);
        AppData::PlaySe(R::Sound::RESEARCH);
    } else if (ui::Soft::MODORU) {
        screen.ChangeState(GameForm::STATE_MAIN);
    }
}

}  // namespace tarnwick::form
