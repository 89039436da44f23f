/*
 * Holds a floor's chips and streams them as one flag per cell, with the chip's own record after a
 * true flag and a subclass's data last; also reads a stage's layers.
 */
#include "framework/map/VfFloor.h"

#include "framework/map/CellArea.h"
#include "framework/map/Records.h"
#include "framework/map/VfMap.h"

namespace tarnwick::velto::framework::map {

void VfFloor::Init(VfMap& map, int32_t rank, int32_t width, int32_t height) {
    map_ = &map;
    rank_ = rank;
    mapchips_ = Grid<Ref<VfMapChip>>(width, height);
}

void VfFloor::Serialize(OutputStream& stream) const {
    for (const Ref<VfMapChip>& chip : mapchips_) {
        StreamUtil::WriteBoolean(stream, chip != nullptr);
        if (chip) chip->Serialize(stream);
    }
    OnSerialize(stream);
}

void VfFloor::Deserialize(InputStream& stream) {
    // The record has no coordinates, so cells must come in the order in which Serialize walks
    // them; a false flag leaves its cell as it was.
    for (const auto [x, y] : CellsOf({0, 0, mapchips_.Width(), mapchips_.Height()})) {
        if (StreamUtil::ReadBoolean(stream)) AddChip(x, y).Deserialize(stream);
    }
    OnDeserialize(stream);
}

VfMapChip& VfFloor::AddChip(int32_t xi, int32_t yi) {
    VfMapChip& chip = *(mapchips_[yi][xi] = map_->MakeChip());
    chip.Init(*map_, rank_, xi, yi);
    return chip;
}

void VfStage::Load(InputStream& stream) {
    // Two shorts and the count byte make 5, the two shorts of a layer 4.
    constexpr int32_t kLeastChipBytes = 5, kLayerBytes = 4;
    chipList_.resize(StreamUtil::ReadCount(stream, kLeastChipBytes));
    for (Chip& chip : chipList_) {
        chip.xi_ = StreamUtil::ReadShort(stream);
        chip.yi_ = StreamUtil::ReadShort(stream);
        // The byte counts pairs: 3 layers give 6 numbers.
        chip.layers_.resize(2 * CheckCount(stream, StreamUtil::ReadByte(stream), kLayerBytes));
        for (int32_t& number : chip.layers_)
            number = StreamUtil::ReadShort(stream);
    }
}

}  // namespace tarnwick::velto::framework::map
