// Olive boxes of the army: a wooden chest with a flat lid and an ammunition can.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds two props, a chest and an ammunition can, from simple solids. In both, finishes are made
// first and each added shape names one of them; file() then turns the whole into the asset's
// bytes. A Thing is given its size in metres, while the shapes are in centimetres with y upwards
// from the ground. Long sides face along z and the ends along x.
constexpr Vec3 kOlive{0.075f, 0.082f, 0.038f};

Bytes make_chest() {
    Thing it("caixa_militar", {0.95f, 0.6f, 0.55f});
    // Finishes are wrapped in order: paint, then the two texts, then age, so dirt lies over the
    // writing as well.
    Finish paint = timber({.along = {1, 0, 0}, .grey = 0.3f, .paint = kOlive, .paint_left = 0.95f}, 61);
    paint =
        written(paint, Vec3(0.4f, 0.38f, 0.28f), "LOTE 7-62", facing({0, 0, 1}, {0, 23, 27}), 6.5f, 0.35f);
    paint = written(paint, Vec3(0.4f, 0.38f, 0.28f), "320 UN", facing({0, 0, 1}, {0, 12, 27}), 4.5f, 0.4f);
    int wood = it.finish(aged(paint, {.dirt = 0.65f, .splash = 0.6f}));
    int steel =
        it.finish(aged(coated({.color = kOlive * 0.8f, .gloss = 0.4f, .rust = 0.45f, .chips = 0.8f}, 62)));
    int rope = it.finish(cloth({0.24f, 0.18f, 0.1f}, 0.3f, 63));
    // Raised before each board so that no two share a seed. A board added in between changes the
    // look of those after it.
    uint32_t seed = 70;
    it.add(block({0, 24, 0}, {91, 47, 51}), wood);
    for (float y : {11.0f, 34.0f})
        for (float z : {-26.0f, 26.0f}) it.add(board({0, y, z}, {92, 22.4f, 1.6f}, ++seed, 0.15f), wood);
    it.add(block({0, 54, 0}, {95, 10, 54.6f}, 0.8f), wood);  // lid
    it.add(block({0, 59.5f, 0}, {95, 1, 8}), wood);
    for (float x : {-30.0f, 30.0f}) it.add(block({x, 59.5f, 0}, {8, 1, 54}), wood);
    // Iron at the corners, latches in front, rope handles at the ends.
    it.copies(corners(46.2f, 26, 0),
              block({0, 3, 0}, {3.2f, 6, 3.2f}, 0.4f).add(block({0, 45, 0}, {3.2f, 7, 3.2f}, 0.4f)), steel);
    // Centred on y = 49, the underside of the lid, so each latch spans lid and chest. The rod sits
    // at the same height on the back.
    for (float x : {-26.0f, 26.0f}) {
        it.add(block({x, 49, 27.3f}, {6, 13, 0.7f}, 0.2f), steel);
        it.add(bent_pipe({{x - 2, 51, 27.6f}, {x - 2, 43, 28.6f}, {x + 2, 43, 28.6f}, {x + 2, 51, 27.6f}},
                         0.35f, 1.5f, 6),
               steel);
        it.add(rod({x - 4, 49, -27.3f}, {x + 4, 49, -27.3f}, 0.9f, 8), steel);
    }
    for (float side : {-1.0f, 1.0f}) {
        it.add(board({side * 46, 30, 0}, {2, 5, 30}, ++seed, 0.1f), wood);
        // The ends of the rope start inside the wooden bar, which hides them, and the middle hangs
        // lower and further out.
        it.add(pipe(curve({{side * 46.5f, 28, -11},
                           {side * 47.3f, 20, -7},
                           {side * 47.4f, 18.5f, 0},
                           {side * 47.3f, 20, 7},
                           {side * 46.5f, 28, 11}},
                          3),
                    1.1f, 7),
               rope);
    }
    return it.file();
}
const Asset chest(prop("caixa_militar"), make_chest);

Bytes make_can() {
    Thing it("caixa_municao", {0.28f, 0.177f, 0.155f});
    Finish paint =
        coated({.color = kOlive, .gloss = 0.5f, .rust = 0.2f, .chips = 0.75f, .below = Vec3(0.3f)}, 81);
    int olive = it.finish(aged(paint, {.dirt = 0.45f, .splash = 0.1f}));
    int dark = it.finish(coated(
        {.color = kOlive * 0.6f, .gloss = 0.5f, .rust = 0.3f, .chips = 0.9f, .below = Vec3(0.3f)}, 82));
    it.add(block({0, 7, 0}, {26.4f, 14, 14}, 0.8f), olive);
    // Laps 3 mm over the body and stands out 6 mm on every side, which gives the lid its lip.
    it.add(block({0, 15.2f, 0}, {27.6f, 3, 15.2f}, 0.8f), olive);
    for (float z : {-1.0f, 1.0f})  // pressed fields on the long sides
        it.add(extrude(rounded_rect({0, 7.2f}, {21, 9}, 1.5f, 45), 0, 0.35f, 0.3f)
                   .placed(facing({0, 0, z}, {0, 0, z * 6.95f})),
               olive);
    // Reaches from 7.5 to 15.5, across the seam between body and lid. The rod at x = -14 runs
    // along that seam at the other end.
    it.add(block({14, 11.5f, 0}, {0.8f, 8, 6}, 0.2f), dark);  // latch
    it.add(block({14.3f, 8, 0}, {0.9f, 1.4f, 7}, 0.3f), dark);
    it.add(rod({-14, 14, -6}, {-14, 14, 6}, 0.5f, 8), dark);
    it.add(block({0, 17.1f, 0}, {11, 0.7f, 2.6f}, 0.3f), dark);  // its handle lies flat
    // Clips at both ends of the handle, sunk a little into the lid, whose top is at 16.7.
    for (float x : {-5.5f, 5.5f}) it.add(block({x, 16.9f, 0}, {1.2f, 0.9f, 4}, 0.2f), dark);
    it.image = 512;
    return it.file();
}
const Asset can(prop("caixa_municao"), make_can);

}  // namespace
}  // namespace standin
