/*
 * Exercises the world chart and the flight banners by running game frames and sending touches,
 * keys and window changes as a player would. A fixture sets the clock and can add arrivals that
 * appear after a chosen time; a second one builds on it, unlocks the chart, opens it and turns
 * chart positions into screen positions for the input scripts. A typical test centres the camera,
 * sends input, lets frames pass and then reads the focus, the camera or the window that came up.
 * Since screen positions depend on the camera, they are worked out after the camera has settled.
 * The first test stands apart and checks the route formula on bare numbers.
 */
#include "game/chart/ChartCursor.h"
#include "game/chart/ChartMap.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/form/ChartForm.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/MapPlane.h"
#include "game/game/flights/TimeTable.h"
#include "game/ui/Soft.h"
#include "tests/game/PlayFixture.h"

namespace tarnwick::form {
namespace {

using namespace data;
using game::Airplane;
using game::TimeTable;
using map::Point;
using map::PointF;
using surface::GameView;

// Game time counts in milliseconds: 3600 seconds of 1000 each.
constexpr int64_t kHour = 3'600'000;

// The route runs 200 units along x and takes 100 units of time. Times outside the flight are held
// at its ends: -5 still gives x of about 10.8 and 170 gives about 190.2, so an aircraft stops some
// ten units short of either city. Negative y is the left of a flight towards greater x, and our
// own aircraft swing out further than others, -16.81 against -11.26 half way.
TEST(ChartRoute, BendsToTheLeftAndKeepsOffBothCities) {
    const struct {
        bool own;
        float time, x, y;
    } points[] = {{true, -5, 10.76f, -2.30f},   {true, 25, 70.44f, -12.85f}, {true, 50, 120.23f, -16.81f},
                  {true, 170, 190.16f, -4.92f}, {false, 0, 10.89f, -1.56f},  {false, 50, 120.11f, -11.26f},
                  {false, 100, 189.56f, -3.48f}};
    for (const auto& [own, time, x, y] : points) {
        const PointF at = ChartForm::GetPlanePosition({0, 0}, {200, 0}, 100, time, own);
        EXPECT_NEAR(at.X, x, 0.05) << time;
        EXPECT_NEAR(at.Y, y, 0.05) << time;
    }
}

class Flights : public PlayFixture {
protected:
    // A month later than the first one, in which the banner does not count its frames.
    Flights() { SetTime(1, 5, 9); }

    // Puts an arrival into the timetable whose appearing time lies the given number of
    // milliseconds from now. Zero or a value just past a limit is allowed, which the tests use to
    // probe both sides of it.
    static Ref<TimeTable> AddArrival(int64_t untilItAppears) {
        const auto flight = New<TimeTable>();
        flight->type_ = TimeTable::Types::Arrival;
        flight->state_ = TimeTable::States::ArriveWait;
        flight->city_ = &CityData::Get(CityData::ID_NEIGHBOUR);
        flight->airlineCompany_ = flight->city_->GetAirline();
        flight->data_ = &AirplaneData::Get(flight->airlineCompany_->plane_);
        flight->flightNo_ = u"XY1";
        // With the time at zero, GetAppearTime yields only its offset from the arrival. Taking
        // that offset away in the next line makes the flight appear exactly at the wanted moment;
        // a time left over here would be subtracted as well.
        flight->time_ = 0;
        flight->time_ = S::Gametime() + untilItAppears - flight->GetAppearTime();
        app().arriveTimeTable_.push_back(flight);
        return flight;
    }
};

class Chart : public Flights {
protected:
    // The neighbour has to be found and the chart unlocked before the map key is pressed, as the
    // tests start with the chart already open.
    Chart() {
        CityData::Get(CityData::ID_NEIGHBOUR).state_ = CityData::STATE_FINDED;
        app().On(savedata::SaveData::FLAG_CHART);
        Frames(2);
        Push(ui::Soft::MAP);
    }

