/*
 * Covers the reading of tags: their colours, what counts as a tag at all, and the functions that
 * rewrite marked text before it is laid out. These differ in what they recognise, so a tag that
 * one removes may be kept or shown by another.
 */
#include "base/teskel/ui/text/Markup.h"

#include "tests/base/teskel/ui/text/TextFixture.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using MarkupTest = TextTest;

TEST_F(MarkupTest, Colours) {
    // Hex digits fill up from the right and missing decimal parts are 0. Alpha is ignored, and
    // what is no colour gives opaque black.
    for (const auto& [tag, rgb] : {std::pair<String, uint32_t>{u"<co=80FF>", 0x0080FF},
                                   {u"<co=0, 128,255>", 0x0080FF},
                                   {u"<bo=255,1>", 0xFF0100},
                                   {u"<co=00FF0000>", 0xFF0000},
                                   {u"<co=red>", 0},
                                   {u"<co=>", 0}})
        EXPECT_EQ(Tag::At(tag, 0).value().Color(), OpaqueColor(rgb)) << tag.ToUtf8();
}

TEST_F(MarkupTest, WhatIsNoTagIsText) {
    const String far = String(std::u16string(40, u'x'));
    // Upper case, a closing tag with a value, or a tag that is too long stays text. A kr tag picks
    // the Korean particle by the letter before it: 집 ends in a consonant and takes 은, 나 takes 는.
    // An unknown number writes nothing.
    const std::pair<String, String> cases[] = {
        {u"a<co=FF>b</co>c", u"abc"},
        {u"<CO=FF>a", u"<CO=FF>a"},
        {u"a</co=1>", u"a</co=1>"},
        {u"a<BR>b", u"a<BR>b"},
        {u"1<2", u"1<2"},
        {u"<<em>a", u"<a"},
        {u"a<" + far + u">", u"a" + far + u">"},
        {u"집<kr=0>나<kr=0>", u"집은나는"},
        {u"3<kr=1>2<kr=1>", u"3이2가"},
        {u"A<kr=2>B<kr=7>", u"A을B"},
        {u"<kr=3>", u"으로"},
    };
    for (const auto& [text, shown] : cases) {
        TextLayout layout;
        layout.SetText(text);
        String all = u"";
        for (const TextBlock& block : layout.GetBlocks())
            all = all + block.text_;
        EXPECT_EQ(all.ToUtf8(), shown.ToUtf8());
    }
}

TEST_F(MarkupTest, PageBreaksGetALineOfTheirOwn) {
    // Breaks at either end go, neighbours merge, and upper case counts here. An existing <BR> or
    // newline serves as the line break.
    EXPECT_EQ(Markup::NormalizePageBreaks(u"<ff>A<FF><ff>B<ff>"), u"A<br><ff><br>B");
    EXPECT_EQ(Markup::NormalizePageBreaks(u"A<BR><ff>\nB"), u"A<BR><ff>\nB");
}

TEST_F(MarkupTest, RemovingTags) {
    const String text = u"<po=c><co=1,2,3>a</co><br><pic=k,∞>b<pic=k,-1><em><co=>";
    // Keeps em, a colour tag without a value and a picture that repeats forever.
    EXPECT_EQ(TextLayout::RemoveTag(text), u"a<pic=k,∞>b<em><co=>");
    EXPECT_EQ(TextLayout::RemoveColorTag(text), u"<po=c>a<br><pic=k,∞>b<pic=k,-1><em><co=>");
    EXPECT_EQ(TextLayout::RemovePositionTag(u"<<po=rb>a</po>"), u"<a");
    EXPECT_TRUE(TextLayout::RemoveTag(nullptr).IsNull());
}

TEST_F(MarkupTest, WordsAreReplacedInTheirOrder) {
    TextLayout::SetReplaceWord(u"<coin>", u"old");
    TextLayout::SetReplaceWord(u"G", u"gold");
    // Setting a word again keeps its first place in the order, so <coin> becomes G and only then
    // gold. Were it moved to the end, the G would remain.
    TextLayout::SetReplaceWord(u"<coin>", u"G");
    EXPECT_EQ(TextLayout::Replace(u"<0><coin>", u"5"), u"5gold");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
