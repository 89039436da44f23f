/*
 * Moves single values between a record and a stream, in the direction that the constructor of
 * Fields has chosen: with `out_` set a value is written, otherwise it is read from `in_` into the
 * same field. Agents, aircraft and facilities are stored as ids or map positions, and tasks look
 * them up again when the load ends, once the rest is there. Flights are stored as a list and a
 * place in it. GameRecord enters through Write and Read, which hand a Fields to the owner's
 * description. Since both directions share that description, its order is the format of the save.
 */
#include "game/game/Fields.h"

#include <cmath>

#include "base/teskel/type/Dir.h"
#include "base/teskel/type/FixedFloat.h"
#include "base/teskel/type/PointF.h"
#include "framework/component/WorldComponent.h"
#include "game/S.h"
#include "game/data/story/QuestData.h"
#include "game/game/Human.h"
#include "game/game/flights/Airplane.h"
#include "game/game/flights/TimeTable.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/savedata/SlotManager.h"
#include "game/ui/AppData.h"

namespace tarnwick::game::saved {

using ui::AppData;

void Require(bool sound, const char16_t* what) {
    if (!sound) throw IOException(u"damaged game data: " + String(std::u16string_view(what)));
}

int32_t QuestIdOrNone(int32_t id) {
    if (id == -1 || data::QuestData::Class().HasLost(id)) return -1;
    StreamUtil::AddFinalDeserialize([id] { DataOf<data::QuestData>(id); });
    return id;
}

bool Fields::Since(int32_t version) const {
    return IsNewEnough(version, savedata::SlotManager::kVersion, S::SavedataVersion());
}

bool Fields::IsNewEnough(int32_t version, int32_t present, int32_t stored) const {
    // Also thrown while writing, so a forgotten raise shows at the first save. With a present
    // version of 14, asking for 15 throws; asking for 14 with a save of 13 gives false, and the
    // field keeps the value it had.
    if (version > present)
        throw InvalidOperationException(u"raise the present version to " + String::Of(version) +
                                        u", or the field is saved and never read");
    return out_ || stored >= version;
}

void Fields::Skip(int32_t bytes) {
    // Nothing is written in place of these bytes, so the call must be limited to saves that still
    // contain them.
    if (in_) StreamUtil::Read(*in_, bytes);
}

void Fields::WhenLoaded(std::function<void()> task) const {
    // The task may hold references to fields of the owner. The captured `owner` keeps them valid
    // until it has run.
    if (in_) StreamUtil::AddFinalDeserialize([owner = owner_, task = std::move(task)] { task(); });
}

StreamUtil::VersionObject Fields::Part(int32_t version) {
    // There is only one such version at a time: PartSince refers to the part that was begun last.
    partVersion_ = version;
    return out_ ? StreamUtil::WriteVersion(*out_, version) : StreamUtil::ReadVersion(*in_);
}

size_t Fields::Checked(int32_t count, int32_t bytesEach) const {
    // Compared by division, so that a huge count can't overflow: with 100 bytes left and 4 for
    // each entry, at most 25 are accepted. It has to pass before memory is reserved.
    Require(count >= -1 && count <= in_->Available() / bytesEach, u"a count beyond the end");
    return static_cast<size_t>(std::max(count, 0));
}

void Fields::Visit(int8_t& field) {
    if (out_) return StreamUtil::WriteByte(*out_, field);
    field = StreamUtil::ReadByte(*in_);
}

void Fields::Visit(int16_t& field) {
    if (out_) return StreamUtil::WriteShort(*out_, field);
    field = StreamUtil::ReadShort(*in_);
}

void Fields::Visit(int32_t& field) {
    if (out_) return StreamUtil::WriteInt(*out_, field);
    field = StreamUtil::ReadInt(*in_);
}

void Fields::Visit(int64_t& field) {
    if (out_) return StreamUtil::WriteLong(*out_, field);
    field = StreamUtil::ReadLong(*in_);
}

void Fields::Visit(bool& field) {
    if (out_) return StreamUtil::WriteBoolean(*out_, field);
    field = StreamUtil::ReadBoolean(*in_);
}

void Fields::Visit(float& field) {
    if (out_) return StreamUtil::WriteFloat(*out_, field);
    field = StreamUtil::ReadFloat(*in_);
    Require(std::isfinite(field), u"not a number");
}

void Fields::Visit(String& field) {
    if (out_) return StreamUtil::WriteString(*out_, field);
    field = StreamUtil::ReadString(*in_);
}

void Fields::Visit(velto::teskel::type::Location& field) {
    if (out_) return StreamUtil::WriteLocation(*out_, field);
    field = StreamUtil::ReadLocation(*in_);
}

void Fields::Visit(velto::teskel::type::Point& field) {
    if (out_) return StreamUtil::WritePoint(*out_, field);
    field = StreamUtil::ReadPoint(*in_);
}

void Fields::Visit(velto::teskel::type::PointF& field) {
    if (out_) return StreamUtil::WritePointF(*out_, field);
    field = StreamUtil::ReadPointF(*in_);
}

void Fields::Visit(velto::teskel::type::FixedFloat& field) {
    if (out_) return StreamUtil::WriteFixedFloat(*out_, field);
    field = StreamUtil::ReadFixedFloat(*in_);
}

void Fields::Visit(Array<int32_t>& field) {
    if (out_) return StreamUtil::WriteArray(*out_, field);
    const int32_t count = StreamUtil::ReadInt(*in_);
    // -1 gives null and 0 an empty array, so the two stay distinct.
    field = count == -1 ? nullptr : Array<int32_t>(static_cast<int32_t>(Checked(count, sizeof(int32_t))));
    if (count != -1) std::ranges::for_each(field, [this](int32_t& entry) { Visit(entry); });
}

void Fields::Visit(Array<Array<int32_t>>& field) {
    if (out_) return StreamUtil::WriteArray(*out_, field);
    field = StreamUtil::ReadArray<Array<Array<int32_t>>>(*in_);
}

void Fields::VisitName(const EnumTable& names, int32_t& number) {
    // With names in the save, the numbers of an enumeration may change, but an entry that is
    // renamed makes older saves fail.
    String name = in_ ? nullptr : names.NameOf(number);
    Visit(name);
    const auto entry = std::ranges::find(names.Entries, name, &EnumTable::Entry::Name);
    Require(entry != names.Entries.end(), u"a name of no meaning");
    number = entry->Value;
}

void Fields::Byte(int32_t& field) {
    // The field has 32 bits but only one byte in the save, so its value must fit into that.
    if (out_) return StreamUtil::WriteByte(*out_, field);
    field = StreamUtil::ReadByte(*in_);
}

void Fields::Short(int32_t& field) {
    if (out_) return StreamUtil::WriteShort(*out_, field);
    field = StreamUtil::ReadShort(*in_);
}

void Fields::Direction(int32_t& field) {
    Within(field, -1, velto::teskel::type::Dir::LEFT);
}

// ---- What is found when the load ends

void Fields::Agent(Ref<Human>& field) {
    int64_t id = field && !field->IsDisposed() ? field->Id() : -1;
    Visit(id);
    // While reading, -1 leaves the field untouched, so it keeps what the owner was created with.
    if (id == -1) return;
    WhenLoaded([&field, id] { field = AppData::GetInstance().world_->GetObject<Human>(id); });
}

void Fields::Plane(Ref<Airplane>& field) {
    int64_t id = field ? field->id_ : -1;
    Visit(id);
    if (id != -1) WhenLoaded([&field, id] { field = AppData::GetInstance().GetAirplane(id); });
}

void Fields::Facility(Ref<map::Building>& field) {
    // A facility is known by its cell alone, and an `xi` of -1 means none. At the end of the load,
    // the field gets whatever building the map has at that cell.
    const bool stands = field && !field->IsDisposed();
    int32_t xi = stands ? field->xi_ : -1, yi = stands ? field->yi_ : -1;
    (*this)(xi, yi);
    if (xi == -1) return;
    WhenLoaded([&field, xi, yi] { field = AppData::GetInstance().map_().GetBuildingFromLocation(xi, yi); });
}

// ---- Flights

FlightPlace FlightPlace::Of(const Ref<TimeTable>& flight) {
    if (!flight) return {};
    const AppData& app = AppData::GetInstance();
    // Departures are searched first. The third arrival, for example, becomes list 1, index 2.
    const int32_t departure = IndexIn(app.depatureTimeTable_, flight);
    if (departure != -1) return {kDepartures, departure};
    return {kArrivals, IndexIn(app.arriveTimeTable_, flight)};
}

void FlightPlace::Describe(Fields& fields) {
    fields(list);
    // If the value is -1, the record has no index behind it. So a wrong value must fail the load: corrected
    // to another, it would shift everything that follows.
    fields.Require(list >= kNoFlight && list <= kArrivals, u"a list of flights");
    if (list != kNoFlight) fields(index);
}

Ref<TimeTable> FlightPlace::Find() const {
    const AppData& app = AppData::GetInstance();
    // No flight also takes the second branch, where its index of -1 gives null. Both lists must be
    // complete before this is called, as an index beyond the end throws.
    return EntryOf(list == kDepartures ? app.depatureTimeTable_ : app.arriveTimeTable_, index);
}

}  // namespace tarnwick::game::saved

namespace tarnwick::game {

void GameRecord::Serialize(java::io::OutputStream& stream) const {
    saved::Write(stream, *this);
}

void GameRecord::Deserialize(java::io::InputStream& stream) {
    // The record isn't finished when this returns: its agents, aircraft and facilities are only
    // filled in at the end of the load.
    saved::Read(stream, *this);
}

}  // namespace tarnwick::game
