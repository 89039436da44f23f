#include "game/game/flights/FlightSchedule.h"

#include "game/Macro.h"
#include "game/data/flights/CityData.h"
#include "game/game/Saved.h"

namespace tarnwick::game {

using namespace saved;

bool FlightSchedule::Plan::Holds(const Airplane& plane) const {
    return std::ranges::find(planes_, &plane, &Ref<Airplane>::Get) != planes_.end();
}

String FlightSchedule::GetPlanName(int32_t index) {
    return index == 0 ? form::Macro::LT(u"定期便Ａ") : form::Macro::LT(u"定期便Ｂ");
}

void FlightSchedule::Serialize(OutputStream& stream) const {
    WriteList(stream, plans_, [](OutputStream& out, const Ref<Plan>& plan) {
        StreamUtil::WriteInt(out, plan->toCity_);
        WriteList(out, plan->planes_, WriteAirplane);
        StreamUtil::WriteInt(out, plan->processIndex_);
    });
}

void FlightSchedule::Deserialize(InputStream& stream) {
    int32_t index = 0;
    plans_ = ReadList(stream, 3 * sizeof(int32_t), [&](InputStream& in) {
        const Ref<Plan> plan = New<Plan>(index++);
        plan->toCity_ = ReadIdOrNone<data::CityData>(in);
        plan->planes_.resize(StreamUtil::ReadCount(in, sizeof(int64_t)));
        for (Ref<Airplane>& slot : plan->planes_)
            ReadAirplane(in, plan, slot);
        plan->processIndex_ = StreamUtil::ReadInt(in);
        return plan;
    });
}

}  // namespace tarnwick::game
