// A customer comes in. Everybody begins as a passer-by on the pavement. In front of an entrance it turns out
// whether he has booked a flight or a room, or only has time to spare.
#include "game/Announcements.h"
#include "game/data/flights/TourData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/game/events/Fair.h"
#include "game/game/human/Walkers.h"
#include "game/game/reports/DayReport.h"
#include "game/game/reports/HotelRecord.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace walkers;
using data::EventData;
using data::QuestData;
using data::TourData;

namespace {

HotelRecord& Ledger() {
    AppData& app = AppData::GetInstance();
    // The first record is opened here, because back() needs a list that isn't empty.
    if (app.hotelLog_.empty()) app.NextHotelLog();
    return *app.hotelLog_.back();
}

// Lodgers, passengers and guests each pass through here once, by way of CheckIn, EnterAsPassenger
// or BecomeGuest. Another call beside those would count the same person twice.
void CountArrival() {
    S::SetTotalLodgingCustomers(S::TotalLodgingCustomers() + 1);
    S::SetTaskLodgingCustomers(S::TaskLodgingCustomers() + 1);
    AppData::GetInstance().AddReport(AppData::REPORTTYPE_IN, AppData::REPORT_CUSTOMER, 1);
    if (Fair* fair = RunningFair()) fair->visitors_++;
}

// ---- Into the hall

using Cells = ui::Lottery<Location>;

// Looks at the two rows behind the entrance over its full width. For an entrance at (10, 20) with
// width 2 these are (10, 19), (9, 19), (10, 18) and (9, 18).
Cells FloorBehind(const map::Building& entrance) {
    Cells cells;
    for (int32_t row = 1; row <= 2; row++) {
        for (int32_t column = 0; column < entrance.GetSize().Width; column++) {
            const Location cell(entrance.xi_ - column, entrance.yi_ - row);
            if (entrance.map_().ModelAt(cell.Xi, cell.Yi) == ChipModel::ID_FLOOR) cells.Add(cell);
        }
    }
    return cells;
}

// Cells near the entrance are more likely.
Cells AnyFloor(const map::Building& entrance) {
    const map::GameMap& airport = entrance.map_();
    const auto remoteness = [&](const Location& cell) {
        const int32_t distance = CellsBetween(cell, entrance.RightBottom());
        return distance * distance;
    };
    // Two passes are needed: the weights depend on the farthest cell, which is known only when all
    // the floor has been seen.
    std::vector<Location> floor;
    int32_t farthest = 0;
    for (const auto [x, y] : map::CellsOf(airport.Bounds())) {
        if (airport.CheckLot(x, y) && airport.ModelAt(x, y) == ChipModel::ID_FLOOR)
            farthest = std::max(farthest, remoteness(floor.emplace_back(x, y)));
    }
    Cells cells;
    // Squared distances of 1, 4 and 9 give the weights 9, 6 and 1. The added 1 keeps even the
    // farthest cell in the draw.
    for (const Location& cell : floor)
        cells.Add(cell, farthest - remoteness(cell) + 1);
    return cells;
}

// The cells of the entrance itself, whatever their model, for an airport without any floor.
Cells Doorway(const map::Building& entrance) {
    Cells cells;
    for (int32_t column = 0; column < entrance.GetSize().Width; column++)
        cells.Add({entrance.xi_ - column, entrance.yi_});
    return cells;
}

Location FirstStop(const map::Building& entrance) {
    // The order is the preference: a later list is built only if the earlier one yields no cell.
    for (const auto candidates : {FloorBehind, AnyFloor, Doorway}) {
        Cells cells = candidates(entrance);
        if (const auto lot = cells.Pick()) return lot->prize;
    }
    return entrance.RightBottom();
}

// Adds to the tasks without clearing them, so callers clear first. guestCheckChip_ must be set, as
// it is where the search for an entrance begins.
void WalkIn(Human& customer) {
    const map::MapChip& pavement = *customer.guestCheckChip_;
    const Ref<map::Building> entrance = NearestEntrance(customer, {pavement.Xi(), pavement.Yi()});
    if (!entrance) return;
    WalkTo(customer, customer.Map->GetCellCenter(FirstStop(*entrance)));
    // Queued after the walk, so the event comes when he has reached his first stop.
    if (customer.Check(Human::FLAG_FIRST_RESIDENT))
        customer.task_().AddEvent(EventData::ID_FIRST_RESIDENT, nullptr, nullptr);
    PauseAndLook(customer, VfUtil::Random(3) == 0);
}

// ---- As a lodger, a passenger or a guest

void EnterAsLodger(Human& customer) {
    // Drops what he was doing as a passer-by. This has to come before WalkIn, whose tasks would be
    // lost otherwise.
    customer.task_().Clear();
    customer.customerType_ = CustomerTypes::Stay;
    customer.CheckIn();
    WalkIn(customer);
}

void EnterAsPassenger(Human& customer) {
    // His old tasks are cleared only once a counter is found; without one he carries on as a
    // passer-by and isn't counted.
    if (const Ref<map::Building> counter = ChooseCheckInCounter(customer)) {
        customer.task_().Clear();
        GoToCheckIn(customer, counter);
        customer.entered_ = true;
        CountArrival();
    }
    // An invited customer who got no counter ends the quest; one without an invitation has no such
    // consequence.
    if (customer.IsInvited() && !customer.entered_)
        QuestData::Get(customer.inviteQuestId_).CallOff(EventData::ID_GUESTS_WITHOUT_DESK);
}

bool IsOpenToGuests() {
    return AppData::Check(savedata::SaveData::FLAG_RESIDENT) && S::CustomerPositiveness() == 1 &&
           !HotelTime::IsNight();
}

// The flag on another visitor covers the time in which the event is queued but hasn't happened
// yet. The search doesn't leave out the guest himself, so ask before he gets the flag.
bool IsFirstResident(const Human& guest) {
    const auto wasEarlier = [](const Ref<Human>& other) { return other->Check(Human::FLAG_FIRST_RESIDENT); };
    return !AppData::CheckAlreadyEvent(EventData::ID_FIRST_RESIDENT) &&
           std::ranges::none_of(guest.GetWorld().GetObjects<Human>(), wasEarlier);
}

void EnterAsGuest(Human& customer) {
    constexpr int32_t kStepsToNextGuest = 200;
    customer.task_().Clear();
    if (customer.thief_) S::SetThiefFrame(0);
    BecomeGuest(customer);
    // A long visit that was already decided stays; the draw is only for the others.
    if (!customer.longVisitGuest_) customer.longVisitGuest_ = VfUtil::Random(4) == 0;
    S::SetGuestWait(kStepsToNextGuest);
    // Must come before WalkIn, which queues the event only if it finds this flag.
    if (IsFirstResident(customer)) customer.flag_ |= Human::FLAG_FIRST_RESIDENT;
    WalkIn(customer);
}

// The members who have followed the guide until now form a queue behind it.
void BeginTour(Human& guide, TourData& tour) {
    Screens().TellGuestArrived(guide);
    const Ref<map::Building> counter = FacilityOf(guide.targetBuild_);
    for (const Ref<Human>& member : guide.GetWorld().GetObjects<Human>()) {
        // Passes over everybody who doesn't follow this guide, or follows it for another purpose
        // than the group.
        if (member->track_.Get() != &guide || member->trackPurpose_ != Human::TrackPurposes::Group) continue;
        member->SetTrack(nullptr, Human::TrackPurposes::Group);
        // Without a counter the members are still released from the guide, but keep their tasks.
        if (!counter) continue;
        member->task_().Clear();
        member->task_().AddQueue(counter, guide.targetNodeGroup_, kAnyNode);
        member->task_().AddStay(counter, kAnyGroup, kAnyNode, 0);
    }
    tour.progress_ = TourData::ProgressStates::Arrived;
}

}  // namespace

