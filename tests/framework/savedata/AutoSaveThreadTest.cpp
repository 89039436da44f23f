// Automatic saves: the UI thread packs, a worker writes.
#include <pthread.h>

#include <thread>

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "host/Log.h"
#include "tests/framework/savedata/SaveManagerFixture.h"

namespace tarnwick::velto::framework::savedata {
namespace {

using teskel::form::FormBase;
using teskel::form::FormManagerBase;
using teskel::io::RecordStore;
using teskel::ui::UiThread;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

// Drives automatic saves of a game in slot 0 and checks hooks, stored records and what cancelling
// does. AutoSave just files a request; the end of a step, Unlock(true), takes it up, and
// ExecuteUIMethods lets the UI thread hear from the worker, so a test keeps calling Step until the
// save is through. The third entry of the fixture's slot list is the automatic one of position 0,
// so these saves go to slot 2, record 3, and the player's to slot 0, record 1.
class AutoSaveTest : public SaveManagerFixture {
protected:
    AutoSaveTest() {
        UiThread::SetUiThread();
        manager_.NewSystem();
        manager_.NewGame(0, {u"Tarnwick"});
        // NewGame stores the system record and so leaves a "save system" in Calls; left there, it
        // would end RunUntilSaved before its first step.
        manager_.TakeCalls();
    }
    void Step() {
        manager_.Lock();
        manager_.Unlock(true);
        UiThread::ExecuteUIMethods();
        std::this_thread::yield();
    }
    // Steps of a game until the background has asked for the last thing it needs.
    void RunUntilSaved() {
        // The loop has no time limit: a save that fails in packing does not reach this hook and
        // would keep it spinning, so the test of errors waits for Failures instead.
        while (std::ranges::count(manager_.Calls, "save system") == 0)
            Step();
    }

    TestManager manager_;
};

TEST_F(AutoSaveTest, TheGameGoesOnMeanwhile) {
    manager_.World = 1;
    manager_.AutoSave();
    EXPECT_THAT(manager_.Calls, IsEmpty());  // at the end of a step, not at once
    RunUntilSaved();
    EXPECT_THAT(manager_.Calls, ElementsAre("before", "pack", "packed", "saved 2", "save system"));
    EXPECT_EQ(manager_.Slot(), 0);
    // World 1 is in the first block, and OnPostPack has raised the counter from 0 to 1.
    EXPECT_THAT(Stored(2), Pair(1, 1));
    EXPECT_FALSE(RecordStore::OpenRecordStore(0).ExistRecord(1));
}

TEST_F(AutoSaveTest, ASaveOfThePlayerEndsIt) {
    manager_.AutoSave();
    manager_.AutoSave();
    manager_.SaveGame();
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("before", "pack", "packed", "saved 0", "save system"));
    // One set of hooks for three requests: the player's save took the place of both automatic
    // ones, so record 3 was not written.
    EXPECT_FALSE(RecordStore::OpenRecordStore(0).ExistRecord(3));

    manager_.AutoSave();  // the next one is not cancelled
    RunUntilSaved();
    EXPECT_TRUE(RecordStore::OpenRecordStore(0).ExistRecord(3));
}

TEST_F(AutoSaveTest, TellsWhenNobodyNeedsTheOneThatIsBeingWritten) {
    const auto pack = [this] {
        manager_.AutoSave();
        EXPECT_FALSE(manager_.IsBreak());
        manager_.Lock();
        manager_.Unlock(true);  // its worker can't end before the UI thread has listened to it
        EXPECT_FALSE(manager_.IsBreak());
    };
    manager_.CancelAutoSave();  // a new game has a worker, too
    pack();
    manager_.AutoSave();
    EXPECT_TRUE(manager_.IsBreak());  // the next one waits
    manager_.CancelAutoSave();
    EXPECT_FALSE(manager_.IsBreak());

    pack();
    bool cancelled = false;
    // CancelAutoSave has to run this hook before it returns, or cancelled would still be false
    // below. The hook refers to a local, so no save may be left over when the test ends.
    manager_.OnSaved = [&] { cancelled = manager_.IsBreak(); };
    manager_.CancelAutoSave();
    EXPECT_TRUE(cancelled);
    EXPECT_FALSE(manager_.IsBreak());
}

TEST_F(AutoSaveTest, AnErrorIsToldAndEndsOnlyThisOne) {
    manager_.Broken = true;
    manager_.AutoSave();
    while (manager_.Failures.empty())
        Step();
    EXPECT_THAT(manager_.Failures, ElementsAre(String(u"OnPack で null が返されました。ID : 0")));
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("before", "pack"));  // nothing tells of a save

