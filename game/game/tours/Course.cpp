// Lays a tour out before the bus starts: where the points lie, the treasures, the stories and the goal.
#include <algorithm>

#include "framework/script/ScriptData.h"
#include "framework/util/VfUtil.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/flights/Airplane.h"
#include "game/game/tours/Tourism.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using data::CityData;
using data::CityEvent;
using data::ItemData;
using ui::DataPack;
using velto::framework::util::VfUtil;

namespace {

using TourEvent = Tourism::TourEvent;
using Events = std::vector<Ref<TourEvent>>;

constexpr int32_t kSlotWidth = 30;
constexpr int32_t kSlots =
    (Tourism::GetTotalDistance() - Tourism::START_EMPTY_DISTANCE - Tourism::GOAL_EMPTY_DISTANCE) / kSlotWidth;
constexpr int32_t kGoalPosition = 940;

int32_t PositionOf(int32_t slot) {
    return Tourism::START_EMPTY_DISTANCE + slot * kSlotWidth;
}

TourEvent& Place(Events& events, int32_t type, int32_t position, int32_t value) {
    TourEvent& event = *events.emplace_back(New<TourEvent>());
    event.type_ = type;
    event.pos_ = position;
    event.value_ = value;
    return event;
}

void SortAlongCourse(Events& events) {
    std::ranges::stable_sort(events, {}, [](const Ref<TourEvent>& event) { return event->pos_; });
}

// Each further member adds less than the one before.
int32_t FriendshipOf(size_t members, const CityData& city) {
    // Three members give 100 + 75 + 50 = 225, and 225 / 15 = 15 points. From the fifth on, each
    // adds 10. A friendshipCorrect_ of 120 turns 225 into 270, so 18 points.
    constexpr std::array kStrength{100, 75, 50, 25, 10};
    int32_t strength = 0;
    for (size_t i = 0; i < members; i++)
        strength += kStrength[std::min(i, kStrength.size() - 1)];
    if (city.friendshipCorrect_ > 0) strength = strength * city.friendshipCorrect_ / 100;
    return strength / 15;
}

// Shares the points out in small random heaps. If Random(n) stays below n, a heap is at most
// points / 5 + 1: 15 points begin with 1 to 4, and the last heap can't overshoot.
void ScatterPoints(Tourism::EventMap& slots, int32_t points) {
    while (points > 0) {
        const int32_t index = Tourism::GetChoiceEventMap(slots);
        const int32_t amount = VfUtil::Random(points / 5 + 1) + 1;
        Tourism::Slot& slot = slots.at(static_cast<size_t>(index));
        // The amount must be set before SetEventMapWait, which takes the weight from a slot whose
        // amount is -1. max turns a negative amount into 0 before adding.
        slot.amount = std::max(slot.amount, 0) + amount;
        Tourism::SetEventMapWait(slots, index);
        points -= amount;
    }
}

// Good service on board makes the treasure richer.
Ref<DataPack> PickTreasure(const CityData& city, int32_t service) {
    const auto pack = [](int32_t item, int32_t count) { return DataPack::Make(ItemData::Get(item), count); };
    const auto luck = [] { return 80 + VfUtil::Random(41); };  // percent
    switch (VfUtil::RandomChoice(city.casketRatio_)) {
        case CityData::CASKET_MONEY:
            // Dividing before the last factor rounds down to a multiple of 50: service 10 and luck
            // 93 give 3500 * 93 / 5000 = 65, so 3250.
            return pack(ItemData::ID_MONEY, (service * 300 + 500) * luck() / 5000 * 50);
        case CityData::CASKET_PONIT:
            return pack(ItemData::ID_POINT, (service / 4 + 4) * luck() / 100);
        case CityData::CASKET_ITEM:
            return pack(ItemData::ID_GIFT_BOX, 1);
        default:
            return pack(ItemData::ID_POINT, 10);
    }
}

void PlaceCaskets(Events& events, Tourism::EventMap& slots, const CityData& city, int32_t service) {
    for (int32_t left = VfUtil::Random(3); left > 0; left--) {
        const int32_t index = Tourism::GetChoiceEventMap(slots);
        if (index <= 0) return;
        Tourism::SetEventMapWait(slots, index);
        Place(events, TourEvent::TYPE_ITEM, PositionOf(index), 0).data_ = PickTreasure(city, service);
    }
}

// Hands out one point at a time. Each hit lowers the weight of a spot to 80 percent (100, 80, 64,
// 51), so the points spread out. The spots are shared with events, so the course itself gets the
// counts.
void ScatterSatisfaction(const Events& events, int32_t satisfaction) {
    Events spots;
    for (const Ref<TourEvent>& event : events)
        if (event->type_ == TourEvent::TYPE_POINTS) spots.push_back(event);
    if (spots.empty()) return;
    std::vector<int32_t> weights(spots.size(), 100);
    for (; satisfaction > 0; satisfaction--) {
        const int32_t index = VfUtil::RandomChoice(weights);
        spots[index]->satisfaction_++;
        weights[index] = std::max(weights[index] * 80 / 100, 1);
    }
}

void PlaceStory(Events& events, const CityEvent& story, int32_t position) {
    TourEvent& event = Place(events, TourEvent::TYPE_EVENT, position, story.id_);
    // One number names either of two tables: from kIdsPerTable on it is a ChipModel, whose id is
    // the remainder; below that an item, with -1 for no gift.
    if (story.itemId_ >= data::kIdsPerTable) {
        event.data_ =
            DataPack::Make(data::ChipModel::Get(story.itemId_ % data::kIdsPerTable), story.itemNum_);
    } else if (story.itemId_ != -1) {
        event.data_ = DataPack::Make(ItemData::Get(story.itemId_), story.itemNum_);
    }
    // A story that has lines but no TALK property is hidden: Tourism::Reach runs its script in
    // passing, and the bus doesn't stop.
    event.show_ =
        !data::HasLines(story.script_) || !story.script_->GetProperty(formula::CustomFormula::TALK).IsNull();
}

// A story comes after the points with which the friendship reaches the story's mark.
void PlaceStories(Events& events, const CityData& city, int32_t friendship) {
    if (city.friendshipMax_ <= 0) return;
    const auto percent = [&](int32_t points) { return int64_t{points} * 100 / city.friendshipMax_; };
    // PlaceStory appends to events, so the loop walks a copy. The course must be sorted, since the
    // gap is measured to the next entry.
    const Events course = events;
    for (size_t i = 0; i < course.size(); i++) {
        const TourEvent& points = *course[i];
        if (points.type_ != TourEvent::TYPE_POINTS) continue;
        std::vector<CityEvent*> due = city.events_;
        std::erase_if(due, [&](const CityEvent* story) {
            // With friendshipMax_ 200, friendship 40 and 10 points here, the span is above 20 and
            // up to 25 percent: a mark of 25 is due, one of 20 is not. So no story falls to two
            // heaps.
            return story->state_ == CityEvent::STATE_COMPLETE || story->ratio_ <= percent(friendship) ||
                   story->ratio_ > percent(friendship + points.value_);
        });
        const int32_t gap = (i + 1 < course.size() ? course[i + 1]->pos_ : kGoalPosition) - points.pos_;
        const auto count = static_cast<int32_t>(due.size());
        // Two stories in a gap of 90 stand 30 and 60 behind the points.
        for (int32_t k = 1; k <= count; k++)
            PlaceStory(events, *due[k - 1], points.pos_ + k * gap / (count + 1));
        friendship += points.value_;
    }
}

void PlaceGoal(Events& events, CityData& city, int32_t friendshipBefore) {
    // True only for the tour whose points carry the reserve across the maximum; Init has already
    // added them.
    const bool reached =
        friendshipBefore < city.friendshipMax_ && city.friendshipMax_ <= city.friendshipReserve_;
    if (!reached || city.goalEvent_) return;
    // Set even without gifts; CelebrateGoal counts the cities by this flag.
    city.goalEvent_ = true;
    if (city.goalItems_.IsNullOrEmpty()) return;
    Place(events, TourEvent::TYPE_GOAL_EVENT, kGoalPosition,
          city.goalItems_.Length() > 1 ? data::EventData::ID_TOUR_GOAL2 : data::EventData::ID_TOUR_GOAL1);
}

}  // namespace

