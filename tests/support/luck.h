#pragma once
#include <gtest/gtest.h>

#include <cstdint>

namespace game {

// Where chance begins in tests that play: GTEST_RANDOM_SEED=5 lets every match of theirs go another way.
inline uint64_t luck() { return uint64_t(GTEST_FLAG_GET(random_seed)); }

}  // namespace game
