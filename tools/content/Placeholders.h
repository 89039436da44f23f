// Stands in for pictures that nobody has drawn yet: plates of the right size with as much of the name as
// there is room for, and the number of the frame.
#pragma once

#include "tools/content/Palette.h"
#include "tools/content/Resources.h"

namespace tarnwick::content {

Canvas DrawPlaceholder(const Palette& palette, const Resource& resource);

// The frames of all sets of an archive that have no source, in one picture.
class PlaceholderSheet {
public:
    explicit PlaceholderSheet(const Palette& palette) : palette_(palette) {}

    // Returns the source of the set, cut from a picture called "placeholders".
    std::string Add(const Resource& set);
    bool IsEmpty() const { return frames_.empty(); }
    Canvas Draw() const;

private:
    struct Frame {
        Resource set;
        int32_t number;
        Area area;
    };
    Area Place(const Resource::Look& look);

    static constexpr int32_t kWidth = 1024;

    const Palette& palette_;
    std::vector<Frame> frames_;
    int32_t x_ = 0, y_ = 0, rowHeight_ = 0;
};

}  // namespace tarnwick::content
