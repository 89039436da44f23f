#include "host/Utf16.h"

#include <SDL_stdinc.h>

#include <memory>

namespace tarnwick::host {

namespace {

// Converts a text between two encodings. `bytes` includes the zero at its end. Null when the text isn't
// valid.
using Converted = std::unique_ptr<char, decltype(&::SDL_free)>;

Converted Convert(const char* to, const char* from, const void* text, size_t bytes) {
    return {::SDL_iconv_string(to, from, static_cast<const char*>(text), bytes), ::SDL_free};
}

}  // namespace

std::u16string Utf16(const std::string& utf8) {
    const Converted converted = Convert("UTF-16LE", "UTF-8", utf8.c_str(), utf8.size() + 1);
    return converted ? reinterpret_cast<const char16_t*>(converted.get()) : u"";
}

std::string Utf8(std::u16string_view utf16) {
    const std::u16string whole(utf16);
    const Converted converted =
        Convert("UTF-8", "UTF-16LE", whole.c_str(), (whole.size() + 1) * sizeof(char16_t));
    return converted ? converted.get() : "";
}

}  // namespace tarnwick::host
