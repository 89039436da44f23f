// Adds up what a facility or a runway gets from the gardens near it and from the mood of the whole airport. A
// garden that is felt everywhere counts only once where it is also near.
#pragma once

#include <map>
#include <vector>

#include "game/map/Words.h"

namespace tarnwick::map {

bool IsNearView(const Building& facility);  // so that a balloon over it may be seen

class MoodTally {
public:
    explicit MoodTally(GameMap& map);

    std::vector<Building*> GardensAround(const Rect& cells) const;  // finished ones whose mood may reach them
    static int32_t MoodOf(const Building& garden);                  // that it has to give

    // `ratio` percent of its mood arrive. Its share in the airport's mood is reckoned from `sharedMood`.
    void Add(const Building& garden, int32_t ratio, int32_t sharedMood);
    int32_t Total() const { return near_ + ToInt(shared_); }

private:
    GameMap& map_;
    int32_t near_ = 0;
    float shared_;
    std::map<int32_t, int32_t> met_;  // by model, of those that are felt everywhere
};

}  // namespace tarnwick::map
