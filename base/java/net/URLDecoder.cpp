/*
 * Turns percent-encoded text back into plain text by gathering the bytes of the escapes and of the
 * runs between them in order, then decoding them all in one go.
 */
#include "base/java/net/URLDecoder.h"

#include <charconv>

#include "base/java/lang/Encoding.h"

namespace tarnwick::java::net {
namespace {

uint8_t EscapedByte(std::u16string_view text) {
    const std::string digits = String(text.substr(1, 2)).ToUtf8();
    uint8_t byte = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), byte, 16);
    // A text that ends too early fails here as well: "%4" stops after one digit.
    if (end != digits.data() + 2) throw FormatException(u"no escape: " + String(text.substr(0, 3)));
    return byte;
}

}  // namespace

String URLDecoder::Decode(const String& s, const String& encoding) {
    // Done before the escapes are read, so that an escaped plus remains one: "a%2Bb+c" becomes
    // "a+b c".
    const String text = s.Replace(u"+", u" ");
    // All bytes first: those of one character may be spread over several escapes.
    std::vector<uint8_t> bytes;
    for (std::u16string_view rest = text.View(); !rest.empty();) {
        if (rest[0] == u'%') {
            bytes.push_back(EscapedByte(rest));
            rest.remove_prefix(3);
            continue;
        }
        const std::u16string_view plain = rest.substr(0, rest.find(u'%'));
        const Bytes encoded = lang::Encode(String(plain), encoding);
        bytes.insert(bytes.end(), encoded.begin(), encoded.end());
        rest.remove_prefix(plain.size());
    }
    return lang::Decode(bytes, encoding);
}

}  // namespace tarnwick::java::net
