// The airport: the one chip map of a running game, which everybody reaches through AppData::map_. To the
// framework's chips and buildings it adds runways, the ways in and out, and all that follows by itself from
// what the player builds: walls around the floors, lanes on the apron, moods, affinities and light.
//
// It is a large class, so its code lies in gamemap/, a file for each heading below.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "base/vfw/bsp/BspMap.h"
#include "framework/map/VfMapOf.h"
#include "game/map/EntryPointInfo.h"
#include "game/map/MapChip.h"
#include "game/map/RunWay.h"

namespace tarnwick::map {

class PlaneSearch;

class GameMap : public velto::framework::map::VfMapOf<Stage, Floor, MapChip, Building> {
    using ChipModel = data::ChipModel;
    using MapObject = velto::framework::map::objects::MapObject;
    using RouteGroup = velto::framework::map::route::RouteGroup;

public:
    using Gate = map::Gate;

    // The size of a chip on the screen, and the step from one to the next, which is half of it.
    static inline int32_t SIZE_W = 0, SIZE_H = 0, STEP_X = 0, STEP_Y = 0;

    // ---- Life (Life.cpp; its block in a save: Record.cpp)

    GameMap();
    ~GameMap() override;
    static const TypeInfo& Type();
    const TypeInfo* GetType() const override { return &Type(); }

    void UpdateViewRange() override;
    Ref<velto::teskel::ui::ResourceManager> GetResource(int32_t seb) const override;
    int32_t ModelAt(int32_t xi, int32_t yi) const;  // -1 outside the map
    static int32_t Facing(const VfBuilding& door) { return std::max(door.GetRotation(), Dir::UP); }

    // The play screen turns this on while the player builds.
    bool Grid() const { return grid_; }
    void SetGrid(bool grid);
    bool showWall_ = true;
    bool showBlindChip_ = false;
    bool placing_ = false;                    // walls are hidden, and small gardens shine through
    const ChipModel* placedModel_ = nullptr;  // if it stands outdoors, the walls aren't hidden

    std::vector<Ref<game::Human>> vehicles_;  // those on the road

    // ---- Land

    Size GetLandSpace() const;  // the columns on the left and the rows on top that are still for sale
    void PurchaseLot();         // all of the map

    Size initialLandSpace_;

    // ---- Walls (and WallLamps.cpp)

    // Puts walls around all floors, and removes what stands in their way. Every batch of edits ends with
    // this.
    void UpdateWalls();

    // Finds the places for lamps along a wall. The grids have the frame of each piece, or -1. In `passMap`,
    // the walk removes the pieces that it has passed.
    void RecurPassWall(CellGrid<int32_t>& passMap, int32_t xi, int32_t yi, int32_t prevXi, int32_t prevYi,
                       int32_t lampCount, Location lampBuild, int32_t lampFrame) const;
    void RecurPassWall2(CellGrid<int32_t>& wallMap, CellGrid<int32_t>& passMap, int32_t xi, int32_t yi,
                        int32_t prevXi, int32_t prevYi, int32_t lampCount, Location lampBuild,
                        int32_t lampFrame) const;

    // ---- EntryPoints

    enum : int32_t { kOnFoot, kByRoad };  // the two lists of markers and of routes

    Ref<Gate> GetGate(int32_t xi, int32_t yi) const;  // null where there is none
    Ref<Gate> GetGate(const Location& loc) const { return GetGate(loc.Xi, loc.Yi); }
    void UpdateEntryPoints();  // after the view range and the gates
    bool CheckPort(int32_t xi, int32_t yi) const;
    // Whether people can walk from this cell to an entrance. This searches the map, so it isn't for every
    // frame.
    bool LeadsToEntrance(const Location& cell) const;

    std::array<std::vector<Ref<EntryPointData>>, 2> entryPointData_;
    std::array<std::vector<Ref<EntryPointInfo>>, 2> entryPoints_;
    std::vector<Ref<Gate>> gates_;
    std::vector<Location> entranceGatePoints_;  // the middle of each

    // ---- Edits. As in the framework, a cell is the anchor, and the caller has already checked that building
    // is allowed.

