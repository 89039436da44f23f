// What a hit test found: whether anything was hit, where, and how far along the tested way.
#pragma once

#include <cmath>
#include <limits>

#include "base/teskel/type/PointF.h"

namespace tarnwick::velto::teskel::math {

struct Hit {
    type::PointF CrossPoint;
    float DeltaTime = 0;  // 0 … 1 of the tested way, 1 where a test reports none, NaN without a hit

    constexpr Hit() = default;  // nothing tested yet, no hit
    // A hit or a miss that names no point.
    constexpr Hit(bool isHit) : Hit({kNone, kNone, kNone}, isHit ? 1 : kNone) {}
    constexpr Hit(const type::PointF& cross, float deltaTime = 1)
        : CrossPoint(cross), DeltaTime(deltaTime), assign_(true) {}
    constexpr Hit(float x, float y, float h, float deltaTime) : Hit({x, y, h}, deltaTime) {}

    bool IsHit() const { return assign_ && !std::isnan(DeltaTime); }
    explicit operator bool() const { return IsHit(); }

private:
    static constexpr float kNone = std::numeric_limits<float>::quiet_NaN();

    bool assign_ = false;
};

}  // namespace tarnwick::velto::teskel::math
