// Texts on a recording device: which labels are drawn where.
#include <gmock/gmock.h>

#include <cmath>

#include "base/common/cfg/Config.h"
#include "base/teskel/graphics/Material.h"
#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/image/Image.h"
#include "base/teskel/ui/text/Font.h"
#include "base/teskel/ui/text/TextFormat.h"
#include "host/drawing/Screen.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using common::cfg::Config;
using host::DrawCall;
using testing::ElementsAre;

// Members are built in the order of their declaration and before the constructor's body runs, so
// the recording device exists before g and outlives it. What a test draws through g ends up in
// drawing, where the helpers read it.
class GraphicsTextTest : public testing::Test {
protected:
    GraphicsTextTest() {
        IApplication::SetUiThread();
        host::Screen::SetSize(200, 100);
        // With LANGUAGE at 0, formats and reduced fonts have no effect; tests that need them set
        // it to 1 themselves.
        Config::LANGUAGE = 0;
        g.SetClipEnable(false);
        g.PushFont(20);
    }
    // These settings are static and would reach the next test. The body runs before the members
    // go, so the device and g still exist while textures and materials are cleared.
    ~GraphicsTextTest() override {
        Config::LANGUAGE = -1;
        Graphics::SetOutlineQuality(0);
        Graphics::SetOutlineWidth(1);
        Graphics::ClearFontTextures();
        graphics::MaterialManager::Clear();
    }

    // Rounded to halves.
    static std::string Place(float x, float y, const std::string& text) {
        char place[40];
        // %g leaves out needless zeros, so 100.2 becomes "100" and 97.4 becomes "97.5".
        std::snprintf(place, sizeof place, "%g,%g ", std::round(x * 2) / 2, std::round(y * 2) / 2);
        return place + text;
    }
    std::vector<DrawCall> TakeLabels() {
        // Copied out first, because Take empties the recording. A later check then sees nothing of
        // what was drawn before it.
        std::vector<DrawCall> labels = drawing.Of(DrawCall::Kind::Label);
        drawing.Take();
        return labels;
    }
    std::vector<std::string> Labels() {
        std::vector<std::string> labels;
        for (const DrawCall& call : TakeLabels())
            labels.push_back(Place(call.at.x, call.at.y, String(call.text).ToUtf8()));
        return labels;
    }

    host::RecordingDrawing drawing;
    Graphics g;
};

