// A language that needs more room than English, as most do. With it, boxes that are too narrow are found
// before a translator finds them.
#pragma once

#include "base/Array.h"

namespace tarnwick::trial {

// A whole language pack, made from the game's own template, in which every text is a third longer.
Bytes LongerTexts();

}  // namespace tarnwick::trial
