// What a press on the map means while the player builds: quick ones, second ones, those beside the cursor,
// and those that were meant for a lesson.
#include "framework/component/ToastComponent.h"
#include "tests/game/BuildFixture.h"

namespace tarnwick::form {
namespace {

using namespace build;
using Presses = BuildFixture;

TEST_F(Presses, ADoublePressRemovesAFacilityAndNotTheFloorBelowIt) {
    const Ref<Building> cafe = Place(M::ID_CAFE, 31, 36);
    ChooseDemolition();
    SelectAt({31, 36});
    EXPECT_TRUE(cafe->IsDisposed());

    Keys({"Return", "Return"});
    EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
    EXPECT_EQ(At(31, 36), M::ID_FLOOR);
    Frames(50);
    Keys({"Return"});
    EXPECT_FALSE(screen().buildRoadStart_.IsEmpty()) << "it was meant this time";
}

TEST_F(Presses, AClickBesideTheCursorRemovesNothingUnderIt) {
    ChooseDemolition();
    Steer({30, 36});
    Play("tap " + Pixel(map::PointF(airport().GetCellCenter(30, 36)) + map::PointF(28, 12)));
    Frames(8);
    EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 36));
}

TEST_F(Presses, APressAnywhereInAFrameMeansThatPlaceAndOneOnItBuilds) {
    ChooseModel(M::ID_SPOT);
    ASSERT_TRUE(screen().buildGrid_[30][26]);
    Jump({28, 32});
    Frames(2);
    for (const Location& cell : {Location(25, 29), Location(26, 29), Location(25, 30)}) {
        TapCell(cell);
        Frames(4);
        EXPECT_EQ(screen().GetCursorLocation(), Location(26, 30)) << cell.ToString().ToUtf8();
        EXPECT_FALSE(Facility(26, 30));
        Jump({28, 33});
        Frames(2);
    }
    TapCell({25, 29});
    Frames(4);
    TapCell({25, 29});
    ASSERT_TRUE(Facility(26, 30));
    EXPECT_EQ(Facility(26, 30)->GetFootprint(), Rect(25, 29, 2, 2));
}

TEST_F(Presses, ADoubleClickMeansOnePlace) {
    ChooseModel(M::ID_BENCH);
    Steer({30, 36});
    const std::string click = "tap " + Pixel(Location(32, 35));
    Play(click);
    Play(click);
    Frames(10);
    EXPECT_EQ(screen().GetCursorLocation(), Location(32, 35));
}

TEST_F(Presses, TheSecondHalfOfADoubleClickMeansNothing) {
    const std::string click = "tap " + Pixel(screen().GetCursorLocation());
    ChooseModel(M::ID_LABO);
    Steer({40, 34});
    Play(click);
    Play(click);
    ASSERT_TRUE(Facility(40, 34));
    EXPECT_FALSE(Shows(SubForm::TYPE_BUILD_INFO));
    Frames(15);
    Play(click);
    ASSERT_TRUE(Shows(SubForm::TYPE_BUILD_INFO)) << "it was meant this time";
    Back();
    Back();

    ChooseMove();
    SelectAt({40, 34});
    Keys({"Return"});
    EXPECT_EQ(screen().replaceFrom_, Location(40, 34)) << "it isn't put back at once";
    Steer({40, 31});
    Keys({"Return", "Return"});
    EXPECT_TRUE(screen().replaceFrom_.IsEmpty()) << "nor picked up again";
    EXPECT_EQ(At(40, 31), M::ID_LABO);
    Back();

    ChooseModel(M::ID_FLOOR);
    SelectAt({37, 34});
    SelectAt({37, 36});
    Keys({"Return"});
    EXPECT_EQ(At(37, 36), M::ID_FLOOR);
    EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
}

TEST_F(Presses, ARefusalIsntRepeatedWhileItShows) {
    ChooseModel(M::ID_BENCH);
    Steer({40, 34});
    Keys({"Return", "Return"});
    EXPECT_EQ(screen().GetComponents<velto::framework::component::ToastComponent>().size(), 2u);
}

TEST_F(Presses, AWrongFirstCornerIsTakenBackWithoutLeaving) {
    const auto markAndCancel = [&](const Location& corner) {
        SelectAt(corner);
        ASSERT_EQ(screen().buildRoadStart_, corner);
        Turn();
        EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
    };
    ChooseModel(M::ID_FLOOR);
    markAndCancel({37, 34});
    EXPECT_EQ(screen().state_, GameForm::STATE_BUILD_RANGE);
    Back();
    ChooseDemolition();
    markAndCancel({30, 35});
    EXPECT_EQ(screen().state_, GameForm::STATE_DESTRUCT);
}

