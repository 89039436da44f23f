// A model drawn whole at a point of the screen, as windows and the build cursor show it.
#include <algorithm>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/draw/Scopes.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using teskel::ui::Matrix;
using teskel::ui::Seb;
using teskel::ui::Sprite;

// Under a local matrix the way must be turned and scaled with the picture.
[[nodiscard]] pushed::Pop Shift(Graphics& g, PointF& at, const PointF& way, bool wanted) {
    // One of the two ways is taken, not both: a translation on the matrix stack, or a plain
    // addition to `at`. When the shift is not wanted, neither happens.
    const bool byMatrix = wanted && g.CheckLocalMatrix();
    if (byMatrix) g.PushMatrix(Matrix::Translate(way.X, way.Y));
    if (wanted && !byMatrix) at += way;
    // Undoes the push, and only if there was one. The caller must keep the result in a named
    // variable, as the shift lasts no longer than that.
    return {g, &Graphics::PopMatrix, byMatrix};
}

// What brings the anchor's point of the footprint to where the model is drawn.
PointF AnchorShift(const VfMap& map, const Rect& cells, int32_t anchor) {
    // Answers the negated place of the anchor between the two ends of an axis. With ends at -64
    // and 96, the low anchor gives 64, the high one -96 and the middle -16. The middle is tested
    // first, so it wins if several flags are set; without a flag the axis stays as it is. The sum
    // is made a float before it is halved, which keeps an odd half.
    const auto along = [anchor](int32_t low, int32_t high, int32_t atLow, int32_t atMiddle, int32_t atHigh) {
        if (anchor & atMiddle) return static_cast<float>(low + high) / -2;
        return static_cast<float>(anchor & atLow ? -low : anchor & atHigh ? -high : 0);
    };
    // Cell (0, 0) is the front of the footprint, and its first column and row lie at the back. So
    // the left end is the cell furthest back along X, the right end the far edge of the one
    // furthest back along Y, and the bottom the lower edge of cell (0, 0).
    return {along(map.GetCellPosition(cells.X, 0).X, map.GetCellPosition(0, cells.Y).X + map.SIZE_W(),
                  Graphics::ANCHOR_LEFT, Graphics::ANCHOR_CENTER, Graphics::ANCHOR_RIGHT),
            along(map.GetCellPosition(cells.X, cells.Y).Y, map.SIZE_H(), Graphics::ANCHOR_TOP,
                  Graphics::ANCHOR_MIDDLE, Graphics::ANCHOR_BOTTOM)};
}

// Answers by how much the ground lifts what stands on it.
float DrawGround(Graphics& g, const PointF& at, const ModelCore& ground, const VfMap& map, const Rect& cells,
                 bool mirrored) {
    // Steps between cells must be turned and scaled like the picture, but not moved.
    const Matrix matrix = g.GetLocalMatrix();
    const auto mapped = [&](PointF point) {
        matrix.MapPoints(point.X, point.Y);
        return point;
    };
    // Taking off the mapped origin removes the matrix's own translation. If it doubles and moves
    // by 10, a step of 32 is mapped to 74 and the origin to 10, which leaves 64.
    const PointF origin = mapped({});
    for (const auto [xi, yi] : CellsOf(cells)) {
        PointF cell = map.GetCellPosition(xi, yi);
        // Draw has moved a mirrored model one chip to the right. The ground keeps its own frame,
        // so its cells go back by that width.
        if (mirrored) cell.X -= static_cast<float>(map.SIZE_W());
        cell = mapped(cell);
        ground.GetSeb()->Draw(g, at.X + cell.X - origin.X, at.Y + cell.Y - origin.Y - at.H, ground.GetFrame(),
                              -1);
    }
    // A ground without a frame set lifts by nothing. The height passes through the matrix too: 12
    // becomes 24 if the picture is doubled.
    const FrameSet* set = ground.GetFrameSet(ground.GetFrame());
    return mapped(Point(0, set ? set->Height[0][0] : 0)).Y - origin.Y;
}

