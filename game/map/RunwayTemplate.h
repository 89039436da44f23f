// The chips of one of the four kinds of runway, as the player lays them out in one go. AppData keeps the
// templates by their pattern.
#pragma once

#include <vector>

#include "game/map/Words.h"

namespace tarnwick::map {

class RunwayTemplate : public Object {
public:
    struct Chip {
        int32_t modelId_ = -1;  // -1: the cell is no part of the runway
        int32_t frame_ = 0;

        data::ChipModel* Model() const;  // null for -1
        int32_t Frame() const { return frame_; }
    };
    using Layers = std::vector<CellGrid<Chip>>;

    // The templates that stand side by side on a sheet, with empty columns between them, from the left.
    static std::vector<Ref<RunwayTemplate>> CutFrom(const Layers& sheet);

    explicit RunwayTemplate(Layers chips) : chips_(std::move(chips)) {}
    Ref<RunwayTemplate> Clone() const { return New<RunwayTemplate>(chips_); }

    int32_t Width() const { return At(chips_, 0).Width(); }
    int32_t Height() const { return At(chips_, 0).Height(); }

    Layers chips_;  // all of one size; runways use the first
};

}  // namespace tarnwick::map