void Human::CheckGuest() {
    // Those who are neither booked nor forced stay passers-by.
    if (reserved_ || guestCheckForce_ || forceGuest_) {
        // A booked stay comes before a booked flight, so someone with both enters as a lodger.
        if (reservedStay_) {
            EnterAsLodger(*this);
        } else if (reserved_) {
            // Booked passengers enter at any hour, while guests, even forced ones, depend on
            // IsOpenToGuests.
            EnterAsPassenger(*this);
        } else if (IsOpenToGuests()) {
            EnterAsGuest(*this);
        }
    }
    // Set whatever the outcome, even if he wasn't let in.
    guestChecked_ = true;
}

void Human::CheckIn() {
    constexpr auto kMinute = static_cast<int32_t>(GameCalender::TIME_MINUTE);
    const GameCalender now = HotelTime::Calender();
    lodgingDaysMax_ = 1;
    // Bedtime is drawn from the 90 minutes after closing, and waking from the 30 minutes after the
    // wake-up hour. TIME_MONTH moves the waking to the following day.
    bedTime_ = now.At(HotelTime::CLOSE_HOUR) + VfUtil::Random(90 * kMinute);
    wakeupTime_ = now.At(HotelTime::WAKEUP_HOUR) + GameCalender::TIME_MONTH + VfUtil::Random(30 * kMinute);
    ResetActionTime();

    CountLodger();
    AppData::GetInstance().AddLodgingLog(charaId_, AppData::LOGTYPE_CHECKIN, 1);
    // The stay is added to the newest entry of his log, if there is one; invited customers are
    // left out.
    if (auto& log = Character().customerLog_; !IsInvited() && log && !log->empty()) log->back().stay_++;
    entered_ = true;
    CountArrival();
}

