#include "game/data/story/QuestData.h"

#include <algorithm>
#include <functional>

#include "base/teskel/util/stream/StreamUtil.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/script/ScriptData.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/formula/CustomFormula.h"

namespace tarnwick::data {

using velto::framework::savedata::VfSaveData;
using velto::teskel::util::StreamUtil;

void QuestData::OnLoad(DataPointer&) {
    tableReward_ = rewardItem_;
    tableRewardNum_ = rewardNum_;
}

void QuestData::OnLoadAll() {
    invests_ = data().Where([](const QuestData& quest) { return quest.type_ == Types::Invest; });
    invites_ = data().Where([](const QuestData& quest) { return quest.type_ == Types::Invite; });
    autoQuests_ = data().Where([](const QuestData& quest) { return HasLines(quest.termsScript_); });
    autoInviteNum_ = static_cast<int32_t>(std::ranges::count_if(invites_, &QuestData::IsAutoInvite));
    nationalMayors_ = internationalMayors_ = {};
    for (QuestData* quest : data().With(FLAG_MAYOR)) {
        const bool national = CityData::Get(quest->CityId()).Check(CityData::FLAG_NATIONAL);
        (national ? nationalMayors_ : internationalMayors_).push_back(quest);
    }
}

int32_t QuestData::CityId() const {
    return ArgumentOf(inviteSucceed_, formula::CustomFormula::CITY);
}

bool QuestData::IsAutoInvite() const {
    return Character::Get(TargetId(kCharacterTarget)).difficulty_ == -1;
}

// ---- Play

void QuestData::OnNewGame() {
    progress_ = completeWait_ = 0;
    state_ = STATE_UNFINDED;
    client_ = firstClient_;
    if (VfSaveData::State() == VfSaveData::States::NewGame && Check(FLAG_INIT_FIND))
        ChangeState(STATE_FINDED);
}

void QuestData::ChangeState(int32_t state) {
    if (state_ == STATE_UNFINDED && state == STATE_FINDED) {
        findedTime_ = velto::teskel::util::TimeUtil::GetTimeMillis();
        randomValue_ = velto::framework::util::VfUtil::Random(100);
        new_ = true;
        TakeNumbers();
    }
    state_ = state;
}

// The later a request is found, the dearer and harder it is.
void QuestData::TakeNumbers() {
    if (type_ == Types::Invest && findInvestNo_ == 0) {
        findInvestNo_ = S::FindInvestNo();
        S::SetFindInvestNo(findInvestNo_ + 1);
    }
    if (type_ != Types::Invite || findInviteNo_ != 0) return;
    findInviteNo_ = S::FindInviteNo();
    S::SetFindInviteNo(findInviteNo_ + 1);
    if (IsAutoInvite() && findAutoInviteNo_ == 0) {
        findAutoInviteNo_ = S::FindAutoInviteNo();
        S::SetFindAutoInviteNo(findAutoInviteNo_ + 1);
    }
}

// ---- The save

// What no table remembers: all of a request that was made in play, and the latest reward of one that repeats.
template <class Transfer>
void QuestData::ForOwnData(Transfer transfer) {
    if (IsRandomQuest()) {
        transfer(name_, icon_, type_, cost_, conditionTarget_, conditionValue_, conditionValueSub1_,
                 conditionValueSub2_, conditionText_, rewardItem_, rewardNum_, rewardText_, termsScript_,
                 executeScript_, completeScript_, inviteSucceed_, inviteFailed_, client_, explain_);
    }
    if (Check(FLAG_INFINITY) && completeCount_ > 0) transfer(rewardItem_, rewardNum_);
}

void QuestData::OnSerialize(OutputStream& stream) {
    StreamUtil::WriteLong(stream, -1);  // no agent
    ForOwnData([&](const auto&... fields) { (StreamUtil::WriteTyped(stream, fields), ...); });
}

void QuestData::OnDeserialize(InputStream& stream) {
    StreamUtil::ReadLong(stream);  // the agent
    human_ = nullptr;
    ForOwnData([&]<class... T>(T&... fields) {
        // The table may have made it one that repeats after it was done, and no reward was saved then.
        if (!IsRandomQuest() && stream.Available() == 0) return;
        ((fields = StreamUtil::ReadTyped<T>(stream)), ...);
    });
    // One that was made in play has no row, and keeps the client it was given.
    if (firstClient_ != -1 && !IsRandomQuest()) client_ = firstClient_;
    if (Check(FLAG_INIT_FIND) && state_ == STATE_UNFINDED) ChangeState(STATE_FINDED);
}

}  // namespace tarnwick::data
