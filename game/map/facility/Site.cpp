// Where a facility stands, and whether people or aircraft can get there.
#include <algorithm>

#include "framework/map/CellArea.h"
#include "framework/map/data/ModelCore.h"
#include "game/data/facilities/ChipModel.h"
#include "game/data/story/EventData.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/PlaneSearch.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using ui::Fukidashi;
using velto::framework::map::CellsOf;
using velto::framework::map::Grown;
using velto::framework::map::HasCells;

// Decides whether a facility can be reached and warns the player if not. HasWay tests the cells
// along the edge of the footprint, with one rule for aircraft and another for people, while
// CanBeReached asks the map for a connection to an entrance. RoadCheck turns the answer of HasWay
// into a balloon or takes that balloon away. The other methods derive positions and areas from
// where the facility stands.
constexpr int32_t kNoWayFrames = 60;

// The frames of taxiway chips that have a branch towards the facility, by the direction in which the chip
// lies.
constexpr std::array<std::array<int32_t, 4>, Dir::END> kTaxiwayBranches{
    {{1, 3, 11, 13}, {23, 25, 33, 35}, {4, 6, 14, 16}, {18, 20, 28, 30}}};

// An apron lets aircraft in from any side, a taxiway only with a branch towards the facility: in
// direction 0 these are frames 1, 3, 11 and 13.
bool LetsAircraftIn(const VfMapChip& neighbour, int32_t dir) {
    if (neighbour.ModelId() == ChipModel::ID_APRON) return true;
    return neighbour.ModelId() == ChipModel::ID_TAXIWAY &&
           std::ranges::count(kTaxiwayBranches[dir], neighbour.Frame()) > 0;
}

// The route is asked from the neighbour's side, hence the opposite direction: with four of them, 3
// turns into 1.
bool LetsPeopleIn(const VfMapChip& neighbour, int32_t dir) {
    return neighbour.ModelId() != ChipModel::ID_WALL && neighbour.Core() && neighbour.Core()->Passing() &&
           neighbour.CheckRoute((dir + 2) % Dir::END);
}

}  // namespace

bool Building::HasWay() const {
    const auto letsIn = HoldsAircraft(ModelId()) ? LetsAircraftIn : LetsPeopleIn;
    const Rect cells = GetFootprint(), inner = Grown(cells, -1);
    for (const auto [x, y] : CellsOf(cells)) {
        // Inner cells have no neighbours outside. In a footprint of 3 by 3 the middle one is
        // skipped; one that is two cells wide has no inner cells, so every cell is tested.
        if (HasCells(inner) && inner.Contains(x, y)) continue;
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Location next = Location(x, y) + Dir::GetCellOffset(dir);
            const VfMapChip* neighbour = Map().GetChipFromLocation(next.Xi, next.Yi);
            if (neighbour && Map().CheckLot(next.Xi, next.Yi) && letsIn(*neighbour, dir)) return true;
        }
    }
    return false;
}

// Arriving passengers also have to leave through an entrance, so their counters and exits count, too.
bool Building::CanBeReached() const {
    const bool isEntered =
        Check(ChipModel::FLAG_VISIT | ChipModel::FLAG_ROAD_CHECK) && !HoldsAircraft(ModelId());
    // Facilities that nobody enters and building sites count as reached. For the rest, the cell at
    // xi_, yi_ speaks for the whole facility.
    return !isEntered || IsConstructing() || map_().LeadsToEntrance({xi_, yi_});
}

// An ordinary facility outdoors has its balloon raised by 35 - 6 = 29, a low one by 15 - 6 = 9;
// indoors the 6 stay on.
PointF Building::GetFukidashiPosition() const {
    constexpr float kLow = 15, kHigh = 35, kIndoorFloor = 6;
    PointF position = VfBuilding::GetFukidashiPosition();
    position.H += Check(ChipModel::FLAG_LOWEST) ? kLow : kHigh;
    if (!Check(ChipModel::FLAG_INDOOR)) position.H -= kIndoorFloor;
    return position;
}

Point Building::GetGardeningLantern() const {
    return Check(ChipModel::FLAG_GARDEN) ? Mapchip().GetCenter() + Point(2 - GameMap::STEP_X, 0)
                                         : Point::Null;
}

bool Building::IsRunwayMap() const {
    const auto& runways = map_().runwayMap_;
    // The bounds are checked first, so a cell outside the table is simply no runway. Rows come
    // before columns.
    return runways.Contains(xi_, yi_) && runways[yi_][xi_];
}

// A footprint of 2 by 1 with a mood range of 3 gives an area of 8 by 7.
bool Building::GetBspRect(float& x, float& y, float& width, float& height) const {
    const Rect reach = Grown(GetFootprint(), Model().moodRange_);
    x = static_cast<float>(reach.X);
    y = static_cast<float>(reach.Y);
    width = static_cast<float>(reach.Width);
    height = static_cast<float>(reach.Height);
    return true;
}

bool Building::RoadCheck() {
    if (IsConstructing()) return true;
    if (HasWay()) {
        // Only the warning about the missing way is removed; any other balloon stays.
        if (GetFukidashiId() == Fukidashi::MICHIGANAI) SetFukidashi(-1, 0, 0);
        return true;
    }
    if (ModelId() == ChipModel::ID_SPOT)
        ui::AppData::TryExecEvent(data::EventData::ID_FIRST_SPOT_NOWAY, GetModelName());
    SetFukidashi(Fukidashi::MICHIGANAI, kNoWayFrames, 0);
    return false;
}

}  // namespace tarnwick::map
