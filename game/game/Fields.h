// A record of the running game, described once for both directions: its owner visits its fields in their
// stored order, and the same description writes and reads them.
//
//     fields(flightNo_, beginTime_, endTime_);
//     fields.DataOrNone(plane_);
//     if (fields.Since(14)) fields(color_);
//
// Writing leaves the owner as it is, though it is handed over to be changed. Nothing from a save is believed:
// an id without a record, a number out of its range or a count beyond the end fails the load.
#pragma once

#include <algorithm>
#include <optional>

#include "base/teskel/util/stream/StreamUtil.h"
#include "framework/data/BaseData.h"
#include "game/game/GameRecord.h"

namespace tarnwick::game::saved {

using java::io::InputStream;
using java::io::OutputStream;
using velto::teskel::util::StreamUtil;

void Require(bool sound, const char16_t* what);

// A record of the content. If the content has lost it since, a neighbour replaces it.
template <class T>
T* DataOf(int32_t id) {
    T* record = T::Find(id);
    if (!record) record = static_cast<T*>(T::Class().StandInFor(id));
    Require(record, u"an id without a record");
    return record;
}

// The id, or -1 if the content has lost the request. Some requests are made during play and come with the
// save, so this is only checked when the load ends.
int32_t QuestIdOrNone(int32_t id);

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

class Fields {
public:
    explicit Fields(OutputStream& stream) : out_(&stream) {}
    // The owner of the fields is held until the load ends.
    Fields(InputStream& stream, Ref<Object> owner) : in_(&stream), owner_(std::move(owner)) {}

    bool AreRead() const { return in_; }
    // Whether the save is new enough to have what was added with this version. True while writing.
    bool Since(int32_t version) const;
    void Skip(int32_t bytes);  // bytes that nothing needs any more
    void Require(bool sound, const char16_t* what) const {
        if (in_) saved::Require(sound, what);
    }
    void WhenLoaded(std::function<void()> task) const;  // runs at the end of the load; ignored while writing

    // For a part that has version numbers of its own: its present version, and whether the save's is new
    // enough.
    [[nodiscard]] StreamUtil::VersionObject Part(int32_t version);
    bool PartSince(int32_t version) const {
        return IsNewEnough(version, partVersion_, in_ ? in_->Version() : 0);
    }

    // ---- Values in the form of their type: numbers, texts, points, enumerations by name, lists of numbers
    // or of records, and whatever writes itself. A reference may be null.

    template <class... T>
    void operator()(T&... fields) {
        (Visit(fields), ...);
    }

    // ---- Numbers that are stored otherwise

    void Byte(int32_t& field);
    void Short(int32_t& field);
    void Direction(int32_t& field);  // -1 if the agent hasn't taken a step yet
    // A number, or an enumeration that is stored as one. If it is out of range, the nearest allowed value is
    // taken: one agent with an odd task isn't worth losing the airport.
    template <class T>
    void Within(T& field, std::type_identity_t<T> first, std::type_identity_t<T> last) {
        auto number = static_cast<int32_t>(field);
        Visit(number);
        if (in_)
            field =
                static_cast<T>(std::clamp(number, static_cast<int32_t>(first), static_cast<int32_t>(last)));
    }

    // ---- Lists: a count, then the entries, each at least `bytesEach` long. A count of -1 reads as none.

    template <class T, class VisitEntry>
    void List(std::vector<T>& list, int32_t bytesEach, const VisitEntry& visit) {
        auto count = static_cast<int32_t>(list.size());
        Visit(count);
        Entries(list, count, bytesEach, visit);
    }
    template <class T, class VisitEntry>  // `none` is stored as the count -1
    void ListOrNone(std::optional<std::vector<T>>& list, int32_t bytesEach, const VisitEntry& visit) {
        int32_t count = list ? static_cast<int32_t>(list->size()) : -1;
        Visit(count);
        if (in_) list.reset();
        if (count != -1) Entries(list ? *list : list.emplace(), count, bytesEach, visit);
    }
    template <class T, class VisitEntry>
    void Entries(std::vector<T>& list, int32_t count, int32_t bytesEach, const VisitEntry& visit) {
        if (out_) {
            for (T& entry : list)
                visit(entry);
            return;
        }
        // Entries are added one by one. If the record breaks off, the list has no empty ones that its owner
        // would trip over.
        list.clear();
        // Entries must not move, because some fields are only written when the load ends.
        list.reserve(Checked(count, bytesEach));
        while (std::ssize(list) < count)
            visit(list.emplace_back());
    }

