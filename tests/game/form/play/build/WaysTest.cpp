// What would cut people off, or aircraft, is asked about before it is done.
#include "tests/game/BuildFixture.h"

namespace tarnwick::form {
namespace {

using namespace build;
using Ways = BuildFixture;

// The first area runs from y 29 to y 35 and so reaches past the arrivals door at 33,32 on both
// sides. The second begins at y 33, on the hall's side of the door, and is allowed although it is
// also large.
TEST_F(Ways, NoFloorShutsInADoor) {
    const Filling around{M::Get(M::ID_FLOOR), 0, {31, 29}, {36, 35}},
        inside{around.model, 0, {26, 33}, {36, 38}};
    EXPECT_EQ(Judge(around).refusal, Refusal::BeforeDoor);
    EXPECT_TRUE(Judge(inside).IsAllowed());
}

// IsShutTowards takes a placing and one square near it, and tells whether that square could serve
// as a way in. The squares tried lie on different sides of the same shop, so the answers depend on
// what stands there and not on the shop.
TEST_F(Ways, AWayInIsShutByAWallOrAnotherFacility) {
    Place(M::ID_CAFE, 31, 36);
    const Placing shop{M::Get(M::ID_CAFE), 0, {35, 38}}, door{M::Get(M::ID_ENTRANCE), 0, {34, 39}};
    EXPECT_FALSE(IsShutTowards(shop, {33, 38})) << "the floor";
    EXPECT_TRUE(IsShutTowards(shop, {36, 38})) << "the terminal's wall";
    EXPECT_TRUE(IsShutTowards(shop, {40, 34})) << "grass, where its own wall will stand";
    EXPECT_TRUE(IsShutTowards(shop, {31, 36})) << "another shop";
    EXPECT_FALSE(IsShutTowards(door, {34, 40})) << "the street, for an entrance";
    // The fourth value of a Placing is the building that is being moved. What it still occupies
    // has to count as free, or a shop could not be shifted by a single square, as here from y 36
    // to y 37.
    const Placing moved{shop.model, 0, {31, 37}, Facility(31, 36).Get()};
    EXPECT_FALSE(IsShutTowards(moved, {31, 36})) << "where the shop itself has stood";
    // The walkway at 34,37 is tried from two sides. Seen from the shop at 35,36 it lies below and
    // turns its rail to it; from the shop at 33,37 it lies to the right, where one can step on.
    Place(M::ID_MOVE_WALK, 34, 37);
    EXPECT_TRUE(IsShutTowards({shop.model, 0, {35, 36}}, {34, 37})) << "the rail of a walkway";
    EXPECT_FALSE(IsShutTowards({shop.model, 0, {33, 37}}, {34, 37})) << "its end";
}

// CutOffBy answers with the names of what would lose its way, so an empty list means that nothing
// has to be asked. The new facility itself is judged too: in the corner it is the one name on the
// list.
TEST_F(Ways, WhatCutsAFacilityOffAsksFirst) {
    const M& cafe = M::Get(M::ID_CAFE);  // with doors below and to the right
    const Placing apart{cafe, 0, {28, 36}}, corner{cafe, 0, {35, 38}};
    EXPECT_TRUE(CutOffBy(apart).empty());
    EXPECT_EQ(CutOffBy(corner).size(), 1) << "the wall is at its own doors";
    Place(M::ID_CAFE, 35, 36);
    EXPECT_TRUE(CutOffBy(apart).empty());
    EXPECT_EQ(CutOffBy(corner).size(), 2);
    // The second cafe has to go again before the desks are tried, or it would still stand in the
    // corner and could change the counts below.
    airport().Destruct(Facility(35, 36)->Mapchip(), false);
    const Placing atEntrance{cafe, 0, {31, 38}};
    for (const int32_t desk : {M::ID_ARRIVAL_COUNTER, M::ID_CHECKIN_COUNTER}) {
        const Ref<Building> placed = Place(desk, 33, 36);
        EXPECT_EQ(CutOffBy(atEntrance).size(), 2) << "a desk, and the door by which people arrive";
        // Both desks use the square 33,36, so the first is cleared for the second. The check-in
        // counter may stay, since nothing else is put there.
        if (desk == M::ID_ARRIVAL_COUNTER) airport().Destruct(placed->Mapchip(), false);
    }
    // One box at 26,34 still leaves the bench at 27,33 a free side. The box at 27,34, straight
    // below the bench, takes that away, and the bench itself is then the one name on the list.
    Place(kFlowerBox, 26, 34);
    const Placing bench{M::Get(M::ID_BENCH), 0, {27, 33}};
    EXPECT_TRUE(CutOffBy(bench).empty());
    Place(kFlowerBox, 27, 34);
    EXPECT_EQ(CutOffBy(bench).size(), 1) << "nobody could sit down on it";

    // The same corner is now played through the window. Return alone takes the answer that is
    // already marked, which is no, so nothing may have been spent.
    ChooseModel(M::ID_CAFE);
    SelectAt({35, 38});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    EXPECT_TRUE(As<SubForm>(forms().GetTopForm())->text_.Contains(cafe.name_));
    Keys({"Return"});
    EXPECT_EQ(Spent(), 0);
}

// A move is judged as if the facility had already left its old place. The desk can't be reached
// beforehand, so it must not be held against a move that opens the entrance again.
TEST_F(Ways, WhoMovesAFacilityIsAskedToo) {
    const M& cafe = M::Get(M::ID_CAFE);
    const Ref<Building> moved = Place(cafe.id_, 31, 38);
    Place(M::ID_CHECKIN_COUNTER, 33, 36);
    ASSERT_FALSE(Facility(33, 36)->CanBeReached()) << "the cafe is in the entrance";
    EXPECT_TRUE(CutOffBy({cafe, 0, {28, 36}, moved.Get()}).empty()) << "and clears it";
    EXPECT_TRUE(CutOffBy({cafe, 0, {31, 37}, moved.Get()}).empty());
    EXPECT_EQ(CutOffBy({cafe, 0, {35, 38}, moved.Get()}).size(), 1) << "the wall is at its doors";

    // The first square picks the facility up and the second is its new place. After the no, the
    // very same building must still be found at 31,38, not a new one like it.
    ChooseMove();
    SelectAt({31, 38});
    SelectAt({35, 38});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Keys({"Return"});
    EXPECT_EQ(Facility(31, 38), moved);
}

// Demolition takes two opposite corners of an area, here columns one square wide. Column 35 is the
// edge of the hall and goes unasked; column 32 would part x 33 and 34, where the arrivals come in,
// from the rest.
TEST_F(Ways, WhoTakesAwayFloorOrAnEntranceIsAskedToo) {
    const M &exit = M::Get(M::ID_BOARDING_EXIT), &entrance = M::Get(M::ID_ENTRANCE);
    ChooseDemolition();
    SelectAt({35, 33});
    SelectAt({35, 38});
    ASSERT_FALSE(Shows(SubForm::TYPE_DIALOG)) << "nobody needs the last column";
    EXPECT_EQ(At(35, 35), M::ID_WALL);

    SelectAt({32, 33});
    SelectAt({32, 38});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG)) << "behind it are the arrivals";
    EXPECT_TRUE(As<SubForm>(forms().GetTopForm())->text_.Contains(exit.name_));
    Keys({"Return"});
    EXPECT_EQ(At(32, 35), M::ID_FLOOR);
    Back();

