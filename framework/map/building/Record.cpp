// A building in a saved game. Its chips are found again by the map.
#include "base/Finally.h"
#include "framework/map/Records.h"
#include "framework/map/VfBuilding.h"
#include "framework/map/VfBuildingExtension.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ChipObject.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/MapFolder.h"
#include "framework/map/vfmap/EarlierContent.h"

namespace tarnwick::velto::framework::map {
namespace {

// The content may have fewer objects by now than the save: the others have nothing to be reset to.
std::vector<Ref<data::ChipObject>> ReadObjects(InputStream& stream, const data::FrameSet* set) {
    constexpr int32_t kLeastBytes = 30;
    // The count is checked against the least size of an object before it decides the length of the
    // list.
    std::vector<Ref<data::ChipObject>> objects(
        CheckCount(stream, StreamUtil::ReadShort(stream), kLeastBytes));
    for (size_t i = 0; i < objects.size(); i++) {
        objects[i] = New<data::ChipObject>();
        // Matched by position, which works because SetModelId clones the set's objects in that
        // same order. Without an original, Reset leaves the object alone.
        if (set && i < set->Objects.size()) objects[i]->original_ = set->Objects[i];
        objects[i]->Deserialize(stream);
    }
    return objects;
}

}  // namespace

// Deserialize reads these values in the same order and widths, so both must change together. The
// objects and values are each preceded by their count, and what a derived class adds comes last.
void VfBuilding::Serialize(OutputStream& stream) const {
    for (const int32_t number : {modelId_, xi_, yi_, frame_})
        StreamUtil::WriteShort(stream, number);
    StreamUtil::WriteString(stream, name_);
    StreamUtil::WriteBoolean(stream, isDisposed_);
    StreamUtil::WriteInt(stream, workingMode_);
    StreamUtil::WriteLong(stream, workingTime_);
    StreamUtil::WriteLong(stream, workingTimeMax_);
    StreamUtil::WriteBoolean(stream, workingRealTime_);
    StreamUtil::WriteLong(stream, workingLastTime_);
    StreamUtil::WriteShort(stream, static_cast<int32_t>(objects_.size()));
    for (const auto& object : objects_)
        object->Serialize(stream);
    StreamUtil::WriteShort(stream, static_cast<int32_t>(values_.size()));
    for (const auto& [key, value] : values_) {
        StreamUtil::WriteString(stream, key);
        StreamUtil::WriteInt(stream, value);
    }
    StreamUtil::WriteObject(stream, extension_);
    OnSerialize(stream);
}

void VfBuilding::Deserialize(InputStream& stream) {
    const data::MapFolder& folder = Map().Folder();
    const EarlierContent* const earlier = EarlierContent::Reading;
    const int32_t kind = earlier ? earlier->Kind : -1;
    int32_t modelId = StreamUtil::ReadShort(stream);
    // A model that the content no longer has is replaced by the kind of the earlier content being
    // read. If 40 is unknown and the kind is 7, the building becomes a 7. Without such content the
    // kind is -1, and the check below decides.
    if (!folder.HasModel(modelId)) modelId = kind;
    CheckRecord(folder.HasModel(modelId), u"the model of a building");
    xi_ = StreamUtil::ReadShort(stream);
    yi_ = StreamUtil::ReadShort(stream);
    // Comes before the rest, since the objects and the extension below depend on the model and
    // frame. The objects it clones are replaced by the saved ones.
    SetModelId(modelId, EarlierContent::KnownFrame(*folder.Core(modelId), StreamUtil::ReadShort(stream)));

    name_ = StreamUtil::ReadString(stream);
    isDisposed_ = StreamUtil::ReadBoolean(stream);
    workingMode_ = StreamUtil::ReadInt(stream);
    // Work of an unregistered kind is refused here, because Registered would throw once it is
    // completed or cancelled.
    CheckRecord(!IsWorking() || GetWorkingData(workingMode_), u"the work of a building");
    workingTime_ = StreamUtil::ReadLong(stream);
    workingTimeMax_ = StreamUtil::ReadLong(stream);
    workingRealTime_ = StreamUtil::ReadBoolean(stream);
    workingLastTime_ = StreamUtil::ReadLong(stream);

    SetObjects(ReadObjects(stream, GetFrameSet()));
    values_.clear();
    for (int32_t count = CheckCount(stream, StreamUtil::ReadShort(stream), 2 * sizeof(int32_t)); count > 0;
         count--) {
        // Read in a statement of its own: C++ doesn't fix the order in which arguments are
        // evaluated, and the key comes first in the stream.
        const String key = StreamUtil::ReadString(stream);
        SetParameter(key, StreamUtil::ReadInt(stream));
    }
    // Made anew, since SetModelId keeps the old extension if the model was the same. If the save
    // holds none, this fresh one stays.
    extension_ = MakeExtension();
    if (StreamUtil::ReadBoolean(stream)) {
        CheckRecord(extension_ != nullptr, u"the extension of a building");
        extension_->Deserialize(stream);
    }

    // Runs when the function is left, also by an exception. It holds the real core by copy, taken
    // before the exchange below.
    const Finally itselfAgain([&, own = core_] {
        core_ = own;
        modelId_ = modelId;
    });
    // While the derived class reads its part, the building passes for the earlier kind. Frame,
    // objects and extension remain those of the real model.
    if (kind != -1) {
        core_ = folder.Core(kind);
        modelId_ = kind;
    }
    OnDeserialize(stream);
}

}  // namespace tarnwick::velto::framework::map
