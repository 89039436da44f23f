// Finds the cheapest way over a plain grid of costs, with as few turns as it can. Agents use it on the thirds
// of map cells, to walk round the furniture. One search at a time in the whole program: all finders share
// their nodes.
#pragma once

#include "base/Array.h"
#include "base/teskel/graph/BestFirst.h"

namespace tarnwick::velto::teskel::graph {

struct PassNode : SearchNode<PassNode> {
    using SearchNode::SearchNode;
};

class PassFinder {
    using Location = type::Location;
    using Rect = type::Rect;

public:
    static constexpr int32_t ONE_STEP_COST = 10;

    // [row][column]: what it costs to enter the cell; negative where nobody can.
    Array<Array<int32_t>> graph_;
    void Init(const Array<Array<int32_t>>& graph) { graph_ = graph; }

    // The cells from the start to the nearest goal, both included; null when there is no way, also from or to
    // a cell outside the grid. The first step prefers `priorityDir`, unless that is -1. `routeCost` gets the
    // costs up to each cell of the way added together, or -1.
    Array<Location> Search(const Location& start, const Goals& goals, int32_t& routeCost,
                           int32_t priorityDir) const;
    Array<Location> Search(const Location& start, const Location& goal, int32_t& routeCost,
                           int32_t priorityDir) const {
        return Search(start, Rect(goal.Xi, goal.Yi, 1, 1), routeCost, priorityDir);
    }
    Array<Location> Search(int32_t x, int32_t y, const Rect& goal, int32_t& routeCost,
                           int32_t priorityDir) const {
        return Search({x, y}, goal, routeCost, priorityDir);
    }
    Array<Location> Search(int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t& routeCost,
                           int32_t priorityDir) const {
        return Search({x1, y1}, Location(x2, y2), routeCost, priorityDir);
    }

    Array<Location> Search(const Location& start, const Goals& goals, int32_t priorityDir) const {
        int32_t routeCost;
        return Search(start, goals, routeCost, priorityDir);
    }
    Array<Location> Search(const Location& start, const Location& goal, int32_t priorityDir) const {
        return Search(start, Rect(goal.Xi, goal.Yi, 1, 1), priorityDir);
    }
    Array<Location> Search(int32_t x, int32_t y, const Rect& goal, int32_t priorityDir) const {
        return Search({x, y}, goal, priorityDir);
    }
    Array<Location> Search(int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t priorityDir) const {
        return Search({x1, y1}, Location(x2, y2), priorityDir);
    }
};

}  // namespace tarnwick::velto::teskel::graph
