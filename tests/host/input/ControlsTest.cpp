/*
 * Plays a small dialog through reported fingers, keys and text, and checks clicks, the text in the
 * field and the recorded labels. Input is first reported, then taken over by the next frame, in
 * which the controls are called once for the finger event and once for the repaint. Focus, input,
 * clipboard and screen size are shared by the whole program, so each test starts from a cleared
 * focus, and the fixture releases keys and fingers at the end.
 */
#include "host/input/Controls.h"

#include <gtest/gtest.h>

#include "host/Clock.h"
#include "host/drawing/Screen.h"
#include "host/input/Clipboard.h"
#include "host/input/Input.h"
#include "host/loop/Application.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/Paths.h"

namespace tarnwick::host {
namespace {

// A dialog with a text field and two buttons that overlap by a few pixels, run frame by frame.
class ControlsTest : public testing::Test {
protected:
    void SetUp() override {
        Assets::SetFolder(SourcePath("content"));
        // The height of 100 is what Tap uses to turn its points round.
        Screen::SetSize(200, 100);
        Controls::Focus("");
    }
    void TearDown() override {
        Input::Current().ReleaseAll();
        // The release is only a report, so one more frame is run to take it in before the next
        // test.
        Input::Current().NextFrame(0);
        Screen::SetSize(480, 854);
        Assets::SetFolder("");
    }

    void Frame(GuiEvent fingers = GuiEvent::Other) {
        Input::Current().NextFrame(0.02f);
        // The text from the first event goes into the second, as in a real loop. Clicks of both
        // are collected, so a button that answers twice in one frame would leave "no no ".
        for (const GuiEvent event : {fingers, GuiEvent::Repaint}) {
            Controls::BeginEvent(event);
            text_ = Controls::TextField("text", {10, 10, 100, 20}, text_, {}, fits_);
            if (Controls::Button("no", {10, 60, 50, 20}, u"いいえ", {})) clicks_ += "no ";
            if (Controls::Button("yes", {55, 60, 50, 20}, u"はい", {})) clicks_ += "yes ";
        }
    }

    void Tap(Point down, Point up) {  // from the top left
        const auto report = [](Point at, bool isDown) {
            // Fingers are reported from the bottom of the screen and the controls are laid out
            // from the top, so y = 70 becomes 30.
            Input::Current().ReportFinger(0, {at.x, 100 - at.y}, isDown);
        };
        report(down, true);
        Frame(GuiEvent::MouseDown);
        report(up, false);
        Frame(GuiEvent::MouseUp);
        // One frame more without a finger event, in which a click that is answered late would
        // show.
        Frame();
    }

