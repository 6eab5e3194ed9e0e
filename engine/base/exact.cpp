#include "engine/base/exact.h"

#include <array>
#include <bit>
#include <cfloat>
#include <cmath>
#include <limits>

// Only sums, products, quotients and square roots, which every processor rounds alike. Numbers that need more
// than the 53 bits of a double are kept as the unevaluated sum of two; the results carry some 68 good bits
// before they are rounded, which gives the nearest double but for about one argument in a hundred thousand.
namespace engine::exact {

static_assert(FLT_EVAL_METHOD == 0, "a double must not carry more bits in registers than in memory");
#ifdef __FAST_MATH__
#error "fast-math rearranges sums: every machine would build a world of its own"
#endif

namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNotANumber = std::numeric_limits<double>::quiet_NaN();

struct Pair {
    double high = 0, low = 0;
    constexpr double sum() const { return high + low; }
    constexpr Pair operator-() const { return {-high, -low}; }
};

constexpr Pair ordered_sum(double a, double b) {  // |a| >= |b|
    double s = a + b;
    return {s, b - (s - a)};
}

constexpr Pair sum(double a, double b) {
    double s = a + b, part = s - a;
    return {s, (a - (s - part)) + (b - part)};
}

// By halves of 26 bits, since not every processor has a fused product.
constexpr Pair product(double a, double b) {
    constexpr double split = 0x1p27 + 1;
    double ah = a * split, bh = b * split;
    ah -= ah - a, bh -= bh - b;
    double al = a - ah, bl = b - bh, p = a * b;
    return {p, ((ah * bh - p) + ah * bl + al * bh) + al * bl};
}

constexpr Pair operator+(Pair a, Pair b) {
    Pair s = sum(a.high, b.high);
    return ordered_sum(s.high, s.low + (a.low + b.low));
}
constexpr Pair operator-(Pair a, Pair b) { return a + -b; }
constexpr Pair operator*(Pair a, Pair b) {
    Pair p = product(a.high, b.high);
    return ordered_sum(p.high, p.low + (a.high * b.low + a.low * b.high));
}
constexpr Pair operator*(Pair a, double b) { return a * Pair{b}; }
constexpr Pair operator/(Pair a, Pair b) {
    double q = a.high / b.high;
    Pair rest = a - b * q;
    return ordered_sum(q, rest.high / b.high);
}

constexpr Pair kHalfTurn{0x1.921fb54442d18p+1, 0x1.1a62633145c07p-53};
constexpr Pair kQuarterTurn{0x1.921fb54442d18p+0, 0x1.1a62633145c07p-54};

constexpr double nearest_whole(double x) { return (x + 0x1.8p52) - 0x1.8p52; }  // |x| < 2^51, ties to even

double scaled(double x, int exponent) {  // x * 2^exponent, also where the factor alone is no double
    for (; exponent > 1000; exponent -= 1000) x *= 0x1p1000;
    for (; exponent < -1000; exponent += 1000) x *= 0x1p-1000;
    return x * std::bit_cast<double>(static_cast<uint64_t>(exponent + 1023) << 52);
}

// --- sine and its kin --------------------------------------------------------------------------------------
struct SineCosine {
    Pair sine, cosine;
};

// At i / 64, as far as an eighth of a turn.
constexpr auto kSines = [] {
    std::array<SineCosine, 52> table;
    for (size_t i = 0; i < table.size(); ++i) {
        double x = static_cast<double>(i) / 64;
        Pair term{1};
        table[i] = {{0}, {1}};
        for (int n = 1; n < 24; ++n) {
            term = term * x / Pair{static_cast<double>(n)};
            Pair& to = n % 2 ? table[i].sine : table[i].cosine;
            to = to + (n % 4 < 2 ? term : -term);
        }
    }
    return table;
}();

// a * cos(t) + b * sin(t) for |t| < 1/100.
Pair turned(Pair a, Pair b, Pair t) {
    double x = t.high, xx = x * x;
    double cosine_less_1 = xx * (-0.5 + xx * (1.0 / 24 - xx * (1.0 / 720)));
    double sine_less_x = x * xx * (-1.0 / 6 + xx * (1.0 / 120 - xx * (1.0 / 5040)));
    Pair p = product(b.high, x);
    double rest = a.high * cosine_less_1 + b.high * sine_less_x + (b.high - a.high * x) * t.low + b.low * x +
                  a.low + p.low;
    Pair s = sum(a.high, p.high);
    return ordered_sum(s.high, s.low + rest);
}

struct Reduced {
    Pair rest;  // at most an eighth of a turn either way
    int quarters;
};

// For arguments in the millions and beyond the quarter turns are counted in whole numbers: x times the bits
// of 2 / pi that matter for it.
Reduced reduced_large(double x) {
    static constexpr uint32_t kTwoByPi[] = {
        0xa2f9836e, 0x4e441529, 0xfc2757d1, 0xf534ddc0, 0xdb629599, 0x3c439041, 0xfe5163ab, 0xdebbc561,
        0xb7246e3a, 0x424dd2e0, 0x06492eea, 0x09d1921c, 0xfe1deb1c, 0xb129a73e, 0xe88235f5, 0x2ebb4484,
        0xe99c7026, 0xb45f7e41, 0x3991d639, 0x835339f4, 0x9c845f8b, 0xbdf9283b, 0x1ff897ff, 0xde05980f,
        0xef2f118b, 0x5a0a6d1f, 0x6d367ecf, 0x27cb09b7, 0x4f463f66, 0x9e5fea2d, 0x7527bac7, 0xebe5f17b,
        0x3d0739f7, 0x8a5292ea, 0x6bfb5fb1, 0x1f8d5d08, 0x56033046, 0xfc7b6bab, 0xf0cfbc20, 0x9af4361d};
    constexpr int kWords = 7;
    uint64_t bits = std::bit_cast<uint64_t>(x);
    int exponent = static_cast<int>(bits >> 52) - 1075;
    uint64_t whole = (bits & 0xfffffffffffffull) | 0x10000000000000ull;  // x = whole * 2^exponent
    int first = exponent > 2 ? (exponent - 2) / 32 : 0;                  // earlier words give whole turns

    std::array<uint32_t, kWords + 3> words{};  // of the product, the lowest first; the last stays 0
    for (int part = 0; part < 2; ++part) {
        uint64_t factor = part ? whole >> 32 : whole & 0xffffffff, carry = 0;
        for (int i = 0; i < kWords; ++i) {
            uint64_t sum =
                factor * kTwoByPi[first + kWords - 1 - i] + words[static_cast<size_t>(i + part)] + carry;
            words[static_cast<size_t>(i + part)] = static_cast<uint32_t>(sum);
            carry = sum >> 32;
        }
        words[static_cast<size_t>(kWords + part)] = static_cast<uint32_t>(carry);
    }
    int point = 32 * (first + kWords) - exponent;  // so many bits stand behind the binary point
    auto bits_at = [&](int at) {
        uint64_t high = words[static_cast<size_t>(at / 32 + 1)], low = words[static_cast<size_t>(at / 32)];
        return static_cast<uint32_t>((high << 32 | low) >> at % 32);
    };
    uint32_t quarters = bits_at(point) & 3;
    bool beyond_half = bits_at(point - 32) >> 31;
    Pair fraction;
    for (int i = 1; i <= 5; ++i) {
        uint32_t part = beyond_half ? ~bits_at(point - 32 * i) : bits_at(point - 32 * i);
        fraction = fraction + Pair{scaled(part, -32 * i)};
    }
    fraction = fraction * kQuarterTurn;
    return {beyond_half ? -fraction : fraction, static_cast<int>(quarters + beyond_half)};
}

Reduced reduced(double x) {  // x >= 0
    if (x < 0.7853981633974483) return {{x}, 0};
    if (x > 0x1p20) return reduced_large(x);
    // A quarter turn in parts so short that their products with the count are exact.
    double count = nearest_whole(x * 0x1.45f306dc9c883p-1);
    Pair rest = sum(x - count * 0x1.921fb54400000p+0, -count * 0x1.0b4611a600000p-34);
    rest = rest + Pair{-count * 0x1.3198a2e000000p-69};
    rest = rest + Pair{-count * 0x1.b839a252049c1p-104};
    return {rest, static_cast<int>(count)};
}

// The sine of the angle that lies so many quarter turns further.
Pair sine_of(Reduced angle, int quarters_more) {
    int quarters = angle.quarters + quarters_more;
    bool back = angle.rest.high < 0;
    Pair t = back ? -angle.rest : angle.rest;
    double place = nearest_whole(t.high * 64);
    const SineCosine& at = kSines[static_cast<size_t>(place)];
    t = ordered_sum(t.high - place / 64, t.low);
    Pair result;
    if (quarters & 1) {
        result = turned(at.cosine, -at.sine, t);
    } else {
        result = turned(at.sine, at.cosine, t);
        if (back) result = -result;
    }
    return quarters & 2 ? -result : result;
}

// --- arc functions -----------------------------------------------------------------------------------------
// At i / 64, up to 1.
constexpr auto kArcTangents = [] {
    std::array<Pair, 65> table;
    for (size_t i = 1; i < table.size(); ++i) {
        // From one entry to the next: the angle between them has the tangent 64 / (64 * 64 + i * (i - 1)).
        Pair t = Pair{64} / Pair{static_cast<double>(4096 + i * (i - 1))}, power = t, step;
        for (int n = 1; n < 20; n += 2) {
            step = step + (n % 4 == 1 ? power : -power) / Pair{static_cast<double>(n)};
            power = power * t * t;
        }
        table[i] = table[i - 1] + step;
    }
    return table;
}();

// The angle of (x, y) for 0 <= y <= x, neither of them tiny or huge.
Pair angle_below_diagonal(Pair y, Pair x) {
    double quotient = y.high / x.high;
    if (quotient < 0x1p-60) return {quotient};
    double place = nearest_whole(quotient * 64), tangent = place / 64;
    Pair t = (y - x * tangent) / (x + y * tangent);
    double s = t.high, ss = s * s;
    double rest = s * ss * (-1.0 / 3 + ss * (1.0 / 5 - ss * (1.0 / 7 - ss * (1.0 / 9))));
    return kArcTangents[static_cast<size_t>(place)] + ordered_sum(t.high, t.low + rest);
}

Pair angle(Pair y, Pair x) {  // of (x, y), with y >= 0
    bool left = x.high < 0;
    if (left) x = -x;
    Pair a = y.high > x.high ? kQuarterTurn - angle_below_diagonal(x, y) : angle_below_diagonal(y, x);
    return left ? kHalfTurn - a : a;
}

Pair root(Pair x) {
    double r = std::sqrt(x.high);
    if (r == 0) return {0};
    return ordered_sum(r, (x - product(r, r)).high / (2 * r));
}

Pair other_side(double x) {  // sqrt(1 - x * x)
    return root(Pair{1} - product(x, x));
}

// --- logarithm and power -----------------------------------------------------------------------------------
// The first part is short: its multiples are exact.
constexpr Pair kLog2{0x1.62e42fefa3800p-1, 0x1.ef35793c76730p-45};

struct Reciprocal {
    double factor = 1;  // of few bits, about 128 / i
    Pair log;           // of 1 / factor
};

// For i / 128 from 0.7 to 1.42.
constexpr size_t kFirstReciprocal = 90;
constexpr auto kReciprocals = [] {
    std::array<Reciprocal, 93> table;
    for (size_t i = 0; i < table.size(); ++i) {
        double factor = nearest_whole(1024.0 * 128 / static_cast<double>(i + kFirstReciprocal)) / 1024;
        Pair z = Pair{1 - factor} / Pair{1 + factor}, power = z, log;
        for (int n = 1; n < 60; n += 2) {
            log = log + power * 2 / Pair{static_cast<double>(n)};
            power = power * z * z;
        }
        table[i] = {factor, log};
    }
    return table;
}();

Pair log_pair(double x) {  // x finite and above 0
    int exponent = 0;
    if (x < 0x1p-1022) x *= 0x1p54, exponent = -54;
    uint64_t bits = std::bit_cast<uint64_t>(x);
    exponent += static_cast<int>(bits >> 52) - 1023;
    double m = std::bit_cast<double>((bits & 0xfffffffffffffull) | 0x3ff0000000000000ull);
    if (m > 1.4142135623730951) m /= 2, ++exponent;
    const Reciprocal& near = kReciprocals[static_cast<size_t>(nearest_whole(m * 128)) - kFirstReciprocal];
    Pair r = product(m, near.factor);
    r = ordered_sum(r.high - 1, r.low);
    double s = r.high;
    double rest =
        -1.0 / 4 +
        s * (1.0 / 5 - s * (1.0 / 6 - s * (1.0 / 7 - s * (1.0 / 8 - s * (1.0 / 9 - s * (1.0 / 10))))));
    Pair rr = r * r;
    Pair log = r - rr * 0.5 +
               (rr * r * Pair{0x1.5555555555555p-2, 0x1.5555555555555p-56} + Pair{s * s * s * s * rest});
    Pair whole = sum(exponent * kLog2.high, near.log.high);
    return ordered_sum(whole.high, whole.low + (exponent * kLog2.low + near.log.low)) + log;
}

// 2^(i / 64)
constexpr auto kPowers = [] {
    std::array<Pair, 64> table;
    for (size_t i = 0; i < table.size(); ++i) {
        Pair x = kLog2 * (static_cast<double>(i) / 64), term{1};
        for (int n = 1; n < 28; ++n) {
            table[i] = table[i] + term;
            term = term * x / Pair{static_cast<double>(n)};
        }
    }
    return table;
}();

double exp_pair(Pair x) {
    if (x.high > 710) return kInfinity;
    if (x.high < -746) return 0;
    double count = nearest_whole(x.high * 0x1.71547652b82fep+6);  // of steps of log(2) / 64
    Pair r = sum(x.high - count * 0x1.62e42fefa0000p-7, -count * 0x1.cf79abc9e3b39p-46);
    r = ordered_sum(r.high, r.low + x.low);
    double s = r.high;
    double rest =
        s * s * (0.5 + s * (1.0 / 6 + s * (1.0 / 24 + s * (1.0 / 120 + s * (1.0 / 720 + s * (1.0 / 5040))))));
    int steps = static_cast<int>(count);
    const Pair& power = kPowers[static_cast<size_t>(steps & 63)];
    Pair p = product(power.high, s), whole = ordered_sum(power.high, p.high);
    return scaled(whole.high + (whole.low + (power.low * (1 + s) + power.high * (rest + r.low) + p.low)),
                  steps >> 6);
}

}  // namespace

