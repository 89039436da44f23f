/*
 * Keeps one builder for each material, sorted by render queue, and turns their layers into
 * layerMeshes_, the list that is drawn. A paint runs from BeginMesh, which empties the builders
 * and puts the depth back to the far end, through the primitives to EndMesh or EndAlterRender,
 * which rebuild the list for RenderMesh. The entries point into layers that the builders own, so
 * they must not outlive a builder that is dropped. CurrentDepth falls as things come nearer.
 */
#include "base/teskel/graphics/MeshManager.h"

#include <algorithm>

#include "base/Number.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/graphics/Offscreen.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/collections/ArrayUtil.h"
#include "base/teskel/util/diagnostics/Profiler.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

using util::Profiler;

constexpr int32_t kMiddleDepth = MeshManager::DEPTH_MAX / 2;
constexpr int32_t kFewDepthBits = 17;
// A material queue of 3000 in layer 2 sorts at 203000. Layers stay apart as long as the queues of
// all materials lie within a span smaller than this.
constexpr int32_t kQueueOfLayer = 100000;  // between the queues of two depth layers
constexpr int32_t kKeptFrames = 100;       // an empty builder is kept for that long

// On the screen, the whole range of depths lies between 0 and this plane.
constexpr float kFarPlane = -99.9f;

// Under a dialog the empty frames of the builders aren't counted, or the game would lose its builders.
bool IsMainWindowOnTop() {
    const Ref<form::FormBase> top = form::FormManagerBase::Top();
    return top && top->CheckMainWindow();
}

}  // namespace

MeshManager::MeshManager(ui::Graphics& graphics, Offscreen* offscreen, bool dynamic)
    : graphics_(graphics),
      offscreen_(offscreen),
      dynamic_(dynamic),
      isLowDepth_(graphics.GetDepthBits() < kFewDepthBits) {}

MeshManager::~MeshManager() = default;

std::unique_ptr<MeshManager> MeshManager::MakeAnother() const {
    return std::make_unique<MeshManager>(graphics_, offscreen_, dynamic_);
}

MeshBuilder& MeshManager::GetMeshBuilder(const Ref<Material>& material) {
    // The key is a bare pointer. It stays good because the builder holds a reference to the
    // material, so map entry and builder have to go together.
    MeshBuilder*& builder = meshList_[material.Get()];
    if (builder) return *builder;
    const auto place = std::find_if(sortedMeshList_.begin(), sortedMeshList_.end(), [&](const auto& other) {
        return other->GetMaterial()->RenderQueue() >= material->RenderQueue();
    });
    builder = sortedMeshList_.insert(place, std::make_unique<MeshBuilder>(*this, material))->get();
    return *builder;
}

// ---- The order of a paint

void MeshManager::BeginMesh() {
    // On the screen, often nothing was added since the last begin. Then there is nothing to empty, unless
    // some material can't be drawn any more.
    if (!std::exchange(IsEmpty, true) || CheckBrokenMesh()) {
        epoch_++;
        RemoveInvalidMeshes();
        for (const auto& builder : sortedMeshList_)
            builder->Reset();
    }
    meshRecord_ = nullptr;
    CurrentDepthLayer = 0;
    frontDepth_ = CurrentDepth = kFarDepth;
}

void MeshManager::RemoveInvalidMeshes() {
    // These entries point to layers of the builders that are erased next.
    std::erase_if(layerMeshes_, [](const LayerMesh& mesh) { return mesh.material->IsBroken(); });
    std::erase_if(sortedMeshList_, [this](const auto& builder) {
        // The map entry is erased in passing; erase returns 1 for it, which keeps the condition
        // true.
        return builder->GetMaterial()->IsBroken() && meshList_.erase(builder->GetMaterial().Get());
    });
}

void MeshManager::EndMesh() {
    AlterStaticMesh = false;
    // A paint that added nothing at all leaves the builders' counts of empty frames as they were.
    if (IsEmpty) return layerMeshes_.clear();
    if (IsMainWindowOnTop()) CountEmptyFrames();
    UpdateLayerMeshes(false);
}

void MeshManager::CountEmptyFrames() {
    const size_t before = sortedMeshList_.size();
    std::erase_if(sortedMeshList_, [this](const auto& builder) {
        builder->emptyFrames = builder->GetTriangleCount() > 0 ? 0 : builder->emptyFrames + 1;
        return builder->emptyFrames >= kKeptFrames && meshList_.erase(builder->GetMaterial().Get());
    });
    if (sortedMeshList_.size() != before) epoch_++;
}

void MeshManager::EndAlterRender() {
    AlterStaticMesh = false;
    UpdateLayerMeshes(true);
}

