#include "host/Utf16.h"

#include <SDL_stdinc.h>

#include <memory>

namespace tarnwick::host {

std::u16string Utf16(const std::string& utf8) {
    const std::unique_ptr<char, decltype(&::SDL_free)> converted(
        ::SDL_iconv_string("UTF-16LE", "UTF-8", utf8.c_str(), utf8.size() + 1), ::SDL_free);
    return converted ? reinterpret_cast<const char16_t*>(converted.get()) : u"";
}

}  // namespace tarnwick::host
