// Runs the program without a window: it plays itself, and each step must call what it called before.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <string>

#include "host/Files.h"

namespace tarnwick::demo {
namespace {

TEST(ShellDemoTest, EveryStepAsWrittenDown) {
    FILE* program = popen(TARNWICK_PROGRAMS "/demo shell --headless --frames 120", "r");
    std::string told;
    char block[4096];
    for (size_t count; (count = fread(block, 1, sizeof block, program)) > 0;)
        told.append(block, count);
    EXPECT_EQ(WEXITSTATUS(pclose(program)), 0);

    const host::Bytes expected = host::Files::Read(TARNWICK_SOURCE "/tests/tools/demo/shell.txt").value();
    EXPECT_EQ(told, std::string(expected.begin(), expected.end()));
}

}  // namespace
}  // namespace tarnwick::demo
