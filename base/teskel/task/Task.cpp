/*
 * Holds the state of tasks, cuts their run into spans of frames, and turns whole chains into a
 * record and back. Each Write method has a Read method that takes the same fields in the same
 * order, so the two must change together. A chain is walked in a loop, while childs are entered by
 * recursion. The frame checker isn't saved, since Restart sets it anew from Frame.
 */
#include "base/teskel/task/Task.h"

#include "base/TypeInfo.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/ui/text/TextTable.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::task {

using secure::XInt;
using secure::XLong;
using ui::TextTable;
using util::ISerializable;
using util::StreamUtil;

// ---- TaskFrameChecker

void TaskFrameChecker::Restart() {
    rest_ = task_.Frame;
    length_ = 0;
}

// With Frame 25, the calls Check(20), Check(0) and Check(10) set frame_ to 25, 5 and 5, and only
// the last is true. A call moves the spans on even when it answers false, so a handler must make
// the same calls in the same order in each run.
bool TaskFrameChecker::Check(int32_t length) {
    return End(length) && (length == 0 || frame_ < length);
}

bool TaskFrameChecker::End(int32_t length) {
    frame_ = rest_;
    rest_ -= length;
    length_ += length;
    return length == 0 ? frame_ == 0 : frame_ >= 0;
}

bool TaskFrameChecker::IsFinished() const {
    // Knows only the spans asked for so far in this run, so it belongs behind the last Check or
    // End.
    return task_.Frame >= length_;
}

// ---- Task

Task::Task() = default;

Task::Task(const ui::Id& id, const Array<int32_t>& param) : Id(id), I(XInt::ToArray(param)) {}

Task::Task(const ui::Id& id, const Array<int32_t>& ints, const Array<int64_t>& longs,
           const Array<float>& floats, const Array<String>& strs, const Value& option)
    : Id(id), I(XInt::ToArray(ints)), L(XLong::ToArray(longs)), F(floats), S(strs), Opt(option) {}

Task::~Task() {
    // The tasks are released one by one. A long chain that releases itself would need too many nested calls.
    while (Next && Next.Owner().use_count() == 1) {
        // This copy gives the following task a second owner. When Next is replaced, the destructor
        // of the released task therefore stops its own loop at once. If someone else holds the
        // next task, the loop ends and the rest of the chain lives on.
        const Ref<Task> after = Next->Next;
        Next = after;
    }
}

String Task::ToString() const {
    return u"[" + Id.ToString() + u",Frame=" + String::Of(Frame) + u"] ";
}

// ---- The record of a task: its values, the whole record of the next one, then its childs and its looks.
//
// Chains may be long, so they are walked instead of entered: values forward, then the rest backward.

void Task::Serialize(java::io::OutputStream& stream) const {
    // For a chain A, B, C the record is: values of A, true, values of B, true, values of C, false,
    // then childs and looks of C, B and A.
    std::vector<const Task*> chain;
    for (const Task* task = this; task; task = task->Next.Get()) {
        task->WriteValues(stream);
        StreamUtil::WriteBoolean(stream, bool{task->Next});
        chain.push_back(task);
    }
    for (size_t i = chain.size(); i-- > 0;)
        chain[i]->WriteChilds(stream);
}

void Task::Deserialize(java::io::InputStream& stream) {
    ReadChain(stream, 0);
}

void Task::ReadChain(java::io::InputStream& stream, int32_t depth) {
    constexpr int32_t kDeepest = 64;  // only damaged data go on
    // The depth counts levels of childs, not the length of a chain: the outermost chain has 0, and
    // 64 is still read.
    if (depth > kDeepest) throw FormatException(u"tasks within tasks without end");
    std::vector<Task*> chain;
    for (Task* task = this; task; task = task->Next.Get()) {
        task->ReadValues(stream);
        // True hangs on a blank task, which the next turn of the loop fills; false drops an
        // earlier Next.
        task->Next = StreamUtil::ReadBoolean(stream) ? New<Task>() : Ref<Task>();
        chain.push_back(task);
    }
    for (size_t i = chain.size(); i-- > 0;)
        chain[i]->ReadChilds(stream, depth);
}

void Task::WriteValues(java::io::OutputStream& stream) const {
    StreamUtil::WriteObject(stream, &Id);
    StreamUtil::WriteInt(stream, Frame);
    StreamUtil::WriteInt(stream, Count);
    StreamUtil::WriteArray(stream, I);
    StreamUtil::WriteArray(stream, L);
    StreamUtil::WriteArray(stream, F);
    StreamUtil::WriteArray(stream, S);
    WriteOption(stream);
}

