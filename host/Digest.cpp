/*
 * Hashes the bytes with the OpenSSL digest of the given name and spells each byte as two digits,
 * high half first.
 */
#include "host/Digest.h"

#include <openssl/evp.h>

#include <stdexcept>

namespace tarnwick::host {

std::string Digest(const char* method, std::span<const uint8_t> bytes) {
    uint8_t digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    // An unknown name yields a null method, which makes EVP_Digest fail.
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_get_digestbyname(method), nullptr))
        throw std::runtime_error(std::string("This system has no ") + method);
    std::string digits;
    for (const uint8_t byte : std::span(digest, length)) {
        digits += "0123456789abcdef"[byte >> 4];
        digits += "0123456789abcdef"[byte & 15];
    }
    return digits;
}

}  // namespace tarnwick::host
