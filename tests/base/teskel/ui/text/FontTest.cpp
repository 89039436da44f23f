/*
 * Checks how font sizes come about and how wide texts turn out, from bare fonts up to captions and
 * format strings. Widths are compared with WidthOf, which measures at the size it is given, so a
 * test names the size it expects in the end. Scale and language are static and act on later steps,
 * so their order within a test matters. The fixture puts both back, but FONT_CANCEL is reset by
 * its own test.
 */
#include "base/teskel/ui/text/Font.h"

#include "base/teskel/native/VeltoPlugin.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/TextContents.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/ui/text/TextFixture.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using FontTest = TextTest;

Font Sized(int32_t size, bool preset = true) {
    Font font;
    font.SetSize(size, preset);
    return font;
}

TEST_F(FontTest, SizesFollowPresetsAndThePacksScale) {
    EXPECT_EQ(Sized(Font::SIZE_MEDIUM).GetHeight(), 24);
    EXPECT_EQ(Sized(1, false).GetHeight(), 1);
    // A font takes the scale when its size is set: this one stays at 30 under a scale of 90 until
    // UpdateFontScale makes it 27.
    Font early = Sized(Font::SIZE_LARGE);
    Font::SetScale(90);
    EXPECT_EQ(Sized(Font::SIZE_LARGE).GetHeight(), 27);
    EXPECT_EQ(early.GetHeight(), 30);
    early.UpdateFontScale();
    EXPECT_EQ(early.GetHeight(), 27);

    Font::SetScale(150);
    Font large = Sized(12);
    large.Shrink();
    EXPECT_EQ(large.GetHeight(), 16);
}

TEST_F(FontTest, OtherLanguagesAreWrittenSmaller) {
    EXPECT_FALSE(Sized(12).IsNeedLocalizeScale());
    English();
    // A size of 5 is not reduced any further. The pairs below fit five sixths, rounded: 7 gives
    // 5.83 and so 6.
    EXPECT_FALSE(Sized(5).IsNeedLocalizeScale());
    for (const auto& [size, smaller] : {std::pair{24, 20}, {12, 10}, {7, 6}, {6, 5}})
        EXPECT_FLOAT_EQ(Sized(size).StringWidthF(u"Gate"), WidthOf(u"Gate", smaller)) << size;
}

TEST_F(FontTest, MeasuresATextAsItWillBeDrawn) {
    const TextFormat large(u"24");
    Font font;
    // In Japanese the size in the format is ignored and the usual 12 holds; in English the 24
    // counts, and is not reduced for the language.
    EXPECT_FLOAT_EQ(font.StringWidthF(&large, u"Passengers"), WidthOf(u"Passengers", 12));
    // A space is as wide as a full stop.
    EXPECT_EQ(font.StringWidthF(u"a b"), font.StringWidthF(u"a.b"));
    English();
    EXPECT_FLOAT_EQ(font.StringWidthF(&large, u"Passengers"), WidthOf(u"Passengers", 24));

    const String marked = u"<co=FF0000>Pass</co>engers";
    // Unless automatic layout is on, the tags are measured as letters too.
    EXPECT_GT(font.StringWidthF(marked), 2 * font.StringWidthF(u"Passengers"));
    Graphics::PushAutoTextLayout(true);
    EXPECT_NEAR(font.StringWidthF(marked), WidthOf(u"Passengers", 10), 0.001);
    EXPECT_NEAR(font.StringWidthF(&large, marked), WidthOf(u"Passengers", 24), 0.001);
    Graphics::PopAutoTextLayout();

    EXPECT_EQ(font.StringWidth2(String()), 0);
    font.Dispose();
    EXPECT_EQ(font.StringWidth(u"Gate"), 0);
}

