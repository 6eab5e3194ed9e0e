// What soldiers open: a green chest of wood, a white case, a golden coffer, the crate that falls from the sky. Each is
// known by its outline. Their lids are nodes of their own, which turn on the upper back edge.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Parts added after it.node is set to this name form the lid, and hinged() finds them by the same
// name.
constexpr const char* kLid = "TampaCaixa";

// The lid's node begins on its hinge.
Bytes hinged(Thing& it, Vec3 hinge) {
    // Moves the lid's vertices back by the hinge and puts the hinge into the node's origin, so the
    // closed lid stays where it was but turns about the hinge. `hinge` is in metres like the
    // vertices, though the solids are given in centimetres: a point 0.42 up with a hinge at 0.365
    // becomes 0.055.
    Model model = it.model();
    for (ModelNode& node : model.nodes) {
        if (node.name != kLid) continue;
        for (Surface& s : node.mesh->surfaces)
            for (Vec3& p : s.positions) p -= hinge;
        // The bounds were taken from the old positions and must follow the shift.
        node.mesh->update_bounds();
        node.local.origin = hinge;
    }
    // Written from the changed copy; it.file() would not know of the shift made here.
    return write_glb(model);
}

Bytes make_green() {
    Thing it("bau_verde", {1.25f, 0.5f, 0.76f});
    const Vec3 olive{0.07f, 0.1f, 0.04f};
    const int wood = it.finish(aged(
                  written(
                      timber({.along = {1, 0, 0}, .grey = 0.3f, .paint = olive, .paint_left = 0.93f}, 2101),
                      {0.42f, 0.4f, 0.28f}, "EQUIPAMENTO", facing({0, 0, 1}, {0, 17, 37}), 6.5f, 0.3f),
                  {.dirt = 0.5f, .splash = 0.5f})),
              steel = it.finish(aged(coated(
                  {.color = {0.05f, 0.055f, 0.05f}, .gloss = 0.4f, .rust = 0.5f, .chips = 0.8f}, 2102))),
              dark = it.finish(moulded(Vec3(0.02f), 0.9f, 0.3f, 2103)),
              rope = it.finish(cloth({0.26f, 0.2f, 0.11f}, 0.3f, 2104));
    // The node holds for the parts added from here until it is set again, so the order of the add
    // calls decides what turns with the lid.
    it.node = "Caixa";
    // The cutter spans y 6 to 42 and the chest ends at 36: a floor of 6, walls of 5, and an open
    // top with no skin left over it.
    it.add(cut(block({0, 18, 0}, {118, 36, 70}), block({0, 24, 0}, {108, 36, 60}).finished(0)), wood);
    it.add(pane({0, 7, 0}, {108, 60}, {0, 1, 0}), dark, 0.3f);
    // The seed comes from the board's place. The 99 keeps it above zero before the cast to
    // unsigned: 9 - 36 + 99 = 72. The four boards get 72, 144, 90 and 162, so their grain differs.
    for (float y : {9.0f, 27.0f})
        for (float z : {-36.0f, 36.0f})
            it.add(board({0, y, z}, {119, 16.5f, 2}, uint32_t(y + z + 99), 0.2f), wood);
    it.copies(corners(59.5f, 35.8f), block({0, 18, 0}, {6, 36, 6}, 0.5f), steel);
    for (float s : {-1.0f, 1.0f}) {
        it.add(board({s * 60.5f, 25, 0}, {2.5f, 5, 40}, 9, 0.1f), wood);
        // The ends lie at 23, inside the batten whose underside is at 22.5, and the rope sags to
        // 12 between them.
        it.add(pipe(curve({{s * 61, 23, -13},
                           {s * 61.8f, 14, -8},
                           {s * 61.8f, 12, 0},
                           {s * 61.8f, 14, 8},
                           {s * 61, 23, 13}},
                          3),
                    1.2f, 7),
               rope);
    }
    it.node = kLid;
    it.add(block({0, 42, 0}, {124, 11, 75}, 1), wood);
    for (float x : {-40.0f, 0.0f, 40.0f}) it.add(block({x, 48.5f, 0}, {10, 3, 74}, 0.5f), wood, 0.7f);
    // The clasps reach down to 30.5, over the front of the chest, but belong to the lid and rise
    // with it.
    for (float x : {-34.0f, 34.0f}) it.add(block({x, 38, 37.4f}, {8, 15, 1.2f}, 0.3f), steel);
    // The height is that of the lid's underside, 42 - 11 / 2 = 36.5 cm. If the lid block is moved
    // or resized, the hinge has to follow.
    return hinged(it, {0, 0.365f, -0.37f});
}
const Asset green(prop("sf/bau_verde"), make_green);

