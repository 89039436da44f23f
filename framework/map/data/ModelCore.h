// What the map knows of a model, whichever table its record is of: how many cells each frame covers, which
// way it faces, whether one can see and walk beneath it, what crossing it costs, and how it is drawn. The
// records make their cores when the tables are loaded.
#pragma once

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "base/Array.h"
#include "framework/map/Grid.h"
#include "framework/map/data/ModelFlags.h"

namespace tarnwick::velto::framework::data {
class BaseData;
class IChipModel;
}  // namespace tarnwick::velto::framework::data

namespace tarnwick::velto::framework::map::data {

class ModelCore : public Object {
    using IChipModel = framework::data::IChipModel;
    using Ints = Array<int32_t>;

public:
    using Flags = ModelFlags;
    static constexpr int32_t CHIP_ERASE = 1000;
    static constexpr int32_t SEBS_PER_FOLDER = 1000;  // the thousands of a set's number choose its folder

    static std::vector<Ref<ModelCore>>& Data(const String& folder);  // by model id; some may be null
    static Ref<ModelCore> GetCore(const IChipModel& record);         // the last that was made for it
    static void UpdateMergeables();

    // ---- Making one. The first of `frames` is the default frame; `spaces` and `rotation` may be null.

    ModelCore(const String& folder, IChipModel& chipModel, int32_t type, int32_t seb, const Ints& frames,
              int32_t widthNum, int32_t heightNum, const Ints& spaces, const Ref<ChipRotation>& rotation);
    ModelCore(const ModelCore&) = delete;
    ~ModelCore() override;
    void SetRoute(const Ints& groups, int32_t costOK, int32_t costNG);
    void SetEditor(int32_t displayFrame, const Array<Ints>& randomFrames, int32_t fillInterval);
    void SetFlag(Flags flag, bool on);
    void SetBuildInfo(int64_t buildTime, bool realtime);

    String folder_;
    int32_t type_;  // -1, or 0 to 63: the map keeps a list of the buildings of each type
    int32_t editorFrame_ = 0;
    int32_t seb_;  // -1 for none
    int32_t frame_;
    Array<Ints> random_ = Array<Ints>(0);  // frames to choose from when it is built, each with its weight
    int32_t fillInterval_ = 0;
    Ref<ChipRotation> rotation_;
    Size size_;
    Ints spaceFrames_ = Ints(0);  // -1 alone: all
    Ints moveGroups_;
    int32_t moveCostOK_ = 0;
    int32_t moveCostNG_ = 0;
    Flags coreFlag_{};
    int64_t buildTime_ = 0;
    bool isBuildRealtime_ = false;
    bool isMergeable_ = false;
    const TypeInfo* typeExtension_ = nullptr;  // the VfBuildingExtension that its buildings get

    // ---- Its record

    IChipModel& ChipModel() const { return *chipModel_; }
    framework::data::BaseData& Record() const { return *record_; }
    int32_t Id() const;
    String Name() const;
    bool Check(int64_t bits) const;

    // ---- Its frames

    bool Check(Flags flag) const { return static_cast<int32_t>(coreFlag_) & static_cast<int32_t>(flag); }
    int32_t GetFrame() const { return frame_; }
    Ref<teskel::ui::ResourceManager> GetResource() const;
    Ref<teskel::ui::Seb> GetSeb() const;
    Ref<teskel::ui::Seb> GetObjectSeb(int32_t seb) const;  // of a chip object; -1 is the model's own
    Array<Ref<teskel::ui::Image>> GetImageList() const;

    // Directions as in Dir, -1 where there is none.
    int32_t GetRotation(int32_t frame) const;
    int32_t GetRotationBase() const;
    int32_t GetRotationNum() const;
    bool CheckRotate() const { return GetRotationNum() > 1; }
    int32_t GetRotationFrame(int32_t dir) const;
    bool GetRotationFlip(int32_t dir) const;

