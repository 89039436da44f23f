/*
 * Moves bags round a belt, hides them on the part that is out of sight, and draws the rest. Each
 * bag belongs to a timetable passenger until he has a human, who then becomes its owner. Update
 * makes that change, carries the bag, and drops it when its owner is gone. Carry stores the
 * position that Render uses, so drawing works out nothing anew.
 */
#include "game/map/building/terminal/BeltConveyor.h"

#include <algorithm>

#include "base/teskel/graph/Graph.h"
#include "framework/map/data/ChipObject.h"
#include "game/R.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/ui/AppData.h"

namespace tarnwick::map::building {
namespace {

using game::TimeTable;
using velto::teskel::graph::Graph;

// The visible part of the belt, as corners seen from the anchor chip, with the number of frames to the next
// one.
struct Corner {
    int32_t X, Y, Frames;
};
// The legs add up to 65 frames, so a bag is seen in frames 0 to 64 of a round and hidden from 65
// to 80. The last corner's 0 ends the list.
constexpr Corner LANE[]{{83, -4, 4},  {75, 0, 9},   {59, -8, 16}, {29, 7, 7},  {17, 1, 15},
                        {43, -12, 2}, {43, -16, 6}, {33, -21, 6}, {43, -26, 0}};
constexpr int32_t kBeltHeight = 3;
constexpr int32_t kBeltBagBytes = 35;

Point OnLane(int32_t frame) {
    // Each leg takes its frames off the count until the rest fits. Frame 10 loses 4 on the first
    // leg and lies 6 frames into the second. The corner after the current one always exists,
    // because the loop stops at the last.
    for (const Corner* from = LANE; from->Frames > 0 && frame >= 0; frame -= from++->Frames) {
        if (frame >= from->Frames) continue;
        return {Graph::Easing(from->X, from[1].X, from->Frames, frame, 0),
                Graph::Easing(from->Y, from[1].Y, from->Frames, frame, 0), kBeltHeight};
    }
    return Point::Null;
}

// In a save, a passenger is the place of the flight in the timetable, and his place in the flight's list.
struct Seat {
    int32_t Arrival = -1, Passenger = -1;
};

Seat SeatOf(const Ref<TimeTable::Passenger>& passenger) {
    const auto& arrivals = ui::AppData::GetInstance().arriveTimeTable_;
    for (int32_t arrival = 0; arrival < std::ssize(arrivals); arrival++) {
        const auto& list = At(arrivals, arrival)->passengerList_;
        const auto found = std::ranges::find(list, passenger);
        if (found != list.end()) return {arrival, static_cast<int32_t>(found - list.begin())};
    }
    // Both places stay -1 when no arrival lists the passenger, and PassengerAt turns that into
    // null.
    return {};
}

Ref<TimeTable::Passenger> PassengerAt(const Seat& seat) {
    const auto& arrivals = ui::AppData::GetInstance().arriveTimeTable_;
    if (seat.Arrival < 0 || seat.Arrival >= std::ssize(arrivals)) return nullptr;
    const auto& list = At(arrivals, seat.Arrival)->passengerList_;
    return seat.Passenger >= 0 && seat.Passenger < std::ssize(list) ? At(list, seat.Passenger) : nullptr;
}

}  // namespace

void BeltConveyor::AddBaggage(const Ref<Human>& human) {
    // The bag has no cart lock, so it starts its wait at the next update.
    baggageList_.push_back(
        {.passenger_ = nullptr, .owner_ = human, .baggage_ = static_cast<int32_t>(human->baggage_)});
}

void BeltConveyor::AddBaggage(const Ref<TimeTable::Passenger>& passenger, bool unloadLock) {
    baggageList_.push_back({.passenger_ = passenger,
                            .owner_ = nullptr,
                            .baggage_ = passenger->baggage_,
                            .unloadLock_ = unloadLock});
}

void BeltConveyor::RemoveBaggage(const Human& human) {
    std::erase_if(baggageList_, [&](const Baggage& bag) { return bag.owner_.Get() == &human; });
}

void BeltConveyor::Update() {
    for (auto bag = baggageList_.begin(); bag != baggageList_.end();) {
        // The owner is taken over before the passenger is released, so the bag always has one of
        // them when the test below is made.
        if (bag->passenger_ && bag->passenger_->human_) {
            bag->owner_ = bag->passenger_->human_;
            bag->passenger_ = nullptr;
        }
        if (!bag->unloadLock_ && !bag->pick_) Carry(*bag);
        // A bag on the cart, or one whose passenger has no human yet, is never dropped.
        const bool abandoned = !bag->unloadLock_ && !bag->passenger_ && IsGone(bag->owner_);
        bag = abandoned ? baggageList_.erase(bag) : bag + 1;
    }
    // The belt runs while the list holds a bag, even one that is still waiting out of sight.
    if (auto* belt = Part(0)) belt->Play = !baggageList_.empty();
}

// The wait runs freely from 5 to 1, but the last step needs a clear start of the belt. Of two bags
// added together, the second is held while the first is at frames 0 to 2 and released when it
// reaches 3, so they do not overlap.
void BeltConveyor::Carry(Baggage& bag) const {
    const auto isInTheWay = [&](const Baggage& other) {
        return &other != &bag && other.wait_ == 0 && other.frame_ <= WAIT;
    };
    if (bag.wait_ <= 0) {
        // Frames 0 to 80 make a round of 81 updates.
        bag.frame_ = bag.frame_ < AROUND_LENGTH ? bag.frame_ + 1 : 0;
    } else if (bag.wait_ > 1 || std::ranges::none_of(baggageList_, isInTheWay)) {
        bag.wait_--;
    }
    bag.pos_ = GetBaggagePosition(bag);
}

Point BeltConveyor::GetBaggagePosition(const Baggage& bag) const {
    return bag.wait_ > 0 || bag.unloadLock_ ? Point::Null : GetBaggagePosition(bag.frame_);
}

Point BeltConveyor::GetBaggagePosition(int32_t frame) const {
    const Point offset = OnLane(frame);
    if (offset.IsEmpty()) return Point::Null;
    // The lane is laid out for one rotation; facing down, the offset is turned first.
    return AnchorPosition() +
           (Facility().GetRotation() == Dir::DOWN ? Point(Facility().GetRotatePoint(offset)) : offset);
}

void BeltConveyor::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    for (const Baggage& bag : baggageList_) {
        if (bag.pos_.IsEmpty()) continue;
        const bool isOurs = bag.owner_ && bag.owner_->ownPlanePassenger_;
        (isOurs ? R::Bag::Suitcase2() : R::Bag::Suitcase())->Render(g, bag.pos_, 0);
    }
}

void BeltConveyor::Describe(Fields& fields) {
    fields.List(baggageList_, kBeltBagBytes, [&](Baggage& bag) {
        fields.Agent(bag.owner_);
        // The flag is saved ahead of the seat, so that reading knows whether a seat follows.
        bool isBooked = bag.passenger_ != nullptr;
        fields(isBooked);
        if (isBooked) {
            Seat seat = SeatOf(bag.passenger_);
            fields(seat.Arrival, seat.Passenger);
            // The timetable may not be complete yet, so the passenger is found after loading. The
            // bag is held by reference: the list must not grow or shrink before then.
            fields.WhenLoaded([&bag, seat] { bag.passenger_ = PassengerAt(seat); });
        }
        fields(bag.baggage_, bag.frame_, bag.wait_, bag.unloadLock_, bag.pick_, bag.pos_);
    });
}

}  // namespace tarnwick::map::building
