#pragma once

#include <string>

namespace tarnwick::host {

// Text that came from a file or the machine, as the interfaces of drawing and input take it.
std::u16string Utf16(const std::string& utf8);

}  // namespace tarnwick::host
