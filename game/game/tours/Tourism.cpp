/*
 * Runs a tour step by step, from the arrival to the result. Each Update first lands the flying
 * points, then drives the bus, then lets it reach and play the events along the course. An event
 * goes from waiting to open to closed by its own counter of steps, while the bus has a second
 * counter for its state. Points open as the bus passes; caskets, shown stories and the goal make
 * it stop. Finish leaves the result with the plane and marks the tour for disposal.
 */
#include "game/game/tours/Tourism.h"

#include "game/Announcements.h"
#include "game/R.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/people/Character.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/flights/Airplane.h"
#include "game/game/tours/Stories.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using data::CityData;
using data::CityEvent;
using data::EventData;
using data::TourData;
using ui::AppData;
using Progress = TourData::ProgressStates;

namespace {

constexpr float kBusSpeed = 2;
constexpr int32_t kBusReach = 14;  // from its middle to what it stops for

// All in steps.
constexpr int32_t kStartSteps = 60, kExplainStep = 20, kEndSteps = 40, kOpenStep = 20, kStopSteps = 40;
constexpr int32_t kTellStep = 10, kCloseStep = 20;  // while an event is open
constexpr int32_t kFlightSteps = 13;                // of points to the counter
constexpr int32_t kHopSteps = 3;                    // of the counter when they arrive
constexpr int32_t kGainSteps = 20;                  // for which a gain in satisfaction is shown

String PlanNameOf(const Tourism& tour) {
    int32_t index = 0;
    // If several plans match, the last one names the flight; if none does, index 0 is used.
    for (const Ref<FlightSchedule::Plan>& plan : AppData::GetInstance().flightSchedule_->plans_)
        if (plan->toCity_ == tour.city_ && tour.plane_ && plan->Holds(*tour.plane_)) index = plan->index_;
    return FlightSchedule::GetPlanName(index);
}

}  // namespace

// Null unless the current quest is a tour that flies in this plane, is under way and has at least
// one of its members in this group.
TourData* Tourism::GetTour() const {
    const data::QuestData* quest = AppData::GetChallengeQuest();
    if (!quest || quest->type_ != data::QuestData::Types::Tour) return nullptr;
    TourData& tour = quest->Tour();
    const bool underWay = tour.progress_ >= Progress::Depatured && tour.progress_ <= Progress::Return;
    const bool aboard =
        std::ranges::any_of(charas_, [&](int32_t id) { return !data::RowOf(tour.members_, id).IsNull(); });
    return tour.airplane_ == plane_ && underWay && aboard ? &tour : nullptr;
}

void Tourism::Focus() const {
    const auto& tours = AppData::GetInstance().tours_;
    const auto own = std::ranges::find(tours, this, &Ref<Tourism>::Get);
    if (own != tours.end()) Screens().ShowTour(static_cast<int32_t>(own - tours.begin()));
}

void Tourism::Update() {
    // Runs 1, 2, 3 and back to 0, where it rests until points land again.
    if (pointUp_ > 0) pointUp_ = (pointUp_ + 1) % (kHopSteps + 1);
    LandEffects();
    if (tourSatisfactionEffect_ && ++tourSatisfactionEffect_->frame >= kGainSteps)
        tourSatisfactionEffect_.reset();

    const float before = pos_;
    Drive();
    for (const Ref<TourEvent>& event : events_) {
        const auto stop = static_cast<float>(event->pos_ - kBusReach);
        // An event at 314 has its stop at 300. The step from 298 to 300 reaches it; the next
        // doesn't, since before is then 300.
        if (event->state_ == TourEvent::STATE_UNFINDED && before < stop && stop <= pos_) Reach(event);
        if (event->state_ == TourEvent::STATE_OPEN) Play(*event);
        // Counted after Play, which launches the points at frame 0 and would otherwise miss it.
        event->frame_++;
    }
}

void Tourism::LandEffects() {
    std::erase_if(effects_, [&](const Ref<Effect>& effect) {
        if (++effect->frame_ < effect->length_) return false;
        points_ += effect->points_.Integer();
        // The friendship grows only now; the reserve has held these points since Init.
        CityData::Get(city_).friendship_ += effect->points_.Integer();
        pointUp_ = 1;
        return true;
    });
}

