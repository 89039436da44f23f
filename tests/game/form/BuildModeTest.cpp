// Building, moving and demolishing on the map, and how the airport changes.
#include "framework/map/data/ChipObject.h"
#include "framework/script/ScriptEngine.h"
#include "game/component/PopupMessage.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/items/GoodsData.h"
#include "game/data/items/ItemData.h"
#include "game/form/play/build/Screen.h"
#include "game/game/Human.h"
#include "game/game/HumanTask.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/building/services/Labo.h"
#include "game/ui/DataPack.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/game/BuildFixture.h"

namespace tarnwick::form {
namespace {

using namespace build;
using BuildMode = BuildFixture;

// Plays the build screen through taps, keys and direct calls, and checks what changes on the map,
// in the money and in the flights. A facility's place is named by the cursor's cell, the lower
// right one of its footprint: a bench selected at (30, 36) also stands on (29, 36). Judge and its
// relatives give a verdict on a plan without building it, while SelectAt acts as the player does
// and may open a question. Spent gives what was paid since it was last asked, so the order of
// those checks matters.
constexpr int32_t kTurned = 10'000, kFountain = 120;

TEST_F(BuildMode, EachModelFitsWhereItsRulesAllow) {
    // The land ends at column 43, so an indoor model there has no column left for its wall, while
    // the outdoor form of a plant needs none. At (38, 25) the ring of walls would cover columns 37
    // to 39 and rows 24 to 26, and its corner (37, 24) is runway.
    const struct {
        int32_t model, frame;
        Location at;
        bool fits;
        const char* why;
    } kCases[] = {
        {M::ID_POLICE, 0, {30, 36}, true, "on the floor"},
        {M::ID_POLICE, 0, {40, 34}, true, "on grass, with a floor of its own"},
        {M::ID_POLICE, 0, {36, 36}, true, "in the wall, which moves out"},
        {M::ID_POLICE, 0, {24, 28}, true, "on the apron"},
        {M::ID_POLICE, 0, {43, 34}, false, "no land for its wall"},
        {M::ID_POLICE, 0, {10, 30}, false, "in the wilderness"},
        {M::ID_POLICE, 0, {-1, 30}, false, "off the map"},
        {M::ID_POLICE, 0, {30, 24}, false, "on the runway"},
        {M::ID_POLICE, 0, {38, 25}, false, "its wall's corner on the runway"},
        {M::ID_POLICE, 0, {28, 33}, false, "on the gate"},
        {M::ID_POLICE, 0, {28, 31}, false, "before the gate"},
        {M::ID_POLICE, 0, {27, 32}, false, "in the wall beside the gate"},
        {M::ID_POLICE, 0, {27, 33}, true, "indoors beside the gate"},
        {M::ID_POLICE, 0, {33, 31}, false, "before the exit"},
        {M::ID_POLICE, 0, {32, 32}, false, "in the wall beside the exit"},
        {M::ID_POLICE, 0, {33, 33}, true, "behind the exit"},
        {M::ID_POLICE, 0, {33, 30}, false, "with its wall before it"},
        {M::ID_POLICE, 0, {30, 38}, true, "behind the entrance"},
        {M::ID_BENCH, 0, {30, 36}, true, "an indoor garden indoors"},
        {M::ID_BENCH, 0, {40, 34}, false, "and in the open"},
        {M::ID_BENCH, 0, {29, 33}, false, "its far end on the gate"},
        {M::ID_BENCH, kTurned, {29, 34}, true, "turned, beside it"},
        {kFlowerBox, 0, {30, 36}, true, "a plant indoors"},
        {kFlowerBox, 0, {43, 34}, true, "its outdoor form needs no wall"},
        {kFlowerBox, 0, {34, 39}, false, "that form in the last wall"},
        {M::ID_LABO, 0, {40, 34}, true, "on grass"},
        {M::ID_LABO, 0, {30, 36}, false, "an outdoor building indoors"},
        {M::ID_LABO, 0, {37, 36}, false, "half in the wall"},
        {M::ID_SPOT, 0, {26, 30}, true, "beside the apron"},
        {M::ID_SPOT, 0, {26, 29}, false, "half on it"},
        {M::ID_APRON, 0, {38, 28}, true, "more apron"},
        {M::ID_APRON, 0, {37, 28}, false, "over the old"},
        {M::ID_BOARDING_GATE, 0, {31, 33}, true, "in the back wall"},
        {M::ID_BOARDING_GATE, 0, {29, 33}, true, "next to another"},
        {M::ID_BOARDING_GATE, 0, {32, 33}, true, "next to the exit"},
        {M::ID_BOARDING_GATE, 0, {31, 34}, false, "all indoors"},
        {M::ID_BOARDING_GATE, 0, {34, 39}, false, "in the front wall"},
        {M::ID_BOARDING_GATE, kTurned, {26, 35}, true, "turned, in the left wall"},
        {M::ID_BOARDING_GATE, kTurned, {36, 35}, false, "turned, in the right wall"},
        {M::ID_BOARDING_EXIT, 0, {31, 32}, true, "in the back wall"},
        {M::ID_BOARDING_EXIT, 0, {25, 32}, false, "in its corner"},
        {M::ID_BOARDING_EXIT, 0, {25, 35}, false, "sideways in the left wall"},
        {M::ID_BOARDING_EXIT, kTurned, {25, 35}, true, "turned there"},
        {M::ID_ENTRANCE, 0, {34, 39}, true, "in the front wall"},
        {M::ID_ENTRANCE, 0, {40, 39}, true, "on grass at the fence"},
        {M::ID_ENTRANCE, 0, {40, 38}, false, "away from it"},
        {M::ID_ENTRANCE, 0, {21, 39}, false, "at the end of the land"},
        {M::ID_PARKING, 0, {40, 40}, true, "in the fence"},
        {M::ID_PARKING, 0, {35, 40}, true, "cutting into the empty terminal"},
        {M::ID_PARKING, 0, {40, 39}, false, "behind the fence"},
        {M::ID_PARKING, 0, {32, 40}, false, "over the entrance"},
        {M::ID_PARKING, 0, {21, 40}, false, "reaching into the wilderness"},
        {M::ID_PIER, 0, {48, 36}, true, "at the steps"},
        {M::ID_PIER, 0, {48, 37}, false, "elsewhere in the sea"},
        {M::ID_FLOOR, 0, {36, 36}, true, "a range may begin on a wall"},
        {M::ID_FLOOR, 0, {28, 33}, false, "but not on a facility"},
        {M::ID_FLOOR, 0, {43, 34}, false, "nor on the last column"},
        {M::ID_FLOOR, 0, {38, 24}, false, "nor beside the runway"},
    };
    for (const auto& place : kCases) {
        screen().BuildMode(&M::Get(place.model), nullptr, place.frame);
        Jump(place.at);
        screen().UpdateBuildPermission();
        EXPECT_EQ(screen().CheckBuildPermission(place.at.Xi, place.at.Yi), place.fits)
            << M::Get(place.model).name_.ToUtf8() << ": " << place.why;
    }

    screen().BuildMode(&M::Get(M::ID_SPOT), nullptr, -1);
    // The grid is indexed row first, so [30][26] is the cell (26, 30), which the table above
    // allows for a stand. One column further left the stand is no longer flush with the pieces of
    // apron.
    EXPECT_TRUE(screen().buildGrid_[30][26]) << "flush with a piece of apron";
    EXPECT_FALSE(screen().buildGrid_[30][25]);
}

TEST_F(BuildMode, AFacilityIsBuiltTurnedMovedAndDemolished) {
    ChipModel& bench = M::Get(M::ID_BENCH);
    ChooseModel(bench.id_);
    ASSERT_EQ(screen().state_, GameForm::STATE_BUILD);
    SelectAt({40, 34});
    EXPECT_FALSE(screen().BuildRun({40, 34}));
    EXPECT_EQ(Spent(), 0) << "not in the open";

    int32_t price = bench.GetBuildPrice();
    SelectAt({30, 36});
    EXPECT_EQ(Spent(), price);
    EXPECT_EQ(At(29, 36), bench.id_);

    // A tap elsewhere brings the cursor there, and one on the cursor builds.
    Turn();
    TapCell({32, 35});
    ASSERT_EQ(screen().GetCursorLocation(), Location(32, 35));
    EXPECT_EQ(Spent(), 0);
    price = bench.GetBuildPrice();
    TapCell({32, 35});
    EXPECT_EQ(Spent(), price);
    const Ref<Building> second = Facility(32, 34);
    ASSERT_TRUE(second);
    EXPECT_EQ(second->number_, 2);
    Back();

    ChooseMove();
    // Choosing the upper cell (32, 34) picks up the whole bench, and replaceFrom_ holds its cursor
    // cell (32, 35). It keeps that value when the target is taken, so the bench is still in hand
    // for the next try.
    SelectAt({32, 34});
    SelectAt({30, 36});
    EXPECT_EQ(screen().replaceFrom_, Location(32, 35)) << "the place is taken";
    Turn();
    // The drag starts on the cursor's own cell and so carries the cursor along. Letting go doesn't
    // build yet, which is why Return has to follow.
    Play("down " + Pixel(Location{30, 36}));
    for (const int32_t x : {31, 32, 33})
        Play("move " + Pixel(Location{x, 37}));
    Play("up " + Pixel(Location{33, 37}));
    ASSERT_EQ(screen().GetCursorLocation(), Location(33, 37));
    Keys({"Return"});
    EXPECT_EQ(second->GetFootprint(), Rect(32, 37, 2, 1));
    EXPECT_EQ(At(32, 34), M::ID_FLOOR);
    Back();

    ChooseDemolition();
    SelectAt({29, 36});
    EXPECT_EQ(At(30, 36), M::ID_FLOOR);
    EXPECT_EQ(Spent(), 0);
    Back();

    ChooseModel(bench.id_);
    SelectAt({30, 36});
    // Number 2 still belongs to the bench that was moved, and 1 was freed by the demolition, so
    // the new one gets 1 and not 3.
    EXPECT_EQ(Facility(30, 36)->number_, 1) << "the lowest that is free";
    S::SetMoney(bench.GetBuildPrice() - 1);
    SelectAt({30, 34});
    EXPECT_FALSE(Facility(30, 34));
}

TEST_F(BuildMode, NoFloorShutsInADoor) {
    // The first range would close in the exit at (33, 32), which opens to the row above it. The
    // second fills the hall and pushes its right wall out past column 36, which leaves the doors
    // as they are.
    const Filling around{M::Get(M::ID_FLOOR), 0, {31, 29}, {36, 35}},
        inside{around.model, 0, {26, 33}, {36, 38}};
    EXPECT_EQ(Judge(around).refusal, Refusal::BeforeDoor);
    EXPECT_TRUE(Judge(inside).IsAllowed());
}

TEST_F(BuildMode, AWayInIsShutByAWallOrAnotherFacility) {
    Place(M::ID_CAFE, 31, 36);
    // These placings are only plans. IsShutTowards asks of a single cell whether it would close
    // the way into the facility if that were built as planned.
    const Placing shop{M::Get(M::ID_CAFE), 0, {35, 38}}, door{M::Get(M::ID_ENTRANCE), 0, {34, 39}};
    EXPECT_FALSE(IsShutTowards(shop, {33, 38})) << "the floor";
    EXPECT_TRUE(IsShutTowards(shop, {36, 38})) << "the terminal's wall";
    EXPECT_TRUE(IsShutTowards(shop, {40, 34})) << "grass, where its own wall will stand";
    EXPECT_TRUE(IsShutTowards(shop, {31, 36})) << "another shop";
    EXPECT_FALSE(IsShutTowards(door, {34, 40})) << "the street, for an entrance";
    // The fourth value names the facility that is being moved. Its old cells count as free, since
    // it will have left them by the time it stands in the new place.
    const Placing moved{shop.model, 0, {31, 37}, Facility(31, 36).Get()};
    EXPECT_FALSE(IsShutTowards(moved, {31, 36})) << "where the shop itself has stood";
    // A walkway is open at its ends and closed along its sides, so the same cell (34, 37) shuts
    // the shop above it but not the one at its left end.
    Place(M::ID_MOVE_WALK, 34, 37);
    EXPECT_TRUE(IsShutTowards({shop.model, 0, {35, 36}}, {34, 37})) << "the rail of a walkway";
    EXPECT_FALSE(IsShutTowards({shop.model, 0, {33, 37}}, {34, 37})) << "its end";
}

TEST_F(BuildMode, AFacilityThatIsCutOffIsNamedRightAfterTheEdit) {
    const auto isNamed = [](const M& model) {
        const auto notice = component::PopupMessage::Get(u"unreachable");
        return notice && notice->Text.Contains(model.name_);
    };
    const M& cafe = M::Get(M::ID_CAFE);
    Place(cafe.id_, 35, 36);  // with doors below and at the wall
    ChooseModel(M::ID_BENCH);
    // The bench covers (34, 37) and (35, 37), the cells below the cafe. The cafe's other door
    // faces the wall, so no way in remains.
    SelectAt({35, 37});
    ASSERT_EQ(At(35, 37), M::ID_BENCH) << "without a question";
    EXPECT_TRUE(isNamed(cafe));
    Back();
    ChooseDemolition();
    SelectAt({35, 37});
    EXPECT_FALSE(isNamed(cafe));
}

TEST_F(BuildMode, ADoorThatIsCutOffSaysSoOnItsPage) {
    const auto says = [&](const Location& door) {
        SelectAt(door);
        EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
        // Collects what is drawn while it exists, so it has to be made before the frames run. The
        // labels stay in it after the window has closed.
        host::RecordingDrawing drawing;
        Frames(5);
        Close();
        return std::ranges::any_of(drawing.Of(host::DrawCall::Kind::Label), [](const auto& label) {
            return label.text.find(u"辿りつけ") != label.text.npos;
        });
    };
    constexpr Location kExit{33, 32}, kGate{28, 33};
    EXPECT_FALSE(says(kExit) || says(kGate));
    // The entrance at (31, 39) is two cells wide, so both cells behind it must turn to grass
    // before the doors across the hall are cut off.
    for (const int32_t beforeEntrance : {30, 31})
        Place(M::ID_GRASS, beforeEntrance, 38);
    EXPECT_TRUE(says(kExit) && says(kGate));
}

TEST_F(BuildMode, WhatStandsInTheWayIsNamedBeforeWallsAre) {
    Place(kFlowerBox, 33, 34);
    const Placing over{M::Get(kFlowerBox), 0, {33, 34}}, onGrass{M::Get(kFlowerBox), 0, {33, 31}};
    EXPECT_EQ(Judge(over).refusal, Refusal::Taken);
    EXPECT_EQ(Judge(onGrass).refusal, Refusal::BeforeDoor);
}

TEST_F(BuildMode, AFloorIsPaidByTheNewCellAndAsksBeforeItsWallsPushSomethingOut) {
    Place(kFlowerBoxOutside, 39, 35);
    ChooseModel(M::ID_FLOOR);
    SelectAt({34, 34});
    // The new floor ends at column 38, so its wall falls on column 39, where the plant stands.
    // That is why the question names the plant.
    SelectAt({38, 36});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    EXPECT_TRUE(As<SubForm>(forms().GetTopForm())->text_.Contains(M::Get(kFlowerBoxOutside).name_));
    Keys({"Return"});
    EXPECT_EQ(Spent(), 0);

    Keys({"Return"});
    Agree();
    // The range is 5 by 3 cells, but columns 34 and 35 are hall already. That leaves columns 36 to
    // 38 on three rows, which makes 9 cells to pay.
    EXPECT_EQ(Spent(), 9 * M::Get(M::ID_FLOOR).GetBuildPrice());
    EXPECT_EQ(At(36, 35), M::ID_FLOOR);
    EXPECT_EQ(At(39, 35), M::ID_WALL);
    EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
    Back();

    ChooseDemolition();
    SelectAt({36, 34});
    SelectAt({46, 36});
    EXPECT_EQ(At(36, 35), M::ID_WALL);
    EXPECT_EQ(At(38, 35), M::ID_GRASS);
}

TEST_F(BuildMode, WhatAPlanTakesAwayIsAskedAboutAtOnceWhereverItStands) {
    const auto labo = Place(M::ID_LABO, 40, 34)->GetExtension<map::building::Labo>();
    labo->researchType_ = map::building::LaboTypes::Item;
    // The laboratory stands inside this range, on (39, 33) to (40, 34). While it researches, the
    // whole plan is refused; once the research is cleared, the player is asked and it can go.
    const Filling around{M::Get(M::ID_FLOOR), 0, {38, 32}, {42, 36}};
    EXPECT_EQ(Judge(around).refusal, Refusal::Researching) << "it couldn't be removed by hand either";
    labo->ClearResearch();
    Place(kFlowerBoxOutside, 43, 34);
    ChooseModel(M::ID_FLOOR);
    SelectAt({38, 32});
    SelectAt({42, 36});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG)) << "the floor goes around it, and its walls stand there";
    for (const int32_t lost : {M::ID_LABO, kFlowerBoxOutside})
        EXPECT_TRUE(As<SubForm>(forms().GetTopForm())->text_.Contains(M::Get(lost).name_));
    Agree();
    // The floor leaves out the cells where the laboratory stood. With floor around them they
    // become wall and not grass.
    EXPECT_EQ(At(40, 34), M::ID_WALL);
    Back();

