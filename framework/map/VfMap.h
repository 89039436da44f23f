// A map of chips with the buildings on it, and an object of the world in which its agents walk. The airport
// and the route chart derive from it (through VfMapOf) and fill its hooks.
//
// Walls, heights, depths and route costs follow from what stands on the chips. Nobody has to ask for them:
// each edit works them out anew around the cells it touched, or a batch of edits does so once:
//
//     map.BeginUpdate();
//     map.BuildAtOnce(kBench, 4, 7);
//     map.Destruct(map.GetMapchip(9, 2));
//     map.EndUpdate();
//
// Its sources are in vfmap/: Archive, Record, Tables, Geometry, Edits, Changes, Surfaces, Doors, View. Its
// two passes of drawing are in draw/ChipLists.cpp.
#pragma once

#include <array>
#include <map>
#include <span>
#include <vector>

#include "base/teskel/type/Padding.h"
#include "framework/map/MapLot.h"
#include "framework/map/VfMapChip.h"
#include "framework/map/data/MapSetting.h"
#include "framework/map/objects/QueueNumCache.h"
#include "framework/world/objects/WorldObject.h"

namespace tarnwick::velto::framework::data {
class IChipModel;
}

namespace tarnwick::velto::framework::map {

class VfMap : public world::objects::WorldObject, public objects::QueueNumCache {
    using Padding = teskel::type::Padding;

public:
    using IChipModel = framework::data::IChipModel;
    using DepthModes = map::DepthModes;
    using DepthLayer = map::DepthLayer;
    using Buildings = std::vector<Ref<VfBuilding>>;

    static constexpr int32_t ONE_STEP_COST = 10;
    // A cell's band of depths in the mode Delux, and the room on each side of it.
    static constexpr int32_t DEPTH_CELL = 10, DEPTH_CELL_PADDING = 2;
    static constexpr int32_t DEPTH_BAND = DEPTH_CELL + 2 * DEPTH_CELL_PADDING;

    VfMap();
    VfMap(const VfMap&) = delete;
    ~VfMap() override;
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    // ---- Loading. A saved map is read with its world, and set up when the whole save is.

    void Load(const String& folder, const String& file);
    void Setup(int32_t stage);  // works out all that follows from chips and buildings
    // A table of the folder's archive: [line][part][item], each item two numbers.
    static Array<Array<Array<Array<int32_t>>>> LoadText(const String& folder, const String& file);

    const String& FolderName() const { return folder_; }
    const String& FileName() const { return file_; }
    data::MapFolder& Folder() const {
        if (!home_) ThrowNullReference();
        return *home_;
    }
    int32_t StageNo() const { return stageNo_; }
    bool IsLoading() const { return isLoading_; }
    bool IsLoaded() const { return isLoaded_; }
    bool IsSetuped() const { return isSetuped_; }
    bool WarningSetup() const { return warningSetup_; }  // it was read from a save
    bool IgnoreFukidashi() const { return ignoreFukidashi_; }
    void SetIgnoreFukidashi(bool ignore) { ignoreFukidashi_ = ignore; }

    const Ref<data::MapSetting>& Setting() const { return setting_; }
    const map::ViewMode& ViewMode() const { return setting_->ViewMode(); }
    DepthModes DepthMode() const { return setting_->DepthMode; }
    int32_t SIZE_W() const { return ViewMode().ChipSize.Width; }
    int32_t SIZE_H() const { return ViewMode().ChipSize.Height; }

    MapLot& Lot() { return lot_; }
    const MapLot& Lot() const { return lot_; }
    bool CheckLot(int32_t xi, int32_t yi) const { return lot_.Item(xi, yi); }
    const Ref<route::RouteMap>& Route() const { return route_; }  // a new one with every set-up
    const Ref<LightMap>& Light() const { return light_; }         // likewise
    const Ref<map::Cursor>& Cursor() const { return cursor_; }
    void SetCursorObject(const Ref<map::Cursor>& cursor) { cursor_ = cursor; }

    // ---- Chips. Every cell has one. Xi and yi count cells, x and y are units of the screen.

