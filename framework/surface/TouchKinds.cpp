/*
 * Stores the kinds of touch areas by id, numbers the touch values, and cuts overlapping areas
 * apart. Separate takes the newest area, asks TouchKinds which others it collides with, and lets
 * Divide move the borders of both partners. It changes the areas in place, so the result depends
 * on the order in which neighbours are handled.
 */
#include "framework/surface/TouchKinds.h"

#include <algorithm>

namespace tarnwick::velto::framework::surface {

using teskel::surface::TouchComponent;

namespace {

constexpr int32_t kValueShift = 16;

uint32_t BitOf(const TouchComponent& area) {
    // Only the low five bits of the id count, so ids 1 and 33 share a bit.
    return 1u << (area.id & 31);
}

bool Meet(const TouchComponent& a, const TouchComponent& b) {
    // Areas that merely touch count as meeting; their overlap is then 0 and Share moves nothing.
    return a.y + a.height >= b.y && b.y + b.height >= a.y && a.x + a.width >= b.x && b.x + b.width >= a.x;
}

// An area along one axis.
struct Span {
    // References, so that Share writes straight into the area.
    int32_t& start;
    int32_t& length;
};

int32_t Overlap(Span old, Span added) {
    if (old.start < added.start) return old.start + old.length - added.start;
    if (added.start < old.start) return added.start + added.length - old.start;
    return old.length / 2 < added.length / 2 ? old.length : added.length;
}

void Share(Span first, Span second, int32_t overlap) {
    // An odd pixel goes to the second: an overlap of 21 is split into 10 and 11. With spans 0 to
    // 100 and 80 to 140 the overlap is 20, and both then border on 90.
    const int32_t half = overlap / 2, rest = overlap - half;
    first.length -= half;
    second.start += rest;
    second.length -= rest;
}

// Gives each area half of their overlap, along the axis on which that is shorter.
void Divide(TouchComponent& old, TouchComponent& added) {
    const Span oldX{old.x, old.width}, addedX{added.x, added.width};
    const Span oldY{old.y, old.height}, addedY{added.y, added.height};
    const int32_t across = Overlap(oldX, addedX), down = Overlap(oldY, addedY);
    // Buttons in one row are split side by side even if they overlap more across than down, and
    // those in one column one above the other. Otherwise they would be cut into thin strips.
    const bool sameColumn = old.x == added.x && old.width == added.width;
    const bool sameRow = old.y == added.y && old.height == added.height;
    if (sameRow || (across < down && !sameColumn)) {
        const bool oldFirst = old.x != added.x ? old.x < added.x : old.width / 2 == added.width / 2;
        oldFirst ? Share(oldX, addedX, across) : Share(addedX, oldX, across);
    } else {
        const bool oldFirst = old.y != added.y ? old.y < added.y : old.height / 2 < added.height / 2;
        oldFirst ? Share(oldY, addedY, down) : Share(addedY, oldY, down);
    }
}

int64_t SquaredDistance(const TouchComponent& a, const TouchComponent& b) {
    const int64_t dx = a.x + a.width / 2 - (b.x + b.width / 2),
                  dy = a.y + a.height / 2 - (b.y + b.height / 2);
    return dx * dx + dy * dy;
}

}  // namespace

void TouchKinds::Add(TouchComponentData kind) {
    const int32_t id = kind.Id;
    // With a taken id the kind stored first stays as it is.
    if (!touchComponentTable_.try_emplace(id, std::move(kind)).second)
        throw Exception(u"タッチコンポーネントIDが重複しています:" + String::Of(id));
}

int32_t TouchKinds::FreeId() const {
    // Fills gaps: with 0, 1 and 3 taken it gives 2. The id isn't reserved until Add is called.
    int32_t id = 0;
    while (touchComponentTable_.contains(id))
        id++;
    return id;
}

TouchComponentData* TouchKinds::Find(int32_t id) {
    const auto found = touchComponentTable_.find(id);
    // The pointer stays valid when more kinds are added, because a map doesn't move its entries.
    return found == touchComponentTable_.end() ? nullptr : &found->second;
}

int32_t TouchKinds::AddValue(const String& name) {
    touchValueNames_.push_back(name);
    // The first value is 65536, the second 131072; the low 16 bits stay free.
    return static_cast<int32_t>(touchValueNames_.size()) << kValueShift;
}

String TouchKinds::NameOfValue(int32_t type) const {
    // A type below 65536 gives -1, which becomes a huge index and so falls back to the number as
    // text.
    const auto index = static_cast<size_t>((type >> kValueShift) - 1);
    const bool named = index < touchValueNames_.size() && !touchValueNames_[index].IsNull();
    return named ? touchValueNames_[index] : String::Of(type);
}

uint32_t TouchKinds::CollisionBits(const TouchComponent& area) {
    const TouchComponentData* kind = Find(area.id);
    // A colliding kind keeps clear of its own bit; the option of a single area can add others.
    return (kind && kind->IsCollision ? BitOf(area) : 0) |
           (area.option ? static_cast<uint32_t>(area.option->collisionBits) : 0);
}

void AreaSeparator::Separate(TouchComponent& area, std::span<const Area> all, TouchKinds& kinds) {
    // Each call expects a longer list than the last. One that isn't longer must have been started
    // anew, but a list that was cleared and has already outgrown the old one can't be noticed here
    // and needs Forget.
    if (reach_.size() >= all.size()) Forget();
    for (const Area& added : all.subspan(reach_.size()))
        reach_.push_back(std::max(reach_.empty() ? INT32_MIN : reach_.back(), added->y + added->height));

    neighbours_.clear();
    const uint32_t bits = kinds.CollisionBits(area);
    // Lower edges 50, 30 and 80 give reaches of 50, 50 and 80. For an area that starts at 60 the
    // search from the end stops at the second.
    for (size_t i = all.size(); i-- > 0 && reach_[i] >= area.y;) {
        TouchComponent& other = *all[i];
        if (!Meet(area, other) || &other == &area || other.component != area.component) continue;
        const bool collides = (bits & BitOf(other)) != 0 || (kinds.CollisionBits(other) & BitOf(area)) != 0;
        if (!collides || other.GetPriority() != area.GetPriority()) continue;
        // The farthest first, and of equally far ones the older.
        const int64_t distance = SquaredDistance(area, other);
        // The list is in descending order and lower_bound stops in front of equal distances. As
        // the walk goes from new to old, the older area lands first.
        neighbours_.insert(
            std::ranges::lower_bound(neighbours_, distance, std::greater(), &Neighbour::distance),
            {&other, distance});
    }
    for (const Neighbour& neighbour : neighbours_)
        Divide(*neighbour.area, area);
}

}  // namespace tarnwick::velto::framework::surface