    // The reference keeps the object alive after the map has let go of it, so IsDisposed can still
    // be asked. The whole piece goes although the plant needs a single cell, hence the question.
    const Ref<Building> apron = Facility(24, 28);
    ASSERT_EQ(apron->ModelId(), M::ID_APRON);
    ChooseModel(kFlowerBox);
    SelectAt({24, 28});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG)) << "a piece of apron is larger than the plant";
    EXPECT_FALSE(apron->IsDisposed());
    Agree();
    EXPECT_TRUE(apron->IsDisposed());
    EXPECT_EQ(At(24, 28), kFlowerBoxOutside);
}

TEST_F(BuildMode, ACarParkAsksForTheFloorBesideIt) {
    M::Get(M::ID_PARKING).PushStock(7, 0, u"North");
    ChooseModel(M::ID_PARKING);
    SelectAt({35, 40});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    EXPECT_TRUE(As<SubForm>(forms().GetTopForm())->text_.Contains(M::Get(M::ID_FLOOR).name_));
    // This cell is floor up to the answer and wall after it: the car park cuts into the hall from
    // below, and the hall's wall moves in around it.
    EXPECT_EQ(At(34, 37), M::ID_FLOOR);
    Agree();
    EXPECT_EQ(At(34, 37), M::ID_WALL);
}

