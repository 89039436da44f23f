/*
 * Searches a grid of entry costs for the cheapest way to one of several goals. Search has the
 * shared Searcher lay out fresh nodes, lets it take the most promising open node until that is a
 * goal, and then follows the From pointers back for the cells and the cost. Begin must come before
 * each Run, since nodes keep their flags and costs from the last search.
 */
#include "base/teskel/graph/PassFinder.h"

#include "base/teskel/type/Dir.h"

namespace tarnwick::velto::teskel::graph {

using type::Dir;
using type::Location;

namespace {

int32_t FirstStepPenalty(int32_t dir, int32_t priorityDir) {
    // With priorityDir 0, direction 0 adds nothing, 1 adds 1 and 2 adds 2.
    if (priorityDir == -1 || dir == priorityDir) return 0;
    return dir % 2 == priorityDir % 2 ? 2 : 1;  // turning round is two turns
}

// The state of a search. Its memory stays for the next one.
class Searcher {
public:
    void Begin(const Array<Array<int32_t>>& graph) {
        rows_ = graph.Length();
        // The first row gives the width for the whole grid, so no row may be shorter.
        columns_ = rows_ > 0 ? graph[0].Length() : 0;
        open_.Clear();
        route_.clear();
        for (int32_t y = 0; y < rows_; y++)
            for (int32_t x = 0; x < columns_; x++)
                route_.emplace_back(x, y);
    }

    // The goal that was reached, or null.
    const PassNode* Run(const Array<Array<int32_t>>& graph, const Location& start, const Goals& goals,
                        int32_t priorityDir) {
        // The start's own cost is not looked at, so a way can lead out of a cell that nobody can
        // enter.
        if (!Holds(start.Xi, start.Yi)) return nullptr;
        goals.ForEach([&](int32_t x, int32_t y) {
            if (Holds(x, y)) At(x, y).Flag |= PassNode::FLAG_GOAL;
        });
        PassNode& first = At(start.Xi, start.Yi);
        first.Cost = first.Hcost = 0;
        open_.Put(first);
        while (!open_.Empty()) {
            PassNode& node = open_.Take();
            // A goal counts when it is taken, not when it is first reached, since a cheaper way to
            // it may turn up while it waits.
            if (node.IsGoal()) return &node;
            Expand(graph, node, goals, priorityDir);
        }
        return nullptr;
    }

private:
    bool Holds(int32_t x, int32_t y) const { return x >= 0 && y >= 0 && x < columns_ && y < rows_; }
    PassNode& At(int32_t x, int32_t y) { return route_[static_cast<size_t>(y * columns_ + x)]; }

    void Expand(const Array<Array<int32_t>>& graph, PassNode& node, const Goals& goals, int32_t priorityDir) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const auto [dx, dy] = Dir::CELL_OFFSET[dir];
            const int32_t x = node.Xi + dx, y = node.Yi + dy;
            if (!Holds(x, y) || graph[y][x] < 0) continue;
            const int32_t penalty = node.From ? node.Turns(dx, dy) : FirstStepPenalty(dir, priorityDir);
            // A turn costs as much as one more point of the cell: from Cost 10 into a cell of 1,
            // straight on gives 20 and a turn gives 30.
            const int32_t cost = node.Cost + (graph[y][x] + penalty) * PassFinder::ONE_STEP_COST;
            const int32_t hcost = cost + goals.DistanceFrom(x, y) * PassFinder::ONE_STEP_COST;
            PassNode& next = At(x, y);
            // The estimate is the same for both ways to a cell, so this compares their costs. An
            // equally cheap way replaces the earlier one.
            if (hcost > next.Hcost) continue;
            next.From = &node;
            next.Cost = cost;
            next.Hcost = hcost;
            next.Dist = static_cast<int16_t>(node.Dist + 1);
            open_.Put(next);
        }
    }

    int32_t rows_ = 0, columns_ = 0;
    std::vector<PassNode> route_;
    OpenList<PassNode> open_;
};

}  // namespace

Array<Location> PassFinder::Search(const Location& start, const Goals& goals, int32_t& routeCost,
                                   int32_t priorityDir) const {
    routeCost = -1;
    if (graph_.IsNull()) throw InvalidOperationException(u"グラフが設定されていません");
    static Searcher searcher;
    searcher.Begin(graph_);
    const PassNode* goal = searcher.Run(graph_, start, goals, priorityDir);
    if (!goal) return nullptr;

    routeCost = 0;
    // Adds the running totals, not the steps: three straight steps into cells of 1 give 1 + 2 + 3
    // = 6.
    for (const PassNode* node = goal; node; node = node->From)
        routeCost += node->Cost / ONE_STEP_COST;
    return Array<Location>::Of(goal->Way());
}

}  // namespace tarnwick::velto::teskel::graph
