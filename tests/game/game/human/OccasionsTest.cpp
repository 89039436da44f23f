// What happens only to few visitors: invitations, tours, a first visit, or something that nearly happens.
#include <gmock/gmock.h>

#include "game/data/flights/TourData.h"
#include "game/data/story/QuestData.h"
#include "game/game/human/tasks/Tasks.h"
#include "tests/game/game/human/WalkersFixture.h"

namespace tarnwick::game::walkers {
namespace {

using data::EventData;
using data::QuestData;
using M = ChipModel;

// The agents that the player was told about.
struct Introductions : Listener {
    // Plain pointers are kept for comparison, so they must not be followed once the agent is gone.
    void TellGuestArrived(Human& guide) override { invited.push_back(&guide); }
    void TellFirstVisit(Human& customer) override { newcomers.push_back(&customer); }
    void TellNewCustomer(int32_t charaId) override { kinds.push_back(charaId); }

    std::vector<const Human*> invited, newcomers;
    std::vector<int32_t> kinds;
};

class Occasions : public WalkersFixture {
protected:
    static constexpr int32_t kOldTeacher = 41, kSchoolTrip = 60;

    Occasions() { SilenceEvents(); }

    // The quest's own state and the current quest in the game state are set together, as both have
    // to agree. No money is taken here, which matters where a refund is checked.
    static QuestData& Undertake(int32_t questId) {
        QuestData& quest = QuestData::Get(questId);
        quest.state_ = QuestData::STATE_CHALLENGE;
        S::SetChallengeQuest(questId);
        return quest;
    }
    // The guest is an ordinary passenger until inviteQuestId_ ties it to the quest, and its
    // farewell then decides how the quest ends.
    static Ref<Human> Invited(const QuestData& quest) {
        const Ref<Human> guest = Passenger(quest.Guest().id_, Departure(12));
        guest->inviteQuestId_ = quest.id_;
        return guest;
    }
    static bool HasRun(int32_t eventId) { return AppData::CheckAlreadyEvent(eventId); }

    static Ref<Human> Add(int32_t type, int32_t id) {
        return app().world_->Add(New<Human>(RefTo(&airport()), type, id));
    }
    static Location CellWith(int32_t modelId) {
        for (const auto [x, y] : map::CellsOf(airport().Bounds()))
            if (airport().ModelAt(x, y) == modelId) return {x, y};
        // ADD_FAILURE marks the test as failed but lets it go on, so a location must still be
        // returned. A fatal assertion could not be used in a function that returns a value.
        ADD_FAILURE() << "no cell with model " << modelId;
        return kMiddle;
    }

