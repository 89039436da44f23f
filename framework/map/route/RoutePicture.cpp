/*
 * Draws the state of the current search as text, one sign for each cell, and adds a line that
 * names the start and a goal. It reads the nodes through Get(), so it has to run before the next
 * search begins; cells that the search never touched come back blank and are drawn filled.
 */
#include <algorithm>
#include <string>

#include "framework/map/CellArea.h"
#include "framework/map/VfMap.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/route/RouteMap.h"

namespace tarnwick::velto::framework::map::route {

namespace {

String TwoDigits(size_t number) {
    // Step 7 becomes "07", and from 99 on every step shows "99", so a number never takes more than
    // two characters.
    return (number < 10 ? String(u"0") : String(u"")) + String::Of(uint64_t{std::min<size_t>(number, 99)});
}

// "(3,4)Floor"
String Describe(const VfMap& map, const Location& cell) {
    const VfMapChip* chip = map.GetChipFromLocation(cell.Xi, cell.Yi);
    return u"(" + String::Of(cell.Xi) + u"," + String::Of(cell.Yi) + u")" +
           (chip && chip->Core() ? chip->Core()->Name() : String(u""));
}

}  // namespace

// Stars are the start and the goals, numbers the route. Circles are buildings and squares other cells, hollow
// where the search has been.
String RouteMap::Picture(const Location& start, const RouteNode* goal) {
    Grid<String> signs(Width(), Height());
    const std::vector<Location> way = goal ? goal->Way() : std::vector<Location>();
    for (size_t i = 0; i < way.size(); i++)
        signs[way[i].Yi][way[i].Xi] = TwoDigits(i);

    Rect shown;
    Location lastGoal(-1, -1);
    for (const auto [x, y] : CellsOf(map_.Bounds())) {
        const RouteNode& node = Get(x, y);
        const bool isBuilding = cells_.CostsAt(cells_.IndexOf(x, y)).building;
        String& sign = signs[y][x];
        // The order matters: start and goals replace a route number, while the other signs only
        // fill cells that have none.
        if (Location(x, y) == start) {
            sign = u"☆";
        } else if (node.IsGoal()) {
            sign = u"★";
            lastGoal = {x, y};
        } else if (sign.IsNull()) {
            sign = String::Of(node.IsFix() ? (isBuilding ? u'○' : u'□') : (isBuilding ? u'●' : u'■'));
        }
        if (node.IsFix() || node.IsGoal()) shown = Joined(shown, {x, y, 1, 1});
    }

    std::u16string text;
    // One cell of surroundings is added, as far as the map goes.
    shown = Overlap(Grown(shown, 1), map_.Bounds());
    for (const auto [x, y] : CellsOf(shown)) {
        text += signs[y][x].View();
        // Right() lies one past the last column, so this breaks the line after each row.
        if (x == shown.Right() - 1) text += u'\n';
    }
    return String(text) + Describe(map_, start) + u" => " + Describe(map_, lastGoal) + u"\n";
}

}  // namespace tarnwick::velto::framework::map::route
