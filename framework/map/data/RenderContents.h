// A frame of a model, cut into the pieces that are drawn under one depth each. A model of several cells falls
// into upright strips, so that an agent can be before one end of it and behind the other.
#pragma once

#include <array>
#include <vector>

#include "base/teskel/ui/sprite/DepthInfo.h"
#include "framework/map/Grid.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map::data {

class RenderContents {
public:
    struct Element {
        int16_t ClipX = 0, ClipW = 0;  // from where the model is drawn; both 0: all of it
        // Plain: a y from where the model is drawn. Delux: added to the depth of its anchor cell.
        int32_t Depth = 0;
        int16_t Start = 0, Length = 0;         // layers of the sprite set
        Ref<teskel::ui::DepthInfo> DepthInfo;  // null for strips
    };

    std::vector<Element> Elements;
    Grid<std::array<int32_t, 2>> CellDepths;  // of the left and right half of each cell of the model

    void Add(int32_t depth, int32_t start, int32_t length, int32_t clipX, int32_t clipW);
    void Add(const Ref<teskel::ui::DepthInfo>& depthInfo, int32_t clipX, int32_t clipW);

    // The strips take their depths along the front edges of the footprint, or along its back edges.
    static RenderContents Cut(const ModelCore& model, const VfMap& map, int32_t frame, bool front);
};

}  // namespace tarnwick::velto::framework::map::data
