/*
 * Takes whole applications through their life, from the first frame to the end, with a display
 * whose news the tests set by hand. The games write each hook they get into one global list, which
 * the tests take and compare, and can be told to throw in one of them. The later tests use a game
 * with real forms, since an application ends when its last form is gone, and check what may delay
 * that end: an error dialog, a recording or a browser. Flags, clock and configuration are static
 * and need to be restored.
 */
#include "base/teskel/ui/app/IApplication.h"

#include <gtest/gtest.h>

#include "base/Finally.h"
#include "base/common/cfg/Config.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/ad/AdvertisingId.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/Dialog.h"
#include "base/teskel/ui/input/ActionReplay.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/sound/SoundPlayer.h"
#include "host/Clock.h"
#include "host/Errors.h"
#include "host/Log.h"
#include "host/device/Device.h"
#include "host/drawing/Screen.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "host/recording/RecordingDevice.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::velto::teskel::ui {
namespace {

class WatchedDisplay : public host::Display {
public:
    News Poll() override { return news; }
    void Present() override {}

    // Stays in force for every following frame until a test changes it.
    News news;
};

// Every call that the application makes, in order.
std::string calls;

void Note(const std::string& call) {
    calls += (calls.empty() ? "" : " ") + call;
}

// Empties the list as well, so an expectation covers just what was called since the last one.
std::string TakeCalls() {
    return std::exchange(calls, {});
}

class FailingGame : public IApplication {
public:
    // Empty means that no hook fails.
    std::string failsIn;

protected:
    void OnAwake() override { Do("awake"); }
    void OnConfigure() override { Do("configure"); }
    void OnCreate() override { Do("create"); }
    void OnLoadResources() override { Do("load"); }
    void OnStart() override { Do("start"); }
    void OnUpdate() override { Do("update"); }
    void OnDraw() override { Do("draw"); }
    void OnRestart() override { Do("restart"); }
    void OnStop() override { Do("stop"); }
    void OnSuspend() override { Do("suspend"); }
    void OnResume() override { Do("resume"); }
    void OnDestroy() override { Do("destroy"); }

private:
    void Do(const std::string& hook) {
        // Noted before the throw, so a failed hook is the last entry of the list.
        Note(hook);
        if (hook == failsIn) throw IOException(u"no " + String::FromUtf8(hook));
    }
};

class IApplicationTest : public testing::Test {
protected:
    void SetUp() override {
        host::SetLogSink([this](std::string_view line) { log_ += line; });
        IApplication::TerminateCheckEnable = false;  // there are no forms
        common::cfg::Config::FAST_LOADER = false;
        // A loop that is destroyed at the end of a test still adds calls, and some tests leave
        // theirs in the list.
        TakeCalls();
    }
    void TearDown() override {
        // The sink writes into this fixture and must not outlive it.
        host::SetLogSink({});
        IApplication::TerminateCheckEnable = true;
    }

