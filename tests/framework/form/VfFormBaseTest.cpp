/*
 * Puts forms on the fixture's stack and checks how VfFormBase leads them from opening to leaving:
 * the engine's calls around the form's own, the answers of children to their openers, the choice
 * of captions, the painting of covered dialogs and the pause during a job. The tests change
 * something, let Frames run updates and paints, and then read what callbacks and overrides have
 * noted. Push and Pop therefore show their effect only after a further frame.
 */
#include <thread>

#include "base/teskel/form/DialogForm.h"
#include "base/teskel/type/Dir.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::form {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using ui::VfSoftLabel;
using Calls = std::vector<std::string>;

class VfFormBaseTest : public ScreenFixture {
protected:
    static Ref<PlayedForm> Window(FormStyles style = FormStyles::Dialog) { return New<PlayedForm>(style); }
    static std::vector<String> Captions() {
        return {canvas().GetSoftLabel(0), canvas().GetSoftLabel(1), canvas().GetSoftLabel(2),
                canvas().GetSoftLabel(3)};
    }
    // The callback notes the child's result in the fixture, so several children can share it and
    // the list shows the order of their answers.
    VfFormBase::OnDialogResultDelegate Keep() {
        return [this](VfFormBase& child) { results.push_back(child.result_); };
    }

    std::vector<int32_t> results;
};

// ---- Engines

struct TellingEngine : engine::FormEngine {
    void PreInit() override { calls.push_back("PreInit"); }
    void PostInit() override { calls.push_back("PostInit"); }
    // False skips the form's Update and PostUpdate for this frame; PreDraw does the same for
    // painting.
    bool PreUpdate() override {
        calls.push_back("PreUpdate");
        return lets;
    }
    void PostUpdate() override { calls.push_back("PostUpdate"); }
    bool PreDraw(Graphics&) override {
        calls.push_back("PreDraw");
        return lets;
    }
    void PostDraw(Graphics&) override { calls.push_back("PostDraw"); }
    void PreFinish() override { calls.push_back("PreFinish"); }
    void PostFinish() override { calls.push_back("PostFinish"); }
    // Empty means that the engine has no answer, and the form is asked instead.
    TouchValue GetTouchValue(int32_t type, int32_t) override {
        return type == surface::VfGameView::VALUE_PAGE ? TouchValue(9) : TouchValue::Empty;
    }
    // True claims the value, which then doesn't reach the form.
    bool SetTouchValue(int32_t type, int32_t) override { return type == surface::VfGameView::VALUE_PAGE; }
    // The left label is not touched, so the form's own caption stays there.
    void GetSoftLabels(std::optional<ui::SoftButton>&, std::optional<ui::SoftButton>& right) override {
        right = VfSoftLabel::SKIP;
    }

    Calls calls;
    bool lets = true;
};

TEST_F(VfFormBaseTest, TheEngineSurroundsEachCallAndRefusalsOfTheFormDontCount) {
    struct Refusing : VfFormBase {
        // The form writes into the engine's own list, so that one sequence shows how the calls of
        // both interleave.
        explicit Refusing(Calls& told) : VfFormBase(FormStyles::FullDialog), calls(told) {}
        bool Init() override {
            calls.push_back("Init");
            return false;
        }
        bool Update() override {
            calls.push_back("Update");
            return false;
        }
        void Draw(Graphics&) override { calls.push_back("Draw"); }
        bool Finish() override {
            calls.push_back("Finish");
            return false;
        }
        Calls& calls;
    };
    const auto engine = New<TellingEngine>();
    const auto form = New<Refusing>(engine->calls);
    form->SetEngine(engine);
    forms().Push(form);
    Frames();
    // The exchange empties the list, so the next expectation sees only newer calls.
    EXPECT_THAT(std::exchange(engine->calls, {}),
                ElementsAre("PreInit", "Init", "PostInit", "PreUpdate", "Update", "PostUpdate", "PreDraw",
                            "Draw", "PostDraw"));

    engine->lets = false;
    Frames(2);
    EXPECT_THAT(std::exchange(engine->calls, {}),
                ElementsAre("PreUpdate", "PreDraw", "PreUpdate", "PreDraw"));
    // The two refused frames are not counted; only the first one was let through.
    EXPECT_EQ(engine->Frame, 1);

    // The form leaves in the next frame, although its Finish returns false.
    form->Pop();
    Frames();
    EXPECT_THAT(engine->calls, ElementsAre("PreFinish", "Finish", "PostFinish"));
    EXPECT_TRUE(screen->IsTop());
}

