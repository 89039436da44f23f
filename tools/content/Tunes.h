// Plays the sound sources of the content: notes for a few simple voices. content/README.md tells how to write
// them.
#pragma once

#include "tools/content/Source.h"

namespace tarnwick::content {

constexpr int32_t kSoundRate = 22050;  // samples a second

std::vector<float> PlayTune(Source source);

}  // namespace tarnwick::content
