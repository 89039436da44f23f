#include "game/map/MoodTally.h"

#include <algorithm>

#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {

using data::ChipModel;

MoodTally::MoodTally(GameMap& map) : map_(map), shared_(map.envMood_) {}

std::vector<Building*> MoodTally::GardensAround(const Rect& cells) const {
    const velto::teskel::type::RectF area(cells);
    std::vector<Building*> gardens;
    for (Building* garden : map_.bspGardenMap_->GetRange(area.X, area.Y, area.Width, area.Height)) {
        if (!garden->IsConstructing()) gardens.push_back(garden);
    }
    return gardens;
}

// A bench is a garden, too, and gets mood from other gardens. It only gives its own mood, because otherwise
// it would return to them what it got from them.
int32_t MoodTally::MoodOf(const Building& garden) {
    const ChipModel& model = garden.Model();
    return model.type_ == ChipModel::TYPE_BENCH ? model.GetMood() : garden.GetMood();
}

void MoodTally::Add(const Building& garden, int32_t ratio, int32_t sharedMood) {
    if (ratio < 1) return;
    const int32_t mood = MoodOf(garden);
    const int32_t gain = std::max(ratio * mood / 100, std::min(1, mood / 2));
    near_ += gain;
    if (!garden.Model().moodAllRange_) return;

    // A garden whose mood reaches the whole airport counts here as a near one, so its share in the airport's
    // mood is subtracted. If there are several of its model, the smallest share goes first.
    const int32_t rank = map_.GetModelNum(garden.ModelId()) - ++met_[garden.ModelId()];
    shared_ -= static_cast<float>(std::min(GameMap::EnvMoodShare(rank, sharedMood), gain));
}

}  // namespace tarnwick::map
