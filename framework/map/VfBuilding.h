// A model placed on the map as one thing, over a rectangle of chips: agents use it and queue for it, it takes
// time to build, and it may have moving parts. The game's facilities and the chart's cities derive from it.
//
// The map makes, moves and removes buildings (VfMap::Build, Replace, Destruct). Whoever holds one beyond that
// finds it disposed. Its sources are in building/: Model, Placement, Geometry, Work, Record; and
// draw/BuildingObjects.cpp.
#pragma once

#include <vector>

#include "framework/map/Grid.h"
#include "framework/map/data/ModelFlags.h"
#include "framework/map/objects/BuildingQueues.h"
#include "framework/world/objects/BalloonHolder.h"

namespace tarnwick::velto::framework::map {

class VfBuilding : public Object, public objects::BuildingQueues, public world::objects::BalloonHolder {
public:
    VfBuilding() = default;
    VfBuilding(const VfBuilding&) = delete;
    ~VfBuilding() override;
    // The map calls it on each building that it makes, also before one is read from a save.
    virtual void Init(VfMap* map, int32_t xi, int32_t yi);
    String ToString() const override;  // "(12,7) [14]Counter"

    String name_ = u"";
    int32_t xi_ = 0, yi_ = 0;  // the anchor: its cell with the largest x and y

    VfMap& Map() const {
        if (!map_) ThrowNullReference();
        return *map_;
    }
    bool HasMap() const { return map_; }
    void SetMap(VfMap* map) { map_ = map; }
    bool IsDisposed() const { return isDisposed_; }

    // ---- Its model

    // False when neither changes; else the balloon goes, and the building gets new objects and extension.
    virtual bool SetModelId(int32_t id, int32_t frame);
    bool SetModelId(int32_t id) { return SetModelId(id, frame_); }
    void SetFrame(int32_t frame, bool refresh);  // nothing but the number changes
    int32_t ModelId() const { return modelId_; }
    int32_t GetModelId() const { return modelId_; }
    const Ref<data::ModelCore>& Core() const { return core_; }
    int32_t Frame() const { return frame_; }
    int32_t GetFrame() const { return frame_; }
    const data::FrameSet* GetFrameSet() const;
    const data::QueueData* GetQueueData(int32_t nodeGroup) const;
    Ref<teskel::ui::Seb> GetSeb() const;
    bool Check(data::ModelFlags flag) const;
    bool Check(int64_t bits) const;  // of the model's record
    int32_t GetRotation() const;
    int32_t GetRotationBase() const;
    bool IsSpace() const;  // the layers under it still count

    virtual int32_t GetUpkeep() { return 0; }
    virtual int32_t GetDestructCost() { return 0; }

    // ---- Where it stands

    Size GetSize() const;
    int32_t GetHeight() const { return 0; }
    Rect GetFootprint() const { return Footprint(xi_, yi_, GetSize()); }
    Location LeftTop() const;
    Location RightBottom() const { return {xi_, yi_}; }
    const Grid<VfMapChip*>& Mapchips() const { return mapchips_; }
    VfMapChip& Mapchip() const;                      // the anchor
    Location OffsetOf(const VfMapChip& chip) const;  // from its first chip
    Point GetCenter() const;
    PointF GetFukidashiPosition() const override;
    // The point or vector, mirrored if the building's frame is.
    PointF GetRotatePoint(const PointF& pos) const;
    PointF GetRotateVector(const PointF& vec) const;

    bool CheckNeighbor(const VfMapChip& chip) const;  // it shares a side with one of the building's
    Rect GetAroundRect(int32_t range) const;
    // By model id, how many other finished buildings and how many plain chips lie within the range.
    std::vector<int32_t> GetAroundChips(int32_t range) const;
    // Whether it hides somebody who stands at this point of the screen.
    bool CheckBlindArea(float x, float y) const;
    bool IsSeenAt(const Point& point) const;  // something that belongs to it has a pixel there

    virtual void UpdateAroundInfluence() {}  // something near it has changed

    // ---- Work: one piece at a time, counted in updates or in milliseconds

    enum class WorkingModes : int32_t { None = -1, Build = 100, Upgrade = 101 };
    struct WorkingData {
        int32_t Id;
        bool Refresh;  // the world is painted anew when it begins and ends
        bool KeepOut;  // route costs are worked out anew when it ends
    };
    // The game's own kinds of work have the ids below 100.
    static void RegistWork(int32_t id, bool refresh, bool keepOut);
    static int32_t RegistWork(bool refresh, bool keepOut);
    static const WorkingData* GetWorkingData(int32_t id);  // null for -1 and for gaps
    static void ForgetRegisteredWork();                    // for tests

    void StartWorking(int32_t mode, int64_t time, bool realtime);
    void StartWorking(WorkingModes mode, int64_t time, bool realtime) {
        StartWorking(static_cast<int32_t>(mode), time, realtime);
    }
    bool Update();  // once a frame; always false
    void CompleteWorking();
    void CancelWorking();  // during the construction, the building goes too