double sin(double x) {
    if (!std::isfinite(x)) return kNotANumber;
    if (std::abs(x) < 0x1p-27) return x;
    double s = sine_of(reduced(std::abs(x)), 0).sum();
    return x < 0 ? -s : s;
}

double cos(double x) {
    if (!std::isfinite(x)) return kNotANumber;
    if (std::abs(x) < 0x1p-27) return 1;
    return sine_of(reduced(std::abs(x)), 1).sum();
}

double tan(double x) {
    if (!std::isfinite(x)) return kNotANumber;
    if (std::abs(x) < 0x1p-27) return x;
    Reduced angle = reduced(std::abs(x));
    double t = (sine_of(angle, 0) / sine_of(angle, 1)).sum();
    return x < 0 ? -t : t;
}

double atan2(double y, double x) {
    if (std::isnan(x) || std::isnan(y)) return kNotANumber;
    double a = std::abs(y), b = std::abs(x);
    if (std::isinf(a) && std::isinf(b)) a = b = 1;
    double larger = std::max(a, b), result;
    if (larger == 0 || std::isinf(larger) || a < b * 0x1p-60) {  // on an axis
        double beside = a <= b && b > 0 ? a / b : 0;
        result = a > b ? kQuarterTurn.high : std::signbit(x) ? kHalfTurn.high : beside;
    } else {
        int exponent = 1023 - static_cast<int>(std::bit_cast<uint64_t>(larger) >> 52);
        result = angle({scaled(a, exponent)}, {scaled(std::signbit(x) ? -b : b, exponent)}).sum();
    }
    return std::signbit(y) ? -result : result;
}

