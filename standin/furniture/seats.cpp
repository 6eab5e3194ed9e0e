// Sofas, armchairs and chairs; their backs stand toward -z.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds sofas and chairs from cushions, blocks and turned or bent parts, standing on a floor at y
// 0. A maker names a Thing with its size in metres, gets a number from finish() for a material and
// adds solids in centimetres under it. Tilted cushions are made at the origin, turned there and
// moved last, because turning them after the move would swing them away from their place.
// text_file() closes the makers given to furniture(), file() those given to prop().
const Age kIndoors{.dirt = 0.35f, .splash = 0.12f, .streaks = 0};

std::vector<Bytes> make_sofa() {
    Thing it("sofa_02", {2.1f, 0.85f, 0.9f});
    int cover = it.finish(aged(cloth({0.105f, 0.125f, 0.115f}, 1, 901), kIndoors));
    int seat = it.finish(aged(cloth({0.125f, 0.145f, 0.13f}, 1.3f, 902), kIndoors));
    int pillow = it.finish(cloth({0.36f, 0.17f, 0.05f}, 1.5f, 903));
    int wood = it.finish(timber({{0.22f, 0.11f, 0.05f}, {0.1f, 0.045f, 0.02f}, {0, 1, 0}, 0, 0.7f}, 904));
    it.copies(corners(92, 35, 0), block({0, 5, 0}, {6, 10, 6}, 0.8f), wood);
    it.add(block({0, 21, 2}, {204, 22, 82}, 2), cover);
    it.add(cushion({0, 48, -33}, {176, 62, 24}, 8, 1.5f), cover);
    for (float side : {-1.0f, 1.0f}) it.add(cushion({side * 94.5f, 37, 1}, {21, 52, 88}, 8, 1), cover);
    for (float side : {-1.0f, 1.0f}) {
        it.add(cushion({side * 42.2f, 39, 9}, {84, 17, 70}, 5, 2.4f, 6), seat);
        // Two back cushions meet near x 0, as the seats do. The turn of -12 about x sends the
        // upper edge towards -z, so they lean against the back; a positive angle would tip them
        // over the seat.
        it.add(cushion({}, {83, 44, 17}, 7, 4, 6).turned({1, 0, 0}, -12).moved({side * 42.2f, 62.5f, -17}),
               seat);
    }
    it.add(cushion({}, {43, 43, 11}, 4, 5.5f, 6)
               .turned({1, 0, 0}, -24)
               .turned({0, 0, 1}, 8)
               .turned({0, 1, 0}, 18)
               .moved({-64, 65, 2}),
           pillow);
    it.crease = 60;
    return it.text_file();
}
const Asset sofa(furniture("sofa_02"), make_sofa);

std::vector<Bytes> make_armchair() {
    Thing it("ArmChair_01", {0.95f, 0.95f, 0.95f});
    int hide = it.finish(aged(old_leather({0.15f, 0.06f, 0.025f}, 911), kIndoors));
    int wood = it.finish(timber({{0.2f, 0.1f, 0.05f}, {0.09f, 0.04f, 0.02f}, {0, 1, 0}, 0, 0.7f}, 912));
    // The last point, radius 0 at height 9, closes the leg's top. The base above begins at 8.5, so
    // the legs enter it by 0.5 and the joint is hidden.
    it.copies(corners(36, 36, 0), turned_up({{0, 2}, {9, 3.2f}, {9, 0}}, 10), wood);
    it.add(block({0, 22, 2}, {82, 27, 80}, 3), hide);
    it.add(cushion({0, 41, 10}, {56, 17, 70}, 6, 2.5f, 6), hide);
    it.add(cushion({}, {66, 58, 20}, 9, 3.5f, 6).turned({1, 0, 0}, -11).moved({0, 66, -30}), hide);
    for (float side : {-1.0f, 1.0f}) {
        it.add(cushion({side * 38, 36, 3}, {18, 46, 86}, 7, 0.8f), hide);
        it.add(rod({side * 38.5f, 57, -30}, {side * 38.5f, 57, 46}, 9, 14, 2), hide);  // rolled arms
    }
    it.crease = 60;
    return it.text_file();
}
const Asset armchair(furniture("ArmChair_01"), make_armchair);

