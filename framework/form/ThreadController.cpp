/*
 * Runs one job at a time on a worker thread and delivers its outcome on the thread that calls
 * Update. Start stores the mode and arguments, Run leaves a result or an error, and Update takes
 * these out and calls the owner. The atomic state_ says which side may touch the plain fields, so
 * it changes last on each handover. The flags of the modes lie in one locked table for all
 * controllers.
 */
#include "framework/form/ThreadController.h"

#include <map>
#include <mutex>

#include "base/Finally.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/util/diagnostics/VeltoException.h"
#include "framework/form/KeepingThread.h"
#include "host/Errors.h"

namespace tarnwick::velto::framework::form {

using teskel::ui::Dialog;
using teskel::ui::Id;

namespace {

// Locked, because forms may be made on a loading thread.
struct Modes {
    std::mutex lock;
    std::map<String, std::vector<ThreadController::ModeSetting>> byClass;
};

Modes& ThreadModes() {
    static Modes modes;
    return modes;
}

String TextForPlayer(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const teskel::util::VeltoException& known) {
        // A known error without a message of its own falls through to the usual text.
        if (!known.DisplayMessage().IsNullOrEmpty()) return known.DisplayMessage();
    } catch (const std::exception&) {
        // The text of such an error is for developers: the player gets the usual one.
    }
    return u"通信エラーが発生しました";
}

}  // namespace

Id ThreadController::Regist(const TypeInfo& owner, bool draw, bool background, bool interruption) {
    const std::lock_guard guard(ThreadModes().lock);
    auto& modes = ThreadModes().byClass[owner.FullName];
    // The number is the size before the push, so a class gets 0, then 1, and GetSetting can use it
    // as an index.
    modes.push_back({Id(static_cast<int32_t>(modes.size()), owner.FullName), draw, background, interruption});
    return modes.back().Mode;
}

std::optional<ThreadController::ModeSetting> ThreadController::GetSetting(const Id& mode) {
    const std::lock_guard guard(ThreadModes().lock);
    const auto found = ThreadModes().byClass.find(mode.Type);
    // A negative number becomes a huge index here, so the single comparison below turns it away
    // too.
    const auto index = static_cast<size_t>(mode.Value);
    if (found == ThreadModes().byClass.end() || index >= found->second.size()) return std::nullopt;
    return found->second[index];
}

bool ThreadController::IsRunningWith(bool ModeSetting::*flag) const {
    return state_ == States::Running && Setting().value_or(ModeSetting()).*flag;
}

void ThreadController::Start(const Id& mode, ThreadInterface::ThreadArgs args) {
    // While Update delivers, the state is still Succeed or Failed, so the owner may start its next
    // job from within the callback.
    if (state_ == States::Running) throw InvalidOperationException(u"a job is running already");
    Mode = mode;
    threadArgs_ = std::move(args);
    threadResult_ = nullptr;
    threadError_ = nullptr;
    jobs_++;
    // Set before the thread begins, or a quick job's Succeed could be overwritten with Running and
    // never be delivered.
    state_ = States::Running;
    StartKeepingThread({RefTo(&owner_), RefTo(this)}, [this] { Run(); });
}

void ThreadController::Run() {
    try {
        threadResult_ = threadInterface_.OnThreadExecute(Mode, threadArgs_);
        // Last, because Update reads the result as soon as it sees this state.
        state_ = States::Succeed;
    } catch (const std::exception&) {
        threadError_ = std::current_exception();
        state_ = States::Failed;
    }
}

bool ThreadController::Update() {
    const States state = state_;
    if (state == States::Succeed || state == States::Failed) {
        // The owner may start the next job, which replaces all of these and may be over at once.
        const int64_t job = jobs_;
        const Id mode = Mode;
        const ThreadInterface::ThreadArgs args = std::move(threadArgs_);
        const Value result = std::exchange(threadResult_, nullptr);
        const std::exception_ptr error = std::exchange(threadError_, nullptr);
        // Also runs when a callback throws. If job 7's callback has started job 8, the numbers
        // differ and the state is left to job 8. The state alone couldn't tell, as job 8 may
        // already have succeeded.
        const Finally delivered([&] {
            if (jobs_ == job) state_ = States::None;
        });
        if (state == States::Succeed)
            threadInterface_.OnThreadSuccess(mode, args, result);
        else if (!threadInterface_.OnThreadFailure(mode, args, error))
            DefaultFailure(mode, error);
    }
    // The guard above has run by now, so the owner may go on in the same update that delivered a
    // result, unless it started another job that isn't in the background.
    return state_ == States::None || Setting().value_or(ModeSetting()).Background;
}

// Takes the mode as an argument, because Mode may already belong to the next job. The error is
// noted in either case; only the dialog is left out for a background job.
void ThreadController::DefaultFailure(const Id& mode, const std::exception_ptr& error) const {
    host::Errors::Note("a form's job", DescribeError(error).ToUtf8());
    if (GetSetting(mode).value_or(ModeSetting()).Background) return;
    Dialog::TellError(TextForPlayer(error));
}

}  // namespace tarnwick::velto::framework::form