TEST_F(BuildMode, ARefusalNamesItsReason) {
    const struct {
        int32_t model;
        Location at;
        Refusal refusal;
    } kCases[] = {
        {M::ID_LABO, {10, 30}, Refusal::OutsideLand},      {M::ID_LABO, {30, 24}, Refusal::Taken},
        {M::ID_LABO, {30, 36}, Refusal::OnlyOutdoors},     {M::ID_BENCH, {40, 34}, Refusal::OnlyIndoors},
        {M::ID_POLICE, {43, 34}, Refusal::NoRoomForWalls}, {M::ID_SPOT, {26, 29}, Refusal::WrongPlace},
        {M::ID_PARKING, {40, 39}, Refusal::WrongPlace},    {M::ID_ENTRANCE, {40, 38}, Refusal::WrongPlace},
    };
    for (const auto& place : kCases) {
        const M& model = M::Get(place.model);
        const Verdict verdict = Judge(Placing{model, model.frame_, place.at});
        EXPECT_EQ(verdict.refusal, place.refusal) << model.name_.ToUtf8();
        EXPECT_FALSE(Explain(verdict.refusal, model).IsNullOrEmpty());
    }
    EXPECT_EQ(WhyNotDemolish(*ChipAt({31, 39})), Refusal::OnlyOne);
    EXPECT_EQ(WhyNotDemolish(*ChipAt({28, 33})), Refusal::LastFinished);
    // Build leaves the stand unfinished, while Place gives one that is ready. Not until that
    // second stand is there can the first be spared.
    const Ref<Building> stand = airport().Build(M::ID_SPOT, 26, 30, 0).Building();
    EXPECT_EQ(WhyNeeded(*stand), Refusal::LastFinished) << "also while it is being built";
    Place(M::ID_SPOT, 28, 30);
    EXPECT_EQ(WhyNeeded(*stand), Refusal::None);
    EXPECT_EQ(WhyNotMove(*ChipAt({31, 39})), Refusal::NeededMeanwhile);
    // A second entrance that isn't open yet may itself be moved, but it doesn't stand in for the
    // first, which is needed while a move is under way.
    airport().Build(M::ID_ENTRANCE, 34, 39, 0);
    EXPECT_EQ(WhyNotMove(*ChipAt({34, 39})), Refusal::None) << "while it is being built";
    EXPECT_EQ(WhyNotMove(*ChipAt({31, 39})), Refusal::NeededMeanwhile) << "and no other is open yet";
    EXPECT_EQ(WhyNotDemolish(*ChipAt({40, 34})), Refusal::Nothing);
    EXPECT_EQ(WhyNotDemolish(*ChipAt({36, 35})), Refusal::Nothing) << "a wall that isn't shown";
}

