// The hit tests: which edges count, and what a hit reports.
#include <gtest/gtest.h>

#include "base/teskel/math/VeltoMath.h"

namespace tarnwick::velto::teskel::math {
namespace {

using m3d4::util3d::Vector3D;
using type::CircleF;
using type::Point;
using type::PointF;
using type::Rect;
using type::RectF;

TEST(HitTest, Results) {
    EXPECT_FALSE(Hit());
    EXPECT_FALSE(Hit(false));
    EXPECT_TRUE(Hit(true));
    // A hit without a known place carries NaN coordinates, which do not count as empty. Callers
    // must test the hit itself, not its point.
    EXPECT_TRUE(std::isnan(Hit(true).CrossPoint.X));
    EXPECT_FALSE(Hit(true).CrossPoint.IsEmpty());
    // A hit made from a point alone has the time 1.
    EXPECT_EQ(Hit(PointF(1, 2)).DeltaTime, 1);
}

TEST(HitTest, PointsInRectangles) {
    EXPECT_TRUE(VeltoMath::CheckHitPointRect(5, 5, 0, 0, 10, 10));
    // The corner and all four edges lie outside: a point must be strictly within the rectangle.
    // The whole-number and float forms agree.
    for (const auto& [x, y] : {std::pair(0, 0), {0, 5}, {5, 0}, {10, 5}, {5, 10}}) {
        EXPECT_FALSE(VeltoMath::CheckHitPointRect(x, y, 0, 0, 10, 10));
        EXPECT_FALSE(VeltoMath::CheckHitPointRect(Point(x, y), Rect(0, 0, 10, 10)));
        EXPECT_FALSE(VeltoMath::CheckHitPointRect(PointF(Point(x, y)), RectF(0, 0, 10, 10)));
    }
}

TEST(HitTest, PointsInTrianglesAndPolygons) {
    const PointF v1(0, 0), v2(10, 0), v3(0, 10);
    // Unlike rectangles, triangles include their border: v2 is a corner and (5, 5) lies on the
    // long side. The corners may run either way round.
    for (const PointF& inside : {PointF(1, 1), v2, PointF(5, 5)}) {
        EXPECT_TRUE(VeltoMath::CheckHitPointTriangle(inside, v1, v2, v3));
        EXPECT_TRUE(VeltoMath::CheckHitPointTriangle(inside, v3, v2, v1));
    }
    // 6 + 6 is more than 10, so the point is beyond the long side.
    EXPECT_FALSE(VeltoMath::CheckHitPointTriangle(PointF(6, 6), v1, v2, v3));

    // Whether an edge counts depends on where the list starts. Here the first edge is x = 0 and is
    // left out, while (5, 10) on the second edge counts.
    const auto square = Array<PointF>::Of({{0, 0}, {0, 10}, {10, 10}, {10, 0}});
    EXPECT_TRUE(VeltoMath::IsContainPoint(square, 5, 5));
    EXPECT_TRUE(VeltoMath::IsContainPoint(square, 5, 10));
    EXPECT_FALSE(VeltoMath::IsContainPoint(square, 11, 5));
    EXPECT_FALSE(VeltoMath::IsContainPoint(square, 0, 5));  // on the first edge
    // The same square started at another corner, with z in place of y. Now x = 10 is the first
    // edge and is left out, and x = 0 counts.
    const std::vector<Vector3D> other = {{10, 0, 0}, {10, 0, 10}, {0, 0, 10}, {0, 0, 0}};
    EXPECT_TRUE(VeltoMath::IsContainPoint(other, 0, 5));
    EXPECT_FALSE(VeltoMath::IsContainPoint(other, 10, 5));
}

TEST(HitTest, ShapesThatTouch) {
    // Rectangles that share only the edge x = 10 do hit each other, though a point on that edge
    // would not.
    EXPECT_TRUE(VeltoMath::CheckHitRect(0, 0, 10, 10, 10, 0, 5, 5));
    EXPECT_FALSE(VeltoMath::CheckHitRect(RectF(0, 0, 10, 10), RectF(10.5f, 0, 5, 5)));
    // The centres are 2 apart, exactly the sum of the radii, and touching counts. The third
    // number, 0 against 9, has no influence. For vectors the plane is x and z.
    EXPECT_TRUE(VeltoMath::CheckHitCircle(CircleF(0, 0, 0, 1), CircleF(2, 0, 9, 1)));
    EXPECT_FALSE(VeltoMath::CheckHitCircle(Vector3D(), 1, Vector3D(0, 0, 2.0001f), 1));
    EXPECT_TRUE(VeltoMath::CheckHitPointCircle(PointF(0, 2), CircleF(0, 0, 0, 2)));
    // A box may be flat: it runs from 1 to 1 in x, and the borders count.
    EXPECT_TRUE(VeltoMath::CheckHitPointBox(PointF(1, 1, 1), PointF(1, 0, 0), PointF(1, 2, 2)));
    EXPECT_FALSE(VeltoMath::CheckHitPointBox(Vector3D(1, 3, 1), Vector3D(), Vector3D(2, 2, 2)));
}

TEST(HitTest, CrossingSegments) {
    const auto cross = [](PointF a, PointF b, PointF c, PointF d) {
        return VeltoMath::CheckHitLine(a, b, c, d);
    };
    // The z of the crossing is that of the first point, 7, and not a value between 7 and 0.
    EXPECT_EQ(cross({0, 0, 7}, {10, 0}, {5, -5}, {5, 5}).CrossPoint, PointF(5, 0, 7));
    EXPECT_FALSE(cross({0, 0}, {10, 0}, {5, 1}, {5, 5}));
    EXPECT_EQ(cross({0, 0}, {10, 0}, {10, 0}, {10, 5}).CrossPoint, PointF(10, 0));
    // Segments that overlap on one line have no single crossing and give no hit here.
    // CheckHitLinePlane below does accept them.
    EXPECT_FALSE(cross({0, 0}, {10, 0}, {5, 0}, {15, 0}));

    std::array<int32_t, 2> at{};
    // The lines y = x and y = 1 - x/3 meet at x = 0.75, and the whole-number form cuts both
    // coordinates to 0.
    EXPECT_TRUE(VeltoMath::CheckHitLine(0, 0, 3, 3, 0, 1, 3, 0, &at));
    EXPECT_EQ(at, (std::array<int32_t, 2>{0, 0}));  // 0.75, cut

    EXPECT_TRUE(VeltoMath::CheckHitLinePlane(0, 0, 10, 0, 5, 0, 15, 0));
    EXPECT_TRUE(VeltoMath::CheckHitLinePlane(0, 0, 10, 0, 10, 0, 10, 5));
    EXPECT_FALSE(VeltoMath::CheckHitLinePlane(0, 0, 10, 0, 11, 0, 15, 0));
    EXPECT_FALSE(VeltoMath::CheckHitLinePlane(0, 0, 10, 10, 5, 0, 10, 4));

    // A segment that lies wholly inside hits without crossing any edge.
    EXPECT_TRUE(VeltoMath::CheckHitLineRect(PointF(5, 5), PointF(6, 6), 0, 0, 10, 10));
    EXPECT_TRUE(VeltoMath::CheckHitLineRect(PointF(-5, 5), PointF(15, 5), 0, 0, 10, 10));
    // Vectors are taken in x and z. At x = 0 the segment has reached z = 10.5, just past the
    // corner at 10.
    EXPECT_FALSE(VeltoMath::CheckHitLineRect(Vector3D(-5, 0, 5), Vector3D(5, 0, 16), 0, 0, 10, 10));
}

TEST(HitTest, EnteringACircle) {
    const Hit hit = VeltoMath::CheckHitLineCircle(PointF(-2, 0), PointF(2, 0), CircleF(0, 0, 0, 1));
    EXPECT_EQ(hit.CrossPoint, PointF(-1, 0));
    // The way from -2 to 2 is 4 long and meets the circle after 1, hence 0.25.
    EXPECT_EQ(hit.DeltaTime, 0.25f);
    // Only entering counts: a segment that starts inside gives no hit, nor does one without
    // length.
    EXPECT_FALSE(VeltoMath::CheckHitLineCircle(PointF(0, 0), PointF(2, 0), CircleF(0, 0, 0, 1)));
    EXPECT_FALSE(VeltoMath::CheckHitLineCircle(PointF(1, 0), PointF(1, 0), CircleF(0, 0, 0, 1)));
    Vector3D cross;
    EXPECT_TRUE(VeltoMath::CheckHitLineCircle({-2, 5, 0}, {4, 0, 0}, {}, 1, &cross));
    // The height 5 of the start plays no part, and the crossing is reported with y = 0.
    EXPECT_EQ(cross, Vector3D(-1, 0, 0));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::math
