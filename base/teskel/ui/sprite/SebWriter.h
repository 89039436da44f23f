// Makes the files of sprite sets, which Seb reads.
//
//     SebWriter set(8);                                                      frames
//     set.BeginLayer();
//     set.Add({.FrameNo = 0, .TexId = 2, .X = -16, .Y = -32, .W = 32, .H = 32});      image 2 of the folder
//     set.Add({.FrameNo = 7, .TexId = 2, .X = -16, .Y = -40, .W = 32, .H = 32});      rises until here
//     const Bytes file = set.ToByteArray();
//
// Layers are drawn in their order. A layer shows nothing before its first sprite and after its last; between
// two, the earlier one moves to where the later one lies, so one that stays ends with a copy of itself.
#pragma once

#include <vector>

#include "base/Array.h"
#include "base/teskel/type/Rect.h"
#include "base/teskel/ui/sprite/Sprite.h"

namespace tarnwick::velto::teskel::ui {

class SebWriter {
public:
    explicit SebWriter(int32_t frames) : frames_(frames) {}

    void BeginLayer() { layers_.emplace_back(); }
    void Add(const Sprite& sprite);  // in the order of their frames
    // What can be seen of each frame, from the first on. Without these it is all that the frame has.
    void SetPixelRects(std::vector<type::Rect> rects) { pixelRects_ = std::move(rects); }

    // Numbers that don't fit into 16 bits are an error.
    Bytes ToByteArray() const;

private:
    int32_t frames_;
    std::vector<std::vector<Sprite>> layers_;
    std::vector<type::Rect> pixelRects_;
};

}  // namespace tarnwick::velto::teskel::ui
