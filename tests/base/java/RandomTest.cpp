// The generators must always give the same numbers, because saved games repeat them.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/java/util/JRandom.h"

namespace tarnwick::java::util {
namespace {

using testing::ElementsAre;

// Logic is static, so it is set back for the next caller. The generator was built before Logic
// changes, which shows that the choice is made at each draw and not at seeding. The braces matter:
// they fix the order of the three draws from left to right.
std::vector<int32_t> Draws(JRandom random, JRandom::Logics logic = JRandom::Logics::Default) {
    JRandom::Logic = logic;
    const std::vector<int32_t> draws = {random.NextInt(), random.NextInt(), random.NextInt()};
    JRandom::Logic = JRandom::Logics::Default;
    return draws;
}

TEST(JRandomTest, KnownSequences) {
    EXPECT_THAT(Draws(JRandom(0)), ElementsAre(1559595546, 1755192844, 1649316166));
    EXPECT_THAT(Draws(JRandom(1)), ElementsAre(534011718, 237820880, 1002897798));
    EXPECT_THAT(Draws(JRandom(12345)), ElementsAre(143337951, 150666398, 1663795458));
    EXPECT_THAT(Draws(JRandom(1000000000)), ElementsAre(1965755388, 874852998, 527432995));
    EXPECT_THAT(Draws(JRandom(INT32_MAX)), ElementsAre(1559595546, 1755192844, 1649316172));
    // INT32_MIN has no positive counterpart and counts as INT32_MAX; other negative seeds lose
    // their sign. Of a longer seed the low 32 bits count, so 2^32 + 7 is 7.
    EXPECT_EQ(Draws(JRandom(INT32_MIN)), Draws(JRandom(INT32_MAX)));
    EXPECT_EQ(Draws(JRandom(-5)), Draws(JRandom(5)));
    EXPECT_EQ(Draws(JRandom(4294967296 + 7)), Draws(JRandom(7)));

    const auto teskel = JRandom::Logics::Teskel2018;
    EXPECT_THAT(Draws(JRandom(0), teskel), ElementsAre(1976681210, 551155468, 2145952487));
    EXPECT_THAT(Draws(JRandom(1), teskel), ElementsAre(787814235, 446536433, 2047446447));

    const auto xorshift = JRandom::Logics::Xorshift128;
    // This logic uses all 32 bits, so draws can be negative.
    EXPECT_THAT(Draws(JRandom(0), xorshift), ElementsAre(88675226, -1027908693, 1291460570));
    EXPECT_THAT(Draws(JRandom(1), xorshift), ElementsAre(88677267, -1027910750, 1291458515));
}

TEST(JRandomTest, SeedsAndLimits) {
    JRandom random(3);
    const int32_t first = random.NextInt();
    random.SetSeed(3);
    // A limit of 0 means no limit.
    EXPECT_EQ(random.NextInt(0), first);
    for (int i = 0; i < 100; i++) {
        // The sign of a limit is dropped: both 10 and -10 give 0 to 9.
        const int32_t draw = random.NextInt(i % 2 ? 10 : -10);
        EXPECT_TRUE(draw >= 0 && draw <= 9);
    }

    // While this is set, seeds are ignored and each generator starts as with seed 0.
    JRandom::fix_ = true;
    EXPECT_EQ(Draws(JRandom()), Draws(JRandom(99)));
    EXPECT_EQ(Draws(JRandom(99))[0], 1559595546);
    JRandom::fix_ = false;

    // From four zeros xorshift would yield zeros for ever.
    EXPECT_THROW(JRandom::Xorshift128().SetSeed(0, 0, 0, 0), ArgumentException);
}

}  // namespace
}  // namespace tarnwick::java::util
