// Worker threads: saving, loading, the network and the trusted clock run on them. A JThread names a thread
// and is copied like a number; copies are equal, and so are all names of one thread. A default one names
// none.
//
//     JThread loader([this] { Load(); });
//     loader.Start();
//
// Once the program ends, the next Sleep of every worker ends the worker: it unwinds the thread's routine with
// host::ThreadAbort, which nobody but the thread itself catches. The UI thread sleeps on undisturbed.
#pragma once

#include "base/Ref.h"
#include "host/Thread.h"

namespace tarnwick::java::lang {

// Raised by the sleep of a thread that was interrupted; left alone, it quietly ends the thread.
TARNWICK_EXCEPTION(InterruptedException, Exception);

class JRunnable {
public:
    virtual ~JRunnable() = default;
    virtual void Run() = 0;
};

class JThread {
public:
    static constexpr int32_t NORM_PRIORITY = 0;
    static constexpr int32_t MAX_PRIORITY = 1;
    static constexpr int32_t MIN_PRIORITY = 2;

    JThread() = default;
    explicit JThread(std::function<void()> start);
    explicit JThread(const Ref<JRunnable>& target);

    // Without a thread these three do nothing.
    void Start();  // a second start is an error
    void Interrupt();
    void Join();

    // At 0 the thread only gives up its time slice.
    static void Sleep(int64_t millis);
    static void Yield();  // never ends the thread

    static JThread CurrentThread();
    static bool IsCurrentThread(const JThread& thread) { return thread.thread_ == host::Thread::Current(); }

    // One of the three above; any other number is stored and changes nothing. On most machines a priority
    // can't be raised, even if it was lowered before.
    int32_t GetPriority() const { return priority_; }
    void SetPriority(int32_t newPriority);

    explicit operator bool() const { return thread_ != nullptr; }
    friend bool operator==(const JThread& a, const JThread& b) { return a.thread_ == b.thread_; }

private:
    std::shared_ptr<host::Thread> thread_;
    int32_t priority_ = NORM_PRIORITY;
};

}  // namespace tarnwick::java::lang