Bytes make_wing_chair() {
    Thing it("poltrona_antiga", {0.8f, 1.05f, 0.85f});
    Finish plush = cloth({0.16f, 0.028f, 0.03f}, 1, 921);
    Finish pattern = marked(plush, cloth({0.34f, 0.2f, 0.08f}, 1, 922), [](const Spot& s) {
        // Faces turned sideways are mapped by z and y, the others by x and y + z. The sum lets one
        // formula serve upright fronts, where y varies, and the flat seat, where z does. The
        // factor 7 makes a repeat about 14 cm.
        Vec2 p = (std::abs(s.normal.x) > 0.7f ? Vec2(s.position.z, s.position.y)
                                              : Vec2(s.position.x, s.position.y + s.position.z)) *
                 7.0f;
        // Woven in: leaves within a lattice that swells and narrows, each row half a step aside.
        const float row = std::floor(p.y);
        // Brings p to between -0.5 and 0.5 within its cell, with odd rows shifted by half a cell.
        // For x 0.2 in an odd row, floor(0.7) - 0.5 is -0.5, and p.x stays 0.2. The test on the
        // low bit also alternates for negative rows.
        p -= Vec2(std::floor(p.x + (int(row) & 1 ? 0.5f : 0.0f)) - (int(row) & 1 ? 0.5f : 0.0f), row) + 0.5f;
        const float bulge = 0.27f + 0.2f * float(exact::cos(double(p.y) * 2 * kPi)),
                    lattice = smoothstep(0.035f, 0.02f, std::abs(std::abs(p.x) - bulge));
        const Vec2 q(std::abs(p.x), p.y + 0.05f);
        // With x before y, the angle is 0 straight up. The leaf's edge there is 0.2 + 0.09 = 0.29
        // from the centre; straight down it is 0.2 - 0.09 - 0.157, below zero, so the leaf
        // vanishes towards its foot. vein falls to 0 along a thin, slightly slanted line and cuts
        // it out.
        const float angle = float(exact::atan2(double(q.x), double(q.y))),
                    leaf = 0.2f + 0.09f * float(exact::cos(double(angle) * 5)) - 0.05f * angle;
        const float r = glm::length(q), vein = smoothstep(0.006f, 0.014f, std::abs(q.x - 0.02f * q.y));
        return 0.5f * std::max(lattice, smoothstep(leaf, leaf - 0.02f, r) * vein);
    });
    int cover = it.finish(aged(pattern, {.dirt = 0.5f, .splash = 0.15f, .streaks = 0}));
    int wood = it.finish(timber({{0.2f, 0.1f, 0.05f}, {0.08f, 0.035f, 0.018f}, {0, 1, 0}, 0, 0.75f}, 923));
    it.copies({at({29, 0, 33}), mirrored_at({-29, 0, 33})},
              pipe(curve({{0, 20, 0}, {1.5f, 14, 1.5f}, {-0.5f, 6, -0.5f}, {1.5f, 0, 2}}, 3), 2.6f, 8), wood);
    it.copies({at({29, 0, -34}), mirrored_at({-29, 0, -34})}, beam({0, 20, 0}, {1, 0, -6}, 4, 4, {1, 0, 0}),
              wood);
    it.add(block({0, 26, 1}, {72, 16, 76}, 2), cover);
    it.add(cushion({0, 41, 7}, {54, 14, 64}, 5, 2.5f, 6), cover);
    it.add(cushion({}, {60, 68, 14}, 6, 2.6f, 6).turned({1, 0, 0}, -9).moved({0, 71, -28}), cover);
    Solid wing = extrude(
        outline(
            {{-36, 34, 3}, {36, 34, 5}, {38, 58, 7}, {2, 61, 8}, {-8, 80, 10}, {-20, 101, 8}, {-40, 103, 4}}),
        -4.5f, 4.5f, 2);
    // The outline was drawn in x and y. This quarter turn sends its x to z, so -40 becomes the
    // rear edge and 38 the front, and its thickness to x. It is a rotation, not a mirror, so the
    // faces keep their direction.
    wing = wing.placed({Mat3(0, 0, 1, 0, 1, 0, -1, 0, 0), Vec3(0)});
    it.copies({at({35, 0, 0}), mirrored_at({-35, 0, 0})}, wing, cover);
    for (float side : {-1.0f, 1.0f}) it.add(rod({side * 35, 59, 0}, {side * 35, 59, 37}, 5.2f, 12, 1), cover);
    it.crease = 55;
    return it.file();
}
const Asset wing_chair(prop("sf/poltrona_antiga"), make_wing_chair);

