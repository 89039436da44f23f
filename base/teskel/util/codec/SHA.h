// The digests SHA-1 and SHA-256, as hexadecimal digits in small letters.
#pragma once

#include "base/String.h"
#include "host/Digest.h"

namespace tarnwick::velto::teskel::util {

class SHA {
public:
    static String Of1(std::span<const uint8_t> data) { return String::FromUtf8(host::Digest("SHA1", data)); }
    static String Of256(std::span<const uint8_t> data) {
        return String::FromUtf8(host::Digest("SHA256", data));
    }
};

}  // namespace tarnwick::velto::teskel::util
