#pragma once

#include <memory>
#include <string>

#include "host/drawing/Text.h"
#include "host/files/Files.h"

namespace tarnwick::host {

// A font out of a file. Null when the bytes are no font; Font::Load() is the way to get one by name.
std::shared_ptr<Font> OpenFontFile(std::string name, Bytes file);

}  // namespace tarnwick::host
