// What soldiers carry and leave lying: torch, armour plate, first-aid case, syringe, tape. The game shows them larger
// than they are, so they are drawn at that size.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

Bytes make_torch() {
    Thing it("lanterna", {0.014f, 0.055f, 0.014f});
    // Ties the drawing to the size above: the teeth end at 29.85 cm, and 29.85 / 5.4 = 5.5 cm, the
    // 0.055 m of height. A longer torch needs one of the two changed as well.
    it.drawn = 5.4f;
    it.wear = 0.0022f;
    Finish black = coated({.color = Vec3(0.016f, 0.017f, 0.018f),
                           .gloss = 0.45f,
                           .rust = 0,
                           .chips = 0.85f,
                           .below = Vec3(0.34f)},
                          2001);
    Finish knurled = [black](const Spot& s) {  // diamonds round the grip
        Paint out = black(s);
        // One turn takes the angle term through 14 pi = 43.98, so close to a whole 44 that the
        // diamonds meet where atan2 jumps.
        const float a = float(exact::atan2(s.position.z, s.position.x)) * 7.0f, y = s.position.y * 200;
        const float u = a + y, v = a - y;
        // Whole values of u and v are two sets of slanting lines. The distance to the nearest of
        // them is 0 in a groove and at most 0.5 amid a diamond, and it drives both height and
        // colour.
        const float ridge = std::min(std::abs(u - std::round(u)), std::abs(v - std::round(v)));
        out.height += smoothstep(0.0f, 0.3f, ridge) * 0.0008f;
        out.color = lerp(out.color * 0.6f, out.color * 1.5f + 0.01f, smoothstep(0.0f, 0.45f, ridge));
        return out;
    };
    const int metal_black = it.finish(black), grip = it.finish(knurled),
              bright = it.finish(metal(Vec3(0.75f), 0.16f, 0.2f, 2002)),
              rubber = it.finish(black_rubber(2003)), lit = it.finish([](const Spot&) {
                  return Paint{{0.95f, 0.86f, 0.5f}, 0.3f, 0, 0};
              });
    it.add(turned_up(
               {{0.6f, 0}, {0.6f, 2.35f}, {0.9f, 2.6f}, {3, 2.6f}, {3.3f, 2.3f}, {3.8f, 2.3f}, {4.1f, 2.55f}},
               32),
           metal_black);
    it.add(turned_up({{0, 0}, {0, 1.35f}, {0.3f, 1.6f}, {0.7f, 1.6f}}, 20), rubber);
    // Starts at the point where the tail ends and stops where the head begins. The pieces are open
    // there, so a changed end must be changed in its neighbour too.
    it.add(turned_up({{4.1f, 2.55f}, {17, 2.55f}, {17.3f, 2.3f}, {18, 2.3f}}, 32), grip, 1.5f);
    // A head with fins that cool it, and a bezel with teeth.
    std::vector<Vec2> head{{18, 2.3f}, {18.3f, 2.7f}};
    // Each fin is 0.5 wide with a groove after it, 0.95 from one to the next. The last groove ends
    // at 22.35, just before the 22.6 that follows; a fifth fin would run past it.
    for (int i = 0; i < 4; ++i) {
        const float y = 18.6f + 0.95f * float(i);
        head.insert(head.end(), {{y, 3.2f}, {y + 0.5f, 3.2f}, {y + 0.55f, 2.75f}, {y + 0.9f, 2.75f}});
    }
    head.insert(head.end(),
                {{22.6f, 3.0f}, {24, 3.75f}, {28.8f, 3.75f}, {29, 3.5f}, {28.9f, 3.1f}, {28.4f, 3.05f}});
    it.add(turned_up(head, 36), metal_black);
    // The reflector goes on from the last point of the head, down and in to the axis, so that it
    // lines the inside of the bezel. The lamp stands on its floor at 25.2.
    it.add(turned_up({{28.4f, 3.05f}, {26.2f, 1.8f}, {25.2f, 0.7f}, {25.2f, 0}}, 32), bright);
    it.add(turned_up({{25.2f, 0.62f}, {25.5f, 0.6f}, {25.5f, 0}}, 10), lit);
    std::vector<Transform> teeth;
    for (int i = 0; i < 6; ++i) teeth.push_back(at({}, 60.0f * float(i)));
    // One tooth is drawn at z = 3.4 and set six times round the axis. It spans 3.09 to 3.71,
    // within the rim, and starts at 28.55, below the rim's top at 29, so it is rooted in the
    // metal.
    it.copies(teeth, block({0, 29.2f, 3.4f}, {1.9f, 1.3f, 0.62f}, 0.12f), metal_black);
    // The pane lies above the reflector's edge at 28.4 and below the rim at 29, so the teeth and
    // rim stand proud of it.
    it.plain(turned_up({{28.55f, 3.05f}, {28.6f, 0}}, 24),
             plain_material("vidro", {0.75f, 0.83f, 0.9f}, 0.04f, 0, 0.22f));
    // The clip.
    it.add(block({0, 11, 3.25f}, {1.5f, 11.5f, 0.22f}, 0.06f)
               .add(block({0, 16.7f, 2.9f}, {1.5f, 0.7f, 0.9f}, 0.06f)),
           bright);
    it.image = 512;
    it.most = 4500;
    return it.file();
}
const Asset torch(prop("lanterna"), make_torch);

