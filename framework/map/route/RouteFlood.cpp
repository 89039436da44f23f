/*
 * Floods the map outwards from a start cell, breadth first, and leaves in the nodes it reaches
 * their distance and the node they were reached from. Begin queues the start, Run takes cells from
 * the queue, and Expand adds their neighbours. Queue, head and ring number belong to the route
 * map, so an Update without initialize goes on where the last run stopped. A run ends when check
 * returns something, when the last target is reached or when the queue is used up.
 */
#include <algorithm>

#include "base/teskel/util/diagnostics/Log.h"
#include "framework/main/ErrorInfo.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/route/RouteMap.h"

namespace tarnwick::velto::framework::map::route {

// One run of the flood. What it needs to go on later lies in the route map.
class RouteMap::Flood {
public:
    // An empty list counts as no list; otherwise StrikesLastTarget would report the end at the
    // first goal cell.
    Flood(RouteMap& route, RouteGroup groups, std::vector<const VfBuilding*>* targets)
        : route_(route),
          cells_(route.cells_),
          groups_(groups),
          targets_(targets && !targets->empty() ? targets : nullptr) {}

    void Begin(int32_t x, int32_t y) {
        route_.BeginSearch(x, y);
        if (targets_) {
            for (const VfBuilding* target : *targets_)
                route_.MarkBuilding(*target, RouteNode::FLAG_GOAL);
        }
        const int32_t start = cells_.IndexOf(x, y);
        RouteNode& first = route_.NodeAt(start);
        first.Cost = first.Hcost = 0;
        first.Flag |= RouteNode::FLAG_FIX;
        route_.floodQueue_[route_.floodTail_++] = start;
        route_.passCost_ = 1;
        route_.startBuilding_ = cells_.CostsAt(start).building;
    }

    Ref<Object> Run(const MapObject* agent, const PassCheckDelegate& check, const Array<int32_t>& args) {
        // Nearly every flood has no extras, so it needn't check for them at each step.
        const bool isPlain = route_.correctMap_.empty() && !route_.checkRoute_;
        size_t& head = route_.floodHead_;
        for (; head < route_.floodTail_; route_.passCost_++) {
            // The end of the ring is fixed before its cells add more. If the start has four open
            // neighbours, the first ring is entry 0 and the second is entries 1 to 4, which expand
            // with a passCost_ of 2.
            for (const size_t ringEnd = route_.floodTail_; head < std::min(ringEnd, route_.floodTail_);) {
                const int32_t cell = route_.floodQueue_[head];
                RouteNode& node = route_.nodes_[static_cast<size_t>(cell)];
                if (check) {
                    if (Ref<Object> result = check(agent, node.Xi, node.Yi, node.Dist, args)) return result;
                }
                // Moves on only after check has let the cell go, so a continued run offers check
                // the same cell again and then expands it.
                head++;
                // Cells at the limit are still shown to check, but lead no further: with a
                // seekMax_ of 5, a cell at 4 reaches neighbours at 5, and those reach none.
                if (node.Dist >= route_.seekMax_) continue;
                if (!(isPlain ? Expand<true>(node, cell) : Expand<false>(node, cell))) return nullptr;
            }
        }
        return nullptr;
    }

    // The model at which it last looked, for an error's report.
    int32_t LastModelId() const { return lastCell_ < 0 ? 0 : cells_.CostsAt(lastCell_).modelId; }

private:
    // False when the last target was reached.
    template <bool kPlain>
    bool Expand(RouteNode& node, int32_t from) {
        const RouteCells::Exits& exits = cells_.ExitsAt(from);
        // With corrections, ok can't be masked in beforehand, because a correction may open a
        // closed step. The edge of the map holds in both cases, as the strides don't notice it.
        const uint32_t ways = kPlain ? exits.onMap & exits.ok : exits.onMap;
        const std::array<int32_t, 4> strides = cells_.Strides();
#pragma GCC unroll 4
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Correction correction = kPlain ? Correction() : route_.CorrectionAt(from, dir);
            if (!(ways >> dir & 1) || (!kPlain && !correction.Allows(exits.ok >> dir & 1))) continue;
            const int32_t to = from + strides[static_cast<size_t>(dir)];
            RouteNode& next = route_.NodeAt(to);
            if (next.IsFix()) continue;

            const bool isForced = correction.pass == CorrectPass::OK;
            // A forced step skips the groups and the passing rule, but a veto or a negative cost
            // still stops it.
            if ((!isForced && !exits.Admits(groups_, dir)) || !MayEnter(to, isForced)) continue;
            if ((!kPlain && route_.IsVetoed(next.Xi, next.Yi)) || (exits.forbidden >> dir & 1)) continue;
            // Settled before the test for sealing, so that a sealed cell can't be reached from
            // another side later.
            next.Flag |= RouteNode::FLAG_FIX;
            if (!kPlain && Seals(correction, from, dir)) continue;

            next.From = &node;
            next.Cost = route_.passCost_;
            next.Dist = static_cast<int16_t>(node.Dist + 1);
            // The way back is already filled in here, so it can be followed from the last target
            // too. That cell is not queued, and check doesn't see it in this run.
            if (next.IsGoal() && StrikesLastTarget(to)) return false;
            route_.floodQueue_[route_.floodTail_++] = to;
        }
        return true;
    }

