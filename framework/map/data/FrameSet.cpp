/*
 * Builds the grids of a frame set for a model's size, derives walking routes from a route type,
 * and makes the sets for mirrored and turned frames. Mirroring swaps the axes of the grids, while
 * turning sends each cell through GetRotateLocation; the sides within each Route cell have to be
 * reordered as well. Flipped and Rotated make their set at the first call and keep it, so the
 * reference they return lasts as long as the set they were called on.
 */
#include "framework/map/data/FrameSet.h"

#include <algorithm>

#include "framework/map/CellArea.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MapSetting.h"

namespace tarnwick::velto::framework::map::data {
namespace {

constexpr int32_t kLastFrame = 999;  // that a default set serves

int32_t QuarterTurns(int32_t rot) {
    // Differences of two directions run from -3 to 3; -1 becomes 3 and -3 becomes 1.
    return (rot + Dir::END) % Dir::END;
}

// Mirroring the picture swaps the two axes of the map.
template <class T>
Grid<T> Transposed(const Grid<T>& grid) {
    // The size is swapped as well: a 3x2 grid becomes 2x3, and its cell at x 2, y 0 goes to x 0, y
    // 2.
    Grid<T> result(grid.Height(), grid.Width());
    for (const auto [x, y] : CellsOf({0, 0, grid.Width(), grid.Height()}))
        result[x][y] = grid[y][x];
    return result;
}

template <class T>
Grid<T> Turned(const Grid<T>& grid, int32_t turns) {
    Grid<T> result = turns % 2 == 1 ? Grid<T>(grid.Height(), grid.Width()) : grid;
    for (const auto [x, y] : CellsOf({0, 0, grid.Width(), grid.Height()})) {
        // Takes the size before the turn, though result has width and height swapped after an odd
        // number of turns.
        const Location to = ChipStructure::GetRotateLocation(turns, {x, y}, grid.Width(), grid.Height());
        result[to.Yi][to.Xi] = grid[y][x];
    }
    return result;
}

std::vector<Ref<ChipObject>> Clones(const std::vector<Ref<ChipObject>>& objects) {
    std::vector<Ref<ChipObject>> clones;
    for (const auto& object : objects)
        clones.push_back(object->Clone());
    return clones;
}

template <class Change>
void ForNodes(std::vector<FrameSet::NodeGroups>& nodes, Change change) {
    for (auto& groups : nodes) {
        for (auto& group : groups)
            std::ranges::for_each(group, change);
    }
}

// A step that touches the model: within it, into it or out of it.
RouteKind DerivedRoute(RouteType type, bool fromInside, bool toInside) {
    // With Stop, a step into the model gives None, one between two of its cells Harf, and one out
    // of it Move. Custom doesn't get here, as DeriveRoutes returns before.
    switch (type) {
        case RouteType::Move:
            return RouteKind::Move;
        case RouteType::Stop:
            return !fromInside ? RouteKind::None : toInside ? RouteKind::Harf : RouteKind::Move;
        case RouteType::None:
            return RouteKind::None;
        default:
            return RouteKind::Stop;
    }
}

}  // namespace

ChipNode ChipNode::Clone() const {
    ChipNode clone = *this;
    clone.Chara = -1;
    return clone;
}

FrameSet::FrameSet(ChipStructure* parent, const Size& cells)
    : Parent(parent),
      Frame{{0, kLastFrame}},
      Route(cells.Width + 2, cells.Height + 2),
      Height(cells.Width, cells.Height),
      Groups(cells.Width, cells.Height, Array<int32_t>(0)),
      Obstacle(cells.Width * ViewMode::SUB_CELLS, cells.Height * ViewMode::SUB_CELLS),
      Borders(cells.Width + 1, cells.Height + 1) {}

int32_t FrameSet::GetMoveRouteNum() const {
    // -1 means not counted yet, so a count of 0 is kept too. The ring counts as well: a model of
    // one cell derived as Move has 8, four ways out and four in; derived as Stop it has 4.
    if (moveRouteNum_ != -1) return moveRouteNum_;
    moveRouteNum_ = 0;
    for (const Sides& sides : Route) {
        for (const RouteKind side : sides)
            moveRouteNum_ += side == RouteKind::Move || side == RouteKind::Harf || side == RouteKind::Weak;
    }
    return moveRouteNum_;
}

void FrameSet::DeriveRoutes(RouteType type) {
    if (type == RouteType::Custom) return;
    const Rect all(0, 0, Route.Width(), Route.Height());
    const Rect model = Grown(all, -1);
    for (const auto [x, y] : CellsOf(all)) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const bool from = model.Contains(x, y);
            const bool to = model.Contains(x + Dir::CELL_OFFSET[dir][0], y + Dir::CELL_OFFSET[dir][1]);
            // A side with the model at neither end belongs to the ring alone and is barred
            // whatever the type.
            Route[y][x][dir] = from || to ? DerivedRoute(type, from, to) : RouteKind::Stop;
        }
    }
}

