/*
 * Checks how the form manager changes its stack and in which order the forms are let in, updated,
 * drawn and sent away. Pushing and popping mostly just mark forms; a step carries the changes out
 * and updates the top form, and a paint must follow before that form is updated again. The
 * fixture's forms write their calls to a log, and hooks let a test refuse, throw or change the
 * stack from within such a call. Reading the log with Calls() empties it, so expectations build on
 * each other in order.
 */
#include "base/teskel/form/FormManagerBase.h"

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/ui/text/Font.h"
#include "host/Clock.h"
#include "tests/base/teskel/form/FormStackFixture.h"

namespace tarnwick::velto::teskel::form {
namespace {

// What a case does, one word each:  +A push   +A>B above B   +A<B below B   - pop   -A pop A   !A change to A
// ^A to the top   _A to the bottom   x remove all   s a step   f a step and a paint
class StackChangeTest : public FormStackTest {
protected:
    void Do(const std::string& word) {
        // A word too short for a second name gives null, so "-" pops without naming a form and
        // "+A" pushes without a neighbour.
        const auto form = [&](size_t at) { return word.size() > at ? Form(word[at]) : Ref<TestForm>(); };
        switch (word[0]) {
            case '+':
                // In "+A<B" the form is at 1, the sign at 2 and the neighbour at 3; '<' asks for
                // the place below it.
                manager.Push(form(3), form(1), word.size() > 2 && word[2] == '<');
                break;
            case '-':
                manager.Pop(form(1));
                break;
            case '!':
                manager.ChangeCurrentForm(form(1));
                break;
            case '^':
                manager.MoveToTop(form(1));
                break;
            case '_':
                manager.MoveToDown(form(1));
                break;
            case 'x':
                manager.RemoveAllForms();
                break;
            case 's':
                manager.Execute();
                break;
            case 'f':
                Frame();
                break;
            default:
                // A mistyped word must fail, or its case would test less than it says.
                FAIL() << word;
        }
    }
};

TEST_F(StackChangeTest, ModesAndCaptions) {
    const struct {
        // The stack is written from the bottom up, each form with its mode: 0 is not let in yet, 3
        // follows a step without a paint, 1 a step with one, and 4 is about to leave.
        const char *does, *stack, *caption;
    } cases[] = {
        {"+A", "A0", ""},
        {"+A s", "A3", "A"},
        {"+A f", "A1", "A"},
        {"+A f +B", "A1 B0", ""},
        {"+A f +B s", "A1 B3", "B"},
        {"+A +B f", "A1 B1", "B"},
        {"+A f +B>A +C>A", "A1 C0 B0", ""},
        {"+A f +B f +C<B f", "A1 C1 B1", "C"},
        {"+A f +B<C", "B0 A1", "A"},  // C is not there: to the bottom
        {"+A f !B !A f", "A1", "A"},  // back before it has left
        {"+A f -A +A f", "A1", "A"},
        {"+A -A +A f", "A1", "A"},
        {"+A f +B f +A", "B1 A1", "A"},  // moved, and keeps its mode
        {"+A f +B f -", "A1 B4", "A"},   // leaves in the next step, but the captions change at once
        {"+A f +B f - f", "A1", "A"},
        {"+A f +B f -A", "A4 B1", "B"},
        {"+A f +B s ^A s +B s", "A3 B3", "B"},
        {"+A f -", "A4", "A"},
        {"+A f - s", "", "A"},
        {"+A f +B f !C", "A4 B4 C0", ""},
        {"+A f +B f !C f", "C1", "C"},
        {"+A f +B f !B", "A4 B0", "B"},  // on top already: starts anew
        {"+A f +B f !A", "B4 A1", "A"},  // from deeper down: goes on
        {"+A f +B f _B", "B1 A1", "A"},
        {"+A f +B f x", "A4 B4", "B"},
        {"+A f +B f x s", "", "B"},
    };
    for (const auto& c : cases) {
        NewForms();
        // Captions outlive their forms, so the ones of the case before have to be cleared.
        canvas.Init();
        std::string words = c.does;
        // The last word has no space behind it and needs its own branch: npos + 1 wraps to 0, and
        // substr(0) would start the same words over for ever.
        for (size_t end; !words.empty(); words = end == std::string::npos ? "" : words.substr(end + 1)) {
            end = words.find(' ');
            Do(words.substr(0, end));
        }
        EXPECT_EQ(Stack(), c.stack) << c.does;
        EXPECT_EQ(Caption(), c.caption) << c.does;
        // Removing only marks the forms; the step takes them off. The loop goes on until the stack
        // is empty for the next case.
        while (manager.GetFormsNum() > 0) {
            manager.RemoveAllForms();
            manager.Execute();
        }
    }
}

TEST_F(FormStackTest, AChildRunsInTheStepThatOpensItAndItsOpenerInTheOneThatClosesIt) {
    manager.Push(Form('A'));
    Form('A')->onUpdate = [&] { return Form('A')->Push(Form('B')); };
    Frame();
    // B is let in and updated within the step in which A pushed it, so opening a form costs no
    // idle frame.
    EXPECT_EQ(Calls(), "A.Init A.Update B.Init B.Update");
    Form('A')->onUpdate = nullptr;
    Form('B')->onUpdate = [&] { return Form('B')->Pop(); };
    Frame();
    // The same holds on the way back: A is updated in the step in which B leaves.
    EXPECT_EQ(Calls(), "B.Update B.Finish A.Update");
}

TEST_F(FormStackTest, FormsLeaveFromTheTopAndEnterFromTheBottom) {
    manager.Push(Form('A'));
    manager.Push(Form('B'));
    Frame();
    // Both forms are let in, the lower one first, but only the top one is updated.
    EXPECT_EQ(Calls(), "A.Init B.Init B.Update");
    manager.ChangeCurrentForm(Form('C'));
    Frame();
    // The change sends away all that was on the stack, not just the top form, and C enters when
    // both are gone.
    EXPECT_EQ(Calls(), "B.Finish A.Finish C.Init C.Update");
}

TEST_F(FormStackTest, WhoRefusesIsAskedAgain) {
    int32_t refusals = 2;  // in each step, forms are let in twice
    // Compares before counting down: with 2 and 1 left it refuses, at 0 it agrees. The first step
    // uses up both refusals, so A gets in during the second.
    Form('A')->onInit = [&] { return refusals-- <= 0; };
    manager.Push(Form('A'));
    manager.Execute();
    EXPECT_EQ(Stack(), "A0");
    manager.Execute();
    EXPECT_EQ(Stack(), "A3");
    Calls();

    Form('A')->onFinish = [] { return false; };
    manager.Pop();
    Frame();
    Frame();
    EXPECT_EQ(Stack(), "A4");
    // Leaving is also tried twice in each step, so two frames ask four times, and the form stays
    // on the stack in mode 4.
    EXPECT_EQ(Calls(), "A.Finish A.Finish A.Finish A.Finish");
}

TEST_F(FormStackTest, WithoutAPaintTheTopFormWaits) {
    manager.Push(Form('A'));
    manager.Execute();
    // No paint came after the first step, so this one updates nothing. That keeps updates from
    // running ahead of what is shown.
    manager.Execute();
    EXPECT_EQ(Calls(), "A.Init A.Update");
    manager.OnDraw();
    manager.Execute();
    EXPECT_EQ(Calls(), "A.Update");
}

TEST_F(FormStackTest, WaitsEndInTheNthStep) {
    for (const int32_t steps : {1, 2, 3}) {
        // Starts A anew for each length, so no wait or hook is left over from the round before.
        manager.ChangeCurrentForm(Form('A'));
        Form('A')->onUpdate = [&] {
            manager.SetWait(steps);
            return true;
        };
        Frame();
        // The hook would set a new wait in the very update that ends this one.
        Form('A')->onUpdate = nullptr;
        Calls();
        // With a wait of 3, two frames pass without a call and the third updates again; with 1
        // there is no idle frame at all.
        for (int32_t step = 1; step < steps; step++) {
            EXPECT_TRUE(manager.IsWait());
            Frame();
            EXPECT_EQ(Calls(), "");
        }
        Frame();
        EXPECT_EQ(Calls(), "A.Update") << steps;
        EXPECT_FALSE(manager.IsWait());
    }
}

// Which of three forms are drawn: the bottom one always fills the screen.
TEST_F(FormStackTest, DrawsWhatCanBeSeen) {
    const struct {
        bool middleFills, middleShowsLower, topFills, topShowsLower;
        const char* calls;
    } cases[] = {
        {false, true, false, true, "A.Draw B.Draw C.Draw"},  // two windows
        {true, false, false, true, "B.Draw C.Draw"},         // a window over a screen
        {true, false, true, false, "C.Draw"},
        {true, true, false, true, "A.Draw B.Draw C.Draw"},
        {false, false, false, false, "A.Draw C.Draw"},
    };
    for (const char name : {'A', 'B', 'C'})
        manager.Push(Form(name));
    // A single step lets in all three; a form that isn't in yet would not be drawn.
    manager.Execute();
    // In the last row C hides the window B but doesn't fill the screen, so A is still needed
    // behind it.
    for (const auto& c : cases) {
        Form('B')->fills = c.middleFills, Form('B')->showsLower = c.middleShowsLower;
        Form('C')->fills = c.topFills, Form('C')->showsLower = c.topShowsLower;
        Calls();
        manager.Draw(g);
        EXPECT_EQ(Calls(), c.calls);
    }
    // What was pushed above a waiting form is not seen.
    manager.SetWait(2);
    manager.Push(Form('D'));
    manager.Draw(g);
    // B and C keep the settings of the last row, so the picture is that row's again, without D.
    EXPECT_EQ(Calls(), "A.Draw C.Draw");
}

TEST_F(FormStackTest, EachFormBeginsWithTheSameFont) {
    std::vector<int32_t> sizes;
    for (const char name : {'A', 'B'}) {
        manager.Push(Form(name));
        // Both forms must really be drawn, or there would be just one size to compare.
        Form(name)->showsLower = true;
        Form(name)->onDraw = [&] {
            sizes.push_back(g.GetFont().GetSize());
            // Left on the stack on purpose: the manager has to undo it before the next form draws.
            g.PushFont(20);
            return true;
        };
    }
    manager.Execute();
    const int32_t size = g.GetFont().GetSize();
    manager.Draw(g);
    EXPECT_EQ(sizes, std::vector<int32_t>(2, size));
}

TEST_F(FormStackTest, AnErrorInADrawEndsOnlyTheDraw) {
    Form('A')->onDraw = []() -> bool { throw InvalidOperationException(u"torn canvas"); };
    manager.Push(Form('A'));
    manager.Execute();
    EXPECT_NO_THROW(manager.Draw(g));
    // Draw makes each form the current one in turn, and the error must not leave it that way.
    EXPECT_EQ(manager.GetCurrentForm(), manager.GetTopForm());
    manager.OnDraw();
    Calls();
    manager.Execute();
    // The form that failed to draw stays on the stack and is updated as usual.
    EXPECT_EQ(Calls(), "A.Update");
}

// Counts what the manager asks of the save recorder. Nobody hands it to the manager, so creating
// one is enough for it to be found.
class Recorder : public ui::SaveRecorderBase {
public:
    void Lock() override { locks++; }
    void Unlock(bool forced) override {
        locks = forced ? 0 : locks - 1;
        // A forced unlock clears every lock at once and counts as one save; an ordinary one takes
        // back a single lock.
        saves += forced;
    }
    void DropRequests() override { dropped++; }
    int32_t locks = 0, saves = 0, dropped = 0;
};

TEST_F(FormStackTest, AStepThatBreaksOffGivesTheSavesBackButSavesNothing) {
    Recorder recorder;
    manager.Push(Form('A'));
    Form('A')->onUpdate = [&]() -> bool {
        // Updates run under the lock, so nothing is saved while a step is half done.
        EXPECT_GT(recorder.locks, 0);
        throw InvalidOperationException(u"lost luggage");
    };
    EXPECT_THROW(manager.Execute(), InvalidOperationException);
    // The lock is given back without force, so it doesn't stay behind and doesn't save either; the
    // requests of the broken step are dropped.
    EXPECT_EQ(recorder.locks, 0);
    EXPECT_EQ(recorder.saves, 0);
    EXPECT_EQ(recorder.dropped, 1);

    Form('A')->onUpdate = nullptr;
    Frame();
    EXPECT_EQ(recorder.locks, 0);
    // A step that runs to its end saves once, and drops nothing further.
    EXPECT_EQ(recorder.saves, 1);
    EXPECT_EQ(recorder.dropped, 1);
    EXPECT_EQ(Stack(), "A1");
}

TEST_F(FormStackTest, PauseAndSingleSteps) {
    manager.Push(Form('A'));
    Frame();
    manager.FrameAdvance();  // nothing while it runs
    manager.SetPause(true);
    Calls();
    Frame();
    EXPECT_EQ(Calls(), "");
    manager.FrameAdvance();
    Frame();
    Frame();
    // One advance is good for one update: the second frame finds it used up, and the pause goes
    // on.
    EXPECT_EQ(Calls(), "A.Update");
    EXPECT_TRUE(manager.IsPause());
}

TEST_F(FormStackTest, SlowMotionUpdatesEvery19thStep) {
    manager.Push(Form('A'));
    Frame();
    common::cfg::Config::DEBUG = false;
    manager.SetSlow(true);
    // Slow motion can only be switched on while DEBUG is set.
    EXPECT_FALSE(manager.IsSlow());
    common::cfg::Config::DEBUG = true;
    manager.SetSlow(true);
    int32_t steps = 0;
    const auto nextUpdate = [&] {
        // Counts the frame with the update as well, so 19 means that 18 frames passed without one.
        for (steps = 0, calls.clear(); calls.empty(); steps++)
            Frame();
        return steps;
    };
    EXPECT_EQ(nextUpdate(), 20);
    EXPECT_EQ(nextUpdate(), 19);
    EXPECT_EQ(nextUpdate(), 19);
}

// How often a form is updated in each of four steps.
TEST_F(FormStackTest, UpdatesPerStep) {
    const struct {
        int32_t fps, updateFps;
        bool frameSkip;
        int64_t millis;  // between the steps
        const char* counts;
    } cases[] = {
        {20, -1, false, 500, "1111"}, {20, 20, false, 50, "1111"}, {20, 25, false, 50, "1112"},
        {20, 20, true, 50, "1111"},   {20, 20, true, 150, "1222"},  // at most two frames are made up for
        {20, 20, true, 1200, "1111"},                               // after a long pause nothing is
    };
    // The clock is set by hand, and each case begins at the same moment, so the counts don't
    // depend on how fast the test runs.
    const int64_t start = host::Clock::UtcMillis();
    for (const auto& c : cases) {
        manager.ChangeCurrentForm(Form('A'));
        // With 25 updates for 20 frames each step is owed 1.25 of them. The quarters add up to a
        // whole one in the fourth step, hence "1112".
        Form('A')->SetFrameRate(c.fps, c.updateFps, c.frameSkip);
        if (c.updateFps == -1) Form('A')->SetFrameRate(c.fps, -1, c.frameSkip);
        std::string counts;
        int64_t now = start;
        for (int32_t step = 0; step < 4; step++, now += c.millis) {
            host::Clock::SetUtcMillis(now);
            calls.clear();
            Frame();
            int32_t updates = 0;
            // Moving on by one keeps find from meeting the same word again.
            for (size_t at = 0; (at = calls.find("Update", at)) != std::string::npos; at++)
                updates++;
            counts += std::to_string(updates);
        }
        EXPECT_EQ(counts, c.counts) << c.updateFps << " " << c.millis;
    }
}

TEST_F(FormStackTest, EventsGoDownUntilOneIsTaken) {
    for (const char name : {'A', 'B', 'C'})
        manager.Push(Form(name));
    Frame();
    manager.Push(Form('D'));  // not yet initialised: hears nothing
    Form('B')->takesEvents = true;
    Calls();
    FormManagerBase::ProcessEvent(ui::AppEventType::Sleep);
    // C hears it first and lets it pass, B takes it, and A below is never asked.
    EXPECT_EQ(Calls(), "C.Event B.Event");
    FormManagerBase::ProcessEvent(ui::AppEventType::Exit);
    FormManagerBase::ProcessEvent(ui::AppEventType::Exit);  // told once
    // The second Exit adds nothing, so forms can clean up on Exit without having to expect a
    // repeat.
    EXPECT_EQ(Calls(), "C.Event B.Event");
}

TEST_F(FormStackTest, ResumesTheTopFormInTheNextStep) {
    manager.Push(Form('A'));
    Frame();
    Calls();
    manager.Resume();
    Frame();
    Frame();
    // Resume only leaves a request. The next step delivers it once, ahead of the update.
    EXPECT_EQ(Calls(), "A.Resume A.Update A.Update");
}

TEST_F(FormStackTest, DialogsStayWhenAllFormsGo) {
    manager.Push(Form('A'));
    // The dialog lies above A, yet only A is removed, so a message survives a change of the whole
    // stack.
    manager.Push(New<DialogForm>(0, u"title", u"message", nullptr));
    manager.RemoveAllForms();
    Frame();
    ASSERT_EQ(manager.GetFormsNum(), 1);
    EXPECT_EQ(manager.GetTopForm()->GetId(), FormBase::FORMID_DIALOG);
}

TEST_F(FormStackTest, AFormThatFailsToEnterOrToLeaveIsTakenOff) {
    const auto fails = []() -> bool { throw IOException(u"no disk"); };
    manager.Push(Form('A'));
    Form('B')->onInit = fails;
    manager.Push(Form('B'));
    // The error reaches the caller, but B is already off the stack, so it isn't asked again in
    // every step to come.
    EXPECT_THROW(manager.ExecuteInitAndFinish(), IOException);
    EXPECT_EQ(manager.GetTopForm(), Form('A'));

    Form('C')->onFinish = fails;
    manager.Push(Form('C'));
    // Lets C in, so that the next call has a form to finish.
    manager.ExecuteInitAndFinish();
    manager.Pop(Form('C'));
    EXPECT_THROW(manager.ExecuteInitAndFinish(), IOException);
    // Only A is left: a form that fails on leaving goes all the same, unlike one that refuses by
    // returning false.
    EXPECT_EQ(manager.GetFormsNum(), 1);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::form
