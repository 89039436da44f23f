// What a press on the map means while the player builds: quick ones, second ones, those beside the cursor.
#include "base/teskel/form/UnaskedForms.h"
#include "framework/component/ToastComponent.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/QuestData.h"
#include "game/map/building/grounds/Spot.h"
#include "game/surface/GamePad.h"
#include "host/input/InputScript.h"
#include "tests/game/BuildFixture.h"

namespace tarnwick::form {
namespace {

using namespace build;
using velto::teskel::form::UnaskedForms;

// Drives the build screen with scripted taps and keys, then reads its state back: the cursor, the
// start of a range, what stands on a cell, the money spent. The helpers take places in the world
// rather than on the screen, because the view moves between presses and a pixel worked out earlier
// may then show another cell.
class Presses : public BuildFixture {
protected:
    // Ends in the main state however many steps back that takes, so a test can call it several
    // times in a row and then choose another model.
    void Build(int32_t model, const Location& cell) {
        ChooseModel(model);
        SelectAt(cell);
        Close();
        while (!screen().IsMainState())
            Back();
    }
    // A bench, and the toilets whose roof lies over the bench's ground.
    void BuildBehindEachOther() {
        Build(M::ID_BENCH, {30, 35});
        Build(M::ID_TOILET, {31, 36});
        // The tests on overlapping pictures rest on this: going by the ground alone, the point on
        // the toilets' roof belongs to the bench's cell.
        ASSERT_EQ(airport().GetCellLocation(Roof()), Location(30, 35));
    }
    // A point 28 above the centre of the toilets. They must already stand at {31, 36}, since the
    // facility is dereferenced here.
    static map::PointF Roof() { return Facility(31, 36)->GetCenter() - map::Point(0, 28); }
    // The pixel is worked out anew on each call, so the same world point can be pressed again
    // after the view has moved. The ten frames let the effects of the press play out before the
    // test looks.
    void TapPoint(const map::PointF& inWorld) {
        Play("tap " + Pixel(inWorld));
        Frames(10);
    }
};

TEST_F(Presses, AClickBesideTheCursorRemovesNothingUnderIt) {
    ChooseDemolition();
    Steer({30, 36});
    // The tap lands 28 to the right of and 12 below the centre of the cursor's cell, which is
    // already the neighbour {31, 36}. So it has to move the cursor and must not set the first
    // corner of a range.
    Play("tap " + Pixel(map::PointF(airport().GetCellCenter(30, 36)) + map::PointF(28, 12)));
    Frames(8);
    EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 36));
}

TEST_F(Presses, AClickBesideTheFrameBringsItThereAndBuildsNothing) {
    ChooseModel(M::ID_BENCH);
    Steer({30, 36});
    camera().SetZoom(50);
    Play("tap " + Pixel(Location{31, 37}));
    Frames(8);
    EXPECT_EQ(Spent(), 0);
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 37));
}

TEST_F(Presses, APressAnywhereInAFrameMeansThatPlaceAndOneOnItBuilds) {
    ChooseModel(M::ID_SPOT);
    // The grid is indexed by row first: [30][26] is the cell {26, 30}, which is where the cursor
    // is expected below.
    ASSERT_TRUE(screen().buildGrid_[30][26]);
    Jump({28, 32});
    Frames(2);
    // The frame covers 2 by 2 cells from {25, 29} to {26, 30} and is named by its last cell. These
    // are its other three cells, and a press on each must bring the cursor to {26, 30}.
    for (const Location& cell : {Location(25, 29), Location(26, 29), Location(25, 30)}) {
        TapCell(cell);
        Frames(4);
        EXPECT_EQ(screen().GetCursorLocation(), Location(26, 30)) << cell.ToString().ToUtf8();
        EXPECT_FALSE(Facility(26, 30));
        // Takes the cursor off the frame again. Otherwise the next tap would fall on a frame that
        // is already marked, and would build.
        Jump({28, 33});
        Frames(2);
    }
    // The first tap marks the frame, the second builds. Both fall on {25, 29}, not on the cursor's
    // own cell {26, 30}, so the whole marked frame has to count as the target.
    TapCell({25, 29});
    Frames(4);
    TapCell({25, 29});
    ASSERT_TRUE(Facility(26, 30));
    EXPECT_EQ(Facility(26, 30)->GetFootprint(), Rect(25, 29, 2, 2));
}

