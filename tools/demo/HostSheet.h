#pragma once

#include <cstddef>

#include "host/drawing/Drawing.h"
#include "host/drawing/Values.h"

namespace tarnwick::demo {

// The mixtures on the host demonstration's sheet: one row for each way of mixing, the same colour in rising
// strength over two grounds. A test takes their colours from the sheet and compares them with the formulas.
struct MixRow {
    const char16_t* name;
    host::DrawState::Blend blend;
};

constexpr MixRow kMixRows[] = {
    {u"Replace", host::DrawState::Blend::Replace},
    {u"Over", host::DrawState::Blend::Over},
    {u"Add", host::DrawState::Blend::Add},
    {u"Dim", host::DrawState::Blend::Dim},
    {u"Subtract over", host::DrawState::Blend::SubtractOver},
    {u"Subtract", host::DrawState::Blend::Subtract},
};
constexpr host::Color kMixColor{0.9f, 0.5f, 0.2f, 1};
constexpr float kMixStrengths[] = {0, 0.25f, 0.5f, 0.75f, 1};
constexpr host::Color kMixGrounds[] = {{0.15f, 0.25f, 0.5f, 1}, {0.7f, 0.8f, 0.6f, 1}};

// In pixels of the natural window, origin top left.
constexpr host::Rect MixAt(size_t row, size_t ground, size_t strength) {
    const auto column = static_cast<float>(ground * std::size(kMixStrengths) + strength);
    return {124 + column * 35, 44 + static_cast<float>(row) * 22, 33, 18};
}

}  // namespace tarnwick::demo
