#include "game/game/flights/MapPlane.h"

#include "game/Macro.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/CityData.h"
#include "game/game/Saved.h"

namespace tarnwick::game {

using namespace saved;
using data::CityData;

String MapPlane::GetFlightNo() const {
    return form::Macro::LT(u"<0>便", flightNo_);
}

void MapPlane::GetFlightRoute(CityData*& city1, CityData*& city2) const {
    city1 = &CityData::Get(fromCity_);
    city2 = &CityData::Get(toCity_);
    if (fromCity_ == CityData::ID_MY) std::swap(city1, city2);
}

void MapPlane::Serialize(OutputStream& stream) const {
    WriteData(stream, plane_);
    StreamUtil::WriteInt(stream, airline_);
    StreamUtil::WriteString(stream, flightNo_);
    WriteInts(stream, {fromCity_, toCity_});
    WriteLongs(stream, {beginTime_, endTime_});
}

void MapPlane::Deserialize(InputStream& stream) {
    plane_ = ReadData<data::AirplaneData>(stream);
    airline_ = ReadId<data::AirlineData>(stream);
    flightNo_ = StreamUtil::ReadString(stream);
    fromCity_ = ReadId<CityData>(stream);
    toCity_ = ReadId<CityData>(stream);
    ReadLongs(stream, {&beginTime_, &endTime_});
}

}  // namespace tarnwick::game
