/*
 * Turns bytes into Base64 digits and back through a shift register: bits enter at the low end and
 * are taken from the top of what is pending. Decoding works in groups of four digits and gives
 * null at the first thing that doesn't fit.
 */
#include "base/teskel/util/codec/Base64.h"

namespace tarnwick::velto::teskel::util {

namespace {

constexpr std::u16string_view kAlphabet = u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr int kBitsPerDigit = 6;

template <class Container>
String EncodeBytes(const Container& bytes) {
    std::u16string text;
    uint32_t bits = 0;  // the lowest `pending` of them are still to be written
    int pending = 0;
    for (const auto byte : bytes) {
        bits = bits << 8 | static_cast<uint8_t>(byte);
        for (pending += 8; pending >= kBitsPerDigit;) {
            pending -= kBitsPerDigit;
            text += kAlphabet[bits >> pending & 63];
        }
    }
    // The last bits are filled up with zeros on the right. The single byte 77 gives 19, a T, and
    // leaves the bits 01, which become 16, a Q; padding makes it TQ==.
    if (pending > 0) text += kAlphabet[bits << (kBitsPerDigit - pending) & 63];
    while (text.size() % 4 != 0)
        text += u'=';
    return String(text);
}

bool IsSpace(char16_t unit) {
    return unit == u' ' || unit == u'\t' || unit == u'\r' || unit == u'\n';
}

}  // namespace

String Base64::Encode(const Bytes& bytes) {
    return EncodeBytes(bytes);
}

String Base64::Encode(const String& str) {
    str.Length();  // a null text is an error, not an empty one
    return EncodeBytes(str.ToUtf8());
}

Bytes Base64::Decode(const String& str) {
    std::vector<uint8_t> bytes;
    uint32_t bits = 0;
    int digits = 0, paddings = 0;
    for (const char16_t unit : str.ViewOrEmpty()) {
        if (IsSpace(unit)) continue;
        const size_t value = kAlphabet.find(unit);
        // After padding only more padding may follow, so two padded texts in a row are refused.
        if (unit != u'=' && (value == std::u16string_view::npos || paddings > 0)) return nullptr;
        paddings += unit == u'=';
        // Padding enters as zeros, so a full group is 24 bits wide whatever it holds.
        bits = bits << kBitsPerDigit | static_cast<uint32_t>(unit == u'=' ? 0 : value);
        if (++digits % 4 != 0) continue;
        if (paddings > 2) return nullptr;
        // Each padding sign takes one byte off the group: TQ== has two, and only the top byte, 77,
        // is kept.
        for (int i = 0; i < 3 - paddings; i++)
            bytes.push_back(static_cast<uint8_t>(bits >> (16 - 8 * i)));
    }
    // A null text ran through the loop as an empty one and is told apart here; an empty text gives
    // an empty block.
    if (str.IsNull() || digits % 4 != 0) return nullptr;
    return Bytes::Of(bytes);
}

Bytes Base64::Decode(const Bytes& bytes) {
    return Decode(String::FromUtf8({reinterpret_cast<const char*>(bytes.begin()), bytes.Span().size()}));
}

}  // namespace tarnwick::velto::teskel::util
