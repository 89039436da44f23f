#include "game/data/people/InterestData.h"

#include "game/data/facilities/ChipModel.h"

namespace tarnwick::data {

const std::vector<ChipModel*>& InterestData::GetModels(int32_t eventId) {
    std::vector<ChipModel*>& models = eventModels_[eventId];
    // Filled at the first request for an id and kept until the next load. A negative id gets an
    // entry too, which stays empty.
    if (eventId >= 0 && models.empty()) models.push_back(&ChipModel::Get(eventId));
    return models;
}

}  // namespace tarnwick::data
