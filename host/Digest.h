// Digests of bytes, as hexadecimal digits in small letters.
#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace tarnwick::host {

std::string Digest(const char* method, std::span<const uint8_t> bytes);  // "MD5", "SHA1" or "SHA256"

}  // namespace tarnwick::host
