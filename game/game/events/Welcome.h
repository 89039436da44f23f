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

// How satisfied the guest will be at first: more with a better mood, less for a harder request.
int32_t PickGain(const data::QuestData& quest, const Human& guest, int32_t mood);
// Gives that satisfaction, and lets the guest comment on it. For a tour, all members get it, and seats on the
// flight of the tour.
void Please(const data::QuestData& quest, Human& guest, int32_t gain);
void Comment(const data::QuestData& quest, const Human& guest, int32_t guestEvent, int32_t tourEvent);

}  // namespace welcome
}  // namespace tarnwick::game
