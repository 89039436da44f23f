/*
 * Computes values on their way between two ends, and points on curves with one control point. The
 * Easing overloads share Ease for the bend and Between for the limits, and answer frames outside
 * the way before either is called. Lerp and the whole-number Bezier stay in integers.
 */
#include "base/teskel/graph/Graph.h"

#include <algorithm>

#include "base/Number.h"
#include "base/teskel/m3d4/util3d/FastMath.h"

namespace tarnwick::velto::teskel::graph {

namespace {

constexpr float kPi = 3.1415927f;

// Stored values by level come out of this formula: single precision, in this very order.
float Ease(float v0, float difference, float length, float frame, float edging) {
    const float s = frame / length;
    if (edging == 0) return s * difference + v0;  // most ways are straight, and this saves the sine
    const float angle = s * kPi * 180 / kPi;
    const float wave = m3d4::util3d::FastMath::Sin(angle);
    // 314.15927 is 100 times pi, so edging 100 adds sin / pi: the way starts at twice the straight
    // speed and ends at rest. From 0 to 100, halfway gives about 0.5 + 0.318, so 81 once
    // truncated.
    return (s + edging / 314.15927f * wave) * difference + v0;
}

// Strongly bent ways would leave the range between their ends.
template <class T>
T Between(T v0, T v1, T value) {
    // A way may also fall: from 10 to 0 the limits change places, and a value of 12 becomes 10.
    return v0 < v1 ? std::min(std::max(value, v0), v1) : std::max(std::min(value, v0), v1);
}

}  // namespace

int32_t Graph::Easing(int32_t v0, int32_t v1, int32_t length, int32_t frame, int32_t edging) {
    if (frame < 0) return v0;
    // This also catches a length of 0, which would otherwise be a divisor in Ease.
    if (frame >= length) return v1;
    const float value = Ease(static_cast<float>(v0), static_cast<float>(v1 - v0), static_cast<float>(length),
                             static_cast<float>(frame), static_cast<float>(edging));
    return Between(v0, v1, ToInt(value));
}

int64_t Graph::Easing(int64_t v0, int64_t v1, int64_t length, int64_t frame, int32_t edging) {
    if (frame < 0) return v0;
    if (frame >= length) return v1;
    // A float holds whole numbers exactly up to 2^24, so larger values on the way are rounded.
    // Frames before 0 or from `length` on return their end exactly.
    const float value = Ease(static_cast<float>(v0), static_cast<float>(v1 - v0), static_cast<float>(length),
                             static_cast<float>(frame), static_cast<float>(edging));
    return Between(v0, v1, ToLong(value));
}

float Graph::Easing(float v0, float v1, float length, float frame, float edging) {
    if (frame < 0) return v0;
    if (frame >= length) return v1;
    return Between(v0, v1, Ease(v0, v1 - v0, length, frame, edging));
}

int32_t Graph::Lerp(int32_t v1, int32_t v2, int32_t length, int32_t frame) {
    constexpr int64_t kOne = 100000000;
    const int64_t f = frame < length ? frame : length - 1;
    int64_t value = v1 * kOne;
    if (f >= 1) {
        // The way is cut into 1 + 2 + … + length parts, and the first frame takes `length` of
        // them. From 0 to 100 in 4 frames there are 10 parts, so frames 0 to 3 give 0, 40, 70 and
        // 90, and later frames stay at 90.
        const int32_t parts = length * (length + 1) / 2;
        const int64_t part = Div((int64_t{v2} - v1) * kOne, parts);
        // length + (length - 1) + … , f numbers
        const int64_t gone = (length - int64_t{1}) * (f - 1) + length - (f - 1) * (f - 2) / 2;
        value += part * gone;
    }
    return static_cast<int32_t>(value / kOne);
}

std::array<int32_t, 2> Graph::Bezier(int32_t x1, int32_t y1, int32_t x2, int32_t y2, int32_t x3, int32_t y3,
                                     int32_t t) {
    const int64_t u = int64_t{4096} - t;
    const auto at = [=](int64_t start, int64_t control, int64_t end) {
        // The weights add up to 4096 * 4096, which is 2^24, so 32 bits would overflow from a
        // coordinate of 128 on. For 0, 100, 100 at t = 2048 the result is 75.
        return static_cast<int32_t>(((u * start + 2 * t * control) * u + int64_t{t} * t * end) /
                                    (4096 * 4096));
    };
    return {at(x1, x2, x3), at(y1, y2, y3)};
}

std::array<float, 2> Graph::BezierF(float x1, float y1, float x2, float y2, float x3, float y3, int32_t t) {
    const auto f = static_cast<float>(t);
    const auto u = static_cast<float>(4096 - t);
    const auto at = [=](float start, float control, float end) {
        return (f * end * f + ((control + control) * f * u + u * start * u)) * (1.0f / (4096 * 4096));
    };
    return {at(x1, x2, x3), at(y1, y2, y3)};
}

}  // namespace tarnwick::velto::teskel::graph