std::vector<Bytes> make_dining_chair() {
    Thing it("dining_chair_02", {0.48f, 0.92f, 0.52f});
    Timber oak{{0.27f, 0.14f, 0.065f}, {0.13f, 0.06f, 0.027f}, {0, 1, 0}, 0, 0.6f};
    int up = it.finish(aged(timber(oak, 931), kIndoors));
    oak.along = {1, 0, 0};
    int flat = it.finish(aged(timber(oak, 932), kIndoors));
    int seat = it.finish(aged(cloth({0.2f, 0.17f, 0.12f}, 0.6f, 933), kIndoors));
    it.copies({at({20.5f, 0, 21}), mirrored_at({-20.5f, 0, 21})}, beam({0, 0, 0}, {0, 43, 0}, 3.6f, 3.6f),
              up);
    // Rear leg and back post in one sweep: it comes forward from z -24 at the floor to -18 at seat
    // height, then leans back to -26 at the top.
    Solid back = sweep(rounded_rect({}, {3.4f, 3.6f}, 0.7f, 90),
                       curve({{0, 0, -24}, {0, 22, -19.5f}, {0, 44, -18}, {0, 68, -20.5f}, {0, 92, -26}}, 2),
                       {1, 0, 0});
    it.copies({at({20, 0, 0}), mirrored_at({-20, 0, 0})}, back, up);
    for (float z : {21.0f, -18.5f}) it.add(block({0, 39.5f, z}, {39, 6, 2.2f}, 0.4f), flat);
    for (float x : {-20.5f, 20.5f}) it.add(block({x, 39.5f, 1}, {2.2f, 6, 38}, 0.4f), flat);
    for (float x : {-20.5f, 20.5f}) it.add(rod({x, 17, 20}, {x, 17, -20}, 1, 8), up);
    it.add(rod({-20, 17, 0}, {20, 17, 0}, 1, 8), flat);
    it.add(cushion({0, 44, 2}, {48, 6, 45}, 2.6f, 1.4f, 6), seat);
    for (int i = 0; i < 3; ++i) {
        float y = 56 + 13.5f * float(i);
        // z follows the lean of the posts: -19.8 at height 56, -23.5 at 83. 361 is 19 squared,
        // half the slat's width, so the bend pushes the middle back by 1.6 and leaves the ends
        // where they meet the posts. A new width needs a new divisor.
        it.add(block({0, y, -19 - (y - 50) * 0.135f}, {38, 6, 1.5f}, 0.5f).shaped([](Vec3 p) {
            return p - Vec3(0, 0, 1.6f * (1 - p.x * p.x / 361));
        }),
               flat);
    }
    return it.text_file();
}
const Asset dining_chair(furniture("dining_chair_02"), make_dining_chair);

Bytes make_office_chair() {
    Thing it("cadeira_escritorio", {0.62f, 1.05f, 0.62f});
    int fabric = it.finish(aged(cloth({0.028f, 0.032f, 0.042f}, 0.5f, 941), kIndoors));
    int black = it.finish(
            aged(moulded(Vec3(0.02f), 0.5f, 0.6f, 942), {.dirt = 0.6f, .splash = 0.2f, .streaks = 0})),
        steel = it.finish(metal(Vec3(0.4f), 0.3f));
    std::vector<Transform> five;
    for (int i = 0; i < 5; ++i) five.push_back(at({0, 0, 0}, 72.0f * float(i)));
    Solid leg = beam({0, 9.5f, 2}, {0, 6.5f, 27}, 4.4f, 3, {1, 0, 0});
    // The radius drops from 2.7 to 1.2 in the middle, so one turning gives a pair of wheels. Its
    // centre is 2.7 high, equal to the radius, which sets the wheels on the floor.
    leg.add(lathe({{-2.2f, 2.7f}, {-0.5f, 2.7f}, {-0.5f, 1.2f}, {0.5f, 1.2f}, {0.5f, 2.7f}, {2.2f, 2.7f}}, 12,
                  {0, 2.7f, 28}));
    it.copies(five, leg, black);
    it.add(rod({0, 8, 0}, {0, 26, 0}, 3, 12), black);
    it.add(rod({0, 24, 0}, {0, 42, 0}, 1.5f, 10), steel);
    it.add(block({0, 42, 0}, {22, 4, 24}, 1), black);
    it.add(cushion({0, 48, 1}, {50, 9, 49}, 4, 1.5f, 6), fabric);
    it.add(bent_pipe({{0, 42, -10}, {0, 42, -27}, {0, 66, -25}}, 1.8f, 7, 8), black);
    // The bend works on the cushion's own x and must come before the turn and the move. At the
    // edge, x 22.5, it brings the cushion about 4 forward, so the back curves around the sitter.
    it.add(cushion({}, {45, 50, 7}, 3.4f, 1.5f, 6)
               .shaped([](Vec3 p) { return p + Vec3(0, 0, 4 * p.x * p.x / 500); })
               .turned({1, 0, 0}, -8)
               .moved({0, 79.5f, -23}),
           fabric);
    for (float side : {-1.0f, 1.0f}) {
        it.add(bent_pipe({{side * 16, 42, 2}, {side * 28, 42, 2}, {side * 28, 64, 2}}, 1.3f, 5, 7), black);
        it.add(block({side * 28, 66, 3}, {5.5f, 3, 26}, 1.2f), black);
    }
    return it.file();
}
const Asset office_chair(prop("sf/cadeira_escritorio"), make_office_chair);

}  // namespace
}  // namespace standin
