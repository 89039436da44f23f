// A passenger's first and last steps at the airport: through the exit of an arrival, and waving goodbye at
// the gate.
#include "framework/map/data/ChipObject.h"
#include "game/Announcements.h"
#include "game/R.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/PartsData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/human/Walkers.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/map/building/terminal/BoardingExit.h"
#include "game/ui/BodySet.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game::tasks {

using namespace walkers;
using data::EventData;
using data::PartsData;
using data::QuestData;
using formula::CustomFormula;
using ui::BodySet;

namespace {

// ---- Arriving

void ReleaseExit(TimeTable& flight) {
    // The flight lets go of its exit first, so that it isn't found itself when the arrivals are
    // searched below. The door closes only if no other arrival uses the same exit.
    const Ref<map::Building> exit = std::exchange(flight.gate_, nullptr);
    if (exit && !exit->IsDisposed() &&
        std::ranges::count(AppData::GetInstance().arriveTimeTable_, exit, &TimeTable::gate_) == 0)
        map::At(exit->Objects(), 0)->Frame = map::building::BoardingExit::kClosed;
}

// Still aboard the aircraft or its bus, or on the way to the door.
bool IsStillComing(const Human& agent) {
    // Whoever has PassExit as the first task is at the door and no longer coming. If it lies
    // further back in the list, the passenger is still on the way; if it is missing, the passenger
    // is already through.
    return !IsCustomer(agent) || (agent.task_().FirstId() != HumanTask::ID_PASS_EXIT &&
                                  agent.task_().Search(HumanTask::ID_PASS_EXIT));
}

// The members of a requested tour wait for each other behind the exit, because all of them are asked how it
// was.
bool WaitsForParty(const Human& arrived) {
    // For everyone but a returned tour this is false at once. A tour waits until its last member
    // has PassExit as the first task or is through.
    return ReturnedTour(arrived) &&
           std::ranges::any_of(PartyOf(arrived), [](const auto& other) { return IsStillComing(*other); });
}

// One member tells it for all, so the others stop waiting.
void TellResult(QuestData& quest, Human& member) {
    // The member itself is left out because its own task is still running and ends by its return
    // value. Without the removal, each of the others would come through PassExit and tell the
    // result again.
    for (const Ref<Human>& other : PartyOf(member))
        if (other.Get() != &member && other->task_().FirstId() == HumanTask::ID_PASS_EXIT)
            other->task_().Remove(*other->task_().First());
    Screens().TellRequestedTourResult(quest, member);
}

void WelcomeBackTour(Human& member, QuestData& quest) {
    if (ReturnedTour(member)) return TellResult(quest, member);
    // This tour isn't back from a trip, so the immigrators who came for the request are set free
    // from it. Otherwise each of them would be greeted as invited.
    for (const Ref<Human>& agent : member.GetWorld().GetObjects<Human>()) {
        if (IsCustomer(*agent) && agent->customerType_ == CustomerTypes::Immigrator &&
            agent->inviteQuestId_ == quest.id_)
            agent->inviteQuestId_ = -1;
    }
}

void WelcomeInvited(Human& guest) {
    // Looked up before the welcome, which can set the guest's inviteQuestId_ to -1.
    QuestData& quest = QuestData::Get(guest.inviteQuestId_);
    const bool isTour = quest.type_ != QuestData::Types::Invite;
    isTour ? WelcomeBackTour(guest, quest) : Screens().TellGuestArrived(guest);
    quest.human_ = RefTo(&guest);
}

// ---- Farewells

// Returns whether there was anything to give.
bool GivesParts(const Human& star) {
    const std::vector<PartsData*> gifts =
        PartsData::data().Where([](const PartsData& parts) { return parts.Check(PartsData::FLAG_ZENTRIK); });
    if (gifts.empty()) return false;
    // The table's number is packed in front of the id. If a table held 1000 ids, part 7 would
    // become 2007.
    const int32_t gift = 2 * data::kIdsPerTable + ui::Any(gifts)->id_;  // for the script's [gift]
    AppData::ExecEvent(EventData::ID_ZENTRIK_BONUS, star.GetName(), Array<int32_t>::Of({gift}));
    return true;
}

void FarewellOfStar(const Human& star) {
    data::Character& chara = star.Character();
    // For stars other than the two below, this alone decides, and no event is shown.
    bool isSatisfied = chara.satisfaction_ >= chara.GetSatisfactionMax();
    if (chara.id_ == data::Character::ID_GORREL) {
        if (isSatisfied) {
            AppData::ExecEvent(EventData::ID_GORREL_BONUS, star.GetName());
        } else {
            AppData::ExecEvent(EventData::ID_GORREL_RETURN);
        }
    } else if (chara.id_ == data::Character::ID_ZENTRIK) {
        // With no part to give, even a satisfied star counts as unsatisfied. The satisfaction is
        // then kept rather than used up.
        isSatisfied = isSatisfied && GivesParts(star);
        if (!isSatisfied) AppData::ExecEvent(EventData::ID_ZENTRIK_RETURN);
    }
    if (!isSatisfied) return;
    // Only a successful visit starts the count afresh and is added to the repeats.
    chara.satisfaction_ = 0;
    chara.repeater_++;
}

// The verdict and the settling both ask this, so what the guest says fits how the request ends.
// Reaching the maximum exactly is enough.
bool IsPleased(const Human& guest) {
    return guest.inviteSatisfaction_ >= guest.GetInviteSatisfactionMax();
}

void GiveVerdict(const Human& guest) {
    AppData::ExecEvent(guest.Character(),
                       IsPleased(guest) ? EventData::ID_INVITE_RESULT_GOOD : EventData::ID_INVITE_RESULT_BAD,
                       guest.GetName());
}

// A request's own lines come first; the usual event stands in when the script has none.
void RunOrElse(const data::Script& script, int32_t usualEvent, const String& text) {
    data::HasLines(script) ? AppData::ExecuteScript(script, text) : AppData::ExecEvent(usualEvent, text);
}

// One that the player hasn't heard yet, as long as there is any.
int32_t PickHint() {
    const std::vector all{EventData::ID_INVITE_FAILED_HINT1, EventData::ID_INVITE_FAILED_HINT2,
                          EventData::ID_INVITE_FAILED_HINT3, EventData::ID_INVITE_FAILED_HINT4};
    std::vector<int32_t> unheard = all;
    std::erase_if(unheard, [](int32_t hint) { return AppData::CheckAlreadyEvent(hint); });
    // Once all four have been heard, any of them may come again.
    return ui::Any(unheard.empty() ? all : unheard);
}

void SettleInvitation(const Human& guest) {
    QuestData& quest = QuestData::Get(guest.inviteQuestId_);
    const String name = guest.GetName();
    if (IsPleased(guest)) {
        // The facility is read from the script's BUILD command. If there is one, its name follows
        // the guest's after a tab, so that the text carries both.
        const ChipModel* gift = ChipModel::Find(data::ArgumentOf(quest.inviteSucceed_, CustomFormula::BUILD));
        RunOrElse(quest.inviteSucceed_, EventData::ID_INVITE_SUCCESS,
                  gift ? name + u"\t" + gift->name_ : name);
        return quest.Complete();
    }
    RunOrElse(quest.inviteFailed_, EventData::ID_INVITE_FAILURE, name);
    // The request is cancelled before the hint is shown. The failure is counted on the quest,
    // which keeps the number for later tries.
    quest.CancelQuietly();
    AppData::ExecEvent(PickHint(), name);
    quest.inviteFailedCount_++;
}

// The first passenger of the game gives a facility as a present.
void FarewellOfFirstPassenger(const Human& passenger) {
    const EventData* event = EventData::Find(EventData::ID_FIRST_EXIT);
    // The present is defined by the event's own script, so the message names what the script
    // gives. The remainder below takes the table's number off again, the reverse of the packing in
    // GivesParts.
    const int32_t present = event ? data::ArgumentOf(event->execsScript_, CustomFormula::GIFT) : -1;
    const ChipModel* model = ChipModel::Find(present % data::kIdsPerTable);
    AppData::ExecEvent(passenger.Character(), EventData::ID_FIRST_EXIT, model ? model->name_ : nullptr);
}

void Wave(const Human& agent, Task& task) {
    constexpr int32_t kBeat = 5, kWaves = 4;
    auto& time = task.FrameChecker();
    const int32_t waving = BodySet::GetSeb(R::Body::BYEBYE_U, agent.dir_);
    PaintOf(task).SetSeb(waving, 0);
    if (time.Check(kBeat)) PaintOf(task).SetSeb(BodySet::GetSeb(R::Body::STAND_U, agent.dir_), 0);
    // Dividing by the beat and taking the remainder switches between pictures 0 and 1 every five
    // frames: frames 10 to 14 show 0, frames 15 to 19 show 1. Four waves of two beats make 40
    // frames.
    if (time.Check(kWaves * 2 * kBeat)) PaintOf(task).SetSeb(waving, time.Frame() / kBeat % 2);
}

}  // namespace