    // ---- Records of the content, by id

    template <class T>
    void Data(T*& record) {
        DataOrNone(record);
        Require(record, u"an id without a record");
    }
    template <class T>
    void DataOrNone(T*& record) {
        int32_t id = record ? record->id_ : -1;
        Visit(id);
        if (in_) record = id == -1 ? nullptr : DataOf<T>(id);
    }
    template <class T>
    void Id(int32_t& id) {
        Visit(id);
        if (in_) id = DataOf<T>(id)->id_;
    }
    template <class T>
    void IdOrNone(int32_t& id) {
        Visit(id);
        if (in_ && id != -1) id = DataOf<T>(id)->id_;
    }

    void QuestOrNone(int32_t& id) {
        Visit(id);
        if (in_) id = QuestIdOrNone(id);
    }

    // ---- What can only be found when the load ends. The field must be part of the owner. It becomes null if
    // the agent has left, the aircraft was sold or the facility demolished.

    void Agent(Ref<Human>& field);
    void Plane(Ref<Airplane>& field);
    void Facility(Ref<map::Building>& field);

private:
    bool IsNewEnough(int32_t version, int32_t present, int32_t stored) const;
    void Visit(int8_t& field);
    void Visit(int16_t& field);
    void Visit(int32_t& field);
    void Visit(int64_t& field);
    void Visit(bool& field);
    void Visit(float& field);  // throws for NaN and infinity
    void Visit(String& field);
    void Visit(velto::teskel::type::Location& field);
    void Visit(velto::teskel::type::Point& field);
    void Visit(velto::teskel::type::PointF& field);
    void Visit(velto::teskel::type::FixedFloat& field);
    void Visit(Array<int32_t>& field);
    void Visit(Array<Array<int32_t>>& field);
    void VisitName(const EnumTable& names, int32_t& number);
    template <std::integral T>
    void Visit(std::vector<T>& field) {
        List(field, sizeof(T), [this](T& entry) { Visit(entry); });
    }
    template <class T>
    void Visit(std::vector<Ref<T>>& field) {
        List(field, sizeof(int32_t), [this](Ref<T>& entry) {
            if (in_) entry = New<T>();
            Visit(*entry);
        });
    }
    template <class T>
    void Visit(Ref<T>& field) {
        bool present = field != nullptr;
        Visit(present);
        if (in_) field = present ? New<T>() : nullptr;
        if (present) Visit(*field);
    }
    template <class T>
    requires std::is_enum_v<T>
    void Visit(T& field) {
        auto number = static_cast<int32_t>(field);
        VisitName(EnumOf(field), number);
        if (in_) field = static_cast<T>(number);
    }
    template <class T>
    requires requires(T& part, InputStream& stream) { part.Deserialize(stream); }
    void Visit(T& part) { out_ ? part.Serialize(*out_) : part.Deserialize(*in_); }
    template <class T>  // for a part of the same owner
    requires(
        !requires(T & part, InputStream& stream) { part.Deserialize(stream); } &&
        requires(T & part, Fields& fields) { part.Describe(fields); }) void Visit(T& part) {
        part.Describe(*this);
    }

    size_t Checked(int32_t count, int32_t bytesEach) const;

    OutputStream* const out_ = nullptr;
    InputStream* const in_ = nullptr;
    const Ref<Object> owner_;
    int32_t partVersion_ = 0;
};

// A flight is stored as the number of its list and its place in that list.
enum FlightList : int32_t { kNoFlight = -1, kDepartures, kArrivals };
struct FlightPlace {
    static FlightPlace Of(const Ref<TimeTable>& flight);  // for a flight in neither list, the arrivals and -1
    void Describe(Fields& fields);
    Ref<TimeTable> Find() const;

    int32_t list = kNoFlight;
    int32_t index = -1;
};

// ---- Both directions of an owner's description

template <class T>
void Write(OutputStream& stream, const T& owner) {
    Fields fields(stream);
    const_cast<T&>(owner).Describe(fields);
}
template <class T>
void Read(InputStream& stream, T& owner) {
    Fields fields(stream, RefTo(&owner));
    owner.Describe(fields);
}

}  // namespace tarnwick::game::saved