TEST_F(BuildMode, ARangeOfBlocksCoversBothEnds) {
    // With this flag the range is made of blocks of 2 by 2, each named by its lower right cell.
    // The start (39, 36) covers (38, 35) to (39, 36), and the cursor (41, 34) covers (40, 33) to
    // (41, 34). Together they span columns 38 to 41 and rows 33 to 36, which is 16 cells.
    M::Get(M::ID_FLOOR).flag_ |= M::FLAG_LARGE_BUILD;
    screen().BuildMode(&M::Get(M::ID_FLOOR), nullptr, -1);
    screen().buildRoadStart_ = {39, 36};
    Jump({41, 34});
    const auto range = screen().GetBuildRange();
    ASSERT_EQ(range.size(), 16u);
    EXPECT_EQ(range.front(), ChipAt({38, 33}));
    EXPECT_EQ(screen().GetBuildPrice(M::Get(M::ID_FLOOR)), 16 * M::Get(M::ID_FLOOR).GetBuildPrice());
}

TEST_F(BuildMode, ARunwayIsLaidMovedAndTakenUpButNeverTheLast) {
    ChooseDemolition();
    SelectAt({30, 24});
    Keys({"Return"});
    EXPECT_EQ(airport().runways_.size(), 1u);
    Back();

    const int32_t zoom = camera().Zoom();
    Choose([](const auto& entry) { return entry->template Get<ChipArea>() != nullptr; });
    SelectAt({43, 38});
    EXPECT_EQ(Spent(), 0) << "across the terminal";
    Turn();
    Turn();
    Keys({"Return"});
    EXPECT_EQ(Spent(), RunWay::Area().cost_);
    ASSERT_EQ(airport().runways_.size(), 2u);
    const Ref<RunWay> runway = airport().runways_.back();
    Back();
    Frames(6);
    EXPECT_EQ(camera().Zoom(), zoom);

    const auto landed = New<game::Human>(RefTo(&airport()), game::Human::TYPE_PLANE, 0);
    landed->Position = airport().GetCellCenter(43, 30);
    ChooseMove();
    Steer({43, 30});
    // The camera follows a plane while the runway is picked up. In spite of that, the cursor must
    // go to the runway's end cell and stay there.
    camera().SetFollowTarget(landed, 1, 0, 0);
    Keys({"Return"});
    Frames(6);
    EXPECT_EQ(screen().GetCursorLocation(), runway->end_) << "it leaps away, or does so while the view zooms";
    Back();
    EXPECT_EQ(screen().state_, GameForm::STATE_REPLACE) << "the first press only drops it";
    Keys({"Return"});
    EXPECT_EQ(screen().replaceRunway_, runway) << "and it stays marked";
    Turn();
    const int32_t pattern = runway->pattern_;
    // Back where it came from, the runway counts as put back: Return drops it without applying the
    // turn, so its pattern stays as it was.
    Steer(screen().replaceFrom_);
    EXPECT_TRUE(IsPutBack(screen())) << "no runway is turned where it lies";
    Keys({"Return"});
    EXPECT_EQ(runway->pattern_, pattern);
    const auto stranded = New<game::Human>(RefTo(&airport()), game::Human::TYPE_PLANE, 0);
    // This plane waits for a stand and still holds the runway through usingPlane_. When the runway
    // moves, the plane has to go along to the new exit, or it would be left standing on grass.
    stranded->task_().AddSpotWaiting();
    runway->usingPlane_ = stranded;
    SelectAt({43, 30});
    Turn();
    SelectAt({42, 37});
    EXPECT_EQ(Point(stranded->Position), runway->exit_);
    EXPECT_EQ(runway->end_, Location(42, 37));
    EXPECT_EQ(runway->pattern_, RunWay::kTaxiwayRight);
    EXPECT_EQ(airport().runwayMap_[30][39], runway);
    EXPECT_FALSE(airport().runwayMap_[30][43]);
    EXPECT_EQ(At(43, 30), M::ID_GRASS);
    EXPECT_EQ(airport().runways_.size(), 2u);
    Back();

    ChooseDemolition();
    TapCell({39, 30});
    TapCell({39, 32});  // any of its cells
    Agree();
    EXPECT_EQ(airport().runways_.size(), 1u);
    EXPECT_EQ(At(39, 30), M::ID_GRASS);
    EXPECT_EQ(Spent(), 0);
}

