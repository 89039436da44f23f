/*
 * Draws balloons onto a recorded screen of 240 by 240 and compares the images, labels and clip
 * that come out. A test sets up a balloon, draws it, and reads the frame back through Images and
 * the letters through the text fixture. Border, template and image expansion are static, so the
 * fixture sets and resets them around each test.
 */
#include "base/teskel/ui/text/Balloon.h"

#include "base/teskel/graphics/Offscreen.h"
#include "tests/base/teskel/ui/text/TextFixture.h"

namespace tarnwick::velto::teskel::ui {
namespace {

using graphics::Offscreen;
using graphics::RectangleF;

// The library's balloon has corners of 8 by 8 and a tail of 10 by 6. With its text, 41 wide, the box lies
// from (72, 82) to (126, 98) when it points at (100, 100).
class BalloonTest : public TextTest {
protected:
    BalloonTest() {
        R::Library::Veltolib::Load();
        Graphics::SetImageExpand(0);
    }
    // These settings outlive a balloon: a border or template left behind would change the balloons
    // of the next test. NAN sets no limit on that side.
    ~BalloonTest() override {
        Balloon::SetBorder(NAN, NAN, NAN, NAN);
        Balloon::ClearTemplate();
        Graphics::SetImageExpand(Graphics::DefaultImageExpand);
    }

    // Without its shadow a balloon writes its text once instead of three times, so tests can count
    // on a single label.
    Balloon Plain() const {
        Balloon balloon(text, Balloon::Blue);
        balloon.SetShadow(false, 0);
        return balloon;
    }
    // Around each image that was drawn since the last call, in whole pixels from the top.
    std::vector<graphics::Rectangle> Images() const {
        // Leaves the recording in place, so two calls in a row see the same images; TakeLabels or
        // drawing.Take empties it.
        std::vector<graphics::Rectangle> images;
        for (const DrawCall& call : drawing.Of(DrawCall::Kind::Quads)) {
            const auto& v = call.vertices;
            // Vertices 0 and 2 are opposite corners with y running upwards, so on a screen 240
            // high a y of 158 becomes 82.
            if (call.material.texture)
                images.push_back({Round(v[0].x), Round(240 - v[0].y), Round(v[2].x), Round(240 - v[2].y)});
        }
        return images;
    }
    static int32_t Round(float value) { return static_cast<int32_t>(std::lround(value)); }

