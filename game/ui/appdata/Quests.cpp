// The requests that are under way, and the gauge that fills up to the next fair.
#include <algorithm>

#include "game/S.h"
#include "game/data/story/QuestData.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::QuestData;
using savedata::SaveData;

QuestData* AppData::GetChallengeQuest() {
    return S::ChallengeQuest() == -1 ? nullptr : &QuestData::Get(S::ChallengeQuest());
}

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
    if (S::FairGauge() < GetFairGaugeMax() || fair_ || S::FairWait() != 0) return;
    QuestData& fair = QuestData::Get(QuestData::ID_FAIR);
    if (fair.state_ != QuestData::STATE_UNFINDED && fair.state_ != QuestData::STATE_COMPLETED) return;
    fair.Appear();
    S::SetFairGauge(0);
}

}  // namespace tarnwick::ui
