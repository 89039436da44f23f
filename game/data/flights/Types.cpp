// Describes the record classes of this folder.
#include "framework/script/ScriptData.h"
#include "game/data/RecordType.h"
#include "game/data/flights/AirlineData.h"
#include "game/data/flights/AirplaneData.h"
#include "game/data/flights/ChartChip.h"
#include "game/data/flights/CityData.h"
#include "game/data/flights/CityEvent.h"
#include "game/data/flights/TourData.h"
#include "game/data/flights/VehicleData.h"

namespace tarnwick::data {

// Each pair reads one list of members: FIELDS names it, and RecordType.inc uses it and must also
// undefine it, or the next define would clash. The headers of CityData, CityEvent, TourData and
// VehicleData build their members from the same lists, so a changed .def reaches both sides.
#define FIELDS "game/data/flights/AirlineData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/flights/AirplaneData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/flights/ChartChip.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/flights/CityData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/flights/CityEvent.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/flights/TourData.def"
#include "game/data/RecordType.inc"
#define FIELDS "game/data/flights/VehicleData.def"
#include "game/data/RecordType.inc"

}  // namespace tarnwick::data
