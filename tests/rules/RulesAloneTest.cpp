// An airport without a screen. This program links nothing but the rules and what they stand on, so a rule
// that reaches for a screen doesn't build.
#include "game/RulesMain.h"
#include "game/S.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"
#include "host/Errors.h"
#include "tests/ApplicationFixture.h"

namespace tarnwick {
namespace {

using ui::AppData;

class RulesAlone : public ApplicationFixture<RulesMain> {
protected:
    RulesAlone() {
        Start();
        RulesMain::LoadContent();
        AppData::NewGame(0, {String(u"Tarn"), String(u"Tarnwick"), String(u"TW"), 0});
    }
    ~RulesAlone() override { EXPECT_EQ(host::Errors::Count(), errors_); }

    static AppData& app() { return AppData::GetInstance(); }

    const int64_t errors_ = host::Errors::Count();
};

TEST_F(RulesAlone, AnAirportLivesThroughItsFirstDays) {
    const int32_t today = AppData::GetGameCalendar().DayNumber();
    EXPECT_GT(app().map_().GetBuildings().size(), 0u);
    while (AppData::GetGameCalendar().DayNumber() < today + 3)
        app().ProgressTime(AppData::FRAME_TIME);
    EXPECT_FALSE(app().depatureTimeTable_.empty() && app().arriveTimeTable_.empty());
    EXPECT_EQ(forms().GetFormsNum(), 0);
}

}  // namespace
}  // namespace tarnwick
