// Parts of the story that hardly any game comes to: refusals, mishaps, and prizes for a hundred visits.
#include <gtest/gtest.h>

#include "game/data/items/ItemData.h"
#include "game/form/GameForm.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::data {
namespace {

class SeldomEventsTest : public GameFixture {
protected:
    SeldomEventsTest() {
        forms().ChangeCurrentForm(app().frmGame_);
        ReadOn();
    }

    // Through all windows that come, back to the play screen.
    void ReadOn() {
        constexpr int32_t kMostPages = 60, kCalm = 10;
        for (int32_t page = 0, calm = 0; page < kMostPages && calm < kCalm; page++) {
            const bool isPlaying = forms().GetTopForm().Get() == app().frmGame_.Get();
            calm = isPlaying ? calm + 1 : 0;
            isPlaying ? Frames(1) : Keys({"Return"});
        }
        EXPECT_EQ(forms().GetTopForm().Get(), app().frmGame_.Get());
    }
};

TEST_F(SeldomEventsTest, AreToldToTheirEnd) {
    using E = EventData;
    constexpr int32_t kRemindHangar = 3, kRemindPlan = 4, kRemindFleet = 5;  // of our own story
    for (const int32_t id : {kRemindHangar,
                             kRemindPlan,
                             kRemindFleet,
                             E::ID_PLANTER_WARNING,
                             E::ID_SATISFACTION_DOREVEVA,
                             E::ID_LANDING_NG,
                             E::ID_QUEST_START,
                             E::ID_QUEST_CANCEL,
                             E::ID_PUMPKIN_ABSENCE,
                             E::ID_GETSTART5_GIFT,
                             E::ID_WANTS_CHECKIN_COUNTER,
                             E::ID_QUALITY_CAMPAIGN_START,
                             E::ID_RANKUPHINT_AIRPLANE,
                             E::ID_ZENTRIK_LANDING_NG,
                             E::ID_SLOT_EXPLAIN_EMPTY,
                             E::ID_BUILD_OPERATION_EXPL_NT,
                             E::ID_BUILDFLOOR_EXPLAIN_NT,
                             E::ID_UNLINK,
                             E::ID_GORREL_LANDING_NG,
                             E::ID_AIRSHIP_LANDING_NG,
                             E::ID_SATISFACTION_VELTOKEN,
                             E::ID_SATISFACTION_POMMOKUN,
                             E::ID_SATISFACTION_QUILLO,
                             E::ID_GET_TAKEITEM_ITEM,
                             E::ID_INVITE_FAILED_HINT1,
                             E::ID_INVITE_FAILED_HINT2,
                             E::ID_INVITE_FAILED_HINT4,
                             E::ID_PASSENGER_ZERO_SECURITY,
                             E::ID_RESEARCH_PLANE_FIN}) {
        ui::AppData::ExecEvent(id, u"A\tB", Array<int32_t>::Of({1, 1}));
        Frames(2);
        EXPECT_FALSE(forms().GetTopForm().Get() == app().frmGame_.Get()) << "event " << id << " is silent";
        ReadOn();
    }
    EXPECT_EQ(ItemData::Get(ItemData::ID_MEDAL).GetStock(), 5);
    EXPECT_TRUE(ui::AppData::CheckAlreadyEvent(E::ID_GET_TAKEITEM_PLANE));
}

}  // namespace
}  // namespace tarnwick::data
