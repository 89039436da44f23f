// The map's two passes: its chips as lists of what can be seen, each entry handed to a hook of the subclass.
#include <utility>

#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/diagnostics/Profiler.h"
#include "framework/map/Door.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/draw/Scopes.h"
#include "framework/ui/Debug.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::ModelFlags;
using teskel::util::Profiler;

constexpr float kLevelDepth = 0.1f;  // each level of a chip lies so much behind the one above it

// For hooks that follow a pass however it ends, and may fail themselves.
void RunThen(const auto& first, const auto& then) {
    // The second step runs in the open, not in a destructor, where an exception of its own would
    // end the program. If both steps throw, the caller sees the exception of the second.
    try {
        first();
    } catch (const std::exception&) {
        then();
        throw;
    }
    then();
}

String Pair(int32_t x, int32_t y) {
    return String::Of(x) + u"," + String::Of(y);
}

String Describe(const Door& door) {
    const Point from(door.p1_), to(door.p2_);
    const String line = u"(" + Pair(from.X, from.Y) + u") - (" + Pair(to.X, to.Y) + u")";
    if (!door.build_) return line;
    const VfMapChip& anchor = door.build_->Mapchip();
    return line + u" / " + door.build_->Core()->Name() + u" [" + Pair(anchor.Xi(), anchor.Yi()) + u"](" +
           Pair(anchor.X(), anchor.Y()) + u")";
}

void Show(Graphics& g, const Door& door) {
    constexpr float kBeforeBuilding = 10;
    // A door without a building sets no depth and is drawn under whichever was set last.
    if (door.build_) g.SetDepth(door.build_->Mapchip().GetDepth(DepthLayer::Top) + kBeforeBuilding);
    const auto& [a, b, c, d] = door.area_;
    g.SetColor(255, 255, 0, 128);
    // Two triangles that share the diagonal from a to c, so the four corners must go round the
    // area in order.
    g.FillTriangle(a.X, a.Y, b.X, b.Y, c.X, c.Y);
    g.FillTriangle(a.X, a.Y, c.X, c.Y, d.X, d.Y);
    g.SetColor(Graphics::RED);
    g.DrawLine(door.p1_.X, door.p1_.Y, door.p2_.X, door.p2_.Y, 1);
}

}  // namespace

// ---- The lists

void VfMap::ClearRenderChips() {
    // Both lists go together, since RenderMapchips fills them anew only when both are empty.
    staticRenderChips_.clear();
    dynamicRenderChips_.clear();
}

// Chip and model are kept as bare pointers, so the lists must be cleared before either goes away.
// The heights are narrowed to 16 bits.
void VfMap::AddRenderChip(bool isStatic, VfMapChip& chip, IChipModel& model, int32_t frame,
                          int32_t groundHeight, int32_t floorHeight, const Ref<VfBuilding>& building,
                          float depthOffset) {
    (isStatic ? staticRenderChips_ : dynamicRenderChips_)
        .push_back({&chip, &model, frame, static_cast<int16_t>(groundHeight),
                    static_cast<int16_t>(floorHeight), building, depthOffset});
}

// Works from the top of the chip down. With a floor height of 30 and a building height of 20, the
// building spans 10 to 30 at depth offset -0.1, and the layers seen beneath it start at 10 with
// -0.2.
void VfMap::ListChip(VfMapChip& chip) {
    const int32_t top = chip.GetFloorHeight();
    const Ref<VfBuilding>& building = chip.Building();
    if (!building) return ListLayers(chip, top, -kLevelDepth);

    const int32_t ground = top - chip.BuildingHeight();
    const bool isSite = building->IsConstructing();
    if (chip.IsSubstantialBuilding()) {
        const auto add = [&](bool isStatic) {
            AddRenderChip(isStatic, chip, building->Core()->ChipModel(), building->Frame(), ground, top,
                          building, -kLevelDepth);
        };
        // A construction site is listed as dynamic alone. A finished building may be in both
        // lists, one entry for each pass.
        if (!isSite && !building->Check(ModelFlags::NonStatics)) add(true);
        if (isSite || building->IsDynamicRender()) add(false);
    }
    // On a site the layers start at the full floor height and on the first level, as if no
    // building stood there. The two conditions exclude each other, so the layers are listed once
    // at most.
    if (isSite && building->Check(ModelFlags::ShowConstructGround)) ListLayers(chip, top, -kLevelDepth);
    if (!isSite && building->IsSpace()) ListLayers(chip, ground, -2 * kLevelDepth);
}

