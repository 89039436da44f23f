/*
 * Checks the chart against the tables behind it: a model with a city has to stand where that city
 * lies, and what is drawn has to follow the city's state and the hour. The placement test loads
 * two charts of its own, while the other two use the chart of the running application, on which
 * the clock, saving and loading act. Changes to a city go straight into its record.
 */
#include "game/chart/ChartMap.h"

#include "base/teskel/ui/draw/Graphics.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "game/R.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::chart {
namespace {

using data::ChartChip;
using data::CityData;
using ChartMapTest = RulesFixture;

TEST_F(ChartMapTest, EveryCityStandsOnceOnTheChartsThatNeedIt) {
    const auto home = New<ChartMap>(), world = New<ChartMap>();
    home->Load(ChartChip::MAPFOLDER, u"japan.mab");
    world->Load(ChartChip::MAPFOLDER, u"world.mab");
    EXPECT_EQ(world->ViewRange(), velto::teskel::type::Rect(0, 0, world->Width() * 36, world->Height() * 36));

    int32_t cities = 0;
    for (const ChartChip& model : ChartChip::data()) {
        if (model.city_ == -1) continue;
        cities++;
        const CityData& city = CityData::Get(model.city_);
        EXPECT_EQ(home->GetModelNum(model.id_), city.Check(CityData::FLAG_NATIONAL) ? 1 : 0) << city.id_;
        // Stops the test on a miss, since the list is read at [0] below.
        ASSERT_EQ(world->GetModelNum(model.id_), 1) << city.id_;

        // Distances are measured between the points of a sprite set, which must be where the cities are.
        const auto point = R::Chart::ChartPoint()->GetSprites(city.position_[0])[1];
        EXPECT_EQ(world->GetModelList(model.id_)[0]->GetCenter(),
                  velto::teskel::type::Point(point.X, point.Y));
    }
    EXPECT_EQ(cities, CityData::data().Length());
}

TEST_F(ChartMapTest, ACityIsDrawnOnceItIsKnown) {
    // Counts calls, not pixels. Each run has its own recording, so the two counts do not add up.
    const auto callsToDraw = [] {
        host::RecordingDrawing drawing;
        velto::teskel::ui::Graphics g;
        app().chart_().RenderMapchips(g, true);
        return drawing.Calls().size();
    };
    CityData& city = CityData::Get(2);
    city.state_ = CityData::STATE_UNFINDED;
    const size_t without = callsToDraw();
    city.state_ = CityData::STATE_FINDED;
    EXPECT_GT(callsToDraw(), without);
}

TEST_F(ChartMapTest, AGameThatIsLoadedAtNightHasADarkChart) {
    SetTime(1, 5, 21);
    ui::AppData::SaveGame();
    // Noon before the load, so the dark chart must come from the saved 21 o'clock.
    SetTime(1, 5, 12);
    ui::AppData::LoadGame(saves().GetSaveSlot(false));
    EXPECT_EQ(int32_t{app().chart_().GetMapchip(0, 0).SurfaceColor()}, ChartMap::GetAmbientColor());
    // Equal colours alone would also pass if both were -1.
    EXPECT_NE(ChartMap::GetAmbientColor(), -1);
}

}  // namespace
}  // namespace tarnwick::chart
