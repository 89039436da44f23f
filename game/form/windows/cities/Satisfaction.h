// The bar that shows how pleased a tour group is, on its way out and when it is back.
#pragma once

#include "game/form/windows/WindowKind.h"

namespace tarnwick::form::satisfaction {

constexpr int32_t kBarWidth = 100;

// Its face smiles from the first of these on, and beams from the second.
struct Moods {
    int32_t smiles, beams;

    int32_t FaceOf(int32_t value) const { return (value >= smiles) + (value >= beams); }
};

void DrawBar(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t max, int32_t face);

}  // namespace tarnwick::form::satisfaction
