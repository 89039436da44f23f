// A building's model and what comes with it: chip objects, their values, and the extension.
#include <algorithm>

#include "framework/map/VfBuilding.h"
#include "framework/map/VfBuildingExtension.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/data/ModelCore.h"

namespace tarnwick::velto::framework::map {

// Objects may outlive the building in other hands, so their pointers back to it are cleared first.
VfBuilding::~VfBuilding() {
    SetObjects({});
}

// Sets the place but no model: SetModelId looks that up through the map, so it has to come after
// this.
void VfBuilding::Init(VfMap* map, int32_t xi, int32_t yi) {
    map_ = map;
    xi_ = xi;
    yi_ = yi;
    name_ = u"";
    mapchips_ = {};
    values_.clear();
}

// Only the building's own side is cut. Unlike Vacate, this leaves the chips' references to the
// building as they are.
void VfBuilding::ReleaseLinks() {
    map_ = nullptr;
    mapchips_ = {};
    isDisposed_ = true;
}

String VfBuilding::ToString() const {
    return u"(" + String::Of(xi_) + u"," + String::Of(yi_) + u") [" + String::Of(modelId_) + u"]" +
           (core_ ? core_->Name() : nullptr);
}

// Serves for a new model and for a mere turn, and returns false if neither the model nor the frame
// changes. Core and frame are set before the rest, because the extension, the queues and the frame
// set are all derived from them.
bool VfBuilding::SetModelId(int32_t id, int32_t frame) {
    const Ref<data::ModelCore>& core = Map().Folder().Core(id);
    const bool isTurned = core == core_;
    if (isTurned && frame == frame_) return false;
    if (core_ && !isTurned) Map().buildingsInTables_ = 0;
    core_ = core;
    // Taken from the core found, not from the id asked for; -1 if there is none.
    modelId_ = core ? core->Id() : -1;
    frame_ = frame;
    NoteChange();
    SetFukidashiObject(nullptr);
    // A turn keeps the extension along with its state. Only another model gets a new one.
    if (!isTurned) extension_ = MakeExtension();
    if (core_) LayOutQueues();

    std::vector<Ref<data::ChipObject>> objects;
    if (const data::FrameSet* set = GetFrameSet()) {
        // Each building moves copies of its own. Clone clears original_, so the link that Reset
        // needs is set after it.
        for (const auto& original : set->Objects)
            objects.emplace_back(original->Clone())->original_ = original;
    }
    SetObjects(std::move(objects));
    return true;
}

// Changes only the picture: objects, queues and balloon stay those of the frame before, unlike
// with SetModelId.
void VfBuilding::SetFrame(int32_t frame, bool refresh) {
    if (frame != frame_ && refresh) Map().RefreshWorld();
    frame_ = frame;
    NoteChange();
}

// Marks the cells of the chips held at this moment, so it does nothing for a building that has
// none yet.
void VfBuilding::NoteChange() const {
    for (const VfMapChip* chip : mapchips_)
        Map().NoteChangedCell(chip->Xi(), chip->Yi());
}

const data::FrameSet* VfBuilding::GetFrameSet() const {
    return core_ ? core_->GetFrameSet(frame_) : nullptr;
}

const data::QueueData* VfBuilding::GetQueueData(int32_t nodeGroup) const {
    return core_->GetQueueData(frame_, nodeGroup);
}

Ref<teskel::ui::Seb> VfBuilding::GetSeb() const {
    return core_->GetSeb();
}

bool VfBuilding::Check(data::ModelFlags flag) const {
    return core_ && core_->Check(flag);
}

bool VfBuilding::Check(int64_t bits) const {
    return core_ && core_->Check(bits);
}

int32_t VfBuilding::GetRotation() const {
    return core_ ? core_->GetRotation(frame_) : -1;
}

int32_t VfBuilding::GetRotationBase() const {
    return core_ ? core_->GetRotationBase() : -1;
}

// A building under construction is no space, whatever its model says.
bool VfBuilding::IsSpace() const {
    return !IsConstructing() && core_->CheckSpace(frame_);
}

// The flag NonDynamics counts only as long as there are no objects. A building without a model is
// dynamic too.
bool VfBuilding::IsDynamicRender() const {
    return !Check(data::ModelFlags::NonDynamics) || !objects_.empty();
}

// ---- Its moving parts

// Agents hold the objects that they move, also those of a frame before.
void VfBuilding::SetObjects(std::vector<Ref<data::ChipObject>> objects) {
    for (const auto& object : objects_)
        object->building_ = nullptr;
    // The old objects are released before the new ones are bound, so an object in both lists ends
    // up with its building.
    objects_ = std::move(objects);
    for (const auto& object : objects_)
        object->building_ = this;
}

void VfBuilding::ResetObjects() {
    for (const auto& object : objects_)
        object->Reset();
    values_.clear();
    // The local reference keeps the extension alive even if the call gives the building another
    // one.
    if (const auto extension = extension_) extension->OnResetObjects();
}

int32_t VfBuilding::GetParameter(const String& key, int32_t defaultValue) const {
    const auto found = std::ranges::find(values_, key, &std::pair<String, int32_t>::first);
    return found == values_.end() ? defaultValue : found->second;
}

// Replaces the value of a known key, so each key occurs once and GetParameter may stop at the
// first match.
void VfBuilding::SetParameter(const String& key, int32_t value) {
    const auto found = std::ranges::find(values_, key, &std::pair<String, int32_t>::first);
    if (found == values_.end()) {
        values_.emplace_back(key, value);
    } else {
        found->second = value;
    }
}

// Returns the extension without storing it. During its Init, extension_ is therefore still the one
// before.
Ref<VfBuildingExtension> VfBuilding::MakeExtension() {
    if (!core_ || !core_->typeExtension_) return nullptr;
    const auto extension = Cast<VfBuildingExtension>(core_->typeExtension_->Create());
    extension->Init(*this);
    return extension;
}

// ---- Its balloon

PointF VfBuilding::GetFukidashiPosition() const {
    // The height is that of the floor below the centre, not of the building.
    PointF position = GetCenter();
    position.H = static_cast<float>(Map().GetFloorHeight(position.X, position.Y));
    return position;
}

component::WorldComponent* VfBuilding::FukidashiWorld() const {
    return map_ ? map_->World() : nullptr;
}

bool VfBuilding::IgnoresFukidashi() const {
    return Map().IgnoreFukidashi();
}

}  // namespace tarnwick::velto::framework::map
