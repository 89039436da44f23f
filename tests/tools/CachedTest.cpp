// The build calls the compiler through tools/cached.
#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

class CachedTest : public ToolTest {
protected:
    CachedTest() : ToolTest("CCACHE_DISABLE=1 ./tools/cached") {
        std::filesystem::create_directory_symlink(SourcePath("tools"), folder_ / "tools");
    }
};

// Otherwise no later build would take it up. Times of files lag some milliseconds behind the clock, in which
// no compiler has read anything yet.
TEST_F(CachedTest, WhatIsSavedDuringACompilationIsNewerThanItsResult) {
    for (const std::string made : {"made.o", "made.gch", "made.pch"}) {
        const Result result = Run("sh -c 'sleep 0.1; touch saved; sleep 0.1; touch " + made + "' " + made);
        ASSERT_EQ(result.Status, 0) << result.Output;
        EXPECT_LT(std::filesystem::last_write_time(folder_ / made),
                  std::filesystem::last_write_time(folder_ / "saved"));
    }
    EXPECT_EQ(Run("sh -c 'exit 3' made.o").Status, 3);
}

}  // namespace
}  // namespace tarnwick
