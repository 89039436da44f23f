// An aircraft leaves the map, by the runway or faded out in the night, and is from then on a mark on the
// chart.
#include "game/data/flights/CityData.h"
#include "game/game/human/Airside.h"

namespace tarnwick::game::airside {

using States = TimeTable::States;

namespace {

Ref<TimeTable> LastDueDeparture(const Ref<Airplane>& record) {
    Ref<TimeTable> last;
    for (const Ref<TimeTable>& flight : AppData::GetInstance().depatureTimeTable_) {
        const bool flies = flight->state_ >= States::CheckIn && flight->state_ <= States::Departed;
        if (flight->plane_ == record && flies && flight->time_ <= HotelTime::Time()) last = flight;
    }
    return last;
}

void Cruise(Airplane& record, const data::CityData& to, const std::vector<data::Character*>& aboard) {
    record.crews_.clear();
    for (const data::Character* chara : aboard)
        record.crews_.push_back(chara->id_);
    record.StartCruising(to.id_);
}

// An aircraft leaves without having landed. The player's own brings a tour home, guests are expected, and
// another may only have found no stand: these come again. Any other flight is cancelled.
void TurnBack(const Human& plane, TimeTable& arrival) {
    if (plane.GetPlane() || plane.IsInvited() || arrival.retry_) {
        arrival.appear_ = false;
        return;
    }
    AppData::GetInstance().AddMapPlane(arrival);
    arrival.ChangeState(States::Canceled);
}

}  // namespace

void FlyAway(Human& plane) {
    AppData& app = AppData::GetInstance();
    const Ref<Airplane> record = plane.GetPlane();
    if (record && !plane.plan_) plane.plan_ = LastDueDeparture(record);
    if (!plane.plan_) {
        // In older saves, the record of a flight that left after midnight could be lost. Its return was
        // planned when the doors closed, so it is found by that.
        const Ref<TimeTable> back = record ? app.GetNextFlight(record, TimeTable::Types::Arrival) : nullptr;
        if (back) Cruise(*record, *back->city_, back->crew_);
        return;
    }
    TimeTable& flight = *plane.plan_;
    if (flight.type_ == TimeTable::Types::Arrival) return TurnBack(plane, flight);
    record ? Cruise(*record, *flight.city_, PassengersAboard(flight)) : app.AddMapPlane(flight);
    flight.ChangeState(States::Departed);
}

}  // namespace tarnwick::game::airside
