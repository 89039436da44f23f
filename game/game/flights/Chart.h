// A small picture of a route chart, from a text in the archive "chart_map".
#pragma once

#include <vector>

#include "base/Array.h"

namespace tarnwick::velto::teskel::ui {
class Graphics;
}

namespace tarnwick::game {

class Chart {
public:
    static constexpr int32_t STEP_X = 10, STEP_Y = 10;

    struct MapChip {
        int32_t ModelId = -1;  // empty
        int32_t Frame = 0;
    };

    using Text = Array<Array<Array<Array<int32_t>>>>;  // as VfMap::LoadText reads it

    void Load(const String& file);  // without ".txt"
    void Load(const Text& layers);
    void Render(velto::teskel::ui::Graphics& g) const;

    int32_t Layers() const { return static_cast<int32_t>(map_.size()); }
    int32_t Height() const { return map_.empty() ? 0 : static_cast<int32_t>(map_[0].size()); }
    int32_t Width() const { return Height() == 0 ? 0 : static_cast<int32_t>(map_[0][0].size()); }

    std::vector<std::vector<std::vector<MapChip>>> map_;  // by layer, row and column
};

}  // namespace tarnwick::game