// Each layer's ground is the top of the next. From a top of 30, layers 5 and 10 high span 25 to 30
// and 15 to 25, the second 0.1 further back.
void VfMap::ListLayers(VfMapChip& chip, int32_t top, float depthOffset) {
    for (const Layer& layer : chip.VisibleLayers()) {
        const int32_t ground = top - chip.HeightOf(layer);
        for (const bool isStatic : {true, false}) {
            // A layer without a core, or one kept out of a list by its flag, still uses up its
            // height and level, so those below it keep their places.
            if (!layer.Core() || layer.Check(isStatic ? ModelFlags::NonStatics : ModelFlags::NonDynamics))
                continue;
            AddRenderChip(isStatic, chip, layer.Core()->ChipModel(), layer.Frame(), ground, top, nullptr,
                          depthOffset);
        }
        top = ground;
        depthOffset -= kLevelDepth;
    }
}

// ---- The passes

void VfMap::RenderMapchips(Graphics& g, bool statics) {
    // One walk over the cells fills both lists, so whichever pass comes first does the work for
    // the other.
    if (staticRenderChips_.empty() && dynamicRenderChips_.empty()) {
        for (VfMapChip* chip : cells_)
            ListChip(*chip);
    }
    const Profiler::Controller sample(
        Profiler::Enabled() &&
        Profiler::BeginSample(statics ? String(u"OnStaticRenderMapChip") : u"OnDynamicRenderMapChip"));
    const auto hook = statics ? &VfMap::OnStaticRenderMapChip : &VfMap::OnDynamicRenderMapChip;
    const std::vector<RenderChip>& list = statics ? staticRenderChips_ : dynamicRenderChips_;
    // A hook that edits the map empties the list.
    for (size_t i = 0; i < list.size(); i++) {
        // A copy, because clearing the list destroys the entry while the hook still uses it; the
        // copy also holds on to the building. A building's frame is read afresh below, since it
        // may have changed after the listing.
        const RenderChip entry = list[i];
        g.SetDepthOffset(entry.DepthOffset);
        (this->*hook)(g, *entry.Chip, *entry.Model, entry.Building ? entry.Building->Frame() : entry.Frame,
                      entry.GroundHeight, entry.FloorHeight, entry.Building.Get());
    }
}

void VfMap::RenderPass(Graphics& g, bool statics) {
    // Each entry sets its own offset. The guard restores the former one when the pass ends or
    // throws, and so before the post hook runs.
    g.PushDepthOffset();
    const pushed::Pop offset(g, &Graphics::PopDepthOffset);
    RenderMapchips(g, statics);
}

void VfMap::OnStaticRender(Graphics& g) {
    // Outside RunThen: if this hook throws, neither the pass nor the post hook runs.
    OnPreStaticRender(g);
    RunThen([&] { RenderPass(g, true); }, [&] { OnPostStaticRender(g); });
}

void VfMap::OnDynamicRender(Graphics& g) {
    OnPreDynamicRender(g);
    RunThen([&] { RenderPass(g, false); },
            [&] {
                OnPostDynamicRender(g);
                // Comes after the post hook, so the doors are drawn last, and also when the pass
                // itself has failed.
                if (ui::Debug::Door) ShowDoors(g);
            });
}

void VfMap::ShowDoors(Graphics& g) {
    // The request is used up by reading it, so the list is logged once for each time it is set,
    // not in every frame.
    if (std::exchange(logDoor_, false)) {
        String text = u"door:" + String::Of(GetDoorsNum()) + u"\n";
        for (int32_t i = 0; i < GetDoorsNum(); i++)
            text = text + u"[" + String::Of(i) + u"] " + Describe(*At(doors_, i)) + u"\n";
        teskel::util::Log::Info(text);
    }
    for (const Ref<Door>& door : doors_)
        Show(g, *door);
}

}  // namespace tarnwick::velto::framework::map
