// One cell of a search over the chip map. After a flood, Cost is the number of the ring that reached it.
#pragma once

#include "base/teskel/graph/BestFirst.h"

namespace tarnwick::velto::framework::map::route {

struct RouteNode : teskel::graph::SearchNode<RouteNode> {
    static constexpr int8_t FLAG_PRIORITY = 16;     // in a goal's building that likes to be walked through
    static constexpr int8_t FLAG_START_GROUP = 32;  // in the building under the start
    static constexpr int8_t FLAG_PASS = 64;         // reached by a step that is meant to be taken

    using SearchNode::SearchNode;

    bool IsPriority() const { return Flag & FLAG_PRIORITY; }
    bool IsStartGroup() const { return Flag & FLAG_START_GROUP; }
    bool IsPass() const { return Flag & FLAG_PASS; }

private:
    friend class RouteMap;

    int8_t evadeDir_ = -1;  // somebody stands in the next cell this way
    uint32_t search_ = 0;   // all the rest holds only for the search of this number
};

}  // namespace tarnwick::velto::framework::map::route
