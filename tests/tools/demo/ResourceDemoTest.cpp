// Loads everything that ships with the game while the screen goes on, and then shows a sprite set.
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <set>

#include "host/drawing/PictureFile.h"
#include "host/files/Files.h"

namespace tarnwick::demo {
namespace {

TEST(ResourceDemoTest, ShowsWhatWasLoaded) {
    const std::string shot = testing::TempDir() + "tarnwick-resources-" + std::to_string(::getpid()) + ".png";
    const std::string command =
        "demo resources --headless --frames 40 --shot " + shot + " >" + shot + ".txt 2>&1";
    ASSERT_EQ(std::system(command.c_str()), 0);
    const host::Bytes said = host::Files::Read(shot + ".txt").value();
    EXPECT_TRUE(std::string(said.begin(), said.end()).starts_with("29 archives in "));
    // Something of many colours, on a stage.
    const host::Picture picture = host::ReadPicture(host::Files::Read(shot).value()).value();
    EXPECT_GT(std::set<int32_t>(picture.argb.begin(), picture.argb.end()).size(), 8u);
    host::Files::Delete(shot);
    host::Files::Delete(shot + ".txt");
}

}  // namespace
}  // namespace tarnwick::demo
