#pragma once
// What soldiers wear, as it is seen from near: folds, weave, leather, seams with their stitches. Lengths in
// metres.
#include <vector>

#include "standin/kit/dress.h"

namespace standin {

// The angle of a direction, in turns from 0 to 1.
float turns(float x, float y);

// Folds of a sleeve or a trouser leg: soft ridges on its unrolled surface.
class Folds {
public:
    struct Fold {
        Vec2 from, to;  // turns round the limb, metres along it
        float width, height;
    };
    Folds(std::vector<Fold> folds, float girth) : folds_(std::move(folds)), girth_(girth) {}
    // A heap of them between two places along the limb. Slant 0 goes round the limb, 1 along it.
    static std::vector<Fold> strewn(int count, float from, float to, float slant, float width, float height,
                                    uint32_t seed);
    // sharp: with the crease between its ridges, for images; without it for coarse polygons.
    float operator()(float turn, float along, bool sharp = true) const;

private:
    std::vector<Fold> folds_;
    float girth_;  // metres round the limb
};

// --- patterns: heights between 0 and 1, drawn at u and v in metres
float twill(float u, float v, float pitch = 0.0011f);
float knit(float u, float v, float pitch = 0.0016f);
float leather(Vec3 p, uint32_t seed = 0);  // pores and fine creases

// A seam along the line `off` = 0: a groove, with a row of stitches `beside` it.
struct Seam {
    float height = 0;  // metres
    float thread = 0;  // 1 on a thread
    void add(float off, float along, float beside = 0.0022f, float pitch = 0.0032f, float depth = 0.0006f);
};

// --- colours: linear. Greys take the team's colour in the game, saturated and nearly black ones keep their
// own.
namespace tone {
inline constexpr Vec3 cloth{0.062f, 0.062f, 0.060f};
inline constexpr Vec3 webbing{0.024f, 0.024f, 0.0235f};
inline constexpr Vec3 dark_cloth{0.014f, 0.014f, 0.0145f};
inline constexpr Vec3 black_leather{0.0105f, 0.0100f, 0.0095f};
inline constexpr Vec3 brown_leather{0.120f, 0.060f, 0.028f};
inline constexpr Vec3 dark_leather{0.0185f, 0.0140f, 0.0105f};
inline constexpr Vec3 rubber{0.0085f, 0.0085f, 0.0090f};
inline constexpr Vec3 skin{0.285f, 0.142f, 0.084f};
}  // namespace tone

// weave: the distance of its threads in metres; finer ones than three texels only
// flicker, and 0 leaves them out.
Paint cloth_paint(const Spot& spot, float u, float v, Vec3 color, uint32_t seed = 1, float weave = 0.0011f);
Paint leather_paint(const Spot& spot, Vec3 color, float wear, uint32_t seed = 2);
Paint steel_paint(const Spot& spot, uint32_t seed = 41);  // blued armour, rubbed bright at its edges
Paint skin_paint(const Spot& spot, Vec3 color = tone::skin, uint32_t seed = 4);
Paint rubber_paint(const Spot& spot, Vec3 color, uint32_t seed = 3);

}  // namespace standin
