// Stored airports, block by block.
#pragma once

#include "tests/game/GameFixture.h"

namespace tarnwick::savedata {

// Unpacks stored records into SaveData, so that two of them can be compared block by block. The
// comparison walks the first record's blocks and looks up the second's by the same slot numbers.
inline Ref<SaveData> Unpacked(const Bytes& stored) {
    const Ref<SaveData> record = New<SaveData>();
    record->Load(stored);
    return record;
}

// The slots whose blocks differ.
inline std::vector<int32_t> DifferingBlocks(const Bytes& stored, const Bytes& other) {
    const Ref<SaveData> a = Unpacked(stored), b = Unpacked(other);
    std::vector<int32_t> slots;
    for (int32_t slot = 0; slot < a->bins().Length(); slot++)
        if (!std::ranges::equal(a->bins()[slot], b->bins()[slot])) slots.push_back(slot);
    return slots;
}

}  // namespace tarnwick::savedata
