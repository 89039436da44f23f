/*
 * Registers the captions twice, which must leave them intact, then checks one name and one shared
 * id.
 */
#include <gtest/gtest.h>

#include "game/ui/Soft.h"

namespace tarnwick::ui {
namespace {

TEST(SoftTest, TheGamesCaptionsFollowTheFrameworks) {
    Soft::RegistAll();
    Soft::RegistAll();
    EXPECT_EQ(Soft::Get(Soft::COMMAND.Id).Name, u"ｺﾏﾝﾄﾞ");
    EXPECT_EQ(Soft::STOP.Id, Soft::ABORT.Id);
}

}  // namespace
}  // namespace tarnwick::ui