TEST_F(Presses, ByKeysAFrameMeansItsPlaceToo) {
    ChooseModel(M::ID_SPOT);
    SelectAt({25, 29});
    Keys({"Return"});  // too quick: the view is still on its way
    Frames(6);
    EXPECT_EQ(screen().GetCursorLocation(), Location(26, 30));
    EXPECT_FALSE(Facility(26, 30));
    Keys({"Return"});
    EXPECT_TRUE(Facility(26, 30));
}

TEST_F(Presses, ByKeysWhatHasNoFramesStaysWhereItIsRefused) {
    Build(M::ID_TOILET, {31, 36});
    ChooseModel(M::ID_BENCH);
    SelectAt({32, 36});
    Frames(6);
    EXPECT_EQ(screen().GetCursorLocation(), Location(32, 36));
}

TEST_F(Presses, APressBesideABenchMeansThePlaceWhereTheNextOneFits) {
    Build(M::ID_BENCH, {33, 34});
    ChooseModel(M::ID_BENCH);
    Jump({34, 36});
    Frames(2);
    TapCell({34, 34});
    Frames(4);
    // A bench also takes the cell to the left of its location. The one at {33, 34} ends there, so
    // the next bench that covers the pressed cell {34, 34} has its location at {35, 34}.
    EXPECT_EQ(screen().GetCursorLocation(), Location(35, 34));
    TapCell({34, 34});
    EXPECT_EQ(At(34, 34), M::ID_BENCH);
}

TEST_F(Presses, APressOnTheCrossBuildsWhereItIs) {
    ChooseModel(kFlowerBox);
    Steer({30, 28});
    camera().SetZoom(60);
    Frames(2);
    // Off the centre of the cell by 19 and 5, but still inside it. The cursor must settle on the
    // cell as a whole and not on the pressed point.
    TapPoint(map::PointF(airport().GetCellCenter(25, 29)) - map::PointF(19, 5));
    ASSERT_EQ(screen().GetCursorLocation(), Location(25, 29));
    // The cross is asked for its place only now, after the view has followed the cursor. A
    // position taken before the first tap could be out of date.
    TapPoint(app().world_->Cursor());
    EXPECT_TRUE(Facility(25, 29));
}

TEST_F(Presses, APressOnAPictureMeansThatFacilityAndNotTheOneBehind) {
    BuildBehindEachOther();
    const map::Point roof(Roof());
    // The touch lookup goes by the picture and finds the toilets, where GetCellLocation gives the
    // bench's cell for the same point.
    EXPECT_EQ(screen().GetTouchCell(roof.X, roof.Y)->ModelId(), M::ID_TOILET);
    ChooseDemolition();
    Steer({28, 37});
    TapPoint(Roof());
    // The first tap only marks. The second one, 12 to the left and 4 lower, still hits the same
    // picture and so confirms the demolition, while the bench behind stays.
    EXPECT_TRUE(Facility(31, 36));
    TapPoint(Roof() + map::PointF(-12, 4));  // anywhere on it
    EXPECT_FALSE(Facility(31, 36));
    EXPECT_TRUE(Facility(30, 35));
}

