// An aircraft has come to its stand: its passengers get off, on foot or into the stand's bus, and it takes on
// its next flight. The bus and the ship let theirs off with the same task.
#include "framework/component/VfPopupMessageComponent.h"
#include "framework/script/ScriptData.h"
#include "framework/world/Camera.h"
#include "game/Announcements.h"
#include "game/Macro.h"
#include "game/data/Rules.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/TourData.h"
#include "game/data/items/ItemData.h"
#include "game/data/story/EventData.h"
#include "game/data/story/QuestData.h"
#include "game/formula/CustomFormula.h"
#include "game/game/human/Airside.h"
#include "game/game/human/Baggage.h"
#include "game/game/human/tasks/Tasks.h"
#include "game/game/reports/DayReport.h"
#include "game/game/tours/TourismResult.h"
#include "game/ui/DataPack.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace airside;
using data::Character;
using data::CityData;
using data::EventData;
using data::QuestData;
using form::Macro;
using ui::FirstOf;

// ---- One passenger

namespace {

bool LivesAbroad(const Character& chara) {
    // A character without a city, whose city_ is -1, counts as living in the country. The test
    // also keeps -1 from being looked up.
    return chara.city_ != -1 && !CityData::Get(chara.city_).Check(CityData::FLAG_NATIONAL);
}

// The passenger isn't in the world yet. GetOffAirplane adds him after it has tied him to his
// ticket.
Ref<Human> MakeArrived(Human& carrier, Character& chara, bool isTransit) {
    const Ref<Human> arrived = MakeAgent(carrier, Human::TYPE_CUSTOMER, chara.id_, kApron);
    arrived->customerType_ = isTransit ? CustomerTypes::Transit : CustomerTypes::Immigrator;
    arrived->charter_ = RefTo(&carrier);
    arrived->plan_ = carrier.plan_;
    arrived->flag_ |= Human::FLAG_CHECK_IN;
    arrived->Position = carrier.Position;
    arrived->inviteQuestId_ = carrier.inviteQuestId_;
    arrived->backpack_ = chara.gender_;
    arrived->SetReturnTime(carrier.plan_);
    arrived->ownPlanePassenger_ = carrier.plan_ && !carrier.plan_->IsOtherPlane();
    // Transit passengers don't go through immigration, even if they live abroad.
    if (!isTransit && LivesAbroad(chara)) arrived->flag_ |= Human::FLAG_NEED_IMMIGRATION;
    if (const QuestData* request = InvitedTour(*arrived)) {
        const data::TourData& tour = request->Tour();
        // Search gives -1 for somebody who isn't a member of the tour. He keeps the satisfaction
        // he was made with.
        if (const int32_t member = tour.Search(chara); member != -1)
            arrived->inviteSatisfaction_ = tour.satisfaction_[member];
    }
    return arrived;
}

// The last passenger closes the door.
void WalkIn(Human& arrived, const Human& carrier, const map::Building& exit) {
    constexpr int32_t kBesideBus = 6, kApart = 3, kAbreast = 4;
    const Location door = exit.RightBottom();
    // Passengers of a bus start a little to the side that faces the door. If there is no such
    // direction, they start where the bus stands.
    const int32_t side = Dir::GetDirect(carrier.GetLocation(), door, true);
    if (carrier.type_ == Human::TYPE_VEHICLE && side != -1)
        Advance(arrived, Dir::GetIsometricOffset(side) * kBesideBus);
    const int32_t out = GameMap::Facing(exit);
    // The goal is the cell behind the door, on the side opposite to the one the exit faces.
    Point inside = exit.map_().GetCellCenter(door + Dir::GetCellOffset(Opposite(out)));
    // The members of a tour wait there for the last one, side by side. Beyond four, they share a place.
    if (ReturnedTour(arrived)) {
        // The passenger is still counted in crew_ here. With 6, 5 or 4 left the place is 2, then
        // 1, 0 and -1, which puts them 6, 6, 6, 3, 0 and -3 from the middle.
        const int32_t place = std::min(ui::CountOf(carrier.crew_), kAbreast) - kAbreast / 2;
        inside += Dir::GetIsometricOffset((out + 1) % Dir::END) * (kApart * place);
    }
    WalkTo(arrived, inside);
    // A size of 1 means that he is the last, because GetOffAirplane removes him from crew_ only
    // after this call.
    arrived.task_().AddPassExit(carrier.crew_.size() == 1);
    KeepTo(arrived, ChipModel::RouteGroups::Human);
    arrived.task_().AddAction();
}

// An invited guest keeps his booking for the flight back.
void BookOnward(TimeTable& onward, const Ref<Human>& arrived, const Passenger& ticket) {
    // An invited flight shares its passenger entries with its departure, and this ticket already
    // has its human_ set. Without the comparison with the ticket itself he would be booked a
    // second time. Otherwise only a seat that nobody has taken yet will do.
    Ref<Passenger> seat = FirstOf(onward.passengerList_, [&](const Passenger& booked) {
        return booked.isTransit_ && booked.chara_ == ticket.chara_ && (!booked.human_ || &booked == &ticket);
    });
    if (!seat) seat = onward.passengerList_.emplace_back(New<Passenger>(*ticket.chara_));
    seat->isTransit_ = true;
    seat->human_ = arrived;
    seat->baggage_ = ticket.baggage_;
    seat->baggageState_ = ticket.baggageState_;
}

void IntroduceFirstArrival(const Ref<Human>& arrived, const Human& carrier) {
    if (AppData::CheckAlreadyEvent(EventData::ID_FIRST_GETOFF)) return;
    AppData::ExecEvent(arrived->Character(), EventData::ID_FIRST_GETOFF);
    auto& camera = carrier.GetWorld().Camera();
    // The camera goes on with the passenger only if it was following the carrier. A player who
    // looks elsewhere isn't disturbed.
    if (camera.FollowTarget().Get() == &carrier) camera.SetFollowTarget(arrived, 1, kCameraCatchFrames, 0);
}

}  // namespace

