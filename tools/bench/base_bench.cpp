// What world code pays for being the same everywhere.
#include <benchmark/benchmark.h>

#include <array>
#include <cmath>

#include "engine/base/exact.h"
#include "engine/base/noise.h"
#include "engine/base/rng.h"

using namespace engine;

namespace {

void rng_draw(benchmark::State& state) {
    Rng rng(1);
    for (auto _ : state) benchmark::DoNotOptimize(rng.real());
}
BENCHMARK(rng_draw);

// The seed is fixed, so the std and the exact variant of a function are timed with the same 1024
// numbers.
std::array<double, 1024> angles() {
    std::array<double, 1024> list;
    Rng rng(2);
    for (double& x : list) x = rng.real(-10, 10);
    return list;
}

// The function is a template argument, known when compiling, so no pointer has to be followed in
// the loop. `& 1023` wraps the index round the 1024 numbers.
template <double (*function)(double)>
void one_number(benchmark::State& state) {
    auto list = angles();
    size_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(function(list[i++ & 1023]));
}
BENCHMARK(one_number<std::sin>)->Name("sin/std");
BENCHMARK(one_number<exact::sin>)->Name("sin/exact");
BENCHMARK(one_number<std::exp>)->Name("exp/std");
BENCHMARK(one_number<exact::exp>)->Name("exp/exact");

// The first number is made positive, because pow of a negative base with a fractional exponent is
// NaN. The second is taken seven places further each round, which pairs the numbers anew: round 1
// takes entries 1 and 7, round 2 entries 2 and 14.
template <double (*function)(double, double)>
void two_numbers(benchmark::State& state) {
    auto list = angles();
    size_t i = 0;
    for (auto _ : state)
        ++i, benchmark::DoNotOptimize(function(std::abs(list[i & 1023]), list[i * 7 & 1023]));
}
BENCHMARK(two_numbers<std::atan2>)->Name("atan2/std");
BENCHMARK(two_numbers<exact::atan2>)->Name("atan2/exact");
BENCHMARK(two_numbers<std::pow>)->Name("pow/std");
BENCHMARK(two_numbers<exact::pow>)->Name("pow/exact");

void terrain_noise(benchmark::State& state) {
    SimplexNoise noise{7, 0.013, 3, 0.42};
    double x = 0;
    for (auto _ : state) benchmark::DoNotOptimize(noise.at(x += 3.5, 100));
}
BENCHMARK(terrain_noise);

}  // namespace