TEST_F(BuildMode, NoRunwayIsLaidThroughTheHall) {
    const RunwayPlan runway{RunWay::kTaxiwayLeft, {42, 38}};
    ASSERT_TRUE(Judge(runway).IsAllowed());
    {
        // The floor goes down cell by cell along the planned runway, as one batch. The inner block
        // ends that batch before the runway is judged again.
        const GameMap::Batch batch(airport());
        for (const auto [x, y] : CellsOf(runway.Cells()))
            airport().BuildAtOnce(M::ID_FLOOR, x, y);
    }
    EXPECT_EQ(Judge(runway).refusal, Refusal::Taken);
}

TEST_F(BuildMode, WhatComesFromStockGoesBackThere) {
    ChipModel& parking = M::Get(M::ID_PARKING);
    // The stock is emptied first so that exactly one car park, number 7, is there to build.
    // Building it uses up the stock and so ends the mode.
    parking.ClearStock();
    parking.PushStock(7, 0, u"North");
    ChooseModel(parking.id_);
    SelectAt({40, 40});
    EXPECT_EQ(Spent(), parking.GetBuildPrice());
    EXPECT_TRUE(screen().IsMainState()) << "it was the last";

    ChooseMove();
    SelectAt({40, 39});
    SelectAt({42, 40});
    EXPECT_EQ(At(38, 40), M::ID_FENCE);
    EXPECT_EQ(Facility(42, 40)->name_, u"North");
    Back();
    ChooseDemolition();
    SelectAt({42, 39});
    ASSERT_EQ(parking.GetStockNum(), 1);
    EXPECT_EQ(parking.Stocks().front().Number, 7);
    Back();

    ChipModel& pier = M::Get(M::ID_PIER);
    pier.buildPrice_ = 50'000;
    pier.PushStock(1, 0, u"");
    ChooseModel(pier.id_);
    Frames(10);
    Keys({"Return"});
    EXPECT_EQ(At(48, 36), pier.id_) << "the cursor finds its place by itself";
    EXPECT_EQ(Spent(), 50'000);
}

TEST_F(BuildMode, WhatComesFromStockShowsAPriceThatItStillHas) {
    ChipModel& parking = M::Get(M::ID_PARKING);
    parking.ClearStock();
    parking.PushStock(7, 0, u"");
    ChooseModel(parking.id_);
    const auto callsToDraw = [&](int32_t price) {
        parking.buildPrice_ = price;
        Frames(1);
        // The recorder starts after the frame, so it counts just the one Draw below. The price is
        // the one thing that differs between the two runs, so extra calls must come from it.
        host::RecordingDrawing drawing;
        velto::teskel::ui::Graphics g;
        screen().Draw(g);
        return drawing.Calls().size();
    };
    const size_t withCount = callsToDraw(0);
    EXPECT_GT(callsToDraw(7'650'000), withCount);
}

TEST_F(BuildMode, TheFirstStandBringsAFlightAndAGateHandsItsFlightsOn) {
    ChooseModel(M::ID_SPOT);
    SelectAt({26, 30});
    SelectAt({24, 30});
    ASSERT_EQ(app().arriveTimeTable_.size(), 1u);
    EXPECT_EQ(app().arriveTimeTable_[0]->time_, S::Gametime() + 11'200'000);
    Back();

    ChooseModel(M::ID_BOARDING_GATE);
    SelectAt({31, 33});
    const Ref<Building> gate = Facility(31, 33);
    EXPECT_EQ(gate->Objects().at(3)->Frame, Facility(28, 33)->Objects().at(3)->Frame + 1) << "its number";
    screen().DestructMode();
    SelectAt({28, 33});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG)) << "it must stay while the other is not finished";
    Keys({"Return"});
    gate->CompleteWorking();
    // The flight is tied to the old gate by hand, so that the demolition has something to pass on
    // to the gate that remains.
    app().arriveTimeTable_[0]->gate_ = Facility(28, 33);
    SelectAt({28, 33});
    EXPECT_EQ(app().arriveTimeTable_[0]->gate_, gate);
    EXPECT_EQ(At(28, 32), M::ID_WALL) << "the wall closes";
}