TEST_F(Presses, APressOnAPictureTakesNoTipBehindItButOneOnTheMedalDoes) {
    BuildBehindEachOther();
    Facility(30, 35)->AddTip(data::ItemData::Get(data::ItemData::ID_MEDAL));
    camera().SetZoom(200);
    Jump({31, 36});
    Frames(2);
    TapPoint(Roof());
    // The tip must still be there: the tap on the roof opened an info window instead of collecting
    // from the bench behind it.
    EXPECT_TRUE(Facility(30, 35)->CheckTip());
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
    Close();
    Jump({30, 35});
    Frames(2);
    const map::PointF medal = Facility(30, 35)->GetFukidashiPosition();
    // Aims near the top of the medal, worked out from its position and height, where the press has
    // to count for the bench although the toilets stand in front of it.
    TapPoint({medal.X, medal.Y - medal.H - 28});  // its upper edge
    EXPECT_FALSE(Facility(30, 35)->CheckTip());
}

TEST_F(Presses, APressOnAMarkMeansWhatItMarksAlsoBehindAnotherPicture) {
    constexpr int32_t kTopOfSign = 40;
    BuildBehindEachOther();
    // Two marks point at the bench: the cross, and the sign above it. The cursor is already there,
    // so one tap on either must demolish the bench and not the toilets, whose picture overlaps it.
    // The bench is built again at the end so that the second round starts from the same layout.
    for (const bool onSign : {false, true}) {
        ChooseDemolition();
        Steer({30, 35});
        TapPoint(onSign ? Facility(30, 35)->GetCenter() - map::Point(0, kTopOfSign) : app().world_->Cursor());
        EXPECT_FALSE(Facility(30, 35));
        EXPECT_TRUE(Facility(31, 36));
        Back();
        Build(M::ID_BENCH, {30, 35});
    }
}

TEST_F(Presses, APressBesideTheCrossMeansWhatIsSeenThere) {
    BuildBehindEachOther();
    ChooseDemolition();
    Steer({30, 35});
    const map::Point beside = app().world_->Cursor() + map::Point(2, 9);
    // Makes sure that the point, only 2 and 9 away from the cross, really shows the toilets.
    // Without this the test could pass or fail for the wrong reason.
    ASSERT_EQ(screen().GetTouchCell(beside.X, beside.Y)->ModelId(), M::ID_TOILET);
    TapPoint(beside);
    EXPECT_TRUE(Facility(30, 35));
    // The press moves the mark to the toilets and demolishes nothing, as the cursor was on the
    // bench until then.
    EXPECT_EQ(screen().GetCursorLocation(), Location(31, 36));
}

TEST_F(Presses, TheFirstPressForAGuestMarksWhatIsSeenAndTheSecondPays) {
    Build(M::ID_TOILET, {31, 36});
    data::QuestData& quest = *data::QuestData::invites_.at(0);
    quest.ChangeState(quest.STATE_FINDED);
    screen().GuideSpotMode(quest, {});
    Frames(2);
    TapPoint(Roof());
    // Compares facilities and not cells, because any cell of the toilets is a right answer. The
    // quest is still unset at -1 after this first press; only the second one stores its id and the
    // spot.
    EXPECT_EQ(Facility(screen().GetCursorLocation().Xi, screen().GetCursorLocation().Yi), Facility(31, 36));
    EXPECT_EQ(S::ChallengeQuest(), -1);
    TapPoint(Roof());
    EXPECT_EQ(S::ChallengeQuest(), quest.id_);
    EXPECT_EQ(Facility(S::GuidespotX(), S::GuidespotY()), Facility(31, 36));
}

// One click too many in the build window falls on the map.
TEST_F(Presses, TheFirstPressAfterTheBuildWindowOnlyMarks) {
    Build(M::ID_TOILET, {31, 36});
    // The order of the rounds matters. The first demolishes: the toilets survive one tap and are
    // gone after the second. The second round therefore starts on empty ground: one tap leaves it
    // empty, the next builds the toilets again.
    for (const bool builds : {false, true}) {
        Jump({31, 36});
        builds ? ChooseModel(M::ID_TOILET) : ChooseDemolition();
        TapPoint(app().world_->Cursor());
        EXPECT_EQ(!Facility(31, 36), builds);
        TapPoint(app().world_->Cursor());
        EXPECT_EQ(!Facility(31, 36), !builds);
        Back();
    }
}

