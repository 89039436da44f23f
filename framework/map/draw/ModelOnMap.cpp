// A model on the map: piece by piece, each under its own depth, so that agents pass before and behind it. See
// RenderContents for the pieces.
#include <algorithm>

#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/data/RenderContents.h"
#include "framework/map/draw/Scopes.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using Piece = RenderContents::Element;
using teskel::ui::Seb;
using teskel::util::Profiler;

// How far a strip reaches above and below its point. Whatever sticks out further is cut off.
constexpr int32_t kBeyondSprite = 1000;

// The order of the tests decides for a model with several flags: Underlayer goes before Closed,
// and Closed before Lowest.
DepthLayer LayerOf(const ModelCore& model) {
    if (model.Check(ModelFlags::Underlayer)) return DepthLayer::Under;
    if (model.Check(ModelFlags::Closed)) return DepthLayer::Top;
    return model.Check(ModelFlags::Lowest) ? DepthLayer::Back : DepthLayer::Normal;
}

// An upright strip, counted from `at`. Without place and width it is no clip.
[[nodiscard]] pushed::Pop PushStrip(Graphics& g, const Point& at, int32_t x, int32_t width) {
    // A strip at 0 with a width is a clip, and so is one without width at another place; only both
    // zeros mean none.
    const bool clips = x != 0 || width != 0;
    if (clips) {
        // For a point at X 200, a strip at 32 with width 32 shows what lies from 232 to 264.
        g.PushImageClip(static_cast<float>(at.X + x), static_cast<float>(at.Y - at.H - kBeyondSprite),
                        static_cast<float>(width), 2 * kBeyondSprite);
    }
    return {g, &Graphics::PopImageClip, clips};
}

bool HasOwnDepth(const Piece& piece) {
    return piece.DepthInfo && !piece.DepthInfo->isDefaultDepth;
}

// Of a piece of the model whose anchor chip lies at `at`. A mirrored sprite is drawn from `drawnX`, the other
// end of that chip.
float DepthOf(const Piece& piece, const VfMap& map, const Point& at, int32_t drawnX, DepthLayer layer) {
    // Here the layer has no say: a piece is sorted by its place down the screen alone.
    if (map.DepthMode() == DepthModes::Plain) return static_cast<float>(at.Y + piece.Depth);
    // The place that the sprite names is counted from where the sprite is drawn, and replaces both
    // the cell and the layer.
    if (HasOwnDepth(piece))
        return map.GetDepthPosition(Point(drawnX + piece.DepthInfo->x, at.Y + piece.DepthInfo->y));
    // Asks with the middle of the chip, because the corners of its rectangle lie outside the
    // diamond and would hit other cells.
    const Location cell = map.GetCellLocation(Point(drawnX + map.SIZE_W() / 2, at.Y + map.SIZE_H() / 2));
    return map.GetDepthLocation(cell, layer) + static_cast<float>(piece.Depth);
}

