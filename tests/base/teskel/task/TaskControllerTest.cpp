/*
 * Drives a queue of tasks frame by frame and checks which of them run, in which order and with
 * what frame number. A fixture supplies the handler: it notes every run, finishes a task in the
 * frame its first parameter names, and lets a test step in through a hook to add, insert, clear or
 * throw. Later tests write queues and single tasks to bytes, read them back and compare contents
 * and further behaviour, also for very long queues and damaged records.
 */
#include "base/teskel/task/TaskController.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/util/reflection/BaseTypes.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "host/Log.h"

namespace tarnwick::velto::teskel::task {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using ui::Id;

using Ints = Array<int32_t>;

// The fixture's handler finishes the task in the frame given here, so 0 means a single run and 2
// means three.
Ref<Task> Make(int32_t id, int32_t frames = 0) {
    return New<Task>(Id(id), Ints::Of({frames}));
}

// Notes every run as "kind:frame". A task is finished in the frame that its first parameter names.
class TaskTest : public testing::Test {
protected:
    bool DoTask(TaskController& controller, Task& task, bool& finish) {
        log_.push_back(std::to_string(task.Id) + ":" + std::to_string(task.Frame));
        finish = task.Frame >= task.Item(0);
        // Called after finish is worked out, so that a test may overrule it, and after the note,
        // so that a run that throws is noted too.
        if (during_) during_(controller, task, finish);
        return true;
    }
    std::vector<std::string> Frame() {
        log_.clear();
        queue_.Update();
        return log_;
    }