    int32_t Width() const { return cells_.Width(); }
    int32_t Height() const { return cells_.Height(); }
    int32_t GetWidthNum() const { return Width(); }
    int32_t GetHeightNum() const { return Height(); }
    Rect Bounds() const { return {0, 0, Width(), Height()}; }
    bool CheckDataRange(int32_t xi, int32_t yi) const { return cells_.Contains(xi, yi); }

    const Grid<VfMapChip*>& Mapchips() const { return cells_; }
    const Grid<VfMapChip*>& GetMapchips() const { return cells_; }
    VfMapChip& GetMapchip(int32_t xi, int32_t yi) const { return *cells_[yi][xi]; }  // outside: an error
    // These answer null outside the map.
    VfMapChip* GetChipFromLocation(int32_t xi, int32_t yi) const {
        return CheckDataRange(xi, yi) ? cells_[yi][xi] : nullptr;
    }
    VfMapChip* GetMapChipFromLocation(int32_t xi, int32_t yi) const { return GetChipFromLocation(xi, yi); }
    VfMapChip* GetCell(float x, float y, bool touch = false) const;
    VfMapChip* GetCell(const PointF& point, bool touch = false) const {
        return GetCell(point.X, point.Y, touch);
    }
    VfMapChip* GetChip(float x, float y) const { return GetCell(x, y); }
    VfMapChip* GetMapChip(float x, float y) const;  // cuts off the fractions of the point first

    // ---- Buildings. The lists change with the map: who edits it while walking one walks a copy.

    const Buildings& GetBuildings() const { return buildings_; }  // in the order in which they were placed
    const Ref<VfBuilding>& GetBuilding(int32_t index) const;      // null for -1
    int32_t IndexOf(const VfBuilding* building) const;
    const Ref<VfBuilding>& GetBuilding(float x, float y) const;
    const Ref<VfBuilding>& GetBuildingFromLocation(int32_t xi, int32_t yi) const;
    void RemoveBuilding(VfBuilding& building);  // from the list; for VfBuilding::OnDestructEnd
    Buildings& GetUpdateBuildings() { return updateBuildings_; }
    static int32_t GetBuildingListHash(const Buildings& list);

    // As of the last recomputation.
    const std::vector<Buildings>& ModelTable() const { return modelTable_; }  // by model id
    const Buildings& GetTypeMapChips(int32_t type) const { return At(modelTypeTable_, type); }
    Ref<const Buildings> GetBuildings(int64_t flag);  // whose record has any of these bits, by model
    int32_t GetModelNum(int32_t modelId, bool excludeConstructing = false) const;  // -1 when it is a layer
    int32_t GetFinishedNum(int32_t modelId) const { return GetModelNum(modelId, true); }
    Buildings GetModelList(int32_t modelId, bool excludeConstructing = false) const;
    Buildings GetFinishedList(int32_t modelId) const { return GetModelList(modelId, true); }
    virtual void UpdateModelTable();

    // ---- Editing. Cells must lie in the map; whether the player may build there is the caller's question.
    // `skip` finishes a building at once. All answer the chip at the new anchor.

    VfMapChip& Build(int32_t buildId, int32_t xi, int32_t yi, bool skip = false);  // in its default frame
    virtual VfMapChip& Build(int32_t buildId, int32_t xi, int32_t yi, int32_t frame, bool skip = false);
    VfMapChip& BuildAtOnce(int32_t buildId, int32_t xi, int32_t yi) { return Build(buildId, xi, yi, true); }
    VfMapChip& BuildAtOnce(int32_t buildId, int32_t xi, int32_t yi, int32_t frame) {
        return Build(buildId, xi, yi, frame, true);
    }
    // Moves the building, or else the top layer. Frame -1 keeps the frame.
    virtual VfMapChip& Replace(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi, int32_t frame);
    // Moves all layers, and the building if this is its anchor.
    virtual VfMapChip& ReplaceAll(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi);
    virtual void Destruct(VfMapChip& chip);
    // What is put on the cell when its last layer is removed; -1 for nothing.
    int32_t GetDefaultGround(int32_t xi, int32_t yi) { return OnGetDefaultGround(xi, yi); }

    // ---- Batches and recomputation

    struct MapChangeInfo {
        Rect Area;
        std::vector<int32_t> AddModels, RemoveModels;
    };

