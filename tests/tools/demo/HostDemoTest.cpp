// Runs the program as a player without a window would and looks at the picture it leaves.
#include <gtest/gtest.h>

#include <algorithm>

#include "host/drawing/Texture.h"
#include "host/files/Files.h"
#include "tests/tools/ToolTest.h"
#include "tools/demo/HostSheet.h"

namespace tarnwick::demo {
namespace {

using host::Color;
using Blend = host::DrawState::Blend;

// Show runs the program and decodes the picture it leaves into sheet_, from which At then reads. A
// second Show replaces the picture, so a colour that is to be compared must be taken out first.
class HostDemoTest : public ToolTest {
protected:
    HostDemoTest() : ToolTest("demo") {}

    // The sheet after a few frames; `script` is what the player did.
    void Show(const std::string& script, const std::string& demonstration = "host") {
        Write("script", script);
        const Result result = Run(demonstration + " --headless --frames 8 --script script --shot shot.png");
        // ASSERT_ returns from the function it stands in and so needs one that returns void: the
        // picture is therefore handed on through sheet_, not as a result.
        ASSERT_EQ(result.Status, 0) << result.Output;
        ASSERT_TRUE(sheet_.Decode(host::Files::Read(folder_ / "shot.png").value()));
    }

    Color At(float x, float y) const {  // from the top left
        // Row 0 of the texture is the lowest, so y is turned round: in a sheet 854 high, y = 0
        // reads row 853. The casts cut fractions off.
        return sheet_.Pixel(static_cast<int32_t>(x), sheet_.Height() - 1 - static_cast<int32_t>(y));
    }

    host::Texture sheet_{1, 1};
};

// One channel: c with alpha a over d.
float Mix(Blend blend, float c, float a, float d) {
    // With c = 1, a = 0.5 and d = 0.2, Over gives 0.5 + 0.1 = 0.6, Add gives 0.7, Dim gives 0.1
    // and Subtract gives -0.3. Nothing is limited here; the caller clamps to 0..1.
    switch (blend) {
        case Blend::Replace:
            return c;
        case Blend::Over:
            return c * a + d * (1 - a);
        case Blend::Add:
            return d + c * a;
        case Blend::Dim:
            return d * (1 - a);
        case Blend::SubtractOver:
        case Blend::Subtract:
            return d - c * a;
    }
    return -1;
}

TEST_F(HostDemoTest, MixesColorsByTheFormulas) {
    Show("");
    ASSERT_EQ(sheet_.Width(), 480);
    ASSERT_EQ(sheet_.Height(), 854);
    for (size_t row = 0; row < std::size(kMixRows); ++row) {
        for (size_t ground = 0; ground < std::size(kMixGrounds); ++ground) {
            for (size_t i = 0; i < std::size(kMixStrengths); ++i) {
                const host::Rect place = MixAt(row, ground, i);
                // The middle of the patch is read, away from the edges where neighbouring colours
                // could mix in.
                const Color seen = At(place.x + place.width / 2, place.y + place.height / 2);
                const auto expect = [&](float Color::*channel) {
                    const float mixed = Mix(kMixRows[row].blend, kMixColor.*channel, kMixStrengths[i],
                                            kMixGrounds[ground].*channel);
                    // The picture can't hold less than 0 or more than 1, hence the clamp. The
                    // tolerance is one and a half steps of an 8-bit channel, about 0.006.
                    EXPECT_NEAR(seen.*channel, std::clamp(mixed, 0.0f, 1.0f), 1.5f / 255)
                        << row << " " << ground << " " << i;
                };
                expect(&Color::r);
                expect(&Color::g);
                expect(&Color::b);
            }
        }
    }
}

TEST_F(HostDemoTest, ShowsWhatAScriptTouches) {
    Show("");
    const Color before = At(240, 700);
    // No "up" follows the press in frame 2, so the button is still down when the picture is taken.
    Show("2 down 240 700\n");
    EXPECT_GT(At(240, 700).b, before.b + 0.3f);
}

TEST_F(HostDemoTest, DrawsTheSameAtOnceAndCollected) {
    constexpr int32_t kHeight = 424;  // of each half
    for (const char* demonstration : {"draw", "pictures"}) {
        Show("", demonstration);
        int32_t others = 0;
        for (int32_t y = 0; y < kHeight; y++) {
            for (int32_t x = 0; x < sheet_.Width(); x++) {
                const auto fx = static_cast<float>(x), fy = static_cast<float>(y);
                // A pixel is compared with the one 424 rows below it, and the comparison counts as
                // 0 or 1.
                others += At(fx, fy) != At(fx, fy + kHeight);
            }
        }
        // At a width of 480 each half has 203520 pixels, so fewer than 0.2 percent may differ.
        EXPECT_LT(others, 400) << demonstration
                               << ": only edges, and the bends that are filled when lines are drawn at once";
        // Two empty halves would be equal as well.
        EXPECT_NE(At(30, 270), At(100, 270)) << "there is something to see";
    }
}

TEST_F(HostDemoTest, TellsWhatItCantDo) {
    for (const char* wrong : {"hots", "host --headless --shot /dev/null/x.png", "host --frames x",
                              "host --headless --script nowhere", "--shot", "windows --help"}) {
        const Result result = Run(wrong);
        EXPECT_NE(result.Status, 0) << wrong;
        EXPECT_FALSE(result.Output.empty()) << wrong;
    }
    // The option in "windows --help" must not end up as the name of a file.
    EXPECT_FALSE(Exists("--help"));
}

}  // namespace
}  // namespace tarnwick::demo
