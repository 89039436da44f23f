/*
 * Draws a picture of a runway template without putting it on the map. CreateImage measures the
 * picture by the airport's cell positions and renders it offscreen. For this, LayOut makes
 * temporary chips from the template, and RenderLayers draws each chip's layers. Meanwhile the
 * shared Seb::DepthMethod is exchanged for one that fits the shifted picture. CreatePreview keeps
 * the picture of pattern 0.
 */
#include "game/data/facilities/ChipArea.h"

#include "base/Finally.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/Rules.h"
#include "game/map/GameMap.h"
#include "game/map/RunwayTemplate.h"
#include "game/ui/AppData.h"

namespace tarnwick::data {

using map::GameMap;
using map::Point;
using map::RunwayTemplate;
using map::VfMapChip;
using velto::teskel::graphics::Offscreen;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Image;
using velto::teskel::ui::Seb;

namespace {

// Chips that have their places and depths from the map, but don't stand on it.
map::CellGrid<Ref<VfMapChip>> LayOut(const RunwayTemplate& runway, GameMap& airport) {
    map::CellGrid<Ref<VfMapChip>> chips(runway.Width(), runway.Height());
    for (int32_t y = 0; y < chips.Height(); y++) {
        for (int32_t x = 0; x < chips.Width(); x++) {
            const Ref<VfMapChip> chip = chips[y][x] = New<map::MapChip>();
            chip->Init(airport, 0, x, y);
            const RunwayTemplate::Chip& cell = runway.chips_.front()[y][x];
            if (cell.modelId_ != -1) chip->PushLayer(cell.modelId_, cell.frame_);
        }
    }
    // Comes after the loops, when all chips have their layers.
    GameMap::UpdateDepthMap(airport, chips);
    return chips;
}

// Goes from the last layer, at the bottom, to layer 0, and each one lifts those after it by its
// height. Three layers get the depth offsets -0.2, -0.1 and 0.
void RenderLayers(Graphics& g, const VfMapChip& chip, const Point& offset) {
    int32_t height = 0;
    for (auto index = static_cast<int32_t>(chip.VisibleLayers().size()) - 1; index >= 0; index--) {
        const auto& layer = chip.Item(index);
        const auto behind = velto::teskel::ui::pushed::DepthOffset(g, -0.1f * index);
        layer.Core()->Render(g, chip, height, layer.Frame(), offset, true);
        if (const auto* frames = layer.GetFrameSet()) height += frames->Height[0][0];
    }
}

void RenderImage(Graphics& g, const RunwayTemplate& runway, GameMap& airport, const Point& offset) {
    // The picture is shifted by the offset, so it is taken off again before the airport is asked
    // for a depth.
    auto before = std::exchange(Seb::DepthMethod, [&](float x, float y) {
        return airport.GetDepthPosition(x - offset.X, y - offset.Y, 0);
    });
    // The function above refers to this call's parameters, so it must be gone on every way out,
    // also after an exception.
    const Finally restore([&] { Seb::DepthMethod = std::move(before); });
    for (const Ref<VfMapChip>& chip : LayOut(runway, airport))
        RenderLayers(g, *chip, offset);
}

}  // namespace

Ref<Image> ChipArea::CreateImage(int32_t pattern) const {
    constexpr int32_t kSideMargin = 1, kHeadroom = 26;
    if (id_ >= std::ssize(Game().runwayTemplate_)) return nullptr;
    const RunwayTemplate& runway = *map::At(Game().runwayTemplate_, pattern);
    GameMap& airport = Game().map_();

    const int32_t lastX = runway.Width() - 1, lastY = runway.Height() - 1;
    // The outermost cells are the corners: (0, lastY) at the left, (lastX, 0) at the right and
    // (lastX, lastY) at the bottom. If the left one is at X -40, left is -41, and the offset of 41
    // puts that cell at 1, just inside the margin. Map Y 0 falls on row 26, which leaves room
    // above for tall chips.
    const int32_t left = airport.GetCellPosition(0, lastY).X - kSideMargin;
    const int32_t right = airport.GetCellPosition(lastX, 0).X + 2 * GameMap::STEP_X + kSideMargin;
    const int32_t bottom = airport.GetCellPosition(lastX, lastY).Y + 2 * GameMap::STEP_Y;
    const Ref<Image> image =
        Image::CreateImage(right - left, kHeadroom + bottom, Image::Format::ARGB32, Image::Filter::Point);
    Offscreen::Render(image, [&](Graphics& g, Offscreen&) {
        RenderImage(g, runway, airport, {-left, kHeadroom});
        return true;
    });
    return image;
}

// A null picture isn't remembered as a result, so the next call tries again.
void ChipArea::CreatePreview() {
    if (!preview_) preview_ = CreateImage(0);
}

}  // namespace tarnwick::data
