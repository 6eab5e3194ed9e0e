#pragma once
// One surface set in the making. Heights come first, in true metres; light, dirt and wear follow from them.
#include <vector>

#include "engine/data/image.h"
#include "standin/textures/noise.h"
#include "standin/textures/sheet.h"

namespace standin {

struct SurfaceMaps {
    static constexpr int kSide = 1024;

    explicit SurfaceMaps(float metres) : metres(metres) {}

    float metres;          // side length on a wall
    Sheet height{kSide};   // metres
    Sheet open{kSide, 1};  // 1 in the open, 0 in a closed corner
    Sheet roughness{kSide, 0.8f};
    Sheet metal{kSide};
    std::vector<Vec3> colors = std::vector<Vec3>(size_t(kSide) * kSide, Vec3(0.5f));  // linear

    float pixel() const { return metres / float(kSide); }  // metres
    Vec3& color(int x, int y) { return colors[size_t(y) * kSide + size_t(x)]; }
    // Sets every pixel's colour to paint(u, v, x, y).
    template <class Paint>
    void paint(Paint paint) {
        each_row(kSide, [&](int y) {
            for (int x = 0; x < kSide; ++x)
                color(x, y) = paint((float(x) + 0.5f) / kSide, (float(y) + 0.5f) / kSide, x, y);
        });
    }

    // Fills open from the heights, as a sky would see them.
    void find_open(float strength = 1);
    // How far a point stands out of what surrounds it within so many metres; below 0 in a hollow.
    Sheet relief(float reach) const;
    Image color_image(Vec3 mean) const;  // averages to mean, linear
    // relief_scale exaggerates slopes that are finer than a pixel shows.
    Image normal_image(float relief_scale = 1) const;
    Image packed_image() const;  // occlusion, roughness, metal
};

// Things that lie about: leaves, needles, blades, stones. shape(x, y) tells, for -1 to 1 along the thing's
// length and width, how high it stands there (metres over the ground below its middle; 0 or less: nothing)
// and its colour.
struct Lying {
    float height = 0;
    Vec3 color{0};
};
template <class Shape>
void lay(SurfaceMaps& m, Vec2 middle, Vec2 way, float half_length, float half_width, Shape shape) {  // pixels
    constexpr int kSide = SurfaceMaps::kSide;
    float ground = m.height.wrapped(floor_i(double(middle.x)), floor_i(double(middle.y)));
    float reach_x = std::fabs(way.x) * half_length + std::fabs(way.y) * half_width + 1;
    float reach_y = std::fabs(way.y) * half_length + std::fabs(way.x) * half_width + 1;
    for (int y = floor_i(double(middle.y - reach_y)); y <= floor_i(double(middle.y + reach_y)); ++y) {
        for (int x = floor_i(double(middle.x - reach_x)); x <= floor_i(double(middle.x + reach_x)); ++x) {
            Vec2 d = Vec2(float(x) + 0.5f, float(y) + 0.5f) - middle;
            float along = (d.x * way.x + d.y * way.y) / half_length,
                  across = (d.y * way.x - d.x * way.y) / half_width;
            if (std::fabs(along) > 1 || std::fabs(across) > 1) continue;
            Lying here = shape(along, across);
            int px = pos_mod(x, kSide), py = pos_mod(y, kSide);
            if (here.height <= 0 || ground + here.height < m.height.at(px, py)) continue;
            m.height.at(px, py) = ground + here.height;
            m.color(px, py) = here.color;
        }
    }
}

Vec3 mean_light(const Image& colors);  // linear

}  // namespace standin
