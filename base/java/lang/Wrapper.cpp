/*
 * Reads numbers from text on top of std::from_chars. ParseInteger reads at 64 bits first and then
 * checks that the value fits the wanted width. ParseReal takes off the sign and the commas itself,
 * since from_chars knows neither a sign at the end nor grouped digits. Errors quote the text as
 * the caller gave it.
 */
#include "base/java/lang/Wrapper.h"

#include <charconv>
#include <string>

namespace tarnwick::java::lang {
namespace {

[[noreturn]] void ThrowNoNumber(const String& text) {
    throw FormatException(u"no number: " + text);
}

// The value that the lowest bits stand for, the highest of them being the sign.
int64_t Narrow(uint64_t value, int32_t bits) {
    // The left shift drops the higher bits and the right shift copies the sign down: 0xFF in 8
    // bits becomes -1, 0x7F stays 127. `bits` must be from 1 to 64.
    return static_cast<int64_t>(value << (64 - bits)) >> (64 - bits);
}

template <class T>
T ParseDigits(const String& text, const char* begin, const char* end, int radix) {
    T value = 0;
    const auto [rest, error] = std::from_chars(begin, end, value, radix);
    // Leftover characters are tested before the range, so twenty nines followed by an "x" are no
    // number rather than too large.
    if (error == std::errc::invalid_argument || rest != end) ThrowNoNumber(text);
    if (error != std::errc()) throw OverflowException(u"too large: " + text);
    return value;
}

}  // namespace

int64_t ParseInteger(const String& text, int32_t radix, int32_t bits) {
    if (radix == 16) {
        if (text.IsNull()) ThrowNullReference();
        const std::string digits = text.ToUtf8();
        const auto value = ParseDigits<uint64_t>(text, digits.data(), digits.data() + digits.size(), 16);
        if (bits < 64 && value >> bits != 0) throw OverflowException(u"too large: " + text);
        return Narrow(value, bits);
    }
    const std::string digits = text.Trim().ToUtf8();
    // from_chars takes a minus but no plus, so one plus is skipped. Without the second test "+-5"
    // would be read as -5.
    const bool plus = digits.starts_with('+') && !digits.starts_with("+-");
    const auto value = ParseDigits<int64_t>(text, digits.data() + plus, digits.data() + digits.size(), 10);
    // A value fits only if narrowing leaves it unchanged: 200 in eight bits comes back as -56 and
    // is refused.
    if (value != Narrow(static_cast<uint64_t>(value), bits)) throw OverflowException(u"too large: " + text);
    return value;
}

double ParseReal(const String& text) {
    std::string number = text.Trim().ToUtf8();
    bool negative = false;
    const auto isSign = [&](char c) {
        negative = c == '-';
        return c == '-' || c == '+';
    };
    // Only one sign is taken, the front one first: "5-" is -5, but in "-5-" the last minus stays
    // and fails in the loop below.
    if (!number.empty() && isSign(number.front())) {
        number.erase(0, 1);
    } else if (!number.empty() && isSign(number.back())) {
        number.pop_back();
    }

    std::string digits;
    bool point = false;
    for (const char c : number) {
        // Commas count for nothing between the first digit and the point, so "1,234.5" becomes
        // "1234.5"; ",5" and "1.2,3" are refused.
        if (c == ',' && !point && !digits.empty()) continue;
        if (c == '.' ? point : c < '0' || c > '9') ThrowNoNumber(text);
        point |= c == '.';
        digits += c;
    }
    double value = 0;
    const char* end = digits.data() + digits.size();
    const auto [rest, error] = std::from_chars(digits.data(), end, value, std::chars_format::fixed);
    if (error == std::errc::invalid_argument || rest != end) ThrowNoNumber(text);
    // from_chars also refuses a number that is too close to zero. That one is no error here: all its digits
    // before the point are zeros.
    if (error != std::errc() && digits.find_first_of("123456789") < digits.find('.'))
        throw OverflowException(u"too large: " + text);
    return negative ? -value : value;
}

}  // namespace tarnwick::java::lang
