/*
 * Works out the light colours of the cells in an area and writes them to the chips. An update runs
 * from BeginUpdate to EndUpdate: the first resets the buffers, then walls, lights and colours are
 * added, and the last mixes them for each cell. Walls must be added before the lights, because
 * AddPointLight tests for shade at once and later walls change nothing. The point buffer holds
 * light at the back corner of each cell, so neighbouring cells share corners and their colours
 * blend.
 */
#include "framework/map/draw/LightMap.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "base/teskel/graph/Graph.h"
#include "base/teskel/math/VeltoMath.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map {
namespace {

// The cells that a light may reach: from the one above it on the screen to the one below.
Rect ReachOf(const VfMap& map, const Point& light, int32_t radius) {
    // A little more than the radius, since what is measured later is the distance to corners, not
    // to cells.
    const int32_t reach = radius + 3 * map.ViewMode().YStep.Y;
    const auto cellAt = [&](int32_t y) {
        const Location cell = map.GetCellLocation(PointF(Point(light.X, y)));
        return Location(std::min(std::max(cell.Xi, 0), map.Width() - 1),
                        std::min(std::max(cell.Yi, 0), map.Height() - 1));
    };
    // Both cells lie on the light's screen column and are clamped to the map; they become opposite
    // corners of the block. From (2,3) to (6,7) that is 5 by 5 cells. The block takes in too much,
    // and AddPointLight drops what is beyond the radius.
    const Location first = cellAt(light.Y - reach), last = cellAt(light.Y + reach);
    return {first.Xi, first.Yi, last.Xi - first.Xi + 1, last.Yi - first.Yi + 1};
}

// In percent: 100 up to `core` from the light, and 0 at the radius.
int32_t Strength(int32_t distanceSq, int32_t radius, int32_t core) {
    constexpr float kEdging = 40;
    const float distance = teskel::m3d4::util3d::FastMath::Sqrt(static_cast<float>(distanceSq));
    // The fall starts at the edge of the core: with radius 100 and core 16 it is spread over 84,
    // and a corner at distance 16 is at its beginning.
    return ToInt(teskel::graph::Graph::Easing(100.0f, 0.0f, static_cast<float>(radius - core),
                                              distance - static_cast<float>(core), kEdging));
}

// Whether one of the models has a wall on this side of the cell, from within or from without.
bool HasWall(const VfMap& map, const Location& cell, int32_t side, std::span<const int32_t> models) {
    const auto isListed = [&](const Location& at) {
        // The neighbour may lie off the map; it then has no chip and counts as not listed. The
        // cell itself must be on the map.
        const VfMapChip* chip = map.GetChipFromLocation(at.Xi, at.Yi);
        return chip && std::ranges::count(models, chip->ModelId()) > 0;
    };
    return map.GetMapchip(cell.Xi, cell.Yi).GetBorder(side) &&
           (isListed(cell) || isListed(cell + Dir::GetCellOffset(side)));
}

}  // namespace

// Not a plain getter: the element takes over the components as Color holds them, so that it agrees
// with the number returned.
int32_t LightMap::ColorElement::GetArgbColor() {
    const Color color(r, g, b, a);
    Set(color.R(), color.G(), color.B(), color.A());
    return color;
}

String LightMap::ColorElement::ToString() const {
    return u"ARGB(" + String::Of(a) + u"," + String::Of(r) + u"," + String::Of(g) + u"," + String::Of(b) +
           u")";
}

const VfMap& LightMap::Map() const {
    if (!map_) ThrowNullReference();
    return *map_;
}

Grid<LightMap::ColorElement>& LightMap::WhileUpdating(Grid<ColorElement>& buffer) const {
    if (!beginUpdate_) throw Exception(u"BeginUpdate を呼び出してください");
    return buffer;
}

// The front corners of the area's last cells belong to the cells beyond.
Rect LightMap::AreaWithRim() const {
    // With the area {4,4,2,2}, cell (5,5) also reads the corners kept at (6,5), (5,6) and (6,6),
    // so these must be reset and lit as well.
    return Overlap(Grown(updateArea_, 1), Map().Bounds());
}

// The back corners of these up to four cells are the corners of this one. At the far edges of the
// map there are fewer: the very last cell has just its own.
Rect LightMap::CornersOf(int32_t xi, int32_t yi) const {
    return Overlap({xi, yi, 2, 2}, Map().Bounds());
}

Point LightMap::BackCorner(const Location& cell) const {
    return Map().GetCellPosition(cell) + Point(Map().ViewMode().XStep.X, 0);
}

Rect LightMap::Reach(const Rect& area) const {
    constexpr int32_t kWidestLight = 180;  // on the screen
    // A step of 0 would divide by zero, so the area is then not grown. With a step of 16 it grows
    // by 180 / 16 = 11 cells.
    const int32_t step = Map().ViewMode().XStep.X;
    return Overlap(Grown(area, step == 0 ? 0 : kWidestLight / step), Map().Bounds());
}

// ---- An update

void LightMap::BeginUpdate(int32_t defaultSurfaceColor) {
    BeginUpdate(Map().Bounds(), defaultSurfaceColor);
}

