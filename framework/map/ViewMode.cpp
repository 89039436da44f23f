/*
 * Turns map cells into screen points and back. The Make functions derive two steps from the chip's
 * size, and the forward methods add up multiples of them. The way back solves the same two
 * equations for a point: one helper does so for the isometric view, another for the diagonal one,
 * both behind a check of the divisors. Sub-cells repeat the isometric arithmetic with thirds of
 * the steps. A change in one direction needs its counterpart in the other, or a cell's centre no
 * longer leads back to that cell.
 */
#include "framework/map/ViewMode.h"

#include <algorithm>
#include <cmath>

#include "framework/map/Records.h"

namespace tarnwick::velto::framework::map {
namespace {

// This many steps are added before a number is cut off, and subtracted afterwards. So it is also rounded down
// left of and above cell (0, 0). The order of the float operations must not change: it decides to which cell
// a point on an edge belongs.
constexpr int32_t kBias = 100;

// A third of each step.
struct SubSteps {
    explicit SubSteps(const ViewMode& view)
        : x(view.XStep.X / 3.0f), xy(view.XStep.Y / 3.0f), yx(view.YStep.X / 3.0f), y(view.YStep.Y / 3.0f) {}
    float x, xy, yx, y;
};

// Both helpers divide by XStep.X and YStep.Y, so neither may be 0. Modes::Top is refused even with
// good steps.
bool IsInvertible(const ViewMode& view) {
    return (view.Mode == ViewMode::Modes::Isometric || view.Mode == ViewMode::Modes::Diagonal) &&
           view.XStep.X != 0 && view.YStep.Y != 0;
}

// The point in cells, which are counted from half the bias before cell (0, 0).
PointF IsometricCell(const ViewMode& view, float screenX, float screenY) {
    const Point &across = view.XStep, &down = view.YStep;
    const float x = screenX + view.offset_.X + 1, y = screenY + view.offset_.Y + 1;
    // With the steps (24, 12) and (-24, 12) and no offset, the centre of cell (0, 0) is (24, 12),
    // so x = 25 and y = 13. Then u = 25 + 26 - 24 + 2400 = 2427, which gives 50.56, and v = 13 -
    // 12.5 + 12 + 1200 = 1212.5, which gives 50.52. Less the 50 that the callers take off, both
    // are cut to 0.
    const float u = x - y * down.X / down.Y - across.X + kBias * across.X;
    const float v = y - x * across.Y / across.X + down.Y + kBias * down.Y;
    return {u / across.X * 0.5f, v / down.Y * 0.5f};
}

Location DiagonalCell(const ViewMode& view, float screenX, float screenY) {
    const Point &across = view.XStep, &down = view.YStep;
    const float x = screenX + view.offset_.X, y = screenY + view.offset_.Y;
    const float u = x - y * down.X / down.Y;
    const float v = y - x * across.Y / across.X;
    // Nothing is halved here, so the whole bias comes off again, not half of it as in the
    // isometric view.
    return {ToInt((u + kBias * across.X) / across.X) - kBias, ToInt((v + kBias * down.Y) / down.Y) - kBias};
}

}  // namespace

ViewMode ViewMode::MakeIsometricView(const Size& chipSize, int32_t chipPadding) {
    ViewMode view;
    view.ChipSize = chipSize;
    view.XStep = {chipSize.Width / 2 + 2 * chipPadding, (chipSize.Height + 1) / 2 + chipPadding};
    view.YStep = {-view.XStep.X, view.XStep.Y};
    return view;
}

ViewMode ViewMode::MakeDiagonalView(const Size& chipSize, int32_t upperSideX, int32_t upperSideWidth) {
    // For a picture 40 wide with an upper side of 30, an upperSideX of 10 gives a shear of -10:
    // each row starts 10 further left, and offset_ takes off the 10 by which the upper side is
    // indented. An upperSideX of 0 gives a shear of 10 and no offset.
    const int32_t shear = upperSideX != 0 ? -upperSideX : chipSize.Width - upperSideWidth;
    ViewMode view;
    view.Mode = Modes::Diagonal;
    view.ChipSize = chipSize;
    view.XStep = {upperSideWidth, 0};
    view.YStep = {shear, chipSize.Height};
    view.offset_ = {std::min(shear, 0), 0};
    return view;
}

ViewMode ViewMode::MakeTopView(const Size& chipSize) {
    return MakeDiagonalView(chipSize, 0, chipSize.Width);
}

PointF ViewMode::GetCellPositionF(float xi, float yi) const {
    return {xi * XStep.X + yi * YStep.X, xi * XStep.Y + yi * YStep.Y};
}

Point ViewMode::GetCellCenter(int32_t xi, int32_t yi) const {
    const Point at = GetCellPosition(xi, yi);
    // The diamond is two steps wide and two high, so one XStep leads from the picture's corner to
    // its centre.
    if (Mode == Modes::Isometric) return {at.X + XStep.X, at.Y + XStep.Y};
    if (Mode == Modes::Diagonal) return {at.X + ChipSize.Width / 2, at.Y + ChipSize.Height / 2};
    return at;
}

Location ViewMode::GetCellLocation(float x, float y) const {
    if (!IsInvertible(*this)) return {};
    if (Mode == Modes::Diagonal) return DiagonalCell(*this, x, y);
    const PointF cell = IsometricCell(*this, x, y);
    return {ToInt(cell.X) - kBias / 2, ToInt(cell.Y) - kBias / 2};
}

PointF ViewMode::GetCellLocationF(float x, float y) const {
    if (!IsInvertible(*this)) return {};
    if (Mode == Modes::Diagonal) return Point(DiagonalCell(*this, x, y));
    const PointF cell = IsometricCell(*this, x, y);
    return {cell.X - kBias / 2, cell.Y - kBias / 2};
}

Location ViewMode::GetSubCell(const PointF& pos, const Location& loc) const {
    if (!IsInvertible(*this)) return {};
    const SubSteps step(*this);
    const Point corner = GetCellPosition(loc.Xi, loc.Yi);
    // The topmost sub-cell is a small diamond under the cell's top corner. Its picture begins two
    // thirds of a step to the right of the cell's.
    const float dx = pos.X - corner.X - 2 * step.x, dy = pos.Y - corner.Y;
    const float u = dx - dy * step.yx / step.y - step.x + kBias * step.x;
    const float v = dy - dx * step.xy / step.x + step.y + kBias * step.y;
    const auto index = [](float steps) {
        // The small addition keeps a point on an edge from slipping into the sub-cell before it,
        // as thirds aren't exact in floats. A point outside the cell gets the nearest sub-cell at
        // the rim.
        return std::clamp(ToInt(steps * 0.5f + 0.0001f) - kBias / 2, 0, SUB_CELLS - 1);
    };
    return {index(u / step.x), index(v / step.y)};
}

PointF ViewMode::GetGridPosition(const Location& loc, const Location& grid) const {
    const SubSteps step(*this);
    // With the step (24, 12), sub-cell (1, 1) begins at 16 + 8 - 8 = 16 across and 4 + 4 = 8 down.
    // GetGridCenter adds (8, 4), which is the cell's own centre (24, 12).
    return PointF(GetCellPosition(loc.Xi, loc.Yi)) +
           PointF(2 * step.x + grid.Xi * step.x + grid.Yi * step.yx, grid.Xi * step.xy + grid.Yi * step.y);
}

PointF ViewMode::GetGridCenter(const Location& loc, const Location& grid) const {
    const SubSteps step(*this);
    return GetGridPosition(loc, grid) + PointF(step.x, step.xy);
}

int32_t ViewMode::GetDirect(float vx, float vy) const {
    if (vx == 0 && vy == 0) return -1;
    const float sx = XStep.X, sy = XStep.Y;
    // Along XStep (24, 12) u is 48 and v is 0, hence RIGHT. Along (-24, 12) u is 0 and v is 24,
    // hence DOWN.
    const float u = sx * vy / sy + vx, v = vy - sy * vx / sx;
    if (std::abs(u) > std::abs(v)) return u < 0 ? Dir::LEFT : Dir::RIGHT;
    return std::abs(u) < std::abs(v) && v >= 0 ? Dir::DOWN : Dir::UP;
}

void ViewMode::Serialize(OutputStream& stream) const {
    WriteKind(stream, Mode);
    StreamUtil::WriteSize(stream, ChipSize);
    StreamUtil::WriteInt(stream, upperSideX_);
    StreamUtil::WriteInt(stream, upperSideWidth_);
    for (const Point& point : {offset_, XStep, YStep})
        StreamUtil::WritePoint(stream, point);
}

// The order must stay that of Serialize, since the values carry no names in the stream.
void ViewMode::Deserialize(InputStream& stream) {
    Mode = ReadKind<Modes>(stream);
    ChipSize = StreamUtil::ReadSize(stream);
    upperSideX_ = StreamUtil::ReadInt(stream);
    upperSideWidth_ = StreamUtil::ReadInt(stream);
    for (Point* point : {&offset_, &XStep, &YStep})
        *point = StreamUtil::ReadPoint(stream);
}

}  // namespace tarnwick::velto::framework::map
