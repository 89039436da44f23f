// What searches need to know of each chip, side by side in memory: asking the chips themselves would cost
// many times the search. The map reports the cells that change, and those are read again before the next
// search.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "framework/map/route/RouteGroup.h"

namespace tarnwick::velto::framework::map {

class VfBuilding;
class VfMap;
class VfMapChip;

namespace route {

class RouteCells {
public:
    // Whether one can go on from a cell: all that a flood reads. The masks have a bit for each direction.
    struct Exits {
        std::array<int32_t, 4> groups{};  // for whom each step is meant
        uint8_t forAll = 0;               // steps that name no groups
        uint8_t onMap = 0;                // steps that lead to a cell
        uint8_t ok = 0;
        uint8_t forbidden = 0;   // by a negative cost
        bool hasModel = false;   // one that the map's folder knows
        bool isPassing = false;  // the model lets agents through

        bool Admits(RouteGroup who, int32_t dir) const {
            return (forAll >> dir & 1) || (groups[static_cast<size_t>(dir)] & who.ToInt());
        }
    };
    // What the steps cost: the rest of what a search for a goal reads.
    struct Costs {
        struct Step {
            int16_t cost = 0, prohibit = 0, permit = 0;
        };
        std::array<Step, 4> steps;
        const VfBuilding* building = nullptr;  // only to compare
        int32_t modelId = -1;
        bool isOpen = false;  // one may walk across it on the way to somewhere else
    };

    void MarkAllChanged() { allChanged_ = true; }
    void MarkChanged(int32_t x, int32_t y);
    void Refresh(const VfMap& map);

    int32_t Width() const { return width_; }
    int32_t Height() const { return height_; }
    bool Holds(int32_t x, int32_t y) const { return x >= 0 && y >= 0 && x < width_ && y < height_; }
    // Unchecked, like the three below.
    int32_t IndexOf(int32_t x, int32_t y) const { return y * width_ + x; }
    std::array<int32_t, 4> Strides() const { return {-width_, 1, width_, -1}; }  // to the neighbours
    const Exits& ExitsAt(int32_t index) const { return exits_[static_cast<size_t>(index)]; }
    const Costs& CostsAt(int32_t index) const { return costs_[static_cast<size_t>(index)]; }

private:
    void Read(const VfMap& map, int32_t x, int32_t y);

    int32_t width_ = 0, height_ = 0;
    std::vector<Exits> exits_;
    std::vector<Costs> costs_;
    bool allChanged_ = true;
    std::vector<int32_t> changed_;
    std::vector<bool> isChanged_;
};

}  // namespace route
}  // namespace tarnwick::velto::framework::map
