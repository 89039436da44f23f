// An application goes on from one test to the next: starting it takes far longer than most tests. Each finds
// it as it was after its start, also the window, the settings and the tables. It ends before tests of another
// kind, and with the last. A test that has brought other content starts one for itself.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "base/common/cfg/Config.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/drawing/Screen.h"
#include "host/files/Files.h"
#include "host/input/Input.h"
#include "tests/game/Tables.h"

namespace tarnwick {

// `Run` is an application that was started.
template <class Run>
class Sitting : public testing::EmptyTestEventListener {
    using Config = velto::common::cfg::Config;
    using SaveManager = velto::framework::savedata::VfSaveManager;

public:
    // Called before the first test of each suite that can go on with an application.
    static void Continue() {
        static Sitting* const instance = [] {
            auto* const made = new Sitting;
            testing::UnitTest::GetInstance()->listeners().Append(made);  // owns it
            return made;
        }();
        instance->isWanted_ = true;
        content_ = host::Assets::Folder();
    }
    // Called right after a start. False when no other test can go on with it.
    static bool Remember() {
        if (HasOtherContent()) return false;
        start_.emplace();
        return true;
    }
    static void HandOn(std::shared_ptr<Run> run) { run_ = std::move(run); }
    // Null when an application must be started.
    static std::shared_ptr<Run> TakeOver() {
        if (HasOtherContent()) End();
        if (run_) start_->Restore();
        return std::exchange(run_, nullptr);
    }

private:
    struct Start {
        Config::GameValues settings = Config::All();
        bool usesBackup = SaveManager::UseBackup;
        host::Input input = host::Input::Current();
        int32_t width = host::Screen::Width(), height = host::Screen::Height();
        Tables tables;

        void Restore() const {
            Config::Create(&settings);
            SaveManager::UseBackup = usesBackup;
            host::Input::Current() = input;
            host::Screen::SetSize(width, height);
            tables.Restore();
        }
    };

    static bool HasOtherContent() { return host::Assets::Folder() != content_; }
    static void End() {
        start_.reset();
        run_.reset();
    }
    void OnTestStart(const testing::TestInfo&) override {
        if (!isWanted_) End();
    }
    void OnTestSuiteEnd(const testing::TestSuite&) override { isWanted_ = false; }
    void OnTestProgramEnd(const testing::UnitTest&) override { End(); }

    static inline std::shared_ptr<Run> run_;
    static inline std::optional<Start> start_;
    static inline std::string content_;  // that tests find
    bool isWanted_ = false;
};

}  // namespace tarnwick
