// A model in the light of a chip. Ground is drawn as a diamond with a colour at each corner, which it shares
// with its neighbours, so that the light of a lamp fades smoothly over the cells.
#include <algorithm>
#include <array>

#include "base/teskel/graphics/MeshBuilder.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/draw/Scopes.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using teskel::graphics::MeshBuilder;
using teskel::ui::Image;
using teskel::ui::Seb;
using teskel::ui::Sprite;

struct Corner {
    float X, Y, U, V;
    int32_t Color;
};

// Takes three or four corners in order round the outline; there are no indices for more. All
// triangles share the first corner, so three corners use the first three indices and four use all
// six.
template <size_t N>
void DrawFan(Graphics& g, const Ref<Image>& image, const Corner (&corners)[N]) {
    static constexpr int32_t kIndices[] = {0, 1, 2, 0, 2, 3};
    // Filled with zeros because the loop sets only X and Y, and the third coordinate must stay 0.
    std::array<float, 3 * N> vertices{};
    std::array<float, 2 * N> texCoords;
    std::array<int32_t, N> colors;
    for (size_t i = 0; i < N; i++) {
        vertices[3 * i] = corners[i].X;
        vertices[3 * i + 1] = corners[i].Y;
        texCoords[2 * i] = corners[i].U;
        texCoords[2 * i + 1] = corners[i].V;
        colors[i] = corners[i].Color;
    }
    g.DrawPolygons(image, vertices, texCoords, colors, std::span(kIndices).first(3 * (N - 2)));
}

// The part of a sprite that lies on one chip.
class Diamond {
public:
    // The sprite is taken by value, since it is trimmed here to the size of the chip.
    Diamond(Sprite sprite, float x, float y, const VfMapChip& chip) {
        constexpr float kOverlap = 0.34f;  // with less than a third, thin gaps can be seen between neighbours
        const Size cell = chip.Map().ViewMode().ChipSize;
        const bool isPlaced = sprite.X != 0 || sprite.Y != 0;
        // What is too wide is cut off at the left and what is too high at the top, and place and
        // texture move along, so the lower right end stays put. A width of 80 on a chip of 64
        // loses 16, and X and U grow by 16.
        const int32_t beside = isPlaced ? std::max(sprite.W - cell.Width, 0) : 0;
        const int32_t above = isPlaced ? std::max(sprite.H - cell.Height, 0) : 0;
        sprite.W -= beside, sprite.U += beside, sprite.X += beside;
        sprite.H -= above, sprite.V += above, sprite.Y += above;
        // The height that was cut off, for DrawAbove. For a reversed sprite it is 0, which leaves
        // that part out.
        rise_ = sprite.ReverseU || sprite.ReverseV ? 0 : static_cast<float>(above);

        const auto w = static_cast<float>(sprite.W);
        // A diamond is at most one less than half as high as it is wide: width 64 and height 40
        // give 31, while a height of 20 stays.
        const auto h = static_cast<float>(sprite.H < sprite.W / 2 ? sprite.H : sprite.W / 2 - 1);
        const auto u = static_cast<float>(sprite.U), v = static_cast<float>(sprite.V);
        x += static_cast<float>(sprite.X);
        y += static_cast<float>(sprite.Y);
        // Only the places are pushed outward by the overlap. The texture coordinates stay, so
        // nothing beyond the sprite's edge is read.
        top_ = {x + w / 2, y - kOverlap, u + w / 2, v, LightAt(chip, 0, 0)};
        right_ = {x + w + kOverlap, y + h / 2, u + w, v + h / 2, LightAt(chip, 1, 0)};
        bottom_ = {x + w / 2, y + h + kOverlap, u + w / 2, v + h, LightAt(chip, 1, 1)};
        left_ = {x - kOverlap, y + h / 2, u, v + h / 2, LightAt(chip, 0, 1)};
        // Only the texture is swapped. The light belongs to the place and must still match the
        // neighbours.
        if (sprite.ReverseU) std::swap(left_.U, right_.U);
        upsideDown_ = sprite.ReverseV;
    }

    void Draw(Graphics& g, const Ref<Image>& image, bool left, bool right) const {
        // With neither side wanted this would still draw the left one, so the caller must rule
        // that out.
        if (!right) return DrawFan(g, image, {top_, bottom_, left_});
        if (!left) return DrawFan(g, image, {top_, right_, bottom_});
        Corner top = top_, bottom = bottom_;
        if (upsideDown_) std::swap(top.V, bottom.V);
        DrawFan(g, image, {top, right_, bottom, left_});
    }