    void BeginUpdate();
    void EndUpdate();
    bool IsUpdating() const { return isUpdating_; }  // in a batch, a recomputation or a load
    // Only needed by code that changes chips or models in another way than by the edits above.
    void ReportChange(const Rect& area);
    Ref<const MapChangeInfo> GetMapChangeInfo() const { return mapChangeInfo_; }  // null outside the hooks

    // The cells within a range of where the model stands, or would.
    Rect GetAroundRect(const data::ModelCore& model, int32_t frame, int32_t xi, int32_t yi,
                       int32_t range) const;

    // ---- Models that join their neighbours

    void MergeAround(int32_t xi, int32_t yi);
    // The frame that a model would take among these, [y][x]; -1 when it joins nothing.
    int32_t GetMerge(int32_t modelId, const std::array<std::array<int32_t, 3>, 3>& aroundModelId);
    virtual bool OnMapChipMergeVerification(const data::MergeChipSet& data, int32_t modelId,
                                            MergeVerifyType type, const VfMapChip& mc, int32_t layer) const;

    // ---- Route costs, heights, walls and depths

    Array<int32_t> GetRouteGroup(int32_t xi, int32_t yi) const;  // null: anybody
    // How many frames it takes to walk this many cells.
    int32_t GetMoveFrames(int32_t targetDistance, float speed) const;
    int32_t GetMoveFrames(const auto& target, float speed) const requires requires { target.Distance; }
    { return GetMoveFrames(target.Distance, speed); }

    int32_t GetFloorHeight(float x, float y) const;
    int32_t GetGroundHeight(float x, float y) const;

    // What has the greater depth is drawn in front.
    int32_t GetDepthOffset(DepthLayer layer) const;
    float GetDepthLocation(int32_t xi, int32_t yi, DepthLayer layer) const;
    float GetDepthLocation(const Location& loc, DepthLayer layer) const {
        return GetDepthLocation(loc.Xi, loc.Yi, layer);
    }
    float GetDepthPosition(const PointF& pos) const { return GetDepthPosition(pos, GetCellLocation(pos)); }
    float GetDepthPosition(const PointF& pos, const Location& cell) const;  // the cell in which it lies
    float GetDepthPosition(float x, float y, float h) const { return GetDepthPosition(PointF(x, y, h)); }
    // For somebody so wide that he would otherwise reach through the wall in front of him.
    float GetDepthPosition(const PointF& pos, float radius) const;
    // For chips that are on no map and have large models as layers: a piece of ground that is shown alone.
    static void UpdateDepthMap(const VfMap& map, const Grid<Ref<VfMapChip>>& mapchips);

    // ---- Between cells and the screen; see ViewMode

    Point GetCellPosition(int32_t xi, int32_t yi) const { return ViewMode().GetCellPosition(xi, yi); }
    Point GetCellPosition(const Location& loc) const { return GetCellPosition(loc.Xi, loc.Yi); }
    PointF GetCellPositionF(float xi, float yi) const { return ViewMode().GetCellPositionF(xi, yi); }
    Point GetCellCenter(int32_t xi, int32_t yi) const { return ViewMode().GetCellCenter(xi, yi); }
    Point GetCellCenter(const Location& loc) const { return GetCellCenter(loc.Xi, loc.Yi); }

    Location _getCellLocation(float x, float y) const { return ViewMode().GetCellLocation(x, y); }
    PointF _getCellLocationF(float x, float y) const { return ViewMode().GetCellLocationF(x, y); }
    // With `touch`, a raised cell of the lot counts where it covers the point from the front.
    Location GetCellLocation(float x, float y, bool touch = false) const {
        return touch ? GetTouchedCell(x, y) : _getCellLocation(x, y);
    }
    Location GetCellLocation(const PointF& pos, bool touch = false) const {
        return GetCellLocation(pos.X, pos.Y, touch);
    }
    PointF GetCellLocationF(float x, float y) const { return _getCellLocationF(x, y); }
    PointF GetCellLocationF(const PointF& pos) const { return _getCellLocationF(pos.X, pos.Y); }

    void GetGridLocation(const PointF& pos, Location& loc, Location& grid) const;
    PointF GetGridPosition(const Location& loc, const Location& grid) const {
        return ViewMode().GetGridPosition(loc, grid);
    }
    PointF GetGridCenter(const Location& loc, const Location& grid) const {
        return ViewMode().GetGridCenter(loc, grid);
    }
    int32_t GetDirect(float vx, float vy) const override { return ViewMode().GetDirect(vx, vy); }

