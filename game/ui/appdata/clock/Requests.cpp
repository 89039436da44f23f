// Requests that end after some time.
#include "game/Wording.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/ui/appdata/clock/Rules.h"

namespace tarnwick::ui::clock::requests {

using data::QuestData;

void ExpireOffers(const TimeStep& step) {
    for (QuestData& quest : QuestData::data()) {
        const bool isOffered = quest.state_ == QuestData::STATE_FINDED;
        if (!quest.IsRandomQuest() || (!isOffered && quest.state_ != QuestData::STATE_CHALLENGE)) continue;
        quest.postPeriod_ = std::max<int64_t>(quest.postPeriod_ - step.Length(), 0);
        if (quest.postPeriod_ == 0 && isOffered) quest.ChangeState(QuestData::STATE_UNFINDED);
    }
}

// An advertisement works for four days. After another four days it is offered again.
void AgePublicity() {
    constexpr int32_t kDays = 4;
    if (S::PublicityReWait() > 0) {
        S::SetPublicityReWait(S::PublicityReWait() - 1);
        QuestData& quest = QuestData::Get(QuestData::ID_PUBLICITY);
        if (S::PublicityReWait() == 0 && quest.state_ == QuestData::STATE_COMPLETED)
            quest.ChangeState(QuestData::STATE_FINDED);
    }
    if (S::PublictyValue() <= 0) return;
    S::SetPublictyDays(S::PublictyDays() + 1);
    if (S::PublictyDays() < kDays) return;
    S::SetPublictyValue(0);
    data::Tell(Character::ID_TAVISA, form::Wording::LT(u"宣伝効果が切れました"));
    S::SetPublicityReWait(kDays);
}

// Cancels an invitation whose day is past, if there is no flight and no guest of it any more. For a tour,
// three more days are allowed.
void CancelOverdueInvitation(AppData& app) {
    constexpr int32_t kTourPatience = 3;
    QuestData* quest = app.GetChallengeQuest();
    if (!quest || quest->inviteComingDate_ >= HotelTime::Time()) return;
    const bool isTour = quest->type_ == QuestData::Types::Tour;
    if (!isTour && quest->type_ != QuestData::Types::Invite) return;
    const auto servesIt = [&](const Ref<TimeTable>& flight) { return flight->questId_ == quest->id_; };
    if (std::ranges::any_of(app.depatureTimeTable_, servesIt) ||
        std::ranges::any_of(app.arriveTimeTable_, servesIt))
        return;

    const int32_t daysLate =
        HotelTime::Calender().DayNumber() - GameCalender(quest->inviteComingDate_).DayNumber();
    for (const Ref<Human>& agent : Agents(app)) {
        if (agent->inviteQuestId_ != quest->id_) continue;
        if (!isTour || daysLate <= kTourPatience) return;
        agent->inviteQuestId_ = -1;
    }
    quest->CallOff(data::EventData::ID_GUESTS_LOST);
}

}  // namespace tarnwick::ui::clock::requests
