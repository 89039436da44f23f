// Batches of edits, the recomputation that follows them, and the models that join their neighbours.
#include <algorithm>

#include "base/Finally.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/map/CellArea.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/MergeChipSet.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {

// Batches nest. Only the outermost one resets the area, so an inner batch adds to what has been
// gathered.
void VfMap::BeginUpdate() {
    constexpr int32_t kSuspiciousDepth = 10;
    if (beginUpdateCount_ <= 0) {
        updateArea_ = Rect();
        isUpdating_ = true;
    }
    // Only logs; the batch goes on as usual.
    if (++beginUpdateCount_ >= kSuspiciousDepth) {
        teskel::util::Log::Info(u"BeginUpdate と EndUpdate の呼び出し回数が一致していません");
    }
}

// An inner call just counts down. The outermost one runs the recomputation, and `closed` resets
// the state even if a hook throws.
void VfMap::EndUpdate() {
    if (beginUpdateCount_ > 1) {
        beginUpdateCount_--;
        return;
    }
    const Finally closed([&] {
        beginUpdateCount_ = 0;
        isUpdating_ = false;
    });
    // The count is still 1 here, so a batch opened by this hook is an inner one, and its area is
    // included below.
    OnEdited();
    beginUpdateCount_ = 0;  // the other hooks may open batches of their own
    // Passes a copy, because a batch opened during MapChanged resets updateArea_ while `area` is
    // still in use.
    MapChanged(Rect(updateArea_));
}

void VfMap::AddUpdateArea(const Rect& area) {
    updateArea_ = Joined(updateArea_, area);
}

// Routes are right at once, since a batch may look for its way in the middle.
void VfMap::ReportChange(const Rect& area) {
    UpdateRouteCostAround(area);
    // Within a batch the area is only noted. Otherwise the change becomes a batch of its own, with
    // the whole recomputation at once.
    if (isUpdating_) return AddUpdateArea(area);
    BeginUpdate();
    AddUpdateArea(area);
    EndUpdate();
}

void VfMap::ReportMove(const Rect& from, const Rect& to) {
    // The first report may run the recomputation at once, and its hooks may look for a way. So the
    // costs at the destination have to be right before it.
    UpdateRouteCostAround(to);
    ReportChange(from);
    ReportChange(to);
}

void VfMap::MapChanged(const Rect& area) {
    // Makes ReportChange calls from the steps below note their area instead of starting another
    // recomputation.
    isUpdating_ = true;
    mapChangeInfo_ = New<MapChangeInfo>(MapChangeInfo{area, updateBuildModels_, updateDestructModels_});
    const Finally done([&] {
        updateBuildModels_.clear();
        updateDestructModels_.clear();
        mapChangeInfo_ = nullptr;
        isUpdating_ = false;
    });
    UpdateModelTable();
    ResetMapchipBorder(area);
    DrainInfluence();
    ClearRenderChips();
    UpdateFloorHeight(area);
    OnMapChanged(area);
    UpdateDepthMap(area);
    // One cell wider than the change, as the neighbours' frames depend on it as well.
    MergeCells(Grown(area, 1));
    RefreshWorld();
}

void VfMap::DrainInfluence() {
    while (!influenceBuildings_.empty()) {
        const Ref<VfBuilding> building = influenceBuildings_.front();
        // Taken off before the update, so that buildings which this adds to the list are handled
        // in the same loop. The reference keeps the building alive meanwhile.
        influenceBuildings_.erase(influenceBuildings_.begin());
        building->UpdateAroundInfluence();
    }
}

Rect VfMap::GetAroundRect(const data::ModelCore& model, int32_t frame, int32_t xi, int32_t yi,
                          int32_t range) const {
    return Overlap(Grown(Footprint(xi, yi, model.GetSize(frame)), range), Bounds());
}

// ---- Merging

void VfMap::MergeCells(const Rect& area) {
    const Rect cells = Overlap(area, Bounds());
    for (const auto [x, y] : CellsOf(cells))
        GetMapchip(x, y).Merge();
    OnMerged(cells);
}

void VfMap::MergeAround(int32_t xi, int32_t yi) {
    // The middle goes first, so that neighbours which come before it in the loop see its new
    // state. It is merged again with them.
    GetMapchip(xi, yi).Merge();
    MergeCells(Grown({xi, yi, 1, 1}, 1));
}

void VfMap::Refit(const Rect& area) {
    ResetMapchipBorder(area);
    UpdateFloorHeight(area);
    UpdateRouteCostAround(area);
}

// Tries the merge on nine chips of its own, without touching the map's cells. The middle entry of
// aroundModelId is ignored.
int32_t VfMap::GetMerge(int32_t modelId, const std::array<std::array<int32_t, 3>, 3>& aroundModelId) {
    // Keeps the chips alive, since `around` has only plain pointers.
    std::vector<Ref<VfMapChip>> chips;
    data::MergeChipSet::Around around;
    for (const auto [x, y] : CellsOf({0, 0, 3, 3})) {
        VfMapChip& chip = *chips.emplace_back(MakeChip());
        chip.Init(*this, 0, x, y);
        chip.SetModelId(x == 1 && y == 1 ? modelId : aroundModelId[y][x], 0);
        // The input is indexed by row first, `around` by column first.
        around[x][y] = &chip;
    }
    // All sets are tried for a frame without space before any frame with space is accepted.
    for (const bool space : {false, true}) {
        for (const auto& set : Folder().MergeSets) {
            int32_t model, frame;
            if (!set->Merge(*this, *around[1][1], 0, around, model, frame)) continue;
            if (Folder().Core(model)->CheckSpace(frame) == space) return frame;
        }
    }
    return -1;
}

bool VfMap::OnMapChipMergeVerification(const data::MergeChipSet& data, int32_t modelId, MergeVerifyType type,
                                       const VfMapChip& mc, int32_t layer) const {
    // Layer -1 stands for the chip's building, which must exist then.
    const int32_t present = layer == -1 ? mc.Building()->ModelId() : mc.Item(layer).ModelId();
    // Decides which target fits: with a lone piece it must already be of this model, without one
    // it must be empty.
    const bool hasLonePiece = data.frames_[0] != -1;
    if (type == MergeVerifyType::Target)
        return present == -1 ? !hasLonePiece : present == modelId && hasLonePiece;
    return type == MergeVerifyType::Around && present != -1 &&
           (present == modelId || std::ranges::count(data.modelIds_, present) > 0);
}

}  // namespace tarnwick::velto::framework::map
