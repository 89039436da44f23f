// How the records of a running game name things in a save, and read them back. Nothing from the file is
// believed: an id without a record, an index outside its list or a count beyond the end fails the load.
#pragma once

#include <algorithm>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"
#include "game/game/GameRecord.h"

namespace tarnwick::game::saved {

using java::io::InputStream;
using java::io::OutputStream;
using velto::teskel::util::StreamUtil;

void Require(bool sound, const char16_t* what);
int32_t InRange(int32_t value, int32_t first, int32_t last, const char16_t* what);
// Whether the save that is being read is of a later version than this.
bool NewerThan(int32_t version);

// ---- Runs of plain fields

void WriteInts(OutputStream& stream, std::initializer_list<int32_t> values);
void WriteLongs(OutputStream& stream, std::initializer_list<int64_t> values);
void WriteBools(OutputStream& stream, std::initializer_list<bool> values);
void ReadInts(InputStream& stream, std::initializer_list<int32_t*> fields);
void ReadLongs(InputStream& stream, std::initializer_list<int64_t*> fields);
void ReadBools(InputStream& stream, std::initializer_list<bool*> fields);
float ReadFinite(InputStream& stream);
int32_t ReadDir(InputStream& stream);  // -1 is that of somebody who has yet to take a step

template <class Enum>
Enum ReadNumbered(InputStream& stream, Enum first, Enum last) {
    const int32_t value = StreamUtil::ReadInt(stream);
    return static_cast<Enum>(
        InRange(value, static_cast<int32_t>(first), static_cast<int32_t>(last), u"a number of no meaning"));
}
// By its name, which must be one of the enumeration's.
template <class Enum>
Enum ReadEnum(InputStream& stream) {
    const EnumTable& names = EnumOf(Enum{});
    const String name = StreamUtil::ReadString(stream);
    const auto entry = std::ranges::find(names.Entries, name, &EnumTable::Entry::Name);
    Require(entry != names.Entries.end(), u"a name of no meaning");
    return static_cast<Enum>(entry->Value);
}

// ---- Lists: a count, then the entries

template <class List, class Write>
void WriteList(OutputStream& stream, const List& list, const Write& write) {
    StreamUtil::WriteInt(stream, static_cast<int32_t>(std::ranges::distance(list)));
    for (const auto& entry : list)
        write(stream, entry);
}

// Each entry is at least `bytesEach` long.
template <class Read>
auto ReadEntries(InputStream& stream, int32_t count, int32_t bytesEach, const Read& read) {
    Require(count >= 0 && count <= stream.Available() / bytesEach, u"a count beyond the end");
    std::vector<decltype(read(stream))> list;
    for (int32_t i = 0; i < count; i++)
        list.push_back(read(stream));
    return list;
}
template <class Read>
auto ReadList(InputStream& stream, int32_t bytesEach, const Read& read) {
    return ReadEntries(stream, StreamUtil::ReadInt(stream), bytesEach, read);
}

template <class T>
void WriteRecords(OutputStream& stream, const std::vector<Ref<T>>& records) {
    WriteList(stream, records, [](OutputStream& out, const Ref<T>& record) { record->Serialize(out); });
}
template <class T>
Ref<T> ReadRecord(InputStream& stream) {
    const Ref<T> record = New<T>();
    record->Deserialize(stream);
    return record;
}
template <class T>
std::vector<Ref<T>> ReadRecords(InputStream& stream) {
    return ReadList(stream, sizeof(int32_t), ReadRecord<T>);
}

void WriteIntList(OutputStream& stream, std::span<const int32_t> values);
Array<int32_t> ReadIntArray(InputStream& stream);  // null for the count -1

// ---- Places in lists; -1 is none

template <class T>
int32_t IndexIn(const std::vector<Ref<T>>& list, const Ref<T>& entry) {
    const auto found = std::ranges::find(list, entry);
    return entry && found != list.end() ? static_cast<int32_t>(found - list.begin()) : -1;
}
template <class T>
Ref<T> EntryOf(const std::vector<Ref<T>>& list, int32_t index) {
    Require(index >= -1 && index < std::ssize(list), u"a place outside its list");
    return index == -1 ? nullptr : list[static_cast<size_t>(index)];
}

// ---- Records of the content, by id. Only the "OrNone" forms take -1. Another takes the place of one that
// the content has lost since.

void WriteData(OutputStream& stream, const velto::framework::data::BaseData* record);

template <class T>
T* DataOf(int32_t id) {
    T* record = T::Find(id);
    if (!record) record = static_cast<T*>(T::Class().StandInFor(id));
    Require(record, u"an id without a record");
    return record;
}
template <class T>
T* ReadData(InputStream& stream) {
    return DataOf<T>(StreamUtil::ReadInt(stream));
}
template <class T>
T* ReadDataOrNone(InputStream& stream) {
    const int32_t id = StreamUtil::ReadInt(stream);
    return id == -1 ? nullptr : DataOf<T>(id);
}
template <class T>
int32_t ReadId(InputStream& stream) {
    return ReadData<T>(stream)->id_;
}
template <class T>
int32_t ReadIdOrNone(InputStream& stream) {
    const T* record = ReadDataOrNone<T>(stream);
    return record ? record->id_ : -1;
}
// Requests that were made in play come with the save, so this is checked when the load ends. One that the
// content has lost is none.
int32_t QuestIdOrNone(int32_t id);

// ---- What can only be found when the load ends. The field is one of `owner`, who is held until then.

// By its id. One who has left the world is none.
void WriteAgent(OutputStream& stream, const Ref<Human>& agent);
void ReadAgent(InputStream& stream, const Ref<Object>& owner, Ref<Human>& field);
// By its id. One that is no longer the player's reads as none.
void WriteAirplane(OutputStream& stream, const Ref<Airplane>& plane);
void ReadAirplane(InputStream& stream, const Ref<Object>& owner, Ref<Airplane>& field);
// By its cell. One that was demolished is none.
void WriteBuilding(OutputStream& stream, const Ref<map::Building>& building);
void ReadBuilding(InputStream& stream, const Ref<Object>& owner, Ref<map::Building>& field);

// A flight is the number of its list and its place there.
enum FlightList : int32_t { kNoFlight = -1, kDepartures, kArrivals };
struct FlightPlace {
    static FlightPlace Of(const Ref<TimeTable>& flight);  // in neither list: no place among the arrivals
    static FlightPlace Read(InputStream& stream);
    void Write(OutputStream& stream) const;
    Ref<TimeTable> Find() const;

    int32_t list = kNoFlight;
    int32_t index = -1;
};

}  // namespace tarnwick::game::saved
