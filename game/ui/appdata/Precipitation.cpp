// Rain and snow as they are seen: one picture, tiled over the view and moving, and none of it under a roof.
#include "base/Finally.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "game/R.h"
#include "game/data/facilities/ChipModel.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using data::ChipModel;
using map::GameMap;
using map::PointF;
using velto::teskel::type::RectF;
using velto::teskel::ui::Graphics;
using velto::teskel::ui::Seb;

namespace {

// A place without a chip counts as outdoors, so callers may ask about neighbours beyond the edge.
bool IsIndoors(const GameMap& map, int32_t xi, int32_t yi) {
    const map::MapChip* chip = map.GetMapChipFromLocation(xi, yi);
    return chip && chip->Check(ChipModel::FLAG_INDOOR);
}

// A wall at the back of a hall counts as a part of it.
bool IsCovered(const GameMap& map, int32_t xi, int32_t yi) {
    const int32_t model = map.ModelAt(xi, yi);
    // The wall's own flag isn't asked. One indoor cell among the three neighbours with higher xi
    // or yi is enough.
    if (model == ChipModel::ID_WALL)
        return IsIndoors(map, xi, yi + 1) || IsIndoors(map, xi + 1, yi) || IsIndoors(map, xi + 1, yi + 1);
    // Gates and exits are covered whatever their flag says, an entrance never, even if its cell is
    // indoors.
    return model == ChipModel::ID_BOARDING_GATE || model == ChipModel::ID_BOARDING_EXIT ||
           (model != ChipModel::ID_ENTRANCE && IsIndoors(map, xi, yi));
}

void CutOutRoofs(Graphics& g, const GameMap& map, const velto::framework::component::WorldComponent& world) {
    map::Location first, last;
    world.Camera().GetMapArea(first, last);
    // The camera's zoom is a percentage: 150 becomes 1.5.
    const float zoom = static_cast<float>(world.Camera().Zoom()) / 100;
    const auto zoomed = velto::teskel::ui::pushed::Scale(g, zoom);
    // The last cell belongs to the area, hence the 1 added: columns 3 to 7 are 5.
    for (const auto [xi, yi] :
         map::CellsOf({first.Xi, first.Yi, last.Xi - first.Xi + 1, last.Yi - first.Yi + 1})) {
        if (!IsCovered(map, xi, yi)) continue;
        const PointF corner = map.GetCellPosition(xi, yi);
        const PointF at = world.GetScreenPosition(corner.X, corner.Y);
        R::SeasonChip::Ground()->Draw(g, at.X, at.Y, 0, -1);
    }
}

// Covers the view with tiles of `size`, with a `gap` between them. The first lies `shift` beside the view's
// corner.
void Tile(Graphics& g, const RectF& view, const Seb& seb, const PointF& shift, const PointF& size,
          float gap) {
    // With no size the loops below might not advance and would never end.
    if (size.X <= 0 || size.Y <= 0) return;
    const auto tile = seb.GetSprite(0, 0);
    const auto image = seb.GetImage(tile.TexId);
    // A shift above 0 would leave a bare strip at the left or top, so callers pass 0 or less. At
    // the right and bottom the tiles may reach beyond the view.
    for (float x = view.X + shift.X; x < view.Right(); x += size.X + gap)
        for (float y = view.Y + shift.Y; y < view.Bottom(); y += size.Y + gap)
            g.DrawScaledImage(image, x, y, size.X, size.Y, tile.U, tile.V, tile.W, tile.H);
}

// The picture changes place every second frame and repeats after six: frames 0 and 1 have shift 0,
// 2 and 3 have -50, 4 and 5 have -100.
void DrawRain(Graphics& g, const RectF& view, int32_t frame) {
    const auto tile = R::Game::Rain()->GetSprite(0, 0);
    Tile(g, view, *R::Game::Rain(), map::Point(-50 * (frame / 2 % 3), 0), map::Point(tile.W, tile.H), 0.25f);
}

void DrawSnow(Graphics& g, const RectF& view, int32_t frame) {
    const auto tile = R::Game::Blizzard()->GetSprite(0, 0);
    const map::Point size(tile.W / 2, tile.H / 2);
    // Frame 15 has fallen 160, which for a tile 128 high is 32. The product is formed in 64 bits,
    // as a high frame number would overflow 32.
    const auto fallen = static_cast<int32_t>(Mod(int64_t{frame} * 1600 / 150, int64_t{size.Y}));
    // Drifts left by 8 a frame; at frame 10 a tile 64 wide stands at -16. The frame is reduced
    // before it is multiplied, which keeps the product small. Starting one height further up fills
    // the strip above the fallen tiles.
    Tile(g, view, *R::Game::Blizzard(), map::Point(-Mod(Mod(frame, size.X) * 8, size.X), fallen - size.Y),
         size, 0);
}

}  // namespace

// First builds a mask from the view less the covered cells, then draws through it. Any weather but
// sun and rain is drawn as snow.
void AppData::DrawWeather(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, Weathers weather,
                          int32_t frame) {
    if (weather == Weathers::Sunny) return;
    const RectF view = map::Rect(x, y, width, height);
    g.SetFigureClipBegin(false);
    // Lifts the clip however this method is left, so that later drawing isn't cut off.
    const Finally unclip([&] { g.ClearFigureClip(); });
    g.FillRect(view.X, view.Y, view.Width, view.Height);
    // From here on shapes are taken out of the mask, so the view has to be filled before and the
    // roofs cut after.
    g.SetFigureClipMode(false);
    CutOutRoofs(g, map_(), *world_);
    g.SetFigureClipEnd();
    (weather == Weathers::Rain ? DrawRain : DrawSnow)(g, view, frame);
}

}  // namespace tarnwick::ui
