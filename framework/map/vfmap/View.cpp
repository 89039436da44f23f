// What depends on the map's world and its camera: touches, the cursor, and how far the view may go.
#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/teskel/math/VeltoMath.h"
#include "framework/component/WorldComponent.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/surface/VfGameView.h"
#include "framework/world/Camera.h"

namespace tarnwick::velto::framework::map {
namespace {

using teskel::type::Padding;

bool IsDesktop() {
    return common::cfg::Config::Platform() == common::cfg::Platforms::x86;
}

// Whether a point lies on the picture of a cell, which is a diamond or, when it is raised, a block.
bool Touches(const Rect& chip, int32_t height, float x, float y) {
    const Point middle = chip.Center();
    const Point top(middle.X, chip.Y), right(chip.Right(), middle.Y);
    const Point bottom(middle.X, chip.Bottom()), left(chip.X, middle.Y);
    const Point lift(0, height);
    const PointF diamond[] = {top, right, bottom, left};
    const PointF block[] = {top - lift, right - lift, right, bottom, left, left - lift};
    return teskel::math::VeltoMath::IsContainPoint(height < 1 ? std::span<const PointF>(diamond) : block, x,
                                                   y);
}

// How far beyond the view range the camera may go. The range has the padding in it at the size of 100
// percent; it is to stay the same on the screen at any zoom, and on a desktop the middle of the view reaches
// the edge of the chips.
Padding Leeway(const Padding& padding, const world::Camera& camera) {
    Padding wanted(camera.ToWorld(padding.Left), camera.ToWorld(padding.Top), camera.ToWorld(padding.Right),
                   camera.ToWorld(padding.Bottom));
    if (IsDesktop()) {
        const auto& view = surface::VfGameView::Instance();
        const int32_t across = camera.ToWorld(view.GetGameWidth() / 2);
        const int32_t down = camera.ToWorld(view.GetGameHeight() / 2);
        wanted = {across, down, across, down};
    }
    return {wanted.Left - padding.Left, wanted.Top - padding.Top, wanted.Right - padding.Right,
            wanted.Bottom - padding.Bottom};
}

}  // namespace

void VfMap::RefreshWorld() const {
    if (World()) World()->Refresh();
}

bool VfMap::CheckCellTouch(int32_t xi, int32_t yi, int32_t width, int32_t height, float tx, float ty) const {
    for (const auto [x, y] : CellsOf({xi, yi, width, height})) {
        const Point at = GetCellPosition(x, y);
        const VfMapChip* chip = GetChipFromLocation(x, y);
        if (Touches({at.X, at.Y, SIZE_W(), SIZE_H()}, chip ? chip->GetFloorHeight() : 0, tx, ty)) return true;
    }
    return false;
}

Location VfMap::GetCursorLocation() const {
    return GetCellLocation(GetWorld().Cursor(), true);
}

bool VfMap::CheckCursorDataRange() const {
    const Location cell = GetCursorLocation();
    return CheckDataRange(cell.Xi, cell.Yi);
}

Rect VfMap::ViewRange() const {
    if (viewRange_) return viewRange_;
    const int32_t left = GetCellPosition(0, Height() - 1).X, top = GetCellPosition(0, 0).Y;
    return {left, top, SIZE_W() + GetCellPosition(Width() - 1, 0).X - left,
            SIZE_H() + GetCellPosition(Width() - 1, Height() - 1).Y - top};
}

void VfMap::SetViewRange(const MapLot& lot, const Padding& padding) {
    const Rect range = lot.Range();
    const int32_t right = range.Right() - 1, bottom = range.Bottom() - 1;
    VfMapChip* const corners[] = {&GetMapchip(range.X, range.Y), &GetMapchip(range.X, bottom),
                                  &GetMapchip(right, range.Y), &GetMapchip(right, bottom)};
    SetViewRange(corners, padding);
}

void VfMap::SetViewRange(std::span<VfMapChip* const> chips, const Padding& padding) {
    Rect all;
    for (const VfMapChip* chip : chips)
        all = Joined(all, {chip->X(), chip->Y(), SIZE_W(), SIZE_H()});
    viewPadding_ = padding;
    viewRange_ = {all.X - padding.Left, all.Y - padding.Top, all.Width + padding.Size().Width,
                  all.Height + padding.Size().Height};
    ApplyViewRange();
}

void VfMap::SetViewRange(int32_t x, int32_t y, int32_t width, int32_t height) {
    viewPadding_ = Padding::Null;
    viewRange_ = {x, y, width, height};
    ApplyViewRange();
}

void VfMap::ApplyViewRange() {
    if (!World()) return;
    const Padding leeway = viewRange_ && viewPadding_ ? Leeway(viewPadding_, World()->Camera()) : Padding();
    const auto set = [&](WorldComponent::Border side, int32_t position) {
        World()->SetBorder(side, viewRange_ ? static_cast<float>(position) : std::nanf(""));
    };
    set(WorldComponent::Border::Left, viewRange_.Left() - leeway.Left);
    set(WorldComponent::Border::Top, viewRange_.Top() - leeway.Top);
    set(WorldComponent::Border::Right, viewRange_.Right() + leeway.Right);
    set(WorldComponent::Border::Bottom, viewRange_.Bottom() + leeway.Bottom);
}

}  // namespace tarnwick::velto::framework::map
