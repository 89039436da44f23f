// The lines of a picture that count in cells of the map: cells to the lower right, cells to the lower left,
// pixels up.
#include <algorithm>
#include <cmath>
#include <tuple>

#include "tools/content/Pictures.h"

namespace tarnwick::content {
namespace {

// Halves go away from zero: 2.5 becomes 3 and -2.5 becomes -3.
int32_t Rounded(double value) {
    return static_cast<int32_t>(std::lround(value));
}

}  // namespace

// The corners go round as top, right, lowest, left, and Block relies on this order when it picks
// corners by index. A cell along a goes 30 pixels right and 15 down, a cell along b 30 left and 15
// down. For 2 x 1 cells from (30, 0) they are (30, 0), (90, 30), (60, 45) and (0, 15).
std::vector<Corner> PictureReader::Ground(Corner top, double a, double b) {
    constexpr double w = kCellWidth / 2, h = kCellHeight / 2;
    return {top,
            {top.x + a * w, top.y + a * h},
            {top.x + (a - b) * w, top.y + (a + b) * h},
            {top.x - b * w, top.y + b * h}};
}

void PictureReader::Tile() {
    const Corner top = ReadPoint();
    const double a = source_->Decimal(), b = source_->Decimal();
    drawing_.canvas.Polygon(Ground(top, a, b), ReadColour());
}

void PictureReader::Block() {
    const Corner top = ReadPoint();
    const double a = source_->Decimal(), b = source_->Decimal(), height = source_->Decimal();
    const Shades shades = ReadShades();
    const auto ground = Ground(top, a, b);
    // The roof is the same ground moved up, so equal indices stand above each other and each wall
    // joins two neighbouring corners of both.
    const auto roof = Ground({top.x, top.y - height}, a, b);
    drawing_.canvas.Polygon({roof[3], roof[2], ground[2], ground[3]}, shades.dark);
    drawing_.canvas.Polygon({roof[2], roof[1], ground[1], ground[2]}, shades.darker);
    drawing_.canvas.Polygon(roof, shades.light);
}

void PictureReader::SetGround() {
    // Braces fix the order of the two calls, x before y; as arguments in parentheses they could be
    // read the other way round.
    ground_ = {source_->Decimal(), source_->Decimal()};
}

// The game draws what stands on several cells from the upper left corner of the lowest of them.
int32_t PictureReader::MakeSite() {
    constexpr int32_t w = kCellWidth / 2, h = kCellHeight / 2, kInRow = 8;
    const int32_t a = source_->Number(), b = source_->Number(), height = source_->Number();
    const int32_t count = source_->HasWord() ? source_->Number() : 1;
    if (a < 1 || b < 1 || height < 0) source_->Fail("no place of the map has this size");
    // A field is as wide and high as the diamond of its cells, with the height added above. 2 x 1
    // cells with height 40 need 90 x 85 pixels.
    MakeCells(count, (a + b) * w, (a + b) * h + height, std::min(count, kInRow));
    // The lowest cell is a - 1 and b - 1 cells away from the top one. In the 2 x 1 example with
    // height 40 its upper left corner is (30, 55).
    drawing_.originX = (a - 1) * w;
    drawing_.originY = (a + b - 2) * h + height;
    // The ground reaches b cells to the left of its top corner, so this x puts its left corner at
    // 0. This replaces what SetGround has set before.
    ground_ = {static_cast<double>(b * w), static_cast<double>(height)};
    return count;
}

PictureReader::Cells PictureReader::ReadCells() {
    Cells cells;
    cells.a = source_->Decimal();
    cells.b = source_->Decimal();
    cells.h = source_->Decimal();
    return cells;
}

void PictureReader::SetTurn() {
    // Holds for the field being drawn in, from this line on; a later turn of the same field
    // replaces it. Fields without an entry are not turned.
    turns_[field_] = source_->Number();
}

PictureReader::Cells PictureReader::Turned(const Cells& place) const {
    const auto found = turns_.find(field_);
    Cells turned = place;
    // A quarter turn takes (a, b) to (b, -a) around the cell point 0, 0 and leaves the height
    // alone: (2, 1) becomes (1, -2), then (-2, -1). What pointed to the lower right then points to
    // the upper right. Zero or a negative number turns nothing.
    for (int32_t i = 0; found != turns_.end() && i < found->second; ++i)
        turned = {turned.b, -turned.a, turned.h};
    return turned;
}

Corner PictureReader::OnGround(const Cells& place) const {
    return OnScreen(Turned(place));
}

// Takes a place that is already turned; Box calls this directly, because going through OnGround
// would turn its corners twice. With the ground at (30, 40) and no shift, the place (1, 0, 10)
// lands on (60, 45).
Corner PictureReader::OnScreen(const Cells& place) const {
    return {ground_.x + dx_ + (place.a - place.b) * kCellWidth / 2,
            ground_.y + dy_ + (place.a + place.b) * kCellHeight / 2 - place.h};
}

void PictureReader::At() {
    const int32_t dx = dx_, dy = dy_;
    const Corner place = OnGround(ReadCells());
    // The place already contains the outer shift, which OnScreen has added, so it is assigned here
    // and not added. The outer shift comes back after the line, for the lines that follow.
    dx_ = Rounded(place.x);
    dy_ = Rounded(place.y);
    RunLine();
    dx_ = dx;
    dy_ = dy;
}

void PictureReader::Box() {
    const Cells from = ReadCells(), size = ReadCells();
    const Cells to{from.a + size.a, from.b + size.b, from.h + size.h};
    const Shades shades = ReadShades();
    // The corners as one sees them, because a turned box has another of its sides on the left.
    const Cells one = Turned(from), other = Turned(to);
    // Turning can swap which corner is nearer, so both are sorted again. A box of 2 x 1 cells at
    // 0, 0 has its other corner at (1, -2) after one quarter turn, which gives far (0, -2) and
    // near (1, 0). Heights don't turn and are not sorted.
    const Cells far{std::min(one.a, other.a), std::min(one.b, other.b), from.h};
    const Cells near{std::max(one.a, other.a), std::max(one.b, other.b), to.h};
    const auto corner = [&](double a, double b, double h) { return OnScreen({a, b, h}); };
    const Corner left = corner(far.a, near.b, near.h), front = corner(near.a, near.b, near.h),
                 right = corner(near.a, far.b, near.h), foot = corner(near.a, near.b, far.h);
    const Corner back = corner(far.a, far.b, near.h), leftFoot = corner(far.a, near.b, far.h),
                 rightFoot = corner(near.a, far.b, far.h);
    // These six corners are the outline of all three visible faces together. The edge has to come
    // first, so that the faces cover everything but its rim.
    if (drawing_.isBuilding) DrawEdge({back, right, rightFoot, foot, leftFoot, left}, shades.edge);
    drawing_.canvas.Polygon({left, front, foot, leftFoot}, shades.dark);
    drawing_.canvas.Polygon({right, front, foot, rightFoot}, shades.darker);
    drawing_.canvas.Polygon({back, right, front, left}, shades.light);
}

// Two of its sizes span it, the third is 0.
void PictureReader::Plate() {
    const Cells from = ReadCells(), size = ReadCells();
    // The first side is a if it has a size, else b, and the other side takes what is left. Size
    // (2, 0, 30) gives a wall along a, (0, 3, 30) one along b, and (2, 3, 0) lies flat.
    const Cells first = size.a != 0 ? Cells{size.a, 0, 0} : Cells{0, size.b, 0};
    const Cells other{size.a - first.a, size.b - first.b, size.h};
    const auto corner = [&](double i, double j) {
        return OnGround({from.a + i * first.a + j * other.a, from.b + i * first.b + j * other.b,
                         from.h + i * first.h + j * other.h});
    };
    drawing_.canvas.Polygon({corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)}, ReadColour());
}

