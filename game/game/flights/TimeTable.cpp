#include "game/game/flights/TimeTable.h"

#include "base/teskel/util/text/Language.h"
#include "game/Macro.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/Human.h"
#include "game/game/Saved.h"
#include "game/game/flights/Airplane.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using namespace saved;
using data::AirlineData;
using data::CityData;
using form::Macro;
using velto::teskel::util::Language;
using Baggages = Human::Baggages;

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
    if (nextCity_) departure->city_ = nextCity_;
    departure->questId_ = questId_;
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
    if (state == States::Canceled && type_ == Types::Arrival && departure_) departure_->ChangeState(state);
}

void TimeTable::AddCrewPassenger(int32_t charaId, bool transit) {
    data::Character& chara = data::Character::Get(charaId);
    const Ref<Passenger> passenger = New<Passenger>(chara);
    passenger->isTransit_ = transit;
    passenger->baggage_ = static_cast<int32_t>(IsOtherPlane() ? Baggages::SuitCase : Baggages::SuitCase2);
    passenger->baggageState_ = Passenger::BaggageStates::Airplane;
    crew_.push_back(&chara);
    passengerList_.push_back(passenger);
}

int32_t TimeTable::GetTicketPrice(SeatClass seatClass) const {
    if (!city_) ThrowNullReference();
    return city_->GetTicketPrice(plane_.Get()) * (seatClass == SeatClass::First ? 2 : 1);
}

bool TimeTable::IsOtherPlane() const {
    return airlineCompany_ != &AirlineData::My();
}

bool TimeTable::IsOnTimePerformance() const {
    return airlineCompany_ != &AirlineData::Private();
}

String TimeTable::GetFlightNo() const {
    if (questId_ != -1) return flightNo_;
    const String flight = Macro::LT(u"便");
    return Language::GetLanguage() == Language::Languages::German ? flight + u" " + flightNo_
                                                                  : flightNo_ + flight;
}

void TimeTable::GetFlightRoute(CityData*& city1, CityData*& city2) const {
    city1 = airlineCompany_ ? &CityData::Get(CityData::ID_MY) : nullptr;
    city2 = airlineCompany_ ? city_ : nullptr;
    if (IsOtherPlane()) std::swap(city1, city2);
}

int32_t TimeTable::GetColor() const {
    if (plane_ && plane_->color_ != -1) return plane_->color_;
    if (!airlineCompany_) ThrowNullReference();
    return airlineCompany_->GetColor(questId_);
}

// ---- The record

const EnumTable& EnumOf(TimeTable::Types) {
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

void TimeTable::Passenger::Serialize(OutputStream& stream) const {
    WriteData(stream, chara_);
    WriteAgent(stream, human_);
    WriteBools(stream, {isBoarding_, isGetOff_, isTransit_});
    StreamUtil::WriteInt(stream, fare_);
    StreamUtil::WriteEnum(stream, seatClass_);
    StreamUtil::WriteInt(stream, baggage_);
    StreamUtil::WriteEnum(stream, baggageState_);
    StreamUtil::WriteLocation(stream, baggageCounter_);
}

void TimeTable::Passenger::Deserialize(InputStream& stream) {
    chara_ = ReadData<data::Character>(stream);
    ReadAgent(stream, RefTo(this), human_);
    ReadBools(stream, {&isBoarding_, &isGetOff_, &isTransit_});
    fare_ = StreamUtil::ReadInt(stream);
    seatClass_ = ReadEnum<SeatClass>(stream);
    baggage_ = static_cast<int32_t>(ReadNumbered(stream, Baggages::None, Baggages::SuitCase2));
    baggageState_ = ReadEnum<BaggageStates>(stream);
    baggageCounter_ = StreamUtil::ReadLocation(stream);
}

void TimeTable::Serialize(OutputStream& stream) const {
    StreamUtil::WriteEnum(stream, type_);
    WriteData(stream, data_);
    WriteList(stream, crew_, WriteData);
    WriteData(stream, airlineCompany_);
    WriteData(stream, owner_);
    WriteData(stream, city_);
    WriteData(stream, nextCity_);
    WriteAirplane(stream, plane_);
    WriteAgent(stream, planeObject_);
    StreamUtil::WriteLong(stream, time_);
    StreamUtil::WriteString(stream, flightNo_);
    WriteDeparture(stream);
    WriteBuilding(stream, gate_);
    StreamUtil::WriteLocation(stream, gateLoc_);
    WriteRecords(stream, passengerList_);
    StreamUtil::WriteEnum(stream, state_);
    WriteBools(stream, {appear_, announce_});
    WriteInts(stream, {announceFrame_, questId_});
    StreamUtil::WriteBoolean(stream, holding_);
    StreamUtil::WriteInt(stream, appearFrame_);
    WriteBools(stream, {busChecked_, retry_});
}

void TimeTable::Deserialize(InputStream& stream) {
    const Ref<TimeTable> self = RefTo(this);
    type_ = ReadEnum<Types>(stream);
    data_ = ReadData<data::AirplaneData>(stream);
    crew_ = ReadList(stream, sizeof(int32_t), ReadData<data::Character>);
    airlineCompany_ = ReadDataOrNone<AirlineData>(stream);
    owner_ = ReadDataOrNone<data::Character>(stream);
    city_ = ReadDataOrNone<CityData>(stream);
    nextCity_ = ReadDataOrNone<CityData>(stream);
    ReadAirplane(stream, self, plane_);
    ReadAgent(stream, self, planeObject_);
    time_ = StreamUtil::ReadLong(stream);
    flightNo_ = StreamUtil::ReadString(stream);
    ReadDeparture(stream);
    ReadBuilding(stream, self, gate_);
    gateLoc_ = StreamUtil::ReadLocation(stream);
    passengerList_ = ReadRecords<Passenger>(stream);
    state_ = ReadEnum<States>(stream);
    ReadBools(stream, {&appear_, &announce_});
    announceFrame_ = StreamUtil::ReadInt(stream);
    questId_ = QuestIdOrNone(StreamUtil::ReadInt(stream));
    holding_ = StreamUtil::ReadBoolean(stream);
    appearFrame_ = StreamUtil::ReadInt(stream);
    busChecked_ = NewerThan(17) && StreamUtil::ReadBoolean(stream);
    retry_ = NewerThan(18) && StreamUtil::ReadBoolean(stream);
}

void TimeTable::WriteDeparture(OutputStream& stream) const {
    const FlightPlace place = FlightPlace::Of(departure_);
    (place.index == -1 ? FlightPlace() : place).Write(stream);
}

void TimeTable::ReadDeparture(InputStream& stream) {
    StreamUtil::AddFinalDeserialize([self = RefTo(this), place = FlightPlace::Read(stream)] {
        const Ref<TimeTable> departure = place.Find();
        // Cancelling would go round a ring of arrivals for ever.
        Require(!departure || (departure != self && departure->type_ == Types::Departure),
                u"a flight that follows an arrival");
        self->departure_ = departure;
    });
}

}  // namespace tarnwick::game