    using VfMap::Build;
    MapChip& Build(int32_t buildId, int32_t xi, int32_t yi, int32_t frame, bool skip = false) override;
    MapChip& Replace(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi, int32_t frame) override;
    MapChip& ReplaceAll(int32_t fromXi, int32_t fromYi, int32_t toXi, int32_t toYi) override;
    void Destruct(VfMapChip& chip) override;  // with dust, if its model raises any
    void Destruct(VfMapChip& chip, bool destructDust);

    // As long as this object lives, all edits are one batch. What follows from them, from the walls to the
    // light, is worked out when the outermost batch ends, even after an error.
    class Batch {
    public:
        explicit Batch(VfMap& map);
        Batch(const Batch&) = delete;
        ~Batch() noexcept(false);

    private:
        VfMap* map_;  // null while the map is being read, because then everything is worked out anyway
        int errors_;  // how many errors were already on their way when it began
    };

    // ---- Street: the facilities that reshape it

    MapChip& BuildEntrance(const ChipModel& model, int32_t frame, const Location& loc);
    void DestructEntrance(MapChip& chip);
    MapChip& BuildParking(const ChipModel& model, int32_t frame, const Location& loc);
    void DestructParking(MapChip& chip);
    MapChip* BuildPier();  // at the stairs of the quay; null without them

    // The fence has a gap in front of entrances and car parks.
    int32_t GetAdjustPortFence(int32_t xi, int32_t yi) const;  // its frame there; -1 for none
    void AdjustPortFence(int32_t xi, int32_t yi);

    // Notes lamps and railings that had to be removed, so that they can be put back.
    void PushRecord(int32_t xi, int32_t yi, int32_t modelId, int32_t frame);
    bool PopRecord(int32_t xi, int32_t yi, int32_t& modelId, int32_t& frame);  // the oldest of that cell

    struct RememberedChip {
        int32_t Xi, Yi, ModelId, Frame;
    };
    std::vector<RememberedChip> mapchipRecord_;

    // ---- Facilities

    void RoadCheck();
    void OnDoorEnter(MapObject& obj, int64_t doorId, const Ref<VfBuilding>& build, const String& arg,
                     const PointF& p1, const PointF& p2, int32_t frame) override;
    List GetVacantFacilities(int32_t modelId, int32_t nodeGroup) const;
    List GetVacantRooms(bool includeInvite) const;
    int32_t GetBathVisitorNum(int32_t /*xi*/, int32_t /*yi*/, const game::Human* /*exclude*/) const {
        return 0;
    }
    void ResetQualityCache();
    void SetQualityCache();

    // The frame in which the qualities were last worked out; -1 if they must be worked out again.
    int32_t lastCacheUpdateTime_ = -1;

    // ---- Runways. Each search returns the first one that fits, or null.

    void InitRunWays();  // finds the runway of a new game by its chips
    // Lays the chips of a template. Its last cell lies on `end`, and it replaces what is there.
    Ref<RunWay> BuildRunway(int32_t pattern, const Location& end);
    void Destruct(RunWay& runway);

    // The one whose rectangle contains this point of the screen.
    Ref<RunWay> GetRunway(int32_t x, int32_t y) const;
    Ref<RunWay> GetRunway(const Location& loc) const;
    Ref<RunWay> GetRunway(int32_t id) const;
    Ref<RunWay> GetRunway(const game::Human& plane) const;  // the one that the aircraft has reserved

    std::vector<Ref<RunWay>> runways_;
    CellGrid<Ref<RunWay>> runwayMap_;

    // ---- Apron (the search itself is a PlaneSearch)

    static const RouteGroup kAirfield;  // taxiways, runways and the apron

    // The points of the screen through which an aircraft drives; the last one is `to`. `route` gets the
    // cells. If `priorityDir` isn't -1, the first step goes in that direction if possible.
    std::vector<Point> GetPlaneRoute(const Point& pos, const Point& to, std::vector<Location>& route,
                                     RouteGroup routeGroup, int32_t priorityDir);
    // The same, over the whole airfield.
    std::vector<Point> GetPlaneRoute(const Point& pos, const Point& to, std::vector<Location>& route,
                                     int32_t priorityDir);
    void UpdateApron();  // if updateApron_ is set, finds the lanes and paints their lines

    bool updateApron_ = true;
    CellGrid<int32_t> planeCorrectMap_;  // how expensive a step onto each cell is for an aircraft, in percent
    CellGrid<uint8_t> debugApronMap_;    // cells for the play screen to mark; the game leaves it empty

