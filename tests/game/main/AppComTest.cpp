/*
 * Checks that building a facility through the game takes back the guide's hint for that model and
 * leaves the hint for another model alone.
 */
#include "game/ui/TouchGuide.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::main {
namespace {

using AppComTest = GameFixture;
using ui::TouchGuide;

TEST_F(AppComTest, TheGuideStopsPointingAtWhatWasBuilt) {
    constexpr int32_t kBuilt = data::ChipModel::ID_TOILET, kOther = kBuilt + 1;
    TouchGuide& guide = *app().touchGuide_();
    // Both hints share one id and differ in the model alone.
    for (const int32_t model : {kBuilt, kOther})
        guide.Add(TouchGuide::ID_BUILD, Array<int32_t>::Of({model}));
    Place(kBuilt, 30, 35);
    EXPECT_FALSE(guide.IsExist(TouchGuide::ID_BUILD, kBuilt));
    EXPECT_TRUE(guide.IsExist(TouchGuide::ID_BUILD, kOther));
}

}  // namespace
}  // namespace tarnwick::main