    Introductions told_;
};

// Each failed visit brings one new hint out of four, so visit 3 expects three of them and visit 5
// still four. The quest is taken up anew every time, as a failure puts it back to STATE_FINDED.
TEST_F(Occasions, ADisappointedGuestLeavesEachHintOnceAndAPleasedOneCompletesItsRequest) {
    for (int32_t visit = 1; visit <= 5; visit++) {
        QuestData& quest = Undertake(kOldTeacher);
        const Ref<Human> guest = Invited(quest);
        guest->task_().AddByeEvent(tasks::kFarewellOfInvited);
        // The result is announced by frame 46, but the quest changes in frame 47. Both sides of
        // that step are checked, since code in between may still rely on the quest being open.
        Step(46);
        EXPECT_TRUE(HasRun(EventData::ID_INVITE_RESULT_BAD));
        EXPECT_EQ(quest.state_, QuestData::STATE_CHALLENGE);
        Step();
        EXPECT_EQ(quest.state_, QuestData::STATE_FINDED);
        EXPECT_EQ(quest.inviteFailedCount_, visit);
        EXPECT_EQ(std::ranges::count_if(std::array{360, 361, 362, 363}, HasRun), std::min(visit, 4));
        EXPECT_EQ(TasksOf(*guest), "");
        guest->Dispose();
    }

    QuestData& quest = Undertake(kOldTeacher);
    const Ref<Human> guest = Invited(quest);
    // Set to the full measure, so the same farewell of 47 frames now completes the request instead
    // of counting as a failure.
    guest->inviteSatisfaction_ = guest->GetInviteSatisfactionMax();
    guest->task_().AddByeEvent(tasks::kFarewellOfInvited);
    Step(47);
    EXPECT_TRUE(HasRun(EventData::ID_INVITE_RESULT_GOOD));
    EXPECT_EQ(quest.completeCount_, 1);
}

TEST_F(Occasions, AFarewellEndsAlthoughTheInvitationIsWithdrawnInItsLastFrame) {
    QuestData& quest = Undertake(kOldTeacher);
    const Ref<Human> guest = Invited(quest);
    guest->task_().AddByeEvent(tasks::kFarewellOfInvited);
    Step(46);
    // Falls exactly between the announcement and the frame that would settle the quest. The
    // farewell must still come to its end, and the withdrawn quest must not be charged with a
    // failure.
    quest.CancelQuietly();
    Step();
    EXPECT_EQ(TasksOf(*guest), "");
    EXPECT_EQ(quest.inviteFailedCount_, 0);
}

TEST_F(Occasions, ATourFollowsItsGuideInAndChecksInOneByOne) {
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    for (const bool atGate : {false, true}) {
        QuestData& quest = Undertake(kSchoolTrip);
        data::TourData& tour = quest.Tour();
        const Ref<TimeTable> flight = Departure(12);
        // The first member of each of two parties is booked: the first becomes the guide, the
        // second is the last passenger of the flight.
        const Ref<Reserver> booking = Booking({tour.members_[0][0], tour.members_[1][0]}, flight);
        booking->questId_ = quest.id_;
        const Ref<Human> guide = app().AppearCustomer(booking, atGate);
        const Ref<Human> member = flight->passengerList_.back()->human_;
        ASSERT_TRUE(guide && member);

        // The member follows its guide until track_ is empty. From then on it acts for itself,
        // which is why both check-ins are awaited separately.
        EXPECT_TRUE(StepUntil([&] { return !member->track_; }));
        EXPECT_EQ(tour.progress_, data::TourData::ProgressStates::Arrived);
        // Takes the list and leaves it empty, so the second round sees its own guide and not the
        // one before.
        EXPECT_THAT(std::exchange(told_.invited, {}), testing::ElementsAre(guide.Get()));
        EXPECT_TRUE(StepUntil(
            [&] { return guide->Check(Human::FLAG_CHECK_IN) && member->Check(Human::FLAG_CHECK_IN); }));

        // Boarding hands the member's satisfaction over to the tour, under the member's own index
        // 1. The figure 17 is chosen just to be recognised there.
        member->inviteSatisfaction_ = 17;
        member->RideOnAirplane();
        EXPECT_EQ(tour.satisfaction_[1], 17);
        EXPECT_TRUE(flight->passengerList_.back()->isBoarding_);

        // Quest and flight are both called off so that everybody goes home, and the next round
        // starts with an empty airport.
        quest.CancelQuietly();
        flight->state_ = TimeTable::States::Canceled;
        EXPECT_TRUE(StepUntil([] { return Agents() == 0; }));
    }
}

// A tour fails here in two ways: there is no desk to check in at, or its guide is lost. Both must
// end alike, with the cost paid back and the flight cancelled, and differ in the event alone. The
// round without a desk has to come first, because the desk stays once it is placed.
TEST_F(Occasions, APartyThatCannotFlyCostsNothingAndTakesNoAircraft) {
    for (const bool hasDesk : {false, true}) {
        if (hasDesk) Place(M::ID_CHECKIN_COUNTER, 27, 38);
        QuestData& quest = Undertake(kSchoolTrip);
        const data::TourData& tour = quest.Tour();
        const Ref<TimeTable> flight = Departure(12);
        // Ties the flight to the quest as well as the booking, so that the failure can reach it.
        flight->questId_ = quest.id_;
        const Ref<Reserver> booking = Booking({tour.members_[0][0], tour.members_[1][0]}, flight);
        booking->questId_ = quest.id_;
        // Read after the quest was taken up without being paid for, so the refund shows as a gain
        // of cost_.
        const int64_t money = S::Money();
        const Ref<Human> guide = app().AppearCustomer(booking, true);
        if (hasDesk) guide->Dispose();
        EXPECT_TRUE(StepUntil([&] { return quest.state_ == QuestData::STATE_FINDED; }));
        EXPECT_EQ(S::Money(), money + quest.cost_);
        EXPECT_TRUE(HasRun(hasDesk ? EventData::ID_GUESTS_LOST : EventData::ID_GUESTS_WITHOUT_DESK));
        EXPECT_EQ(flight->state_, TimeTable::States::Canceled);
        EXPECT_TRUE(StepUntil([] { return Agents() == 0; }));
    }
}

TEST_F(Occasions, OnlyTheFirstOfItsKindIsIntroduced) {
    data::Character& baker = data::Character::Get(kBaker);
    // Both marks are cleared, so the character counts as one that has not come yet. The second
    // baker must then pass in silence.
    baker.firstComing_ = baker.stealthCome_ = false;
    const Ref<Human> first = Enter(kBaker, CustomerTypes::Guest);
    first->DoEnter();
    Enter(kBaker, CustomerTypes::Guest)->DoEnter();
    EXPECT_THAT(told_.newcomers, testing::ElementsAre(first.Get()));

    data::Character& fisherman = data::Character::Get(kFisherman);
    fisherman.firstComing_ = false;
    // This one has come unnoticed and is still unknown. Leaving past the exit makes its kind known
    // and takes the mark away, so it is not reported by a visit alone.
    fisherman.stealthCome_ = true;
    fisherman.state_ = data::Character::STATE_UNFINDED;
    Enter(kFisherman, CustomerTypes::Transit)->task_().AddPassExit(false);
    Step();
    EXPECT_THAT(told_.kinds, testing::ElementsAre(kFisherman));
    EXPECT_FALSE(fisherman.stealthCome_);
}

// The walker heads along x. A moving aircraft stops it at 31 ahead but not at 33, nor when it
// stands still or lies behind. A vehicle matters on the road and not on the apron, and there only
// while it closes in: from 20 above, a step of +1 in y comes nearer, while -1 leads away and a
// step along x runs beside.
TEST_F(Occasions, AWalkerWaitsForWhatMovesAcrossItsWay) {
    const struct {
        int32_t ground, type;
        PointF offset, movement;  // of the other; the walker heads along x
        bool waits;
    } cases[] = {
        {M::ID_APRON, Human::TYPE_PLANE, {31, 0}, {0, 1}, true},
        {M::ID_APRON, Human::TYPE_PLANE, {33, 0}, {0, 1}, false},
        {M::ID_APRON, Human::TYPE_PLANE, {20, 0}, {0, 0}, false},
        {M::ID_APRON, Human::TYPE_PLANE, {-20, 0}, {0, 1}, false},
        {M::ID_APRON, Human::TYPE_VEHICLE, {20, -20}, {0, 1}, false},
        {M::ID_ROAD, Human::TYPE_VEHICLE, {20, -20}, {0, 1}, true},
        {M::ID_ROAD, Human::TYPE_VEHICLE, {20, -20}, {0, -1}, false},
        {M::ID_ROAD, Human::TYPE_VEHICLE, {20, -20}, {1, 0}, false},
    };
    for (const auto& it : cases) {
        const Ref<Human> walker = Enter(kBaker, CustomerTypes::Guest, CellWith(it.ground));
        const Ref<Human> other = Add(it.type, 0);
        other->Position = walker->Position + it.offset;
        // Movement is read as the difference between this position and the last, so setting the
        // last one back is enough and no frame has to run.
        other->SetLastPosition(other->Position - it.movement);

        // Built by hand so that one single step can be judged: the target lies 100 further along
        // x, and Stays means that the walker held still.
        tasks::Task move;
        move.F = Array<float>::Of({walker->Position.X + 100, walker->Position.Y, 100});
        EXPECT_EQ(tasks::MoveOnFoot(*walker, move) == tasks::Outcome::Stays, it.waits) << &it - cases;
        walker->Dispose();
        other->Dispose();
        Step();
    }
}

// Speed sets how many updates a picture lasts: for propellers three at 33, two at 34 and one at
// 100. Rotors last three at 10 and two at 50, and from 51 on they change to the blurred pair 3 and
// 4. At speed 0 the picture goes back to 0 at once.
TEST_F(Occasions, PropellersAndRotorsTurnByTheirSpeed) {
    using data::AirplaneData;
    const struct {
        bool isRotor;
        int32_t speed, first;
        std::vector<int32_t> frames;
    } cases[] = {
        {false, 0, 2, {0, 0}},       {false, 33, 1, {1, 1, 2, 2, 2, 1}}, {false, 34, 1, {1, 2, 2, 1}},
        {false, 100, 1, {2, 1, 2}},  {true, 10, 1, {1, 1, 2, 2, 2, 1}},  {true, 50, 1, {1, 2, 2, 1}},
        {true, 51, 3, {3, 4, 4, 3}},
    };
    for (const auto& it : cases) {
        const AirplaneData* model = AirplaneData::data().FirstWhere([&](const AirplaneData& data) {
            return data.Check(AirplaneData::FLAG_HELI | AirplaneData::FLAG_BALLOON) == it.isRotor;
        });
        const Ref<Human> plane = Add(Human::TYPE_PLANE, model->id_);
        plane->propSpeed_ = it.speed;
        plane->propFrame_ = it.first;
        for (const int32_t frame : it.frames) {
            // Called directly, so each expected picture stands for exactly one update.
            plane->OnUpdate2();
            EXPECT_EQ(plane->propFrame_, frame) << &it - cases;
        }
    }
}

// The skipped time is given in frames, from a single one up to far more than the walk could need.
// However large it is, the passenger must still come through the entrance and then check in by
// itself.
TEST_F(Occasions, AHeadStartNeverCarriesAPassengerPastTheEntrance) {
    Place(M::ID_CHECKIN_COUNTER, 27, 38);
    for (const int32_t steps : {1, 40, 150, 100'000}) {
        const Ref<Reserver> booking = Booking({kBaker}, Departure(12));
        // Widened before the multiplication, so the largest case is worked out in 64 bits.
        booking->skipTime_ = int64_t{steps} * AppData::FRAME_TIME;
        const Ref<Human> passenger = app().AppearCustomer(booking, false);
        ASSERT_TRUE(passenger);
        EXPECT_TRUE(StepUntil([&] { return passenger->Check(Human::FLAG_CHECK_IN); })) << steps;
        EXPECT_TRUE(passenger->passedGate_) << steps;
        passenger->Dispose();
    }
}

TEST_F(Occasions, WhoBeginsInFrontOfTheEntranceDecidesBeforeHeWalksOn) {
    const Location front(airport().entranceGatePoints_.at(0).Xi, 41), exit(front.Xi + 9, front.Yi);
    const Ref<Human> passer = Enter(kBaker, CustomerTypes::Passer, front);
    // Moves the passer off the middle of the cell without leaving it, as the assertion below makes
    // sure. He starts on the very cell where the choice to enter is made, and must not miss it
    // because he did not walk onto it.
    passer->Position = passer->Position + PointF(Dir::GetIsometricOffset(Dir::RIGHT)) * 6;
    ASSERT_EQ(passer->GetLocation(), front);
    passer->task_().AddPasserRoute(exit.Xi, exit.Yi, Location::Null, false, true, 0, 0);
    EXPECT_TRUE(StepUntil([&] { return passer->entered_; }, kHour));
}

// The party is split before counting, so one group stands there as two agents and must still ask
// for a single room. Of the two other visitors one is already on its way out, which leaves one
// guest.
TEST_F(Occasions, TheCensusCountsAPartyOnceAndNobodyWhoIsLeaving) {
    Enter(kBaker, CustomerTypes::Guest);
    Enter(kStudent, CustomerTypes::Guest)->ReturnExit();
    const Ref<Human> party = Enter(kDayTrippers, CustomerTypes::Stay);
    const Ref<Human> member = party->DisbandGroup(false);

    int32_t needs = 0, rooms = 0;
    app().GetRoomInfo(needs, rooms);
    EXPECT_EQ(needs, 1);
    EXPECT_EQ(app().GetGuests(), 1);
    // Either half finds the other, and neither lists itself.
    EXPECT_THAT(app().GetGroupHumans(*party), testing::ElementsAre(member));
    EXPECT_THAT(app().GetGroupHumans(*member), testing::ElementsAre(party));
    // Months run on past 12, so 15 is treated like 3 and gives 100, while 12 and 2 fall in the
    // weaker season with 80.
    for (const auto& [month, demand] : {std::pair{2, 80}, {3, 100}, {11, 100}, {12, 80}, {15, 100}})
        EXPECT_EQ(AppData::GetGuestCustomerDemand(month), demand);
}

}  // namespace
}  // namespace tarnwick::game::walkers
