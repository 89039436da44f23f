// The play screen in its main state, by keys and touches. The terminal's floor is the columns 26 to 35 of the
// rows 33 to 38.
#include "base/java/lang/JSystem.h"
#include "base/teskel/form/UnaskedForms.h"
#include "game/Announcements.h"
#include "game/R.h"
#include "game/component/PopupMessage.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/flights/VehicleData.h"
#include "game/data/items/ItemData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/Announcer.h"
#include "game/form/ChartForm.h"
#include "game/form/engine/GameFormEngine.h"
#include "game/form/play/Play.h"
#include "game/game/HumanTask.h"
#include "game/savedata/SaveInfo.h"
#include "game/surface/GamePad.h"
#include "game/ui/HotelTime.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick::form {
namespace {

using namespace play;
using component::PopupMessage;
using data::Character;
using surface::GameView;
using velto::teskel::form::UnaskedForms;

// Column 30 of row 35 lies well inside the floor, so the tests can go up to three columns aside of
// it, to 33, and still have ground to stand or build on.
constexpr Location kHall{30, 35};
// Somebody's Position is at his feet and Y grows downwards, so 12 pixels less is a point on his
// body. A tap on the bare Position would lie at the lower edge of his figure.
constexpr PointF kChest{0, -12};

// Puts the cursor and the camera on the hall before each test, so that pixels worked out from
// cells near it lie on the screen. The helpers act on the one running program, so what a test
// changes there holds for its later steps too.
class PlayScreenTest : public PlayFixture {
protected:
    PlayScreenTest() {
        Jump(kHall);
        Frames();
    }