// Boarding comes first because it still needs the agent, who then leaves the world for good.
Outcome RideOnAirplane(Human& agent, Task&) {
    agent.RideOnAirplane();
    agent.Dispose();
    return Outcome::Ends;
}

Outcome RideOnBus(Human& agent, Task&) {
    agent.RideOnBus();
    // In STATE_RIDE the agent is still needed after boarding, so only the others are disposed of.
    if (agent.state_ != Human::STATE_RIDE) agent.Dispose();
    return Outcome::Ends;
}

Outcome PassExit(Human& agent, Task& task) {
    const auto [isLast] = Unpack<parameters::PassExit>(task.I);
    // The exit is freed even if the last passenger must then wait for the party. This line runs
    // again in each waiting frame, but gate_ is null by then and nothing more happens.
    if (isLast && agent.plan_) ReleaseExit(*agent.plan_);
    if (WaitsForParty(agent)) return Outcome::Stays;
    agent.IsInvited() ? WelcomeInvited(agent) : Introduce(agent);
    // Only after the welcome, which for a tour may have taken several frames of waiting.
    TakeConnectingFlight(agent);
    return Outcome::Ends;
}

// An invited guest first says how he liked it. His request ends one frame later.
Outcome ByeEvent(Human& agent, Task& task) {
    // Event ids and the special occasions share this one number. An occasion that none of the
    // tests below knows just waves.
    const auto [occasion] = Unpack<parameters::ByeEvent>(task.I);
    auto& time = task.FrameChecker();
    Wave(agent, task);
    // If the guest is no longer invited, there is no request to settle, and the farewell is only a
    // wave.
    if (occasion == kFarewellOfInvited && agent.IsInvited()) {
        if (time.Check(1)) GiveVerdict(agent);
        if (time.Check(0)) SettleInvitation(agent);
    } else if (time.Check(0)) {
        if (occasion == kFarewellOfStar) FarewellOfStar(agent);
        if (occasion == EventData::ID_FIRST_EXIT) FarewellOfFirstPassenger(agent);
    }
    return EndsIf(time.IsFinished());
}

}  // namespace tarnwick::game::tasks