void PictureReader::Sheet() {
    // The colour stands before the corners, because these go on to the end of the line.
    const Argb colour = ReadColour();
    std::vector<Corner> corners;
    while (source_->HasWord())
        corners.push_back(OnGround(ReadCells()));
    if (corners.size() < 3) source_->Fail("a sheet has three corners or more");
    drawing_.canvas.Polygon(corners, colour);
}

// Balls in a row; the light on them comes from above.
void PictureReader::Tube() {
    struct Ball {
        Corner middle;
        double radius;
    };
    struct Coat {
        double size, raise;
        Argb colour;
        double rim = 0;
    };
    const Shades shades = ReadShades();
    std::vector<Ball> balls;
    while (source_->HasWord()) {
        const Corner middle = OnGround(ReadCells());
        balls.push_back({middle, source_->Decimal()});
    }
    if (balls.size() < 2) source_->Fail("a tube has two ends or more");
    // Each coat is smaller and sits higher. A ball of radius 10 gets a dark disc of 10, a plain
    // one of 8 raised by 2, so that their tops meet, and a light one of 4 raised by 5.
    std::vector<Coat> coats{{1, 0, shades.dark}, {0.8, 0.2, shades.plain}, {0.4, 0.5, shades.light}};
    if (drawing_.isBuilding) coats.insert(coats.begin(), {1, 0, shades.edge, 1});
    // A coat is finished along the whole tube before the next begins; ball by ball, the dark of
    // one would cover the light of the one before.
    for (const Coat& coat : coats) {
        for (size_t i = 1; i < balls.size(); ++i) {
            const Ball &from = balls[i - 1], &to = balls[i];
            const double dx = to.middle.x - from.middle.x, dy = to.middle.y - from.middle.y;
            // About one disc for each pixel of the way. At least one step is needed, or two balls
            // in the same place would divide by zero.
            const int32_t steps = std::max(1, static_cast<int32_t>(std::hypot(dx, dy)));
            for (int32_t step = 0; step <= steps; ++step) {
                const double part = static_cast<double>(step) / steps;
                const double radius = from.radius + part * (to.radius - from.radius);
                drawing_.canvas.Disc(
                    {from.middle.x + part * dx, from.middle.y + part * dy - coat.raise * radius},
                    coat.size * radius + coat.rim, coat.colour);
            }
        }
    }
}

