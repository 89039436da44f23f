#include "host/Text.h"

#include <gtest/gtest.h>

#include "host/GlyphAtlas.h"

namespace tarnwick::host {
namespace {

class TextTest : public testing::Test {
protected:
    void SetUp() override { Assets::SetFolder(TARNWICK_SOURCE "/content"); }
    void TearDown() override { Assets::SetFolder(""); }
};

// Lines of the game's layout break by these widths: each must be the width before plus one advance, exactly.
TEST_F(TextTest, WidthsArePlainSums) {
    const std::u16string text = u"AVATAR To が\u3099 空港ｱ e\u0301 ★ \U00020000";
    for (const int32_t size : {1, 12, 13, 24, 61}) {
        const TextStyle style{.size = size};
        float sum = 0;
        std::u16string_view rest = text;
        while (!rest.empty()) {
            sum += Text::Advance(Text::TakeLetter(rest), style);
            const std::u16string_view before(text.data(), text.size() - rest.size());
            EXPECT_EQ(Text::Measure(before, style), (TextSize{sum, static_cast<float>(size)}));
        }
    }
    EXPECT_EQ(Text::Measure(u"", {}), TextSize{});
}

}  // namespace
}  // namespace tarnwick::host
