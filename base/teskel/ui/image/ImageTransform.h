// Where an image lies: position, scale, rotation in degrees, and an offset that turns and scales with it. It
// answers as a matrix for arithmetic in whole numbers, in which 4096 stands for 1.
#pragma once

#include <array>

#include "base/teskel/type/Point.h"

namespace tarnwick::velto::teskel::ui {

class ImageTransform {
public:
    // Maps (u, v) to (e0 u + e1 v + e2, e3 u + e4 v + e5).
    using Elements = std::array<int32_t, 6>;
    Elements GetTransform() const;
    type::Point GetPoint() const;  // where the origin comes to lie, in pixels
    static type::Point GetPoint(int32_t x, int32_t y, float scaleX, float scaleY, float rotate,
                                int32_t localX, int32_t localY);

    void Init() { *this = ImageTransform(); }
    void Copy(const ImageTransform& from) { *this = from; }
    void Set(int32_t x, int32_t y, float scaleX, float scaleY, float rotate, int32_t localX = 0,
             int32_t localY = 0) {
        Set(x, y, scaleX, scaleY, rotate, localX, localY, 0, 0, 1, 1);
    }
    void SetPosition(int32_t x, int32_t y);
    void SetScale(float scale) { SetScale(scale, scale); }
    void SetScale(float sx, float sy);
    void SetRotate(float angle) { rotate = angle; }
    void SetLocalOffset(int32_t x, int32_t y);

    int32_t x = 0, y = 0;
    float scaleX = 1, scaleY = 1;
    float rotate = 0;
    int32_t localX = 0, localY = 0;

protected:
    // The last scale changes the image alone, not its offsets.
    void Set(int32_t x, int32_t y, float scaleX, float scaleY, float rotate, int32_t localX, int32_t localY,
             int32_t imageTransX, int32_t imageTransY, float imageScaleX, float imageScaleY);

    int32_t imageTransX_ = 0, imageTransY_ = 0;
    float imageScaleX_ = 1, imageScaleY_ = 1;
};

}  // namespace tarnwick::velto::teskel::ui