// The layers of a model and of its objects, which are drawn in the order of their depth markers.
class LayerStack {
public:
    // The places of layers that no marker comes before.
    static constexpr int32_t kBack = -10001, kModel = -10000, kFront = -9999;

    explicit LayerStack(int32_t ignoreDepth) : ignoreDepth_(ignoreDepth) {}

    // The key holds from one layer to the next until a marker replaces it, and begins anew with
    // each call. A picture, a marker at Y 5 and another picture, added with kModel, get the keys
    // -10000 and 5.
    void Add(const Ref<Seb>& seb, int32_t frame, bool mirrored, int32_t key, int32_t dx) {
        // Markers and textures are read from the frame as given; only the drawing uses the flipped
        // one.
        const int32_t shown = mirrored ? Seb::GetFlipFrame(frame, 1) : frame;
        for (int32_t layer = 0; layer < seb->GetLayersNum(); layer++) {
            const Sprite sprite = seb->GetSprite(frame, layer);
            // A marker at the ignored depth changes nothing: what follows it stays under the key
            // before it.
            if (sprite.TexId == Sprite::TEXID_HIDERECT && sprite.Y != ignoreDepth_) key = sprite.Y;
            if (sprite.TexId >= 0) entries_.push_back({seb, shown, layer, key, dx});
        }
    }

    void Draw(Graphics& g, float x, float y) {
        // The sort must be stable. Under equal keys the layers keep the order in which they were
        // added, so an object comes over the model and its own layers stay in sequence.
        std::ranges::stable_sort(entries_, {}, &Entry::Key);
        for (const Entry& entry : entries_)
            entry.Set->Draw(g, x + static_cast<float>(entry.Dx), y, entry.Frame, entry.Layer);
    }

private:
    struct Entry {
        Ref<Seb> Set;
        int32_t Frame, Layer, Key, Dx;
    };

    const int32_t ignoreDepth_;
    std::vector<Entry> entries_;
};

// Of a building that stands on the map, the objects are shown as they are now.
void DrawWithObjects(Graphics& g, const PointF& at, const ModelCore& model, int32_t frame, const VfMap& map,
                     const VfBuilding* building) {
    const ChipStructure* structure = model.Structure();
    if (!structure) ThrowNullReference();
    // The model goes in first and unmirrored, since its frame number already carries the flip.
    LayerStack stack(structure->Setting->IgnoreDepth);
    stack.Add(model.GetSeb(), frame, false, LayerStack::kModel, 0);

    // A model may be mirrored by its frame number or by its structure. Either mirrors the objects,
    // but for a marked frame Draw has already moved `at` by a chip, so only the other case adds
    // the width here.
    const bool marked = Seb::IsFlipFrame(frame), turned = structure->IsFlip(frame);
    for (const Ref<ChipObject>& object :
         building ? building->Objects() : structure->GetFrameSet(frame)->Objects) {
        if (!object->Show) continue;
        const int32_t key = object->Layer == ChipObject::Layers::Back    ? LayerStack::kBack
                            : object->Layer == ChipObject::Layers::Front ? LayerStack::kFront
                                                                         : LayerStack::kModel;
        stack.Add(model.GetObjectSeb(object->Seb), object->Frame, marked || turned, key,
                  turned && !marked ? map.SIZE_W() : 0);
    }
    stack.Draw(g, at.X, at.Y - at.H);
}

