// The moving parts of a building, and other sprites that stand on it: all are cut as its model is.
#include <algorithm>
#include <utility>

#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfBuildingExtension.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/draw/Scopes.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::ModelCore;
using teskel::ui::Seb;

// Until the end of the block, sprites are mirrored on turned frames too.
[[nodiscard]] auto DrawAsObjects() {
    // The earlier value is restored, not simply false, so blocks can nest: a RenderSeb2 called
    // from a hook within RenderObjects leaves the switch on for the objects that follow. The
    // result must be kept in a named variable, or the switch falls back at once.
    return Finally(
        [before = std::exchange(ModelCore::RenderObject, true)] { ModelCore::RenderObject = before; });
}

// A building without a structure counts as not mirrored.
bool IsMirrored(const VfBuilding& building) {
    const data::ChipStructure* structure = building.Core()->Structure();
    return structure && structure->IsFlip(building.Frame());
}

}  // namespace

void VfBuilding::RenderObjects(Graphics& g, int32_t h, int32_t frame) {
    {
        // The inner block ends before the extension is drawn, so the extension renders with the
        // switch back at its earlier value.
        const auto asObjects = DrawAsObjects();
        // By number, since a hook may give the building other objects.
        for (size_t i = 0; i < objects_.size(); i++) {
            if (objects_[i]->Show) RenderObject(g, h, objects_[i]);
        }
    }
    VfMapChip& anchor = Mapchip();
    // The local reference keeps the extension alive even if its own Render makes the building drop
    // it.
    if (const auto extension = extension_) extension->Render(g, anchor, {anchor.X(), anchor.Y(), h}, frame);
}

// The object is taken by value, so it outlives a hook that replaces the list it came from. Without
// a sprite set nothing is drawn and no hook is called.
void VfBuilding::RenderObject(Graphics& g, int32_t h, Ref<data::ChipObject> object) {
    const Ref<Seb> seb = core_->GetObjectSeb(object->Seb);
    if (!seb) return;
    const int32_t frame = object->PlayFrame();
    RenderObjectData data{
        this, h, seb, frame, object->GetDepthLayer(), object->GetDepthOffset(), object->Offset, object};

    const auto faded = pushed::Opacity(g, object->Alpha, object->Alpha != 255);

    const Point pos = Point(Mapchip().X(), Mapchip().Y(), h) + object->Offset;
    // A hook that returns false stops both the normal drawing and the call to the extension. It is
    // handed the data too, with all that Render needs. The offset in pos is not mirrored; that is
    // left to RenderSeb.
    if (!OnRenderObject(g, pos, *seb, frame, data)) return;
    data.Render(g);
    if (const auto extension = extension_) extension->OnRenderObject(g, object->Id, pos, *seb, frame);
}

void VfBuilding::RenderObjectData::Render(Graphics& g) const {
    if (Object->KeepFlip)
        return Building->RenderSebKeepFlip(g, H, *Seb, Frame, DepthLayer, DepthOffset, Offset);
    Building->RenderSeb(g, H, *Seb, Frame, DepthLayer, DepthOffset, Offset);
}

// Two frames are at work: frame_ decides how the picture is cut, frame is the picture taken from
// seb. On a mirrored building the offset changes sides, so an X of 12 is drawn 12 to the left of
// the anchor. Offset.H raises the height and leaves y alone.
void VfBuilding::RenderSeb(Graphics& g, int32_t h, Seb& seb, int32_t frame, DepthLayer depthLayer,
                           float depthOffset, const Point& offset) const {
    const VfMapChip& anchor = Mapchip();
    core_->RenderSeb(g, anchor.X() + (IsMirrored(*this) ? -offset.X : offset.X), anchor.Y() + offset.Y,
                     h + offset.H, frame_, seb, frame, Map(), depthLayer, depthOffset);
}

void VfBuilding::RenderSebKeepFlip(Graphics& g, int32_t h, Seb& seb, int32_t frame, DepthLayer depthLayer,
                                   float depthOffset, const Point& offset) const {
    if (!IsMirrored(*this)) return RenderSeb(g, h, seb, frame, depthLayer, depthOffset, offset);
    // The flip is a state of the sprite set itself, so it must be taken back even if drawing
    // throws. It ends as false whatever it was before; callers must not count on a flip they set
    // themselves.
    seb.SetFlip(true);
    const Finally unflip([&] { seb.SetFlip(false); });
    RenderSeb(g, h, seb, frame, depthLayer, depthOffset, offset);
}

// The point is used as given: no offset is added, so there is none to mirror, and the depth offset
// is 0.
void VfBuilding::RenderSeb(Graphics& g, int32_t x, int32_t y, int32_t h, Seb& seb, int32_t frame,
                           DepthLayer depthLayer) const {
    core_->RenderSeb(g, x, y, h, frame_, seb, frame, Map(), depthLayer, 0);
}

// Like RenderSeb, but with the switch for chip objects on while it draws.
void VfBuilding::RenderSeb2(Graphics& g, int32_t h, Seb& seb, int32_t frame, DepthLayer depthLayer,
                            float depthOffset, const Point& offset) const {
    const auto asObjects = DrawAsObjects();
    RenderSeb(g, h, seb, frame, depthLayer, depthOffset, offset);
}

void VfBuilding::RenderSeb2(Graphics& g, int32_t x, int32_t y, int32_t h, Seb& seb, int32_t frame,
                            DepthLayer depthLayer) const {
    const auto asObjects = DrawAsObjects();
    RenderSeb(g, x, y, h, seb, frame, depthLayer);
}

bool VfBuilding::IsSeenAt(const Point& point) const {
    const auto hasPixel = [&](const Ref<Seb>& pictures, int32_t frame, const Point& offset) {
        // The picture of a flipped frame is tested one cell width further right, so the point is
        // moved back by SIZE_W.
        const int32_t mirrorShift = Seb::IsFlipFrame(frame) ? Map().SIZE_W() : 0;
        return pictures &&
               pictures->HasPixel(frame, point - offset - Point(Mapchip().X() + mirrorShift, Mapchip().Y()));
    };
    const bool mirrored = IsMirrored(*this);
    // Stops at the first hit: the model, then the extension, then the objects that are shown. A
    // missing sprite set counts as no hit.
    return hasPixel(core_->GetSeb(), frame_, {}) || (extension_ && extension_->IsSeenAt(point)) ||
           std::ranges::any_of(objects_, [&](const Ref<data::ChipObject>& object) {
               const Point& offset = object->Offset;
               // Must place the object as drawing does. On the screen height goes upwards, so it
               // is taken from y: an offset of X 12, Y 4, H 10 on a mirrored building becomes
               // (-12, -6).
               return object->Show && hasPixel(core_->GetObjectSeb(object->Seb),
                                               Seb::GetFlipFrame(object->PlayFrame(), mirrored),
                                               {mirrored ? -offset.X : offset.X, offset.Y - offset.H});
           });
}

}  // namespace tarnwick::velto::framework::map
