// Lines, angles, triangles and numbers; the hit tests are in HitTests.cpp. All of it is single precision,
// step by step in the written order, because results are stored and compared.
#include "base/teskel/math/VeltoMath.h"

#include <algorithm>
#include <cmath>

#include "base/teskel/util/collections/ArrayUtil.h"

namespace tarnwick::velto::teskel::math {

using m3d4::util3d::FastMath;
using m3d4::util3d::Vector3D;
using type::Point;
using type::PointF;

namespace {

// Stands for an angle that doesn't exist; test it with std::isnan, as it equals nothing, itself
// included.
constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();

}  // namespace

// ---- Lines

void VeltoMath::GetCrossLine(float v1x, float v1y, float v2x, float v2y, float v3x, float v3y, float v4x,
                             float v4y, float& cx, float& cy) {
    // Both lines as a · x + b · y + c = 0.
    const float a1 = v2y - v1y, b1 = v1x - v2x, c1 = -a1 * v1x - b1 * v1y;
    const float a3 = v4y - v3y, b3 = v3x - v4x, c3 = -a3 * v3x - b3 * v3y;
    // The determinant of both equations, 0 for parallel lines. For (0, 0)–(2, 2) and (0, 2)–(2, 0)
    // it is 8, and the crossing is (8 / 8, 8 / 8) = (1, 1).
    const float den = b1 * a3 - a1 * b3;
    cx = (c1 * b3 - b1 * c3) / den;
    cy = (a1 * c3 - c1 * a3) / den;
}

PointF VeltoMath::GetCrossLine(const PointF& v1, const PointF& v2, const PointF& v3, const PointF& v4) {
    PointF cross;
    // Only X and Y are filled in; the points' heights play no part.
    GetCrossLine(v1.X, v1.Y, v2.X, v2.Y, v3.X, v3.Y, v4.X, v4.Y, cross.X, cross.Y);
    return cross;
}

Vector3D VeltoMath::GetCrossLine(float v1x, float v1y, float v2x, float v2y, float v3x, float v3y, float v4x,
                                 float v4y) {
    float cx, cy;
    GetCrossLine(v1x, v1y, v2x, v2y, v3x, v3y, v4x, v4y, cx, cy);
    // The second coordinate is the ground's z, so it goes there and the height is 0.
    return {cx, 0, cy};
}

Vector3D VeltoMath::GetCrossLine(const Vector3D& v1, const Vector3D& v2, const Vector3D& v3,
                                 const Vector3D& v4) {
    return GetCrossLine(v1.GetX(), v1.GetZ(), v2.GetX(), v2.GetZ(), v3.GetX(), v3.GetZ(), v4.GetX(),
                        v4.GetZ());
}

Hit VeltoMath::GetCrossPlane(const PointF& a1, const PointF& a2, const PointF& p) {
    const PointF d = a2 - a1;
    const float length = d.Length2();
    if (length == 0) return false;
    // The quotient is the share of the way from a1 to a2. It isn't limited to 0 … 1, so the point
    // may lie beyond either end. For (0, 0), (4, 0) and p = (1, 3) it is 4 / 16 = 0.25, which
    // gives (1, 0).
    return a1 + d * (d.Dot(p - a1) / length);
}

std::optional<Vector3D> VeltoMath::GetCrossPlane(const Vector3D& a1, const Vector3D& a2, const Vector3D& p) {
    // Works on the ground: heights are dropped, and the result has height 0.
    const Hit hit = GetCrossPlane(OnGround(a1), OnGround(a2), OnGround(p));
    if (!hit) return std::nullopt;
    return Vector3D(hit.CrossPoint.X, 0, hit.CrossPoint.Y);
}

// ---- Angles

float VeltoMath::VecToAngle(float x, float z) {
    // Straight back and the zero vector are answered here, without the arc tangent.
    if (x == 0 && z <= 0) return z < 0 ? 180 : 0;
    const float angle = FastMath::Atan2(z, x);
    // The remainder turns a sum of 360 into 0, which keeps the bearing below 360.
    return x < 0 ? std::fmod(angle + 180, 360.0f) : angle;
}

float VeltoMath::VecToAngle(float v1x, float v1y, float v2x, float v2y) {
    // Vectors of about unit length are taken as they are.
    const auto normalize = [](float& x, float& y) {
        const float square = x * x + y * y;
        // Such vectors skip the root and the divisions, and with them their rounding.
        if (square > 0.9999f && square < 1.0001f) return;
        const float length = FastMath::Sqrt(square);
        x /= length;
        y /= length;
    };
    normalize(v1x, v1y);
    normalize(v2x, v2y);
    // Rounding, or the tolerance above, can take the product slightly past 1 or -1, where the arc
    // cosine has no value.
    const float angle = FastMath::Acos(std::clamp(DotProduct(v1x, v1y, v2x, v2y), -1.0f, 1.0f));
    // The arc cosine can't tell the direction of the turn; the cross product's sign does. From (1,
    // 0) to (0, 1) it is -1 and the result 90; to (0, -1) it is 1 and the result 270.
    return v1y * v2x - v1x * v2y > 0 ? 360 - angle : angle;
}

float VeltoMath::GetDifferenceAngle(float angle1, float angle2) {
    const float difference = FastMath::Abs(angle2 - angle1);
    if (difference <= 180) return difference;
    // Moves angle1 by one full turn towards angle2: 350 and 10 differ by 340, so 350 becomes -10
    // and the result is 20. A single turn is enough only for angles within the same 360 degrees.
    return FastMath::Abs(angle2 - (angle2 < angle1 ? angle1 - 360 : angle1 + 360));
}

float VeltoMath::GetArrivalAngle(float speed, float gravity, float distance) {
    // The range formula solved for sin(2 · angle). Speed 10, gravity 10 and distance 5 give 0.5,
    // hence 30 / 2 = 15 degrees; of the two angles that reach the distance this is the flatter
    // one.
    const float sine = gravity * distance / (speed * speed);
    return sine > 1 ? kNaN : FastMath::Asin(sine) * 0.5f;
}

float VeltoMath::GetArrivalDistance(float speed, float gravity, float angle) {
    // The level part of the speed times the time of flight, which is twice the rising part divided
    // by gravity.
    return FastMath::Cos(angle) * speed * (FastMath::Sin(angle) * speed) * 2 / gravity;
}

float VeltoMath::GetArrivalSpeed(float gravity, float angle, float distance) {
    // The same formula solved for the speed: at 45 degrees, gravity 10 and distance 10 give the
    // root of 100, which is 10.
    return FastMath::Sqrt(distance / (FastMath::Sin(angle + angle) / gravity));
}

// ---- Sides and normals

int32_t VeltoMath::GetLineSide(float px, float py, float x1, float y1, float x2, float y2) {
    // Twice the signed area of the triangle of all three points. For the line from (0, 0) to (4,
    // 0), the point (1, 1) gives 4 and so 1, while (1, -1) gives -1.
    const float side = (y1 - y2) * px + (y2 - py) * x1 + (py - y1) * x2;
    return (side > 0) - (side < 0);
}

Vector3D VeltoMath::GetNormalVector(const Vector3D& p1, const Vector3D& p2, const Vector3D& p3) {
    Vector3D normal;
    // The order of the points sets the direction; swapping p2 and p3 turns the normal round.
    // Points on one line can give a zero product, for which Normalize throws.
    normal.Cross(p2 - p1, p3 - p1);
    normal.Normalize();
    return normal;
}

std::array<float, 2> VeltoMath::GetNormalVector2D(float x1, float y1, float x2, float y2) {
    const float dx = x2 - x1, dy = y2 - y1;
    const float length = FastMath::Sqrt(dx * dx + dy * dy);
    // Dividing would give NaN here, so the vector is returned undivided.
    if (length == 0) return {dy, -dx};
    // The direction turned by a right angle: from (0, 0) to (3, 4) the normal is (0.8, -0.6).
    return {dy / length, -dx / length};
}

PointF VeltoMath::GetNormalVector2D(const PointF& v1, const PointF& v2) {
    const auto [x, y] = GetNormalVector2D(v1.X, v1.Y, v2.X, v2.Y);
    return {x, y};
}

// ---- Triangles

float VeltoMath::GetTriangleArea(float ax, float ay, float bx, float by, float cx, float cy) {
    // The cross product is negative for one winding of the corners, hence the absolute value.
    return FastMath::Abs((bx - ax) * (cy - ay) - (by - ay) * (cx - ax)) * 0.5f;
}

std::array<float, 3> VeltoMath::GetInscribedCircle(float ax, float ay, float bx, float by, float cx,
                                                   float cy) {
    // Each side bears the letter of the corner opposite to it.
    const float a = GetDistance(bx, by, cx, cy), b = GetDistance(cx, cy, ax, ay),
                c = GetDistance(ax, ay, bx, by);
    const float sum = a + b + c;
    // The centre is the mean of the corners, weighted by the opposite sides; the radius is the
    // area over half the perimeter. For (0, 0), (4, 0), (0, 3) the sides are 5, 3, 4, and both the
    // centre's coordinates and the radius are 1.
    return {(a * ax + b * bx + c * cx) / sum, (a * ay + b * by + c * cy) / sum,
            GetTriangleArea(ax, ay, bx, by, cx, cy) / (sum * 0.5f)};
}

std::array<float, 3> VeltoMath::GetCircumscribedCircle(float ax, float ay, float bx, float by, float cx,
                                                       float cy) {
    const float a = GetDistance(bx, by, cx, cy), b = GetDistance(cx, cy, ax, ay),
                c = GetDistance(ax, ay, bx, by);
    const float a2 = a * a, b2 = b * b, c2 = c * c;
    const float wa = a2 * (b2 + c2 - a2), wb = b2 * (c2 + a2 - b2), wc = c2 * (a2 + b2 - c2);
    const float area = GetTriangleArea(ax, ay, bx, by, cx, cy);
    // Equals wa + wb + wc, so the division makes a weighted mean. For (0, 0), (4, 0), (0, 3) the
    // weights are 0, 288, 288 and this is 576, which gives the centre (2, 1.5) and the radius 2.5.
    const float den = 16 * (area * area);
    return {(wc * cx + (wa * ax + wb * bx)) / den, (wc * cy + (wa * ay + wb * by)) / den,
            a * b * c / (4 * area)};
}

std::array<float, 3> VeltoMath::GetEscribedCircle(float ax, float ay, float bx, float by, float cx, float cy,
                                                  int32_t side) {
    float a = GetDistance(bx, by, cx, cy), b = GetDistance(cx, cy, ax, ay), c = GetDistance(ax, ay, bx, by);
    // A negative weight pushes the centre across that side. With (0, 0), (4, 0), (0, 3) and side 0
    // the sum is 4, the centre (3, -3) and the radius 3. Other values of side negate nothing and
    // give the inscribed circle.
    if (side == 0) c = -c;
    if (side == 1) a = -a;
    if (side == 2) b = -b;
    const float sum = c + (a + b);
    return {(c * cx + (a * ax + b * bx)) / sum, (c * cy + (a * ay + b * by)) / sum,
            GetTriangleArea(ax, ay, bx, by, cx, cy) * 2 / (a + c + b)};
}

// ---- Numbers

int32_t VeltoMath::Pow(int32_t x, int32_t y) {
    // One multiplication for each unit of y; the product must fit into 32 bits.
    int32_t power = 1;
    for (; y > 0; y--)
        power *= x;
    return power;
}

int64_t VeltoMath::Sqrt(int64_t c) {
    if (c <= 0) return 0;
    // The smallest number whose square reaches c. The double may be one off for large c.
    auto a = static_cast<int64_t>(std::sqrt(static_cast<double>(c)));
    // Unsigned, because for the largest c the root's square exceeds the signed range.
    const auto reaches = [c](int64_t root) {
        return static_cast<uint64_t>(root) * static_cast<uint64_t>(root) >= static_cast<uint64_t>(c);
    };
    while (reaches(a - 1))
        a--;
    while (!reaches(a))
        a++;
    // Ten steps, no more and no less: they decide to which side numbers next to a square fall.
    for (int step = 0; step < 10; step++)
        a = (a + c / a) / 2;
    // For 8 the start is 3 and the steps alternate 2, 3, 2, 3 …, so the tenth gives 3; an odd
    // count would give 2. For 10 they go from 4 to 3 and stay there.
    return a;
}

float VeltoMath::Cbrt(float c) {
    // The steps start from 1 and need a positive target, so the sign is taken off and put back.
    if (c < 0) return -Cbrt(-c);
    // Large roots may go on alternating between two neighbours, hence the limit.
    constexpr int kMostSteps = 1000;
    double root = 1;
    for (int step = 0; step < kMostSteps; step++) {
        const double last = root;
        root = (last + last + c / (last * last)) / 3;
        // Written as a negation so that NaN ends the loop as well.
        if (!(std::abs(root - last) > 1e-11)) break;
    }
    return static_cast<float>(root);
}

void VeltoMath::Sort(const Array<int32_t>& list) {
    std::sort(list.begin(), list.end());
}

Array<Array<int32_t>> VeltoMath::QSort(const Array<Array<int32_t>>& data, int32_t target, bool upOrDown) {
    const auto compare = [target](const Array<int32_t>& a, const Array<int32_t>& b) {
        // Widened first, as the difference of two 32-bit numbers may not fit into 32 bits.
        return int64_t{a[target]} - b[target];
    };
    util::ArrayUtil::QuickSort(data, 0, data.Length(), compare);
    if (upOrDown) return data;
    // Cloned before reversing, so that the caller's array stays ascending. Rows that compare equal
    // are reversed among themselves too.
    const Array<Array<int32_t>> descending = data.Clone();
    std::reverse(descending.begin(), descending.end());
    return descending;
}

// ---- Cells and the screen

std::vector<Point> VeltoMath::GetLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2, bool& isXInc) {
    const int32_t dx = std::abs(x2 - x1), dy = std::abs(y2 - y1);
    isXInc = dx >= dy;
    // Each step goes along the longer side. It also goes along the shorter one when enough of that has added
    // up.
    const int32_t far = std::max(dx, dy), near = std::min(dx, dy);
    Point at(x1, y1);
    // These refer into the point, so stepping them moves it.
    int32_t& fast = isXInc ? at.X : at.Y;
    int32_t& slow = isXInc ? at.Y : at.X;
    const int32_t signX = x2 < x1 ? -1 : 1, signY = y2 < y1 ? -1 : 1;

    std::vector<Point> cells = {at};
    // Doubled numbers avoid halves. From (0, 0) to (4, 2) this starts at 0, and the cells are (0,
    // 0), (1, 1), (2, 1), (3, 2), (4, 2): one more than the longer side has steps.
    int32_t error = 2 * near - far;
    for (int32_t step = 0; step < far; step++) {
        fast += isXInc ? signX : signY;
        if (error >= 0) {
            slow += isXInc ? signY : signX;
            error -= 2 * far;
        }
        error += 2 * near;
        cells.push_back(at);
    }
    return cells;
}

std::vector<Point> VeltoMath::GetLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2) {
    bool isXInc;
    return GetLine(x1, y1, x2, y2, isXInc);
}

std::array<float, 3> VeltoMath::TransPoint(float x, float y, float z, Transform& viewMatrix,
                                           int32_t viewAngle) {
    constexpr float kHalfView = 120;
    // An odd angle loses its half degree: 45 gives 22.
    const int32_t halfAngle = viewAngle / 2;  // in whole degrees
    // Puts the edge of the viewing angle on the edge of the screen. For 90 degrees the scale is
    // 120, and a point seen at x = 5, depth 10 lands on 5 · 120 / 10 + 120 = 180.
    const float scale = 1 / FastMath::Tan(static_cast<float>(halfAngle)) * kHalfView;
    viewMatrix.Translate(x, y, z);
    Vector3D seen;
    // After the move, the matrix takes the origin to where the point is seen.
    viewMatrix.TransVector(seen, seen);
    const float depth = seen.GetZ();
    // Nothing is clipped: a negative depth yields coordinates too, so callers need the depth to
    // judge them.
    return {seen.GetX() * scale / depth + kHalfView, seen.GetY() * scale / depth + kHalfView, depth};
}

}  // namespace tarnwick::velto::teskel::math