// Standing upright, R pixels in radius: pots, stools, round tables.
void PictureReader::Drum() {
    const Corner foot = OnGround(ReadCells());
    const int32_t radius = source_->Number(), height = source_->Number();
    const Shades shades = ReadShades();
    // Half as high as wide, like a cell of the ground, with the foot in its middle: radius 10
    // gives 20 x 11 pixels.
    const Area bottom{Rounded(foot.x) - radius, Rounded(foot.y) - radius / 2, 2 * radius, radius + 1};
    const auto pile = [&](const Area& slice, Argb colour) {
        // Height 0 still draws one ellipse, so a flat drum keeps its edge.
        for (int32_t up = 0; up <= height; ++up)
            drawing_.canvas.Ellipse({slice.x, slice.y - up, slice.w, slice.h}, colour);
    };
    if (drawing_.isBuilding) pile({bottom.x - 1, bottom.y - 1, bottom.w + 2, bottom.h + 2}, shades.edge);
    pile(bottom, shades.dark);
    drawing_.canvas.Ellipse({bottom.x, bottom.y - height, bottom.w, bottom.h}, shades.light);
}

void PictureReader::Rod() {
    const Argb colour = ReadColour();
    Corner from = OnGround(ReadCells());
    do {
        const Corner to = OnGround(ReadCells());
        drawing_.canvas.Line(Rounded(from.x), Rounded(from.y), Rounded(to.x), Rounded(to.y), colour);
        // The end of one piece is the start of the next, so a bent rod needs only one line.
        from = to;
    } while (source_->HasWord());
}

// Fills the face moved by one pixel to each side. The face itself is drawn over this, and leaves a rim.
void PictureReader::DrawEdge(const std::vector<Corner>& face, Argb colour) {
    for (const Corner step : {Corner{-1, 0}, Corner{1, 0}, Corner{0, -1}, Corner{0, 1}}) {
        // Copied afresh for each direction, so that the moves don't add up.
        std::vector<Corner> moved = face;
        for (Corner& corner : moved)
            corner = {corner.x + step.x, corner.y + step.y};
        drawing_.canvas.Polygon(moved, colour);
    }
}

// ---- What sprite sets learn from the picture

void PictureReader::SetBuilding() {
    drawing_.fieldsAskedFor = MakeSite();
    // Box, Tube and Drum look at this when they draw, so only solids after this line get an edge.
    drawing_.isBuilding = true;
}

Drawing::Spot PictureReader::FromOrigin(const Cells& place) const {
    const Corner corner = OnGround(place);
    // Uses the origin, ground and turn as they are now, so the lines that set them have to come
    // before any mark or part.
    return {Rounded(corner.x) - drawing_.originX, Rounded(corner.y) - drawing_.originY};
}

void PictureReader::Stands() {
    const double a = source_->Decimal(), b = source_->Decimal();
    Drawing::Part part{field_, FromOrigin({a, b, 0}), field_, field_};
    if (source_->Accept("in")) {
        std::tie(part.firstOwner, part.lastOwner) = source_->Range();
        // Owners come before their part: field 4 can belong to fields 0 to 3, but not to itself by
        // this way.
        if (part.firstOwner < 0 || part.lastOwner < part.firstOwner || part.lastOwner >= field_)
            source_->Fail("a part belongs to fields before it");
    }
    drawing_.parts.push_back(part);
}

void PictureReader::Mark() {
    const int32_t number = source_->Number();
    if (number >= 0) source_->Fail("marks have numbers below zero");
    drawing_.marks.push_back({field_, number, FromOrigin(ReadCells())});
}

}  // namespace tarnwick::content