void Human::DoEnter() {
    if (!IsInvited()) return Introduce(*this);
    const QuestData* quest = InvitedTour(*this);
    // Only the first member of a tour, its guide, starts it, and only after getting a counter,
    // which is what sets entered_. The other members do nothing here.
    if (entered_ && quest && quest->Tour().members_[0][TourData::kMember] == charaId_)
        BeginTour(*this, quest->Tour());
}

// ---- For the other files

Fair* walkers::RunningFair() {
    Fair* fair = AppData::GetInstance().fair_.Get();
    // A fair that is planned but not started counts as none, so callers need only test for null.
    return fair && fair->start_ ? fair : nullptr;
}

QuestData* walkers::InvitedTour(const Human& agent) {
    // The quest is looked up only for invited agents; for others there is no quest to get.
    QuestData* quest = agent.IsInvited() ? &QuestData::Get(agent.inviteQuestId_) : nullptr;
    return quest && quest->type_ == QuestData::Types::Tour ? quest : nullptr;
}

QuestData* walkers::ReturnedTour(const Human& agent) {
    QuestData* quest = InvitedTour(agent);
    // The tour must also be the current challenge, and its progress must stand at ReturnArrived.
    const bool isBack = quest && quest->id_ == S::ChallengeQuest() &&
                        quest->Tour().progress_ == TourData::ProgressStates::ReturnArrived;
    return isBack ? quest : nullptr;
}

std::vector<Ref<Human>> walkers::PartyOf(const Human& guest) {
    std::vector<Ref<Human>> party;
    for (const Ref<Human>& agent : AppData::GetInstance().world_->GetObjects<Human>()) {
        // Agents with a crew belong to the party as well as people. Only quest ids are compared,
        // so the guest should be an invited one, and he is not left out of the result.
        const bool isPersonOrCarrier = IsCustomer(*agent) || !agent->crew_.empty();
        if (isPersonOrCarrier && agent->inviteQuestId_ == guest.inviteQuestId_ && !agent->IsDisposed())
            party.push_back(agent);
    }
    return party;
}

// Changes only his status and the counters; the caller gives him his tasks, as EnterAsGuest does.
void walkers::BecomeGuest(Human& visitor) {
    visitor.customerType_ = CustomerTypes::Guest;
    visitor.entered_ = true;
    Ledger().Guest++;
    if (const Ref<DayReport> today = AppData::GetInstance().dayReport_()) today->guests_++;
    CountArrival();
    S::SetGuestIn(S::GuestIn() + 1);
}

void walkers::CountLodger() {
    Ledger().Stay++;
}

void walkers::Introduce(Human& customer) {
    data::Character& chara = customer.Character();
    // The exchange marks the character as seen and returns the old mark, so he is introduced just
    // once. For anyone but a normal customer it isn't reached, and the mark stays as it was.
    if (!chara.CheckNormalCustomer() || std::exchange(chara.firstComing_, true)) return;
    // Only a character who comes in stealth and is still unfound gets the script below; others get
    // the plain notice.
    if (!chara.stealthCome_ || chara.state_ != data::Character::STATE_UNFINDED)
        return Screens().TellFirstVisit(customer);

    S::SetTalkChara(chara.id_);
    AppData::ExecuteScript(chara.execScript_, chara.name_, Array<int32_t>::Of({chara.id_}));
    Screens().TellNewCustomer(chara.id_);
    chara.stealthCome_ = false;
}

Ref<map::Building> walkers::NearestEntrance(const Human& agent, const Location& from) {
    const auto found = agent.Map->Route()->GetPassableBuilding(&agent, from.Xi, from.Yi,
                                                               ChipModel::ID_ENTRANCE, RouteMap::kNoLimit);
    // Null if no entrance can be reached from there, which WalkIn takes as a reason to stay
    // outside.
    return found ? FacilityOf(found->Building()) : nullptr;
}

Ref<map::Building> walkers::ChooseCheckInCounter(Human& passenger) {
    // Counters still under construction are not in the choice.
    const Facilities counters = passenger.map_().GetFinishedList(ChipModel::ID_CHECKIN_COUNTER);
    return passenger.ChoiceBuild(ReachableOrAll(passenger, counters));
}

void walkers::GoToCheckIn(Human& passenger, const Ref<map::Building>& counter) {
    // The order matters: he queues first and then stays at the counter.
    passenger.task_().AddQueue(counter, 0, kAnyNode);
    passenger.task_().AddStay(counter, 0, 0, 0);
    passenger.customerType_ = CustomerTypes::Departure;
    // Only an international flight calls for the security check; a passenger without a flight gets
    // no flag.
    if (passenger.plan_ && IsInternational(*passenger.plan_))
        passenger.flag_ |= Human::FLAG_NEED_SECURTYCHECK;
}

}  // namespace tarnwick::game
