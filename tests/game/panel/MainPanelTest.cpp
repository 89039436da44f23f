/*
 * Drives the name entry in a running application, by simulated keys and through the answers it
 * gives. The text rules are checked directly on a panel that isn't shown, while the other tests
 * type into an open one and wait for its callback. A trailing \b is the mark of a changed name,
 * and a null answer means that the entry was given up. The last test covers the form that keeps
 * its answer in its own fields instead of calling back.
 */
#include "game/panel/MainPanel.h"

#include "base/teskel/util/text/Language.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/system/form/KeyboardForm.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick::panel {
namespace {

using velto::teskel::ui::Canvas;
using velto::teskel::util::Language;

class MainPanelTest : public ApplicationFixture<main::Main> {
protected:
    // The panels open over the title, so no test may begin before that form is on top.
    MainPanelTest() {
        Start();
        Until(IsOnTop<form::TitleForm>);
    }

    static void Speak(const String& language) { Language::SetLanguagePack(language, nullptr, false); }
    // Earlier answers are dropped first, so results holds only those of the latest panel. The
    // callback runs after this method has returned and therefore writes to the fixture, not to a
    // local. The frames let the panel open before keys are sent.
    void Ask(const String& name) {
        results.clear();
        New<MainPanel>(u"Name", name)->Show(Canvas::GetInstance(), [this](const String& r) {
            results.push_back(r);
        });
        Frames(3);
    }

    std::vector<String> results;
};

TEST_F(MainPanelTest, WhatIsWrongWithAText) {
    const String japanese = Language::VELTO_JAPANESE, english = Language::VELTO_ENGLISH;
    const struct {
        String language;
        // In Japanese a limit of 14 counts a kana as two, so seven fit and eight don't, while
        // seven letters and seven half-width kana also fit. With a limit of 3 it counts
        // characters. English goes by width at 10: twenty mixed letters pass and fourteen w fail.
        int32_t limit;
        String text, message;
    } cases[] = {
        {japanese, 14, u"あいうえおかき", nullptr},
        {japanese, 14, u"abcdefgｱｲｳｴｵｶｷ", nullptr},
        {japanese, 14, u"あいうえおかきく", u"全角7文字以内にして下さい"},
        {japanese, 3, u"あいう", nullptr},
        {japanese, 3, u"abcd", u"3文字以内にして下さい"},
        {japanese, 14, u" 　\b", u"名前を入力して下さい"},
        {japanese, 3, u"long/", u"システムの都合上 / | < > は使えません"},
        {japanese, 14, u"/';", u"システムの都合上 '; は使えません"},
        {english, 10, u"Little Hill Airfield", nullptr},
        {english, 10, u"wwwwwwwwwwwwww", u"内容を短くして下さい"},
        {english, 3, u"iiii", u"内容を短くして下さい"},
    };
    for (const auto& c : cases) {
        // The same limit is judged differently in each language, so the language is set before the
        // panel is made.
        Speak(c.language);
        const MainPanel panel(u"Name", u"", c.limit);
        // A text without fault has a null message. The others are compared in translation, as the
        // panel would show them.
        EXPECT_EQ(panel.MessageOf(panel.Check(c.text)),
                  c.message.IsNull() ? c.message : Language::LT(c.message))
            << c.text.ToUtf8();
    }
}

TEST_F(MainPanelTest, OnlyAChangedNameGetsTheMark) {
    // The mark is taken off for editing and put back only after a change, so Wren\b and an s give
    // Wrens\b. Wren has four letters, so ten of the fourteen typed fit before the box is full at
    // 14.
    const struct {
        String name;
        std::vector<std::string> deeds;
        String result;
    } cases[] = {
        {u"Wren", {"key Return"}, u"Wren"},
        {u"Wren\b", {"key Return"}, u"Wren\b"},
        {u"ターンウィック空港", {"key Return"}, u"ターンウィック空港"},  // longer than a new one may be
        {u"Wren\b", {"type s", "key Return"}, u"Wrens\b"},
        {u"Wren", {"type s", "key Escape"}, nullptr},
        {u"Wren", {"type abcdefghijklmn", "key Return"}, u"Wrenabcdefghij\b"},  // there is no room for more
        {u"Dragonfly", {"type s", "key Return"}, u"Dragonflys\b"},  // the caret is at its end again
    };
    for (const auto& c : cases) {
        Ask(c.name);
        for (const std::string& deed : c.deeds)
            Play(deed);
        EXPECT_THAT(results, testing::ElementsAre(c.result));
    }
}

TEST_F(MainPanelTest, ItOpensAgainAfterSayingWhy) {
    Ask(u"ターンウィック空港");  // too long itself, but the box takes letters
    Play("type s");
    // An untouched name of this length would be accepted, but one letter makes it a new name,
    // which must keep to the limit.
    Play("key Return");
    EXPECT_FALSE(Message().IsNull());
    // This Return closes the message and brings the panel back, and the Escape after it closes the
    // panel.
    Play("key Return");
    Play("key Escape");

    Ask(u"");
    Play("key Return");
    EXPECT_FALSE(Message().IsNull());
    Play("key Return");
    // A refused text gives no answer at all. The callback waits until the next text is accepted.
    EXPECT_TRUE(results.empty());
    Play("type Bay");
    Play("key Return");
    EXPECT_THAT(results, testing::ElementsAre(String(u"Bay\b")));
}

TEST_F(MainPanelTest, AFormOfItsOwnTellsItsOpener) {
    using system::form::KeyboardForm;
    const struct {
        const char* end;
        String result;
        bool isChange;
    } cases[] = {{"key Return", u"Wrens\b", true}, {"key Escape", u"Wren", false}};
    for (const auto& c : cases) {
        // The reference is kept because the form has left the stack by the time its fields are
        // read.
        const auto entry = KeyboardForm::MakeKeyboardForm(7, u"Name", u"Wren", 14);
        forms().Push(entry);
        Frames(10);
        Play("type s");
        Play(c.end);
        EXPECT_TRUE(IsOnTop<form::TitleForm>());
        EXPECT_EQ(entry->inputID_, 7);
        // Escape has to bring back the text that was given at the start, without the letter typed
        // since and without the mark.
        EXPECT_EQ(entry->resultText_, c.result);
        EXPECT_EQ(entry->isChange_, c.isChange);
    }
}

}  // namespace
}  // namespace tarnwick::panel