    // ---- Changes: some of what is worked out anew after every batch of edits

    // With `show`, here and below, facilities and runways say in a balloon whether they are better or worse
    // than before.
    void UpdateAroundCombination();
    void UpdateAffinity(bool show = false);

    bool fastUpdate_ = false;            // the next time, the facilities aren't worked out again
    std::vector<int32_t> combinations_;  // by record: how many facilities take part in it

    // ---- Mood. An "env" is a garden that gives it: its model, its frame, and the cell of its anchor.

    // Percent of its mood that the first, second … facility of a model gives to the whole airport.
    static constexpr std::array ENVMOOD_RATIOS{50, 40, 30, 20, 10};
    // The share of a facility that has `rank` better ones before it.
    static int32_t EnvMoodShare(int32_t rank, int32_t mood);

    void UpdateMood(bool show = false);
    void UpdateEnvironmentMood();
    // In cells, between the nearest cells of both. NaN if one of them has none.
    static float GetMoodEffectDistance(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                       const VfMapChip& target);
    static float GetMoodEffectDistance(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                       const VfBuilding& target);
    // How many percent of its mood reach the target.
    static int32_t GetMoodEffectRatio(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                      const VfMapChip& target);
    static int32_t GetMoodEffectRatio(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                      const VfBuilding& target);
    // Whether the garden is low and stands behind the facility, so that the visitors there can't see it.
    static bool CheckBack(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                          const VfBuilding& target);

    float envMood_ = 0;
    // All gardens, to find those near a place; null until the set-up.
    Ref<vfw::bsp::BspMap<Building>> bspGardenMap_;

    // ---- Light

    void UpdateLigting() { UpdateLigting(Bounds()); }
    void UpdateLigting(const Rect& area);  // and as far around it as lamps reach
    static int32_t GetAmbientColor();

    // ---- Drawing (in game/map/draw/)

    void DrawMapChipRange(Graphics& g, int32_t xi, int32_t yi, const ChipModel& model, int32_t frame) const;
    void DrawMapChipRange(Graphics& g, const Location& location, int32_t height, const Size& size) const;
    int32_t GetFadeAlpha(float x, float y) const;  // 255, and less within a cell of the map's edge

protected:
    void OnStaticRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                               int32_t groundHeight, int32_t floorHeight, VfBuilding* building) override;
    void OnDynamicRenderMapChip(Graphics& g, VfMapChip& chip, IChipModel& model, int32_t frame,
                                int32_t groundHeight, int32_t floorHeight, VfBuilding* building) override;
    void OnPostStaticRender(Graphics& g) override;
    void OnPostDynamicRender(Graphics& g) override;

    void OnSettingLoaded() override;
    void OnInitialLoad() override;
    void OnLoaded() override;
    void OnSetup(int32_t stage) override;
    void OnEdited() override;
    void OnMapChanged(const Rect& area) override;
    int32_t OnGetDefaultGround(int32_t xi, int32_t yi) override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;
    void ReleaseLinks() override;

private:
    void CollectMarkers();
    // Gives the building another frame, or the cell another top layer, and works out what follows from it.
    void Reshape(VfMapChip& chip, int32_t modelId, int32_t frame);
    List ActiveFacilities(int64_t flag) const;  // finished facilities with this flag, in the map's order

    void UpdateMapChanged(bool show) { UpdateMapChanged(Bounds(), show); }
    void UpdateMapChanged(const Rect& area, bool show);
    void UpdateAllInTurn(const Rect& area, bool show);
    void FollowLand(bool entrancesChanged);
    void UpdateLot();  // works out the rectangle around all land, which belongs to the player
    void UpdateGates();
    void UpdateEntrances();
    void UpdateMapchipBorders() { UpdateMapchipBorders(Bounds()); }
    void UpdateMapchipBorders(const Rect& area) { ResetMapchipBorder(area); }

    bool grid_ = false;
    bool firstSetup_ = true;
    std::unique_ptr<PlaneSearch> planeSearch_;
};

}  // namespace tarnwick::map

namespace tarnwick {

extern template class vfw::bsp::BspMap<map::Building>;  // in gamemap/Life.cpp
// In Human.cpp: half of all files ask for the agents.
extern template Array<Ref<game::Human>> velto::framework::component::WorldComponent::GetObjects();

}  // namespace tarnwick