// None of these presses was meant for the map. After half a second the player has seen what another one does
// there.
TEST_F(Presses, WhoKeepsPressingForTheBuildWindowChangesNothing) {
    Build(M::ID_TOILET, {31, 36});
    UnaskedForms::AlsoForPrograms = true;
    // The switch is static and would outlive this test. The guard resets it on every way out, also
    // when an ASSERT returns early.
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    // Each pass with a key or with clicks first demolishes and then rebuilds, so the toilets stand
    // again when the next pass begins.
    for (const bool clicks : {false, true}) {
        for (const bool builds : {false, true}) {
            Jump({31, 36});
            builds ? ChooseModel(M::ID_TOILET) : ChooseDemolition();
            const std::string press =
                clicks ? "tap " + Pixel(map::PointF(app().world_->Cursor())) : "key Return";
            // Two presses three frames apart, both too early to count. After the ten frames that
            // follow, a single press is enough, because the pause itself has shown the player what
            // is marked.
            for (int32_t presses = 0; presses < 2; presses++) {
                host::InputScript("0 " + press).NextFrame();
                Frames(3);
            }
            Frames(10);
            EXPECT_EQ(!Facility(31, 36), builds) << press;
            Play(press);
            EXPECT_EQ(!Facility(31, 36), !builds) << press;
            Back();
        }
    }
}

TEST_F(Presses, AQuickPlayerBuildsWithTwoClicks) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    ChooseModel(M::ID_BENCH);
    // No frames are awaited here between the choice of the model and the taps. The waiting time
    // must not swallow this pair, or a fast player would have to click again.
    TapCell({32, 35});
    TapCell({32, 35});
    EXPECT_EQ(At(32, 35), M::ID_BENCH);
}

// These cost nothing, so a quick player needn't wait for the half second.
TEST_F(Presses, TheMapHearsDragsAndTheBackKeyAtOnce) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    ChooseDemolition();
    const map::PointF before = camera().Position();
    for (const char* finger : {"down 200 300", "move 150 350", "up 150 350"}) {
        host::InputScript("0 " + std::string(finger)).NextFrame();
        Frames();
    }
    // The form must still be deaf at this point. Otherwise the drag would only show that the
    // waiting time was over.
    EXPECT_TRUE(UnaskedForms::IsDeaf(forms().GetTopForm()));
    EXPECT_NE(camera().Position(), before);

    const surface::GamePad& pad = *screen().pad_;
    // The key's rectangle is in the pad's own coordinates and has to be converted before it can be
    // tapped on the screen.
    const map::Point key = pad.RightSoftRect.Center(), back = pad.LocalTouchToScreen(key.X, key.Y);
    Play("tap " + std::to_string(back.X) + " " + std::to_string(back.Y));
    EXPECT_TRUE(screen().IsMainState());
}

TEST_F(Presses, AWindowThatComesUpInTheMiddleOfOneLeavesNothingHeld) {
    // With 0 the finger goes down on the cursor at {28, 36}; with 3 the cursor is at {31, 36} and
    // the finger three cells to its right, at {34, 36}.
    for (const int32_t besideIt : {0, 3}) {
        const Location place(28 + besideIt, 36), pressed(place.Xi + besideIt, place.Yi);
        ChooseModel(M::ID_BENCH);
        Steer(place);
        Play("down " + Pixel(pressed));
        forms().Push(New<SubForm>(SubForm::TYPE_HOTEL_INFO));
        Frames(5);
        // The finger is lifted while the pushed window is on top, so the map began a press whose
        // end it doesn't get in the usual way. It must neither go on scrolling nor treat the next
        // tap as part of the old press.
        Play("up " + Pixel(pressed));
        Play("tap 2 400");
        Close();
        const map::PointF view = camera().Position();
        Frames(10);
        EXPECT_EQ(camera().Position(), view) << "it runs after the last touch";
        EXPECT_EQ(screen().GetCursorLocation(), place);
        TapCell(place);
        EXPECT_GT(Spent(), 0) << "the next click is lost";
        Back();
    }
}

