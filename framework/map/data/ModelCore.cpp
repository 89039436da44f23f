/*
 * Answers what maps ask of a model: its pictures, its turned frames and size, and the nodes and
 * queues of its frames. Constructing a core enters it in a table by its chip model, where GetCore
 * finds it. Its structure is not held by the core but looked up in the folder by the model's id,
 * so those answers are empty until the folder's structures are loaded. Whether a model is
 * mergeable is worked out by UpdateMergeables for all folders at once and goes stale when merge
 * sets change.
 */
#include "framework/map/data/ModelCore.h"

#include <algorithm>

#include "base/teskel/ui/resource/ResourceManager.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/data/BaseData.h"
#include "framework/data/IChipModel.h"
#include "framework/map/data/ChipRotation.h"
#include "framework/map/data/ChipStructure.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/MergeChipSet.h"
#include "framework/map/data/RenderContents.h"

namespace tarnwick::velto::framework::map::data {
namespace {

using teskel::ui::ResourceManager;
using teskel::ui::Seb;

// Null when there is no set, no nodes, or no group of that number, so that the callers below need
// no tests of their own.
const std::vector<ChipNode>* NodesOf(const FrameSet* set, NodeType type, int32_t group) {
    if (!set || set->Nodes.empty()) return nullptr;
    const FrameSet::NodeGroups& groups = At(set->Nodes, static_cast<int32_t>(type));
    return group < std::ssize(groups) ? &At(groups, group) : nullptr;
}

int32_t Count(const std::vector<ChipNode>* nodes) {
    return nodes ? static_cast<int32_t>(nodes->size()) : 0;
}

// Goes by the Id in the node and not by its place, since places that ReadNodes filled for missing
// nodes hold default ones.
const ChipNode* Find(const std::vector<ChipNode>* nodes, int32_t id) {
    if (!nodes) return nullptr;
    const auto found = std::ranges::find(*nodes, id, &ChipNode::Id);
    return found == nodes->end() ? nullptr : &*found;
}

}  // namespace

// Each core holds the table, since cores may be the last things that the program lets go of.
const std::shared_ptr<ModelCore::CoreTable>& ModelCore::ModelToCoreTable() {
    static const auto table = std::make_shared<CoreTable>();
    return table;
}

std::vector<Ref<ModelCore>>& ModelCore::Data(const String& folder) {
    return MapFolder::Of(folder).Cores;
}

// The table holds plain pointers and keeps no core alive. A model without a core gives null.
Ref<ModelCore> ModelCore::GetCore(const IChipModel& record) {
    const auto found = ModelToCoreTable()->find(&record);
    return found == ModelToCoreTable()->end() ? nullptr : RefTo(found->second);
}

void ModelCore::UpdateMergeables() {
    for (const MapFolder* folder : MapFolder::All()) {
        for (const auto& core : folder->Cores) {
            if (!core) continue;
            // Both the cores and the merge sets of a folder have to be loaded before this gives
            // the right answer.
            core->isMergeable_ = std::ranges::any_of(folder->MergeSets, [&](const Ref<MergeChipSet>& set) {
                return set && std::ranges::count(set->modelIds_, core->Id()) > 0;
            });
        }
    }
}

// A later core for the same chip model takes over the entry in the table. The pointer to the
// folder can be kept because MapFolder doesn't erase its entries.
ModelCore::ModelCore(const String& folder, IChipModel& chipModel, int32_t type, int32_t seb,
                     const Ints& frames, int32_t widthNum, int32_t heightNum, const Ints& spaces,
                     const Ref<ChipRotation>& rotation)
    : folder_(folder),
      type_(type),
      seb_(seb),
      frame_(frames.IsNullOrEmpty() ? 0 : frames[0]),
      rotation_(rotation),
      size_(widthNum, heightNum),
      home_(&MapFolder::Of(folder)),
      record_(RefTo(&chipModel.Record())),
      chipModel_(&chipModel),
      table_(ModelToCoreTable()) {
    if (!spaces.IsNull()) spaceFrames_ = spaces;
    // Anything larger than one chip is a building: 1 by 2 is one, 1 by 1 is not.
    SetFlag(Flags::Building, widthNum > 1 || heightNum > 1);
    (*table_)[chipModel_] = this;
}

ModelCore::~ModelCore() {
    const auto found = table_->find(chipModel_);
    // The entry may belong to a newer core of the same chip model by now, and that one must stay
    // findable.
    if (found != table_->end() && found->second == this) table_->erase(found);
}

void ModelCore::SetRoute(const Ints& groups, int32_t costOK, int32_t costNG) {
    moveGroups_ = groups;
    moveCostOK_ = costOK;
    moveCostNG_ = costNG;
}

void ModelCore::SetEditor(int32_t displayFrame, const Array<Ints>& randomFrames, int32_t fillInterval) {
    editorFrame_ = displayFrame;
    if (!randomFrames.IsNull()) random_ = randomFrames;
    fillInterval_ = fillInterval;
}

void ModelCore::SetFlag(Flags flag, bool on) {
    // Goes through int32_t to clear just this bit and leave the others.
    coreFlag_ = on ? coreFlag_ | flag
                   : static_cast<Flags>(static_cast<int32_t>(coreFlag_) & ~static_cast<int32_t>(flag));
}

void ModelCore::SetBuildInfo(int64_t buildTime, bool realtime) {
    buildTime_ = buildTime;
    isBuildRealtime_ = realtime;
}

int32_t ModelCore::Id() const {
    return record_->id_;
}

String ModelCore::Name() const {
    return record_->name_;
}

bool ModelCore::Check(int64_t bits) const {
    return record_->Check(bits);
}

// ---- Its frames

Ref<ResourceManager> ModelCore::GetResource() const {
    return chipModel_->GetResource(seb_);
}

Ref<Seb> ModelCore::GetSeb() const {
    if (seb_ == -1) return nullptr;
    const auto folder = GetResource();
    // The number counts through all folders of resources, and the remainder is the place within
    // this one.
    const int32_t index = seb_ % SEBS_PER_FOLDER;
    // A failure is logged with the model, the folder and the index, and then goes on to the
    // caller. A model whose number is -1 doesn't get here and has no Seb without an error.
    try {
        return folder->seb[index];
    } catch (const std::exception&) {
        // A lambda, so that the length is asked only where the folder is known not to be null.
        const auto count = [&] { return String::Of(folder->seb.IsNull() ? 0 : folder->seb.Length()); };
        teskel::util::Log::Info(u"GetSeb() に失敗:" + Name() + u":" + String::Of(seb_) + u" / res [" +
                                (folder ? folder->ToString() : u"null") + u"] " +
                                (folder ? u"seb [" + String::Of(index) + u"/" + count() + u"]" : u""));
        throw;
    }
}

Ref<Seb> ModelCore::GetObjectSeb(int32_t seb) const {
    // -1 means the model's own Seb; another number picks its folder as well as the place in it.
    return seb == -1 ? GetSeb() : chipModel_->GetResource(seb)->seb[seb % SEBS_PER_FOLDER];
}

Array<Ref<teskel::ui::Image>> ModelCore::GetImageList() const {
    const auto folder = GetResource();
    return folder ? folder->img : nullptr;
}

int32_t ModelCore::GetRotation(int32_t frame) const {
    return rotation_ ? rotation_->DirectionOf(frame) : -1;
}

int32_t ModelCore::GetRotationBase() const {
    return rotation_ ? rotation_->Base(frame_) : -1;
}

int32_t ModelCore::GetRotationNum() const {
    // Counts the directions that have a frame: two entries at -1 give Dir::END - 2.
    return rotation_ ? Dir::END - static_cast<int32_t>(std::ranges::count(rotation_->Frames, -1)) : 0;
}

int32_t ModelCore::GetRotationFrame(int32_t dir) const {
    return rotation_ ? At(rotation_->Frames, dir) : -1;
}

bool ModelCore::GetRotationFlip(int32_t dir) const {
    constexpr int32_t kLastPlainFrame = 999;
    // Frames from 1000 up are flipped: 1003 gives true and 999 false. A direction without a frame
    // is -1 and so gives false as well.
    return GetRotationFrame(dir) > kLastPlainFrame;
}

// True for a flipped frame, and for one that the rotation has across from the model's base frame.
bool ModelCore::IsTurned(int32_t frame) const {
    return Seb::IsFlipFrame(frame) || (rotation_ && rotation_->IsAcross(frame, frame_));
}

Size ModelCore::GetSize(int32_t frame) const {
    // A model of 2 by 3 takes up 3 by 2 when turned. Square ones skip the question, as turning
    // changes nothing.
    return size_.Width != size_.Height && IsTurned(frame) ? Size(size_.Height, size_.Width) : size_;
}

// Builds a table with one flag per frame on the first call and keeps it, so later changes to
// spaceFrames_ would not show. Without a Seb the answer is true and nothing is kept.
bool ModelCore::CheckSpace(int32_t frame) const {
    if (spaceTable_.empty()) {
        const auto seb = GetSeb();
        if (!seb) return true;
        // A single -1 stands for all frames. Otherwise the list names them: 0 and 2 out of four
        // frames give true, false, true, false.
        const bool all = spaceFrames_.Length() == 1 && spaceFrames_[0] == -1;
        for (int32_t i = 0; i < seb->Length(); i++)
            spaceTable_.push_back(all || std::ranges::count(spaceFrames_, i) > 0);
    }
    // The table knows only plain frames, so the flip is taken off first. A frame beyond the table
    // gives false.
    const int32_t plain = Seb::GetRemoveFlipFrame(frame);
    return plain >= 0 && plain < std::ssize(spaceTable_) && spaceTable_[plain];
}

// ---- Its structure

ChipStructure* ModelCore::Structure() const {
    // Once the folder has structures, the model's id must be within the list; its entry may still
    // be null.
    return home_->Structures.empty() ? nullptr : At(home_->Structures, Id()).Get();
}

const FrameSet* ModelCore::GetFrameSet(int32_t frame) const {
    const ChipStructure* structure = Structure();
    return structure ? structure->GetFrameSet(frame) : nullptr;
}

bool ModelCore::Passing() const {
    const ChipStructure* structure = Structure();
    return structure && structure->Passing;
}

void ModelCore::SetPassing(bool passing) {
    // Does nothing for a model without a structure. The flag is kept there and not in the core.
    if (ChipStructure* structure = Structure()) structure->Passing = passing;
}

int32_t ModelCore::GetNodeGroupNum(int32_t frame) const {
    const FrameSet* set = GetFrameSet(frame);
    return set && !set->Nodes.empty() ? static_cast<int32_t>(set->UsageNodes().size()) : 0;
}

const std::vector<ChipNode>* ModelCore::GetUsageNodes(int32_t frame, int32_t nodeGroup) const {
    return NodesOf(GetFrameSet(frame), NodeType::Usage, nodeGroup);
}

// Includes the places that ReadNodes filled for missing nodes: ids 0 and 2 alone count as 3.
int32_t ModelCore::GetUsageNodeNum(int32_t frame, int32_t nodeGroup) const {
    return Count(GetUsageNodes(frame, nodeGroup));
}

int32_t ModelCore::GetUsageCapacity(int32_t frame, int32_t nodeGroup) const {
    const int32_t nodes = GetUsageNodeNum(frame, nodeGroup);
    // No nodes may mean no structure, so that is tested before Structure() is followed. With 4
    // nodes a capacity of 2 gives 2, while 6 or -1 gives 4.
    return nodes == 0 || Structure()->UsageCapacity == -1 ? nodes
                                                          : std::min(nodes, Structure()->UsageCapacity);
}

const ChipNode* ModelCore::GetUsageNode(int32_t frame, int32_t nodeGroup, int32_t nodeId) const {
    return Find(GetUsageNodes(frame, nodeGroup), nodeId);
}

const std::vector<ChipNode>* ModelCore::GetQueueNodes(int32_t frame, int32_t nodeGroup) const {
    return NodesOf(GetFrameSet(frame), NodeType::Queue, nodeGroup);
}

int32_t ModelCore::GetQueueNodeNum(int32_t frame, int32_t nodeGroup) const {
    return Count(GetQueueNodes(frame, nodeGroup));
}

const ChipNode* ModelCore::GetQueueNode(int32_t frame, int32_t nodeGroup, int32_t nodeId) const {
    return Find(GetQueueNodes(frame, nodeGroup), nodeId);
}

const QueueData* ModelCore::GetQueueData(int32_t frame, int32_t nodeGroup) const {
    const FrameSet* set = GetFrameSet(frame);
    // Here nodeGroup is the place in Queue, not the Group that the entry holds. A group beyond the
    // list gives null, even if it has nodes.
    return set && !set->Nodes.empty() && nodeGroup < std::ssize(set->Queue) ? &At(set->Queue, nodeGroup)
                                                                            : nullptr;
}

}  // namespace tarnwick::velto::framework::map::data
