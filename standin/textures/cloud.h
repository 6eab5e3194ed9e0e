#pragma once
// Pictures of smoke and fire: a volume between -1 and 1 (x right, y up, z to the viewer) is lit from above
// and seen from the front.
#include <functional>

#include "engine/data/image.h"
#include "standin/textures/noise.h"

namespace standin {

// Noise in space, worked out once and then only looked up: it repeats after every turn of 1 in each
// direction.
class SpaceNoise {
public:
    enum Kind { smooth, billow };  // about -1 to 1; or 0 to 1, round bumps with sharp valleys
    SpaceNoise(uint32_t seed, Kind kind, int cells = 8, int octaves = 4, float gain = 0.55f);
    float at(Vec3 p) const;

private:
    static constexpr int kSide = 128;
    std::vector<float> v_;
};

struct Puff {
    float density = 0;  // how much light a way of 1 takes, as an exponent
    float heat = 0;     // 0 dark, 1 white hot
};

struct CloudLight {
    Vec3 smoke{0.3f};  // colour of the smoke, linear
    float sun = 1.6f, sky = 0.5f;
    float shadow = 0.6f;  // share of the density that keeps light from what lies below
    float glow = 4;       // brightness of the hottest fire
};

Vec3 heat_color(float heat);  // linear; a black body from dull red to white

// Paints the square cell whose upper left pixel is (x, y): colours are not yet darkened by alpha, and reach
// into the clear parts, so that no dark rim appears when the picture is made smaller.
void paint_cloud(Image& image, int x, int y, int side, const std::function<Puff(Vec3)>& puff,
                 const CloudLight& light);

// Carries colours from where a picture is seen into its clear parts, cell by cell.
void bleed_colors(Image& image, int columns, int rows);

}  // namespace standin