    // While column 32 is still floor, the second entrance is a spare one: it can be taken away or
    // moved to 28,39 without loss. Once the column is wall, it is the one way out for the
    // arrivals, and the same move costs them their way.
    const Ref<Building> second = Place(entrance.id_, 34, 39);
    EXPECT_TRUE(CutOffWithout({ChipAt({34, 39})}).empty());
    EXPECT_TRUE(CutOffBy({entrance, 0, {28, 39}, second.Get()}).empty());
    ChooseDemolition();
    SelectAt({32, 33});
    SelectAt({32, 38});
    ASSERT_EQ(At(32, 35), M::ID_WALL) << "they have a door of their own";
    EXPECT_EQ(CutOffBy({entrance, 0, {28, 39}, second.Get()}).size(), 1);
    // A facility is chosen by one touch, not by two corners, so the question comes at once.
    SelectAt({34, 39});
    ASSERT_TRUE(Shows(SubForm::TYPE_DIALOG));
    Agree();
    EXPECT_TRUE(second->IsDisposed());
}

// Nine walkways at x 26 to 34 leave one gap in row 36, at x 35. The tenth would close it, and as
// nobody crosses a rail, the boarding exit would be cut off. Each is judged before it is placed,
// on the row as it stands by then.
TEST_F(Ways, ARowOfWalkwaysThatPartsTheHallAsksFirst) {
    const M& walkway = M::Get(M::ID_MOVE_WALK);
    for (int32_t x = 26; x < 35; x++) {
        EXPECT_TRUE(CutOffBy({walkway, 0, {x, 36}}).empty());
        Place(walkway.id_, x, 36);
    }
    EXPECT_EQ(CutOffBy({walkway, 0, {35, 36}}), std::vector{M::Get(M::ID_BOARDING_EXIT).name_});
    EXPECT_TRUE(CutOffBy({walkway, 0, {34, 35}}).empty()) << "one goes around it";
}

