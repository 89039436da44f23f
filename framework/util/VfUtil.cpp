/*
 * Serves game rules and screens with random draws, column layout, number formatting, view
 * conversion and grid cursors. The random functions share one Chance object, so the order of calls
 * decides which draw each caller gets, and an added draw shifts those after it. The rest keep no
 * state between calls: results depend on the arguments and, for the cursor, on the keys of the
 * moment. ControlTable passes the selection through a horizontal step and then a vertical one, and
 * repairs the index at the end.
 */
#include "framework/util/VfUtil.h"

#include <cstdio>
#include <numeric>
#include <optional>

#include "base/java/lang/JInteger.h"
#include "base/java/util/JRandom.h"
#include "base/teskel/type/Dir.h"
#include "base/teskel/ui/input/Canvas.h"
#include "base/teskel/util/codec/Base64.h"
#include "framework/data/DataPointer.h"

namespace tarnwick::velto::framework::util {

using teskel::ui::Canvas;

// ---- Chance

namespace {

// Log holds a value between BeginRandomLogger and EndRandomLogger. A table that is not null takes
// precedence over the generator.
struct Chance {
    java::util::JRandom Generator;
    std::vector<int64_t> Seeds;  // pushed
    std::optional<std::vector<int64_t>> Log;
    Array<int64_t> Table;
    int32_t NextInTable = 0;