void LightMap::BeginUpdate(const Rect& area, int32_t defaultSurfaceColor) {
    const VfMap& map = Map();
    // The buffers are replaced only when the map's size has changed; otherwise cells outside the
    // area and its rim keep the values of earlier updates.
    if (surfaceBuffer_.Width() != map.Width() || surfaceBuffer_.Height() != map.Height())
        surfaceBuffer_ = pointBuffer_ = Grid<ColorElement>(map.Width(), map.Height());
    defaultColor_ = defaultSurfaceColor;
    // Kept unclipped, and EndUpdate fetches a chip for every cell of it, so the area must lie
    // within the map.
    updateArea_ = area;
    // Walls last for one update and have to be added again in the next.
    borderLines_.clear();
    beginUpdate_ = true;
    for (const auto [x, y] : CellsOf(AreaWithRim())) {
        SetSurfaceColor(x, y, defaultColor_);
        pointBuffer_[y][x].Set(0, 0, 0);
    }
}

void LightMap::SetSurfaceColor(int32_t xi, int32_t yi, int32_t r, int32_t g, int32_t b) {
    surfaceBuffer_[yi][xi].Set(r, g, b);
}

// Overwrites all corners of the cell, including those shared with its neighbours, and with them
// any light already added there.
void LightMap::SetPointColor(int32_t xi, int32_t yi, int32_t r, int32_t g, int32_t b) {
    for (const auto [x, y] : CellsOf(CornersOf(xi, yi)))
        pointBuffer_[y][x].Set(r, g, b);
}

void LightMap::AddPointLight(const Point& pos, int32_t r, int32_t g, int32_t b, int32_t radius) {
    const int32_t core = Map().ViewMode().XStep.X / 2;
    for (const auto [x, y] : CellsOf(Overlap(ReachOf(Map(), pos, radius), AreaWithRim()))) {
        const Point corner = BackCorner({x, y}), way = corner - pos;
        const int32_t distanceSq = way.Dot(way);
        // The cheap test on squared distances comes first; the shade test goes through all the
        // wall lines.
        if (distanceSq >= radius * radius || IsShaded(corner, pos)) continue;
        const int32_t percent = Strength(distanceSq, radius, core);
        // Multiplied before dividing, as these are whole numbers: 50 percent of 200 is 100. Lights
        // add up where they overlap.
        pointBuffer_[y][x].Add(percent * r / 100, percent * g / 100, percent * b / 100);
    }
}

void LightMap::EndUpdate() {
    // Without a BeginUpdate this does nothing, and a second call in a row has no effect.
    if (!beginUpdate_) return;
    for (const auto [x, y] : CellsOf(updateArea_))
        Light(Map().GetMapchip(x, y));
    beginUpdate_ = false;
}

void LightMap::Light(VfMapChip& chip) {
    const Rect corners = CornersOf(chip.Xi(), chip.Yi());
    const int32_t count = corners.Width * corners.Height;
    ColorElement sum;
    for (const auto [x, y] : CellsOf(corners))
        sum.Add(pointBuffer_[y][x].r, pointBuffer_[y][x].g, pointBuffer_[y][x].b);
    ColorElement& surface = surfaceBuffer_[chip.Yi()][chip.Xi()];
    // The surface gets the mean of the cell's corners: reds of 100, 60, 0 and 40 add 50. The sum
    // goes into the buffer itself, so a cell must be lit only once per update, or its light would
    // be added twice.
    surface.Add(sum.r / count, sum.g / count, sum.b / count);
    chip.SetSurfaceColor(surface.GetArgbColor());

    // A copy, because other cells read the same corner from the buffer. The default colour is
    // added here since the corners started from 0.
    ColorElement point = pointBuffer_[chip.Yi()][chip.Xi()];
    point.Add(defaultColor_.R(), defaultColor_.G(), defaultColor_.B());
    chip.SetPointColor(point.GetArgbColor());
}

// ---- Shadows

bool LightMap::IsShaded(const Point& corner, const Point& light) const {
    return std::ranges::any_of(borderLines_, [&](const std::array<Point, 2>& line) {
        return bool{teskel::math::VeltoMath::CheckHitLine(PointF(corner), PointF(light), PointF(line[0]),
                                                          PointF(line[1]))};
    });
}

void LightMap::AddBorderLines(std::span<const int32_t> models) {
    // Includes the rim, since its corners are lit too. Only left and upper sides are walked;
    // HasWall looks at the models on both sides of a wall.
    const Rect cells = AreaWithRim();
    for (int32_t x = cells.X; x < cells.Right(); x++)
        AddWallRuns({x, cells.Y}, Dir::DOWN, cells.Height, models);
    for (int32_t y = cells.Y; y < cells.Bottom(); y++)
        AddWallRuns({cells.X, y}, Dir::RIGHT, cells.Width, models);
}

// One line for each wall without a gap along a column or a row. It lies a little behind the corners on which
// the wall stands, so that these are lit from the front.
void LightMap::AddWallRuns(Location cell, int32_t along, int32_t length, std::span<const int32_t> models) {
    const int32_t side = along == Dir::DOWN ? Dir::LEFT : Dir::UP;
    const Point behind(side == Dir::LEFT ? -2 : 2, -1);
    std::optional<Point> start;
    // One step more than there are cells, so that a wall reaching the end is closed as well;
    // isWall is false there without asking HasWall about a cell beyond.
    for (int32_t i = 0; i <= length; i++, cell = cell + Dir::GetCellOffset(along)) {
        const bool isWall = i < length && HasWall(Map(), cell, side, models);
        if (isWall && !start) start = BackCorner(cell) + behind;
        // The line ends at the back corner of the first cell without a wall, which is where the
        // last wall stops. With walls at cells 1 to 3 it runs from the corner of 1 to that of 4.
        // Emptying start lets the next wall begin a new line.
        if (!isWall && start) AddBorderLine(*std::exchange(start, {}), BackCorner(cell) + behind);
    }
}

}  // namespace tarnwick::velto::framework::map