double asin(double x) {
    if (!(std::abs(x) <= 1)) return kNotANumber;
    if (std::abs(x) < 0x1p-27) return x;
    double a = angle({std::abs(x)}, other_side(x)).sum();
    return x < 0 ? -a : a;
}

double acos(double x) { return std::abs(x) <= 1 ? angle(other_side(x), {x}).sum() : kNotANumber; }

double exp(double x) { return std::isnan(x) ? x : exp_pair({x}); }

double log(double x) {
    if (std::isnan(x) || x < 0) return kNotANumber;
    if (x == 0) return -kInfinity;
    return std::isinf(x) ? x : log_pair(x).sum();
}

double pow(double base, double exponent) {
    if (exponent == 0 || base == 1) return 1;
    if (std::isnan(base) || std::isnan(exponent)) return kNotANumber;
    double size = std::abs(base);
    bool whole = std::floor(exponent) == exponent, odd = whole && std::floor(exponent / 2) * 2 != exponent;
    bool negative = std::signbit(base) && odd;
    if (size == 0 || std::isinf(size)) {
        double grown = (size == 0) == (exponent < 0) ? kInfinity : 0;
        return negative ? -grown : grown;
    }
    if (size == 1) return !whole ? kNotANumber : negative ? -1 : 1;
    if (std::isinf(exponent)) return (size > 1) == (exponent > 0) ? kInfinity : 0;
    if (base < 0 && !whole) return kNotANumber;
    Pair log = log_pair(size);
    double about = log.high * exponent;
    double result = std::abs(about) > 800 ? exp_pair({about}) : exp_pair(log * exponent);
    return negative ? -result : result;
}

double hypot(double x, double y) {
    double a = std::max(std::abs(x), std::abs(y)), b = std::min(std::abs(x), std::abs(y));
    if (std::isinf(x) || std::isinf(y)) return kInfinity;
    if (std::isnan(x) || std::isnan(y)) return kNotANumber;
    if (b <= a * 0x1p-60) return a;
    int exponent = 1023 - static_cast<int>(std::bit_cast<uint64_t>(a) >> 52);
    double c = scaled(a, exponent), d = scaled(b, exponent);
    return scaled(root(product(c, c) + product(d, d)).sum(), -exponent);
}

}  // namespace engine::exact
