/*
 * Tells the time from the host's UTC clock until SetTime has been called, and after that from the
 * plugin or, if the plugin turned the time down, from a counter that a thread advances here.
 * GetTime tells these two apart by whether a counter exists. While one does, UpdateServerTime can
 * start a thread that keeps asking the server, one such thread at a time. The counter's pointer is
 * shared under counterLock; its fields are atomic.
 */
#include "base/teskel/util/time/ClockTime.h"

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>

#include "base/Finally.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "host/Clock.h"

namespace tarnwick::velto::teskel::util {

using java::lang::JThread;
using native::VeltoPlugin;
using system::VeltoBase;

namespace {

// Counts the time if the device doesn't keep it. A thread adds what the device's clock has advanced since the
// last step, but at most a second, so this clock neither goes back nor jumps.
class ClockTimeCounter {
public:
    static constexpr int64_t kLongestStep = 1000;

    int64_t Now() const { return now_; }

    void SetTime(int64_t time, int32_t precision) {
        lastUpdateTime_ = host::Clock::UtcMillis();
        now_ = time;
        precision_ = precision;
    }
    void Stop() { stop_ = true; }

    void Run() {
        while (!stop_) {
            const int64_t time = host::Clock::UtcMillis();
            // The device's clock put forward an hour adds 1000 here, and put back it adds 0.
            // Either way the next line takes over the new reading, so later steps count normally.
            now_ += std::clamp<int64_t>(time - lastUpdateTime_, 0, kLongestStep);
            lastUpdateTime_ = time;
            JThread::Sleep(precision_);
        }
    }

private:
    std::atomic<int64_t> now_ = 0;
    std::atomic<int64_t> lastUpdateTime_ = 0;
    std::atomic<int32_t> precision_ = 0;
    std::atomic<bool> stop_ = false;
};

std::atomic<bool> isSetTime_ = false;
std::atomic<bool> serverTimeUpdating_ = false;
std::mutex counterLock;
std::shared_ptr<ClockTimeCounter> counter_;  // absent while the device keeps the time

std::shared_ptr<ClockTimeCounter> Counter() {
    const std::lock_guard lock(counterLock);
    return counter_;
}

void SetCounter(int64_t time, int32_t precision) {
    const std::lock_guard lock(counterLock);
    if (counter_) return counter_->SetTime(time, precision);
    counter_ = std::make_shared<ClockTimeCounter>();
    // Comes before the thread starts: from a lastUpdateTime_ of 0, the first step would add a full
    // second.
    counter_->SetTime(time, precision);
    // The thread shares ownership, so the counter outlives Destroy until Run sees the stop.
    JThread([counter = counter_] { counter->Run(); }).Start();
}

// Whether there is no use in asking the server again.
bool AskServer() {
    try {
        VeltoBase& service = VeltoBase::GetInstance();
        const auto connection = service.ReadyConnection();
        service.ConnectTime();
        return true;
    } catch (const std::exception& error) {
        // A 404 ends the retries; after another exception the caller waits and asks again.
        const bool missing = std::string_view(error.what()).find("404") != std::string_view::npos;
        if (missing) Log::Info(u"time.php : " + String::FromUtf8(error.what()));
        return missing;
    }
}

void RefreshServerTime() {
    constexpr int32_t kWaits[] = {5, 15, 30, 60};  // seconds; the last one repeats
    const Finally end([] { serverTimeUpdating_ = false; });
    for (size_t wait = 0; !AskServer(); wait = std::min(wait + 1, std::size(kWaits) - 1))
        JThread::Sleep(kWaits[wait] * 1000);
}

}  // namespace

int64_t ClockTime::GetTime() {
    if (!isSetTime_) return host::Clock::UtcMillis();
    const auto counter = Counter();
    return counter ? counter->Now() : VeltoPlugin::GetClockTime();
}

void ClockTime::SetTime(int64_t time, int32_t precision) {
    if (!VeltoPlugin::SetClockTime(time, precision)) SetCounter(time, precision);
    // Set last, so that GetTime doesn't turn to a source that has no time yet.
    isSetTime_ = true;
}

void ClockTime::UpdateServerTime() {
    // The counter is tested first; otherwise the flag would be set with no thread to clear it.
    if (!Counter() || serverTimeUpdating_.exchange(true)) return;
    JThread(RefreshServerTime).Start();
}

void ClockTime::Destroy() {
    const std::lock_guard lock(counterLock);
    if (counter_) counter_->Stop();
    counter_ = nullptr;
}

}  // namespace tarnwick::velto::teskel::util
