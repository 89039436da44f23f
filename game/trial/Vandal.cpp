/*
 * Damages either the stored bytes as a whole or, after loading them, the blocks and numbers
 * inside, which are then saved anew. Every choice draws from the one generator, so adding,
 * dropping or moving a draw changes the damage that a given number stands for.
 */
#include "game/trial/Vandal.h"

#include <vector>

#include "game/savedata/SaveData.h"

namespace tarnwick::trial {

using savedata::SaveData;

// Usually only one block is damaged. If all could be, the large ones would nearly always be hit, and a wrong
// length would end the reading of all that follows.
Bytes Vandal::Damage(const Bytes& stored) {
    if (Below(8) == 0) return Batter(stored);
    const auto record = New<SaveData>();
    record->Load(stored);
    // The world is entered 16 times in advance. With 20 filled blocks, itself among them, it has
    // 17 of 36 chances.
    std::vector<Bytes*> blocks(16, &record->bins()[SaveData::SAVEB_WORLD]);
    for (const Array<Bytes>& all : {record->bins(), record->sysBins()})
        for (Bytes& block : all)
            if (!block.IsNullOrEmpty()) blocks.push_back(&block);
    Bytes& block = *blocks[Below(blocks.size())];
    block = Batter(block);
    if (Below(8) == 0)
        record->ints()[static_cast<int32_t>(Below(record->ints().Span().size()))] = OddNumber();
    return record->Save();
}

int32_t Vandal::OddNumber() {
    constexpr int32_t kOdd[] = {-1,   -2,     0,       1,         2,         60,         127,
                                1000, 65'535, 1 << 24, INT32_MAX, INT32_MIN, 0x7F80'0000};
    return kOdd[Below(std::size(kOdd))];
}

Bytes Vandal::Batter(const Bytes& whole) {
    const size_t size = whole.Span().size();
    // The cut is always shorter than the whole, and may leave nothing. The input must not be
    // empty, because Below divides by its size.
    if (Below(10) == 0) return Bytes::Of(whole.Span().first(Below(size)));
    const Bytes damaged = whole.Clone();
    const std::span<uint8_t> bytes = damaged.Span();
    for (size_t blows = 1 + Below(3); blows > 0; blows--) {
        const size_t at = Below(size);
        if (Below(2) == 0) {
            bytes[at] = static_cast<uint8_t>(Below(2) == 0 ? random_() : bytes[at] ^ (1u << Below(8)));
            continue;
        }
        const int32_t number = OddNumber();
        // Writes the highest byte first, so 1000 becomes 00 00 03 E8. At the end of the block the
        // rest is dropped.
        for (size_t i = 0; i < 4 && at + i < size; i++)
            bytes[at + i] = static_cast<uint8_t>(number >> (24 - 8 * i));
    }
    return damaged;
}

}  // namespace tarnwick::trial
