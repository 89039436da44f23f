/*
 * Checks the matrix, offset and scaling of a transform against values worked out by hand.
 */
#include "base/teskel/ui/image/ImageTransform.h"

#include <gmock/gmock.h>

namespace tarnwick::velto::teskel::ui {
namespace {

using testing::ElementsAre;

TEST(ImageTransformTest, MovesTurnsAndScales) {
    ImageTransform transform;
    EXPECT_THAT(transform.GetTransform(), ElementsAre(4096, 0, 0, 0, 4096, 0));
    transform.Set(10, 20, 1, 1, 90);
    // 4096 stands for 1.0, so the move by (10, 20) shows as 40960 and 81920.
    EXPECT_THAT(transform.GetTransform(), ElementsAre(0, -4096, 40960, 4096, 0, 81920));
    transform.SetLocalOffset(3, 0);
    EXPECT_EQ(transform.GetPoint(), type::Point(10, 23));
    EXPECT_EQ(ImageTransform::GetPoint(0, 0, 2, 2, 0, 3, 5), type::Point(6, 10));
}

}  // namespace
}  // namespace tarnwick::velto::teskel::ui
