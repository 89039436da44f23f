#pragma once

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>

namespace tarnwick::host {

// Ends a worker thread: raised by its next sleep once Thread::AbortAll() was called. It belongs to no family
// of exceptions, so that no handler of ordinary errors stops it; only a thread's outermost function catches
// it.
struct ThreadAbort {};

// A worker thread, and the way to name the calling thread. The base library's threads stand on this class;
// the UI thread and others that were not made here have an object too, through Current().
class Thread : public std::enable_shared_from_this<Thread> {
public:
    enum class State { Created, Running, Sleeping, Ended };

    // Not started yet. An error that escapes the routine is logged and ends only the thread.
    static std::shared_ptr<Thread> Create(std::function<void()> routine);
    static std::shared_ptr<Thread> Current();

    bool Start();      // false when it was started before
    void Interrupt();  // ends its sleep, or the next one, at once
    void Join();       // waits until it has ended; nothing for threads that were not made here

    // How willingly it leaves the processors to others: from kLeastNice to kNicest, usually 0. The machine
    // may refuse to make it less nice.
    static constexpr int kLeastNice = -20, kNicest = 19;
    void SetNiceness(int niceness);

    int64_t Id() const { return id_; }  // a running number, never used twice
    State CurrentState() const { return state_; }

    // Sleeps the calling thread; 0 only gives up the time slice. False when it was interrupted. On a worker,
    // raises ThreadAbort once AbortAll() was called, except while an error is already unwinding the thread.
    [[nodiscard]] static bool Sleep(int32_t millis);

    // Wakes all workers and lets them end at their sleeps, now and later. The UI thread is not affected.
    static void AbortAll();
    static bool IsAborting();

    // Where time goes by frames, a run is the same on every machine only if its workers are, too. In turns
    // each of them goes on from one of its sleeps to the next while the UI thread waits for it: between two
    // frames, and whenever that thread sleeps or joins a worker.
    static void RunInTurns(bool on);
    static bool AreInTurns();  // only in frame time, and not after AbortAll()
    static void GiveTurns();   // on the UI thread: one to each worker whose sleep is over

    // Waits for all workers, calling `serve` about every millisecond: what they still ask of the UI thread
    // must be answered or they would never end. Call it before the program leaves main(). After it,
    // AbortAll() no longer holds.
    static void JoinAll(const std::function<void()>& serve = {});

    explicit Thread(std::function<void()> routine);  // use Create()

private:
    static void WakeAll();
    void Run();
    bool Rest(int32_t millis);
    bool WaitFor(int32_t millis);
    bool AwaitTurn(std::unique_lock<std::mutex>& lock);
    void TakeTurn();

    const int64_t id_;
    const bool worker_;  // made here, not adopted by Current()
    std::function<void()> routine_;
    std::atomic<State> state_;
    std::mutex mutex_;
    std::condition_variable wake_;
    bool interrupted_ = false;
    bool hasTurn_ = false;
    int64_t turnDue_ = 0;  // on the stopwatch
    int machineId_ = 0;    // while it runs
    int niceness_ = 0;
};

}  // namespace tarnwick::host