Bytes make_plate() {
    Thing it("placa_colete", {0.25f, 0.32f, 0.03f});
    it.wear = 0.004f;
    Finish cover = cloth({0.17f, 0.145f, 0.095f}, 0.25f, 2011);
    Finish sewn = [cover](const Spot& s) {  // a seam round the rim
        Paint out = cover(s);
        // Folded about the middle of the plate, 0.16 m up, so that one quarter serves for all
        // four.
        const Vec2 p(std::abs(s.position.x), std::abs(s.position.y - 0.16f));
        // Distance inward from the nearest of side, top or bottom, and slanting corner; 0.707
        // turns the sum x + y into a true distance from that slant.
        const float in = std::min({0.125f - p.x, 0.16f - p.y, (0.235f - p.x - p.y) * 0.707f});
        // Runs along whichever edge is nearer by this test, 190 stitches to the metre: 5.3 mm
        // each, of which 0.7 is thread and the rest a gap.
        const float along = (p.x > p.y ? s.position.y : s.position.x) * 190;
        const float seam = smoothstep(0.0016f, 0.0006f, std::abs(in - 0.013f));
        // The dip is wider than the thread, 4 mm to either side, and does not break between
        // stitches, so the cloth looks drawn in all along the seam.
        out.height -= 0.0012f * smoothstep(0.004f, 0.0f, std::abs(in - 0.013f));
        out.color = lerp(out.color, Vec3(0.27f, 0.24f, 0.17f),
                         seam * (along - std::floor(along) < 0.7f ? 0.8f : 0.0f));
        return out;
    };
    // The patch is 13.2 cm wide and spans heights 16.6 to 23.4 on the front only; the lettering at
    // 21.5 and 18.3 has to stay within it.
    Finish label = marked(sewn, moulded({0.4f, 0.39f, 0.35f}, 0.6f, 0.6f, 2012), [](const Spot& s) {
        return s.normal.z > 0.5f && std::abs(s.position.x) < 0.066f && std::abs(s.position.y - 0.2f) < 0.034f
                   ? 1.0f
                   : 0.0f;
    });
    // Each call wraps the finish before it, so the words lie on the patch, and the ageing that
    // comes last covers both.
    label = written(label, Vec3(0.03f), "PLACA", facing({0, 0, 1}, {0, 21.5f, 1}), 2.2f, 0.15f);
    label = written(label, Vec3(0.03f), "NÍVEL IV", facing({0, 0, 1}, {0, 18.3f, 1}), 1.5f, 0.15f);
    const int front = it.finish(aged(label, {.dirt = 0.45f, .splash = 0, .streaks = 0}));
    // The flat faces are divided because the bend below moves points only; without points in
    // between, the plate could not curve.
    Solid plate = divided(extrude(outline({{-12.5f, 0, 1.2f},
                                           {12.5f, 0, 1.2f},
                                           {12.5f, 24, 1.5f},
                                           {6.5f, 32, 1.5f},
                                           {-6.5f, 32, 1.5f},
                                           {-12.5f, 24, 1.5f}},
                                          30),
                                  -0.85f, 0.85f, 0.35f),
                          3.2f);
    it.add(plate.shaped([](Vec3 p) {
        // Bends the plate round the chest: the middle comes forward 0.65 cm and the sides go back
        // as much, with +0.325 at x = 6.25. The 1.3 of bend and 1.7 of thickness make the 3 cm of
        // depth given above.
        p.z += 0.65f - 1.3f * (p.x / 12.5f) * (p.x / 12.5f);
        return p;
    }),
           front);
    it.image = 512;
    it.most = 3000;
    return it.file();
}
const Asset plate_asset(prop("placa_colete"), make_plate);