TEST_F(BuildMode, AShopIsPaidOnlyOnceItsGoodsAreChosen) {
    const ChipModel& cafe = M::Get(M::ID_CAFE);
    const int32_t price = cafe.GetBuildPrice();
    ChooseModel(cafe.id_);
    // Here -1 closes the goods window without a choice and 1 confirms it. The first round must
    // leave the money untouched and the mode open for the second.
    for (const int32_t result : {-1, 1}) {
        SelectAt({31, 36});
        ASSERT_TRUE(Shows(SubForm::TYPE_GOODS_CUSTOM));
        Frames();
        const auto window = As<SubForm>(forms().GetTopForm());
        window->list1_ = Array<int32_t>::Of({-1, cafe.goods_[0]});
        window->Pop(result);
        // The cursor moves away before the frames that act on the answer, so the shop must go to
        // the cell chosen when the window opened, (31, 36).
        Jump({40, 30});
        Frames(3);
        EXPECT_EQ(Spent(), result == 1 ? price : 0);
    }
    EXPECT_TRUE(screen().IsMainState());
    EXPECT_EQ(Facility(31, 36)->GetBuildSetting()->id_, cafe.goods_[0]);
}

TEST_F(BuildMode, APlantChangesItsFormOnTheWayOut) {
    ChooseModel(kFlowerBox);
    SelectAt({34, 36});
    EXPECT_EQ(At(34, 36), kFlowerBox);
    screen().ReplaceMode(ChipAt({34, 36}));
    SelectAt({40, 36});
    EXPECT_EQ(At(34, 36), M::ID_FLOOR);
    EXPECT_EQ(At(40, 36), kFlowerBoxOutside);
    EXPECT_EQ(At(41, 36), M::ID_GRASS);
}