TEST_F(FontTest, ALanguageMayBringItsOwnLetters) {
    // Must be read before SetFolder, after which assets come from the temporary folder.
    const host::Bytes letters = host::Assets::Read("Fonts/default.ttf").value();
    const TemporaryFolder assets;
    for (const char* name : {"/Fonts/default.ttf", "/Fonts/default-en.ttf"})
        host::Files::Write(assets.Path() + name, letters);
    Font::GetFont();
    host::Assets::SetFolder(assets.Path());
    const auto drawn = [&] {
        g.DrawString(u"A", 0, 0);
        const auto font = TakeLabels().at(0).style.font;
        return font ? font->Name() : "usual";
    };
    English();
    EXPECT_EQ(drawn(), "Fonts/default-en");
    Font::FONT_CANCEL = true;
    EXPECT_EQ(drawn(), "usual");
    Font::FONT_CANCEL = false;
    // The folder has no letters made for Japanese, so the general ones are taken.
    Config::LANGUAGE = util::Language::JAPANESE;
    EXPECT_EQ(drawn(), "Fonts/default");
}

TEST_F(FontTest, ATextThatNeverFitsIsMeasuredAtSizeFour) {
    // The result exceeds the 5 asked for and is cut to a whole number.
    EXPECT_EQ(g.TextWidth(u"Passengers, passengers", 5), std::trunc(WidthOf(u"Passengers, passengers", 4)));
}

TEST_F(FontTest, TheDevicePaintsTextsAsPictures) {
    using native::VeltoPlugin;
    const Ref<Image> plain = VeltoPlugin::MakeFontTexture(u"T", Graphics::RED, 40);
    // Counts red pixels in ten rows from y. The bar of the T lies at the top, so the upper rows
    // must hold more than those across the stem.
    const auto ink = [&](int32_t y) {
        return std::ranges::count(plain->GetARGBPixels(0, y, plain->GetWidth(), 10), Graphics::RED);
    };
    EXPECT_GT(ink(5), ink(25)) << "upside down";
    EXPECT_NEAR(VeltoPlugin::GetFontTextureSize(u"T", 40).Width, static_cast<float>(plain->GetWidth()), 1);
    // The border of 3 is added above and below: 40 + 2 * 3.
    EXPECT_EQ(VeltoPlugin::MakeFontTextureBold(u"T", Graphics::RED, 40, 3, 0)->GetHeight(), 46);
    EXPECT_EQ(VeltoPlugin::MakeFontTexture(u"", Graphics::RED, 40), nullptr);
}

TEST_F(FontTest, CaptionsKeepTheirLooksAndShrinkToFit) {
    TextContents caption = u"国際線ターミナル";
    caption.SetColor(Graphics::RED);
    EXPECT_TRUE(caption.IsSizeDefault && caption.IsStyleDefault && !caption.IsColorDefault);
    // Just wide enough for size 9. The text then sits (12 - 9) / 2 = 1.5 lower, at 11.5, and is
    // drawn last, over its three shadow copies.
    caption.WidthMax = ToInt(WidthOf(caption.Text, 9)) + 1;
    caption.SetStyle(TextContents::Styles::Shadow);
    caption.Draw(g, 10, 10, Graphics::ANCHOR_DEFAULT);
    EXPECT_EQ(Labels(), (Lines{At(11, 11.5f, caption.Text), At(11, 12.5f, caption.Text),
                               At(10, 12.5f, caption.Text), At(10, 11.5f, caption.Text)}));

    // The context's size is a preset, below which lie no further ones.
    TextContents tiny(g, caption.Text, TextContents::Styles::Bold);
    tiny.WidthMax = 1;
    tiny.Draw(g, 10, 10, Graphics::ANCHOR_DEFAULT);
    const std::vector<DrawCall> labels = TakeLabels();
    EXPECT_EQ(labels.size(), 9u);
    EXPECT_EQ(labels.back().style.size, 1);
}

TEST_F(FontTest, FormatsMoveAndAnchorTexts) {
    const TextFormat format(u"12, +2.55, /2, 33");
    EXPECT_EQ(format.GetFont(), 12);
    // Of the 2.55 only 2.5 counts, while /2 divides the position instead of moving it.
    EXPECT_EQ(format.GetX(10), 12.5f);
    EXPECT_EQ(format.GetY(10), 5);
    // Empty fields are skipped. The 16 within 17 stays, and the 1 gives way to the 2.
    EXPECT_EQ(TextFormat(u",,,2").GetAnchor(17), 18);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