TEST_F(VfFormBaseTest, TouchValuesGoToTheEngineFirstAndTheDummyToNobody) {
    screen->SetEngine(New<TellingEngine>());
    // The 3 is an index within the type. The engine claims the page value, the dummy is dropped,
    // and only the tab value arrives at the form.
    for (const int32_t type : {View::VALUE_PAGE, View::VALUE_DUMMY, View::VALUE_TAB})
        screen->DoSetTouchValue(type | 3, 5);
    EXPECT_THAT(screen->values, ElementsAre(std::pair(View::VALUE_TAB, 5)));
    EXPECT_EQ(screen->DoGetTouchValue(View::VALUE_PAGE | 1, 0), 9);
    // The form keeps values by type alone, so index 1 reads what was written with index 3.
    EXPECT_EQ(screen->DoGetTouchValue(View::VALUE_TAB | 1, 0), 5);
}

// ---- Children

TEST_F(VfFormBaseTest, ResultsArriveOnceAndInTheOrderOfOpening) {
    const auto first = Window(), second = Window();
    // The same form is pushed again below with another callback, which takes the place of this one
    // while the form keeps its position in the order.
    screen->Push(first, [](VfFormBase&) { FAIL() << "was replaced"; });
    screen->Push(screen->dialog_ = second, Keep());
    screen->Push(first, Keep());
    Frames(2);
    second->Pop(2);
    Frames(2);
    // The second form has ended, but its answer waits until the first one, opened earlier, has
    // ended too.
    EXPECT_THAT(results, IsEmpty());

    first->Pop();
    Frames(3);
    // A Pop without a value answers -1. It comes first, although the form that answers 2 was
    // closed before it.
    EXPECT_THAT(results, ElementsAre(-1, 2));
    EXPECT_FALSE(screen->dialog_);
}

TEST_F(VfFormBaseTest, ACallbackMayOpenItsChildAgainAndTheOpenerWaits) {
    const auto child = Window();
    // A plain pointer is captured, since a Ref kept in the form's own callback would hold the form
    // for ever. The child closes itself in its first update, with the result 1.
    child->onUpdate = [form = child.Get()] { form->Pop(form->update_); };
    const int32_t before = screen->update_;
    screen->Push(child, [&](VfFormBase& answered) {
        results.push_back(answered.result_);
        // Without this the child would close itself again after reopening, and the 7 below would
        // never be its answer.
        child->onUpdate = nullptr;
        screen->Push(child, Keep());
    });
    Frames(3);
    // The opener gets no update between the first answer and the second opening.
    EXPECT_EQ(screen->update_, before);
    child->Pop(7);
    Frames();
    EXPECT_THAT(results, ElementsAre(1, 7));
}

TEST_F(VfFormBaseTest, TheChildOfALeavingFormAnswersToTheFormBelow) {
    const auto leaving = Window(), child = Window();
    screen->Push(leaving);
    leaving->onUpdate = [&] {
        // The form asks its question after its own Pop in the same update; the callback must still
        // be called once the form is gone from the stack.
        leaving->Pop();
        leaving->Push(child, Keep());
    };
    Frames(2);
    child->Pop(4);
    Frames();
    EXPECT_THAT(results, ElementsAre(4));
}

TEST_F(VfFormBaseTest, ALeavingFormLivesUntilItsQuestionIsAnswered) {
    auto leaving = Window();
    const auto child = Window();
    const std::weak_ptr<PlayedForm> asker = leaving.Shared();
    screen->Push(leaving);
    Frames(2);
    leaving->Pop();
    // Notes 1 if the asking form is still alive at the moment of the answer.
    leaving->Push(child, [&](VfFormBase&) { results.push_back(asker.expired() ? 0 : 1); });
    // The test gives up its own reference, so only the open question can keep the form. Once it is
    // answered, the form has to go.
    leaving = nullptr;
    Frames(3);
    child->Pop();
    Frames(3);
    EXPECT_THAT(results, ElementsAre(1));
    EXPECT_TRUE(asker.expired());
}

TEST_F(VfFormBaseTest, AFormThatComesBackHearsNoOldAnswers) {
    const auto opener = Window(), child = Window();
    screen->Push(opener);
    Frames(2);
    opener->Push(child, Keep());
    opener->dialog_ = child;
    Frames(2);
    // Takes away opener and child while the answer is outstanding. When the opener is pushed
    // again, both the pending callback and dialog_ must have been forgotten.
    forms().RemoveAllDialogs();
    Frames(2);
    screen->Push(opener);
    Frames(3);
    EXPECT_THAT(results, IsEmpty());
    EXPECT_FALSE(opener->dialog_);
}

