#pragma once
// SplitMix64: 64 bits of state, one step for each random number, whatever its kind. World code takes one random
// number a statement, since compilers evaluate the arguments of a call in different orders.
#include <cstddef>
#include <cstdint>
#include <utility>

namespace engine {

class Rng {
public:
    explicit Rng(uint64_t seed = 0) : state_(seed) {}

    uint64_t state() const { return state_; }
    void set_state(uint64_t state) { state_ = state; }
    // Numbers taken since it was made: shows where two builds of a world begin to differ.
    uint64_t draws() const { return draws_; }

    uint64_t next() {
        ++draws_;
        uint64_t z = (state_ += 0x9e3779b97f4a7c15ull);
        z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9ull;
        z = (z ^ (z >> 27)) * 0x94d049bb133111ebull;
        return z ^ (z >> 31);
    }
    uint32_t u32() { return static_cast<uint32_t>(next() >> 32); }
    double real() { return static_cast<double>(next() >> 11) * 0x1p-53; }  // [0, 1)
    double real(double a, double b) { return a + (b - a) * real(); }       // [a, b)
    int whole(int a, int b) {                                              // both ends included
        if (b < a) std::swap(a, b);
        uint64_t span = static_cast<uint64_t>(static_cast<int64_t>(b) - a) + 1;
        return static_cast<int>(a + static_cast<int64_t>(next() % span));
    }
    double normal();  // mean 0, deviation 1; takes one step

    template <class List>
    void shuffle(List& list) {
        for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) {
            int j = whole(0, i);
            std::swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(j)]);
        }
    }

private:
    uint64_t state_;
    uint64_t draws_ = 0;
};

}  // namespace engine
