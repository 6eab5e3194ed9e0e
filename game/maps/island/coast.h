#pragma once
// The two pictures that say where the island ends and what it is like. World code never reads files: the playing map
// reads them (played/island_map.cpp) and hands over the pixels exactly as they stand, since every machine must build
// on the same.
#include <cstdint>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

struct IslandImages {
    // [m] side of the square that both images show; its middle is the map's middle.
    static constexpr double MASK_WORLD = 1950;

    int coast_side = 0, feature_side = 0;  // [pixels]; 0: there is no picture
    std::vector<uint8_t> coast;     // red and green: 64ths of a metre to the coast, blue: marsh, alpha: sand
    std::vector<uint8_t> features;  // red: cliffs in 0.1 m, green: rock, blue: forest, alpha: bare earth

    enum Mask { distance, marsh, sand };
    double _mask_at(Vec3 p, Mask which) const;   // [m], or 0 to 1
    double _feat_at(Vec3 p, int channel) const;  // 0 to 255

private:
    double coast_pixel(int i, int j, Mask which) const;
};

}  // namespace game
