// What paint on guns looks like from close by: pores and fine scratches round a middle grey.
#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "engine/data/image.h"
#include "standin/kit/assets.h"
#include "standin/textures/noise.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

// Draws the scratches first, then sums the layers per pixel. Pores are subtracted and scratches
// added, so the grey sinks in a pore and brightens along a scratch.
Bytes worn_paint() {
    constexpr int kSide = 512;
    const TileNoise cloud{3351, 7, 7, 5, 0.6f}, pores{3352, 90, 90, 3, 0.6f};
    const Grain grain{3353, kSide, 0.35f};
    Sheet scratches(kSide);
    Rng rng(3354);
    for (int i = 0; i < 420; ++i) {
        // x, turn, length, y and depth are drawn in this order; another order would give other
        // scratches.
        const float x = float(rng.real(0, kSide));
        // One scratch in five, 84 of 420, is turned by a further 1.5 radians, about 86 degrees,
        // and so crosses the rest, which lie within half a radian of the x axis.
        const double turn = rng.real(-0.5, 0.5) + (i % 5 ? 0 : 1.5), length = rng.real(12, 130);
        const Vec2 at{x, float(rng.real(0, kSide))};
        const Vec2 way{float(exact::cos(turn)), float(exact::sin(turn))};
        const float deep = float(rng.real(0.2, 1));
        draw_max(scratches, {at, at + way * float(length), 0.4f, 0.9f, deep, deep * 0.2f});
    }
    Image image(kSide, kSide);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            const float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            const float grey = 0.5f + 0.07f * cloud.at(u, v) + 0.035f * grain.at(x, y) -
                               0.16f * ramp(0.3f, 0.6f, pores.at(u, v)) + 0.3f * scratches.at(x, y);
            image.set(x, y, {grey, grey, grey, 1});
        }
    return write_png(image);
}
const Asset picture("assets/guns/skin_detalhe.png", worn_paint);

}  // namespace
}  // namespace standin
