// "content check" on the game's own content, after a few things in it have lost something.
#include <gmock/gmock.h>

#include "tests/tools/ToolTest.h"

namespace tarnwick::content {
namespace {

class NeedsTest : public ToolTest {
protected:
    // The tests damage the content, so they work on a full copy.
    NeedsTest() : ToolTest("content") {
        std::filesystem::copy(SourcePath("content"), folder_ / "content",
                              std::filesystem::copy_options::recursive);
    }

    // Changes the first match only, and later calls build on earlier ones. If the text isn't
    // there, find returns npos and replace throws, so a test stops when the game's content has
    // moved on, instead of checking files that it didn't change.
    void Replace(const std::string& file, const std::string& from, const std::string& to) {
        std::string text = Read("content/" + file);
        Write("content/" + file, text.replace(text.find(from), from.size(), to));
    }
};

// One run has to report all these losses, so the check may not stop at the first. The toilet's
// place moves to group 0 and leaves group 1 empty, and the bar gets one place more than the exact
// number it needs.
TEST_F(NeedsTest, TheCheckNamesWhatAVisitWouldMiss) {
    Replace("archives/chip/cafe.plan", "object 3", "");
    Replace("archives/chip/toilet.plan", "stay 1", "stay 0");
    Replace("archives/chip/bar.plan", "object", "stay 0 1 0.8 0 up\nobject");
    // The post gets the pictures of another set, which has no frame 6.
    Replace("tables/facilities/leisure.txt", "seb postoffice", "seb arrival_counter");
    Replace("tables/facilities/terminal.txt", "rotation up 0\n", "rotation down 0\n");
    std::filesystem::remove(folder_ / "content/archives/chip/shrine.plan");

    const Result result = Run("check");
    EXPECT_NE(result.Status, 0);
    for (const char* complaint : {"cafe needs object 2", "toilet needs a place to stay in group 1",
                                  "bar needs exactly 2 to stay in group 0", "post needs frame 6",
                                  "entrance needs rotation up 0", "shrine needs a place to stay in group 0"})
        EXPECT_THAT(result.Output, testing::HasSubstr(complaint));
}

// The content stays readable here, but something in it can't be reached, can be had too often or
// leaves the player stuck.
TEST_F(NeedsTest, TheCheckNamesDeadEndsAndTraps) {
    Replace("tables/story/errands.txt", "[special] 20", "");
    Replace("tables/story/honours.txt", "[money] $0", "");
    Replace("tables/story/opening.txt", "[special] 27", "");
    // Pointing a script at another name leaves the old one without a source. The same is done
    // below to sweets and pizza.
    Replace("tables/story/flying.txt", "[quest] international", "[quest] publicity");
    Replace("tables/requests/investments.txt", "[build] sweets", "[build] bento");
    Replace("tables/requests/investments.txt", "[build] nap_room", "");
    // The [build] taken out above comes back in an errand, right behind the quest of the same
    // name. That must not count as a way to get the nap room.
    Replace("tables/story/errands.txt", "[quest] nap_room", "[quest] nap_room\n        [build] nap_room");
    Replace("tables/items/research.txt", "[goods] pizza", "[goods] tea");
    // Only the last of the three powers changes, and the complaint has to name the third.
    Replace("tables/items/items.txt", "power 100 30 0", "power 100 30 100");
    Replace("tables/people.txt", "customer group resident", "customer group");
    Replace("tables/world/cities/13_aurora_point.txt", "[customer] explorer", "");
    // Without this flag the control tower could be had more than once, which the check must
    // refuse.
    Replace("tables/facilities/airfield.txt", "flags unique\n", "\n");
    Replace("tables/facilities/gardens.txt", "salePriceInit 50_000", "buildPrice 50_000");
    Replace("tables/story/honours.txt", "[gift] cherry", "");
    // This was the condition that a hangar stands. Without it the event could hand over its
    // aircraft too early.
    Replace("tables/story/opening.txt", "        buildnum(hangar) >= 1\n", "");
    // The script still contains its [airplane], but only behind a rank. The check has to notice
    // the condition and not just look for the command.
    Replace("tables/items/research.txt", "[airplane] heron", "IF rank > 5 THEN [airplane] heron");
    Replace("tables/world/chart.txt", "city saltby", "city harrowmere");
    // A single new facility that must draw two complaints: it has no payChargeFrame, and nobody
    // can build it.
    Write("content/tables/kites.txt",
          "facility 200 kite_shop\n    like shop\n    name 凧屋 | Kite Shop\n    seb cafe\n    flags init\n");

    const Result result = Run("check");
    EXPECT_NE(result.Status, 0);
    for (const char* complaint :
         {"event fair_result: without [special] 20", "event ranking_prize: without [money]",
          "no script opens the ranks", "request international: nothing", "facility immigration: nothing",
          "facility sweets: nothing", "facility nap_room: nothing", "goods pizza: nothing",
          "effect fresh_paint: its third power", "character choir: a group", "character explorer: nothing",
          "facility control_tower: each", "facility lighthouse: the shop sells each one",
          "event getstart2_gift: without [gift]", "event first_aircraft: its [airplane]",
          "item study_heron: the shop waits", "city saltby: no route chart",
          "facility kite_shop: without a payChargeFrame", "facility kite_shop: nobody can build it"})
        EXPECT_THAT(result.Output, testing::HasSubstr(complaint));
    // The cafe is unchanged, and the kite shop only borrows its pictures, so the faults of the
    // shop must not be blamed on it.
    EXPECT_THAT(result.Output, testing::Not(testing::HasSubstr("facility cafe")));
}

TEST_F(NeedsTest, TheCheckNamesPicturesThatNobodyHasDrawn) {
    // The city asks for a frame that its icon set doesn't have, whereas the files removed below
    // are missing altogether.
    Replace("tables/world/cities/02_saltby.txt", "icon 2\n", "icon 14\n");
    for (const char* file : {"head/head10.pic", "gadget/img_16.pic", "resident/img_11.pic",
                             "chart/chart_view.set", "sound/bell.tune"})
        std::filesystem::remove(folder_ / ("content/archives/" + std::string(file)));

    const Result result = Run("check");
    // A lost picture is named by those who use it: without head10.pic it is the baker who lacks
    // picture 10 of head. The chart and the sound are named by their own paths.
    for (const char* complaint :
         {"city saltby: com/city_icon has no frame 14", "character baker: picture 10 of head",
          "goods pizza: picture 16 of gadget", "character inspector: picture 11 of resident",
          "set chart/chart_view has no source", "sound sound/bell has no source"})
        EXPECT_THAT(result.Output, testing::HasSubstr(complaint));
    // A city whose icon wasn't touched must stay out of the report.
    EXPECT_THAT(result.Output, testing::Not(testing::HasSubstr("city harrowmere")));
}

}  // namespace
}  // namespace tarnwick::content
