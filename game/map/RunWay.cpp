/*
 * Places a runway on the map, finds the points where aircraft start, wait and leave, works out its
 * mood, and reads and writes its record. Setup needs start_, end_ and pattern_; it fills
 * modelMap_, which Covers then asks, and enters the runway in the map's runwayMap_. The mood comes
 * from the gardens around and from the whole airport through a MoodTally, and a change can raise a
 * balloon.
 */
#include "game/map/RunWay.h"

#include <utility>

#include "base/teskel/util/text/Language.h"
#include "framework/map/Records.h"
#include "game/data/facilities/ChipArea.h"
#include "game/data/facilities/ChipModel.h"
#include "game/game/Fields.h"
#include "game/game/Human.h"
#include "game/map/Building.h"
#include "game/map/GameMap.h"
#include "game/map/MoodTally.h"
#include "game/map/RunwayTemplate.h"
#include "game/ui/AppData.h"
#include "game/ui/Fukidashi.h"

namespace tarnwick::map {
namespace {

using data::ChipModel;
using game::saved::Fields;

// Where aircraft start, wait and leave, as columns and rows of the runway. Numbers from 0 on count from the
// first one; -1 is the last but one.
struct Places {
    Location start, standBy;
    int32_t facing;  // at standBy
    Location exit;
};
// pattern_ picks the row here and the template in Setup, so both must keep the same order.
constexpr Places kPlaces[RunWay::kPatterns] = {
    {{2, 0}, {1, 2}, Dir::UP, {-1, 1}},
    {{2, 2}, {1, 2}, Dir::DOWN, {-1, 2}},
    {{2, -2}, {1, -1}, Dir::RIGHT, {-1, 1}},
    {{0, -2}, {1, -1}, Dir::LEFT, {-2, 1}},
};

const Places* PlacesOf(const RunWay& runway) {
    return runway.pattern_ >= 0 && runway.pattern_ < RunWay::kPatterns ? &kPlaces[runway.pattern_] : nullptr;
}

// For a runway from (10, 20) to (30, 23), the place {-1, 1} is the cell (29, 21): each axis
// chooses its own end.
Location CellOf(const RunWay& runway, const Location& place) {
    return {place.Xi + (place.Xi < 0 ? runway.end_ : runway.start_).Xi,
            place.Yi + (place.Yi < 0 ? runway.end_ : runway.start_).Yi};
}

bool IsPaved(const VfMapChip& chip) {
    return chip.ModelId() == ChipModel::ID_RUNWAY || chip.ModelId() == ChipModel::ID_TAXIWAY;
}

}  // namespace

RunWay::RunWay(GameMap& map) : map_(&map) {}

RunWay::~RunWay() = default;

void RunWay::ReleaseLinks() {
    map_ = nullptr;
    usingPlane_ = nullptr;
}

GameMap& RunWay::Map() const {
    if (!map_) ThrowNullReference();
    return *map_;
}

data::ChipArea& RunWay::Area() {
    return data::ChipArea::Get(0);
}

String RunWay::GetName() const {
    return velto::teskel::util::Language::LT(u"滑走路");
}

// ---- Where it lies

void RunWay::Setup() {
    const RunwayTemplate& layout = *At(ui::AppData::GetInstance().runwayTemplate_, pattern_);
    if (const Places* places = PlacesOf(*this)) {
        const Location cell = CellOf(*this, places->exit);
        const int32_t halfY = GameMap::STEP_Y / 2;
        exit_ = Map().GetMapchip(cell.Xi, cell.Yi).GetCenter() +
                Point(-GameMap::STEP_X / 2, IsHorizontal() ? -halfY : halfY);
    }
    modelMap_ = CellGrid<int32_t>(layout.Width(), layout.Height());
    for (const auto [x, y] : CellsOf({0, 0, layout.Width(), layout.Height()})) {
        modelMap_[y][x] = layout.chips_[0][y][x].modelId_;
        // Cells with -1 are holes in the template. They stay out of runwayMap_, which keeps
        // whatever was entered there.
        if (modelMap_[y][x] != -1) Map().runwayMap_[start_.Yi + y][start_.Xi + x] = RefTo(this);
    }
}

bool RunWay::Covers(const Location& cell) const {
    const Location offset = cell - start_;
    // Contains comes first, because the offset may lie outside the grid or below zero.
    return modelMap_.Contains(offset.Xi, offset.Yi) && modelMap_[offset.Yi][offset.Xi] != -1;
}

// The middle line of the runway lies between two cells.
Point RunWay::GetStartPoint() const {
    const Places* places = PlacesOf(*this);
    if (!places) return {};
    const int32_t x = GameMap::STEP_X, y = GameMap::STEP_Y;
    // The halves lead to that line, and the thirds move the point along it. With steps of 30 and
    // 15, a horizontal runway gets (-25, 2).
    const Point offset =
        IsHorizontal() ? Point(-x / 2 - x / 3, y / 2 - y / 3) : Point(x / 2 - x / 3, y / 2 + y / 3);
    return Map().GetCellCenter(CellOf(*this, places->start)) + offset;
}

Point RunWay::GetStandByPoint() const {
    int32_t dir;
    return GetStandByPoint(dir);
}

Point RunWay::GetStandByPoint(int32_t& dir) const {
    const Places* places = PlacesOf(*this);
    dir = places ? places->facing : Dir::UP;
    return places ? Map().GetCellCenter(CellOf(*this, places->standBy)) + Point(GameMap::STEP_X, 0) : Point();
}

// ---- Its mood

void RunWay::UpdateMood(bool show) {
    // Starting again from 1 keeps the old sum from being added twice, and 1 stays as the mood
    // while the map isn't loaded. With a tally of 11 the mood becomes 12.
    const int32_t before = std::exchange(mood_, 1);
    if (!Map().IsLoaded()) return;
    mood_ += MoodOfSurroundings();
    if (show && before != 0 && mood_ != before)
        SetFukidashi(mood_ > before ? ui::Fukidashi::MOOD_UP : ui::Fukidashi::MOOD_DOWN);
}

int32_t RunWay::MoodOfSurroundings() const {
    MoodTally tally(Map());
    for (const Building* garden : tally.GardensAround(Cells())) {
        const MapChip* target = NearestChip(*garden);
        // Without a paved cell no garden counts as near, and the airport's mood alone remains.
        if (!target) continue;
        const int32_t ratio =
            GameMap::GetMoodEffectRatio(garden->RightBottom(), garden->Model(), garden->Frame(), *target);
        tally.Add(*garden, ratio, garden->GetMood());
    }
    return tally.Total();
}

// The chip with the fewest steps from the facility, or the first of several. Null if nothing is left of the
// runway.
MapChip* RunWay::NearestChip(const Building& facility) const {
    const Rect site = facility.GetFootprint();
    MapChip* nearest = nullptr;
    int32_t fewest = 0;
    for (const auto [x, y] : CellsOf(Cells())) {
        MapChip& chip = Map().GetMapchip(x, y);
        const Location from = velto::framework::map::NearestIn(site, {x, y});
        const int32_t steps = std::abs(x - from.Xi) + std::abs(y - from.Yi);
        // fewest means nothing until a chip has been found, so nearest is asked first. Steps are
        // counted along columns and rows: 3 and 2 make 5.
        if ((nearest && steps >= fewest) || !IsPaved(chip)) continue;
        nearest = &chip;
        fewest = steps;
    }
    return nearest;
}

void RunWay::SetFukidashi(int32_t id) {
    fukidashiId_ = id;
    fukidashiTime_ = 0;
}

Point RunWay::GetFukidashiPosition() const {
    Point sum;
    int32_t count = 0;
    for (const auto [x, y] : CellsOf(Cells())) {
        // Taxiway cells are left out here, though NearestChip accepts them for the mood, so the
        // balloon hangs over the middle of the runway chips.
        if (Map().ModelAt(x, y) != ChipModel::ID_RUNWAY) continue;
        sum += Map().GetMapchip(x, y).GetCenter();
        count++;
    }
    return count > 0 ? Point(sum.X / count, sum.Y / count, sum.H / count) : Point();
}

// ---- Its record

namespace {

void ModelCells(Fields& fields, CellGrid<int32_t>& modelMap) {
    constexpr int32_t kLongest = 1000;
    int32_t width = modelMap.Width(), height = modelMap.Height();
    fields(width, height);
    // The size is checked before the grid is made, so that a damaged save can't ask for a huge
    // one.
    fields.Require(width >= 0 && width <= kLongest && height >= 0 && height <= kLongest, u"a runway's size");
    if (fields.AreRead()) modelMap = CellGrid<int32_t>(width, height);
    for (int32_t& modelId : modelMap)
        fields(modelId);
}

void Describe(Fields& fields, RunWay& runway, const GameMap& map) {
    constexpr int32_t kFirstWithMood = 5;
    // The order of these calls is the format of the record, for reading and writing alike. A new
    // field needs a test like the one for the mood, or older saves would be read out of step.
    fields(runway.start_, runway.end_);
    fields.Require(map.CheckDataRange(runway.start_.Xi, runway.start_.Yi) &&
                       map.CheckDataRange(runway.end_.Xi, runway.end_.Yi) &&
                       velto::framework::map::HasCells(runway.Cells()),
                   u"the cells of a runway");
    fields(runway.exit_, runway.pattern_, runway.number_, runway.isConstructing_, runway.buildTime_,
           runway.buildProgress_);
    ModelCells(fields, runway.modelMap_);
    fields.Agent(runway.usingPlane_);
    fields(runway.usingOffWait_, runway.busy_);
    // Records from before 5 have no mood, and mood_ then keeps its value.
    if (fields.Since(kFirstWithMood)) fields(runway.mood_);
}

}  // namespace

void RunWay::Serialize(OutputStream& stream) const {
    Fields fields(stream);
    Describe(fields, const_cast<RunWay&>(*this), Map());
}

void RunWay::Deserialize(InputStream& stream) {
    Fields fields(stream, RefTo(this));
    Describe(fields, *this, Map());
}

}  // namespace tarnwick::map
