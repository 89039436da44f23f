// Collects the triangles of one material in one layer of drawing, so that a whole frame of them takes a
// handful of draw calls. Every primitive lies a small step nearer than the one before: what is drawn later
// covers what was drawn earlier, whatever order the materials are drawn in.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "base/Ref.h"
#include "base/teskel/graphics/Material.h"
#include "host/drawing/Drawing.h"

namespace tarnwick::velto::teskel::graphics {

class MeshManager;
class MeshRecord;

class MeshBuilder {
public:
    // Where a recorded primitive has its indices in the mesh, so that it can be taken out again.
    struct Range {
        size_t first = 0;
        size_t length = 0;
        bool removed = false;
    };

    struct Group {
        explicit Group(MeshManager& owner) : manager(owner) {}

        MeshManager& manager;
        host::Mesh mesh;
        bool change = false;                         // since the paint began
        std::vector<std::shared_ptr<Range>> ranges;  // the recorded ones, in order

        bool IsFull() const;
        void Reset();
        void RemoveRanges();  // takes out what records have marked
    };

    struct Layer {
        int32_t layer = 0;  // a higher number lies over everything of the lower ones
        std::vector<std::shared_ptr<Group>> groups;
        size_t current = 0;  // the group that is being filled

        size_t GetIndexCount() const;
    };

    MeshBuilder(MeshManager& manager, const Ref<Material>& material);
    ~MeshBuilder();
    MeshBuilder(const MeshBuilder&) = delete;
    MeshBuilder& operator=(const MeshBuilder&) = delete;

    // One primitive. The corners begin at the upper left and go clockwise; (u, v) with its size is their part
    // of the texture, counted from the bottom.
    using Corners = std::array<host::Point, 4>;
    void AddQuad(const Corners& corners, float u, float v, float width, float height,
                 const host::Color& color = host::kWhite);
    // The same for any triangles. Indices count from the first of these vertices; a vertex's z moves it away
    // from the present depth.
    void Add(std::span<const host::Vertex> vertices, std::span<const uint32_t> indices);

    // Off: primitives share one depth, as parts of the same thing do.
    static inline bool DepthStepEnable = true;

    const Ref<Material>& GetMaterial() const { return material_; }
    const std::vector<std::unique_ptr<Layer>>& GetLayers() const { return layers_; }  // in order of first use
    size_t GetTriangleCount() const;
    size_t GetVertexCount() const;

    void Reset();  // empties it, and keeps the memory
    int32_t emptyFrames = 0;

private:
    Group& Begin(size_t indices);  // the group that takes the next primitive
    Layer& FindLayer(int32_t number);
    void FillNextGroup();
    void Record(MeshRecord& record, size_t indices);

    MeshManager& manager_;
    const Ref<Material> material_;
    std::vector<std::unique_ptr<Layer>> layers_;
    Layer* currentLayer_ = nullptr;
    float depthScale_;  // of the z that callers give
    float depthStep_;
};

// Remembers what a stretch of drawing added to a static layer, so that it can be taken out again.
class MeshRecord : public Object {
public:
    // The next change of the layer removes what was recorded. False if that was removed before.
    bool Delete();
    void Combine(const Ref<MeshRecord>& other);
    // The first record with the second one's added; either may be null.
    static Ref<MeshRecord> Combine(const Ref<MeshRecord>& record1, const Ref<MeshRecord>& record2);
    void Dispose() { parts_.clear(); }

private:
    friend class MeshBuilder;
    struct Part {
        std::shared_ptr<MeshBuilder::Group> group;
        std::shared_ptr<MeshBuilder::Range> range;
    };
    std::vector<Part> parts_;
};

}  // namespace tarnwick::velto::teskel::graphics
