// Scripts that wait for windows and for the form stack.
#include "tests/framework/ScreenFixture.h"
#include "tests/framework/script/ScriptFixture.h"

namespace tarnwick::velto::framework::script {
namespace {

using form::FormStyles;
using form::VfFormBase;

// "[do]0" opens a window, any other number makes the stack wait so many steps.
class ScriptFormsTest : public ScreenFixture, public ScriptFixture {
protected:
    // No Pause is called here: opening a window or setting a wait on the stack is enough to hold
    // the script that did it.
    ScriptFormsTest() {
        game.Action = [&](int32_t steps) { steps == 0 ? Open(FormStyles::Dialog) : forms().SetWait(steps); };
    }

    void Open(FormStyles style) { forms().Push(New<VfFormBase>(style)); }
    // The first call lets a window that was just pushed start before it is popped, the second lets
    // it finish. Scripts that waited for it go on during this.
    void CloseWindow() {
        forms().ExecuteInitAndFinish();
        forms().Pop();
        forms().ExecuteInitAndFinish();
    }
};

TEST_F(ScriptFormsTest, GoesOnWhenItsWindowCloses) {
    // The second window is opened by the script as the first one closes, so every round finds a
    // new window to close. It also opens inside a branch, whose ELSE must be skipped afterwards.
    engine.Execute(u"[say]a\n[do]0\n[say]b\nIF a\n[do]0\nELSE\n[say]no\nEND IF\n[say]c");
    for (const char* said : {"a", "b"}) {
        EXPECT_EQ(game.TakeSaid(), said);
        CloseWindow();
    }
    ScriptEngine::Update();
    EXPECT_EQ(game.Said, "c");
    EXPECT_EQ(forms().GetFormsNum(), 1);
}

TEST_F(ScriptFormsTest, GoesOnWhenTheStackHasWaited) {
    engine.Execute(u"[do]2\n[say]a\n[do]1\n[say]b");
    // [do]2 takes two steps, so the first says nothing. The wait of 1 set after a ends with the
    // third.
    for (const char* said : {"", "a", "b"}) {
        forms().ProcWait();
        EXPECT_EQ(game.TakeSaid(), said);
    }
}

TEST_F(ScriptFormsTest, RunsOnceOrWhenKilledNever) {
    const Ref<ScriptData> script = ScriptEngine::Parse(u"[do]0\n[say]a");
    engine.Execute(script);
    EXPECT_TRUE(ScriptEngine::CheckRunning(script));
    // Killing takes the script out of the queue, so closing its window no longer wakes it.
    ScriptEngine::Kill(script);
    CloseWindow();
    EXPECT_EQ(game.Said, "");

    engine.Execute(script);
    // A visit while the window is open must not move the script on, nor make it run twice after
    // the close.
    ScriptEngine::Update();
    CloseWindow();
    EXPECT_EQ(game.Said, "a");
}

TEST_F(ScriptFormsTest, AVisitEndsWithTheWindowThatItOpens) {
    // Both scripts are due in the second visit. The first opens its window there, so Update
    // returns false and leaves the other one waiting. Closing the window doesn't wake it, since it
    // never waited for that window; the next visit does.
    engine.Execute(u"[do]0", nullptr, nullptr, 0, 1);
    engine.Execute(u"[say]a", nullptr, nullptr, 0, 1);
    EXPECT_TRUE(ScriptEngine::Update());
    EXPECT_FALSE(ScriptEngine::Update());
    CloseWindow();
    EXPECT_EQ(game.Said, "");
    EXPECT_TRUE(ScriptEngine::Update());
    EXPECT_EQ(game.Said, "a");
}

// Starts two scripts from its Init, which the test below lets happen while a dialog already lies
// on top.
struct Starter : VfFormBase {
    Starter() : VfFormBase(FormStyles::Game) {}
    bool Init() override {
        for (const String& text : {String(u"[say]a"), String(u"[say]b")})
            ScriptEngine::instance().Execute(text);
        return true;
    }
};

TEST_F(ScriptFormsTest, NothingHappensBehindAnothersWindow) {
    forms().Push(New<Starter>());
    Open(FormStyles::Dialog);
    forms().ExecuteInitAndFinish();
    EXPECT_EQ(game.Said, "");
    CloseWindow();
    // Closing the dialog lets just one script go, and the next needs a visit of its own.
    EXPECT_EQ(game.Said, "a");
    ScriptEngine::Update();
    EXPECT_EQ(game.Said, "ab");
}

// A screen that opens a window and, in the same step, lets the waiting scripts go on.
struct Visitor : VfFormBase {
    Visitor() : VfFormBase(FormStyles::Game) {}
    bool Init() override {
        ScriptEngine::Update();
        return true;
    }
};

TEST_F(ScriptFormsTest, AVisitBehindAWindowLeavesWhatIsDueToThatWindow) {
    engine.Execute(u"[say]a", nullptr, nullptr, 0, 1);
    // Uses up the delay of 1, so the script is due at the very next visit, the one Visitor makes
    // behind the dialog.
    ScriptEngine::Update();
    forms().Push(New<Visitor>());
    Open(FormStyles::Dialog);
    forms().ExecuteInitAndFinish();
    EXPECT_EQ(game.Said, "");
    CloseWindow();
    EXPECT_EQ(game.Said, "a");
}

}  // namespace
}  // namespace tarnwick::velto::framework::script
