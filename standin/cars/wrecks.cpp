// Cars that will never drive again: rusted, stripped, burnt.
#include "standin/cars/kit/car.h"
#include "standin/kit/grain.h"

namespace standin {
namespace {

constexpr Vec3 kX{1, 0, 0};

// What is left inside: seats, the dashboard, the wheel.
void inside(Thing& it, const CarShape& car, int seats, int metal, bool springs) {
    // add_car puts the floor of its trough 6 above the underside; 7 keeps everything here just
    // above it and avoids two faces in one plane.
    float floor = along(car.bottom, 0) + 7, front = car.cabin.front_low, wide = car.cabin.half_low;
    if (springs) {  // frames without their covers
        Solid frame =
            bent_pipe({{-20, 4, 24}, {-20, 8, -16}, {-20, 56, -30}, {20, 56, -30}, {20, 8, -16}, {20, 4, 24}},
                      1.2f, 5, 6);
        for (int i = 0; i < 6; ++i)
            frame.add(rod({-20, 7, 18 - 7.0f * float(i)}, {20, 7, 18 - 7.0f * float(i)}, 0.5f, 4))
                .add(rod({-20, 16 + 7.0f * float(i), -18 - 1.9f * float(i)},
                         {20, 16 + 7.0f * float(i), -18 - 1.9f * float(i)}, 0.5f, 4));
        it.copies({at({wide * 0.48f, floor, front - 92}), at({-wide * 0.48f, floor, front - 92})}, frame,
                  metal, 0.5f);
        // The rear frame is one wide hoop: its feet stand 34 ahead of the roof's rear end, and the
        // upper bar leans back to 6 ahead of it.
        it.add(bent_pipe({{-wide * 0.8f, floor + 6, car.cabin.back_high + 34},
                          {-wide * 0.8f, floor + 54, car.cabin.back_high + 6},
                          {wide * 0.8f, floor + 54, car.cabin.back_high + 6},
                          {wide * 0.8f, floor + 6, car.cabin.back_high + 34}},
                         1.3f, 5, 6),
               metal, 0.5f);
    } else {
        // With a half width of 82 the seats stand at 39.4 to either side; being 48 wide, they
        // leave about 31 free between them.
        it.copies({at({wide * 0.48f, floor, front - 92}), at({-wide * 0.48f, floor, front - 92})},
                  car_seat(48, 58), seats, 0.7f);
        // The bench stands 28 ahead of the roof's rear end and the trough goes on 6 behind it,
        // which leaves 34 for the leaning back.
        it.add(car_seat(wide * 1.7f, 50).moved({0, floor, car.cabin.back_high + 28}), seats, 0.6f);
    }
    // The dashboard spans from 27 to 5 behind the windscreen's foot, while the trough ends at 12
    // behind it. Its front part is therefore buried in the body and no slit shows.
    it.add(block({0, car.cabin.belt - 12, front - 16}, {wide * 1.85f, 20, 22}, 3), metal, 0.7f);
    std::vector<Vec3> rim;
    for (Vec2 p : circle({}, 18, 14)) rim.push_back({p, 0});
    // The wheel is made flat in x and y with its column along z, and the turn of 24 points the
    // column forward and down. It ends about 24 behind the windscreen's foot and 7 below the belt,
    // inside the dashboard. The x is that of one front seat.
    it.add(sweep(circle({}, 1.2f, 5), rim, {0, 0, 1}, true)
               .add(rod({-18, 0, 0}, {18, 0, 0}, 1, 5))
               .add(rod({0, 0, 0}, {0, 0, 22}, 1.5f, 6))
               .turned(kX, 24)
               .moved({wide * 0.48f, car.cabin.belt + 2, front - 44}),
           metal, 0.7f);
}

// open makes add_car hollow the car and leave out the glass. Both screens keep their default of
// true, so front and rear are cut open as well.
CarShape old_saloon() {
    return {.top = {{-218, 70},
                    {-216, 84},
                    {-208, 91},
                    {-130, 94},
                    {66, 94},
                    {84, 92},
                    {190, 82},
                    {206, 76},
                    {212, 68},
                    {214, 58}},
            .half = {{-218, 76}, {-206, 83}, {-150, 88}, {-20, 89.5f}, {130, 87}, {198, 81}, {214, 72}},
            .bottom = {{-218, 42}, {-206, 30}, {-180, 23}, {180, 22}, {202, 28}, {214, 40}},
            .cabin = {93, 134, 88, 26, -142, -84, 82, 65},
            .windows = {{{64, 97}, {24, 125}, {-22, 127}, {-22, 97}},
                        {{-29, 97}, {-29, 127}, {-74, 124}, {-112, 97}}},
            .front_axle = 134,
            .rear_axle = -128,
            .wheel = 30.5f,
            .tyre = 18,
            .open = true};
}

Bytes make_abandoned() {
    Thing it("carro_abandonado", {1.8f, 1.35f, 4.5f});
    it.image = 1536;
    it.crease = 34;
    // doors is drawn to fit this shape: the doors part at -25, between the windows' edges at -22
    // and -29, and the rear door slants away from the arch, whose radius is 30.5 + 5.5 = 36 about
    // z = -128.
    CarShape car = old_saloon();
    Coat coat{.color = {0.06f, 0.12f, 0.14f}, .gloss = 0, .rust = 0.85f, .chips = 0.7f};
    std::vector<std::vector<Vec2>> doors{{{82, 91}, {84, 40}, {74, 26}, {-23, 26}, {-25, 92}},
                                         {{-25, 92}, {-25, 26}, {-84, 26}, {-98, 64}, {-112, 92}}};
    Age age{.dirt = 0.75f, .splash = 0.8f, .streaks = 0.6f, .moss = 0.2f};
    int metal = it.finish(aged(rusty(0.8f, 1301), age)),
        dark = it.finish(aged(moulded(Vec3(0.02f), 0.8f), age)),
        cloth_skin = it.finish(aged(cloth({0.13f, 0.1f, 0.07f}, 1.5f, 1302), age));
    // The order is body, under, glass, inside, tyre, rim. An open car never reads the glass entry,
    // so dark merely fills the place. Ageing goes on last, over the joints.
    CarSkins skins{it.finish(aged(jointed(coated(coat, 1303), doors,
                                          {{{-66, -150}, {-64, -206}, {64, -206}, {66, -150}, {-66, -150}}}),
                                  age)),
                   dark,
                   dark,
                   metal,
                   it.finish(aged(black_rubber(), {.dirt = 0.9f, .splash = 0.9f, .moss = 0.25f})),
                   metal};
    // The hole opens the front from z 88 to 188 and from 40 upward, past the body's top. It is 126
    // wide, so the wings remain on both sides and a floor stays below. Its walls get the inside
    // skin, here metal.
    add_car(it, car, skins, Wheels::flat, {block({0, 82, 138}, {126, 84, 100})});
    // The seats take the cloth; dashboard and steering wheel take the dark finish, although the
    // parameter is called metal.
    inside(it, car, cloth_skin, dark, false);
    // The lid is gone and most of what lay under it.
    it.add(block({8, 62, 132}, {42, 34, 56}, 4)
               .add(block({8, 82, 132}, {20, 8, 48}, 2))
               .add(turned_up({{84, 13}, {92, 14}, {93, 10}}, 14, {8, 0, 126})),
           metal, 0.7f);
    it.add(bent_pipe({{8, 78, 160}, {8, 84, 182}, {-34, 78, 190}}, 2.6f, 8, 7)
               .add(block({0, 62, 194}, {84, 34, 5}, 0.8f)),
           dark, 0.7f);
    it.add(block({-54, 74, 100}, {24, 16, 17}, 1), it.finish(aged(moulded({0.05f, 0.06f, 0.07f}, 0.5f), age)),
           0.8f);
    it.add(block({0, 62, 213}, {120, 15, 2}), dark);
    for (float s : {-1.0f, 1.0f}) {
        Solid lamp = lathe({{-4, 4}, {0, 8}, {2, 8}, {1, 6}, {-1, 0}}, 14).turned({0, 1, 0}, -90);
        // One lamp sits in its place; the other is tipped down by 40 degrees before it is moved,
        // and hangs 8 lower and 4 further out.
        it.add(s > 0 ? lamp.moved({52, 63, 213}) : lamp.turned(kX, 40).moved({-52, 55, 217}), metal);
        it.add(block({s * 62, 74, -217.5f}, {22, 12, 2}, 0.5f),
               it.finish(aged(moulded({0.2f, 0.015f, 0.012f}, 0.3f), age)));
    }
    // The front bumper is bent out of true: it falls from 48 at one end to 34 at the other, while
    // the rear one below stays level.
    it.add(bent_pipe({{-80, 48, 186}, {-82, 46, 219}, {70, 40, 221}, {84, 34, 190}}, 4.4f, 10, 7), metal);
    it.add(bent_pipe({{-82, 47, -190}, {-82, 47, -222}, {82, 47, -222}, {82, 47, -190}}, 4.4f, 10, 7), metal);
    // A rest of glass, dull and cracked.
    MaterialPtr glass = plain_material("vidro", {0.3f, 0.33f, 0.3f}, 0.35f, 0, 0.55f);
    // The pane is a single sheet that can be seen from behind and, through the open windows, from
    // within.
    glass->two_sided = true;
    // The normal follows the slope of the rear window. From foot (-142, 93) to head (-84, 134) it
    // goes 58 in z and 41 in y, so (0, 58, -41) is square to it. The centre is near the middle of
    // that line, and 52 of the 71 along the slope are left.
    it.plain(pane({0, 113, -112}, {116, 52}, {0, 58, -41}), glass);
    return it.file();
}
const Asset abandoned(prop("carro_abandonado"), make_abandoned);

Bytes make_shell() {
    Thing it("carcaca", {1.75f, 1.3f, 4.2f});
    it.image = 1536;
    it.crease = 34;
    // The shell lies on its belly: the underside comes down to 0 between the axles. The wheel
    // radius still matters though no wheels are set, because car_body sizes and places the arches
    // by it.
    CarShape car{.top = {{-205, 72},
                         {-200, 84},
                         {-192, 88},
                         {-120, 90},
                         {60, 90},
                         {78, 87},
                         {184, 78},
                         {200, 72},
                         {205, 58}},
                 .half = {{-205, 76}, {-194, 82}, {-140, 86}, {0, 87.5f}, {140, 85}, {192, 80}, {205, 74}},
                 .bottom = {{-205, 24}, {-190, 12}, {-170, 0.5f}, {160, 0}, {186, 10}, {205, 24}},
                 .cabin = {89, 129.5f, 80, 22, -120, -78, 80, 64},
                 .windows = {{{60, 93}, {20, 121}, {-22, 122}, {-22, 93}},
                             {{-29, 93}, {-29, 122}, {-68, 120}, {-98, 93}}},
                 .front_axle = 122,
                 .rear_axle = -120,
                 .wheel = 24,
                 .tyre = 18,
                 .open = true};
    Age age{.dirt = 0.7f, .splash = 0.9f, .streaks = 0.5f, .moss = 0.15f};
    Coat coat{.color = {0.24f, 0.18f, 0.085f}, .gloss = 0, .rust = 0.85f, .chips = 0.9f};
    // The second finish, the paint, shows where the mask is high; the first is the rust beneath.
    Finish rest = marked(rusty(0.7f, 1322), coated(coat, 1323), [](const Spot& s) {
        // Eaten from the foot up, in flakes.
        const float left =
            layers(s.position * 1.7f, 3, 1324) * 0.6f + layers(s.position * 17.0f, 4, 1325, 0.65f) * 0.4f;
        // Height tips the balance between the two. With a noise of 0.5, a spot at 0.25 m comes to
        // 0.43 and is bare rust, one at 1.25 m comes to 0.57 and keeps its paint. The factor 0.9
        // lets some rust through even there.
        return smoothstep(0.49f, 0.55f, left + (s.position.y - 0.75f) * 0.14f) * 0.9f;
    });
    int metal = it.finish(aged(rusty(0.85f, 1321), age)), old = it.finish(aged(rest, age));
    // Only the outside keeps paint. The tyre and rim entries are never read, since add_car returns
    // early for Wheels::none.
    CarSkins skins{old, metal, metal, metal, metal, metal};
    // One prism takes out both front doors. It starts at 14, which leaves a sill almost 8 above
    // the trough's floor of about 6.2, and goes up to 95, past the window's foot at 93, so that
    // door and window become one opening.
    add_car(it, car, skins, Wheels::none,
            {across(outline({{72, 14, 3}, {74, 95}, {-20, 95}, {-20, 14, 3}}), -130, 130)});
    inside(it, car, metal, metal, true);
    it.add(pane({0, 66, 134}, {126, 100}, {0, 1, 0}), metal, 0.5f);
    for (float z : {100.0f, 170.0f}) it.add(rod({-66, 74, z}, {66, 74, z}, 3, 7), metal, 0.6f);
    for (float s : {-1.0f, 1.0f})
        it.add(lathe({{-5, 5}, {0, 9}, {1.5f, 9}, {0, 7}, {-3, 0}}, 14)
                   .turned({0, 1, 0}, -90)
                   .moved({s * 56, 60, 204}),
               metal);
    return it.file();
}
const Asset shell(prop("sf/carcaca"), make_shell);

Bytes make_burnt() {
    Thing it("carros_queimados", {1.8f, 1.35f, 4.4f});
    it.image = 1536;
    it.crease = 34;
    // The cabin reaches far back, with its rear foot at -194, and a third, slanting window on each
    // side lies behind the rear door.
    CarShape car{.top = {{-210, 70},
                         {-207, 88},
                         {-198, 96},
                         {-150, 98},
                         {70, 96},
                         {88, 92},
                         {186, 80},
                         {202, 72},
                         {210, 58}},
                 .half = {{-210, 78}, {-198, 84}, {-140, 88.5f}, {0, 90}, {140, 87}, {194, 80}, {210, 72}},
                 .bottom = {{-210, 38}, {-198, 26}, {-180, 19}, {176, 18}, {196, 25}, {210, 38}},
                 .cabin = {95, 135, 92, 22, -194, -128, 83, 66},
                 .windows = {{{66, 99}, {20, 127}, {-26, 128}, {-26, 99}},
                             {{-33, 99}, {-33, 128}, {-90, 126}, {-100, 99}},
                             {{-108, 101}, {-100, 125}, {-122, 123}, {-148, 101}}},
                 .front_axle = 130,
                 .rear_axle = -126,
                 .wheel = 27,
                 .tyre = 17,
                 .open = true};
    Age age{.dirt = 0.4f, .splash = 0.5f, .streaks = 0.3f};
    // The joints are drawn over the burnt finish, so the doors can still be told apart. The
    // bonnet's line is left open at the back, where it meets the windscreen.
    int ash = it.finish(aged(jointed(burnt(1341),
                                     {{{86, 94}, {88, 40}, {78, 22}, {-27, 22}, {-29, 96}},
                                      {{-29, 96}, {-29, 22}, {-86, 22}, {-100, 62}, {-104, 98}}},
                                     {{{-70, 84}, {-68, 192}, {68, 192}, {70, 84}}}),
                             age));
    int metal = it.finish(burnt(1342));
    // Bare wheels stand on their rims: the centre is at 27 * 0.62 = 16.7, while the arch stays
    // centred at 27, so they sit about 10 low in it. No rubber is added and the tyre entry goes
    // unread.
    add_car(it, car, {ash, metal, metal, metal, metal, metal}, Wheels::bare);
    inside(it, car, metal, metal, true);
    for (float s : {-1.0f, 1.0f})
        it.add(lathe({{-5, 6}, {0, 10}, {1.5f, 10}, {0, 7}, {-4, 0}}, 14)
                   .turned({0, 1, 0}, -90)
                   .moved({s * 58, 60, 208}),
               metal);
    it.add(block({0, 60, 209}, {78, 12, 2}), metal);
    return it.file();
}
const Asset burnt_car(prop("sf/carros_queimados"), make_burnt);

Bytes make_police_car() {
    Thing it("policia_queimada", {1.85f, 1.55f, 4.75f});
    it.image = 1536;
    it.crease = 34;
    CarShape car{.top = {{-230, 74},
                         {-228, 90},
                         {-218, 98},
                         {-140, 100},
                         {66, 99},
                         {84, 96},
                         {200, 88},
                         {220, 80},
                         {227, 70},
                         {228, 58}},
                 .half = {{-230, 80}, {-216, 87}, {-150, 91}, {-10, 92.5f}, {140, 90}, {212, 84}, {228, 75}},
                 .bottom = {{-230, 42}, {-216, 30}, {-190, 22}, {190, 21}, {214, 28}, {228, 42}},
                 .cabin = {98, 142, 88, 22, -150, -92, 85, 67},
                 .windows = {{{64, 102}, {20, 133}, {-26, 135}, {-26, 102}},
                             {{-33, 102}, {-33, 135}, {-80, 132}, {-118, 102}}},
                 .front_axle = 142,
                 .rear_axle = -136,
                 .wheel = 32,
                 .tyre = 19,
                 .open = true};
    // The fire came from the engine; behind it the paint has held.
    Finish paint = coated({.color = {0.5f, 0.5f, 0.47f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.6f}, 1361);
    // The dark colour covers the flanks below 66 cm with a hard edge. The words are written after
    // it and on both sides, each with its own outward normal; the number on the boot faces up.
    paint = marked(
        paint, coated({.color = {0.015f, 0.03f, 0.09f}, .gloss = 0.3f, .rust = 0.6f, .chips = 0.6f}, 1362),
        [](const Spot& s) { return std::abs(s.normal.x) > 0.5f && s.position.y < 0.66f ? 1.0f : 0.0f; });
    for (float s : {-1.0f, 1.0f})
        paint =
            written(paint, {0.02f, 0.035f, 0.1f}, "POLÍCIA", facing({s, 0, 0}, {s * 91, 81, -36}), 14, 0.3f);
    paint = written(paint, {0.02f, 0.035f, 0.1f}, "190", facing({0, 1, 0}, {0, 100, -184}), 22, 0.3f);
    Finish fire = burnt(1363);
    // Mixes paint and fire spot by spot. Both finishes are copied into the lambda here, so
    // lettering has to be added to paint before this point.
    Finish both = [=](const Spot& s) {
        Vec3 p = s.position;
        // The noise moves the border to and fro: 0.1 more of it shifts the burn about 21 cm
        // further to the rear.
        float edge = (layers(p * 3.1f, 4, 1364) - 0.5f) * 1.7f;
        // At a height of 0.7 m and a noise of 0.5, heat starts at z = -0.25 m and is full from
        // about 0.38 m. Higher spots burn further back, 1 m of height counting as much as 0.625 m
        // of length.
        float heat = smoothstep(-0.45f, 0.05f, p.z * 0.8f + edge + (p.y - 0.7f) * 0.5f - 0.25f);
        // Behind the border the paint is returned as it is, and the burnt finish needn't be worked
        // out.
        if (heat <= 0) return paint(s);
        Paint a = paint(s), b = fire(s);
        // Soot comes before the burn: at heat 0.35 the paint is down to 15 percent of its colour
        // but still there, at 0.6 it is half replaced, and from 0.75 on only the burnt finish is
        // left.
        float soot = smoothstep(0.0f, 0.35f, heat), gone = smoothstep(0.45f, 0.75f, heat);
        a.color *= 1 - 0.85f * soot;
        return Paint{lerp(a.color, b.color, gone), lerp(a.roughness, b.roughness, gone), 0,
                     lerp(a.height, b.height, gone)};
    };
    Age age{.dirt = 0.4f, .splash = 0.6f, .streaks = 0.4f};
    // The joints go over the mixed finish, so they run on from the paint into the burnt part. The
    // boot's loop is closed, the bonnet's is open toward the windscreen.
    int body = it.finish(aged(jointed(both,
                                      {{{84, 97}, {86, 42}, {76, 25}, {-27, 25}, {-29, 98}},
                                       {{-29, 98}, {-29, 25}, {-90, 25}, {-104, 66}, {-118, 99}}},
                                      {{{-70, 82}, {-68, 208}, {68, 208}, {70, 82}},
                                       {{-68, -156}, {-66, -218}, {66, -218}, {68, -156}, {-68, -156}}}),
                              age));
    int metal = it.finish(burnt(1365)), dark = it.finish(aged(moulded(Vec3(0.02f), 0.8f), age));
    // The tyres get rubber of their own here, since flat wheels, unlike bare ones, still carry
    // them.
    add_car(it, car, {body, metal, metal, metal, it.finish(aged(black_rubber(), {.dirt = 0.8f})), metal},
            Wheels::flat);
    inside(it, car, dark, metal, true);
    // The light bar, half molten.
    it.add(block({0, 144.4f, -34}, {108, 3, 24}, 0.8f), dark);
    int red = it.finish(aged(moulded({0.35f, 0.015f, 0.012f}, 0.2f, 0.5f, 1366), {.dirt = 0.6f})),
        blue = it.finish(aged(moulded({0.015f, 0.04f, 0.3f}, 0.2f, 0.5f, 1367), {.dirt = 0.6f}));
    it.add(cushion({33, 150, -34}, {42, 10, 23}, 3.5f, 0.5f), blue);
    // The red half is 2 lower than the blue, sits deeper and is dented. Both reach below the top
    // of the bar at 145.9, so neither hovers.
    it.add(dented(cushion({-34, 148.6f, -34}, {40, 8, 23}, 3, 0.5f), 2.5f, 14, 5), red);
    it.add(bent_pipe({{-86, 50, 196}, {-86, 50, 233}, {86, 50, 233}, {86, 50, 196}}, 5, 12, 7), dark);
    it.add(bent_pipe({{-86, 52, -200}, {-86, 52, -233}, {86, 52, -233}, {86, 52, -200}}, 5, 12, 7), dark);
    for (float s : {-1.0f, 1.0f}) {
        // The front lamps take the burnt skin, the rear ones keep their red, in line with a fire
        // that stayed at the front.
        it.add(block({s * 60, 66, 227}, {26, 13, 3}, 1), metal);
        it.add(block({s * 64, 80, -229}, {30, 12, 3}, 0.8f), red);
    }
    return it.file();
}
const Asset police(prop("sf/policia_queimada"), make_police_car);

}  // namespace
}  // namespace standin
