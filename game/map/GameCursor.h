// The cursor of the play screen. Of the agents it stays only with customers and aircraft, and it keeps no
// facility in focus.
#pragma once

#include "framework/map/Cursor.h"
#include "game/map/Words.h"

namespace tarnwick::map {

class GameCursor : public velto::framework::map::Cursor {
public:
    explicit GameCursor(GameMap& map);

    // The focus is the play screen's.
    Ref<WorldObject> FocusObject() const override;
    void SetFocusObject(const Ref<WorldObject>& object) override;
    Ref<VfBuilding> FocusBuilding() const override { return nullptr; }
    void SetFocusBuilding(const Ref<VfBuilding>&) override {}
    bool CheckFocusable(const Ref<WorldObject>& object) const override;
    bool CheckFocusable(const Ref<VfBuilding>& building) const override;
};

}  // namespace tarnwick::map
