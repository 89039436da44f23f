/*
 * Seeds three generators side by side and draws from the one that the shared `Logic` names at the
 * time of the call. The subtractive ones walk a ring of 55 numbers, which the constructor fills
 * and mixes; Xorshift128 shifts four words. The order of each step decides the sequence, so a
 * change here alters all later draws.
 */
#include "base/java/util/JRandom.h"

#include "base/Number.h"
#include "base/java/lang/JMath.h"
#include "host/Seed.h"

namespace tarnwick::java::util {
namespace {

constexpr int32_t kBig = 2147483647;
constexpr int32_t kSeed = 161803398;

int32_t SeedOf(int64_t seed) {
    // Read only when an object is built or seeded anew; generators already running go on
    // unchanged.
    return JRandom::fix_ ? 0 : static_cast<int32_t>(seed);
}

int32_t Difference(int32_t a, int32_t b) {
    const int32_t difference = a - b;
    return difference < 0 ? difference + kBig : difference;
}

}  // namespace

JRandom::JRandom() : JRandom(host::Seed::Next()) {}

JRandom::JRandom(int64_t seed) : random_(SeedOf(seed)), random2018_(SeedOf(seed)), randomXor_(SeedOf(seed)) {}

int32_t JRandom::NextInt() {
    switch (Logic) {
        case Logics::Teskel2018:
            return random2018_.Next();
        case Logics::Xorshift128:
            return randomXor_.Next();
        default:
            return random_.Next();
    }
}

int32_t JRandom::NextInt(int32_t n) {
    const int32_t draw = NextInt();
    return n == 0 ? draw : Mod(draw, n);
}

JRandom::Subtractive::Subtractive(int32_t seed, int32_t distance) : inextp_(distance) {
    // A seed and its negative give the same sequence. INT32_MIN has no positive counterpart and
    // counts as INT32_MAX.
    int32_t next = kSeed - (seed == INT32_MIN ? INT32_MAX : lang::JMath::Abs(seed));
    int32_t value = 1;
    state_[55] = next;
    for (size_t i = 1; i < 55; i++) {
        // 21 and 55 share no divisor, so places 1 to 54 are each filled once: 21, 42, 8 and so on.
        int32_t& place = state_[21 * i % 55];
        place = value;
        value = Difference(next, value);
        next = place;
    }
    for (int round = 0; round < 4; round++) {
        // Mixes in place, in rising order: from i = 25 on, the partner is a place already changed
        // in this round.
        for (size_t i = 1; i < 56; i++)
            state_[i] = Difference(state_[i], state_[1 + (i + 30) % 55]);
    }
}

int32_t JRandom::Subtractive::Next() {
    // Place 0 is skipped. The first draw reads places 1 and 22, or 1 and 32 with distance 31.
    if (++inext_ == 56) inext_ = 1;
    if (++inextp_ == 56) inextp_ = 1;
    int32_t& place = state_[static_cast<size_t>(inext_)];
    int32_t draw = place - state_[static_cast<size_t>(inextp_)];
    if (draw == kBig) draw--;
    if (draw < 0) draw += kBig;
    return place = draw;
}

JRandom::Random2018::Random2018() : Random2018(host::Seed::Next()) {}

JRandom::Xorshift128::Xorshift128() : Xorshift128(host::Seed::Next()) {}

void JRandom::Xorshift128::SetSeed(uint32_t x, uint32_t y, uint32_t z, uint32_t w) {
    if ((x | y | z | w) == 0) throw ArgumentException(u"four zeros never change");
    x_ = x;
    y_ = y;
    z_ = z;
    w_ = w;
}

int32_t JRandom::Xorshift128::Next() {
    uint32_t mixed = x_ ^ x_ << 11;
    mixed ^= mixed >> 8;
    x_ = y_;
    y_ = z_;
    z_ = w_;
    // `w_` still holds the old word here, which `z_` has just taken over. Seed 0 draws 88675226
    // first.
    w_ ^= w_ >> 19 ^ mixed;
    return static_cast<int32_t>(w_);
}

}  // namespace tarnwick::java::util
