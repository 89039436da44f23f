/*
 * Computes SHA-1 and SHA-256 over one shared frame. Digest pads the data, feeds them block by
 * block to the mixing function it was given, and prints the state, whose number of words sets the
 * length of the text. Words are big-endian throughout, and sums wrap at 32 bits as the algorithms
 * require.
 */
#include "base/teskel/util/codec/SHA.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <vector>

namespace tarnwick::velto::teskel::util {
namespace {

using std::rotl;
using std::rotr;
using Words = std::vector<uint32_t>;

constexpr size_t kBlockWords = 16;

// The data, one bit, zeros up to the end of a block, and in its last two words the length in bits.
Words Padded(std::span<const uint8_t> data) {
    // Room for the data, the mark byte and eight bytes of length, in whole blocks: 55 bytes of
    // data need 16 words, 56 bytes need 32.
    Words words((data.size() + 8) / (4 * kBlockWords) * kBlockWords + kBlockWords);
    // Runs one step past the data, to set the mark byte 0x80 there.
    for (size_t i = 0; i <= data.size(); i++)
        words[i / 4] |= uint32_t{i < data.size() ? data[i] : uint8_t{0x80}} << (24 - i % 4 * 8);
    // The length in bits is eight times the size, so its upper half is the size shifted by 32 - 3
    // = 29.
    words.end()[-2] = static_cast<uint32_t>(data.size() >> 29);
    words.back() = static_cast<uint32_t>(data.size() << 3);
    return words;
}

// `mix` works each block into a copy of the state, which is then added to it.
String Digest(std::span<const uint8_t> data, Words state, void (*mix)(Words& v, Words w)) {
    const Words words = Padded(data);
    for (auto block = words.begin(); block != words.end(); block += kBlockWords) {
        Words mixed = state;
        // The block is handed over as a copy, which the mixing function extends with further
        // words.
        mix(mixed, Words(block, block + kBlockWords));
        std::ranges::transform(state, mixed, state.begin(), std::plus());
    }
    std::u16string digits;
    for (const uint32_t word : state)
        for (int shift = 28; shift >= 0; shift -= 4)
            digits += u"0123456789abcdef"[word >> shift & 15];
    return String(digits);
}

// The constants of SHA-256: the first 32 bits behind the point of a root of each of the first primes.
Words RootsOfPrimes(size_t count, double (*root)(double)) {
    Words fractions;
    for (int number = 2; fractions.size() < count; number++) {
        int divisor = 2;
        // Stops at the number itself at the latest; only a prime gets that far.
        while (number % divisor != 0)
            divisor++;
        if (divisor == number)
            fractions.push_back(static_cast<uint32_t>(std::fmod(root(number), 1) * 0x1p32));
    }
    return fractions;
}

// Each bit of x selects the bit of y where it is 1, of z where it is 0.
uint32_t Choice(uint32_t x, uint32_t y, uint32_t z) {
    return (x & y) ^ (~x & z);
}

// Each bit is the value that at least two of the three have.
uint32_t Majority(uint32_t x, uint32_t y, uint32_t z) {
    return (x & y) ^ (x & z) ^ (y & z);
}

void Mix1(Words& v, Words w) {
    constexpr uint32_t kQuarters[] = {0x5A827999, 0x6ED9EBA1, 0x8F1BBCDC, 0xCA62C1D6};
    for (size_t i = 0; i < 80; i++) {
        // Word 16 comes from words 13, 8, 2 and 0; in this way 16 words grow to 80.
        if (i >= kBlockWords) w.push_back(rotl(w[i - 3] ^ w[i - 8] ^ w[i - 14] ^ w[i - 16], 1));
        const uint32_t f = i / 20 == 0   ? Choice(v[1], v[2], v[3])
                           : i / 20 == 2 ? Majority(v[1], v[2], v[3])
                                         : v[1] ^ v[2] ^ v[3];
        // The whole list is evaluated before the assignment, so every v[...] in it is still the
        // value of the step before.
        v = {rotl(v[0], 5) + f + v[4] + kQuarters[i / 20] + w[i], v[0], rotl(v[1], 30), v[2], v[3]};
    }
}

void Mix256(Words& v, Words w) {
    // Kept after the first call, as finding 64 primes and their cube roots for each block would be
    // waste.
    static const Words rounds = RootsOfPrimes(64, std::cbrt);
    for (size_t i = 0; i < rounds.size(); i++) {
        if (i >= kBlockWords) {
            const uint32_t early = w[i - 15], late = w[i - 2];
            w.push_back(w[i - 16] + (rotr(early, 7) ^ rotr(early, 18) ^ early >> 3) + w[i - 7] +
                        (rotr(late, 17) ^ rotr(late, 19) ^ late >> 10));
        }
        const uint32_t first = v[7] + (rotr(v[4], 6) ^ rotr(v[4], 11) ^ rotr(v[4], 25)) +
                               Choice(v[4], v[5], v[6]) + rounds[i] + w[i];
        const uint32_t second =
            (rotr(v[0], 2) ^ rotr(v[0], 13) ^ rotr(v[0], 22)) + Majority(v[0], v[1], v[2]);
        // `first` enters twice, at the front and in the fifth word; the others move down one
        // place.
        v = {first + second, v[0], v[1], v[2], v[3] + first, v[4], v[5], v[6]};
    }
}

}  // namespace

String SHA::Of1(std::span<const uint8_t> data) {
    return Digest(data, {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476, 0xC3D2E1F0}, Mix1);
}

String SHA::Of256(std::span<const uint8_t> data) {
    // The starting state comes from square roots, the round constants from cube roots: 2 gives
    // 0.41421…, hence 0x6A09E667.
    return Digest(data, RootsOfPrimes(8, std::sqrt), Mix256);
}

}  // namespace tarnwick::velto::teskel::util
