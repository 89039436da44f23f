// Plays the sound sources of the content: notes for a few simple voices. content/README.md tells how to write
// them.
#pragma once

#include "tools/content/Source.h"

namespace tarnwick::content {

constexpr int32_t kSoundRate = 22050;  // samples a second

struct Sound {
    int32_t channels;
    std::vector<float> samples;  // from -1 to 1, those of the channels in turn
};

Sound PlayTune(Source source);

}  // namespace tarnwick::content
