// The yearly award: the points of the examination make a rank, which has its stars and its prize.
#pragma once

#include <cstdint>

namespace tarnwick::game::award {

int32_t RankOf(int32_t total);
int32_t HalfStarsOf(int32_t rank);
void Publish();  // enters this year's points among the records, and has the prize handed over

}  // namespace tarnwick::game::award
