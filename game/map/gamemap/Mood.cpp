// How far the mood of a garden reaches, and how it is given to facilities and runways.
#include <algorithm>
#include <cmath>
#include <map>

#include "game/data/facilities/ChipModel.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using velto::framework::map::HasCells;

// Measures how much of a garden's mood arrives at a cell or a building, and hands the moods out
// across the map. DistanceBetween yields 0 for rectangles that overlap, 1 for direct neighbours
// and NaN if one of them has no cells; RatioAt turns that into a percentage. UpdateMood runs the
// whole round in a fixed order: environment mood, gardens, facilities flagged MOOD_EFFECT,
// runways, and last the reset of the quality cache.
float DistanceBetween(const Rect& a, const Rect& b) {
    if (!HasCells(a) || !HasCells(b)) return std::nanf("");
    const int32_t across = std::max({a.X - b.Right() + 1, b.X - a.Right() + 1, 0});
    const int32_t down = std::max({a.Y - b.Bottom() + 1, b.Y - a.Bottom() + 1, 0});
    return std::sqrt(static_cast<float>(across * across + down * down));
}

// Cells that touch the garden get its whole mood. Further away it either fades over the garden's range, or is
// the same up to its end.
int32_t RatioAt(const ChipModel& model, float distance) {
    const float beyond = distance - 1, range = static_cast<float>(model.moodRange_);
    if (beyond < 0) return 100;
    // Written as a negation so that NaN, for which the comparison is false, also ends here with 0.
    if (!(beyond < range)) return 0;
    // With a range of 4, a distance of 3 is 2 beyond, which gives 100 - 100 * 2 / 4 = 50; a garden
    // without moodReduce_ gives 100 there.
    const int32_t ratio = ToInt(100 - 100 * beyond / range);
    return ratio > 0 && !model.moodReduce_ ? 100 : ratio;
}

}  // namespace

// The rank picks the entry of the table, and ranks past its end use the last one. A ratio of 50
// makes 15 of a mood of 30, and a share is at least 1, however small the product.
int32_t GameMap::EnvMoodShare(int32_t rank, int32_t mood) {
    const int32_t ratio = ENVMOOD_RATIOS[std::clamp<int32_t>(rank, 0, std::ssize(ENVMOOD_RATIOS) - 1)];
    return std::max(ToInt(static_cast<float>(ratio) * static_cast<float>(mood) / 100), 1);
}

void GameMap::UpdateEnvironmentMood() {
    envMood_ = 0;
    for (const ChipModel* model : ChipModel::allRangeMoods_) {
        float sum = 0;
        for (int32_t rank = 0, finished = GetFinishedNum(model->id_); rank < finished; rank++)
            sum += static_cast<float>(EnvMoodShare(rank, model->GetMood()));
        envMood_ += sum;
    }
}

// The mood of gardens is worked out first, because the others get theirs from them.
void GameMap::UpdateMood(bool show) {
    UpdateEnvironmentMood();
    // Benches are worked out below; this is the mood that they had before.
    std::map<const Building*, int32_t> seats;
    for (const auto& garden : ActiveFacilities(ChipModel::FLAG_GARDEN)) {
        const ChipModel& model = garden->Model();
        if (model.id_ == ChipModel::ID_STOOL) continue;
        if (model.type_ == ChipModel::TYPE_BENCH) {
            // The old mood is kept for the next loop before mood_ falls back to the model's value.
            // Otherwise that loop would pass on the reset value as the bench's previous mood.
            seats[garden.Get()] = garden->GetMood();
            garden->mood_ = model.mood_;
        } else {
            garden->UpdateMood(show);
        }
    }
    for (const auto& facility : ActiveFacilities(ChipModel::FLAG_MOOD_EFFECT)) {
        const auto seat = seats.find(facility.Get());
        facility->UpdateMood(show, seat == seats.end() ? facility->GetMood() : seat->second);
    }
    for (const auto& runway : runways_)
        runway->UpdateMood(show);
    ResetQualityCache();
}

float GameMap::GetMoodEffectDistance(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                     const VfMapChip& target) {
    return DistanceBetween(Footprint(envLoc.Xi, envLoc.Yi, envModel.GetSize(envFrame)),
                           {target.Xi(), target.Yi(), 1, 1});
}

float GameMap::GetMoodEffectDistance(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                     const VfBuilding& target) {
    return DistanceBetween(Footprint(envLoc.Xi, envLoc.Yi, envModel.GetSize(envFrame)),
                           target.GetFootprint());
}

int32_t GameMap::GetMoodEffectRatio(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                    const VfMapChip& target) {
    return RatioAt(envModel, GetMoodEffectDistance(envLoc, envModel, envFrame, target));
}

int32_t GameMap::GetMoodEffectRatio(const Location& envLoc, const ChipModel& envModel, int32_t envFrame,
                                    const VfBuilding& target) {
    return RatioAt(envModel, GetMoodEffectDistance(envLoc, envModel, envFrame, target));
}

bool GameMap::CheckBack(const Location& envLoc, const ChipModel& envModel, int32_t /*envFrame*/,
                        const VfBuilding& target) {
    const Rect site = target.GetFootprint();
    // envLoc is the lower right cell of the garden, so if it lies left of the site or above it,
    // the whole garden does.
    return envModel.moodLowHeight_ && target.Check(ChipModel::FLAG_VISIT) &&
           (envLoc.Xi < site.X || envLoc.Yi < site.Y);
}

}  // namespace tarnwick::map
