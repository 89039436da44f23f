// What game logic and screens need all the time: the one source of chance, limits for numbers, columns,
// tables of numbers from texts, the way between the isometric and the top view, and the cursor of item grids.
// For the thread that runs the game.
#pragma once

#include <array>
#include <vector>

#include "base/Array.h"
#include "base/java/lang/JMath.h"
#include "base/teskel/type/Location.h"
#include "base/teskel/type/PointF.h"

namespace tarnwick::velto::framework::util {

namespace detail {

// Limits compare numbers as arithmetic would, also those in masked holders: int32 and int64 as int64, any
// with a float as float. Other types compare with themselves.
template <class T>
struct Compared {
    using Type = T;
};
template <class T>
requires std::is_arithmetic_v<decltype(+std::declval<const T&>())>
struct Compared<T> {
    using Type = decltype(+std::declval<const T&>());
};
template <>
struct Compared<double>;  // a slip: the game's rules are written in floats

template <class... T>
using Common = java::lang::JMath::Common<typename Compared<T>::Type...>;

}  // namespace detail

class VfUtil {
    using Ints = Array<int32_t>;
    using Point = teskel::type::Point;
    using PointF = teskel::type::PointF;
    using Location = teskel::type::Location;

public:
    // ---- Chance. Everything random in the game is drawn here, so that equal seeds give equal games.

    static void SetRandomSeed(int64_t seed);
    // Between the two, draws depend on the seed alone. Those after the pop are not the ones that would have
    // come without the pair.
    static void PushRandomSeed(int64_t seed);
    static void PopRandomSeed();

    // 0 to n - 1. With n = 0, the whole draw without its sign.
    static int32_t Random(int32_t n);
    static int64_t Random(int64_t n);
    // An index, as probable as its weight says; -1 when the weights together are 0 or less.
    static int32_t RandomChoice(const Ints& ratio);
    static int32_t RandomChoice(const std::vector<int32_t>& ratio);
    // The weights are column `index` of a table.
    static int32_t RandomChoice(const Array<Ints>& ratio, int32_t index);
    static int32_t RandomChoice(const std::vector<Ints>& ratio, int32_t index);

    // For replays: draws come from the table, from its start again after its end, until null removes it.
    static void SetRandomTable(const Array<int64_t>& table);
    static void BeginRandomLogger();
    static String EndRandomLogger();  // every draw since then, 16 a line

    // ---- Limits. Where min is above max, min wins.

    template <class T, class Min, class Max>
    static constexpr auto Clamp(const T& val, const Min& min, const Max& max) {
        return ClampMin(ClampMax(val, max), min);
    }
    template <class T, class U, class Result = detail::Common<T, U>>
    static constexpr Result ClampMin(const T& val, const U& min) {
        const Result a = val, b = min;
        return a < b ? b : a;
    }
    template <class T, class U, class Result = detail::Common<T, U>>
    static constexpr Result ClampMax(const T& val, const U& max) {
        const Result a = val, b = max;
        return a > b ? b : a;
    }
    template <class T, class U, class Result = detail::Common<T, U>>
    static constexpr Result Max(const T& v1, const U& v2) {
        const Result a = v1, b = v2;
        return a > b ? a : b;
    }
    template <class T, class U, class Result = detail::Common<T, U>>
    static constexpr Result Min(const T& v1, const U& v2) {
        const Result a = v1, b = v2;
        return a < b ? a : b;
    }

    // ---- Columns

    struct DivisionArea {
        int32_t Left = 0;
        int32_t Right = 0;

        constexpr int32_t Center() const { return Left + (Right - Left) / 2; }
        constexpr int32_t Width() const { return Right - Left; }
        // The left edge, the right edge, and the centre for everything else.
        constexpr int32_t operator[](int32_t index) const {
            return index == 0 ? Left : index == 1 ? Right : Center();
        }
    };

    // Column `index` of `max` between left and right, with padding between them. p1 to p5 are the widths of
    // the first columns in percent of an equal share; -1 shares what the others leave. `fix` lets the last
    // column end at `right`, where otherwise rounding leaves a gap.
    static DivisionArea GetDivisionArea(int32_t left, int32_t right, int32_t padding, int32_t index,
                                        int32_t max, bool fix = false, int32_t p1 = -1, int32_t p2 = -1,
                                        int32_t p3 = -1, int32_t p4 = -1, int32_t p5 = -1);

    // ---- Tables of numbers: "1,2&3" is {{1, 2}, {3}}. The next levels are separated by "@", "#" and "$".

    static Ints GetIntArray(const String& src);
    static Array<Ints> GetInt2Array(const String& src);
    static Array<Array<Ints>> GetInt3Array(const String& src);
    static Array<Array<Array<Ints>>> GetInt4Array(const String& src);
    static Array<Array<Array<Array<Ints>>>> GetInt5Array(const String& src);

    // ---- The ground as the isometric screen shows it, and from above. Whole numbers lose a little each way.

    static Point GetTopView(int32_t isoX, int32_t isoY);
    static PointF GetTopView(float isoX, float isoY);
    static Point GetIsometricView(int32_t topX, int32_t topY);
    static PointF GetIsometricView(float topX, float topY);
    // The two other corners of the rectangle on the ground between two points of the screen; `side` picks the
    // first or the second.
    static PointF GetCrossPointIsometric(float x1, float y1, float x2, float y2, bool side);
    static std::array<PointF, 2> GetCrossPointIsometric(float x1, float y1, float x2, float y2);

    // Where a cell of a grid lies after `rot` quarter turns of the grid.
    static Location GetRotateLocation(int32_t rot, const Location& loc, int32_t width, int32_t height);

    // ---- Numbers

    // Keeps the first two digits, the first three of six and more.
    static int64_t GetRoundValue(int64_t value);
    static int32_t GetRoundValue(int32_t value) {
        return static_cast<int32_t>(GetRoundValue(int64_t{value}));
    }
    static int32_t GetNumFigures(int64_t value);  // digits
    // A value that grows with the level, which counts from 1. The int32_t form gives at most a thousand
    // million.
    static int32_t GetLevelValue(float baseValue, float add, float mul, int32_t level);
    static int64_t GetLevelValue(float baseValue, float add, float mul, int64_t level);
    static int64_t GetRiseValue(int64_t init, int64_t add, int64_t mul, int32_t count, bool round = false);
    static int32_t Sum(const Ints& ary);
    static String Comma(int64_t value);  // "-1,234,567"
    static int64_t IntsToLong(int32_t hi, int32_t lo);

    // Base64 that always ends in "==": zeros fill the bytes up.
    static String Base64EncodePadding(const Bytes& bytes);

    // ---- The arrow keys of this frame move the selection. `table` has the number of items on each page,
    //      `max` is the number in a row.

    static void ControlTable(int32_t& page, int32_t& select, const Ints& table, int32_t max);
    static void ControlTable(int32_t& select, int32_t table, int32_t max);
};

}  // namespace tarnwick::velto::framework::util
