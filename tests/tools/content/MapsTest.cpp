// The compiler of maps and plans, on sources of its own.
#include <gmock/gmock.h>

#include "framework/map/data/ChipObject.h"
#include "host/files/Files.h"
#include "tests/TemporaryFolder.h"
#include "tools/content/maps/Layout.h"
#include "tools/content/maps/MapArchive.h"
#include "tools/content/maps/Plans.h"

namespace tarnwick::content {
namespace {

using chips::Dir;
using chips::Point;
using chips::RouteKind;
using chips::data::FrameSet;
using testing::HasSubstr;

class MapsTest : public testing::Test {
protected:
    // Three models, known in the results by their numbers 4, 10 and 14. Grass has 3 as its usual
    // frame. The desk covers 2 x 1 cells, and its rotation lists a frame for up, right, down and
    // left, with -1 where it can't face: right is frame 0 and down is frame 4.
    MapsTest() {
        const auto twoWays = New<chips::data::ChipRotation>();
        twoWays->Frames = {-1, 0, 4, -1};
        for (const Model& model : {Model{"grass", 4, {1, 1}, 0, 3}, Model{"fence", 10, {1, 1}, 1},
                                   Model{"desk", 14, {2, 1}, 2, 0, twoWays, true}})
            models_.byName[model.name] = model;
        models_.sets = {{"season/flag", 1003}};
        // Eight frames for whatever set is asked about, so 7 is the last one that a plan may name.
        models_.frameCount = [](int32_t) { return 8; };
    }

    PlanReader Plan(const std::string& text) const {
        PlanReader reader(models_, chips::ViewMode::MakeIsometricView({60, 30}, 0));
        reader.Read(Source("plan", text));
        return reader;
    }
    auto Map(const std::string& text) const { return ReadLayout(Source("map", text), models_); }

    // A case passes only if reading throws a SourceError that contains the complaint. A text that
    // is accepted is reported by itself and the loop goes on, while an exception of another kind
    // ends the test.
    static void ExpectMistakes(auto read, std::initializer_list<std::pair<const char*, const char*>> cases) {
        for (const auto& [text, complaint] : cases) {
            try {
                read(text);
                ADD_FAILURE() << text;
            } catch (const SourceError& error) {
                EXPECT_THAT(error.what(), HasSubstr(complaint));
            }
        }
    }

