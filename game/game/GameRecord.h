// The base of what a running game keeps in its lists: flights, aircraft, tours, reports. Each object is
// shared by reference, and describes its record in the save once, for reading and writing. Objects that it
// points to can only be used when the whole save has been read.
#pragma once

#include "base/Array.h"
#include "base/Ref.h"
#include "base/teskel/util/stream/ISerializable.h"

namespace tarnwick {
struct EnumTable;
}

namespace tarnwick::data {
class AirlineData;
class AirplaneData;
class Character;
class CityData;
class QuestData;
class TourData;
}  // namespace tarnwick::data

namespace tarnwick::map {
class Building;
}

namespace tarnwick::game {

class Airplane;
class Human;
class TimeTable;
class TourismResult;

namespace saved {
class Fields;
}

class GameRecord : public Object, public velto::teskel::util::ISerializable {
public:
    void Serialize(java::io::OutputStream& stream) const final;
    void Deserialize(java::io::InputStream& stream) final;
    virtual void Describe(saved::Fields& fields) = 0;
};

}  // namespace tarnwick::game
