// The real game without a window, on the first morning of a new airport.
#pragma once

#include <chrono>
#include <filesystem>

#include "framework/form/FormManager.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/ui/AppData.h"
#include "host/Seed.h"
#include "host/files/Files.h"

namespace tarnwick {

// Brings the whole application up headless, runs frames until the title form is on top and starts
// a new game there, so that each benchmark begins from the same state. Only one may live at a
// time: clock, seed and data folder belong to the process, and the destructor resets the clock and
// deletes the folder.
class BootedGame {
public:
    explicit BootedGame(host::Display::Pictures pictures = host::Display::Pictures::Wanted)
        : display_(host::Display::OpenHeadless(480, 854, pictures)) {
        host::Clock::StartFrameTime();
        host::Seed::Set(1);
        host::Clock::SetUtcMillis(0);  // a new game takes its seed from it
        host::Files::SetDataFolder(folder_);
        application_.emplace();
        loop_.emplace(application_->Callbacks(), *display_);
        // The frame comes first in the condition, so at least one has run before the top form is
        // asked for. A false from it ends the wait as well.
        while (loop_->Frame() &&
               !As<form::TitleForm>(velto::framework::form::FormManager::GetInstance().GetTopForm())) {
        }
        ui::AppData::NewGame(0, {String(u"Tarn"), String(u"Tarnwick"), String(u""), 0});
    }
    ~BootedGame() {
        // The loop was built from the application's callbacks and goes first. The display outlives
        // both, since members are destroyed only after this body.
        loop_.reset();
        application_.reset();
        host::Clock::Reset();
        std::filesystem::remove_all(folder_);
    }

    void Frame() { loop_->Frame(); }

private:
    const std::string folder_ = std::filesystem::temp_directory_path() / "tarnwick-airport-benchmark";
    const std::unique_ptr<host::Display> display_;
    std::optional<main::Main> application_;
    std::optional<host::FrameLoop> loop_;
};

inline double SecondsOf(const auto& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace tarnwick
