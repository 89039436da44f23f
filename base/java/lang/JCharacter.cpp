/*
 * Tells whether a UTF-16 unit is a decimal digit by looking for the zero of some script at most
 * nine places below it.
 */
#include "base/java/lang/JCharacter.h"

#include <algorithm>

namespace tarnwick::java::lang {

bool JCharacter::IsDigit(char16_t ch) {
    // The zero of each script. Its other nine digits follow it.
    static constexpr char16_t kZeros[] = {0x0030, 0x0660, 0x06F0, 0x07C0, 0x0966, 0x09E6, 0x0A66, 0x0AE6,
                                          0x0B66, 0x0BE6, 0x0C66, 0x0CE6, 0x0D66, 0x0DE6, 0x0E50, 0x0ED0,
                                          0x0F20, 0x1040, 0x1090, 0x17E0, 0x1810, 0x1946, 0x19D0, 0x1A80,
                                          0x1A90, 0x1B50, 0x1BB0, 0x1C40, 0x1C50, 0xA620, 0xA8D0, 0xA900,
                                          0xA9D0, 0xA9F0, 0xAA50, 0xABF0, 0xFF10};
    // U+0669 passes because it is 0x0660 + 9. U+066A lies past that range and before the next
    // zero, so it fails.
    return std::ranges::any_of(kZeros, [=](char16_t zero) { return ch >= zero && ch <= zero + 9; });
}

}  // namespace tarnwick::java::lang
