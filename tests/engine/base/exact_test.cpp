/*
 * Holds the exact:: functions to three demands: closeness to the true value, the same bits on each
 * machine, and the C library's answers at the edges. Closeness is measured against long double
 * results over random arguments. The bits are folded into one hash over a fixed sequence of draws,
 * so a difference anywhere shows, though not where it arose. Infinities, NaN, signed zeros and
 * subnormal numbers are compared one by one, and in pairs for functions of two arguments.
 */
#include "engine/base/exact.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/base/hash.h"
#include "engine/base/rng.h"

using namespace engine;

namespace {

// How far a result lies from the truth, in places of its last binary digit. The nearest double is at most
// half away.
double places_off(double result, long double truth) {
    // frexp writes the truth as m * 2^exponent with m from 0.5 up to 1. A double has 53 binary
    // digits, so its last one weighs 2^(exponent - 53): for a truth of 1.0 the exponent is 1 and
    // the unit 2^-52.
    int exponent;
    std::frexp(static_cast<double>(truth), &exponent);
    return static_cast<double>(std::abs(result - truth) / std::ldexp(1.0L, exponent - 53));
}

constexpr double kInf = HUGE_VAL;

}  // namespace

TEST(Exact, GivesTheNearestDouble) {
    Rng rng(1);
    for (int i = 0; i < 20000; ++i) {
        // Each draw suits the functions it feeds: side stays within the domain of asin and acos,
        // and positive within that of log and of pow with broken exponents.
        double turn = rng.real(-20, 20), side = rng.real(-1, 1), positive = rng.real(0, 30),
               far = rng.real(-1e9, 1e9);
        auto check = [&](const char* name, double result, long double truth) {
            // Perfect rounding would stay within 0.5, so 0.002 of a place is all the slack there
            // is.
            EXPECT_LT(places_off(result, truth), 0.502)
                << name << " " << turn << " " << side << " " << positive << " " << far;
        };
        // The argument is widened before the call, which picks the long double overload; a plain
        // std::sin(turn) would give a reference no finer than the result under test.
        check("sin", exact::sin(turn), std::sin((long double)turn));
        check("sin far", exact::sin(far), std::sin((long double)far));
        check("cos", exact::cos(turn), std::cos((long double)turn));
        check("tan", exact::tan(turn), std::tan((long double)turn));
        check("atan2", exact::atan2(side, turn), std::atan2((long double)side, (long double)turn));
        check("asin", exact::asin(side), std::asin((long double)side));
        check("acos", exact::acos(side), std::acos((long double)side));
        check("exp", exact::exp(turn), std::exp((long double)turn));
        check("log", exact::log(positive), std::log((long double)positive));
        check("pow", exact::pow(positive, turn), std::pow((long double)positive, (long double)turn));
        check("hypot", exact::hypot(turn, side), std::hypot((long double)turn, (long double)side));
    }
}

// The same on every machine: this number changes with any bit of any result.
TEST(Exact, BitsAreFixedForEver) {
    Rng rng(2);
    StableHash hash;
    for (int i = 0; i < 5000; ++i) {
        double a = rng.real(-10, 10), b = rng.real(-1, 1), c = rng.real(0, 10);
        // The hash depends on the order of what is added, so moving, adding or dropping a function
        // here changes the number below, as do the seed, the ranges and the order of draws.
        for (double x : {exact::sin(a), exact::cos(a), exact::tan(a), exact::atan2(a, b), exact::asin(b),
                         exact::acos(b), exact::exp(a), exact::log(c), exact::pow(c, a), exact::hypot(a, b)})
            hash.add(x);
    }
    EXPECT_EQ(hash.value(), 5585628216796452242);
}

TEST(Exact, KnowsTheSignsNearQuarterTurns) {
    constexpr double pi = std::numbers::pi;
    // The double pi lies about 1.22e-16 below the true one, so sin(pi) is that gap and cos(pi / 2)
    // half of it. 3 * pi / 2 falls short by three halves of it, which gives the minus sign.
    // Reducing the angle with too few digits of pi would lose these values or their signs.
    EXPECT_NEAR(exact::cos(3 * pi / 2), -1.8369701987210297e-16, 1e-31);
    EXPECT_NEAR(exact::cos(pi / 2), 6.123233995736766e-17, 1e-32);
    EXPECT_NEAR(exact::sin(pi), 1.2246467991473532e-16, 1e-31);
    EXPECT_EQ(exact::atan2(0, -1), pi);
    EXPECT_EQ(exact::pow(2, 10), 1024);
    EXPECT_EQ(exact::exp(0), 1);
}

TEST(Exact, EdgesAreThoseOfTheCLibrary) {
    // 5e-324 and 1e-310 are subnormal. 1e308 is near the top of the range: hypot of two of them,
    // about 1.41e308, still fits, while their squares would overflow.
    const double edges[] = {0.0,  -0.0,  0.5,          1,     -1,     2,      -3,
                            kInf, -kInf, std::nan(""), 1e308, -1e308, 5e-324, 1e-310};
    // NaN equals nothing, itself included, so it is matched by kind. The sign is compared apart
    // because 0.0 == -0.0 holds.
    auto same = [](double a, double b) {
        return std::isnan(a) ? std::isnan(b) : a == b && std::signbit(a) == std::signbit(b);
    };
    for (double x : edges) {
        EXPECT_PRED2(same, exact::sin(x), std::sin(x)) << x;
        EXPECT_PRED2(same, exact::cos(x), std::cos(x)) << x;
        EXPECT_PRED2(same, exact::tan(x), std::tan(x)) << x;
        EXPECT_PRED2(same, exact::asin(x), std::asin(x)) << x;
        EXPECT_PRED2(same, exact::acos(x), std::acos(x)) << x;
        EXPECT_PRED2(same, exact::exp(x), std::exp(x)) << x;
        EXPECT_PRED2(same, exact::log(x), std::log(x)) << x;
        // All 14 * 14 ordered pairs, since atan2 and pow treat their two arguments differently.
        for (double y : edges) {
            EXPECT_PRED2(same, exact::atan2(x, y), std::atan2(x, y)) << x << " " << y;
            EXPECT_PRED2(same, exact::pow(x, y), std::pow(x, y)) << x << " " << y;
            EXPECT_PRED2(same, exact::hypot(x, y), std::hypot(x, y)) << x << " " << y;
        }
    }
}