Bytes make_white() {
    Thing it("bau_branco", {1.25f, 0.5f, 0.76f});
    const int white = it.finish(
                  aged(moulded({0.62f, 0.62f, 0.6f}, 0.4f, 0.5f, 2111), {.dirt = 0.35f, .splash = 0.4f})),
              grey = it.finish(aged(moulded({0.12f, 0.13f, 0.14f}, 0.6f, 0.5f, 2112))),
              foam = it.finish(cloth({0.05f, 0.05f, 0.055f}, 0.6f, 2113));
    it.node = "Caixa";
    Solid tub = block({0, 17, 0}, {125, 34, 76}, 3.5f);
    it.add(cut(tub, block({0, 24, 0}, {113, 36, 64}).finished(0)), white);
    it.add(cushion({0, 8, 0}, {112, 7, 63}, 2, 1), foam, 0.5f);
    it.add(block({0, 32.5f, 0}, {122, 2, 73}), grey, 0.3f);
    // A rim round the opening, as wide inside as the tub's cut. It stands to 35.5, 1.5 above the
    // tub's edge, and goes up into the space of the closed lid.
    it.add(cut(block({0, 34, 0}, {119, 3, 70}), block({0, 34, 0}, {113, 9, 64})), grey, 0.4f);
    it.node = kLid;
    it.add(block({0, 42, 0}, {125, 16, 76}, 3.5f), white);
    for (float x : {-44.0f, 44.0f}) it.add(block({x, 49.2f, 0}, {12, 1.6f, 62}, 0.5f), white, 0.6f);
    return hinged(it, {0, 0.345f, -0.375f});
}
const Asset white(prop("sf/bau_branco"), make_white);

Bytes make_golden() {
    Thing it("bau_premium", {1.3f, 0.68f, 0.72f});
    const int gold = it.finish(aged(metal({0.78f, 0.5f, 0.13f}, 0.24f, 0.5f, 2121),
                                    {.dirt = 0.25f, .splash = 0.1f, .streaks = 0.1f})),
              deep = it.finish(aged(coated({.color = {0.16f, 0.02f, 0.025f},
                                            .gloss = 0.8f,
                                            .rust = 0,
                                            .chips = 0.2f,
                                            .below = {0.6f, 0.4f, 0.1f}},
                                           2122),
                                    {.dirt = 0.2f, .splash = 0.1f})),
              velvet = it.finish(cloth({0.1f, 0.008f, 0.02f}, 1, 2123));
    it.node = "Caixa";
    it.add(cut(block({0, 21, 0}, {122, 38, 64}, 1), block({0, 28, 0}, {112, 40, 54}).finished(0)), deep);
    it.add(cushion({0, 14, 0}, {111, 10, 53}, 4, 2), velvet, 0.5f);
    // The cutter is 1 cm narrower than the chest's opening, so the upper band also covers the raw
    // edge of the walls.
    for (float y : {4.0f, 38.0f})
        it.add(cut(block({0, y, 0}, {127, 5, 69}, 1), block({0, y, 0}, {111, 9, 53})), gold);
    it.copies(corners(60, 31), block({0, 21, 0}, {8, 36, 8}, 1), gold);
    it.copies(corners(58, 29), ball({0, 3, 0}, {6, 4, 6}, 10), gold, 0.5f);
    for (float x : {-30.0f, 30.0f}) it.add(block({x, 21, 0}, {7, 36, 67}, 0.8f), gold);
    it.node = kLid;
    // A vaulted lid with its bands.
    auto vault = [](float x0, float x1, float grow) {
        Outline arch;
        for (int i = 0; i <= 12; ++i) {
            // kPi * i is worked out first, in floating point, so i / 12 is not cut to a whole
            // number.
            const double a = kPi * i / 12;
            arch.push_back({(31 + grow) * float(exact::cos(a)), 40.5f + (25 + grow) * float(exact::sin(a))});
        }
        return bar(arch, x0, x1, 0.6f);
    };
    it.add(vault(-60, 60, 0), deep);
    for (float x : {-58.0f, -30.0f, 30.0f, 58.0f}) it.add(vault(x - 4, x + 4, 2.2f), gold);
    it.add(block({0, 42.5f, 0}, {128, 4, 69}, 1), gold);
    it.add(
        extrude(outline({{-9, 30, 2}, {9, 30, 2}, {11, 46, 3}, {0, 52, 3}, {-11, 46, 3}}), 33.5f, 36, 0.6f),
        gold);
    it.add(rod({0, 40, 35}, {0, 40, 36.8f}, 2, 10), velvet, 0.3f);
    // The height is that at which the vault springs, 40.5 cm.
    return hinged(it, {0, 0.405f, -0.34f});
}
const Asset golden(prop("sf/bau_premium"), make_golden);

