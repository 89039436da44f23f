// The windows about aircraft, flights and cities, played through on the model airport while its clock stands.
#include "base/teskel/ui/text/Balloon.h"
#include "framework/component/WorldComponent.h"
#include "framework/world/Camera.h"
#include "framework/world/objects/BalloonObject.h"
#include "game/component/PopupMessage.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/QuestData.h"
#include "game/form/GameForm.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/game/tours/TourismResult.h"
#include "game/surface/GameView.h"
#include "game/trial/ModelAirport.h"
#include "game/ui/DataPack.h"
#include "host/recording/RecordingDrawing.h"
#include "tests/game/form/windows/WindowFixture.h"

namespace tarnwick {
namespace {

using namespace data;
using form::SubForm;
using game::Airplane;
using game::Human;
using game::TimeTable;
using surface::GameView;
using ui::AppData;
using Fleet = std::vector<Ref<Airplane>>;

constexpr const char *kLeftSoft = "LeftShift", *kBack = "Escape";

// The tests start from a day with a ready timetable, all cities found and three aircraft on two
// plans. They act through the windows and then compare plans, timetables and money, which the
// windows change in the game's own data.
class FlightWindows : public WindowFixture {
protected:
    FlightWindows() {
        // With every city found, a destination is refused for its distance and not because it is
        // unknown.
        for (CityData& city : CityData::data())
            city.state_ = CityData::STATE_FINDED;
        // The time is set first, as the timetable is made for it.
        SetTime(3, 4, 1);
        app().MakeTimeTable();
        // This is a copy of the list, so an aircraft that a test sells can still be looked up here
        // and compared.
        fleet_ = app().airplanes_;
    }

    // The 60 presses are a limit for a window that doesn't close; the assertion then reports it.
    void PressUntilClosed(const SubForm::Id& type) {
        for (int32_t i = 0; i < 60 && Shows(type); i++)
            Press({"Return"});
        ASSERT_FALSE(Shows(type));
    }

    // The plan is handed out by reference, so a test sees each edit at once and can also prepare a
    // plan by hand.
    static game::FlightSchedule::Plan& plan(int32_t index) {
        return *app().flightSchedule_->plans_.at(index);
    }
    // Flights that are over don't count. Without a city all destinations do, with one only the
    // flights that go there.
    static int64_t Departures(const Ref<Airplane>& plane, const CityData* to = nullptr) {
        return std::ranges::count_if(app().depatureTimeTable_, [&](const Ref<TimeTable>& flight) {
            return flight->plane_ == plane && !flight->IsOver() && (!to || flight->city_ == to);
        });
    }
    static QuestData& TourRequest() {
        return *QuestData::data().FirstWhere(
            [](const QuestData& one) { return one.type_ == QuestData::Types::Tour; });
    }
    // The window gets the quest and its tour in every case, but an aircraft only where the service
    // aboard is counted.
    Ref<SubForm> OpenForTour(const SubForm::Id& type) {
        return Open(type, [&](SubForm& w) {
            w.quest_ = &TourRequest();
            w.tour_ = &w.quest_->Tour();
            if (type == SubForm::TYPE_TOUR_AIRPLANE_BONUS) w.airplane_ = fleet_.back();
        });
    }

