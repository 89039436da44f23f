/*
 * Cuts the text at the signs that stay or become "+", and writes the bytes of each run between
 * them as escapes.
 */
#include "base/java/net/URLEncoder.h"

#include "base/java/lang/Encoding.h"

namespace tarnwick::java::net {

String URLEncoder::Encode(const String& s, const String& encoding) {
    constexpr std::u16string_view kDigits = u"0123456789ABCDEF";
    std::u16string encoded;
    for (size_t start = 0; start < s.View().size();) {
        const size_t sign = std::min(s.View().find_first_of(u" *-._", start), s.View().size());
        for (const uint8_t byte : lang::Encode(String(s.View().substr(start, sign - start)), encoding))
            encoded.append({u'%', kDigits[byte >> 4], kDigits[byte & 15]});
        if (sign < s.View().size()) encoded += s.View()[sign] == u' ' ? u'+' : s.View()[sign];
        // May go one past the text's size, which also ends the loop: for "a b" `start` is 0, 2 and
        // 4.
        start = sign + 1;
    }
    return String(encoded);
}

}  // namespace tarnwick::java::net
