/*
 * Lays out marked texts and checks where the blocks, their readings and the drawn labels end up,
 * then how a text appears over time and how the one-call functions cache and translate. Laid
 * builds a layout; Blocks and Readings look at it directly, while Drawn sends it through the
 * recorded screen. A layout shows its letters bit by bit, so tests either call Flush to see all of
 * them or advance the clock with Frames. A line is 12 high with 4 below it, so lines lie 16 apart.
 */
#include "base/teskel/ui/text/TextLayout.h"

#include "base/teskel/ui/sprite/Seb.h"
#include "base/teskel/ui/text/Pictograph.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "host/Clock.h"
#include "tests/base/teskel/ui/text/TextFixture.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using R::Library::Veltolib;
using util::Language;

constexpr int32_t kCenter = Graphics::ANCHOR_CENTER, kRight = Graphics::ANCHOR_RIGHT;
constexpr int32_t kMiddle = Graphics::ANCHOR_MIDDLE, kBottom = Graphics::ANCHOR_BOTTOM;

// Counts frames, and does nothing in them.
class Frames : public IApplication {
public:
    // The check stays off for as long as this object lives.
    Frames() { TerminateCheckEnable = false; }
    ~Frames() override { TerminateCheckEnable = true; }
    void Next(int64_t millis = 50) {
        // The clock moves before the update, so that whatever reads the frame's length there sees
        // the new one.
        host::Clock::NextFrame(millis * host::Clock::kTicksPerSecond / 1000);
        Callbacks().OnUpdate();
    }

private:
    void OnUpdate() override {}
    void OnDraw() override {}
};

class TextLayoutTest : public TextTest {
protected:
    TextLayoutTest() { host::Clock::StartFrameTime(); }

    // Letters of 12 in every language, 4 between the lines.
    static TextLayout Laid(const String& text, float width = -1, float height = -1, int32_t anchor = 0,
                           bool shrinks = false) {
        // SetText comes last, so that the text is laid out under all the settings above it. A
        // width or height of -1 sets no bound.
        TextLayout layout(shrinks, false);
        layout.SetSize(width, height);
        layout.SetLineSpace(4);
        layout.SetAnchor(anchor);
        layout.SetRubyEnable(true);
        layout.SetText(text);
        return layout;
    }
    static Lines Blocks(const TextLayout& layout) {
        Lines blocks;
        for (const TextBlock& block : layout.GetBlocks())
            blocks.push_back(At(block.x_, block.y_, block.text_));
        return blocks;
    }
    static Lines Readings(const TextLayout& layout) {
        Lines readings;
        for (const TextBlock& block : layout.GetBlocks()) {
            // A reading has its own x but shares the y of the block it belongs to.
            for (const TextBlock::TextRuby& ruby : block.textRubies_)
                readings.push_back(At(ruby.x_, block.y_, ruby.text_));
        }
        return readings;
    }
    Lines Drawn(TextLayout& layout) {
        layout.Draw(g, 0, 0);
        return Labels();
    }

    const float kanji = WidthOf(u"空");  // they are all equally wide
};

// ---- Lines

