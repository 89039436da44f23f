// A language that needs more room than English, as most do: what is too narrow for it shows before a
// translator finds it.
#pragma once

#include "base/Array.h"

namespace tarnwick::trial {

// A whole language pack, made from the game's own template, in which every text is a third longer.
Bytes LongerTexts();

}  // namespace tarnwick::trial
