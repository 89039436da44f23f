#include "game/formula/CustomFormula.h"

#include <gtest/gtest.h>

#include "game/data/Records.h"

namespace tarnwick::formula {
namespace {

TEST(CustomFormulaTest, FindsTheClassOfEveryRecordThatAPropertyTakes) {
    data::RegisterRecords();
    const auto formula = CustomFormula::Parse(u"[お金]ランク*100");
    EXPECT_EQ(formula->Contents.at(0).ToInt(), CustomFormula::MONEY);
    EXPECT_EQ(formula->ToString(), u"お金(ランク 100 *)");
}

}  // namespace
}  // namespace tarnwick::formula