void Human::GetOffAirplane() {
    // There must be somebody in crew_. EmptyAircraft and EmptyBus make sure of that through
    // IsTurnOfNext.
    data::Character& chara = data::Character::Get(map::At(crew_, 0).charaId);
    // Entries already used are passed over, so a character who is booked twice gets a different
    // ticket each time.
    const auto isNext = [&](const Passenger& entry) { return entry.chara_ == &chara && !entry.isGetOff_; };
    const Ref<Passenger> ticket = plan_ ? FirstOf(plan_->passengerList_, isNext) : nullptr;
    const bool isTransit = ticket && ticket->isTransit_;
    const Ref<Human> arrived = MakeArrived(*this, chara, isTransit);
    if (ticket) {
        ticket->isGetOff_ = true;
        ticket->human_ = arrived;
    }
    GetWorld().Add(arrived);
    // This comes before gate_ is read. Without a gate the passenger gets no way into the terminal
    // here.
    UpdateGate();
    if (plan_ && plan_->gate_) WalkIn(*arrived, *this, *plan_->gate_);
    // He leaves the list only now, since WalkIn needs the number that includes him.
    crew_.erase(crew_.begin());
    // Only a ticket can make isTransit true, and a ticket comes from plan_, so neither needs
    // another test.
    if (isTransit && plan_->IsOtherPlane() && plan_->departure_)
        BookOnward(*plan_->departure_, arrived, *ticket);
    IntroduceFirstArrival(arrived, *this);
    arrived->CheckIn();
}

