#pragma once
// The island of battle royale as it is drawn: where land is, and what it is like there. Its two pictures are made
// from this. Metres from the middle, x to the east, z to the south.
#include <array>
#include <vector>

#include "engine/base/noise.h"
#include "standin/kit/assets.h"

namespace standin {

inline constexpr double kWorld = 1950;  // [m] a side of both pictures

class Shore {
public:
    static constexpr int kSide = 1024;  // pixels
    static const Shore& get();          // drawn when first asked for

    static double metres(int pixel) { return ((pixel + 0.5) / kSide - 0.5) * kWorld; }
    double coast(int x, int y) const { return coast_[at(x, y)]; }  // [m] to it, negative on land
    double marsh(double x, double z, double coast) const;          // 0 to 1, as all that follows
    double sand(double x, double z, double coast) const;
    double cliff(double x, double z, double coast) const;  // [m]
    double rock(double x, double z, double coast) const;
    double forest(double x, double z, double coast) const;
    double dirt(double x, double z, double coast) const;

private:
    Shore();
    static size_t at(int x, int y) { return size_t(y) * kSide + size_t(x); }
    double land(double x, double z) const;   // below 0 on land; not yet a distance
    double built(double x, double z) const;  // [m] to the nearest place, negative in it
    void measure(const std::vector<float>& land);

    struct Point {
        double x, z;
    };
    std::vector<Point> outline_;
    std::vector<float> coast_;
};

}  // namespace standin
