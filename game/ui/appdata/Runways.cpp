// The templates from which runways are laid, and whether an aircraft that lands on one can get anywhere.
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/RunwayTemplate.h"
#include "game/ui/AppData.h"

namespace tarnwick::ui {

using map::GameMap;
using map::RunwayTemplate;

// Each entry of the text becomes a layer. All take their size from the first, so none may be
// smaller. Of each cell only the first two values are read. An empty text gives an empty sheet,
// since the first entry is only looked at inside the loop.
AppData::List<RunwayTemplate> AppData::LoadRunwayMap(const String& folder, const String& file) {
    const auto text = GameMap::LoadText(folder, file);
    RunwayTemplate::Layers sheet;
    for (const auto& line : text) {
        auto& layer = sheet.emplace_back(text[0][0].Length(), text[0].Length());
        for (const auto [x, y] : map::CellsOf({0, 0, layer.Width(), layer.Height()}))
            layer[y][x] = {line[y][x][0], line[y][x][1]};
    }
    return RunwayTemplate::CutFrom(sheet);
}

bool AppData::CheckRunwayConnect(const map::RunWay& runway, const Ref<map::Building>& building) {
    return CheckRunwayConnect(runway, List<map::Building>{building});
}

bool AppData::CheckRunwayConnect(const map::RunWay& runway, const List<map::Building>& buildings) {
    // Searches from the runway's exit over the airfield, however far, and is content with one
    // building of the list that can be reached.
    auto& routes = *map_().Route();
    const map::Location exit = map_().GetCellLocation(runway.exit_);
    return !routes
                .GetPassableBuildings(nullptr, exit.Xi, exit.Yi, GameMap::kAirfield, buildings,
                                      routes.kNoLimit)
                .empty();
}

}  // namespace tarnwick::ui
