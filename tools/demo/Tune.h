#pragma once

#include <cstdint>
#include <vector>

namespace tarnwick::demo {

constexpr int32_t kTuneRate = 22050;

// A short piece for a music box that can be repeated without a seam.
std::vector<float> PlayTune();

}  // namespace tarnwick::demo
