/*
 * Turns a caption drawn in key colours into its final picture. The pixels lie row after row in one
 * vector, and cutting or transposing replaces the whole sketch. CutToLetters and Smooth work on
 * the key colours, so they have to run before Convert, which replaces these with the caption's
 * own. The mixtures that smoothing leaves at the edges are then read by Recolored as shares of two
 * neighbouring colours.
 */
#include "base/teskel/form/optional/CaptionSketch.h"

#include <algorithm>
#include <cmath>

#include "base/teskel/graph/Graph.h"

namespace tarnwick::velto::teskel::form {
namespace {

using Color = host::Color;
using Look = util::GraphicsFont::Data;

constexpr Color kBackground{0, 0, 1, 1}, kLetter{1, 0, 0, 1}, kNothing{0, 0, 0, 0};
// In 255ths and compared strictly, so kExact accepts only differences below 1/255.
constexpr int32_t kExact = 1, kAlike = 50, kSimilar = 100;  // tolerances

Color Mixed(const Color& from, const Color& to, float share) {
    return {std::lerp(from.r, to.r, share), std::lerp(from.g, to.g, share), std::lerp(from.b, to.b, share),
            std::lerp(from.a, to.a, share)};
}

Color WithAlpha(const Color& color, float alpha) {
    return {color.r, color.g, color.b, color.a * alpha};
}

// The upper colour's share is its part of the joint alpha: 0.5 over 0.5 gives alpha 0.75 and a
// share of 2/3. Two transparent colours return early, as the division would be by zero.
Color Over(const Color& upper, const Color& lower) {
    const float alpha = upper.a + lower.a * (1 - upper.a);
    if (alpha == 0) return kNothing;
    Color result = Mixed(lower, upper, upper.a / alpha);
    result.a = alpha;
    return result;
}

// Whether each pixel from `start` on is like the next, up to the second that is not.
std::vector<bool> PatternAt(std::span<const Color> line, size_t start) {
    // Pixels a a b a a b give true, false, false, a pattern of length 3. One that would need more
    // than four comparisons gives none, so a wide plain area doesn't count as a pattern.
    constexpr size_t kLongest = 4;
    std::vector<bool> pattern;
    for (size_t i = start; i + 1 < line.size() && std::ranges::count(pattern, false) < 2; i++) {
        if (pattern.size() == kLongest) return {};
        pattern.push_back(CaptionSketch::CheckPixel(line[i], line[i + 1], kAlike));
    }
    return pattern;
}

// The colour of the letters in one of their rows: a gradient from each of their colours to the next.
Color LetterColor(const Look& look, int32_t row, int32_t rows) {
    const Look::Colors& colors = look.FontColors;
    if (colors.size() < 2) return colors.empty() ? Color{0, 0, 0, 1} : colors.front();
    // From three colours on, the rows are split: of 21 rows, 0 to 9 run from the first colour to
    // the second and 10 to 20 from the second to the third. Further colours are not used.
    const int32_t upperRows = colors.size() > 2 ? rows / 2 : rows;
    const int32_t part = colors.size() > 2 && row >= upperRows ? 1 : 0;
    const Array<int32_t>& easings = look.FontColorEasing;
    const int32_t easing = !easings.IsNull() && part < easings.Length() ? easings[part] : 0;
    const int32_t length = std::max(part == 0 ? upperRows : rows - upperRows, 1);
    return Mixed(
        colors[part], colors[part + 1],
        graph::Graph::Easing(0.0f, 1.0f, static_cast<float>(length),
                             static_cast<float>(row - part * upperRows), static_cast<float>(easing)));
}

// What a mixture of key colours stands for.
Color Recolored(const Color& key, const Color& letter, const Look::Colors& outlines) {
    // Without outlines both are the letter's colour at alpha 0, so an edge between red and blue
    // fades without changing its hue: key (0.5, 0, 0.5) gives the letter at half its alpha.
    const Color outer = outlines.empty() ? WithAlpha(letter, 0) : outlines.front();
    const Color inner = outlines.empty() ? outer : outlines.back();
    // More red than green means letter: (1, 0.25, 0.25) is a quarter inner outline, (0.5, 0, 0)
    // half outer outline.
    if (key.r > key.g) return key.g > 0 ? Mixed(letter, inner, key.g) : Mixed(outer, letter, key.r);
    // From here red is not above green. Without green it is black towards blue: (0, 0, 0.25) is
    // the outer outline at 0.75 of its alpha.
    if (key.g == 0) return WithAlpha(outer, 1 - key.b);
    // More blue than green is white fading into the background; otherwise it is a grey between the
    // two outlines.
    return key.b > key.g ? WithAlpha(inner, key.g) : Mixed(outer, inner, key.g);
}

}  // namespace

CaptionSketch::CaptionSketch(int32_t width, std::vector<Color> pixels)
    : width_(width), pixels_(std::move(pixels)) {}

bool CaptionSketch::CheckPixel(const Color& a, const Color& b, int32_t tolerance) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) <
           static_cast<float>(tolerance) / 255;
}

// ---- Its size

