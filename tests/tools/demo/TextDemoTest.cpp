// The sheet of texts is drawn in both languages without an error, and a press of the mouse changes it.
#include <gtest/gtest.h>

#include <cstdlib>

#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"

namespace tarnwick::demo {
namespace {

TEST(TextDemoTest, ShowsBothLanguages) {
    const TemporaryFolder folder;
    const auto show = [&](const std::string& script) {
        host::Files::Write(folder / "script.txt", host::Bytes(script.begin(), script.end()));
        const std::string command = "demo text --headless --frames 20 --script " + folder / "script.txt" +
                                    " --shot " + folder / "shot.png";
        EXPECT_EQ(std::system(command.c_str()), 0);
        return host::Files::Read(folder / "shot.png").value();
    };
    EXPECT_NE(show(""), show("3 tap 100 100\n"));
}

}  // namespace
}  // namespace tarnwick::demo
