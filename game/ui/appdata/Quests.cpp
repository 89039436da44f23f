// The requests that are under way, and the gauge that fills up to the next fair.
#include <algorithm>

#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/story/QuestData.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::QuestData;
using savedata::SaveData;

namespace {

// The requests of a series are offered one after the other, in their order.
bool WaitsForItsTurn(const QuestData& quest) {
    // A groupId_ of -1 means no series. Otherwise a request that is under way blocks the series
    // wherever it stands, and one not yet found blocks those after it. If 1 is completed and 2 and
    // 3 are not yet found, 2 may come and 3 waits.
    return quest.groupId_ != -1 && QuestData::data().FirstWhere([&](const QuestData& other) {
        if (other.groupId_ != quest.groupId_ || other.state_ == QuestData::STATE_COMPLETED) return false;
        return other.state_ != QuestData::STATE_UNFINDED || other.sort_ < quest.sort_;
    });
}

void AwaitTerms(QuestData& quest) {
    constexpr int32_t kUsualWait = 40;
    // Once the delay runs, the terms aren't asked again, so the request appears even if they cease
    // to hold meanwhile.
    if (quest.delayAppear_ >= 1) {
        if (data::CountDownToNotice(quest.delayAppear_)) quest.Appear();
    } else if (!quest.IsRandomQuest() && data::HasLines(quest.termsScript_) && !WaitsForItsTurn(quest) &&
               data::TermsHold(quest.termsScript_)) {
        // An appearWait_ of 0 stands for the usual wait, not for none.
        quest.delayAppear_ = quest.appearWait_ == 0 ? kUsualWait : quest.appearWait_;
    }
}

// The call that finds the progress complete only starts the wait, and the twentieth call after it
// completes the request. Progress isn't asked again in between.
void AwaitCompletion(QuestData& quest) {
    constexpr int32_t kWait = 20;
    if (quest.completeWait_ >= 1) {
        if (--quest.completeWait_ == 0) quest.Complete();
    } else if (quest.GetProgress().Complete) {
        quest.completeWait_ = kWait;
    }
}

}  // namespace

int32_t AppData::UpdateQuest() {
    // Settled before the loop, since a request completed on the way could change the answer.
    const int32_t shown = GetShowChallengeQuestId();
    for (int32_t id = QuestData::data().Length() - 1; id >= 0; id--) {
        QuestData* quest = QuestData::Find(id);
        // Not every id below the length has to belong to a request.
        if (!quest) continue;
        if (quest->state_ == QuestData::STATE_UNFINDED) {
            AwaitTerms(*quest);
        } else if (quest->state_ == QuestData::STATE_CHALLENGE) {
            if (id == shown) S::SetChallengeQuestFrame(S::ChallengeQuestFrame() + 1);
            AwaitCompletion(*quest);
        }
    }
    return 0;
}

QuestData* AppData::GetChallengeQuest() {
    return S::ChallengeQuest() == -1 ? nullptr : &QuestData::Get(S::ChallengeQuest());
}

// The chosen request comes first, and only without one the investment that ends soonest. The count
// is needed for the call alone. Returns -1 if there is neither.
int32_t AppData::GetShowChallengeQuestId() {
    int32_t count = 0;
    return S::ChallengeQuest() != -1 ? S::ChallengeQuest() : GetChallengeInvestQuestId(count);
}

int32_t AppData::GetInvestNum() {
    const auto running = QuestData::data().Where([](const QuestData& quest) {
        return quest.type_ == QuestData::Types::Invest && quest.state_ == QuestData::STATE_CHALLENGE;
    });
    return static_cast<int32_t>(running.size());
}

// Sets the count anew, to the running investments without the excluded one. If two end at the same
// time, the earlier in invests_ wins: with ends at 500, 300 and 300 it counts 3 and returns the
// second.
int32_t AppData::GetChallengeInvestQuestId(int32_t& count, int32_t excluded) {
    const QuestData* first = nullptr;
    count = 0;
    for (const QuestData* quest : QuestData::invests_) {
        if (quest->state_ != QuestData::STATE_CHALLENGE || quest->id_ == excluded) continue;
        count++;
        if (!first || quest->endInvestTime_ < first->endInvestTime_) first = quest;
    }
    return first ? first->id_ : -1;
}

void AppData::AddFairGauge(int32_t value) {
    if (!Check(SaveData::FLAG_FAIR)) return;
    S::SetFairGauge(std::min(S::FairGauge() + value, GetFairGaugeMax()));
    UpdateFairGauge();
}

void AppData::UpdateFairGauge() {
    if (!Check(SaveData::FLAG_FAIR) || !Check(SaveData::FLAG_QUEST)) return;
    // A full gauge stays full while a fair is on or the wait lasts, and a later call starts the
    // next one.
    if (S::FairGauge() < GetFairGaugeMax() || fair_ || S::FairWait() != 0) return;
    QuestData& fair = QuestData::Get(QuestData::ID_FAIR);
    // A completed fair may come again, but one that is already offered or under way may not.
    if (fair.state_ != QuestData::STATE_UNFINDED && fair.state_ != QuestData::STATE_COMPLETED) return;
    fair.Appear();
    // Emptied only once the fair has appeared, so that no return above costs the player the gauge.
    S::SetFairGauge(0);
}

}  // namespace tarnwick::ui
