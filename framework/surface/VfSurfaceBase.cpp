/*
 * Works out how much of the view's lower edge the pad's soft keys cover and cuts spans to the
 * strip between them. Key width follows from the pad's style, and strip and cut follow from that
 * width; nothing is cached.
 */
#include "framework/surface/VfSurfaceBase.h"

#include <algorithm>

#include "framework/surface/VfGamePad.h"
#include "framework/surface/VfGameView.h"

namespace tarnwick::velto::framework::surface {

using Styles = VfGamePad::Styles;

namespace {

constexpr int32_t kKeyWidth = 62, kTinyKeyWidth = 44, kKeyHeight = 39;
constexpr int32_t kWindowWidth = 220;  // the keys in the corners share what a window leaves of the view

Styles PadStyle() {
    const VfGamePad* pad = VfGamePad::GetInstance();
    return pad ? pad->Style : Styles::Plain;
}

template <class Number>
void CutToStrip(Number& x, Number& width) {
    int32_t stripX = 0, stripWidth = 0;
    PadRoom::GetBottomSize(stripX, stripWidth);
    // The right end is taken before x moves, since width counts from the old x. In a strip from 39
    // to 261, x 0 and width 100 become 39 and 61.
    const Number right = std::min(x + width, static_cast<Number>(stripX + stripWidth));
    x = std::max(x, static_cast<Number>(stripX));
    width = right - x;
}

}  // namespace

int32_t PadRoom::GetSideSoftScale() {
    if (PadStyle() != Styles::Overlap) return 100;
    // A view 300 wide leaves 80 for two keys: 80 * 100 / 124 is 64 percent, so each is 39 wide.
    // From 344 on it is 100.
    return std::min(100, (VfGameView::Instance().GetGameWidth() - kWindowWidth) * 100 / (2 * kKeyWidth));
}

int32_t PadRoom::GetSideSoftWidth() {
    if (PadStyle() == Styles::Tiny) return kTinyKeyWidth;
    return PadStyle() == Styles::Overlap ? GetSideSoftScale() * kKeyWidth / 100 : 0;
}

int32_t PadRoom::GetSideSoftHeight() {
    const VfGamePad* pad = VfGamePad::GetInstance();
    if (!pad || !pad->IsOverlapStyle()) return 0;
    const float ratio = pad->scaleRatio_ * kKeyHeight / VfGameView::Instance().scaleRatio_;
    return ToInt(ratio + 0.01f) * GetSideSoftScale() / 100;
}

void PadRoom::GetBottomSize(int32_t& x, int32_t& width) {
    x = GetSideSoftWidth();
    width = VfGameView::Instance().GetGameWidth() - 2 * x;
}

void PadRoom::AdjustBottomSize(int32_t& x, int32_t& width) {
    CutToStrip(x, width);
}

void PadRoom::AdjustBottomSize(float& x, float& width) {
    CutToStrip(x, width);
}

}  // namespace tarnwick::velto::framework::surface
