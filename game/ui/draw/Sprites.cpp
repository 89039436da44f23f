// Sprite sets cut short, shifted in their image, stretched or mirrored.
#include <algorithm>

#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "game/ui/AppDraw.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;

namespace {

// -1 means that the sprite's own value counts. Zero is a value like others.
int32_t Or(int32_t given, int32_t own) {
    return given == -1 ? own : given;
}

// Draws each layer that shows an image, after `change` has changed it.
template <class Change>
void DrawChanged(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Seb::Images& images, int32_t frame,
                 Change change) {
    // Each layer is a copy, so `change` can alter it freely without touching the shared sprite
    // set.
    for (Sprite layer : seb.GetSprites(frame)) {
        if (layer.TexId < 0) continue;
        change(layer);
        DrawLayer(g, images[layer.TexId], x, y, layer);
    }
}

}  // namespace

void MarkedDepth::Follow(float x, float y, const Sprite& marker) {
    AppData& game = AppData::GetInstance();
    if (!game.world_) return;  // on the title there is no world, but there are figures
    // The point that counts is the middle of the marker's lower edge, where a figure touches the
    // ground.
    g_.SetDepth(game.map_().GetDepthPosition(x + marker.X + marker.W / 2, y + marker.Y + marker.H, 0));
    changed_ = true;
}

// Cuts the layers off at the right and at the bottom, in thousandths of their size, and returns
// the rightmost edge drawn. A layer 80 wide with w1000 = 250 shows its first 20 columns. Values
// above 1000 count as 1000. With zero or less nothing is drawn and x comes back.
int32_t AppDraw::DrawSeb(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Images& images,
                         int32_t frame, int32_t w1000, int32_t h1000, int32_t maxWidth, int32_t maxHeight) {
    constexpr int32_t kWhole = 1000;
    if (w1000 <= 0 || h1000 <= 0) return x;
    int32_t right = x;
    DrawChanged(g, x, y, seb, images, frame, [&](Sprite& layer) {
        // W is the width taken from the image as well as the width drawn, so this cuts and doesn't
        // squeeze.
        layer.W = std::min(w1000, kWhole) * Or(maxWidth, layer.W) / kWhole;
        layer.H = std::min(h1000, kWhole) * Or(maxHeight, layer.H) / kWhole;
        right = std::max(right, x + layer.X + layer.W);
    });
    return right;
}

void AppDraw::DrawSeb(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Images& images, int32_t frame,
                      int32_t ucnt) {
    // Steps through pictures that stand side by side in the image, each as wide as the layer:
    // width 16 and ucnt 3 move U by 48.
    DrawChanged(g, x, y, seb, images, frame, [&](Sprite& layer) { layer.U += ucnt * layer.W; });
}

void AppDraw::DrawSebV(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Images& images, int32_t frame,
                       int32_t vcnt) {
    DrawChanged(g, x, y, seb, images, frame, [&](Sprite& layer) { layer.V += vcnt * layer.H; });
}

void AppDraw::DrawSebReverse(Graphics& g, int32_t x, int32_t y, const Seb& seb, int32_t frame,
                             const Images& images) {
    DrawChanged(g, x, y, seb, images, frame, [](Sprite& layer) {
        // Mirrors the places of the layers around x, not the pictures: a layer from 2 to 12 goes
        // to -12 to -2. The pictures are drawn as they stand in `images`, with the layer's own
        // flips dropped.
        layer.X = -layer.X - layer.W;
        layer.ReverseU = layer.ReverseV = false;
    });
}

void AppDraw::DrawSeb(Graphics& g, int32_t x, int32_t y, const Seb& seb, const Ref<Image>& image,
                      int32_t frame) {
    // TexId only decides whether a layer is drawn here, not which image it shows.
    for (const Sprite& layer : seb.GetSprites(frame))
        if (layer.TexId >= 0) DrawLayer(g, image, x, y, layer);
}

void AppDraw::DrawSebScale(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height, const Seb& seb,
                           int32_t frame, int32_t sx, int32_t sy, int32_t swidth, int32_t sheight) {
    for (const Sprite& layer : seb.GetSprites(frame)) {
        if (layer.TexId < 0) continue;
        const auto mirrored = Mirrored(g, layer);
        // Size and source can be replaced, but the layers' offsets are neither replaced nor
        // scaled. Given values apply to all layers alike, so they suit sets with a single one
        // best.
        g.DrawScaledImage(seb.GetImage(layer.TexId), x + layer.X, y + layer.Y, Or(width, layer.W),
                          Or(height, layer.H), Or(sx, layer.U), Or(sy, layer.V), Or(swidth, layer.W),
                          Or(sheight, layer.H));
    }
}

}  // namespace tarnwick::ui
