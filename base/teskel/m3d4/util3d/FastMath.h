// Trigonometry in degrees, computed in double precision and returned in single: the game's angles, curves and
// distances all go through it, so that they come out the same everywhere.
#pragma once

#include <cmath>
#include <cstdint>

namespace tarnwick::velto::teskel::m3d4::util3d {

class FastMath {
public:
    static float Sin(float degrees);
    static float Cos(float degrees);
    static float Tan(float degrees);  // 0 for infinite angles and NaN
    static float Asin(float a);       // an error outside -1 … 1
    static float Acos(float a);       // NaN outside -1 … 1
    static float Atan(float a);
    // The direction, 0 … 180, of the line through the origin and (a, b), without its sense.
    static float Atan2(float a, float b);

    static float Sqrt(float x) { return std::sqrt(x); }
    static float Abs(float a) { return a < 0 ? -a : a; }
    static float Add(float x, float y) { return x + y; }
    static float Sub(float x, float y) { return x - y; }
    static float Mul(float x, float y) { return x * y; }
    static float Div(float x, float y) { return x / y; }

    // Fixed-point numbers with 12 fraction bits; what doesn't fit is an error.
    static int32_t FloatToInnerInt(float v);
    static float InnerIntToFloat(int32_t v) { return static_cast<float>(v) * (1.0f / 4096); }
};

}  // namespace tarnwick::velto::teskel::m3d4::util3d
