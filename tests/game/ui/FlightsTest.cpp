// The timetable, the bookings, and what the weather does to both.
#include "game/ui/appdata/Flights.h"

#include "game/data/items/ItemData.h"
#include "game/game/Human.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/game/flights/MapPlane.h"
#include "game/game/flights/Reserver.h"
#include "tests/game/RulesFixture.h"

namespace tarnwick::ui::flights {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using States = TimeTable::States;

class FlightsTest : public RulesFixture {
protected:
    // Each test starts at midnight on 5 January, before the first flight of the day, unless it
    // sets another time.
    FlightsTest() { SetTime(1, 5, 0); }

    // "1/5 09:00" for each.
    static std::vector<std::string> Times(const Flights& flights) {
        std::vector<std::string> times;
        for (const Ref<TimeTable>& flight : flights) {
            const std::string text = GameCalender(flight->time_).ToString().ToUtf8();
            // Cuts the text at its last colon, which drops the seconds.
            times.push_back(text.substr(0, text.rfind(':')));
        }
        return times;
    }
    static int64_t Today(int32_t hour, int32_t minute = 0) { return HotelTime::Calender().At(hour, minute); }

    // Aircraft of the player's in the air, with a plan for the neighbouring city, so that they don't count as
    // lost.
    static void PlanFor(int32_t aircraft) {
        // Taken by reference, so the city and the aircraft go straight into the game's first plan.
        game::FlightSchedule::Plan& plan = *app().flightSchedule_->plans_[0];
        plan.toCity_ = CityData::ID_NEIGHBOUR;
        for (int32_t i = 0; i < aircraft; i++) {
            plan.planes_.push_back(app().RegistAirplane(data::AirplaneData::Get(0), AirlineData::My()));
            plan.planes_.back()->ChangeState(Airplane::STATE_FLIGHT);
        }
    }