TEST_F(BuildMode, AnEntranceTakesItsGapInTheFenceAlong) {
    EXPECT_FALSE(screen().CanReplace(ChipAt({31, 39}))) << "the only one stays open";
    Erect({M::Get(M::ID_ENTRANCE), 0, {40, 39}}).Building()->CompleteWorking();
    ASSERT_TRUE(screen().CanReplace(ChipAt({31, 39})));
    const int32_t number = Facility(31, 39)->number_;
    ChooseMove();
    SelectAt({31, 39});
    SelectAt({32, 39});
    EXPECT_EQ(Facility(32, 39)->GetFootprint(), Rect(31, 39, 2, 1)) << "half on its old place";
    Facility(32, 39)->CompleteWorking();
    SelectAt({32, 39});
    SelectAt({28, 39});
    EXPECT_EQ(Facility(28, 39)->number_, number);
    for (int32_t x = 26; x <= 35; x++) {
        // The gap has to move in two rows at once, the wall in row 39 and the fence in row 40.
        // Columns 30 to 32, where the entrance stood before, must be closed again in both.
        const bool isDoor = x == 27 || x == 28;
        EXPECT_EQ(At(x, 39), isDoor ? M::ID_ENTRANCE : M::ID_WALL) << x;
        EXPECT_EQ(At(x, 40), isDoor ? M::ID_SIDEWAY : M::ID_FENCE) << x;
    }
    EXPECT_EQ(Spent(), 0);
}

TEST_F(BuildMode, AnAircraftAtRestMovesWithItsHangar) {
    const Ref<Building> hangar = Place(M::ID_HANGAR, 24, 30);
    const auto aircraft = New<game::Human>(RefTo(&airport()), game::Human::TYPE_PLANE, 0);
    aircraft->airlineCompany_ = &data::AirlineData::My();
    aircraft->hangar_ = hangar;
    aircraft->Position = hangar->GetCenter();
    app().world_->Add(aircraft);

    screen().ReplaceMode(ChipAt({24, 30}));
    SelectAt({36, 30});
    ASSERT_EQ(Facility(36, 30), hangar);
    EXPECT_EQ(aircraft->Position, map::PointF(hangar->GetCenter()));
    EXPECT_EQ(At(24, 30), M::ID_GRASS);
}

