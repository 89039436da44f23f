/*
 * Names, copies and searches the regular flight plans, and reads and writes them as part of the
 * save record.
 */
#include "game/game/flights/FlightSchedule.h"

#include "game/Macro.h"
#include "game/data/flights/CityData.h"
#include "game/game/Fields.h"

namespace tarnwick::game {

using namespace saved;

Ref<FlightSchedule::Plan> FlightSchedule::Plan::Clone() const {
    // The copy has its own list of slots but refers to the same aircraft.
    return New<Plan>(*this);
}

bool FlightSchedule::Plan::Holds(const Airplane& plane) const {
    return std::ranges::find(planes_, &plane, &Ref<Airplane>::Get) != planes_.end();
}

String FlightSchedule::GetPlanName(int32_t index) {
    return index == 0 ? form::Macro::LT(u"定期便Ａ") : form::Macro::LT(u"定期便Ｂ");
}

void FlightSchedule::Describe(Fields& fields) {
    int32_t index = 0;
    fields.List(plans_, 3 * sizeof(int32_t), [&](Ref<Plan>& plan) {
        // The index isn't in the record: it comes from the plan's position, 0 then 1.
        if (fields.AreRead()) plan = New<Plan>(index++);
        fields.IdOrNone<data::CityData>(plan->toCity_);
        fields.List(plan->planes_, sizeof(int64_t), [&](Ref<Airplane>& slot) { fields.Plane(slot); });
        fields(plan->processIndex_);
    });
}

}  // namespace tarnwick::game
