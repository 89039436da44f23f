// Buckets over an endless plane, to find what lies near a rectangle without looking at everything. The answer
// is all that shares a bucket with the rectangle: the exact test is the caller's. The airport keeps its
// gardens in one, to find those that lift the mood of a facility.
//
//     BspMap<Building> gardens(5, 5);
//     gardens.Add(fountain);
//     for (Building* near : gardens.GetRange(x, y, width, height)) …
#pragma once

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "base/Number.h"
#include "base/Ref.h"

namespace tarnwick::vfw::bsp {

// Columns and rows of buckets, the last included.
struct BspRange {
    int32_t X1 = 0, Y1 = 0, X2 = 0, Y2 = 0;

    bool operator==(const BspRange&) const = default;
    bool Equals(const BspRange& other) const { return *this == other; }
    bool Contains(int32_t x, int32_t y) const { return X1 <= x && x <= X2 && Y1 <= y && y <= Y2; }
};

class IBspObject;

// An object's entry in a map, which the object keeps for it.
struct BspKey {
    IBspObject* contents_;
    BspRange range_;
    bool check_ = false;  // the running query has it already
};

class IBspObject {
public:
    virtual ~IBspObject() = default;

    // False when it has no place.
    virtual bool GetBspRect(float& x, float& y, float& width, float& height) const = 0;
    virtual Ref<BspKey> GetBspKey() const = 0;
    virtual void SetBspKey(const Ref<BspKey>& key) = 0;
};

template <class T>
class BspMap {
public:
    BspMap(int32_t width, int32_t height) : bspWidth_(width), bspHeight_(height) {}

    // If the object is already in the map, it is only moved.
    void Add(const Ref<T>& object);

    // The object keeps its key. It only comes back if it is added again.
    void Remove(const Ref<T>& object);

    // After it has moved; one that never was here is added.
    void Update(const Ref<T>& object);

    // Each once, in the order of the buckets. The answer holds until the next query.
    std::span<T* const> GetRange(float x, float y, float width, float height) {
        const BspRange range = GetBspPoints(x, y, width, height);
        bspResult_.clear();
        ForNodes(range, [&](int32_t, int32_t, BspNode& node) {
            for (const auto& key : node) {
                if (!std::exchange(key->check_, true)) bspResult_.push_back(static_cast<T*>(key->contents_));
            }
        });
        ForNodes(range, [&](int32_t, int32_t, BspNode& node) {
            for (const auto& key : node)
                key->check_ = false;
        });
        return bspResult_;
    }

    // In the order in which they were added.
    int32_t Count() const { return static_cast<int32_t>(list_.size()); }
    const Ref<T>& Item(int32_t i) const {
        if (i < 0 || i >= Count()) ThrowIndexOutOfRange(i, Count());
        return list_[i];
    }

    BspRange GetBspPoints(float x, float y, float width, float height) const {
        return {Bucket(x, bspWidth_), Bucket(y, bspHeight_), Bucket(x + width - 1, bspWidth_),
                Bucket(y + height - 1, bspHeight_)};
    }

private:
    using BspNode = std::vector<Ref<BspKey>>;

    // The bucket just below 0 is narrower by one.
    static int32_t Bucket(float position, int32_t size) {
        const int32_t whole = ToInt(position);
        return Div(whole, size) - (whole < 0 ? 1 : 0);
    }

    bool Holds(const Ref<T>& object) const {
        return object->GetBspKey() && std::ranges::find(list_, object) != list_.end();
    }

    bool RangeOf(const T& object, BspRange& range) const {
        float x, y, width, height;
        if (!object.GetBspRect(x, y, width, height)) return false;
        range = GetBspPoints(x, y, width, height);
        return true;
    }

    static size_t Place(const BspRange& grid, int32_t x, int32_t y) {
        return static_cast<size_t>(y - grid.Y1) * static_cast<size_t>(grid.X2 - grid.X1 + 1) +
               static_cast<size_t>(x - grid.X1);
    }

    // Those of the range that exist, row by row.
    template <class Action>
    void ForNodes(const BspRange& range, Action action) {
        for (int32_t y = std::max(range.Y1, grid_.Y1); y <= std::min(range.Y2, grid_.Y2); y++) {
            for (int32_t x = std::max(range.X1, grid_.X1); x <= std::min(range.X2, grid_.X2); x++)
                action(x, y, nodes_[Place(grid_, x, y)]);
        }
    }

    void Expand(const BspRange& range) {
        const BspRange grown{std::min(grid_.X1, range.X1), std::min(grid_.Y1, range.Y1),
                             std::max(grid_.X2, range.X2), std::max(grid_.Y2, range.Y2)};
        if (grown == grid_) return;
        std::vector<BspNode> nodes(Place(grown, grown.X2, grown.Y2) + 1);
        ForNodes(grid_,
                 [&](int32_t x, int32_t y, BspNode& node) { nodes[Place(grown, x, y)] = std::move(node); });
        nodes_ = std::move(nodes);
        grid_ = grown;
    }

    int32_t bspWidth_, bspHeight_;
    BspRange grid_;  // the buckets that exist
    std::vector<BspNode> nodes_ = std::vector<BspNode>(1);
    std::vector<Ref<T>> list_;
    std::vector<T*> bspResult_;
};

template <class T>
void BspMap<T>::Add(const Ref<T>& object) {
    if (Holds(object)) return Update(object);
    BspRange range;
    if (!RangeOf(*object, range)) return;
    Expand(range);
    const auto key = New<BspKey>(BspKey{object.Get(), range});
    object->SetBspKey(key);
    ForNodes(range, [&](int32_t, int32_t, BspNode& node) { node.push_back(key); });
    list_.push_back(object);
}

template <class T>
void BspMap<T>::Remove(const Ref<T>& object) {
    const Ref<BspKey> key = object->GetBspKey();
    if (!key) return;
    ForNodes(key->range_, [&](int32_t, int32_t, BspNode& node) { std::erase(node, key); });
    if (const auto found = std::ranges::find(list_, object); found != list_.end()) list_.erase(found);
}

template <class T>
void BspMap<T>::Update(const Ref<T>& object) {
    const Ref<BspKey> key = object->GetBspKey();
    if (!key) return Add(object);
    BspRange range;
    if (!RangeOf(*object, range) || range == key->range_ || !Holds(object)) return;
    Expand(range);
    ForNodes(key->range_, [&](int32_t x, int32_t y, BspNode& node) {
        if (!range.Contains(x, y)) std::erase(node, key);
    });
    ForNodes(range, [&](int32_t x, int32_t y, BspNode& node) {
        if (!key->range_.Contains(x, y)) node.push_back(key);
    });
    key->range_ = range;
}

}  // namespace tarnwick::vfw::bsp
