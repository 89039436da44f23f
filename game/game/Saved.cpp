/*
 * Writes and reads the pieces from which saved records are made: runs of numbers, lists, and
 * references to other things. References are stored as ids, cells or places in a list, with -1 for
 * none. Agents, airplanes and buildings are looked up in steps that run when the load ends, so
 * their fields must not be used before that. Bad values go through Require, which throws and so
 * stops the load.
 */
#include "game/game/Saved.h"

#include <cmath>

#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/ui/AppData.h"

namespace tarnwick::game::saved {

using ui::AppData;
using velto::teskel::type::Dir;

void Require(bool sound, const char16_t* what) {
    if (!sound) throw IOException(u"damaged game data: " + String(std::u16string_view(what)));
}

// Both ends are allowed. The value is returned so that a read can be wrapped in the check.
int32_t InRange(int32_t value, int32_t first, int32_t last, const char16_t* what) {
    Require(value >= first && value <= last, what);
    return value;
}

// Strictly later: for version 5, a save of 5 gives false and one of 6 gives true.
bool NewerThan(int32_t version) {
    return S::SavedataVersion() > version;
}

// ---- Plain fields and lists

void WriteInts(OutputStream& stream, std::initializer_list<int32_t> values) {
    for (const int32_t value : values)
        StreamUtil::WriteInt(stream, value);
}

void WriteLongs(OutputStream& stream, std::initializer_list<int64_t> values) {
    for (const int64_t value : values)
        StreamUtil::WriteLong(stream, value);
}

void WriteBools(OutputStream& stream, std::initializer_list<bool> values) {
    for (const bool value : values)
        StreamUtil::WriteBoolean(stream, value);
}

// Fields are filled in the order listed, which must be the order in which they were written.
void ReadInts(InputStream& stream, std::initializer_list<int32_t*> fields) {
    for (int32_t* field : fields)
        *field = StreamUtil::ReadInt(stream);
}

void ReadLongs(InputStream& stream, std::initializer_list<int64_t*> fields) {
    for (int64_t* field : fields)
        *field = StreamUtil::ReadLong(stream);
}

void ReadBools(InputStream& stream, std::initializer_list<bool*> fields) {
    for (bool* field : fields)
        *field = StreamUtil::ReadBoolean(stream);
}

// NaN is refused early because it compares false with any number and would upset later
// comparisons.
float ReadFinite(InputStream& stream) {
    const float value = StreamUtil::ReadFloat(stream);
    Require(std::isfinite(value), u"not a number");
    return value;
}

int32_t ReadDir(InputStream& stream) {
    return ReadNumbered(stream, -1, Dir::LEFT);
}

void WriteIntList(OutputStream& stream, std::span<const int32_t> values) {
    WriteList(stream, values, [](OutputStream& out, int32_t value) { StreamUtil::WriteInt(out, value); });
}

// The count is read here and not by ReadList, which would refuse -1. An empty list has the count 0
// and stays distinct from null. With 400 bytes left, a count above 100 fails before any entry is
// read.
Array<int32_t> ReadIntArray(InputStream& stream) {
    const int32_t count = StreamUtil::ReadInt(stream);
    if (count == -1) return nullptr;
    return Array<int32_t>::Of(ReadEntries(stream, count, sizeof(int32_t), StreamUtil::ReadInt));
}

// ---- References

void WriteData(OutputStream& stream, const velto::framework::data::BaseData* record) {
    StreamUtil::WriteInt(stream, record ? record->id_ : -1);
}

int32_t QuestIdOrNone(int32_t id) {
    if (id == -1 || data::QuestData::Class().HasLost(id)) return -1;
    // The id is returned at once; if it still has no record when the load ends, DataOf throws
    // then.
    StreamUtil::AddFinalDeserialize([id] { DataOf<data::QuestData>(id); });
    return id;
}

void WriteAgent(OutputStream& stream, const Ref<Human>& agent) {
    StreamUtil::WriteLong(stream, agent && !agent->IsDisposed() ? agent->Id() : -1);
}

// The step writes through a reference into the owner, so it also holds the owner to keep that
// field in existence. With -1 the field is left as it was, not set to null.
void ReadAgent(InputStream& stream, const Ref<Object>& owner, Ref<Human>& field) {
    const int64_t id = StreamUtil::ReadLong(stream);
    if (id == -1) return;
    StreamUtil::AddFinalDeserialize(
        [owner, &field, id] { field = AppData::GetInstance().world_->GetObject<Human>(id); });
}

void WriteAirplane(OutputStream& stream, const Ref<Airplane>& plane) {
    StreamUtil::WriteLong(stream, plane ? plane->id_ : -1);
}

void ReadAirplane(InputStream& stream, const Ref<Object>& owner, Ref<Airplane>& field) {
    const int64_t id = StreamUtil::ReadLong(stream);
    if (id == -1) return;
    StreamUtil::AddFinalDeserialize([owner, &field, id] { field = AppData::GetInstance().GetAirplane(id); });
}

// Both numbers are -1 for none, so the reader need only look at the first.
void WriteBuilding(OutputStream& stream, const Ref<map::Building>& building) {
    const bool stands = building && !building->IsDisposed();
    WriteInts(stream, {stands ? building->xi_ : -1, stands ? building->yi_ : -1});
}

// Both numbers are read before the early return, or the next read would start at the wrong place.
void ReadBuilding(InputStream& stream, const Ref<Object>& owner, Ref<map::Building>& field) {
    int32_t xi, yi;
    ReadInts(stream, {&xi, &yi});
    if (xi == -1) return;
    StreamUtil::AddFinalDeserialize([owner, &field, xi, yi] {
        const map::GameMap& map = AppData::GetInstance().map_();
        // Checked in the final step, against the map as it is then, and before the cell is looked
        // up.
        Require(map.CheckDataRange(xi, yi), u"a cell outside the map");
        field = map.GetBuildingFromLocation(xi, yi);
    });
}

// Departures are searched first, so a flight found there is never sought among the arrivals.
FlightPlace FlightPlace::Of(const Ref<TimeTable>& flight) {
    if (!flight) return {};
    const AppData& app = AppData::GetInstance();
    const int32_t departure = IndexIn(app.depatureTimeTable_, flight);
    if (departure != -1) return {kDepartures, departure};
    return {kArrivals, IndexIn(app.arriveTimeTable_, flight)};
}

// Without a flight there is no index in the stream, as Write leaves it out. The index is not
// checked until Find.
FlightPlace FlightPlace::Read(InputStream& stream) {
    const int32_t list = InRange(StreamUtil::ReadInt(stream), kNoFlight, kArrivals, u"a list of flights");
    return {list, list == kNoFlight ? -1 : StreamUtil::ReadInt(stream)};
}

void FlightPlace::Write(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, list);
    if (list != kNoFlight) StreamUtil::WriteInt(stream, index);
}

// Needs the timetables to be filled, since the index is checked against the list's present size.
// List 0 with index 2 is the third departure. No flight takes the arrivals branch, where its index
// of -1 gives null.
Ref<TimeTable> FlightPlace::Find() const {
    const AppData& app = AppData::GetInstance();
    return EntryOf(list == kDepartures ? app.depatureTimeTable_ : app.arriveTimeTable_, index);
}

}  // namespace tarnwick::game::saved
