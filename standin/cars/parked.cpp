// Cars that somebody left at the kerb: a small saloon, an old off-road car, a delivery van.
#include "engine/base/exact.h"
#include "standin/cars/kit/car.h"

namespace standin {
namespace {

constexpr Vec3 kX{1, 0, 0}, kZ{0, 0, 1};

// Numbers handed back by Thing::finish. The order counts, as trim fills the struct by position.
struct Trim {
    int chrome, black, lamp, red, amber, plate;
};
// Registers the small parts' finishes and uses the seeds from seed to seed + 5. The number is
// written about front_plate, so the caller has to put its front plate on that very point, as the
// makers below do.
Trim trim(Thing& it, const char* number, Vec3 front_plate, uint32_t seed) {
    Finish white = written(moulded(Vec3(0.5f), 0.35f, 0.4f, seed), Vec3(0.02f), number,
                           facing(kZ, front_plate), 5.4f, 0);
    return {it.finish(aged(metal(Vec3(0.5f), 0.25f, 0.4f, seed + 1), {.dirt = 0.6f, .splash = 0.5f})),
            it.finish(aged(moulded(Vec3(0.02f), 0.6f, 0.7f, seed + 2), {.dirt = 0.5f, .splash = 0.5f})),
            it.finish(aged(moulded({0.5f, 0.52f, 0.52f}, 0.08f, 0.1f, seed + 3), {.dirt = 0.4f})),
            it.finish(aged(moulded({0.3f, 0.012f, 0.01f}, 0.15f, 0.2f, seed + 4), {.dirt = 0.4f})),
            it.finish(aged(moulded({0.55f, 0.17f, 0.01f}, 0.15f, 0.2f, seed + 5), {.dirt = 0.4f})),
            it.finish(white)};
}

// The list follows the order of CarSkins. It takes seed to seed + 2; the makers space their base
// numbers so that this range and trim's don't meet, for example 1202 to 1204 and 1206 to 1211.
CarSkins skins(Thing& it, Finish body, uint32_t seed) {
    return {
        it.finish(body),
        it.finish(aged(moulded(Vec3(0.014f), 0.9f, 0.2f, seed), {.dirt = 0.9f})),
        it.finish(aged(dark_glass(0.45f), {.dirt = 0.4f, .streaks = 0.2f})),
        it.finish(moulded(Vec3(0.03f), 0.8f, 0.4f, seed + 1)),
        it.finish(aged(black_rubber(), {.dirt = 0.8f, .splash = 0.6f})),
        it.finish(aged(coated({.color = Vec3(0.3f), .gloss = 0.5f, .rust = 0.5f, .chips = 0.5f}, seed + 2),
                       {.dirt = 0.8f}))};
}

// No ageing here: the makers first add joints, panels or lettering and then age the lot, so that
// dirt lies over the gaps and letters too.
Finish car_paint(Vec3 color, float rust, uint32_t seed) {
    return coated({.color = color, .gloss = 0.75f, .rust = rust, .chips = 0.3f}, seed);
}
const Age kKerb{.dirt = 0.5f, .splash = 0.75f, .streaks = 0.35f};

// The lathe turns about x; the quarter turn brings the domed end round to +z, toward the front.
Solid round_lamp(Vec3 p, float r) {
    return lathe({{-3, r}, {1, r}, {2.4f, r * 0.7f}, {3, 0}}, 16).turned({0, 1, 0}, -90).moved(p);
}
// The profile closes on its first point, which leaves a hole of radius r. Given the same r, the
// ring fits round a round_lamp.
Solid ring(Vec3 p, float r) {
    return lathe({{-2, r}, {-2, r + 1.4f}, {2, r + 1.4f}, {2.2f, r}, {-2, r}}, 16)
        .turned({0, 1, 0}, -90)
        .moved(p);
}

Bytes make_saloon() {
    // The size here is in metres while the shapes are in centimetres: 1.42 stands against a roof
    // at 141.5.
    Thing it("lada", {1.62f, 1.42f, 4.1f});
    it.image = 1536;
    it.crease = 34;
    // The cabin's values are read by position: belt, roof, windscreen foot and head, rear foot and
    // head, half widths low and high. The two side windows stop at -20 and -27, which leaves a
    // pillar 7 wide.
    CarShape car{
        .top = {{-198, 74},
                {-195, 88},
                {-188, 93},
                {-120, 95},
                {62, 95},
                {80, 92},
                {178, 85},
                {190, 82},
                {195, 76},
                {197, 66}},
        .half = {{-198, 72}, {-190, 77}, {-140, 79.5f}, {20, 80.5f}, {140, 79}, {188, 76}, {197, 71}},
        .bottom = {{-198, 44}, {-188, 32}, {-170, 25}, {165, 24}, {188, 31}, {197, 44}},
        .cabin = {94, 141.5f, 78, 28, -122, -86, 75, 62},
        .windows = {{{58, 98}, {26, 131}, {-20, 133}, {-20, 98}},
                    {{-27, 98}, {-27, 133}, {-70, 131}, {-96, 98}}},
        .front_axle = 121,
        .rear_axle = -121,
        .wheel = 29,
        .tyre = 16};
    // The front door's line and the rear door's share the edge at -23, within the pillar between
    // the windows. The rear door's slant from (-82, 27) to (-96, 62) passes about 35.5 from the
    // axle's centre, just outside the arch of 29 + 5.5 = 34.5. Move the axle or change the wheel
    // and the slant has to follow. On top, bonnet and boot end on their first point to close the
    // loop.
    Finish paint = jointed(car_paint({0.33f, 0.27f, 0.15f}, 0.45f, 1201),
                           {{{74, 92}, {76, 40}, {70, 27}, {-20, 27}, {-23, 92}},
                            {{-23, 92}, {-23, 27}, {-82, 27}, {-96, 62}, {-100, 92}},
                            {{-190, 71}, {190, 71}}},
                           {{{-68, 70}, {-66, 186}, {66, 186}, {68, 70}, {-68, 70}},
                            {{-64, -128}, {-64, -190}, {64, -190}, {64, -128}, {-64, -128}}});
    CarSkins skin = skins(it, aged(paint, kKerb), 1202);
    Trim t = trim(it, "KZP 4817", {0, 41, 205}, 1206);
    add_car(it, car, skin, Wheels::sound);
    // Grille with two pairs of lamps, bumpers, tail lamps.
    it.add(block({0, 68, 196.5f}, {134, 15, 2.5f}, 0.5f), t.black);
    // Six bars from 63 to 73.5 keep within the black panel, which spans 60.5 to 75.5, and stand
    // 0.75 out from it.
    for (int i = 0; i < 6; ++i) it.add(block({0, 63 + 2.1f * float(i), 198}, {72, 0.8f, 1}), t.chrome, 0.6f);
    // The lamps are 15 apart and the rings 14.8 across, so the pair just doesn't touch.
    for (float side : {-1.0f, 1.0f})
        for (float x : {43.0f, 58.0f})
            it.add(round_lamp({side * x, 68, 197.5f}, 6), t.lamp),
                it.add(ring({side * x, 68, 198}, 6), t.chrome);
    // One path serves front and rear, since end only changes the sign of z; the tips run back to
    // 168 to hold the bar against the flanks.
    for (float end : {-1.0f, 1.0f}) {
        it.add(
            bent_pipe({{-79, 49, end * 168}, {-79, 49, end * 202}, {79, 49, end * 202}, {79, 49, end * 168}},
                      4.5f, 9, 8),
            t.chrome);
        for (float x : {-42.0f, 42.0f}) it.add(block({x, 50, end * 204}, {5, 13, 4}, 1), t.black);
    }
    for (float side : {-1.0f, 1.0f}) {
        it.add(block({side * 61, 72, -198}, {20, 13, 3}, 0.6f), t.red);
        it.add(block({side * 70, 72, -198.4f}, {6, 13, 3}, 0.6f), t.amber);
        it.add(block({side * 84, 99, 62}, {9, 8, 3}, 1), t.black);
        for (float z : {-12.0f, -88.0f}) it.add(block({side * 80.6f, 82, z}, {2, 2.4f, 11}, 0.6f), t.chrome);
        it.add(rod({side * 8, 96.5f, 76}, {side * 52, 98, 71}, 0.7f, 5), t.black);
    }
    // One block serves for both plates. The first place repeats the point given to trim, the
    // second is turned by 180 to face the rear.
    it.copies({at({0, 41, 205}), at({0, 60, -199}, 180)}, block({}, {40, 12, 1}), t.plate, 1.5f);
    return it.file();
}
// Built during static initialisation. The maker is handed over as a function, not called on this
// line.
const Asset saloon(prop("sf/lada"), make_saloon);

Bytes make_off_road() {
    Thing it("cherokee", {1.85f, 1.75f, 4.35f});
    it.image = 1536;
    it.crease = 34;
    // The rear foot and head of the cabin lie only 10 apart, at -203 and -193, so the tail is
    // nearly upright and the roof runs almost to the end of the body.
    CarShape car{.top = {{-206, 98},
                         {-202, 112},
                         {-190, 114},
                         {58, 114},
                         {74, 112},
                         {188, 107},
                         {200, 104},
                         {205, 98},
                         {206, 84}},
                 .half = {{-206, 82}, {-198, 86}, {-140, 88}, {20, 88.5f}, {140, 87}, {196, 85}, {206, 82}},
                 .bottom = {{-206, 56}, {-196, 48}, {-170, 40}, {165, 40}, {192, 48}, {206, 56}},
                 .cabin = {113, 169, 76, 38, -203, -193, 83, 72},
                 .windows = {{{54, 117}, {32, 159}, {-18, 160}, {-18, 117}},
                             {{-25, 117}, {-25, 160}, {-92, 160}, {-92, 117}},
                             {{-100, 117}, {-100, 160}, {-182, 158}, {-186, 117}}},
                 .front_axle = 129,
                 .rear_axle = -129,
                 .wheel = 37,
                 .tyre = 22};
    Vec3 green{0.035f, 0.065f, 0.05f};
    // The doors part at -21.5, halfway between the windows' edges at -18 and -25.
    Finish side = jointed(car_paint(green, 0.4f, 1221),
                          {{{70, 112}, {72, 56}, {66, 43}, {-20, 43}, {-21.5f, 112}},
                           {{-21.5f, 112}, {-21.5f, 43}, {-78, 43}, {-94, 76}, {-96, 112}}},
                          {{{-76, 78}, {-75, 198}, {75, 198}, {76, 78}, {-76, 78}}});
    side =
        marked(side, aged(timber({{0.2f, 0.11f, 0.05f}, {0.1f, 0.05f, 0.024f}, kZ, 0.1f, 0.3f}, 1222), kKerb),
               [](const Spot& s) {
                   // Spots are in metres. The band covers the flanks from 63 to 90 cm in height
                   // and stops short of both ends; the mask is either 0 or 1, which gives it a
                   // hard edge.
                   return std::abs(s.normal.x) > 0.7f && s.position.y > 0.63f && s.position.y < 0.9f &&
                                  std::abs(s.position.z) < 1.98f
                              ? 1.0f
                              : 0.0f;
               });
    CarSkins skin = skins(it, aged(side, kKerb), 1223);
    Trim t = trim(it, "MVB 2093", {0, 63, 216}, 1226);
    add_car(it, car, skin, Wheels::sound);
    it.add(block({0, 88, 205.5f}, {150, 24, 3}, 0.6f), t.black);
    for (int i = 0; i < 10; ++i)
        it.add(block({-38 + 8.4f * float(i), 88, 207.4f}, {3.4f, 20, 1.6f}, 0.4f), t.chrome, 0.7f);
    for (float s : {-1.0f, 1.0f}) {
        it.add(block({s * 57, 91, 207}, {20, 14, 3}, 1), t.lamp),
            it.add(block({s * 57, 80, 207}, {20, 5, 2.4f}, 0.5f), t.amber);
        it.add(block({s * 74, 92, -206}, {12, 28, 3}, 0.8f), t.red);
        it.add(block({s * 93, 122, 58}, {12, 12, 5}, 1.5f), t.black);
        for (float z : {-10.0f, -84.0f}) it.add(block({s * 88.6f, 99, z}, {2, 3, 13}, 0.7f), t.chrome);
        // Wide plastic lips over the wheels.
        for (float axle : {129.0f, -129.0f}) {
            // Eleven points from 4 to 176 degrees go over the top of the wheel. The centre height
            // 37 is the wheel's radius and 43.5 is one more than the arch, 37 + 5.5. These numbers
            // and the axles at 129 are repeated from the shape, so change them together.
            std::vector<Vec3> lip;
            for (int i = 0; i <= 10; ++i) {
                double a = radians(4 + 17.2f * float(i));
                lip.push_back(
                    {s * 89.4f, 37 + 43.5f * float(exact::sin(a)), axle + 43.5f * float(exact::cos(a))});
            }
            it.add(sweep(Outline{{-3, -1.5f}, {3, -1.5f}, {3, 1.5f}, {-3, 1.5f}}, lip, kX), t.black, 0.7f);
        }
        it.add(rod({s * 62, 173, 24}, {s * 62, 173, -170}, 1.4f, 7), t.black);
    }
    // The bars' feet start at 167, 2 below the roof, so that no gap shows where the roof curves
    // down toward its sides.
    for (float z : {16.0f, -44.0f, -104.0f, -162.0f})
        it.add(bent_pipe({{-62, 167, z}, {-62, 173.5f, z}, {62, 173.5f, z}, {62, 167, z}}, 1.2f, 2, 6),
               t.black);
    // The bumper is 11 deep about 210 and so ends at 215.5, just where the front plate, 1 thick
    // about 216, begins.
    for (float end : {-1.0f, 1.0f}) it.add(block({0, 62, end * 210}, {168, 13, 11}, 2.5f), t.black);
    // The rear plate is off centre to clear the spare wheel: it spans -60 to -20 in x, and the
    // tyre of radius 34 about 14 begins at -20.
    it.copies({at({0, 63, 216}), at({-40, 76, -207}, 180)}, block({}, {40, 12, 1}), t.plate, 1.5f);
    // Tyre and disc are joined first so that one turn sets both; it brings the disc's outer face
    // round to the rear.
    it.add(tyre(34, 18, 20, 20)
               .add(lathe({{-8, 21}, {8, 20}, {6, 0}}, 16))
               .turned({0, 1, 0}, 90)
               .moved({14, 104, -210}),
           skin.tyre);
    return it.file();
}
const Asset off_road(prop("sf/cherokee"), make_off_road);

Bytes make_van() {
    Thing it("van", {1.95f, 2.1f, 4.9f});
    it.image = 1536;
    it.crease = 34;
    // The cabin is the whole load space here, with its rear foot at -239.5 against the body's
    // -240. The only side window is the front door's; behind it the wall stays blind.
    CarShape car{.top = {{-240, 112}, {-238, 122}, {150, 122}, {184, 118}, {222, 104}, {236, 92}, {240, 76}},
                 .half = {{-240, 92}, {-232, 94.5f}, {150, 95}, {215, 91}, {240, 82}},
                 .bottom = {{-240, 44}, {-226, 34}, {200, 32}, {228, 36}, {240, 46}},
                 .cabin = {121, 210, 190, 118, -239.5f, -237, 94, 84},
                 .windows = {{{162, 126}, {118, 176}, {70, 178}, {70, 126}}},
                 .front_axle = 158,
                 .rear_axle = -142,
                 .wheel = 33,
                 .tyre = 20};
    // Part of the front door's lower edge falls within the wheel arch, where the body skin is cut
    // away, so the gap ends at the arch. The line at 118 runs back from the side door to just
    // before the tail.
    Finish white = jointed(car_paint({0.48f, 0.47f, 0.43f}, 0.5f, 1241),
                           {{{168, 120}, {170, 60}, {120, 40}, {62, 40}, {62, 184}, {112, 184}},
                            {{56, 198}, {56, 42}},
                            {{-60, 198}, {-60, 42}},
                            {{56, 118}, {-228, 118}},
                            {{-60, 198}, {56, 198}}},
                           {{{-76, 178}, {-74, 226}, {74, 226}, {76, 178}}});
    // Each turn wraps the finish made so far, so the lettering of both sides adds up. Writing each
    // flank with its own outward normal keeps the words readable on both.
    for (float s : {-1.0f, 1.0f}) {
        // The anchor has to lie on the sloping wall: at 166 it is (166 - 121) / 89 = 0.51 of the
        // way up, and the half width goes from 94 to 84, which gives 89. At 138 the same sum gives
        // 92.
        white = written(white, {0.3f, 0.035f, 0.02f}, "PADARIA", facing({s, 0, 0}, {s * 89, 166, -90}), 24,
                        0.35f);
        white = written(white, {0.04f, 0.08f, 0.2f}, "PÃO QUENTE", facing({s, 0, 0}, {s * 92, 138, -90}), 11,
                        0.35f);
    }
    CarSkins skin = skins(it, aged(white, {.dirt = 0.55f, .splash = 0.8f, .streaks = 0.7f}), 1242);
    Trim t = trim(it, "LTR 7750", {0, 51, 247.4f}, 1246);
    add_car(it, car, skin, Wheels::sound);
    it.add(block({0, 78, 239}, {116, 18, 3}, 1), t.black);
    for (int i = 0; i < 4; ++i) it.add(block({0, 72 + 4.2f * float(i), 241}, {70, 1.6f, 1}), t.chrome, 0.6f);
    for (float s : {-1.0f, 1.0f}) {
        it.add(cushion({s * 66, 82, 233}, {26, 17, 14}, 4, 0), t.lamp),
            it.add(cushion({s * 81, 82, 226}, {8, 15, 14}, 3, 0), t.amber);
        it.add(block({s * 89, 96, -240}, {8, 40, 3}, 0.8f), t.red);
        // Mirror and arm are joined into one solid; the arm starts at 92, inside the door's flank,
        // and ends within the mirror.
        it.add(block({s * 103, 140, 148}, {10, 24, 5}, 1.5f)
                   .add(rod({s * 92, 132, 146}, {s * 102, 136, 148}, 1.2f, 6)),
               t.black);
        it.add(block({s * 95.4f, 108, 76}, {2, 3, 12}, 0.7f), t.black);
        it.add(block({s * 95.4f, 66, -40}, {2, 7, 300}, 0.8f), t.black, 0.5f);
        // The rear doors' windows.
        it.add(block({s * 42, 168, -239.6f}, {62, 46, 1.6f}, 0.4f), skin.glass, 0.8f);
        it.add(rod({s * 3, 60, -241}, {s * 3, 200, -240}, 0.9f, 6), t.black, 0.6f);
    }
    it.add(block({0, 50, 243}, {176, 16, 8}, 2.5f), t.black),
        it.add(block({0, 46, -242}, {180, 13, 7}, 2), t.black);
    // The bumper's face is at 243 + 4 = 247 and the plate spans 246.9 to 247.9, so it is set in by
    // a hair and doesn't hover.
    it.copies({at({0, 51, 247.4f}), at({-40, 92, -241}, 180)}, block({}, {40, 12, 1}), t.plate, 1.5f);
    return it.file();
}
const Asset van(prop("sf/van"), make_van);

}  // namespace
}  // namespace standin
