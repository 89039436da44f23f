// The hit tests of VeltoMath. Vectors are tested as the points of the ground below them.
#include <algorithm>

#include "base/Number.h"
#include "base/teskel/math/VeltoMath.h"

namespace tarnwick::velto::teskel::math {

using m3d4::util3d::FastMath;
using type::PointF;

// ---- Points

namespace {

// Both comparisons on an axis are strict, so whole numbers from 0 to 10 hold 1 … 9. A width or
// height of zero or less leaves nothing inside.
template <class N>
bool Inside(N x, N y, N left, N top, N right, N bottom) {
    return left < x && x < right && top < y && y < bottom;
}

}  // namespace

// The far edges are formed by addition, which must stay within 32 bits here.
bool VeltoMath::CheckHitPointRect(int32_t x, int32_t y, int32_t rcx, int32_t rcy, int32_t rcw, int32_t rch) {
    return Inside(x, y, rcx, rcy, rcx + rcw, rcy + rch);
}
bool VeltoMath::CheckHitPointRect(float x, float y, float rcx, float rcy, float rcw, float rch) {
    return Inside(x, y, rcx, rcy, rcx + rcw, rcy + rch);
}
bool VeltoMath::CheckHitPointRect(const Point& p, const Rect& rc) {
    return Inside(p.X, p.Y, rc.X, rc.Y, rc.Right(), rc.Bottom());
}
bool VeltoMath::CheckHitPointRect(const PointF& p, const RectF& rc) {
    return Inside(p.X, p.Y, rc.X, rc.Y, rc.Right(), rc.Bottom());
}

// Comparing squares saves the root; equality is the edge and counts.
bool VeltoMath::CheckHitPointCircle(const PointF& p, const CircleF& circle) {
    return GetDistanceSq(p.X, p.Y, circle.X(), circle.Y()) <= circle.Radius * circle.Radius;
}
bool VeltoMath::CheckHitPointCircle(const Vector3D& pos1, const Vector3D& pos2, float r) {
    return CheckHitPointCircle(OnGround(pos1), CircleF(OnGround(pos2), r));
}

// Unlike the ground tests, this one compares H as well. On each axis min must not exceed max, or
// no point fits.
bool VeltoMath::CheckHitPointBox(const PointF& point, const PointF& min, const PointF& max) {
    return min.X <= point.X && point.X <= max.X && min.Y <= point.Y && point.Y <= max.Y && min.H <= point.H &&
           point.H <= max.H;
}
// OnGround would pass on only x and z, but the box test needs the heights too.
bool VeltoMath::CheckHitPointBox(const Vector3D& point, const Vector3D& min, const Vector3D& max) {
    return CheckHitPointBox(PointF(point), PointF(min), PointF(max));
}

// Seen from p, each pair of corners gives a cross product whose sign tells the side of that edge.
// Equal signs mean inside, so the corners may run either way round. For (0, 0), (4, 0), (0, 4) and
// p = (1, 1) the products are 4, 8 and 4. A product of 0 fits both signs, which lets the edge
// count.
bool VeltoMath::CheckHitPointTriangle(const PointF& p, const PointF& v1, const PointF& v2, const PointF& v3) {
    const PointF a = v1 - p, b = v2 - p, c = v3 - p;
    const float ab = a.X * b.Y - b.X * a.Y, bc = b.X * c.Y - c.X * b.Y, ca = c.X * a.Y - a.X * c.Y;
    return (ab >= 0 && bc >= 0 && ca >= 0) || (ab <= 0 && bc <= 0 && ca <= 0);
}
bool VeltoMath::CheckHitPointTriangle(const Vector3D& p, const Vector3D& v1, const Vector3D& v2,
                                      const Vector3D& v3) {
    return CheckHitPointTriangle(OnGround(p), OnGround(v1), OnGround(v2), OnGround(v3));
}

// Walks round the polygon and requires the point to lie on the same side of each edge, whichever
// way the corners run. Without corners the loop doesn't run and the result is true.
bool VeltoMath::IsContainPoint(std::span<const PointF> v, float x, float z) {
    const PointF point(x, z);
    float first = 0;
    for (size_t i = 0; i < v.size(); i++) {
        const PointF d = point - v[i];
        // The remainder joins the last corner to the first, which closes the polygon.
        const PointF next = point - v[(i + 1) % v.size()];
        const float side = d.Cross(next - d);
        // The first edge sets the side that the others must match. A later 0 passes both tests
        // below, but a first 0 fails as soon as another edge gives a side other than 0.
        if (i == 0) first = side;
        if ((first >= 0 && side < 0) || (first <= 0 && side > 0)) return false;
    }
    return true;
}
bool VeltoMath::IsContainPoint(std::span<const Vector3D> v, float x, float z) {
    // The corners are copied because the test needs a contiguous run of PointF; each call
    // allocates for that.
    std::vector<PointF> corners(v.size());
    std::transform(v.begin(), v.end(), corners.begin(), OnGround);
    return IsContainPoint(corners, x, z);
}

// ---- Circles and rectangles

bool VeltoMath::CheckHitCircle(const CircleF& c1, const CircleF& c2) {
    // The circles meet when their centres are no farther apart than both radii together, compared
    // as squares.
    const float reach = c1.Radius + c2.Radius;
    return GetDistanceSq(c1.X(), c1.Y(), c2.X(), c2.Y()) <= reach * reach;
}
bool VeltoMath::CheckHitCircle(const Vector3D& pos1, float rad1, const Vector3D& pos2, float rad2) {
    return CheckHitCircle(CircleF(OnGround(pos1), rad1), CircleF(OnGround(pos2), rad2));
}

// The ranges must overlap on both axes, ends included: x 0 with width 10 touches x 10. The sums
// must fit into 32 bits.
bool VeltoMath::CheckHitRect(int32_t x1, int32_t y1, int32_t w1, int32_t h1, int32_t x2, int32_t y2,
                             int32_t w2, int32_t h2) {
    return x1 + w1 >= x2 && x2 + w2 >= x1 && y2 + h2 >= y1 && y1 + h1 >= y2;
}
bool VeltoMath::CheckHitRect(float x1, float y1, float w1, float h1, float x2, float y2, float w2, float h2) {
    return x1 + w1 >= x2 && x2 + w2 >= x1 && y2 + h2 >= y1 && y1 + h1 >= y2;
}
// Each array needs at least four elements.
bool VeltoMath::CheckHitRect(const Array<int32_t>& rect1, const Array<int32_t>& rect2) {
    return CheckHitRect(rect1[0], rect1[1], rect1[2], rect1[3], rect2[0], rect2[1], rect2[2], rect2[3]);
}
bool VeltoMath::CheckHitRect(const RectF& rect1, const RectF& rect2) {
    return CheckHitRect(rect1.X, rect1.Y, rect1.Width, rect1.Height, rect2.X, rect2.Y, rect2.Width,
                        rect2.Height);
}

// ---- Ways into circles

Hit VeltoMath::EnterCircle(const PointF& from, const PointF& way, const CircleF& circle) {
    // A way without length enters nothing, and it would make the divisor a * 2 zero below.
    if (way.X == 0 && way.Y == 0) return false;
    // Moving the centre to the origin leaves only the radius in the equation.
    const PointF f = from - circle.Position;
    // The times at which the distance from the centre is the radius solve a · t² + b · t + c = 0.
    const float a = way.Length2();
    const float b = way.Dot(f) * 2;
    const float c = f.Length2() - circle.Radius * circle.Radius;
    // From (-5, 0) along (10, 0) into radius 3 at the origin: a = 100, b = -100, c = 16, so this
    // is 3600, t is (100 - 60) / 200 = 0.2 and the point is (-3, 0). A negative value means that
    // the line misses the circle.
    const float discriminant = b * b + a * -4 * c;
    if (discriminant < 0) return false;
    // The smaller root is the entry, the larger one the exit. From inside, c is negative and the
    // smaller root falls below 0, so the way out isn't reported.
    const float t = (-b - FastMath::Sqrt(discriminant)) / (a * 2);
    if (t < 0 || t > 1) return false;
    return {way * t + from, t};
}

Hit VeltoMath::CheckHitLineCircle(const PointF& p1, const PointF& p2, const CircleF& circle) {
    return EnterCircle(p1, p2 - p1, circle);
}

// vec1 is the way itself, not its end as p2 is above.
bool VeltoMath::CheckHitLineCircle(const Vector3D& pos1, const Vector3D& vec1, const Vector3D& pos2, float r,
                                   Vector3D* cross) {
    const Hit hit = EnterCircle(OnGround(pos1), OnGround(vec1), CircleF(OnGround(pos2), r));
    // The ground's Y goes back into z, with height 0. Without a hit the caller's vector keeps its
    // value.
    if (hit && cross) cross->Set(hit.CrossPoint.X, 0, hit.CrossPoint.Y);
    return hit.IsHit();
}

// ---- Segments

namespace {

// The products are formed in the numbers' own type, the rest in floats.
template <class N>
bool CrossSegments(N ax, N ay, N bx, N by, N cx, N cy, N dx, N dy, float& x, float& y) {
    // The cross product of the two directions, 0 when they are parallel or a segment has no
    // length. For whole numbers the products and their differences must fit into 32 bits, since
    // the conversion comes after them.
    const auto den = static_cast<float>((bx - ax) * (dy - cy) - (by - ay) * (dx - cx));
    if (den == 0) return false;
    // s is the place along CD, and t below the place along AB; both must lie in 0 … 1, ends
    // included. For A (0, 0), B (10, 0), C (4, -1), D (4, 3): den = 40, s = 10 / 40 = 0.25, t = 16
    // / 40 = 0.4.
    const float s = static_cast<float>((by - ay) * (cx - ax) - (bx - ax) * (cy - ay)) / den;
    if (s > 1 || s < 0) return false;
    const float t = static_cast<float>((cx - ax) * (dy - cy) - (cy - ay) * (dx - cx)) / den;
    if (t < 0 || t > 1) return false;

    // Upright and level segments give their own coordinate, unrounded.
    const auto at = [t](N a, N b, N c, N d) {
        // CD is asked first, then AB; only a coordinate that varies along both is computed from t.
        if (c == d) return static_cast<float>(c);
        const auto from = static_cast<float>(a);
        return a == b ? from : from + t * static_cast<float>(b - a);
    };
    x = at(ax, bx, cx, dx);
    y = at(ay, by, cy, dy);
    return true;
}

// Whether the ranges a1 … a2 and b1 … b2 don't even touch.
bool Apart(float a1, float a2, float b1, float b2) {
    // Only the first range is put in order; the second is compared by both ends, so its order
    // doesn't matter. Equal ends are not apart.
    const float high = a1 >= a2 ? a1 : a2, low = a1 >= a2 ? a2 : a1;
    return (high < b1 && high < b2) || (low > b1 && low > b2);
}

// Whether b1 and b2 don't lie on one side of the line a1a2.
bool OnBothSides(const PointF& a1, const PointF& a2, const PointF& b1, const PointF& b2) {
    const float e = a1.Y - a2.Y, f = a1.X - a2.X;
    const float t1 = e * (a1.X - b1.X) + f * (b1.Y - a1.Y);
    const float t2 = e * (a1.X - b2.X) + f * (b2.Y - a1.Y);
    // Opposite signs mean opposite sides. The negation lets a product of 0 through, so an end on
    // the line counts.
    return !(t1 * t2 > 0);
}

}  // namespace

bool VeltoMath::CheckHitLine(float ax, float ay, float bx, float by, float cx, float cy, float dx, float dy,
                             std::array<float, 2>* cross) {
    float x, y;
    if (!CrossSegments(ax, ay, bx, by, cx, cy, dx, dy, x, y)) return false;
    // Written only on a crossing, and only if the caller wants the point.
    if (cross) *cross = {x, y};
    return true;
}
bool VeltoMath::CheckHitLine(int32_t ax, int32_t ay, int32_t bx, int32_t by, int32_t cx, int32_t cy,
                             int32_t dx, int32_t dy, std::array<int32_t, 2>* cross) {
    float x, y;
    if (!CrossSegments(ax, ay, bx, by, cx, cy, dx, dy, x, y)) return false;
    if (cross) *cross = {ToInt(x), ToInt(y)};
    return true;
}
Hit VeltoMath::CheckHitLine(const PointF& a, const PointF& b, const PointF& c, const PointF& d) {
    float x, y;
    if (!CrossSegments(a.X, a.Y, b.X, b.Y, c.X, c.Y, d.X, d.Y, x, y)) return false;
    // The height is that of A, not one between the ends. The hit's DeltaTime stays at its default
    // of 1 and doesn't tell the place along AB.
    return PointF(x, y, a.H);
}

bool VeltoMath::CheckHitLinePlane(const PointF& a1, const PointF& a2, const PointF& b1, const PointF& b2) {
    // Segments on one line give products of 0 in OnBothSides, which would pass. This test tells
    // (0, 0)–(1, 0) from (2, 0)–(3, 0).
    if (Apart(a1.X, a2.X, b1.X, b2.X) || Apart(a1.Y, a2.Y, b1.Y, b2.Y)) return false;
    // Asked both ways, because a segment can cross the other's line beyond that one's ends.
    return OnBothSides(a1, a2, b1, b2) && OnBothSides(b1, b2, a1, a2);
}
bool VeltoMath::CheckHitLinePlane(const Vector3D& a1, const Vector3D& a2, const Vector3D& b1,
                                  const Vector3D& b2) {
    return CheckHitLinePlane(OnGround(a1), OnGround(a2), OnGround(b1), OnGround(b2));
}
bool VeltoMath::CheckHitLinePlane(float a1x, float a1y, float a2x, float a2y, float b1x, float b1y, float b2x,
                                  float b2y) {
    return CheckHitLinePlane(PointF(a1x, a1y), PointF(a2x, a2y), PointF(b1x, b1y), PointF(b2x, b2y));
}

bool VeltoMath::CheckHitLineRect(const PointF& p1, const PointF& p2, float rcx, float rcy, float rcw,
                                 float rch) {
    const float right = rcx + rcw, bottom = rcy + rch;
    // A segment wholly inside touches no side, so the loop below would miss it. An end exactly on
    // an edge is left to that loop.
    if (Inside(p1.X, p1.Y, rcx, rcy, right, bottom) || Inside(p2.X, p2.Y, rcx, rcy, right, bottom))
        return true;
    // The corners go round the rectangle, so that each one and the next, the last with the first,
    // form a side.
    const PointF corners[] = {{rcx, rcy}, {right, rcy}, {right, bottom}, {rcx, bottom}};
    for (size_t i = 0; i < 4; i++) {
        if (CheckHitLinePlane(p1, p2, corners[i], corners[(i + 1) % 4])) return true;
    }
    return false;
}
bool VeltoMath::CheckHitLineRect(const Vector3D& p1, const Vector3D& p2, float rcx, float rcy, float rcw,
                                 float rch) {
    return CheckHitLineRect(OnGround(p1), OnGround(p2), rcx, rcy, rcw, rch);
}

}  // namespace tarnwick::velto::teskel::math