    std::vector<std::string> log_;
    std::function<void(TaskController& controller, Task& task, bool& finish)> during_;
    TaskController queue_{
        [this](auto& controller, auto& task, bool& finish) { return DoTask(controller, task, finish); }};
};

TEST_F(TaskTest, FinishedTasksGiveWayInTheSameFrame) {
    queue_.Add(Make(1));
    queue_.Add(Make(2));
    queue_.Add(Make(3, 1));
    queue_.Add(Make(4));
    EXPECT_EQ(queue_.GetTotal(), 4);
    // 1 and 2 finish at once and make room; 3 stays for another frame, and 4 has to wait behind
    // it.
    EXPECT_THAT(Frame(), ElementsAre("1:0", "2:0", "3:0"));
    EXPECT_EQ(queue_.FirstId(), 3);
    EXPECT_THAT(Frame(), ElementsAre("3:1", "4:0"));
    EXPECT_TRUE(queue_.Empty());
    EXPECT_EQ(queue_.FirstId(), Id::Empty);
    EXPECT_EQ(queue_.GetTotal(), 0);
}

TEST_F(TaskTest, TasksAddedByAHandlerComeNext) {
    queue_.Add(Make(1));
    queue_.Add(Make(9));
    // Additions made during a run go right behind the running task, in the order given, and not to
    // the end behind 9.
    during_ = [](TaskController& controller, Task& task, bool&) {
        if (task.Id != 1) return;
        controller.Add(Make(2));
        controller.Add(Make(3));
    };
    EXPECT_THAT(Frame(), ElementsAre("1:0", "2:0", "3:0", "9:0"));
}

TEST_F(TaskTest, ATaskPutInFrontRunsFirst) {
    queue_.Add(Make(1, 2));
    during_ = [](TaskController& controller, Task& task, bool&) {
        if (task.Id != 1 || task.Frame != 0) return;
        // The new task goes before the running one, which isn't restarted: 1 stands still during
        // 2:0 and goes on with frame 1 once 2 is finished.
        controller.BeginInsert();
        controller.Add(Make(2, 1));
    };
    EXPECT_THAT(Frame(), ElementsAre("1:0"));
    EXPECT_THAT(Frame(), ElementsAre("2:0"));
    EXPECT_THAT(Frame(), ElementsAre("2:1", "1:1"));
}

// A handler plans anew: what it adds stays, whether its own task goes on or not.
TEST_F(TaskTest, HandlersMayClearTheQueueAndFillItAgain) {
    // Clear takes away the running task too: even with finish false, 1 doesn't run again. In that
    // case its frame is used up and 2 begins in the next one, whereas a finished 1 gives way to 2
    // at once. 8 never runs.
    for (const bool last : {false, true}) {
        queue_.Add(Make(1, 5));
        queue_.Add(Make(8));
        during_ = [&](TaskController& controller, Task& task, bool& finish) {
            if (task.Id != 1) return;
            finish = last;
            controller.Clear();
            controller.Add(Make(2));
        };
        std::vector<std::string> runs = Frame();
        if (!last) {
            EXPECT_THAT(runs, ElementsAre("1:0"));
            runs = Frame();
            EXPECT_THAT(runs, ElementsAre("2:0"));
        } else {
            EXPECT_THAT(runs, ElementsAre("1:0", "2:0"));
        }
        EXPECT_TRUE(queue_.Empty());
    }

    // The same when the finished task had only put another one in front of itself.
    queue_.Add(Make(1));
    during_ = [](TaskController& controller, Task& task, bool&) {
        if (task.Id != 1) return;
        controller.BeginInsert();
        controller.Add(Make(2));
    };
    EXPECT_THAT(Frame(), ElementsAre("1:0", "2:0"));
}

TEST_F(TaskTest, ChildsRunBeforeTheirTask) {
    queue_.Add(Make(1, 1));
    queue_.BeginChilds();
    queue_.Add(Make(2, 2));
    queue_.Add(Make(3));
    queue_.EndChilds();
    queue_.BeginChilds();
    queue_.Add(Make(4));
    queue_.EndChilds();
    queue_.EndChilds();  // one too many changes nothing
    queue_.Add(Make(5));
    // Only the top row counts, 1 and 5, while Search also finds a task among the childs.
    EXPECT_EQ(queue_.GetTotal(), 2);
    EXPECT_EQ(queue_.SearchAll(-1).Length(), 2);  // the places before the childs
    EXPECT_EQ(queue_.Search(3)->Item(0), 0);

    // 1 has two rows of childs, 2 with 3 behind it, and 4. The rows advance side by side, one
    // after the other within a frame, before 1 has its turn.
    EXPECT_THAT(Frame(), ElementsAre("2:0", "4:0", "1:0"));
    EXPECT_THAT(Frame(), ElementsAre("2:1", "1:1"));  // finished, but its childs aren't
    // 2 gives way to 3, which ends the last row. 1 had already finished a frame ago and doesn't
    // run again, so 5 starts still in this frame.
    EXPECT_THAT(Frame(), ElementsAre("2:2", "3:0", "5:0"));
}

TEST_F(TaskTest, ChildsOpenedByAHandlerBeginInTheSameFrame) {
    queue_.Add(Make(1, 9));
    during_ = [](TaskController& controller, Task& task, bool&) {
        if (task.Id != 1 || task.Frame != 0) return;
        controller.BeginChilds();
        controller.Add(Make(2, 1));
        controller.EndChilds();
    };
    // 1 runs twice in this frame: its first run opens the childs, they run, and then it has its
    // usual turn after them.
    EXPECT_THAT(Frame(), ElementsAre("1:0", "2:0", "1:1"));
    EXPECT_THAT(Frame(), ElementsAre("2:1", "1:2"));
}

TEST_F(TaskTest, RemovedTasksGoWithoutARun) {
    const Ref<Task> first = queue_.Add(Make(1));
    queue_.Add(Make(2));
    queue_.Remove(*first);
    EXPECT_THAT(Frame(), ElementsAre("2:0"));

    queue_.Add(Make(1, 5));
    // Without a handler a task is dropped unrun, even one that would have lasted six frames.
    queue_.SetDoTaskMethod(nullptr);
    EXPECT_THAT(Frame(), ElementsAre());
    EXPECT_TRUE(queue_.Empty());
}

TEST_F(TaskTest, AFailingHandlerIsLoggedAndKeepsItsTask) {
    std::string log;
    host::SetLogSink([&](std::string_view line) { log += line; });
    queue_.Add(Make(7, 3));
    during_ = [](TaskController&, Task&, bool&) { throw FormatException(u"no such gate"); };
    EXPECT_THROW(queue_.Update(), FormatException);
    // The sink holds a reference to log and must go before it does.
    host::SetLogSink({});
    EXPECT_THAT(log, HasSubstr("タスクの実行に失敗しました:[Unknown(7),Frame=0]"));
    EXPECT_THAT(log, HasSubstr("no such gate"));
    during_ = nullptr;
    // The failed run used up frame 0; the task is still queued and goes on with frame 1.
    EXPECT_THAT(Frame(), ElementsAre("7:1"));
}

TEST_F(TaskTest, HooksSurroundOnlyRealRuns) {
    class Hooked : public TaskController {
    public:
        using TaskController::TaskController;
        std::string Calls;

    protected:
        void OnBeginTask() override { Calls += "("; }
        void OnEndTask() override { Calls += ")"; }
    };
    // No handler is set, yet the hooks are called as a pair for the task; the empty queue before
    // it calls neither.
    Hooked queue(nullptr);
    queue.Update();
    EXPECT_EQ(queue.Calls, "");
    queue.Add(Make(1));
    queue.Update();
    EXPECT_EQ(queue.Calls, "()");
}

TEST_F(TaskTest, SpansOfFrames) {
    queue_.Add(Make(1, 99));
    std::string seen;
    during_ = [&](TaskController&, Task& task, bool& finish) {
        // Spans lie one after another in the order of the calls: 2 frames, a moment without length
        // that comes true once, then 3 frames. Frame() counts from 0 in each, hence a0a1, ! and
        // b0b1b2. End is true twice before the task is gone.
        TaskFrameChecker& time = task.FrameChecker();
        if (time.Check(2)) seen += "a" + std::to_string(time.Frame());
        if (time.Check(0)) seen += "!";
        if (time.Check(3)) seen += "b" + std::to_string(time.Frame());
        if (time.End(1)) seen += "e";
        finish = time.IsFinished();
    };
    while (!queue_.Empty())
        queue_.Update();
    EXPECT_EQ(seen, "a0a1!b0b1b2ee");
}

// ---- Saving

class Cargo : public Object, public util::ISerializable {
public:
    int32_t Boxes = 0;