    manager_.Broken = false;
    manager_.AutoSave();
    RunUntilSaved();
    EXPECT_TRUE(RecordStore::OpenRecordStore(0).ExistRecord(3));
}

// While it lives, the machine has no room for another thread.
class NoFurtherThread {
public:
    // std::thread takes the process-wide default attributes, so a default stack of 2^50 bytes,
    // more than fits the usual 47-bit address space, makes its constructor throw
    // std::system_error. The old attributes must come back, or later tests could start no thread
    // either.
    NoFurtherThread() {
        pthread_getattr_default_np(&before_);
        pthread_attr_t huge = before_;
        pthread_attr_setstacksize(&huge, size_t{1} << 50);
        pthread_setattr_default_np(&huge);
    }
    ~NoFurtherThread() { pthread_setattr_default_np(&before_); }

private:
    pthread_attr_t before_;
};

TEST_F(AutoSaveTest, WithoutAFurtherThreadItIsWrittenInTheForeground) {
    manager_.CancelAutoSave();
    const NoFurtherThread limit;
    ASSERT_THROW(std::thread([] {}), std::system_error);
    manager_.AutoSave();
    manager_.Unlock(true);
    EXPECT_THAT(manager_.TakeCalls(), ElementsAre("before", "pack", "packed", "saved 2", "save system"));
    EXPECT_THAT(manager_.Failures, IsEmpty());
    manager_.SaveGame();
    manager_.LoadGame(0);
}

TEST_F(AutoSaveTest, AStepThatBreaksOffSavesNothingLater) {
    manager_.World = 1;
    manager_.SaveGame();
    manager_.TakeCalls();
    manager_.Lock();
    manager_.World = 2;  // half updated
    manager_.SaveGame(true);
    manager_.AutoSave();
    // Both the reserved save and the automatic one are forgotten here; the Unlock(true) in Step
    // would otherwise store the half updated world 2.
    manager_.DropRequests();
    manager_.Unlock(false);
    Step();
    EXPECT_THAT(manager_.Calls, IsEmpty());

    manager_.PutFaultAside();
    EXPECT_THAT(Stored(0), Pair(1, 1));
    EXPECT_TRUE(host::Files::Exists(Path("error/0003")));
}

TEST_F(AutoSaveTest, AWindowOverTheGameHoldsItBack) {
    FormManagerBase forms;
    const auto game = New<FormBase>(1), window = New<FormBase>(2), title = New<FormBase>(3);
    forms.Push(game);
    forms.Execute();
    const auto runFor = [&](int steps) {
        for (; steps > 0; --steps, std::this_thread::sleep_for(std::chrono::milliseconds(10))) {
            UiThread::ExecuteUIMethods();
            forms.Execute();
        }
    };

    manager_.AutoSave();
    EXPECT_TRUE(manager_.IsAutoSaving());
    forms.Push(window);
    runFor(15);
    EXPECT_THAT(manager_.Calls, IsEmpty());
    forms.Pop(window);
    forms.Execute();
    RunUntilSaved();
    EXPECT_EQ(Stored(2).second, 1);

    // When the game's screen has left, another game may come: nothing is saved.
    manager_.CancelAutoSave();
    manager_.TakeCalls();
    manager_.AutoSave();
    forms.ChangeCurrentForm(title);
    runFor(15);
    EXPECT_THAT(manager_.Calls, IsEmpty());
    EXPECT_FALSE(manager_.IsAutoSaving());
    // A second automatic save would have raised the counter to 2.
    EXPECT_EQ(Stored(2).second, 1);
}

}  // namespace
}  // namespace tarnwick::velto::framework::savedata
