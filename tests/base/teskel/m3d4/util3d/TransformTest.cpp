// Trigonometry in degrees, vectors and matrices.
#include "base/teskel/m3d4/util3d/Transform.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"

namespace tarnwick::velto::teskel::m3d4::util3d {
namespace {

using testing::ElementsAre;

constexpr float kInfinity = std::numeric_limits<float>::infinity();

TEST(FastMathTest, Degrees) {
    EXPECT_EQ(FastMath::Sin(90), 1);
    EXPECT_EQ(FastMath::Cos(180), -1);
    EXPECT_FLOAT_EQ(FastMath::Tan(45), 1);
    // An infinite angle gives 0 here, where std::tan would give NaN.
    EXPECT_EQ(FastMath::Tan(kInfinity), 0);
    EXPECT_EQ(FastMath::Asin(1), 90);
    // Out of range, Acos answers NaN while Asin throws. For NaN itself Asin throws a different
    // exception.
    EXPECT_TRUE(std::isnan(FastMath::Acos(2)));
    EXPECT_THROW(FastMath::Asin(std::nanf("")), ArgumentException);
    try {
        FastMath::Asin(1.5f);
        FAIL();
    } catch (const ArithmeticException& error) {
        EXPECT_EQ(error.Message(), u"asin OutOfRange:1.5 / [-1, 1]");
    }

    // Not the angles of std::atan2 throughout: in degrees that gives -90 for (-1, 0) and -135 for
    // (-1, -1), where 180 and 45 are expected here.
    const float lines[][3] = {{1, 1, 45}, {1, -1, 135}, {-1, 0, 180}, {-1, -1, 45}};
    for (const auto& [a, b, angle] : lines)
        EXPECT_FLOAT_EQ(FastMath::Atan2(a, b), angle) << a << ' ' << b;
}

TEST(FastMathTest, FixedPoint) {
    // Twelve bits hold the fraction: 1.5 * 4096 = 6144.
    EXPECT_EQ(FastMath::FloatToInnerInt(1.5f), 6144);
    EXPECT_EQ(FastMath::FloatToInnerInt(-0.0001f), 0);
    EXPECT_EQ(FastMath::FloatToInnerInt(std::nanf("")), 0);
    // 524288 * 4096 is 2^31, one more than an int holds, and is held at the maximum. The next
    // whole number is refused.
    EXPECT_EQ(FastMath::FloatToInnerInt(524288), 2147483647);
    EXPECT_THROW(FastMath::FloatToInnerInt(524289), ArgumentException);
    EXPECT_EQ(FastMath::InnerIntToFloat(6144), 1.5f);
}

TEST(Vector3DTest, ChangesInPlace) {
    Vector3D v(3, 0, 4);
    v.Normalize();
    // The length is 5, so the parts become 3/5 and 4/5. A zero vector has no direction and throws.
    EXPECT_EQ(v, Vector3D(0.6f, 0, 0.8f));
    EXPECT_THROW(Vector3D().Normalize(), ArithmeticException);
    v.Cross(Vector3D(1, 0, 0), Vector3D(0, 1, 0));
    EXPECT_EQ(v, Vector3D(0, 0, 1));
    // The vector is both operand and result, so the parts must be read before they are
    // overwritten.
    v.Cross(v);
    EXPECT_EQ(v, Vector3D());

    java::io::ByteArrayOutputStream out;
    Vector3D(1, 2, 3).Serialize(out);
    // Three floats in the order x, y, z, each with its highest byte first: 1 is 3F 80 00 00.
    EXPECT_THAT(out.ToByteArray().Span(), ElementsAre(0x3F, 0x80, 0, 0, 0x40, 0, 0, 0, 0x40, 0x40, 0, 0));
    java::io::ByteArrayInputStream in(out.ToByteArray());
    v.Deserialize(in);
    EXPECT_EQ(v, Vector3D(1, 2, 3));
}

TEST(TransformTest, TheLastOperationComesFirst) {
    Transform transform;
    transform.Translate(1, 2, 3);
    Vector3D point;
    transform.TransVector(point, point);
    EXPECT_EQ(point, Vector3D(1, 2, 3));

    // The axis need not have length 1. The newest operation meets the point first: (1, 0, 0) turns
    // to (0, 1, 0), and the earlier shift by (1, 2, 3) makes it (1, 3, 3).
    transform.Rotate(0, 0, 2, 90);
    float x = 1, y = 0, z = 0;
    transform.TransVector(x, y, z);
    EXPECT_FLOAT_EQ(x, 1);
    EXPECT_FLOAT_EQ(y, 3);
    EXPECT_FLOAT_EQ(z, 3);

    transform.SetIdentity();
    transform.Translate(1, 2, 3);
    transform.Transpose();
    // The shift along z moves from element 11, the end of the third row, to element 14 in the last
    // row.
    EXPECT_EQ(transform.Get(14), 3);
}

TEST(TransformTest, LooksFromAPlace) {
    Transform view;
    Vector3D up(0, 5, 0);
    view.LookAt({1, 2, 3}, {1, 2, 9}, up);
    // The caller's up vector is normalized in place. In the view the depth grows towards the
    // target and y points down: the point lies (0, 1, 2) from the eye and comes out as (0, -1, 2).
    EXPECT_EQ(up, Vector3D(0, 1, 0));
    float x = 1, y = 3, z = 5;
    view.TransVector(x, y, z);
    EXPECT_EQ(Vector3D(x, y, z), Vector3D(0, -1, 2));
}

TEST(TransformTest, RefusesBadArguments) {
    Transform transform;
    EXPECT_THROW(transform.Translate(kInfinity, 0, 0), ArgumentException);
    // The zero axis is refused either way, but the angle decides which exception is thrown.
    EXPECT_THROW(transform.Rotate(0, 0, 0, 90), ArgumentException);
    EXPECT_THROW(transform.Rotate(0, 0, 0, 0), ArithmeticException);
    EXPECT_THROW(transform.Set(std::vector<float>(17)), ArgumentOutOfRangeException);
    EXPECT_THROW(transform.Get(16), IndexOutOfRangeException);
    // A short list replaces only the first elements. Element 1 becomes 3, element 5 keeps the 1 of
    // the identity, and the sum is 4.
    transform.Set(std::vector<float>{2, 3});
    EXPECT_EQ(transform.Get(1) + transform.Get(5), 4);
}

}  // namespace
}  // namespace tarnwick::velto::teskel::m3d4::util3d