Bytes make_first_aid() {
    Thing it("kit_medico", {0.28f, 0.098f, 0.2f});
    it.wear = 0.003f;
    Finish red = moulded({0.3f, 0.022f, 0.016f}, 0.42f, 0.8f, 2021);
    Finish cross = marked(red, moulded({0.62f, 0.6f, 0.56f}, 0.45f, 0.7f, 2022), [](const Spot& s) {
        // The cross is centred at z = -0.6 cm, the same shift the shells get below; move both or
        // it sits off centre.
        const float x = std::abs(s.position.x), z = std::abs(s.position.z + 0.006f);
        return s.normal.y > 0.6f && ((x < 0.017f && z < 0.051f) || (x < 0.051f && z < 0.017f)) ? 1.0f : 0.0f;
    });
    cross = written(cross, Vec3(0.6f, 0.58f, 0.54f), "PRIMEIROS SOCORROS", facing({0, 0, 1}, {0, 3.1f, 9}),
                    1.35f, 0.25f);
    const int shell = it.finish(aged(cross, {.dirt = 0.4f, .splash = 0, .streaks = 0})),
              dark = it.finish(moulded(Vec3(0.02f), 0.5f, 0.7f, 2023)),
              steel = it.finish(metal(Vec3(0.5f), 0.35f, 0.5f, 2024));
    // Two shells with a seal between them, stiffened by ribs.
    auto half = [](float y0, float y1) {
        // The shape is drawn flat and extruded along z; the matrix turns that depth into height,
        // so y0 and y1 are heights above the ground.
        return extrude(rounded_rect({}, {28, 17.6f}, 2.2f, 22.5f), y0, y1, 0.55f)
            .placed({Mat3(1, 0, 0, 0, 0, -1, 0, 1, 0), Vec3(0, 0, -0.6f)});
    };
    it.add(half(0, 5.2f), shell), it.add(half(5.6f, 9.3f), shell);
    // Fills the gap between the shells, 5.2 to 5.6, and overlaps each by 0.2. Being 1 cm smaller
    // across, it shows as a sunken dark line.
    it.add(extrude(rounded_rect({}, {27, 16.6f}, 2, 22.5f), 5, 5.8f)
               .placed({Mat3(1, 0, 0, 0, 0, -1, 0, 1, 0), Vec3(0, 0, -0.6f)}),
           dark);
    it.add(extrude(rounded_rect({}, {21, 11.6f}, 1.5f, 22.5f), 9.2f, 9.8f, 0.35f)
               .placed({Mat3(1, 0, 0, 0, 0, -1, 0, 1, 0), Vec3(0, 0, -0.6f)}),
           shell, 1.4f);
    // The ribs end at z = 8.45, a quarter of a centimetre in front of the shells' face at 8.2.
    for (const float x : {-12.2f, 12.2f}) it.add(block({x, 4.6f, 0}, {1.2f, 8, 16.9f}, 0.3f), shell);
    for (const float x : {-8.8f, 8.8f}) {
        // Heights 3.8 to 7.4 make the latch bridge the seam between the shells.
        it.add(block({x, 5.6f, 8.5f}, {2.6f, 3.6f, 0.8f}, 0.2f), dark);
        it.add(block({x, 6.5f, 8.9f}, {1.6f, 0.6f, 0.5f}, 0.12f), steel);
    }
    it.add(bent_pipe({{-5, 5, 8.2f}, {-5, 5, 9.5f}, {5, 5, 9.5f}, {5, 5, 8.2f}}, 0.5f, 0.9f, 8), dark);
    it.image = 512;
    it.most = 3000;
    return it.file();
}
const Asset first_aid(prop("kit_medico"), make_first_aid);