// Each part of the frame under its depth, counted from the present one. `draw` gets the numbers of layers.
void DrawParts(Graphics& g, Seb& seb, int32_t frame, const auto& draw) {
    constexpr int32_t kLowestMark = -1000, kLowestDepth = -100;
    const auto parts = seb.GetDepthInfo(frame, 1);
    // A frame of one plain part needs no change of depth, and -1 draws all its layers in one call.
    if (parts.Length() == 1 && parts[0]->isDefaultDepth) return draw(-1);
    for (const auto& part : parts) {
        const float before = g.GetDepth();
        // The mark is not used as a depth itself. At a present depth of 50, a part with the mark
        // is drawn at -50, and one with depth 7 at 57.
        const int32_t depth = part->depth == kLowestMark ? kLowestDepth : part->depth;
        if (!part->isDefaultDepth) g.SetDepth(before + static_cast<float>(depth));
        for (int32_t layer = part->start; layer <= part->GetLast(); layer++)
            draw(layer);
        // Without this the depths of the parts would add up, and the caller's depth would be lost.
        if (!part->isDefaultDepth) g.SetDepth(before);
    }
}

}  // namespace

void ModelCore::Draw(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                     int32_t anchor, const Ref<ModelCore>& ground, bool drawObjects, const VfMapChip* mc,
                     ShadeStyles shadeStyle, bool shadeLeft, bool shadeRight) const {
    const bool mirrored = Seb::IsFlipFrame(frame);
    const Rect cells = Footprint(0, 0, GetSize(frame));
    PointF at = Point(x, y, h);
    // Both shifts are held to the end of the method, and are undone in reverse order, as a stack
    // of matrices needs.
    const pushed::Pop mirrorShift = Shift(g, at, Point(map.SIZE_W(), 0), mirrored);
    const pushed::Pop anchorShift = Shift(g, at, AnchorShift(map, cells, anchor), anchor != 0);
    // The lift must be known before the model is drawn, with or without its objects.
    if (ground) at.H += DrawGround(g, at, *ground, map, cells, mirrored);
    // With objects the chip only tells which building to show; the shading and the parts' depths
    // play no role. Without a building the objects come from the structure.
    if (drawObjects) return DrawWithObjects(g, at, *this, frame, map, mc ? mc->Building().Get() : nullptr);

    const Ref<Seb> seb = GetSeb();
    DrawParts(g, *seb, frame, [&](int32_t layer) {
        if (!mc || !ShadesCorners(shadeStyle)) return seb->Draw(g, at.X, at.Y - at.H, frame, layer);
        DrawShadeChip(g, at.X, at.Y - at.H, *mc, frame, layer, shadeLeft, shadeRight,
                      shadeStyle == ShadeStyles::Point);
    });
}

// Unlike Draw, this anchors the bounds of the picture and not the footprint. With bounds from 10
// to 51, no matrix and x at 100, left gives 90, centre 70 and right 49; the centre rounds half of
// 41 down to 20.
Point ModelCore::GetDrawPosition(Graphics& g, int32_t x, int32_t y, int32_t, int32_t frame, const VfMap& map,
                                 int32_t anchor) const {
    // Without an anchor nothing is taken off below, so the chip's width that Draw adds to a
    // mirrored model is added here.
    if (Seb::IsFlipFrame(frame) && anchor == 0) x += map.SIZE_W();
    const Rect bounds = GetSeb()->GetBRect(frame);
    PointF from = Point(bounds.X, bounds.Y), to = Point(bounds.Right(), bounds.Bottom());
    const Matrix matrix = g.GetMatrix();
    matrix.MapPoints(from.X, from.Y);
    matrix.MapPoints(to.X, to.Y);

    const auto along = [anchor](float low, float high, int32_t atLow, int32_t atMiddle, int32_t atHigh) {
        const int32_t start = ToInt(low), length = ToInt(high - low);
        return anchor & atLow      ? start
               : anchor & atMiddle ? start + length / 2
               : anchor & atHigh   ? start + length
                                   : 0;
    };
    return {x - along(from.X, to.X, Graphics::ANCHOR_LEFT, Graphics::ANCHOR_CENTER, Graphics::ANCHOR_RIGHT),
            y - along(from.Y, to.Y, Graphics::ANCHOR_TOP, Graphics::ANCHOR_MIDDLE, Graphics::ANCHOR_BOTTOM)};
}

}  // namespace tarnwick::velto::framework::map::data
