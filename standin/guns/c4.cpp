// The charge of the bomb rounds: three bricks under tape and straps, with a timer on a flat top.
#include "standin/guns/kit/gun.h"

namespace standin {
namespace {

Model make_charge() {
    Gun g("r_c4");
    int paper = g.finish(polymer_finish({.color = {0.2f, 0.17f, 0.085f},
                                         .roughness = 0.8f,
                                         .bare = {0.42f, 0.38f, 0.27f},
                                         .bare_roughness = 0.9f,
                                         .wear = 0.35f,
                                         .dirt = 0.9f},
                                        171)),
        strap = g.finish(rubber(172)), plastic = g.finish(black_polymer(173)),
        steel = g.finish(parkerised(174)),
        pale =
            g.finish(polymer_finish({.color = {0.32f, 0.32f, 0.3f}, .roughness = 0.6f, .wear = 0.5f}, 175));
    constexpr float kTop = 80;
    for (float z : {-87.0f, 0.0f, 87.0f}) g.body(block({0, 34, z}, {154, 68, 84}, 6), paper);
    for (float z : {-108.0f, -30.0f, 30.0f, 108.0f}) {  // round all of it
        g.body(block({0, 35.2f, z}, {160, 70.4f, 17}, 4), strap);
        g.body(block({-80.5f, 36, z}, {4, 24, 23}, 1.2f), steel);
    }
    // The timer: a box whose lid is cut for the keys, so that the top stays flat.
    Solid box = block({0, 73.5f, 0}, {128, 13, 196}, 2.5f);
    box = cut(box, block({-8, kTop, 72}, {66, 7, 40}));
    g.body(box, plastic);
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 3; ++column)
            g.body(block({-31 + 15.5f * static_cast<float>(row), 78, 60 + 12 * static_cast<float>(column)},
                         {12, 3.8f, 9}, 1),
                   pale);
    for (float x : {-58.0f, 58.0f})
        for (float z : {-92.0f, 92.0f}) g.body(screw({x, 79.2f, z}, {0, 1, 0}, 3.2f), steel);
    return g.model(0, Gun::small(1024));
}
const Asset charge("assets/guns/r_c4.glb", [] { return write_glb(make_charge()); });

}  // namespace
}  // namespace standin