    Fleet fleet_;  // the first two fly plan 0, the last plan 1
};

TEST_F(FlightWindows, TheMainMenuNamesTheNextFlightThatIsStillExpected) {
    const auto& arrivals = app().arriveTimeTable_;
    // The next arrival is the one with the earliest time, wherever it stands in the list.
    const Ref<TimeTable> next = *std::ranges::min_element(arrivals, {}, &TimeTable::time_);
    const auto isNamed = [&] {
        Open(SubForm::TYPE_MAIN_MENU);
        // The recording begins once the menu is open and holds one frame of it. The flight number
        // must appear as a whole label, not as part of a longer text.
        host::RecordingDrawing drawing;
        Frames(1);
        forms().RemoveAllDialogs();
        return std::ranges::count(drawing.Of(host::DrawCall::Kind::Label), next->flightNo_.View(),
                                  &host::DrawCall::text) > 0;
    };
    EXPECT_TRUE(isNamed());
    // The menu has to go by the state of the flight and not by the clock alone, which hasn't
    // reached this time.
    next->state_ = TimeTable::States::Arrived;  // before its time
    EXPECT_FALSE(isNamed());
}

TEST_F(FlightWindows, AnAircraftIsSoldAndAnotherBoughtInItsPlace) {
    const Ref<Airplane> old = fleet_[0];
    const int64_t before = S::Money(), resale = old->GetPurchasePrice();
    Open(SubForm::TYPE_PLANE_LIST);
    Press({"Return", "Left", "Return"});
    // A sale does more than pay: the aircraft must also leave the fleet, its plan and the
    // departures, or a flight would remain with nobody to fly it.
    EXPECT_EQ(S::Money(), before + resale);
    EXPECT_EQ(app().GetAirplanes(), Fleet(fleet_.begin() + 1, fleet_.end()));
    EXPECT_FALSE(plan(0).Holds(*old));
    EXPECT_EQ(Departures(old), 0);

    Press({"Return", "Left"});
    Click(GameView::ID_DLGCMD, GameView::VALUE_SELECT | 1);
    ASSERT_TRUE(Shows(SubForm::TYPE_PLANE_SHOP));
    const AirplaneData& model = *AirplaneData::data().FirstWhere([](const auto& one) { return one.sale_; });
    const int32_t price = model.GetPrice();
    // The model has been chosen but no colour, and going back from there must cost nothing.
    Press({"Return", kBack});  // not in any colour after all
    ASSERT_TRUE(Shows(SubForm::TYPE_PLANE_SHOP));
    EXPECT_EQ(S::Money(), before + resale);

    Press({"Return"});
    // There are four colours, and after the last comes the first again: from page 3 the next is (3
    // + 1) % 4 = 0.
    const int32_t color = (As<SubForm>(forms().GetTopForm())->page_ + 1) % 4;
    Click(GameView::ID_PAGE_R, GameView::VALUE_SELECT);
    Click(GameView::ID_DLGCMD, GameView::VALUE_SELECT | 1);
    EXPECT_EQ(S::Money(), before + resale - price);
    // The purchase is only noted as a delivery, by model and colour. There is room for one such
    // note, so the next attempt gets a message instead of the shop.
    EXPECT_EQ(S::DeliverPlane(), model.id_);
    EXPECT_EQ(S::DeliveryPlaneColor(), color);
    EXPECT_FALSE(As<SubForm>(forms().GetTopForm()));

    Open(SubForm::TYPE_PLANE_LIST);
    Press({"Left", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_DIALOG)) << "one delivery at a time";
}

TEST_F(FlightWindows, BackLeavesTheColourAsItWas) {
    AirplaneData& model =
        *AirplaneData::data().FirstWhere([](const auto& one) { return one.Check(AirplaneData::FLAG_COLOR); });
    Open(SubForm::TYPE_AIRPLANE_COLOR_SELECT, [&](SubForm& w) { w.planeData_ = &model; });
    // The colour is read after opening, so it is only the browsing that must leave no trace.
    const int32_t color = S::DeliveryPlaneColor();
    Press({"Right", "Right", kBack});
    EXPECT_FALSE(Shows(SubForm::TYPE_AIRPLANE_COLOR_SELECT));
    EXPECT_EQ(S::DeliveryPlaneColor(), color);
}

TEST_F(FlightWindows, AnAircraftWithALongNameCanBeRenamed) {
    const auto type = [this](const std::string& letters) {
        Frames(20);
        Play("type " + letters);
        Press({"Return"});
        Frames(20);
        return fleet_[0]->GetName().ToUtf8();
    };
    Open(SubForm::TYPE_AIRPLANE_INFO, [&](SubForm& w) { w.airplane_ = fleet_[0]; });
    // The name is set directly and then edited, so the typed letters are added to its end: Fo and
    // x make Fox. Only the beginning is compared, since GetName may give more than the typed part.
    fleet_[0]->name_ = u"Fo";
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 0);
    EXPECT_THAT(type("x"), testing::StartsWith("Fox"));
    fleet_[0]->name_ = u"カツオドリ10";
    Press({"Return"});
    // The backspace takes the 0 from the end and 7 takes its place, so 10 becomes 17.
    EXPECT_THAT(type("\b7"), testing::StartsWith("カツオドリ17"));
    EXPECT_EQ(app().GetAirplanes(), fleet_);
}

// The same purchase is tried three times, and each time one obstacle is removed: first there is no
// money, then no hangar, and at last only the runways are closed, which delays the delivery but
// not the purchase.
TEST_F(FlightWindows, TheShopNeedsMoneyAndAHangarAndWaitsForARunway) {
    const auto shop = Open(SubForm::TYPE_PLANE_SHOP, [](SubForm&) { S::SetTakeVeltoballoon(1); });
    Press({"Left"});
    const int64_t money = S::Money();
    S::SetMoney(0);
    Press({"Return", "Return"});
    EXPECT_EQ(S::Money(), 0);

    S::SetMoney(money);
    // The vacant hangars are asked for again with each aircraft, not once for all.
    for (const Ref<Airplane>& plane : fleet_)
        plane->hangar_ = app().GetVacantHangars().at(0);
    Press({"Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_PLANE_SHOP));
    EXPECT_TRUE(AppData::CheckAlreadyEvent(EventData::ID_LACK_HANGAR));

    // One aircraft gives up its hangar, which makes room. With every runway under construction the
    // balloon is reserved: the shop reports success, but no delivery is under way yet. The one
    // balloon on offer is used up, from 1 to 0.
    fleet_[0]->hangar_ = nullptr;
    for (const auto& runway : airport().runways_)
        runway->isConstructing_ = true;
    Press({"Return", "Return"});
    EXPECT_EQ(shop->result_, 1);
    EXPECT_EQ(S::BuyPlaneReserved(), AirplaneData::ID_VELTOBALLOON);
    EXPECT_EQ(S::DeliverPlane(), -1);
    EXPECT_EQ(S::TakeVeltoballoon(), 0);
}

TEST_F(FlightWindows, TheShopHasNoMoreBalloonsThanItsStock) {
    AirplaneData::Get(AirplaneData::ID_VELTOBALLOON).sale_ = true;
    app().frmGame_->Init();
    // A hangar is free, so a lack of room can't be what stops the purchase. The balloon is on
    // sale, but none has been put on offer by S::SetTakeVeltoballoon as in the test before.
    fleet_[0]->hangar_ = nullptr;
    Open(SubForm::TYPE_PLANE_SHOP);
    Press({"Left", "Return", "Return"});
    EXPECT_NE(S::DeliverPlane(), AirplaneData::ID_VELTOBALLOON);
}

TEST_F(FlightWindows, APlanIsEditedCancelledAndCommitted) {
    const CityData& far =
        *CityData::data().FirstWhere([](const CityData& city) { return city.distance_ == 3; });
    const int32_t near = plan(0).toCity_;
    Open(SubForm::TYPE_PLAN_SELECT);
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 0);
    Click(GameView::ID_DLGSEL, GameView::VALUE_FOCUS | 0);
    // Ids begin at 1 and the rows at 0, hence the city's id less one.
    As<SubForm>(forms().GetTopForm())->select_ = far.id_ - 1;
    Press({"Return"});
    EXPECT_EQ(plan(0).toCity_, far.id_);
    // The new destination takes effect in the plan at once, and the aircraft that can't reach it
    // drop out. The attempt to add one again must leave the window open.
    EXPECT_TRUE(plan(0).planes_.empty()) << "neither flies so far";
    Press({"Down", "Return", "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_PLAN_AIRPLANE)) << "nor can it be put back";
    // Return on the question takes the no that is marked, so one stays in the schedule. With Left
    // the yes is chosen, and both the city and the two aircraft must be back.
    Press({kBack, kBack, "Return"});
    EXPECT_TRUE(Shows(SubForm::TYPE_FLIGHT_SCHEDULE)) << "what was edited goes only with a yes";
    Press({kBack, "Left", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_PLAN_SELECT));
    EXPECT_EQ(plan(0).toCity_, near);
    EXPECT_EQ(plan(0).planes_, (Fleet{fleet_[0], fleet_[1]}));

    // The third aircraft has to leave plan 1 before it can join plan 0. Its departures go with it.
    Press({"Right", "Return", kLeftSoft, "Down", "Return", "Return"});  // plan 1 gives up its aircraft
    ASSERT_TRUE(Shows(SubForm::TYPE_PLAN_SELECT));
    EXPECT_EQ(Departures(fleet_[2]), 0);

    Press({"Left", "Return"});
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 2);
    Click(GameView::ID_SLIST, GameView::VALUE_SELECT | 0);
    Click(GameView::ID_DLGCMD, GameView::VALUE_FOCUS | 2);
    // With all three on the plan, the third must already have departures to the plan's city, not
    // just a place in the list.
    EXPECT_EQ(plan(0).planes_, fleet_);
    EXPECT_GT(Departures(fleet_[2], &CityData::Get(near)), 0);
    EXPECT_TRUE(app().popup_->Get(u"flightschedule"));
    EXPECT_FALSE(AppData::CheckAlreadyEvent(EventData::ID_PLAN_CREATED_FIRST)) << "the route is the same";
}

// Edits are made in the live plan, so they are seen before any decision. When the windows are
// removed from outside, with no answer given, the plan must still return to what it was.
TEST_F(FlightWindows, APlanThatWasNeverDecidedOnStaysAsItWas) {
    const Fleet before = plan(0).planes_;
    Open(SubForm::TYPE_PLAN_SELECT);
    Press({"Return", kLeftSoft});
    ASSERT_NE(plan(0).planes_, before);
    forms().RemoveAllDialogs();
    Frames(5);
    EXPECT_EQ(plan(0).planes_, before);
}

TEST_F(FlightWindows, OnlyAPlanThatChangesLosesTheFlightsOfToday) {
    SetTime(3, 5, 1);
    app().MakeRegularTimeTable();  // tomorrow, plan 1 flies
    const auto flights = app().depatureTimeTable_;
    ASSERT_EQ(Departures(fleet_[0]), 1);
    ASSERT_EQ(Departures(fleet_[2]), 1);
    // Our own aircraft are brought into the world here, because one of them has to show a balloon
    // further down.
    for (const Ref<TimeTable>& flight : flights)
        if (!flight->IsOtherPlane()) app().AppearPlane(flight, *airport().runways_.at(0));
    const auto done = [this] { Click(GameView::ID_DLGCMD, GameView::VALUE_FOCUS | 2); };

    Open(SubForm::TYPE_PLAN_SELECT);
    // The aircraft comes back at the end of the list, so the order turns from 0, 1 to 1, 0. The
    // set is the same, and the timetable must keep the very same flights, not equal ones made
    // anew.
    Press({"Return", kLeftSoft, "Down", "Return", "Return"});  // off the plan, and back on it
    done();
    ASSERT_TRUE(Shows(SubForm::TYPE_PLAN_SELECT));
    EXPECT_EQ(plan(0).planes_, (Fleet{fleet_[1], fleet_[0]}));
    EXPECT_EQ(app().depatureTimeTable_, flights);
    EXPECT_EQ(Departures(fleet_[0]), 1);
    EXPECT_EQ(Departures(fleet_[1]), 1);
    EXPECT_THAT(app().GetAirplaneObject(fleet_[2])->FukidashiObject()->balloon_->Text().ToUtf8(),
                testing::HasSubstr("来月"))
        << "though the others leave today";

    // Now the first in the list, which is fleet_[1], really leaves. Its flight goes, while the
    // other keeps its single one, and the message must speak of one flight.
    Press({"Return", kLeftSoft});
    done();
    EXPECT_EQ(Departures(fleet_[1]), 0);
    ASSERT_EQ(Departures(fleet_[0]), 1) << "tomorrow as well";
    EXPECT_THAT(app().popup_->Get(u"flightschedule")->Text.ToUtf8(), testing::HasSubstr("1本"))
        << "to the town that it names";
}

TEST_F(FlightWindows, AnEmptyPlanBeginsWithItsDestination) {
    // A city of -1 together with no aircraft is a plan that has not been made yet. Its window asks
    // for the destination first, and giving up there must leave the -1 in place.
    plan(1).toCity_ = -1;
    plan(1).planes_.clear();
    Open(SubForm::TYPE_PLAN_SELECT);
    Press({"Right", "Return", "Return", kBack, "Left", "Return"});
    EXPECT_EQ(plan(1).toCity_, -1);

    Press({"Return", "Return", "Return", "Return", "Down", "Down", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_PLAN_SELECT));
    EXPECT_EQ(plan(1).toCity_, CityData::ID_NEIGHBOUR);
    EXPECT_EQ(plan(1).planes_, Fleet{fleet_[2]});
    // A plan that gets its first route counts as created, unlike one that only gains an aircraft.
    EXPECT_TRUE(AppData::CheckAlreadyEvent(EventData::ID_PLAN_CREATED_FIRST));
}

TEST_F(FlightWindows, ContractsAreSignedAndEndedButForTheLast) {
    // This is a handle on the airport's own slots and not a copy: writing to it changes the
    // contracts, and what the windows do later can be read from it.
    const Array<int32_t> slots = app().landingSlot_;
    const int32_t first = slots[0];
    const int64_t before = S::Money();
    slots[2] = -1;
    Open(SubForm::TYPE_SLOT);
    Click(GameView::ID_DLGSEL, GameView::VALUE_SELECT | 1);
    // The airline that holds the first slot isn't offered for the second.
    EXPECT_EQ(AppData::SearchInteger(As<SubForm>(forms().GetTopForm())->list1_, first), -1);
    const int32_t holder = slots[1];
    Press({"Right", "Return", "Return"});
    EXPECT_EQ(slots[1], holder) << "that one would lose his slot";
    Press({"Return", "Left", "Return"});
    PressUntilClosed(SubForm::TYPE_AIRLINE_CONTRACT);
    ASSERT_TRUE(Shows(SubForm::TYPE_SLOT));
    // The fee is that of the airline which now holds the slot, and it is taken once. Checking that
    // it is more than 0 keeps the comparison of the money from passing by chance.
    const int64_t after = before - AirlineData::Get(slots[1]).contractFee_;
    EXPECT_LT(after, before);
    EXPECT_EQ(S::Money(), after);

    // Ending a contract frees the slot with -1 and gives no money back. Slots 1 and 2 are then
    // both empty, so the first is the last contract left, and the same attempt on it must fail.
    Press({"Return", "Return", "Left", "Return", "Return"});
    EXPECT_EQ(slots[1], -1);
    Press({"Up", "Return", "Return", "Return", kBack});
    EXPECT_EQ(slots[0], first);
    EXPECT_EQ(S::Money(), after);
}

TEST_F(FlightWindows, TheBoardLeadsToAnAircraftAndOutlivesItsSale) {
    const auto board = Open(SubForm::TYPE_TIMETABLE);
    Press({"Right", kLeftSoft});
    // The rows hold places in the list of arrivals. The search gives the first row whose flight is
    // ours, or another airline's, and the number of rows if there is none.
    const auto rowOf = [&](bool isOurs) {
        const std::vector<Value> rows = board->Rows();
        const auto fits = [&](const Value& place) {
            return app().arriveTimeTable_[place.As<int32_t>()]->IsOtherPlane() != isOurs;
        };
        return static_cast<int32_t>(std::ranges::find_if(rows, fits) - rows.begin());
    };
    board->select_ = rowOf(true);
    Press({"Return", "Return", "Left", "Return", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_TIMETABLE));
    EXPECT_EQ(app().GetAirplanesNum(), 2);

    // The sale has changed the rows, so the search is made again on the board as it is now.
    board->select_ = rowOf(false);
    Press({"Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_TIMETABLE)) << "it isn't here yet";
    const auto place = board->Rows().at(board->select_).As<int32_t>();
    // Once the visitor is in the world, the same row leads on, and the game's form follows the
    // object that has just appeared.
    const auto visitor = app().AppearPlane(app().arriveTimeTable_.at(place), *airport().runways_.at(0));
    Press({"Return", kLeftSoft});
    EXPECT_EQ(app().frmGame_->catchHuman_, visitor);
}

TEST_F(FlightWindows, ATourGetsAnAircraftThatReachesItsCity) {
    // The size is fixed because the tap below counts on where the window ends.
    Play("size 1366 768");
    OpenForTour(SubForm::TYPE_TOUR_PLANE_SELECT);
    Play("tap 325 300");  // beside the window
    Frames(4);
    EXPECT_FALSE(Shows(SubForm::TYPE_TOUR_CITY_SELECT));

    OpenForTour(SubForm::TYPE_TOUR_PLANE_SELECT);
    // Up twice leads to a city beyond the aircraft's range, and choosing it must keep the window
    // open. Down twice returns to the nearest one, which is accepted.
    Press({"Return", "Up", "Up", "Return"});
    ASSERT_TRUE(Shows(SubForm::TYPE_TOUR_CITY_SELECT)) << "too far";
    Press({"Down", "Down", "Return"});
    EXPECT_EQ(app().frmGame_->inviteQuest_, &TourRequest());
    EXPECT_EQ(app().frmGame_->inviteObject_.city, &CityData::Get(CityData::ID_NEIGHBOUR));
    EXPECT_EQ(app().frmGame_->inviteObject_.airplane, fleet_[0]);
}

TEST_F(FlightWindows, ServiceAboardIsSharedOutUpToWhatTheGroupCanTake) {
    TourData& tour = TourRequest().Tour();
    int32_t bonus = 0;
    // The first round has room for the whole bonus and shows how large it is; the second has room
    // for 1. If the bonus were 8, the entries would be 8 and then 1. The first member is full at 5
    // of 5 and must stay so.
    for (const int32_t room : {1000, 1}) {
        tour.satisfaction_ = Array<int32_t>::Of({5, 0});
        tour.satisfactionMax_ = Array<int32_t>::Of({5, room});
        OpenForTour(SubForm::TYPE_TOUR_AIRPLANE_BONUS);
        PressUntilClosed(SubForm::TYPE_TOUR_AIRPLANE_BONUS);
        EXPECT_EQ(tour.satisfaction_[0], 5);
        bonus = std::max(bonus, tour.satisfaction_[1]);
        // A bonus of 1 would fit in both rounds, and the limit would never be tested.
        ASSERT_GT(bonus, 1);
        EXPECT_EQ(tour.satisfaction_[1], std::min(bonus, room));
    }
}

TEST_F(FlightWindows, ATourIsJudgedOnceByAllItsMembers) {
    QuestData& quest = TourRequest();
    // The counts carry over from one round to the next. After 80 per cent there is one failure and
    // no success; after 100 there is one success and still the one failure.
    for (const int32_t percent : {80, 100}) {
        quest.state_ = QuestData::STATE_CHALLENGE;
        S::SetChallengeQuest(quest.id_);
        for (const auto& row : quest.Tour().members_) {
            const auto member = New<Human>(RefTo(&airport()), Human::TYPE_CUSTOMER, row[TourData::kMember]);
            app().world_->Add(member);
            member->inviteQuestId_ = quest.id_;
            // Satisfaction is worked out in whole numbers and rounded down: 80 per cent of 12 is
            // 9.
            member->inviteSatisfaction_ = member->GetInviteSatisfactionMax() * percent / 100;
        }
        OpenForTour(SubForm::TYPE_TOUR_RESULT);
        // The window is opened a second time on purpose. Two windows for one tour must still give
        // one judgement.
        OpenForTour(SubForm::TYPE_TOUR_RESULT);
        // The successful tour is clicked through and the failed one closed by keys, so both ways
        // of ending the window are used.
        for (int32_t taps = 0; percent == 100 && taps < 60 && Shows(SubForm::TYPE_TOUR_RESULT); taps++)
            Click(GameView::ID_DLGSEL, 0);
        if (percent < 100) PressUntilClosed(SubForm::TYPE_TOUR_RESULT);
        EXPECT_EQ(quest.inviteFailedCount_, 1);
        EXPECT_EQ(quest.completeCount_, percent == 100 ? 1 : 0);
        EXPECT_TRUE(AppData::CheckAlreadyEvent(EventData::ID_TOUR_FAILURE));
        EXPECT_EQ(AppData::CheckAlreadyEvent(EventData::ID_TOUR_SUCCESS), percent == 100);
    }
}

TEST_F(FlightWindows, SouvenirsAreGivenOnce) {
    CityData& city = CityData::Get(CityData::ID_NEIGHBOUR);
    ItemData& medal = ItemData::Get(ItemData::ID_MEDAL);
    const int32_t medals = medal.GetStock();
    const auto result = fleet_[0]->tourResult_ = New<game::TourismResult>();
    result->city_ = city.id_;
    // The friendship is already at its maximum and the trip brings as many points again, so the
    // city must be marked as having reached it.
    result->points_ = city.friendship_ = city.friendshipMax_;
    result->pickItems_ = {ui::DataPack::Make(medal, 2)};
    Open(SubForm::TYPE_TOURISM_RESULT, [&](SubForm& w) { w.airplane_ = fleet_[0]; });
    // One frame for each point gives the display time to count them before the keys begin.
    Frames(result->points_);
    PressUntilClosed(SubForm::TYPE_TOURISM_RESULT);
    EXPECT_EQ(medal.GetStock(), medals + 2);
    // The result is taken from the aircraft along with the gifts, so the same two medals can't be
    // handed out again.
    EXPECT_FALSE(fleet_[0]->tourResult_);
    EXPECT_TRUE(city.checkedFriendMax_);
    EXPECT_TRUE(AppData::CheckAlreadyEvent(EventData::ID_FIRST_FRIENDSHIP));
}

TEST_F(FlightWindows, EveryCityHasItsPage) {
    Open(SubForm::TYPE_CITY_LIST);
    Click(GameView::ID_SLIST, GameView::VALUE_SELECT | 1);
    ASSERT_TRUE(Shows(SubForm::TYPE_CITY_INFO));
    const auto info = As<SubForm>(forms().GetTopForm());
    // One step for each city goes once round the whole list and ends on the page where it began,
    // which is 1.
    for (int32_t i = 0; i < CityData::data().Length(); i++)
        Press({"Right"});
    EXPECT_EQ(info->page_, 1);
}

}  // namespace
}  // namespace tarnwick
