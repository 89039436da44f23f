// The cursor of the route chart, and a wrapper with which it can keep an aircraft in focus. The wrapper is
// needed because aircraft on the chart aren't objects of its world.
#pragma once

#include "framework/map/Cursor.h"
#include "framework/world/objects/WorldObject.h"

namespace tarnwick::chart {

class Building;

class ChartObject : public velto::framework::world::objects::WorldObject {
public:
    explicit ChartObject(const Ref<Object>& obj) : obj_(obj) {}

    // Whether the first is the wrapper of the second, or both are null.
    static bool Equals(const Ref<ChartObject>& obj1, const Ref<Object>& obj2) {
        return obj1 && obj2 ? obj1->obj_ == obj2 : !obj1 && !obj2;
    }

    Ref<Object> obj_;  // a city or an aircraft
};

// What is under the cursor. It belongs to the screen, which removes the cursor from the map when it closes.
struct ChartFocus {
    virtual ~ChartFocus() = default;
    virtual bool CheckPlane(const Ref<Object>& plane) const = 0;  // whether it is on the chart now

    Ref<Building> focusChip_;
    Ref<ChartObject> focusPlane_;
};

class ChartCursor : public velto::framework::map::Cursor {
    using VfBuilding = velto::framework::map::VfBuilding;

public:
    ChartCursor(velto::framework::map::VfMap& map, ChartFocus& focus) : Cursor(map), focus_(focus) {}

    Ref<WorldObject> FocusObject() const override;
    void SetFocusObject(const Ref<WorldObject>& object) override;
    Ref<VfBuilding> FocusBuilding() const override;
    void SetFocusBuilding(const Ref<VfBuilding>& building) override;
    bool CheckFocusable(const Ref<WorldObject>& object) const override;
    bool CheckFocusable(const Ref<VfBuilding>& building) const override;

private:
    ChartFocus& focus_;
};

}  // namespace tarnwick::chart
