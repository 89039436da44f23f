// The automatic save. One task on the UI thread packs the whole airport between two steps of the forms, which
// takes a few milliseconds; a worker enciphers and writes it while the game goes on.
#include "base/common/cfg/Config.h"
#include "base/java/lang/JSystem.h"
#include "base/java/lang/JThread.h"
#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/app/UiThread.h"
#include "base/teskel/util/diagnostics/Log.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/Memory.h"

namespace tarnwick::velto::framework::savedata {

using common::cfg::Config;
using java::lang::JSystem;
using java::lang::JThread;
using teskel::native::VeltoPlugin;
using teskel::ui::UiThread;
using teskel::util::Log;

namespace {

constexpr int64_t kRetry = 100;  // milliseconds until it looks again whether it may pack

// The player has left the game that was to be saved. That's no failure.
TARNWICK_EXCEPTION(GameLeftException, Exception);

void Tell(const String& text) {
    if (Config::DEBUG && !Config::PTW) VeltoPlugin::ShowToast(text, 0);
}

}  // namespace

// The first packing would have to wait for its memory, longer than a frame takes. So a worker gets it from
// the system when a game begins, and leaves it to the UI thread.
void VfSaveManager::FetchMemory() {
    constexpr size_t kPackedGame = 8 << 20;  // of a large airport, with what is needed on the way
    host::KeepFreedMemory();
    auto memory = std::make_shared_for_overwrite<uint8_t[]>(kPackedGame);
    asThread_ = JThread([memory = std::move(memory)]() mutable {
        std::fill_n(memory.get(), kPackedGame, 0xFF);
        memory = nullptr;
    });
    asThread_.Start();
}

void VfSaveManager::StartAutoSave() {
    asForms_.Capture();
    asRedo_ = asPacking_ = true;
    if (asRunning_.exchange(true)) return;
    // The last one has only its end left, but may sleep on for longer than a frame can wait.
    asThread_ = JThread([this, last = asThread_]() mutable {
        last.Join();
        RunAutoSave();
    });
    asThread_.Start();
}

void VfSaveManager::CancelAutoSave() {
    asCancel_ = true;
    UiThread::Wait([this] { return !asRunning_; }, 1, 0);
    asThread_.Join();
    asCancel_ = false;
}

bool VfSaveManager::IsAutoSaving() const {
    return asRunning_ && asPacking_ && asForms_.IsOnTop();
}

void VfSaveManager::RunAutoSave() {
    // The UI thread decides on the end, so that no request falls between the last look and the end.
    const auto ends = [this] {
        if (asRedo_ && !asCancel_) return false;
        asRunning_ = false;
        return true;
    };
    try {
        do {
            try {
                AutoSavePass();
            } catch (const GameLeftException& error) {
                Log::Info(u"auto save", error);
                Tell(error.Message());
            } catch (const std::exception& error) {
                UiThread::RunOnUiThread([&] { TellFailure(error); });
            }
        } while (!UiThread::RunOnUiThread(ends));
    } catch (const host::ThreadAbort&) {
        asRunning_ = false;
    }
}

void VfSaveManager::AutoSavePass() {
    const int64_t begin = JSystem::CurrentTimeMillis();
    asPacking_ = true;
    std::optional<PackedGame> game;
    while (!asCancel_ && !(game = UiThread::RunOnUiThread([this] { return PackForAutoSave(); })))
        JThread::Sleep(kRetry);
    asPacking_ = false;
    if (asCancel_ || asRedo_) return;

    const int64_t packed = JSystem::CurrentTimeMillis();
    game->Write();
    if (asCancel_) return;
    UiThread::RunOnUiThread([&] {
        if (!asCancel_) FinishSave(game->Slot);
    });
    SaveSystem();
    Tell(u"pack : " + String::Of(packed - begin) + u" ms\ntotal : " +
         String::Of(JSystem::CurrentTimeMillis() - begin) + u" ms");
}

// Nothing while it may not be done: a step is half done when the UI thread waits inside it.
std::optional<VfSaveManager::PackedGame> VfSaveManager::PackForAutoSave() {
    asRedo_ = false;  // what was asked for until now is answered by this attempt
    if (asCancel_ || UiThread::IsWaiting()) return std::nullopt;
    if (!asForms_.IsOnTop()) {
        if (asForms_.HaveLeft()) throw GameLeftException(u"serialize failure (changed form)");
        return std::nullopt;
    }
    return PackGame(true);
}

}  // namespace tarnwick::velto::framework::savedata
