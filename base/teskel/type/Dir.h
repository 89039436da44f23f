// The four directions of the map: numbers that index tables, with their steps on the map and on the screen.
#pragma once

#include <cstdint>

#include "base/teskel/type/Location.h"

namespace tarnwick::velto::teskel::type {

class Dir {
public:
    static constexpr int32_t UP = 0;
    static constexpr int32_t RIGHT = 1;
    static constexpr int32_t DOWN = 2;
    static constexpr int32_t LEFT = 3;
    static constexpr int32_t END = 4;  // how many there are

    // The step (x, y) to the next cell; y grows downward.
    static constexpr int32_t VECTOR[END][2] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    static constexpr const auto& CELL_OFFSET = VECTOR;
    // The way of such a step on the isometric screen.
    static constexpr int32_t ISOMETRIC_OFFSET[END][2] = {{2, -1}, {2, 1}, {-2, 1}, {-2, -1}};

    static constexpr Location GetCellOffset(int32_t dir) {
        Check(dir);
        return {CELL_OFFSET[dir][0], CELL_OFFSET[dir][1]};
    }
    static constexpr Point GetIsometricOffset(int32_t dir) {
        Check(dir);
        return {ISOMETRIC_OFFSET[dir][0], ISOMETRIC_OFFSET[dir][1]};
    }

    // The direction from one cell towards another, -1 when there is none. With `adjacentOnly` the other must
    // be a neighbour; otherwise it may lie anywhere in the same row or column.
    static constexpr int32_t GetDirect(int32_t xi1, int32_t yi1, int32_t xi2, int32_t yi2,
                                       bool adjacentOnly) {
        const int32_t dx = adjacentOnly ? xi2 - xi1 : (xi2 > xi1) - (xi2 < xi1);
        const int32_t dy = adjacentOnly ? yi2 - yi1 : (yi2 > yi1) - (yi2 < yi1);
        for (int32_t dir = 0; dir < END; dir++) {
            if (CELL_OFFSET[dir][0] == dx && CELL_OFFSET[dir][1] == dy) return dir;
        }
        return -1;
    }
    static constexpr int32_t GetDirect(const Location& loc1, const Location& loc2, bool adjacentOnly) {
        return GetDirect(loc1.Xi, loc1.Yi, loc2.Xi, loc2.Yi, adjacentOnly);
    }

private:
    static constexpr void Check(int32_t dir) {
        if (dir < 0 || dir >= END) ThrowIndexOutOfRange(dir, END);
    }
};

}  // namespace tarnwick::velto::teskel::type
