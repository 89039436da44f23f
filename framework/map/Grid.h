// Rows of cells in one block, every index checked: grid[y][x]. A grid without cells stands for none.
#pragma once

#include <span>
#include <vector>

#include "base/Exception.h"

namespace tarnwick::velto::framework::map {

template <class T>
class Grid {
public:
    template <class Cell>
    class Row {
    public:
        Row(Cell* cells, int32_t width) : cells_(cells), width_(width) {}
        Cell& operator[](int32_t x) const { return cells_[Checked(x, width_)]; }

    private:
        Cell* cells_;
        int32_t width_;
    };

    Grid() = default;
    Grid(int32_t width, int32_t height, const T& value = T()) : width_(width), height_(height) {
        if (width < 0 || height < 0) throw ArgumentOutOfRangeException(u"a grid of negative size");
        cells_.assign(static_cast<size_t>(width) * static_cast<size_t>(height), value);
    }

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    bool IsEmpty() const { return cells_.empty(); }
    bool Contains(int32_t x, int32_t y) const { return x >= 0 && x < width_ && y >= 0 && y < height_; }

    Row<T> operator[](int32_t y) { return {cells_.data() + Start(y), width_}; }
    Row<const T> operator[](int32_t y) const { return {cells_.data() + Start(y), width_}; }

    // All cells, row by row.
    auto begin() { return cells_.begin(); }
    auto end() { return cells_.end(); }
    auto begin() const { return cells_.begin(); }
    auto end() const { return cells_.end(); }
    std::span<const T> Cells() const { return cells_; }

    bool operator==(const Grid&) const = default;

private:
    static size_t Checked(int32_t index, int32_t length) {
        if (static_cast<uint32_t>(index) >= static_cast<uint32_t>(length))
            ThrowIndexOutOfRange(index, length);
        return static_cast<size_t>(index);
    }
    size_t Start(int32_t y) const { return Checked(y, height_) * static_cast<size_t>(width_); }

    int32_t width_ = 0;
    int32_t height_ = 0;
    std::vector<T> cells_;
};

// An element of a list by a number that came from a file, a script or another object.
template <class List>
auto& At(List& list, int64_t index) {
    if (static_cast<uint64_t>(index) >= list.size()) ThrowIndexOutOfRange(index, std::ssize(list));
    return list[static_cast<size_t>(index)];
}

}  // namespace tarnwick::velto::framework::map