    bool IsWorking() const { return workingMode_ != static_cast<int32_t>(WorkingModes::None); }
    bool IsConstructing() const { return workingMode_ == static_cast<int32_t>(WorkingModes::Build); }
    bool CheckEnable() const { return !IsConstructing(); }
    int32_t WorkingMode() const { return workingMode_; }
    void SetWorkingMode(int32_t mode);
    int64_t WorkingTime() const { return workingTime_; }
    void SetWorkingTime(int64_t time) { workingTime_ = time; }
    int64_t WorkingTimeMax() const { return workingTimeMax_; }
    void SetWorkingTimeMax(int64_t time) { workingTimeMax_ = time; }
    bool WorkingRealTime() const { return workingRealTime_; }
    void SetWorkingRealTime(bool realtime) { workingRealTime_ = realtime; }
    bool IsWorkingAdvance() const { return isWorkingAdvance_; }
    void SetIsWorkingAdvance(bool advance) { isWorkingAdvance_ = advance; }
    int32_t Counter() const { return counter_; }  // updates since the last work began
    void SetCounter(int32_t counter) { counter_ = counter; }

    // ---- Its moving parts, the values that their tasks set, and its model's own behaviour

    const std::vector<Ref<data::ChipObject>>& Objects() const { return objects_; }
    void ResetObjects();
    const std::vector<std::pair<String, int32_t>>& Values() const { return values_; }  // the oldest first
    int32_t GetParameter(const String& key, int32_t defaultValue) const;
    void SetParameter(const String& key, int32_t value);

    Ref<VfBuildingExtension> MakeExtension();
    // Null without one; one of another class is an error.
    template <class T>
    Ref<T> GetExtension() const {
        return Cast<T>(extension_);
    }

    // ---- Drawing its moving parts

    struct RenderObjectData {
        VfBuilding* Building = nullptr;
        int32_t H = 0;
        Ref<teskel::ui::Seb> Seb;
        int32_t Frame = 0;
        map::DepthLayer DepthLayer = map::DepthLayer::Normal;
        float DepthOffset = 0;
        Point Offset;
        Ref<data::ChipObject> Object;

        void Render(Graphics& g) const;
    };

    virtual bool IsDynamicRender() const;
    void RenderObjects(Graphics& g, int32_t h, int32_t frame);
    void RenderSeb(Graphics& g, int32_t h, teskel::ui::Seb& seb, int32_t frame, DepthLayer depthLayer,
                   float depthOffset, const Point& offset) const;
    void RenderSebKeepFlip(Graphics& g, int32_t h, teskel::ui::Seb& seb, int32_t frame, DepthLayer depthLayer,
                           float depthOffset, const Point& offset) const;
    void RenderSeb(Graphics& g, int32_t x, int32_t y, int32_t h, teskel::ui::Seb& seb, int32_t frame,
                   DepthLayer depthLayer) const;
    // Like RenderSeb, but mirrored as the building's chip objects are.
    void RenderSeb2(Graphics& g, int32_t h, teskel::ui::Seb& seb, int32_t frame, DepthLayer depthLayer,
                    float depthOffset, const Point& offset) const;
    void RenderSeb2(Graphics& g, int32_t x, int32_t y, int32_t h, teskel::ui::Seb& seb, int32_t frame,
                    DepthLayer depthLayer) const;

    // ---- Its record

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

protected:
    virtual void OnUpdate() {}
    virtual void OnBuildEnd() {}
    virtual void OnReplaceBegin(int32_t /*xi*/, int32_t /*yi*/, int32_t /*frame*/) {}
    virtual void OnReplaceEnd() {}
    virtual void OnDestructEnd() {}
    virtual void OnStartWorking(int32_t /*mode*/) {}
    virtual void OnCompleteWorking(int32_t /*mode*/) {}
    virtual void OnCancelWorking() {}
    // Before each chip object is drawn: may change `data`, or answer false to leave the object out.
    virtual bool OnRenderObject(Graphics&, const Point& /*pos*/, teskel::ui::Seb&, int32_t /*frame*/,
                                RenderObjectData& /*data*/) {
        return true;
    }
    virtual void OnSerialize(OutputStream&) const {}
    virtual void OnDeserialize(InputStream&) {}

private:
    friend class VfMap;

    component::WorldComponent* FukidashiWorld() const override;
    bool IgnoresFukidashi() const override;

    // Steps of the map's edits
    void BuildEnd();
    void Replace(int32_t xi, int32_t yi, int32_t frame);
    void DestructEnd();  // OnDestructEnd is where a subclass takes it off the map's list
    void InfluenceAround(int32_t range);
    void UpdateNeighborCost();

    void FindChips();  // those under its footprint; they don't know of it yet
    void Occupy();
    void Vacate();
    void NoteChange() const;
    void ReleaseLinks();  // its map goes
    void SetObjects(std::vector<Ref<data::ChipObject>> objects);
    void AdvanceWork();
    void RenderObject(Graphics& g, int32_t h, Ref<data::ChipObject> object);
    void Announce(const teskel::ui::Id& event);

    VfMap* map_ = nullptr;
    Ref<data::ModelCore> core_;
    int32_t modelId_ = -1;
    int32_t frame_ = 0;
    Grid<VfMapChip*> mapchips_;
    bool isDisposed_ = false;
    mutable int32_t listIndex_ = -1;  // where the map has last found it in its list

    int32_t workingMode_ = static_cast<int32_t>(WorkingModes::None);
    int64_t workingTime_ = 0;
    int64_t workingTimeMax_ = 0;
    bool workingRealTime_ = false;
    int64_t workingLastTime_ = 0;  // by the real clock, because work also goes on while the game is closed
    bool isWorkingAdvance_ = true;
    int32_t counter_ = 0;

    std::vector<Ref<data::ChipObject>> objects_;
    std::vector<std::pair<String, int32_t>> values_;
    Ref<VfBuildingExtension> extension_;
};

}  // namespace tarnwick::velto::framework::map
