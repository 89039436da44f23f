// The cursor of the play screen. Of all agents it only follows customers and aircraft, and facilities never
// get its focus.
#pragma once

#include "framework/map/Cursor.h"
#include "game/map/Words.h"

namespace tarnwick::map {

class GameCursor : public velto::framework::map::Cursor {
public:
    explicit GameCursor(GameMap& map);

    // The play screen knows who has the focus.
    Ref<WorldObject> FocusObject() const override;
    void SetFocusObject(const Ref<WorldObject>& object) override;
    Ref<VfBuilding> FocusBuilding() const override { return nullptr; }
    void SetFocusBuilding(const Ref<VfBuilding>&) override {}
    bool CheckFocusable(const Ref<WorldObject>& object) const override;
    bool CheckFocusable(const Ref<VfBuilding>& building) const override;
};

}  // namespace tarnwick::map
