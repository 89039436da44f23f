// Who walks on the map of the demonstration.
#pragma once

#include "framework/map/objects/MapObject.h"

namespace tarnwick::demo {

class Person : public velto::framework::map::objects::MapObject {
protected:
    using VfBuilding = velto::framework::map::VfBuilding;
    using VfMap = velto::framework::map::VfMap;

    Person(const Ref<VfMap>& map, int32_t clothes);

    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;

private:
    const int32_t clothes_;
    int32_t steps_ = 0;
};

// Comes from the street, queues at the counter, uses one more facility and leaves.
class Traveller : public Person {
public:
    Traveller(const Ref<VfMap>& map, int32_t number);

private:
    void AddVisit(const Ref<VfBuilding>& building, int32_t group);
    bool DoTask(TaskController&, Task& task, bool& finish) override;

    const int32_t number_;
};

// Walks round and round a building, and tells at which of its corners he rests.
class Watchman : public Person {
public:
    Watchman(const Ref<VfMap>& map, const VfBuilding& building);

private:
    void OnUpdate() override;
    void OnDynamicRender(Graphics& g) override;

    const velto::teskel::type::Rect round_;  // its cells
    size_t corner_ = 0;
};

}  // namespace tarnwick::demo
