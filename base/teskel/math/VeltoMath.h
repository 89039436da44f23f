// The geometry of the game. Angles are in degrees. A PointF counts by X and Y, a Vector3D by x and z, the
// plane of the ground; heights are carried along only where an operation says so.
//
//     if (const Hit hit = VeltoMath::CheckHitLine(from, to, wallBegin, wallEnd)) Stop(hit.CrossPoint);
//
// Nothing checks for degenerate input unless it says so: parallel lines and sides without length give
// infinities or NaN.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "base/Array.h"
#include "base/teskel/m3d4/util3d/Transform.h"
#include "base/teskel/math/Hit.h"
#include "base/teskel/type/Circle.h"
#include "base/teskel/type/RectF.h"

namespace tarnwick::velto::teskel::math {

class VeltoMath {
    using Vector3D = m3d4::util3d::Vector3D;
    using Transform = m3d4::util3d::Transform;
    using Point = type::Point;
    using PointF = type::PointF;
    using CircleF = type::CircleF;
    using Rect = type::Rect;
    using RectF = type::RectF;

public:
    static constexpr float PI = 3.1415927f;

    // ---- Lines without ends: where the line through 1 and 2 crosses the line through 3 and 4

    static void GetCrossLine(float v1x, float v1y, float v2x, float v2y, float v3x, float v3y, float v4x,
                             float v4y, float& cx, float& cy);
    static Vector3D GetCrossLine(float v1x, float v1y, float v2x, float v2y, float v3x, float v3y, float v4x,
                                 float v4y);
    static Vector3D GetCrossLine(const Vector3D& v1, const Vector3D& v2, const Vector3D& v3,
                                 const Vector3D& v4);
    static PointF GetCrossLine(const PointF& v1, const PointF& v2, const PointF& v3, const PointF& v4);

    // The point of the line through a1 and a2 that is nearest to p; none when a1 and a2 are the same.
    static std::optional<Vector3D> GetCrossPlane(const Vector3D& a1, const Vector3D& a2, const Vector3D& p);
    static Hit GetCrossPlane(const PointF& a1, const PointF& a2, const PointF& p);

    // ---- Angles

    // The bearing of a vector, 0 to below 360, from +z towards +x; 0 for the zero vector.
    static float VecToAngle(float x, float z);
    // From the first vector to the second, 0 … 360; NaN for a zero vector.
    static float VecToAngle(float v1x, float v1y, float v2x, float v2y);
    static float GetDifferenceAngle(float angle1, float angle2);  // of two bearings, 0 … 180

    // A throw over flat ground goes speed² · sin(2 · angle) / gravity far. No angle, NaN, reaches farther.
    static float GetArrivalAngle(float speed, float gravity, float distance);
    static float GetArrivalDistance(float speed, float gravity, float angle);
    static float GetArrivalSpeed(float gravity, float angle, float distance);

    // ---- Products, distances, normals

    // AB · CD
    static int32_t DotProduct(int32_t ax, int32_t ay, int32_t bx, int32_t by, int32_t cx, int32_t cy,
                              int32_t dx, int32_t dy) {
        return (bx - ax) * (dx - cx) + (by - ay) * (dy - cy);
    }
    static float DotProduct(float ax, float ay, float bx, float by, float cx, float cy, float dx, float dy) {
        return (bx - ax) * (dx - cx) + (by - ay) * (dy - cy);
    }
    // AB · AC
    static int32_t DotProduct(int32_t ax, int32_t ay, int32_t bx, int32_t by, int32_t cx, int32_t cy) {
        return DotProduct(ax, ay, bx, by, ax, ay, cx, cy);
    }
    static float DotProduct(float ax, float ay, float bx, float by, float cx, float cy) {
        return DotProduct(ax, ay, bx, by, ax, ay, cx, cy);
    }
    static float DotProduct(float v1x, float v1y, float v2x, float v2y) { return v1x * v2x + v1y * v2y; }

    static float GetDistance(float x1, float y1, float x2, float y2) {
        return m3d4::util3d::FastMath::Sqrt(GetDistanceSq(x1, y1, x2, y2));
    }
    static float GetDistanceSq(float x1, float y1, float x2, float y2) {
        return (x2 - x1) * (x2 - x1) + (y2 - y1) * (y2 - y1);
    }
    // 1 or -1 for the two sides of the line from 1 to 2, 0 on it.
    static int32_t GetLineSide(float px, float py, float x1, float y1, float x2, float y2);

    // Of length 1: of the plane through three points, which must not lie on one line, and of a line.
    static Vector3D GetNormalVector(const Vector3D& p1, const Vector3D& p2, const Vector3D& p3);
    static std::array<float, 2> GetNormalVector2D(float x1, float y1, float x2, float y2);
    static PointF GetNormalVector2D(const PointF& v1, const PointF& v2);

    // ---- Triangles; circles are {centre x, centre y, radius}

    static float GetTriangleArea(float ax, float ay, float bx, float by, float cx, float cy);
    static std::array<float, 3> GetInscribedCircle(float ax, float ay, float bx, float by, float cx,
                                                   float cy);
    static std::array<float, 3> GetCircumscribedCircle(float ax, float ay, float bx, float by, float cx,
                                                       float cy);
    // The circle outside that touches one side: that opposite C for 0, opposite A for 1, opposite B for 2.
    static std::array<float, 3> GetEscribedCircle(float ax, float ay, float bx, float by, float cx, float cy,
                                                  int32_t side = 0);

