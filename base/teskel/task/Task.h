// One step in a queue that runs frame by frame: what an agent does now, what a script does next. How it is
// done lies in the handler of the queue, a TaskController. The task itself holds its kind, its parameters and
// how far it is, so that a game can be saved at any moment and go on from there.
#pragma once

#include <functional>

#include "base/teskel/secure/XInt.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/ui/app/Id.h"

namespace tarnwick::velto::teskel {

namespace ui {
class Graphics;
}

namespace task {

class Task;

// Splits the run of a task into spans of frames, one after the other, anew in each call of the handler:
//
//     TaskFrameChecker& time = task.FrameChecker();
//     if (time.Check(20)) Walk(time.Frame());      frames 0 to 19
//     if (time.Check(0)) Knock();                  once, in frame 20
//     if (time.Check(10)) Wait();                  frames 20 to 29
//     finish = time.IsFinished();                  from frame 30 on
class TaskFrameChecker {
public:
    explicit TaskFrameChecker(const Task& task) : task_(task) {}
    void Restart();

    bool Check(int32_t length);  // inside the next span
    bool End(int32_t length);    // inside it or behind it
    bool IsFinished() const;     // behind all spans so far

    int32_t Frame() const { return frame_; }  // counted from the start of the last span
    operator int32_t() const { return frame_; }
    int32_t Length() const { return length_; }  // of all spans so far

private:
    const Task& task_;
    int32_t rest_ = 0;  // the task's frame without the spans so far
    int32_t frame_ = 0;
    int32_t length_ = 0;
};

class Task : public Object, public util::ISerializable {
public:
    // How an agent looks while the task runs.
    class PaintInfo;

    Task();  // has no kind, so it counts as finished: the head of a chain to come
    Task(const ui::Id& id, const Array<int32_t>& param);
    Task(const ui::Id& id, const Array<int32_t>& ints, const Array<int64_t>& longs,
         const Array<float>& floats, const Array<String>& strs, const Value& option);
    Task(const Task&) = delete;
    Task& operator=(const Task&) = delete;
    ~Task() override;

    ui::Id Id;           // the kind; Id::Empty when the task is finished
    int32_t Frame = -1;  // both rise by one before each run, so the first run sees 0
    int32_t Count = -1;

    Array<secure::XInt> I;
    Array<secure::XLong> L;
    Array<float> F;
    Array<String> S;
    Value Opt;  // saved only when it is an object that writes itself

    Ref<Task> Next;                 // in the same chain
    std::vector<Ref<Task>> Childs;  // heads of chains that run before this task
    Ref<PaintInfo> Paint;

    secure::XInt& Item(int32_t index) const { return I[index]; }
    int32_t Length() const { return I.Length(); }
    TaskFrameChecker& FrameChecker() { return frameChecker_; }

    String ToString() const override;

    // With all that follows it in its chain.
    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;

private:
    void WriteValues(java::io::OutputStream& stream) const;
    void ReadValues(java::io::InputStream& stream);
    void WriteOption(java::io::OutputStream& stream) const;
    void ReadOption(java::io::InputStream& stream);
    void WriteChilds(java::io::OutputStream& stream) const;
    void ReadChilds(java::io::InputStream& stream, int32_t depth);
    void ReadChain(java::io::InputStream& stream, int32_t depth);

    TaskFrameChecker frameChecker_{*this};
};

class Task::PaintInfo : public Object, public util::ISerializable {
public:
    using RenderDelegate =
        std::function<void(ui::Graphics& g, float x, float y, float h, int32_t sebId, int32_t frame)>;

    explicit PaintInfo(bool autoReset) : AutoReset(autoReset) {}

    type::PointF Pos;  // offset
    int32_t Seb = -1;  // sprite set; like the next three, -1 leaves it to the agent
    int32_t Frame = -1;
    int32_t Dir = -1;
    int32_t State = -1;
    Array<int32_t> Args;
    bool AutoReset;         // before every run of the task
    RenderDelegate Render;  // not saved

    void Reset();  // place and picture
    void SetSeb(int32_t seb, int32_t frame);
    Ref<PaintInfo> SetArgs(const Array<int32_t>& args);
    Ref<PaintInfo> SetRender(RenderDelegate render);

    void Serialize(java::io::OutputStream& stream) const override;
    void Deserialize(java::io::InputStream& stream) override;
};

}  // namespace task
}  // namespace tarnwick::velto::teskel
