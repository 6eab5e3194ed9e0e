// What stands on pavements and in parks.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Models street and park furniture out of blocks, lathed profiles and pipes. Thing sizes and the
// positions that finishes see are in metres, while solids and lettering are placed in centimetres,
// so masks have to convert. Finishes are built in layers, with lettering and marks wrapped round a
// base coat and ageing put on last where it is used, so that dirt also covers the print. Parts
// that repeat are modelled once about the origin and then set in place by transforms.
Bytes make_hydrant() {
    Thing it("hidrante", {0.35f, 0.8f, 0.35f});
    int red = it.finish(
        aged(coated({.color = {0.4f, 0.03f, 0.018f}, .gloss = 0.5f, .rust = 0.35f, .chips = 0.7f}, 501),
             {.dirt = 0.5f, .splash = 0.6f, .streaks = 0.5f}));
    int steel = it.finish(
        aged(coated({.color = {0.42f, 0.4f, 0.36f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.8f}, 502)));
    it.add(turned_up({{0, 15},
                      {3, 15},
                      {4, 13.5f},
                      {4.5f, 10},
                      {14, 9.2f},
                      {46, 9.2f},
                      {47, 11.5f},
                      {50, 11.5f},
                      {51, 10.4f},
                      {60, 10},
                      {67, 7.8f},
                      {71, 4.5f},
                      {72, 0}},
                     20),
           red);
    // The cap nut has five sides. It starts at 71, one below the top of the dome, so the two join
    // without a gap.
    it.add(turned_up({{71, 2.6f}, {77, 2.3f}, {80, 2.1f}, {80, 0}}, 5), red);
    for (float a : {0.0f, 60.0f, 120.0f, 180.0f, 240.0f, 300.0f})
        it.add(bolt(Vec3(0, 3, 13), {0, 1, 0}, 1.3f).turned({0, 1, 0}, a + 30), red);
    // An outlet is turned about the x axis and then yawed: -90 points the wide one to +z, 0 and
    // 180 point the small ones to either side. It starts at 6, inside the barrel's radius of 9.2.
    // The side ones end at 15.9 + 1.6 = 17.5, half of the 0.35 m given above.
    auto outlet = [&](float yaw, float out, float r, float y) {
        Solid s = lathe({{6, r * 0.85f},
                         {out - 5, r * 0.85f},
                         {out - 5, r * 1.12f},
                         {out - 1, r * 1.12f},
                         {out - 0.5f, r * 0.8f},
                         {out - 0.5f, 0}},
                        12);
        s.add(lathe({{out - 1, r * 0.42f}, {out + 1.6f, r * 0.38f}}, 5));
        it.add(s.turned({0, 1, 0}, yaw).moved({0, y, 0}), steel);
    };
    outlet(-90, 16, 5.6f, 36), outlet(0, 15.9f, 4.2f, 41), outlet(180, 15.9f, 4.2f, 41);
    it.image = 512;
    return it.file();
}
const Asset hydrant(prop("hidrante"), make_hydrant);

Bytes make_newspaper_box() {
    Thing it("caixa_jornal", {0.5f, 1.15f, 0.45f});
    Finish blue = coated({.color = {0.02f, 0.07f, 0.2f}, .gloss = 0.55f, .rust = 0.3f, .chips = 0.6f}, 511);
    Finish front = written(blue, Vec3(0.62f), "A NOITE", facing({0, 0, 1}, {0, 55, 21}), 5.8f, 0.2f);
    // Wraps the finish that already bears the front title, so both letterings end up in one
    // finish.
    front = written(front, Vec3(0.62f), "A NOITE", facing({1, 0, 0}, {25, 84, 0}), 4.8f, 0.2f);
    int paint = it.finish(aged(front, {.dirt = 0.5f, .splash = 0.5f, .streaks = 0.6f}));
    Finish page = moulded({0.5f, 0.48f, 0.42f}, 0.9f, 0.2f, 512);
    page = marked(page, moulded(Vec3(0.06f), 0.9f), [](const Spot& s) {  // columns of print and a picture
        // The position comes in metres, and the limits below are in cm. The tests run in order:
        // blank space for the title, then the picture, then print.
        float x = s.position.x * 100, y = s.position.y * 100;
        if (y > 95) return 0.0f;
        if (x > 0 && x < 13 && y > 78 && y < 90) return 0.75f;
        // Distance to the nearest column edge, in columns of 6.7 cm. At x = 6.7 it is 0 and stays
        // blank; at x = 3.35 it is 0.5 and takes ink. The limit of 0.06 leaves a gutter 0.8 cm
        // wide.
        float column = std::abs(x / 6.7f - std::round(x / 6.7f));
        // Lines of print repeat every 1 / 0.95 = 1.05 cm, and the lower half of each is inked.
        return column > 0.06f && y * 0.95f - std::floor(y * 0.95f) < 0.5f ? 0.45f : 0.0f;
    });
    int paper = it.finish(written(page, Vec3(0.03f), "A NOITE", facing({0, 0, 1}, {0, 97.5f, 18}), 4.4f, 0));
    int steel = it.finish(aged(zinc(513)));
    Solid body = block({0, 77, 0}, {50, 76, 41}, 1.5f);
    // The cutter spans z = 17 to 27 while the body's front is at 20.5, which leaves a recess 3.5
    // deep. The paper sits 0.2 before its back wall, so the two do not share a plane, and the
    // glass at 20 stays behind the front.
    body = cut(body, block({0, 86, 22}, {38, 40, 10}));
    it.add(body, paint);
    it.add(pane({0, 86, 17.2f}, {38, 40}), paper, 1.2f);
    MaterialPtr glass = plain_material("vidro", {0.6f, 0.66f, 0.66f}, 0.06f, 0, 0.16f);
    it.plain(pane({0, 86, 20}, {38, 40}), glass);
    // The window runs from 66 to 106. These bars are centred 0.8 outside it and are 2 high, so
    // they cover its edge by 0.2.
    for (float y : {65.2f, 106.8f}) it.add(block({0, y, 20.8f}, {42, 2, 1.6f}, 0.3f), steel);
    for (float x : {-20.0f, 20.0f}) it.add(block({x, 86, 20.8f}, {2, 43, 1.6f}, 0.3f), steel);
    it.add(bent_pipe({{-8, 63.5f, 20}, {-8, 63.5f, 22.6f}, {8, 63.5f, 22.6f}, {8, 63.5f, 20}}, 0.7f, 1.5f, 6),
           steel);
    it.add(block({16, 110, 20.6f}, {8, 5, 2}, 0.6f), steel);  // takes the coins
    // The post reaches 40 and the body starts at 39, so they overlap by 1.
    it.add(block({0, 20, 0}, {12, 40, 12}, 1), paint, 0.7f);
    it.add(block({0, 1.5f, 0}, {44, 3, 38}, 0.8f), paint, 0.7f);
    return it.file();
}
const Asset newspaper(prop("caixa_jornal"), make_newspaper_box);

Bytes make_telephone_box() {
    Thing it("cabine_tel", {0.92f, 2.45f, 0.92f});
    Finish red = coated({.color = {0.38f, 0.018f, 0.014f}, .gloss = 0.6f, .rust = 0.3f, .chips = 0.55f}, 521);
    Finish sign = red;
    // Each pass wraps the finish of the pass before, so the result holds all four signs. A plate
    // is marked before its word is written, or it would cover the letters.
    for (Vec3 out : {Vec3(0, 0, 1), Vec3(0, 0, -1), Vec3(1, 0, 0), Vec3(-1, 0, 0)}) {
        // Captured by value, because the mask is called after this pass of the loop, when a
        // reference to out would no longer be valid.
        sign = marked(sign, moulded({0.6f, 0.58f, 0.5f}, 0.4f, 0.3f), [=](const Spot& s) {
            Vec3 q = s.position;
            // away is the distance from the axis towards this face and side the distance along it:
            // for out = +z they are z and |x|. The test on the normal further down keeps the plate
            // off the bevels and the undersides.
            float away = glm::dot(q, out), side = std::abs(q.x * out.z - q.z * out.x);
            return away > 0.43f && side < 0.29f && std::abs(q.y - 2.185f) < 0.055f &&
                           glm::dot(s.normal, out) > 0.8f
                       ? 1.0f
                       : 0.0f;
        });
        sign = written(sign, Vec3(0.03f), "TELEFONE", facing(out, out * 45.0f + Vec3(0, 218.5f, 0)), 6.2f,
                       0.05f);
    }
    int paint = it.finish(aged(sign, {.dirt = 0.45f, .splash = 0.5f, .streaks = 0.5f}));
    int dark = it.finish(moulded(Vec3(0.02f), 0.5f, 0.5f, 522)), steel = it.finish(metal(Vec3(0.5f), 0.35f));
    it.add(block({0, 4, 0}, {92, 8, 92}, 1), it.finish(aged(concrete())), 0.6f);
    it.copies(corners(38.5f, 38.5f, 0), block({0, 112, 0}, {11, 208, 11}, 1), paint);
    it.add(block({0, 218, 0}, {90, 17, 90}, 1.2f), paint);
    it.add(block({0, 228.5f, 0}, {92, 4, 92}, 1), paint);
    it.add(pane({0, 209.4f, 0}, {68, 68}, {0, -1, 0}), paint, 0.4f);
    Solid dome = ball({0, 228, 0}, {52, 17, 52}, 20);
    // Trims the flattened ball to a square of 84 and drops what lies below 230. The cut edge is
    // hidden in the slab, which reaches 230.5, and the top comes to 228 + 17 = 245.
    it.add(common(dome, block({0, 239, 0}, {84, 18, 84})), paint, 0.8f);
    // Three glazed sides and a door: bars of eight rows.
    Solid grid;
    for (float x : {-32.5f, -13.0f, 13.0f, 32.5f})
        grid.add(block({x, 118, 0}, {std::abs(x) > 20 ? 3.4f : 2.2f, 184, 3}));
    // Nine bars bound eight rows of 22.8, from 26.5 up to 208.9. The first and last are thicker,
    // and a depth of 2.8 against 3 keeps their faces off those of the uprights.
    for (int i = 0; i <= 8; ++i)
        grid.add(block({0, 26.5f + 22.8f * float(i), 0}, {64, i % 8 ? 2.0f : 4.5f, 2.8f}));
    grid.add(block({0, 17, 0}, {66, 16, 3}));
    // The grid is modelled facing +z at the origin, and these transforms set it 40 out on three
    // sides. The glass uses the same list, so it follows if a side is moved. The fourth side, -z,
    // gets a solid wall.
    std::vector<Transform> sides{facing({0, 0, 1}, {0, 0, 40}), facing({1, 0, 0}, {40, 0, 0}),
                                 facing({-1, 0, 0}, {-40, 0, 0})};
    it.copies(sides, grid, paint);
    MaterialPtr glass = plain_material("vidro", {0.55f, 0.62f, 0.6f}, 0.05f, 0, 0.2f);
    for (const Transform& t : sides) {
        it.plain(pane({0, 118, 0}, {66, 184}).placed(t), glass);
        // A second pane facing the other way, so that the glass also shows from inside.
        it.plain(pane({0, 118, 0}, {66, 184}, {0, 0, -1}).placed(t), glass);
    }
    it.add(block({0, 112, -40}, {70, 206, 4}), paint, 0.7f);
    it.add(block({27, 112, 42.4f}, {3, 15, 2}, 0.5f), steel);
    // The telephone within.
    it.add(block({0, 140, -34}, {34, 62, 9}, 1.5f), dark);
    it.add(block({5, 150, -27}, {18, 30, 6}, 1.5f), steel);
    it.add(block({-10, 152, -26}, {5, 22, 5}, 2), dark, 1.3f);
    // The cord leaves the lower end of the handset at 152 - 11 = 141, hangs to about 112 and comes
    // up again to the telephone.
    it.add(pipe(curve({{-10, 141, -26}, {-12, 122, -22}, {-2, 112, -25}, {3, 134, -27}}, 4), 0.7f, 6), steel);
    it.add(block({0, 106, -30}, {50, 2.4f, 17}, 0.5f), dark);
    return it.file();
}
const Asset telephone(prop("pacote2/cabine_tel"), make_telephone_box);

Bytes make_bench() {
    Thing it("banco_madeira", {1.6f, 0.85f, 0.6f});
    int wood =
        it.finish(aged(timber({{0.34f, 0.19f, 0.09f}, {0.16f, 0.08f, 0.035f}, {1, 0, 0}, 0.45f, 0.25f}, 531),
                       {.dirt = 0.45f, .splash = 0.2f}));
    int iron = it.finish(aged(
        coated({.color = Vec3(0.022f, 0.028f, 0.025f), .gloss = 0.45f, .rust = 0.4f, .chips = 0.6f}, 532)));
    // Raised for each board, so that no two slats share a seed.
    uint32_t seed = 3;
    for (int i = 0; i < 5; ++i)
        it.add(
            board({0, 43.5f + (i == 4 ? -1.2f : 0), -12 + 9.2f * float(i)}, {160, 3.2f, 7.6f}, ++seed, 0.15f),
            wood);
    for (int i = 0; i < 4; ++i) {
        float y = 54 + 9.3f * float(i);
        it.add(board({}, {160, 7.4f, 3}, ++seed, 0.15f)
                   .turned({1, 0, 0}, -15)
                   .moved({0, y, -19.5f - (y - 54) * 0.27f}),
               wood);
    }
    // Cast legs that run on into the back and the arm rest.
    Solid leg =
        pipe(curve({{0, 0, -29}, {0, 13, -23}, {0, 30, -17}, {0, 41, -17}, {0, 60, -21.5f}, {0, 84, -28}}, 3),
             2, 6);
    leg.add(pipe(curve({{0, 0, 27}, {0, 12, 22}, {0, 28, 23}, {0, 40, 28}}, 3), 2, 6));
    leg.add(block({0, 40.3f, 5}, {3.4f, 3, 46}, 0.5f));
    leg.add(pipe(curve({{0, 40, 26}, {0, 55, 28}, {0, 63, 24}, {0, 64, 8}, {0, 62, -10}, {0, 64, -22}}, 3),
                 1.8f, 6));
    leg.add(pipe(curve({{0, 14, -22}, {0, 23, -8}, {0, 25, 6}, {0, 14, 21}}, 3), 1.2f, 6));
    // The second copy is a mirror image, so both ends face outward in the same way.
    it.copies({at({66, 0, 0}), mirrored_at({-66, 0, 0})}, leg, iron);
    return it.file();
}
const Asset bench(prop("banco_madeira"), make_bench);

Bytes make_picnic_table() {
    Thing it("mesa_piquenique", {1.8f, 0.78f, 1.6f});
    Timber old{{0.4f, 0.27f, 0.15f}, {0.2f, 0.12f, 0.06f}, {1, 0, 0}, 0.7f};
    int wood = it.finish(aged(timber(old, 541), {.dirt = 0.5f, .splash = 0.2f, .moss = 0.2f}));
    // The grain of the legs slants in the plane they lean in. The vector has length 1, as 0.36 +
    // 0.64 = 1.
    old.along = {0, 0.6f, 0.8f};
    int legs = it.finish(aged(timber(old, 542), {.dirt = 0.6f, .splash = 0.7f}));
    uint32_t seed = 3;
    for (int i = 0; i < 5; ++i)
        it.add(board({0, 75.8f, -30 + 15.0f * float(i)}, {180, 4, 13.8f}, ++seed, 0.25f), wood);
    for (float side : {-1.0f, 1.0f})
        for (float z : {58.0f, 72.6f}) it.add(board({0, 44, side * z}, {180, 4, 13.6f}, ++seed, 0.25f), wood);
    for (float x : {-62.0f, 62.0f}) {
        for (float side : {-1.0f, 1.0f})
            it.add(beam({x, 0, side * 56}, {x, 74, side * 20}, 4.4f, 11, {1, 0, 0}, ++seed), legs);
        // Points from the legs towards the middle of the table. Its 4.2 is half of a leg's 4.4
        // plus half of a bearer's 4, so the bearers lie flat against the legs.
        float in = x > 0 ? -4.2f : 4.2f;
        it.add(board({x + in, 39, 0}, {4, 11, 154}, ++seed, 0.2f), legs);
        it.add(board({x + in, 70, 0}, {4, 9, 68}, ++seed, 0.2f), legs);
        it.add(beam({x + in * 1.5f, 41, 0}, {x + in * 8, 72, 0}, 8, 4, {0, 0, 1}, ++seed), legs);
    }
    return it.file();
}
const Asset picnic(prop("mesa_piquenique"), make_picnic_table);

}  // namespace
}  // namespace standin
