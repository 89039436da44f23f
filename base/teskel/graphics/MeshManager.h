// One layer of drawing of a context: a mesh builder for each material, the depth that the next primitive
// gets, and the order in which everything is drawn. Dynamic layers are filled anew for every paint; static
// ones stay and are changed in place.
#pragma once

#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/teskel/graphics/MeshBuilder.h"

namespace tarnwick::velto::teskel::graphics {

class Offscreen;

class MeshManager {
public:
    // Without an offscreen target the layer is drawn on the screen.
    MeshManager(ui::Graphics& graphics, Offscreen* offscreen, bool dynamic);
    MeshManager(const MeshManager& other) = delete;
    MeshManager& operator=(const MeshManager&) = delete;
    ~MeshManager();
    std::unique_ptr<MeshManager> MakeAnother() const;  // empty, for the same target

    MeshBuilder& GetMeshBuilder(const Ref<Material>& material);
    // Changes whenever builders may have gone.
    int32_t GetEpoch() const { return epoch_; }

    // ---- The order of a paint: begin, primitives, end, render
    void BeginMesh();
    void EndMesh();
    void EndAlterRender();  // in place of the end, when only parts of a static layer were drawn anew
    void ClearChanges();
    void RenderMesh(const host::Matrix& matrix);

    // Some material can't be drawn any more: the layer must be painted again.
    bool CheckBrokenMesh() const;
    void Clear();

    bool IsDynamic() const { return dynamic_; }
    bool IsLowDepth() const { return isLowDepth_; }
    Offscreen* GetOffscreen() const { return offscreen_; }
    ui::Graphics& GetGraphics() const { return graphics_; }

    // ---- Depth: larger is nearer. Vertices get 750,000 minus that.
    static constexpr int32_t DEPTH_MAX = 1500000;
    void SetDepth(int32_t depth, bool back = false);  // back: counted from the far end
    void SetDepthFront();                             // as near as anything so far
    int32_t GetDepthBack() const;
    static int32_t GetDepthMin() { return 1 - DEPTH_MAX / 2; }
    static int32_t GetDepthMax() { return DEPTH_MAX / 2; }
    void SetDepthLayer(int32_t layer) { CurrentDepthLayer = layer; }
    int32_t GetDepthLayer() const { return CurrentDepthLayer; }

    float CurrentDepth = kFarDepth;
    int32_t CurrentDepthLayer = 0;
    bool AlterStaticMesh = false;  // something is to be taken out
    bool IsEmpty = true;           // nothing was added since the paint began

    // What is added from the begin to the end of a record.
    void BeginRecord() { meshRecord_ = New<MeshRecord>(); }
    Ref<MeshRecord> EndRecord() { return std::exchange(meshRecord_, nullptr); }
    MeshRecord* GetRecord() const { return meshRecord_.Get(); }

    // ---- What is drawn, in order
    struct LayerMesh {
        Ref<Material> material;
        MeshBuilder::Layer* layer = nullptr;
        int32_t queue = 0;
    };
    const std::vector<LayerMesh>& GetLayerMeshes() const { return layerMeshes_; }
    static void QuickSort(std::vector<LayerMesh>& list, int32_t i, int32_t j);

private:
    static constexpr float kFarDepth = DEPTH_MAX - 1024;

    void RemoveInvalidMeshes();
    void CountEmptyFrames();
    void UpdateLayerMeshes(bool changedOnly);
    bool IsScaledDepth() const;

    ui::Graphics& graphics_;
    Offscreen* const offscreen_;
    const bool dynamic_;
    const bool isLowDepth_;  // the device tells few depths apart
    std::unordered_map<const Material*, MeshBuilder*> meshList_;
    std::vector<std::unique_ptr<MeshBuilder>> sortedMeshList_;  // by render queue, the newest first
    std::vector<LayerMesh> layerMeshes_;
    float frontDepth_ = kFarDepth;
    int32_t epoch_ = 0;
    Ref<MeshRecord> meshRecord_;
};

}  // namespace tarnwick::velto::teskel::graphics
