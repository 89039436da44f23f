#include "game/game/flights/Reserver.h"

#include "game/data/flights/VehicleData.h"
#include "game/data/people/Character.h"
#include "game/data/story/QuestData.h"
#include "game/game/Saved.h"
#include "game/ui/AppData.h"

namespace tarnwick::game {

using namespace saved;
using ui::AppData;

Reserver::Reserver(const data::QuestData& quest) : Reserver(quest.Guest().id_) {
    questId_ = quest.id_;
}

void Reserver::Serialize(OutputStream& stream) const {
    StreamUtil::WriteArray(stream, charas_);
    StreamUtil::WriteInt(stream, wait_);
    WriteLongs(stream, {time_, skipTime_});
    StreamUtil::WriteInt(stream, questId_);
    WriteBools(stream, {event_, boom_});
    for (const Location& cell : {enter_, exit_, gate_})
        StreamUtil::WriteLocation(stream, cell);
    StreamUtil::WriteBoolean(stream, apeearGate_);
    StreamUtil::WriteInt(stream, IndexIn(AppData::GetInstance().depatureTimeTable_, plan_));
    WriteBools(stream, {guest_, stay_, thief_});
    StreamUtil::WriteInt(stream, vehicleId_);
}

void Reserver::Deserialize(InputStream& stream) {
    charas_ = ReadIntArray(stream);
    if (!charas_.IsNull())
        for (int32_t& chara : charas_)
            chara = DataOf<data::Character>(chara)->id_;
    wait_ = StreamUtil::ReadInt(stream);
    ReadLongs(stream, {&time_, &skipTime_});
    questId_ = QuestIdOrNone(StreamUtil::ReadInt(stream));
    ReadBools(stream, {&event_, &boom_});
    for (Location* cell : {&enter_, &exit_, &gate_})
        *cell = StreamUtil::ReadLocation(stream);
    apeearGate_ = StreamUtil::ReadBoolean(stream);
    const FlightPlace place{kDepartures, StreamUtil::ReadInt(stream)};
    StreamUtil::AddFinalDeserialize([self = RefTo(this), place] { self->plan_ = place.Find(); });
    ReadBools(stream, {&guest_, &stay_, &thief_});
    vehicleId_ = ReadIdOrNone<data::VehicleData>(stream);
}

}  // namespace tarnwick::game
