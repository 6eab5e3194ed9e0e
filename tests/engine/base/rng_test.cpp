/*
 * Fixes the outputs of the random generator and the stable hash to known numbers, and checks the
 * properties that callers build on. For the generator these are one step of state per draw,
 * inclusive whole ranges and sound normal draws. For the hash they are that kind, length and order
 * count and that low digits are evenly spread. The fixed values form a chain from one seed, so a
 * single changed draw upsets those after it.
 */
#include "engine/base/rng.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <set>
#include <vector>

#include "engine/base/hash.h"

using namespace engine;

// Worlds, caches and other machines hang on these values: a change here is a change of every map.
TEST(Rng, DrawsAreFixedForEver) {
    Rng rng(20261019);
    // Each draw starts from the state the one above left behind; a draw put in between changes all
    // that follow.
    EXPECT_EQ(rng.next(), 5956274182541815163u);
    EXPECT_EQ(rng.whole(1, 6), 2);
    EXPECT_DOUBLE_EQ(rng.real(), 0.23148965545644729);
    EXPECT_NEAR(rng.normal(), 0.235784, 1e-6);
    std::vector<int> list(8);
    std::iota(list.begin(), list.end(), 0);
    rng.shuffle(list);
    EXPECT_EQ(list, (std::vector<int>{4, 1, 3, 5, 7, 0, 6, 2}));
}

TEST(Rng, EveryKindOfDrawTakesOneStep) {
    Rng a(5), b(5);
    // A normal draw also costs one step, so how far the state moves depends on the number of these
    // draws and not on their kinds or values.
    a.u32(), a.real(), a.real(2, 3), a.whole(-4, 9), a.normal();
    for (int i = 0; i < 5; ++i) b.next();
    EXPECT_EQ(a.state(), b.state());
    EXPECT_EQ(a.draws(), 5u);
}

TEST(Rng, RangesIncludeWhatTheyPromise) {
    Rng rng(1);
    std::set<int> seen;
    double sum = 0, squares = 0;
    for (int i = 0; i < 20000; ++i) {
        // Both ends can come up, unlike real(), which may give 0 but not 1.
        seen.insert(rng.whole(-2, 3));
        double r = rng.real();
        ASSERT_TRUE(r >= 0 && r < 1);
        double n = rng.normal();
        sum += n, squares += n * n;
    }
    EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1, 2, 3}));
    // The mean of 20000 such draws strays by about 0.007, so 0.03 leaves over four deviations; the
    // mean square strays by about 0.01 and gets five.
    EXPECT_NEAR(sum / 20000, 0, 0.03);
    EXPECT_NEAR(squares / 20000, 1, 0.05);
    EXPECT_EQ(rng.whole(7, 7), 7);
    int low = rng.whole(9, 3);  // bounds in either order
    EXPECT_TRUE(low >= 3 && low <= 9);
}

TEST(Hash, ValuesAreFixedForEver) {
    EXPECT_EQ(stable_hash("clima4242"), 1972973079777107502);
    EXPECT_EQ(stable_hash(IVec3(12, 0, -7)), 4363630002496781509);
    EXPECT_EQ(stable_hash(Transform{}, Color{0.5f, 1, 2, 1}, 0.25, std::vector<Vec3>{{1, 2, 3}}),
              1203942588777881156);
}

TEST(Hash, KindsLengthsAndOrderCount) {
    // A set drops equal values, so all eleven survive only if no two collide. "a" with "b", "ab"
    // alone and an empty text with "ab" hold the same letters, and differ just in where the texts
    // end.
    std::set<int64_t> all{stable_hash("1"),
                          stable_hash(1),
                          stable_hash(1.0),
                          stable_hash(Vec2(1, 0)),
                          stable_hash(IVec2(1, 0)),
                          stable_hash(IVec2(0, 1)),
                          stable_hash("a", "b"),
                          stable_hash("ab"),
                          stable_hash("", "ab"),
                          stable_hash(std::vector<int>{1}),
                          stable_hash(std::vector<std::vector<int>>{{1}})};
    EXPECT_EQ(all.size(), 11u);
    // Zeros that compare equal must hash alike although their bits differ.
    EXPECT_EQ(stable_hash(Vec3(-0.0f, 1, 2)), stable_hash(Vec3(0, 1, 2)));
    // The width and sign of a whole number's type do not count, just its value.
    EXPECT_EQ(stable_hash(uint8_t{7}), stable_hash(int64_t{7}));
}

// Map code reads h % 10, h / 7 % 3, h / 10 % 4 and h / 40 % 4 of neighbouring places.
TEST(Hash, LowDecimalDigitsAreEvenlySpread) {
    for (auto [by, mod] : {std::pair{1, 10}, {7, 3}, {10, 4}, {40, 4}, {1, 70}}) {
        // The remainder is used as an index below, which needs hashes that are not negative, as %
        // keeps the sign.
        std::vector<double> count(static_cast<size_t>(mod));
        for (int x = -100; x < 100; ++x)
            for (int z = -100; z < 100; ++z)
                ++count[static_cast<size_t>(stable_hash(IVec3(x, 3, z)) / by % mod)];
        // 200 * 200 places give 40000 counts. For even spread chi is near mod with a deviation of
        // about sqrt(2 * mod), so the limit lies five deviations up: about 32.4 for mod 10.
        double expected = 40000.0 / mod, chi = 0;
        for (double c : count) chi += (c - expected) * (c - expected) / expected;
        EXPECT_LT(chi, mod + 5 * std::sqrt(2.0 * mod)) << by << " " << mod;
    }
}