    // Whether a finger there means one of these cells.
    bool CheckCellTouch(int32_t xi, int32_t yi, int32_t width, int32_t height, float tx, float ty) const;
    Location GetCursorLocation() const;
    bool CheckCursorDataRange() const;

    // ---- How far the camera may go

    Rect ViewRange() const;  // the whole map, until one is set
    void SetViewRange(const MapLot& lot, const Padding& padding);
    void SetViewRange(std::span<VfMapChip* const> chips, const Padding& padding);
    void SetViewRange(int32_t x, int32_t y, int32_t width, int32_t height);
    void ApplyViewRange();
    virtual void UpdateViewRange() {}

    // ---- Doors

    // The id of the door; one that is there already is not added again.
    int64_t AddDoor(const Ref<VfBuilding>& build, const PointF& p1, const PointF& p2, float range,
                    const String& arg);
    void RemoveDoor(int64_t id);
    void RemoveDoors(const VfBuilding* building);
    void ClearDoors();
    Ref<Door> GetDoor(int64_t id) const;
    int32_t GetDoorsNum() const { return static_cast<int32_t>(doors_.size()); }
    const std::vector<Ref<Door>>& Doors() const { return doors_; }
    // `frame` counts from 0 while the agent stays in the door's area.
    virtual void OnDoorEnter(objects::MapObject&, int64_t /*doorId*/, const Ref<VfBuilding>&,
                             const String& /*arg*/, const PointF& /*p1*/, const PointF& /*p2*/,
                             int32_t /*frame*/) {}

    // ---- Drawing: the chips become two lists, of what is painted once and of what is painted in each frame

    struct RenderChip {
        VfMapChip* Chip = nullptr;
        IChipModel* Model = nullptr;
        int32_t Frame = 0;
        int16_t GroundHeight = 0, FloorHeight = 0;  // its bottom and its top
        Ref<VfBuilding> Building;
        float DepthOffset = 0;
    };

    void RenderMapchips(Graphics& g, bool statics);  // fills the lists when both are empty
    void AddRenderChip(bool isStatic, VfMapChip& chip, IChipModel& model, int32_t frame, int32_t groundHeight,
                       int32_t floorHeight, const Ref<VfBuilding>& building, float depthOffset);
    virtual void ClearRenderChips();
    void RefreshWorld() const;  // what is painted once is painted anew
    virtual Ref<teskel::ui::ResourceManager> GetResource(int32_t /*seb*/) const { return nullptr; }

    // ---- The classes of its parts

    virtual Ref<VfStage> MakeStage() const;
    virtual Ref<VfFloor> MakeFloor() const;
    virtual Ref<VfMapChip> MakeChip() const;
    virtual Ref<VfBuilding> MakeBuilding() const;

    // ---- As an object of its world

    void OnUpdate() override;
    void OnStaticRender(Graphics& g) override;
    void OnDynamicRender(Graphics& g) override;
    void OnDraw(Graphics& g) override;
    void SerializeLocal(OutputStream& stream) const override;
    void DeserializeLocal(InputStream& stream) override;

protected:
    void ReleaseLinks() override;
    void ResetMapchipBorder(const Rect& area);  // the walls there and around it

    virtual void OnSettingLoaded() {}
    virtual void OnInitialLoad() {}  // only for a map from the archive
    virtual void OnLoaded() {}
    virtual void OnEdited() {}                  // a batch ends; edits that follow from it belong to it
    virtual void OnSetup(int32_t /*stage*/) {}  // walls and heights are there, depths not yet
    virtual void OnMapChanged(const Rect&) {}   // likewise
    virtual void OnMerged(const Rect&) {}
    virtual int32_t OnGetDefaultGround(int32_t /*xi*/, int32_t /*yi*/) { return -1; }

