// A record of the running game, described once for both directions: its owner visits its fields in their
// stored order, and the same description writes and reads them.
//
//     fields(flightNo_, beginTime_, endTime_);
//     fields.DataOrNone(plane_);
//     if (fields.Since(14)) fields(color_);
//
// Nothing from a save is believed: an id without a record, a number out of its range or a count beyond the
// end fails the load.
#pragma once

#include <algorithm>

#include "game/game/Saved.h"

namespace tarnwick::game::saved {

class Fields {
public:
    explicit Fields(OutputStream& stream) : out_(&stream) {}
    // The owner of the fields is held until the load ends.
    Fields(InputStream& stream, Ref<Object> owner) : in_(&stream), owner_(std::move(owner)) {}

    bool AreRead() const { return in_; }
    // Whether the save has what came with this version of it. What is written always does.
    bool Since(int32_t version) const { return out_ || NewerThan(version - 1); }
    void Skip(int32_t bytes);  // that nothing has a use for any more
    void Require(bool sound, const char16_t* what) const {
        if (in_) saved::Require(sound, what);
    }
    void WhenLoaded(std::function<void()> task) const;  // only when they are read

    // A part with versions of its own: its present one, and whether it has what came with another.
    [[nodiscard]] StreamUtil::VersionObject Part(int32_t version);
    bool PartSince(int32_t version) const { return out_ || in_->Version() >= version; }

    // ---- Values in the form of their type: numbers, texts, points, enumerations by name, lists of numbers,
    // and whatever writes itself

    template <class... T>
    void operator()(T&... fields) {
        (Visit(fields), ...);
    }

    // ---- Numbers that are stored otherwise

    void Byte(int32_t& field);
    void Short(int32_t& field);
    void Direction(int32_t& field);  // -1 is that of somebody who has yet to take a step
    template <class T>               // a number, or an enumeration that is stored as one
    void Within(T& field, std::type_identity_t<T> first, std::type_identity_t<T> last) {
        auto number = static_cast<int32_t>(field);
        Visit(number);
        Require(number >= static_cast<int32_t>(first) && number <= static_cast<int32_t>(last),
                u"a number of no meaning");
        if (in_) field = static_cast<T>(number);
    }

    // ---- Lists: a count, then the entries, each at least `bytesEach` long. A count of -1 reads as none.

    template <class T, class VisitEntry>
    void List(std::vector<T>& list, int32_t bytesEach, const VisitEntry& visit) {
        auto count = static_cast<int32_t>(list.size());
        Visit(count);
        Entries(list, count, bytesEach, visit);
    }
    template <class T, class VisitEntry>
    void Entries(std::vector<T>& list, int32_t count, int32_t bytesEach, const VisitEntry& visit) {
        if (in_) list.resize(Checked(count, bytesEach));
        std::ranges::for_each(list, visit);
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

private:
    void Visit(int32_t& field);
    void Visit(int64_t& field);
    void Visit(bool& field);
    void Visit(float& field);  // never one that is no number
    void Visit(velto::teskel::type::PointF& field);
    void Visit(velto::teskel::type::FixedFloat& field);
    void Visit(Array<int32_t>& field);  // may be null
    void Visit(std::vector<int64_t>& field) {
        List(field, sizeof(int64_t), [this](int64_t& entry) { Visit(entry); });
    }
    template <class T>
    requires std::is_enum_v<T>
    void Visit(T& field) { out_ ? StreamUtil::WriteEnum(*out_, field) : void(field = ReadEnum<T>(*in_)); }
    template <class T>
    requires requires(T& part, InputStream& stream) { part.Deserialize(stream); }
    void Visit(T& part) { out_ ? part.Serialize(*out_) : part.Deserialize(*in_); }

    size_t Checked(int32_t count, int32_t bytesEach) const;

    OutputStream* const out_ = nullptr;
    InputStream* const in_ = nullptr;
    const Ref<Object> owner_;
};

}  // namespace tarnwick::game::saved
