// A request from its appearance to its end. The clock asks for its progress and completes it; invitations and
// tours are completed by their guests.
#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "framework/component/WorldComponent.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/events/Fair.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/Reserver.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using game::TimeTable;
using main::GameCalender;
using ui::AppData;
using Types = QuestData::Types;

namespace {

void Announce(const String& text, const String& name) {
    Tell(Character::ID_TAVISA, form::Macro::LT(text, name));
}

// ---- Appearing

void Introduce(const QuestData& quest) {
    // A tour has a speaker of its own, whose id is kFirstSpeaker plus the tour's id. The other
    // types speak through their guest or client. If the client isn't found, the speaker is set to
    // -1 and the script gets no name.
    if (quest.type_ == Types::Tour) {
        S::SetTalkChara(TourData::kFirstSpeaker + quest.Tour().id_);
        return AppData::ExecuteScript(quest.findScript_, quest.Tour().name_);
    }
    const Character* speaker = quest.type_ == Types::Invite ? &quest.Guest() : Character::Find(quest.client_);
    S::SetTalkChara(speaker ? speaker->id_ : -1);
    AppData::ExecuteScript(quest.findScript_, speaker ? speaker->name_ : nullptr);
}

// ---- Starting

GameCalender Tomorrow() {
    // A day of play stands for a month of the calendar, so one TIME_MONTH ahead is the next day.
    // That is why the messages below speak of next month.
    return GameCalender(S::Gametime() + GameCalender::TIME_MONTH);
}

void StartInvite(QuestData& quest) {
    constexpr int32_t kArrivalHour = 12;
    // CheckTodayInvite reads this date later, and the plan below gets the same one.
    quest.inviteComingDate_ = Tomorrow().At(kArrivalHour);
    Announce(u"<0>さんが来月到着予定です", quest.Guest().name_);
    Game().AddInvitePlan(quest, quest.inviteComingDate_);
}

void CancelRegularFlight(const Ref<game::Airplane>& plane) {
    if (!plane->GetFlightPlan()) return;
    const Ref<TimeTable> flight = Game().GetNextFlight(plane, TimeTable::Types::Departure);
    // Only a flight that is still at check-in is cancelled. In any other state it stays as it is.
    if (flight && flight->state_ == TimeTable::States::CheckIn)
        flight->ChangeState(TimeTable::States::Canceled);
}

Ref<TimeTable> MakeTourFlight(const QuestData& quest, int64_t time) {
    const TourData& tour = quest.Tour();
    const Ref<TimeTable> flight = New<TimeTable>();
    flight->type_ = TimeTable::Types::Departure;
    flight->plane_ = tour.airplane_;
    flight->data_ = tour.airplane_->data_;
    flight->planeObject_ = Game().GetAirplaneObject(tour.airplane_);
    flight->time_ = time;
    flight->city_ = tour.city_;
    flight->airlineCompany_ = &AirlineData::My();
    // The mark by which CallOff finds this flight again among all departures.
    flight->questId_ = quest.id_;
    flight->flightNo_ = tour.flightName_;
    return flight;
}

void StartTour(QuestData& quest) {
    constexpr int32_t kMeetingHour = 9, kDepartureHour = 18;
    const GameCalender day = Tomorrow();
    TourData& tour = quest.Tour();
    tour.progress_ = TourData::ProgressStates::None;
    tour.startYear_ = day.Year();
    tour.startMonth_ = day.Month();
    // Comes before the tour's own flight joins depatureTimeTable_, so the search for the plane's
    // next departure can't meet the new flight and cancel it.
    CancelRegularFlight(tour.airplane_);
    quest.inviteComingDate_ = day.At(kMeetingHour);
    Announce(u"<0>を来月開催します", quest.name_);
    Game().depatureTimeTable_.push_back(MakeTourFlight(quest, day.At(kDepartureHour)));
}

void StartInvest(QuestData& quest) {
    constexpr int32_t kFairReadyHour = 7;
    if (quest.id_ == QuestData::ID_FAIR) {
        // Needs Game().fair_ to be set already. The preparation ends at 7 o'clock on the day the
        // fair begins, and GetInvestHours plays no part.
        quest.endInvestTime_ = GameCalender(Game().fair_->beginTime_).At(kFairReadyHour);
        Announce(u"<co=60,100,200><0></co>の準備中...", Game().fair_->GetName());
    } else {
        quest.endInvestTime_ = quest.GetInvestFinishTime(quest.GetInvestHours());
        Announce(u"<co=60,100,200><0></co>が開始されました", quest.name_);
    }
}

// ---- Progress

int32_t FinishedFacilities(const ChipModel* model) {
    // Without a model as its target, a request counts no facilities.
    return model ? static_cast<int32_t>(Game().map_().GetFinishedList(model->id_).size()) : 0;
}

int32_t BestQuality() {
    int32_t best = 0;
    for (const Ref<map::Building>& facility : Game().map_().GetBuildings())
        best = std::max(best, facility->GetTotalQuality());
    return best;
}

int32_t PercentOfTime(int64_t begin, int64_t end) {
    // Easing gets the length and the elapsed time, not the two dates: with begin 1000, end 5000
    // and the clock at 2000, these are 4000 and 1000.
    return static_cast<int32_t>(
        velto::teskel::graph::Graph::Easing(int64_t{0}, int64_t{100}, end - begin, S::Gametime() - begin, 0));
}

// ---- Completing

// Opens a window, which gives the reward, runs the script and closes the request.
void TellReward(QuestData& quest, Character* speaker) {
    // A null speaker is allowed, and ID_TAVISA then speaks instead.
    Screens().TellReward(quest, speaker ? speaker : &Character::Get(Character::ID_TAVISA));
}

void RewardAndClose(QuestData& quest) {
    // Both ways lead to one closing: at once if there is no reward, otherwise through the window.
    // A further Close here would run completeScript_ twice.
    quest.rewardItem_ != -1 ? TellReward(quest, Character::Find(quest.client_)) : quest.Close();
}

void TellAchieved(const QuestData& quest, int32_t speaker) {
    S::SetTalkChara(speaker);
    // The id goes along as a number, so that the event's script can tell which request it is
    // about.
    AppData::ExecEvent(EventData::ID_ACHIVE_QUEST, quest.GetName(), Ints::Of({quest.id_}));
}

void CompleteBuild(QuestData& quest) {
    if (ChipModel* model = quest.GetConditionTarget<ChipModel>()) {
        // This number only grows: after a request for 5 facilities, one for 3 leaves it at 5.
        model->questAchieveBuildNum_ =
            std::max(model->questAchieveBuildNum_, static_cast<int32_t>(quest.conditionValue_));
    }
    RewardAndClose(quest);
}

// In an older save, the fair may have ended before it had opened.
void OpenFair(QuestData& quest) {
    if (const Ref<game::Fair> fair = Game().fair_) {
        fair->Start();
        S::SetTalkChara(quest.client_);
        AppData::ExecuteScript(quest.completeScript_, fair->GetName());
    }
    // The state is set directly, because Close would run completeScript_ a second time, and
    // without the fair's name.
    quest.ChangeState(QuestData::STATE_COMPLETED);
}

void CompleteInvest(QuestData& quest) {
    S::SetTalkChara(quest.client_);
    // The request's own report goes before the two common events, which differ by whether the
    // client is ID_TAVISA.
    if (HasLines(quest.reportScript_)) {
        AppData::ExecuteScript(quest.reportScript_, quest.GetName());
    } else {
        const bool own = quest.client_ == Character::ID_TAVISA;
        AppData::ExecEvent(own ? EventData::ID_ACHIVE_INVEST_TAVISA : EventData::ID_ACHIVE_INVEST,
                           quest.GetName());
    }
    RewardAndClose(quest);
}

// If there is a script for the success of the guests, it replaces the usual words.
void CompleteVisit(QuestData& quest) {
    // With lines in inviteSucceed_, nothing is told here; for a tour, ConcludeTour has already run
    // that script. Otherwise the guest's character speaks for an invitation, or ID_TAVISA if
    // human_ is null.
    if (!HasLines(quest.inviteSucceed_)) {
        if (quest.type_ == Types::Tour) {
            TellAchieved(quest, Character::ID_TAVISA);
        } else {
            TellReward(quest, quest.human_ ? quest.human_->GetCharacter() : nullptr);
        }
    }
    quest.ChangeState(QuestData::STATE_COMPLETED);
}

void CompleteByType(QuestData& quest) {
    // Complete handles building requests and the fair itself, so the last branch is left for
    // invitations and tours.
    if (quest.type_ == Types::Invest) {
        CompleteInvest(quest);
    } else if (quest.type_ == Types::Quality) {
        TellAchieved(quest, quest.client_);  // closes the request with the script of its event
    } else {
        CompleteVisit(quest);
    }
}

}  // namespace

