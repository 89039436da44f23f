#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "host/files/Files.h"

namespace tarnwick::host {

// The pixels of a picture file: packed ARGB, row after row from the bottom, as textures hold them. Textures
// read and write their files through these two functions.
struct Picture {
    int32_t width = 0, height = 0;
    std::vector<int32_t> argb;

    // No texture is larger. A file that promises more is refused before memory is taken for it.
    static constexpr int64_t kMaxSide = 16384;
    static constexpr int64_t kMaxPixels = 64 << 20;
    static bool IsPossible(int64_t width, int64_t height);
};

// The picture in a PNG or a JPEG, or the first one in a GIF. Nothing for other bytes and for damaged files.
std::optional<Picture> ReadPicture(std::span<const uint8_t> file);

// Like ReadPicture(), but of a PNG only the size: its checksums tell that the pixels can be read later.
std::optional<Picture> PeekIntoPicture(std::span<const uint8_t> file);

Bytes WritePng(const Picture& picture);

}  // namespace tarnwick::host
