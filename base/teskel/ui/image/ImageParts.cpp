/*
 * Reads the pieces of a picture from a stream in the constructor and answers look-ups from memory
 * afterwards. The pieces of all cells lie one after another in a single vector, and each cell
 * keeps the range that belongs to it, so blocks and sprites share the same reading and the same
 * access. Look-ups return views into that vector, which must not outlive the object.
 */
#include "base/teskel/ui/image/ImageParts.h"

#include <algorithm>

#include "base/teskel/ui/image/Image.h"
#include "base/teskel/util/stream/StreamUtil.h"

namespace tarnwick::velto::teskel::ui {

using java::io::InputStream;
using util::StreamUtil;

namespace {

constexpr uint8_t kSprites = 255;  // in place of a block's width

int32_t ReadCount(InputStream& stream) {
    // A negative count would skip the loops like a zero and become a huge size in a cell, so it
    // ends the reading here.
    const int32_t count = StreamUtil::ReadByte(stream);
    if (count < 0) throw IOException(u"a picture of " + String::Of(count) + u" pieces");
    return count;
}

}  // namespace

ImageParts::ImageParts(InputStream& stream, const Array<Ref<Image>>& images) {
    // The first byte chooses the layout: 255 announces sprites, and another value is already the
    // width of a block.
    const uint8_t first = StreamUtil::ReadUnsignedByte(stream);
    isSprites_ = first == kSprites;
    if (isSprites_) {
        for (int32_t sprites = ReadCount(stream); sprites > 0; sprites--) {
            const int32_t count = ReadCount(stream);
            const auto [u, v, w, h] = stream.ReadFully<4>();
            ReadParts(stream, images, {u, v, w, h}, count);
        }
        return;
    }
    blockWidth_ = first;
    blockHeight_ = StreamUtil::ReadUnsignedByte(stream);
    widthNum_ = ReadCount(stream);
    heightNum_ = ReadCount(stream);
    // One cell for each block, row by row. GetBlock counts on this order.
    for (int32_t blocks = widthNum_ * heightNum_; blocks > 0; blocks--)
        ReadParts(stream, images, {}, ReadCount(stream));
}

void ImageParts::ReadParts(InputStream& stream, const Array<Ref<Image>>& images, Cell cell, int32_t count) {
    // Taken before the first piece is added, so it is the index that piece will get.
    cell.first = parts_.size();
    cell.count = static_cast<size_t>(count);
    for (; count > 0; count--) {
        Part part{};
        // This is the order of the values in the stream, and it must stay so.
        for (int16_t* value :
             {&part.Holder, &part.X, &part.Y, &part.SrcX, &part.SrcY, &part.SrcW, &part.SrcH})
            *value = StreamUtil::ReadShort(stream);
        parts_.push_back(part);
        // A holder of -1 or one beyond the list gets no entry, so GetImage answers null for it.
        if (!images.IsNull() && part.Holder >= 0 && part.Holder < images.Length())
            holders_[part.Holder] = images[part.Holder].Shared();
    }
    // A cell without pieces is added too; otherwise the blocks after it would move up by one.
    cells_.push_back(cell);
}

std::span<const ImageParts::Part> ImageParts::GetParts(const Cell& cell) const {
    return std::span(parts_).subspan(cell.first, cell.count);
}

std::span<const ImageParts::Part> ImageParts::GetBlock(int32_t bx, int32_t by) const {
    if (bx < 0 || by < 0 || bx >= widthNum_ || by >= heightNum_) return {};
    // With four blocks in a row, block (1, 2) is cell 2 * 4 + 1 = 9.
    return GetParts(cells_[static_cast<size_t>(by * widthNum_ + bx)]);
}

std::span<const ImageParts::Part> ImageParts::GetSprite(int32_t u, int32_t v, float w, float h) const {
    // The sizes must match to the fraction, so a width of 15.5 finds nothing. Of two equal
    // rectangles the first one wins.
    const auto found = std::find_if(cells_.begin(), cells_.end(), [&](const Cell& cell) {
        return cell.u == u && cell.v == v && static_cast<float>(cell.w) == w &&
               static_cast<float>(cell.h) == h;
    });
    return found == cells_.end() ? std::span<const Part>() : GetParts(*found);
}

Ref<Image> ImageParts::GetImage(const Part& part) const {
    const auto found = holders_.find(part.Holder);
    return found == holders_.end() ? nullptr : Ref<Image>(found->second.lock());
}

}  // namespace tarnwick::velto::teskel::ui
