/*
 * Builds the groups of the set from a constant table: the constructor opens one group per row and
 * adds a sprite set for each direction that the row has. The sets all belong to R::Body, whose
 * resource is handed to the base class.
 */
#include "game/ui/BodySet.h"

#include "base/teskel/type/Dir.h"
#include "game/R.h"

namespace tarnwick::ui {

using R::Body;
using velto::teskel::type::Dir;

namespace {

constexpr int32_t kNone = -1;

constexpr struct {
    // Indexed by Dir. FOUR lists up, right, down, left, and the index goes to Add as the
    // direction, so this order must match the numbering of Dir.
    int32_t sets[Dir::END];
    int32_t speed;
} kPoses[] = {
#define FOUR(POSE) \
    { Body::POSE##_U, Body::POSE##_R, Body::POSE##_D, Body::POSE##_L }
    {FOUR(STAND), 12},
    {FOUR(WALK), 4},
    {FOUR(PARASOL_STAND), 12},
    {FOUR(PARASOL_WALK), 4},
    {FOUR(CARRY_STAND), 12},
    {FOUR(CARRY_WALK), 4},
    {FOUR(SIT), 1},
    {FOUR(DRINK), 1},
    {FOUR(HAND), 1},
    {{kNone, Body::SLEEP_R, Body::SLEEP_D, kNone}, 1},
    {{kNone, Body::TALK_R, kNone, Body::TALK_L}, 4},
    {FOUR(SLEEP_SIT), 20},
    {FOUR(BYEBYE), 5},
    {FOUR(PORTER_STAND), 12},
    {FOUR(PORTER_WALK), 4},
    {FOUR(BATH), 4},
    {FOUR(BICYCLE), 4},
    {FOUR(LOOK), 6},
#undef FOUR
};

}  // namespace

BodySet::BodySet() {
    for (const auto& pose : kPoses) {
        BeginGroup();
        // Directions marked kNone are left out of the group: SLEEP adds only indices 1 and 2, TALK
        // only 1 and 3.
        for (int32_t dir = 0; dir < Dir::END; dir++)
            if (pose.sets[dir] != kNone) Add(pose.sets[dir], pose.speed, dir);
        EndGroup();
    }
}

Ref<velto::teskel::ui::ResourceManager> BodySet::GetResource() const {
    return Body::Resource();
}

}  // namespace tarnwick::ui