    const TypeInfo* GetType() const override { return &Type(); }
    // One object for the whole program, so the address given to Types::Register stays valid.
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<Cargo>(u"test.Cargo");
        return type;
    }
    // Must write exactly what Deserialize reads, or whatever follows the option in a record is
    // read from the wrong place.
    void Serialize(java::io::OutputStream& stream) const override {
        util::StreamUtil::WriteInt(stream, Boxes);
    }
    void Deserialize(java::io::InputStream& stream) override { Boxes = util::StreamUtil::ReadInt(stream); }
};

Bytes Save(const TaskController& queue) {
    java::io::ByteArrayOutputStream out;
    queue.Serialize(out);
    return out.ToByteArray();
}

void Load(TaskController& queue, const Bytes& record) {
    java::io::ByteArrayInputStream in(record);
    queue.Deserialize(in);
    // Bytes left over mean that writing and reading disagree, even if the values look right.
    EXPECT_EQ(in.Available(), 0);
}

// A queue with everything a record can hold.
void Fill(TaskController& queue) {
    Types::Register({&Cargo::Type()});
    const auto cargo = New<Cargo>();
    cargo->Boxes = 12;
    // Values that show a loss: 1 << 40 doesn't fit into 32 bits, one text isn't ASCII, and the
    // null one must not come back as an empty text.
    const Ref<Task> full = queue.Add(New<Task>(Id(1, u"test.Queue", u"ID_FULL"), Ints::Of({4, -2}),
                                               Array<int64_t>::Of({1LL << 40}), Array<float>::Of({0.5f}),
                                               Array<String>::Of({u"戻る", nullptr}), cargo));
    full->Paint = New<Task::PaintInfo>(false)->SetArgs(Ints::Of({3}));
    full->Paint->Pos = {1, 2, 3};
    full->Paint->SetSeb(5, 6);
    queue.BeginChilds();
    queue.Add(Make(2, 2));
    queue.Add(Make(3, 1));
    queue.EndChilds();
    // Its option, an object, is lost.
    queue.Add(New<Task>(Id(4), Ints::Of({1}), nullptr, nullptr, nullptr, New<Object>()));
}

TEST_F(TaskTest, ComesBackFromARecord) {
    Fill(queue_);
    TaskController loaded(nullptr);
    Load(loaded, Save(queue_));
    EXPECT_EQ(loaded.ToString(), queue_.ToString());
    // Frame -1 is a task that hasn't run yet. The childs don't appear in this text, so 3 is
    // searched for separately below.
    EXPECT_EQ(loaded.ToString(), u"[0] [Queue.ID_FULL(1),Frame=-1] \n[1] [Unknown(4),Frame=-1] ");

    const Ref<Task> full = loaded.First();
    EXPECT_EQ(full->Length(), 2);
    EXPECT_EQ(full->Item(1), -2);
    EXPECT_EQ(full->L[0], 1LL << 40);
    EXPECT_EQ(full->F[0], 0.5f);
    EXPECT_EQ(full->S[0], u"戻る");
    EXPECT_TRUE(full->S[1].IsNull());
    EXPECT_EQ(full->Opt.AsObject<Cargo>()->Boxes, 12);
    EXPECT_EQ(full->Paint->Pos, type::PointF(1, 2, 3));
    EXPECT_EQ(full->Paint->Frame, 6);
    EXPECT_EQ(full->Paint->Args[0], 3);
    EXPECT_FALSE(full->Paint->AutoReset);
    EXPECT_EQ(loaded.Search(3)->Item(0), 1);
    EXPECT_TRUE(loaded.Last()->Opt.IsNone());
    EXPECT_TRUE(loaded.Last()->L.IsNull());

    const Bytes empty = Save(TaskController(nullptr));
    EXPECT_THAT(empty.Span(), ElementsAre(0));
    Load(loaded, empty);
    EXPECT_EQ(loaded.GetTotal(), 2);  // an empty record leaves the queue as it is
}

