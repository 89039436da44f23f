// The library's dialog and the text entry, as a player meets them: with keys and fingers.
#include "base/teskel/form/DialogForm.h"

#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/panel/FepPanel.h"
#include "base/teskel/surface/SurfaceManagerBase.h"
#include "host/Clock.h"
#include "tests/base/teskel/ui/input/Player.h"
#include "tests/base/teskel/ui/text/TextFixture.h"

namespace tarnwick::velto::teskel::form {
namespace {

using namespace host::key;
using ui::Canvas;
using ui::Dialog;

class View : public surface::SurfaceBase {
public:
    static const TypeInfo& Type() {
        static const TypeInfo type = TypeInfo::Class<View>(u"test.GameView");
        return type;
    }
    const TypeInfo* GetType() const override { return &Type(); }
    // Painting goes through the manager, so a dialog appears only by way of the form stack.
    void Draw(ui::Graphics& g) override { FormManagerBase::GetInstance()->Draw(g); }
    void OnTouchEvent(const surface::TouchEvent&) override {}
    bool IsGameSurface() const override { return true; }
    void RotateClear() override {}
};

// 240 by 240, like the screen.
class Surfaces : public surface::SurfaceManagerBase {
public:
    Surfaces() {
        surfaceList_.push_back(New<View>());
        Canvas::GetInstance().SetSurfaceManager(this);
    }
    // The canvas is a single shared object; without this it would keep a pointer to a manager that
    // is gone.
    ~Surfaces() override { Canvas::GetInstance().SetSurfaceManager(nullptr); }
    void DrawComponents(ui::Graphics&) override {}

protected:
    void AdjustSurfaceLayout() override {
        surfaceList_.front()->SetSize(240, 240);
        surfaceList_.front()->SetScaleRatio(100);
    }
};

class Application : public ui::IApplication {
    void OnUpdate() override {}
    void OnDraw() override {}
};

class DialogFormTest : public ui::TextTest {
protected:
    DialogFormTest() {
        host::Clock::StartFrameTime();
        // Both switches are static, so the destructor turns them off again for the tests that
        // follow.
        Config::GUI_DIALOG = Config::GUI_INPUTPANEL = true;
        application.SetScaleRatio(100);  // as its surface has
        application.Callbacks().OnFocus(true);
        R::Library::Veltolib::Load();
        forms.Push(New<FormBase>(1));
        Frames(12);  // before these, fingers count for nothing
    }
    ~DialogFormTest() override { Config::GUI_DIALOG = Config::GUI_INPUTPANEL = false; }

    // One frame of a twentieth of a second. Input is taken in first, so the forms' step already
    // sees it, and the paint comes last. What earlier frames drew is thrown away before the paint,
    // so labels taken afterwards are those of this frame alone.
    void Step() {
        host::Clock::NextFrame(host::Clock::kTicksPerSecond / 20);
        application.Callbacks().OnUpdate();
        forms.Execute();
        drawing.Take();
        forms.OnDraw();
    }
    void Frames(int32_t count) {
        // The body waits and the loop's header steps, so Frames(3) is three waits, each followed
        // by a step.
        for (; count > 0; count--, Step())
            player.Wait();
    }
    // Pressing and releasing get a step each, as both within one frame could not be told apart
    // from no change. The frames after that leave time for a dialog to close.
    void Press(int32_t key) {
        player.Hold(key);
        Step();
        player.Release(key);
        Step();
        Frames(3);
    }
    void Tap(float x, float y) {
        player.Touch(x, y);
        Step();
        player.Lift(x, y);
        Step();
        Frames(3);
    }
    // Two frames pass before the form is returned, so it has entered the stack and takes the next
    // key. Callers keep the form because its result is still read after it has left.
    Ref<DialogForm> Open(int32_t type, const String& cmds = nullptr, bool vertical = false,
                         const String& message = u"?") {
        const auto form = New<DialogForm>(type, u"title", message, cmds, vertical);
        forms.Push(form);
        Frames(2);
        return form;
    }
    void Ask(char name) {
        // The answer comes long after Ask has returned, so the name is captured by value. It is
        // noted before the number: "a4" is the answer 4 to question a.
        New<Dialog>(Dialog::DIALOG_YESNO, u"title")->Show([=, this](int32_t answer) {
            answers += name + std::to_string(answer);
        });
        Frames(2);
    }

