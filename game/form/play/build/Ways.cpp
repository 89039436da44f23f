// Whether people still find their way once something new stands on the map.
#include "base/Finally.h"
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/route/RouteMap.h"
#include "game/form/play/build/Verdict.h"

namespace tarnwick::form::build {
namespace {

using velto::framework::map::RouteKind;

bool LeadsToEntrance(const Location& cell) {
    auto& routes = *Airport().Route();
    return ChipAt(cell) && routes.GetPassableBuilding(nullptr, cell.Xi, cell.Yi, ChipModel::ID_ENTRANCE,
                                                      routes.kNoLimit) != nullptr;
}

// One open way in is enough. What has none is entered in no way that can be shut.
bool WillBeEntered(const Placing& placing) {
    const auto* plan = placing.model.Core()->GetFrameSet(placing.frame);
    if (!plan) return true;
    const Rect cells = placing.Cells();
    bool hasDoor = false;
    for (const auto [x, y] : CellsOf(Grown(cells, 1))) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Location inside = Location(x, y) + Dir::GetCellOffset(dir);
            if (cells.Contains(x, y) || !cells.Contains(inside.Xi, inside.Yi)) continue;
            const RouteKind way = plan->Route[y - cells.Y + 1][x - cells.X + 1][dir];
            if (way == RouteKind::Stop || way == RouteKind::None) continue;
            hasDoor = true;
            if (!IsShutTowards(placing, {x, y}) && LeadsToEntrance({x, y})) return true;
        }
    }
    return !hasDoor;
}

}  // namespace

std::vector<String> CutOffBy(const Placing& placing) {
    const ChipModel& model = placing.model;
    if (!model.Core() || model.Core()->Passing()) return {};
    const Rect cells = placing.Cells();
    std::vector<const Building*> shut;
    std::vector<String> names;
    {
        auto& routes = *Airport().Route();
        routes.SetCheckRouteMethod(
            [&](const map::VfMapChip& chip) { return !cells.Contains(chip.Xi(), chip.Yi()); });
        const Finally open([&] { routes.SetCheckRouteMethod(nullptr); });
        for (const auto& facility : Airport().GetBuildings())
            if (!cells.Contains(facility->xi_, facility->yi_) && !map::CanBeReached(*facility))
                shut.push_back(&*facility);
        const bool isEntered = model.Check(ChipModel::FLAG_INDOOR) &&
                               model.Check(ChipModel::FLAG_ROAD_CHECK) &&
                               model.id_ != ChipModel::ID_ENTRANCE && !IsDoor(model.id_);
        if (isEntered && !WillBeEntered(placing)) names.push_back(Real(model).name_);
    }
    for (const Building* facility : shut)
        if (map::CanBeReached(*facility)) names.push_back(Real(facility->Model()).name_);
    return names;
}

}  // namespace tarnwick::form::build
