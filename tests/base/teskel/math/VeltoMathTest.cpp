// The geometry: crossings, angles, circles, roots and lines of cells.
#include "base/teskel/math/VeltoMath.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace tarnwick::velto::teskel::math {
namespace {

using m3d4::util3d::Vector3D;
using testing::ElementsAre;
using testing::FloatEq;
using type::Point;
using type::PointF;

TEST(VeltoMathTest, Lines) {
    // The lines are endless: the first pair of points stops at x = 1, yet the crossing lies at x =
    // 2.
    EXPECT_EQ(VeltoMath::GetCrossLine(PointF(0, 0), PointF(1, 0), PointF(2, 0), PointF(2, 1)), PointF(2, 0));
    EXPECT_EQ(VeltoMath::GetCrossLine(0, 0, 1, 0, 2, 0, 2, 1), Vector3D(2, 0, 0));
    // Parallel lines do not throw. The caller gets coordinates that are not finite and has to test
    // for them.
    const PointF never = VeltoMath::GetCrossLine(PointF(0, 0), PointF(1, 0), PointF(0, 1), PointF(1, 1));
    EXPECT_FALSE(std::isfinite(never.X));

    // The foot of the perpendicular from (1, 3) lies a quarter of the way along, so z is 1 + 4/4 =
    // 2. The time stays 1 and does not report that quarter.
    const Hit foot = VeltoMath::GetCrossPlane(PointF(0, 0, 1), PointF(4, 0, 5), PointF(1, 3));
    EXPECT_EQ(foot.CrossPoint, PointF(1, 0, 2));
    EXPECT_EQ(foot.DeltaTime, 1);
    // A line given by two equal points has no direction, so there is no hit.
    EXPECT_FALSE(VeltoMath::GetCrossPlane(PointF(1, 1), PointF(1, 1), PointF(0, 0)));
    // Vectors are measured in x and z only, and the result has y = 0 although the line runs at
    // height 7. Two points that differ only in y therefore count as one, and the next check gets
    // no value.
    EXPECT_EQ(VeltoMath::GetCrossPlane(Vector3D(0, 7, 0), Vector3D(0, 7, 4), Vector3D(1, 0, 3)),
              Vector3D(0, 0, 3));
    EXPECT_EQ(VeltoMath::GetCrossPlane(Vector3D(), Vector3D(0, 7, 0), Vector3D()), std::nullopt);
}

TEST(VeltoMathTest, Angles) {
    // Bearings start at 0 along z, grow towards x and stay below 360. The row with -0.0f matters
    // because std::atan2 gives minus half a turn for it, which still has to come out as 180.
    const struct {
        float x, z, angle;
    } bearings[] = {{0, 1, 0},  {1, 0, 90},    {0, -1, 180}, {-0.0f, -1, 180}, {-1, 0, 270},
                    {1, 1, 45}, {-1, -1, 225}, {-1, 1, 315}, {0, 0, 0}};
    for (const auto& b : bearings)
        EXPECT_FLOAT_EQ(VeltoMath::VecToAngle(b.x, b.z), b.angle) << b.x << ' ' << b.z;

    // With four numbers the result is the turn from the first vector to the second, in one
    // direction only: (1, 0) to (0, 1) is 90, while (0, 2) to (3, 0) is the long way, 270. A zero
    // vector gives NaN.
    EXPECT_FLOAT_EQ(VeltoMath::VecToAngle(1, 0, 0, 1), 90);
    EXPECT_FLOAT_EQ(VeltoMath::VecToAngle(0, 2, 3, 0), 270);
    EXPECT_FLOAT_EQ(VeltoMath::VecToAngle(3, 4, 3, 4), 0);
    EXPECT_TRUE(std::isnan(VeltoMath::VecToAngle(0, 0, 1, 0)));

    // The shorter way round and without a sign, so the order of the angles does not matter: 350 to
    // 10 is 20, not 340.
    EXPECT_EQ(VeltoMath::GetDifferenceAngle(350, 10), 20);
    EXPECT_EQ(VeltoMath::GetDifferenceAngle(10, 350), 20);
    EXPECT_EQ(VeltoMath::GetDifferenceAngle(0, 180), 180);

    // The three functions undo one another, so the distance found here must lead back to the angle
    // 30 and the speed 10. The farthest reach is 10 * 10 / 2 = 50, so no angle fits 51 and the
    // answer is NaN.
    const float reach = VeltoMath::GetArrivalDistance(10, 2, 30);
    EXPECT_FLOAT_EQ(VeltoMath::GetArrivalAngle(10, 2, reach), 30);
    EXPECT_FLOAT_EQ(VeltoMath::GetArrivalSpeed(2, 30, reach), 10);
    EXPECT_TRUE(std::isnan(VeltoMath::GetArrivalAngle(10, 2, 51)));
}

TEST(VeltoMathTest, SidesNormalsAndTriangles) {
    // Each vector is given by its two ends: (3, 4) and (1, 2) make 3 + 8 = 11. The shorter form
    // shares the starting point (1, 1).
    EXPECT_EQ(VeltoMath::DotProduct(1, 1, 4, 5, 1, 1, 2, 3), 11);
    EXPECT_EQ(VeltoMath::DotProduct(1.0f, 1.0f, 4.0f, 5.0f, 2.0f, 3.0f), 11);
    EXPECT_EQ(VeltoMath::GetLineSide(0, 1, 0, 0, 1, 0), 1);
    EXPECT_EQ(VeltoMath::GetLineSide(0, -1, 0, 0, 1, 0), -1);
    // The line goes on past its ends: (5, 0) lies on it though the second point is at 1.
    EXPECT_EQ(VeltoMath::GetLineSide(5, 0, 0, 0, 1, 0), 0);
    EXPECT_THAT(VeltoMath::GetNormalVector2D(0, 0, 2, 0), ElementsAre(0, -1));
    EXPECT_EQ(VeltoMath::GetNormalVector({}, {2, 0, 0}, {0, 2, 0}), Vector3D(0, 0, 1));
    // Three points in one line span no plane, and the zero vector that results cannot be
    // normalized.
    EXPECT_THROW(VeltoMath::GetNormalVector({}, {2, 0, 0}, {4, 0, 0}), ArithmeticException);

    // The sides are 3, 4 and 5, so the area and half the perimeter are both 6. The inscribed
    // radius is 6 / 6 = 1, and the circumscribed circle is centred on the middle of the long side.
    EXPECT_EQ(VeltoMath::GetTriangleArea(0, 0, 4, 0, 0, 3), 6);
    EXPECT_THAT(VeltoMath::GetInscribedCircle(0, 0, 4, 0, 0, 3), ElementsAre(1, 1, 1));
    EXPECT_THAT(VeltoMath::GetCircumscribedCircle(0, 0, 4, 0, 0, 3), ElementsAre(2, 1.5, 2.5));
    // The last argument picks the side that the circle touches from outside. The radius is the
    // area divided by half the perimeter less that side: 6 / (6 - 4) = 3, then 6 / (6 - 5) = 6,
    // then 6 / (6 - 3) = 2.
    EXPECT_THAT(VeltoMath::GetEscribedCircle(0, 0, 4, 0, 0, 3), ElementsAre(3, -3, 3));
    EXPECT_THAT(VeltoMath::GetEscribedCircle(0, 0, 4, 0, 0, 3, 1), ElementsAre(6, 6, 6));
    EXPECT_THAT(VeltoMath::GetEscribedCircle(0, 0, 4, 0, 0, 3, 2), ElementsAre(-2, 2, 2));
}

TEST(VeltoMathTest, PowersAndRoots) {
    EXPECT_EQ(VeltoMath::Pow(2, 10), 1024);
    // A negative exponent gives 1, not a fraction.
    EXPECT_EQ(VeltoMath::Pow(5, -3), 1);
    EXPECT_EQ(VeltoMath::Pow(-2, 3), -8);

    // Roots go to the nearest whole number, so 3 gives 2 and 99 gives 10, and negative input gives
    // 0. The greatest value is an exception: its root is nearest to 3037000500, but the square of
    // that no longer fits 64 bits, so one less is expected.
    const int64_t roots[][2] = {{-4, 0},
                                {0, 0},
                                {1, 1},
                                {2, 1},
                                {3, 2},
                                {4, 2},
                                {8, 3},
                                {15, 4},
                                {16, 4},
                                {17, 4},
                                {99, 10},
                                {1000000, 1000},
                                {INT64_MAX, 3037000499},
                                {int64_t{1} << 62, int64_t{1} << 31}};
    for (const auto& [square, root] : roots)
        EXPECT_EQ(VeltoMath::Sqrt(square), root) << square;

    EXPECT_FLOAT_EQ(VeltoMath::Cbrt(27), 3);
    EXPECT_FLOAT_EQ(VeltoMath::Cbrt(-8), -2);
    EXPECT_FLOAT_EQ(VeltoMath::Cbrt(-2), -1.259921f);
    EXPECT_FLOAT_EQ(VeltoMath::Cbrt(1e30f), 1e10f);
}

TEST(VeltoMathTest, Sorts) {
    const auto row = [](int32_t a, int32_t b) { return Array<int32_t>::Of({a, b}); };
    const auto firsts = [](const Array<Array<int32_t>>& rows) {
        std::vector<int32_t> result;
        for (const auto& r : rows)
            result.push_back(r[1]);
        return result;
    };
    const auto data = Array<Array<int32_t>>::Of({row(3, 30), row(1, 10), row(2, 20), row(1, 11)});
    // The argument is sorted upwards in place even when the descending order is asked for, and the
    // returned rows are its reverse. Rows with equal keys may change places: 10 stood before 11
    // and now follows it.
    EXPECT_THAT(firsts(VeltoMath::QSort(data, 0, false)), ElementsAre(30, 20, 10, 11));
    EXPECT_THAT(firsts(data), ElementsAre(11, 10, 20, 30));
    EXPECT_EQ(VeltoMath::QSort(data, 0, true), data);
    const auto list = Array<int32_t>::Of({3, 1, 2});
    VeltoMath::Sort(list);
    EXPECT_THAT(list.Span(), ElementsAre(1, 2, 3));
}

TEST(VeltoMathTest, LinesOfCells) {
    bool isXInc = false;
    // The longer distance sets the pace, here x, with one cell for each step. The heights 0, 0.4,
    // 0.8, 1.2, 1.6 and 2 are rounded to 0, 0, 1, 1, 2 and 2.
    EXPECT_THAT(VeltoMath::GetLine(0, 0, 5, 2, isXInc),
                ElementsAre(Point(0, 0), Point(1, 0), Point(2, 1), Point(3, 1), Point(4, 2), Point(5, 2)));
    EXPECT_TRUE(isXInc);
    EXPECT_THAT(VeltoMath::GetLine(0, 0, 0, -2, isXInc),
                ElementsAre(Point(0, 0), Point(0, -1), Point(0, -2)));
    EXPECT_FALSE(isXInc);
    // Equal ends still give one cell, never an empty line.
    EXPECT_THAT(VeltoMath::GetLine(2, 2, 2, 2), ElementsAre(Point(2, 2)));
}

TEST(VeltoMathTest, Perspective) {
    m3d4::util3d::Transform view;
    // The numbers fit a centre at 120 and a scale of 120 for the angle 90: 120 + 120 * 1/4 = 150
    // and 120 - 120 * 2/4 = 60. The depth is passed on unchanged.
    EXPECT_THAT(VeltoMath::TransPoint(1, -2, 4, view, 90), ElementsAre(FloatEq(150), FloatEq(60), 4));
    // The call also writes to the matrix it is given, where the depth 4 now stands as the shift
    // along z.
    EXPECT_EQ(view.Get(11), 4);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::math
