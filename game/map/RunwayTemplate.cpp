/*
 * Cuts a sheet of chip layers into one template for each group of used columns. CutFrom goes over
 * the sheet from the left: NextRun finds the next used columns, then the used rows within them,
 * and Cut copies that rectangle out of all the layers. A cell is used as soon as one layer has a
 * chip there, so the pieces keep the same size in every layer.
 */
#include "game/map/RunwayTemplate.h"

#include <algorithm>

#include "game/data/facilities/ChipModel.h"

namespace tarnwick::map {
namespace {

using Layers = RunwayTemplate::Layers;

bool HoldsChips(const Layers& sheet, const Rect& area) {
    for (const auto [x, y] : CellsOf(area)) {
        if (std::ranges::any_of(sheet, [&](const auto& layer) { return layer[y][x].modelId_ != -1; }))
            return true;
    }
    return false;
}

// The next group of lines without a gap that are all used, from `from` on: where it begins, and how many they
// are.
std::pair<int32_t, int32_t> NextRun(int32_t from, int32_t end, const auto& isUsed) {
    // With columns 1, 2 and 4 used out of 5, the calls give {1, 2}, then {4, 1} from 3 on, then
    // {5, 0}. The length 0 means that nothing is left, and ends the loop in CutFrom.
    while (from < end && !isUsed(from))
        from++;
    int32_t to = from;
    while (to < end && isUsed(to))
        to++;
    return {from, to - from};
}

Layers Cut(const Layers& sheet, const Rect& area) {
    Layers piece;
    for (const auto& layer : sheet) {
        auto& cut = piece.emplace_back(area.Width, area.Height);
        for (const auto [x, y] : CellsOf(area))
            cut[y - area.Y][x - area.X] = layer[y][x];
    }
    return piece;
}

}  // namespace

data::ChipModel* RunwayTemplate::Chip::Model() const {
    return modelId_ == -1 ? nullptr : &data::ChipModel::Get(modelId_);
}

std::vector<Ref<RunwayTemplate>> RunwayTemplate::CutFrom(const Layers& sheet) {
    const int32_t columns = At(sheet, 0).Width(), rows = At(sheet, 0).Height();
    const auto isUsedColumn = [&](int32_t x) { return HoldsChips(sheet, {x, 0, 1, rows}); };
    std::vector<Ref<RunwayTemplate>> templates;
    for (Rect area;;) {
        std::tie(area.X, area.Width) = NextRun(area.Right(), columns, isUsedColumn);
        if (area.Width == 0) return templates;
        // Only the first run of rows is taken, so a template must not have an empty row inside:
        // what lies below it would be lost.
        std::tie(area.Y, area.Height) = NextRun(0, rows, [&](int32_t y) {
            return HoldsChips(sheet, {area.X, y, area.Width, 1});
        });
        templates.push_back(New<RunwayTemplate>(Cut(sheet, area)));
    }
}

}  // namespace tarnwick::map
