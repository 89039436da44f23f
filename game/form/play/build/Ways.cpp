// Whether people and aircraft still find their way once something new stands on the map, or elsewhere.
#include <set>

#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/route/RouteMap.h"
#include "game/form/play/build/Verdict.h"

namespace tarnwick::form::build {
namespace {

using map::VfBuilding;
using velto::framework::map::RouteKind;
using velto::framework::map::route::RouteMap;

// One step from a cell to its neighbour in direction dir. The step back is another Step, so each
// way is barred by itself.
struct Step {
    Location from;
    int32_t dir;
};

// People cross a moving walkway, but only lengthwise: its rails bar these steps.
std::vector<Step> RailsOf(const Placing& placing) {
    const auto* plan = placing.model.Core()->GetFrameSet(placing.frame);
    if (!plan || !placing.model.Core()->Passing()) return {};
    // The plan covers the cells and a border one cell wide, so its indices count from the corner
    // of around, also where the map's edge cuts the loop short. For a single cell at (10,10),
    // around begins at (9,9) and the cell itself is Route[1][1].
    const Rect cells = placing.Cells(), around = Grown(cells, 1);
    std::vector<Step> barred;
    for (const auto [x, y] : CellsOf(Overlap(around, Airport().Bounds()))) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Location to = Location(x, y) + Dir::GetCellOffset(dir);
            // Steps into the cells count as well as those out of them or within. A step between
            // two border cells is no concern of this model.
            if ((cells.Contains(x, y) || cells.Contains(to.Xi, to.Yi)) &&
                plan->Route[y - around.Y][x - around.X][dir] == RouteKind::Stop)
                barred.push_back({{x, y}, dir});
        }
    }
    return barred;
}

// As long as it lives, every search for a way finds those cells shut. What is moved leaves a way behind,
// which joins all cells beside its old place. Only an entrance doesn't: it takes its way along.
class WaysAround {
public:
    // Rails, shut cells and the check must be in place before the last part, which already
    // searches with LeadsToEntrance.
    explicit WaysAround(const std::vector<MapChip*>& shut, const Placing* placing = nullptr,
                        const std::vector<Step>& barred = {})
        : shut_(Airport().Width(), Airport().Height()) {
        for (const Step& step : barred)
            routes_.SetCollectCost(kRails, step.from.Xi, step.from.Yi, step.dir, RouteMap::CorrectPass::NG,
                                   100);
        for (const MapChip* chip : shut)
            shut_[chip->Yi()][chip->Xi()] = true;
        // The check reads shut_ through this whenever a search asks, so cells that are shut
        // further down count too.
        routes_.SetCheckRouteMethod(
            [this](const map::VfMapChip& chip) { return !shut_[chip.Yi()][chip.Xi()]; });
        if (!placing || !placing->moved) return;
        const Rect cells = placing->Cells(), old = placing->moved->GetFootprint();
        // The old cells of the entrance are shut, and the row just above its new cells stands for
        // the way out. With X 5 and Right() 8 these are columns 5, 6 and 7. As oldLeads_ is true,
        // a search that gets to one of them has found the entrance.
        if (placing->model.id_ == ChipModel::ID_ENTRANCE) {
            for (const auto [x, y] : CellsOf(old))
                shut_[y][x] = true;
            for (int32_t x = cells.X; x < cells.Right(); x++)
                joined_.push_back({x, cells.Y - 1});
            oldLeads_ = true;
            return;
        }
        old_ = old;
        for (const auto [x, y] : CellsOf(Overlap(Grown(old_, 1), Airport().Bounds()))) {
            const int32_t inwards = DirInto(old_, {x, y});
            const MapChip& chip = *ChipAt({x, y});
            // Only open cells from which one could step into the old place are joined by it. The
            // test for -1 comes first, because that is no direction to ask a cost for.
            if (inwards == -1 || shut_[y][x] || !chip.GetNeighborCost(inwards, false).OK()) continue;
            joined_.push_back({x, y});
            const bool isCrossed = chip.Core() && chip.Core()->Passing();
            if (isCrossed && !oldLeads_) oldLeads_ = Airport().LeadsToEntrance({x, y});
        }
    }
    // The route map outlives this object. Without this it would go on calling a check whose shut_
    // is gone, and the rails would stay barred.
    ~WaysAround() {
        routes_.SetCheckRouteMethod(nullptr);
        routes_.ResetCollectCost(kRails);
    }
    WaysAround(const WaysAround&) = delete;
    WaysAround& operator=(const WaysAround&) = delete;

