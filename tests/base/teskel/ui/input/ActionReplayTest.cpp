/*
 * Drives the recorder and player of input through whole frames and compares clicks, files and save
 * data. A preference picks recording or playing; Begin sets it and runs Create, Init and Start in
 * that order, Frame passes one step of input through canvas and screen, and Finish ends the run.
 * The fixture's surface counts clicks and releases, and a one-byte save file shows whose saves are
 * in place: 1 is the recording's, 2 the player's own. Configuration, preferences and the replay
 * are global, so the fixture puts them back after each test.
 */
#include "base/teskel/ui/input/ActionReplay.h"

#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/form/FormBase.h"
#include "base/teskel/io/Storage.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/util/stream/StreamUtil.h"
#include "host/files/Files.h"
#include "host/files/Preferences.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/surface/TestScreen.h"
#include "tests/base/teskel/ui/input/Player.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using host::Files;
using host::Preferences;

class ActionReplayTest : public testing::Test {
protected:
    ActionReplayTest() {
        Files::SetDataFolder(folder.Path());
        Config::TESKEL_EDITOR = true;
        surface::TestSurface& view = screen.Add(0, 0, 480, 800);
        // The area is registered anew with each paint and covers the whole surface, so a touch at
        // (50, 50) hits it.
        view.onDraw = [&](Graphics&) { view.AddTouchComponent(1, 0, 0, 9999, 9999, 0, nullptr); };
        view.onTouch = [this](const surface::TouchEvent& e) {
            clicks += e.type == e.TYPE_CLICK;
            ups += e.type == e.TYPE_UP;
        };
    }
    ~ActionReplayTest() override {
        Preferences::Main().Delete("DEVCMD_REPLAY_PLAY");
        ActionReplay::Finish();
        java::util::JRandom::fix_ = false;
        std::tie(Config::TESKEL_EDITOR, Config::DEBUG, Config::SHOW_DEBUG, Config::SHOW_FPS) = settings_;
    }

    static void Begin(const char* preference, const char* value) {
        Preferences::Main().SetText(preference, value);
        ActionReplay::Create();
        ActionReplay::Init();
        ActionReplay::Start(*New<form::FormBase>(1));
    }
    // Painting comes before DoEvents because onDraw registers the area that the events are matched
    // with.
    void Frame() {
        player.Wait();
        Canvas::GetInstance().DecideKeyState();
        screen.Paint(g);
        screen.DoEvents();
    }
    std::string Path() const { return saves_->Folder().ToUtf8() + "/0000"; }
    void Save(uint8_t mark) const { Files::Write(Path(), host::Bytes{mark}); }
    int32_t Saved() const { return Files::Read(Path()).value().at(0); }

    // Three frames with a click, on the save 1.
    void Record() {
        saves_ = io::Storage::Open(io::Storage::MEDIA_RECORDSTORE);
        Save(1);
        Begin("DEVCMD_REPLAY_RECORD", "on");
        for (const bool down : {true, false, false}) {
            player.input.ReportMouse({50, 50});
            player.input.ReportMouseButton(0, down);
            player.input.ReportFinger(0, {50, 50}, down);
            Frame();
        }
        ActionReplay::Finish();
    }

    TemporaryFolder folder;
    Player player;
    Graphics g;
    surface::TestScreen screen;
    int32_t clicks = 0, ups = 0;

private:
    // Members are initialized before the constructor's body runs, so this holds the values from
    // before TESKEL_EDITOR is set.
    const std::tuple<bool, bool, bool, bool> settings_{Config::TESKEL_EDITOR, Config::DEBUG,
                                                       Config::SHOW_DEBUG, Config::SHOW_FPS};
    Ref<io::Storage> saves_;
};