    // The part of a tall sprite above the two back edges. It has their light, and the depth of the diamond.
    void DrawAbove(Graphics& g, const Ref<Image>& image, bool left, bool right) const {
        if (rise_ == 0) return;
        // The switch is shared by all drawing, so it has to be set back even if a fan throws. It
        // is set to true, whatever it was before.
        MeshBuilder::DepthStepEnable = false;
        const Finally stepAgain([] { MeshBuilder::DepthStepEnable = true; });
        // The upper end is level for all corners. Where 24 rows were cut off, top_.V was moved
        // down by 24, so going back by as much reaches the sprite's first row.
        const auto over = [&](const Corner& corner) {
            return Corner{corner.X, top_.Y - rise_, corner.U, top_.V - rise_, corner.Color};
        };
        if (left) DrawFan(g, image, {over(left_), over(top_), top_, left_});
        if (right) DrawFan(g, image, {over(top_), over(right_), right_, top_});
    }

private:
    static int32_t LightAt(const VfMapChip& chip, int32_t dx, int32_t dy) {
        // A chip holds the colour of its back corner only, so the other three are asked of the
        // neighbours. Chip (4, 7) takes its right corner from (5, 7) and its bottom from (5, 8).
        // Beyond the edge of the map its own colour stands in.
        const VfMapChip* owner = chip.Map().GetChipFromLocation(chip.Xi() + dx, chip.Yi() + dy);
        return (owner ? *owner : chip).GetPointColor();
    }

    Corner top_, right_, bottom_, left_;
    float rise_;
    bool upsideDown_;
};

}  // namespace

void ModelCore::DrawShadeChip(Graphics& g, float x, float y, const VfMapChip& mc, int32_t frame,
                              int32_t layer, bool drawLeft, bool drawRight, bool plane) const {
    const Ref<Seb> seb = GetSeb();
    // Here -1 means all layers, each drawn by a call of its own in ascending order.
    if (layer == -1) {
        for (int32_t each = 0; each < seb->GetLayersNum(); each++)
            DrawShadeChip(g, x, y, mc, frame, each, drawLeft, drawRight, plane);
        return;
    }
    if (!drawLeft && !drawRight) return;
    const Sprite sprite = seb->GetSprite(frame, layer);
    // Markers and other layers without a texture have nothing to draw.
    if (!sprite || sprite.TexId < 0) return;

    // Whatever `g` has been told to mix in, the ground is drawn solid, and only the light colours it.
    const bool mixes = g.GetRenderModeOperator() != Graphics::OP_REPL || g.GetRenderModeSrcRatio() < 255;
    const auto plain = pushed::RenderMode(g, Graphics::OP_REPL, 255, 0, mixes);
    const bool blends = g.GetBlendMode() != Graphics::BLEND_NONE;
    // The modes are changed only if needed, and must be held until the part above is drawn too.
    const auto unblended = pushed::BlendMode(g, Graphics::BLEND_NONE, 0, blends);

    const Ref<Image> image = seb->GetImage(sprite.TexId);
    const Diamond diamond(sprite, x, y, mc);
    diamond.Draw(g, image, drawLeft, drawRight);
    // For a plane the part above the back edges is left out.
    if (!plane) diamond.DrawAbove(g, image, drawLeft, drawRight);
}

void ModelCore::DrawShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame,
                            ShadeStyles shadeStyle, int32_t emissiveColor) const {
    const Ref<Seb> seb = GetSeb();
    if (!seb) return;
    // Must be in force before either way of drawing below. The depth is not set here, so the model
    // goes to the present one.
    const pushed::Pop light = PushSurfaceLight(g, mc, shadeStyle, emissiveColor);
    const PointF at = Point(mc.X() + (Seb::IsFlipFrame(frame) ? mc.Map().SIZE_W() : 0), mc.Y() - h);
    // Without corner shading one ordinary drawing of all layers does, under the light pushed
    // above.
    if (!ShadesCorners(shadeStyle)) return seb->DrawFrame(g, at.X, at.Y, GetImageList(), frame, -1);
    DrawShadeChip(g, at.X, at.Y, mc, frame, -1, true, true, shadeStyle == ShadeStyles::Point);
}

}  // namespace tarnwick::velto::framework::map::data