void Task::ReadValues(java::io::InputStream& stream) {
    Id = StreamUtil::ReadObject<ui::Id>(stream);
    Frame = StreamUtil::ReadInt(stream);
    Count = StreamUtil::ReadInt(stream);
    I = StreamUtil::ReadArray<Array<XInt>>(stream);
    L = StreamUtil::ReadArray<Array<XLong>>(stream);
    F = StreamUtil::ReadArray<Array<float>>(stream);
    S = StreamUtil::ReadArray<Array<String>>(stream);
    ReadOption(stream);
}

namespace {

// Value types do. Masked numbers and texts don't: as an option they are not saved.
bool WritesItself(const TypeInfo& type) {
    return type.Kind == TypeKind::Struct && (!type.Bare || &type == &type::FixedFloat::Type());
}

}  // namespace

void Task::WriteOption(java::io::OutputStream& stream) const {
    const Ref<Object> object = Opt.AsObject<Object>();
    const TypeInfo* type = object ? object->GetType() : nullptr;
    // Either the object is ISerializable or its type passes WritesItself. Otherwise only false is
    // written, and the task comes back without an option.
    const bool isStored = dynamic_cast<const ISerializable*>(object.Get()) || (type && WritesItself(*type));
    StreamUtil::WriteBoolean(stream, isStored);
    if (!isStored) return;
    // ReadOption finds the type by its name alone, so a failing lookup is reported while saving,
    // not first while loading.
    if (!type || Types::Find(type->FullName) != type) {
        throw InvalidOperationException(u"no save could bring back the option of the task " + ToString() +
                                        u": its class isn't registered");
    }
    StreamUtil::WriteInt(stream, TextTable::Regist(type->FullName));
    if (type->Bare) StreamUtil::WriteBoolean(stream, true);  // an option always tells that it is there
    StreamUtil::WriteObject(stream, Opt, *type);
}

void Task::ReadOption(java::io::InputStream& stream) {
    Opt = nullptr;
    if (!StreamUtil::ReadBoolean(stream)) return;
    // How long the option's record is stands nowhere, so one of an unknown type can't be skipped.
    const String name = TextTable::Get(StreamUtil::ReadInt(stream));
    const TypeInfo* type = Types::Find(name);
    if (!type || !(WritesItself(*type) || (type->Serializable && type->Create)))
        throw FormatException(u"a task has an option of the unknown type " + name);
    // Takes the extra flag that WriteOption adds for these types. Without this read, everything
    // behind it would be read from the wrong place.
    if (type->Bare && !StreamUtil::ReadBoolean(stream)) return;
    Opt = StreamUtil::ReadObject(stream, *type);
}

void Task::WriteChilds(java::io::OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(Childs.size()));
    for (const Ref<Task>& child : Childs)
        child->Serialize(stream);
    StreamUtil::WriteObject(stream, Paint);
}

void Task::ReadChilds(java::io::InputStream& stream, int32_t depth) {
    Childs.clear();
    const int32_t count = StreamUtil::ReadInt(stream);
    for (int32_t i = 0; i < count; i++) {
        Childs.push_back(New<Task>());
        Childs.back()->ReadChain(stream, depth + 1);
    }
    // The true is only a start value, as Deserialize overwrites AutoReset. Render comes back empty
    // and has to be set again.
    Paint = StreamUtil::ReadBoolean(stream) ? New<PaintInfo>(true) : Ref<PaintInfo>();
    if (Paint) Paint->Deserialize(stream);
}

// ---- PaintInfo

void Task::PaintInfo::Reset() {
    // Args, AutoReset and Render stay, so they outlast the reset before each run.
    Pos = {};
    Seb = Frame = Dir = State = -1;
}

void Task::PaintInfo::SetSeb(int32_t seb, int32_t frame) {
    Seb = seb;
    Frame = frame;
}

Ref<Task::PaintInfo> Task::PaintInfo::SetArgs(const Array<int32_t>& args) {
    Args = args;
    return RefTo(this);
}

Ref<Task::PaintInfo> Task::PaintInfo::SetRender(RenderDelegate render) {
    Render = std::move(render);
    return RefTo(this);
}

void Task::PaintInfo::Serialize(java::io::OutputStream& stream) const {
    StreamUtil::WritePointF(stream, Pos);
    for (int32_t value : {Seb, Frame, Dir, State})
        StreamUtil::WriteInt(stream, value);
    StreamUtil::WriteArray(stream, Args);
    StreamUtil::WriteBoolean(stream, AutoReset);
}

void Task::PaintInfo::Deserialize(java::io::InputStream& stream) {
    Pos = StreamUtil::ReadPointF(stream);
    for (int32_t* value : {&Seb, &Frame, &Dir, &State})
        *value = StreamUtil::ReadInt(stream);
    Args = StreamUtil::ReadArray<Array<int32_t>>(stream);
    AutoReset = StreamUtil::ReadBoolean(stream);
}

}  // namespace tarnwick::velto::teskel::task
