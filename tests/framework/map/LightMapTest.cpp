/*
 * Checks how lamps and fixed colours become the colours of the cells' corners and surfaces, and
 * where walls stop the light. Each case opens an update with a base colour, adds lamps or borders,
 * and reads the chips after the update has ended. Lamps light the corners first, and a surface
 * then takes the mean of its corners, so a cell also depends on corners that belong to its
 * neighbours. The cases go from one lamp with exact numbers, through lighting parts of the map
 * again, to shadows.
 */
#include "framework/map/draw/LightMap.h"

#include <random>

#include "tests/framework/map/MapFixture.h"

namespace tarnwick::velto::framework::map {
namespace {

using teskel::type::Color;

class LightMapTest : public MapFixture {
protected:
    static constexpr Color kDusk{10, 20, 30};

    LightMap& Light() const { return *map_->Light(); }
    // A cell is 60 wide here, so 30 to the right of its position is the upper tip of the diamond.
    // A lamp there lights the cell's PointColor at full strength.
    Point Corner(int32_t xi, int32_t yi) const { return map_->GetCellPosition(xi, yi) + Point(30, 0); }
    std::vector<int32_t> Colors() const {
        std::vector<int32_t> colors;
        for (const VfMapChip* chip : map_->Mapchips())
            colors.insert(colors.end(), {chip->SurfaceColor(), chip->PointColor()});
        return colors;
    }
};

TEST_F(LightMapTest, ALampFadesWithDistanceAndASurfaceTakesTheMeanOfItsCorners) {
    Light().BeginUpdate(kDusk);
    // The lamp is added to the dusk and each channel stops at 255: 10 + 100, 20 + 200, and 30 +
    // 240 cut to 255.
    Light().AddPointLight(Corner(5, 5), 100, 200, 240, 60);
    Light().SetSurfaceColor(0, 0, 1, 2, 3);
    Light().SetPointColor(11, 11, 40, 40, 40);
    Light().EndUpdate();

    EXPECT_EQ(Chip(5, 5).PointColor(), Color(110, 220, 255));
    EXPECT_EQ(Chip(6, 4).PointColor(), kDusk) << "just at the radius";
    // On the screen (6,5) is 30 across and 15 down from the lamp, about 33.5 away, but (6,6) is
    // straight below at 30. The nearer one must be brighter.
    const int32_t beside = Chip(6, 5).PointColor().R() - 10, below = Chip(6, 6).PointColor().R() - 10;
    EXPECT_TRUE(0 < beside && beside < below && below < 100) << beside << " " << below;
    EXPECT_EQ(Chip(5, 5).SurfaceColor().R(), 10 + (100 + 2 * beside + below) / 4);
    EXPECT_EQ(Chip(0, 0).SurfaceColor(), Color(1, 2, 3));
    // Its other three corners lie off the map and are left out of the mean. The fixed point colour
    // of 40 is added to the dusk, whereas the fixed surface colour of (0,0) is taken as it is.
    EXPECT_EQ(Chip(11, 11).SurfaceColor(), Color(50, 60, 70)) << "it has one corner on the map";
    EXPECT_THROW(Light().UpdatingPointColor(), Exception);
}

TEST_F(LightMapTest, LightingAPartAnewGivesWhatLightingAllDoes) {
    // The fixed seed gives the same lamps and areas in each run. Lamps are drawn from cell -1 to
    // 12, so some stand just off the map and still shine into it.
    std::mt19937 chance(7);
    const auto below = [&](int32_t end) {
        return static_cast<int32_t>(chance() % static_cast<uint32_t>(end));
    };
    std::vector<Point> lamps(9);
    for (Point& lamp : lamps)
        lamp = Corner(below(14) - 1, below(14) - 1) + Point(below(30), below(15));
    const auto light = [&](const Rect& area) {
        Light().BeginUpdate(area, kDusk);
        for (const Point& lamp : lamps)
            Light().AddPointLight(lamp, 30, 20, 10, 90);
        Light().EndUpdate();
    };
    light(map_->Bounds());
    const std::vector<int32_t> whole = Colors();

    for (int32_t i = 0; i < 40; i++) {
        const Rect area = Overlap({below(12), below(12), 1 + below(5), 1 + below(5)}, map_->Bounds());
        // The cells are blanked first, or a part that wasn't lit at all would still show the right
        // old colours. Comparing the whole map also shows that cells outside the area kept theirs.
        for (const auto [x, y] : CellsOf(area))
            Chip(x, y).SetSurfaceColor(0), Chip(x, y).SetPointColor(0);
        light(area);
        ASSERT_EQ(Colors(), whole) << area.ToString().ToUtf8();
    }
}

TEST_F(LightMapTest, OnlyTheWallsOfTheListedModelsCastShadows) {
    // One wall along a whole column, on the left of its cells, and a short one before two cells of a row.
    for (int32_t y = 0; y < 12; y++)
        map_->BuildAtOnce(kWall, 4, y, 1);
    for (const int32_t x : {5, 6})
        map_->BuildAtOnce(kWall, x, 6, 0);
    const auto reaches = [&](int32_t model, const Location& lamp, const Location& corner) {
        Light().BeginUpdate(kDusk);
        Light().AddBorderLines(std::array{model, 999});
        Light().AddPointLight(map_->GetCellCenter(lamp), 99, 99, 99, 150);
        Light().EndUpdate();
        return Chip(corner.Xi, corner.Yi).PointColor() != kDusk;
    };
    // A corner on the wall's own line is lit and the one behind it is dark, as with (4,3) and
    // (3,3). The short wall ends at column 7, so the ray from (7,8) to (8,6) passes beside it.
    const struct {
        Location lamp, corner;
        bool lit;
    } cases[] = {{{5, 3}, {4, 3}, true}, {{5, 3}, {3, 3}, false}, {{5, 11}, {3, 11}, false},
                 {{5, 8}, {6, 7}, true}, {{5, 8}, {6, 6}, false}, {{7, 8}, {8, 6}, true}};
    for (const auto& c : cases) {
        EXPECT_EQ(reaches(kWall, c.lamp, c.corner), c.lit) << c.corner.ToString().ToUtf8();
        // No fence stands on the map, so nothing casts a shadow. This also shows that the dark
        // corners above are within the lamp's radius.
        EXPECT_TRUE(reaches(kFence, c.lamp, c.corner));
    }
}

}  // namespace
}  // namespace tarnwick::velto::framework::map