    // A cell in the old place shares the answer found for all of it. For any other, the search has
    // to run first, because HasPassedJoined reads what that search left in the route map.
    bool LeadTo(const Location& cell) const {
        if (old_.Contains(cell.Xi, cell.Yi)) return oldLeads_;
        return Airport().LeadsToEntrance(cell) || HasPassedJoined();
    }
    bool LeadTo(const Building& facility) const { return facility.CanBeReached() || HasPassedJoined(); }

private:
    // The last search, which has gone as far as it could.
    bool HasPassedJoined() const {
        // A search may miss the entrance and still have settled a cell beside the old place. From
        // there one crosses the vacated ground to the side that leads out.
        return oldLeads_ && std::ranges::any_of(joined_, [&](const Location& cell) {
                   return routes_.Get(cell.Xi, cell.Yi).IsFix();
               });
    }

    static constexpr auto kRails = RouteMap::CorrectLayer::Local;

    // Shared with the whole airport, so no two of these objects may live at once: the later one
    // would replace the check of the earlier.
    RouteMap& routes_ = *Airport().Route();
    map::CellGrid<uint8_t> shut_;
    Rect old_;
    std::vector<Location> joined_;
    bool oldLeads_ = false;
};

// One open way in is enough. What has none is entered in no way that can be shut.
bool WillBeEntered(const Placing& placing, const WaysAround& ways) {
    const auto* plan = placing.model.Core()->GetFrameSet(placing.frame);
    if (!plan) return true;
    const Rect cells = placing.Cells();
    bool hasDoor = false;
    // This border isn't cut at the map's edge. A door that faces the outside still counts as a
    // door but leads nowhere, so a facility with only such doors is shut.
    for (const auto [x, y] : CellsOf(Grown(cells, 1))) {
        for (int32_t dir = 0; dir < Dir::END; dir++) {
            const Location inside = Location(x, y) + Dir::GetCellOffset(dir);
            if (cells.Contains(x, y) || !cells.Contains(inside.Xi, inside.Yi)) continue;
            const RouteKind way = plan->Route[y - cells.Y + 1][x - cells.X + 1][dir];
            if (way == RouteKind::Stop || way == RouteKind::None) continue;
            hasDoor = true;
            if (!IsShutTowards(placing, {x, y}) && ChipAt({x, y}) && ways.LeadTo(Location(x, y))) return true;
        }
    }
    return !hasDoor;
}

// Where those who arrive by this exit come in.
Location BehindDoor(const Placing& placing) {
    const int32_t out = std::max(placing.model.Core()->GetRotation(placing.frame), Dir::UP);
    // One cell against the way out: with an offset of (1,0), people who use an exit at (12,7) come
    // in at (11,7).
    return placing.at - Dir::GetCellOffset(out);
}

// Who is out of reach already isn't cut off by it.
std::vector<String> NamesOfReached(const std::vector<const Building*>& facilities) {
    // CanBeReached asks the map as it is at this moment, so callers wait until their WaysAround is
    // gone.
    std::vector<String> names;
    for (const Building* facility : facilities)
        if (facility->CanBeReached()) names.push_back(Real(facility->Model()).name_);
    return names;
}

std::vector<const Building*> OutOfReach(const WaysAround& ways, const auto& stays) {
    std::vector<const Building*> facilities;
    // The test of stays comes first, which saves the search for whatever needn't be reached.
    for (const auto& facility : Airport().GetBuildings())
        if (stays(*facility) && !ways.LeadTo(*facility)) facilities.push_back(&*facility);
    return facilities;
}

// Stands and hangars to which one can taxi from a runway.
std::set<const VfBuilding*> ReachedFromRunways() {
    GameMap& airport = Airport();
    std::vector<Ref<Building>> places = airport.GetModelList(ChipModel::ID_SPOT);
    std::ranges::copy(airport.GetModelList(ChipModel::ID_HANGAR), std::back_inserter(places));
    std::set<const VfBuilding*> reached;
    for (const Ref<RunWay>& runway : airport.runways_) {
        const Location from = airport.GetCellLocation(runway->GetStandByPoint());
        // The search heeds a WaysAround that is alive at the time, which is how StrandedWithout
        // gets two different answers. A place reached from several runways is in the set once.
        for (const auto& way : airport.Route()->GetPassableBuildings(
                 nullptr, from.Xi, from.Yi, GameMap::kAirfield, places, RouteMap::kNoLimit))
            reached.insert(way.Building.Get());
    }
    return reached;
}

}  // namespace

