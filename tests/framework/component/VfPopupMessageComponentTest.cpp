/*
 * Checks how popup messages wait, age, run their scripts and are saved. The queue is shared by all
 * popup components through static calls such as Count, Get and Remove, so the fixture empties it
 * after each test. Watched takes the place of the real painting and collects the texts, which lets
 * a test read from one string what is on show and in which order. Time is counted in frames, and
 * the scripts leave their trace in the game of the script fixture.
 */
#include "framework/component/VfPopupMessageComponent.h"

#include "tests/framework/component/ComponentFixture.h"
#include "tests/framework/script/ScriptFixture.h"

namespace tarnwick::velto::framework::component {
namespace {

using script::ScriptEngine;
using Popups = VfPopupMessageComponent;
using PopupStyles = Popups::PopupStyles;

// Writes down the texts of a paint, in their order.
struct Watched : Popups {
    explicit Watched(PopupStyles style) : Popups(u"popup", style) { SetPosition(0, 0, 240, 300); }
    // Emptied at the start of each paint, so shown holds the texts of the latest one alone.
    void OnPreDraw(Graphics&, teskel::surface::SurfaceBase*) override { shown = u""; }
    void DrawText(Graphics&, const String& text, const Rect&, const Message*) override {
        shown = shown + text;
    }

    String shown;
};

class VfPopupMessageComponentTest : public ComponentFixture, public script::ScriptFixture {
protected:
    ~VfPopupMessageComponentTest() override { Popups::ClearAll(); }
};

TEST_F(VfPopupMessageComponentTest, AMessageAgesOnceAFrameAndLivesSixtyUpdates) {
    const auto popups = Show(New<Watched>(PopupStyles::BottomUp));
    // Two updates in one frame must age a message by one. Counted twice, "a" would be gone after
    // 30 frames, but it is still there at frame 60 and leaves at 61. "b" is added with a delay of
    // 10 and so is missing at frame 9.
    screen->onUpdate = [&] {
        popups->Update();
        popups->Update();
    };
    popups->Add(u"a");
    popups->Add(u"b", nullptr, nullptr, nullptr, nullptr, 10);
    Frames(9);
    EXPECT_EQ(popups->shown, u"a");
    Frames(51);
    EXPECT_EQ(popups->shown, u"ab");
    Frames();
    EXPECT_EQ(popups->shown, u"b");
}

// Four messages are added but Count gives 3, as the fixed one is left out. The first script holds
// back until "a" has gone, and "b" waits behind that script, so at frame 60 neither has come. The
// fixed bar stays until it is removed by its key.
TEST_F(VfPopupMessageComponentTest, AScriptWaitsForTheTimedBarsButNotForTheFixedOnes) {
    const auto popups = Show(New<Watched>(PopupStyles::BottomUp));
    popups->AddFixedMessage(u"F", nullptr, nullptr, nullptr, u"fixed");
    popups->Add(u"a");
    popups->Add(ScriptEngine::Parse(u"[say]one"));
    popups->Add(u"b", nullptr, ScriptEngine::Parse(u"[say]two"));
    EXPECT_EQ(Popups::Count(), 3);
    Frames(60);
    EXPECT_EQ(popups->shown, u"aF");
    EXPECT_EQ(game.Said, "");
    Frames(100);
    EXPECT_EQ(game.Said, "onetwo");
    EXPECT_EQ(popups->shown, u"F");
    Popups::Remove(u"fixed");
    EXPECT_FALSE(Popups::Get(u"fixed"));
}

// One timed message is shown at a time. At frame 64 "a" has gone and "b" is not painted yet; it
// follows at 65. In this style the fixed text is painted before the timed one.
TEST_F(VfPopupMessageComponentTest, FloatingOnesTakeTurnsAboveAFixedOne) {
    const auto popups = Show(New<Watched>(PopupStyles::Float));
    popups->Add(u"a");
    popups->Add(u"b");
    popups->AddFixedMessage(u"F", nullptr, nullptr, nullptr, nullptr);
    Frames(30);
    EXPECT_EQ(popups->shown, u"Fa");
    Frames(34);
    EXPECT_EQ(popups->shown, u"F");
    Frames();
    EXPECT_EQ(popups->shown, u"Fb");
}

TEST_F(VfPopupMessageComponentTest, AScriptMayChangeTheQueueOrFail) {
    const auto popups = Show(New<Watched>(PopupStyles::BottomUp));
    int32_t runs = 0;
    // The script takes its own message out of the queue and adds another while the queue is being
    // worked on. Both changes must hold once it returns.
    game.Action = [&](int32_t) {
        runs++;
        Popups::Remove(u"self");
        popups->Add(u"new");
    };
    popups->Add(u"old", nullptr, ScriptEngine::Parse(u"[do]0"), nullptr, u"self");
    Frames(3);
    EXPECT_EQ(popups->shown, u"new");

    Popups::ClearAll();
    game.Action = [&](int32_t) {
        runs++;
        throw InvalidOperationException(u"broken");
    };
    popups->Add(ScriptEngine::Parse(u"[do]0"));
    Frames(5);
    // One run from the first part and one from the failing script: a script that throws is dropped
    // and not tried again in the frames that follow.
    EXPECT_EQ(runs, 2);
    EXPECT_EQ(Popups::Count(), 0);
    // The failure was logged as expected, and the fixture's destructor demands an empty log.
    errors().clear();
}

TEST_F(VfPopupMessageComponentTest, OnlyMessagesWithAScriptAreSaved) {
    const auto popups = Show(New<Watched>(PopupStyles::BottomUp));
    popups->Add(u"a");
    // A message without a script adds nothing to the record, which stays at its bare four bytes.
    EXPECT_TRUE(std::ranges::equal(formula::BytesOf(*popups), Bytes(4)));
    popups->Add(u"b", nullptr, ScriptEngine::Parse(u"[say]late"), Array<int32_t>::Of({4}), u"key")->ShowTime =
        5;
    const Bytes record = formula::BytesOf(*popups);

    // Reading through another component replaces the shared queue: two messages were in it, and
    // the one with the script is left. Its key and Option come back, while the ShowTime of 5 does
    // not and reads -1.
    formula::ReadInto(*New<Popups>(), record);
    ASSERT_EQ(Popups::Count(), 1);
    EXPECT_EQ(Popups::Get(u"key")->Option[0], 4);
    EXPECT_EQ(Popups::Get(u"key")->ShowTime, -1);

    record[0] = 0x7F;
    EXPECT_THROW(formula::ReadInto(*popups, record), Exception);
    // The failed read has left the queue usable, and Clear spares the message with a script, which
    // then still speaks and shows its text.
    Popups::Clear();
    Frames(2);
    EXPECT_EQ(game.Said, "late");
    EXPECT_EQ(popups->shown, u"b");
}

}  // namespace
}  // namespace tarnwick::velto::framework::component