    // The generator's draws have 32 bits, which the longer form only widens; a table's may have more.
    int64_t Draw() {
        // While a table is set, the generator does not advance and nothing is logged, so a replay
        // leaves the seeded sequence where it was.
        if (!Table.IsNull()) {
            const int64_t draw = Table[NextInTable];
            // With three entries the index runs 0, 1, 2, 0. The table needs at least one entry.
            NextInTable = (NextInTable + 1) % Table.Length();
            return draw;
        }
        const int64_t draw = Generator.NextLong();
        if (Log) Log->push_back(draw);
        return draw;
    }
};

Chance& GetChance() {
    // Built at the first call, so random functions can be used whatever order the program's static
    // objects are set up in.
    static Chance chance;
    return chance;
}

template <class T>
T Distance(T draw, T n) {
    // The zero case comes first because a remainder by 0 is undefined. Dropping the sign after the
    // remainder keeps results for a positive n below n, and the most negative draw is not itself
    // negated.
    const T rest = n == 0 ? draw : Mod(draw, n);
    return rest < 0 ? -rest : rest;
}

// Each row stands for one choice, so the index that RandomChoice finds in this column is a row
// number.
template <class Table>
std::vector<int32_t> Column(const Table& table, int32_t index) {
    std::vector<int32_t> column;
    for (const Array<int32_t>& row : table)
        column.push_back(row[index]);
    return column;
}

}  // namespace

void VfUtil::SetRandomSeed(int64_t seed) {
    GetChance().Generator.SetSeed(seed);
}

void VfUtil::PushRandomSeed(int64_t seed) {
    Chance& chance = GetChance();
    // Takes the seed to return to straight from the generator, past Draw(), so it neither uses up
    // a table entry nor appears in the log.
    chance.Seeds.push_back(chance.Generator.NextLong());
    SetRandomSeed(seed);
}

void VfUtil::PopRandomSeed() {
    Chance& chance = GetChance();
    // A pop without a push changes nothing. Nested pairs end in reverse order, the last pushed
    // seed first.
    if (chance.Seeds.empty()) return;
    SetRandomSeed(chance.Seeds.back());
    chance.Seeds.pop_back();
}

int32_t VfUtil::Random(int32_t n) {
    // The cast keeps the low 32 bits of a wider table entry.
    return Distance(static_cast<int32_t>(GetChance().Draw()), n);
}
int64_t VfUtil::Random(int64_t n) {
    return Distance(GetChance().Draw(), n);
}

int32_t VfUtil::RandomChoice(const std::vector<int32_t>& ratio) {
    // The sum has 64 bits, so large weights do not overflow it.
    int64_t sum = 0;
    for (int32_t weight : ratio)
        sum += weight;
    // Returns before drawing, so a choice without weights does not shift later draws.
    if (sum <= 0) return -1;
    const int64_t chosen = Random(sum);
    int64_t passed = 0;
    for (size_t i = 0; i < ratio.size(); i++) {
        passed += ratio[i];
        // Weights {1, 0, 3} have the sum 4: a draw of 0 gives index 0, and 1 to 3 give index 2.
        // Index 1 cannot win, because the running total stays at 1 there.
        if (passed > chosen) return static_cast<int32_t>(i);
    }
    return -1;
}
int32_t VfUtil::RandomChoice(const Ints& ratio) {
    return ratio.IsNull() ? -1 : RandomChoice(std::vector(ratio.begin(), ratio.end()));
}
int32_t VfUtil::RandomChoice(const Array<Ints>& ratio, int32_t index) {
    return ratio.IsNull() ? -1 : RandomChoice(Column(ratio, index));
}
int32_t VfUtil::RandomChoice(const std::vector<Ints>& ratio, int32_t index) {
    return RandomChoice(Column(ratio, index));
}

void VfUtil::SetRandomTable(const Array<int64_t>& table) {
    GetChance().Table = table;
    // Without the reset, a shorter table could be read beyond its end.
    GetChance().NextInTable = 0;
}

void VfUtil::BeginRandomLogger() {
    // Starting again while a log is open drops what it had collected.
    GetChance().Log.emplace();
}

String VfUtil::EndRandomLogger() {
    Chance& chance = GetChance();
    // Ending needs a begin before it; a second end in a row throws too.
    if (!chance.Log) ThrowNullReference();
    std::string text;
    for (size_t i = 0; i < chance.Log->size(); i++) {
        char entry[24];
        // At least eight hex digits; a negative draw has sixteen, which with "0x", the comma and
        // the final zero takes 20 of the 24 characters.
        std::snprintf(entry, sizeof entry, "0x%08llx,", static_cast<unsigned long long>((*chance.Log)[i]));
        if (i > 0 && i % 16 == 0) text += '\n';
        text += entry;
    }
    chance.Log.reset();
    return String::FromUtf8(text);
}

// ---- Columns

VfUtil::DivisionArea VfUtil::GetDivisionArea(int32_t left, int32_t right, int32_t padding, int32_t index,
                                             int32_t max, bool fix, int32_t p1, int32_t p2, int32_t p3,
                                             int32_t p4, int32_t p5) {
    // The check also guarantees that max is at least 1 for the division below.
    if (index < 0 || index >= max) ThrowIndexOutOfRange(index, max);
    const int32_t percents[] = {p1, p2, p3, p4, p5};
    // From 0 to 320 with padding 10 and three columns, space is 300 and share 100. With p1 = 50
    // the first column is 50 wide and the others (300 - 50) / 2 = 125: 0 to 50, 60 to 185, 195 to
    // 320.
    const int32_t space = (right - left) - padding * (max - 1);
    const int32_t share = space / max;

    int32_t given = 0;     // width of the columns whose percentage is set
    int32_t others = max;  // number of those that share the rest
    const auto hasPercent = [&](int32_t column) { return column < 5 && percents[column] != -1; };
    for (int32_t i = 0; i < std::min(max, 5); i++) {
        if (!hasPercent(i)) continue;
        // Rounded down exactly as in widthOf, so the width counted here is the width handed out.
        given += percents[i] * share / 100;
        others--;
    }
    // When every column has its percentage, none uses rest, and the division by 0 is avoided.
    const int32_t rest = others == 0 ? 0 : (space - given) / others;
    const auto widthOf = [&](int32_t column) {
        return hasPercent(column) ? percents[column] * share / 100 : rest;
    };

    DivisionArea area;
    area.Left = left;
    for (int32_t i = 0; i < index; i++)
        area.Left += padding + widthOf(i);
    // Three columns over 100 units without padding are 33 wide, so the last ends at 99; with fix
    // it ends at 100.
    area.Right = fix && index == max - 1 ? right : area.Left + widthOf(index);
    return area;
}

// ---- Tables of numbers, as a cell of a content table holds them

namespace {

// DataPointer reads from a row of cells, so the text becomes a row with one cell. A null text
// throws here, before any parsing.
data::DataPointer CellOf(const String& src) {
    if (src.IsNull()) ThrowNullReference();
    return data::DataPointer(Array<String>::Of({src}));
}

}  // namespace

VfUtil::Ints VfUtil::GetIntArray(const String& src) {
    return CellOf(src).ReadInts();
}
Array<VfUtil::Ints> VfUtil::GetInt2Array(const String& src) {
    return CellOf(src).ReadInts2();
}
Array<Array<VfUtil::Ints>> VfUtil::GetInt3Array(const String& src) {
    return CellOf(src).ReadInts3();
}
Array<Array<Array<VfUtil::Ints>>> VfUtil::GetInt4Array(const String& src) {
    return CellOf(src).ReadInts4();
}
Array<Array<Array<Array<VfUtil::Ints>>>> VfUtil::GetInt5Array(const String& src) {
    return CellOf(src).ReadInts5();
}

// ---- Isometric and top view

VfUtil::Point VfUtil::GetTopView(int32_t isoX, int32_t isoY) {
    // Undoes GetIsometricView: the top point (100, 20) becomes (30, 35) on the screen, and 30 + 70
    // and 35 - 15 lead back. With 101 the halving loses the odd unit, and 100 returns.
    return {isoX + 2 * isoY, isoY - isoX / 2};
}
VfUtil::PointF VfUtil::GetTopView(float isoX, float isoY) {
    return {isoX + 2 * isoY, isoY - isoX * 0.5f};
}
VfUtil::Point VfUtil::GetIsometricView(int32_t topX, int32_t topY) {
    return {topX / 2 - topY, (topX / 2 + topY) / 2};
}
VfUtil::PointF VfUtil::GetIsometricView(float topX, float topY) {
    return {topX * 0.5f - topY, (topX * 0.5f + topY) * 0.5f};
}

VfUtil::PointF VfUtil::GetCrossPointIsometric(float x1, float y1, float x2, float y2, bool side) {
    return GetCrossPointIsometric(x1, y1, x2, y2)[side ? 0 : 1];
}
std::array<VfUtil::PointF, 2> VfUtil::GetCrossPointIsometric(float x1, float y1, float x2, float y2) {
    // Seen from above, the sides of the rectangle run along the axes, so the missing corners come
    // from exchanging the X of the two points.
    const PointF first = GetTopView(x1, y1);
    const PointF second = GetTopView(x2, y2);
    return {GetIsometricView(second.X, first.Y), GetIsometricView(first.X, second.Y)};
}

VfUtil::Location VfUtil::GetRotateLocation(int32_t rot, const Location& loc, int32_t width, int32_t height) {
    constexpr int32_t kTurns = teskel::type::Dir::END;
    // Adding kTurns first keeps the remainder from being negative for a rot down to -kTurns. Width
    // and height are those of the grid before the turn: in a 3 by 2 grid, cell (0, 0) goes to (1,
    // 0), (2, 1) and (0, 2) in cases 1 to 3.
    switch ((rot + kTurns) % kTurns) {
        case 1:
            return {height - 1 - loc.Yi, loc.Xi};
        case 2:
            return {width - 1 - loc.Xi, height - 1 - loc.Yi};
        case 3:
            return {loc.Yi, width - 1 - loc.Xi};
        default:
            return loc;
    }
}

// ---- Numbers

int64_t VfUtil::GetRoundValue(int64_t value) {
    const int32_t figures = GetNumFigures(value);
    int64_t unit = 1;
    // 12345 has five figures, so unit becomes 1000 and the result 12000; 1234567 gives 1230000.
    // Values of one or two digits keep unit 1 and stay as they are.
    for (int32_t i = figures < 6 ? 2 : 3; i < figures; i++)
        unit *= 10;
    return value / unit * unit;
}

int32_t VfUtil::GetNumFigures(int64_t value) {
    // Starts at 1 so that 0 counts as one digit. The division goes towards zero, so a minus sign
    // adds nothing.
    int32_t figures = 1;
    while (value /= 10)
        figures++;
    return figures;
}

namespace {

// Calculated in single precision step by step, in this order, because the results are prices and must not
// change.
float LevelCurve(float baseValue, float add, float mul, float level, float squared) {
    const float line = level * add + baseValue;
    const float curve = squared * mul;
    // The 0.1 lifts a sum that float rounding left just under a whole number before the callers
    // convert it.
    return line + curve + 0.1f;
}

}  // namespace

int32_t VfUtil::GetLevelValue(float baseValue, float add, float mul, int32_t level) {
    // Level 1 takes no steps and gives the base value. Base 100, add 10 and mul 2 at level 4 give
    // 30 + 100 + 9 * 2, which is 148.
    const int32_t steps = level - 1;
    const float value =
        LevelCurve(baseValue, add, mul, static_cast<float>(steps), static_cast<float>(steps * steps));
    // Limited while still a float, so the conversion to int32_t stays in range.
    return ToInt(ClampMax(value, 1e9f));
}

int64_t VfUtil::GetLevelValue(float baseValue, float add, float mul, int64_t level) {
    const int64_t steps = level - 1;
    return ToLong(
        LevelCurve(baseValue, add, mul, static_cast<float>(steps), static_cast<float>(steps * steps)));
}

int64_t VfUtil::GetRiseValue(int64_t init, int64_t add, int64_t mul, int32_t count, bool round) {
    // The 64-bit factors keep the products in 64 bits. Init 100, add 5, mul 2 and count 3 give 100
    // + 3 * 11 = 133, rounded 130.
    const int64_t value = init + count * (add + mul * count);
    return round ? GetRoundValue(value) : value;
}

int32_t VfUtil::Sum(const Ints& ary) {
    return std::accumulate(ary.begin(), ary.end(), 0);
}

String VfUtil::Comma(int64_t value) {
    std::u16string text(String::Of(value).View());
    // Skips the minus sign, so -123 does not become "-,123".
    const size_t first = value < 0 ? 1 : 0;
    for (size_t i = text.size(); i > first + 3;)
        text.insert(i -= 3, 1, u',');
    return String(text);
}

int64_t VfUtil::IntsToLong(int32_t hi, int32_t lo) {
    // Without the unsigned cast, a negative lo would fill the upper half with ones and wipe out
    // hi.
    return int64_t{hi} << 32 | static_cast<uint32_t>(lo);
}

String VfUtil::Base64EncodePadding(const Bytes& bytes) {
    // Three bytes are four letters; one byte is two letters and "==".
    std::vector<uint8_t> filled(bytes.begin(), bytes.end());
    // Three bytes grow to four, five to seven, and none to one; four stay. The zeros cannot be
    // told from data, so a reader needs the real length.
    while (filled.size() % 3 != 1)
        filled.push_back(0);
    return teskel::util::Base64::Encode(Bytes::Of(filled));
}

// ---- The cursor of item grids

namespace {

bool Pressed(int32_t key) {
    return Canvas::GetInstance().CheckKeyRepeat(key);
}

// Left and right. In a single page the cursor stays in its row; otherwise it goes on to the next page.
void MoveInRow(int32_t& page, int32_t& select, const Array<int32_t>& table, int32_t max) {
    const int32_t pages = table.Length();
    const int32_t items = table[page];
    const int32_t column = Mod(select, max);
    const int32_t rowStart = select - column;
    if (Pressed(Canvas::KEY_RIGHT)) {
        // With 7 items in rows of 5, the cursor at 6 counts as the end of its row although its
        // column is 1.
        if (select != items - 1 && column != max - 1) {
            select++;
        } else if (pages <= 1) {
            select = rowStart;
        } else {
            page = (page + 1) % pages;
            select = 0;
        }
    } else if (Pressed(Canvas::KEY_LEFT)) {
        if (column != 0) {
            select--;
        } else if (pages <= 1) {
            // A short last row ends at the last item: from 5 the cursor goes to 6, not 9.
            select = std::min(rowStart + max, items) - 1;
        } else {
            page = (page - 1 + pages) % pages;
            // Reads the count of the new page, not items. An empty page gives -1 here, which
            // ControlTable raises to 0.
            select = std::min(max, table[page]) - 1;
        }
    }
}

// Up and down. Beyond the first and the last row the cursor comes in again at the other end of its column.
void MoveInColumn(int32_t& select, int32_t items, int32_t max) {
    const int32_t column = Mod(select, max);
    if (Pressed(Canvas::KEY_DOWN)) {
        select += max;
        if (select >= items) select = std::min(column, items - 1);
    } else if (Pressed(Canvas::KEY_UP)) {
        if (select >= max) {
            select -= max;
            return;
        }
        // The same column in the last row. With 7 items in rows of 5, going up from 1 gives 6;
        // from 3 it gives 8, which does not exist, so the cursor stops a row higher, at 3.
        select = column + (items - 1) / max * max;
        if (select < items) return;
        select = std::min(select - max, items - 1);
    }
}

}  // namespace

void VfUtil::ControlTable(int32_t& page, int32_t& select, const Ints& table, int32_t max) {
    const int32_t items = table[page];
    if (items < 1) return;
    const int32_t before = page;
    MoveInRow(page, select, table, max);
    // Here items belongs to the page the cursor started on, so the vertical step is left out after
    // a page change.
    if (page == before) MoveInColumn(select, items, max);
    select = std::max(select, 0);
}

void VfUtil::ControlTable(int32_t& select, int32_t table, int32_t max) {
    // With a single page, left and right stay within the row, so the local page is not needed
    // afterwards.
    int32_t page = 0;
    ControlTable(page, select, Ints::Of({table}), max);
}

}  // namespace tarnwick::velto::framework::util
