// What is told when a tour meets a story of its city, and when the friendship reaches its goal.
#pragma once

#include <cstdint>

namespace tarnwick::data {
class CityData;
class CityEvent;
}  // namespace tarnwick::data

namespace tarnwick::game::stories {

void Tell(const data::CityEvent& story);
void CelebrateGoal(const data::CityData& city, int32_t eventId);

}  // namespace tarnwick::game::stories
