// The fractional part of a number, and numbers in columns.
#pragma once

#include "base/String.h"

namespace tarnwick::velto::teskel::util {

class Extensions {
public:
    static float GetDecimals(float v);  // with the sign of v
    static double GetDecimals(double v);

    // The integer part right-aligned over `figures` places, then `decimals` cut-off digits behind a point.
    static String ToString(double v, int32_t figures, int32_t decimals);
};

}  // namespace tarnwick::velto::teskel::util
