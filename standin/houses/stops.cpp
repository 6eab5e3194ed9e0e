// Where people wait for buses: a plain shelter, a station.
#include "standin/houses/kit/furnishings.h"

namespace standin {
namespace {

// The shelter has no floor slab, so its heights count from the ground at 0. The back is at -z and
// the front at +z.
Bytes make_stop() {
    Thing it("ponto_onibus", {3.6f, 2.55f, 1.6f});
    Rooms r(it);
    const MaterialPtr steel = r.look("pintura", {0.2f, 0.33f, 0.3f}),
                      roof = r.look("metal", {0.5f, 0.52f, 0.5f}),
                      wood = r.look("madeira", {0.5f, 0.36f, 0.22f}),
                      sign = r.look("liso", {0.1f, 0.2f, 0.42f}),
                      white = r.look("liso", {0.85f, 0.85f, 0.82f});
    for (float x : {-165.0f, 0.0f, 165.0f}) {
        r.block({x, 120, -62}, {8, 240, 8}, steel);
        // The bearer climbs 10 from back to front, nearly the slope of the roof sheet that lies on
        // it; change both together.
        r.beam({x, 236, -74}, {x, 246, 76}, {7, 9}, steel);
        r.beam({x, 170, -60}, {x, 238, 10}, {5, 5}, steel);
    }
    // The whole roof is one beam, 360 wide and 6 thick, running from back to front. Its rear end
    // is 10 lower.
    r.beam({0, 241, -80}, {0, 251, 80}, {360, 6}, roof);
    for (float y : {70.0f, 110.0f, 150.0f, 190.0f}) r.block({0, y, -66}, {330, 26, 2.5f}, roof);
    // Slats 11 deep at steps of 13 leave gaps of 2. Their undersides are at 44, the height of the
    // supports.
    for (int i = 0; i < 3; ++i) r.block({-30, 46, -46 + 13.0f * float(i)}, {240, 4, 11}, wood);
    for (float x : {-130.0f, -30.0f, 70.0f}) r.block({x, 22, -38}, {6, 44, 34}, steel);
    r.block({-30, 72, -56}, {240, 16, 4}, wood);
    r.block({166, 205, 58}, {5, 36, 40}, sign), r.block({168.8f, 205, 58}, {1, 20, 26}, white);
    r.finish();
    return it.file();
}
const Asset stop(prop("ponto_onibus"), make_stop);

Bytes make_concrete_stop() {
    Thing it("parada_russa", {4.8f, 3.06f, 2.6f});
    Rooms r(it);
    const MaterialPtr concrete = r.look("concreto", {0.62f, 0.6f, 0.54f}),
                      blue = r.look("liso", {0.14f, 0.36f, 0.5f}), red = r.look("liso", {0.68f, 0.17f, 0.1f}),
                      yellow = r.look("liso", {0.85f, 0.62f, 0.16f}),
                      white = r.look("liso", {0.86f, 0.85f, 0.8f}),
                      wood = r.look("madeira", {0.45f, 0.34f, 0.24f});
    r.box({-240, 0, -130}, {240, 12, 130}, concrete);
    r.box({-225, 12, -118}, {225, 262, -98}, concrete);
    // A picture of coloured tiles: the sun over the sea.
    const float z = -97.4f;
    // The wall's face is at -98. The layers of the picture lie in front of it at small steps,
    // since surfaces in one plane would flicker through each other: white, then the sea, the waves
    // and the sun.
    r.quad({-215, 60, z}, {430, 0, 0}, {0, 190, 0}, {0, 0, 1}, white);
    r.quad({-215, 60, z + 0.6f}, {430, 0, 0}, {0, 62, 0}, {0, 0, 1}, blue);
    // The waves are triangles standing on the sea's upper edge, 60 + 62 = 122. Their step equals
    // their base of 72, so they join without gaps.
    for (int i = 0; i < 6; ++i)
        r.polygon({{-215 + 72.0f * float(i), 122, z + 0.7f},
                   {-179 + 72.0f * float(i), 138, z + 0.7f},
                   {-143 + 72.0f * float(i), 122, z + 0.7f}},
                  {0, 0, 1}, blue);
    const Vec3 sun(60, 185, z + 0.9f);
    std::vector<Vec3> disc;
    for (Vec2 p : circle({}, 36, 14)) disc.push_back(sun + Vec3(p, 0));
    r.polygon(disc, {0, 0, 1}, red);
    for (int i = 0; i < 10; ++i) {
        // A ray is drawn above the origin, turned there and then moved to the sun's centre. Ten
        // turns of 36 degrees close the circle. Rays start at 42, outside the disc's radius of 36,
        // so they can share its plane.
        const Transform turn{about_axis({0, 0, 1}, radians(36.0f * float(i))), sun};
        r.polygon({turn({-6, 42, 0}), turn({6, 42, 0}), turn({0, 60, 0})}, {0, 0, 1}, yellow);
    }
    // Side walls lean; the roof rises towards the road.
    for (float s : {-1.0f, 1.0f})
        r.add(extrude(outline({{-98, 12}, {70, 12}, {20, 264}, {-98, 264}}), -9, 9)
                  .placed({Mat3(0, 0, -1, 0, 1, 0, 1, 0, 0), Vec3(s * 216, 0, 0)}),
              concrete);
    r.beam({0, 258, -128}, {0, 294, 128}, {480, 20}, concrete);
    r.box({-190, 52, -92}, {130, 60, -50}, wood);
    for (float x : {-160.0f, -30.0f, 100.0f}) r.box({x - 9, 12, -88}, {x + 9, 52, -56}, concrete);
    r.finish();
    return it.file();
}
const Asset concrete_stop(prop("pacote/parada_russa"), make_concrete_stop);

Bytes make_station() {
    Thing it("rodoviaria", {10, 4.53f, 14});
    Rooms r(it);
    Furnishings put(r);
    const MaterialPtr concrete = r.look("concreto", {0.66f, 0.65f, 0.6f}),
                      tiles = r.look("ladrilho", {0.6f, 0.58f, 0.52f}),
                      plaster = r.look("reboco", {0.86f, 0.8f, 0.64f}),
                      blue = r.look("pintura", {0.1f, 0.27f, 0.45f}),
                      inner = r.look("parede", {0.78f, 0.77f, 0.7f}),
                      wood = r.look("madeira", {0.5f, 0.36f, 0.22f}),
                      white = r.look("liso", {0.88f, 0.88f, 0.85f}),
                      dark = r.look("pintura", {0.15f, 0.16f, 0.17f});
    constexpr float foot = 18, roof = 400;
    r.floor({-440, -690}, {440, 690}, foot, foot, tiles, concrete);
    // A step on either side.
    for (float s : {-1.0f, 1.0f})
        r.box({s > 0 ? 440.0f : -500.0f, 0, -690}, {s > 0 ? 500.0f : -440.0f, foot / 2, 690}, concrete);
    // Columns that widen under the roof.
    for (float x : {-330.0f, 330.0f})
        for (float z : {-560.0f, -190.0f, 190.0f, 560.0f}) {
            r.block({x, (foot + roof) / 2, z}, {34, roof - foot, 34}, concrete);
            // Scaling x instead of adding to it works for both signs: the arms reach 99 to either
            // side, from 330 to 429 and 231.
            r.beam({x, roof - 70, z}, {x * 1.3f, roof - 4, z}, {28, 22}, concrete),
                r.beam({x, roof - 70, z}, {x * 0.7f, roof - 4, z}, {28, 22}, concrete);
        }
    r.box({-500, roof, -700}, {500, roof + 26, 700}, concrete);
    r.box({-504 + 4.0f, roof + 26, -700}, {500, roof + 34, 700}, blue);
    for (float s : {-1.0f, 1.0f})
        r.box({s > 0 ? 492.0f : -500.0f, roof - 16, -700}, {s > 0 ? 500.0f : -492.0f, roof + 26, 700}, blue);
    // The ticket room stands in the middle third, with windows to both roads and doors at its ends.
    const Rooms::Faces walls{plaster, inner, dark};
    // The door is centred on the end wall, 280 wide. The counter's sill of 100 matches the top of
    // the ledge below, foot + 97 + 3, and the ledge passes through the wall to serve both sides.
    const Gap counter{110, 190, 100, 115}, door{75, 130, 0, 215};
    r.round({-140, -210}, {140, 210}, foot, roof - foot, 14, walls, {{{door}, {counter}, {door}, {counter}}});
    for (float s : {-1.0f, 1.0f}) {
        r.block({s * 150, foot + 97, 0}, {46, 6, 200}, wood);
        r.block({s * 141.5f, foot + 265, 0}, {2, 44, 250}, blue),
            r.block({s * 143, foot + 265, 0}, {1, 14, 210}, white);
        // Benches on both sides of it, back to back.
        for (float z : {-450.0f, 450.0f}) {
            r.block({s * 34, foot + 43, z}, {44, 5, 230}, wood),
                r.block({s * 10, foot + 66, z}, {4, 40, 230}, wood);
            for (float e : {-90.0f, 90.0f}) r.block({s * 34, foot + 20, z + e}, {38, 40, 6}, dark);
        }
    }
    put.shelf({-60, foot, 0}, 90, 160, 190);
    // A clock and a sign hang under the roof.
    for (float z : {-380.0f, 380.0f}) {
        // The white block is 2 thicker than the blue one around the same centre, so it shows on
        // both faces.
        r.block({0, roof - 34, z}, {150, 40, 8}, blue), r.block({0, roof - 34, z}, {128, 18, 10}, white);
        for (float x : {-60.0f, 60.0f}) r.block({x, roof - 8, z}, {3, 16, 3}, dark);
    }
    // The top, 453, is the height declared for the Thing and does not follow roof when that
    // changes.
    r.box({-60, roof + 34, -80}, {60, 453, 80}, concrete);
    r.finish();
    return it.file();
}
const Asset station(prop("pacote/rodoviaria"), make_station);

}  // namespace
}  // namespace standin
