/*
 * Turns a fixed plan of the airport into the next free place for whatever is to be built. The plan
 * is constant and nothing is remembered between calls: the map is read anew, so an answer holds
 * only until something is built. PlaceFor takes the first fitting place in kFixed, or lets
 * PlaceIndoors search the drawn terminal for a model that isn't listed there. That search needs
 * laid floor, and NextHall tells where to lay it next. ApronBefore yields one missing piece per
 * call. Places are anchors: the bottom right cell of a footprint, which reaches left and up from
 * there.
 */
#include "tools/autoplay/good/Layout.h"

#include "framework/map/data/ModelCore.h"

namespace tarnwick::autoplay::good {
namespace {

using map::Dir;
using map::Footprint;

// ---- The terminal: "-" stays free to walk on, "o" is for facilities and "*" for plants. The first hall
// lies between the gate at G and the exit at X.

constexpr Location kCorner{5, 15};
// Plots are two rows deep with an aisle below, so nothing higher than two cells, once turned,
// finds a place indoors. The last row must be as long as the longest, 35 cells, because Terminal
// takes its width from it.
constexpr std::string_view kTerminal[] = {
    // clang-format off
    "ooo*ooo*-oooo",
    "ooo*ooo*-oooo",
    "-------------",
    "ooo*ooo*-oooo",
    "ooo*ooo*-oooo",
    "-------------",
    "ooo*ooo*-oooo",
    "ooo*ooo*-oooo",
    "-------------",
    "ooo*ooo*-oooo",
    "ooo*ooo*-oooo",
    "-------------",
    "ooo*ooo*-oooo",
    "ooo*ooo*-oooo",
    "-------------",
    "ooo*ooo*-oooo",
    "ooo*ooo*-oooo",
    "-------------     G    G    X",
    "ooo*ooo*-oooo*oooo-oooo-oooo-oo*ooo",
    "ooo*ooo*-oooo*oooo-oooo-oooo-oo*ooo",
    "-----------------------------------",
    "        *oooo-oooo*oooo-oooo*oo-ooo",
    "        *oooo-oooo*oooo-oooo*oo-ooo",
    "        ---------------------------",
    // clang-format on
};

// In the order in which they are added.
constexpr Rect kHalls[] = {{21, 33, 5, 6}, {36, 33, 4, 6}, {17, 33, 4, 6}, {13, 33, 4, 6},
                           {13, 27, 5, 6}, {13, 21, 5, 6}, {9, 27, 4, 9},  {9, 21, 4, 6},
                           {9, 15, 9, 6},  {5, 21, 4, 15}, {5, 15, 4, 6}};
// PlaceIndoors counts its distances from this cell of an aisle.
constexpr Location kHeart{29, 35};

// ---- In the open. Stands and hangars line the apron, which grows along its row.

constexpr int32_t kApronRow = 28, kApronMiddle = 30;

// The second runway lies behind the first, and the apron reaches it round the far end of that.
constexpr Rect kRunway{22, 17, 16, 4};
constexpr int32_t kLinkColumn = 40, kBackRow = 22, kBackEnd = 24;

// The order of the places matters, because PlaceFor takes the first that fits. Stands begin near
// the middle of the apron and spread to both sides.
const struct {
    int32_t model;
    std::vector<Location> places;
} kFixed[] = {
    {ChipModel::ID_SPOT,
     {{28, 30},
      {32, 30},
      {26, 30},
      {34, 30},
      {24, 30},
      {36, 30},
      {28, 26},
      {30, 26},
      {32, 26},
      {26, 26},
      {34, 26},
      {22, 30},
      {38, 30},
      {20, 30},
      {40, 30}}},
    {ChipModel::ID_HANGAR, {{38, 26}, {42, 26}, {42, 30}, {22, 26}, {20, 26}, {42, 24}}},
    {ChipModel::ID_CONTROL_TOWER, {{43, 33}}},
    {ChipModel::ID_LABO, {{43, 36}, {43, 20}}},
    {ChipModel::ID_PARKING, {{43, 40}, {11, 40}}},
    {ChipModel::ID_PIER, {{48, 36}}},
    {ChipModel::ID_BOARDING_GATE, {{23, 33}}},
    {ChipModel::ID_ENTRANCE, {{19, 39}}},
};

// The last of these lies inside kRunway, so BedsFor leaves it alone for as long as the runway
// could still be built there.
constexpr Rect kBorders[] = {{19, 31, 3, 1}, {25, 31, 1, 1}, {35, 31, 7, 1}, {41, 32, 1, 5}, {25, 19, 10, 1}};

char PlanAt(int32_t x, int32_t y) {
    // A cell left of or above the corner gives a negative difference, which the cast turns into a
    // huge number. The one upper bound thus catches both sides: x = 4 is column -1 and yields a
    // blank.
    const auto row = static_cast<size_t>(y - kCorner.Yi), column = static_cast<size_t>(x - kCorner.Xi);
    return row < std::size(kTerminal) && column < kTerminal[row].size() ? kTerminal[row][column] : ' ';
}

Rect Terminal() {
    return {kCorner.Xi, kCorner.Yi, static_cast<int32_t>(std::end(kTerminal)[-1].size()),
            std::size(kTerminal)};
}

bool All(const Rect& cells, const auto& test) {
    for (const auto [x, y] : CellsOf(cells))
        if (!test(x, y)) return false;
    return true;
}

bool IsFloor(int32_t x, int32_t y) {
    return Airport().ModelAt(x, y) == ChipModel::ID_FLOOR;
}

bool IsOurs(int32_t x, int32_t y) {
    return Airport().CheckLot(x, y);
}

bool IsLawn(int32_t x, int32_t y) {
    // Grass beyond our land doesn't count, since nothing can be built there yet.
    return IsOurs(x, y) && Airport().ModelAt(x, y) == ChipModel::ID_GRASS;
}

bool LacksApron(int32_t x, int32_t y) {
    // A piece is 2 by 2 cells. If one of them is built over or not ours, the piece doesn't count
    // as lacking and the search goes on to the next.
    return All(Footprint(x, y, {2, 2}), IsLawn);
}

bool HasPlant(int32_t x, int32_t y) {
    const ChipModel* model = Airport().GetMapchip(x, y).Model();
    return model && model->Check(ChipModel::FLAG_ORNAMENT);
}

// Whether the facility must be turned, because all are entered from the aisle below them.
bool MustTurn(const ChipModel& model) {
    // A model that is 1 wide and 2 high is turned, if it can be, and then takes 2 by 1 cells along
    // the aisle.
    const bool opensRight = model.Core()->GetRotation(model.frame_) == Dir::RIGHT;
    return model.Core()->CheckRotate() && model.id_ != ChipModel::ID_IMMIGRATION &&
           (opensRight || model.sizeHeight_ > model.sizeWidth_);
}

// As near to the middle as possible, but without leaving a gap where only something small would fit.
std::optional<Place> PlaceIndoors(const ChipModel& model) {
    // An odd remainder on one side weighs as much as 6 cells of distance, so a tidy place further
    // off can win against a nearer one.
    constexpr int32_t kForGap = 6;  // cells of way
    const bool isTurned = MustTurn(model);
    const map::Size size = isTurned ? map::Size(model.sizeHeight_, model.sizeWidth_)
                                    : map::Size(model.sizeWidth_, model.sizeHeight_);
    const auto isFree = [](int32_t x, int32_t y) { return PlanAt(x, y) == 'o' && IsFloor(x, y); };
    std::optional<Place> best;
    int32_t least = INT32_MAX;
    for (const auto [x, y] : CellsOf(Terminal())) {
        // The bottom row must touch an aisle whose floor is laid, and the whole footprint must be
        // bare floor on plots.
        if (PlanAt(x, y + 1) != '-' || !IsFloor(x, y + 1) || !All(Footprint(x, y, size), isFree)) continue;
        // These count the free cells beside the facility, in its bottom row, up to the first that
        // is taken or isn't a plot.
        int32_t left = 0, right = 0;
        while (isFree(x - size.Width - left, y))
            left++;
        while (isFree(x + 1 + right, y))
            right++;
        // Take a facility 2 wide on the free plot from x = 29 to 32, with y = 34. Anchored at 30
        // it leaves 0 and 2 cells and costs 1 + 1 = 2. Anchored at 31 it leaves 1 and 1 and costs
        // 2 + 1 + 12 = 15.
        const int32_t cost =
            std::abs(x - kHeart.Xi) + std::abs(y - kHeart.Yi) + kForGap * (left % 2 + right % 2);
        // Among equal costs the first one found stays.
        if (cost >= least) continue;
        least = cost;
        best = Place{{x, y}, isTurned};
    }
    return best;
}

// Whether nothing that is still to come needs this lawn.
bool IsIdleLawn(int32_t x, int32_t y) {
    // Holds the apron row, the link column and the back row, whether or not they are laid yet.
    constexpr Rect kForAprons{20, 21, 24, 10};
    const auto covers = [=](const Rect& cells) { return cells.Contains(x, y); };
    const auto isBuiltOver = [&](const auto& row) {
        const ChipModel& model = ChipModel::Get(row.model);
        return std::ranges::any_of(row.places, [&](const Location& at) {
            return covers(Footprint(at.Xi, at.Yi, {model.sizeWidth_, model.sizeHeight_}));
        });
    };
    return IsLawn(x, y) && PlanAt(x, y) == ' ' && !covers(kRunway) && !covers(kForAprons) &&
           std::ranges::none_of(kBorders, covers) && std::ranges::none_of(kFixed, isBuiltOver);
}

// The plots may overlap, so after one has been built on, the list must be made again.
std::vector<Location> IdlePlotsFor(const ChipModel& monument) {
    std::vector<Location> plots;
    for (const auto [x, y] : CellsOf(Airport().Bounds()))
        if (All(Footprint(x, y, monument.GetSize(monument.frame_)), IsIdleLawn)) plots.emplace_back(x, y);
    return plots;
}

bool Fits(const ChipModel& model, const Location& at) {
    // For a pier nothing is checked but that there is none yet. Other models need the anchor free
    // of their own kind and the row of cells above it to be ours. The entrance at (19, 39) also
    // waits for floor at (18, 38).
    if (model.id_ == ChipModel::ID_PIER) return model.PlacedNum() == 0;
    return Airport().ModelAt(at.Xi, at.Yi) != model.id_ &&
           All(Footprint(at.Xi, at.Yi - 1, {model.sizeWidth_, 1}), IsOurs) &&
           Screen().IsBuildPossible(&model, nullptr, at.Xi, at.Yi, model.frame_) &&
           (model.id_ != ChipModel::ID_ENTRANCE || IsFloor(at.Xi - 1, at.Yi - 1));
}

}  // namespace

// A model listed in kFixed never falls back to a place indoors: if none of its places fits, the
// answer is null.
std::optional<Place> PlaceFor(const ChipModel& model) {
    const auto fixed = std::ranges::find(kFixed, model.id_, [](const auto& row) { return row.model; });
    if (fixed == std::end(kFixed)) return PlaceIndoors(model);
    for (const Location& at : fixed->places)
        if (Fits(model, at)) return Place{at};
    return std::nullopt;
}

std::optional<Location> ApronBefore(const Location& at) {
    // Walks outwards from the middle and returns the first gap, so the apron grows in one piece.
    // For a stand at column 24 it tries 30, 28, 26 and 24. The column must be even, or the loop
    // would step past its end.
    const int32_t step = at.Xi < kApronMiddle ? -2 : 2;
    for (int32_t x = kApronMiddle; x != at.Xi + step; x += step)
        if (LacksApron(x, kApronRow)) return Location(x, kApronRow);
    // Places at column 40 or beyond may lie further up, and are reached along the link column. For
    // the hangar at (42, 24) this tries rows 28, 26 and 24.
    for (int32_t y = kApronRow; y >= at.Yi && at.Xi >= kLinkColumn; y -= 2)
        if (LacksApron(kLinkColumn, y)) return Location(kLinkColumn, y);
    return std::nullopt;
}

std::optional<Location> PlaceForRunway() {
    // One cell that is built over or not ours rules out the whole site, so a runway that already
    // stands there gives null too.
    if (!All(kRunway, IsLawn)) return std::nullopt;
    return Location(kRunway.Right() - 1, kRunway.Bottom() - 1);
}

std::optional<Location> ApronBeforeRunway() {
    // The way to the link column comes first. The back row then grows from column 40 leftwards to
    // 24, so it is joined to the rest from its first piece.
    if (const auto link = ApronBefore({kLinkColumn, kBackRow})) return link;
    for (int32_t x = kLinkColumn; x >= kBackEnd; x -= 2)
        if (LacksApron(x, kBackRow)) return Location(x, kBackRow);
    return std::nullopt;
}

// Besides the planned beds, the cells behind shallow facilities are of no other use.
std::vector<Location> BedsFor(const ChipModel& plant) {
    // Large outdoor plants are treated as monuments and go where the plan has no other use for the
    // lawn.
    if (plant.sizeHeight_ > 1 && !plant.Check(ChipModel::FLAG_INDOOR)) return IdlePlotsFor(plant);
    std::vector<Location> beds;
    // A bed may hold a plant already, so that a better one can replace it. The upper cell of a
    // plot becomes a bed once something covers the cell below it, which cuts it off from the
    // aisle.
    const auto isBed = [](int32_t x, int32_t y) {
        const bool isBehind = PlanAt(x, y) == 'o' && PlanAt(x, y + 1) == 'o' && !IsFloor(x, y + 1);
        return (PlanAt(x, y) == '*' || isBehind) && (IsFloor(x, y) || HasPlant(x, y));
    };
    for (const auto [x, y] : CellsOf(Terminal())) {
        const Rect cells = Footprint(x, y, plant.GetSize(plant.frame_));
        const auto isFreePlot = [](int32_t xi, int32_t yi) {
            return PlanAt(xi, yi) == 'o' && IsFloor(xi, yi);
        };
        // High plants take a free plot by an aisle, as a facility would. Low ones go into beds,
        // but one wider than a cell needs bare floor throughout and replaces nothing.
        const bool fits = cells.Height > 1 ? All(cells, isFreePlot) && PlanAt(x, y + 1) == '-'
                                           : All(cells, isBed) && (cells.Width == 1 || All(cells, IsFloor));
        if (fits && plant.Check(ChipModel::FLAG_INDOOR)) beds.emplace_back(x, y);
    }
    // Plants that may also stand outdoors go on to the borders.
    if (plant.Check(ChipModel::FLAG_INDOOR) && !plant.CheckIndoorAndOutdoor()) return beds;
    for (const Rect& border : kBorders)
        for (const auto [x, y] : CellsOf(border))
            if ((IsLawn(x, y) && !(kRunway.Contains(x, y) && PlaceForRunway())) || HasPlant(x, y))
                beds.emplace_back(x, y);
    return beds;
}

// The first hall that isn't fully laid decides. If it or the ring of one cell around it isn't all
// ours, the answer is null and later halls aren't tried, which keeps the order of kHalls. Null
// also comes back when all are laid.
std::optional<Rect> NextHall() {
    for (const Rect& hall : kHalls) {
        const auto isLaid = [](int32_t x, int32_t y) {
            return IsOurs(x, y) && !IsLawn(x, y) && Airport().ModelAt(x, y) != ChipModel::ID_WALL;
        };
        if (All(hall, isLaid)) continue;
        return All(map::Grown(hall, 1), IsOurs) ? std::optional(hall) : std::nullopt;
    }
    return std::nullopt;
}

// Gaps remain between plots, so more land is needed than they cover.
bool HasRoomToSpare() {
    // Plots on land yet to be bought count as free. A model of 2 by 3 cells is reckoned at 2 * 2 *
    // 3 = 12, twice what it takes in a plot two rows deep.
    int32_t free = 0, needed = 0;
    for (const auto [x, y] : CellsOf(Terminal()))
        free += PlanAt(x, y) == 'o' && (!IsOurs(x, y) || IsLawn(x, y) || IsFloor(x, y));
    for (const ChipModel& model : ChipModel::data())
        if (IsLeisure(model) && model.PlacedNum() == 0)
            needed += 2 * 2 * std::max(model.sizeWidth_, model.sizeHeight_);
    return free > needed && !IsCramped();
}

// The dining facility serves as the measure of something large.
bool IsCramped() {
    return !NextHall() && !PlaceIndoors(ChipModel::Get(ChipModel::ID_DINING));
}

}  // namespace tarnwick::autoplay::good
