// Some consecutive layers of a sprite-set frame that are drawn under one depth, so that people can walk
// between the parts of a picture. Markers among the layers tell where a part begins and which depth it has.
#pragma once

#include <vector>

#include "base/teskel/type/Rect.h"
#include "base/teskel/ui/sprite/Sprite.h"

namespace tarnwick::velto::teskel::ui {

struct DepthInfo {
    int32_t start = 0, length = 0;  // of its layers
    int32_t depth = 0;
    int32_t scale = 1;                  // by which the depth was multiplied
    bool isDefaultDepth = true;         // it has none of its own
    int32_t x = 0, y = 0;               // where its marker stands
    type::Rect bound;                   // of what it shows, before the set is mirrored
    bool flipU = false, flipV = false;  // whether the set is

    struct DepthLine {
        int32_t X1 = 0, Y1 = 0, X2 = 0, Y2 = 0;
        bool operator==(const DepthLine&) const = default;
    };
    std::vector<DepthLine> depthLines;  // on the ground

    int32_t GetLast() const { return start + length - 1; }
    void CreateDepthLines(const Sprite& marker, int32_t yScale);
    type::Rect GetBoundingRect(int32_t atX, int32_t atY) const;  // of the set drawn there
};

}  // namespace tarnwick::velto::teskel::ui