Bytes make_drop() {
    Thing it("caixa_drop", {1.2f, 0.9f, 1.2f});
    const Vec3 olive{0.085f, 0.1f, 0.05f};
    Finish paint = coated({.color = olive, .gloss = 0.35f, .rust = 0.25f, .chips = 0.6f}, 2131);
    // A sign is written on one plane, so the four sides need four calls that build on one another.
    // The planes lie at 58, 1 cm outside the crate's faces at 57.
    for (Vec3 out : {Vec3(0, 0, 1), Vec3(1, 0, 0), Vec3(0, 0, -1), Vec3(-1, 0, 0)})
        paint = written(paint, {0.5f, 0.48f, 0.38f}, "SUPRIMENTOS", facing(out, out * 58.0f + Vec3(0, 22, 0)),
                        8, 0.25f);
    const int skin = it.finish(aged(paint, {.dirt = 0.4f, .splash = 0.4f})),
              orange =
                  it.finish(aged(cloth({0.62f, 0.17f, 0.015f}, 0.4f, 2132), {.dirt = 0.3f, .splash = 0.2f})),
              steel = it.finish(aged(zinc(2133))),
              wood = it.finish(aged(timber({.along = {1, 0, 0}, .grey = 0.4f}, 2134)));
    it.add(block({0, 46, 0}, {114, 72, 114}, 2), skin);
    it.add(block({0, 84, 0}, {117, 9, 117}, 1.5f), skin, 0.8f);
    it.copies(corners(56.5f, 56.5f), block({0, 46, 0}, {7, 76, 7}, 0.8f), steel);
    for (float z : {-46.0f, 0.0f, 46.0f}) it.add(block({0, 5, z}, {116, 10, 14}), wood, 0.6f);
    // A band of orange round it, straps over it, and their buckles.
    it.add(cut(block({0, 58, 0}, {118, 14, 118}, 1), block({0, 58, 0}, {112, 20, 112})), orange);
    for (float x : {-26.0f, 26.0f}) {
        // The cutter goes below the strap's lower end but stops 2 cm short of its top and ends.
        // What is left is an upturned U, open below, which stands 1 cm out over the orange band.
        it.add(cut(block({x, 48, 0}, {7, 84, 120}, 0.6f), block({x, 42, 0}, {9, 92, 116})), orange, 0.7f);
        it.add(block({x, 76, 59.4f}, {10, 7, 1.2f}, 0.3f), steel, 0.6f);
    }
    for (float x : {-40.0f, 40.0f})
        for (float z : {-40.0f, 40.0f})
            it.add(
                bent_pipe({{x - 5, 88, z}, {x - 5, 89.5f, z}, {x + 5, 89.5f, z}, {x + 5, 88, z}}, 0.7f, 1, 5),
                steel, 0.5f);
    // No part is given to a lid node here, so hinged() is not needed.
    return it.file();
}
const Asset drop("assets/custom/caixa_drop.glb", make_drop);

Bytes make_heart() {
    Thing it("item_revida", {0.4f, 0.42f, 0.12f});
    it.drawn = 1;
    // A heart that glows, in a frame of steel.
    std::vector<Vec3> through;
    // The right half, from the lower tip up to the notch. The first and last points lie on the
    // axis.
    const Vec2 half[] = {{0, 2}, {9, 11}, {18, 22}, {19, 32}, {12, 40}, {4, 38}, {0, 32}};
    Outline heart;
    for (Vec2 p : half) heart.push_back(p);
    // Goes back down the left side from index 5 to 1. Both points on the axis are left out, or
    // they would be doubled; 7 + 5 makes 12 points.
    for (size_t i = std::size(half) - 2; i > 0; --i) heart.push_back({-half[i].x, half[i].y});
    std::vector<Vec3> line;
    for (Vec2 p : heart) line.push_back({p, 0});
    Outline smooth;
    for (Vec3 p : curve(line, 3, true)) smooth.push_back({p.x, p.y});
    MaterialPtr glow = plain_material("coracao", {0.9f, 0.08f, 0.06f}, 0.3f);
    glow->set("emission_color", Color{1, 0.1f, 0.06f});
    glow->set("emission_energy", 2.2);
    // The glowing part is inset by 2 and the frame's opening by 2.6, so its edge runs 0.6 under
    // the steel and leaves no slit.
    it.plain(extrude(inset(smooth, 2), -4.5f, 4.5f, 2.4f), glow, 60);
    const int steel = it.finish(metal({0.55f, 0.52f, 0.48f}, 0.3f, 0.4f, 2141));
    it.add(extrude(smooth, -6, 6, 1, {inset(smooth, 2.6f)}), steel);
    it.image = 512;
    return it.file();
}
const Asset heart(prop("sf/item_revida"), make_heart);

}  // namespace
}  // namespace standin