TEST_F(Presses, ATapOfAnArrowLeadsToTheNextCell) {
    ChooseModel(M::ID_BENCH);
    const struct {
        const char* key;
        Location next;
    } kTaps[] = {{"Right", {31, 35}}, {"Down", {31, 36}}, {"Left", {30, 36}}, {"Up", {30, 35}}};
    Jump({30, 35});
    for (const auto& tap : kTaps) {
        Keys({tap.key});
        EXPECT_EQ(screen().GetCursorLocation(), tap.next) << tap.key;
    }

    DoAtOnce({"hold Right", "hold Down", "release Right", "release Down"});
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 35)) << "one cell for both, between them";
    DoAtOnce({"hold Left", "hold Left", "hold Up", "release Left", "release Up"});
    EXPECT_EQ(screen().GetCursorLocation(), Location(30, 34)) << "around a corner, with fingers that overlap";
    DoAtOnce({"hold Right", "hold Right", "hold Down", "release Down", "release Right"});
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 35));
    DoAtOnce({"hold Down", "key Return", "release Down"});
    EXPECT_EQ(At(31, 36), M::ID_BENCH) << "where the arrow was to lead, though it wasn't up yet";
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 36));

    // To and fro over the land, past walls, doors and whatever is raised.
    Jump({21, 23});
    for (Location cell{21, 23}; cell.Yi < 39;) {
        const bool isRightwards = cell.Yi % 2 == 1, turns = cell.Xi == (isRightwards ? 42 : 21);
        cell = cell + (turns ? Location(0, 1) : Location(isRightwards ? 1 : -1, 0));
        Keys({turns ? "Down" : isRightwards ? "Right" : "Left"});
        ASSERT_EQ(screen().GetCursorLocation(), cell) << cell.ToString().ToUtf8();
    }

    Jump({26, 30});
    const map::Point from = app().world_->Cursor();
    Play("hold Right");
    Frames(20);
    const Location reached = screen().GetCursorLocation();
    Play("release Right");
    EXPECT_EQ(app().world_->Cursor().Y, from.Y);
    EXPECT_GT(app().world_->Cursor().X, from.X + 60);
    EXPECT_EQ(screen().GetCursorLocation(), reached) << "where it was let go";
}

TEST_F(GameFixture, ALessonInBuildingIsToldOverThePlayScreenAndOnlyOnce) {
    SilenceEvents(&data::EventData::Get(data::EventData::ID_BUILDFLOOR_EXPLAIN));
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    Keys({"m", "Return", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_TALK));
    EXPECT_EQ(forms().GetFormsNum(), 2);
    forms().Pop(forms().GetTopForm());
    Frames(3);
    Keys({"Escape", "m", "Return", "Return"});
    EXPECT_EQ(app().frmGame_->state_, GameForm::STATE_BUILD_RANGE);
    EXPECT_TRUE(IsOnTop<GameForm>());
}

TEST_F(Presses, AKeyTooManyForALessonBuildsNothing) {
    Jump({30, 36});
    ChooseModel(M::ID_BENCH);
    Keys({"Return"});
    EXPECT_EQ(Spent(), 0);
    Back();

    Jump({30, 36});
    ChooseModel(M::ID_BENCH);
    Keys({"Return"});
    EXPECT_GT(Spent(), 0) << "nobody has spoken this time";
}

TEST_F(Presses, WhoHoldsAControllerIsTaughtItsButtons) {
    using data::EventData;
    using velto::common::cfg::Config;
    const Finally restore(
        [before = std::exchange(Config::JOYSTICK_ENABLE, true)] { Config::JOYSTICK_ENABLE = before; });
    for (const auto& [model, lesson] : {std::pair{M::ID_BENCH, EventData::ID_BUILD_OPERATION_EXPL_NT},
                                        {M::ID_FLOOR, EventData::ID_BUILDFLOOR_EXPLAIN_NT}}) {
        ChooseModel(model);
        EXPECT_TRUE(AppData::CheckAlreadyEvent(lesson));
        Back();
    }
}

}  // namespace
}  // namespace tarnwick::form