    // An id of -1 means the first of the initial customers; a type other than a customer needs an
    // id from its own table where the test depends on the kind. The wait of 10'000 keeps the agent
    // where he was put while the test runs its frames. The caller may move him afterwards through
    // Position.
    static Ref<Human> Stand(const Location& cell, int32_t type = Human::TYPE_CUSTOMER, int32_t id = -1) {
        const auto agent =
            New<Human>(RefTo(&airport()), type, id != -1 ? id : Character::initCustomers_.at(0)->id_);
        agent->Position = airport().GetCellCenter(cell);
        agent->customerType_ = Human::CustomerTypes::Guest;
        agent->task_().AddWait(10'000);
        return app().world_->Add(agent);
    }
    void TapAt(const PointF& point) { Play("tap " + Pixel(point)); }
    // The top form may be of another kind, so the tests assert which window is shown, or that
    // there is one at all, before they read from the result.
    static Ref<SubForm> Window() { return As<SubForm>(forms().GetTopForm()); }
    // Counts steps of the game's clock and not frames drawn: 10 frames give 10 steps at normal
    // speed, 20 at double speed and 0 while the clock stands.
    int64_t StepsIn(int32_t frames) {
        const int64_t before = S::Gametime();
        Frames(frames);
        return (S::Gametime() - before) / AppData::FRAME_TIME;
    }
};

// ---- Coming on

TEST_F(GameFixture, ANewGameBeginsWithAWelcomeAndASavedOneWhereItWasLeft) {
    // Run twice, so that the second half of the test begins with a fresh start and knows of the
    // first play just what was saved.
    const auto openSlots = [&] {
        Boot();
        Frames(70);
        Keys({"Return"});
    };
    openSlots();
    Keys({"Return", "Up", "Return", "Return"});
    Until([] { return Shows(SubForm::TYPE_TALK); }, 100'000);
    // The play screen already lies at the bottom while the welcome is still being spoken above it.
    EXPECT_EQ(forms().GetDownForm(), app().frmGame_);
    // The welcome has several pages. The bound of 30 presses lets the test fail instead of hanging
    // if it doesn't close.
    for (int32_t presses = 0; presses < 30 && !IsOnTop<GameForm>(); presses++)
        Keys({"Return"});
    // The view is moved away from where a new game begins; otherwise the comparison after loading
    // would also hold if the camera had not been saved.
    Play("wheel 2");
    Keys({"Right"});
    const auto view = app().world_->Camera().View();
    const int64_t time = S::Gametime();
    AppData::SaveGame();

    openSlots();
    Keys({"Return", "Return"});
    Until(IsOnTop<GameForm>, 100'000);
    Frames(10);
    EXPECT_EQ(forms().GetFormsNum(), 1) << "no title below, and no second welcome above";
    EXPECT_EQ(app().world_->Camera().View(), view);
    // The clock goes on from the saved time, and with the ten frames since then it must be later
    // and not merely equal.
    EXPECT_GT(S::Gametime(), time);
}

// On a US keyboard the plus shares its key with the equals sign, and on a Japanese one with the
// semicolon, so the character without Shift has to zoom as well. The zoom grows from key to key,
// hence the new comparison value in each round.
TEST_F(PlayScreenTest, EachKeyboardHasAPlusThatZooms) {
    for (const char* plus : {"+", "=", ";"}) {
        const int32_t before = camera().Zoom();
        Keys({plus});
        EXPECT_GT(camera().Zoom(), before) << plus;
    }
}

TEST_F(PlayScreenTest, TheNewerSaveIsKnownAfterTheClockWasSetBack) {
    // An hour is 3'600'000 ms. With the last known time that far ahead, the real clock seems to
    // have been set back. The manual save comes first and the automatic one 200 frames of play
    // later, so the order of the two must be found without relying on that clock.
    S::SetLasttime(java::lang::JSystem::CurrentTimeMillis() + 3'600'000);
    AppData::SaveGame();
    Frames(200);
    EXPECT_TRUE(saves().SaveAtEnd());
    const auto automatic = savedata::SaveInfo::Find(kAutoSlot), manual = savedata::SaveInfo::Find(kSlot);
    EXPECT_TRUE(automatic.value().IsNewerThan(manual.value()));
}

TEST_F(PlayScreenTest, ComingOnMendsTheFenceAndClearsStrayRunwayAndJams) {
    // Looks down column 0 for the row in which the fence runs, which is then used at column 24
    // too. The search has no bound of its own and needs a fence in that column.
    int32_t row = 0;
    while (airport().ModelAt(0, row) != ChipModel::ID_FENCE)
        row++;
    // Two kinds of damage that Init has to mend: a gap in the fence, and a single piece of runway
    // where none belongs.
    airport().Destruct(airport().GetMapchip(24, row));
    airport().BuildAtOnce(ChipModel::ID_RUNWAY, 40, 36);
    const auto isCar = [](const data::VehicleData& kind) { return kind.Check(kind.FLAG_CAR); };
    // A car whose remaining tasks are the long wait from Stand and then its own removal. It counts
    // as leaving, but it won't be gone by itself within this test.
    const auto leavingCar = [&, id = data::VehicleData::data().Where(isCar).at(0)->id_] {
        const Ref<Human> car = Stand(kHall, Human::TYPE_VEHICLE, id);
        car->task_().AddRemove();
        return car;
    };
    // The agents already there are removed, so that the number of leaving cars is exactly the one
    // made below.
    for (const Ref<Human>& agent : app().world_->GetObjects<Human>())
        agent->Dispose();
    Ref<Human> car;
    // After the loop the variable holds the last of a hundred cars. It serves as the sample for
    // both checks.
    for (int32_t i = 0; i < 100; i++)
        car = leavingCar();

    screen().Init();
    EXPECT_EQ(airport().ModelAt(24, row), ChipModel::ID_FENCE);
    EXPECT_NE(airport().ModelAt(40, 36), ChipModel::ID_RUNWAY);
    // A hundred leaving cars are still let be. The next one makes 101, which counts as a jam, and
    // then the sample has to go.
    EXPECT_FALSE(car->IsDisposed());
    leavingCar();
    screen().Init();
    EXPECT_TRUE(car->IsDisposed());
}

// ---- Time

TEST_F(PlayScreenTest, DoubleSpeedHoldsOnlyInTheMainStateAndKeysCountOnce) {
    EXPECT_EQ(StepsIn(10), 10);
    // Speed 1 is the double one: two steps for each frame.
    S::SetGameSpeed(1);
    EXPECT_EQ(StepsIn(10), 20);
    Play("down " + Pixel(kHall));
    // Two frames at double speed would give 4 steps. With touchSkip_ set while the finger is down,
    // one step is left out, which makes 3.
    screen().touchSkip_ = true;
    EXPECT_EQ(StepsIn(2), 3);
    Play("up " + Pixel(kHall));

    Keys({"m"});
    EXPECT_TRUE(Shows(SubForm::TYPE_MAIN_MENU));
    EXPECT_EQ(forms().GetFormsNum(), 2);
    // The clock stands under the menu, although the speed is still the double one.
    EXPECT_EQ(StepsIn(10), 0);
    Keys({"Escape"});

    const Ref<Human> walker = Stand(kHall);
    screen().DestructMode();
    EXPECT_EQ(StepsIn(10), 0);
    // The screen goes on counting its own frames while the clock stands. The speed is still 1, so
    // 10 instead of 20 shows that doubling ends with the main state.
    EXPECT_EQ(screen().frame_, 10);
    // The walker was added after the last step, so his count stays 0 as long as nobody in the
    // world is moved.
    EXPECT_EQ(walker->frame_, 0);
}

TEST_F(PlayScreenTest, MessagesGiftsAndThePadKnowWhenThePlayerIsAtLeisure) {
    // Four places answer whether the player is at leisure, and they must agree in each state. The
    // area for messages also has to end above the bars at the edge of the screen: its height is
    // that of the view less the bars given here.
    const auto expect = [&](bool atLeisure, int32_t bars, const char* when) {
        SCOPED_TRACE(when);
        Frames(8);
        // The lowest form is asked and not the top one, because under the menu it is the screen
        // below that has to hold its events back.
        const auto bottom = Cast<GameFormBase>(forms().GetDownForm());
        EXPECT_EQ(bottom->GetEngine<engine::GameFormEngine>()->IsEventExecutable(), atLeisure);
        EXPECT_EQ(surface::GamePad::IsGameMain(), atLeisure);
        EXPECT_EQ(app().popup_->Visible(), atLeisure);
        EXPECT_EQ(app().popup_->Size().Height, GameView::Instance().GetGameHeight() - bars);
    };
    expect(true, 0, "in play");
    Keys({"m"});
    expect(false, 0, "under the menu");
    Keys({"Escape"});
    screen().DestructMode();
    expect(false, 0, "while demolishing");
    Keys({"Escape"});
    screen().StartCatch(Stand(kHall));
    // Following somebody leaves the player at leisure, but the bar that tells of him takes its
    // height from the messages.
    expect(true, GameForm::MAPINFO_BAR, "following");

    // The key leads to the chart only once FLAG_CHART is set; before that it must leave the play
    // screen as it is.
    Keys({"LeftShift"});
    EXPECT_TRUE(IsOnTop<GameForm>()) << "there is no chart yet";
    AppData::On(savedata::SaveData::FLAG_CHART);
    Frames();
    Keys({"LeftShift"});
    ASSERT_TRUE(IsOnTop<ChartForm>());
    expect(true, GameForm::MAPINFO_BAR, "on the chart");
    Keys({"LeftShift"});
    ASSERT_TRUE(IsOnTop<GameForm>());
    expect(true, GameForm::MAPINFO_BAR, "back, and still following");
    // Neither the menu nor the chart may leave the clock standing or running double: ten frames
    // are ten steps again.
    EXPECT_EQ(StepsIn(10), 10);
}

TEST_F(PlayScreenTest, TheWarningOfAMissingSecurityCheckGoesWhenNobodyWaitsAnyMore) {
    // 21 frames give the screen the time to look again whether the warning is still needed.
    const auto isShown = [&] {
        Frames(21);
        return !!PopupMessage::Get(PopupMessage::KEY_SECURITY_CHECK);
    };
    app().popup_->AddFixedMessage(u"!", nullptr, nullptr, nullptr, PopupMessage::KEY_SECURITY_CHECK);
    // No security check has been built yet, so the warning stays although nobody waits.
    EXPECT_TRUE(isShown());
    const Ref<Human> passenger = Stand(kHall);
    // Somebody still waits for the check, so building one isn't enough to take the warning away.
    passenger->flag_ |= Human::FLAG_NEED_SECURTYCHECK;
    Place(ChipModel::ID_SECURITY_CHECK, 34, 37);
    EXPECT_TRUE(isShown());
    // He still has the flag that he needs a check, but he is on his way out, and so he no longer
    // counts as waiting.
    passenger->flag_ |= Human::FLAG_EXIT;
    EXPECT_FALSE(isShown());
}

TEST_F(PlayScreenTest, ALoadedAirportStillShowsItsMessages) {
    SaveAndLoad();
    // The cast gives null for an object of the base class, so this tells which of the two kinds
    // was made after loading.
    EXPECT_TRUE(As<PopupMessage>(app().popup_)) << "the plain kind doesn't know its place on the screen";
}

TEST_F(PlayScreenTest, ANightThatWaitsForSomebodySaysSo) {
    // Runs on by the frames given and then looks for the message by its key. The frames of
    // successive calls add up.
    const auto isExplained = [&](int32_t frames) {
        Frames(frames);
        return !!PopupMessage::Get(u"night");
    };
    const Ref<Human> late = Stand(kHall);
    // A customer of this type who still has something to do keeps the night from ending.
    late->customerType_ = Human::CustomerTypes::Immigrator;
    late->task_().AddWait(1000);
    SetTime(1, 6, ui::HotelTime::STOP_HOUR);
    EXPECT_FALSE(isExplained(30)) << "it may soon be over";
    // The message comes somewhere between 30 and 70 frames of waiting, so a night that is held up
    // just briefly shows nothing.
    EXPECT_TRUE(isExplained(40));
    late->Dispose();
    // Once he is gone the message has to go too, within three frames.
    EXPECT_FALSE(isExplained(3));
}

TEST_F(PlayScreenTest, PropellersAreHeardOnlyInSight) {
    const auto isHeard = [&] {
        Frames();
        return R::Sound::Propeller()->GetState() == velto::teskel::ui::SoundBase::PLAYING;
    };
    const auto start = [&](const Location& cell, bool hasPropeller) {
        // Takes the first model in the table with or without a propeller, so the test depends on
        // no particular aircraft.
        const auto fits = [=](const data::AirplaneData& model) {
            return model.Check(model.FLAG_PROPELLER) == hasPropeller;
        };
        const Ref<Human> plane =
            Stand(cell, Human::TYPE_PLANE, data::AirplaneData::data().Where(fits).at(0)->id_);
        plane->airlineCompany_ = &data::AirlineData::My();
        // The propeller must be turning: an aircraft at rest would say nothing about the sound.
        plane->propSpeed_ = 1;
        return plane;
    };
    const Ref<Human> propeller = start(kHall + Location(1, 0), true);
    EXPECT_TRUE(isHeard());
    // The jet stands in the cell at the middle of the view and the propeller one cell beside it.
    // Were just the nearest aircraft asked, the jet would silence the other.
    start(kHall, false);
    EXPECT_TRUE(isHeard()) << "beside a nearer jet";
    // A thousand pixels to the side take it far out of the view, while its propeller still turns.
    propeller->Position.X += 1000;
    EXPECT_FALSE(isHeard());
}

// ---- Choosing

TEST_F(PlayScreenTest, ATapFollowsSomebodyASecondAsksAboutHimAndADragLetsGo) {
    const Ref<Human> guest = Stand(kHall + Location(1, 0));
    TapAt(guest->Position + kChest);
    EXPECT_EQ(Followed(screen()), guest);
    Frames(6);
    TapAt(guest->Position + kChest);
    ASSERT_TRUE(Shows(SubForm::TYPE_CUSTOMER_INFO));
    EXPECT_EQ(Window()->human_, guest);
    Close();
    // Closing his window goes back to following him; it is the drag below that lets go.
    EXPECT_EQ(Followed(screen()), guest);

    // The finger goes 100 pixels to the left in two moves, from 300 to 200, and the camera goes
    // about 50 to the right on the map. Two pixels either way are allowed.
    const PointF before = camera().Position();
    for (const char* line : {"down 300 200", "move 260 220", "move 200 240", "up 200 240"})
        Play(line);
    EXPECT_FALSE(Followed(screen()));
    EXPECT_NEAR(camera().Position().X - before.X, 50, 2);
    EXPECT_TRUE(IsOnTop<GameForm>());
}

TEST_F(PlayScreenTest, ACustomerIsFollowedOrSearchedFromHisWindow) {
    const Ref<Human> customer = Stand(kHall);
    // Opens the customer's window directly, without a tap on him, and from there his menu of
    // commands, in which the given keys then choose.
    const auto command = [&](std::initializer_list<const char*> keys) {
        const auto info = New<SubForm>(SubForm::TYPE_CUSTOMER_INFO);
        info->human_ = customer;
        info->chara_ = customer->GetCharacter();
        AppData::Push(info);
        Frames(5);
        Keys({"LeftShift"});
        Keys(keys);
    };
    // The entry below the first is locked until the thief is known, so Return on it leaves the
    // menu open. From there Up leads back to the entry that follows him.
    command({"Down", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_COMMAND_MENU)) << "nobody has heard of a thief yet";
    Keys({"Up", "Return"});
    EXPECT_TRUE(IsOnTop<GameForm>());
    EXPECT_EQ(camera().FollowTarget(), customer);

    // With the flag set the same keys open the window of the thief, for an ordinary customer too.
    AppData::On(savedata::SaveData::FLAG_THIEF);
    command({"Down", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_THIEF_INFO));
}

TEST_F(PlayScreenTest, KeysDoTheSameAndTheCameraStopsAtTheEdgeOfTheLand) {
    const Ref<Human> thief = Stand(kHall + Location(1, -1), Human::TYPE_CUSTOMER, Character::ID_THIEF);
    // The cursor is moved off the hall and then to the right until somebody is in focus. The bound
    // of 40 presses ends the search if nobody is met.
    Keys({"Up", "Up"});
    for (int32_t presses = 0; presses < 40 && !screen().focus_; presses++)
        Keys({"Right"});
    Keys({"Return"});
    EXPECT_EQ(Followed(screen()), thief);
    // A second Return on the one who is followed asks about him, as a second tap does. For the
    // thief it is a window of its own and not that of a customer.
    Keys({"Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_THIEF_INFO));
    Close();

    // Row 41 lies beyond the part of the land in which people can be chosen. Whoever goes there is
    // let go, and even a point right on his body finds nobody.
    thief->Position = airport().GetCellCenter(30, 41);
    Frames(2);
    EXPECT_FALSE(Followed(screen()));
    EXPECT_FALSE(screen().GetHuman(ToInt(thief->Position.X), ToInt(thief->Position.Y) - 12));
}

TEST_F(PlayScreenTest, WhoHasPassedUnderTheCursorIsNoLongerMeant) {
    Place(ChipModel::ID_CAFE, 31, 36);
    Jump({31, 36});
    // Down and up again end on the café, so the cursor has come there by keys.
    Keys({"Down", "Up"});
    const Ref<Human> passer = Stand({31, 36});
    // kChest is (0, -12), so taking it away puts his feet 12 pixels below the cursor and his body
    // right on it.
    passer->Position = PointF(app().world_->Cursor()) - kChest;
    Frames(2);
    EXPECT_EQ(screen().focus_, passer);
    passer->Position = airport().GetCellCenter(27, 34);
    Frames(2);
    // He has moved on to another cell, so Return must mean the café that is left under the cursor,
    // and not the one who was last in focus.
    Keys({"Return"});
    EXPECT_FALSE(Followed(screen()));
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
}

TEST_F(PlayScreenTest, AFingerHasSomeLeewayAndTheCursorNone) {
    const Point feet(Stand(kHall)->Position);
    // Goes to the left from the middle of the body, pixel by pixel, until nobody is found. The
    // result is the greatest distance at which he is still hit.
    const auto reach = [&] {
        int32_t left = 0;
        while (screen().GetHuman(feet.X - left - 1, feet.Y - 12))
            left++;
        return left;
    };
    Keys({"Down"});
    EXPECT_EQ(reach(), 8);
    surface::GamePad::GetInstance()->SetDefaultKeyMode(velto::framework::surface::KeyModes::Keyboard);
    Play("tap 100 600");
    // After a tap 12 pixels are added to the 8 of the figure itself.
    EXPECT_EQ(reach(), 8 + 12);
    camera().SetZoom(200);
    // The leeway is measured on the screen, as a finger doesn't grow with the map: at zoom 200 its
    // 12 pixels are 6 on the map, while the 8 of the figure stay.
    EXPECT_EQ(reach(), 8 + 6);
    Stand(kHall + Location(2, 0), Human::TYPE_WORKER);
    const Point worker = airport().GetCellCenter(kHall + Location(2, 0));
    // A worker can't be chosen at all, not even with the point right on him and the leeway of a
    // finger.
    EXPECT_FALSE(screen().GetHuman(worker.X, worker.Y - 12));
}

TEST_F(PlayScreenTest, SeveralThingsUnderAFingerGetABubbleEachFromLeftToRight) {
    Place(ChipModel::ID_ATM, kHall.Xi, kHall.Yi);
    const PointF middle(airport().GetCellCenter(kHall));
    const Ref<Human> right = Stand(kHall), left = Stand(kHall);
    // The tap is at (0, -2) from the middle. Twelve pixels above the feet, the left one is at (-6,
    // -4), with a squared distance of 36 + 4 = 40, and the right one at (3, -8), with 9 + 36 = 45.
    // By their feet it would be the other way round, 136 against 45, so the test tells the two
    // measures apart.
    right->Position = middle + PointF(3, 4);
    left->Position = middle + PointF(-6, 8);
    // Whoever is followed is let go first; otherwise a tap on him would open his window instead of
    // offering the choice again.
    const auto offer = [&] {
        Follow(screen(), nullptr);
        TapAt(middle + PointF(0, -2));
        Frames(6);
    };
    offer();
    using Target = GameForm::ChoiceTarget;
    // The bubbles are ordered by X: the left one at -6, the machine in the middle at 0, the right
    // one at 3. The indices given to Tap below follow this order.
    EXPECT_THAT(
        screen().touchChoiceTargets_,
        testing::ElementsAre(Target(left), Target(&airport().GetMapchip(kHall.Xi, kHall.Yi)), Target(right)));
    EXPECT_EQ(Followed(screen()), left) << "whose head is nearer";
    // A bubble opens the window of its target at once, although the other one is being followed.
    Tap(GameView::ID_CHOICE, 2);
    ASSERT_TRUE(Shows(SubForm::TYPE_CUSTOMER_INFO));
    EXPECT_EQ(Window()->human_, right);
    Close();

    offer();
    Tap(GameView::ID_CHOICE, 1);
    EXPECT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
    Close();

    offer();
    // He goes after the bubbles have come up, so the list still holds him. Pressing his bubble
    // must open nothing and still end the choice.
    right->Dispose();
    Tap(GameView::ID_CHOICE, 2);
    EXPECT_TRUE(IsOnTop<GameForm>()) << "he has left meanwhile";
    EXPECT_FALSE(screen().touchChoiceOn_);
}

TEST_F(PlayScreenTest, WhatWasTouchedEarlierIsNotTakenForWhatTheCursorIsOn) {
    Place(ChipModel::ID_CAFE, kHall.Xi, kHall.Yi);
    const Ref<Building> other = Place(ChipModel::ID_CAFE, kHall.Xi + 3, kHall.Yi);
    // Chooses the café by its bubble, which leaves it behind as the thing touched last. The jump
    // comes first because the camera may have gone elsewhere since the last call.
    const auto chooseByBubble = [&] {
        Jump(kHall);
        Frames(2);
        TapAt(PointF(airport().GetCellCenter(kHall)) + kChest);
        // The tap offers two things, the café and the man in front of it. If the café isn't the
        // first, it is the second.
        const bool isFirst = std::holds_alternative<MapChip*>(screen().touchChoiceTargets_.at(0));
        Tap(GameView::ID_CHOICE, isFirst ? 0 : 1);
        Close();
        Follow(screen(), nullptr);
    };
    // Without him the tap would mean the café alone, and there would be no bubble to press.
    Stand(kHall);

    chooseByBubble();
    // The glide puts the cursor on the other café without a touch, so Return has to go by the
    // cursor and not by the earlier bubble.
    screen().StartCatch(airport().GetMapchip(other->xi_, other->yi_));
    Frames(10);
    Keys({"Return"});
    ASSERT_TRUE(Window());
    EXPECT_EQ(Window()->mapchip_->Building(), other);
    Close();

    chooseByBubble();
    screen().DestructMode();
    EXPECT_EQ(screen().onTouchChip_, nullptr) << "the hammer would hang over another than the victim";
}

TEST_F(PlayScreenTest, TheFrameStaysWithTheFacilityThatWasPressed) {
    surface::GamePad::GetInstance()->SetDefaultKeyMode(velto::framework::surface::KeyModes::None);
    const Ref<Building> front = Place(ChipModel::ID_ATM, kHall.Xi, kHall.Yi);
    // The second machine stands one cell further back in both directions, just where the top of
    // the front one covers the ground.
    Place(ChipModel::ID_ATM, kHall.Xi - 1, kHall.Yi - 1);
    // 22 pixels above the centre is on the picture of the front machine but over the plot of the
    // other. The picture decides.
    TapAt(PointF(front->GetCenter()) + PointF(0, -22));
    ASSERT_TRUE(Shows(SubForm::TYPE_BUILD_INFO));
    EXPECT_EQ(Window()->mapchip_->Building(), front) << "its top hides the plot of the other";
    Close();
    // The choice must outlast the window, so that the frame marks the same machine after closing.
    ASSERT_TRUE(screen().GetCursorChip());
    EXPECT_EQ(screen().GetCursorChip()->Building(), front);
    EXPECT_TRUE(screen().drawSelectFrame_);

    const Ref<Building> other = Place(ChipModel::ID_ATM, kHall.Xi + 3, kHall.Yi);
    // With a tip lying there the tap collects it. The machine isn't chosen, and the frame of the
    // one before goes too.
    other->AddTip(data::ItemData::Get(data::ItemData::ID_SEED_QUALITY));
    TapAt(PointF(other->GetCenter()));
    EXPECT_FALSE(screen().drawSelectFrame_) << "only its tip was wanted";
}

TEST_F(PlayScreenTest, AFingerSweepsUpTipsWithoutScrollingOrChoosing) {
    const Ref<Building> west = Place(ChipModel::ID_ATM, 29, 36), east = Place(ChipModel::ID_ATM, 31, 35);
    for (const Ref<Building>& machine : {west, east})
        machine->AddTip(data::ItemData::Get(data::ItemData::ID_SEED_QUALITY));
    const PointF before = camera().Position();
    // The press itself collects the first tip, before the finger moves or is lifted. The second
    // waits until the finger has come over it.
    Play("down " + Pixel(PointF(west->GetCenter())));
    EXPECT_FALSE(west->CheckTip());
    EXPECT_TRUE(east->CheckTip());
    Play("move " + Pixel(PointF(east->GetCenter())));
    EXPECT_FALSE(east->CheckTip());
    Play("up " + Pixel(PointF(east->GetCenter())));
    EXPECT_EQ(camera().Position(), before);
    // The camera must take swipes and clicks again once the finger is up, or the map could no
    // longer be moved or tapped after a sweep.
    EXPECT_TRUE(camera().SwipeEnable() && camera().ClickEnable());
    EXPECT_TRUE(IsOnTop<GameForm>());
}

TEST_F(PlayScreenTest, AGlideToACellEndsThereEvenIfSomebodyWasFollowed) {
    screen().StartCatch(Stand(kHall));
    // Given a cell instead of a person, StartCatch glides there and follows nobody. The clock
    // stands during the glide, hence the 0 steps, and the main state is back after at most 15
    // frames.
    screen().StartCatch(airport().GetMapchip(24, 30));
    EXPECT_EQ(StepsIn(5), 0);
    Frames(10);
    EXPECT_TRUE(screen().IsMainState());
    EXPECT_EQ(screen().GetCursorLocation(), Location(24, 30));
    EXPECT_TRUE(camera().CheckHitPoint(airport().GetCellCenter(24, 30).X, airport().GetCellCenter(24, 30).Y));
}

// ---- Other states

TEST_F(PlayScreenTest, WhatIsBeingPlacedIsDraggedByThePointAtWhichItWasTaken) {
    screen().BuildMode(&ChipModel::Get(ChipModel::ID_SPOT), nullptr, -1);
    Jump(kHall);
    Frames(2);
    const PointF view = camera().Position();
    // The finger takes hold one cell up and to the left of the cursor, at (29, 34), and goes one
    // column to the right. The cursor must go the same way, from (30, 35) to (31, 35), and not
    // jump to the finger at (30, 34).
    const Location corner = kHall - Location(1, 1), way(1, 0);
    Play("down " + Pixel(corner));
    Play("move " + Pixel(corner + way));
    EXPECT_EQ(screen().GetCursorLocation(), kHall + way);
    Play("up " + Pixel(corner + way));
    EXPECT_EQ(screen().GetCursorLocation(), kHall + way);
    // The drag has moved what is being placed, so the map below it must not scroll as well.
    EXPECT_EQ(camera().Position(), view);

    // A tap somewhere else brings the thing there but doesn't build it yet, so the number of spots
    // is still 0.
    Play("tap " + Pixel(Location(28, 37)));
    Frames(6);
    EXPECT_EQ(screen().GetCursorLocation(), Location(28, 37));
    EXPECT_EQ(airport().GetModelNum(ChipModel::ID_SPOT), 0);
}

TEST_F(PlayScreenTest, AGuestIsInvitedAndPaidForOnlyOnceHisSpotIsChosen) {
    data::QuestData& quest = *data::QuestData::invites_.at(0);
    quest.ChangeState(quest.STATE_FINDED);
    // A negative cost counts as nothing, so that the sum at the end also holds for a quest without
    // a price.
    const int64_t money = S::Money(), cost = std::max(quest.GetCost(), 0);
    screen().GuideSpotMode(quest, {});
    Frames();
    // Going back must leave the quest as it was, so that the same guest can be invited again right
    // away.
    Keys({"Escape"});
    EXPECT_TRUE(screen().IsMainState());

    screen().GuideSpotMode(quest, {});
    Jump({30, 41});
    // The key before Return is needed because a place counts only after the player has pointed;
    // without it the refusal would prove nothing about the street.
    Keys({"Up", "Return"});
    EXPECT_EQ(S::ChallengeQuest(), -1) << "not on the street";
    EXPECT_EQ(S::Money(), money);
    Jump(kHall);
    // The player has already pointed since the mode began, so Return alone is enough here.
    Keys({"Return"});
    EXPECT_TRUE(screen().IsMainState());
    EXPECT_EQ(S::ChallengeQuest(), quest.id_);
    EXPECT_EQ(quest.state_, quest.STATE_CHALLENGE);
    EXPECT_EQ(Location(S::GuidespotX(), S::GuidespotY()), kHall);
    EXPECT_EQ(S::Money(), money - cost);
}

TEST_F(PlayScreenTest, WhoeverBooksATourAbroadIsToldWhatItNeeds) {
    data::QuestData& quest = *data::TourData::Get(0).quest_;
    const auto plane = app().RegistAirplane(data::AirplaneData::Get(0), data::AirlineData::My());
    // The neighbour has to come first: an event that has been shown stays marked, so after the
    // city abroad the check for the neighbour would fail.
    for (const int32_t id : {data::CityData::ID_NEIGHBOUR, data::CityData::ID_VELTO}) {
        quest.state_ = quest.STATE_FINDED;
        // A tour needs its destination and an aircraft, whereas the guests in the other tests are
        // invited with neither.
        screen().GuideSpotMode(quest, {&data::CityData::Get(id), plane});
        Jump(kHall);
        Keys({"Up", "Return"});
        EXPECT_EQ(S::ChallengeQuest(), quest.id_);
        EXPECT_EQ(AppData::CheckAlreadyEvent(data::EventData::ID_SECURITY_CHECK_GUIDE),
                  id != data::CityData::ID_NEIGHBOUR);
    }
}

// Somebody asks the player to choose a place, in a window over the middle of the map. The press that closes
// the last page may be one of many quick ones.
TEST_F(PlayScreenTest, NoPlaceIsMarkedForAGuestUntilThePlayerHasPointed) {
    data::QuestData& quest = *data::QuestData::invites_.at(0);
    // Puts the quest back to where it can be chosen and begins again with the cursor on a valid
    // cell. After 60 frames two quick presses must still choose nothing, since the player hasn't
    // pointed to a place.
    const auto ask = [&] {
        quest.state_ = quest.STATE_FINDED;
        S::SetChallengeQuest(-1);
        Jump(kHall);
        screen().GuideSpotMode(quest, {});
        Frames(60);
        Keys({"Return", "Return"});
        EXPECT_EQ(S::ChallengeQuest(), -1);
    };
    ask();
    Keys({"Up", "Return"});
    EXPECT_EQ(S::ChallengeQuest(), quest.id_);
    ask();
    Play("tap " + Pixel(kHall));
    Frames(6);
    EXPECT_EQ(S::ChallengeQuest(), -1) << "a click marks it";
    // The first tap has marked the cell, and a second one on the same cell confirms it.
    Play("tap " + Pixel(kHall));
    EXPECT_EQ(S::ChallengeQuest(), quest.id_);
}

TEST_F(PlayScreenTest, AGainInPopularityIsCountedInFullAsItsPiecesArrive) {
    constexpr int32_t kGain = 50;
    // The rank shown is set 50 behind the real one, which is just what the pieces have to make up.
    screen().showRank_ = AppData::GetPopularity() - kGain;
    // A gain of 0 must add no pieces, so the 20 counted below come from the 50 alone. As 50 / 20 =
    // 2.5 isn't whole, cutting each piece down to 2 would end at 40, which is why the final rank
    // is compared.
    screen().AddPopularityEffect(0);
    screen().AddPopularityEffect(kGain);
    EXPECT_EQ(screen().rankPointList_.size(), 20u);
    Until([] { return screen().rankPointList_.empty(); });
    EXPECT_EQ(screen().showRank_, AppData::GetPopularity());
    // The message ends with the digits 5 and 0, the gain as a whole and not the share of one
    // piece.
    EXPECT_THAT(PopupMessage::Get(u"popularity")->Text.ToUtf8(),
                testing::EndsWith("<pic=num18,11><pic=num18,5><pic=num18,0>"));
}

// ---- Windows that open by themselves

TEST_F(PlayScreenTest, AKeyThatWasMeantForTheMapAnswersNoQuestionOfTheGame) {
    // Keys sent by a program are normally taken at once, and this switch applies the delay for the
    // player to them too. It is static, so it is set back at the end of the test, even after a
    // failed assertion.
    UnaskedForms::AlsoForPrograms = true;
    const Finally quickAgain([] { UnaskedForms::AlsoForPrograms = false; });
    std::vector<bool> answers;
    Screens().AskForReview([&](bool yes) { answers.push_back(yes); });
    // The key comes in the same moment as the question and must not answer it. Six frames later
    // the same key counts, and the answer arrives exactly once.
    Keys({"Return"});
    EXPECT_THAT(answers, testing::IsEmpty());
    Frames(6);
    Keys({"Return"});
    EXPECT_THAT(answers, testing::ElementsAre(true));

    Screens().TellOnSale(data::ItemData::Get(data::ItemData::ID_MEDAL));
    // The same holds for closing: Escape right after the window has come leaves it open.
    Keys({"Escape"});
    EXPECT_TRUE(Shows(SubForm::TYPE_NEW_SALE));
}

}  // namespace
}  // namespace tarnwick::form
