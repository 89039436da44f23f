// How a picture is put together from pieces of other pictures of its folder, read from an ".opt" file. Either
// the picture is cut into blocks of one size, or it holds the rectangles that a sprite set cuts out of it;
// each of them lists its pieces in the order in which they are drawn.
#pragma once

#include <map>
#include <memory>
#include <span>
#include <vector>

#include "base/Array.h"
#include "base/Ref.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::ui {

class Image;

class ImageParts {
public:
    struct Part {
        int16_t Holder;  // the image that has its pixels: -1 the picture itself, else one of the list
        int16_t X, Y;    // in the block or rectangle
        int16_t SrcX, SrcY, SrcW, SrcH;
    };

    // Data that end early or count below zero are an error. The other pictures are held weakly: two that
    // refer to each other would never be released.
    ImageParts(java::io::InputStream& stream, const Array<Ref<Image>>& images);

    bool IsSprites() const { return isSprites_; }
    int32_t BlockWidth() const { return blockWidth_; }
    int32_t BlockHeight() const { return blockHeight_; }
    int32_t WidthNum() const { return widthNum_; }  // of blocks
    int32_t HeightNum() const { return heightNum_; }

    // Nothing for a block outside the picture, and for a rectangle that isn't listed exactly.
    std::span<const Part> GetBlock(int32_t bx, int32_t by) const;
    std::span<const Part> GetSprite(int32_t u, int32_t v, float w, float h) const;

    // Null where there is none, or no longer.
    Ref<Image> GetImage(const Part& part) const;

private:
    struct Cell {
        uint8_t u = 0, v = 0, w = 0, h = 0;  // of a sprite
        size_t first = 0, count = 0;         // among the parts
    };
    void ReadParts(java::io::InputStream& stream, const Array<Ref<Image>>& images, Cell cell, int32_t count);
    std::span<const Part> GetParts(const Cell& cell) const;

    bool isSprites_ = false;
    int32_t blockWidth_ = 0, blockHeight_ = 0, widthNum_ = 0, heightNum_ = 0;
    std::vector<Cell> cells_;
    std::vector<Part> parts_;
    std::map<int16_t, std::weak_ptr<Image>> holders_;
};

}  // namespace tarnwick::velto::teskel::ui
