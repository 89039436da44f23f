/*
 * Slides each bag over the counter while it fades in, and marks it as ready to be taken. Update
 * advances the frame that Render turns into position and opacity. Bags stay in the list after the
 * slide until it is cleared.
 */
#include "game/map/building/terminal/ArrivalCounter.h"

#include "base/teskel/graph/Graph.h"
#include "game/R.h"
#include "game/game/Fields.h"
#include "game/map/Building.h"
#include "game/map/draw/Scopes.h"

namespace tarnwick::map::building {
namespace {

using velto::teskel::graph::Graph;

constexpr int32_t kSlideFrames = 10, kAppearFrames = 5;
constexpr int32_t kArrivedBagBytes = 9;

}  // namespace

void ArrivalCounter::Update() {
    for (Baggage& bag : baggageList_) {
        // A new bag becomes ready at its tenth update, and its frame goes on counting afterwards.
        if (++bag.frame_ >= kSlideFrames) bag.ok_ = true;
    }
}

void ArrivalCounter::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    const bool turned = Facility().GetRotation() == Dir::RIGHT;
    const PointF start = AnchorPosition() + Point(turned ? 10 : 50, 10);
    const PointF step = Dir::GetIsometricOffset(turned ? Dir::RIGHT : Dir::DOWN);
    for (const Baggage& bag : baggageList_) {
        // The bag fades in over five frames, half the time of the slide, and is skipped while
        // still fully transparent.
        const int32_t opacity = Graph::Easing(0, 255, kAppearFrames, bag.frame_, 0);
        if (opacity < 1) continue;
        const PointF at = start + step * Graph::Easing(0.0f, 10.0f, float{kSlideFrames},
                                                       static_cast<float>(bag.frame_), 80.0f);
        const auto faded = Faded(g, opacity);
        SetDepth(g, at);
        DrawAt(g, *R::Bag::Suitcase(), at, 0);
    }
}

void ArrivalCounter::Describe(Fields& fields) {
    fields.List(baggageList_, kArrivedBagBytes,
                [&](Baggage& bag) { fields(bag.frame_, bag.baggage_, bag.ok_); });
}

}  // namespace tarnwick::map::building
