// Points, locations and sizes: arithmetic, conversions and the mark of the empty value.
#include <gtest/gtest.h>

#include "base/TypeInfo.h"
#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/PointF.h"
#include "base/teskel/type/SizeF.h"

namespace tarnwick::velto::teskel::type {
namespace {

TEST(PointTest, EmptyValues) {
    // Being empty is a mark of its own beside the components, which is why the empty point differs
    // from (0, 0).
    Point point = Point::Null;
    EXPECT_FALSE(point);
    EXPECT_EQ(point, Point::Null);
    EXPECT_EQ(point, nullptr);
    EXPECT_NE(point, Point(0, 0));

    // Set and ++ keep the mark, other arithmetic clears it.
    point.Set(1, 2, 3);
    ++point;
    EXPECT_TRUE(point.IsEmpty());
    // The == operator finds two marked points equal whatever they hold. Equals also looks at the
    // components, which are now (2, 3, 4).
    EXPECT_EQ(point, Point::Null);
    EXPECT_FALSE(point.Equals(Point::Null));
    EXPECT_EQ(point.ToString(), u"null");
    // The components live on under the mark, so clearing it brings them back. Even a unary plus is
    // enough.
    EXPECT_EQ(point + Point(0, 0, 1), Point(2, 3, 5));
    EXPECT_EQ(+point, Point(2, 3, 4));

    // Conversions between the types carry the mark along.
    EXPECT_EQ(PointF(point), PointF::Null);
    EXPECT_EQ(Location(point), Location::Null);
    EXPECT_EQ(Point(PointF::Null), Point::Null);
    EXPECT_EQ(SizeF(Size::Null), SizeF::Null);
}

TEST(PointTest, Arithmetic) {
    EXPECT_EQ(Point(7, -3, 2) / 0, Point(0, 0, 0));
    EXPECT_EQ(Point(7, -3, 2) / 2, Point(3, -1, 1));
    EXPECT_EQ(Point(7, -3, 2) / Point(2, 0, -1), Point(3, 0, -2));
    EXPECT_EQ(-Location(1, 2, 3) * 2, Location(-2, -4, -6));
    EXPECT_EQ(PointF(1, 2, 3) * Point(2, 2, 2) - 1, PointF(1, 3, 5));
    // Floats are cut toward zero. Values beyond the 32-bit range stop at its ends and NaN becomes
    // 0, where a plain cast would be undefined in C++.
    EXPECT_EQ(Point(PointF(2.9f, -2.9f, 0.5f)), Point(2, -2, 0));
    EXPECT_EQ(Point(PointF(1e20f, std::nanf(""), -1e20f)), Point(INT32_MAX, 0, INT32_MIN));
    // The vector's second component is the height here, so the last two change places.
    EXPECT_EQ(PointF(m3d4::util3d::Vector3D(1, 2, 3)), PointF(1, 3, 2));
    EXPECT_EQ(PointF(std::nullopt), PointF::Null);
}

TEST(PointTest, LengthIgnoresTheHeight) {
    // Only X and Y count: the root of 9 + 16 is 5. Normalize divides these two by 5 and leaves the
    // height at 9.
    EXPECT_EQ(Point(3, 4, 9).Length(), 5);
    EXPECT_EQ(Point(3, 4, 9).Normalize(), PointF(0.6f, 0.8f, 9));
    // A length of 0 is not divided by, so the point comes back as it was.
    EXPECT_EQ(Point(0, 0, 9).Normalize(), PointF(0, 0, 9));
    EXPECT_TRUE(Point::Null.Normalize().IsEmpty());
    PointF vector(3, 4, 1);
    vector.SetLength(10);
    // The expected values repeat the division and the multiplication in float, so that rounding
    // agrees. The height grows from 1 to 10 as well.
    EXPECT_EQ(vector, PointF(3 / 5.0f * 10, 4 / 5.0f * 10, 10));
    // The cross product is 1 * 5 - 2 * 3 = -1 and the dot product 1 * 3 + 2 * 5 = 13, both without
    // the height.
    EXPECT_EQ(PointF(1, 2).Cross(PointF(3, 5)), -1);
    EXPECT_EQ(Point(1, 2).Dot(Point(3, 5)), 13);
}

TEST(PointTest, TextsAndHashes) {
    EXPECT_EQ(Point(3, -1, 0).ToString(), u"( X:3 Y:-1 H:0 )");
    EXPECT_EQ(PointF(1.5f, 2).ToString(), u"( X:1.5 Y:2 H:0 )");
    EXPECT_EQ(Size(4, 5).ToString(), u"( Width:4 Height:5 )");
    EXPECT_EQ(Point(1, 2, 3).GetHashCode(), 6);
    EXPECT_EQ(PointF(0.25f, 0.5f, 1).GetHashCode(), 17);
    // The components stand three decimal digits apart: 1 * 1000000 + 2 * 1000 + 3.
    EXPECT_EQ(Location(1, 2, 3).GetHashCode(), 1002003);
}

TEST(PointTest, RecordsHoldTheBareComponents) {
    java::io::ByteArrayOutputStream out;
    Location(1, 2, -1).Serialize(out);
    PointF(1.5f, 0, -2).Serialize(out);
    // The mark has no place in a record, so an empty value refuses to be written. It fails before
    // its first byte: the length below is two values of three 4-byte components.
    EXPECT_THROW(Point::Null.Serialize(out), NullReferenceException);
    EXPECT_EQ(out.ToByteArray().Length(), 24);

    java::io::ByteArrayInputStream in(out.ToByteArray());
    // Reading fills in the components but doesn't clear the mark of the target, so AsFull is
    // needed to see them.
    Location location = Location::Null;
    location.Deserialize(in);
    EXPECT_TRUE(location.IsEmpty());
    EXPECT_EQ(location.AsFull(), Location(1, 2, -1));
    PointF point;
    point.Deserialize(in);
    EXPECT_EQ(point, PointF(1.5f, 0, -2));
}

TEST(PointTest, ValuesOfOpenType) {
    // A boxed value is equal only if its type matches too, so a Location with the same numbers
    // differs. An empty point equals a Value that holds nothing.
    EXPECT_EQ(Point(1, 2), Value::Box(Point(1, 2)));
    EXPECT_NE(Point(1, 2), Value::Box(Location(1, 2)));
    EXPECT_NE(Point(1, 2), Value());
    EXPECT_EQ(Point::Null, Value());
    EXPECT_EQ(TypeOf<Array<Point>>().FullName, u"velto.teskel.type.Point[]");
}

}  // namespace
}  // namespace tarnwick::velto::teskel::type
