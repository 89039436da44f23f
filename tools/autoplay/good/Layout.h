// The airport that the good player has in mind, and where in it the next thing goes. He takes only places
// that are free, so whatever else he finds built is left as it is.
#pragma once

#include <optional>

#include "tools/autoplay/good/Words.h"

namespace tarnwick::autoplay::good {

struct Place {
    Location at;  // the anchor
    bool isTurned = false;
};

std::optional<Place> PlaceFor(const ChipModel& model);    // anything but a plant
std::optional<Location> ApronBefore(const Location& at);  // the next piece on the way to a stand or hangar
std::vector<Location> BedsFor(const ChipModel& plant);    // free, or with a plant in them

std::optional<Location> PlaceForRunway();  // the second: its last cell
std::optional<Location> ApronBeforeRunway();

std::optional<Rect> NextHall();  // whose floor could be laid now
bool HasRoomToSpare();           // beside what all places of leisure that are yet to come will take
bool IsCramped();                // nothing large fits in any more without new land

}  // namespace tarnwick::autoplay::good
