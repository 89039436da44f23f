/*
 * Finds extremes in lists of numbers and the used area of a grid. The index methods go through the
 * list twice, first for the extreme value and then for its places, while the area comes from four
 * scans that each start at one edge.
 */
#include "base/teskel/util/collections/ArrayUtil.h"

namespace tarnwick::velto::teskel::util {
namespace {

int32_t IndexOf(std::span<const int32_t> array, int32_t value) {
    const auto found = std::ranges::find(array, value);
    return found == array.end() ? -1 : static_cast<int32_t>(found - array.begin());
}

Array<int32_t> IndicesOf(std::span<const int32_t> array, int32_t value) {
    std::vector<int32_t> indices;
    for (size_t i = 0; i < array.size(); i++)
        if (array[i] == value) indices.push_back(static_cast<int32_t>(i));
    return Array<int32_t>::Of(indices);
}

// Returns the first number from `from` to `to`, in either direction, that passes the test; -1 if there is
// none.
template <class Test>
int32_t FirstOf(int32_t from, int32_t to, Test test) {
    // From 5 to 0 the step is -1 and the loop ends at -1, after testing 0; equal bounds test one
    // number.
    const int32_t step = from <= to ? 1 : -1;
    for (int32_t i = from; i != to + step; i += step)
        if (test(i)) return i;
    return -1;
}

}  // namespace

int32_t ArrayUtil::GetHigh(std::span<const int32_t> array) {
    int32_t high = std::numeric_limits<int32_t>::min();
    for (int32_t value : array)
        high = std::max(high, value);
    return high;
}

int32_t ArrayUtil::GetLow(std::span<const int32_t> array) {
    int32_t low = std::numeric_limits<int32_t>::max();
    for (int32_t value : array)
        low = std::min(low, value);
    return low;
}

// Without elements the smallest int is looked up in an empty list, which gives -1.
int32_t ArrayUtil::GetHighIndex(std::span<const int32_t> array) {
    return IndexOf(array, GetHigh(array));
}
int32_t ArrayUtil::GetLowIndex(std::span<const int32_t> array) {
    return IndexOf(array, GetLow(array));
}
Array<int32_t> ArrayUtil::GetHighIndices(std::span<const int32_t> array) {
    return IndicesOf(array, GetHigh(array));
}
Array<int32_t> ArrayUtil::GetLowIndices(std::span<const int32_t> array) {
    return IndicesOf(array, GetLow(array));
}

type::Rect ArrayUtil::GetTrimArea(int32_t width, int32_t height, const CheckTrimMethod& isEmpty) {
    // Needed before the scans: FirstOf(0, -1) would count downwards and ask about cells 0 and -1.
    if (width <= 0 || height <= 0) return {-1, -1, 1, 1};
    const auto isColumnUsed = [&](int32_t xi) {
        return FirstOf(0, height - 1, [&](int32_t yi) { return !isEmpty(xi, yi); }) >= 0;
    };
    const auto isRowUsed = [&](int32_t yi) {
        return FirstOf(0, width - 1, [&](int32_t xi) { return !isEmpty(xi, yi); }) >= 0;
    };
    // Columns 2 to 5 in use give left 2, right 5 and width 4. If no cell is used, all four scans
    // give -1, and the sums below turn that into (-1, -1, 1, 1).
    const int32_t left = FirstOf(0, width - 1, isColumnUsed);
    const int32_t right = FirstOf(width - 1, 0, isColumnUsed);
    const int32_t top = FirstOf(0, height - 1, isRowUsed);
    const int32_t bottom = FirstOf(height - 1, 0, isRowUsed);
    return {left, top, right - left + 1, bottom - top + 1};
}

}  // namespace tarnwick::velto::teskel::util
