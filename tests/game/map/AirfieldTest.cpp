// Runways, the lanes of the apron, the ways of aircraft, and the mood that reaches them.
#include "base/Finally.h"
#include "game/map/RunwayTemplate.h"
#include "game/ui/Fukidashi.h"
#include "tests/game/map/MapFixture.h"

namespace tarnwick::map {
namespace {

class AirfieldTest : public MapFixture {
protected:
    // The frames of the pieces from the left, in the row of this anchor.
    static std::vector<int32_t> Lines(int32_t xi, int32_t yi, int32_t pieces) {
        std::vector<int32_t> frames;
        // A piece of apron is two cells wide, so seven pieces from x = 24 stand at 24, 26 and on
        // to 36.
        for (int32_t i = 0; i < pieces; i++)
            frames.push_back(airport().GetMapchip(xi + 2 * i, yi).Frame());
        return frames;
    }
    // The middle of a piece of two by two cells lies STEP_Y above the centre of its anchor cell on
    // the screen.
    static Point MiddleAt(int32_t xi, int32_t yi) {
        return airport().GetCellCenter(xi, yi) - Point(0, GameMap::STEP_Y);
    }
};

TEST_F(AirfieldTest, ASpotGetsItsLanesWhenItIsFinished) {
    const auto site = airport().Build(ChipModel::ID_SPOT, 26, 30).Building();
    ASSERT_TRUE(site->IsConstructing());
    site->CompleteWorking();
    EXPECT_THAT(Lines(24, 28, 7), ElementsAre(4, 7, 1, 1, 1, 1, 5));
}

TEST_F(AirfieldTest, LanesLeadFromBothTaxiwaysToEverySpot) {
    EXPECT_THAT(Lines(24, 28, 7), testing::Each(0));
    const auto spot = Place(ChipModel::ID_SPOT, 26, 30);
    EXPECT_THAT(Lines(24, 28, 7), ElementsAre(4, 7, 1, 1, 1, 1, 5));
    EXPECT_EQ(airport().GetMapchip(30, 30).Frame(), 0);
    EXPECT_EQ(airport().planeCorrectMap_[28][30], 150);
    EXPECT_EQ(airport().planeCorrectMap_[27][30], 200);
    ExpectAsIfLoaded();

    const RunWay& runway = *airport().runways_.at(0);
    std::vector<Location> cells;
    // The answer lists the turns and the goal but not the start, and cells gets the squares
    // passed. Four rows, ten columns and two more rows are 16 steps, and the first cell makes 17.
    EXPECT_THAT(airport().GetPlaneRoute(MiddleAt(36, 24), spot->GetCenter(), cells, -1),
                ElementsAre(MiddleAt(36, 28), MiddleAt(26, 28), spot->GetCenter()));
    EXPECT_EQ(cells.size(), 17u);
    EXPECT_THAT(airport().GetPlaneRoute(spot->GetCenter(), runway.GetStandByPoint(), cells, -1),
                ElementsAre(MiddleAt(26, 28), MiddleAt(24, 28), runway.GetStandByPoint()));
    const Point nearby = spot->GetCenter() + Point(2, 1), faraway(-5000, 0);
    EXPECT_THAT(airport().GetPlaneRoute(spot->GetCenter(), nearby, cells, -1), ElementsAre(nearby));
    EXPECT_EQ(cells.size(), 1u);
    // Without a way the goal still comes back as the one point, so it is the empty list of cells
    // that tells there was none.
    EXPECT_THAT(airport().GetPlaneRoute(spot->GetCenter(), faraway, cells, -1), ElementsAre(faraway));
    EXPECT_TRUE(cells.empty());

    // Cut off from the far taxiway, the stand keeps its lane to the near one.
    Remove(32, 28);
    EXPECT_THAT(Lines(24, 28, 4), ElementsAre(4, 3, 0, 0));
    Remove(26, 30);
    EXPECT_THAT(Lines(24, 28, 4), testing::Each(0));
}

TEST_F(AirfieldTest, LanesGoAroundWhatIsPutOnThem) {
    const Rect apron(20, 20, 24, 14);
    const auto before = FramesOf(ChipModel::ID_APRON, apron);
    RulesFixture::Place(kFlowerBox, 28, 28);
    const auto edited = FramesOf(ChipModel::ID_APRON, apron);
    EXPECT_NE(edited, before);
    // The flag asks for the lanes to be worked out once more, and that has to agree with what the
    // edit left.
    airport().updateApron_ = true;
    airport().UpdateApron();
    EXPECT_EQ(edited, FramesOf(ChipModel::ID_APRON, apron));
}

TEST_F(AirfieldTest, EachKindOfRunwayLeadsToASpotAndCanBeTakenUp) {
    // On cleared land: its last cell, the piece of apron before its far taxiway, and a spot behind that.
    constexpr struct {
        Location end, apron, spot;
        int32_t lines, facing;
    } kKinds[RunWay::kPatterns] = {
        {{19, 7}, {18, 9}, {18, 11}, 2, Dir::UP},
        {{19, 11}, {18, 7}, {18, 5}, 2, Dir::DOWN},
        {{11, 19}, {7, 6}, {5, 6}, 1, Dir::RIGHT},
        {{7, 19}, {9, 6}, {11, 6}, 1, Dir::LEFT},
    };
    {
        // The braces end the batch before the survey below, so that it sees the cleared land with
        // its derived values up to date.
        const GameMap::Batch batch(airport());
        for (const auto [x, y] : CellsOf({2, 2, 20, 20}))
            airport().Destruct(airport().GetMapchip(x, y));
    }
    ASSERT_EQ(std::ssize(app().runwayTemplate_), RunWay::kPatterns);
    const auto before = Survey(airport());
    for (int32_t pattern = 0; const auto& [end, apron, spotCell, lines, facing] : kKinds) {
        SCOPED_TRACE(pattern);
        const Ref<RunWay> runway = airport().BuildRunway(pattern++, end);
        const auto spot = Place(ChipModel::ID_SPOT, spotCell.Xi, spotCell.Yi);
        EXPECT_FALSE(app().CheckRunwayConnect(*runway, spot));
        // Frame 2 is a lane along a column, as where apron and spot share x = 18, and frame 1 a
        // lane along a row, as where they share y = 6.
        EXPECT_EQ(Place(ChipModel::ID_APRON, apron.Xi, apron.Yi)->Frame(), lines);
        EXPECT_TRUE(app().CheckRunwayConnect(*runway, spot));
        EXPECT_FALSE(app().CheckRunwayConnect(*airport().runways_[0], spot));

        // From its exit to the spot, and from where one waits to the start, all four cells are paved.
        int32_t looks;
        // GetStandByPoint() also fills looks, so the direction can be checked once this list is
        // made and not before.
        const std::pair<Point, Point> ways[] = {{runway->exit_, spot->GetCenter()},
                                                {runway->GetStandByPoint(looks), runway->GetStartPoint()}};
        EXPECT_EQ(looks, facing);
        for (std::vector<Location> cells; const auto& [from, to] : ways) {
            airport().GetPlaneRoute(from, to, cells, -1);
            EXPECT_FALSE(cells.empty());
            for (const Location& cell : cells)
                EXPECT_NE(airport().ModelAt(cell.Xi, cell.Yi), ChipModel::ID_GRASS)
                    << cell.ToString().ToUtf8();
        }
        EXPECT_EQ(airport().GetRunway(runway->GetId()), runway);
        EXPECT_EQ(airport().GetRunway(runway->GetStartPoint().X, runway->GetStartPoint().Y), runway);
        ExpectAsIfLoaded();

        // The runway goes first while spot and apron still stand, which shows that the lane piece
        // falls back to frame 0 by itself. After that the land must match the survey, or the next
        // kind would start from leftovers.
        airport().Destruct(*runway);
        EXPECT_EQ(airport().GetMapchip(apron.Xi, apron.Yi).Frame(), 0);
        Remove(apron.Xi, apron.Yi);
        Remove(spotCell.Xi, spotCell.Yi);
        ExpectSame(Survey(airport()), before);
    }
    EXPECT_EQ(airport().runways_.size(), 1u);
}

TEST_F(AirfieldTest, TheFirstRunwayIsItsTemplate) {
    const RunWay& runway = *airport().runways_.at(0);
    EXPECT_EQ(runway.GetId(), 22230);
    const auto& chips = app().runwayTemplate_[runway.pattern_]->chips_[0];
    for (const auto [x, y] : CellsOf(runway.Cells())) {
        const RunwayTemplate::Chip& chip = chips[y - runway.start_.Yi][x - runway.start_.Xi];
        // The runway's rectangle also holds cells that aren't part of it, marked -1 in the
        // template; no runway may be found there.
        EXPECT_EQ(airport().GetRunway(Location(x, y)) != nullptr, chip.modelId_ != -1);
        if (chip.Model()) {
            EXPECT_THAT(FramesOf(chip.modelId_, {x, y, 1, 1}), ElementsAre(chip.frame_));
        }
    }
}

TEST_F(AirfieldTest, GardensRaiseARunwaysMood) {
    ChipModel& flowers = ChipModel::Get(kFlowerBox);
    // These are references into the shared model, so assigning the tuple changes the model itself,
    // while shipped holds copies. Without restore, later tests in the same process would meet
    // other flowers.
    auto settings = std::tie(flowers.mood_, flowers.moodRange_, flowers.moodReduce_, flowers.moodAllRange_);
    const std::tuple<int32_t, int32_t, bool, bool> shipped = settings;
    const Finally restore([&, lists = ChipModel::allRangeMoods_] {
        settings = shipped;
        ChipModel::allRangeMoods_ = lists;
    });
    settings = std::tuple(10, 4, true, false);
    // With a range of 4, distances 0 and 1 count in full, and each further cell takes a quarter
    // off: 75, 50, 25, and nothing at 5.
    for (int32_t distance = 0; const int32_t ratio : {100, 100, 75, 50, 25, 0}) {
        EXPECT_EQ(
            GameMap::GetMoodEffectRatio({20, 30}, flowers, 0, airport().GetMapchip(20 + distance++, 30)),
            ratio);
    }

    RunWay& runway = *airport().runways_.at(0);
    EXPECT_EQ(runway.GetLandingFeeBonus(), 0);
    EXPECT_EQ(runway.fukidashiId_, -1);
    Place(kFlowerBox, 30, 26);  // between the taxiways, two cells from the runway
    // Two cells away, 75 percent of 10 is 7.5, and the fraction is dropped.
    EXPECT_EQ(runway.GetLandingFeeBonus(), 7);
    EXPECT_EQ(runway.fukidashiId_, ui::Fukidashi::MOOD_UP);
    airport().Replace(30, 26, 43, 39, -1);
    EXPECT_EQ(runway.GetLandingFeeBonus(), 0);
    EXPECT_EQ(runway.fukidashiId_, ui::Fukidashi::MOOD_DOWN);

    // A garden that is felt everywhere gives 5, 4, 3, 2, 1, 1. Beside the runway, it doesn't count twice.
    flowers.moodAllRange_ = true;
    ChipModel::allRangeMoods_ = {&flowers};
    // Five boxes join the one moved to x = 43, so six shares add up to 16.
    for (int32_t x = 42; x > 37; x--)
        Place(kFlowerBox, x, 39);
    EXPECT_EQ(airport().envMood_, 16);
    EXPECT_EQ(runway.GetLandingFeeBonus(), 16);
    airport().Replace(43, 39, 30, 25, -1);
    // The box beside the runway counts with its own mood in place of a share, and the share that
    // drops out of the sum is the last one, 1.
    EXPECT_EQ(runway.GetLandingFeeBonus(), 16 - 1 + airport().GetBuildingFromLocation(30, 25)->GetMood());
}

}  // namespace
}  // namespace tarnwick::map
