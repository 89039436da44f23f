/*
 * Checks what the content tool's eval command prints, and the status it ends with, for a formula
 * that works out and for one that doesn't.
 */
#include "tests/tools/ToolTest.h"

namespace tarnwick::content {
namespace {

class EvalTest : public ToolTest {
protected:
    EvalTest() : ToolTest("content") {}
};

TEST_F(EvalTest, PrintsTheValueOrTheError) {
    // The 10% is taken of the 200 before it: 200 + 20 + 1 = 221, and twice that is 442.
    const Result value = Run("eval '(200+10%+1)*2'");
    EXPECT_EQ(value.Status, 0);
    EXPECT_EQ(value.Output, "442\n");
    const Result error = Run("eval 'お金>1'");
    EXPECT_EQ(error.Status, 1);
    EXPECT_EQ(error.Output, "数式の解析に失敗 : お金 By お金>1\n");
}

}  // namespace
}  // namespace tarnwick::content
