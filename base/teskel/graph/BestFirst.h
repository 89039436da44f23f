// What best-first searches over a grid have in common: their nodes, the list of those that are open, and the
// estimate of the way that is left. PassFinder is one of them, the searches over the chip map are others.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <span>
#include <vector>

#include "base/teskel/type/Location.h"
#include "base/teskel/type/Rect.h"

namespace tarnwick::velto::teskel::graph {

// One cell of a search. Node is the class that derives from this.
template <class Node>
struct SearchNode {
    static constexpr int32_t kUnreached = std::numeric_limits<int32_t>::max();
    static constexpr int8_t FLAG_FIX = 1;    // settled
    static constexpr int8_t FLAG_QUEUE = 2;  // in the open list
    static constexpr int8_t FLAG_GOAL = 4;
    static constexpr int8_t FLAG_GOAL_GROUP = 8;  // no goal, but part of what a goal belongs to

    constexpr SearchNode() = default;
    constexpr SearchNode(int32_t xi, int32_t yi)
        : Cost(kUnreached), Hcost(kUnreached), Xi(static_cast<int16_t>(xi)), Yi(static_cast<int16_t>(yi)) {}
    Node Clone() const { return static_cast<const Node&>(*this); }

    bool IsFix() const { return Flag & FLAG_FIX; }
    bool IsQueue() const { return Flag & FLAG_QUEUE; }
    bool IsGoal() const { return Flag & FLAG_GOAL; }
    bool IsGoalGroup() const { return Flag & FLAG_GOAL_GROUP; }

    // Whether a step by (dx, dy) from here leaves the direction in which the way came.
    bool Turns(int32_t dx, int32_t dy) const { return From && (dx != Xi - From->Xi || dy != Yi - From->Yi); }
    // From the start to here.
    std::vector<type::Location> Way() const {
        std::vector<type::Location> cells;
        for (const SearchNode* node = this; node; node = node->From)
            cells.emplace_back(node->Xi, node->Yi);
        std::ranges::reverse(cells);
        return cells;
    }

    Node* From = nullptr;  // null at the start
    int32_t Cost = 0;      // from the start
    int32_t Hcost = 0;     // with the estimate
    int32_t OpenSlot = 0;  // the open list's own
    int16_t Xi = 0, Yi = 0;
    int16_t Dist = 0;  // steps from the start
    int8_t Flag = 0;
};

// The nodes that wait to be expanded, lowest Hcost first. Among equals a node that is new comes last, and one
// that was reached anew while it waited comes first. That decides which of two equally long routes is walked.
template <class Node>
class OpenList {
public:
    void Clear() {
        heap_.clear();
        puts_ = 0;
    }
    bool Empty() const { return heap_.empty(); }

    // The Hcost of a node that is in the list may only have fallen.
    void Put(Node& node) {
        puts_++;
        const bool moved = node.IsQueue();
        const Entry entry{int64_t{node.Hcost} * (int64_t{1} << 32) + (moved ? -puts_ : puts_), &node};
        if (!moved) heap_.push_back(entry);
        node.Flag |= Node::FLAG_QUEUE;
        Rise(moved ? static_cast<size_t>(node.OpenSlot) : heap_.size() - 1, entry);
    }

    // Settles the first node.
    Node& Take() {
        Node& first = *heap_.front().node;
        const Entry last = heap_.back();
        heap_.pop_back();
        if (!heap_.empty()) Sink(last);
        Settle(first);
        return first;
    }
    void SettleAll() {
        for (const Entry& entry : heap_)
            Settle(*entry.node);
        heap_.clear();
    }

private:
    struct Entry {
        int64_t rank;
        Node* node;
    };

    static void Settle(Node& node) {
        node.Flag = static_cast<int8_t>((node.Flag & ~Node::FLAG_QUEUE) | Node::FLAG_FIX);
    }
    void Place(size_t slot, const Entry& entry) {
        heap_[slot] = entry;
        entry.node->OpenSlot = static_cast<int32_t>(slot);
    }
    void Rise(size_t slot, const Entry& entry) {
        for (; slot > 0 && entry.rank < heap_[(slot - 1) / 2].rank; slot = (slot - 1) / 2)
            Place(slot, heap_[(slot - 1) / 2]);
        Place(slot, entry);
    }
    void Sink(const Entry& entry) {
        size_t slot = 0;
        for (size_t child = 1; child < heap_.size(); child = 2 * slot + 1) {
            if (child + 1 < heap_.size() && heap_[child + 1].rank < heap_[child].rank) child++;
            if (entry.rank < heap_[child].rank) break;
            Place(slot, heap_[child]);
            slot = child;
        }
        Place(slot, entry);
    }

    std::vector<Entry> heap_;
    int32_t puts_ = 0;
};

// The cells at which a search may end: a rectangle, or a list that outlives the search.
class Goals {
public:
    Goals(const type::Rect& block) : block_(block) {}
    Goals(std::span<const type::Location> cells) : cells_(cells) {}
    Goals(const std::vector<type::Location>& cells);

    bool Empty() const { return cells_.empty() && !IsBlock(); }
    // The goals that lie in a grid of this size. Those of a list are copied into `room`.
    Goals Within(int32_t width, int32_t height, std::vector<type::Location>& room) const;

    // A rectangle row by row.
    template <class Visit>
    void ForEach(const Visit& visit) const {
        for (const type::Location& cell : cells_)
            visit(cell.Xi, cell.Yi);
        for (int32_t y = block_.Y; y < block_.Bottom(); y++)
            for (int32_t x = block_.X; x < block_.Right(); x++)
                visit(x, y);
    }

    // The fewest steps to any of them; the largest number without any.
    int32_t DistanceFrom(int32_t x, int32_t y) const {
        if (IsBlock()) {
            return std::max({block_.X - x, x - (block_.Right() - 1), 0}) +
                   std::max({block_.Y - y, y - (block_.Bottom() - 1), 0});
        }
        int32_t nearest = std::numeric_limits<int32_t>::max();
        for (const type::Location& cell : cells_)
            nearest = std::min(nearest, std::abs(x - cell.Xi) + std::abs(y - cell.Yi));
        return nearest;
    }

private:
    bool IsBlock() const { return block_.Width > 0 && block_.Height > 0; }

    type::Rect block_;
    std::span<const type::Location> cells_;
};

}  // namespace tarnwick::velto::teskel::graph
