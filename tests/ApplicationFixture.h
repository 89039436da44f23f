// A whole application without a window, frame by frame, with a data folder of the test's own. It can be ended
// and started again, as a player would.
#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <optional>

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/io/AssetReader.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/main/VfMain.h"
#include "framework/savedata/VfSaveManager.h"
#include "host/Thread.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "host/input/Input.h"
#include "host/input/InputScript.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick {

template <class Application>
class ApplicationFixture : public testing::Test {
protected:
    using Config = velto::common::cfg::Config;
    using FormManager = velto::framework::form::FormManager;

    // An application that was started, with its window. Its end leaves the program as it was before.
    class Run {
    public:
        ~Run() {
            loop_.reset();
            application_.reset();
            if (host::Thread::IsAborting())
                host::Thread::JoinAll();  // or the next application's workers would be aborted, too
            host::Input::Current() = {};
            Config::Create(&settings_);
            velto::teskel::io::AssetReader::SetSecurity(nullptr, false);
            velto::teskel::ui::Graphics::SetAutoTextLayout(false);
            velto::teskel::ui::Seb::SetAutoAnimation(false);
            velto::framework::savedata::VfSaveManager::UseBackup = false;
            velto::teskel::ui::Canvas::GetInstance().Init();
        }
        void Frame() { isRunning_ = loop_->Frame(); }
        bool IsRunning() const { return isRunning_; }

    private:
        const Config::GameValues settings_ = Config::All();
        const std::unique_ptr<host::Display> display_ =
            host::Display::OpenHeadless(480, 854, host::Display::Pictures::Wanted);
        std::optional<Application> application_{std::in_place};
        std::optional<host::FrameLoop> loop_{std::in_place, application_->Callbacks(), *display_};
        bool isRunning_ = true;
    };

    // Workers take turns with the frames, which fly past and wouldn't wait for them on a busy machine.
    ApplicationFixture() {
        host::Thread::RunInTurns(true);
        data_.Clear();
        host::Files::SetDataFolder(data_);
        host::Preferences::Main().DeleteAll();
    }
    ~ApplicationFixture() override {
        End();
        data_.Clear();
        host::Preferences::Main().DeleteAll();
    }

    // Starts the application, and lets its first frame pass.
    void Start() {
        End();
        run_ = std::make_shared<Run>();
        run_->Frame();
    }
    void End() { run_.reset(); }
    bool IsRunning() const { return run_ && run_->IsRunning(); }

    void Frames(int32_t count = 1) {
        for (int32_t i = 0; i < count && IsRunning(); i++)
            run_->Frame();
    }
    // How many frames it took.
    int32_t Until(const std::function<bool()>& condition, int32_t most = 300) {
        int32_t frames = 0;
        for (; !condition() && IsRunning() && frames < most; frames++)
            Frames();
        EXPECT_TRUE(condition());
        return frames;
    }
    // A line of an input script without its number, and time to answer it.
    void Play(const std::string& line) {
        host::InputScript player("0 " + line);
        for (int32_t i = 0; i < 6; i++) {
            player.NextFrame();
            Frames();
        }
    }

    static FormManager& forms() { return FormManager::GetInstance(); }
    template <class Form>
    static bool IsOnTop() {
        return static_cast<bool>(As<Form>(forms().GetTopForm()));
    }
    // Of the dialog on top; null without one.
    static String Message() {
        const auto dialog = As<velto::teskel::form::DialogForm>(forms().GetTopForm());
        return dialog ? dialog->GetMessage() : String();
    }

    const TemporaryFolder& data_ = Folder();
    std::shared_ptr<Run> run_;  // null before the start and after the end

private:
    // The same for all tests, each of which finds it empty.
    static const TemporaryFolder& Folder() {
        static const TemporaryFolder folder;
        return folder;
    }
};

}  // namespace tarnwick