namespace tasks {
namespace {

// ---- On arrival

void TellArrival(const String& text, const String& arg) {
    data::Tell(Character::ID_TAVISA, Macro::LT(text, arg));
}

void CountPassengers(const Human& plane, const TimeTable& flight) {
    if (!flight.IsOtherPlane()) {
        // The tab separates the texts that replace <0> and <1>.
        TellArrival(u"<0>から<co=60,100,200><1></co>が到着しました",
                    flight.city_->name_ + u"\t" + flight.GetFlightNo());
    }
    DayReport& report = *AppData::GetInstance().dayReport_();
    const int32_t airline = flight.airlineCompany_->id_;
    // Arrive runs in the first frame, before anybody has got off, so crew_ is still complete.
    report.airlinePassengers_[airline] += ui::CountOf(plane.crew_);
    for (const Ref<Passenger>& passenger : flight.passengerList_)
        (passenger->isTransit_ ? report.airlineTransit_ : report.airlineImmigration_)[airline]++;

    if (const auto foreigner =
            FirstOf(flight.passengerList_, [](const auto& one) { return LivesAbroad(*one.chara_); })) {
        const Character& chara = *foreigner->chara_;
        AppData::TryExecEvent(EventData::ID_IMMIGRATION_GUIDE,
                              CityData::Get(chara.city_).name_ + u"\t" + chara.name_);
    }
}

void ReportGuests(const TimeTable& flight) {
    using Progress = data::TourData::ProgressStates;
    const QuestData& request = QuestData::Get(flight.questId_);
    if (request.type_ == QuestData::Types::Invite) {
        TellArrival(u"<co=60,100,200><0></co>さんが到着しました", request.Guest().name_);
    } else if (request.type_ == QuestData::Types::Tour && request.Tour().progress_ == Progress::Return) {
        // The progress moves on with the message, so a second call for the same tour says nothing.
        TellArrival(u"<co=60,100,200><0></co>が到着しました", flight.GetFlightNo());
        request.Tour().progress_ = Progress::ReturnArrived;
    }
}

// If the player has built the first immigration counter, one passenger ends his journey here, so that it is
// soon used. An invited guest isn't chosen, because his request would fail.
void SendFirstImmigrant(const TimeTable& flight) {
    if (flight.questId_ != -1) return;
    // Without a counter nothing is marked as done, and a later flight can still bring the first
    // immigrant. The same holds if nobody suitable is on board.
    if (S::FirstImmigration() != 0 || AppData::GetInstance().GetImmigrationCounters() == 0) return;
    const Ref<Passenger> foreigner = FirstOf(flight.passengerList_, [](const Passenger& one) {
        return one.isTransit_ && LivesAbroad(*one.chara_);
    });
    if (!foreigner) return;
    // GetOffAirplane reads this when his turn comes, so it has to be changed before. He then
    // arrives as an immigrator and has to go through immigration.
    foreigner->isTransit_ = false;
    S::SetFirstImmigration(1);
}

void Arrive(Human& plane, TimeTable& flight) {
    flight.ChangeState(TimeTable::States::Arrived);
    flight.questId_ == -1 ? CountPassengers(plane, flight) : ReportGuests(flight);
    SendFirstImmigrant(flight);
    baggage::Unload(plane);
}

// Another airline's aircraft leaves the same day. One with invited guests stays for the night.
void PlanDeparture(TimeTable& arrival) {
    constexpr int64_t kTurnRound = 6 * GameCalender::TIME_HOUR;
    constexpr int32_t kLastFlightHour = 21;
    const GameCalender now = HotelTime::Calender();
    const Ref<TimeTable> departure = arrival.MakeDeparture();
    if (arrival.questId_ == -1) {
        // An arrival at 10:00 leaves at 16:00. One at 19:00 would leave at 1:00, and if the
        // airport is closed then, it leaves at 21:00. That hour is counted from now, not from the
        // late time, or it would fall on the next day.
        departure->time_ = now.GetTimeInMillis() + kTurnRound;
        const int32_t hour = GameCalender(departure->time_).Hour();
        if (hour > HotelTime::CLOSE_HOUR || hour < HotelTime::OPEN_HOUR)
            departure->time_ = now.At(kLastFlightHour);
    } else {
        // The list is copied, but both flights share the entries. BookOnward relies on that.
        departure->passengerList_ = arrival.passengerList_;
        departure->time_ = now.At(HotelTime::INVITE_DEPATURE_HOUR) + GameCalender::TIME_MONTH;
    }
    AppData& app = AppData::GetInstance();
    app.depatureTimeTable_.push_back(departure);
    app.UpdateFlightNo();
    // EmptyAircraft tests this, so that the departure is planned only once.
    arrival.departure_ = departure;
}

// If there is no exit for the bus, passengers get off where it stands.
void FetchByBus(Human& plane, Spot& stand) {
    constexpr int32_t kPause = 5;
    const Ref<Human> bus = SendBus(plane, stand, plane.GetBaggagePoint());
    // The whole crew changes over at once. The aircraft is then empty, and EmptyAircraft turns it
    // round in the same frame instead of waiting for the bus.
    bus->crew_ = std::exchange(plane.crew_, {});
    if (plane.plan_->gate_) WalkTo(*bus, BusStop(*plane.plan_->gate_));
    bus->task_().AddGetOff();
    bus->task_().AddWait(kPause);
    // FadeOut ends at once, so the bus already drives back while it fades.
    bus->task_().AddFadeOut(kQuickFade);
    WalkTo(*bus, Point(plane.Position));
}

// ---- When it is empty

void IntroduceVisitors(Human& plane) {
    AirlineData& airline = *plane.airlineCompany_;
    if (airline.comingCount_ > 1) AppData::ExecEvent(airline.GetComingEvent());
    std::vector<int32_t> visitors;
    for (const Ref<Passenger>& passenger : plane.plan_->passengerList_)
        visitors.push_back(passenger->chara_->id_);
    Screens().TellPassengers(plane, AppData::IntegerVectorToIntAry(visitors));
}

// The player gets the find when this message is shown.
void TellFind(const TourismResult& tour, const ui::DataPack& find) {
    // A tour without members still needs somebody to tell of the find.
    Character& finder =
        tour.members_.empty() ? Character::Get(Character::ID_TAVISA) : *ui::Any(tour.members_);
    const CityData& city = CityData::Get(tour.city_);
    const Ref<data::ItemData> item = find.Get<data::ItemData>();
    const bool isMoney = item && item->id_ == data::ItemData::ID_MONEY;
    const String what = String::Of(city.icon_) + u"\t" + city.name_ + u"\t" +
                        (isMoney ? data::MoneyText(find.Num()) : find.Name());
    // Only several pieces of an item need the text with a number, which takes the place of <3>. An
    // amount of money already stands in its own text.
    const String text = item && !isMoney && find.Num() > 1
                            ? Macro::LT(u"<pic=city,<0>><1>で<co=000080><2></co>を<3>拾いました",
                                        what + u"\t" + item->GetNumText(find.Num()))
                            : Macro::LT(u"<pic=city,<0>><1>で<co=000080><2></co>を拾いました", what);
    const auto gift = Array<int32_t>::Of({formula::CustomFormula::ITEM, find.ToGiftId(), find.Num(), 0});
    AppData::GetInstance().popup_->Add(text, ui::DataPack::Make(finder),
                                       New<velto::framework::script::ScriptData>(gift));
}

void TellFinds(Airplane& record) {
    // The record lets go of the result first, so the finds are told only once. The local reference
    // keeps it alive during the loop.
    const Ref<TourismResult> tour = std::exchange(record.tourResult_, nullptr);
    for (const Ref<ui::DataPack>& find : tour->pickItems_)
        TellFind(*tour, *find);
}

// If the friendship with the city is complete, the player is only told about the finds.
void ReportTour(const Ref<Airplane>& record) {
    DayReport& report = *AppData::GetInstance().dayReport_();
    // A negative value counts as nothing: -1 adds 0 to the report.
    report.passengerMax_ += std::max(record->lastCruiseCrewMax_, 0);
    report.passengerNum_ += std::max(record->lastCruiseCrewNum_, 0);
    report.ticketProfit_ += std::max(record->lastCruiseProfit_, 0);
    // The day's report now holds the result too, so it stays valid when TellFinds takes it from
    // the record.
    const TourismResult& tour = *report.tourResultList_.emplace_back(record->tourResult_);
    CityData::Get(tour.city_).checkedFriendMax_ ? TellFinds(*record) : Screens().TellTourResult(record);
}

void TurnRound(Human& plane) {
    constexpr int32_t kRestFrames = 40;
    if (plane.plan_) {
        // This needs the passengers of the arrival, so it must come before plan_ is replaced by
        // the departure.
        if (plane.airlineCompany_ && plane.airlineCompany_->Check(AirlineData::FLAG_RANDOM))
            IntroduceVisitors(plane);
        const Ref<TimeTable> next = plane.plan_->departure_;
        plane.plan_ = next && next->state_ != TimeTable::States::Canceled ? next : nullptr;
    }
    const Ref<Airplane> record = plane.GetPlane();
    if (record && record->tourResult_) {  // the report of a requested tour leaves out what was found
        plane.IsInvited() ? TellFinds(*record) : ReportTour(record);
    }
    // A sold aircraft that leaves mustn't be sent to a hangar or home afterwards.
    if (LeaveIfSold(plane)) return;
    // A hangar that no longer stands is forgotten before GoHangar looks for one.
    if (!Stands(plane.hangar_)) plane.hangar_ = nullptr;
    if (!record || !plane.GoHangar(kRestFrames)) plane.ChangeState(Human::STATE_HOME);
}

bool IsTurnOfNext(const Human& carrier, const Task& task, int32_t first, int32_t every) {
    // With first at 30 and every at 10, somebody gets off at 30, 40, 50 and so on. A bus that
    // brings passengers aboard, with 10 and 5, lets them out at 10, 15 and 20.
    return !carrier.crew_.empty() && task.Count >= first && task.Count % every == 0;
}

constexpr int32_t kFramesApart = 10;

Outcome EmptyAircraft(Human& plane, const Task& task) {
    constexpr int32_t kStairsFrames = 30;
    if (const Ref<TimeTable> flight = plane.plan_) {
        if (!plane.crew_.empty()) plane.UpdateGate();  // or nobody would close the exit
        if (task.Frame == 0) Arrive(plane, *flight);
        // The departure has to exist before the first passenger gets off, because GetOffAirplane
        // books transit passengers on it.
        if (flight->IsOtherPlane() && !flight->departure_) PlanDeparture(*flight);
    }
    if (IsTurnOfNext(plane, task, plane.IsInvited() ? kFramesApart : kStairsFrames, kFramesApart)) {
        // An aircraft without a plan has no stand here, so its passengers get off on foot.
        // FetchByBus can therefore rely on plan_.
        const Ref<Spot> stand = plane.plan_ ? StandOf(plane) : nullptr;
        stand && stand->IsShowBus() ? FetchByBus(plane, *stand) : plane.GetOffAirplane();
    }
    // This is tested after the turn, so the aircraft turns round in the frame in which the last
    // one leaves. One that came empty does so at once.
    if (!plane.crew_.empty()) return Outcome::Stays;
    TurnRound(plane);
    return Outcome::Ends;
}

Outcome EmptyBus(Human& bus, const Task& task) {
    constexpr int32_t kHurried = 5;
    if (!bus.plan_) return Outcome::Ends;
    // The same task also serves the way out: while the flight is boarding, the bus sends its
    // passengers into the aircraft, twice as fast.
    if (bus.plan_->state_ == TimeTable::States::Boarding) {
        if (IsTurnOfNext(bus, task, kFramesApart, kHurried)) SendAboard(bus);
    } else if (IsTurnOfNext(bus, task, kFramesApart, kFramesApart)) {
        bus.GetOffAirplane();
    }
    return EndsIf(bus.crew_.empty());
}

}  // namespace

Outcome GetOff(Human& carrier, Task& task) {
    if (carrier.type_ == Human::TYPE_PLANE) return EmptyAircraft(carrier, task);
    if (IsVehicle(carrier, VehicleData::ID_PASSENGER_BUS)) return EmptyBus(carrier, task);
    if (!IsVehicle(carrier, VehicleData::ID_WATER_BUS)) return Outcome::Stays;
    // GoAshore removes one passenger from crew_ each time, so the task ends in the frame in which
    // the last one goes.
    if (IsTurnOfNext(carrier, task, kFramesApart, kFramesApart)) GoAshore(carrier);
    return EndsIf(carrier.crew_.empty());
}

}  // namespace tasks
}  // namespace tarnwick::game
