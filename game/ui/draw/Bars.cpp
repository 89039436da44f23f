// Bars, meters, scroll bars and boxes that are made of rectangles.
#include <algorithm>

#include "game/R.h"
#include "game/ui/AppDraw.h"
#include "game/ui/draw/Layers.h"

namespace tarnwick::ui {

using namespace draw;

namespace {

// A scroll bar in its own terms: `along` runs with the thumb, whichever way the bar lies.
struct ScrollBar {
    bool upright;
    int32_t x, y, length, breadth;

    // The only place that knows which way the bar lies: for an upright bar the two axes and the
    // two sizes change places.
    void Fill(Graphics& g, int32_t along, int32_t across, int32_t alongSize, int32_t acrossSize) const {
        if (upright) return g.FillRect(x + across, y + along, acrossSize, alongSize);
        g.FillRect(x + along, y + across, alongSize, acrossSize);
    }

    void Draw(Graphics& g, int32_t value, int32_t maximum, int32_t largeChange, int32_t railColor,
              int32_t thumbColor) const {
        g.SetColor(railColor);
        // The rail is a thin line, with a post across the bar at each end.
        Fill(g, 0, 1, length - 2, 1);
        Fill(g, 0, 0, 1, breadth);
        Fill(g, length - 3, 0, 1, breadth);

        // The maximum is the number of the last row, so there is one row more. With length 100,
        // maximum 19, largeChange 5 and value 10 there are 20 rows, the thumb starts at 50 and is
        // 25 long. Counting at least largeChange rows keeps it within the bar, and at least one
        // row avoids a division by zero.
        const int32_t rows = std::max({maximum, largeChange - 1, 0}) + 1, start = value * length / rows;
        // The thumb is cut off at the end of the bar when the value lies near or beyond the last
        // page.
        const int32_t size = std::min(length * largeChange / rows, length - start);
        if (size < 1) return;
        g.SetColor(thumbColor);
        Fill(g, start, 0, size, breadth);
        // The four corners of the thumb get the colour of the rail, which makes it look rounded.
        // Where both colours are the same, as in the brown bars, this has no visible effect.
        g.SetColor(railColor);
        for (const int32_t along : {start, start + size - 1})
            for (const int32_t across : {0, breadth - 1})
                Fill(g, along, across, 1, 1);
    }
};

constexpr int32_t kScrollBrown = Graphics::GetColorOfRGB(72, 33, 35);

}  // namespace

// The bar is centred on x. Its track is drawn in full first, and the filling then covers part of
// it from the left.
void AppDraw::DrawHumanBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t seb, int32_t value,
                           int32_t max, int32_t color) {
    const int32_t left = x - w / 2;
    R::Com::seb()[seb]->Draw(g, left - 11, y - 5, 0, -1);
    g.FillRect(left - 1, y - 3, w + 2, 6, Graphics::BLACK);
    g.FillRect(left, y - 2, w, 4, value >= max ? Graphics::YELLOW : Graphics::WHITE);
    // A full bar shows the picture for it instead of the filling. A value of 0 with a maximum of 0
    // counts as full too.
    if (value >= max) return R::Com::Full()->Draw(g, x + 4, y - 1);
    // Multiplying before dividing keeps the precision: 3 of 10 in a width of 20 gives 60 / 10 = 6
    // pixels.
    if (const int32_t filled = Div(value * w, max); filled >= 1) g.FillRect(left, y - 2, filled, 4, color);
}

// Shows two amounts of the same maximum, the second starting where the first ends. Each is clamped
// by itself, so the caller has to keep their sum within max for both to fit in the frame.
void AppDraw::DrawPlainBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                           int32_t value2, int32_t max, int32_t borderColor, int32_t backColor,
                           int32_t fillColor, int32_t fillColor2) {
    g.FillRect(x, y, w, h, borderColor);
    g.FillRect(x + 1, y + 1, w - 2, h - 2, backColor);
    // Without a maximum the trough stays empty. The return also protects the clamp and the
    // division below.
    if (max < 1) return;
    int32_t left = x + 1;
    for (const auto& [amount, color] : {std::pair{value, fillColor}, {value2, fillColor2}}) {
        // With a width of 102 and a maximum of 50, an amount of 10 takes 100 * 10 / 50 = 20
        // pixels.
        const int32_t filled = (w - 2) * std::clamp(amount, 0, max) / max;
        if (filled <= 0) continue;
        g.FillRect(left, y + 1, filled, h - 2, color);
        left += filled;
        // The line closes the filling, but left doesn't move past it. A second amount therefore
        // paints over the first line, and only the last one drawn keeps its own. In a full bar the
        // line falls on the right border.
        g.FillRect(left, y + 1, 1, h - 2, borderColor);
    }
}

void AppDraw::Draw3DBar(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t darkColor,
                        int32_t lightColor, int32_t fillColor) {
    if (w == 0 || h == 0) return;
    // Each rectangle leaves a strip of the one before it: dark remains at the top and left, light
    // at the right and bottom.
    g.FillRect(x, y, w, h, darkColor);
    g.FillRect(x + 1, y + 1, w - 1, h - 1, lightColor);
    if (w != 2 && h != 2) g.FillRect(x + 1, y + 1, w - 2, h - 2, fillColor);
}

