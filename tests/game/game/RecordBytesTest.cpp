// The records of a running game as saves hold them, now and in older versions.
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/game/events/BulletinBoard.h"
#include "game/game/events/DelayEvent.h"
#include "game/game/events/Fair.h"
#include "game/game/events/Visitor.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/MapPlane.h"
#include "game/game/flights/Reserver.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/reports/DayReport.h"
#include "game/game/reports/HotelRecord.h"
#include "game/game/tours/Tourism.h"
#include "game/game/tours/TourismResult.h"
#include "tests/game/game/Stored.h"

namespace tarnwick::game {
namespace {

using testing::ElementsAre;

// Puts stored records together by hand and reads them into real objects. The current forms go
// through BothWays, older ones through Read. Flight, Aircraft and Tour stop where versions begin
// to differ, and each test adds the ending that its version has.
class RecordBytesTest : public RulesFixture {
protected:
    RecordBytesTest() {
        // The version is shared state and several tests lower it midway, so each test begins by
        // setting the current one.
        S::SetSavedataVersion(savedata::SlotManager::kVersion);
        // Records name an aircraft by its id: a stored 7 leads to plane_, and -1 stands for none.
        plane_->id_ = 7;
        app().airplanes_ = {plane_};
        // departure_ stands second, so list 0 with index 1 leads to it, and a reader that took the
        // first flight instead would be noticed.
        app().depatureTimeTable_ = {New<TimeTable>(), departure_};
        app().arriveTimeTable_.clear();
    }

    // The link is passed in because the tests store it differently. The flags at the end are the
    // caller's: two now, one in version 18, none in 17.
    Stored Flight(const Stored& link) const {
        Stored s;
        s.Name("Arrival").Checked({2, 1, 200, 3, 61, 2, 4}).Longs({7, -1, 999}).Text("GW101").Then(link);
        // A gate is stored by its tile instead of an id, and reading must find the building exit_
        // itself there.
        s.Checked({exit_->xi_, exit_->yi_}).Ints({5, 6, 0});
        // The passengers: a length of 1, then the one passenger, whose fare is 1200.
        s.Checked({1, 201})
            .Longs({-1})
            .Flags({1, 0, 1})
            .Ints({1200})
            .Name("First")
            .Checked({3})
            .Name("Belt")
            .Nowhere();
        return s.Name("ArriveWait").Flags({1, 0}).Ints({33}).Checked({60}).Byte(1).Ints({9});
    }
    // A tour result of 17 points, as it stands inside both an aircraft and a day's report.
    static Stored Result() { return Stored().Checked({2, 2, 61, 62, 0}).Ints({17}); }
    static Stored Aircraft() {
        Stored s;
        s.Longs({9}).Checked({1, 0, 2, 0, 2}).Longs({100, 200}).Floats({45}).Checked({2}).Ints({-1, -1});
        return s.Text("Kestrel").Longs({300}).Checked({2, 61, 62}).Byte(1).Then(Result()).Ints({8, 2, 4000});
    }
    // Version 8 has no satisfaction for an event. It stands in the middle of the record and can't
    // be added at the end, so it is passed in and may be empty.
    static Stored Tour(const Stored& eventSatisfaction) {
        Stored s;
        s.Checked({2, 1, 1, 63}).Ints({12}).Floats({96}).Checked({3}).Ints({4, 1}).Checked({0}).Byte(0);
        s.Checked({1, 2, 1}).Ints({110}).Checked({1}).Ints({3}).Byte(1).Then(eventSatisfaction).Byte(0);
        s.Checked({1}).Ints({0, 0}).Nowhere().Nowhere().Nowhere().Ints({2, 9}).Longs({300}).Ints({80});
        return s.Checked({0, 0, 63});
    }