void Tourism::Drive() {
    // The limits below count from the start of each state, so a change of state has to restart
    // frame_.
    frame_++;
    if (state_ == STATE_START) {
        if (frame_ >= kStartSteps) ChangeState(STATE_MOVE);
        return;
    }
    if (state_ == STATE_EVENT) {
        if (frame_ == kOpenStep) event_->ChangeState(TourEvent::STATE_OPEN);
        // Update still plays the event in this step, since it walks events_ and doesn't need
        // event_. Opened at step 20, the event reaches its frame 20 now and closes.
        if (frame_ >= kStopSteps) event_ = nullptr, ChangeState(STATE_MOVE);
        return;
    }
    pos_ += kBusSpeed;
    if (frame_ >= kExplainStep && !AppData::CheckAlreadyEvent(EventData::ID_START_TOURISM))
        AppData::ExecEvent(EventData::ID_START_TOURISM,
                           CityData::Get(city_).name_ + u"\t" + PlanNameOf(*this));
    // The bus drives on for another 40 steps, or 80 units, before the tour finishes.
    if (state_ == STATE_END && frame_ >= kEndSteps) Finish();
    if (state_ == STATE_MOVE && pos_ >= GetTotalDistance()) ChangeState(STATE_END);
}

void Tourism::Finish() {
    dispose_ = true;
    const Ref<TourismResult> result = New<TourismResult>();
    result->city_ = city_;
    for (const int32_t id : charas_)
        result->members_.push_back(&data::Character::Get(id));
    result->pickItems_ = pickItems_;
    result->points_ = points_;
    if (plane_) plane_->tourResult_ = result;

    if (TourData* tour = GetTour()) {
        // The tour gets the whole rise that Init worked out, however much of it was gathered on
        // the way.
        tour->Please(tourSatisfactionUp_);
        tour->progress_ = Progress::Return;
    }
}

void Tourism::Reach(const Ref<TourEvent>& event) {
    if (!event->show_ && event->type_ == TourEvent::TYPE_EVENT) {
        // A hidden story runs its script in passing; it isn't opened and the bus drives on.
        AppData::ExecuteScript(CityEvent::Get(event->value_).script_);
    } else if (event->type_ == TourEvent::TYPE_POINTS || state_ == STATE_EVENT) {
        // If two things are at the same place, the bus stops for only one.
        event->ChangeState(TourEvent::STATE_OPEN);
    } else {
        event_ = event;
        // Nothing depends on who gets out. So the members take turns, and no random number is used.
        const auto place = static_cast<size_t>(std::ranges::find(events_, event) - events_.begin());
        // With three members, the event at index 4 sends out the second one, since 4 % 3 = 1.
        if (!charas_.empty()) eventBusChara_ = charas_[place % charas_.size()];
        ChangeState(STATE_EVENT);
        if (event->type_ != TourEvent::TYPE_ITEM) Focus();
    }
}

void Tourism::Play(TourEvent& event) {
    if (event.frame_ == 0 && event.type_ == TourEvent::TYPE_POINTS) {
        AppData::PlaySe(R::Sound::COUNT);
        Effect& effect = *effects_.emplace_back(New<Effect>());
        effect.points_ = event.value_;
        effect.pos_ = event.pos_;
        effect.length_ = kFlightSteps;
        if (event.satisfaction_ > 0) {
            tourSatisfaction_ = std::min(tourSatisfaction_ + event.satisfaction_, tourSatisfactionMax_);
            tourSatisfactionEffect_ = Gain{event.satisfaction_, 0};
        }
    }
    if (event.frame_ == kTellStep) {
        if (event.type_ == TourEvent::TYPE_GOAL_EVENT)
            stories::CelebrateGoal(CityData::Get(city_), event.value_);
        if (event.type_ == TourEvent::TYPE_EVENT) stories::Tell(CityEvent::Get(event.value_));
    }
    // Closing the event keeps Update from playing it again, so its prize is picked up once.
    if (event.frame_ >= kCloseStep) {
        if (event.data_) Pick(*event.data_);
        if (event.type_ == TourEvent::TYPE_EVENT)
            CityEvent::Get(event.value_).state_ = CityEvent::STATE_COMPLETE;
        event.ChangeState(TourEvent::STATE_CLOSE);
    }
}

void Tourism::Pick(const ui::DataPack& pack) {
    const auto same =
        std::ranges::find_if(pickItems_, [&](const auto& held) { return held->HoldsTheSame(pack); });
    // Keeps a clone, so that later additions to the sum don't change the event's own prize.
    if (same == pickItems_.end()) return pickItems_.push_back(pack.Clone());
    (*same)->PutNum((*same)->Num() + pack.Num());
}

}  // namespace tarnwick::game