// A model of one cell that lies under a large building shares the depths of that one's strips.
void RenderInHalves(Graphics& g, const ModelCore& model, const VfMapChip& mc, int32_t h, int32_t frame,
                    ShadeStyles style, const Point& offset, bool renderObjects) {
    const VfMap& map = mc.Map();
    // The chip's depths are taken as those of the Normal layer, so a model of that layer is lifted
    // by 0 and others by the difference.
    const int32_t lift = map.GetDepthOffset(LayerOf(model)) - map.GetDepthOffset(DepthLayer::Normal);
    // The strips are upright, so they need the sideways offset only; the other part is added when
    // drawing.
    const Point at(mc.X() + offset.X, mc.Y());
    const auto draw = [&](int32_t depth, bool left, bool right) {
        // The shift counts in tenths within a whole depth: depth 40 with shift 3 gives 40.3. Draw
        // counts the model's own parts from the depth set here, so this must come first.
        g.SetDepth(static_cast<float>(lift + depth) + 0.1f * static_cast<float>(mc.Depth.DepthShift));
        model.Draw(g, at.X, at.Y + offset.Y, h, frame, map, 0, nullptr, renderObjects, &mc, style, left,
                   right);
    };
    // With equal depths there is nothing to part, and one drawing without a clip will do.
    if (mc.Depth.Left == mc.Depth.Right) return draw(mc.Depth.Left, true, true);

    const int32_t middle = map.ViewMode().XStep.X;
    // The whole model is drawn twice, and each time one side is shown at that side's depth. With
    // the middle at 32 the strips run from -1000 to 32 and from 32 to 1032, so they meet without a
    // gap or overlap.
    for (const bool left : {true, false}) {
        // Half a diamond is a triangle, which needs no clip.
        const pushed::Pop half = style == ShadeStyles::Point ? PushStrip(g, at, 0, 0)
                                 : left ? PushStrip(g, at, -kBeyondSprite, kBeyondSprite + middle)
                                        : PushStrip(g, at, middle, kBeyondSprite);
        draw(left ? mc.Depth.Left : mc.Depth.Right, left, !left);
    }
}

// Draws the moving parts at rest, as the structure has them.
void RenderObjectsOf(Graphics& g, const ModelCore& model, const Point& at, int32_t frame, const VfMap& map) {
    const FrameSet* set = model.GetFrameSet(frame);
    if (!set) return;
    for (const Ref<ChipObject>& object : set->Objects) {
        if (!object->Show) continue;
        const Point place = at + object->Offset;
        // The model's frame goes along with the object's own, as RenderSeb cuts the object along
        // the strips of the model.
        model.RenderSeb(g, place.X, place.Y, place.H, frame, *model.GetObjectSeb(object->Seb), object->Frame,
                        map, object->GetDepthLayer(), object->GetDepthOffset());
    }
}

}  // namespace

// ---- On a chip

void ModelCore::Render(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, const Point& offset,
                       bool renderObjects) const {
    Render(g, mc, h, frame, ShadeStyles::None, 0, offset, renderObjects);
}

void ModelCore::RenderShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame,
                              ShadeStyles shadeStyle, int32_t emissiveColor, const Point& offset,
                              bool renderObjects) const {
    Render(g, mc, h, frame, shadeStyle, emissiveColor, offset, renderObjects);
}

void ModelCore::Render(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, ShadeStyles shadeStyle,
                       int32_t emissiveColor, const Point& offset, bool renderObjects) const {
    const Profiler::Controller sample(Profiler::Enabled() && Profiler::BeginSample(u"ModelCore.Render"));
    // Without a sprite the objects are left out as well.
    if (seb_ == -1) return;
    // Must be held until both the model and its objects are drawn, whichever branch is taken.
    const pushed::Pop light = PushSurfaceLight(g, mc, shadeStyle, emissiveColor);
    const Point shift = offset ? offset : Point();
    // Only a model of one cell can take the two depths of a chip. One of 2 by 1 cells is cut into
    // its own pieces instead, and so is every model on a chip that has no such depths.
    if (mc.Depth.IsEmpty() || size_.Width * size_.Height > 1) {
        Render(g, mc.X(), mc.Y(), h, frame, mc.Map(), &mc, shadeStyle, shift, renderObjects);
    } else {
        RenderInHalves(g, *this, mc, h, frame, shadeStyle, shift, renderObjects);
    }
}

// ---- At a point of the map

void ModelCore::Render(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                       bool renderObjects) const {
    Render(g, x, y, h, frame, map, nullptr, ShadeStyles::None, {}, renderObjects);
}

