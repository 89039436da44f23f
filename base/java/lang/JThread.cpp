/*
 * Runs a routine on a host::Thread and passes starts, joins, interrupts and priorities on to it.
 * Copies of a JThread share that host thread through `thread_`, but each keeps a `priority_` of
 * its own. Sleep turns an interrupt into an exception, which the wrapper around the routine
 * catches last.
 */
#include "base/java/lang/JThread.h"

#include <thread>

namespace tarnwick::java::lang {

JThread::JThread(std::function<void()> start)
    : thread_(host::Thread::Create([start = std::move(start)] {
          // Only InterruptedException stops here. Others, host::ThreadAbort among them, pass on to
          // whatever runs the routine.
          try {
              start();
          } catch (const InterruptedException&) {
          }
      })) {}

JThread::JThread(const Ref<JRunnable>& target) : JThread([target] { target->Run(); }) {}

void JThread::Start() {
    if (thread_ && !thread_->Start()) throw InvalidOperationException(u"the thread was started before");
}

void JThread::Interrupt() {
    if (thread_) thread_->Interrupt();
}

void JThread::Join() {
    if (thread_) thread_->Join();
}

void JThread::SetPriority(int32_t newPriority) {
    priority_ = newPriority;
    if (!thread_) return;
    if (newPriority == NORM_PRIORITY) thread_->SetNiceness(0);
    if (newPriority == MAX_PRIORITY) thread_->SetNiceness(host::Thread::kLeastNice);
    if (newPriority == MIN_PRIORITY) thread_->SetNiceness(host::Thread::kNicest);
}

void JThread::Sleep(int64_t millis) {
    if (!host::Thread::Sleep(static_cast<int32_t>(millis))) {
        throw InterruptedException(u"the thread was interrupted");
    }
}

void JThread::Yield() {
    std::this_thread::yield();
}

JThread JThread::CurrentThread() {
    JThread thread;
    // The new name equals every other name of this thread, but its priority reads NORM_PRIORITY,
    // whatever was set through another one.
    thread.thread_ = host::Thread::Current();
    return thread;
}

}  // namespace tarnwick::java::lang
