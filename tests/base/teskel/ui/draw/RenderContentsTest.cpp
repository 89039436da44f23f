/*
 * Draws a sprite frame together with a callback that paints in its area, then checks the areas the
 * callback was given. The callback collects them and throws at its third call, which shows whether
 * Draw puts the state of Graphics back when it is left by an exception.
 */
#include "base/teskel/ui/draw/RenderContents.h"

#include <gmock/gmock.h>

#include "base/teskel/ui/app/IApplication.h"
#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/SebWriter.h"
#include "host/recording/RecordingDrawing.h"

namespace tarnwick::velto::teskel::ui {
namespace {

Ref<Seb> MakeSeb() {
    SebWriter writer(1);
    writer.BeginLayer();
    writer.Add({.FrameNo = 0, .TexId = Sprite::TEXID_FRECT, .X = -5, .Y = 4, .W = 30, .H = 20});
    const Ref<Seb> seb = New<Seb>(writer.ToByteArray());
    seb->SetName(u"button.seb");
    return seb;
}

TEST(RenderContentsTest, AFrameBelowWhatCodeDraws) {
    IApplication::SetUiThread();
    const host::RecordingDrawing drawing;
    Graphics g;
    std::vector<type::RectF> areas;
    const auto draw = [&](Graphics& context, const type::RectF& area) {
        EXPECT_EQ(context.GetBlendMode(), Graphics::BLEND_LIGHT);
        areas.push_back(area);
        if (areas.size() == 3) throw IOException(u"no picture");
    };
    const RenderContents face(MakeSeb(), 0, draw, Graphics::BLEND_LIGHT, Graphics::RED);
    EXPECT_EQ(face.Rectangle, type::Rect(-5, 4, 30, 20));
    EXPECT_EQ(face.ToString(), u"button.seb");
    face.Draw(g, 100, 50);
    g.PushMatrix(Matrix::Scale(2, 2, 0, 0));
    face.Draw(g, 100, 50);  // the matrix places it
    EXPECT_THROW(face.Draw(g, 100, 50), IOException);
    // Without a matrix the frame's corner is added to the position: 100 - 5 = 95 and 50 + 4 = 54.
    // With one, the area stays relative to the frame's origin.
    EXPECT_THAT(areas, testing::ElementsAre(type::RectF(95, 54, 30, 20), type::RectF(-5, 4, 30, 20),
                                            type::RectF(-5, 4, 30, 20)));
    // The last Draw ended in an exception, so this holds only if it undoes its changes on that way
    // out too.
    EXPECT_EQ(g.GetBlendMode(), Graphics::BLEND_NONE);
    EXPECT_FALSE(g.CheckLocalCoordinate());

    // Made from the Seb alone: there is no callback to run, and the blend mode falls back to
    // BLEND_NONE.
    const RenderContents plain = MakeSeb();
    plain.Draw(g, 0, 0);
    EXPECT_EQ(plain.BlendMode, Graphics::BLEND_NONE);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