    const Ref<Airplane> plane_ = New<Airplane>(data::AirplaneData::Get(0));
    const Ref<TimeTable> departure_ = New<TimeTable>();
    const Ref<map::Building> exit_ = airport().GetModelList(data::ChipModel::ID_BOARDING_EXIT).at(0);
};

TEST_F(RecordBytesTest, AFlight) {
    const Stored link = Stored().Checked({0, 1});
    const Ref<TimeTable> flight = Flight(link).Flags({1, 1}).BothWays<TimeTable>();
    EXPECT_EQ(flight->data_->id_, 2);
    EXPECT_EQ(flight->airlineCompany_->id_, 3);
    EXPECT_EQ(flight->nextCity_->id_, 4);
    EXPECT_EQ(flight->plane_, plane_);
    EXPECT_EQ(flight->departure_, departure_);
    EXPECT_EQ(flight->gate_, exit_);
    EXPECT_EQ(flight->questId_, 60);
    EXPECT_EQ(flight->passengerList_.at(0)->fare_, 1200);
    EXPECT_TRUE(flight->passengerList_.at(0)->isTransit_ && flight->appear_ && flight->holding_ &&
                flight->retry_);

    S::SetSavedataVersion(18);
    // The single flag of version 18 is busChecked_, and retry_ stays false. Version 17 has
    // neither.
    const Ref<TimeTable> older = Flight(link).Byte(1).Read<TimeTable>();
    EXPECT_TRUE(older->busChecked_ && !older->retry_);
    S::SetSavedataVersion(17);
    EXPECT_FALSE(Flight(link).Read<TimeTable>()->busChecked_);
}

TEST_F(RecordBytesTest, AFlightIsFollowedOnlyByAListedDeparture) {
    // The link is read while departure_ is still listed. Once the list is cleared the flight has
    // no place to name, so a single -1 is written instead of list and index.
    const Ref<TimeTable> flight = Flight(Stored().Ints({0, 1})).Flags({0, 0}).Read<TimeTable>();
    app().depatureTimeTable_.clear();
    EXPECT_EQ(Stored::Written([&](auto& out) { flight->Serialize(out); }),
              Flight(Stored().Ints({-1})).Flags({0, 0}).data());

    app().arriveTimeTable_ = {flight};
    // List 1 holds the arrivals, and index 0 does exist there, so the refusal is about the kind of
    // flight and not about the index.
    EXPECT_THROW(Flight(Stored().Ints({1, 0})).Flags({0, 0}).Read<TimeTable>(), IOException);
}

TEST_F(RecordBytesTest, AnAircraft) {
    const Ref<Airplane> plane = Aircraft().Byte(1).Ints({5}).Checked({3}).BothWays<Airplane>();
    EXPECT_EQ(plane->GetName(), u"Kestrel");
    EXPECT_EQ(std::tuple(plane->city_, plane->fromCity_, plane->toCity_), std::tuple(2, 0, 2));
    EXPECT_THAT(plane->crews_, ElementsAre(61, 62));
    EXPECT_EQ(plane->tourResult_->points_, 17);
    EXPECT_EQ(plane->lastCruiseProfit_, 4000);

    // Version 14 ends after number_, 13 after sold_, and 9 before both. What a save doesn't have
    // becomes false, 0, and -1 for color_.
    for (const auto& [version, tail, sold, number] :
         {std::tuple(14, Stored().Byte(1).Ints({5}), true, 5), std::tuple(13, Stored().Byte(1), true, 0),
          std::tuple(9, Stored(), false, 0)}) {
        S::SetSavedataVersion(version);
        const Ref<Airplane> old = Aircraft().Then(tail).Read<Airplane>();
        EXPECT_EQ(std::tuple(old->sold_, old->number_, old->color_), std::tuple(sold, number, -1)) << version;
    }
}

TEST_F(RecordBytesTest, PlansKeepTheirEmptySlots) {
    // Two plans: one without planes, then one with two slots, -1 and 7. The -1 must stay as a null
    // entry, or plane_ would move up from the second slot to the first.
    const auto schedule = Stored()
                              .Checked({2, -1, 0})
                              .Ints({0})
                              .Checked({3, 2})
                              .Longs({-1, 7})
                              .Ints({1})
                              .BothWays<FlightSchedule>();
    EXPECT_EQ(schedule->plans_.at(1)->index_, 1);
    EXPECT_THAT(schedule->plans_.at(1)->planes_, ElementsAre(nullptr, plane_));
}

TEST_F(RecordBytesTest, AReservation) {
    Stored s;
    s.Checked({2, 61, 65})
        .Ints({3})
        .Longs({5000, 60})
        .Checked({-1})
        .Flags({0, 1})
        .Nowhere()
        .Ints({1, 2, 0, 3, 4, 0});
    const Ref<Reserver> reserver = s.Byte(1).Checked({1}).Flags({1, 0, 1}).Checked({5}).BothWays<Reserver>();
    // Nowhere stores a place that isn't set, and enter_ must come back empty from it.
    EXPECT_TRUE(reserver->enter_.IsEmpty() && reserver->boom_ && reserver->guest_ && reserver->thief_);
    EXPECT_EQ(reserver->gate_.Xi, 3);
    EXPECT_EQ(reserver->plan_, departure_);
}

TEST_F(RecordBytesTest, ATour) {
    const auto tour =
        Tour(Stored().Ints({2})).Ints({30, 90}).Checked({11, 2}).Ints({2, 6}).BothWays<Tourism>();
    EXPECT_EQ(tour->plane_, plane_);
    // event_ has to be the very entry in events_; with a copy, a change to one would not show in
    // the other.
    EXPECT_EQ(tour->event_, tour->events_.at(0));
    EXPECT_EQ(tour->event_->satisfaction_, 2);
    EXPECT_EQ(tour->effects_.at(0)->points_, 3);
    EXPECT_EQ(tour->tourSatisfactionEffect_->frame, 6);

    S::SetSavedataVersion(8);
    // A tour of version 8 ends before the satisfaction fields, and the maximum is then 0.
    EXPECT_EQ(Tour({}).Read<Tourism>()->tourSatisfactionMax_, 0);
}

// Its columns are as long as the content's tables, also when the save is older than a city or an airline.
TEST_F(RecordBytesTest, Reports) {
    // Builds a report with six columns: the first has an entry for each city, the others for each
    // airline. Two entries hold column and column + 1 and the rest are 0, so neither length may be
    // below 2.
    const auto columns = [](int32_t cities, int32_t airlines) {
        Stored day = Stored().Ints({2, 7});
        for (const int32_t column : {10, 20, 30, 40, 50, 60}) {
            const int32_t length = column == 10 ? cities : airlines;
            day.Checked({length}).Ints({column, column + 1});
            for (int32_t i = 2; i < length; i++)
                day.Ints({0});
        }
        return day.Checked({1}).Then(Result()).Ints({9, 1, 2'000'000'000, 2, 2'000'000'000, 6});
    };
    const Stored whole = columns(data::CityData::data().Length(), data::AirlineData::data().Length());
    const auto report = whole.BothWays<DayReport>();
    EXPECT_EQ(report->friendship_[1], 11);
    EXPECT_EQ(report->GetCustomerTotal(), 1 + 2 + 61);
    // The two amounts of 2,000,000,000 together are more than an int32_t can hold (2,147,483,647),
    // so the total has to be added up in 64 bits.
    EXPECT_EQ(report->GetProfitTotal(), 4'000'000'121);
    const auto older = columns(2, 2).Read<DayReport>();
    // The short columns are filled up with zeros on reading, so the older report is written just
    // like the whole one.
    EXPECT_EQ(Stored::Written([&](auto& stream) { older->Serialize(stream); }), whole.data());

    const auto ledger = Stored()
                            .Ints({1, 4, 1})
                            .Longs({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11})
                            .Ints({12, 13})
                            .BothWays<HotelRecord>();
    // Taking away -300 raises the expense from 5 to 305, and with true Upkeep rises too, from 11
    // to 311. The Add below brings Dish from 2 to 42 but, with false, leaves Sales at 10.
    ledger->Sub(HotelRecord::Types::Bath, -300, true);
    ledger->Add(HotelRecord::Types::Dish, 40, false);
    EXPECT_EQ(ledger->GetExpense(HotelRecord::Types::Bath), 305);
    EXPECT_EQ(ledger->GetIncome(HotelRecord::Types::Dish), 42);
    EXPECT_EQ(std::tuple(ledger->Sales, ledger->Upkeep, ledger->Stay), std::tuple(10, 311, 13));
}

TEST_F(RecordBytesTest, AFairKeepsTheFansThatFit) {
    const auto fair = [](int32_t characters) {
        Stored s;
        s.Checked({1, 2, 61, 62})
            .Longs({5})
            .Ints({8})
            .Longs({900})
            .Checked({20})
            .Flags({1, 0})
            .Checked({characters});
        for (int32_t i = 0; i < characters; i++)
            s.Ints({i});
        return s;
    };
    const int32_t characters = data::Character::data().Length();
    EXPECT_EQ(fair(characters).BothWays<Fair>()->profit_, 900);
    // Here the save has five characters more than the content. The surplus is dropped, and the
    // last one that fits keeps its own value.
    EXPECT_EQ(fair(characters + 5).Read<Fair>()->beforeFans_[characters - 1], characters - 1);
}

TEST_F(RecordBytesTest, TheSmallOnes) {
    EXPECT_EQ(
        Stored().Checked({1, 3}).Text("GW7").Checked({2, 0}).Longs({10, 20}).BothWays<MapPlane>()->fromCity_,
        2);
    EXPECT_EQ(Stored().Checked({3}).Ints({15}).Checked({3}).Ints({4, 123}).BothWays<Visitor>()->eventId_,
              123);
    EXPECT_EQ(Stored().Text("Boarding").Ints({25}).BothWays<BulletinBoard>()->frame_, 25);
    // INT32_MAX is the highest frame possible, so an Update that simply counted on would overflow.
    const auto damaged = Stored().Text("Boarding").Ints({INT32_MAX}).Read<BulletinBoard>();
    damaged->Update();
    EXPECT_GT(damaged->frame_, 0);  // or the next save would be refused
    EXPECT_EQ(Stored().Ints({1, 2, 3, 4, 5}).Text("").Checked({1}).Ints({6}).BothWays<DelayEvent>()->argi_[0],
              6);
}

TEST_F(RecordBytesTest, AFieldOfALaterVersionThanSavesHaveIsRefused) {
    java::io::ByteArrayOutputStream stream;
    saved::Fields fields(stream);
    // The current version is the highest one accepted. No save could hold a field of a later one,
    // so asking for it throws instead of quietly leaving the field out.
    EXPECT_TRUE(fields.Since(savedata::SlotManager::kVersion));
    EXPECT_THROW(fields.Since(savedata::SlotManager::kVersion + 1), InvalidOperationException);
    // A part has a version of its own, here 2, and PartSince goes by that one.
    const auto part = fields.Part(2);
    EXPECT_TRUE(fields.PartSince(2));
    EXPECT_THROW(fields.PartSince(3), InvalidOperationException);
}

// When a game couldn't be loaded, leaving it still goes through its lists.
TEST_F(RecordBytesTest, AListThatBreaksOffHasNoEmptyEntries) {
    // The list promises two entries, but the stream ends inside the first, after the 3 and the 15
    // with which a Visitor begins.
    java::io::ByteArrayInputStream stream(Bytes::Of(Stored().Ints({2, 3, 15}).data()));
    std::vector<Ref<Visitor>> visitors;
    saved::Fields fields(stream, New<Visitor>());
    EXPECT_THROW(fields(visitors), Exception);
    // An empty list passes too; what counts is that no null is left for an entry that never came.
    EXPECT_THAT(visitors, testing::Each(testing::Ne(nullptr)));
}

}  // namespace
}  // namespace tarnwick::game
