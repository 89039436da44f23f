/*
 * Narrows down what the cursor may focus on at the airport. The focused agent isn't stored here
 * but in Screens(), so reading and setting go through the same place.
 */
#include "game/map/GameCursor.h"

#include "game/Announcements.h"
#include "game/game/Human.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {

using game::Human;

GameCursor::GameCursor(GameMap& map) : Cursor(map) {}

Ref<GameCursor::WorldObject> GameCursor::FocusObject() const {
    return Screens().FocusedAgent();
}

void GameCursor::SetFocusObject(const Ref<WorldObject>& object) {
    Screens().Focus(As<Human>(object));
}

bool GameCursor::CheckFocusable(const Ref<WorldObject>& object) const {
    const Ref<Human> agent = As<Human>(object);
    // Other kinds of agents are refused outright; customers, aircraft and objects that aren't
    // Human are left to the base class.
    if (agent && agent->type_ != Human::TYPE_CUSTOMER && agent->type_ != Human::TYPE_PLANE) return false;
    return Cursor::CheckFocusable(object);
}

bool GameCursor::CheckFocusable(const Ref<VfBuilding>& building) const {
    const auto& runways = static_cast<GameMap&>(Map()).runwayMap_;
    // A building on a runway cell is accepted without asking the base class. The map is indexed by
    // row first.
    return (building && runways[building->yi_][building->xi_]) || Cursor::CheckFocusable(building);
}

}  // namespace tarnwick::map