    Application application;
    ui::Player player;
    Surfaces surfaces;
    FormManagerBase forms;
    std::string answers;
};

TEST_F(DialogFormTest, KeysChooseAButtonAndEscapeNone) {
    const struct {
        int32_t type;
        String cmds;
        bool vertical;
        std::vector<int32_t> keys;
        int32_t result;
    } cases[] = {
        {Dialog::DIALOG_INFO, nullptr, false, {Right, '0', Return}, Dialog::BUTTON_OK},
        {Dialog::DIALOG_INFO, nullptr, false, {Escape}, -1},
        {Dialog::DIALOG_YESNO, nullptr, false, {Escape}, -1},
        {Dialog::DIALOG_YESNO, u"Go,Stay", false, {Down, Right, Return}, Dialog::BUTTON_NO},
        {Dialog::DIALOG_YESNOCANCEL, nullptr, false, {Left, Return}, Dialog::BUTTON_CANCEL},
        {9, u"a,b,c,d", true, {Down, Down, Right, Down, Up, Return}, 2},
    };
    // Left from the first button wraps round to the last, which gives Cancel. In a row Down moves
    // nothing: otherwise Down and Right would end on Yes again. In a stack Right moves nothing:
    // the four buttons go 0, 1, 2, 3 and back to 2.
    for (const auto& c : cases) {
        const Ref<DialogForm> form = Open(c.type, c.cmds, c.vertical);
        for (const int32_t key : c.keys) {
            // The dialog must still be open before each key, so it is the last key of a row that
            // ends it and not an earlier one.
            EXPECT_FALSE(DialogForm::IsEnd());
            EXPECT_EQ(DialogForm::GetResult(), DialogForm::kOpen);
            Press(key);
        }
        EXPECT_EQ(forms.GetFormsNum(), 1);
        EXPECT_EQ(form->result_, c.result) << c.type << " " << c.keys.size();
        // The static result stays readable after the dialog has left the stack.
        EXPECT_EQ(DialogForm::GetResult(), c.result);
    }
}

// With one line the window lies from (20, 82) to (220, 158); each further stacked button adds 21.
TEST_F(DialogFormTest, FingersMustHitAButtonUnlessThereIsOnlyOne) {
    const struct {
        int32_t type;
        bool vertical;
        float x, y;
        int32_t result;
    } cases[] = {
        {Dialog::DIALOG_INFO, false, 5, 5, Dialog::BUTTON_OK},
        {Dialog::DIALOG_YESNO, false, 110, 128, Dialog::BUTTON_YES},
        {Dialog::DIALOG_YESNO, false, 210, 160, Dialog::BUTTON_NO},
        {Dialog::DIALOG_YESNOCANCEL, false, 120, 145, Dialog::BUTTON_NO},
        {Dialog::DIALOG_YESNOCANCEL, true, 30, 145, Dialog::BUTTON_NO},
        {Dialog::DIALOG_YESNOCANCEL, true, 30, 185, Dialog::BUTTON_CANCEL},
        {Dialog::DIALOG_YESNO, false, 120, 100, DialogForm::kOpen},
    };
    // The tap at (5, 5) misses the window and still counts, as there is just one button. (210,
    // 160) lies slightly below the window's edge and yet hits No. The tap on the message comes
    // last because its dialog stays open and would lie beneath the following ones.
    for (const auto& c : cases) {
        const Ref<DialogForm> form = Open(c.type, nullptr, c.vertical);
        Tap(c.x, c.y);
        EXPECT_EQ(form->result_, c.result) << c.x << "," << c.y;
    }
}

TEST_F(DialogFormTest, ALongMessageStaysOnTheScreen) {
    String message = u"line";
    for (int32_t line = 1; line < 20; line++)
        message = message + u"<br>line";
    Open(Dialog::DIALOG_INFO, nullptr, false, message);
    const std::vector<DrawCall> labels = TakeLabels();
    // The title, twenty lines of message and the button.
    ASSERT_EQ(labels.size(), 22u);
    EXPECT_EQ(labels.front().at.y, 35);
    // Label 20 is the last line of the message; its lower edge must stay above the button's
    // caption.
    EXPECT_LT(labels[20].at.y + static_cast<float>(labels[20].style.size), labels.back().at.y);
}

TEST_F(DialogFormTest, ALongMessageWithoutLineBreaksCanBeRead) {
    constexpr int32_t kReadable = 8;  // of the usual 10
    String message = u"";
    // Without a <br> the window has to break the lines by itself, at whatever width the screen
    // gives it.
    while (message.Length() < 250)
        message = message + u"The aerodrome 'Harrowmere' could not be read. ";
    English();
    for (const auto& [width, height] : {std::pair{200, 200}, {240, 1400}, {1600, 300}, {2500, 1400}}) {
        host::Screen::SetSize(width, height);
        Open(Dialog::DIALOG_INFO, nullptr, false, message);
        std::vector<DrawCall> labels = TakeLabels();
        ASSERT_GT(labels.size(), 3u);
        // Shrinking the letters is allowed to make the text fit, but not below the size that can
        // be read.
        EXPECT_GE(labels[1].style.size, kReadable) << width;
        EXPECT_LT(labels[labels.size() - 2].at.y + 10, labels.back().at.y) << "it reaches into the button";
        // Closes the dialog, so the next screen size is tried without an old one beneath.
        Press(Return);
    }
}

TEST_F(DialogFormTest, EachOfTwoDialogsGetsItsOwnAnswer) {
    Ask('a');
    Ask('b');
    // The dialog on top is b, so the key goes to it alone, and a is still waiting afterwards.
    Press(Escape);
    EXPECT_EQ(answers, "b-1");
    EXPECT_TRUE(Dialog::Current());
    Press(Return);
    // Return takes the button that is chosen from the start, whose answer is 4.
    EXPECT_EQ(answers, "b-1a4");
    EXPECT_FALSE(Dialog::Current());
}

TEST_F(DialogFormTest, QuittingByKeysTakesMoreThanEscapeAndReturn) {
    Press(Escape);
    // Escape on the last form opens a question instead of quitting. Return alone then keeps the
    // form, so the button chosen from the start isn't the one that quits; Left has to come first.
    ASSERT_FALSE(DialogForm::IsEnd());
    Press(Return);
    EXPECT_EQ(forms.GetFormsNum(), 1);
    Press(Escape);
    Press(Left);
    Press(Return);
    EXPECT_EQ(forms.GetFormsNum(), 0);
}

class NameEntry : public panel::FepPanel {
public:
    NameEntry() {
        Add(New<panel::Label>(u"Name"));
        // The control character in the given text is dropped: Return hands back "Elm".
        Add(New<panel::TextBox>(u"Elm\b", 10, 1, panel::TextBox::ALPHA));
        for (const String& label : {String(u"OK"), String(u"replaced"), String(u"Cancel")})
            Add(New<panel::Button>(label));
    }
    void ComponentAction(const Ref<panel::Component>& c, int32_t, int32_t) override {
        // Notes the button's label and the text at that moment, which shows that Escape also
        // empties the text.
        ended = ended + Cast<panel::Button>(c)->GetLabel() + u":" + text_->GetText();
    }
    String ended = u"";
};

TEST_F(DialogFormTest, ADialogWaitsBehindATextEntry) {
    for (const auto& [key, ended] : {std::pair<int32_t, String>{Return, u"OK:Elm"}, {Escape, u"Cancel:"}}) {
        answers.clear();
        const auto entry = New<NameEntry>();
        entry->Start();
        // The question is asked while the entry is open. Frames pass, but neither ends the other.
        Ask('a');
        EXPECT_EQ(entry->ended, u"");
        // This runs for several frames, so the dialog has had the chance to mistake the entry's
        // last key for its own.
        Press(key);
        EXPECT_EQ(entry->ended, ended);
        EXPECT_FALSE(panel::FepPanel::Current);
        EXPECT_EQ(answers, "") << "the key that ended the entry is no answer";
        Press(Return);
        EXPECT_EQ(answers, "a4");
    }
}

TEST(FepPanelTest, JapaneseLettersCountTwice) {
    // Latin letters and half-width kana count once, full-width kana twice: 2 + 2 + 4.
    EXPECT_EQ(panel::FepPanel::GetStringLength(u"abｱｲあい"), 8);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::form
