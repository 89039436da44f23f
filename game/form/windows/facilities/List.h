// What the lists of models and of single facilities have in common.
#pragma once

#include "game/form/windows/shared/Facilities.h"

namespace tarnwick::form {

namespace facility_list {
enum Page : int32_t { kFigures, kTakings, kSlots, kPages };
}

inline String PartsCaption() {
    return SubForm::LT(u"施設用品 ").Trim();
}

constexpr int32_t kSlotWidth = 16;
void DrawPartSlot(Graphics& g, int32_t x, int32_t rowTop, const game::Parts* part);  // null leaves it empty

}  // namespace tarnwick::form
