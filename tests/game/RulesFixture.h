// An airport without a screen, for tests of what its rules decide.
//
//     TEST_F(RulesFixture, ACafeCostsUpkeep) {
//         Place(ChipModel::ID_CAFE, 30, 35);
//         SaveAndLoad();
//         EXPECT_GT(app().GetTotalUpkeep(), 0);
//     }
#pragma once

#include "game/Announcements.h"
#include "game/RulesMain.h"
#include "tests/game/AirportFixture.h"

namespace tarnwick {

class RulesFixture : public AirportFixture<RulesMain> {
protected:
    RulesFixture() {
        if (!TakeOver()) {
            RulesMain::TerminateCheckEnable = false;  // there never is a form
            Start();
            RulesMain::LoadContent();
            Share();
        }
        NewGame();
    }
};

// As long as it lives, it gets what the rules announce, in place of the screens. A test overrides the
// announcements that it waits for.
struct Listener : Announcements {
    Listener() { SetScreens(this); }
    ~Listener() override { SetScreens(nullptr); }
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;
};

}  // namespace tarnwick
