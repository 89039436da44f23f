#include "base/teskel/m3d4/util3d/FastMath.h"

#include <numbers>

#include "base/Number.h"

namespace tarnwick::velto::teskel::m3d4::util3d {

namespace {

double ToRadians(float degrees) {
    return degrees * std::numbers::pi / 180;
}

float ToDegrees(double radians) {
    return static_cast<float>(radians * 180 / std::numbers::pi);
}

}  // namespace

float FastMath::Sin(float degrees) {
    return static_cast<float>(std::sin(ToRadians(degrees)));
}

float FastMath::Cos(float degrees) {
    return static_cast<float>(std::cos(ToRadians(degrees)));
}

float FastMath::Tan(float degrees) {
    return std::isfinite(degrees) ? static_cast<float>(std::tan(ToRadians(degrees))) : 0;
}

float FastMath::Asin(float a) {
    if (std::isnan(a)) throw ArgumentException(u"asin of NaN");
    if (a < -1 || a > 1) throw ArithmeticException(u"asin OutOfRange:" + String::Of(a) + u" / [-1, 1]");
    return ToDegrees(std::asin(double{a}));
}

float FastMath::Acos(float a) {
    return ToDegrees(std::acos(double{a}));
}

float FastMath::Atan(float a) {
    return ToDegrees(std::atan(double{a}));
}

float FastMath::Atan2(float a, float b) {
    const float angle = ToDegrees(std::atan2(double{b}, double{a}));
    return b < 0 ? angle + 180 : angle;
}

int32_t FastMath::FloatToInnerInt(float v) {
    constexpr float kLimit = 2147483648.0f;
    const float product = v * 4096;
    if (std::isinf(v) || product > kLimit || product < -kLimit) {
        throw ArgumentException(String::Of(v) + u" doesn't fit a fixed-point number");
    }
    return ToInt(product);
}

}  // namespace tarnwick::velto::teskel::m3d4::util3d