TEST_F(TextLayoutTest, JapaneseLines) {
    // The box holds two letters and leaves half a letter over, which shows on which side the
    // anchor puts the rest.
    const float two = 2 * kanji, box = 2.5f * kanji;
    const struct {
        // A combining mark takes no width and stays with its letter, and 𠮷, two units in UTF-16,
        // is not split. A space at the end of a line is dropped and starts no new one.
        String text;
        // A height also makes pages: 44 holds three lines (3 * 12 + 2 * 4), so the next page
        // starts at 48. Without one, <ff> just leaves a line free and goes on at 32.
        float width, height;
        // Two lines are 28 high: centred without a height they start at -14, and at the bottom of
        // 40 they start at 12. In a box of 20 they start at 0 and not at -8, so the beginning
        // stays visible.
        int32_t anchor;
        // A po tag overrides the anchor, its last letter for a direction wins, and its text starts
        // at the top again. Small letters are centred on a taller line: (24 - 12) / 2 = 6. Sizes
        // are capped, as the step of 68 after 30000 is 64 + 4. An unknown picture takes no room.
        Lines blocks;
    } cases[] = {
        {u"", -1, -1, 0, {}},
        {u"空港<br><br>便", -1, -1, 0, {"0,0 空港", "0,32 便"}},
        {u"空港便名一", two, -1, 0, {"0,0 空港", "0,16 便名", "0,32 一"}},
        {u"空港 <br>便", two, -1, 0, {"0,0 空港", "0,16 便"}},
        {u"空港か\u3099", two + WidthOf(u"か"), -1, 0, {"0,0 空港か\u3099"}},
        {u"空𠮷港", kanji + 1, -1, 0, {"0,0 空", "0,16 𠮷", "0,32 港"}},
        {u"空港<br>便", -1, -1, kCenter | kMiddle, {At(-kanji, -14, u"空港"), At(-kanji / 2, 2, u"便")}},
        {u"空港便", box, 40, kRight | kBottom, {At(box - two, 12, u"空港"), At(box - kanji, 28, u"便")}},
        {u"空港便", box, 20, kBottom, {"0,0 空港", "0,16 便"}},
        {u"<po=lcm>空", box, 20, kRight, {At((box - kanji) / 2, 4, u"空")}},
        {u"空<br><po=r>港", box, -1, 0, {"0,0 空", At(box - kanji, 0, u"港")}},
        {u"空<si=24>港</si><br>便", -1, -1, 0, {"0,6 空", At(kanji, 0, u"港"), "0,28 便"}},
        {u"<si=30000>空<br><si=2147483647>港", -1, -1, 0, {"0,0 空", "0,68 港"}},
        {u"空<ff>港", box, 44, 0, {"0,0 空", "0,48 港"}},
        {u"一<br>二<br>三<ff>四", box, 44, 0, {"0,0 一", "0,16 二", "0,32 三", "0,48 四"}},
        {u"空<ff>港", box, -1, 0, {"0,0 空", "0,32 港"}},  // without pages
        {u"空<btn=0><pic=none>港",
         -1,
         -1,
         0,
         {"0,0 空", At(kanji, 0, u""), At(kanji + 14, 0, u""), At(kanji + 14, 0, u"港")}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Blocks(Laid(c.text, c.width, c.height, c.anchor)), c.blocks) << c.text.ToUtf8();
}

TEST_F(TextLayoutTest, WordsStayTogether) {
    English();
    const struct {
        String text, fits;  // the box is as wide as the second
        // A word that does not fit moves down whole, even when a tag divides it, as in "gate".
        // Only a word longer than the line is cut. In a box of "mmm." the "mm m" just fits, since
        // a space is as wide as a full stop.
        Lines blocks;
    } cases[] = {
        {u"Runway one", u"Runway", {"0,0 Runway", "0,16 one"}},
        {u"Go to gate nine", u"Go to gate ni", {"0,0 Go to gate ", "0,16 nine"}},
        {u"To <co=FF>ga</co>te", u"To gat", {"0,0 To ", "0,16 ga", At(WidthOf(u"ga"), 16, u"te")}},
        {u"mmmmm m mm", u"mmm.", {"0,0 mmm", "0,16 mm m", "0,32 mm"}},
        // No line is empty.
        {u"mmm mmmmm m", u"mmm", {"0,0 mmm", "0,16 mmm", "0,32 mm ", "0,48 m"}},
        {u"Runway  <br>one", u"Runway", {"0,0 Runway", "0,16 one"}},
        {u"<co=FF>Runway </co><br><br>one", u"Runway", {"0,0 Runway", "0,32 one"}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Blocks(Laid(c.text, WidthOf(c.fits))), c.blocks) << c.text.ToUtf8();
    // The space that no longer fits starts no second line, so one line is centred: (20 - 12) / 2 =
    // 4.
    EXPECT_EQ(Blocks(Laid(u"Runway ", WidthOf(u"Runway"), 20, kMiddle)), Lines{"0,4 Runway"});
}

TEST_F(TextLayoutTest, NoLineBeginsWithAFullStopWhenAsked) {
    TextLayout layout = Laid(u"空港。便", 2 * kanji);
    EXPECT_TRUE(layout.GetBlocks()[1].text_.StartsWith(u"。"));
    // Now the full stop stays on the first line, though the box has room for only two letters.
    layout.SetTextFormat(true);
    layout.SetText(u"空港。便");
    EXPECT_EQ(Blocks(layout), (Lines{"0,0 空港。", "0,16 便"}));
}

TEST_F(TextLayoutTest, ShrinksUntilItFits) {
    // Six letters of 8 fill the width exactly. The requested size is kept beside the one used, and
    // a later text starts from it again.
    TextLayout layout = Laid(u"国際線出発口", 6 * WidthOf(u"空", 8), 12, 0, true);
    EXPECT_EQ(layout.GetRenderingFontSize(), 8);
    EXPECT_EQ(layout.GetRenderingRequestFontSize(), 12);
    layout.Flush();
    g.Scale(200);
    layout.Draw(g, 0, 0);
    EXPECT_EQ(TakeLabels().at(0).style.size, 16) << "at another scale it still fits";

    layout.SetText(u"空");
    EXPECT_EQ(layout.GetRenderingFontSize(), 12);
    layout.SetText(u"一<br>二<br>三<br>四<br>五");
    // Size 1 is the least, even if the text is still too high: 5 lines of 1 and 4 gaps of 4 make
    // 21, above the box's 12.
    EXPECT_EQ(layout.GetRenderingFontSize(), 1);
    EXPECT_EQ(layout.GetRenderingHeight(), 21);

    for (const int32_t scale : {100, 150}) {
        Font::SetScale(scale);
        TextLayout line(true, false);
        line.SetMultiLine(false);
        line.SetSize(3 * WidthOf(u"空", 6), 12);
        line.SetText(u"国際線");
        // A size of 6 under a scale of 150 percent is the 9 of the second round.
        EXPECT_EQ(line.GetRenderingFontSize(), scale == 100 ? 6 : 9);
    }
}

TEST_F(TextLayoutTest, HeightsOfLines) {
    // Whole lines only: two of 14 with a gap of 4 make 32, and a third needs 50, so 45 leaves room
    // for two.
    for (const auto& [height, whole] : {std::pair{45.0f, 32}, {50.0f, 50}}) {
        TextLayout layout = Laid(u"", 100, height);
        layout.SetFontSize(14);
        layout.AdjustSize();
        EXPECT_EQ(layout.GetRenderingHeight(), whole);
    }
    English();
    EXPECT_EQ(TextLayout().GetLineHeight(), 10);
    Font::SetScale(75);
    EXPECT_EQ(Laid(u"A").GetLineStep(), 16) << "several lines take no scale from the pack";
}

TEST_F(TextLayoutTest, UnderTheScaleOfAPackTextsShrinkNoMoreThanTheyMust) {
    English();
    Font::SetScale(75);
    // Has to follow SetScale, because a font takes the scale when its size is set. 12 becomes 9 at
    // 75 percent and then 7.5 in English, rounded to 8, which is the size when there is room.
    g.SetFont(Font());
    for (const auto& [width, size] : {std::pair{100, 8}, {44, 8}, {38, 7}, {34, 6}, {30, 5}}) {
        g.DrawText(u"Purrchaase", 0, 0, static_cast<float>(width), 0);
        EXPECT_EQ(TakeLabels().at(0).style.size, size) << width;
    }
}

// ---- Drawing

TEST_F(TextLayoutTest, TheTypewriterGoesByTheClock) {
    Frames frames;
    TextLayout layout = Laid(u"一二三四五<br>六七八九十");
    // No letter shows before the first frame.
    EXPECT_EQ(Drawn(layout), Lines{});
    frames.Next();
    layout.Frame();
    EXPECT_EQ(Drawn(layout), Lines{"0,0 一"});
    // Each Frame adds the length of the current frame, even if the clock has not moved. At 50 ms a
    // letter, two more calls make three letters.
    layout.Frame();
    layout.Frame();
    EXPECT_EQ(layout.StringWidth(), ToInt(3 * kanji));
    EXPECT_EQ(layout.GetNextHeight(), 12);
    // 300 ms bring six more, so nine letters show and the second line counts: 12 + 4 + 12 = 28.
    frames.Next(300);
    layout.Frame();
    EXPECT_EQ(Drawn(layout), (Lines{"0,0 一二三四五", "0,16 六七八九"}));
    EXPECT_EQ(layout.GetNextHeight(), 28);
    EXPECT_FALSE(layout.IsEnd());
    frames.Next(3'000'000);
    layout.Frame();
    EXPECT_TRUE(layout.IsEnd());
    EXPECT_EQ(layout.GetNextHeight(), 28) << "a text that is left standing stays scrolled";
    // Sets the clock back by an hour.
    host::Clock::SetUtcMillis(host::Clock::UtcMillis() - 3'600'000);
    layout.Frame();
    EXPECT_NE(Drawn(layout), Lines{}) << "or nothing is seen until the clock has caught up";

    English();
    layout.SetSpeed(1000);
    // Outside Japanese the speed is raised by half.
    EXPECT_EQ(layout.GetSpeed(), 1500);
    layout.Reset();
    layout.Flush();
    layout.Frame();
    EXPECT_TRUE(layout.IsEnd());
}

TEST_F(TextLayoutTest, LooksOfLetters) {
    TextLayout layout = Laid(u"<co=FF0000><st=1>赤</st></co><bo=FF>縁</bo><em>点</em><bl=2>滅");
    layout.Flush();
    g.SetColor(Graphics::GREEN);
    layout.Draw(g, 0, 0);
    const std::vector<DrawCall> labels = TakeLabels();
    // One label for the bold letter, nine for the bordered one, two for the letter with its dot,
    // and one for the blinking letter.
    ASSERT_EQ(labels.size(), 1u + 9 + 2 + 1);
    EXPECT_EQ(labels[0].style.color, Graphics::ArgbToColor(Graphics::RED));
    EXPECT_EQ(labels[0].style.style, host::FontStyle::Bold);
    EXPECT_EQ(labels[1].style.color, Graphics::ArgbToColor(Graphics::BLUE));
    // The dot is centred above the third letter, whose middle is at 2.5 letters.
    EXPECT_EQ(At(labels[11].at.x, labels[11].at.y, String(labels[11].text)),
              At(2.5f * kanji - WidthOf(u"・", 9) / 2, -5.5f, u"・"));
    EXPECT_EQ(g.GetColor(), Graphics::GREEN);

    std::string blinks;
    // Draws before it advances, so the first mark is for frame 0. A value of 2 shows the letter
    // for two frames and hides it for two, which leaves one label fewer.
    for (int32_t frame = 0; frame < 6; frame++, layout.Frame())
        blinks += Drawn(layout).size() == labels.size() ? '*' : '.';
    EXPECT_EQ(blinks, "**..**");
}

TEST_F(TextLayoutTest, WhatLiesOutsideOfTheBoxIsNotSeen) {
    TextLayout layout = Laid(u"一<br>二<br>三<br>四", 50, 12);
    layout.Flush();
    // Scrolled by 32, the place of the third line. The box is one line high, so the others are not
    // drawn at all.
    layout.Draw(g, 10, 20, 32);
    EXPECT_EQ(Labels(), Lines{"10,20 三"});
    EXPECT_EQ(clip, (host::Rect{10, 20, 50, 12}));

    layout.SetMultiLine(false);
    layout.SetSize(kanji, TextLayout::kUnbounded);
    layout.SetText(u"一二");
    layout.Flush();
    // With a single line the second letter is not moved down although the box is one letter wide;
    // the clip cuts it instead.
    EXPECT_EQ(Drawn(layout), Lines{"0,0 一二"});
    EXPECT_EQ(clip.height, 240) << "without a height only the sides cut";
}

TEST_F(TextLayoutTest, PictographsGrowWithTheLettersAndMove) {
    Veltolib::Load();
    const Ref<Seb> seb = Veltolib::Balloon();  // its first frames are 8 by 8
    TextLayout::AddPictograph(u"k", seb, 0, 1, 1, 2, 3, 100, false);
    EXPECT_EQ(Laid(u"<pic=k>").GetTextWidth(), 12);
    EXPECT_EQ(Laid(u"<si=24><pic=k,,,5>").GetTextWidth(), 32);
    // Only the picture shrinks, from 8 to 4. The 4 around it stay, so the width falls from 12 to
    // 8.
    TextLayout::GetPictograph(u"k")->Transform.SetScale(0.5f, 0.5f, 0, 0);
    EXPECT_EQ(Laid(u"<pic=k>").GetTextWidth(), 8);
    EXPECT_THROW(Laid(u"<pic=k,one>"), FormatException);

    // Adding the same key again replaces the picture together with its scale.
    TextLayout::AddPictograph(u"k", seb, 0, 1, 1, 2, 3, 100, false);
    TextLayout layout = Laid(u"<pic=k,∞,2>");
    layout.Flush();
    std::vector<float> parts;
    // Each frame is held for two draws, so after twice the length the last draw shows the first
    // frame again.
    for (int32_t draw = 0; draw < 2 * seb->Length() + 1; draw++) {
        layout.Draw(g, 10, 10);
        const DrawCall picture = drawing.Of(DrawCall::Kind::Texture).back();
        EXPECT_NEAR(picture.at.y, 12, 0.2);
        parts.push_back(picture.part.x);
    }
    EXPECT_TRUE(parts[0] == parts[1] && parts[1] != parts[2] && parts.back() == parts[0]);
}

// ---- Readings

TEST_F(TextLayoutTest, ReadingsLieOverTheirWords) {
    // One word and its reading per line; empty and broken lines are skipped. A slash divides the
    // reading among the letters.
    TextLayout::AddRuby(u"空港|くうこう\n\nbroken\n空|そら\n便名|びん/めい/です");
    const float one = 0.97f * kanji;
    // Four kana share two letters, so each has half a letter and is centred at a quarter, three
    // quarters and so on. If the word is broken over two lines, its reading is divided with it.
    EXPECT_EQ(Readings(Laid(u"空港")), (Lines{At(one / 4, 0, u"く"), At(one * 3 / 4, 0, u"う"),
                                              At(one * 5 / 4, 0, u"こ"), At(one * 7 / 4, 0, u"う")}));
    EXPECT_EQ(Readings(Laid(u"空港", kanji)), (Lines{At(one / 4, 0, u"く"), At(one * 3 / 4, 0, u"う"),
                                                     At(one / 4, 16, u"こ"), At(one * 3 / 4, 16, u"う")}));
    EXPECT_EQ(Readings(Laid(u"<ruby=ひ/と>一人</ruby>")),
              (Lines{At(one / 2, 0, u"ひ"), At(one * 3 / 2, 0, u"と")}));
    // Three kana are too many for one letter and lie 4 apart around its middle.
    EXPECT_EQ(Readings(Laid(u"<ruby=こころ>心")),
              (Lines{At(one / 2 - 4, 0, u"こ"), At(one / 2, 0, u"こ"), At(one / 2 + 4, 0, u"ろ")}));
    // Nothing is written where the parts do not match the number of letters, or where no letter
    // follows.
    EXPECT_EQ(Readings(Laid(u"便名<ruby=あ/い/う>一二</ruby>三<ruby=え>")), Lines{});
    EXPECT_EQ(Readings(Laid(u"<ruby=あいう>一<btn=0>二<br>三四", kanji)).size(), 3u);
    English();
    EXPECT_EQ(Readings(Laid(u"空港<ruby=ひ>一")), Lines{});
}

TEST_F(TextLayoutTest, ReadingsAppearWithTheirLetters) {
    Frames frames;
    frames.Next();
    // After one frame only the first letter is out, so the second reading has to wait with its
    // letter.
    TextLayout layout = Laid(u"<ruby=ひ/と>一人");
    layout.Frame();
    layout.Draw(g, 0, 20);
    const std::vector<DrawCall> labels = TakeLabels();
    ASSERT_EQ(labels.size(), 2u);
    EXPECT_EQ(labels[1].text, u"ひ");
    EXPECT_EQ(labels[1].style.size, 4);
    EXPECT_EQ(labels[1].at.y, 16.25f);
}

// ---- In one call

TEST_F(TextLayoutTest, TheCacheKeepsWhatTwoFramesUse) {
    Frames frames;
    const auto draw = [&](int32_t number) { g.DrawString2(String::Of(number), 0, 0); };
    // The second draw of a number finds the first one's entry, so 42 draws leave 21.
    for (int32_t number = 0; number < 21; number++) {
        draw(number);
        draw(number);
    }
    EXPECT_EQ(TextLayout::GetCacheSize(), 21);
    frames.Next();
    draw(0);
    draw(21);
    EXPECT_EQ(TextLayout::GetCacheSize(), 22);
    frames.Next();
    frames.Next();
    // The old texts went unused for a whole frame and are dropped, which leaves just the 22 new
    // ones.
    for (int32_t number = 100; number < 122; number++)
        draw(number);
    EXPECT_EQ(TextLayout::GetCacheSize(), 22);
    g.SetColor(Graphics::RED);
    draw(100);
    // The same text in another colour is an entry of its own.
    EXPECT_EQ(TextLayout::GetCacheSize(), 23);
}

TEST_F(TextLayoutTest, OneCallTakesTheSizeOfFormatOrLanguage) {
    const TextFormat format(u"14,+2.5");
    const auto draw = [&](const TextFormat* lf) {
        TextLayout::Draw(lf, g, u"A", 10, 10, Graphics::BLACK, 0);
        const DrawCall label = TakeLabels().at(0);
        return At(label.at.x, label.at.y, String::Of(label.style.size));
    };
    // Japanese ignores both size and offset of the format. In English the 14 holds, and 12.5 is
    // cut to 12.
    EXPECT_EQ(draw(&format), "10,10 12");
    English();
    EXPECT_EQ(draw(&format), "12,10 14");
    // Without a format 12 is reduced to 10 and the text sits half the difference lower.
    EXPECT_EQ(draw(nullptr), "10,11 10");
    g.DrawTextBold(&format, u"A", 0, 0, 100, Graphics::WHITE, Graphics::ANCHOR_DEFAULT);
    EXPECT_EQ(TakeLabels().back().style.size, 14);

    const type::RectF place = TextLayout::Draw(g, u"Gate", 5, 5, 100, 12, Graphics::BLACK, 0, kRight);
    EXPECT_NEAR(place.Width, WidthOf(u"Gate", 10), 0.001);
    // The place is relative to the box: its right edge is 100, not 5 + 100.
    EXPECT_NEAR(place.Right(), 100, 0.001);
}

TEST_F(TextLayoutTest, ATextIsTranslatedOnceAndWrappedAsItsTranslation) {
    English();
    // Keeps the former setting and restores it when the test ends, even after a failed assertion.
    const Finally restore([before = Language::TranslateEnable()] {
        Language::ClearTextTable();
        Language::SetTranslateEnable(before);
    });
    Language::SetTranslateEnable(true);
    // The entry for "gate" shows whether a result is looked up again: if it were, "twice" would
    // appear.
    Language::SetTextTable({{u"搭乗口へ", u"To <bo=FF>gate</bo>"},
                            {u"gate", u"twice"},
                            {u"出口", u"gate"},
                            {u"一<ff>二", u"1<ff>2"}});
    // Wrapped by the width of the translation, so "gate" moves to the second line.
    TextLayout layout = Laid(u"搭乗口へ", WidthOf(u"To gat"));
    layout.Flush();
    EXPECT_EQ(Drawn(layout).back(), "0,16 gate");
    EXPECT_EQ(Blocks(Laid(u"一<ff>二", 50, 44)), (Lines{"0,0 1", "0,48 2"}));
    g.DrawStringBold(u"出口", 0, 0, Graphics::WHITE);
    EXPECT_EQ(Labels().back(), "0,1 gate");
    g.DrawString(u"出口", 0, 0);
    EXPECT_EQ(Labels(), Lines{"0,1 gate"}) << "plain texts are still translated";
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
