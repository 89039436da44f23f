// What the placement under the cursor would cost, in money and in facilities that must make way for its
// walls. Both are drawn in every frame, so they look no further than the cells concerned.
#include "game/form/play/build/Screen.h"

namespace tarnwick::form {

using namespace build;

namespace {

// The order of the values matters: ChipsAround keeps the highest mark that a cell gets, so lying
// under one footprint outweighs touching another.
enum Mark : uint8_t { kUntouched, kAround, kUnder };

// In a range each cell counts as an anchor of its own; otherwise only the cell at the cursor does,
// and that is null when the cursor is off the map.
std::vector<Rect> PlannedFootprints(const GameForm& screen, const ChipModel& model) {
    const bool isRange = screen.state_ == GameForm::STATE_BUILD_RANGE;
    std::vector<Rect> footprints;
    for (const MapChip* chip :
         isRange ? screen.GetBuildRange() : std::vector{ChipAt(screen.GetCursorLocation())}) {
        // Cells of the range that already have this model are left out, since nothing new is put
        // there.
        if (!chip || (isRange && chip->ModelId() == model.id_)) continue;
        if (screen.IsBuildPossible(&model, nullptr, chip->Xi(), chip->Yi(), screen.buildFrame_))
            footprints.push_back(Footprint(chip->Xi(), chip->Yi(), model.GetSize(screen.buildFrame_)));
    }
    return footprints;
}

// Row by row, those that touch a footprint without lying in one.
std::vector<const MapChip*> ChipsAround(const std::vector<Rect>& footprints) {
    Rect all;
    for (const Rect& cells : footprints)
        all = velto::framework::map::Joined(all, Grown(cells, 1));
    // The grid covers just the joined footprints and their rim, so its indices are offset by the
    // corner of `all`. Single cells at (4,4) and (5,4) give a grid of 4 by 3: two cells under and
    // ten around.
    CellGrid<Mark> marks(all.Width, all.Height, kUntouched);
    for (const Rect& cells : footprints) {
        for (const auto [x, y] : CellsOf(Grown(cells, 1))) {
            Mark& mark = marks[y - all.Y][x - all.X];
            mark = std::max(mark, cells.Contains(x, y) ? kUnder : kAround);
        }
    }
    std::vector<const MapChip*> chips;
    // The rim may stick out over the edge of the map. Only the cells are clipped; the marks are
    // still counted from `all`.
    for (const auto [x, y] : CellsOf(Overlap(all, Airport().Bounds())))
        if (marks[y - all.Y][x - all.X] == kAround) chips.push_back(ChipAt({x, y}));
    return chips;
}

// A boarding exit stays unless the new model's wall_ is -1. Facilities with the same wall_ as the
// new model stay too.
bool MakesWayFor(const ChipModel& model, const ChipModel& there) {
    const bool isFirm = HoldsAircraft(there.id_) || there.id_ == ChipModel::ID_BOARDING_GATE ||
                        (there.id_ == ChipModel::ID_BOARDING_EXIT && model.wall_ != -1);
    return !isFirm && there.Check(ChipModel::FLAG_DESTRUCT) && there.wall_ != model.wall_;
}

// What is there already costs nothing, but a floor in blocks can be laid again in another look.
bool IsCharged(const GameForm& screen, const ChipModel& model, const ChipModel& laid, const MapChip& chip) {
    if (!IsLaidOn(screen, model, chip)) return false;
    const bool isOtherLook = model.Check(ChipModel::FLAG_LARGE_BUILD) && laid.id_ == ChipModel::ID_FLOOR &&
                             chip.Frame() != screen.buildFrame_;
    return chip.ModelId() != laid.id_ || isOtherLook;
}

}  // namespace

// Floor goes around whatever stands in the range.
bool build::IsLaidOn(const GameForm& screen, const ChipModel& model, const MapChip& chip) {
    // Models laid in large blocks are judged cell by cell and return here, so the rule for floor
    // below doesn't apply to them.
    if (model.Check(ChipModel::FLAG_LARGE_BUILD))
        return screen._isBuildPossible(model, chip.Xi(), chip.Yi(), 0, 0, 0);
    return (model.id_ != ChipModel::ID_FLOOR || IsOpenGround(chip)) &&
           screen.IsBuildPossible(&model, nullptr, chip.Xi(), chip.Yi(), -1);
}

std::vector<MapChip*> GameForm::GetBuildRange() const {
    // GetBuildPrice relies on this empty result to name the price of a single piece.
    if (buildRoadStart_.IsEmpty()) return {};
    const Size block =
        buildModel_ && buildModel_->Check(ChipModel::FLAG_LARGE_BUILD) ? kLargeBlock : Size(1, 1);
    const Location end = GetCursorLocation();
    const Rect range = velto::framework::map::Joined(Footprint(buildRoadStart_.Xi, buildRoadStart_.Yi, block),
                                                     Footprint(end.Xi, end.Yi, block));
    std::vector<MapChip*> chips;
    for (const auto [x, y] : CellsOf(Overlap(range, Airport().Bounds())))
        if (MapChip* chip = ChipAt({x, y}); chip->Model()) chips.push_back(chip);
    return chips;
}

std::vector<Ref<Building>> GameForm::GetBuildDestruction() const {
    const bool placesOne = state_ == STATE_BUILD || state_ == STATE_REPLACE;
    if (!buildModel_ || (placesOne ? IsDoor(buildModel_->id_) : state_ != STATE_BUILD_RANGE)) return {};
    const ChipModel& model = *GetBuildModel();
    if (model.id_ == ChipModel::ID_ENTRANCE) return {};

    std::vector<Ref<Building>> lost;
    for (const MapChip* chip : ChipsAround(PlannedFootprints(*this, model))) {
        const Ref<Building> facility = chip->Building();
        // A facility being moved may touch its own new place, and must not be counted as lost to
        // itself.
        if (!facility || facility == MovedFacility(*this) || !MakesWayFor(model, facility->Model())) continue;
        // A facility of several cells turns up once for each of them that touches a footprint.
        if (std::ranges::count(lost, facility) == 0) lost.push_back(facility);
    }
    return lost;
}

int32_t GameForm::GetBuildPrice(const ChipModel& model) const {
    const int32_t each = Real(model).GetBuildPrice();
    const std::vector<MapChip*> range = GetBuildRange();
    if (range.empty()) return each;
    // Cells are compared with the model being laid, which need not be the one whose price is
    // asked.
    const ChipModel& laid = buildModel_ ? *GetBuildModel() : model;
    const auto isCharged = [&](const MapChip* chip) { return IsCharged(*this, model, laid, *chip); };
    // At 500 each, a range of 12 cells of which 3 have the model already and 1 can't take it costs
    // 8 * 500 = 4000.
    return each * static_cast<int32_t>(std::ranges::count_if(range, isCharged));
}

}  // namespace tarnwick::form
