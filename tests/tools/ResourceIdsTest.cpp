// The ids in the code follow from the list of pictures and sounds.
#include <gmock/gmock.h>

#include "tests/tools/ToolTest.h"

namespace tarnwick {
namespace {

class ResourceIdsTest : public ToolTest {
protected:
    // The script reads the archive definitions first and the test's list second. Run therefore
    // needs to add only the name of the list.
    ResourceIdsTest()
        : ToolTest("awk -f " + SourcePath("tools/tables/resource-ids.awk") + " " +
                   SourcePath("game/resource/Archives.def")) {}

    // Output holds errors as well as results, so the same helper serves lists that are accepted
    // and lists that are refused.
    std::string Ids(const std::string& list) const {
        Write("list.txt", list);
        return Run("list.txt").Output;
    }
};

// The chip line separates the two com lines, and still HAND and FOOT must end up side by side in
// one table.
TEST_F(ResourceIdsTest, APictureMayBeListedAnywhere) {
    EXPECT_THAT(Ids("com set HAND 0\nchip set CAFE 0\ncom set FOOT 1\n"),
                testing::HasSubstr("TABLE(Com, COM)\nSET(HAND, Hand, 0)\nSET(FOOT, Foot, 1)\nTABLE_END"));
}

TEST_F(ResourceIdsTest, ALineThatTheCompilerWouldRefuseIsNamed) {
    for (const auto& [line, complaint] : {std::pair{"cmo set foot 1", "there is no archive \"cmo\""},
                                          {"com sett FOOT 1", "\"sett\" should be"},
                                          {"com set 2FEET 1", "the name \"2FEET\""},
                                          {"com set FOOT", "FOOT needs a number"},
                                          {"com set hand 1", "com has another set hand"}})
        EXPECT_THAT(Ids(std::string("com set HAND 0\n") + line),
                    testing::HasSubstr(std::string("list.txt:2: ") + complaint));
}

}  // namespace
}  // namespace tarnwick
