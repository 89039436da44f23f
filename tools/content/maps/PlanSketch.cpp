/*
 * Paints a plan as marks on a canvas that holds the model's enlarged picture. Draw lays down cell
 * sides, then obstacles, then places, so that later marks cover earlier ones. Positions go through
 * two steps: OnGround turns cells, counted from the back corner, into unscaled pixels relative to
 * the anchor chip, and OnCanvas lifts them by their height and enlarges them. Nodes hold such
 * pixels already and skip the first step.
 */
#include "tools/content/maps/PlanSketch.h"

#include <string>

#include "framework/map/CellArea.h"
#include "tools/content/maps/Models.h"

namespace tarnwick::content {
namespace {

using chips::CellsOf;
using chips::Dir;
using chips::Footprint;
using chips::Location;
using chips::Point;
using chips::PointF;
using chips::Rect;
using chips::RouteKind;
using chips::data::ChipNode;
using chips::data::FrameSet;
using chips::data::NodeType;

constexpr Argb kOpen = 0xFF20A040, kBarred = 0xFFE02020, kSlow = 0xFFF09000, kBeneath = 0xFF808890;
constexpr Argb kWall = 0xFF8020C0, kStay = 0xFF1060F0, kWait = 0xFFFFE000, kInk = 0xFF101018;

// The corners of a cell, so that side `dir` leads from corner `dir` to the next.
constexpr Location kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 0}};

Argb ColourOf(RouteKind kind) {
    // The table is indexed by the number behind RouteKind, so its order must follow that enum, and
    // a further kind needs an entry here.
    constexpr Argb kByKind[] = {kBarred, kOpen, kSlow, kBeneath, kSlow};
    return kByKind[static_cast<size_t>(kind)];
}

bool HasWall(const FrameSet& plan, const Location& cell, int32_t dir) {
    // A wall is kept with the cell that has it on its left (index 0) or upper side (index 1). The
    // right wall of cell (0, 0) is therefore Borders[0][1][0], and the last column and row need an
    // entry beyond the cells.
    const Location owner = dir == Dir::RIGHT || dir == Dir::DOWN ? cell + Dir::GetCellOffset(dir) : cell;
    return plan.Borders[owner.Yi][owner.Xi][dir == Dir::UP || dir == Dir::DOWN];
}

}  // namespace

void PlanSketch::Draw(const FrameSet& plan) {
    for (const auto [x, y] : CellsOf({0, 0, plan.Cells().Width, plan.Cells().Height})) {
        for (int32_t dir = 0; dir < Dir::END; dir++)
            DrawSide(plan, {x, y}, dir);
    }
    DrawObstacles(plan);
    for (const FrameSet::NodeGroups& groups : plan.Nodes) {
        for (const auto& group : groups) {
            for (const ChipNode& node : group)
                DrawNode(node);
        }
    }
}

// Just inside the cell, in the colour of entering it there: a side that leads one way has two colours.
void PlanSketch::DrawSide(const FrameSet& plan, const Location& cell, int32_t dir) {
    constexpr float kInside = 0.9f;
    const auto corner = [&](int32_t number, float scale) {
        const auto along = [scale](int32_t first, int32_t offset) {
            // Shrinks towards the middle of the cell: with scale 0.9, the corners of cell 2 lie at
            // 2.05 and 2.95 instead of 2 and 3.
            return static_cast<float>(first) + 0.5f + (static_cast<float>(offset) - 0.5f) * scale;
        };
        return OnGround(plan, along(cell.Xi, kCorners[number].Xi), along(cell.Yi, kCorners[number].Yi));
    };
    const Location from = cell + Dir::GetCellOffset(dir);
    // Routes have a ring of one cell around them, so the neighbour of an edge cell, at -1, is
    // found at index 0.
    const RouteKind entering = plan.Route[from.Yi + 1][from.Xi + 1][(dir + 2) % Dir::END];
    Stroke(corner(dir, kInside), corner(dir + 1, kInside), 1, ColourOf(entering));
    if (HasWall(plan, cell, dir)) Stroke(corner(dir, 1), corner(dir + 1, 1), 3, kWall);
}

void PlanSketch::DrawObstacles(const FrameSet& plan) {
    const auto at = [&](int32_t x, int32_t y) {
        return OnGround(plan, static_cast<float>(x) / ViewMode::SUB_CELLS,
                        static_cast<float>(y) / ViewMode::SUB_CELLS);
    };
    for (const auto [x, y] : CellsOf({0, 0, plan.Obstacle.Width(), plan.Obstacle.Height()})) {
        if (!plan.Obstacle[y][x]) continue;
        Stroke(at(x, y), at(x + 1, y + 1), 1, kBarred);
        Stroke(at(x + 1, y), at(x, y + 1), 1, kBarred);
    }
}

void PlanSketch::DrawNode(const ChipNode& node) {
    constexpr float kNose = 0.22f;  // of a cell
    const Argb colour = node.Type == NodeType::Usage ? kStay : kWait;
    // The foot is the same place without its height, so the line between them shows how far the
    // seat is raised.
    const PointF seat = node.Pos, foot(seat.X, seat.Y);
    const Location way = Dir::GetCellOffset(node.Dir);
    Stroke(foot, seat, 1, kInk);
    Stroke(seat, seat + PointF(view_.GetCellPosition(way.Xi, way.Yi)) * kNose, 2, colour);
    canvas_.Disc(OnCanvas(foot), 2, kInk);
    canvas_.Disc(OnCanvas(seat), 8, kInk);
    canvas_.Disc(OnCanvas(seat), 7, colour);

    const std::string label = std::to_string(node.Group) + "-" + std::to_string(node.Id);
    const Corner middle = OnCanvas(seat);
    canvas_.Text(ToInt(middle.x) - static_cast<int32_t>(label.size()) * Canvas::kLetterWidth / 2,
                 ToInt(middle.y) - Canvas::kLetterHeight / 2, colour == kStay ? 0xFFFFFFFF : kInk, label);
}

PointF PlanSketch::OnGround(const FrameSet& plan, float a, float b) const {
    const Rect cells = Footprint(0, 0, plan.Cells());
    // Must agree with PlanReader::ReadNode, which places nodes by the same sum: in the isometric
    // view the back corner lies XStep.X beside the position of the cell.
    const PointF corner = view_.Mode == ViewMode::Modes::Isometric ? Point(view_.XStep.X, 0) : Point();
    return corner + view_.GetCellPositionF(static_cast<float>(cells.X) + a, static_cast<float>(cells.Y) + b);
}

Corner PlanSketch::OnCanvas(const PointF& point) const {
    return {(anchor_.X + point.X) * times_, (anchor_.Y + point.Y - point.H) * times_};
}

void PlanSketch::Stroke(const PointF& from, const PointF& to, int32_t width, Argb colour) {
    const Corner a = OnCanvas(from), b = OnCanvas(to);
    // Stacks lines vertically: width 3 gives the offsets -1, 0 and 1, width 2 gives -1 and 0.
    for (int32_t down = -width / 2; down < width - width / 2; down++)
        canvas_.Line(ToInt(a.x), ToInt(a.y) + down, ToInt(b.x), ToInt(b.y) + down, colour);
}

}  // namespace tarnwick::content
