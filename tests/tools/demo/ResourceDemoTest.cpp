// Loads everything that ships with the game while the screen goes on, and shows a sprite set.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <set>

#include "host/Files.h"
#include "host/PictureFile.h"

namespace tarnwick::demo {
namespace {

// How many colours the picture of a frame has: an empty screen has one, a picture many.
size_t CountColours(int32_t frames) {
    const std::string shot = testing::TempDir() + "tarnwick-resources-" + std::to_string(::getpid()) + ".png";
    const std::string command = TARNWICK_PROGRAMS "/demo resources --headless --frames " +
                                std::to_string(frames) + " --shot " + shot + " >" + shot + ".txt 2>&1";
    EXPECT_EQ(std::system(command.c_str()), 0);
    const host::Picture picture = host::ReadPicture(host::Files::Read(shot).value()).value();
    host::Files::Delete(shot);
    host::Files::Delete(shot + ".txt");
    return std::set<int32_t>(picture.argb.begin(), picture.argb.end()).size();
}

TEST(ResourceDemoTest, ShowsTheLoadingAndThenWhatWasLoaded) {
    EXPECT_GT(CountColours(5), 8u);
    EXPECT_GT(CountColours(40), 8u);
}

}  // namespace
}  // namespace tarnwick::demo
