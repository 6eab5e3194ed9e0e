// Canisters for fuel and water.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Uses seed and seed + 1 for its two finishes, so callers that want distinct wear must keep their
// seeds at least two apart.
Bytes make_jerrycan(const char* name, Vec3 color, uint32_t seed) {
    Thing it(name, {0.35f, 0.47f, 0.17f});
    int paint = it.finish(aged(coated({.color = color, .gloss = 0.5f, .rust = 0.3f, .chips = 0.75f}, seed),
                               {.dirt = 0.5f, .splash = 0.3f}));
    int steel =
        it.finish(coated({.color = color * 0.7f, .gloss = 0.5f, .rust = 0.4f, .chips = 0.9f}, seed + 1));
    Outline side =
        outline({{-17.5f, 0, 3}, {17.5f, 0, 3}, {17.5f, 34, 3}, {9, 42, 2}, {-13, 42, 2}, {-17.5f, 38, 3}});
    it.add(extrude(side, -7.4f, 7.4f, 1.8f), paint);
    // A negative inset grows the outline by 0.6 cm, so the seam stands out all round.
    it.add(extrude(inset(side, -0.6f), -0.5f, 0.5f, 0.2f), paint);  // the weld round it
    for (float z : {-1.0f, 1.0f}) {                                 // the pressed cross
        Solid press;
        // The two turns mirror one beam about height 19, where the disc covers the crossing.
        for (float turn : {-1.0f, 1.0f})
            press.add(beam({-11, 19 - turn * 12, 0}, {11, 19 + turn * 12, 0}, 1.4f, 4.4f, {0, 0, 1}));
        press.add(extrude(circle({0, 19}, 5.5f, 12), -0.7f, 0.7f, 0.5f));
        // The body's faces are at 7.4, so the disc, 0.7 to either side of 7.5, is half sunk and
        // stands 0.8 out.
        it.add(press.moved({0, 0, z * 7.5f}), paint);
    }
    // The feet start at 41, 1 cm below the top of the body, which hides their ends.
    for (float z : {-4.6f, 0.0f, 4.6f})  // three handles
        it.add(bent_pipe({{-11, 41, z}, {-11, 46.2f, z}, {7, 46.2f, z}, {7, 41, z}}, 0.9f, 2.5f, 6), steel);
    // The spout is turned to stand nearly square on the slanted shoulder, and its first centimetre
    // is sunk in it.
    it.add(lathe({{-1, 3.6f}, {2.5f, 3.6f}, {3, 3}, {5, 3}, {5.5f, 2.4f}}, 12)
               .turned({0, 0, 1}, 43)
               .moved({12.5f, 38, 0}),
           steel);
    // -47 is 43 less a right angle, so the lever lies across the spout's axis.
    it.add(block({}, {9, 1, 3}, 0.3f).turned({0, 0, 1}, -47).moved({14.8f, 43, 0}), steel);
    it.image = 512;
    return it.file();
}
// The lambda fixes the arguments, as the other builders handed to Asset take none.
const Asset red(prop("galao"), [] { return make_jerrycan("galao", {0.33f, 0.025f, 0.015f}, 361); });
const Asset green(prop("galao_verde"), [] {
    return make_jerrycan("galao_verde", {0.07f, 0.08f, 0.035f}, 365);
});

Bytes make_canister() {
    Thing it("galao_novo", {0.3f, 0.42f, 0.2f});
    int plastic =
        it.finish(aged(written(moulded({0.33f, 0.4f, 0.44f}, 0.42f, 0.6f, 371), {0.02f, 0.05f, 0.12f}, "20 L",
                               facing({0, 0, 1}, {0, 15, 10}), 5, 0.2f),
                       {.dirt = 0.4f, .splash = 0.3f}));
    int lid = it.finish(moulded({0.45f, 0.04f, 0.02f}, 0.4f, 0.5f, 372));
    Solid body = cushion({0, 17.5f, 0}, {30, 35, 20}, 3.5f, 0.6f, 6);
    it.add(body, plastic);
    // Starts at 32.5, 2.5 cm inside the body, which ends at 35.
    Solid top =
        extrude(outline({{-14, 0, 2}, {14, 0, 2}, {14, 6, 3}, {-2, 8, 3}, {-14, 8, 3}}), -8.5f, 8.5f, 2)
            .moved({0, 32.5f, 0});
    // The block is 30 deep against the top's 17, so the hole goes right through; it ends at 38.7
    // and leaves 1.8 cm above as the grip.
    it.add(cut(top, block({-6, 36.6f, 0}, {13, 4.2f, 30}, 0)), plastic);
    it.add(turned_up({{37, 3.6f}, {41.3f, 3.6f}, {42, 3}, {42, 0}}, 16, {8.5f, 0, 0}), lid);
    // Each band runs through the whole body and stands out 0.5 cm both front and back.
    for (float y : {8.0f, 26.0f})
        it.add(extrude(rounded_rect({0, y}, {25, 3}, 1.4f, 90), -10.5f, 10.5f, 0.3f), plastic);
    it.image = 512;
    return it.file();
}
const Asset canister(prop("sf/galao_novo"), make_canister);

}  // namespace
}  // namespace standin
