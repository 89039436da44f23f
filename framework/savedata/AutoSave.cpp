// The automatic save. It is asked for in the middle of a step of the forms and waits for the end of one,
// where packing the whole airport takes a few milliseconds. A worker enciphers and writes it while the game
// goes on.
#include <algorithm>
#include <system_error>

#include "base/Finally.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "framework/form/VfFormBase.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/Clock.h"
#include "host/Memory.h"
#include "host/input/Input.h"

namespace tarnwick::velto::framework::savedata {

using host::Clock;
using teskel::ui::Canvas;
using teskel::ui::IApplication;
using teskel::ui::UiThread;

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

// The first packing would have to wait for its memory, longer than a frame takes. So a worker gets it from
// the system when the first game begins, and leaves it to the UI thread.
void VfSaveManager::FetchMemory() {
    constexpr size_t kPackedGame = 8 << 20;  // of a large airport, with what is needed on the way
    static bool isFetched = false;
    if (std::exchange(isFetched, true)) return;
    host::KeepFreedMemory();
    RunOnWorker([memory = std::make_shared_for_overwrite<uint8_t[]>(kPackedGame)]() mutable {
        std::fill_n(memory.get(), kPackedGame, 0xFF);
        memory = nullptr;
    });
}

void VfSaveManager::AutoSave() {
    UiThread::RunOnUiThread([this] {
        // A program that ends takes no further step.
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
        autoSaveWaits_ = IsGameAtRest();  // on another of its screens; else the title has taken over
        autoSaveForms_.Capture();
    }
    if (!IsAutoSaving() || IsWorking()) return;
    autoSaveWaits_ = false;
    RunOnWorker([this, game = PackGame(true)] { WriteAutoSave(game); });
    kept_.reset();
}

namespace {

// Whether the player has just pressed what can do more than move a cursor.
bool HasActed() {
    constexpr int32_t kDeeds = Canvas::KEY_SELECT | Canvas::KEY_SOFT1 | Canvas::KEY_SOFT2;
    return Canvas::GetInstance().GetFocusKeypad()->GetKeyPulse(kDeeds) ||
           std::ranges::count(host::Input::Current().Touches(), host::Touch::Phase::Ended,
                              &host::Touch::phase) > 0;
}

}  // namespace

// Who ends the program while a window has something to hand over gets the airport as it was before. What
// opens such a window is an update, so the copy is made before one: when the player has come to another
// screen, such as from building to the running game, when he has pressed something, as he may have bought it,
// and else every few seconds. It takes two or three milliseconds.
void VfSaveManager::BeforeUpdate() {
    constexpr int64_t kPause = 5 * Clock::kTicksPerSecond;
    if (!KeepsForTheEnd) return;
    const auto top = As<form::VfFormBase>(teskel::form::FormManagerBase::Top());
    const int32_t state = top ? top->state_.Value : 0;
    const std::weak_ptr<Object> before = std::exchange(keptOn_, top.Shared());
    const bool isSame = std::exchange(keptIn_, state) == state && before.lock() == top.Shared();
    const bool isDue = actedSince_ || !isSame || Clock::Ticks() - keptAt_ >= kPause;
    const bool hasKept = isDue && KeepForTheEnd();
    actedSince_ = HasActed() || (actedSince_ && !hasKept);
}

bool VfSaveManager::KeepForTheEnd() {
    if (!KeepsForTheEnd || !initialized_ || !IsGameAtRest()) return false;
    keptAt_ = Clock::Ticks();
    try {
        kept_ = PackGame(true);
    } catch (const std::exception& error) {
        TellFailure(error);
    }
    return true;
}

void VfSaveManager::WriteAutoSave(const PackedGame& game) {
    try {
        Write(game);
        UiThread::RunOnUiThread([&] { FinishSave(game.Slot); });
        SaveSystem();
    } catch (const std::exception& error) {
        UiThread::RunOnUiThread([&] { TellFailure(error); });
    }
}

}  // namespace tarnwick::velto::framework::savedata
