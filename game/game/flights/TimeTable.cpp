/*
 * Derives a flight's follow-up, state changes, crew tickets, price, label, route and colour from
 * its own fields, and describes it for the save record. An arrival holds the departure after it in
 * departure_: cancelling runs along that link, and the record keeps it as a place that is resolved
 * after loading. Several answers depend on airlineCompany_, so it has to be set first, even before
 * crew is added, because their bags depend on it.
 */
#include "game/game/flights/TimeTable.h"

#include "base/teskel/util/text/Language.h"
#include "game/Macro.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppData.h"
#include "game/ui/appdata/Lottery.h"

namespace tarnwick::game {

using namespace saved;
using data::AirlineData;
using data::CityData;
using form::Macro;
using velto::teskel::util::Language;
using Baggages = Human::Baggages;

// Both flights share the aircraft and its agent on the map. Time, flight number, quest, gate, crew
// and passengers are not taken over and start with their defaults.
Ref<TimeTable> TimeTable::WithSameAircraft(Types type, States state) const {
    const Ref<TimeTable> next = New<TimeTable>();
    next->type_ = type;
    next->state_ = state;
    next->data_ = data_;
    next->airlineCompany_ = airlineCompany_;
    next->owner_ = owner_;
    next->city_ = city_;
    next->plane_ = plane_;
    next->planeObject_ = planeObject_;
    return next;
}

Ref<TimeTable> TimeTable::MakeDeparture() const {
    const Ref<TimeTable> departure = WithSameAircraft(Types::Departure, States::CheckIn);
    // An arrival from A with nextCity_ B departs to B; without nextCity_ it goes back to A, which
    // was copied above.
    if (nextCity_) departure->city_ = nextCity_;
    departure->questId_ = questId_;
    // Only a flight for a quest keeps its number. Any other departure leaves here with an empty
    // one, and with time_ still -1.
    if (questId_ != -1) departure->flightNo_ = flightNo_;
    return departure;
}

Ref<TimeTable> TimeTable::MakeArrive() const {
    const Ref<TimeTable> arrival = WithSameAircraft(Types::Arrival, States::ArriveWait);
    arrival->time_ = time_ + main::GameCalender::TIME_MONTH;
    return arrival;
}

void TimeTable::ChangeState(States state) {
    state_ = state;
    announce_ = false;
    // The call goes one step deep, because a departure fails the test for Arrival.
    if (state == States::Canceled && type_ == Types::Arrival && departure_) departure_->ChangeState(state);
}

// Enters the character twice, as crew and as a passenger whose bag is already aboard. The ticket
// has no human_ yet, so TicketOf can't find it until one is set.
void TimeTable::AddCrewPassenger(int32_t charaId, bool transit) {
    data::Character& chara = data::Character::Get(charaId);
    const Ref<Passenger> passenger = New<Passenger>(chara);
    passenger->isTransit_ = transit;
    passenger->baggage_ = static_cast<int32_t>(IsOtherPlane() ? Baggages::SuitCase : Baggages::SuitCase2);
    passenger->baggageState_ = Passenger::BaggageStates::Airplane;
    crew_.push_back(&chara);
    passengerList_.push_back(passenger);
}

Ref<TimeTable::Passenger> TimeTable::TicketOf(const Human& traveller) const {
    // Compares the agent itself, not the character; tickets whose human_ is null never match.
    return ui::FirstOf(passengerList_, [&](const Passenger& one) { return one.human_.Get() == &traveller; });
}

int32_t TimeTable::GetTicketPrice(SeatClass seatClass) const {
    if (!city_) ThrowNullReference();
    // First class costs double: where economy is 300, first is 600.
    return city_->GetTicketPrice(plane_.Get()) * (seatClass == SeatClass::First ? 2 : 1);
}

bool TimeTable::IsOtherPlane() const {
    // A flight without an airline also counts as another's, since null differs from the player's
    // airline.
    return airlineCompany_ != &AirlineData::My();
}

bool TimeTable::IsOnTimePerformance() const {
    return airlineCompany_ != &AirlineData::Private();
}

String TimeTable::GetFlightNo() const {
    // A quest's flight number is shown exactly as stored, without the word for flight.
    if (questId_ != -1) return flightNo_;
    const String flight = Macro::LT(u"便");
    // With number 12, German gets the word, a space and 12; other languages get 12 directly
    // followed by the word.
    return Language::GetLanguage() == Language::Languages::German ? flight + u" " + flightNo_
                                                                  : flightNo_ + flight;
}

void TimeTable::GetFlightRoute(CityData*& city1, CityData*& city2) const {
    city1 = airlineCompany_ ? &CityData::Get(CityData::ID_MY) : nullptr;
    city2 = airlineCompany_ ? city_ : nullptr;
    // The player's flights give home first, others give it second, for arrivals and departures
    // alike. Without an airline both are null and the swap changes nothing.
    if (IsOtherPlane()) std::swap(city1, city2);
}

int32_t TimeTable::GetColor() const {
    // A colour of -1 means that the aircraft has none of its own, and the airline's is used.
    if (plane_ && plane_->color_ != -1) return plane_->color_;
    if (!airlineCompany_) ThrowNullReference();
    return airlineCompany_->GetColor(questId_);
}

// ---- The record

const EnumTable& EnumOf(TimeTable::Types) {
    // Names and numbers repeat the enum in the header by hand, so a change there has to be made
    // here too.
    static const EnumTable table{u"game.TimeTable.Types", {{u"Departure", 0}, {u"Arrival", 1}}};
    return table;
}

const EnumTable& EnumOf(TimeTable::States) {
    static const EnumTable table{u"game.TimeTable.States",
                                 {{u"Canceled", 0},
                                  {u"CheckIn", 1},
                                  {u"Boarding", 2},
                                  {u"End", 3},
                                  {u"Departed", 4},
                                  {u"Arrived", 5},
                                  {u"ArriveWait", 6}}};
    return table;
}

const EnumTable& EnumOf(TimeTable::SeatClass) {
    static const EnumTable table{u"game.TimeTable.SeatClass", {{u"First", 0}, {u"Economy", 1}}};
    return table;
}

const EnumTable& EnumOf(TimeTable::Passenger::BaggageStates) {
    static const EnumTable table{u"game.TimeTable.Passenger.BaggageStates",
                                 {{u"Customer", 0},
                                  {u"Stock", 1},
                                  {u"Airplane", 2},
                                  {u"Loading", 3},
                                  {u"Unloading", 4},
                                  {u"Belt", 5}}};
    return table;
}

void TimeTable::Passenger::Describe(Fields& fields) {
    fields.Data(chara_);
    fields.Agent(human_);
    fields(isBoarding_, isGetOff_, isTransit_, fare_, seatClass_);
    // The bag is a plain number here, not an enum, so its range is given explicitly.
    fields.Within(baggage_, static_cast<int32_t>(Baggages::None), static_cast<int32_t>(Baggages::SuitCase2));
    fields(baggageState_, baggageCounter_);
}

void TimeTable::Describe(Fields& fields) {
    fields(type_);
    fields.Data(data_);
    fields.List(crew_, sizeof(int32_t), [&](data::Character*& member) { fields.Data(member); });
    fields.DataOrNone(airlineCompany_);
    fields.DataOrNone(owner_);
    fields.DataOrNone(city_);
    fields.DataOrNone(nextCity_);
    fields.Plane(plane_);
    fields.Agent(planeObject_);
    fields(time_, flightNo_);
    DescribeDeparture(fields);
    fields.Facility(gate_);
    fields(gateLoc_, passengerList_, state_, appear_, announce_, announceFrame_);
    fields.QuestOrNone(questId_);
    fields(holding_, appearFrame_);
    // Records older than 18 have neither of these two fields, and those of 18 lack only retry_. A
    // missing field keeps the value that the object already has.
    if (fields.Since(18)) fields(busChecked_);
    if (fields.Since(19)) fields(retry_);
}

void TimeTable::DescribeDeparture(Fields& fields) {
    FlightPlace place = FlightPlace::Of(departure_);
    // An index of -1 resets the whole place, including its list, to the default.
    if (place.index == -1) place = {};
    place.Describe(fields);
    // The departure may be read later than this arrival, so the link is made at the end of
    // loading. It is null until then, and stays null if the place leads to no flight.
    fields.WhenLoaded([this, place] {
        const Ref<TimeTable> departure = place.Find();
        // A damaged save could have arrivals that follow each other in a ring, and cancelling one would never
        // end.
        Require(!departure || (departure.Get() != this && departure->type_ == Types::Departure),
                u"a flight that follows an arrival");
        departure_ = departure;
    });
}

}  // namespace tarnwick::game
