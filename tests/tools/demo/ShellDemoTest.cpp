// Runs the program without a window: it plays itself, and each step must call what it called before.
#include <gtest/gtest.h>

#include "host/files/Files.h"
#include "tests/Paths.h"
#include "tests/tools/ToolTest.h"

namespace tarnwick::demo {
namespace {

class ShellDemoTest : public ToolTest {
protected:
    ShellDemoTest() : ToolTest("demo") {}
};

TEST_F(ShellDemoTest, EveryStepAsWrittenDown) {
    const Result told = Run("shell --headless --frames 120 2>errors");
    EXPECT_EQ(told.Status, 0) << Read("errors");

    const host::Bytes expected = host::Files::Read(SourcePath("tests/tools/demo/shell.txt")).value();
    EXPECT_EQ(told.Output, std::string(expected.begin(), expected.end()));
}

}  // namespace
}  // namespace tarnwick::demo
