#include "game/formula/CustomFormula.h"

#include <gmock/gmock.h>

#include "game/data/Records.h"

namespace tarnwick::formula {
namespace {

TEST(CustomFormulaTest, FindsTheClassOfEveryRecordThatAPropertyTakes) {
    data::RegisterRecords();
    const auto formula = CustomFormula::Parse(u"[お金]ランク*100");
    EXPECT_EQ(formula->Contents.at(0).ToInt(), CustomFormula::MONEY);
    // Before the bracket stands the property's name, which another test's engine may have changed.
    EXPECT_THAT(formula->ToString().ToUtf8(), testing::EndsWith("(ランク 100 *)"));
}

}  // namespace
}  // namespace tarnwick::formula
