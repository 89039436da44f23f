/*
 * Runs routines on threads of their own, which can sleep, be interrupted, joined and aborted. In
 * turns, a worker runs only from TakeTurn(), which sets hasTurn_ and blocks the giver, to its next
 * sleep or its end, which clear it. Turns come from GiveTurns(), which a sleep in frame time calls
 * on a thread that isn't a worker, after moving the clock on. Where both locks are needed, the
 * list's comes before a thread's.
 */
#include "host/Thread.h"

#include <sys/resource.h>
#include <unistd.h>

#include <chrono>
#include <exception>
#include <system_error>
#include <thread>
#include <utility>
#include <vector>

#include "host/Clock.h"
#include "host/Errors.h"

namespace tarnwick::host {
namespace {

using std::chrono::milliseconds;
using Steady = std::chrono::steady_clock;

constexpr int64_t kMilli = Clock::kTicksPerSecond / 1000;

std::atomic<bool> aborting{false};
std::atomic<bool> inTurns{false};

struct Worker {
    std::shared_ptr<Thread> thread;
    std::thread machine;
};

struct Workers {
    std::mutex mutex;
    std::vector<Worker> list;
};

// Never destroyed, because a worker that runs longer than main() still needs it.
Workers& AllWorkers() {
    static Workers& workers = *new Workers;
    return workers;
}

thread_local std::shared_ptr<Thread> current;

// Takes the workers that have ended out of the list, and joins them outside the lock.
void JoinEnded() {
    std::vector<Worker> ended;
    {
        Workers& workers = AllWorkers();
        std::lock_guard lock(workers.mutex);
        for (size_t i = workers.list.size(); i-- > 0;) {
            if (workers.list[i].thread->CurrentState() != Thread::State::Ended) continue;
            ended.push_back(std::move(workers.list[i]));
            workers.list.erase(workers.list.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
    for (Worker& worker : ended)
        worker.machine.join();
}

int64_t NextId() {
    static std::atomic<int64_t> last{0};
    return ++last;
}

}  // namespace

// Without a routine the object stands for the calling thread, which runs already and was not
// started here.
Thread::Thread(std::function<void()> routine)
    : id_(NextId()),
      worker_(static_cast<bool>(routine)),
      routine_(std::move(routine)),
      state_(worker_ ? State::Created : State::Running),
      machineId_(worker_ ? 0 : gettid()) {}

std::shared_ptr<Thread> Thread::Create(std::function<void()> routine) {
    return std::make_shared<Thread>(std::move(routine));
}

std::shared_ptr<Thread> Thread::Current() {
    if (!current) current = std::make_shared<Thread>(std::function<void()>());
    return current;
}

bool Thread::Start() {
    State created = State::Created;
    // Of several callers only one gets past the exchange; the others, and a call after the end,
    // return false.
    if (!state_.compare_exchange_strong(created, State::Running)) return false;
    JoinEnded();
    Workers& workers = AllWorkers();
    std::lock_guard lock(workers.mutex);
    try {
        std::thread machine([self = shared_from_this()] { self->Run(); });
        workers.list.push_back({shared_from_this(), std::move(machine)});
    } catch (const std::system_error&) {
        // Start() can be tried again, and Join() returns instead of waiting for a thread that
        // never ran.
        state_ = State::Created;
        throw;
    }
    return true;
}

void Thread::Run() {
    current = shared_from_this();
    {
        std::unique_lock lock(mutex_);
        machineId_ = gettid();
        if (niceness_ != 0) setpriority(PRIO_PROCESS, static_cast<id_t>(machineId_), niceness_);
        AwaitTurn(lock);
    }
    try {
        // ThreadAbort is an expected end and isn't noted. Any other exception is, since one that
        // left this function would end the process.
        routine_();
    } catch (const ThreadAbort&) {
    } catch (const std::exception& error) {
        Errors::Note("a worker", error.what());
    } catch (...) {
        Errors::Note("a worker", "something unknown was thrown");
    }
    routine_ = nullptr;  // releases what the routine held while its owner may still hold this object
    current.reset();
    std::lock_guard lock(mutex_);
    state_ = State::Ended;
    hasTurn_ = false;
    machineId_ = 0;
    wake_.notify_all();
}

void Thread::SetNiceness(int niceness) {
    std::lock_guard lock(mutex_);
    niceness_ = niceness;
    if (machineId_ != 0) setpriority(PRIO_PROCESS, static_cast<id_t>(machineId_), niceness);
}

void Thread::Interrupt() {
    std::lock_guard lock(mutex_);
    interrupted_ = true;
    wake_.notify_all();
}

void Thread::Join() {
    // Waiting for such a thread, one not started or the caller itself could last for ever.
    if (!worker_ || state_ == State::Created || current.get() == this) return;
    const std::shared_ptr<Thread> self = Current();
    bool interrupted = false;
    // The worker goes on only when it gets turns, so a plain wait could block it for ever. Resting
    // gives turns when the caller isn't a worker, and gives up the caller's own turn when it is.
    while (AreInTurns() && state_ != State::Ended)
        interrupted |= !self->Rest(1);
    if (interrupted) self->Interrupt();  // the interruption was meant for the thread's own sleeps
    std::unique_lock lock(mutex_);
    wake_.wait(lock, [this] { return state_ == State::Ended; });
}

// False when interrupted. In frame time a worker's sleep ends when the time is up by either clock: frames may
// fly past, but a UI thread that waits for the worker stands still.
bool Thread::WaitFor(int32_t millis) {
    const Steady::time_point end = Steady::now() + milliseconds(millis);
    const int64_t frameEnd = Clock::Ticks() + millis * kMilli;
    const bool byFrames = worker_ && Clock::IsFrameTime();

    std::unique_lock lock(mutex_);
    if (worker_ && AreInTurns()) {
        // Hands control back to the giver. After WaitFor(50), TakeTurn() passes this worker over
        // until 50 ms more have gone by in Clock::Ticks(), unless it is interrupted.
        hasTurn_ = false;
        turnDue_ = frameEnd;
        wake_.notify_all();
        if (AwaitTurn(lock)) return !std::exchange(interrupted_, false);
    }
    const auto woken = [this] { return interrupted_ || (worker_ && aborting); };
    while (!woken()) {
        const Steady::time_point now = Steady::now();
        if (now >= end || (byFrames && Clock::Ticks() >= frameEnd)) break;
        // In frame time the clock is looked at again every millisecond, since a wait on steady
        // time alone could miss frameEnd.
        wake_.wait_until(lock, byFrames ? std::min(end, now + milliseconds(1)) : end);
    }
    // Reading the flag clears it: one interruption ends one sleep.
    return !std::exchange(interrupted_, false);
}

bool Thread::Rest(int32_t millis) {
    state_ = State::Sleeping;
    const bool undisturbed = WaitFor(millis);
    state_ = State::Running;
    if (!worker_ && Clock::IsFrameTime()) {
        Clock::AddSleep(millis * kMilli);
        GiveTurns();
    }
    return undisturbed;
}

// False when no more turns are given.
bool Thread::AwaitTurn(std::unique_lock<std::mutex>& lock) {
    while (!hasTurn_ && AreInTurns())
        // Waits with a limit, because nothing wakes it when frame time ends.
        wake_.wait_for(lock, milliseconds(10));
    return hasTurn_;
}

// Called on the thread that gives the turn.
void Thread::TakeTurn() {
    std::unique_lock lock(mutex_);
    if (state_ == State::Ended || (!hasTurn_ && !interrupted_ && Clock::Ticks() < turnDue_)) return;
    hasTurn_ = true;
    // The giver waits on the same wake_ as the worker, so notify_one could wake the wrong thread.
    wake_.notify_all();
    wake_.wait(lock, [this] { return !hasTurn_ || !AreInTurns(); });
}

void Thread::RunInTurns(bool on) {
    inTurns = on;
    WakeAll();
}

bool Thread::AreInTurns() {
    return inTurns && !aborting && Clock::IsFrameTime();
}

void Thread::GiveTurns() {
    if (!AreInTurns()) return;
    // A copy, because a worker may call Start() in its turn, which needs the list's lock. A worker
    // started so gets its first turn in a later round.
    std::vector<std::shared_ptr<Thread>> threads;
    {
        Workers& workers = AllWorkers();
        std::lock_guard lock(workers.mutex);
        for (const Worker& worker : workers.list)
            threads.push_back(worker.thread);
    }
    for (const std::shared_ptr<Thread>& thread : threads)
        thread->TakeTurn();
}

bool Thread::Sleep(int32_t millis) {
    const std::shared_ptr<Thread> self = Current();
    if (millis <= 0) std::this_thread::yield();
    const bool undisturbed = self->Rest(millis);
    if (!undisturbed) return false;
    if (self->worker_ && aborting) {
        // A destructor may sleep while an exception unwinds the stack, and a second throw would
        // end the process. WaitFor() doesn't wait during an abort, so the pause below keeps a
        // sleeping loop from spinning.
        if (std::uncaught_exceptions() == 0) throw ThreadAbort();
        std::this_thread::sleep_for(milliseconds(std::min(millis, 1)));
    }
    return true;
}

void Thread::WakeAll() {
    Workers& workers = AllWorkers();
    std::lock_guard lock(workers.mutex);
    for (Worker& worker : workers.list) {
        // With the lock, the signal can't fall between a waiter's look at the flags and its sleep.
        std::lock_guard threadLock(worker.thread->mutex_);
        worker.thread->wake_.notify_all();
    }
}

void Thread::AbortAll() {
    aborting = true;
    WakeAll();
}

bool Thread::IsAborting() {
    return aborting;
}

void Thread::JoinAll(const std::function<void()>& serve) {
    for (;;) {
        JoinEnded();
        {
            Workers& workers = AllWorkers();
            std::lock_guard lock(workers.mutex);
            if (workers.list.empty()) {
                // Cleared only now, because workers still listed must see it; later ones start
                // unaborted.
                aborting = false;
                return;
            }
        }
        if (serve) serve();
        std::this_thread::sleep_for(milliseconds(1));
    }
}

}  // namespace tarnwick::host