    // Bound once when the fixture is built. A test that later changes landingSlot_ still has the
    // same airline in partner, while arrivals and departures follow every change the game makes to
    // its lists.
    AirlineData& partner = AirlineData::Get(app().landingSlot_[0]);
    Flights& arrivals = app().arriveTimeTable_;
    Flights& departures = app().depatureTimeTable_;
};

TEST_F(FlightsTest, AContractBringsItsPassengersOverTheDay) {
    CityData& city = CityData::Get(partner.city_);
    city.friendship_ = city.friendshipMax_;
    partner.seatNum_ = 2;
    app().MakeTimeTable();
    // With two seats per aircraft this is half the passengers, rounded up: 7 passengers need 4
    // flights.
    const int32_t flights = (city.GetPassengerNum() + 1) / 2;
    ASSERT_EQ(CountOf(arrivals), flights);
    // The next check reads arrivals[1], so there must be at least two flights.
    ASSERT_GT(flights, 1);
    // The flights are spread evenly over the 540 minutes from 09:00. With 4 flights they are 135
    // minutes apart, so the second lands at 11:15; At has to carry minutes above 59 into the
    // hours.
    EXPECT_EQ(arrivals[1]->time_, Today(9, 540 / flights));
    int32_t passengers = 0;
    for (const Ref<TimeTable>& arrival : arrivals) {
        passengers += CountOf(arrival->passengerList_);
        // Without an immigration counter, nobody ends his journey here.
        EXPECT_EQ(arrival->departure_->passengerList_.size(), arrival->passengerList_.size());
    }
    EXPECT_EQ(passengers, city.GetPassengerNum());

    SetTime(1, 8, 0);
    S::SetMakeTimetable(0);
    app().MakeTimeTable();
    // The flights of 5 January must be gone from the list as well, and no new ones may have been
    // added.
    EXPECT_THAT(arrivals, IsEmpty());
}

TEST_F(FlightsTest, OthersStayFiveHoursButNotIntoTheNight) {
    S::SetMakeTimetable(0);
    for (const int64_t time : {Today(16), Today(17, 30), Today(18, 30), Today(20)})
        app().AddFlightPlan(&partner, time);
    app().AddFlightPlan(&AirlineData::Get(AirlineData::ID_ZENTRIK), Today(8, 50));
    app().AddFlightPlan(&AirlineData::Get(AirlineData::ID_AIRSHIP), Today(8, 50));
    app().MakeTimeTable();
    // 16:00 and 17:30 plus five hours give the 21:00 and 22:30 in the list. The sums for 18:30 and
    // 20:00 would be 23:30 and 01:00, which must not appear. Nor may 13:50, since the two airlines
    // landing at 08:50 do not keep to the five hours.
    EXPECT_THAT(Times(departures),
                ElementsAre("1/5 18:00", "1/5 21:00", "1/5 22:00", "1/5 22:30", "1/6 18:00", "1/6 22:00"));
}

TEST_F(FlightsTest, TheAirlineInTheThirdSlotComesOnlyWhileThereIsATower) {
    // Moves the partner from the first slot to the third, so no other slot change can explain the
    // missing arrivals.
    std::swap(app().landingSlot_[0], app().landingSlot_[2]);
    app().MakeTimeTable();
    EXPECT_THAT(arrivals, IsEmpty());
    Place(data::ChipModel::ID_CONTROL_TOWER, 40, 33);
    // Same day, second call: having found nothing to add earlier must not keep the flights out
    // once the tower stands.
    app().MakeTimeTable();
    EXPECT_FALSE(arrivals.empty());
}

TEST_F(FlightsTest, AGuestComesOnItsFirstDay) {
    // With -1 the slot holds no airline, so the guest's flight is the only arrival left to find.
    app().landingSlot_[0] = -1;
    SetTime(2, 4, 0);
    app().MakeTimeTable();
    ASSERT_THAT(Times(arrivals), ElementsAre("2/4 08:50"));
    EXPECT_EQ(arrivals[0]->crew_.at(0)->id_, Character::ID_ZENTRIK);
}

TEST_F(FlightsTest, NumbersCountOnByCodeAndDay) {
    // Codes of three and two letters check that the number is read from behind the code, whatever
    // its length.
    for (const String& code : {String(u"ABC"), String(u"AB")}) {
        // Flights of the first code would otherwise still stand in the list during the second
        // round.
        arrivals.clear();
        partner.code_ = code;
        // The number is set by hand, so the next flight of that day must follow with 104. Hour 24
        // is the next day and starts again at 101. Hour 72 is three days ahead and gets no number
        // yet.
        app().AddFlightPlan(&partner, Today(9))->flightNo_ = code + u"103";
        EXPECT_EQ(app().AddFlightPlan(&partner, Today(10))->flightNo_, code + u"104");
        EXPECT_EQ(app().AddFlightPlan(&partner, Today(24))->flightNo_, code + u"101");
        EXPECT_TRUE(app().AddFlightPlan(&partner, Today(72))->flightNo_.IsNullOrEmpty());
    }
}

TEST_F(FlightsTest, OwnFlightsKeepApartAndCanBeCalledOff) {
    SetTime(1, 12, 0);
    PlanFor(3);
    app().MakeRegularTimeTable();
    // The second call must add nothing: three aircraft still give three departures, four hours
    // apart.
    app().MakeRegularTimeTable();
    EXPECT_THAT(Times(departures), ElementsAre("2/1 12:00", "2/1 16:00", "2/1 20:00"));
    EXPECT_EQ(departures[2]->flightNo_, AirlineData::My().code_ + u"003");

    app().RemoveDepatureTimeTable(app().airplanes_[0]);
    SetTime(2, 1, 7);
    // Parties have to exist before the next flight is called off, or there would be no bookings to
    // undo.
    app().MakeReservers();
    // This reference keeps the flight alive after it has left departures, so its state can still
    // be read.
    const Ref<TimeTable> calledOff = departures[0];
    app().RemoveDepatureTimeTable(app().airplanes_[1]);
    EXPECT_THAT(Times(departures), ElementsAre("2/1 16:00", "2/1 20:00"));
    EXPECT_EQ(calledOff->state_, States::Canceled);
    // The loop below would pass unnoticed on an empty list.
    EXPECT_FALSE(app().reservers_.empty());
    for (const Ref<game::Reserver>& party : app().reservers_)
        EXPECT_NE(party->plan_, calledOff);
}

TEST_F(FlightsTest, ALostAircraftComesHome) {
    app().landingSlot_[0] = -1;
    // It has no plan, unlike the aircraft from PlanFor, so it counts as lost and is given an
    // arrival. Building the timetable twice must still bring it home only once.
    const Ref<Airplane> plane = app().RegistAirplane(data::AirplaneData::Get(0), AirlineData::My());
    app().MakeTimeTable();
    app().MakeTimeTable();
    EXPECT_THAT(Times(app().GetTimeTables(plane)), ElementsAre("1/5 09:00"));
}

TEST_F(FlightsTest, PassengersSetOutInTimeAndFindAnEntrance) {
    PlanFor(2);
    app().MakeRegularTimeTable();
    S::SetPopularity(5000);
    SetTime(1, 6, 7);
    app().MakeReservers();
    // Every seat of both aircraft has to be taken, one party for each seat.
    ASSERT_EQ(CountOf(app().reservers_), 2 * app().airplanes_[0]->GetCapacity());
    for (const Ref<game::Reserver>& party : app().reservers_) {
        EXPECT_TRUE(airport().GetGate(party->gate_));
        // Nobody sets out before 07:00, the current time, or later than five hours before
        // departure. For a flight at 16:00 that leaves 07:00 to 11:00; for one at noon only 07:00
        // itself.
        EXPECT_GE(party->time_, Today(7));
        EXPECT_LE(party->time_, party->plan_->time_ - 5 * GameCalender::TIME_HOUR);
        // For a flight at noon there is no time left for the walk.
        EXPECT_TRUE(party->plan_->time_ != Today(12) || party->skipTime_ > 0);
    }
    // The list must be in order of setting out, also across the two flights.
    EXPECT_TRUE(std::ranges::is_sorted(app().reservers_, {}, [](const auto& party) { return party->time_; }));
}

// A save no longer knows which of the passengers have been here.
TEST_F(FlightsTest, NobodyComesForAFlightThatIsOverOrAgainForOneOfLastNight) {
    SetTime(1, 6, 7);
    // 23:00 on 5 January, eight hours before the current time.
    const int64_t lastNight = Today(0) - GameCalender::TIME_HOUR;
    // The first two were still open for passengers when the night began, so their state alone does
    // not show that they are over; their time does. Canceled is the opposite: its time is still to
    // come, and only the state rules it out.
    const std::pair<States, int64_t> cases[] = {
        {States::CheckIn, lastNight}, {States::Boarding, lastNight}, {States::End, lastNight},
        {States::Departed, Today(1)}, {States::Canceled, Today(18)},
    };
    for (const auto& [state, time] : cases) {
        // These flights are put into the list by hand, without AddFlightPlan, so airline,
        // aircraft, city, state and time all have to be filled in before booking and saving.
        const Ref<TimeTable> flight = departures.emplace_back(New<TimeTable>());
        flight->airlineCompany_ = &partner;
        flight->data_ = &data::AirplaneData::Get(0);
        flight->city_ = &CityData::Get(CityData::ID_NEIGHBOUR);
        flight->state_ = state;
        flight->time_ = time;
        Book(*flight, Character::Get(61));
    }
    SaveAndLoad();
    app().MakeReservers();
    EXPECT_THAT(app().reservers_, IsEmpty());
}

TEST_F(FlightsTest, BadWeatherCostsFlightsOnceAndNotAgainAtEveryLoad) {
    const auto cancelled = [&] {
        return std::ranges::count_if(arrivals, [](auto& flight) { return IsCanceled(*flight); });
    };
    // Chance decides within a range: of ten flights snow takes 7 to 10 and rain 4 to 7. Rain comes
    // last, so the checks after the load are about rainy weather.
    for (const auto& [weather, least] :
         {std::pair{AppData::Weathers::Snow, 7}, {AppData::Weathers::Rain, 4}}) {
        // Flights already cancelled by the snow would otherwise be counted again under the rain.
        arrivals.clear();
        for (int32_t i = 0; i < 10; i++)
            app().AddFlightPlan(&partner, Today(9 + i));
        app().ChangeWeather(weather);
        EXPECT_THAT(cancelled(), testing::AllOf(testing::Ge(least), testing::Le(least + 3)));
    }
    // Loading restores the weather, and this count shows whether the cancellations were drawn a
    // second time.
    const int64_t before = cancelled();
    SaveAndLoad();
    EXPECT_EQ(cancelled(), before);
    EXPECT_TRUE(AppData::CheckLighting());
    EXPECT_TRUE(std::ranges::any_of(app().rippleMap_, [](const auto& row) {
        return std::ranges::any_of(row, [](const auto& cell) { return cell.has_value(); });
    }));
}

TEST_F(FlightsTest, ChartPlanesOfOneRouteKeepTheirDistance) {
    const Ref<TimeTable> flight = app().AddFlightPlan(&partner);
    app().AddMapPlane(*flight);
    SetTime(1, 5, 0, 5);
    app().AddMapPlane(*flight);
    // The second plane was asked for at 00:05 but has to wait until 00:20 to keep behind the first
    // on the same route.
    EXPECT_EQ(app().mapPlanes_.at(1)->beginTime_, Today(0, 20));
    // At the end time of the first plane only that one is removed; the second started later and is
    // still under way.
    S::SetGametime(app().mapPlanes_[0]->endTime_);
    app().UpdateMapPlanes();
    EXPECT_EQ(app().mapPlanes_.size(), 1u);
}

TEST_F(FlightsTest, AnAircraftThatWasPaidForLandsWhenTheRunwayIsFree) {
    map::RunWay& runway = *airport().runways_.at(0);
    const Ref<game::Human> first = app().BuyAirplane(0);
    EXPECT_EQ(runway.usingPlane_, first);
    // Aircraft 1 is now paid for but has to wait, because the first one still holds the runway.
    S::SetBuyPlaneReserved(1);
    app().UsingOffRunway(*first, 40);
    EXPECT_EQ(runway.usingPlane_, first);
    // Called with 0, it frees the runway, and the waiting aircraft takes it within the same call.
    // The reservation goes back to -1, and busy_ is 1, for the newcomer alone.
    app().UsingOffRunway(*first, 0);
    EXPECT_EQ(runway.usingPlane_->charaId_, 1);
    EXPECT_EQ(std::pair(S::BuyPlaneReserved(), runway.busy_), std::pair(-1, 1));
}

TEST_F(FlightsTest, ANewModelIsFinishedWhenTheAircraftBoughtBeforeHasCome) {
    data::ItemData& subject = *data::ItemData::planeItems_.at(0);
    subject.StartResearch();
    // The research is complete in itself, so only the reserved aircraft can hold the model back.
    subject.researchProgress_ = static_cast<int32_t>(subject.GetResearchTime());
    // 0 is a valid aircraft that is still to come, and -1 means that none is. The waiting case has
    // to run first, since the second completes the model.
    for (const int32_t bought : {0, -1}) {
        S::SetBuyPlaneReserved(bought);
        data::ItemData::UpdateResearches();
        EXPECT_EQ(subject.state_ == subject.STATE_COMPLETE, bought == -1);
    }
}

}  // namespace
}  // namespace tarnwick::ui::flights
