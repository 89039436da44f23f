// The automatic save. It is asked for in the middle of a step of the forms and waits for the end of one,
// where packing the whole airport takes a few milliseconds. A worker enciphers and writes it while the game
// goes on.
#include <system_error>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/IApplication.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/Clock.h"

namespace tarnwick::velto::framework::savedata {

using teskel::ui::IApplication;
using teskel::ui::UiThread;

namespace {

// Tells a developer how long the save took. The airport is always packed in one try, between two steps.
void TellTimes(int64_t begun, int64_t packed) {
    using common::cfg::Config;
    using host::Clock;
    if (!Config::DEBUG || Config::PTW) return;
    const auto millisTo = [=](int64_t end) {
        return String::Of((end - begun) / (Clock::kTicksPerSecond / 1000)) + u" ms";
    };
    teskel::native::VeltoPlugin::ShowToast(
        u"try : 1\npack : " + millisTo(packed) + u"\ntotal : " + millisTo(Clock::Ticks()), 0);
}

}  // namespace

// When the system allows no further thread, the player waits for a moment in place of losing his save.
void VfSaveManager::RunOnWorker(const std::function<void()>& task) {
    worker_ = host::Thread::Create(task);
    try {
        worker_->Start();
    } catch (const std::system_error&) {
        task();
    }
}

bool VfSaveManager::IsWorking() const {
    using enum host::Thread::State;
    return worker_ && worker_->CurrentState() != Created && worker_->CurrentState() != Ended;
}

void VfSaveManager::AutoSave() {
    UiThread::RunOnUiThread([this] {
        // A program that is ending takes no further step, so it saves at once.
        const IApplication* const application = IApplication::GetCurrentApp();
        if (application && application->IsTermination()) return SaveNow(true);
        autoSaveForms_.Capture();
        autoSaveWaits_ = true;
    });
}

bool VfSaveManager::IsAutoSaving() const {
    return autoSaveWaits_ && autoSaveForms_.IsOnTop();
}

void VfSaveManager::CancelAutoSave() {
    autoSaveWaits_ = false;
    autoSaveCancelled_ = true;
    const Finally ended([this] { autoSaveCancelled_ = false; });
    // Once the record is written, the worker still has to tell the UI thread.
    UiThread::Wait([this] { return !IsWorking(); }, 1, 0);
}

// At the end of a step. The save before this one may still be on its way to the disk.
void VfSaveManager::PackAutoSave() {
    if (autoSaveWaits_ && autoSaveForms_.HaveLeft()) {
        autoSaveWaits_ = IsGameOnScreen();  // on another of its screens; else the title has taken over
        autoSaveForms_.Capture();
    }
    if (!IsAutoSaving() || IsWorking()) return;
    autoSaveWaits_ = false;
    const int64_t begun = host::Clock::Ticks();
    const PackedGame game = PackGame(true);
    const int64_t packed = host::Clock::Ticks();
    RunOnWorker([=, this] { WriteAutoSave(game, begun, packed); });
}

void VfSaveManager::WriteAutoSave(const PackedGame& game, int64_t begun, int64_t packed) {
    try {
        Write(game);
        TellTimes(begun, packed);
        UiThread::RunOnUiThread([&] { FinishSave(game.Slot); });
        SaveSystem();
    } catch (const std::exception& error) {
        UiThread::RunOnUiThread([&] { TellFailure(error); });
    }
}

}  // namespace tarnwick::velto::framework::savedata