void QuestData::Appear() {
    // While FLAG_QUEST isn't set, the player hears nothing, but the request still becomes found.
    if (AppData::Check(savedata::SaveData::FLAG_QUEST)) {
        if (HasLines(findScript_)) Introduce(*this);
        Announce(u"依頼『<co=60,100,200><0></co>』が追加", GetName());
    }
    ChangeState(STATE_FINDED);
}

void QuestData::PayAndStart() {
    constexpr int32_t kFree = -1;
    // Without this check, a free request would be booked with its marker of -1 as the amount.
    if (GetCost() != kFree) Game().SubMoney(GetCost(), AppData::REPORT_QUEST);
    if (AppData::GetShowChallengeQuestId() == -1) S::SetChallengeQuestFrame(0);
    // There is one place for the attempted request, and a new one replaces the id in it. An
    // investment stays out of it and so can run beside another request.
    if (type_ != Types::Invest) S::SetChallengeQuest(id_);
    Start();
}

void QuestData::Start() {
    // A cancelled request can be started again, so the guest and the progress of the last attempt
    // are cleared.
    human_ = nullptr;
    progress_ = 0;
    ChangeState(STATE_CHALLENGE);
    // These two are measured by what stands at the airport, so they need no start time and no
    // date.
    if (type_ == Types::Build || type_ == Types::Quality) return;
    beginInvestTime_ = S::Gametime();
    if (type_ == Types::Invite) StartInvite(*this);
    if (type_ == Types::Tour) StartTour(*this);
    if (type_ == Types::Invest) StartInvest(*this);
}