TEST_F(BuildMode, WhatStoodInACourtyardLeavesFloorBehind) {
    ChipModel& fountain = M::Get(kFountain);
    fountain.ground_ = fountain.sampleGround_ = M::ID_IN_GARDEN;
    fountain.flag_ &= ~M::FLAG_ORNAMENT;
    const auto floorCells = [] {
        // The block holds 12 cells. The fountain covers 4 of them in its old place and again in
        // its new one, so 8 must be floor after the move; an old cell left as garden or grass
        // would lower the count.
        int32_t cells = 0;
        for (const auto [x, y] : CellsOf({29, 35, 4, 3}))
            cells += At(x, y) == M::ID_FLOOR;
        return cells;
    };
    screen().BuildMode(&fountain, nullptr, -1);
    SelectAt({30, 36});
    screen().ReplaceMode(ChipAt({30, 36}));
    SelectAt({31, 37});
    EXPECT_EQ(At(30, 36), kFountain);
    EXPECT_EQ(floorCells(), 8);
    screen().DestructMode();
    SelectAt({31, 37});
    EXPECT_EQ(floorCells(), 12);
}

TEST_F(BuildMode, ADesignThatIsMovedBecomesItsModel) {
    // The stool is listed among the bench's designs, so moving it gives a bench. With its right
    // end at (31, 36) the bench covers (30, 36) as well, and (29, 36) is floor.
    M::Get(M::ID_BENCH).designs_ = Array<int32_t>::Of({M::ID_STOOL + M::kFirstDesign});
    Place(M::ID_STOOL, 30, 36)->name_ = u"Corner";
    screen().ReplaceMode(ChipAt({30, 36}));
    SelectAt({31, 36});
    EXPECT_EQ(At(29, 36), M::ID_FLOOR);
    EXPECT_EQ(At(30, 36), M::ID_BENCH);
    EXPECT_EQ(Facility(31, 36)->name_, u"Corner");
    EXPECT_EQ(Spent(), 0);
}

TEST_F(BuildMode, LostPopularityIsTakenFirstFromThePointsInFlight) {
    screen().DestructMode();
    screen().BuildAfter();
    const auto lose = [](int32_t points) {
        // Raises the stored popularity above what the airport is worth, so that BuildAfter, which
        // settles it again, finds a loss of that many points.
        S::SetPopularity(S::Popularity() + points);
        screen().BuildAfter();
    };
    auto& pieces = screen().rankPointList_;
    screen().showRank_ = 0;
    pieces = {{.points_ = 5}};
    lose(2);
    ASSERT_EQ(pieces.size(), 1u);
    EXPECT_EQ(pieces[0].points_, 3);
    // The piece in flight has 3 points left after the first loss, gives them all and ends at 0.
    // The other 2 of the 5 become two new pieces of -1 each, and the last of these has a delay of
    // 2.
    lose(5);
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(pieces[0].points_, 0);
    EXPECT_EQ(pieces[2].points_, -1);
    EXPECT_EQ(pieces[2].delay_, 2);
}

TEST_F(BuildMode, TheLandGrowsOnBothSidesUntilTheMapEnds) {
    const auto extend = [&](int32_t lines) {
        // The land grows over several frames, so the range isn't read before the screen is back in
        // its main state. By then touch must work again too.
        screen().ExtentionMode(lines);
        Until([] { return screen().IsMainState(); });
        EXPECT_TRUE(camera().TouchEnable());
        return airport().Lot().Range();
    };
    Keys({"m"});
    const Rect view = airport().ViewRange();
    // The right and lower edges stay where they are: 18 + 26 and later 2 + 42 both give 44, and 22
    // + 18 and 2 + 38 both give 40. The left and upper edges move, until both reach 2.
    EXPECT_EQ(extend(2), Rect(18, 22, 26, 18));
    EXPECT_TRUE(Shows(SubForm::TYPE_MAIN_MENU)) << "it was left open";
    EXPECT_GT(airport().ViewRange().Width, view.Width);
    Back();

    EXPECT_EQ(extend(2), Rect(18, 20, 26, 20));
    ChooseModel(M::ID_LABO);
    SelectAt({19, 21});
    EXPECT_EQ(At(18, 20), M::ID_LABO);
    Back();

    velto::framework::script::ScriptEngine::instance().Execute(
        data::ItemData::Get(data::ItemData::ID_LAND_EXPAND).execsScript_);
    EXPECT_EQ(screen().state_, GameForm::STATE_EXTENTION);
    Until([] { return screen().IsMainState(); });
    extend(18);
    EXPECT_EQ(extend(14), Rect(2, 2, 42, 38));
    EXPECT_FALSE(screen().CanExtendLand()) << "the corner stays wild";
    SaveAndLoad();
    EXPECT_EQ(airport().Lot().Range(), Rect(2, 2, 42, 38));
}

}  // namespace
}  // namespace tarnwick::form
