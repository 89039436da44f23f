// What a step of the game does around the rules of the clock.
#include "framework/map/data/ChipObject.h"
#include "game/component/PopupMessage.h"
#include "game/trial/UnattendedForm.h"
#include "game/ui/appdata/Flights.h"
#include "game/ui/appdata/step/Rules.h"
#include "tests/game/GameFixture.h"
#include "tests/game/game/AgentFixture.h"

namespace tarnwick::ui::step {
namespace {

using data::EventData;
using game::Human;
using game::TimeTable;

class PaceTest : public game::AgentFixture {
protected:
    static constexpr int32_t kStep = AppData::FRAME_TIME;

    // Each call counts as one step of the game, so repeated calls also move on whatever
    // ChooseTimeStep keeps between steps.
    static int32_t Pace() { return ChooseTimeStep(app()); }
    // What the player reads when the clock has stood for a while.
    static std::string Reason() {
        // The message appears only after the clock has stood for some time, and 100 steps are
        // enough for that.
        for (int32_t step = 0; step < 100; step++)
            Pace();
        return app().popup_->Get(u"night")->Text.ToUtf8();
    }
};

TEST_F(PaceTest, AQuietNightFliesAndABusyOneWaitsAtFour) {
    SetTime(1, 5, 12);
    EXPECT_EQ(Pace(), kStep);
    SetTime(1, 5, 4);
    EXPECT_EQ(Pace(), 20 * kStep);

    const Ref<Human> lodger = Customer();
    lodger->customerType_ = Human::CustomerTypes::Stay;
    // A lodger who is awake and has nowhere to sleep yet stops the clock altogether.
    EXPECT_EQ(Pace(), 0);
    const Ref<map::Building> desk = Place(ChipModel::ID_ARRIVAL_COUNTER, 30, 35);
    lodger->StartQueue(*desk, 0, -1, false);
    EXPECT_THAT(Reason(), testing::HasSubstr(desk->Model().name_.ToUtf8()));
    // With the gates gone, a lodger who has checked in waits for something that does not exist,
    // and the message has to name the gate instead of the desk.
    for (const Ref<map::Building>& gate : airport().GetFinishedList(ChipModel::ID_BOARDING_GATE))
        airport().Destruct(gate->Mapchip(), false);
    lodger->flag_ |= Human::FLAG_CHECK_IN;
    EXPECT_THAT(Reason(), testing::HasSubstr(ChipModel::Get(ChipModel::ID_BOARDING_GATE).name_.ToUtf8()));
    // A sleeping lodger no longer holds up the night.
    lodger->state_ = Human::STATE_SLEEP;
    EXPECT_EQ(Pace(), 20 * kStep);

    SetTime(1, 5, 23);
    // Due at 20:00 and still open at 23:00, this flight keeps the clock at its normal pace.
    const Ref<TimeTable> late = app().AddFlightPlan(nullptr, HotelTime::Calender().At(20));
    EXPECT_EQ(Pace(), kStep);
    late->plane_ = New<game::Airplane>();  // which is still far away, and sets out by the clock
    late->plane_->state_ = game::Airplane::STATE_COUNTRY;
    EXPECT_EQ(Pace(), 20 * kStep);
}

TEST_F(PaceTest, InALongNightSomebodyInLineWishesForAnotherArrivalsDesk) {
    const Ref<Human> guest = Customer();
    guest->customerType_ = Human::CustomerTypes::Stay;
    // The check-in desk has to come first: once the event has happened it stays recorded, and the
    // case without it could no longer be tested.
    for (const int32_t model : {ChipModel::ID_CHECKIN_COUNTER, ChipModel::ID_ARRIVAL_COUNTER}) {
        SetTime(5, 5, 12);
        // One step at noon, outside the night, lets the wait of the previous round end before the
        // next night begins.
        Pace();
        SetTime(5, 6, 4);
        guest->StartQueue(*Place(model, 30, 35), 0, -1, false);
        for (int32_t step = 0; step < 400; step++)
            Pace();
        EXPECT_EQ(app().CheckAlreadyEvent(EventData::ID_LONG_NIGHT), model == ChipModel::ID_ARRIVAL_COUNTER);
    }
    EXPECT_EQ(S::TalkChara(), guest->charaId_);
}

// With the game running.
class StepTest : public game::AgentsAt<GameFixture> {
protected:
    StepTest() {
        forms().ChangeCurrentForm(New<trial::UnattendedForm>());
        // Waits until the clock has really moved, so that the frames counted in the tests are
        // steps of a running game.
        Until([] { return HotelTime::Calender().Minute() > 0; });
    }
};

TEST_F(StepTest, HelpComesWithTheHundredthStepOfPoverty) {
    S::SetMoney(999);
    Frames(60);
    // One step with 1000 must start the count afresh. Without that the 60 poor steps before it
    // would count, and help would come after 40 more instead of 100.
    S::SetMoney(1000);
    Frames();
    S::SetMoney(999);
    EXPECT_EQ(Until([] { return app().CheckAlreadyEvent(EventData::ID_SECRET_MONEY1); }), 100);
}

TEST_F(StepTest, AFacilityThatNobodyCanGetToIsNamedUntilItIsGone) {
    const auto notice = [] { return component::PopupMessage::Get(u"unreachable"); };
    Place(ChipModel::ID_CAFE, 28, 36);
    // Both cafés carry the same name, so the text cannot tell which one is meant. That the notice
    // goes when this one is torn down shows that the first was never the cause.
    const Ref<map::Building> corner = Place(ChipModel::ID_CAFE, 35, 38);  // with both doors at a wall
    Until([&] { return !!notice(); });
    ASSERT_TRUE(notice());
    EXPECT_TRUE(notice()->Text.Contains(corner->Model().name_));
    airport().Destruct(corner->Mapchip(), false);
    Until([&] { return !notice(); });
}

TEST_F(StepTest, TheFirstPilotAsksAgainOnlyWhenThereIsARunway) {
    // The temporary Ref keeps the runway alive until Destruct has returned, even when it leaves
    // the list on the way.
    airport().Destruct(*Ref(airport().runways_.at(0)));
    S::SetRetryFirstPlane(2);
    // More frames than the retry count, so it is the missing runway that keeps the pilot away.
    Frames(5);
    EXPECT_TRUE(app().arriveTimeTable_.empty());
    airport().BuildRunway(0, {37, 26});
    Frames();
    EXPECT_TRUE(app().arriveTimeTable_.at(0)->appear_);
    EXPECT_TRUE(app().CheckAlreadyEvent(EventData::ID_FIRST_AIRPLANE));
}

TEST_F(StepTest, TheGuardCatchesAThiefWhomThePlayerHasNot) {
    const Ref<map::Building> box = Place(ChipModel::ID_POLICE, 27, 36);
    const Ref<Human> thief = Customer();
    thief->thief_ = true;
    // A long idle task keeps the thief on the spot until the guard reaches him.
    thief->task_().AddIdle(10'000);
    // Nine frames bring the count to 899 with the guard still in his box. The tenth makes it 900
    // and sends him out.
    S::SetThiefFrame(890);
    Frames(9);
    EXPECT_TRUE(app().popup_->Get(u"thief"));
    EXPECT_TRUE(box->Objects().at(0)->Show);
    Frames();
    EXPECT_FALSE(box->Objects().at(0)->Show);
    // The guard must also be back in his box. The test's own reference to the thief lets his flag
    // be read after he has been disposed of.
    Until([&] { return thief->IsDisposed() && box->Objects().at(0)->Show; }, 1000);
    EXPECT_TRUE(thief->Check(Human::FLAG_ARREST));
    EXPECT_FALSE(app().popup_->Get(u"thief"));
}

}  // namespace
}  // namespace tarnwick::ui::step
