/*
 * Animates one serving at a time. It runs while serveTargetGroup_ is set: Update counts
 * serveFrame_, Render derives the waiter's pose and the dish's flight from it, and at kServed the
 * dish appears on the table through goodsIndex_. Until then Tables hides the order, since its
 * index starts at kNotServed.
 */
#include "game/map/building/food/Restaurant.h"

#include "base/teskel/graph/Graph.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "game/game/Fields.h"
#include "game/map/draw/Scopes.h"

namespace tarnwick::map::building {
namespace {

using velto::teskel::graph::Graph;

// The waiter lifts the dish, throws it, and watches it land.
constexpr int32_t kLift = 5, kThrow = 15, kWatch = 19, kServed = 30;
constexpr int32_t kFlight = 6;
constexpr int32_t kHandX = -8, kHandHeight = 8;

// Each comparison that holds adds one: frame 0 gives 1, 5 gives 2, 15 gives 3 and 19 gives 4. An
// idle waiter has frame 1.
int32_t WaiterFrame(int32_t serveFrame) {
    return 1 + (serveFrame >= kLift) + (serveFrame >= kThrow) + (serveFrame >= kWatch);
}

}  // namespace

void Restaurant::Reset() {
    Tables::Reset();
    EndServing();
    serveFrame_ = 0;
}

void Restaurant::Update() {
    // EndServing leaves serveFrame_ at 30, so whoever starts the next serving must set it to 0, or
    // it would end at the next step.
    if (IsServing() && ++serveFrame_ >= kServed) {
        // Seats are numbered through both tables: group 1, node 0 is seat 2. This must come before
        // EndServing, which clears the target.
        goodsIndex_[2 * serveTargetGroup_ + serveTargetNode_] = 0;
        EndServing();
    }
    Tables::Update();
}

Point Restaurant::GetWaiterPosition(int32_t group, int32_t node) const {
    return AnchorPosition() + At(WAITER_POSITIONS, group == 0 ? 1 + node : group == 1 ? 3 : 0);
}

void Restaurant::Render(Graphics& g, VfMapChip&, const Point&, int32_t) {
    const Point waiter = GetWaiterPosition(serveTargetGroup_, serveTargetNode_);
    SetDepth(g, waiter);
    DrawAt(g, *GetSeb(), waiter, WaiterFrame(IsServing() ? serveFrame_ : 0));
    if (IsServing() && serveDish_ != -1) DrawCarriedDish(g, waiter);
    DrawTablesForTwo(g, 0);
}

void Restaurant::DrawCarriedDish(Graphics& g, const Point& waiter) const {
    Point at = waiter + Point(kHandX, 0, kHandHeight);
    if (serveFrame_ >= kThrow) {
        const Point table = GetDishPosition(serveTargetGroup_, serveTargetNode_);
        // Frame 15 is the first step of the flight and frame 20 the sixth, which is all of
        // kFlight.
        const int32_t flown = serveFrame_ - kThrow + 1;
        at = {Graph::Easing(at.X, table.X, kFlight, flown, 80),
              Graph::Easing(at.Y, table.Y, kFlight, flown, 8),
              Graph::Easing(at.H, table.H, kFlight, flown, 80)};
        // In flight the dish is sorted by its own place; before that it keeps the waiter's depth,
        // set in Render.
        SetDepth(g, at + Point(0, 1));
    } else if (serveFrame_ >= kLift) {
        at.H++;
    }
    DrawDish(g, at, serveDish_, Dish::kFull);
}

void Restaurant::Describe(Fields& fields) {
    constexpr int32_t kOrdersVersion = 11, kBytesBefore = 8 * sizeof(int32_t);
    GoodsOrNone(fields, serveDish_);
    IndexOrNone(fields, serveTargetGroup_, 2);
    IndexOrNone(fields, serveTargetNode_, 2);
    fields(serveFrame_);
    // A group without a node would count as serving, and group 0 with node -1 would make Update
    // write to index -1.
    if (fields.AreRead() && serveTargetNode_ == -1) serveTargetGroup_ = -1;
    if (!fields.Since(kOrdersVersion)) return fields.Skip(kBytesBefore);
    Tables::Describe(fields);
}

}  // namespace tarnwick::map::building