type::Rect CaptionSketch::BoxOf(bool (*counts)(const Color&)) const {
    int32_t left = width_, top = Height(), right = 0, bottom = 0;
    for (int32_t i = 0; i < std::ssize(pixels_); i++) {
        if (!counts(pixels_[i])) continue;
        left = std::min(left, i % width_), right = std::max(right, i % width_ + 1);
        // The index only rises, so the last pixel that counts gives the bottom without a
        // comparison.
        top = std::min(top, i / width_), bottom = i / width_ + 1;
    }
    // If no pixel counts, the box is a single pixel, so a cut never leaves an empty picture.
    return right > 0 ? type::Rect(left, top, right - left, bottom - top) : type::Rect(0, 0, 1, 1);
}

// The box may reach beyond the picture; what lies there is filled with `outside`. CutToLetters
// gets its margin this way.
void CaptionSketch::Cut(const type::Rect& box, const Color& outside) {
    std::vector<Color> part;
    for (int32_t y = box.Y; y < box.Bottom(); y++)
        for (int32_t x = box.X; x < box.Right(); x++)
            part.push_back(x >= 0 && x < width_ && y >= 0 && y < Height() ? pixels_[y * width_ + x]
                                                                          : outside);
    *this = {box.Width, std::move(part)};
}

void CaptionSketch::CutToLetters(int32_t margin) {
    const type::Rect box = BoxOf([](const Color& pixel) { return !CheckPixel(pixel, kBackground, kExact); });
    Cut({box.X - margin, box.Y - margin, box.Width + 2 * margin, box.Height + 2 * margin}, kBackground);
}

// ---- Its edges

void CaptionSketch::Smooth() {
    // The averages are taken from this untouched copy, so that the second round doesn't blur what
    // the first has blurred. It is transposed along to keep the same layout, and four turns
    // restore the orientation.
    CaptionSketch original = *this;
    for (int32_t turn = 0; turn < 4; turn++) {  // rows and columns, twice
        SmoothRows(original);
        Transpose();
        original.Transpose();
    }
}

void CaptionSketch::SmoothRows(const CaptionSketch& original) {
    for (size_t start = 0; start < pixels_.size(); start += width_)
        AntiAliasing(std::span(pixels_).subspan(start, width_),
                     std::span(original.pixels_).subspan(start, width_));
}

void CaptionSketch::Transpose() {
    std::vector<Color> turned;
    for (int32_t x = 0; x < width_; x++)
        for (int32_t y = 0; y < Height(); y++)
            turned.push_back(pixels_[y * width_ + x]);
    *this = {Height(), std::move(turned)};
}

void CaptionSketch::AntiAliasing(std::span<Color> line, std::span<const Color> original) {
    // Marks are collected first, so that the search sees the line before any of its pixels change.
    std::vector<bool> marked(line.size());
    for (size_t start = 0; start < line.size(); start++) {
        const std::vector<bool> pattern = PatternAt(line, start);
        const size_t length = pattern.size();
        // The first stretch is only the model, and its repeats are marked. With length 3 from 0,
        // pixels 3 to 5 need a line of at least 7, so that each marked pixel has a neighbour on
        // both sides.
        for (size_t at = start + length; length >= 2 && at + length < line.size(); at += length) {
            if (!CheckPixel(line[at], line[at - length], kSimilar) || PatternAt(line, at) != pattern) break;
            std::fill_n(marked.begin() + at, length, true);
        }
    }
    for (size_t i = 0; i < line.size(); i++) {
        if (!marked[i]) continue;
        // This makes one third each of the pixel and its two neighbours: reds of 0, 1 and 1 give
        // 2/3.
        line[i] = Mixed(Mixed(original[i - 1], original[i + 1], 0.5f), original[i], 1.0f / 3);
        line[i].a = 1;
    }
}

// ---- Its colours

void CaptionSketch::Convert(const Look& look) {
    // Measured before the pixels change colour. The gradient spans the rows that hold pure red, so
    // rows of outline above them get negative numbers.
    const type::Rect letters = BoxOf([](const Color& pixel) { return CheckPixel(pixel, kLetter, kExact); });
    for (int32_t i = 0; i < std::ssize(pixels_); i++) {
        const Color letter = LetterColor(look, i / width_ - letters.Y, letters.Height);
        pixels_[i] = Recolored(pixels_[i], letter, look.OutlineColors);
    }
    // The shadow comes before the cut, so that the box includes it. It can't grow the picture: the
    // margin below the letters has to leave room for it.
    if (look.ShadowColor.a > 0) AddShadow(look.ShadowColor);
    Cut(BoxOf([](const Color& pixel) { return pixel.a > 0; }), kNothing);
}

// From the bottom up, so that a shadow doesn't get a shadow itself.
void CaptionSketch::AddShadow(const Color& shadow) {
    // The shadow lies two rows down: at a width of 100, pixel 250 takes the alpha of pixel 50.
    const int32_t below = 2 * width_;
    for (auto i = std::ssize(pixels_) - 1; i >= below; i--)
        pixels_[i] = Over(pixels_[i], WithAlpha(shadow, pixels_[i - below].a));
}

}  // namespace tarnwick::velto::teskel::form
