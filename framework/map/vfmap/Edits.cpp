// Building, moving and demolishing. Each operation reports the cells that it has touched, and Changes.cpp
// works out what follows.
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"
#include "framework/ui/VfCommonControl.h"
#include "framework/util/VfUtil.h"

namespace tarnwick::velto::framework::map {
namespace {

using data::ModelCore;

constexpr int32_t kInfluenceRange = 2;

Rect CellOf(const VfMapChip& chip) {
    return {chip.Xi(), chip.Yi(), 1, 1};
}

// Each choice is a frame followed by its weight.
int32_t TotalWeight(const ModelCore& model) {
    int32_t total = 0;
    for (const Array<int32_t>& choice : model.random_)
        total += choice[1];
    return total;
}

// One of the model's weighted frames. This always uses one random number of the game, even if there is only
// one frame.
std::optional<int32_t> PickFrame(const ModelCore& model) {
    // With weights 3 and 1, a draw of 0 to 2 gives the first frame and 3 the second. If the
    // weights add up to 0, there is no frame to return.
    int32_t rest = util::VfUtil::Random(TotalWeight(model));
    for (const Array<int32_t>& choice : model.random_) {
        rest -= choice[1];
        if (rest < 0) return choice[0];
    }
    return std::nullopt;
}

// Fails before anything is changed. A large model in a frame that its sprite set lacks would otherwise fail
// in every recomputation from now on, and in the set-up of every save.
void CheckPlace(const VfMap& map, const ModelCore& model, int32_t frame, int32_t xi, int32_t yi) {
    const Rect area = Footprint(xi, yi, model.GetSize(frame));
    if (Overlap(area, map.Bounds()) != area)
        throw IndexOutOfRangeException(area.ToString() + u" reaches beyond the map");
    // Called only for the exception it throws; the result isn't needed.
    if (area.Width * area.Height > 1) model.GetRenderDepth(map, frame, false);
}

// A building over the chip stays where it is.
void StripLayers(VfMapChip& chip) {
    while (chip.Length() > 0) {
        if (chip.Building()) {
            chip.PopLayer();
        } else {
            chip.DestructEnd(true);
        }
    }
}

}  // namespace

// ---- Building

VfMapChip& VfMap::Build(int32_t buildId, int32_t xi, int32_t yi, bool skip) {
    const Ref<ModelCore>& model = Folder().Core(buildId);
    int32_t frame = model ? model->frame_ : 0;
    // While the map is loading, this draw stands. Otherwise the other Build draws again and its
    // frame replaces this one, so a weighted model uses two random numbers on this path. Leaving
    // one out would change all later draws.
    if (model && TotalWeight(*model) >= 1) frame = PickFrame(*model).value_or(frame);
    return Build(buildId, xi, yi, frame, skip);
}

VfMapChip& VfMap::Build(int32_t buildId, int32_t xi, int32_t yi, int32_t frame, bool skip) {
    const ModelCore& model = *At(Folder().Cores, buildId);
    VfMapChip& chip = GetMapchip(xi, yi);
    // A weighted model takes only the flip marker from the requested frame: a flipped 2 with 5
    // drawn becomes a flipped 5. During loading the frame is kept as given.
    if (!isLoading_ && model.random_.Length() > 0) {
        const int32_t flipMarker = frame - teskel::ui::Seb::GetRemoveFlipFrame(frame);
        if (const auto drawn = PickFrame(model)) frame = flipMarker + *drawn;
    }
    if (model.Check(data::ModelFlags::Building)) {
        PlaceBuilding(model, frame, xi, yi, skip);
    } else {
        PlaceLayer(model, frame, chip);
    }
    if (isLoaded_) {
        // Noted before the report, since outside a batch that runs MapChanged at once, which hands
        // the list on and then clears it.
        updateBuildModels_.push_back(buildId);
        ReportChange(Footprint(xi, yi, model.GetSize(frame)));
    }
    return chip;
}

void VfMap::PlaceBuilding(const ModelCore& model, int32_t frame, int32_t xi, int32_t yi, bool skip) {
    CheckPlace(*this, model, frame, xi, yi);
    const Rect area = Footprint(xi, yi, model.GetSize(frame));
    const Ref<VfBuilding> building = MakeBuilding();
    building->Init(this, xi, yi);
    building->SetModelId(model.Id(), frame);
    // Old buildings go before the new one occupies the cells, or it would be found there and
    // demolished with them.
    ClearBuildings(area, nullptr);
    building->Occupy();
    buildings_.push_back(building);
    building->StartWorking(VfBuilding::WorkingModes::Build, model.buildTime_, model.isBuildRealtime_);
    building->Announce(ui::VfCommonControl::EVT_BUILD_START);
    // Without a building time the work is completed at once. Otherwise the site is merged with its
    // surroundings here; during loading, Load merges every chip later.
    if (model.buildTime_ < 1 || skip) {
        building->CompleteWorking();
    } else if (isLoaded_) {
        MergeAround(xi, yi);
    }
    if (isLoaded_) building->InfluenceAround(kInfluenceRange);
}

void VfMap::PlaceLayer(const ModelCore& model, int32_t frame, VfMapChip& chip) {
    // A frame with space goes on top of the layers that are there.
    if (model.CheckSpace(frame)) {
        chip.PushLayer(model.Id(), frame);
    } else {
        chip.SetModelId(model.Id(), frame);
    }
    chip.BuildEnd(true);
    if (isLoaded_) chip.InfluenceAround(kInfluenceRange);
}

void VfMap::ClearBuildings(const Rect& area, const VfBuilding* except) {
    for (const auto [x, y] : CellsOf(area)) {
        VfMapChip& chip = GetMapchip(x, y);
        // Each cell is asked only at its turn, as demolishing one building may have freed several
        // cells of the area. With `except` null, no building is spared.
        if (chip.Building() && chip.Building().Get() != except) Destruct(chip);
    }
}

void VfMap::FillBareCell(VfMapChip& chip) {
    // Leaves the cell alone if it has a layer, and also if the map has no default ground for it.
    if (chip.Length() > 0) return;
    const int32_t ground = GetDefaultGround(chip.Xi(), chip.Yi());
    if (ground != -1) BuildAtOnce(ground, chip.Xi(), chip.Yi());
}

// ---- Moving

VfMapChip& VfMap::Replace(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi, int32_t frame) {
    VfMapChip& source = GetMapchip(fromXi, fromYi);
    // Read now, because the chip no longer has this model once it is demolished below.
    const int32_t modelId = source.ModelId();
    if (frame == -1) frame = source.Frame();
    // Comes before the first change, so a move that isn't possible leaves the map as it was.
    CheckPlace(*this, *source.Core(), frame, toXi, toYi);

    updateDestructModels_.push_back(modelId);
    updateBuildModels_.push_back(modelId);
    // A building moves as the same object. A layer is demolished and built anew at the
    // destination.
    if (const Ref<VfBuilding> building = source.Building()) {
        MoveBuilding(*building, toXi, toYi, frame);
    } else {
        Destruct(source);
        BuildAtOnce(modelId, toXi, toYi, frame);
    }
    return GetMapchip(toXi, toYi);
}

void VfMap::MoveBuilding(VfBuilding& building, int32_t toXi, int32_t toYi, int32_t frame) {
    // Taken before the move, after which the building only knows its new place.
    const Rect before = building.GetFootprint();
    // The old and new places may overlap, so the building itself has to be spared.
    ClearBuildings(Footprint(toXi, toYi, building.Core()->GetSize(frame)), &building);
    building.Replace(toXi, toYi, frame);
    // Goes backwards from the bottom right: with x 4 and width 2, Right() is 6 and the columns are
    // 5, then 4.
    for (const auto [left, up] : CellsOf({1, 1, before.Width, before.Height})) {
        VfMapChip& chip = GetMapchip(before.Right() - left, before.Bottom() - up);
        chip.InfluenceAround(kInfluenceRange);
        FillBareCell(chip);
    }
    building.InfluenceAround(kInfluenceRange);
    ReportMove(before, building.GetFootprint());
}

VfMapChip& VfMap::ReplaceAll(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi) {
    VfMapChip& source = GetMapchip(fromXi, fromYi);
    VfMapChip& target = GetMapchip(toXi, toYi);
    // Stripping the target would otherwise destroy the very layers that are to be copied.
    if (&source == &target) return target;
    const Ref<VfBuilding> moving = source.IsSubstantialBuilding() ? source.Building() : nullptr;
    if (moving) CheckPlace(*this, *moving->Core(), moving->Frame(), toXi, toYi);

    updateDestructModels_.push_back(source.ModelId());
    updateBuildModels_.push_back(source.ModelId());
    ClearBuildings(CellOf(target), moving.Get());
    StripLayers(target);
    // Item 0 is the top layer, so pushing starts from the bottom: of A over B, B goes first and A
    // ends on top again.
    for (int32_t i = source.Length() - 1; i >= 0; i--)
        target.PushLayer(source.Item(i).ModelId(), source.Item(i).Frame());
    // The source still has its layers here, so MoveBuilding sees no bare cell there and builds no
    // ground under them.
    if (moving) Replace(fromXi, fromYi, toXi, toYi, -1);
    StripLayers(source);
    FillBareCell(source);

    // If a building has moved along, the surroundings know of the move already, but the source has lost its
    // layers only now.
    source.InfluenceAround(kInfluenceRange);
    if (moving) {
        ReportChange(CellOf(source));
    } else {
        target.InfluenceAround(kInfluenceRange);
        ReportMove(CellOf(source), CellOf(target));
    }
    return target;
}

// ---- Demolishing

void VfMap::Destruct(VfMapChip& chip) {
    // Model, building and area are read first, because the chip loses them when the demolition
    // ends.
    const int32_t modelId = chip.Core()->Id();
    const Ref<VfBuilding> building = chip.Building();
    const Rect area = building ? building->GetFootprint() : CellOf(chip);
    if (building) {
        building->DestructEnd();
        building->InfluenceAround(kInfluenceRange);
    } else {
        chip.DestructEnd(true);
        FillBareCell(chip);
        chip.InfluenceAround(kInfluenceRange);
    }
    // Has to precede the report, which may pass on and clear the list at once.
    updateDestructModels_.push_back(modelId);
    ReportChange(area);
}

}  // namespace tarnwick::velto::framework::map