TEST_F(VfFormBaseTest, AFailingCallbackIsNotRepeatedAndTheSoftKeysFollowAllTheSame) {
    const auto child = Window();
    screen->Push(child, [&](VfFormBase&) {
        // The caption is changed before the throw, and the soft keys have to show it in the same
        // frame in spite of the exception.
        screen->captions[0] = VfSoftLabel::HAI.Id;
        throw Exception(u"no");
    });
    Frames();
    child->Pop();
    Frames();
    EXPECT_EQ(screen->GetLeftSoftLabel(), u"はい");
    Frames(2);
    // Two more frames have passed and the error is still listed once, so the failed callback was
    // not called again.
    EXPECT_EQ(errors(), std::vector<String>{u"no"});
}

// ---- Types, states and captions

struct Typed : VfFormBase {
    Typed() : VfFormBase(FormStyles::Action) { type_ = Id(1); }
    const Settings* GetSetting() const override {
        // Static, because the caller gets a pointer that has to outlive the call.
        static const Settings settings = Settings()
                                             .Type(Id(0), VfSoftLabel::NONE, VfSoftLabel::NONE)
                                             .Type(Id(1), VfSoftLabel::HAI, VfSoftLabel::IIE)
                                             .State(Id(0), VfSoftLabel::EMPTY, VfSoftLabel::MENU);
        return &settings;
    }
    // The argument is the state being left, not the new one.
    void OnChangeState(int32_t before) override { left.push_back(before); }
    std::vector<int32_t> left;
};

TEST_F(VfFormBaseTest, CaptionsComeFromTheStateThenTheTypeAndTheEngineReplacesThem) {
    const auto form = New<Typed>();
    forms().Push(form);
    const auto shown = [&] {
        Frames();
        return std::pair(Captions()[0], Captions()[1]);
    };
    using Two = std::pair<String, String>;
    EXPECT_EQ(shown(), Two(u"はい", u"いいえ"));
    form->ChangeState(0);
    // EMPTY in a state is a caption of its own: it blanks the left key and doesn't fall back on
    // the type's はい.
    EXPECT_EQ(shown(), Two(nullptr, u"メニュー"));

    // Of the following four calls just one leaves state 0, as the list shows. A state of another
    // class or one without an entry is not taken on, so the type's captions hold again at the end.
    form->ChangeState(teskel::ui::Id(0, u"another.Class"));
    form->ChangeState(-1);
    form->ChangeState(1);
    form->ChangeState(teskel::ui::Id(5));
    EXPECT_THAT(form->left, ElementsAre(-1, 0));
    EXPECT_EQ(shown(), Two(u"はい", u"いいえ"));

    form->SetEngine(New<TellingEngine>());
    EXPECT_EQ(shown(), Two(u"はい", u"スキップ"));
    form->Engine->CustomSoft = true;
    // No entry exists for type 2. With CustomSoft set, the engine's label is not shown either, and
    // both captions are empty text.
    form->type_ = teskel::ui::Id(2);
    EXPECT_EQ(shown(), Two(u"", u""));

    // The first state given to new settings is numbered 1 here and is refused; Typed counts its
    // entries from 0.
    EXPECT_THROW(VfFormBase::Settings().State(teskel::ui::Id(1), VfSoftLabel::HAI, VfSoftLabel::HAI),
                 ArgumentException);
}

TEST_F(VfFormBaseTest, TheThirdCaptionChangesItsKeyInThePaintThatTurnsTheScreen) {
    screen->captions[2] = VfSoftLabel::HELP.Id;
    Frames();
    EXPECT_EQ(Captions(), (std::vector<String>{u"", u"", u"ヘルプ", String()}));
    // The window becomes wider than high. In the next paint the third caption moves from slot 2 to
    // slot 3, and the slot it leaves becomes null.
    host::InputScript("0 size 854 480").NextFrame();
    Frames();
    EXPECT_EQ(Captions(), (std::vector<String>{u"", u"", String(), u"ヘルプ"}));
}

// ---- Dialogs and pages