QuestData::Progress QuestData::GetProgress() const {
    const auto towards = [](int64_t goal, int32_t value) { return Progress{value, value >= goal}; };
    // A positive completeWait_ counts as complete, whatever the measure of the type would say.
    if (completeWait_ > 0) return {0, true};
    switch (type_) {
        case Types::Build:
            return towards(conditionValue_, FinishedFacilities(GetConditionTarget<ChipModel>()));
        case Types::Quality:
            return towards(conditionValue_, BestQuality());
        case Types::Invest:
            // Outside STATE_CHALLENGE, the two times may still be those of an earlier run, so they
            // aren't used.
            return towards(100,
                           state_ == STATE_CHALLENGE ? PercentOfTime(beginInvestTime_, endInvestTime_) : 0);
        default:
            return {progress_, false};
    }
}

bool QuestData::CheckTodayInvite() const {
    // Compares days and not hours: a guest who is due at 12 counts as today's from the start of
    // that day.
    return GameCalender(inviteComingDate_).DayNumber() == AppData::GetGameCalendar().DayNumber();
}

void QuestData::Complete() {
    if (type_ == Types::Build) {
        CompleteBuild(*this);
    } else if (type_ == Types::Invest && id_ == ID_FAIR) {
        OpenFair(*this);
    } else {
        // The other types hand their completion to ShowPopularityOf as a callback, while building
        // requests and the fair are completed directly.
        ShowPopularityOf([this] { CompleteByType(*this); });
    }
    // ForOwnData reads this count: once it is above 0, a request that can be repeated has its
    // reward in the save.
    completeCount_++;
    End();
}

