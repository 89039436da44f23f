// The seeded random generator behind every chance in the game: the same seed gives the same numbers on every
// machine. Not guarded: each object serves one thread.
#pragma once

#include <array>
#include <cstdint>

namespace tarnwick::java::util {

class JRandom {
public:
    enum class Logics { Default, Teskel2018, Xorshift128 };

    // Which generator all objects draw from.
    static inline Logics Logic = Logics::Default;
    // Every seed counts as 0 while this is set: for replays of recorded input.
    static inline bool fix_ = false;

    JRandom();                       // seeded by the host
    explicit JRandom(int64_t seed);  // only the low 32 bits count

    void SetSeed(int64_t seed) { *this = JRandom(seed); }

    int32_t NextInt();           // 0 to 2147483646; with Xorshift128 any value
    int32_t NextInt(int32_t n);  // a draw's remainder by n; for 0 the draw itself
    int64_t NextLong() { return NextInt(); }

    // Knuth's subtractive generator. The distance of its two reading places tells its variants apart.
    class Subtractive {
    public:
        explicit Subtractive(int32_t seed, int32_t distance = 21);
        int32_t Next();

    private:
        std::array<int32_t, 56> state_{};  // 1 to 55 are used
        int32_t inext_ = 0;
        int32_t inextp_;
    };

    class Random2018 : public Subtractive {
    public:
        Random2018();  // seeded by the host
        explicit Random2018(int32_t seed) : Subtractive(seed, 31) {}
    };

    class Xorshift128 {
    public:
        Xorshift128();  // seeded by the host
        explicit Xorshift128(int32_t seed) : x_(static_cast<uint32_t>(seed) & 0x7FFFFFFF) {}
        void SetSeed(uint32_t x, uint32_t y, uint32_t z, uint32_t w);  // four zeros are an error
        int32_t Next();

    private:
        uint32_t x_, y_ = 362436069, z_ = 521288629, w_ = 88675123;
    };

private:
    Subtractive random_;
    Random2018 random2018_;
    Xorshift128 randomXor_;
};

}  // namespace tarnwick::java::util
