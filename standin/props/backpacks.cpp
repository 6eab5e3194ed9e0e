// Two backpacks, standing, their straps toward -z.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// A sack that widens toward its foot, filled and a little slack.
Solid bag(Vec3 centre, Vec3 size, float round, uint32_t seed) {
    // Height becomes a share of size.y, about -0.5 at the foot and 0.5 at the top, so the top gets
    // 0.95 of the width and 0.89 of the depth, the foot 1.05 and 1.11. Depth is scaled about
    // centre.z but width about x = 0: give a centre with x at 0 and move the result afterwards, as
    // the army pack's side pockets do.
    const Solid s = cushion(centre, size, round, 1.6f, 7).shaped([=](Vec3 p) {
        const float up = (p.y - centre.y) / size.y;
        return Vec3(p.x * (1 - 0.1f * up), p.y, centre.z + (p.z - centre.z) * (1 - 0.22f * up));
    });
    return dented(s, 1.1f, 13, seed);
}

Solid strap(const std::vector<Vec3>& way, float wide) {
    return sweep(rounded_rect({}, {wide, 0.7f}, 0.3f, 90), curve(way, 4), {1, 0, 0});
}

// Thing takes its size in metres, while the solids below are in centimetres. finish hands back a
// number, and add uses it to say which material a solid wears.
Bytes make_day_pack() {
    Thing it("item_mochila", {0.38f, 0.55f, 0.25f});
    it.wear = 0.004f;
    it.crease = 60;
    const Age used{.dirt = 0.5f, .splash = 0.3f, .streaks = 0};
    const int blue = it.finish(aged(cloth({0.035f, 0.06f, 0.085f}, 1.2f, 2101), used)),
              grey = it.finish(aged(cloth({0.085f, 0.085f, 0.08f}, 0.6f, 2102), used)),
              dark = it.finish(moulded(Vec3(0.02f), 0.5f, 0.6f, 2103)),
              orange = it.finish(aged(cloth({0.5f, 0.13f, 0.015f}, 0.4f, 2104), used)),
              steel = it.finish(aged(metal(Vec3(0.45f), 0.35f, 0.6f, 2105), used));
    it.add(bag({0, 26, -1}, {35, 51, 16}, 7, 3), blue);
    // The zip of its great pocket, a bottle in a net at its side.
    it.add(pipe(curve({{-16.6f, 20, 4.4f},
                       {-15.6f, 36, 4.6f},
                       {-11, 46.5f, 3.9f},
                       {0, 49, 3.6f},
                       {11, 46.5f, 3.9f},
                       {15.6f, 36, 4.6f},
                       {16.6f, 20, 4.4f}},
                      4),
                0.7f, 6),
           orange, 0.6f);
    it.add(turned_up({{7, 0}, {7, 3.2f}, {24, 3.2f}, {27, 1.8f}, {27.2f, 2.1f}, {30, 2.1f}, {30, 0}}, 14,
                     {17, 0, -1}),
           steel, 0.7f);
    // Pairs are height, then radius. The net's inner radius of 3.3 clears the bottle's 3.2, and
    // its floor at 6 lies below the bottle's foot at 7.
    it.add(turned_up({{5, 0}, {5, 3.9f}, {16, 3.8f}, {16, 3.3f}, {6, 3.3f}}, 14, {17, 0, -1}), grey, 0.6f);
    // The pocket's back, near z = 4, is sunk into the great bag, whose front is near z = 7, so no
    // gap shows between them.
    it.add(bag({0, 17, 7.5f}, {27, 25, 7}, 3.5f, 4), blue);
    it.add(block({0, 3.4f, 0}, {31, 5, 15}, 1.6f), grey);
    it.add(
        bent_pipe({{-11, 15, 12.3f}, {-11, 25.5f, 12.0f}, {11, 25.5f, 12.0f}, {11, 15, 12.3f}}, 0.35f, 3, 6),
        dark);
    it.add(block({11, 13.5f, 12.5f}, {1.3f, 5, 0.8f}, 0.3f), orange);
    it.add(block({0, 21, 12.3f}, {9, 5, 0.8f}, 0.3f), orange);  // a badge
    // The handle's middle line peaks at 54.3 and its radius adds 0.7, which gives the 55 of the
    // stated height.
    it.add(bent_pipe({{-4, 49, -7}, {-4, 54.3f, -7}, {4, 54.3f, -7}, {4, 49, -7}}, 0.7f, 2, 8), grey);
    for (const float x : {-9.5f, 9.5f}) {
        it.add(
            strap({{x, 47, -8}, {x, 44, -9.8f}, {x, 30, -10.4f}, {x * 1.3f, 14, -9.8f}, {x * 1.45f, 7, -7}},
                  5),
            grey);
        it.add(block({x * 1.28f, 15, -10.3f}, {4, 3, 0.9f}, 0.3f), dark);
    }
    it.image = 512;
    it.most = 4000;
    return it.file();
}
const Asset day_pack(prop("sf/item_mochila"), make_day_pack);