TEST_F(ActionReplayTest, PlaysWhatWasRecordedOnItsOwnSaves) {
    Record();
    EXPECT_EQ(clicks, 1);
    // 8 + 3 * 31 + 4 + 8 + 5 = 118 bytes; the tail is the one save, its name `0000` and its single
    // byte, each behind a four-byte length.
    EXPECT_EQ(Files::Length(folder.Path() + "/replay/default.bin"),
              8 + 3 * (6 * 4 + 7) + 4 + (4 + 4) + (4 + 1));
    Save(2);
    Begin("DEVCMD_REPLAY_PLAY", "default");
    EXPECT_EQ(Saved(), 1);
    for (int32_t frame = 0; frame < 3; frame++)
        Frame();
    EXPECT_EQ(clicks, 2);
    ActionReplay::Finish();
    EXPECT_EQ(Saved(), 2);
}

TEST_F(ActionReplayTest, ThePlayersSavesOutliveACrash) {
    Record();
    Save(2);
    Begin("DEVCMD_REPLAY_PLAY", "default");
    // No Finish is called, as after a crash; Create alone has to bring back save 2.
    Config::TESKEL_EDITOR = false;
    ActionReplay::Create();  // the next start
    EXPECT_EQ(Saved(), 2);
}

TEST_F(ActionReplayTest, ABadFileChangesNothing) {
    Record();
    Save(2);
    const host::Bytes good = Files::Read(folder.Path() + "/replay/default.bin").value();
    host::Bytes climbing = good;
    // The last nine bytes are the name (4), the data's length (4) and the data (1), so this
    // overwrites the name alone; being four characters too, it leaves the length before it right.
    std::copy_n("../x", 4, climbing.end() - 9);
    for (const host::Bytes& bad :
         {climbing, host::Bytes(good.begin(), good.end() - 1), host::Bytes{0x7F, 0, 0, 0}}) {
        EXPECT_THROW(ActionReplay::Load(Bytes::Of(bad)), Exception);
        EXPECT_EQ(Saved(), 2);
    }
}

TEST_F(ActionReplayTest, AnOldOneWaitsForTheTitleToBeLeft) {
    struct Title : form::FormBase {
        Title() : FormBase(1) {}
        const TypeInfo* GetType() const override {
            static const TypeInfo type = TypeInfo::Class<Title>(u"test.TitleForm");
            return &type;
        }
    };
    constexpr int32_t kFrames = 11;
    java::io::ByteArrayOutputStream file;
    util::StreamUtil::WriteInt(file, kFrames);
    // An old frame takes 5 * 4 + 3 = 23 bytes, against 31 in a new recording, and only the frame
    // count stands before them.
    for (int32_t frame = 0; frame < kFrames; frame++) {
        for (const float value : {0, 0, 50, 50, 0})
            util::StreamUtil::WriteFloat(file, value);
        for (const bool button : {frame == 1, frame == 1, frame == 2})
            util::StreamUtil::WriteBoolean(file, button);
    }
    Files::Write(folder.Path() + "/replay/old.bin", file.View());
    Preferences::Main().SetText("DEVCMD_REPLAY_PLAY", "old");
    ActionReplay::Create();
    ActionReplay::Init();

    for (const Ref<form::FormBase>& form : {Ref<form::FormBase>(New<Title>()), New<form::FormBase>(2)}) {
        // Each form runs for all 11 frames; had the replay begun on the title, its click would
        // show here in the second round.
        EXPECT_EQ(clicks, 0);
        ActionReplay::Start(*form);
        for (int32_t frame = 0; frame < kFrames; frame++)
            Frame();
    }
    EXPECT_EQ(clicks, 1);
}

TEST_F(ActionReplayTest, APressThatOutlastsItsFormIsNoReleaseOnTheNext) {
    Begin("DEVCMD_REPLAY_RECORD", "on");
    player.input.ReportMouse({50, 50});
    player.input.ReportMouseButton(0, true);
    Frame();
    // Drops the press midway, as a change of form would; the later release must not reach the
    // surface as TYPE_UP.
    Canvas::GetInstance().ClearKeyBuffer();
    for (const bool down : {true, true, true, false, false}) {
        player.input.ReportMouseButton(0, down);
        Frame();
    }
    EXPECT_EQ(ups, 0);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