    std::string log_;
    WatchedDisplay display_;
};

TEST_F(IApplicationTest, CallsEveryPartInOrder) {
    FailingGame game;
    {
        host::FrameLoop loop(game.Callbacks(), display_);
        loop.Frame();
        // The first frame does the whole start and a normal step too. Restart comes twice here.
        EXPECT_EQ(TakeCalls(), "awake configure create load start restart restart update draw");
        EXPECT_TRUE(game.Visibe());

        // Queued work comes before the forms' step, the handlers of the frame after it.
        game.AddUpdatedEvent(&game, [] { Note("handler"); });
        // An owner has one handler at most: the first stays and this one is dropped.
        game.AddUpdatedEvent(&game, [] { Note("second handler of the same owner"); });
        IApplication::RunOnUpdate([] { Note("queued"); });
        loop.Frame();
        EXPECT_EQ(TakeCalls(), "queued update handler draw");
        game.RemoveUpdatedEvent(&game);
        loop.Frame();
        TakeCalls();

        // Losing the focus alone doesn't stop the game while TESKEL_EDITOR is set.
        display_.news.focus = false;
        loop.Frame();
        EXPECT_EQ(TakeCalls(), "update draw") << "a developer has other windows too";
        display_.news = {};
        loop.Frame();
        TakeCalls();

        common::cfg::Config::TESKEL_EDITOR = false;
        const Finally editor([] { common::cfg::Config::TESKEL_EDITOR = true; });
        display_.news = {.focus = false, .visible = false};
        loop.Frame();
        // The hidden game gets one more update but no drawing.
        EXPECT_EQ(TakeCalls(), "suspend stop update");
        EXPECT_TRUE(SoundPlayer::GetInstance().IsSuspended());
        EXPECT_FALSE(game.Visibe());
        display_.news = {};
        loop.Frame();
        EXPECT_EQ(TakeCalls(), "resume restart update draw");
        // Frames without drawing count too: the loop has been asked for seven.
        EXPECT_EQ(IApplication::TotalFrames(), 7);
    }
    // Destroy comes from the end of the loop, not from a frame.
    EXPECT_EQ(TakeCalls(), "destroy");
}

TEST_F(IApplicationTest, TheStorefrontsSplashHoldsTheGameBackForThreeSeconds) {
    using common::cfg::Config;
    // Replaces the hook that makes a note, so "configure" is missing from this game's list.
    struct Storefront : FailingGame {
        void OnConfigure() override {
            Config::APPLI_TYPE = Config::APPLITYPE_STEAM;
            Config::USE_ADVERTISING_ID = true;
            Config::TESKEL_EDITOR = false;
        }
    };
    // OnConfigure changes the shared values, and other tests rely on the old ones.
    const Config::GameValues before = Config::All();
    host::Clock::StartFrameTime();
    host::RecordingDevice phone;
    Storefront game;
    {
        host::FrameLoop loop(game.Callbacks(), display_);
        const int64_t begin = host::Clock::UtcMillis();
        // The list isn't taken in between, so it ends with "update draw" as soon as the game has
        // had its first full step.
        while (!calls.ends_with("update draw")) {
            // The id must stay empty as long as the game is held back, and be there once it runs.
            EXPECT_EQ(ad::AdvertisingId::GetAdvertisingId(), u"");
            loop.Frame();
        }
        EXPECT_NEAR(host::Clock::UtcMillis() - begin, 3000, 150);
        EXPECT_EQ(ad::AdvertisingId::GetAdvertisingId(), u"advertising-id");
    }
    Config::Create(&before);
}

// The error takes the place of the game for three seconds. Then the program ends.
TEST_F(IApplicationTest, FailedStartIsShownAndEndsTheProgram) {
    IApplication::TerminateCheckEnable = true;
    for (const std::string hook : {"awake", "create", "start"}) {
        FailingGame game;
        game.failsIn = hook;
        host::FrameLoop loop(game.Callbacks(), display_);
        EXPECT_TRUE(loop.Frame());
        // Only the end is compared, because the loop of the round before may have left calls in
        // the list.
        EXPECT_TRUE(TakeCalls().ends_with(hook));
        EXPECT_NE(log_.find("no " + hook), std::string::npos);
        // The error is still on show, so the program goes on without the game.
        EXPECT_TRUE(loop.Frame());

        const int64_t now = host::Clock::UtcMillis();
        // Moves the clock past the three seconds instead of waiting for them.
        host::Clock::SetUtcMillis(now + 3500);
        EXPECT_FALSE(loop.Frame());
        EXPECT_TRUE(game.IsTermination());
        // Neither the frame that showed the error nor the one that ended the program called a
        // hook.
        EXPECT_EQ(TakeCalls(), "");
        host::Clock::SetUtcMillis(now);
    }
}

TEST_F(IApplicationTest, APhoneShowsAFailedStartInADialogOfItsOwn) {
    IApplication::TerminateCheckEnable = true;
    host::RecordingDevice phone;
    common::cfg::Config::GUI_DIALOG = false;
    FailingGame game;
    game.failsIn = "create";
    host::FrameLoop loop(game.Callbacks(), display_);
    // The dialog belongs to the device here, so there is nothing to draw for three seconds and the
    // first frame is already the last.
    EXPECT_FALSE(loop.Frame());
    EXPECT_NE(phone.Take().find("ShowDialog(2, ｴﾗｰ, IOException: no create, null)"), std::string::npos);
    common::cfg::Config::GUI_DIALOG = true;
}

// A phone's bars may still move right after the start. In a window it is the player who changes the size.
TEST_F(IApplicationTest, OnlyBarsOfTheSystemMoveTouches) {
    struct Phone : host::Device {
        explicit Phone(int32_t height) : bar(height) { Install(this); }
        ~Phone() override { Install(nullptr); }
        int32_t StatusBarHeight() override { return bar; }
        int32_t bar;
    };
    // The window shrinks from 854 to 830, just the 24 of the bar. That moves touches at frame 5,
    // but no longer at frame 25, and not at all on a device without a bar.
    const struct {
        int32_t bar, frame;
        bool moves;
    } cases[] = {{24, 5, true}, {24, 25, false}, {0, 5, false}};
    for (const auto& [bar, frame, moves] : cases) {
        const Phone phone(bar);
        FailingGame game;
        host::FrameLoop loop(game.Callbacks(), display_);
        for (int32_t i = 0; i < 30; i++) {
            // The size has to change before the frame, which is where the application sees it.
            host::Screen::SetSize(480, i < frame ? 854 : 830);
            loop.Frame();
        }
        EXPECT_EQ(game.TouchOffset(), moves) << frame;
        EXPECT_FALSE(game.IsIllegalHiddenStatusBar());
    }
    host::Screen::SetSize(480, 854);
}

// An application with forms, as the framework's is.
class FormsGame : public IApplication {
public:
    // Run after the forms' own step, so a test can act or throw in the middle of a frame.
    std::function<void()> onUpdate, onDraw;

protected:
    void OnCreate() override { forms_.Push(New<form::FormBase>(1)); }
    void OnUpdate() override {
        forms_.Execute();
        if (onUpdate) onUpdate();
    }
    void OnDraw() override {
        forms_.OnDraw();
        if (onDraw) onDraw();
    }

private:
    form::FormManagerBase forms_;
};

class ApplicationEndTest : public IApplicationTest {
protected:
    void SetUp() override {
        IApplicationTest::SetUp();
        // Must follow the base class, which switches the check off. The frame after it creates the
        // first form; without one the game would end at once.
        IApplication::TerminateCheckEnable = true;
        loop_.Frame();
    }
    // Expects an open dialog that holds the end back, confirms it and expects the end within two
    // frames.
    void Closes(const Ref<Dialog>& dialog) {
        ASSERT_TRUE(dialog);
        EXPECT_FALSE(game_.IsTermination());
        // Brings the dialog's form to the top, where the next line looks for it.
        EXPECT_TRUE(loop_.Frame());
        Cast<form::DialogForm>(game_.GetFormManager()->GetTopForm())->Decide();
        EXPECT_FALSE(loop_.Frame() && loop_.Frame());
        EXPECT_TRUE(game_.IsTermination());
    }

