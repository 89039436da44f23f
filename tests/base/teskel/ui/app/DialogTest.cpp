/*
 * Drives dialogs and text entries by keys, typed text and clicks, and checks the result they end
 * with. The first tests work on ApplicationGui directly: they start a dialog, feed it input and
 * update or draw it until it reports its end. The last one goes through Dialog, which shows itself
 * as a form of a form manager and answers through a callback. Canvas, keypad and configuration are
 * shared by the whole program, so what a test changes there has to be put back.
 */
#include "base/teskel/ui/app/Dialog.h"

#include <gtest/gtest.h>

#include "base/common/cfg/Config.h"
#include "base/teskel/form/DialogForm.h"
#include "base/teskel/form/FormManagerBase.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/ui/input/Keypad.h"
#include "host/input/Controls.h"
#include "tests/base/teskel/ui/input/Player.h"

namespace tarnwick::velto::teskel::ui {
namespace {

// Makes one key count as pressed for the next update. DecideKeyState has to come last, as it takes
// over what was reported before it. Back has a way of its own through the keypad.
void Press(int32_t key) {
    Canvas& canvas = Canvas::GetInstance();
    canvas.Init();
    key == Canvas::KEY_BACK ? canvas.CurrentKeypad()->RequestBack() : canvas.KeyClick(key);
    canvas.DecideKeyState();
}

constexpr int32_t kRight = Canvas::KEY_RIGHT, kLeft = Canvas::KEY_LEFT, kSelect = Canvas::KEY_SELECT;
constexpr int32_t kUp = Canvas::KEY_UP, kDown = Canvas::KEY_DOWN;

// Feeds one key per update. The dialog has to stay open until the last key and be closed right
// after it, so a key too many or too few in a table fails here.
int32_t ResultOf(ApplicationGui& gui, const std::vector<int32_t>& keys) {
    for (const int32_t key : keys) {
        EXPECT_FALSE(gui.IsEndGUI());
        Press(key);
        gui.UpdateGUI();
    }
    EXPECT_TRUE(gui.IsEndGUI());
    return gui.GetGUI_Result();
}

TEST(ApplicationGuiTest, ButtonsOfDialogs) {
    // The selection starts at the first button and stops at either end. Three steps to the right
    // among three buttons therefore stay on the third, Cancel, where going round would give Yes. A
    // type that isn't known, 9, returns the index of the button: 3 for the last of "a,b,c,d".
    const struct {
        int32_t type;
        String labels;
        std::vector<int32_t> keys;
        int32_t result;
    } cases[] = {
        {Dialog::DIALOG_INFO, nullptr, {kSelect}, Dialog::BUTTON_OK},
        {Dialog::DIALOG_ERROR, u"Oh", {kRight, kSelect}, Dialog::BUTTON_OK},  // there is only one
        {Dialog::DIALOG_YESNO, nullptr, {kSelect}, Dialog::BUTTON_YES},
        {Dialog::DIALOG_YESNO, u"Go,Stay", {kRight, kSelect}, Dialog::BUTTON_NO},
        {Dialog::DIALOG_YESNOCANCEL, nullptr, {kRight, kRight, kRight, kSelect}, Dialog::BUTTON_CANCEL},
        {Dialog::DIALOG_YESNOCANCEL, nullptr, {kRight, kRight, kLeft, kSelect}, Dialog::BUTTON_NO},
        {9, u"a,b,c,d", {kRight, kRight, kRight, kSelect}, 3},
        {9, nullptr, {kSelect}, Dialog::BUTTON_OK},
    };
    ApplicationGui gui;
    for (const auto& c : cases) {
        // The same gui serves all cases, so a start must clear the end and the selection of the
        // dialog before.
        gui.StartGUI_Dialog(c.type, u"title", u"message", c.labels);
        EXPECT_EQ(ResultOf(gui, c.keys), c.result) << c.type << " " << c.keys.size();
    }
    gui.StartGUI_Dialog(Dialog::DIALOG_YESNO, u"title", u"message", nullptr);
    EXPECT_EQ(ResultOf(gui, {kRight, Canvas::KEY_BACK}), Dialog::BUTTON_NO);
}

TEST(ApplicationGuiTest, KeysOfATextEntry) {
    // Select confirms from the field. Down leads to the Cancel button, and right from there to OK.
    const struct {
        std::vector<int32_t> keys;
        int32_t result;
    } cases[] = {
        {{kSelect}, ApplicationGui::INPUT_IDOK},
        {{kDown, kSelect}, ApplicationGui::INPUT_IDCANCEL},
        {{kDown, kRight, kSelect}, ApplicationGui::INPUT_IDOK},
        {{kDown, kUp, kLeft, kSelect},
         ApplicationGui::INPUT_IDOK},  // in the field, the arrows move its caret
        {{Canvas::KEY_B_BACK}, ApplicationGui::INPUT_IDCANCEL},
    };
    ApplicationGui gui;
    for (const auto& c : cases) {
        gui.StartGUI_Input(u"Name", u"Elm", u"OK", u"Cancel");
        EXPECT_EQ(ResultOf(gui, c.keys), c.result) << c.keys.size();
        // Cancelling doesn't empty the text. Whether it counts is told by the result alone.
        EXPECT_EQ(gui.GetGUI_InputText(), u"Elm");
    }
}

TEST(ApplicationGuiTest, LettersThatComeWithTheClosingKeyAreKept) {
    Player player;
    ApplicationGui gui;
    gui.StartGUI_Input(u"Name", u"Elm", u"OK", u"Cancel");
    // The letters and the Return key arrive together. The letters must be added before the dialog
    // closes, and the "\r" must not end up in the text.
    player.input.ReportText(u"dale\r");
    player.Hold(host::key::Return);
    Press(kSelect);
    EXPECT_TRUE(gui.IsEndGUI());
    EXPECT_EQ(gui.GetGUI_InputText(), u"Elmdale");
}

TEST(ApplicationGuiTest, AClickTakesOrLeavesWhatAnInputMethodStillWorksOn) {
    // The button at 360 confirms and takes the unfinished character into the text; the one at 120
    // goes back and leaves it out.
    const struct {
        float x;
        String text;
    } buttons[] = {{360, u"大阪"}, {120, u"大"}};
    for (const auto& button : buttons) {
        Player player;
        ApplicationGui gui;
        gui.StartGUI_Input(u"名前", u"大", u"決定", u"戻る");
        player.input.ReportComposition(u"阪");
        player.input.ExpectText({});
        player.Touch(button.x, 520);
        // A click needs both halves: the button is pressed in one drawing and let go in the next,
        // and the dialog ends after the second.
        host::Controls::BeginEvent(host::GuiEvent::MouseDown);
        gui.DrawGUI();
        player.input.ExpectText({});
        player.Lift(button.x, 520);
        host::Controls::BeginEvent(host::GuiEvent::MouseUp);
        gui.DrawGUI();
        EXPECT_TRUE(gui.IsEndGUI());
        EXPECT_EQ(gui.GetGUI_InputText(), button.text);
        player.Wait();
        EXPECT_FALSE(host::Controls::IsComposing()) << "or the next dialog would hear no key";
    }
}

class DialogApplication : public IApplication {
    void OnUpdate() override {}
    void OnDraw() override {}
};

TEST(DialogTest, AnswersLaterAndOpensItsPage) {
    common::cfg::Config::GUI_DIALOG = true;
    Browser browser;
    DialogApplication application;
    // The application must exist and have the focus before the dialog is shown.
    application.Callbacks().OnFocus(true);
    form::FormManagerBase manager;
    manager.Push(New<form::FormBase>(1));
    for (const bool isYes : {true, false}) {
        browser.opened.clear();
        int32_t answer = 0;
        const auto dialog = New<Dialog>(Dialog::DIALOG_YESNO, u"News");
        // The break becomes a new line, and what follows the tab is cut from the message: it is
        // the page that Yes opens.
        dialog->SetText(u"A new version<br>is here\thttps://tarnwick.invalid/new");
        dialog->Show([&](int32_t result) { answer = result; });
        // Show only asks for the dialog; its form is on top of the manager after this step.
        manager.Execute();
        EXPECT_EQ(Dialog::Current(), dialog);
        const auto form = Cast<form::DialogForm>(manager.GetTopForm());
        EXPECT_EQ(form->GetMessage(), u"A new version\nis here");
        isYes ? form->Decide() : form->Back();
        manager.OnDraw();
        manager.Execute();
        // Backing out is a result of its own and differs from the No button.
        EXPECT_EQ(answer, isYes ? Dialog::BUTTON_YES : Dialog::kBackedOut);
        EXPECT_EQ(browser.opened.empty(), !isYes);
        EXPECT_EQ(Dialog::Current(), nullptr);
        manager.OnDraw();
    }
    common::cfg::Config::GUI_DIALOG = false;
    // A frame number left here could put off the end of an application in a later test.
    Canvas::lastOpenBrowserFrame_ = -1;
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
