// The cells of a map that the player owns and may build on. As long as no cell was set the lot is empty, and
// an empty lot is the whole map.
#pragma once

#include "framework/map/Grid.h"
#include "framework/map/MapTypes.h"

namespace tarnwick::velto::framework::map {

class MapLot {
public:
    explicit MapLot(const VfMap& map);

    void Clear();
    bool Item(int32_t x, int32_t y) const { return lot_.Contains(x, y) && (empty_ || lot_[y][x]); }
    void SetItem(int32_t x, int32_t y, bool owned);
    Rect Range() const;  // around all cells that were set, also to false

    void Serialize(OutputStream& stream) const;
    // `cells` is the size that the map's own record has told.
    void Deserialize(InputStream& stream, const Size& cells);

private:
    const VfMap* map_;
    Grid<uint8_t> lot_;
    Rect range_;
    bool empty_ = true;
};

}  // namespace tarnwick::velto::framework::map