void MeshManager::UpdateLayerMeshes(bool changedOnly) {
    layerMeshes_.clear();
    bool manyLayers = false;
    for (const auto& builder : sortedMeshList_) {
        for (const auto& layer : builder->GetLayers()) {
            for (const auto& group : layer->groups) {
                // Unchanged groups keep their mesh as it is, but their layer still enters the list
                // below.
                if (changedOnly && !group->change) continue;
                group->RemoveRanges();
                group->mesh.Changed();
            }
            if (layer->GetIndexCount() == 0) continue;
            const Ref<Material>& material = builder->GetMaterial();
            layerMeshes_.push_back(
                {material, layer.get(), material->RenderQueue() + layer->layer * kQueueOfLayer});
            manyLayers |= layer->layer != layerMeshes_[0].layer->layer;
        }
    }
    // The builders are sorted by queue already, so with a single layer number the list is in
    // order, and equal queues keep the order of the builders.
    if (manyLayers) QuickSort(layerMeshes_, 0, static_cast<int32_t>(layerMeshes_.size()) - 1);
}

void MeshManager::ClearChanges() {
    for (const auto& builder : sortedMeshList_)
        for (const auto& layer : builder->GetLayers())
            for (const auto& group : layer->groups)
                group->change = false;
}

void MeshManager::RenderMesh(const host::Matrix& matrix) {
    const Profiler::Controller sample(Profiler::BeginSample(u"RenderMesh"));
    host::Matrix space = matrix;
    if (!offscreen_) {
        // On the screen the caller's matrix is not used. Depths are multiplied by -99.9 / 1500000,
        // so 750000 lands at -49.95.
        space = {};
        space.values[10] = kFarPlane / DEPTH_MAX;
    }
    const MeshBuilder::Layer* last = nullptr;
    for (const LayerMesh& mesh : layerMeshes_) {
        if (last && last->layer != mesh.layer->layer) graphics_.GLClear(true, false, false, -1);
        last = mesh.layer;
        mesh.material->NotAccessFrame = 0;
        if (!mesh.material->SetPass()) continue;
        for (const auto& group : mesh.layer->groups) {
            if (group->mesh.indices.empty()) continue;
            host::Drawing::Current().Draw(group->mesh, space);
            mesh.material->LogDrawCall();
        }
    }
}

bool MeshManager::CheckBrokenMesh() const {
    return std::any_of(sortedMeshList_.begin(), sortedMeshList_.end(),
                       [](const auto& builder) { return builder->GetMaterial()->IsBroken(); });
}

void MeshManager::Clear() {
    epoch_++;
    layerMeshes_.clear();
    meshList_.clear();
    sortedMeshList_.clear();
}

// ---- Depth

// Everything is moved closer together, because some devices can only tell a few depths apart.
bool MeshManager::IsScaledDepth() const {
    return isLowDepth_ && (!offscreen_ || offscreen_->useLowDepthScaling_);
}

void MeshManager::SetDepth(int32_t depth, bool back) {
    if (back) depth += GetDepthBack();
    if (IsScaledDepth()) depth = ToInt(Offscreen::GetLowDepthScaling() * static_cast<float>(depth));
    // The nearest depth so far is kept before the jump, which may lead farther away, so that
    // SetDepthFront can return to it.
    frontDepth_ = std::min(frontDepth_, CurrentDepth);
    // Unscaled, a depth of 1000 becomes 749000. Counted from the back, 1024 becomes -748976 and
    // then 1498976, the depth at which a paint begins.
    CurrentDepth = static_cast<float>(kMiddleDepth - depth);
}

int32_t MeshManager::GetDepthBack() const {
    if (!IsScaledDepth()) return -kMiddleDepth;
    // Divided here because SetDepth multiplies the sum by the same factor, which keeps the far end
    // at about 1500000.
    return ToInt(static_cast<float>(-kMiddleDepth) / Offscreen::GetLowDepthScaling());
}

void MeshManager::SetDepthFront() {
    CurrentDepth = std::min(CurrentDepth, frontDepth_);
}

// ---- Sorting. Where queues are equal, the steps of the sort decide what lies on top.
void MeshManager::QuickSort(std::vector<LayerMesh>& list, int32_t i, int32_t j) {
    util::ArrayUtil::QuickSort(list, i, j - i + 1, [](const LayerMesh& a, const LayerMesh& b) {
        // The difference is taken in 64 bits: queues of 2,000,000,000 and -2,000,000,000 lie
        // 4,000,000,000 apart, which 32 bits can't hold.
        return int64_t{a.queue} - b.queue;
    });
}

}  // namespace tarnwick::velto::teskel::graphics
