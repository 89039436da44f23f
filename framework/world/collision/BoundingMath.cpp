/*
 * Tests two shapes for a meeting within a number of frames. Both movements are joined into one
 * relative way, so that one shape can be treated as standing still, and places are counted from
 * the position of one of them. Shapes that overlap at the start give a DeltaTime of 0, and shapes
 * that don't meet give an empty hit.
 */
#include "framework/world/collision/BoundingMath.h"

#include <array>

#include "base/teskel/math/VeltoMath.h"

namespace tarnwick::velto::framework::world::collision {

using teskel::math::Hit;
using teskel::math::VeltoMath;
using teskel::type::CircleF;
using teskel::type::PointF;

namespace {

constexpr PointF kOrigin;

// The moving circle shrinks to a point, so `radius` must already include its own.
Hit EnterCircle(const PointF& way, const PointF& center, float radius) {
    return VeltoMath::CheckHitLineCircle(kOrigin, way, CircleF(center.X, center.Y, center.H, radius));
}

// A circle that starts at the origin and goes `way`, against the segment from a to b.
Hit HitSegment(float radius, const PointF& way, const PointF& a, const PointF& b) {
    // At right angles to the segment and as long as the radius. For a = (-10, 3), b = (10, 3) and
    // radius 5 it is (0, -5), and the band reaches from y = -2 to y = 8.
    const PointF side = PointF(b.Y - a.Y, -(b.X - a.X)).Normalize() * radius;
    const std::array<PointF, 4> band{a - side, a + side, b + side, b - side};
    if (VeltoMath::IsContainPoint(band, 0, 0)) {
        // The point of the segment's line nearest to the circle's centre: (0, 3) in the example
        // above.
        const PointF along = (b - a).Normalize();
        return {a + along * along.Dot(-a), 0};
    }
    for (const PointF& end : {a, b})
        if (end.Length2() < radius * radius) return {end / 2, 0};
    // A circle at rest can only overlap, which is settled by now. This also keeps the division by
    // the way's length below from meeting zero.
    if (!(way.Length2() > 0)) return {};

    Hit hit = VeltoMath::CheckHitLine(kOrigin, way, band[0], band[3]);
    if (!hit) hit = VeltoMath::CheckHitLine(kOrigin, way, band[1], band[2]);
    if (!hit) hit = EnterCircle(way, a, radius);
    if (!hit) hit = EnterCircle(way, b, radius);
    return hit ? Hit(hit.CrossPoint, hit.CrossPoint.Length() / way.Length()) : Hit();
}

}  // namespace

Hit BoundingMath::IsHit(const BoundingCylinder& from, const BoundingCylinder& to, float deltaTime) {
    const PointF apart = to.position_ - from.position_;
    // Apart in height: with a `from` 40 high, a `to` that stands 50 higher is missed, while one at
    // exactly 40 still counts.
    if (from.Height() < apart.H || to.Height() + apart.H < 0) return {};
    const PointF way = (from.vector_ - to.vector_) * deltaTime;
    const float reach = from.Radius() + to.Radius();
    if (apart.Length2() < reach * reach) return {from.position_ + way / 2, 0};
    return way.Length2() > 0 ? EnterCircle(way, apart, reach) : Hit();
}

Hit BoundingMath::IsHit(const BoundingCylinder& cylinder, const BoundingLine& line, float deltaTime) {
    const PointF way = (cylinder.vector_ - line.vector_) * deltaTime;
    for (int32_t i = 0; i + 1 < line.lines_.Length(); i++) {
        const PointF a = line.position_ + line.lines_[i] - cylinder.position_;
        const PointF b = line.position_ + line.lines_[i + 1] - cylinder.position_;
        if ((a.H > cylinder.Height() && b.H > cylinder.Height()) || (a.H < 0 && b.H < 0)) return {};
        // Without a length there is no direction from which HitSegment could build its band.
        if ((b - a).Length2() == 0) continue;
        if (const Hit hit = HitSegment(cylinder.Radius(), way, a, b))
            return {cylinder.position_ + hit.CrossPoint, hit.DeltaTime};
    }
    return {};
}

Hit BoundingMath::IsHit(const BoundingLine& from, const BoundingLine& to, float deltaTime) {
    const PointF way = (to.vector_ - from.vector_) * deltaTime;
    for (int32_t j = 0; j + 1 < from.lines_.Length(); j++) {
        const auto cross = [&](const PointF& a, const PointF& b) {
            return VeltoMath::CheckHitLine(from.lines_[j], from.lines_[j + 1], a, b);
        };
        for (int32_t i = 0; i + 1 < to.lines_.Length(); i++) {
            const PointF begin = to.position_ + to.lines_[i] - from.position_;
            const PointF end = to.position_ + to.lines_[i + 1] - from.position_;
            if (const Hit now = cross(begin, end)) return {from.position_ + now.CrossPoint, 0};
            // Lines at rest relative to each other go on to the next pair, so all pairs are
            // compared until two cross.
            if (!(way.Length2() > 0)) continue;
            // If the lines move, the first pair decides, even if it doesn't meet.
            if (const Hit passing = cross(end, end + way)) return {from.position_ + passing.CrossPoint, 1};
            return cross(end + way, begin + way);
        }
    }
    return {};
}

}  // namespace tarnwick::velto::framework::world::collision
