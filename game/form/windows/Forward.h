// The classes that SubForm.h names without including them.
#pragma once

namespace tarnwick {

namespace velto::framework::component {
class EventDialogComponent;
}
namespace velto::framework::ui {
struct WindowInfo;
}

namespace data {
class AirlineData;
class AirplaneData;
class Character;
class ChipArea;
class ChipModel;
class CityData;
class EventMessageData;
class FairData;
class GameEventData;
class GoodsData;
class ItemData;
class QuestData;
class RankupData;
class TalkData;
class TourData;
}  // namespace data
namespace form {
struct WindowKind;
}
namespace game {
class Airplane;
class Human;
class Parts;
}  // namespace game
namespace map {
class Building;
class MapChip;
class RunWay;
}  // namespace map
namespace ui {
class DataList;
class DataPack;
}  // namespace ui

}  // namespace tarnwick