TEST_F(GraphicsTextTest, PlacesTextsByTheirAnchor) {
    const float width = g.StringWidthF(u"AB");
    EXPECT_GT(width, 15);
    g.DrawString(u"AB", 100, 50);
    g.DrawString(u"AB", 100, 50, Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
    g.DrawString(u"AB", 100, 50, Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    g.DrawString(nullptr, String(), 1, 2);
    g.DrawString(-7, 1, 2);
    // The font is 20 high, so the bottom anchor lifts y from 50 to 30 and the middle one to 40,
    // while x goes back by the whole or half of the measured width. A null string is drawn as the
    // word null.
    EXPECT_THAT(Labels(), ElementsAre("100,50 AB", Place(100 - width, 30, "AB"),
                                      Place(100 - width / 2, 40, "AB"), "1,2 null", "1,2 -7"));
}

TEST_F(GraphicsTextTest, ScalesTheLettersWithTheTarget) {
    // 200 is a percentage: it doubles the font of 20 as well as the position 10. The 128 of the
    // render mode arrives as the label's alpha, 128 / 255.
    g.Scale(200);
    g.SetRenderMode(Graphics::OP_ADD, 128, 127);
    g.DrawString(u"A", 10, 10, Graphics::ANCHOR_DEFAULT, Graphics::RED);
    const DrawCall label = TakeLabels().at(0);
    EXPECT_EQ(label.style.size, 40);
    EXPECT_EQ(label.at, (host::Rect{20, 20, 1, 80}));
    EXPECT_EQ(label.style.color, (host::Color{1, 0, 0, 128 / 255.0f}));
}

TEST_F(GraphicsTextTest, DrawsOutlinesAndShadowsBehindTheText) {
    Graphics::SetOutlineWidth(2);
    g.DrawStringBold(u"A", 10, 10, Graphics::BLACK);
    // Eight copies lie 2 away from (10, 10), row by row. The text itself has to come last, or the
    // outline would cover it.
    EXPECT_THAT(Labels(), ElementsAre("8,8 A", "10,8 A", "12,8 A", "8,10 A", "12,10 A", "8,12 A", "10,12 A",
                                      "12,12 A", "10,10 A"));
    // The width is still 2 from above. At this quality the shadow takes offsets of 1 and 2 to the
    // right and below, and again the text is last.
    Graphics::SetOutlineQuality(1);
    g.DrawStringShadow(u"A", 10, 10, Graphics::BLACK);
    EXPECT_THAT(Labels(),
                ElementsAre("11,10 A", "10,11 A", "11,11 A", "12,10 A", "10,12 A", "12,12 A", "10,10 A"));
    Graphics::SetOutlineQuality(2);
    g.DrawTextBold(u"A", 10, 10, 100, Graphics::BLACK, Graphics::ANCHOR_LEFT);
    // 25 is 5 by 5, which fits one label for each offset from -2 to 2 in both directions, with the
    // text itself at offset 0.
    EXPECT_EQ(Labels().size(), 25U);
}

TEST_F(GraphicsTextTest, LabelsOfABracketComeLast) {
    g.BeginGLRender(false);
    g.DrawString(u"A", 10, 10);
    g.FillRect(0, 0, 50, 50);
    // TakeLabels empties the whole recording, so the mesh found further down was not issued before
    // EndGLRender.
    EXPECT_TRUE(TakeLabels().empty());
    g.EndGLRender();
    // The mesh comes first although the rectangle was filled after the text. Calls has to be read
    // before TakeLabels clears it.
    EXPECT_EQ(drawing.Calls().front().kind, DrawCall::Kind::Mesh);
    EXPECT_EQ(TakeLabels().size(), 1U);
}

TEST_F(GraphicsTextTest, FormatsActInOtherLanguages) {
    const TextFormat format(u"10, +5, 7, 4");
    g.DrawString(&format, u"A", 100, 50);
    EXPECT_THAT(Labels(), ElementsAre("100,50 A"));
    Config::LANGUAGE = 1;
    // Now the 10 replaces the font's size and the 7 replaces y outright, while +5 is counted from
    // the given x of 100. The font pushed in the constructor must be back at 20 afterwards.
    g.DrawString(&format, u"A", 100, 50);
    const DrawCall label = TakeLabels().at(0);
    EXPECT_EQ(label.style.size, 10);
    EXPECT_LT(label.at.x, 105);
    EXPECT_GT(label.at.x, 95);
    EXPECT_EQ(label.at.y, 7);
    EXPECT_EQ(g.GetFont().GetHeight(), 20);

    // Even without a format y moves from 50 to 52 in this language, because the smaller letters
    // are centred in a height of 20.
    g.DrawString(u"A", 100, 50);
    g.DrawText(u"A", 100, 50, 50, Graphics::ANCHOR_LEFT);
    EXPECT_THAT(Labels(), ElementsAre("100,52 A", "100,52 A")) << "smaller letters, in the middle of 20";
}

TEST_F(GraphicsTextTest, ShrinksTextsToTheirBox) {
    const float whole = g.StringWidthF(u"ABCDEF");
    EXPECT_EQ(g.TextWidth(u"ABCDEF", whole + 1), whole);
    EXPECT_LE(g.TextWidth(u"ABCDEF", whole / 2), whole / 2);
    // The width is handed over as a negative number. The text is made smaller until it fits whole
    // / 2, and the result is the width it really takes.
    const float used = g.DrawText(u"ABCDEF", 100, 50, -whole / 2, Graphics::ANCHOR_RIGHT);
    const DrawCall label = TakeLabels().at(0);
    EXPECT_LE(used, whole / 2);
    EXPECT_LT(label.style.size, 20);
    EXPECT_NEAR(label.at.x, 100 - used, 0.6) << "it ends where the box does";

    const String texts[] = {u"ABCDEF", u"A"};
    // -1 says that nothing has to shrink, here because the box is wider than the longer text.
    EXPECT_EQ(g.GetFontSize(ToInt(whole) + 1, texts), -1);
    EXPECT_EQ(g.BeginReduceFont(10, texts), 0) << "Japanese texts fit";
    Config::LANGUAGE = 1;
    // A box of 1 is far too narrow, so the search ends at its lower limit: 20 - 15 leaves a size
    // of 5.
    EXPECT_EQ(g.BeginReduceFont(1, texts), 15) << "5 is small enough";
    g.EndReduceFont();
    EXPECT_EQ(g.GetFont().GetHeight(), 20);
}

TEST_F(GraphicsTextTest, TextsInPicturesStayTexts) {
    const Ref<Image> image = Image::CreateImage(64, 64);
    Graphics picture(image);
    // Drops what making the picture may have recorded, so that the next Take shows the effect of
    // DrawString alone.
    drawing.Take();
    picture.DrawString(u"A", 10, 10, Graphics::ANCHOR_CENTER, Graphics::RED);
    EXPECT_TRUE(drawing.Take().empty());
    ASSERT_EQ(image->textRenderTasks_.size(), 1U);
    EXPECT_EQ(image->textRenderTasks_[0].x, 10) << "the anchor acts when it is drawn";

    // Drawing 64 by 64 as 128 by 128 doubles everything: x 10 becomes 100 + 20 = 120, and centring
    // moves the label to the left of that. The recorded x counts from the clip's edge, hence the
    // sum below.
    g.DrawScaledImage(image, 100, 0, 128, 128, 0, 0, 64, 64);
    const DrawCall label = TakeLabels().at(0);
    EXPECT_EQ(label.style.size, 24) << "of 12, twice as large";
    EXPECT_LT(label.at.x + static_cast<float>(g.GetClip().X), 120);
    EXPECT_EQ(label.style.color.r, 1);
}

// Both need a grey copy, the text's while that of the picture is in use.
TEST_F(GraphicsTextTest, PicturesWithTextsCanBeGrey) {
    const Ref<Image> image = Image::CreateImage(64, 64);
    Graphics(image).DrawString(u"A", 10, 10);
    g.PushFontTexture(true);
    g.SetBlendMode(Graphics::BLEND_GRAYSCALE, 0);
    drawing.Take();
    g.DrawImage(image, 0, 0);
    // One texture is the picture and one its text, which PushFontTexture turned from a label into
    // a texture.
    EXPECT_EQ(drawing.Of(DrawCall::Kind::Texture).size(), 2U);
    // Even when a grey copy is drawn, the image itself has to be marked as used in this frame.
    EXPECT_EQ(image->checkCount_, Config::checkCount_);
}

TEST_F(GraphicsTextTest, TextsCanBePictures) {
    g.PushFontTexture(true);
    g.SetColor(Graphics::GetColorOfRGB(255, 0, 0, 127));
    g.DrawString(u"A", 10, 10);
    g.SetColor(Graphics::RED);
    g.DrawString(u"A", 10, 10);
    g.PopFontTexture();
    const std::vector<DrawCall> calls = drawing.Take();
    ASSERT_GE(calls.size(), 2U);
    EXPECT_EQ(calls.back().kind, DrawCall::Kind::Texture);
    // The two texts differ in colour and alpha but share a texture, so the colour must be applied
    // when drawing and not painted in.
    EXPECT_EQ(calls.back().material.texture, calls.front().material.texture) << "painted once";

    g.PushFontTexture(true);
    g.PushRenderMode(Graphics::OP_ADD, 255, 255);
    g.DrawString(u"A", 10, 10);
    EXPECT_EQ(drawing.Take().back().material.state.blend, host::DrawState::Blend::Add);
    g.PopRenderMode();
    g.PopFontTexture();
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
