// The three windows of text, played with keys and a finger.
#include "framework/R/Framework/Component.h"
#include "framework/component/EventDialogComponent.h"
#include "framework/component/MessageDialogComponent.h"
#include "framework/component/NewsDialogComponent.h"
#include "tests/framework/component/ComponentFixture.h"

namespace tarnwick::velto::framework::component {
namespace {

using DialogsTest = ComponentFixture;

// Joins the lines with breaks, so 12 lines hold 11 of them. A count of 1 or less still gives one
// line.
String Lines(int32_t count) {
    String text = u"line";
    for (int32_t i = 1; i < count; i++)
        text = text + u"<br>line";
    return text;
}

// The selection starts at 1 and wraps at both ends: Right goes to 2, the next Right to 0, and Left
// from there back to 2, which Return decides. Moving alone leaves DecidedIndex at -1.
TEST_F(DialogsTest, AQuestionIsAnsweredByKeys) {
    const auto dialog = New<MessageDialogComponent>(u"dialog");
    dialog->SetText(u"Sell?", {u"Yes", u"No", u"Later"}, 1);
    Show(dialog);
    Keys({"Right", "Right"});
    EXPECT_EQ(dialog->SelectionIndex, 0);
    EXPECT_EQ(dialog->DecidedIndex, -1);
    Keys({"Left", "Return"});
    EXPECT_EQ(dialog->DecidedIndex, 2);
}

// The dialog sits on a second form, so that leaving it can be seen by the screen coming back on
// top. A tap below the window neither answers nor closes, and the tap in the footer lands on the
// button with index 1.
TEST_F(DialogsTest, OnlyItsButtonsAnswerAQuestion) {
    const auto window = New<PlayedForm>();
    RunComponents(*window);
    forms().Push(window);
    const auto dialog = window->AddComponent(New<MessageDialogComponent>(u"dialog"));
    dialog->SetText(u"Sell?", {u"Yes", u"No"});
    Frames(3);
    const ui::WindowInfo& info = dialog->WindowInfo;
    Tap(info.Center(), info.Bottom + 30);
    EXPECT_TRUE(window->IsTop());
    EXPECT_EQ(dialog->DecidedIndex, -1);
    Tap(info.Footer.X + 32, info.Footer.Y + 8);
    EXPECT_EQ(dialog->DecidedIndex, 1);

    Keys({"Escape"});
    EXPECT_TRUE(screen->IsTop());
}

// The height is worked out anew with each SetText: twelve lines go beyond 104, and a short text
// brings it back to 104. Without buttons, a tap far from any footer decides 0.
TEST_F(DialogsTest, AMessageTakesATouchAnywhereAndGrowsWithItsText) {
    const auto dialog = New<MessageDialogComponent>(u"dialog");
    dialog->SetText(Lines(12));
    EXPECT_GT(dialog->Size().Height, 104);
    dialog->SetText(u"Saved.");
    EXPECT_EQ(dialog->Size().Height, 104);
    Show(dialog);
    Tap(120, 20);
    EXPECT_EQ(dialog->DecidedIndex, 0);
}

TEST_F(DialogsTest, NewsHaveSixLinesAPage) {
    for (const auto& [text, pages] :
         {std::pair(String(u""), 1), {Lines(6), 1}, {Lines(7), 2}, {Lines(13), 3}}) {
        const auto news = New<NewsDialogComponent>(u"news");
        news->SetText(text);
        Show(news);
        EXPECT_EQ(news->Pages(), pages);
        // Left on the first page wraps to the last, and Right wraps back to the first. With one
        // page both stay on page 0.
        Keys({"Left"});
        EXPECT_EQ(news->Page(), pages - 1);
        Keys({"Right"});
        // The news are finished by the Return on the last page and not before, so each page takes
        // one key.
        for (int32_t page = 0; page < pages; page++) {
            EXPECT_FALSE(news->IsFinished());
            Keys({"Return"});
        }
        EXPECT_TRUE(news->IsFinished());
        news->Dispose();
    }
}

// The first Return completes "one" and the second turns to "two". While PushOffset is Null, a tap
// on the last page does not finish the event; with an offset set, the same tap does.
TEST_F(DialogsTest, AKeyCompletesAnEventsPageBeforeItTurnsIt) {
    const auto event = New<EventDialogComponent>(u"event", nullptr, 0, nullptr);
    event->SetText(Array<String>::Of({u"one", u"two"}));
    Show(event);
    Keys({"Return"});
    EXPECT_EQ(event->Text, u"one");
    Keys({"Return"});
    EXPECT_EQ(event->Text, u"two");

    event->PushOffset = teskel::type::Point::Null;
    Keys({"Return"});
    Tap(120, 180);
    EXPECT_FALSE(event->IsFinished());
    event->PushOffset = {0, 0};
    Frames();
    Tap(120, 180);
    EXPECT_TRUE(event->IsFinished());
}

}  // namespace
}  // namespace tarnwick::velto::framework::component
