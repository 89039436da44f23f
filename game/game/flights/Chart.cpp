/*
 * Keeps the chart as layers of rows of cells, each a pair of model and frame. Load builds this
 * from the text of a map file, and Render draws it scaled down to a fifth.
 */
#include "game/game/flights/Chart.h"

#include <ranges>

#include "base/teskel/ui/draw/Pushed.h"
#include "base/teskel/ui/sprite/Seb.h"
#include "framework/map/VfMap.h"
#include "game/data/flights/ChartChip.h"

namespace tarnwick::game {

using namespace velto::teskel::ui;

void Chart::Load(const String& file) {
    Load(velto::framework::map::VfMap::LoadText(data::ChartChip::MAPFOLDER, file + u".txt"));
}

void Chart::Load(const Text& layers) {
    // Filled aside and moved in at the end, so an exception on the way leaves the old chart whole.
    decltype(map_) map;
    for (const auto& rows : layers) {
        map.emplace_back();
        for (const auto& cells : rows) {
            map.back().emplace_back();
            // Each cell needs at least two numbers; further ones are ignored.
            for (const Array<int32_t>& cell : cells)
                map.back().back().push_back({cell[0], cell[1]});
        }
    }
    map_ = std::move(map);
}

void Chart::Render(Graphics& g) const {
    constexpr int32_t kShrink = 5;
    const auto small = pushed::Scale(g, 1.0f / kShrink);
    // The last layer is drawn first, so the first one ends up on top.
    for (const auto& rows : map_ | std::views::reverse) {
        for (int32_t y = 0; y < std::ssize(rows); y++) {
            for (int32_t x = 0; x < std::ssize(rows[y]); x++) {
                const auto [model, frame] = rows[y][x];
                // An empty cell, without a chip to look up.
                if (model == -1) continue;
                data::ChartChip::Get(model).GetSeb()->Draw(g, x * STEP_X / kShrink, y * STEP_Y / kShrink,
                                                           frame, -1);
            }
        }
    }
}

}  // namespace tarnwick::game
