// Adds up the mood that a facility or a runway gets from gardens near it and from the whole airport. A garden
// that gives mood to the whole airport, and is also near, counts only once.
#pragma once

#include <map>
#include <vector>

#include "game/map/Words.h"

namespace tarnwick::map {

// Whether it is in or near the view, so that a balloon over it would be seen.
bool IsNearView(const Building& facility);

class MoodTally {
public:
    explicit MoodTally(GameMap& map);

    std::vector<Building*> GardensAround(const Rect& cells) const;  // finished ones whose mood may reach them
    static int32_t MoodOf(const Building& garden);                  // the mood that it gives to others

    // `ratio` percent of the garden's mood arrive. Its share in the mood of the whole airport is worked out
    // from `sharedMood`.
    void Add(const Building& garden, int32_t ratio, int32_t sharedMood);
    int32_t Total() const { return near_ + ToInt(shared_); }

private:
    GameMap& map_;
    int32_t near_ = 0;
    float shared_;
    std::map<int32_t, int32_t> met_;  // by model, of those that are felt everywhere
};

}  // namespace tarnwick::map