    // ---- Numbers

    static int32_t Pow(int32_t x, int32_t y);  // 1 for y below 1
    // The root of a whole number, rounded down; but one below a square gives that square's root. Negative: 0.
    static int64_t Sqrt(int64_t c);
    static float Cbrt(float c);

    static void Sort(const Array<int32_t>& list);  // ascending, in place
    // Sorts the rows in place by their element `target`, ascending. The result is `data`, or with `upOrDown`
    // false a new array of the same rows, descending.
    static Array<Array<int32_t>> QSort(const Array<Array<int32_t>>& data, int32_t target, bool upOrDown);

    // The cells of the line between two cells, from the first to the second. `isXInc`: one for each x.
    static std::vector<Point> GetLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2, bool& isXInc);
    static std::vector<Point> GetLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2);

    // {screen x, screen y, depth} of a point on a view of 240 × 240 that is `viewAngle` wide. Leaves
    // `viewMatrix` moved to the point.
    static std::array<float, 3> TransPoint(float x, float y, float z, Transform& viewMatrix,
                                           int32_t viewAngle);

    // ---- Hit tests. A point on the edge of a rectangle is outside; everywhere else touching counts.

    static bool CheckHitPointRect(int32_t x, int32_t y, int32_t rcx, int32_t rcy, int32_t rcw, int32_t rch);
    static bool CheckHitPointRect(float x, float y, float rcx, float rcy, float rcw, float rch);
    static bool CheckHitPointRect(const Point& p, const Rect& rc);
    static bool CheckHitPointRect(const PointF& p, const RectF& rc);
    static bool CheckHitPointCircle(const Vector3D& pos1, const Vector3D& pos2, float r);
    static bool CheckHitPointCircle(const PointF& p, const CircleF& circle);
    static bool CheckHitPointBox(const Vector3D& point, const Vector3D& min, const Vector3D& max);
    static bool CheckHitPointBox(const PointF& point, const PointF& min, const PointF& max);
    static bool CheckHitPointTriangle(const Vector3D& p, const Vector3D& v1, const Vector3D& v2,
                                      const Vector3D& v3);
    static bool CheckHitPointTriangle(const PointF& p, const PointF& v1, const PointF& v2, const PointF& v3);
    // Whether (x, z) lies in a convex polygon: outside on the first edge's line, inside on the other edges.
    static bool IsContainPoint(std::span<const Vector3D> v, float x, float z);
    static bool IsContainPoint(std::span<const PointF> v, float x, float z);

    static bool CheckHitCircle(const Vector3D& pos1, float rad1, const Vector3D& pos2, float rad2);
    static bool CheckHitCircle(const CircleF& c1, const CircleF& c2);
    static bool CheckHitRect(int32_t x1, int32_t y1, int32_t w1, int32_t h1, int32_t x2, int32_t y2,
                             int32_t w2, int32_t h2);
    static bool CheckHitRect(float x1, float y1, float w1, float h1, float x2, float y2, float w2, float h2);
    // Both are {x, y, width, height}.
    static bool CheckHitRect(const Array<int32_t>& rect1, const Array<int32_t>& rect2);
    static bool CheckHitRect(const RectF& rect1, const RectF& rect2);

    // Where a way from outside enters a circle. A way that begins inside doesn't count as a hit.
    static bool CheckHitLineCircle(const Vector3D& pos1, const Vector3D& vec1, const Vector3D& pos2, float r,
                                   Vector3D* cross = nullptr);
    static Hit CheckHitLineCircle(const PointF& p1, const PointF& p2, const CircleF& circle);

    // Where the segments AB and CD cross. Parallel segments never do, even if they overlap.
    static bool CheckHitLine(int32_t ax, int32_t ay, int32_t bx, int32_t by, int32_t cx, int32_t cy,
                             int32_t dx, int32_t dy, std::array<int32_t, 2>* cross = nullptr);
    static bool CheckHitLine(float ax, float ay, float bx, float by, float cx, float cy, float dx, float dy,
                             std::array<float, 2>* cross = nullptr);
    static Hit CheckHitLine(const PointF& a, const PointF& b, const PointF& c, const PointF& d);

    // Whether two segments touch at all, overlapping ones included.
    static bool CheckHitLinePlane(const Vector3D& a1, const Vector3D& a2, const Vector3D& b1,
                                  const Vector3D& b2);
    static bool CheckHitLinePlane(const PointF& a1, const PointF& a2, const PointF& b1, const PointF& b2);
    static bool CheckHitLinePlane(float a1x, float a1y, float a2x, float a2y, float b1x, float b1y, float b2x,
                                  float b2y);
    // Whether a segment touches a rectangle or lies in it.
    static bool CheckHitLineRect(const Vector3D& p1, const Vector3D& p2, float rcx, float rcy, float rcw,
                                 float rch);
    static bool CheckHitLineRect(const PointF& p1, const PointF& p2, float rcx, float rcy, float rcw,
                                 float rch);

private:
    static PointF OnGround(const Vector3D& v) { return {v.GetX(), v.GetZ()}; }
    // From `from` along `way`.
    static Hit EnterCircle(const PointF& from, const PointF& way, const CircleF& circle);
};

}  // namespace tarnwick::velto::teskel::math
