/*
 * Prepares the nodes that searches write to, and stores the corrections of single steps.
 * BeginSearch() takes a new search number and brings the cells up to date. From then on NodeAt()
 * blanks a node when it is first asked for, so flags and costs have to be written after
 * BeginSearch() or they are lost. Corrections lie in a flat list in the order of the nodes, with
 * one entry for each direction out of a cell.
 */
#include "framework/map/route/RouteMap.h"

#include <algorithm>

#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/objects/MapObject.h"

namespace tarnwick::velto::framework::map::route {

RouteMap::RouteMap(VfMap& map) : map_(map) {}
RouteMap::~RouteMap() = default;

void RouteMap::Reset() {
    seekMax_ = kNoLimit;
    checkRoute_ = nullptr;
    cells_.MarkAllChanged();
    if (map_.IsLoaded()) correctMap_.clear();
}

RouteGroup RouteMap::GroupsOf(const MapObject* agent) {
    return agent ? agent->routeGroup_ : RouteGroup::All();
}

RouteGroup RouteMap::WalkingGroups(const MapObject* agent) {
    return agent ? agent->routeGroup_ : RouteGroup::Only(0);
}

bool RouteMap::IsVetoed(int32_t x, int32_t y) const {
    return checkRoute_ && !checkRoute_(map_.GetMapchip(x, y));
}

// ---- The nodes

void RouteMap::Refresh() {
    // Compared before the cells are refreshed, because Width() and Height() are theirs and may
    // change with them.
    const bool resized = map_.Width() != Width() || map_.Height() != Height();
    cells_.Refresh(map_);
    if (!resized && !nodes_.empty()) return;

    // Rebuilding ends the life of all nodes, so no pointer or reference to one may be kept across
    // a change of size.
    nodes_.clear();
    for (const auto [x, y] : CellsOf(map_.Bounds()))
        nodes_.emplace_back(x, y);
    floodQueue_.resize(nodes_.size());
    floodHead_ = floodTail_ = 0;
    // CorrectionAt() only tests for an empty list before it reads, so a list of the wrong length
    // must not stay.
    if (correctMap_.size() != nodes_.size() * Dir::END) correctMap_.clear();
}

void RouteMap::BeginSearch(int32_t x, int32_t y) {
    // Tested before the number goes up, so a bad start leaves the nodes of the last search
    // readable.
    if (!map_.CheckDataRange(x, y)) {
        throw ArgumentOutOfRangeException(u"開始地点が範囲外:" + String::Of(x) + u"," + String::Of(y) +
                                          u" / " + String::Of(map_.Width()) + u"," +
                                          String::Of(map_.Height()));
    }
    // When the numbers come round, a node that no search has touched since would look new.
    if (++search_ == 0) nodes_.clear();
    // If the numbers have just come round to 0, this fills the emptied list with new nodes, whose
    // own 0 already matches.
    Refresh();
    floodHead_ = floodTail_ = 0;
}

// Even a read can write: a node that the current search hasn't touched is blanked before it is
// returned.
RouteNode& RouteMap::Get(int32_t x, int32_t y) {
    if (x < 0 || x >= Width()) ThrowIndexOutOfRange(x, Width());
    if (y < 0 || y >= Height()) ThrowIndexOutOfRange(y, Height());
    return NodeAt(cells_.IndexOf(x, y));
}

void RouteMap::MarkBuilding(const VfBuilding& building, int8_t flag) {
    for (const VfMapChip* chip : building.Mapchips())
        Get(chip->Xi(), chip->Yi()).Flag |= flag;
}

// ---- Corrections

size_t RouteMap::StepIndex(int32_t x, int32_t y, int32_t dir) const {
    if (!map_.CheckDataRange(x, y) || dir < 0 || dir >= Dir::END) {
        throw ArgumentOutOfRangeException(u"no step " + String::Of(dir) + u" from " +
                                          Location(x, y).ToString());
    }
    // With four directions on a map 10 cells wide, direction 1 out of (3,2) is entry (2 * 10 + 3)
    // * 4 + 1 = 93.
    return static_cast<size_t>((y * map_.Width() + x) * Dir::END + dir);
}

void RouteMap::SetCollectCost(CorrectLayer layer, int32_t x, int32_t y, int32_t dir, CorrectPass pass,
                              int32_t ratio) {
    const size_t step = StepIndex(x, y, dir);
    Refresh();
    // The first correction makes the whole list, with None and 100 everywhere else; later calls
    // leave its length alone.
    correctMap_.resize(nodes_.size() * Dir::END);
    correctMap_[step][LayerIndex(layer)] = {pass, ratio};
}

void RouteMap::SetCollectCost(CorrectLayer layer, int32_t x, int32_t y, CorrectPass pass, int32_t ratio) {
    for (int32_t dir = 0; dir < Dir::END; dir++) {
        // The step in direction `dir` that ends at (x, y) starts one offset before it. At the edge
        // of the map some of these starts don't exist and are left out.
        const Location from = Location(x, y) - Dir::GetCellOffset(dir);
        if (map_.CheckDataRange(from.Xi, from.Yi)) SetCollectCost(layer, from.Xi, from.Yi, dir, pass, ratio);
    }
}

void RouteMap::GetCollectCost(CorrectLayer layer, int32_t x, int32_t y, int32_t dir, CorrectPass& pass,
                              int32_t& ratio) const {
    const size_t step = StepIndex(x, y, dir);
    const Correction correction =
        step < correctMap_.size() ? correctMap_[step][LayerIndex(layer)] : Correction();
    pass = correction.pass;
    ratio = correction.ratio;
}

void RouteMap::ResetCollectCost(CorrectLayer layer) {
    ResetCollectCost(layer, map_.Bounds());
}

void RouteMap::ResetCollectCost(CorrectLayer layer, const Rect& range) {
    if (correctMap_.empty()) return;
    // Clipped to the map, since StepIndex() throws for a cell outside it.
    for (const auto [x, y] : CellsOf(Overlap(range, map_.Bounds()))) {
        for (int32_t dir = 0; dir < Dir::END; dir++)
            SetCollectCost(layer, x, y, dir, CorrectPass::None, 100);
    }
    // Searches are faster without corrections, so a list that changes nothing is dropped.
    const auto changesNothing = [](const Correction& correction) {
        return correction.pass == CorrectPass::None && correction.ratio == 100;
    };
    // Both layers must be neutral at every step: after a reset of Global, one remaining Local
    // entry keeps the list.
    if (std::ranges::all_of(correctMap_, [&](const StepCorrections& step) {
            return std::ranges::all_of(step, changesNothing);
        }))
        correctMap_.clear();
}

}  // namespace tarnwick::velto::framework::map::route
