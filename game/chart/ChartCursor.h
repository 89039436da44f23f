// The cursor of the route chart, and the wrapper through which it can keep an aircraft in focus: those on the
// chart are no objects of its world.
#pragma once

#include "framework/map/Cursor.h"
#include "framework/world/objects/WorldObject.h"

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

class ChartCursor : public velto::framework::map::Cursor {
public:
    using Cursor::CheckFocusable;
    using Cursor::Cursor;

    bool CheckFocusable(const Ref<velto::framework::map::VfBuilding>& building) const override;
};

}  // namespace tarnwick::chart