int32_t Tourism::GetChoiceEventMap(const EventMap& eventMap) {
    std::vector<int32_t> weights;
    for (const Slot& slot : eventMap)
        weights.push_back(slot.weight);
    return VfUtil::RandomChoice(weights);
}

void Tourism::SetEventMapWait(EventMap& eventMap, int32_t index) {
    constexpr std::array kPercentByDistance{100, 10, 30, 50, 70, 90};
    Slot& filled = eventMap.at(static_cast<size_t>(index));
    // A slot with points keeps a slight chance of more; one with a casket alone drops out.
    filled.weight = filled.amount != -1 ? 1 : 0;
    for (int32_t i = 0; i < std::ssize(eventMap); i++) {
        const int32_t distance = std::abs(i - index);
        int32_t& weight = eventMap[i].weight;
        // Slots at distance 1 fall to 10 percent, at distance 5 to 90; farther ones keep their
        // weight. A weight of 0 stays 0, and a positive one doesn't fall below 1.
        if (distance < std::ssize(kPercentByDistance) && weight > 0)
            weight = std::max(weight * kPercentByDistance[distance] / 100, 1);
    }
}

void Tourism::Init() {
    CityData& city = CityData::Get(city_);
    const int32_t friendshipBefore = city.friendshipReserve_;
    const int32_t friendship = FriendshipOf(charas_.size(), city);
    // The reserve takes the points at once, while friendship_ waits until they land in
    // LandEffects. So another tour to this city that starts meanwhile counts on from here.
    city.friendshipReserve_ += friendship;

    EventMap slots(kSlots);
    ScatterPoints(slots, friendship);
    PlaceCaskets(events_, slots, city, plane_->GetService());
    for (int32_t i = 0; i < kSlots; i++)
        if (slots[i].amount > 0) Place(events_, TourEvent::TYPE_POINTS, PositionOf(i), slots[i].amount);
    // PlaceStories needs the course in order. The stories and the goal are appended at the end, so
    // they need the second sort below.
    SortAlongCourse(events_);

    if (data::TourData* tour = GetTour()) {
        tour->progress_ = data::TourData::ProgressStates::Tourism;
        tourSatisfaction_ = VfUtil::Sum(tour->satisfaction_);
        tourSatisfactionMax_ = VfUtil::Sum(tour->satisfactionMax_);
        // Levels 0 to 4 divide by 1, levels 5 to 9 by 2. A popularity of 50 and a bonus of 120
        // give 120, which level 5 halves to 60.
        const int32_t appeal = city.GetTourismPopularity() * tour->GetAffinityBonus(city) / 100 * 2;
        tourSatisfactionUp_ = appeal / ((tour->level_ + 5) / 5);
        ScatterSatisfaction(events_, tourSatisfactionUp_);
    }

    PlaceStories(events_, city, friendshipBefore);
    PlaceGoal(events_, city, friendshipBefore);
    SortAlongCourse(events_);
}

}  // namespace tarnwick::game