TEST_F(TaskTest, GoesOnAfterLoadingAsIfNothingHadHappened) {
    Fill(queue_);
    // Two frames first, so that the record holds tasks already under way, whose frame numbers have
    // to survive.
    Frame();
    Frame();
    const Bytes record = Save(queue_);
    std::vector<std::vector<std::string>> expected;
    while (!queue_.Empty())
        expected.push_back(Frame());
    // Keeps the comparison below from passing over an empty list.
    EXPECT_GE(expected.size(), 3u);

    Load(queue_, record);
    for (const auto& frame : expected)
        EXPECT_EQ(Frame(), frame);
    EXPECT_TRUE(queue_.Empty());
}

TEST_F(TaskTest, LongChainsAreNoProblem) {
    const int64_t before = Object::Living();
    {
        TaskController queue(nullptr);
        // So many tasks could exhaust the stack if saving, loading or freeing them took one nested
        // call for each. Both queues end with the inner block, before the living objects are
        // counted again.
        for (int32_t i = 0; i < 50'000; i++)
            queue.Add(Make(i));
        TaskController loaded(nullptr);
        Load(loaded, Save(queue));
        EXPECT_EQ(loaded.GetTotal(), 50'000);
    }
    EXPECT_EQ(Object::Living(), before);
}

TEST_F(TaskTest, DamagedRecordsAreErrorsAtMost) {
    Fill(queue_);
    const Bytes record = Save(queue_);
    // Every record cut short, from no bytes to all but the last, must throw and leave the queue
    // empty; half a load isn't allowed.
    for (int32_t cut = 0; cut < record.Length(); cut++) {
        java::io::ByteArrayInputStream in(Bytes::Of(record.Span().first(static_cast<size_t>(cut))));
        TaskController loaded(nullptr);
        EXPECT_THROW(loaded.Deserialize(in), Exception) << cut;
        EXPECT_TRUE(loaded.Empty());
    }
    for (int32_t i = 0; i < record.Length(); i++) {
        const Bytes damaged = record.Clone();
        // A fresh copy each time, with all bits of one byte turned over. Loading may succeed or
        // throw an Exception; a crash or any other kind of exception fails the test.
        damaged[i] ^= 0xFF;
        java::io::ByteArrayInputStream in(damaged);
        try {
            TaskController(nullptr).Deserialize(in);
        } catch (const Exception&) {
        }
    }
    TaskController unsaved(nullptr);
    // Without type information there is no name to store for the option, so saving throws, whereas
    // the plain Object in Fill is just left out.
    class Unknown : public Cargo {
        const TypeInfo* GetType() const override { return nullptr; }
    };
    unsaved.Add(Make(1))->Opt = New<Unknown>();
    EXPECT_THROW(Save(unsaved), InvalidOperationException);
}

TEST(TaskOptionTest, ValueTypesAreStoredLikeAnyObject) {
    util::RegisterBaseTypes();
    // Sends an option through the record of an otherwise empty task and checks that nothing of the
    // record is left unread.
    const auto stored = [](const Value& option) {
        Task task, read;
        task.Opt = option;
        java::io::ByteArrayOutputStream out;
        task.Serialize(out);
        java::io::ByteArrayInputStream in(out.ToByteArray());
        read.Deserialize(in);
        EXPECT_EQ(in.Available(), 0);
        return read.Opt;
    };
    EXPECT_EQ(stored(Value::Box(type::Point(3, 4))).As<type::Point>(), type::Point(3, 4));
    EXPECT_EQ(stored(Value::Box(type::FixedFloat(1, 50))).As<type::FixedFloat>(), type::FixedFloat(1, 50));
    EXPECT_TRUE(stored(Value::Box(secure::XInt(5))).IsNone());  // its owner writes the number
}

}  // namespace
}  // namespace tarnwick::velto::teskel::task