    Models models_;
};

TEST_F(MapsTest, APlanTellsSidesPlacesAndObjects) {
    // Facing down is now frame 0 mirrored, as 10000 is added for a mirror, and no longer frame 4.
    // The rotation is shared with the model in models_, so this must come before the plan is read.
    models_.byName["desk"].rotation->Frames = {-1, 0, 10000, -1};
    // The drawing has a character for each side between cells, so 2 x 1 cells take 3 rows of 5.
    // The height stands before "frames 2-3" and still holds for those frames, while the groups
    // after that line belong to them alone.
    const auto structure = Plan(
                               "model desk\nsides\n|+W+_+|\n|>o~oD|\n|+.+^+|\nheight 4 at 1 0\n"
                               "stay 0 1.5 0.5 3 up\nwait 0 0 2 0 right\nqueue 0 inside straight every 6\n"
                               "object season/flag 2 to 5 hold 3 front\n"
                               "frames 2-3\ngroups 1 3\n")
                               .Structures()
                               .at(14);
    const FrameSet& set = structure->Frames[0];
    using enum RouteKind;
    // Sides go up, right, down, left, and Route has a rim of one cell around the model, so [1][1]
    // is the left cell. There W gives Stop, ~ gives Harf, the dot gives Move and > gives Stop, as
    // > can only be passed towards the right.
    EXPECT_EQ(set.Route[1][1], (FrameSet::Sides{Stop, Harf, Move, Stop}));
    EXPECT_EQ(set.Route[1][2], (FrameSet::Sides{None, Move, Stop, Harf}));
    // The same > seen from the rim cell outside: going right is allowed. Likewise ^ lets one in
    // from below.
    EXPECT_EQ(set.Route[1][0][Dir::RIGHT], Move);
    EXPECT_EQ(set.Route[2][2][Dir::UP], Move);
    // A cell keeps only its left and its upper wall. W is above cell 0; D is at the right edge of
    // cell 1 and is therefore stored as the left wall of column 2. D can be walked through, W
    // can't.
    EXPECT_EQ(set.Borders[0][0], (FrameSet::Walls{false, true}));
    EXPECT_EQ(set.Borders[0][2], (FrameSet::Walls{true, false}));
    EXPECT_EQ(set.UsageNodes()[0][0].Pos, Point(30, 15, 3));  // the middle of the anchor
    // A step in x moves a point by (30, 15) and a step in y by (-30, 15). From the stay at 1.5,
    // 0.5 to the wait at 0, 2 is -1.5 in x and +1.5 in y, so 90 to the left and no change in
    // height: 30 - 90 = -60.
    EXPECT_EQ(set.QueueNodes()[0][0].Pos, Point(-60, 15));
    EXPECT_EQ(set.Queue[0].Interval, 6);
    EXPECT_EQ(set.Objects[0]->Seb, 1003);
    // "hold 3" is stored as one less.
    EXPECT_EQ(set.Objects[0]->PlayWait, 2);

    EXPECT_EQ(structure->Frames[1].Height[0][1], 4);
    EXPECT_EQ(structure->Frames[1].Groups[0][0].Length(), 2);
    EXPECT_EQ(set.Groups[0][0].Length(), 0);

    const auto fence = Plan("model fence\njoin 0\njoin 5 down up\njoin 6 up-right\n").MergeSets().at(0);
    EXPECT_EQ(fence->frames_[13], 5);
    EXPECT_EQ(fence->frames_[5], 6);
}

// A mistake is told with the line it stands on. What shows only when a plan is seen as a whole,
// such as places that don't fit its turned frames or a join without its basic frame, is told with
// the line of the model.
TEST_F(MapsTest, MistakesInPlansAreNamedWithTheirLine) {
    // Some cases sit right at a limit: frame 8 is one past the last of 8, a place at 2.5 is off a
    // desk 2 wide, and frame 4 belongs to the desk facing down. A blind from 50 to 50 has no
    // width. Numbers end at 9999, below the 10000 that marks a mirror.
    ExpectMistakes(
        [&](const char* text) { Plan(text); },
        {{"passing", "plan:1: a line \"model"},
         {"model dsek", "plan:1: there is no model"},
         {"model desk\nmodel desk", "plan:2: desk has a plan"},
         {"model desk grass", "one size"},
         {"model desk\nsides\n|+.+|\n|.o.|\n|+.+|", "plan:2: desk needs 3 rows of 5"},
         {"model grass\nsides\n|+.+|\n|^o.|\n|+.+|", "plan:4: \"^\" is no such side"},
         {"model desk\nstay 0 2.5 0 0 up", "plan:2: this place isn't on desk"},
         {"model desk\nstay 1 1 1 0 up", "plan:2: group 0 has no place"},
         {"model desk\nwait 0 1 1 0 up", "plan:2: group 0 has no place"},
         {"model desk\nstay 0 1 1 0 north", "up, right, down, left"},
         {"model desk\nobject 8", "plan:2: there is no frame 8"},
         {"model desk\nframes 4", "plan:2: a turned frame"},
         {"model grass\nframes 1-3\nframes 3", "plan:3: frame 3 comes twice"},
         {"model grass\nframes 0-8", "plan:2: there is no frame 8"},
         {"model grass\nframes 0-2000000000", "plan:2: \"2000000000\" is beyond 9999"},
         {"model grass\nframes 20000", "plan:2: \"20000\" is beyond 9999"},
         {"model desk\nstay 0 1 1 0 up\nframes 1-2", "plan:1: places, walls and objects of desk"},
         {"model desk\nblind 0 0 150 100", "plan:2: 150 should be from 0 to 100"},
         {"model grass\nobstacles\n|...|\n|.#.|\n|...|\nstay 0 0.5 0.5 0 up", "plan:6: an obstacle"},
         {"model desk\nblind 50 0 50 100", "plan:2: this hides nobody"},
         {"model fence\njoin 1 up", "plan:1: what joins needs"},
         {"model fence\njoin 1 up down-left", "plan:2: the map doesn't look"}});
}

TEST_F(MapsTest, ABuildingIsDrawnOverAllItsCellsAndStoredAtItsAnchor) {
    // Four D in a row are two desks side by side, and the two d below each other are one desk
    // turned down, which is 1 wide and 2 high.
    const auto cells =
        Map("f = grass 1 fence mirror\nD = grass desk\nd = desk facing down\n_ =\n"
            "rows\n|DDDDd|\n|f___d|");
    // Lists a cell as model:frame from the top down, so the fence comes before the grass it stands
    // on.
    const auto at = [&](int32_t x, int32_t y) {
        std::string text;
        for (const auto [model, frame] : cells[y][x])
            text += std::to_string(model) + ":" + std::to_string(frame) + " ";
        return text;
    };
    EXPECT_EQ(at(0, 1), "10:10000 4:1 ");
    // Columns 2 and 3 hold one desk. It is stored in its last cell, so this one shows only the
    // grass, in its usual frame 3.
    EXPECT_EQ(at(2, 0), "4:3 ");
    EXPECT_EQ(at(3, 0), "14:0 4:3 ");
    // The turned desk covers this cell too, but its anchor is the lower one. With no ground given
    // for d, nothing is left here.
    EXPECT_EQ(at(4, 0), "");
    EXPECT_EQ(at(4, 1), "14:4 ");
}

// Rows and columns of a complaint count differently: lines from 1, columns from 0. In DDD the
// first desk takes columns 0 and 1, and the D in column 2 is left without a partner.
TEST_F(MapsTest, MistakesInMapsAreNamedWithTheirLine) {
    ExpectMistakes([&](const char* text) { Map(text); },
                   {{". = grass", "needs a line \"rows\""},
                    {". = grass\n. = fence", "map:2: . has a meaning"},
                    {". = grass\nrows\n||", "map:3: rows of letters"},
                    {". = desk grass", "map:1: nothing lies on top"},
                    {". = desk facing up", "map:1: desk can't face"},
                    {". = grass\nrows\n|..|\n|.|\n|..|", "map:4: this row"},
                    {". = grass\nrows\n|..|\n|.x|", "map:4: \"x\" in column 1 has no meaning"},
                    {"D = desk\nrows\n|DDD|", "map:3: \"D\" in column 2 must fill 2 x 1"}});
}

TEST_F(MapsTest, MistakesInSettingsAreNamedWithTheirLine) {
    const TemporaryFolder sources;
    // Writes the same setting file anew for each case. Empty models and a palette of one colour
    // are enough, because the cases are refused for what their settings say.
    const auto make = [&](std::string_view text) {
        host::Files::Write(sources / "maps/attic/setting.txt", host::Bytes(text.begin(), text.end()));
        MapArchive(sources.Path(), "attic").Make({}, Palette(Source("colours", "r red #ff0000")), {});
    };
    ExpectMistakes(make,
                   {{"table ChipModel", "setting.txt:1: a setting needs"},
                    {"view top 60 30\nqueues -3", "setting.txt:2: -3 should be from 1"},
                    {"table Boxes\nview top 60 30", "setting.txt:1: the models of attic are no Boxes"}});
}

}  // namespace
}  // namespace tarnwick::content