TEST_F(Presses, AFacilityThatTheViewHasGlidedToCanBeChosenAtOnce) {
    Build(M::ID_TOILET, {31, 36});
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    screen().StartCatch(*ChipAt({31, 36}));
    Until([] { return screen().IsMainState(); });
    // Tapped as soon as the main state is back, with no frames in between. The waiting time is
    // switched on, but must not apply after a glide.
    Play("tap " + Pixel(map::PointF(Facility(31, 36)->GetCenter())));
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
}

TEST_F(Presses, AnArrowThatIsHeldEarlyMovesTheCursorAllTheSame) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    Jump({31, 36});
    ChooseModel(M::ID_TOILET);
    Play("hold Right");
    Frames(20);
    EXPECT_NE(screen().GetCursorLocation(), Location(31, 36));
    // Reached even if the expectation above fails, so the key doesn't stay held.
    Play("release Right");
}

TEST_F(Presses, ABusMeansItsStandAlsoWhereItRisesOverTheNext) {
    constexpr int32_t kMoodForBus = 16;
    Place(M::ID_SPOT, 28, 30);
    const Ref<map::Building> stand = Place(M::ID_SPOT, 30, 30);
    stand->mood_ = kMoodForBus;
    const map::Point roof = stand->GetExtension<map::building::Spot>()->GetBusPosition() - map::Point(0, 12);
    // By the ground, the point 12 above the bus position belongs to the neighbouring stand at {28,
    // 30}. By the picture it belongs to the stand whose bus rises there.
    EXPECT_EQ(airport().GetBuilding(map::PointF(roof).X, map::PointF(roof).Y), Facility(28, 30));
    EXPECT_EQ(screen().GetTouchCell(roof.X, roof.Y)->Building(), stand);
}

// The last row of a car park lies beyond the land.
TEST_F(Presses, ACarParkCanBeChosen) {
    airport().BuildParking(M::Get(M::ID_PARKING), 0, {25, 40});
    Jump({25, 38});
    Frames(2);
    TapPoint(Facility(25, 40)->GetCenter());
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
    Close();
    ChooseDemolition();
    // In the main state one tap was enough to open the info window. With demolition chosen, the
    // first tap only marks and the second removes the car park.
    TapPoint(Facility(25, 40)->GetCenter());
    TapPoint(Facility(25, 40)->GetCenter());
    EXPECT_FALSE(Facility(25, 40));
}

// The cross is on the left half of the toilets. A wall stands where the floor ends now.
TEST_F(Presses, AConfirmedRangeEndsAtTheCross) {
    Build(M::ID_TOILET, {31, 36});
    ChooseDemolition();
    SelectAt({30, 35});
    Steer({30, 36});
    TapPoint(app().world_->Cursor());
    EXPECT_EQ(At(30, 35), M::ID_WALL);
    // The range runs from {30, 35} to the cross at {30, 36}. Had it been stretched to the toilets'
    // location at {31, 36}, this floor would be gone too.
    EXPECT_EQ(At(31, 35), M::ID_FLOOR);
}

TEST_F(Presses, AShortDragMovesTheViewOnly) {
    ChooseDemolition();
    Steer({30, 36});
    // The finger ends only 8 to the right of and 4 below where it started. Even so, lifting it
    // must not count as a tap that moves the cursor.
    for (const char* line : {"down 60 300", "move 66 300", "move 68 304", "up 68 304"})
        Play(line);
    Frames(10);
    EXPECT_EQ(screen().GetCursorLocation(), Location(30, 36));
}