    const String text = u"................";
};

TEST_F(BalloonTest, FramesItsText) {
    Balloon balloon(text, Balloon::Blue);
    balloon.Draw(g, 100, 100);
    EXPECT_THAT(Images(), testing::IsSupersetOf<graphics::Rectangle>(
                              {{72, 82, 80, 90}, {118, 90, 126, 98}, {95, 94, 105, 100}}));
    EXPECT_EQ(Labels(), (Lines{At(78.5f, 86.5f, text), At(78.5f, 86.25f, text), At(78.5f, 86, text)}));
    EXPECT_EQ(balloon.Frame(), 1);

    // Limits of 95 on the left and 90 at the top push the box down to a bottom of 106. The tail
    // would then hang at 102 to 108, below the corner that spans 95 to 103, so it is left out.
    Balloon::SetBorder(95, NAN, 90, NAN);
    balloon.Draw(g, 100, 100);
    EXPECT_THAT(Images(), testing::Contains(graphics::Rectangle{95, 90, 103, 98}));
    EXPECT_THAT(Images(), testing::Not(testing::Contains(graphics::Rectangle{95, 102, 105, 108})))
        << "a tail would hang from the corner";
}

TEST_F(BalloonTest, MakesRoomAndShrinks) {
    Balloon balloon(u"", Balloon::Blue);
    balloon.SetFontSize(12);
    std::vector<RectangleF> rooms;
    // Places are relative to the point. With no text between them, 20 on the left and 10 on the
    // right meet at 4. The height of 14 is the font's 12 plus 2 on top, so the text starts at -19
    // + 2 = -17.
    balloon.SetSpace(20, 10, 2, 0, [&](Graphics&, float y, const RectangleF& left, const RectangleF& right) {
        EXPECT_EQ(y, -17);
        rooms = {left, right};
    });
    balloon.Draw(g, 100, 100);
    EXPECT_THAT(rooms, testing::ElementsAre(RectangleF(-16, -19, 4, -5), RectangleF(4, -19, 14, -5)));

    // No size fits a width of 1, and shrinking stops at 5.
    for (const auto& [width, size] : {std::pair{ToInt(WidthOf(text, 7)), 7}, {1, 5}}) {
        Balloon narrow = Plain();
        narrow.SetWidthMax(width);
        narrow.Draw(g, 100, 100);
        EXPECT_EQ(TakeLabels().back().style.size, size);
    }
}

TEST_F(BalloonTest, LeavesMasksFree) {
    // A mask across the whole box leaves the part beyond it. One that merely shares rows with the
    // box, as at (150, 80), still ends the clip at its edge, while (150, 150) shares neither rows
    // nor columns and cuts nothing.
    const struct {
        type::Rect mask;
        std::optional<host::Rect> clip;  // none: hidden
    } cases[] = {
        {{0, 0, 240, 88}, host::Rect{0, 88, 240, 152}},
        {{0, 92, 240, 50}, host::Rect{0, 0, 240, 92}},
        {{110, 0, 100, 240}, host::Rect{0, 0, 110, 240}},
        {{0, 0, 90, 240}, host::Rect{90, 0, 150, 240}},
        {{150, 80, 10, 10}, host::Rect{0, 0, 150, 240}},
        {{150, 150, 10, 10}, host::Rect{0, 0, 240, 240}},
        {{90, 85, 5, 5}, {}},
        {{0, 0, 240, 240}, {}},
    };
    for (const auto& c : cases) {
        Balloon balloon = Plain();
        balloon.AddMask(c.mask.X, c.mask.Y, c.mask.Width, c.mask.Height);
        balloon.Draw(g, 100, 100);
        // Labels must run before clip is read, since it is what sets it.
        EXPECT_EQ(Labels().empty() ? std::nullopt : std::optional(clip), c.clip)
            << c.mask.ToString().ToUtf8();
    }
}

TEST_F(BalloonTest, UsualOnesAreCutFromTheTemplate) {
    Balloon::MakeTemplate();
    ASSERT_TRUE(Balloon::HasTemplate());
    for (const auto& [space, top, whole] : {std::tuple{4, 0, true},
                                            {6, 0, false},
                                            {19, 0, true},
                                            {94, 0, true},
                                            {96, 0, false},
                                            {4, 1, false}}) {
        // Empties the recording, as the count below must hold this balloon's images alone.
        drawing.Take();
        Balloon balloon(u"", Balloon::Blue);
        balloon.SetSpace(space, 0, top, 0);
        balloon.Draw(g, 100, 100);
        // A balloon cut whole is one image, as wide as two corners of 8 plus the space: 20 for 4,
        // 110 for 94.
        EXPECT_EQ(Images().size() == 1, whole) << space;
        if (whole) {
            EXPECT_EQ(Images()[0].Width(), 16 + space);
        }
    }
}

TEST_F(BalloonTest, GoesWithAPictureAndStaysSharp) {
    bool isNew = true, isMasked = false;
    const auto paint = [&](Graphics& into, Offscreen&) {
        Plain().Draw(into, 1050, 1040);
        if (isMasked) into.MaskBalloon(1055, 1000, 100, 100);
        return isNew;
    };
    const auto map = Offscreen::CreateOffscreen(
        paint, nullptr,
        [] {
            return Offscreen::Layout{100, 100};
        },
        0, 2);
    // Moves (1050, 1040) to (50, 40) in the picture. Shown at double size from (20, 30), that is
    // (120, 110) on the screen, where the balloon drawn directly points.
    map->SetDynamicsTransform(-1000, -1000, 0, 1, 1);
    const auto show = [&] {
        map->Render();
        g.DrawScaledImage(map->GetImage(), 20, 30, 200, 200, 0, 0, 100, 100);
        return TakeLabels();
    };
    Balloon twice = Plain();
    twice.SetScale(2);
    twice.Draw(g, 120, 110);
    const DrawCall direct = TakeLabels().at(0);

    // In the last round paint reports nothing new, and the balloon must still appear exactly once.
    for (const bool painted : {true, true, false}) {
        isNew = painted;
        const std::vector<DrawCall> labels = show();
        ASSERT_EQ(labels.size(), 1u);
        EXPECT_EQ(labels[0].at, direct.at);
        EXPECT_EQ(labels[0].style.size, 18);
    }
    isNew = isMasked = true;
    show();
    // The mask begins at 55 in the picture, and 20 + 2 * 55 = 130.
    EXPECT_EQ(clip.x + clip.width, 130);
    map->GetImage()->IsRenderBalloon = false;
    EXPECT_TRUE(show().empty());
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
