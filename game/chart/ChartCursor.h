// The cursor of the route chart, and the wrapper through which it can keep an aircraft in focus: those on the
// chart are no objects of its world.
#pragma once

#include "framework/map/Cursor.h"
#include "framework/world/objects/WorldObject.h"

namespace tarnwick::form {
class ChartForm;
}

namespace tarnwick::chart {

class ChartObject : public velto::framework::world::objects::WorldObject {
public:
    explicit ChartObject(const Ref<Object>& obj) : obj_(obj) {}

    // Whether the first stands for the second, or both are null.
    static bool Equals(const Ref<ChartObject>& obj1, const Ref<Object>& obj2) {
        return obj1 && obj2 ? obj1->obj_ == obj2 : !obj1 && !obj2;
    }

    Ref<Object> obj_;  // a city or an aircraft
};

// The focus is the screen's, which takes the cursor off the map when it leaves.
class ChartCursor : public velto::framework::map::Cursor {
    using VfBuilding = velto::framework::map::VfBuilding;

public:
    ChartCursor(velto::framework::map::VfMap& map, form::ChartForm& screen) : Cursor(map), screen_(screen) {}

    Ref<WorldObject> FocusObject() const override;
    void SetFocusObject(const Ref<WorldObject>& object) override;
    Ref<VfBuilding> FocusBuilding() const override;
    void SetFocusBuilding(const Ref<VfBuilding>& building) override;
    bool CheckFocusable(const Ref<WorldObject>& object) const override;
    bool CheckFocusable(const Ref<VfBuilding>& building) const override;

private:
    form::ChartForm& screen_;
};

}  // namespace tarnwick::chart
