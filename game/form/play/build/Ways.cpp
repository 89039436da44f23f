// Whether people still find their way once something new stands on the map, or elsewhere.
#include "framework/map/data/FrameSet.h"
#include "framework/map/data/ModelCore.h"
#include "framework/map/route/RouteMap.h"
#include "game/form/play/build/Verdict.h"

namespace tarnwick::form::build {
namespace {

using velto::framework::map::RouteKind;

// As long as it lives, every search for a way finds those cells shut. What is moved leaves a way behind,
// which joins all cells beside its old place. Only an entrance doesn't: it takes its way along.
class WaysAround {
public:
    explicit WaysAround(const std::vector<MapChip*>& shut, const Placing* placing = nullptr)
        : shut_(Airport().Width(), Airport().Height()) {
        for (const MapChip* chip : shut)
            shut_[chip->Yi()][chip->Xi()] = true;
        routes_.SetCheckRouteMethod(
            [this](const map::VfMapChip& chip) { return !shut_[chip.Yi()][chip.Xi()]; });
        if (!placing || !placing->moved) return;
        const Rect cells = placing->Cells(), old = placing->moved->GetFootprint();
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
            const bool isBeside = (x >= old_.X && x < old_.Right()) != (y >= old_.Y && y < old_.Bottom());
            const MapChip& chip = *ChipAt({x, y});
            const bool isOpen = chip.ModelId() != ChipModel::ID_WALL && chip.Core() && chip.Core()->Passing();
            if (isBeside && isOpen && !shut_[y][x]) joined_.push_back({x, y});
        }
        oldLeads_ = std::ranges::any_of(joined_,
                                        [](const Location& cell) { return Airport().LeadsToEntrance(cell); });
    }
    ~WaysAround() { routes_.SetCheckRouteMethod(nullptr); }
    WaysAround(const WaysAround&) = delete;
    WaysAround& operator=(const WaysAround&) = delete;

    bool LeadTo(const Location& cell) const {
        if (old_.Contains(cell.Xi, cell.Yi)) return oldLeads_;
        return Airport().LeadsToEntrance(cell) || HasPassedJoined();
    }
    bool LeadTo(const Building& facility) const { return facility.CanBeReached() || HasPassedJoined(); }

private:
    // The last search, which has gone as far as it could.
    bool HasPassedJoined() const {
        return oldLeads_ && std::ranges::any_of(joined_, [&](const Location& cell) {
                   return routes_.Get(cell.Xi, cell.Yi).IsFix();
               });
    }

    velto::framework::map::route::RouteMap& routes_ = *Airport().Route();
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

// Who is out of reach already isn't cut off by it.
std::vector<String> NamesOfReached(const std::vector<const Building*>& facilities) {
    std::vector<String> names;
    for (const Building* facility : facilities)
        if (facility->CanBeReached()) names.push_back(Real(facility->Model()).name_);
    return names;
}

std::vector<const Building*> OutOfReach(const WaysAround& ways, const auto& stays) {
    std::vector<const Building*> facilities;
    for (const auto& facility : Airport().GetBuildings())
        if (stays(*facility) && !ways.LeadTo(*facility)) facilities.push_back(&*facility);
    return facilities;
}

}  // namespace

std::vector<String> CutOffBy(const Placing& placing) {
    const ChipModel& model = placing.model;
    if (!model.Core()) return {};
    const Verdict verdict = Judge(placing);
    std::vector<MapChip*> shut = verdict.floor;
    if (!model.Core()->Passing() || model.id_ == ChipModel::ID_PARKING)
        shut.insert(shut.end(), verdict.cells.begin(), verdict.cells.end());
    const bool takesEntrance = placing.moved && model.id_ == ChipModel::ID_ENTRANCE;
    if (shut.empty() && !takesEntrance) return {};
    std::vector<const Building*> cutOff;
    std::vector<String> names;
    {
        const WaysAround ways(shut, &placing);
        cutOff = OutOfReach(ways, [&](const Building& facility) {
            return !placing.Cells().Contains(facility.xi_, facility.yi_) && &facility != placing.moved;
        });
        const bool isEntered = model.Check(ChipModel::FLAG_INDOOR) &&
                               model.Check(ChipModel::FLAG_ROAD_CHECK | ChipModel::FLAG_VISIT) &&
                               model.id_ != ChipModel::ID_ENTRANCE && !IsDoor(model.id_);
        if (isEntered && !WillBeEntered(placing, ways)) names.push_back(Real(model).name_);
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

}  // namespace tarnwick::form::build
