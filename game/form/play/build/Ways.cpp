// Whether people still find their way once something new stands on the map, or elsewhere.
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/route/RouteMap.h"
#include "game/form/play/build/Verdict.h"

namespace tarnwick::form::build {
namespace {

using velto::framework::map::RouteKind;

// As long as it lives, every search for a way takes the facility as standing there. What is moved leaves a
// way behind, which joins all cells beside its old place.
class WaysAround {
public:
    explicit WaysAround(const Placing& placing) {
        const Rect cells = placing.Cells();
        routes_.SetCheckRouteMethod(
            [=](const map::VfMapChip& chip) { return !cells.Contains(chip.Xi(), chip.Yi()); });
        if (!placing.moved) return;
        old_ = placing.moved->GetFootprint();
        for (const auto [x, y] : CellsOf(Overlap(Grown(old_, 1), Airport().Bounds()))) {
            const bool isBeside = (x >= old_.X && x < old_.Right()) != (y >= old_.Y && y < old_.Bottom());
            const MapChip& chip = *ChipAt({x, y});
            const bool isOpen = chip.ModelId() != ChipModel::ID_WALL && chip.Core() && chip.Core()->Passing();
            if (isBeside && isOpen && !cells.Contains(x, y)) beside_.push_back({x, y});
        }
        oldLeads_ = std::ranges::any_of(
            beside_, [](const Location& cell) { return Airport().LeadsToEntrance(cell); });
    }
    ~WaysAround() { routes_.SetCheckRouteMethod(nullptr); }
    WaysAround(const WaysAround&) = delete;
    WaysAround& operator=(const WaysAround&) = delete;

    bool LeadTo(const Location& cell) const {
        if (old_.Contains(cell.Xi, cell.Yi)) return oldLeads_;
        return Airport().LeadsToEntrance(cell) || HasPassedOldPlace();
    }
    bool LeadTo(const Building& facility) const { return facility.CanBeReached() || HasPassedOldPlace(); }

private:
    // The last search, which has gone as far as it could.
    bool HasPassedOldPlace() const {
        return oldLeads_ && std::ranges::any_of(beside_, [&](const Location& cell) {
                   return routes_.Get(cell.Xi, cell.Yi).IsFix();
               });
    }

    velto::framework::map::route::RouteMap& routes_ = *Airport().Route();
    Rect old_;
    std::vector<Location> beside_;
    bool oldLeads_ = false;
};

// One open way in is enough. What has none is entered in no way that can be shut.
bool WillBeEntered(const Placing& placing, const WaysAround& ways) {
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
            if (!IsShutTowards(placing, {x, y}) && ChipAt({x, y}) && ways.LeadTo(Location(x, y))) return true;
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
        const WaysAround ways(placing);
        for (const auto& facility : Airport().GetBuildings()) {
            const bool stays = !cells.Contains(facility->xi_, facility->yi_) && &*facility != placing.moved;
            if (stays && !ways.LeadTo(*facility)) shut.push_back(&*facility);
        }
        const bool isEntered = model.Check(ChipModel::FLAG_INDOOR) &&
                               model.Check(ChipModel::FLAG_ROAD_CHECK) &&
                               model.id_ != ChipModel::ID_ENTRANCE && !IsDoor(model.id_);
        if (isEntered && !WillBeEntered(placing, ways)) names.push_back(Real(model).name_);
    }
    for (const Building* facility : shut)
        if (facility->CanBeReached()) names.push_back(Real(facility->Model()).name_);
    return names;
}

}  // namespace tarnwick::form::build
