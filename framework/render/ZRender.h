// A list of sprites to be put in the order of a whole-numbered depth. It only sorts: its drawing operations
// draw nothing, since a world orders its objects itself.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "base/teskel/util/collections/ArrayUtil.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::velto::framework::render {

struct ZObject {
    struct LayerInfo {
        LayerInfo() = default;
        LayerInfo(int32_t index, int32_t length)
            : enable_(1), index_(static_cast<int8_t>(index)), length_(static_cast<int8_t>(length)) {}

        uint8_t enable_ = 0;
        int8_t index_ = 0, length_ = 0;
    };
    struct AlphaInfo {
        AlphaInfo() = default;
        AlphaInfo(int32_t op, int32_t srcAlpha, int32_t dstAlpha)
            : enable_(1),
              operator_(static_cast<uint8_t>(op)),
              srcAlpha_(static_cast<uint8_t>(std::min(srcAlpha, 255))),
              dstAlpha_(static_cast<uint8_t>(std::min(dstAlpha, 255))) {}

        uint8_t enable_ = 0, operator_ = 0, srcAlpha_ = 0, dstAlpha_ = 0;
    };
    struct BlendInfo {
        BlendInfo() = default;
        BlendInfo(int32_t mode, int32_t color)
            : enable_(1), mode_(static_cast<uint8_t>(mode)), color_(color) {}

        uint8_t enable_ = 0, mode_ = 0;
        int32_t color_ = 0;
    };

    void Init() { layer_.enable_ = alpha_.enable_ = blend_.enable_ = 0; }
    void SetLayer(const LayerInfo& layer) { layer_ = layer; }
    void SetAlpha(const AlphaInfo& alpha) { alpha_ = alpha; }
    void SetBlend(const BlendInfo& blend) { blend_ = blend; }

    uint8_t Type = 0;
    int32_t Id = 0;
    int32_t Depth = 0;
    int32_t Seb = 0;
    int32_t Frame = 0;
    float X = 0, Y = 0;
    LayerInfo layer_;
    AlphaInfo alpha_;
    BlendInfo blend_;
};

class ZRender {
public:
    void Clear() { size_ = 0; }
    void Zsort() {
        if (size_ > 0) teskel::util::ArrayUtil::QuickSort(objects_, 0, size_, Compare);
    }
    static int32_t Compare(const ZObject& x, const ZObject& y) { return x.Depth - y.Depth; }

    template <std::integral... More>
    void Draw(int32_t /*type*/, int32_t /*id*/, int32_t /*depth*/, int32_t /*seb*/, int32_t /*frame*/,
              More...) {}
    void DrawZSortObjects(teskel::ui::Graphics&, int32_t /*typeBits*/ = -1) {}

    std::vector<ZObject> objects_;
    int32_t size_ = 0;  // so many of them are in use
};

}  // namespace tarnwick::velto::framework::render