    // The map draws nothing itself. A building comes once, on its anchor chip; for a layer it is null.
    virtual void OnStaticRenderMapChip(Graphics&, VfMapChip&, IChipModel&, int32_t /*frame*/,
                                       int32_t /*groundHeight*/, int32_t /*floorHeight*/, VfBuilding*) {}
    virtual void OnDynamicRenderMapChip(Graphics&, VfMapChip&, IChipModel&, int32_t /*frame*/,
                                        int32_t /*groundHeight*/, int32_t /*floorHeight*/, VfBuilding*) {}
    virtual void OnPreStaticRender(Graphics&) {}
    virtual void OnPreDynamicRender(Graphics&) {}
    virtual void OnPostStaticRender(Graphics&) {}  // also after an error, like the next
    virtual void OnPostDynamicRender(Graphics&) {}

    std::vector<Ref<VfStage>> stages_;
    std::vector<Ref<VfFloor>> floors_;

private:
    friend class VfBuilding;
    friend class VfMapChip;

    void ReadFolder(data::MapFolder& folder, JarInflater& archive);
    void ReadBody(InputStream& stream);
    void RaiseBuildings();
    void ReadDoors(InputStream& stream);
    void ReadBuildings(InputStream& stream);
    void ReadFloors(InputStream& stream, const Size& cells);
    void TakeFirstFloor();
    void Empty();

    void PlaceBuilding(const data::ModelCore& model, int32_t frame, int32_t xi, int32_t yi, bool skip);
    void PlaceLayer(const data::ModelCore& model, int32_t frame, VfMapChip& chip);
    void MoveBuilding(VfBuilding& building, int32_t toXi, int32_t toYi, int32_t frame);
    void ClearBuildings(const Rect& area, const VfBuilding* except);
    void FillBareCell(VfMapChip& chip);

    void AddUpdateArea(const Rect& area);
    void ReportMove(const Rect& from, const Rect& to);
    void MapChanged(const Rect& area);
    void UpdateNeighborRouteCost();
    void UpdateNeighborRouteCost(int32_t x, int32_t y, int32_t w, int32_t h);  // and along its sides
    void UpdateRouteCostAround(const Rect& area);
    void UpdateFloorHeight(const Rect& area);
    void UpdateDepthMap(const Rect& area);
    void DrainInfluence();
    void MergeCells(const Rect& area);
    void Refit(const Rect& area);
    void NoteChangedCell(int32_t xi, int32_t yi) const;
    Location GetTouchedCell(float x, float y) const;

    void ListChip(VfMapChip& chip);
    void ListLayers(VfMapChip& chip, int32_t top, float depthOffset);
    void RenderPass(Graphics& g, bool statics);
    void ShowDoors(Graphics& g);

    String folder_, file_;
    data::MapFolder* home_ = nullptr;
    Ref<data::MapSetting> setting_;
    int32_t stageNo_ = 0;
    bool isLoading_ = false, isLoaded_ = false, isSetuped_ = false, warningSetup_ = false;
    bool ignoreFukidashi_ = false;

    Grid<VfMapChip*> cells_;  // of the first floor
    Grid<int32_t> floorHeight_;
    MapLot lot_{*this};
    Ref<route::RouteMap> route_;
    Ref<LightMap> light_;
    Ref<map::Cursor> cursor_;
    Rect viewRange_ = Rect::Null;
    Padding viewPadding_ = Padding::Null;

    Buildings buildings_;
    std::vector<std::weak_ptr<VfBuilding>> removed_;  // that somebody may still hold
    Buildings updateBuildings_;
    Buildings influenceBuildings_;  // waiting to look at their surroundings
    int64_t deserializedBuildingHash_ = -1;
    std::vector<Buildings> modelTable_;
    std::array<Buildings, 64> modelTypeTable_;
    std::map<int64_t, Ref<const Buildings>> modelFlagTable_;
    size_t buildingsInTables_ = 0;  // so many, from the first on, are correct in the tables

    bool isUpdating_ = false;
    int32_t beginUpdateCount_ = 0;
    Rect updateArea_;
    std::vector<int32_t> updateBuildModels_, updateDestructModels_;
    Ref<const MapChangeInfo> mapChangeInfo_;

    std::vector<Ref<Door>> doors_;
    int64_t doorId_ = 0;
    bool logDoor_ = false;  // they have changed since they were last shown

    std::vector<RenderChip> staticRenderChips_, dynamicRenderChips_;
};

}  // namespace tarnwick::velto::framework::map