// The model's own name comes first if nobody could get in, then the facilities that it cuts off.
std::vector<String> CutOffBy(const Placing& placing) {
    const ChipModel& model = placing.model;
    if (!model.Core()) return {};
    const Verdict verdict = Judge(placing);
    std::vector<MapChip*> shut = verdict.floor;
    if (!model.Core()->Passing() || model.id_ == ChipModel::ID_PARKING)
        shut.insert(shut.end(), verdict.cells.begin(), verdict.cells.end());
    const bool takesEntrance = placing.moved && model.id_ == ChipModel::ID_ENTRANCE;
    const std::vector<Step> rails = RailsOf(placing);
    // A moved entrance must go on even with nothing shut here, because WaysAround shuts its old
    // cells itself.
    if (shut.empty() && rails.empty() && !takesEntrance) return {};
    std::vector<const Building*> cutOff;
    std::vector<String> names;
    {
        // The block ends the life of this object before NamesOfReached asks who can be reached
        // today.
        const WaysAround ways(shut, &placing, rails);
        cutOff = OutOfReach(ways, [&](const Building& facility) {
            return !placing.Cells().Contains(facility.xi_, facility.yi_) && &facility != placing.moved;
        });
        const bool isEntered = model.Check(ChipModel::FLAG_INDOOR) &&
                               model.Check(ChipModel::FLAG_ROAD_CHECK | ChipModel::FLAG_VISIT) &&
                               model.id_ != ChipModel::ID_ENTRANCE && !IsDoor(model.id_);
        const bool isShut = isEntered                                  ? !WillBeEntered(placing, ways)
                            : model.id_ == ChipModel::ID_BOARDING_EXIT ? !ways.LeadTo(BehindDoor(placing))
                                                                       : false;
        if (isShut) names.push_back(Real(model).name_);
    }
    std::ranges::move(NamesOfReached(cutOff), std::back_inserter(names));
    return names;
}

// Where floor was, a wall or grass will be. Any other facility leaves a way.
std::vector<String> CutOffWithout(const std::vector<MapChip*>& chips) {
    std::vector<MapChip*> shut;
    for (MapChip* chip : chips) {
        if (chip->ModelId() == ChipModel::ID_FLOOR) shut.push_back(chip);
        if (chip->ModelId() != ChipModel::ID_ENTRANCE) continue;
        // One chip of the entrance stands for all of it. Cells listed twice do no harm, since they
        // are only marked.
        for (const auto [x, y] : CellsOf(chip->Building()->GetFootprint()))
            shut.push_back(ChipAt({x, y}));
    }
    if (shut.empty()) return {};
    std::vector<const Building*> cutOff;
    {
        const WaysAround ways(shut);
        cutOff = OutOfReach(ways, [](const Building&) { return true; });
    }
    return NamesOfReached(cutOff);
}

// Compares what the runways reach now with what they reach once the lost apron is shut. The first
// search must therefore come before the WaysAround, and if no apron goes, nobody is named.
std::vector<String> StrandedWithout(const std::vector<Ref<Building>>& lost) {
    std::vector<MapChip*> apron;
    for (const Ref<Building>& facility : lost)
        if (facility->ModelId() == ChipModel::ID_APRON)
            for (const auto [x, y] : CellsOf(facility->GetFootprint()))
                apron.push_back(ChipAt({x, y}));
    if (apron.empty()) return {};
    const std::set<const VfBuilding*> before = ReachedFromRunways();
    std::set<const VfBuilding*> after;
    {
        const WaysAround ways(apron);
        after = ReachedFromRunways();
    }
    std::vector<String> names;
    for (const auto& facility : Airport().GetBuildings()) {
        const bool isOpen = before.contains(&*facility) && facility->HasWay();
        const bool staysOpen = after.contains(&*facility) && facility->HasWay(lost);
        // Both sets hold only stands and hangars, so no other facility counts as open. One that is
        // itself lost isn't stranded.
        if (isOpen && !staysOpen && std::ranges::count(lost, facility) == 0)
            names.push_back(facility->Model().name_);
    }
    return names;
}

}  // namespace tarnwick::form::build
