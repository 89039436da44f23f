/*
 * Cuts numbers toward zero: the fraction keeps the number's sign, and the column text joins a
 * padded integer part with cut-off decimals.
 */
#include "base/teskel/util/text/Extensions.h"

#include <cmath>

#include "base/Number.h"
#include "base/teskel/util/text/StringUtil.h"

namespace tarnwick::velto::teskel::util {

float Extensions::GetDecimals(float v) {
    return v - std::trunc(v);
}

double Extensions::GetDecimals(double v) {
    return v - std::trunc(v);
}

String Extensions::ToString(double v, int32_t figures, int32_t decimals) {
    String whole = String::Of(ToLong(v));
    // The integer 0 has no sign, so it is put back here: -0.25 with 3 figures and 1 decimal gives
    // " -0.2".
    if (v < 0 && v > -1) whole = u"-0";
    whole = StringUtil::FormatString(whole, figures);
    if (decimals < 1) return whole;
    const int64_t fraction = ToLong(std::fabs(GetDecimals(v)) * std::pow(10.0, decimals));
    return whole + u"." + StringUtil::Format(fraction, decimals, u'0');
}

}  // namespace tarnwick::velto::teskel::util
