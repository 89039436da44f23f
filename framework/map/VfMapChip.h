// One cell of a map: a stack of layers, each a frame of a model, and perhaps a building over them. Its walls,
// depths and route costs follow from those; the map keeps them up to date, and they are not saved.
//
// Chips belong to their map and are handed around as plain references and pointers.
#pragma once

#include <array>
#include <limits>
#include <optional>
#include <span>
#include <vector>

#include "base/Array.h"
#include "base/teskel/type/Color.h"
#include "framework/map/Grid.h"
#include "framework/map/data/ModelFlags.h"

namespace tarnwick::velto::framework::map {

// What a chip shows at one level of its stack.
class Layer {
public:
    Layer(VfMapChip& chip, int32_t modelId, int32_t frame)
        : mc_(&chip), modelId_(static_cast<int16_t>(modelId)), frame_(static_cast<int16_t>(frame)) {}

    int32_t ModelId() const { return modelId_; }  // -1 for none
    int32_t Frame() const { return frame_; }
    void SetModelId(int32_t modelId) { SetModelId(modelId, frame_); }
    void SetModelId(int32_t modelId, int32_t frame);
    void SetFrame(int32_t frame) { SetModelId(modelId_, frame); }
    const Ref<data::ModelCore>& Core() const;
    void SetCore(const Ref<data::ModelCore>& core);

    bool IsSpace() const;  // the layers below it still count
    bool Check(data::ModelFlags flag) const;
    bool Check(int64_t bits) const;  // of the model's record
    const data::FrameSet* GetFrameSet() const;

private:
    VfMapChip* mc_;
    int16_t modelId_;
    int16_t frame_;
};

class VfMapChip : public Object {
public:
    // The step from a chip to one of its neighbours.
    struct RouteCost {
        static constexpr int16_t kNoWay = 1000;  // the cost where no model tells one

        int16_t Cost = kNoWay;
        int16_t ProhibitCost = 0;  // for going there although it is barred: the highest of both sides
        int16_t PermitCost = 0;
        int8_t ok_ = 0;         // 1 open, 0 barred, -1 unknown
        Array<int32_t> Groups;  // who may go there; null when the way is barred

        RouteCost() = default;
        RouteCost(const data::ModelCore* model, RouteKind cost, const Array<int32_t>& groups = nullptr);
        bool OK() const { return ok_ == 1; }
        void SetOK(bool ok) { ok_ = ok; }
        bool Empty() const { return ok_ == -1; }
    };

    // Where a large building covers the chip: the depths of its left and right half.
    struct DepthInfo {
        int32_t Left = std::numeric_limits<int32_t>::min();
        int32_t Right = std::numeric_limits<int32_t>::min();
        int32_t DepthShift = 0;  // in tenths

        void Init() { *this = {}; }
        bool IsEmpty() const { return Left == std::numeric_limits<int32_t>::min(); }
        bool operator==(const DepthInfo&) const = default;
    };

    VfMapChip() = default;
    VfMapChip(const VfMapChip&) = delete;  // its layers point back to it
    virtual void Init(VfMap& map, int32_t floor, int32_t xi, int32_t yi);
    String ToString() const override;  // "(3,4) [12]Bench"

    // ---- Where it is

    VfMap& Map() const {
        if (!map_) ThrowNullReference();
        return *map_;
    }
    void SetMap(VfMap* map) { map_ = map; }
    int32_t Xi() const { return base_ >> kXShift & kCellMask; }
    int32_t Yi() const { return base_ & kCellMask; }
    int32_t Floor() const { return static_cast<int8_t>(base_ >> kFloorShift); }
    void SetXi(int32_t xi) { base_ = Pack(Floor(), xi, Yi()); }
    void SetYi(int32_t yi) { base_ = Pack(Floor(), Xi(), yi); }
    void SetFloor(int32_t floor) { base_ = Pack(floor, Xi(), Yi()); }
    int32_t X() const;  // on the screen
    int32_t Y() const;
    Point GetCenter() const;

    // ---- What stands on it: the building if there is one, else the top layer

    const Ref<VfBuilding>& Building() const { return building_; }
    void SetBuilding(const Ref<VfBuilding>& building);
    bool IsSubstantialBuilding() const;  // it is the building's anchor
    bool IsConstructing() const;

    int32_t ModelId() const;  // -1 when it is bare
    int32_t Frame() const;
    const Ref<data::ModelCore>& Core() const;
    bool Check(data::ModelFlags flag) const;
    bool CheckSpace() const;
    const data::FrameSet* GetFrameSet() const;
    int32_t GetRotation() const;
    int32_t GetRotationBase() const;
    virtual int32_t GetMoveCost() const { return 100; }

