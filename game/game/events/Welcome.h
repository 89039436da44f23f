// How the visit of an invited guest begins, or of a tour: with the satisfaction that the mood of the airport
// makes. `quest` is the request that has brought them.
#pragma once

#include <cstdint>

namespace tarnwick::data {
class QuestData;
}

namespace tarnwick::game {

class Human;

namespace welcome {

constexpr int32_t kPleased = 5;  // the least that makes a good impression

int32_t PickGain(const data::QuestData& quest, const Human& guest, int32_t mood);
void Please(const data::QuestData& quest, Human& guest,
            int32_t gain);  // with all of his tour, who have a flight to catch
void Comment(const data::QuestData& quest, const Human& guest, int32_t guestEvent, int32_t tourEvent);

}  // namespace welcome
}  // namespace tarnwick::game
