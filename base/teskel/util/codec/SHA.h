// The digests SHA-1 and SHA-256, as hexadecimal digits in small letters.
#pragma once

#include <span>

#include "base/String.h"

namespace tarnwick::velto::teskel::util {

class SHA {
public:
    static String Of1(std::span<const uint8_t> data);
    static String Of256(std::span<const uint8_t> data);
};

}  // namespace tarnwick::velto::teskel::util
