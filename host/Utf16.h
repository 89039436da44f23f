#pragma once

#include <string>
#include <string_view>

namespace tarnwick::host {

// Text that came from a file or the machine, as the interfaces of drawing and input take it.
std::u16string Utf16(const std::string& utf8);

// The other way, for the log and for files.
std::string Utf8(std::u16string_view utf16);

}  // namespace tarnwick::host