TEST_F(Presses, ADoubleClickMeansOnePlace) {
    ChooseModel(M::ID_BENCH);
    Steer({30, 36});
    // Worked out once, before the first click. The second click hits the same pixel even if the
    // view has moved by then, and must not be taken for another cell.
    const std::string click = "tap " + Pixel(Location(32, 35));
    Play(click);
    Play(click);
    Frames(10);
    EXPECT_EQ(screen().GetCursorLocation(), Location(32, 35));
}

// While the player is still laying a row, he is asked about what would be lost. He presses the select key and
// an arrow in turn.
TEST_F(Presses, WhoGoesOnPlacingDestroysNothing) {
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    ChooseModel(kFlowerBox);
    Frames(10);
    SelectAt({24, 28});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    // The dialog came up between two presses of the row. These keys belong to the row, so they
    // must neither answer nor close it; only after the further frames does Agree count.
    Keys({"Left", "Return", "Left", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG));
    EXPECT_EQ(At(24, 28), M::ID_APRON);
    Frames(6);
    Agree();
    EXPECT_EQ(At(24, 28), kFlowerBoxOutside);
}

TEST_F(Presses, ARefusalIsntRepeatedWhileItShows) {
    ChooseModel(M::ID_BENCH);
    Steer({40, 34});
    Keys({"Return", "Return"});
    EXPECT_EQ(screen().GetComponents<velto::framework::component::ToastComponent>().size(), 2u);
}

TEST_F(Presses, AWrongFirstCornerIsTakenBackWithoutLeaving) {
    ChooseModel(M::ID_FLOOR);
    SelectAt({37, 34});
    ASSERT_EQ(screen().buildRoadStart_, Location(37, 34));
    Turn();
    EXPECT_TRUE(screen().buildRoadStart_.IsEmpty());
    // An empty start alone could also mean that building was left altogether. The state shows that
    // only the corner was taken back.
    EXPECT_EQ(screen().state_, GameForm::STATE_BUILD_RANGE);
}

TEST_F(GameFixture, ALessonInBuildingIsToldOverThePlayScreenAndOnlyOnce) {
    SilenceEvents(&data::EventData::Get(data::EventData::ID_BUILDFLOOR_EXPLAIN));
    forms().ChangeCurrentForm(app().frmGame_);
    Frames(5);
    Keys({"m", "Return", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_TALK));
    // The play screen and the talk on top of it, with no further form between them.
    EXPECT_EQ(forms().GetFormsNum(), 2);
    forms().Pop(forms().GetTopForm());
    Frames(3);
    // The same keys again after an Escape. This time they must lead straight to laying the range,
    // with the play screen itself on top.
    Keys({"Escape", "m", "Return", "Return"});
    EXPECT_EQ(app().frmGame_->state_, GameForm::STATE_BUILD_RANGE);
    EXPECT_TRUE(IsOnTop<GameForm>());
}

TEST_F(Presses, APlayerWithAControllerIsTaughtItsButtons) {
    using data::EventData;
    using velto::common::cfg::Config;
    // The exchange switches the controller on and keeps the old value in the capture, which is
    // written back when the test ends. The setting is static and would otherwise carry over into
    // other tests.
    const Finally restore(
        [before = std::exchange(Config::JOYSTICK_ENABLE, true)] { Config::JOYSTICK_ENABLE = before; });
    // What is placed singly and what is laid as a range have separate lessons, so both are tried.
    // Choosing the model must be enough for its lesson to be recorded as seen.
    for (const auto& [model, lesson] : {std::pair{M::ID_BENCH, EventData::ID_BUILD_OPERATION_EXPL_NT},
                                        {M::ID_FLOOR, EventData::ID_BUILDFLOOR_EXPLAIN_NT}}) {
        ChooseModel(model);
        EXPECT_TRUE(AppData::CheckAlreadyEvent(lesson));
        Back();
    }
}

}  // namespace
}  // namespace tarnwick::form