bool QuestData::HasPleasedTour() const {
    // Has to run before End, which takes the request's id from the guests and would leave nobody
    // to count.
    int64_t satisfaction = 0, most = 0;
    for (const Ref<game::Human>& agent : Game().world_->GetObjects<game::Human>()) {
        if (agent->type_ != game::Human::TYPE_CUSTOMER || agent->inviteQuestId_ != id_) continue;
        satisfaction += agent->inviteSatisfaction_;
        most += agent->GetInviteSatisfactionMax();
    }
    // The division rounds down: 190 of 200 gives 95 and passes, 189 gives 94 and fails. Without
    // guests, most is 0, so the tour has failed and nothing is divided by 0.
    return most > 0 && satisfaction * 100 / most >= kPleasedPercent;
}

void QuestData::ConcludeTour() {
    // Judged first, because Complete and Cancel both go through End.
    const bool isPleased = HasPleasedTour();
    const String group = Tour().GetGroupName();
    S::SetTalkChara(TourData::kFirstSpeaker + Tour().id_);
    if (const Script& script = isPleased ? inviteSucceed_ : inviteFailed_; HasLines(script)) {
        AppData::ExecuteScript(script, group);
    } else {
        AppData::ExecEvent(isPleased ? EventData::ID_TOUR_SUCCESS : EventData::ID_TOUR_FAILURE, group);
    }
    if (isPleased) return Complete();
    // The tour goes back to STATE_FINDED and can be tried again. Unlike in CallOff, the cost isn't
    // paid back.
    CancelQuietly();
    inviteFailedCount_++;
}

int32_t QuestData::GetServiceBonus(const game::Airplane& plane) const {
    // The bonus falls as the difficulty rises: a service of 10 gives 20 / 0.5 = 40 at difficulty
    // 0, and 20 / 1 = 20 at difficulty 2.
    return ToInt(2 * plane.GetService() / ((GetDifficulty() + 2) * 0.25f));
}

void QuestData::Close() {
    AppData::ExecuteScript(completeScript_);
    ChangeState(STATE_COMPLETED);
    // Another request may be the attempted one by now, and it must keep its place.
    if (S::ChallengeQuest() == id_) S::SetChallengeQuest(-1);
}

void QuestData::Cancel(bool popup) {
    // Only a running request can be cancelled, so a second call changes nothing.
    if (state_ != STATE_CHALLENGE) return;
    ChangeState(STATE_FINDED);
    // The reservers of this request go with it, or they would still carry its id after the attempt
    // is over.
    std::erase_if(Game().reservers_,
                  [this](const Ref<game::Reserver>& guest) { return guest->questId_ == id_; });
    End();
    if (popup) Announce(u"<co=60,100,200><0></co>がｷｬﾝｾﾙされました", name_);
}

// The flight is cancelled, because it would leave empty, and would count as missed again if the guests are
// invited once more on the same day. If it is already boarding, it leaves with its other passengers as an
// ordinary flight.
void QuestData::CallOff(int32_t event) {
    // Cancel leaves STATE_CHALLENGE, so a second call stops here and the cost is paid back only
    // once.
    if (state_ != STATE_CHALLENGE) return;
    Cancel();
    for (const Ref<TimeTable>& flight : Game().depatureTimeTable_) {
        if (flight->questId_ != id_) continue;
        if (flight->state_ == TimeTable::States::CheckIn) flight->ChangeState(TimeTable::States::Canceled);
        if (flight->state_ == TimeTable::States::Boarding) flight->questId_ = -1;
    }
    // Leaves out both a cost of 0 and the -1 of a free request.
    if (GetCost() > 0) Game().AddMoney(GetCost(), AppData::REPORT_QUEST);
    // Guest throws for a request without a character as its target, so this may be called only for
    // invitations and tours.
    AppData::ExecEvent(event, type_ == Types::Tour ? Tour().GetGroupName() : Guest().name_);
}

void QuestData::End() {
    if (S::ChallengeQuest() == id_) S::SetChallengeQuest(-1);
    if (type_ != Types::Invite && type_ != Types::Tour) return;
    // A guest who kept the id would be counted again by HasPleasedTour at the next attempt.
    for (const Ref<game::Human>& agent : Game().world_->GetObjects<game::Human>())
        if (agent->inviteQuestId_ == id_) agent->inviteQuestId_ = -1;
    human_ = nullptr;
}

}  // namespace tarnwick::data
