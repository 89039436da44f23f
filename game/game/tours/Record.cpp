// A running tour in the save.
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/people/Character.h"
#include "game/game/Saved.h"
#include "game/game/tours/Tourism.h"
#include "game/ui/AppData.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using namespace saved;
using ui::AppData;

namespace {

constexpr int32_t kLastWithoutSatisfaction = 8;  // of the save's versions
constexpr int32_t kMostSatisfaction = 100'000;   // it is handed out one point at a time

// A member is stored as a row of numbers, of which the first is the character.
int32_t ReadMember(InputStream& stream) {
    const Array<int32_t> row = ReadIntArray(stream);
    Require(!row.IsNullOrEmpty(), u"a member of a tour");
    return DataOf<data::Character>(row[0])->id_;
}

std::optional<Tourism::Gain> ReadGain(InputStream& stream) {
    const Array<int32_t> gain = ReadIntArray(stream);
    if (gain.IsNull()) return std::nullopt;
    Require(gain.Length() == 2, u"the gain of a tour");
    return Tourism::Gain{gain[0], gain[1]};
}

}  // namespace

void Tourism::TourEvent::Serialize(OutputStream& stream) const {
    WriteInts(stream, {type_, state_, pos_, value_, frame_});
    StreamUtil::WriteBoolean(stream, show_);
    StreamUtil::WriteInt(stream, satisfaction_);
    StreamUtil::WriteObject(stream, data_);
}

void Tourism::TourEvent::Deserialize(InputStream& stream) {
    type_ = ReadNumbered(stream, TYPE_POINTS, TYPE_GOAL_EVENT);
    state_ = ReadNumbered(stream, STATE_UNFINDED, STATE_CLOSE);
    ReadInts(stream, {&pos_, &value_, &frame_});
    if (type_ == TYPE_EVENT) value_ = DataOf<data::CityEvent>(value_)->id_;
    show_ = StreamUtil::ReadBoolean(stream);
    if (NewerThan(kLastWithoutSatisfaction)) satisfaction_ = StreamUtil::ReadInt(stream);
    data_ = StreamUtil::ReadObject<ui::DataPack>(stream);
}

void Tourism::Effect::Serialize(OutputStream& stream) const {
    WriteInts(stream, {type_, chara_});
    for (const Point& point : {begin_, pivot_, end_})
        StreamUtil::WritePoint(stream, point);
    WriteInts(stream, {frame_, length_});
    StreamUtil::WriteFixedFloat(stream, points_);
    StreamUtil::WriteInt(stream, pos_);
}

void Tourism::Effect::Deserialize(InputStream& stream) {
    ReadInts(stream, {&type_, &chara_});
    for (Point* point : {&begin_, &pivot_, &end_})
        *point = StreamUtil::ReadPoint(stream);
    ReadInts(stream, {&frame_, &length_});
    points_ = StreamUtil::ReadFixedFloat(stream);
    pos_ = StreamUtil::ReadInt(stream);
}

void Tourism::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, city_);
    WriteList(stream, charas_, [](OutputStream& out, int32_t id) { WriteIntList(out, std::array{id}); });
    StreamUtil::WriteInt(stream, frame_);
    StreamUtil::WriteFloat(stream, pos_);
    WriteInts(stream, {state_, points_, pointUp_, IndexIn(AppData::GetInstance().airplanes_, plane_)});
    StreamUtil::WriteBoolean(stream, dispose_);
    WriteRecords(stream, events_);
    WriteRecords(stream, effects_);
    WriteRecords(stream, pickItems_);
    WriteInts(stream, {IndexIn(events_, event_), eventBusChara_});
    WriteInts(stream, {tourSatisfaction_, tourSatisfactionMax_, tourSatisfactionUp_});
    const std::optional<Gain>& gain = tourSatisfactionEffect_;
    StreamUtil::WriteArray(stream, gain ? Array<int32_t>::Of({gain->amount, gain->frame}) : nullptr);
}

void Tourism::Deserialize(InputStream& stream) {
    city_ = ReadId<data::CityData>(stream);
    charas_ = ReadList(stream, 2 * sizeof(int32_t), ReadMember);
    frame_ = StreamUtil::ReadInt(stream);
    pos_ = StreamUtil::ReadFloat(stream);
    Require(frame_ >= 0 && pos_ >= 0 && pos_ < 2 * GetTotalDistance(), u"a tour off its course");
    state_ = ReadNumbered(stream, STATE_START, STATE_EVENT);
    ReadInts(stream, {&points_, &pointUp_});
    StreamUtil::AddFinalDeserialize([self = RefTo(this), index = StreamUtil::ReadInt(stream)] {
        self->plane_ = EntryOf(AppData::GetInstance().airplanes_, index);
    });
    dispose_ = StreamUtil::ReadBoolean(stream);
    events_ = ReadRecords<TourEvent>(stream);
    effects_ = ReadRecords<Effect>(stream);
    pickItems_ = ReadRecords<ui::DataPack>(stream);
    event_ = EntryOf(events_, StreamUtil::ReadInt(stream));
    Require(event_ || state_ != STATE_EVENT, u"a tour that stops for nothing");
    eventBusChara_ = ReadIdOrNone<data::Character>(stream);
    if (!NewerThan(kLastWithoutSatisfaction)) return;
    ReadInts(stream, {&tourSatisfaction_, &tourSatisfactionMax_});
    tourSatisfactionUp_ = ReadNumbered(stream, -kMostSatisfaction, kMostSatisfaction);
    tourSatisfactionEffect_ = ReadGain(stream);
}

}  // namespace tarnwick::game
