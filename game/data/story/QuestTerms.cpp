// What a request costs, how hard it is and how long it takes. If the table doesn't say so, this depends on
// how many requests the player had found before it.
#include <algorithm>

#include "base/Finally.h"
#include "base/Number.h"
#include "base/teskel/graph/Graph.h"
#include "base/teskel/util/time/TimeUtil.h"
#include "framework/util/VfUtil.h"
#include "game/S.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using main::GameCalender;
using ui::AppData;
using velto::framework::util::VfUtil;

namespace {

// Usually about 100 percent, sometimes half and sometimes twice as much. The same request has the same cost
// in every game.
int32_t PickCostRatio(int32_t questId) {
    // The seed is pushed only for the two draws below. The Finally pops it on every way out, so
    // the random numbers of the rest of the game don't follow from the id.
    VfUtil::PushRandomSeed(questId);
    const Finally pop(VfUtil::PopRandomSeed);
    // Both numbers are drawn before either is judged, and their order is part of the result:
    // swapping them or adding a draw between them would change the costs of requests. One value in
    // eight gives 50, one gives 200, and the others give 90 to 110.
    const int32_t usual = 90 + VfUtil::Random(21);
    const int32_t luck = VfUtil::Random(8);
    return luck == 0 ? 50 : luck == 1 ? 200 : usual;
}

// Grows a little faster than the difficulty: difficulty 0 costs 10,000, and difficulty 2 costs
// 20,000 + 10,000 + 800 = 30,800.
int32_t InviteCost(const QuestData& quest) {
    const float difficulty = quest.Guest().GetDifficulty(&quest);
    return ToInt(10'000 * difficulty + 10'000 + 200 * difficulty * difficulty);
}

int32_t InvestCost(const QuestData& quest) {
    // At least 1, so a table with a single investment doesn't divide by zero below.
    const auto last = static_cast<float>(std::max<int64_t>(std::ssize(QuestData::invests_) - 1, 1));
    // Place of the request among the investments, 0 for number 0 and 10 for the last. Number 5
    // with last = 10 gives 5, thus 175,000 + 27,000 + 25,000 = 227,000, of which a plain request
    // costs 75 percent: 170,250.
    const float place = 10 * static_cast<float>(quest.findInvestNo_) / last;
    const int32_t percent = quest.Check(QuestData::FLAG_IMPORTANT) ? 150 : 75;
    return ToInt(35'000 * place + 27'000 + 1'000 * place * place) * percent / 100;
}

// The moment itself if the office is open then, or else when it opens next.
GameCalender InOfficeHours(GameCalender moment, int32_t closingHour) {
    constexpr int32_t kOpeningHour = 9;
    // Hour 33 stands for 9 o'clock on the next day. With closing hour 21, a moment at 22 moves to
    // 9 the next morning, and one at 5 moves to 9 the same day by the line below.
    if (moment.Hour() >= closingHour) moment.SetHour(24 + kOpeningHour);
    if (moment.Hour() < kOpeningHour) moment.SetHour(kOpeningHour);
    return moment;
}

}  // namespace

void QuestData::ChangeState(int32_t state) {
    // If EnterState refuses the change, the time, the random value and the numbers stay as they
    // were.
    if (!EnterState(*this, state)) return;
    findedTime_ = velto::teskel::util::TimeUtil::GetTimeMillis();
    randomValue_ = VfUtil::Random(100);
    TakeNumbers();
}

void QuestData::TakeNumbers() {
    constexpr int32_t kLastDayOfPlainCosts = GameCalender(1, 10, 0).DayNumber();
    // A number other than 0 is kept, so later changes of state neither renumber the request nor
    // raise the counter again.
    if (type_ == Types::Invest && findInvestNo_ == 0) {
        findInvestNo_ = S::FindInvestNo();
        S::SetFindInvestNo(findInvestNo_ + 1);
        // Requests found up to that day keep their costRatio_, so GetCost takes the plain formula
        // unless a ratio is already set.
        if (AppData::GetGameCalendar().DayNumber() > kLastDayOfPlainCosts) costRatio_ = PickCostRatio(id_);
    }
    if (type_ != Types::Invite || findInviteNo_ != 0) return;
    findInviteNo_ = S::FindInviteNo();
    S::SetFindInviteNo(findInviteNo_ + 1);
    // Invitations that come by themselves are also counted apart, because GetDifficulty rises with
    // this second number and not with findInviteNo_.
    if (IsAutoInvite() && findAutoInviteNo_ == 0) {
        findAutoInviteNo_ = S::FindAutoInviteNo();
        S::SetFindAutoInviteNo(findAutoInviteNo_ + 1);
    }
}

int32_t QuestData::GetCost() const {
    // A cost from the table wins. For kinds other than invitations and investments the result may
    // be -1, which means that no cost is set.
    if (cost_ != -1 || (type_ != Types::Invite && type_ != Types::Invest)) return cost_;
    const int32_t usual = type_ == Types::Invite ? InviteCost(*this) : InvestCost(*this);
    // The ratio applies before rounding: 170,250 at 50 percent is 85,125, which is then rounded. A
    // ratio of 0 or less means there is none.
    return VfUtil::GetRoundValue(costRatio_ > 0 ? usual * costRatio_ / 100 : usual);
}

float QuestData::GetDifficulty() const {
    constexpr float kHardest = 8, kSlowStart = -30;
    if (type_ == Types::Tour) return static_cast<float>(Tour().level_);
    // Runs from 0 to kHardest as findAutoInviteNo_ nears the last automatic invitation,
    // AutoInviteNum() - 1. A tour ignores this and uses its level.
    return velto::teskel::graph::Graph::Easing(0.0f, kHardest, static_cast<float>(AutoInviteNum() - 1),
                                               static_cast<float>(findAutoInviteNo_), kSlowStart);
}

int32_t QuestData::GetInvestHours() const {
    // Later investments take longer: number 3 takes 7 hours, and from number 20 on it is 24.
    return investHours_ != -1 ? investHours_ : std::min(findInvestNo_ + 4, 24);
}

int64_t QuestData::GetInvestFinishTime(int32_t hours) const {
    constexpr int32_t kPublicityHours = 6, kPublicityClosing = 16, kClosing = 21;
    const bool publicity = Check(FLAG_PUBLICITY);
    // Publicity takes its own six hours, whatever the caller passes in hours.
    const GameCalender done(S::Gametime() + (publicity ? kPublicityHours : hours) * GameCalender::TIME_HOUR);
    if (publicity) {
        const GameCalender open = InOfficeHours(done, kPublicityClosing);
        // Built from the hour alone, so publicity ends on a full hour.
        return open.At(open.Hour());
    }
    if (investFinishDate_ == -1) return InOfficeHours(done, kClosing).GetTimeInMillis();
    // investFinishDate_ is a minute of the day, and office hours don't matter here. With 600
    // (10:00), work done at 9:30 finishes at 10:00 the same day, and work done at 10:00 or later
    // finishes at 10:00 the next day.
    return done.At(done.MinuteOfDay() < investFinishDate_ ? 0 : 24, investFinishDate_);
}

}  // namespace tarnwick::data
