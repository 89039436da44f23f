/*
 * Checks texts that are drawn from ready-made pictures. The fixture stores one white picture of
 * 160 by 40 with its hash file in a temporary assets folder, under en-us only. One test draws it
 * and reads the corners back from the recorded quads, the other compares hashes. The destructor
 * clears GraphicsFont, so that nothing loaded from the temporary folder outlives it.
 */
#include "base/teskel/util/text/GraphicsFont.h"

#include "host/drawing/PictureFile.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"
#include "tests/base/teskel/ui/text/TextFixture.h"

namespace tarnwick::velto::teskel::util {
namespace {

class GraphicsFontTest : public ui::TextTest {
protected:
    GraphicsFontTest() {
        English();
        host::Assets::SetFolder(assets.Path());
        const std::string folder = assets.Path() + "/Data/graphics_font/en-us/";
        host::Files::Write(folder + "clear.png",
                           host::WritePng({160, 40, std::vector<int32_t>(160 * 40, -1)}));
        host::Files::Write(folder + "clear_hash.txt", host::Bytes{'4', '2', '\n'});
    }
    ~GraphicsFontTest() override { GraphicsFont::Clear(); }

    TemporaryFolder assets;
};

TEST_F(GraphicsFontTest, DrawsAtHalfTheSizeOrLess) {
    // At half size the picture is 80 by 20, and a limit of 90 doesn't enlarge it. A limit of 40
    // makes it 40 by 10, and the top moves from 10 to 15 to keep the same middle line.
    for (const auto& [widthMax, width, top] :
         {std::tuple{-1, 80.0f, 10.0f}, {90, 80.0f, 10.0f}, {40, 40.0f, 15.0f}}) {
        ASSERT_TRUE(GraphicsFont::Draw(g, u"clear", 100, 10, widthMax, ui::Graphics::ANCHOR_CENTER));
        const std::vector<host::Vertex> corners = drawing.Of(DrawCall::Kind::Quads).back().vertices;
        EXPECT_NEAR(corners[0].x, 100 - width / 2, 0.2);
        EXPECT_NEAR(240 - corners[0].y, top, 0.2);
    }
    Config::LANGUAGE = Language::JAPANESE;
    EXPECT_FALSE(GraphicsFont::Draw(g, u"clear", 0, 0, -1, 0));
}

TEST_F(GraphicsFontTest, TheHashTellsWhetherAPictureIsStillRight) {
    const auto describe = [](const String& outline) {
        return GraphicsFont::Data(u"clear.png", u"CLEAR", 30, 2, String(u"1,2,3|4,5,6,7"), String(u"-80,80"),
                                  String(), outline);
    };
    EXPECT_EQ(describe(u"9,9,9").File, u"clear");
    EXPECT_EQ(describe(u"9,9,9").FontColors[1].a, 7 / 255.0f);
    EXPECT_NE(describe(u"9,9,9").GetHashCode(), describe(u"9,9,8").GetHashCode());
    EXPECT_THROW(describe(u"9,nine,9"), FormatException);

    EXPECT_TRUE(GraphicsFont::Search(u"clear", 42));
    // The stored hash is 42, so 43 marks the picture as outdated. Without a hash, being there is
    // enough.
    EXPECT_FALSE(GraphicsFont::Search(u"clear", 43));
    EXPECT_TRUE(GraphicsFont::Search(u"clear"));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::util