// Thin columns that fill one after the other, each from its foot.
void AppDraw::DrawMeter(Graphics& g, int32_t x, int32_t y, int32_t value, int32_t max, int32_t scaleNum,
                        bool reverse, int32_t anchor, int32_t height) {
    constexpr int32_t kRim = Graphics::GetColorOfRGB(64, 64, 64),
                      kUnlit = Graphics::GetColorOfRGB(32, 32, 32);
    constexpr int32_t kLit = Graphics::GetColorOfRGB(64, 255, 128);
    // Each column is one pixel wide with a gap of one pixel, so five columns need 13 pixels with
    // the margins.
    const int32_t width = 2 * scaleNum + 3;
    // Only the horizontal part of the anchor counts, and y is always the top.
    x -= anchor & Graphics::ANCHOR_RIGHT ? width : anchor & Graphics::ANCHOR_CENTER ? width / 2 : 0;
    g.FillRect(x, y, width, height - 4, Graphics::BLACK);
    const bool hasRim = height > 8;
    if (hasRim) g.FillRect(x + 1, y + 1, width - 2, height - 6, kRim);

    const int32_t top = y + (hasRim ? 2 : 1), tall = height - (hasRim ? 8 : 6), step = Div(max, scaleNum);
    for (int32_t i = 0; i < scaleNum; i++) {
        // In reverse the first column to fill is the rightmost one.
        const int32_t left = x + 2 * (reverse ? scaleNum - i : i + 1);
        g.FillRect(left, top, 1, tall, kUnlit);
        // With max 100, five columns and a height of 10, each column stands for 20. A value of 50
        // fills two columns, half of the third (10 * 10 / 20 = 5 pixels) and none of the rest,
        // where the result is negative.
        const int32_t lit = step == 0 ? 0 : std::min((value - i * step) * tall / step, tall);
        if (lit > 0) g.FillRect(left, top + tall - lit, 1, lit, kLit);
    }
}

void AppDraw::DrawVerticalScroll(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                 int32_t maximum, int32_t largeChange) {
    ScrollBar{true, x, y, h, w}.Draw(g, value, maximum, largeChange, kScrollBrown, kScrollBrown);
}

void AppDraw::DrawVerticalScroll2(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                  int32_t maximum, int32_t largeChange) {
    constexpr int32_t kBack = Graphics::GetColorOfRGB(168, 95, 80),
                      kRail = Graphics::GetColorOfRGB(202, 150, 66);
    constexpr int32_t kThumb = Graphics::GetColorOfRGB(243, 210, 114);
    // The background reaches one pixel above and below the bar, and two pixels past its right
    // side, so it has to be drawn first.
    g.FillRect(x, y - 1, w + 2, h + 2, kBack);
    ScrollBar{true, x, y, h, w}.Draw(g, value, maximum, largeChange, kRail, kThumb);
}

void AppDraw::DrawHorizontallScroll(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t value,
                                    int32_t maximum, int32_t largeChange) {
    ScrollBar{false, x, y, w, h}.Draw(g, value, maximum, largeChange, kScrollBrown, kScrollBrown);
}

// The second colour is the border and the first the inside: the smaller rectangle leaves one pixel
// of the larger one visible all round.
void AppDraw::DrawFillArcRect(Graphics& g, int32_t x, int32_t y, int32_t w, int32_t h, int32_t r, int32_t r0,
                              int32_t g0, int32_t b0, int32_t r1, int32_t g1, int32_t b1) {
    g.FillRoundRect(x, y, w, h, r, Graphics::GetColorOfRGB(r1, g1, b1));
    g.FillRoundRect(x + 1, y + 1, w - 2, h - 2, r, Graphics::GetColorOfRGB(r0, g0, b0));
}

void AppDraw::Draw3DBox(Graphics& g, int32_t x, int32_t y, int32_t width, int32_t height,
                        const BoxColors& colors) {
    const auto color = [](const auto& rgb) { return Graphics::GetColorOfRGB(rgb[0], rgb[1], rgb[2]); };
    // The names are bound by position, so the members of BoxColors must keep this order.
    const auto& [outline, face, light, shade] = colors;
    g.DrawRect(x, y, width - 1, height - 1, color(outline));
    g.FillRect(x + 1, y + 1, width - 2, 1, color(light));
    // The side strips are shorter by two pixels at each end, because the outline and the rows of
    // light and shade already fill the corners.
    g.FillRect(x + 1, y + 2, 1, height - 4, color(light));
    g.FillRect(x + 1, y + height - 2, width - 2, 1, color(shade));
    g.FillRect(x + width - 2, y + 2, 1, height - 4, color(shade));
    g.FillRect(x + 2, y + 2, width - 4, height - 4, color(face));
}

}  // namespace tarnwick::ui