    FormsGame game_;
    host::FrameLoop loop_{game_.Callbacks(), display_};
};

TEST_F(ApplicationEndTest, EndsWithTheLastForm) {
    EXPECT_TRUE(loop_.Frame());
    game_.GetFormManager()->Pop();
    EXPECT_FALSE(loop_.Frame());
    EXPECT_TRUE(game_.IsTermination());
}

// The parameter tells whether the program ends by Terminate or by its last form.
class RecordingEndTest : public ApplicationEndTest, public testing::WithParamInterface<bool> {};

TEST_P(RecordingEndTest, ADeveloperIsToldWhereHisRecordingIs) {
    host::RecordingDevice desktop;
    const TemporaryFolder folder;
    host::Files::SetDataFolder(folder);
    common::cfg::Config::TESKEL_EDITOR = true;
    // Has to be set before Create, which decides there whether to record.
    host::Preferences::Main().SetText("DEVCMD_REPLAY_RECORD", "on");
    ActionReplay::Create();
    const bool atOnce = GetParam();  // or when the last form has closed
    if (atOnce) {
        game_.Terminate();
    } else {
        game_.GetFormManager()->Pop();
    }
    // Both frames go on, although the end was asked for: the dialog about the recording comes
    // first.
    EXPECT_TRUE(loop_.Frame() && loop_.Frame());
    EXPECT_TRUE(host::Files::Exists(folder / "replay/default.bin"));
    Closes(Dialog::Current());
    EXPECT_NE(desktop.Take().find("OpenFolder(" + folder / "replay" + ")"), std::string::npos);
    common::cfg::Config::TESKEL_EDITOR = false;
    // Recording fixes the random numbers, and the flag would stay on for later tests.
    java::util::JRandom::fix_ = false;
}
INSTANTIATE_TEST_SUITE_P(, RecordingEndTest, testing::Bool());

TEST_F(ApplicationEndTest, WaitsForABrowserThatOpensInTheSameFrame) {
    game_.onUpdate = [] { Canvas::lastOpenBrowserFrame_ = IApplication::TotalFrames(); };
    game_.GetFormManager()->Pop();
    EXPECT_TRUE(loop_.Frame());
    // The end is decided in this frame, but the loop runs two more before it stops.
    EXPECT_TRUE(game_.IsTermination());
    EXPECT_TRUE(loop_.Frame());
    EXPECT_TRUE(loop_.Frame());
    EXPECT_FALSE(loop_.Frame());
    Canvas::lastOpenBrowserFrame_ = -1;
}

TEST_F(ApplicationEndTest, AnErrorOfTheUpdateIsShownBeforeTheEnd) {
    IApplication::RunOnUpdate([] { throw IOException(u"no disk"); });
    EXPECT_TRUE(loop_.Frame());
    Closes(Dialog::Current());
    EXPECT_NE(log_.find("no disk"), std::string::npos);
}

TEST_F(ApplicationEndTest, AnErrorUnderAQuestionIsShownToo) {
    // The question is already open when the error comes. The error must take its place and not
    // wait for an answer to it.
    const auto question = New<Dialog>(Dialog::DIALOG_YESNO, u"?");
    question->SetText(u"?");
    question->Show([](int32_t) {});
    IApplication::RunOnUpdate([] { throw IOException(u"no disk"); });
    const int64_t errors = host::Errors::Count();
    EXPECT_TRUE(loop_.Frame());
    EXPECT_EQ(host::Errors::Count(), errors + 1);
    EXPECT_NE(Dialog::Current(), question);
    // Closing the error ends the program without another frame.
    Dialog::Current()->Finish(Dialog::BUTTON_OK);
    EXPECT_TRUE(game_.IsTermination());
}

TEST_F(ApplicationEndTest, AnErrorOfThePaintAlsoRemovesTheForms) {
    game_.onDraw = [this] {
        // Cleared before the throw: the next frames have to draw the dialog and must not fail
        // again.
        game_.onDraw = nullptr;
        throw IOException(u"no picture");
    };
    EXPECT_TRUE(loop_.Frame());
    Closes(Dialog::Current());
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