Bytes make_army_pack() {
    // The rolled mat sets two of these: its length of 45 is the width, and its middle at 63.7 plus
    // its radius of 4.3 is the height of 68.
    Thing it("item_mochila_militar", {0.45f, 0.68f, 0.32f});
    it.wear = 0.004f;
    it.crease = 60;
    const Age used{.dirt = 0.6f, .splash = 0.4f, .streaks = 0};
    const int olive = it.finish(aged(cloth({0.085f, 0.088f, 0.046f}, 1.2f, 2111), used)),
              web = it.finish(aged(cloth({0.05f, 0.052f, 0.03f}, 0.4f, 2112), used)),
              dark = it.finish(moulded(Vec3(0.02f), 0.5f, 0.6f, 2113));
    it.add(bag({0, 27, -2}, {35, 54, 20}, 7, 5), olive);
    it.add(bag({0, 53, -1}, {36, 13, 22}, 5, 6), olive);  // its lid
    it.add(bag({0, 18, 10.5f}, {25, 27, 9}, 3.5f, 7), olive);
    // One bag is made about the origin and placed twice, mirrored on the left, so both pockets
    // bulge and dent alike.
    it.copies({at({18.8f, 19, 0}), mirrored_at({-18.8f, 19, 0})}, bag({}, {7.5f, 28, 13}, 3, 8), olive);
    // A mat rolled up on top, held by two belts.
    it.add(lathe({{-22.5f, 0}, {-22.5f, 3.8f}, {-22, 4.3f}, {22, 4.3f}, {22.5f, 3.8f}, {22.5f, 0}}, 18,
                 {0, 63.7f, -1}),
           web);
    for (const float x : {-9.0f, 9.0f}) {
        it.add(
            strap({{x, 62, -6}, {x, 68, -1}, {x, 63, 5}, {x, 55, 11.2f}, {x, 44, 9.8f}, {x, 33, 15}}, 2.6f),
            web);
        it.add(block({x, 45, 10.5f}, {3.6f, 3.2f, 1.1f}, 0.3f), dark);
        // The factors on x spread the straps toward the foot, from 9 to 14.4, and its sign serves
        // both sides.
        it.add(
            strap({{x, 50, -11}, {x, 47, -14.5f}, {x, 33, -15.6f}, {x * 1.4f, 16, -14}, {x * 1.6f, 8, -10}},
                  6),
            web);
    }
    for (const float y : {12.0f, 18.0f, 24.0f})
        it.add(block({0, y, 16.4f}, {19, 2.3f, 0.9f}, 0.15f), web);  // to hang things on
    it.image = 512;
    it.most = 5000;
    return it.file();
}
const Asset army_pack(prop("sf/item_mochila_militar"), make_army_pack);

}  // namespace
}  // namespace standin