    static ChartForm& chart() { return *app().frmChart_; }
    static velto::framework::world::Camera& camera() { return app().worldChart_->Camera(); }

    void Push(const velto::framework::ui::SoftButton& key) {
        ui::Soft::PushSoftLabel(key.Id);
        Frames(5);
    }
    // Goes from the chart through the view to the screen, and returns "x y", ready to follow a
    // command such as "tap". The text is right only for the present camera, so ask again after a
    // move or a zoom.
    static std::string Pixel(const PointF& onChart) {
        const PointF inView = app().worldChart_->GetScreenPosition(onChart.X, onChart.Y);
        const Point at = GameView::Instance().LocalTouchToScreen(inView.X, inView.Y);
        return std::to_string(at.X) + " " + std::to_string(at.Y);
    }
    // The frames let the form take up the new centre before a caller asks for pixels.
    void LookAt(const PointF& point) {
        camera().SetCenter(point.X, point.Y);
        Frames(2);
    }
    // Fails the test if the aircraft is not on the chart, so a caller need not check the returned
    // point.
    static PointF Where(const Ref<Object>& plane) {
        PointF at;
        float angle;
        EXPECT_TRUE(chart().GetPlanePosition(plane, at, angle));
        return at;
    }
    // Half way to the neighbour, and slow.
    static Ref<Airplane> SendOurs() {
        const auto plane =
            app().RegistAirplane(AirplaneData::Get(AirlineData::My().plane_), AirlineData::My());
        plane->state_ = Airplane::STATE_FLIGHT;
        plane->fromCity_ = CityData::ID_MY;
        plane->toCity_ = CityData::ID_NEIGHBOUR;
        // Twenty hours gone and twenty to go make a flight of forty, so a few frames hardly move
        // the aircraft between working out its pixel and tapping it.
        plane->flightBeginTime_ = S::Gametime() - 20 * kHour;
        plane->flightEndTime_ = S::Gametime() + 20 * kHour;
        return plane;
    }
    // The window that the next frames open, which is closed again; null if none does.
    Ref<SubForm> OpenedBy(const std::string& line) {
        host::InputScript player("0 " + line);
        Ref<SubForm> window;
        for (int32_t frame = 0; frame < 6; frame++) {
            player.NextFrame();
            Frames();
            // Keeps the first window seen, even if it is gone again by the sixth frame. The
            // reference lets callers read its city or aircraft after it has been closed.
            if (!window) window = As<SubForm>(forms().GetTopForm());
        }
        // A window may have closed by itself in the meantime, and then there is nothing left to
        // pop. The frames that follow let the form below come back before the next input.
        if (window && window->IsAlive()) window->Pop();
        Frames(3);
        return window;
    }
};

TEST_F(Chart, TheGameGoesOnBehindItAndItsViewIsKeptForTheNextVisit) {
    ASSERT_TRUE(IsOnTop<ChartForm>());
    EXPECT_LT((camera().Center() - chart().GetCityBuilding(0)->GetCityPoint()).Length(), 2);
    // Counts game steps instead of time: at the first speed a frame is one step, at speed 1 it is
    // two, so ten frames make twenty.
    const auto stepsIn = [&](int32_t frames) {
        const int64_t before = S::Gametime();
        Frames(frames);
        return (S::Gametime() - before) / ui::AppData::FRAME_TIME;
    };
    EXPECT_EQ(stepsIn(10), 10);
    S::SetGameSpeed(1);
    EXPECT_EQ(stepsIn(10), 20);

    // A zoom and a centre unlike those the chart opens with, so that finding them again after the
    // visit to the airport proves they were kept.
    camera().SetZoom(150);
    LookAt({300, 400});
    Push(ui::Soft::MODORU);
    ASSERT_TRUE(IsOnTop<GameForm>());
    Push(ui::Soft::MAP);
    EXPECT_EQ(camera().Zoom(), 150);
    EXPECT_LT((camera().Center() - PointF(300, 400)).Length(), 2);
}

TEST_F(Chart, OneTapFocusesACityAndTheSecondOpensIt) {
    const PointF city = chart().GetCityPosition(CityData::ID_NEIGHBOUR);
    LookAt(city);
    EXPECT_FALSE(OpenedBy("tap " + Pixel(city)));
    EXPECT_EQ(chart().focusChip_, chart().GetCityBuilding(CityData::ID_NEIGHBOUR));
    const Ref<SubForm> window = OpenedBy("tap " + Pixel(city));
    ASSERT_TRUE(SubForm::Is(window, SubForm::TYPE_CITY_INFO));
    EXPECT_EQ(window->city_->id_, CityData::ID_NEIGHBOUR);

    // A tap 80 units beside the city drops the focus. This also clears the way for the next check,
    // which could not tell an old focus from a new one.
    Play("tap " + Pixel(city + PointF(0, 80)));
    EXPECT_FALSE(chart().focusChip_);
    CityData::Get(CityData::ID_NEIGHBOUR).state_ = CityData::STATE_UNFINDED;
    Play("tap " + Pixel(city));
    EXPECT_FALSE(chart().focusChip_) << "nobody has heard of it";
}

TEST_F(Chart, APinchWithTheThumbOnAFocusedCityOpensNothing) {
    const PointF city = chart().GetCityPosition(CityData::ID_NEIGHBOUR);
    LookAt(city);
    Play("tap " + Pixel(city));
    // Kept from before the pinch, because the thumb stays on the same spot of the screen while the
    // chart changes beneath it.
    const std::string thumb = Pixel(city);
    Play("down " + thumb);
    // The second finger travels 100 pixels in steps of 50, with frames between them so that the
    // form sees a movement and not a single jump.
    for (const float y : {100.f, 150.f, 200.f}) {
        host::Input::Current().ReportFinger(1, {100, y}, true);
        Frames(2);
    }
    host::Input::Current().ReportFinger(1, {100, 200}, false);
    EXPECT_FALSE(OpenedBy("up " + thumb));
    EXPECT_NE(camera().Zoom(), 100);
    // The pinch must leave the focus alone: one tap is still enough to open the city. Its pixel is
    // worked out anew because the zoom has changed.
    EXPECT_TRUE(OpenedBy("tap " + Pixel(city)));
}

TEST_F(Chart, AFacilityThatIsChosenFromAListIsShownAtTheAirport) {
    const auto list = New<SubForm>(SubForm::TYPE_FACILITY_LIST);
    list->chipModel_ = &ChipModel::Get(ChipModel::ID_CAFE);
    Place(ChipModel::ID_CAFE, 30, 35);
    chart().Push(list);
    Frames(10);
    Keys({"Return"});
    Frames(10);
    EXPECT_TRUE(IsOnTop<GameForm>());
    EXPECT_EQ(screen().GetCursorLocation(), map::Location(30, 35));
}

TEST_F(Chart, TheCursorKeysFindTheAirport) {
    const Point home = chart().GetCityPosition(CityData::ID_MY);
    // Starts 60 units to the right of the airport, so that holding Left brings it nearer until
    // something is focused or 30 frames are over.
    LookAt(home + Point(60, 0));
    Play("hold Left");
    Until([] { return bool(chart().focusChip_); }, 30);
    Play("release Left");
    LookAt(home);
    Keys({"Up"});
    EXPECT_EQ(chart().focusChip_, chart().GetCityBuilding(CityData::ID_MY));
    EXPECT_TRUE(OpenedBy("key Return"));
}

TEST_F(Chart, TheCameraFollowsATappedAircraftUntilItLands) {
    const Ref<Airplane> plane = SendOurs();
    // An offset of 30 and 40 puts the camera 50 units away, so ending within 2 shows that it
    // really went to the aircraft.
    LookAt(Where(plane) + PointF(30, 40));
    EXPECT_FALSE(OpenedBy("tap " + Pixel(Where(plane))));
    Frames(6);
    EXPECT_LT((camera().Center() - Where(plane)).Length(), 2);
    const Ref<SubForm> window = OpenedBy("tap " + Pixel(Where(plane)));
    ASSERT_TRUE(SubForm::Is(window, SubForm::TYPE_AIRPLANE_INFO));
    EXPECT_EQ(window->airplane_, plane);

    // Closing the window does not end the following; leaving the flight state does, within one
    // frame.
    EXPECT_TRUE(chart().followTarget_);
    plane->state_ = Airplane::STATE_AIRPORT;
    Frames();
    EXPECT_FALSE(chart().followTarget_);
}

TEST_F(Chart, AnAircraftLooksWhereItFliesAndOursIsEasierToHit) {
    const Ref<Airplane> plane = SendOurs();
    const PointF way = chart().GetCityPosition(plane->toCity_) - chart().GetCityPosition(plane->fromCity_);
    const Point ours(Where(plane));
    // Degrees clockwise from the top of the chart, where y grows downwards: a way of (200, 0)
    // gives 90. The remainder folds the difference into -180 to 180, so 355 counts as -5, and the
    // 15 degrees allow for the bend of the route.
    const float bearing = std::atan2(way.X, -way.Y) * 180 / 3.14159f;
    EXPECT_NEAR(std::remainder(plane->flightAngle_ - bearing, 360), 0, 15);

    camera().SetZoom(200);
    // With the same 10 by 10 touch, ours is hit at 19 units and missed at 23, others are hit at 10
    // and missed at 13.
    EXPECT_EQ(chart().GetSelectPlane(ours.X, ours.Y + 19, 10, 10), plane);
    EXPECT_FALSE(chart().GetSelectPlane(ours.X, ours.Y + 23, 10, 10));
    // Takes our aircraft out of flight so that it cannot be found in place of the arrival.
    plane->state_ = Airplane::STATE_AIRPORT;
    const Ref<TimeTable> arrival = AddArrival(2 * kHour);
    const Point theirs(Where(arrival));
    EXPECT_EQ(chart().GetSelectPlane(theirs.X, theirs.Y + 10, 10, 10), arrival);
    EXPECT_FALSE(chart().GetSelectPlane(theirs.X, theirs.Y + 13, 10, 10));
}

TEST_F(Chart, OtherAirlinesAreOnItOnlyWhileTheyFly) {
    // The limit is inclusive: exactly four hours ahead is on the chart, one millisecond more is
    // not. Once an arrival has appeared at the airport it leaves the chart.
    EXPECT_FALSE(chart().CheckPlane(AddArrival(4 * kHour + 1)));
    const Ref<TimeTable> arrival = AddArrival(4 * kHour);
    EXPECT_TRUE(chart().CheckPlane(arrival));
    arrival->appear_ = true;
    EXPECT_FALSE(chart().CheckPlane(arrival));

    const auto passing = New<game::MapPlane>();
    passing->toCity_ = CityData::ID_NEIGHBOUR;
    // An aircraft passing by still counts at the very moment its flight ends, and no longer one
    // millisecond later.
    passing->endTime_ = S::Gametime();
    EXPECT_TRUE(chart().CheckPlane(passing));
    passing->endTime_--;
    EXPECT_FALSE(chart().CheckPlane(passing));
}

TEST_F(Chart, ItMayGrowOrBeTurnedWhileThePlayerLooksAtIt) {
    Play("tap " + Pixel(chart().GetCityPosition(CityData::ID_MY)));
    ASSERT_TRUE(chart().focusChip_);
    app().On(savedata::SaveData::FLAG_INTERNATIONAL);
    app().chart_().Dispose();
    app().LoadChart();
    Frames(3);
    // Asked for only after the reload, since the buildings of the chart before it are disposed of.
    const PointF home = chart().GetCityBuilding(CityData::ID_MY)->GetCityPoint();
    EXPECT_FALSE(chart().focusChip_);
    EXPECT_LT((camera().Center() - home).Length(), 2);

    // Moves off the airport first; otherwise the centring after the change of size would prove
    // nothing.
    LookAt(home + PointF(-50, 50));
    Play("size 1280 720");
    EXPECT_LT((camera().Center() - home).Length(), 2);
}

using Banners = Flights;

TEST_F(Banners, TheNextFlightIsTheNearestWithinFourHours) {
    int64_t remaining = 0;
    const auto next = [&] { return screen().GetNextPlane(remaining); };
    app().arriveTimeTable_.clear();
    // None of these four counts: here the limit of four hours is exclusive, and a flight that is
    // due now, cancelled or already there is passed over. With no flight left, the remaining time
    // is INT64_MAX.
    const Ref<TimeTable> late = AddArrival(4 * kHour);
    AddArrival(0);
    AddArrival(kHour)->state_ = TimeTable::States::Canceled;
    AddArrival(kHour)->appear_ = true;
    EXPECT_FALSE(next());
    EXPECT_EQ(remaining, INT64_MAX);

    late->holding_ = true;
    EXPECT_EQ(next(), late);
    // Of two flights equally near, the one added first wins.
    const Ref<TimeTable> first = AddArrival(2 * kHour);
    AddArrival(2 * kHour);
    EXPECT_EQ(next(), first);
    EXPECT_EQ(remaining, 2 * kHour);

    // Three hours is further off than two, yet a flight whose appearing has just begun goes before
    // the nearest one.
    const Ref<TimeTable> leaving = AddArrival(3 * kHour);
    leaving->appear_ = true;
    leaving->appearFrame_ = 1;
    EXPECT_EQ(next(), leaving) << "it is seen to fly out of the banner";
}

TEST_F(Banners, TheBannerRestsOnTheFirstDay) {
    for (const auto& [month, counted] : {std::pair{4, 0}, {5, 3}}) {
        SetTime(1, month, 9);
        S::SetNextPlaneFrame(0);
        Frames(3);
        EXPECT_EQ(S::NextPlaneFrame(), counted);
    }
}

TEST_F(Banners, APanelOpensItsRequestAndGivesWayToTheMenu) {
    std::vector<int32_t> ids;
    for (QuestData& quest : QuestData::data()) {
        // Starts the first two investment requests and passes over the rest.
        if (quest.type_ != QuestData::Types::Invest || ids.size() == 2) continue;
        quest.Start();
        ids.push_back(quest.id_);
    }
    S::SetChallengeQuestFrame(10);
    Frames(2);
    const auto panel = trial::FindControl(GameView::ID_QUEST, ids[1]);
    ASSERT_TRUE(panel);
    host::InputScript player("0 " + panel->TapLine());
    // Each check also plays one frame of the script, so the tap is carried out while waiting for
    // the window.
    const auto hasOpened = [&] {
        player.NextFrame();
        return Shows(SubForm::TYPE_QUEST);
    };
    Until(hasOpened, 10);
    const auto window = Cast<SubForm>(forms().GetTopForm());
    EXPECT_EQ(window->quest_->id_, ids[1]);
    // The request that was tapped leads the list and the other follows, though it was started
    // first.
    EXPECT_THAT(std::vector(window->list1_.begin(), window->list1_.end()),
                testing::ElementsAre(ids[1], ids[0]));
    window->Pop();
    Frames(3);

    screen().DestructMode();
    Frames(2);
    EXPECT_FALSE(trial::FindControl(GameView::ID_QUEST));
    screen().ChangeState(GameForm::STATE_MAIN);
    S::SetAdvertise(0);
    screen().Push(New<SubForm>(SubForm::TYPE_MAIN_MENU));
    const int32_t before = S::AdvertiseFrame();
    Frames(3);
    // While the menu is open the advertisement's frame counter stands still.
    EXPECT_EQ(S::AdvertiseFrame(), before);
}

}  // namespace
}  // namespace tarnwick::form
