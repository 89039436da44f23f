// Requests that may wait. One stays in the queue until it is answered, so a save meanwhile doesn't lose it.
#include "base/Finally.h"
#include "base/teskel/io/Http.h"
#include "base/teskel/system/ErrorCode.h"
#include "base/teskel/system/VeltoBase.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "base/teskel/util/time/ClockTime.h"

namespace tarnwick::velto::teskel::system {

using util::ClockTime;

bool VeltoBase::ConnectTask::IsGivenUp(int64_t now) const {
    constexpr int64_t kDayMillis = 24 * 60 * 60 * 1000;
    return (dayMax_ != kUnlimited && (now - time_) / kDayMillis >= dayMax_) ||
           (countMax_ != kUnlimited && count_ >= countMax_);
}

void VeltoBase::ConnectAsync(const String& cgi, const Bytes& send, int32_t count, int32_t day) {
    constexpr int32_t kHighestLimit = 100;
    VeltoBase& service = GetInstance();
    const auto task = New<ConnectTask>(ConnectTask{.url_ = service.MakeUrl(cgi, send),
                                                   .send_ = send.Clone(),
                                                   .time_ = ClockTime::GetTime(),
                                                   .dayMax_ = std::min(day, kHighestLimit),
                                                   .countMax_ = std::min(count, kHighestLimit)});
    const std::lock_guard lock(service.lock_);
    service.connectTaskList_.push_back(task);
}

int32_t VeltoBase::GetAsyncConnectNum() const {
    const std::lock_guard lock(lock_);
    return static_cast<int32_t>(connectTaskList_.size());
}

void VeltoBase::ExecuteAsyncConnects() {
    try {
        GetInstance().ExecuteConnectTask();
    } catch (const Exception& error) {
        util::Log::Info(error);
    }
}

void VeltoBase::ExecuteConnectTask() {
    constexpr int64_t kAskMillis = 10;
    if (!login_ || OfflineMode()) return;
    // Only one run at a time. This is no mutex, because the other run may need the UI thread.
    ui::UiThread::Wait([this] { return !sendingQueue_.exchange(true); }, kAskMillis, 0);
    const Finally end([this] { sendingQueue_ = false; });
    while (SendFirstTask()) {
    }
}

// Whether there was one, and it has arrived.
bool VeltoBase::SendFirstTask() {
    std::unique_lock lock(lock_);
    if (connectTaskList_.empty()) return false;
    const Ref<ConnectTask> task = connectTaskList_.front();
    const String url = task->url_;
    lock.unlock();

    try {
        // The request may have been queued before the first login, without a user id.
        HttpConnect(url.Contains(u"&userid=") ? url : url + u"&userid=" + GetUserId(), task->send_, true);
    } catch (const std::exception&) {
        const ConnectObject* own = OwnConnection();
        if ((own ? own->GetErrorCode() : io::Http::GetErrorCode()) == ErrorCode::ERROR_MAINTENANCE)
            return false;
        const int64_t now = ClockTime::GetTime();
        lock.lock();
        task->count_++;
        if (std::erase(connectTaskList_, task) > 0 && !task->IsGivenUp(now)) connectTaskList_.push_back(task);
        return false;
    }
    lock.lock();
    std::erase(connectTaskList_, task);
    return true;
}

}  // namespace tarnwick::velto::teskel::system