    bool IsTurned(int32_t frame) const;  // mirrored, or at right angles to its base: width and height swap
    Size GetSize(int32_t frame) const;
    bool CheckSpace(int32_t frame) const;  // what lies beneath this frame is still drawn and walked

    // ---- Its structure. Null or 0 for what it hasn't.

    ChipStructure* Structure() const;
    const FrameSet* GetFrameSet(int32_t frame) const;
    bool Passing() const;
    void SetPassing(bool passing);

    int32_t GetNodeGroupNum(int32_t frame) const;
    const std::vector<ChipNode>* GetUsageNodes(int32_t frame, int32_t nodeGroup) const;
    int32_t GetUsageNodeNum(int32_t frame, int32_t nodeGroup) const;
    int32_t GetUsageCapacity(int32_t frame, int32_t nodeGroup) const;
    const ChipNode* GetUsageNode(int32_t frame, int32_t nodeGroup, int32_t nodeId) const;
    const std::vector<ChipNode>* GetQueueNodes(int32_t frame, int32_t nodeGroup) const;
    int32_t GetQueueNodeNum(int32_t frame, int32_t nodeGroup) const;
    const ChipNode* GetQueueNode(int32_t frame, int32_t nodeGroup, int32_t nodeId) const;
    const QueueData* GetQueueData(int32_t frame, int32_t nodeGroup) const;

    // ---- Its pieces of one depth each, cut when first asked for. Null without a sprite set.

    const RenderContents* GetRenderContents(const VfMap& map, int32_t frame, bool front) const;
    const Grid<std::array<int32_t, 2>>* GetRenderDepth(const VfMap& map, int32_t frame, bool topMost) const;

    // ---- Drawing at a point of the screen, h above it

    void Draw(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map, int32_t anchor,
              const Ref<ModelCore>& ground, bool drawObjects, const VfMapChip* mc = nullptr,
              ShadeStyles shadeStyle = ShadeStyles::None, bool shadeLeft = false,
              bool shadeRight = false) const;
    void DrawShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, ShadeStyles shadeStyle,
                     int32_t emissiveColor) const;
    void DrawShadeChip(Graphics& g, float x, float y, const VfMapChip& mc, int32_t frame, int32_t layer,
                       bool drawLeft, bool drawRight, bool plane = true) const;
    Point GetDrawPosition(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                          int32_t anchor) const;

    // ---- Drawing on the map, each piece under its depth

    static inline bool RenderObject = false;  // a building is drawing its chip objects

    void Render(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, const Point& offset,
                bool renderObjects) const;
    void Render(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, ShadeStyles shadeStyle,
                int32_t emissiveColor, const Point& offset, bool renderObjects) const;
    void RenderShading(Graphics& g, const VfMapChip& mc, int32_t h, int32_t frame, ShadeStyles shadeStyle,
                       int32_t emissiveColor, const Point& offset, bool renderObjects) const;
    void Render(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                bool renderObjects) const;
    void Render(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t frame, const VfMap& map,
                const VfMapChip* mc, ShadeStyles shade, const Point& offset, bool renderObjects) const;
    // A frame of another sprite set, cut as the model's frame is.
    void RenderSeb(Graphics& g, int32_t x, int32_t y, int32_t h, int32_t modelFrame, teskel::ui::Seb& seb,
                   int32_t frame, const VfMap& map, DepthLayer depthLayer, float depthOffset) const;

private:
    using CoreTable = std::unordered_map<const IChipModel*, ModelCore*>;
    static const std::shared_ptr<CoreTable>& ModelToCoreTable();

    MapFolder* home_;
    Ref<framework::data::BaseData> record_;
    IChipModel* chipModel_;  // the same object
    std::shared_ptr<CoreTable> table_;
    mutable std::vector<bool> spaceTable_;
    // [front][turned], by the frame without its flip marker
    mutable std::vector<std::unique_ptr<RenderContents>> renderContents_[2][2];
};

}  // namespace tarnwick::velto::framework::map::data
