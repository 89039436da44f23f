/*
 * Combines position, scale, rotation and offsets into a matrix of whole numbers and reads the
 * place of the origin from it. The matrix is worked out from the fields at each call, so nothing
 * has to be refreshed after a setter. The static GetPoint fills a temporary transform and asks
 * that one.
 */
#include "base/teskel/ui/image/ImageTransform.h"

#include "base/Number.h"
#include "base/teskel/m3d4/util3d/FastMath.h"

namespace tarnwick::velto::teskel::ui {

using m3d4::util3d::FastMath;

namespace {

constexpr int32_t kOne = 4096;

// 1.5 becomes 6144. The product has to fit into 32 bits, which limits positions to about 524,287
// pixels.
int32_t Fixed(float value) {
    return ToInt(value * static_cast<float>(kOne));
}

}  // namespace

ImageTransform::Elements ImageTransform::GetTransform() const {
    const float sin = FastMath::Sin(rotate), cos = FastMath::Cos(rotate);
    // Both offsets are added up before scale and rotation act on them; the position is added last
    // and isn't turned. Unrotated, with a scale of 2, an offset of 10 and x = 5, element 2 is (2 *
    // 10 + 5) * 4096 = 102400.
    const auto offsetX = static_cast<float>(imageTransX_ + localX);
    const auto offsetY = static_cast<float>(imageTransY_ + localY);
    return {Fixed(cos * scaleX * imageScaleX_),
            Fixed(-(scaleY * sin * imageScaleY_)),
            Fixed(cos * scaleX * offsetX - sin * scaleY * offsetY + static_cast<float>(x)),
            Fixed(sin * scaleX * imageScaleX_),
            Fixed(cos * scaleY * imageScaleY_),
            Fixed(sin * scaleX * offsetX + cos * scaleY * offsetY + static_cast<float>(y))};
}

type::Point ImageTransform::GetPoint() const {
    const Elements transform = GetTransform();
    // The division cuts towards zero, so 25.9 pixels give 25 and -0.5 gives 0.
    return {transform[2] / kOne, transform[5] / kOne};
}

type::Point ImageTransform::GetPoint(int32_t x, int32_t y, float scaleX, float scaleY, float rotate,
                                     int32_t localX, int32_t localY) {
    ImageTransform transform;
    transform.Set(x, y, scaleX, scaleY, rotate, localX, localY);
    return transform.GetPoint();
}

void ImageTransform::Set(int32_t x, int32_t y, float scaleX, float scaleY, float rotate, int32_t localX,
                         int32_t localY, int32_t imageTransX, int32_t imageTransY, float imageScaleX,
                         float imageScaleY) {
    SetPosition(x, y);
    SetScale(scaleX, scaleY);
    SetRotate(rotate);
    SetLocalOffset(localX, localY);
    // The setters for position, scale and rotation leave these four alone. The public Set passes
    // 0, 0, 1, 1 and so resets them.
    imageTransX_ = imageTransX;
    imageTransY_ = imageTransY;
    imageScaleX_ = imageScaleX;
    imageScaleY_ = imageScaleY;
}

void ImageTransform::SetPosition(int32_t x, int32_t y) {
    // The parameters hide the fields of the same name.
    this->x = x;
    this->y = y;
}

void ImageTransform::SetScale(float sx, float sy) {
    scaleX = sx;
    scaleY = sy;
}

void ImageTransform::SetLocalOffset(int32_t x, int32_t y) {
    localX = x;
    localY = y;
}

}  // namespace tarnwick::velto::teskel::ui