// Goes field by field, because the kept sets are held by unique_ptr and can't be copied. A new
// field must be added here by hand; the clone begins without kept sets or a route count.
FrameSet FrameSet::Clone() const {
    FrameSet clone(Parent);
    clone.Frame = Frame;
    clone.Route = Route;
    clone.Height = Height;
    clone.Groups = Groups;
    for (Array<int32_t>& groups : clone.Groups)
        groups = groups.Clone();
    clone.Obstacle = Obstacle;
    clone.Borders = Borders;
    clone.Nodes = Nodes;
    ForNodes(clone.Nodes, [](ChipNode& node) { node = node.Clone(); });
    clone.Queue = Queue;
    clone.Objects = Clones(Objects);
    return clone;
}

FrameSet FrameSet::MakeFlip() const {
    FrameSet flip(Parent);
    flip.CopyPlacesMirrored(*this);
    flip.Route = Transposed(Route);
    // Moving the cells isn't enough, as each side now faces another way: side d goes to Dir::END -
    // 1 - d.
    std::ranges::for_each(flip.Route, std::ranges::reverse);
    flip.Height = Transposed(Height);
    flip.Groups = Transposed(Groups);
    flip.Obstacle = Transposed(Obstacle);
    flip.Borders = Transposed(Borders);
    // A wall towards x - 1 becomes one towards y - 1 when the axes are swapped, so each pair is
    // swapped too.
    std::ranges::for_each(flip.Borders, std::ranges::reverse);
    flip.Objects = Clones(Objects);
    return flip;
}

FrameSet FrameSet::MakeRotate(int32_t rot) const {
    const int32_t turns = std::max(QuarterTurns(rot), 0);
    FrameSet turned(Parent);
    turned.CopyPlacesMirrored(*this);
    turned.Route = Turned(Route, turns);
    // What stood at side d moves to d + turns and wraps at the end: after one turn, side 3 is
    // found at 0.
    for (Sides& sides : turned.Route)
        std::ranges::rotate(sides, sides.end() - turns);
    turned.Height = Turned(Height, turns);
    turned.Groups = Turned(Groups, turns);
    turned.Obstacle = Turned(Obstacle, turns);
    turned.Borders = Turned(Borders, turns);
    return turned;
}

void FrameSet::CopyPlacesMirrored(const FrameSet& from) {
    Frame = from.Frame;
    Queue = from.Queue;
    Nodes = from.Nodes;
    ForNodes(Nodes, [&](ChipNode& node) {
        node = node.Clone();
        // Reflects the place about XStep.X: with a step of 20, 15 becomes 25, and mirroring again
        // gives 15.
        node.Pos.X = 2 * Parent->Setting->ViewMode().XStep.X - node.Pos.X;
        node.Dir = Dir::LEFT - node.Dir;
    });
}

const FrameSet& FrameSet::Flipped() const {
    if (!flipped_) flipped_ = std::make_unique<FrameSet>(MakeFlip());
    return *flipped_;
}

const FrameSet& FrameSet::Rotated(int32_t rot) const {
    // Turns by -1 and by 3 are the same and share one slot.
    auto& kept = At(rotated_, QuarterTurns(rot));
    if (!kept) kept = std::make_unique<FrameSet>(MakeRotate(rot));
    return *kept;
}

}  // namespace tarnwick::velto::framework::map::data