TEST_F(VfFormBaseTest, ADialogIsCentredAndSeenOnlyBelowPopups) {
    const auto dialog = Window();
    std::vector<teskel::type::Point> origins;
    // One entry for each paint of the dialog, so the length of the list also tells when it was not
    // painted.
    dialog->onDraw = [&](Graphics& g) { origins.emplace_back(g.GetOriginX(), g.GetOriginY()); };
    dialog->Offset = {3, 0};
    forms().Push(dialog);
    Frames();
    forms().Push(Window(FormStyles::Popup));
    // Position replaces the centring, but Offset is still added: 10 + 3 gives 13, and 20 + 0 stays
    // 20.
    dialog->Position = {10, 20};
    Frames();
    // From here another dialog lies between this one and the topmost popup, so the last frame adds
    // no third origin.
    forms().Push(Window());
    forms().Push(Window(FormStyles::Popup));
    Frames();
    EXPECT_THAT(origins, ElementsAre(teskel::type::Point(3, 61), teskel::type::Point(13, 20)));
    EXPECT_EQ(forms().GetForm<PlayedForm>(), forms().GetTopForm());
}

TEST_F(VfFormBaseTest, AHeldPageArrowTurnsOnceAndAfterHalfASecondInEveryUpdate) {
    screen->windowPage_.emplace();
    screen->onDraw = [&](Graphics& g) {
        View::DrawPageArrow(g, 200, 100, teskel::type::Dir::RIGHT, -1, false, 0,
                            [&](const auto& e) { screen->OnTouchPagePress(e); });
    };
    std::string turns;
    Frames();
    // Writes one sign for each update: a plus where the page is to turn forward, a dot where it
    // isn't.
    screen->onUpdate = [&] { turns += screen->windowPage_->add_ == 1 ? '+' : '.'; };
    Finger("down", 205, 105);
    Frames(12);
    Finger("up", 205, 105);
    Frames();
    // The press turns once, ten updates pass without a turn, then each update turns until the
    // finger is lifted.
    EXPECT_EQ(turns, ".+..........+++..");
    EXPECT_THAT(screen->pressed, IsEmpty());
}

TEST_F(VfFormBaseTest, TheBackKeyPutsTheFullPadAwayBeforeItAsksToQuit) {
    pad().PullFullPad = true;
    Frames();
    // The pad uses up this key, so no form opens. The second Escape finds a plain pad and brings
    // up the dialog.
    Play("key Escape");
    EXPECT_EQ(pad().Style, Pad::Styles::Plain);
    EXPECT_TRUE(screen->IsTop());
    Play("key Escape");
    Frames(2);
    EXPECT_TRUE(As<teskel::form::DialogForm>(forms().GetTopForm()));
}

// ---- Jobs

struct Working : PlayedForm, ThreadInterface {
    Working() : PlayedForm(FormStyles::FullDialog) { Thread = New<ThreadController>(*this); }
    Value OnThreadExecute(const teskel::ui::Id&, const ThreadArgs&) override {
        // Holds the job until the test has looked at the form during its run.
        mayEnd.wait(false);
        throw Exception(u"for the log");
    }
    void OnThreadSuccess(const teskel::ui::Id&, const ThreadArgs&, const Value&) override {}
    bool OnThreadFailure(const teskel::ui::Id&, const ThreadArgs&, const std::exception_ptr&) override {
        // False leaves the failure unhandled, which makes the form framework show it for a job in
        // the foreground.
        return false;
    }
    // Leaves the three ids as they come, so the form adds no caption of its own to the engine's.
    void OnUpdateSoftLabel(int32_t&, int32_t&, int32_t&) override {}
    std::atomic<bool> mayEnd = false;
};

TEST_F(VfFormBaseTest, AJobHoldsItsFormAndAFailureIsShownUnlessItRanInTheBackground) {
    for (const bool background : {true, false}) {
        const auto form = New<Working>();
        form->onDraw = [](Graphics& g) { View::AddTouch(&g, View::ID_BUTTON, 0, 0, 9, 9, 0); };
        form->SetEngine(New<TellingEngine>());
        forms().Push(form);
        Frames();
        EXPECT_EQ(Captions()[1], u"スキップ");
        form->Thread->Start(ThreadController::Regist(VfFormBase::Type(), true, background, false));
        Frames(2);
        EXPECT_EQ(Captions()[1], u"") << "no key answers now";
        // One update came before the job. A background job lets the next two frames update the
        // form, which makes 3; a foreground job stops it at 1.
        EXPECT_EQ(form->update_, background ? 3 : 1);
        // The paint callback adds a button, but no touch area may remain while the job runs, in
        // either mode.
        EXPECT_EQ(view().GetComponentLength(), 0);

        form->mayEnd = true;
        form->mayEnd.notify_one();
        // The frames below may only run after the job has ended, or the failure could not be
        // delivered in them.
        while (form->ThreadState() == ThreadController::States::Running)
            std::this_thread::yield();
        Frames(2);
        // A shown failure covers the form, so it stays on top only after the background job.
        EXPECT_EQ(form->IsTop(), background);
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::form