TEST_F(Ways, WhoTakesAwayTheApronThatLeadsToAStandIsAskedToo) {
    const M& stand = M::Get(M::ID_SPOT);
    // The text is looked at only when a dialog is on top, so another window there gives false.
    const auto asksAbout = [&](const M& model) {
        return Shows(SubForm::TYPE_DIALOG) && As<SubForm>(forms().GetTopForm())->text_.Contains(model.name_);
    };
    Place(stand.id_, 26, 30);
    Place(stand.id_, 28, 30);
    ChooseDemolition();
    SelectAt({26, 28});
    EXPECT_TRUE(asksAbout(stand)) << "which needs it up to its edge";
    Keys({"Return"});
    // This square really goes, unlike the one before it, so the next question is judged on an
    // apron that is already smaller.
    SelectAt({24, 28});
    EXPECT_EQ(At(24, 28), M::ID_GRASS) << "aircraft still come from the other side";
    SelectAt({28, 28});
    EXPECT_TRUE(asksAbout(stand)) << "although there is apron beside it";
    Keys({"Return"});
    EXPECT_EQ(At(28, 28), M::ID_APRON);
    Back();

    // Building over the apron asks twice, first about the apron that would vanish and then about
    // the stand it leads to. Only after the second yes is the box there, as the model for
    // outdoors.
    ChooseModel(kFlowerBox);
    SelectAt({28, 28});
    EXPECT_TRUE(asksAbout(M::Get(M::ID_APRON)));
    Agree();
    EXPECT_TRUE(asksAbout(stand));
    Agree();
    EXPECT_EQ(At(28, 28), kFlowerBoxOutside);
}

// StrandedWithout does for aircraft what CutOffWithout does for people: it takes what would be
// removed and names the stands that could no longer be reached. The piece at 26,28 leads to the
// stand at 26,26, the one at 28,28 only passes by.
TEST_F(Ways, ATaxiwayThatGoesPastAStandDoesNotLeadToIt) {
    const M& stand = M::Get(M::ID_SPOT);
    Place(stand.id_, 26, 26);
    EXPECT_EQ(StrandedWithout({Facility(26, 28)}), std::vector{stand.name_});
    EXPECT_TRUE(StrandedWithout({Facility(28, 28)}).empty());
}

// The same placing is judged twice, and only the cafe at 35,36 makes the difference. The car park
// lies outside the hall, so it is the wall, not the car park, that shuts the cafe's doors.
TEST_F(Ways, ACarParkCutsOffWhatTheTerminalsWallThenShuts) {
    const Placing carPark{M::Get(M::ID_PARKING), 0, {35, 40}};
    EXPECT_TRUE(CutOffBy(carPark).empty());
    Place(M::ID_CAFE, 35, 36);
    EXPECT_EQ(CutOffBy(carPark).size(), 1) << "the wall will stand before its doors";
}

// One row decides. With the cafe at y 35 there is still room to step out of the door at 33,32; at
// y 34 there is none. Placing it in earnest then checks the forecast against CanBeReached.
TEST_F(Ways, AShopRightBehindTheArrivalsDoorShutsIt) {
    EXPECT_TRUE(CutOffBy({M::Get(M::ID_CAFE), 0, {33, 35}}).empty());
    EXPECT_EQ(CutOffBy({M::Get(M::ID_CAFE), 0, {33, 34}}).size(), 1);
    Place(M::ID_CAFE, 33, 34);
    EXPECT_FALSE(Facility(33, 32)->CanBeReached());
}

TEST_F(Ways, AnArrivalsDoorThatLeadsNowhereAsksFirst) {
    const M& exit = M::Get(M::ID_BOARDING_EXIT);
    EXPECT_TRUE(CutOffBy({exit, 0, {35, 32}}).empty());
    // The boxes take the squares to the left of 35,33 and below it, and the terminal ends at x 35.
    // A door at 35,32 would open onto a single square with no way on.
    Place(kFlowerBox, 34, 33);
    Place(kFlowerBox, 35, 34);
    EXPECT_EQ(CutOffBy({exit, 0, {35, 32}}).size(), 1);
    EXPECT_EQ(CutOffBy({exit, 0, {35, 32}, Facility(33, 32).Get()}).size(), 1) << "also when it is moved";
}

}  // namespace
}  // namespace tarnwick::form
