/*
 * Keeps one flag for each cell and the rectangle around all cells set so far. Clear takes the size
 * from the map and has to run before SetItem, which ignores cells outside the grid. The record
 * packs the flags into bits, row by row.
 */
#include "framework/map/MapLot.h"

#include "base/teskel/io/BitArrayInputStream.h"
#include "base/teskel/io/BitArrayOutputStream.h"
#include "framework/map/CellArea.h"
#include "framework/map/Records.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map {

MapLot::MapLot(const VfMap& map) : map_(&map) {}

void MapLot::Clear() {
    lot_ = Grid<uint8_t>(map_->Width(), map_->Height());
    range_ = Rect();
    empty_ = true;
}

// The first call ends the state in which the whole map is owned, even if it sets false. Setting
// (3,4) and then (6,2) makes the range {3,2,4,3}; it doesn't shrink again.
void MapLot::SetItem(int32_t x, int32_t y, bool owned) {
    if (!lot_.Contains(x, y)) return;
    empty_ = false;
    lot_[y][x] = owned;
    range_ = Joined(range_, {x, y, 1, 1});
}

Rect MapLot::Range() const {
    return empty_ ? map_->Bounds() : range_;
}

void MapLot::Serialize(OutputStream& stream) const {
    teskel::io::BitArrayOutputStream bits;
    for (const uint8_t owned : lot_)
        bits.Write(owned);
    StreamUtil::WriteInt(stream, map_->Width());
    StreamUtil::WriteInt(stream, map_->Height());
    StreamUtil::WriteObject(stream, range_);
    StreamUtil::WriteBoolean(stream, empty_);
    StreamUtil::WriteBlock(stream, bits.ToByteArray());
}

// Reads into locals first, so a damaged record leaves the lot as it was.
void MapLot::Deserialize(InputStream& stream, const Size& cells) {
    CheckRecord(ReadCellSize(stream) == cells, u"the size of the lot");
    const Rect range = StreamUtil::ReadObject<Rect>(stream);
    // Cutting to the map must change nothing: on 10 by 10 cells, {8,0,4,1} becomes {8,0,2,1} and
    // is refused.
    CheckRecord(Overlap(range, {0, 0, cells.Width, cells.Height}) == range, u"the range of the lot");
    const bool empty = StreamUtil::ReadBoolean(stream);
    teskel::io::BitArrayInputStream bits(StreamUtil::ReadBlock(stream));
    Grid<uint8_t> lot(cells.Width, cells.Height);
    for (uint8_t& owned : lot)
        owned = bits.Read() == 1;
    lot_ = std::move(lot);
    range_ = range;
    empty_ = empty;
}

}  // namespace tarnwick::velto::framework::map
