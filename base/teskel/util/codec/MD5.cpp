/*
 * Computes an MD5 digest in one go: the padded message is built in memory, AddBlock works its
 * 64-byte blocks into four words in turn, and these are written out as text. Words are read and
 * written lowest byte first.
 */
#include "base/teskel/util/codec/MD5.h"

#include <array>
#include <bit>
#include <cmath>

namespace tarnwick::velto::teskel::util {

namespace {

constexpr size_t kBlock = 64;
using State = std::array<uint32_t, 4>;

// The rotation of step i is kRotations[i / 16][i % 4].
constexpr int kRotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

// Constant of step i: the integer part of 2^32 × |sin(i + 1)|.
const std::array<uint32_t, 64>& Sines() {
    // Computed once, on the first call, and shared by later ones.
    static const std::array<uint32_t, 64> sines = [] {
        std::array<uint32_t, 64> table{};
        for (size_t i = 0; i < table.size(); i++)
            table[i] = static_cast<uint32_t>(std::fabs(std::sin(static_cast<double>(i + 1))) * 4294967296.0);
        return table;
    }();
    return sines;
}

// The top byte is cast first, because as an int it could be shifted into the sign bit.
uint32_t Word(const uint8_t* at) {
    return at[0] | at[1] << 8 | at[2] << 16 | static_cast<uint32_t>(at[3]) << 24;
}

void AddBlock(State& state, const uint8_t* block) {
    // These are copies; the old state is still needed for the sums at the end.
    auto [a, b, c, d] = state;
    for (uint32_t i = 0; i < 64; i++) {
        uint32_t mixed, word;
        switch (i / 16) {
            case 0:
                mixed = (b & c) | (~b & d);
                word = i;
                break;
            case 1:
                mixed = (d & b) | (~d & c);
                word = 5 * i + 1;
                break;
            case 2:
                mixed = b ^ c ^ d;
                word = 3 * i + 5;
                break;
            default:
                mixed = c ^ (b | ~d);
                word = 7 * i;
        }
        // The remainder picks one of the block's 16 words: step 17 has 5 × 17 + 1 = 86, hence word
        // 6.
        mixed += a + Sines()[i] + Word(block + 4 * (word % 16));
        // The order matters: each variable takes its neighbour's value before that one is
        // overwritten.
        a = d;
        d = c;
        c = b;
        b += std::rotl(mixed, kRotations[i / 16][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

String MD5::GetValue(const Bytes& buf) {
    // The message, a mark, zeros up to 8 bytes before a block ends, and its length in bits.
    std::vector<uint8_t> message(buf.begin(), buf.end());
    message.push_back(0x80);
    // Three bytes and the mark get 52 zeros, and the length then fills one block. A message of 56
    // bytes is already past the place for the length and runs into a second block.
    while (message.size() % kBlock != kBlock - 8)
        message.push_back(0);
    const uint64_t bits = uint64_t{8} * static_cast<uint64_t>(buf.Length());
    for (int i = 0; i < 8; i++)
        message.push_back(static_cast<uint8_t>(bits >> (8 * i)));

    State state = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (size_t at = 0; at < message.size(); at += kBlock)
        AddBlock(state, &message[at]);

    std::u16string text;
    for (const uint32_t word : state) {
        // Bytes go from lowest to highest, but the high digit of each comes first: 0x67452301
        // becomes "01234567".
        for (const int digit : {4, 0, 12, 8, 20, 16, 28, 24})
            text += u"0123456789abcdef"[word >> digit & 15];
    }
    return String(text);
}

}  // namespace tarnwick::velto::teskel::util