Bytes make_syringe() {
    Thing it("item_seringa", {0.045f, 0.19f, 0.045f});
    // Drawn 2.9 times as large: the needle's tip at 55.1 cm gives the 0.19 m above, and the
    // flange's 13 cm the 0.045.
    it.drawn = 2.9f;
    it.wear = 0.002f;
    const int white = it.finish(moulded({0.6f, 0.61f, 0.6f}, 0.35f, 0.4f, 2031)),
              steel = it.finish(metal(Vec3(0.7f), 0.18f, 0.3f, 2032)), black = it.finish(black_rubber(2033)),
              green = it.finish(moulded({0.035f, 0.27f, 0.17f}, 0.35f, 0.5f, 2034)),
              serum = it.finish([](const Spot&s) {
                  return Paint{lerp(Vec3(0.04f, 0.42f, 0.28f), Vec3(0.09f, 0.66f, 0.46f),
                                    lumps(s.position * 40.0f, 3)),
                               0.12f, 0, 0};
              });
    // Thumb rest, plunger, finger flange.
    it.add(turned_up({{0, 0}, {0, 3.6f}, {0.5f, 4.1f}, {1.1f, 4.1f}, {1.5f, 3.6f}, {1.5f, 0}}, 28), white);
    it.add(block({0, 9, 0}, {4.2f, 15, 0.7f}, 0.1f).add(block({0, 9, 0}, {0.7f, 15, 4.2f}, 0.1f)), white);
    // The two bars cross, and the second is 0.1 lower on top and 0.1 higher beneath, so their
    // faces do not share a plane and flicker.
    it.add(extrude(rounded_rect({}, {13, 6}, 2.8f, 22.5f), 14.4f, 15.5f, 0.3f).turned({1, 0, 0}, -90), green);
    it.add(extrude(rounded_rect({}, {6, 13}, 2.8f, 22.5f), 14.5f, 15.4f, 0.3f).turned({1, 0, 0}, -90), green);
    it.add(turned_up({{17.5f, 0},
                      {17.5f, 2.5f},
                      {18.2f, 2.62f},
                      {18.8f, 2.3f},
                      {19.4f, 2.62f},
                      {20, 2.5f},
                      {20.8f, 0}},
                     24),
           black);
    // Starts at 20.2, inside the stopper, which ends at 20.8, and keeps to a radius of 2.45, clear
    // of the glass at 2.9.
    it.add(turned_up({{20.2f, 0}, {20.2f, 2.45f}, {36.6f, 2.45f}, {37.6f, 1.2f}, {37.6f, 0}}, 24), serum);
    // The glass with its scale, the hub and the needle.
    Solid scale;
    // Eleven thin discs, 1.5 apart from 20.8 to 35.8. Their radius of 2.96 brings the edge just
    // outside the glass.
    for (int i = 0; i < 11; ++i)
        scale.add(extrude(circle({}, 2.96f, 24), 0, 0.16f)
                      .turned({1, 0, 0}, -90)
                      .moved({0, 20.8f + 1.5f * float(i), 0}));
    // Keeps of every disc only what lies within 1.3 cm of the middle at the front, which leaves
    // short marks. It must follow the loop, since it cuts all of them at once.
    scale = common(scale, block({0, 28, 2.6f}, {2.6f, 20, 1.6f}));
    it.plain(scale, plain_material("escala", Vec3(0.02f), 0.6f));
    it.plain(turned_up({{15.4f, 2.9f}, {37, 2.9f}, {38.3f, 1.3f}, {39, 1.3f}}, 28),
             plain_material("vidro", {0.75f, 0.86f, 0.84f}, 0.05f, 0, 0.25f));
    // The hub begins at 38.6 and is wider than the glass, which ends at 39, so it closes over the
    // open end.
    it.add(
        turned_up({{38.6f, 0}, {38.6f, 1.5f}, {40.2f, 1.5f}, {40.6f, 1.1f}, {42.5f, 0.7f}, {42.8f, 0}}, 20),
        green);
    // The needle starts at 42, inside the hub's tip at 42.8.
    it.add(rod({0, 42, 0}, {0, 55.1f, 0}, 0.2f, 8), steel);
    it.image = 512;
    it.most = 4000;
    return it.file();
}
const Asset syringe(prop("sf/item_seringa"), make_syringe);

Bytes make_tape() {
    Thing it("esparadrapo", {0.07f, 0.025f, 0.07f});
    it.wear = 0.001f;
    Finish turns = cloth({0.5f, 0.44f, 0.35f}, 0.1f, 2041);
    const int roll = it.finish([turns](const Spot& s) {
        Paint out = turns(s);
        // 1400 turns to the metre, so the 1.5 cm between core and rim shows 21 layers of tape.
        const float r = glm::length(Vec2(s.position.x, s.position.z)) * 1400;
        // Only the flat sides show layers: the factor is 0.75 in the middle of a layer and 0.95
        // where two meet.
        if (std::abs(s.normal.y) > 0.7f) out.color *= 0.75f + 0.4f * std::abs(r - std::floor(r) - 0.5f);
        return out;
    });
    // The profile returns to its first point and never touches the axis, which leaves the hole
    // open.
    it.add(turned_up({{0, 2}, {0, 3.5f}, {2.5f, 3.5f}, {2.5f, 2}, {0, 2}}, 32), roll);
    // The core overlaps the tape by 0.02 and stops 0.1 short of each side, so no two faces
    // coincide.
    it.add(turned_up({{0.1f, 1.85f}, {0.1f, 2.02f}, {2.4f, 2.02f}, {2.4f, 1.85f}, {0.1f, 1.85f}}, 24),
           it.finish(carton(2042)));
    it.image = 256;
    return it.file();
}
const Asset tape(prop("esparadrapo"), make_tape);

}  // namespace
}  // namespace standin
