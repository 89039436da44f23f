/*
 * Runs counting jobs on a ThreadController whose Owner is both the body of the job and the
 * receiver of its outcome. The test thread makes itself the UI thread, starts a job, waits until
 * the state is no longer Running and then calls Update, which hands the result or the failure to
 * the Owner. A result handler may start the next job from inside that call. Teardown joins the
 * threads before it executes the queued UI methods.
 */
#include <gmock/gmock.h>

#include <thread>

#include "base/teskel/ui/app/UiThread.h"
#include "framework/form/ThreadController.h"
#include "host/Thread.h"

namespace tarnwick::velto::framework::form {
namespace {

using teskel::ui::Id;
using teskel::ui::UiThread;
using testing::ElementsAre;
using States = ThreadController::States;

// Its job counts down: each result but 0 starts the next one, and a negative number fails.
struct Owner : Object, ThreadInterface {
    // The last reference may be dropped by a job, yet the destructor has to run on the UI thread.
    ~Owner() override { EXPECT_TRUE(UiThread::CheckUiThread()); }
    Value OnThreadExecute(const Id&, const ThreadArgs& args) override {
        // Blocks only while mayRun is false, so a test can hold a job at this point.
        mayRun.wait(false);
        if (args[0].As<int32_t>() < 0) throw Exception(u"negative");
        return args[0].As<int32_t>() - 1;
    }
    void OnThreadSuccess(const Id& mode, const ThreadArgs&, const Value& result) override {
        results.push_back(result.As<int32_t>());
        if (results.back() == 0) return;
        thread->Start(mode, {result});
        AwaitJob();  // a job that is over before its starter returns must not get lost
    }
    bool OnThreadFailure(const Id&, const ThreadArgs&, const std::exception_ptr&) override {
        throw Exception(u"worse");
    }
    void AwaitJob() const {
        // Waits for the end of the job only; its outcome still has to be fetched with Update.
        while (thread->State() == States::Running)
            std::this_thread::yield();
    }

    const Ref<ThreadController> thread = New<ThreadController>(*this);
    std::atomic<bool> mayRun = true;
    std::vector<int32_t> results;
};

class ThreadControllerThreadTest : public testing::Test {
protected:
    ThreadControllerThreadTest() { UiThread::SetUiThread(); }
    ~ThreadControllerThreadTest() override { EndJobs(); }
    static void EndJobs() {
        // Joining comes first, so that UI methods queued by threads that are just ending are
        // executed as well.
        host::Thread::JoinAll();
        UiThread::ExecuteUIMethods();
    }

    Ref<Owner> owner = New<Owner>();
};

TEST_F(ThreadControllerThreadTest, AResultMayStartTheNextJobAndTheOwnerWaitsForTheLast) {
    owner->thread->Start(Id(0), {3});
    owner->AwaitJob();
    // A braced list is evaluated from left to right. The job started with 3 yields 2, then 1, then
    // 0; the first two updates return false because their handler has started another job.
    const std::vector<bool> updates{owner->thread->Update(), owner->thread->Update(),
                                    owner->thread->Update()};
    EXPECT_THAT(updates, ElementsAre(false, false, true));
    EXPECT_THAT(owner->results, ElementsAre(2, 1, 0));
}

TEST_F(ThreadControllerThreadTest, AFailureIsDeliveredOnceEvenWhenItsHandlerFails) {
    owner->thread->Start(Id(0), {-1});
    owner->AwaitJob();
    // The job throws "negative" and the handler throws "worse" on top of it. Update lets an
    // exception out, but the failure counts as delivered, so the next call returns true.
    EXPECT_THROW(owner->thread->Update(), Exception);
    EXPECT_TRUE(owner->thread->Update());
}

TEST_F(ThreadControllerThreadTest, AJobKeepsAnOwnerThatWasLetGo) {
    // Must be set before Start; otherwise the job could be over before the owner is let go, and
    // the test would prove nothing.
    owner->mayRun = false;
    owner->thread->Start(Id(0), {1});
    // The exchange empties the fixture's own reference, so from here on only the job can keep the
    // owner alive.
    const std::weak_ptr<Owner> left = std::exchange(owner, nullptr).Shared();
    ASSERT_FALSE(left.expired());
    // The value has to change before the notification, because a woken wait compares it again.
    left.lock()->mayRun = true;
    left.lock()->mayRun.notify_one();
    EndJobs();
    EXPECT_TRUE(left.expired());
}

TEST_F(ThreadControllerThreadTest, EachClassNumbersItsOwnModes) {
    const TypeInfo tower = TypeInfo::Class<Object>(u"test.Tower"),
                   gate = TypeInfo::Class<Object>(u"test.Gate");
    const Id first = ThreadController::Regist(tower, true, false, false);
    const Id second = ThreadController::Regist(tower, false, true, false);
    const Id other = ThreadController::Regist(gate, false, false, true);
    EXPECT_EQ(second.Value, first.Value + 1);
    EXPECT_TRUE(ThreadController::GetSetting(second)->Background);
    EXPECT_TRUE(ThreadController::GetSetting(other)->Interruption);
    EXPECT_FALSE(ThreadController::GetSetting(Id::Empty));
    // One past the last number given out for this class, so no setting belongs to it.
    EXPECT_FALSE(ThreadController::GetSetting(Id(other.Value + 1, u"test.Gate")));
}

}  // namespace
}  // namespace tarnwick::velto::framework::form