// Draws the same sprite once for each piece, through the strip of that piece and at its depth.
// Several pieces together make up the picture.
void ModelCore::Render(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                       const VfMapChip* mc, ShadeStyles shade, const Point& offset,
                       bool renderObjects) const {
    const Ref<Seb> seb = GetSeb();
    if (!seb) return;
    const Seb::Images images = GetImageList();
    const int32_t mirrorShift = Seb::IsFlipFrame(frame) ? map.SIZE_W() : 0;
    const Point shift = offset ? offset : Point();
    const Point at(x + shift.X, y + shift.Y, h);
    const PointF drawn = Point(at.X + mirrorShift, at.Y - h);
    for (const Piece& piece : GetRenderContents(map, frame, false)->Elements) {
        const pushed::Pop strip = PushStrip(g, at, piece.ClipX, piece.ClipW);
        // The depth comes from the place without offset and height: a model that is moved or
        // lifted for show is still sorted where it stands.
        g.SetDepth(DepthOf(piece, map, {x, y}, x + mirrorShift, LayerOf(*this)));
        for (int32_t layer = piece.Start; layer < piece.Start + piece.Length; layer++) {
            // Colours at the corners come from a chip and its neighbours, so a model at a mere
            // point is drawn plainly.
            if (mc && ShadesCorners(shade)) {
                DrawShadeChip(g, drawn.X, drawn.Y, *mc, frame, layer, true, true,
                              shade == ShadeStyles::Point);
            } else {
                seb->DrawFrame(g, drawn.X, drawn.Y, images, frame, layer);
            }
        }
    }
    // The objects move with the offset. As they get the moved point as their place, their depth
    // follows it too.
    if (renderObjects) RenderObjectsOf(g, *this, Point(x, y, h) + shift, frame, map);
}

// Parts with a depth of their own are drawn whole. The rest is cut along the strips of the model,
// so that an object that spans several cells is sorted like the model behind it.
void ModelCore::RenderSeb(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t modelFrame, Seb& seb,
                          int32_t frame, const VfMap& map, DepthLayer depthLayer, float depthOffset) const {
    constexpr float kBeforeModel = 0.1f;
    const bool mirrored =
        RenderObject ? Structure() && Structure()->IsFlip(modelFrame) : Seb::IsFlipFrame(modelFrame);
    Point drawn(x, y, h);
    // A frame that is flipped already stays as it is; flipping it again would lead to a wrong
    // frame number.
    if (mirrored && !Seb::IsFlipFrame(frame)) {
        drawn.X += map.SIZE_W();
        frame += Seb::FLIP_FRAME;
    }
    const auto parts = seb.GetDepthInfo(frame, 1, Seb::DEPTH_NONE, map.Setting()->IgnoreDepth);
    for (const auto& part : parts) {
        if (!part->isDefaultDepth) seb.Render(g, drawn, static_cast<float>(y), frame, *part);
    }
    // If every part had its own depth, all is drawn and the cutting can be spared.
    if (std::ranges::none_of(parts, [](const auto& part) { return part->isDefaultDepth; })) return;

    const RenderContents* cut = GetRenderContents(map, modelFrame, depthLayer == DepthLayer::Top);
    if (!cut) ThrowNullReference();
    const Seb::Images images = seb.img();
    for (const Piece& piece : cut->Elements) {
        // Only the pieces sorted by cell lend their strips.
        if (HasOwnDepth(piece)) continue;
        // The strips are counted from the model's place, not from the shifted one of a mirrored
        // sprite, just as Render does it for the model.
        const pushed::Pop strip = PushStrip(g, {x, y, h}, piece.ClipX, piece.ClipW);
        // A tenth puts the object just before the model's strip of the same layer: at 40 with an
        // offset of 0.5 it gets 40.6.
        g.SetDepth(DepthOf(piece, map, {x, y}, drawn.X, depthLayer) + kBeforeModel + depthOffset);
        for (const auto& part : parts) {
            // Parts with their own depth fail the test at once, as they have been drawn above.
            for (int32_t layer = part->start; part->isDefaultDepth && layer <= part->GetLast(); layer++)
                seb.DrawFrame(g, static_cast<float>(drawn.X), static_cast<float>(y - h), images, frame,
                              layer);
        }
    }
}

}  // namespace tarnwick::velto::framework::map::data
