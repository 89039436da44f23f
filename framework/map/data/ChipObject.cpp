/*
 * Copies, resets and stores an object that belongs to a chip's picture. A clone starts without
 * links and tasks; whoever makes it may set original_, from which Reset later takes the look back.
 * There are two records: Load and Save handle the look alone, while Serialize and Deserialize add
 * a version, the transparency, the offset and the waiting tasks. Both share the helpers for the
 * look, so a change to those alters both formats at once.
 */
#include "framework/map/data/ChipObject.h"

#include "base/common/ver/ToolVersions.h"
#include "framework/map/Records.h"

namespace tarnwick::velto::framework::map::data {
namespace {

// The two records count their versions separately: the first number is compared with the map
// editor's version, the others with that of the saved record. A saved record of version 1 has a
// layer but no offset.
constexpr int32_t kEditorVersionWithLayer = 2;
constexpr int32_t kVersionWithLayer = 1, kVersionWithOffset = 2;

// Both records begin alike.
void WriteLook(OutputStream& stream, const ChipObject& object) {
    for (const int32_t number : {object.Id, object.Seb, object.Frame})
        StreamUtil::WriteInt(stream, number);
    StreamUtil::WriteBoolean(stream, object.Show);
    StreamUtil::WriteBoolean(stream, object.Play);
    StreamUtil::WriteByte(stream, static_cast<int32_t>(object.Layer));
    StreamUtil::WriteInt(stream, object.PlayEnd);
    StreamUtil::WriteInt(stream, object.PlayWait);
}

void ReadLook(InputStream& stream, ChipObject& object, bool withLayer) {
    for (int32_t* number : {&object.Id, &object.Seb, &object.Frame})
        *number = StreamUtil::ReadInt(stream);
    object.Show = StreamUtil::ReadBoolean(stream);
    object.Play = StreamUtil::ReadBoolean(stream);
    // Without a layer in the record, the object keeps the one it has.
    if (withLayer) object.Layer = static_cast<ChipObject::Layers>(StreamUtil::ReadByte(stream));
    object.PlayEnd = StreamUtil::ReadInt(stream);
    object.PlayWait = StreamUtil::ReadInt(stream);
}

ChipObject::Task ReadTask(InputStream& stream) {
    ChipObject::Task task({}, StreamUtil::ReadString(stream));
    task.frame_ = StreamUtil::ReadInt(stream);
    task.param_.resize(StreamUtil::ReadCount(stream, sizeof(int32_t)));
    // The first number tells the kind of a task, so an empty list can't be carried out and is
    // refused.
    CheckRecord(!task.param_.empty(), u"a task of no kind");
    for (int32_t& number : task.param_)
        number = StreamUtil::ReadInt(stream);
    return task;
}

}  // namespace

Ref<ChipObject> ChipObject::Clone() const {
    // Copies every field first, so a field added later is cloned too unless it is cleared below.
    const auto clone = New<ChipObject>(*this);
    clone->original_ = nullptr;
    clone->building_ = nullptr;
    clone->KeepFlip = false;
    clone->task_.clear();
    return clone;
}

void ChipObject::Reset() {
    // Without an original there is nothing to go back to, and even the tasks stay.
    if (!original_) return;
    Seb = original_->Seb;
    Frame = original_->Frame;
    Show = original_->Show;
    Play = original_->Play;
    PlayEnd = original_->PlayEnd;
    PlayWait = original_->PlayWait;
    // Alpha and Offset return to fixed values, not to those of the original. Id and Layer aren't
    // touched.
    Alpha = 255;
    Offset = Point();
    task_.clear();
}

void ChipObject::Load(InputStream& stream) {
    ReadLook(stream, *this, common::ver::ToolVersions::MapEditor().Version() >= kEditorVersionWithLayer);
}

void ChipObject::Save(OutputStream& stream) const {
    WriteLook(stream, *this);
}

void ChipObject::Serialize(OutputStream& stream) const {
    // WriteLook includes the layer and the offset follows below, so the version written must be
    // one that has both.
    StreamUtil::WriteVersion(stream, kVersionWithOffset);
    WriteLook(stream, *this);
    StreamUtil::WriteInt(stream, Alpha);
    StreamUtil::WritePoint(stream, Offset);
    WriteCount(stream, task_.size());
    for (const Task& task : task_) {
        StreamUtil::WriteString(stream, task.key_);
        StreamUtil::WriteInt(stream, task.frame_);
        WriteCount(stream, task.param_.size());
        for (const int32_t number : task.param_)
            StreamUtil::WriteInt(stream, number);
    }
}

void ChipObject::Deserialize(InputStream& stream) {
    // Has to be read first, because the two checks below ask the stream for its version.
    const auto version = StreamUtil::ReadVersion(stream);
    ReadLook(stream, *this, stream.Version() >= kVersionWithLayer);
    Alpha = StreamUtil::ReadInt(stream);
    if (stream.Version() >= kVersionWithOffset) Offset = StreamUtil::ReadPoint(stream);
    // Emptied first, so that reading into a used object doesn't add to its old tasks.
    task_.clear();
    for (int32_t count = StreamUtil::ReadCount(stream, 3 * sizeof(int32_t)); count > 0; count--)
        task_.push_back(ReadTask(stream));
}

}  // namespace tarnwick::velto::framework::map::data
