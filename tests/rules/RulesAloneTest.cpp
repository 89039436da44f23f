// An airport without a screen. This program links nothing but the rules and what they stand on, so a rule
// that reaches for a screen doesn't build.
#include "game/game/flights/TimeTable.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick {
namespace {

class RulesAlone : public RulesFixture {};

TEST_F(RulesAlone, AnAirportLivesThroughItsFirstDays) {
    const int32_t today = ui::AppData::GetGameCalendar().DayNumber();
    EXPECT_GT(airport().GetBuildings().size(), 0u);
    while (ui::AppData::GetGameCalendar().DayNumber() < today + 3)
        app().ProgressTime(ui::AppData::FRAME_TIME);
    EXPECT_FALSE(app().depatureTimeTable_.empty() && app().arriveTimeTable_.empty());
    EXPECT_EQ(forms().GetFormsNum(), 0);
}

}  // namespace
}  // namespace tarnwick
