/*
 * Measures the width of numbers and point costs as the game draws them. The functions need a live
 * Graphics, so Paint starts the application, waits for the title and pushes a screen of its own
 * whose Draw runs the test's body. The expected widths are worked out from the same image sheets
 * at run time, so a redrawn sheet does not break the tests.
 */
#include "game/ui/GUtil.h"

#include <cstdint>
#include <functional>
#include <limits>

#include "game/R.h"
#include "game/form/TitleForm.h"
#include "game/main/Main.h"
#include "game/ui/AppData.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick::ui {
namespace {

using velto::teskel::ui::Graphics;

class GUtilTest : public ApplicationFixture<main::Main> {
protected:
    void Paint(std::function<void(Graphics&)> draw) {
        struct Screen : form::MyFormBase {
            Screen() : MyFormBase(FormStyles::Action) {}
            void Draw(Graphics& g) override {
                draw(g);
                painted = true;
            }
            std::function<void(Graphics&)> draw;
            bool painted = false;
        };
        Start();
        Until(IsOnTop<form::TitleForm>);
        const auto screen = New<Screen>();
        screen->draw = draw;
        forms().Push(screen);
        // The checks live in the draw callback, so the test must not end before the screen has
        // been drawn once.
        Until([&] { return screen->painted; });
    }
};

TEST_F(GUtilTest, HowWideANumberIs) {
    Paint([](Graphics& g) {
        const GUtil::Sheet sheet = R::Com::Num18();
        const int32_t digit = sheet->GetBRect(0).Right(), comma = sheet->GetBRect(10).Width;
        const int32_t mark = sheet->GetBRect(11).Right(), minus = g.StringWidth(u"-");
        const struct {
            String header;
            int64_t value;
            int32_t padding, commaFrame, width;
        } cases[] = {
            {String(), 0, 3, -1, digit},
            {u"", 999, 0, 10, 3 * digit},
            {u"", 1234567, 1, 10, 7 * digit + 2 * comma + 8},
            {u"b ", -5, 0, -1, mark + 1 + minus + digit},
            {u"", std::numeric_limits<int64_t>::min(), 0, -1, minus + 19 * digit},
        };
        // Padding counts only between images: 1234567 has 7 digits and 2 commas, so 9 images and 8
        // gaps. A single 0 gets none despite its padding of 3. The smallest int64_t must show all
        // 19 digits although its magnitude does not fit the type.
        for (const auto& c : cases)
            EXPECT_FLOAT_EQ(GUtil::GetNumWidth(g, sheet, c.header, c.value, u"", c.padding, c.commaFrame),
                            c.width + 0.1f)
                << c.value;
        // The space is as wide as a digit, and three characters have two gaps of 2.
        EXPECT_EQ(GUtil::DrawNumImage(g, sheet, u"1 b", 0, 0, 2, 0), 2 * digit + mark + 4);
    });
}

TEST_F(GUtilTest, ACostInPointsTellsWhereItStands) {
    Paint([](Graphics& g) {
        AppData::NewGame(0, {String(u"Tarn"), String(u"Tarnwick"), String(u""), 0});
        const float digits = GUtil::GetNumWidth(g, R::Com::NumPoint(), u"", 25, u"", 0, -1) * 0.67f;
        const float icon = R::Com::Point()->GetBRect().Width * 0.67f + 1;
        const auto [edge, corner] = GUtil::DrawNumPointCost(g, 25, 200, 50, Graphics::ANCHOR_RIGHT, true);
        // The cost ends at x = 200. The digits stand at the right and the icon, with one pixel
        // between, to their left, so edge is the left end of both. The corner lies one pixel
        // inside the left end of the digits.
        EXPECT_NEAR(edge.X, 200 - digits - icon, 0.01);
        EXPECT_NEAR(corner.X, 201 - digits, 0.01);
        EXPECT_EQ(corner.Y, 50);
    });
}

}  // namespace
}  // namespace tarnwick::ui
