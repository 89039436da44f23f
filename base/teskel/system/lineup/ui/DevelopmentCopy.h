// Keeps the sources of "lineup.dat" as new as the server's lineup, while a developer runs the editor build.
// Nothing happens in other builds, or without the folder of those sources.
#pragma once

#include "base/Array.h"

namespace tarnwick::velto::teskel::system::lineup::ui::development {

void CopyList(const Bytes& list, const Bytes& stamp);
void CopyBanner(const String& name);  // downloads it, unless it is there

}  // namespace tarnwick::velto::teskel::system::lineup::ui::development
