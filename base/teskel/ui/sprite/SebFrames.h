// The frames of a sprite set as its file has them. Sets of the same file share them, each mirrored in its own
// way; nothing changes them once they are read, so any thread may ask.
#pragma once

#include <span>
#include <vector>

#include "base/Array.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/ui/sprite/Sprite.h"

namespace tarnwick::java::io {
class InputStream;
}

namespace tarnwick::velto::teskel::ui {

class SebFrames {
public:
    SebFrames();  // none
    // Data that end early or count below zero are an IOException.
    explicit SebFrames(const Bytes& data);

    int32_t Length() const { return rects_.Length(); }
    int32_t GetLayersNum() const { return static_cast<int32_t>(layerHeads_.size()) - 1; }

    // Empty before the layer's first key and after its last. Between two keys it is the earlier one, on its
    // way to where the later one lies. Mirrored about the set's origin as asked.
    Sprite GetSprite(int32_t frame, int32_t layer, bool flipU, bool flipV) const;

    // Where a frame lies from the origin; what can be seen of it, where the file tells. A missing frame is an
    // error.
    const type::Rect& GetRect(int32_t frame) const { return rects_[frame]; }
    const type::Rect& GetPixelRect(int32_t frame) const { return pixelRects_[frame]; }
    // Of all frames together.
    const type::Rect& GetRect() const { return rect_; }
    const type::Rect& GetPixelRect() const { return pixelRect_; }

    // The smallest rectangle around both.
    static type::Rect Around(const type::Rect& a, const type::Rect& b);
    // Where an area begins that is mirrored about the origin. Odd sizes land one pixel too far.
    static constexpr int32_t Mirror(int32_t at, int32_t size) { return -(size / 2) * 2 - at; }

private:
    class Reader;

    std::span<const Sprite> GetKeys(int32_t layer) const;
    type::Rect FindRect(int32_t frame) const;
    void ReadChunk(java::io::InputStream& chunk);

    std::vector<Sprite> keys_;        // layer after layer, by frame
    std::vector<size_t> layerHeads_;  // where each layer begins, and where the last one ends
    Array<type::Rect> rects_{0}, pixelRects_{0};
    type::Rect rect_, pixelRect_;
};

}  // namespace tarnwick::velto::teskel::ui
