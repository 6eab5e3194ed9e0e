#pragma once
// Noise for terrain and images, the same on every machine.
#include <cstdint>

namespace engine {

struct SimplexNoise {  // fractal, about -1 to 1
    int seed = 0;
    double frequency = 0.01;
    int octaves = 1;
    double gain = 0.5;
    double lacunarity = 2.0;
    double at(double x, double y) const;
    double at(double x, double y, double z) const;
};

struct CellularNoise {  // distance to the nearest point of a jittered grid, 0 to about 1
    int seed = 0;
    double frequency = 0.05;
    double at(double x, double y) const;
    double at_seamless(double x, double y, int period_cells) const;  // repeats after so many cells
};

}  // namespace engine
