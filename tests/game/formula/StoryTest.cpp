// The story that ships, on the play screen and with all its windows: a player who does as he is told.
#include <stdexcept>

#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/items/ItemData.h"
#include "game/form/GameForm.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/FlightSchedule.h"
#include "game/ui/appdata/Flights.h"
#include "game/ui/appdata/step/Rules.h"
#include "tests/game/GameFixture.h"

namespace tarnwick::formula {
namespace {

using namespace data;
using savedata::SaveData;
using ui::AppData;

// Plays the shipped story from the new game onwards by alternating two things: a window on top is
// answered with Return, and on the play screen time runs until a condition holds. The tests do the
// player's part in between, by placing facilities, filling in a plan or finishing research, and
// then wait for the model or flag that the story gives in return. Each test first waits for the
// event of the new game, since its own steps build on that.
class StoryTest : public GameFixture {
protected:
    StoryTest() { forms().ChangeCurrentForm(app().frmGame_); }

    // Says yes to everything, until it holds and no window is left.
    void ReadOnUntil(const std::function<bool()>& holds) {
        // A move is one key press or one call of Frames, so a story that hangs ends in the
        // exception below after 5000 of them.
        constexpr int32_t kMostMoves = 5000;
        for (int32_t move = 0; move < kMostMoves; move++) {
            if (!IsOnTop<form::GameForm>()) {
                // While a window is on top, the condition isn't asked. It therefore sees the game
                // only between windows, and a condition that counts its calls counts moves on the
                // play screen.
                Keys({"Return"});
            } else if (holds()) {
                return;
            } else {
                Frames();
            }
        }
        throw std::runtime_error("the story stands still");
    }
    void AwaitModel(int32_t id) {
        ReadOnUntil([=] { return ChipModel::Get(id).IsBuildPossible(); });
    }
    void AwaitFlag(int32_t flag) {
        ReadOnUntil([=] { return AppData::Check(flag); });
    }
};

TEST_F(StoryTest, EachLessonOfTheFirstYearLeadsToTheNext) {
    ReadOnUntil([] { return AppData::CheckAlreadyEvent(EventData::ID_NEWGAME); });
    Place(ChipModel::ID_SPOT, 28, 30);
    // The first flight is set off by hand: the aircraft, its event and its mark. The café is
    // awaited only after these.
    ui::step::SendFirstPlane(app());
    AppData::TryExecEvent(EventData::ID_FIRST_AIRPLANE);
    S::SetFirstPlane(1);
    AwaitModel(ChipModel::ID_CAFE);
    Place(ChipModel::ID_CAFE, 27, 36);

    AwaitFlag(SaveData::FLAG_SHOP);
    AwaitModel(ChipModel::ID_HANGAR);
    Place(ChipModel::ID_HANGAR, 32, 30);
    AwaitModel(ChipModel::ID_CHECKIN_COUNTER);
    // The plan below takes airplanes_.at(0), so the first aircraft must have joined the fleet by
    // now.
    EXPECT_EQ(app().GetAirplanesNum(), 1);
    EXPECT_EQ(S::DeliverPlane(), -1);
    Place(ChipModel::ID_CHECKIN_COUNTER, 34, 37);
    AwaitFlag(SaveData::FLAG_FLIGHT_PLAN);
    // Written straight into the schedule, without the windows: the plan needs both a city and an
    // aircraft.
    const auto plan = app().flightSchedule_->plans_.at(0);
    plan->toCity_ = CityData::ID_NEIGHBOUR;
    plan->planes_.push_back(app().airplanes_.at(0));

    AwaitFlag(SaveData::FLAG_QUEST);
    AwaitModel(ChipModel::ID_LABO);
    Place(ChipModel::ID_LABO, 40, 34);
    AwaitFlag(SaveData::FLAG_LABO);
    AwaitFlag(SaveData::FLAG_CHART);
    AwaitModel(ChipModel::ID_ARRIVAL_COUNTER);
    AwaitFlag(SaveData::FLAG_RANKUP);
}

// The script of the finished subject offers it again. The laboratory marks the subject as done only after it
// has started that script.
TEST_F(StoryTest, AnotherMoonCanBeStudiedAsSoonAsOneIsThere) {
    constexpr int32_t kStudyMoon = 145, kLittleMoon = 143, kMessage = 60;
    ReadOnUntil([] { return AppData::CheckAlreadyEvent(EventData::ID_NEWGAME); });
    ItemData& subject = ItemData::Get(kStudyMoon);
    for (const int32_t moons : {1, 2, 3}) {
        subject.ChangeState(ItemData::STATE_RESEARCH);
        // In the second round a message is already open when the research ends, so the script has
        // to start behind a window.
        if (moons == 2) AppData::ExecEvent(kMessage), Until([] { return !IsOnTop<form::GameForm>(); });
        subject.CompleteResearch();
        // Still complete here, because the script that offers the subject again gets its turn only
        // in the moves that follow.
        EXPECT_EQ(subject.state_, ItemData::STATE_COMPLETE);
        ReadOnUntil([&] { return subject.state_ == ItemData::STATE_FINDED; });
        // Stock runs 1, 2, 3: a round brings exactly one moon.
        EXPECT_EQ(ChipModel::Get(kLittleMoon).GetStockNum(), moons);
    }
}

// Two laboratories are ready before the aircraft that the player has bought is here, and he loads now and
// then.
TEST_F(StoryTest, EveryAircraftThatWasPaidForComesInItsColour) {
    constexpr int32_t kColour = 3, kLoadEvery = 25;
    ReadOnUntil([] { return AppData::CheckAlreadyEvent(EventData::ID_NEWGAME); });
    // Three hangars for three aircraft, two from research and one bought.
    for (const int32_t xi : {24, 28, 32})
        Place(ChipModel::ID_HANGAR, xi, 30);
    for (ItemData* subject : {ItemData::planeItems_.at(0), ItemData::planeItems_.at(1)}) {
        subject->StartResearch();
        // One short of the full time, so that both subjects finish almost at once.
        subject->researchProgress_ = subject->GetResearchTime() - 1;
    }
    S::SetDeliveryPlaneColor(kColour);
    ui::flights::SendFor(AirplaneData::Get(0));
    int32_t steps = 0;
    ReadOnUntil([&] {
        // Loading leaves the play screen, and without going back to it ReadOnUntil would find no
        // GameForm on top and just press Return.
        if (++steps % kLoadEvery == 0) SaveAndLoad(), forms().ChangeCurrentForm(app().frmGame_);
        return app().GetAirplanesNum() == 3 && !AppData::IsPurchasePending();
    });
    std::vector<std::pair<int32_t, int32_t>> fleet;
    for (const Ref<game::Airplane>& plane : app().GetAirplanes())
        fleet.emplace_back(plane->data_->id_, plane->color_);
    // The colour belongs to the purchase alone: aircraft 0 has 3, and the researched 1 and 2 keep
    // 0.
    EXPECT_THAT(fleet, testing::ElementsAre(std::pair(0, kColour), std::pair(1, 0), std::pair(2, 0)));
}

TEST_F(StoryTest, ThePaperIsAnnouncedBeforeItIsReadAlsoAfterATalk) {
    ReadOnUntil([] { return AppData::CheckAlreadyEvent(EventData::ID_NEWGAME); });
    AppData::ExecEvent(EventData::ID_FIRST_TAKEOFF);
    Until([] { return Shows(form::SubForm::TYPE_TALK); });
    // Stops with the press that closes the talk, so that no further Return can answer the dialog
    // behind it.
    for (int32_t presses = 0; presses < 20 && Shows(form::SubForm::TYPE_TALK); presses++)
        Keys({"Return"});
    EXPECT_TRUE(Shows(form::SubForm::TYPE_DIALOG));
}

}  // namespace
}  // namespace tarnwick::formula
