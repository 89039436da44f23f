// The classes that AppData.h names without including them.
#pragma once

#include <cstdint>

namespace tarnwick {

namespace velto::teskel::form {
class FormBase;
}
namespace velto::teskel::type {
class Color;
struct Location;
struct Point;
}  // namespace velto::teskel::type
namespace velto::teskel::ui {
class Graphics;
class Seb;
}  // namespace velto::teskel::ui
namespace velto::framework::component {
class VfPopupMessageComponent;
class WorldComponent;
}  // namespace velto::framework::component
namespace velto::framework::map {
class VfMap;
}
namespace velto::framework::script {
class ScriptData;
}

namespace chart {
class ChartMap;
}
namespace data {
class AirlineData;
class AirplaneData;
class Character;
class ChipModel;
class CityData;
class ItemData;
class QuestData;
}  // namespace data
namespace form {
class BootForm;
class ChartForm;
class GameForm;
class SubForm;
class TitleForm;
}  // namespace form
namespace game {
class Airplane;
class BulletinBoard;
class DayReport;
class Fair;
class FlightSchedule;
class HotelRecord;
class Human;
class MapPlane;
class Parts;
class Reserver;
class TimeTable;
class Tourism;
class Visitor;
enum class TimeTableTypes : int32_t;
}  // namespace game
namespace map {
class Building;
class GameMap;
class RunWay;
class RunwayTemplate;
}  // namespace map
namespace map::building {
enum class LaboTypes : int32_t;
}
namespace savedata {
class SaveData;
class SystemData;
class TakeData;
}  // namespace savedata
namespace ui {
class DataPack;
class TouchGuide;
}  // namespace ui

}  // namespace tarnwick
