/*
 * Checks how matrices move points and how they combine. A table runs a point through turns, shifts
 * and scalings built in different ways, so that the order of the steps shows in the result. A
 * second test feeds in NaN and expects an exception and an unchanged matrix.
 */
#include "base/teskel/ui/draw/Matrix.h"

#include <gtest/gtest.h>

#include <limits>

#include "base/Exception.h"

namespace tarnwick::velto::teskel::ui {
namespace {

struct Mapping {
    const char* what;
    Matrix matrix;
    float x, y, toX, toY;
};

TEST(MatrixTest, MapsPoints) {
    const Matrix turn = Matrix::Rotate(90, 0, 0), move = Matrix::Translate(5, 0);
    // Order matters: turning (1, 0) and then moving gives (0, 1) and (5, 1), while moving first
    // gives (6, 0) and then (0, 6).
    const Mapping mappings[] = {
        {"turns from x to y", turn, 1, 0, 0, 1},
        {"turns about a point", Matrix::Rotate(90, 10, 10), 10, 10, 10, 10},
        {"scales, then moves", Matrix::Scale(2, 3, 0, 0).PostTranslate(5, 0), 1, 1, 7, 3},
        {"the same from the other side", Matrix::Translate(5, 0).PreScale(2, 3, 0, 0), 1, 1, 7, 3},
        {"scales about a point", Matrix::Scale(2, 2, 10, 0), 11, 1, 12, 2},
        {"the first acts first", Matrix().SetConcat(turn, move), 1, 0, 5, 1},
        {"after what is there", Matrix(turn).PostConcat(move), 1, 0, 5, 1},
        {"before what is there", Matrix(turn).PreConcat(move), 1, 0, 0, 6},
    };
    for (const Mapping& mapping : mappings) {
        float x = mapping.x, y = mapping.y;
        mapping.matrix.MapPoints(x, y);
        // A turn by 90 degrees is not exact in floats, hence the tolerance.
        EXPECT_NEAR(x, mapping.toX, 1e-5) << mapping.what;
        EXPECT_NEAR(y, mapping.toY, 1e-5) << mapping.what;
    }

    const std::array<float, 4> from{1, 0, 2, 3};
    std::array<float, 4> to;
    // The array holds x and y in turn, so 5 is added to the first and third number alone.
    move.MapPoints(from, to);
    EXPECT_EQ(to, (std::array<float, 4>{6, 0, 7, 3}));
}

TEST(MatrixTest, RefusesWhatIsNoNumber) {
    constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();
    Matrix matrix = Matrix::Translate(1, 2);
    const Matrix::Values before = matrix.GetValues();
    EXPECT_THROW(matrix.PostTranslate(kNaN, 0), ArgumentException);
    EXPECT_THROW(matrix.PreScale(1, 1, kNaN, 0), ArgumentException);
    EXPECT_THROW(matrix.PostRotate(kNaN, 0, 0), ArgumentException);
    EXPECT_EQ(matrix.GetValues(), before);
    // Infinity passes, unlike NaN. This comes last because it changes the matrix.
    EXPECT_NO_THROW(matrix.PostTranslate(std::numeric_limits<float>::infinity(), 0));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
