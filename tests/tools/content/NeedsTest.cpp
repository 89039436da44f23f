// "content check" on the game's own facilities, after a few of them have lost something.
#include <gmock/gmock.h>

#include "tests/tools/ToolTest.h"

namespace tarnwick::content {
namespace {

class NeedsTest : public ToolTest {
protected:
    NeedsTest() : ToolTest("content") {
        std::filesystem::copy(SourcePath("content"), folder_ / "content",
                              std::filesystem::copy_options::recursive);
    }

    void Replace(const std::string& file, const std::string& from, const std::string& to) {
        std::string text = Read("content/" + file);
        Write("content/" + file, text.replace(text.find(from), from.size(), to));
    }
};

TEST_F(NeedsTest, TheCheckNamesWhatAVisitWouldMiss) {
    Replace("archives/chip/cafe.plan", "object 3", "");
    Replace("archives/chip/toilet.plan", "stay 1", "stay 0");
    Replace("archives/chip/bar.plan", "object", "stay 0 1 0.8 0 up\nobject");
    Replace("tables/facilities/leisure.txt", "seb postoffice", "seb arrival_counter");
    Replace("tables/facilities/terminal.txt", "rotation up 0\n", "rotation down 0\n");
    std::filesystem::remove(folder_ / "content/archives/chip/shrine.plan");

    const Result result = Run("check");
    EXPECT_NE(result.Status, 0);
    for (const char* complaint : {"cafe needs object 2", "toilet needs a place to stay in group 1",
                                  "bar needs exactly 2 to stay in group 0", "post needs frame 6",
                                  "entrance needs rotation up 0", "shrine needs a place to stay in group 0"})
        EXPECT_THAT(result.Output, testing::HasSubstr(complaint));
}

}  // namespace
}  // namespace tarnwick::content