    // Cells that aren't passing can be entered within the building where the flood began. The test
    // for null matters: without it, a start outside buildings would match every cell that has
    // none.
    bool MayEnter(int32_t cell, bool isForced) {
        const RouteCells::Exits& exits = cells_.ExitsAt(cell);
        lastCell_ = cell;
        if (exits.isPassing) return true;
        return exits.hasModel && (isForced || (route_.startBuilding_ &&
                                               cells_.CostsAt(cell).building == route_.startBuilding_));
    }

    // A step that is corrected to a cost of -1 settles its cell without reaching it.
    bool Seals(const Correction& correction, int32_t from, int32_t dir) const {
        // Steps of negative cost were dropped before, so only a negative ratio can seal. A cost of
        // 1 at a ratio of -100 gives -1 and seals; a cost of 2 gives -2 and doesn't.
        return correction.ratio * cells_.CostsAt(from).steps[static_cast<size_t>(dir)].cost / 100 == -1;
    }

    // The first cell reached strikes its building off; further cells of that building find nothing
    // to erase and the flood goes on.
    bool StrikesLastTarget(int32_t cell) {
        if (!targets_) return false;
        const auto target = std::ranges::find(*targets_, cells_.CostsAt(cell).building);
        if (target != targets_->end()) targets_->erase(target);
        return targets_->empty();
    }

    RouteMap& route_;
    const RouteCells& cells_;
    const RouteGroup groups_;
    // The caller's own list: what is left in it after a run was not reached.
    std::vector<const VfBuilding*>* const targets_;
    int32_t lastCell_ = -1;
};

Ref<Object> RouteMap::Update(const MapObject* agent, int32_t x, int32_t y, RouteGroup groups,
                             const PassCheckDelegate& check, const Array<int32_t>& args, bool initialize,
                             std::vector<const VfBuilding*>* targets) {
    // Made outside the try block, so that the handler can still ask it for the last model. When a
    // search is continued, x and y serve only the error report, and no new goals are marked.
    Flood flood(*this, groups, targets);
    try {
        initialize ? flood.Begin(x, y) : Refresh();
        return flood.Run(agent, check, args);
    } catch (const std::exception&) {
        String line = u"Route:Err";
        for (const int32_t number : {x, y, map_.Width(), map_.Height()})
            line = line + u"," + String::Of(number);
        teskel::util::Log::Info(line);
        main::ErrorInfo::Add(line + u"," + map_.FolderName() + u"," + String::Of(flood.LastModelId()) + u"/" +
                             String::Of(uint64_t{map_.Folder().Structures.size()}));
        throw;
    }
}

Ref<Object> RouteMap::Update(int32_t x, int32_t y, RouteGroup groups) {
    return Update(nullptr, x, y, groups, nullptr, nullptr, true, nullptr);
}

Ref<Object> RouteMap::Update(const MapObject* agent, int32_t x, int32_t y, const PassCheckDelegate& check,
                             const Array<int32_t>& args, bool initialize) {
    return Update(agent, x, y, GroupsOf(agent), check, args, initialize, nullptr);
}

Ref<Object> RouteMap::Update(int32_t x, int32_t y, const PassCheckDelegate& check, const Array<int32_t>& args,
                             bool initialize) {
    return Update(nullptr, x, y, check, args, initialize);
}

// True means that the flood settled the cell, the start included. A given array smaller than the
// map is filled as far as it goes; its first row stands for the width of all, so no row may be
// shorter.
Array<Array<bool>> RouteMap::GetWay(int32_t x, int32_t y, Array<Array<bool>> map) {
    Update(x, y);
    if (map.IsNull()) {
        map = Array<Array<bool>>(Height());
        for (Array<bool>& row : map)
            row = Array<bool>(Width());
    }
    const Rect given(0, 0, map.Length() > 0 ? map[0].Length() : 0, map.Length());
    for (const auto [xi, yi] : CellsOf(Overlap(given, map_.Bounds())))
        map[yi][xi] = Get(xi, yi).IsFix();
    return map;
}

// Judges a single step without a flood: the chip's own route, then the correction, then a veto on
// the cell it leads to. Groups and MayEnter play no part, and cells that aren't neighbours throw.
bool RouteMap::CheckPassNeighbor(int32_t x, int32_t y, int32_t toX, int32_t toY) {
    const int32_t dir = Dir::GetDirect(x, y, toX, toY, true);
    if (dir == -1) {
        throw ArgumentException(u"(" + String::Of(x) + u"," + String::Of(y) + u") と (" + String::Of(toX) +
                                u"," + String::Of(toY) + u") は隣接していません");
    }
    const bool ok = map_.GetMapchip(x, y).CheckRoute(dir);
    Refresh();
    return CorrectionAt(cells_.IndexOf(x, y), dir).Allows(ok) && !IsVetoed(toX, toY);
}

}  // namespace tarnwick::velto::framework::map::route
