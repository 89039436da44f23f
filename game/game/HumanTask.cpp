/*
 * Packs the arguments of an agent's tasks and adds them to the queue; nothing is carried out here.
 * Where a parameter record is enough, AddTask takes it. Otherwise a Task is built by hand from
 * separate arrays of ints, longs, floats and strings, with null for those it doesn't use.
 */
#include "game/game/HumanTask.h"

#include "framework/map/VfMapChip.h"
#include "game/map/Building.h"

namespace tarnwick::game {

using Ints = Array<int32_t>;
using Longs = Array<int64_t>;
using velto::teskel::task::Pack;
using velto::teskel::type::Dir;

namespace {

// A task holds the facility's model and cell instead of a reference; null becomes three times -1.
parameters::Facility NameOf(const Ref<map::Building>& facility) {
    if (!facility) return {-1, -1, -1};
    return {facility->ModelId(), facility->xi_, facility->yi_};
}

}  // namespace

void HumanTask::AddPasserRoute(int32_t xi, int32_t yi, const Location& gatePoint, bool gate, bool force,
                               int32_t x, int32_t y) {
    const Location at = gatePoint.IsEmpty() ? Location(-1, -1) : gatePoint;
    AddTask(ID_PASSER_ROUTE, parameters::PasserRoute{xi, yi, gate, force, at.Xi, at.Yi, {x, y}});
}

// In a mirrored building the directions run backwards: 0 becomes LEFT, and LEFT becomes 0.
void HumanTask::AddDir(int32_t dir, const Building& building) {
    AddDir(building.GetRotation() == building.GetRotationBase() ? dir : Dir::LEFT - dir);
}

void HumanTask::AddOpenWait(int64_t gameTime) {
    Add(New<Task>(ID_OPEN_WAIT, Ints(0), Longs::Of({gameTime}), nullptr, nullptr, nullptr));
}

void HumanTask::AddPaySatisfaction(const Ref<Building>& facility, int32_t delay, bool special) {
    AddTask(ID_PAY_SATISFACTION, parameters::PaySatisfaction{NameOf(facility), delay, special});
}

void HumanTask::AddPayCharge(const Ref<Building>& facility, int32_t delay) {
    AddTask(ID_PAY_CHARGE, parameters::PayCharge{NameOf(facility), delay});
}

// The id travels among the longs, because the caller's argi takes up the ints whole.
void HumanTask::AddEvent(int32_t id, const String& args, const Ints& argi) {
    Add(New<Task>(ID_EVENT, argi, Longs::Of({id}), nullptr, Array<String>::Of({args}), nullptr));
}

// Same task id and same packed ints as the overload with `stop`, here false; the speed goes beside
// them as the only float.
void HumanTask::AddTaxing(int32_t x, int32_t y, float speed) {
    const Ints way = Pack<int32_t>(parameters::Taxing{{x, y}, false});
    Add(New<Task>(ID_TAXING, way, nullptr, Array<float>::Of({speed}), nullptr, nullptr));
}

void HumanTask::AddWithAgent(const Id& id, int64_t agentId) {
    Add(New<Task>(id, nullptr, Longs::Of({agentId}), nullptr, nullptr, nullptr));
}

}  // namespace tarnwick::game
