// A chip's layers, its life and its record. What follows from the layers is in VfMapChipSurface.cpp.
#include "framework/map/VfMapChip.h"

#include <algorithm>

#include "framework/map/CellArea.h"
#include "framework/map/Records.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/MergeChipSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/vfmap/EarlierContent.h"

namespace tarnwick::velto::framework::map {

using data::ModelCore;

// ---- Layer

void Layer::SetModelId(int32_t modelId, int32_t frame) {
    *this = Layer(*mc_, modelId, frame);
    // The assignment above rebuilds the layer in place with the same chip, so mc_ still points to
    // its owner here. The constructor cuts both numbers to 16 bits, the width in which Serialize
    // writes them.
    mc_->NoteChange();
}

const Ref<ModelCore>& Layer::Core() const {
    return mc_->Map().Folder().Core(modelId_);
}

// A null core turns the layer into an empty one with the id -1. The frame number is kept in either
// case, so a caller that changes the model has to set a fitting frame itself.
void Layer::SetCore(const Ref<ModelCore>& core) {
    SetModelId(core ? core->Id() : -1);
}

// An empty layer counts as space, so a walk down the stack goes past it. The test for -1 comes
// first because such a layer has no model to ask.
bool Layer::IsSpace() const {
    return modelId_ == -1 || Core()->CheckSpace(frame_);
}

bool Layer::Check(data::ModelFlags flag) const {
    return modelId_ != -1 && Core()->Check(flag);
}

bool Layer::Check(int64_t bits) const {
    return modelId_ != -1 && Core()->Check(bits);
}

const data::FrameSet* Layer::GetFrameSet() const {
    return modelId_ == -1 ? nullptr : Core()->GetFrameSet(frame_);
}

// ---- Where it is

void VfMapChip::Init(VfMap& map, int32_t floor, int32_t xi, int32_t yi) {
    map_ = &map;
    // Floor 1, x 3 and y 4 are packed as 1 << 24 | 3 << 12 | 4 = 0x01003004. Each coordinate has
    // 12 bits, so it must lie between 0 and 4095.
    base_ = Pack(floor, xi, yi);
    layers_.clear();
    neighbor_ = {};
    Depth.Init();
    surfaceColor_ = pointColor_ = -1;
}

String VfMapChip::ToString() const {
    const Ref<ModelCore>& core = Core();
    return u"(" + String::Of(Xi()) + u"," + String::Of(Yi()) + u") [" + String::Of(ModelId()) + u"]" +
           (core ? core->Name() : nullptr);
}

int32_t VfMapChip::X() const {
    return Map().GetCellPosition(Xi(), Yi()).X;
}

int32_t VfMapChip::Y() const {
    return Map().GetCellPosition(Xi(), Yi()).Y;
}

Point VfMapChip::GetCenter() const {
    return {X() + Map().SIZE_W() / 2, Y() + Map().SIZE_H() / 2};
}

void VfMapChip::NoteChange() const {
    // Layers can be changed while the chip has no map yet; there is nobody to tell then.
    if (map_) map_->NoteChangedCell(Xi(), Yi());
}

// ---- What stands on it

void VfMapChip::SetBuilding(const Ref<VfBuilding>& building) {
    building_ = building;
    NoteChange();
}

bool VfMapChip::IsSubstantialBuilding() const {
    // Of the chips that share a building, only the one at its own position answers true. Merge
    // relies on this to treat the building from a single chip.
    return building_ && building_->xi_ == Xi() && building_->yi_ == Yi();
}

bool VfMapChip::IsConstructing() const {
    return building_ && building_->IsConstructing();
}

int32_t VfMapChip::ModelId() const {
    // ModelId, Frame and Core choose their source in the same order, building before top layer.
    // They must stay alike, or a frame would be looked up in the wrong model.
    return building_ ? building_->ModelId() : layers_.empty() ? -1 : layers_[0].ModelId();
}

int32_t VfMapChip::Frame() const {
    return building_ ? building_->Frame() : layers_.empty() ? 0 : layers_[0].Frame();
}

const Ref<ModelCore>& VfMapChip::Core() const {
    // A shared null reference, so that a bare chip has something to return by reference.
    static const Ref<ModelCore> none;
    return building_ ? building_->Core() : layers_.empty() ? none : layers_[0].Core();
}

bool VfMapChip::Check(data::ModelFlags flag) const {
    return Core() && Core()->Check(flag);
}

bool VfMapChip::CheckSpace() const {
    // Unlike Check, this needs a model on the chip. GetOverlapChips and TakeMerged call it only
    // where a building stands.
    return Core()->CheckSpace(Frame());
}

const data::FrameSet* VfMapChip::GetFrameSet() const {
    return Core() ? Core()->GetFrameSet(Frame()) : nullptr;
}

int32_t VfMapChip::GetRotation() const {
    return Core() ? Core()->GetRotation(Frame()) : -1;
}

int32_t VfMapChip::GetRotationBase() const {
    return Core() ? Core()->GetRotationBase() : -1;
}

std::vector<std::array<int32_t, 2>> VfMapChip::GetOverlapChips() const {
    std::vector<std::array<int32_t, 2>> models;
    if (building_) {
        models.push_back({ModelId(), Frame()});
        // A building that is not space hides the layers, so they are listed only beneath one that
        // is.
        if (!CheckSpace()) return models;
    }
    for (const Layer& layer : VisibleLayers())
        models.push_back({layer.ModelId(), layer.Frame()});
    return models;
}

const Grid<uint8_t>& VfMapChip::GetObstacle(Point& offset) const {
    const data::FrameSet* set = GetFrameSet();
    if (!set) ThrowNullReference();
    // A large building has one obstacle grid for all its cells. The chip one cell along x from its
    // origin begins at (SUB_CELLS, 0); a layer's model begins at (0, 0).
    offset = building_ ? Point(building_->OffsetOf(*this)) * ViewMode::SUB_CELLS : Point();
    return set->Obstacle;
}

std::optional<VfMapChip::Obstacles> VfMapChip::GetObstacle() const {
    Point offset;
    const Grid<uint8_t>& all = GetObstacle(offset);
    // No value means that the frame has no obstacles. A chip without a frame set doesn't get this
    // far, as the overload above throws.
    if (all.IsEmpty()) return std::nullopt;
    Obstacles own;
    for (const auto [x, y] : CellsOf({0, 0, ViewMode::SUB_CELLS, ViewMode::SUB_CELLS}))
        own[y][x] = all[offset.Y + y][offset.X + x];
    return own;
}

// ---- Its layers

std::span<const Layer> VfMapChip::VisibleLayers() const {
    // The first solid layer is itself visible, hence the + 1: of space, space, solid, solid the
    // first three are returned. The span points into layers_, so it must not be used after a push
    // or a pop.
    const auto solid = std::ranges::find_if_not(layers_, &Layer::IsSpace);
    return {layers_.begin(), solid == layers_.end() ? solid : solid + 1};
}

void VfMapChip::PushLayer(int32_t modelId, int32_t frame) {
    if (Length() >= kMaxLayers) throw InvalidOperationException(u"too many layers on " + ToString());
    // The top is the front of the vector, so every push moves the other layers down by one index
    // and makes references to them invalid.
    layers_.emplace(layers_.begin(), *this, modelId, frame);
    NoteChange();
}

void VfMapChip::PopLayer() {
    if (layers_.empty()) return;
    layers_.erase(layers_.begin());
    NoteChange();
}

void VfMapChip::SetModelId(int32_t modelId, int32_t frame) {
    if (layers_.empty()) return PushLayer(modelId, frame);
    layers_[0].SetModelId(modelId, frame);
}

void VfMapChip::BuildEnd(bool) {
    if (!Core() || !Map().IsLoaded()) return;
    // Merging comes before the costs, because it may give the chip another frame and the costs are
    // read from the frame.
    Map().MergeAround(Xi(), Yi());
    UpdateNeighborCost();
}

void VfMapChip::DestructEnd(bool) {
    PopLayer();
    SetBuilding(nullptr);
    BuildEnd(false);
}

void VfMapChip::Merge() {
    const VfMap& map = Map();
    data::MergeChipSet::Around around;
    // The first index is x: around[1][1] is this chip and around[0][1] its neighbour at x - 1.
    // Beyond the map the entry is null.
    for (const auto [x, y] : CellsOf({0, 0, 3, 3}))
        around[x][y] = map.GetChipFromLocation(Xi() + x - 1, Yi() + y - 1);

    // Solid layers are merged first, because they decide which of the layers below can be seen.
    for (const bool space : {false, true}) {
        for (const auto& set : map.Folder().MergeSets) {
            // Layer -1 stands for the building, which is offered only at its anchor so that it
            // isn't merged once for each cell it covers.
            for (int32_t layer = IsSubstantialBuilding() ? -1 : 0; layer < Length(); layer++) {
                int32_t modelId, frame;
                if (!set->Merge(map, *this, layer, around, modelId, frame)) continue;
                // The pass is matched with the new frame, not the present one. A set is therefore
                // asked in both passes, and a result that belongs to the other pass is dropped.
                if (map.Folder().Core(modelId)->CheckSpace(frame) == space) TakeMerged(layer, modelId, frame);
            }
        }
    }
}

// When cells are merged, their walls, heights and routes have already been worked out. If the new frame has
// others than the old one, this is done again here.
void VfMapChip::TakeMerged(int32_t layer, int32_t modelId, int32_t frame) {
    const auto build = [&] {
        return layer == -1 ? std::pair(GetFrameSet(), CheckSpace())
                           : std::pair(Item(layer).GetFrameSet(), Item(layer).IsSpace());
    };
    // Must be taken before the model is replaced below, since build() reads the chip as it is at
    // that moment.
    const auto before = build();
    if (layer == -1) {
        building_->SetModelId(modelId, frame);
    } else {
        Item(layer).SetModelId(modelId, frame);
    }
    if (!Map().IsLoaded() || build() == before) return;
    // A building's new frame concerns all the cells it covers, a layer's only this one.
    Map().Refit(layer == -1 ? building_->GetFootprint() : Rect(Xi(), Yi(), 1, 1));
}

void VfMapChip::InfluenceAround(int32_t range) {
    constexpr int32_t kRangeBehind = 2;  // towards smaller x and y, whatever the range is
    VfMap& map = Map();
    // At (10,10) with a range of 3 this is Rect(8, 8, 6, 6), which is 8 to 13 on both axes. The
    // part beyond the map is cut off below.
    const Rect area(Xi() - kRangeBehind, Yi() - kRangeBehind, kRangeBehind + 1 + range,
                    kRangeBehind + 1 + range);
    for (const auto [x, y] : CellsOf(Overlap(area, map.Bounds()))) {
        const VfMapChip& other = map.GetMapchip(x, y);
        if (other.layers_.empty() || !other.building_ || other.building_ == building_) continue;
        // A large building is met on several cells but must be listed once.
        if (std::ranges::count(map.influenceBuildings_, other.building_) == 0) {
            map.influenceBuildings_.push_back(other.building_);
        }
    }
}

int32_t VfMapChip::GetSurfaceColor(int32_t emissiveColor) const {
    if (surfaceColor_ == -1) return -1;
    const teskel::type::Color glow = emissiveColor;
    return teskel::type::Color(surfaceColor_.R() + glow.R(), surfaceColor_.G() + glow.G(),
                               surfaceColor_.B() + glow.B());
}

// ---- Records

void VfMapChip::Load(InputStream& stream) {
    ReadLayers(stream);
}

void VfMapChip::ReadLayers(InputStream& stream) {
    constexpr int32_t kLayerBytes = 4;
    const data::MapFolder& folder = Map().Folder();
    EarlierContent* const earlier = EarlierContent::Reading;
    layers_.clear();
    for (int32_t count = CheckCount(stream, StreamUtil::ReadByte(stream), kLayerBytes); count > 0; count--) {
        const int32_t modelId = StreamUtil::ReadShort(stream);
        int32_t frame = StreamUtil::ReadShort(stream);
        // Both shorts have been read by now, so leaving this layer out doesn't shift the reading
        // of the next. An unknown model is accepted only while earlier content is read; the chip
        // is then noted once for each layer it loses.
        if (modelId != -1 && !folder.HasModel(modelId)) {
            CheckRecord(earlier, u"the model of a layer");
            earlier->ThinnedChips.push_back(this);
            continue;
        }
        if (modelId != -1 && earlier) frame = EarlierContent::KnownFrame(*folder.Core(modelId), frame);
        // Layers are stored from the top down, so they are appended here rather than pushed, which
        // would turn the stack over.
        layers_.emplace_back(*this, modelId, frame);
    }
}

void VfMapChip::Serialize(OutputStream& stream) const {
    // Deserialize reads the same fields in the same order, so the two must be changed together.
    // The building is written as its index in the map.
    StreamUtil::WriteInt(stream, base_);
    StreamUtil::WriteByte(stream, Length());
    for (const Layer& layer : layers_) {
        StreamUtil::WriteShort(stream, layer.ModelId());
        StreamUtil::WriteShort(stream, layer.Frame());
    }
    StreamUtil::WriteInt(stream, Map().IndexOf(building_.Get()));
    OnSerialize(stream);
}

void VfMapChip::Deserialize(InputStream& stream) {
    // The position isn't restored but compared, floor included, so Init must already have put the
    // chip in its place.
    CheckRecord(StreamUtil::ReadUnsignedInt(stream) == base_, u"the position of a chip");
    ReadLayers(stream);
    // The map's buildings must be there before its chips are read, in the order they had when the
    // index was written.
    building_ = Map().GetBuilding(StreamUtil::ReadInt(stream));
    OnDeserialize(stream);
}

}  // namespace tarnwick::velto::framework::map
