/*
 * Runs the banner surface against a pack written into a temporary asset folder, moves the clock on
 * by a given number of seconds, paints, and compares the banner number found in the touch area
 * with the expected one.
 */
#include "framework/surface/VfGameBanner.h"

#include "base/teskel/util/pack/JarWriter.h"
#include "host/drawing/PictureFile.h"
#include "tests/TemporaryFolder.h"
#include "tests/framework/ScreenFixture.h"

namespace tarnwick::velto::framework::surface {
namespace {

class VfGameBannerTest : public ScreenFixture {
protected:
    VfGameBannerTest() {
        Config::ADMOB_ENABLE = true;
        Config::AD_LOCATION = 0;
        host::Assets::SetFolder(assets_.Path());
    }

    void Pack(std::initializer_list<String> pictures) const {
        // The pack holds a text entry ahead of the pictures; each picture is a PNG of 4 by 1
        // pixels. A test calls this before its first After.
        teskel::util::JarWriter pack;
        pack.Add(u"friend_banner.txt", "Bring a friend");
        for (const String& name : pictures)
            pack.Add(name, host::WritePng({4, 1, {-1, -1, -1, -1}}));
        const Bytes file = pack.ToByteArray();
        host::Files::Write(assets_ / "Data/banner.dat", file.Span());
    }

    // The number of the banner in the next paint, so many seconds later; -1 for none.
    int32_t After(int32_t seconds) {
        host::Clock::AddSleep(seconds * host::Clock::kTicksPerSecond);
        Frames();
        const auto area = VfGameBanner::GetInstance()->GetComponentId(0);
        return area ? area->value : -1;
    }

private:
    const TemporaryFolder assets_;
};

TEST_F(VfGameBannerTest, WithoutAPackThereIsNone) {
    EXPECT_EQ(After(0), -1);
}

TEST_F(VfGameBannerTest, TheFriendsBannerComesFirstAndNoneTwiceInARow) {
    Pack({u"friend_banner_00.png", u"house_banner_01.png"});
    // Braces evaluate from left to right, so the clock stands at 0, 19, 21 and 42 seconds: 0 still
    // shows at 19, 3 at 21.
    const std::vector shown{After(0), After(19), After(2), After(21)};
    EXPECT_THAT(shown, testing::ElementsAre(0, 0, 3, 0));
}

TEST_F(VfGameBannerTest, AnEndOfAdvertisementsIsNotOfferedOnTheTitle) {
    Pack({u"friend_banner_00.png", u"ad_off_banner_00.png"});
    screen->FormStyle = form::FormStyles::Title;
    const std::vector shown{After(0), After(21), After(0)};
    // When the ad_off picture's turn comes, the title shows nothing for that paint, and the next
    // returns to 0.
    EXPECT_THAT(shown, testing::ElementsAre(0, -1, 0));
    screen->FormStyle = form::FormStyles::Game;
    EXPECT_EQ(After(21), 1);
}

}  // namespace
}  // namespace tarnwick::velto::framework::surface
