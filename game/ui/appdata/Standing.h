// What the airport's figures can't exceed, whatever the content says.
#pragma once

#include <cstdint>

namespace tarnwick::ui {

constexpr int32_t kMostPopularity = 1'000'000;  // each morning books its visitors by it

}  // namespace tarnwick::ui
