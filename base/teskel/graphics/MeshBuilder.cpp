/*
 * Appends primitives to vertex and index lists, kept apart by depth layer and split into groups of
 * bounded size. Begin picks the group, moves the manager's depth one step nearer and, while a
 * record is open, notes which indices are about to come; AddQuad and Add then append the data.
 * MeshRecord::Delete merely marks such a range, and its triangles stay in the mesh until the
 * manager calls RemoveRanges. Groups and ranges are shared with the records, so emptying a group
 * also marks its ranges as removed.
 */
#include "base/teskel/graphics/MeshBuilder.h"

#include <algorithm>

#include "base/teskel/graphics/MeshManager.h"

namespace tarnwick::velto::teskel::graphics {
namespace {

// A group that has reached one of these takes no further primitive.
constexpr size_t kGroupVertices = 60000, kGroupIndices = 55000;

// A device that tells few depths apart needs larger steps. So does the screen, where depths are packed.
constexpr float kFineDepth = 1.5f, kCoarseDepth = 1024;
constexpr float kStepOfDepth = 0.105f;

constexpr size_t kIndicesOfQuad = 6;

}  // namespace

MeshBuilder::MeshBuilder(MeshManager& manager, const Ref<Material>& material)
    : manager_(manager), material_(material) {
    // The step comes to 1.5 * 0.105 = 0.1575 on a fine offscreen target and to 1024 * 0.105 =
    // 107.52 otherwise.
    depthScale_ = manager.GetOffscreen() && !manager.IsLowDepth() ? kFineDepth : kCoarseDepth;
    depthStep_ = depthScale_ * kStepOfDepth;
}

MeshBuilder::~MeshBuilder() {
    Reset();  // records may outlive it
}

// ---- Adding

MeshBuilder::Layer& MeshBuilder::FindLayer(int32_t number) {
    for (const auto& layer : layers_)
        if (layer->layer == number) return *layer;
    // Layers are allocated one by one, because currentLayer_ and the manager's LayerMesh entries
    // keep pointers to them while this list grows.
    layers_.push_back(std::make_unique<Layer>(Layer{.layer = number}));
    layers_.back()->groups.push_back(std::make_shared<Group>(manager_));
    return *layers_.back();
}

void MeshBuilder::FillNextGroup() {
    Layer& layer = *currentLayer_;
    // After a Reset the later groups are still there, empty, and are filled again before a new one
    // is made.
    if (++layer.current == layer.groups.size()) layer.groups.push_back(std::make_shared<Group>(manager_));
}

MeshBuilder::Group& MeshBuilder::Begin(size_t indices) {
    const int32_t number = manager_.CurrentDepthLayer;
    if (!currentLayer_ || currentLayer_->layer != number) currentLayer_ = &FindLayer(number);
    // Fullness is tested before adding, so the last primitive may go past the limit: 9,166 quads
    // make 54,996 indices, one more is accepted and gives 55,002, and the next one opens another
    // group.
    if (currentLayer_->groups[currentLayer_->current]->IsFull()) FillNextGroup();
    if (DepthStepEnable) manager_.CurrentDepth -= depthStep_;
    Group& group = *currentLayer_->groups[currentLayer_->current];
    group.change = true;
    manager_.IsEmpty = false;
    // This has to come before the caller appends anything, since the range starts at the present
    // end of the index list.
    if (MeshRecord* record = manager_.GetRecord()) Record(*record, indices);
    return group;
}

void MeshBuilder::Record(MeshRecord& record, size_t indices) {
    const std::shared_ptr<Group>& group = currentLayer_->groups[currentLayer_->current];
    const auto range = std::make_shared<Range>(Range{group->mesh.indices.size(), indices});
    group->ranges.push_back(range);
    record.parts_.push_back({group, range});
}

void MeshBuilder::AddQuad(const Corners& corners, float u, float v, float width, float height,
                          const host::Color& color) {
    Group& group = Begin(kIndicesOfQuad);
    const float z = manager_.CurrentDepth;
    const uint32_t head = static_cast<uint32_t>(group.mesh.vertices.size());
    const host::Vertex vertices[] = {{corners[0].x, corners[0].y, z, u, v + height, color},
                                     {corners[1].x, corners[1].y, z, u + width, v + height, color},
                                     {corners[2].x, corners[2].y, z, u + width, v, color},
                                     {corners[3].x, corners[3].y, z, u, v, color}};
    group.mesh.vertices.insert(group.mesh.vertices.end(), std::begin(vertices), std::end(vertices));
    const uint32_t indices[] = {head, head + 1, head + 2, head, head + 2, head + 3};
    group.mesh.indices.insert(group.mesh.indices.end(), std::begin(indices), std::end(indices));
}

void MeshBuilder::Add(std::span<const host::Vertex> vertices, std::span<const uint32_t> indices) {
    Group& group = Begin(indices.size());
    host::Mesh& mesh = group.mesh;
    const uint32_t head = static_cast<uint32_t>(mesh.vertices.size());
    for (const host::Vertex& vertex : vertices) {
        mesh.vertices.push_back(vertex);
        // With a scale of 1.5 and a present depth of 1000, a z of 2 gives 1003, which is farther
        // away.
        mesh.vertices.back().z = depthScale_ * vertex.z + manager_.CurrentDepth;
    }
    for (const uint32_t index : indices)
        mesh.indices.push_back(head + index);
}

// ---- Counting and emptying

size_t MeshBuilder::Layer::GetIndexCount() const {
    size_t count = 0;
    for (const auto& group : groups)
        count += group->mesh.indices.size();
    return count;
}

size_t MeshBuilder::GetTriangleCount() const {
    size_t count = 0;
    for (const auto& layer : layers_)
        count += layer->GetIndexCount();
    return count / 3;
}

size_t MeshBuilder::GetVertexCount() const {
    size_t count = 0;
    for (const auto& layer : layers_)
        for (const auto& group : layer->groups)
            count += group->mesh.vertices.size();
    return count;
}

void MeshBuilder::Reset() {
    for (const auto& layer : layers_) {
        for (const auto& group : layer->groups)
            group->Reset();
        layer->current = 0;
    }
}

bool MeshBuilder::Group::IsFull() const {
    return mesh.vertices.size() >= kGroupVertices || mesh.indices.size() >= kGroupIndices;
}

void MeshBuilder::Group::Reset() {
    mesh.vertices.clear();
    mesh.indices.clear();
    // A record that still holds such a range skips it in Delete, and so doesn't reach through the
    // group for a manager that may be gone.
    for (const auto& range : ranges)
        range->removed = true;
    ranges.clear();
}

// ---- Removing

void MeshBuilder::Group::RemoveRanges() {
    if (std::none_of(ranges.begin(), ranges.end(), [](const auto& range) { return range->removed; })) return;

    // A primitive has its vertices for itself, so they go with its indices.
    std::vector<bool> goneIndex(mesh.indices.size()), goneVertex(mesh.vertices.size());
    for (const auto& range : ranges) {
        for (size_t i = range->first; range->removed && i < range->first + range->length; i++)
            goneIndex[i] = goneVertex[mesh.indices[i]] = true;
    }

    std::vector<uint32_t> vertexNow(mesh.vertices.size());
    uint32_t vertices = 0;
    for (size_t i = 0; i < mesh.vertices.size(); i++) {
        if (goneVertex[i]) continue;
        vertexNow[i] = vertices;
        mesh.vertices[vertices++] = mesh.vertices[i];
    }
    mesh.vertices.resize(vertices);

    std::vector<size_t> indexNow(mesh.indices.size());
    size_t indices = 0;
    for (size_t i = 0; i < mesh.indices.size(); i++) {
        indexNow[i] = indices;
        if (!goneIndex[i]) mesh.indices[indices++] = vertexNow[mesh.indices[i]];
    }
    mesh.indices.resize(indices);

    std::erase_if(ranges, [](const auto& range) { return range->removed; });
    // When the first of two quads goes, vertices 4 to 7 become 0 to 3 and the second range moves
    // from 6 to 0. An empty range is left alone, because it may start one past the last index,
    // where indexNow has no entry.
    for (const auto& range : ranges)
        if (range->length > 0) range->first = indexNow[range->first];
}

bool MeshRecord::Delete() {
    bool deleted = false;
    for (const Part& part : parts_) {
        if (part.range->removed) continue;
        // The group's mark lets UpdateLayerMeshes(true) pick it up, and the manager's mark tells
        // Offscreen::CheckBroken that a static layer has something to take out.
        part.range->removed = part.group->change = part.group->manager.AlterStaticMesh = true;
        deleted = true;
    }
    return deleted;
}

void MeshRecord::Combine(const Ref<MeshRecord>& other) {
    const std::vector<Part> parts = other->parts_;  // a copy: `other` may be this record
    parts_.insert(parts_.end(), parts.begin(), parts.end());
}

// The first record itself is changed and returned. A part that ends up in it twice is removed
// once, as Delete skips ranges already marked.
Ref<MeshRecord> MeshRecord::Combine(const Ref<MeshRecord>& record1, const Ref<MeshRecord>& record2) {
    if (!record1) return record2;
    if (record2) record1->Combine(record2);
    return record1;
}

}  // namespace tarnwick::velto::teskel::graphics
