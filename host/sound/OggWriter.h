#pragma once

#include <cstdint>
#include <span>

#include "host/files/Files.h"

namespace tarnwick::host {

// Packs a sound with one or two channels (samples from -1 to 1, the channels in turn) as Ogg Vorbis. For the
// tools that make the game's content: the same samples always give the same bytes.
Bytes EncodeOgg(std::span<const float> samples, int32_t channels, int32_t rate);

}  // namespace tarnwick::host
