/*
 * Slides handed-in bags away behind the counter, fades them out, and enters them on their owners'
 * tickets. Update drives the frame that Render turns into position and opacity. A bag is booked
 * only at the end of its time, and leaves the list in the same update.
 */
#include "game/map/building/terminal/CheckInCounter.h"

#include "base/teskel/graph/Graph.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/draw/Scopes.h"

namespace tarnwick::map::building {
namespace {

using game::TimeTable;
using velto::teskel::graph::Graph;

constexpr int32_t kFadeStart = 20, kFadeFrames = 5, kLastFrame = 39;
constexpr int32_t kCheckedBagBytes = 16;

}  // namespace

void CheckInCounter::Update() {
    for (Baggage& bag : baggageList_) {
        // A new bag is booked at its 40th update. Booking must come before the removal below,
        // which uses the same test, so each bag is booked once.
        if (++bag.frame_ > kLastFrame) Book(bag);
    }
    std::erase_if(baggageList_, [](const Baggage& bag) { return bag.frame_ > kLastFrame; });
}

void CheckInCounter::Book(const Baggage& bag) const {
    const Ref<TimeTable> flight = bag.owner_ ? bag.owner_->plan_ : nullptr;
    const auto ticket = flight ? flight->TicketOf(*bag.owner_) : nullptr;
    // Without an owner, a flight or a ticket nothing is booked, yet the bag still leaves the list.
    if (!ticket) return;
    ticket->baggage_ = bag.baggage_;
    ticket->baggageState_ = TimeTable::Passenger::BaggageStates::Stock;
    ticket->baggageCounter_ = Facility().LeftTop();
}

void CheckInCounter::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    const bool turned = Facility().GetRotation() == Dir::LEFT;
    const PointF start = AnchorPosition() + Point(turned ? -7 : 66, 5, 5);
    const PointF step = Dir::GetIsometricOffset(turned ? Dir::LEFT : Dir::UP);
    for (const Baggage& bag : baggageList_) {
        // Fading starts at frame 20 and takes five frames, so the bag is out of sight well before
        // it is booked.
        const int32_t opacity = Graph::Easing(255, 0, kFadeFrames, bag.frame_ - kFadeStart, 0);
        const auto picture = Human::GetBaggageSeb(static_cast<Human::Baggages>(bag.baggage_));
        if (opacity < 1 || !picture) continue;
        // A bag moves a quarter of a step per frame, so it is five steps along when the fading
        // starts.
        const PointF at = start + step * static_cast<float>(bag.frame_) / 4.0f;
        const auto faded = Faded(g, opacity);
        SetDepth(g, at);
        DrawAt(g, *picture, at, 0);
    }
}

void CheckInCounter::Describe(Fields& fields) {
    fields.List(baggageList_, kCheckedBagBytes, [&](Baggage& bag) {
        fields.Agent(bag.owner_);
        fields(bag.frame_, bag.baggage_);
    });
}

}  // namespace tarnwick::map::building
