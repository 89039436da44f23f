/*
 * Turns the mood of the airport into the first satisfaction of an invited guest or a tour, and
 * hands it out. PickGain works out the number and changes nothing on the guest; Please takes such
 * a number, starts the fitting comment, then gives it to the one guest or to every member of the
 * tour in the world. TourOf makes the choice between the two cases from the type of the quest.
 */
#include "game/game/events/Welcome.h"

#include <algorithm>

#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/Rules.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/AppData.h"
#include "game/ui/Util.h"

namespace tarnwick::game {

using data::EventData;
using data::QuestData;
using data::TourData;

namespace {

// The harder the request, the more mood it takes to make any impression.
int32_t Impression(int32_t mood, float difficulty) {
    // For difficulty 2, expected is 126 and least 65.6. A mood of 96 then gives 30.4 * 30 / 60.4,
    // so 15, and a mood of 126 gives 30 before the knees. The divisor is 0.4 * expected + 10,
    // which stays above zero.
    const float expected = difficulty * 30 + 50 + difficulty * difficulty * 4;
    const float least = expected * 60 / 100 - 10;
    if (mood <= least) return 0;
    int32_t gain = ToInt((mood - least) * 30 / (expected - least));
    for (const int32_t knee : {30, 40, 50, 60})
        gain = data::HalvedAbove(knee, gain);
    return gain;
}

// Null for a single guest.
const TourData* TourOf(const QuestData& quest) {
    return quest.type_ == QuestData::Types::Tour ? &quest.Tour() : nullptr;
}

void Book(const Ref<Human>& member, const Ref<TimeTable>& flight) {
    // A member who already has a plan keeps it, unless that flight is canceled.
    if (member->plan_ && member->plan_->state_ != TimeTable::States::Canceled) return;
    member->plan_ = flight;
    auto& seats = flight->passengerList_;
    // A seat already listed for this character is used again, so nobody is listed twice. Otherwise
    // a new one goes to the end.
    auto seat = std::ranges::find(seats, member->GetCharacter(), [](const auto& one) { return one->chara_; });
    if (seat == seats.end()) seat = seats.insert(seat, New<TimeTable::Passenger>(member->Character()));
    (*seat)->human_ = member;
}

void PleaseTour(const TourData& tour, int32_t questId, int32_t gain) {
    ui::AppData& app = data::Game();
    // Without an aircraft or a departure there is no flight, and the members get only the
    // satisfaction.
    const auto flight =
        tour.airplane_ ? app.GetTimeTable(tour.airplane_, TimeTable::Types::Departure) : nullptr;
    for (const Ref<Human>& agent : app.world_->GetObjects<Human>()) {
        if (agent->type_ != Human::TYPE_CUSTOMER || agent->inviteQuestId_ != questId) continue;
        agent->AddSatisfaction(gain, nullptr);
        if (flight) Book(agent, flight);
    }
}

}  // namespace

int32_t welcome::PickGain(const QuestData& quest, const Human& guest, int32_t mood) {
    const int32_t whim = ui::Util::Random(kPleased);
    const int32_t most = std::max(guest.GetInviteSatisfactionMax() - 5, 0);
    // The whim is a floor for a poor impression, but the cap is applied last and wins: impression
    // 15 with a maximum of 12 gives 7.
    return std::min(std::max(Impression(mood, quest.GetDifficulty()), whim), most);
}

void welcome::Please(const QuestData& quest, Human& guest, int32_t gain) {
    if (gain >= kPleased) {
        Comment(quest, guest, EventData::ID_INVITE_MOOD_GOOD, EventData::ID_TOUR_MOOD_GOOD);
    } else {
        Comment(quest, guest, EventData::ID_INVITE_MOOD_BAD, EventData::ID_TOUR_MOOD_BAD);
    }
    if (const TourData* tour = TourOf(quest)) {
        PleaseTour(*tour, quest.id_, gain);
    } else if (!guest.IsDisposed()) {
        guest.AddSatisfaction(gain, nullptr);
    }
}

void welcome::Comment(const QuestData& quest, const Human& guest, int32_t guestEvent, int32_t tourEvent) {
    const TourData* tour = TourOf(quest);
    // The speaker has to be set before the event starts.
    S::SetTalkChara(tour ? TourData::kFirstSpeaker + tour->id_ : guest.charaId_);
    ui::AppData::ExecEvent(tour ? tourEvent : guestEvent);
}

}  // namespace tarnwick::game
