/*
 * Writes the unsigned bit pattern of an int32 in base 1 << bitsPerDigit; 32 characters are enough,
 * since base 2 needs the most.
 */
#include "base/java/lang/JInteger.h"

#include <charconv>

namespace tarnwick::java::lang {

String JInteger::BitDigits(int32_t value, int32_t bitsPerDigit) {
    char digits[32];
    const auto [end, error] =
        std::to_chars(digits, digits + sizeof digits, static_cast<uint32_t>(value), 1 << bitsPerDigit);
    return String(std::u16string(digits, end));
}

}  // namespace tarnwick::java::lang