    RecordingDrawing recording_;
    std::u16string text_ = u"港";
    LineEditor::Fits fits_;
    std::string clicks_;
};

TEST_F(ControlsTest, AClickIsAnsweredOnce) {
    // "no" reaches from x = 10 to 60 and "yes" from 55 to 105, so 57 lies in both, and the button
    // called later gets it. Down and up must be on the same button. The right and lower edges do
    // not belong to it: 104, 79 still hits, 105, 80 does not.
    const struct {
        Point down, up;
        const char* clicks;
    } cases[] = {
        {{20, 70}, {30, 65}, "no "}, {{57, 70}, {57, 70}, "yes "},   {{20, 70}, {90, 70}, ""},
        {{20, 50}, {20, 70}, ""},    {{104, 79}, {104, 79}, "yes "}, {{105, 80}, {105, 80}, ""},
    };
    for (const auto& each : cases) {
        clicks_.clear();
        Tap(each.down, each.up);
        EXPECT_EQ(clicks_, each.clicks) << each.down.x << ',' << each.down.y;
    }
}

TEST_F(ControlsTest, TheFieldWithTheFocusTakesWhatIsWritten) {
    const auto write = [this](std::u16string_view typed, int32_t key = 0) {
        Input::Current().ReportText(typed);
        // The key is down for one frame and up in the next, so that a later press of the same key
        // counts as new.
        if (key) Input::Current().ReportKey(key, true);
        Frame();
        if (key) Input::Current().ReportKey(key, false);
        Frame();
        return text_;
    };
    // Nothing has the focus yet, so the letter is lost.
    EXPECT_EQ(write(u"x"), u"港");
    Tap({90, 20}, {90, 20});
    EXPECT_TRUE(Input::Current().TextField());
    // The return character does not become part of the text.
    EXPECT_EQ(write(u"ab\r"), u"港ab");
    EXPECT_EQ(write(u"", key::Left), u"港ab");
    EXPECT_EQ(write(u"\U0001F6EB"), u"港a\U0001F6EBb");
    // The sign takes two code units, and one backspace removes both.
    EXPECT_EQ(write(u"\b"), u"港ab");
    EXPECT_EQ(write(u"", key::Delete), u"港a");
    EXPECT_EQ(write(u"", key::Home), u"港a");
    // After Home the caret stands in front, so the backspace finds nothing to delete and the new
    // letter comes first.
    EXPECT_EQ(write(u"\b空"), u"空港a");
    Input::Current().ReportComposition(u"くう");
    // While a composition is open, Delete belongs to it and leaves the text alone.
    EXPECT_EQ(write(u"", key::Delete), u"空港a");
    EXPECT_TRUE(Controls::IsComposing());
    // The text is exchanged from outside while the caret stands further on, so the field has to
    // bring the caret back inside before it deletes.
    text_ = u"";
    EXPECT_EQ(write(u"\b"), u"");
}

TEST_F(ControlsTest, AHeldKeyRepeats) {
    Clock::StartFrameTime();
    text_ = u"abcdefgh";
    Controls::Focus("text");
    const auto hold = [this](int32_t key, int32_t frames) {
        Input::Current().ReportKey(key, true);
        for (int32_t i = 0; i < frames; i++) {
            // A frame is a twentieth of a second, so 2 frames stay below the 0.4 s after which a
            // key repeats, and the caret moves one letter.
            Clock::NextFrame(Clock::kTicksPerSecond / 20);
            Frame();
        }
        Input::Current().ReportKey(key, false);
        Frame();
    };
    hold(key::Left, 2);
    Input::Current().ReportText(u"X");
    Frame();
    EXPECT_EQ(text_, u"abcdefgXh");
    hold(key::Left, 60);
    // Ten frames delete three letters: one at once, then one each in the frames at 0.40 and 0.45
    // s. The 60 frames before have brought the caret to the front.
    hold(key::Delete, 10);
    EXPECT_EQ(text_, u"defgXh") << "at once, and after 0.4 s in every frame";
}

TEST_F(ControlsTest, AFingerPlacesTheCaretAndSelects) {
    text_ = u"一二三四";  // 16 pixels each, from 13 on
    // The gaps between letters lie at 13, 29, 45, 61 and 77, and the nearest one counts: 46 goes
    // to 45, after two letters. From 28 to 64 selects from 29 to 61, the two middle letters, which
    // the typed one replaces. Beyond the text the caret goes to its end.
    const struct {
        float down, up;
        std::u16string typed;
    } cases[] = {
        {46, 46, u"一二x三四"}, {13, 13, u"x一二三四"}, {108, 108, u"一二三四x"}, {28, 64, u"一x四"}};
    for (const auto& each : cases) {
        text_ = u"一二三四";
        Controls::Focus("");
        Tap({each.down, 20}, {each.up, 20});
        Input::Current().ReportText(u"x");
        Frame();
        EXPECT_EQ(text_, each.typed) << each.down;
    }

    text_ = u"一二三四五六七八九";  // its end is in sight
    Controls::Focus("");
    Controls::Focus("text");
    Frame();
    // Nine letters are 144 wide and the field only 100, so it has scrolled. Unscrolled, 106 would
    // lie (106 - 13) / 16 = 5.8 letters in, and the x would come after the sixth.
    Tap({106, 20}, {106, 20});
    Input::Current().ReportText(u"x");
    Frame();
    EXPECT_EQ(text_, u"一二三四五六七八九x");
}

TEST_F(ControlsTest, CopiesCutsAndPastesAsFarAsThereIsRoom) {
    fits_ = [](std::u16string_view text) { return text.size() <= 6; };
    text_ = u"Elm";
    Controls::Focus("text");
    const auto with = [this](int32_t held, std::initializer_list<int32_t> keys) {
        Input::Current().ReportKey(held, true);
        for (const int32_t key : keys) {
            Input::Current().ReportKey(key, true);
            Frame();
            Input::Current().ReportKey(key, false);
            Frame();
        }
        Input::Current().ReportKey(held, false);
        Frame();
        return text_;
    };
    // Right ends the selection with the caret behind it. Without it the paste would replace the
    // selected text and leave "Elm".
    EXPECT_EQ(with(key::LeftControl, {'a', 'c', key::Right, 'v'}), u"ElmElm");
    // The text already has its 6 units, so not even a part of the paste gets in.
    EXPECT_EQ(with(key::RightControl, {'v'}), u"ElmElm");
    with(key::LeftShift, {key::Left, key::Left});
    EXPECT_EQ(with(key::LeftControl, {'x'}), u"ElmE");
    Clipboard::Current().Write(u"a\U0001F6EB");
    // One place is left after the "a", but the sign needs two, so it is left out whole.
    EXPECT_EQ(with(key::LeftControl, {'v'}), u"ElmEa") << "no half letters";
    // The letters are taken one by one: y fills the last place, z finds no room, the backspace
    // removes y, and then the ! fits.
    Input::Current().ReportText(u"yz\b!");
    Frame();
    EXPECT_EQ(text_, u"ElmEa!");
    Clipboard::Current().Write(u"a\tb\r\nc\r\n");
    // The tab and the pair of return and line feed become one space each, and the break at the end
    // is dropped.
    EXPECT_EQ(with(key::LeftControl, {'a', 'v'}), u"a b c") << "in one line";
}

TEST_F(ControlsTest, InASlowFrameCommandsKeepTheirPlaceAmongTheLetters) {
    text_ = u"Tarn";
    Controls::Focus("text");
    Input& input = Input::Current();
    input.ReportKey(key::LeftControl, true);
    Frame();
    // Everything is reported before the next frame, when Control is already up again. The a must
    // still count as select all, and before the letters, so that they replace the old text.
    input.ReportKey('a', true);
    input.ReportKey('a', false);
    input.ReportKey(key::LeftControl, false);
    input.ReportText(u"Elm");
    Frame();
    EXPECT_EQ(text_, u"Elm");
}

TEST_F(ControlsTest, TextsAreWrappedAndCentred) {
    Controls::BeginEvent(GuiEvent::MouseUp);
    // Labels are drawn on a repaint only, so this one must not appear among the recorded lines.
    Controls::Label({0, 0, 40, 60}, u"unseen", {.size = 10}, false);
    Controls::BeginEvent(GuiEvent::Repaint);
    Controls::Label({10, 0, 45, 60}, u"空港の滑走路", {.size = 10}, true);
    Controls::Label({5, 80, 45, 1}, u"一\n二", {.size = 10}, false);
    // Four letters are 40 wide, so centred in 45 they start at 10 + 2.5, and the two letters of
    // the second line at 10 + 12.5. Two lines are 20 high, which leaves 20 above them in 60. The
    // label that is not centred starts at its corner, and its height of 1 cuts nothing off.
    EXPECT_EQ(
        recording_.TakeLines(),
        (std::vector<std::string>{"Label 12.5,20 1x10 size 10: 空港の滑", "Label 22.5,30 1x10 size 10: 走路",
                                  "Label 5,80 1x10 size 10: 一", "Label 5,90 1x10 size 10: 二"}));
}

}  // namespace
}  // namespace tarnwick::host
