#include "game/game/tours/TourismResult.h"

#include "game/data/flights/CityData.h"
#include "game/data/people/Character.h"
#include "game/game/Saved.h"
#include "game/ui/DataPack.h"

namespace tarnwick::game {

using namespace saved;

void TourismResult::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, city_);
    WriteList(stream, members_, WriteData);
    WriteRecords(stream, pickItems_);
    StreamUtil::WriteInt(stream, points_);
}

void TourismResult::Deserialize(InputStream& stream) {
    city_ = ReadId<data::CityData>(stream);
    members_ = ReadList(stream, sizeof(int32_t), ReadData<data::Character>);
    pickItems_ = ReadRecords<ui::DataPack>(stream);
    points_ = StreamUtil::ReadInt(stream);
}

}  // namespace tarnwick::game