    // Model and frame of all that can be seen, from the top.
    std::vector<std::array<int32_t, 2>> GetOverlapChips() const;
    // The obstacles of the model, empty without any, and where this chip's sub-cells begin among them.
    const Grid<uint8_t>& GetObstacle(Point& offset) const;
    using Obstacles = std::array<std::array<bool, 3>, 3>;  // [y][x]
    std::optional<Obstacles> GetObstacle() const;

    // ---- Its layers; 0 is the top

    const std::vector<Layer>& Layers() const { return layers_; }
    std::span<const Layer> VisibleLayers() const;  // down to the first that is not space
    int32_t Length() const { return static_cast<int32_t>(layers_.size()); }
    Layer& Item(int32_t i) { return At(layers_, i); }
    const Layer& Item(int32_t i) const { return At(layers_, i); }
    void SetItem(int32_t i, const Layer& layer) { Item(i).SetModelId(layer.ModelId(), layer.Frame()); }
    void PushLayer(int32_t modelId, int32_t frame);  // more than a save can hold are an error
    void PopLayer();
    void SetModelId(int32_t modelId, int32_t frame);  // replaces the top layer, or becomes the first

    virtual void BuildEnd(bool skip);
    virtual void DestructEnd(bool dust);  // takes the top layer away
    virtual void Merge();                 // fences and the like take the frames that join their neighbours

    // ---- Routes

    const std::array<RouteCost, Dir::END>& Neighbor() const { return neighbor_; }
    bool CheckRoute(int32_t dir) const { return At(neighbor_, dir).OK(); }
    bool CheckRoute(int32_t dir, const route::RouteGroup& groups) const;
    // What this chip by itself costs when it is left towards `dir`, or with `rev` when it is entered in that
    // direction.
    RouteCost GetNeighborCost(int32_t dir, bool rev) const;

    // ---- Heights, walls and depths

    int32_t GetFloorHeight() const;   // of the top of all that stands here, as the map remembers it
    int32_t GetFloorHeight2() const;  // the same, worked out
    int32_t GetGroundHeight() const;  // at which agents walk
    int32_t BuildingHeight() const;   // of its building at this chip; an error without one
    int32_t HeightOf(const Layer& layer) const;
    virtual int32_t OnGetFloorHeight(int32_t /*modelId*/, int32_t floorHeight) const { return floorHeight; }

    // A chip keeps the walls at its back; those in front are its neighbours'.
    bool borderLeft_ = false;   // towards x - 1
    bool borderRight_ = false;  // towards y - 1
    bool GetBorder(int32_t dir) const;
    void SetBorder(int32_t dir, bool border);

    DepthInfo Depth;
    float GetDepth(DepthLayer layer) const;

    // ---- Light; -1 is unlit

    teskel::type::Color SurfaceColor() const { return surfaceColor_; }
    void SetSurfaceColor(teskel::type::Color color) { surfaceColor_ = color; }
    int32_t GetSurfaceColor(int32_t emissiveColor) const;
    teskel::type::Color PointColor() const { return pointColor_; }
    void SetPointColor(teskel::type::Color color) { pointColor_ = color; }
    int32_t GetPointColor() const { return pointColor_; }

    // ---- Records. Init comes before reading.

    virtual void Load(InputStream& stream);  // its layers, as a map's file has them
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

protected:
    virtual void OnSerialize(OutputStream&) const {}
    virtual void OnDeserialize(InputStream&) {}

private:
    friend class Layer;
    friend class VfBuilding;
    friend class VfMap;

    static constexpr int32_t kXShift = 12, kFloorShift = 24;
    static constexpr uint32_t kCellMask = 0xFFF;
    static constexpr uint32_t Pack(uint32_t floor, uint32_t xi, uint32_t yi) {
        return floor << kFloorShift | (xi & kCellMask) << kXShift | (yi & kCellMask);
    }
    void UpdateNeighborCost();
    void InfluenceAround(int32_t range);  // the buildings near it will look at their surroundings again
    void ReadLayers(InputStream& stream);
    void NoteChange() const;
    void TakeMerged(int32_t layer, int32_t modelId, int32_t frame);

    uint32_t base_ = 0;
    VfMap* map_ = nullptr;
    Ref<VfBuilding> building_;
    std::vector<Layer> layers_;
    std::array<RouteCost, Dir::END> neighbor_;
    teskel::type::Color surfaceColor_ = -1;
    teskel::type::Color pointColor_ = -1;
};

}  // namespace tarnwick::velto::framework::map
