// Rectangles, paddings, circles and cylinders: edges, conversions, and marks that don't mix.
#include <gtest/gtest.h>

#include <cmath>

#include "base/java/io/ByteArrayInputStream.h"
#include "base/java/io/ByteArrayOutputStream.h"
#include "base/teskel/type/Cylinder.h"
#include "base/teskel/type/Padding.h"
#include "base/teskel/type/RectF.h"

namespace tarnwick::velto::teskel::type {
namespace {

TEST(RectTest, TheRightAndBottomEdgesAreOutside) {
    // The right edge is 10 + 30 = 40 and the bottom 20 + 40 = 60, so (39, 59) is the last cell
    // inside. With no width there is no cell at all, and a rectangle marked empty contains nothing
    // either.
    const Rect rect(10, 20, 30, 40);
    EXPECT_TRUE(rect.Contains(10, 20));
    EXPECT_TRUE(rect.Contains(39, 59));
    EXPECT_FALSE(rect.Contains(40, 20));
    EXPECT_FALSE(rect.Contains(10, 60));
    EXPECT_FALSE(Rect(0, 0, 0, 5).Contains(0, 0));
    EXPECT_FALSE(Rect(0, 0, 9, 9).AsEmpty().Contains(1, 1));
    EXPECT_FALSE(RectF(0, 0, 1, 1).Contains(std::nanf(""), 0.5f));

    Rect moved(10, 0, 30, 5);
    // SetRight keeps the left edge and changes the width, which may become negative: 5 - 10 = -5.
    // SetTop moves the rectangle and keeps its height.
    moved.SetRight(5);
    moved.SetTop(2);
    EXPECT_EQ(moved, Rect(10, 2, -5, 5));
    EXPECT_EQ(Rect(0, 0, 5, 7).Center(), Point(2, 3));
    // The halves are cut toward zero on the negative side too: -7.5 gives -7 and -10.5 gives -10.
    EXPECT_EQ(Rect(-5, -7, -5, -7).Center(), Point(-7, -10));
}

TEST(RectTest, ScalesAndConverts) {
    EXPECT_EQ(Rect(1, 2, 3, 4) * 2, Rect(2, 4, 6, 8));
    // Division by zero gives a rectangle of zeros, which is not the empty one, as the check
    // against Rect::Null below shows.
    EXPECT_EQ(Rect(1, 2, 3, 4) / 0, Rect());
    EXPECT_EQ(Rect(1, 2, 3, 4) * 0.5f, RectF(0.5f, 1, 1.5f, 2));
    EXPECT_EQ(Rect(RectF(1.9f, -1.9f, 2.5f, 2.5f)), Rect(1, -1, 2, 2));
    EXPECT_EQ(Rect(RectF::Null), Rect::Null);
    EXPECT_NE(Rect::Null, Rect());
    // The size of a padding is the sum of opposite sides: 1 + 3 = 4 and 2 + 4 = 6.
    EXPECT_EQ(Padding(1, 2, 3, 4).Size(), Size(4, 6));
    EXPECT_EQ(PaddingF(Padding(3)).Size(), SizeF(6, 6));
    EXPECT_EQ(Padding(1, 2, 3, 4).ToString(), u"( Left:1 Top:2 Right:3 Bottom:4 )");
}

TEST(CircleTest, OnlyItsOwnMarkCounts) {
    // The mark of the position is not the mark of the circle, so this circle counts as present.
    // Only Equals notices the marked position, and the conversion to CircleF drops that mark.
    const Circle circle(Point::Null, 5);
    EXPECT_TRUE(circle);
    EXPECT_EQ(circle, Circle(0, 0, 0, 5));
    EXPECT_FALSE(circle.Equals(Circle(0, 0, 0, 5)));
    EXPECT_NE(Circle(1, 2, 3, 4), Circle(1, 2, 3, 5));
    EXPECT_FALSE(CircleF(circle).Position.IsEmpty());
    EXPECT_EQ(CircleF(Circle::Null), CircleF::Null);

    Cylinder cylinder = Cylinder::Null;
    // Set takes the radius before the height, while the text prints the height first. It leaves
    // the mark in place, so AsFull is needed to see the numbers.
    cylinder.Set(1, 2, 3, 4, 5);
    EXPECT_EQ(cylinder.ToString(), u"null");
    EXPECT_EQ(cylinder.AsFull().ToString(), u"( X:1 Y:2 H:3 Height:5 Radius:4 )");
    cylinder.SetRadius(7);
    // The radius is stored in the inner circle, and SetRadius writes through to it.
    EXPECT_EQ(cylinder.Circle.Radius, 7);
    EXPECT_EQ(Cylinder(CylinderF(1.5f, 2.5f, -0.5f, 3.9f, 10.9f)), Cylinder(1, 2, 0, 3, 10));
}

TEST(CircleTest, RecordsHoldRadiusBeforeHeight) {
    java::io::ByteArrayOutputStream out;
    Cylinder(1, 2, 3, 4, 5).Serialize(out);
    const Bytes bytes = out.ToByteArray();
    ASSERT_EQ(bytes.Length(), 20);
    // Byte 15 is the lowest byte of the fourth 4-byte number. It holds the radius 4, so the height
    // 5 comes last.
    EXPECT_EQ(bytes[15], 4);
    java::io::ByteArrayInputStream in(bytes);
    Cylinder cylinder;
    cylinder.Deserialize(in);
    EXPECT_EQ(cylinder, Cylinder(1, 2, 3, 4, 5));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::type
