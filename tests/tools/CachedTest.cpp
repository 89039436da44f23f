// The build calls the compiler through tools/cached.
#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

class CachedTest : public ToolTest {
protected:
    CachedTest() : ToolTest("CCACHE_DISABLE=1 '" + SourcePath("tools/cached") + "'") {}
};

// Otherwise no later build would take it up.
TEST_F(CachedTest, WhatIsSavedDuringACompilationIsNewerThanItsResult) {
    const Result result = Run("sh -c 'touch saved; sleep 0.1; touch made.o' made.o");
    ASSERT_EQ(result.Status, 0) << result.Output;
    EXPECT_LT(std::filesystem::last_write_time(folder_ / "made.o"),
              std::filesystem::last_write_time(folder_ / "saved"));
    EXPECT_EQ(Run("sh -c 'exit 3' made.o").Status, 3);
}

}  // namespace
}  // namespace tarnwick
