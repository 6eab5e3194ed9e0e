// Tanks, pipes and vessels of factories. Each is one mesh; what is round or long repeats its texels.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds four factory props and ties each builder to a file name through an Asset. A builder opens
// a Thing with its size in metres, registers finishes, then passes the numbers that finish()
// returned to add() or copies() with solids measured in centimetres. Round walls are one shell()
// repeated by round(), so the degrees of the shell times the count must make 360: 4 x 90, 5 x 72
// or 3 x 120. Angles start at +z and grow towards +x, in arc() too, so railings, ladders and
// stairs can be placed by the same degrees.
constexpr Vec3 kY{0, 1, 0};

// A part of something turned about the upright axis: points (height, radius), open at its ends.
Solid shell(const std::vector<Vec2>& profile, float degrees, int steps) {
    // The piece is centred on +z and reaches half of `degrees` to either side. A ring has steps +
    // 1 points, because its two ends do not join. Steps must be at least 1, or the angle becomes 0
    // / 0.
    Solid s;
    for (Vec2 p : profile)
        for (int i = 0; i <= steps; ++i) {
            double a = radians(degrees * (float(i) / float(steps) - 0.5f));
            s.points.push_back({p.y * float(exact::sin(a)), p.x, p.y * float(exact::cos(a))});
        }
    uint32_t n = uint32_t(steps) + 1;
    for (uint32_t r = 0; r + 1 < profile.size(); ++r)
        for (uint32_t i = 0; i + 1 < n; ++i) {
            // With a profile listed from bottom to top these triangles face outwards; listed
            // downwards they would face the axis. Where the upper radius is 0, c and d coincide
            // and the second triangle has no area.
            uint32_t a = r * n + i, b = a + 1, c = a + n, d = c + 1;
            s.faces.push_back({a, b, d}), s.faces.push_back({a, d, c});
        }
    return s;
}

// The last copy stops one step short of the full turn: 4 gives 0, 90, 180 and 270 degrees, so none
// lies on the first.
std::vector<Transform> round(int count) {
    std::vector<Transform> places;
    for (int i = 0; i < count; ++i) places.push_back(at({}, 360.0f / float(count) * float(i)));
    return places;
}

// Both ends are included, so 14 steps give 15 points. Steps must not be 0, as it divides.
std::vector<Vec3> arc(float radius, float y, float from, float to, int steps) {
    std::vector<Vec3> line;
    for (int i = 0; i <= steps; ++i) {
        double a = radians(lerp(from, to, float(i) / float(steps)));
        line.push_back({radius * float(exact::sin(a)), y, radius * float(exact::cos(a))});
    }
    return line;
}

const Age kYard{.dirt = 0.35f, .splash = 0.6f, .streaks = 0.9f};

// The profile returns to its first point, which closes the ring but leaves the bore open for the
// pipe. It lies along x and has to be turned for pipes that run another way.
Solid flange(float radius) {
    return lathe({{-3, radius}, {-3, radius * 1.5f}, {3, radius * 1.5f}, {3, radius}, {-3, radius}}, 12);
}

// A ladder in x and y with hoops round the climber's back.
Solid caged_ladder(float height) {
    Solid s = ladder(height, 42, 33, 2, 5);
    // The limit is excluded: a height of 590 gets hoops at 230, 320, 410 and 500.
    for (float y = 230; y < height; y += 90)
        s.add(bent_pipe({{-21, y, 0}, {-32, y, 34}, {0, y, 62}, {32, y, 34}, {21, y, 0}}, 1.5f, 20, 4));
    // Upright straps just inside the hoops: the middle one at z 59 under the 62 of the hoop, the
    // outer ones at 32 under 34. They start at 230, so the ladder has to be higher than that.
    for (float x : {-30.0f, 0.0f, 30.0f})
        s.add(rod({x, 230, x == 0 ? 59.0f : 32.0f}, {x, height, x == 0 ? 59.0f : 32.0f}, 1.2f, 4));
    return s;
}

Bytes make_tank() {
    Thing it("ind_tanque", {6.5f, 6.4f, 6.5f});
    it.wear = 0.05f;
    it.most = 2900;
    Finish white = coated({.color = {0.45f, 0.44f, 0.4f}, .gloss = 0.2f, .rust = 0.55f, .chips = 0.4f}, 1501);
    // The lettering goes on before aged(), so that dirt and streaks cover it too. It sits at +z,
    // the middle of the shell, between the bands at 285 and 420.
    white = written(white, {0.25f, 0.03f, 0.02f}, "T-04", facing({0, 0, 1}, {0, 345, 262}), 46, 0.3f);
    int skin = it.finish(aged(white, kYard)),
        steel = it.finish(
            aged(coated({.color = {0.42f, 0.25f, 0.03f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.7f}, 1502),
                 kYard));
    int grey = it.finish(aged(zinc(), kYard)), foot = it.finish(aged(concrete(), kYard));
    it.add(turned_up({{0, 325}, {16, 325}, {20, 319}, {20, 250}}, 32), foot, 0.5f);
    // The wall starts at 18, two below the top of the foundation at 20, so no gap shows. Each band
    // below adds a ridge 4 cm proud, with heights rising from point to point as shell() needs.
    std::vector<Vec2> wall{{18, 258}};
    for (float y : {150.0f, 285.0f, 420.0f})
        wall.insert(wall.end(), {{y - 4, 258}, {y - 3, 262}, {y + 3, 262}, {y + 4, 258}});
    wall.insert(wall.end(), {{530, 258}, {531, 265}, {539, 265}, {540, 259}, {566, 80}, {568, 0}});
    it.copies(round(4), shell(wall, 90, 7), skin);
    // From -36 to 292 degrees is 328, which leaves a gap of 32 centred on -52. The ladder is
    // turned to that same angle; change both together.
    it.add(railing(arc(256, 538, -36, 292, 14), 102, 260, 2.2f), steel, 0.5f);
    // Moved out to the wall first and turned afterwards, which carries it round the tank. The
    // other way about it would stay in front and only spin in place.
    it.add(caged_ladder(590).moved({0, 16, 264}).turned(kY, -52), steel, 0.6f);
    // Lowered by 6, its base is at 554, below the sloping roof, which is still at about 562 under
    // its farthest edge.
    it.add(turned_up({{560, 24}, {590, 24}, {592, 32}, {597, 32}, {597, 0}}, 12, {60, -6, -60}), grey);
    it.add(rod({0, 60, -250}, {0, 60, -300}, 14, 10).add(flange(14).turned(kY, 90).moved({0, 60, -290})),
           grey);
    // Starts about 256 from the axis, just inside the wall at 258, and hangs at about 285, clear
    // of the rim at 265.
    it.add(bent_pipe({{-214, 505, -140}, {-238, 505, -156}, {-238, 20, -156}}, 7, 20, 8), grey, 0.6f);
    it.add(lathe({{0, 40}, {8, 44}, {12, 44}, {12, 0}}, 16).turned(kY, -40).moved({196, 90, 164}), grey,
           0.6f);  // the way in
    return it.file();
}
const Asset tank(prop("sf/ind_tanque"), make_tank);

Bytes make_large_tank() {
    Thing it("ind_tanque_grande", {9, 11, 9});
    it.wear = 0.06f;
    Finish pale = coated({.color = {0.36f, 0.38f, 0.37f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.4f}, 1511);
    pale = written(pale, {0.05f, 0.07f, 0.12f}, "T-11", facing({0, 0, 1}, {0, 640, 400}), 70, 0.3f);
    int skin = it.finish(aged(pale, kYard)),
        steel = it.finish(
            aged(coated({.color = {0.42f, 0.25f, 0.03f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.7f}, 1512),
                 kYard));
    int grey = it.finish(aged(zinc(), kYard)), foot = it.finish(aged(concrete(), kYard));
    it.add(turned_up({{0, 424}, {20, 424}, {24, 418}, {24, 380}}, 36), foot, 0.4f);
    std::vector<Vec2> wall{{22, 396}};
    for (float y : {180.0f, 360.0f, 540.0f, 720.0f, 880.0f})
        wall.insert(wall.end(), {{y - 4, 396}, {y - 3, 400}, {y + 3, 400}, {y + 4, 396}});
    wall.insert(wall.end(), {{970, 396}, {972, 405}, {984, 405}, {986, 398}, {1016, 120}, {1020, 0}});
    // Five pieces of 72 degrees close the circle; another count needs another angle.
    it.copies(round(5), shell(wall, 72, 7), skin);
    it.add(railing(arc(394, 984, 0, 330, 16), 110, 320, 2.4f), steel, 0.4f);
    // Stairs round it: every tread is the same one, higher and further on.
    constexpr int kSteps = 42;
    std::vector<Transform> treads;
    std::vector<Vec3> outer, upper;
    for (int i = 0; i < kSteps; ++i) {
        // The first tread is at -20 degrees and height 30, the last, i = 41, at -225 and 956.6. At
        // radius 424 a step of 5 degrees is about 37 cm, next to a tread 36 wide.
        float a = -5.0f * float(i) - 20, y = 30 + 22.6f * float(i);
        treads.push_back({from_yaw(radians(a)), {0, y, 0}});
        double b = radians(a);
        Vec3 out{float(exact::sin(b)), 0, float(exact::cos(b))};
        // Rail points at every third tread, and at the last one, as 41 is not a multiple of 3 and
        // the rail would end early. Both lists grow together, since the posts pair them by index.
        if (i % 3 == 0 || i + 1 == kSteps)
            outer.push_back(out * 446.0f + Vec3(0, y, 0)),
                upper.push_back(out * 446.0f + Vec3(0, y + 100, 0));
    }
    it.copies(treads, block({0, 0, 424}, {36, 3, 48}), grey, 0.8f);
    it.add(pipe(outer, 3, 5).add(pipe(upper, 2.2f, 5)), steel, 0.5f);
    // There are 15 points, so every second one gives 8 posts, with one at either end of the rail.
    for (size_t i = 0; i < outer.size(); i += 2) it.add(rod(outer[i], upper[i], 2, 4), steel, 0.5f);
    it.add(rod({180, 80, -350}, {210, 80, -400}, 20, 10), grey);
    it.add(turned_up({{1008, 30}, {1036, 30}, {1038, 38}, {1044, 38}, {1044, 0}}, 12, {90, 0, 40}), grey);
    return it.file();
}
const Asset large_tank(prop("sf/ind_tanque_grande"), make_large_tank);

// A vessel with round ends, on its skirt; its texels go round it three times.
void vessel(Thing& it, Vec3 foot, float radius, float height, int skin, int steel) {
    // The side is straight up to h - 0.55 r and the rest is the dome: radius 130 and height 1130
    // turn in at 1058.5. The height counts from `foot` and must exceed 0.55 r. The bottom stays
    // open.
    float r = radius, h = height;
    std::vector<Transform> places = round(3);
    for (Transform& t : places) t.origin += foot;
    it.copies(
        places,
        shell({{0, r}, {h - r * 0.55f, r}, {h - r * 0.3f, r * 0.88f}, {h - r * 0.08f, r * 0.55f}, {h, 0}},
              120, 5),
        skin);
    it.add(turned_up({{0, r + 8}, {6, r + 8}, {6, r - 2}}, 14, foot), steel, 0.4f);
}

Bytes make_pipework() {
    Thing it("ind_tubulacao", {10, 11.3f, 8});
    it.image = 1536;
    it.wear = 0.06f;
    it.most = 2500;
    int silver = it.finish(aged(metal(Vec3(0.42f), 0.42f, 0.6f, 1521), kYard)),
        white = it.finish(
            aged(coated({.color = {0.43f, 0.42f, 0.39f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.4f}, 1522),
                 kYard));
    int red = it.finish(
            aged(coated({.color = {0.3f, 0.05f, 0.03f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.5f}, 1523),
                 kYard)),
        green = it.finish(
            aged(coated({.color = {0.04f, 0.12f, 0.1f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.5f}, 1524),
                 kYard));
    int frame = it.finish(
            aged(coated({.color = {0.11f, 0.13f, 0.14f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.6f}, 1525),
                 kYard)),
        yellow = it.finish(
            aged(coated({.color = {0.45f, 0.27f, 0.03f}, .gloss = 0.3f, .rust = 0.5f, .chips = 0.6f}, 1526),
                 kYard));
    // The frame: eight posts, beams and gratings on two levels.
    std::vector<Transform> posts;
    for (float x : {-480.0f, -160.0f, 160.0f, 480.0f})
        for (float z : {-380.0f, 380.0f}) posts.push_back(at({x, 0, z}));
    it.copies(posts, i_beam({0, 0, 0}, {0, 780, 0}, 24, 22, 2).add(block({0, 2, 0}, {40, 4, 40})), frame,
              0.7f);
    for (float y : {350.0f, 740.0f}) {
        for (float z : {-380.0f, 380.0f}) it.add(block({0, y, z}, {980, 26, 14}), frame, 0.4f);
        for (float x : {-480.0f, -160.0f, 160.0f, 480.0f})
            it.add(i_beam({x, y, -380}, {x, y, 380}, 24, 16, 2), frame, 0.4f);
    }
    // The left grating ends at x -150 and the right one starts at z -5. That leaves room for the
    // tall vessel, which fills x 20 to 280 and z -320 to -60.
    it.add(block({-320, 366, 0}, {340, 5, 770}).add(block({320, 366, 190}, {340, 5, 390})), frame, 0.5f);
    it.add(block({0, 756, 240}, {980, 5, 290}), frame, 0.5f);
    it.add(railing({{-490, 368, -385}, {-490, 368, 385}, {490, 368, 385}, {490, 368, 10}}, 105, 490, 2.3f),
           yellow, 0.5f);
    it.add(railing({{-490, 758, 100}, {-490, 758, 385}, {490, 758, 385}, {490, 758, 100}}, 105, 490, 2.3f),
           yellow, 0.5f);
    vessel(it, {150, 0, -190}, 130, 1130, white, frame);
    // Stands on the lower grating, whose top is at 368.5, so the foot at 368 is sunk slightly into
    // it.
    vessel(it, {-230, 368, -210}, 95, 560, silver, frame);
    vessel(it, {-330, 0, 150}, 80, 340, white, frame);
    // Lines of pipe between them.
    auto line = [&](std::vector<Vec3> corners, float r, int skin) {
        // The bend grows with the pipe: 41.6 for a radius of 16, 28.6 for 11.
        it.add(bent_pipe(corners, r, r * 2.6f, 7), skin, 0.6f);
    };
    // Starts on the axis of the tall vessel at 1100, under its top at 1130, so the open end is
    // hidden inside.
    line({{150, 1100, -190}, {150, 1100, 60}, {330, 1100, 60}, {330, 60, 60}, {330, 60, 398}}, 16, silver);
    line({{-230, 900, -210}, {-230, 990, -210}, {30, 990, -210}}, 14, silver);
    line({{-492, 250, 300}, {60, 250, 300}, {60, 250, -120}, {120, 250, -160}}, 18, green);
    line({{-492, 210, 340}, {480, 210, 340}}, 11, silver);
    line({{440, 0, -300}, {440, 680, -300}, {250, 680, -220}}, 15, green);
    line({{490, 320, 330}, {-60, 320, 330}, {-60, 600, 330}, {-60, 600, -40}, {-150, 600, -140}}, 12, red);
    line({{150, 760, -60}, {150, 760, 40}, {-390, 760, 40}, {-390, 60, 40}, {-390, 60, 300}}, 11, green);
    line({{-250, 300, 150}, {-80, 300, 150}, {-80, 140, 150}, {60, 140, 20}, {60, 140, -110}}, 14, silver);
    vessel(it, {330, 0, 250}, 62, 330, silver, frame);
    vessel(it, {330, 368, 250}, 70, 360, white, frame);
    auto joint = [&](Vec3 p, Vec3 way, float r) {
        // The matrix takes the flange's axis from x to z, and facing() then takes z to `way`.
        it.add(flange(r).placed({facing(way).basis * Mat3(0, 0, 1, 0, 1, 0, -1, 0, 0), p}), frame, 0.6f);
    };
    // Joints repeat the place and radius of a line above by hand: these two sit on the green pipe
    // at y 250, z 300. Move a pipe and its joints must follow.
    for (float x : {-300.0f, -60.0f}) joint({x, 250, 300}, {1, 0, 0}, 18);
    joint({330, 500, 60}, kY, 16), joint({330, 900, 60}, kY, 16), joint({440, 300, -300}, kY, 15);
    std::vector<Vec3> rim;  // of the wheel on a valve
    for (Vec2 q : circle({}, 20, 8)) rim.push_back({q, 0});
    // The stem reaches back 34 from z 352 to 318, exactly the surface of the pipe of radius 18 at
    // z 300.
    it.add(sweep(circle({}, 2, 4), rim, {0, 0, 1}, true)
               .add(rod({-20, 0, 0}, {20, 0, 0}, 1.4f, 4))
               .add(rod({0, 0, -34}, {0, 0, 1}, 2, 5))
               .moved({-180, 250, 352}),
           red, 0.7f);
    it.add(ladder(860, 42, 33, 2, 5).moved({-440, 0, 388}), yellow, 0.5f);
    return it.file();
}
const Asset pipework(prop("sf/ind_tubulacao"), make_pipework);

Bytes make_pipe_rack() {
    Thing it("ind_tubos", {8, 5.2f, 5});
    it.wear = 0.05f;
    it.most = 2900;
    int frame = it.finish(
            aged(coated({.color = {0.4f, 0.22f, 0.03f}, .gloss = 0.25f, .rust = 0.55f, .chips = 0.6f}, 1531),
                 kYard)),
        rust = it.finish(aged(rusty(0.5f, 1532), kYard)), grey = it.finish(aged(zinc(1533), kYard));
    std::vector<Transform> frames = row({-330, 0, 0}, {330, 0, 0}, 3);
    Solid one;
    for (float z : {-235.0f, 0.0f, 235.0f})
        one.add(i_beam({0, 0, z}, {0, z == 0 ? 440.0f : 515.0f, z}, 22, 20, 2))
            .add(block({0, 2, z}, {38, 4, 38}));
    // The beams are 22 high, so their tops are at 256 and 406, the heights at which the heaps
    // start.
    for (float y : {245.0f, 395.0f}) one.add(i_beam({0, y, -240}, {0, y, 240}, 22, 18, 2));
    it.copies(frames, one, frame);
    for (float z : {-235.0f, 235.0f})
        it.add(beam({-330, 20, z}, {0, 235, z}, 8, 1.4f).add(beam({0, 235, z}, {330, 20, z}, 8, 1.4f)), frame,
               0.5f);
    // Pipes lie in heaps on both levels; a wall of pipe within tells that they are hollow.
    auto heap = [&](float y, float z0, float r, std::vector<int> rows, int skin) {
        // Rows are centred on z0: four pipes lie at -3r, -r, r and 3r, three at -2r, 0 and 2r, in
        // the grooves below. So each row needs one pipe fewer than the last. The rise of 1.74 r is
        // just over the square root of 3, which keeps pipes from cutting into each other. The
        // shift of 4 cm makes neighbouring ends uneven.
        std::vector<Transform> places;
        for (size_t k = 0; k < rows.size(); ++k)
            for (int i = 0; i < rows[k]; ++i)
                places.push_back(at({(k + size_t(i)) % 2 ? 4.0f : -4.0f, y + r + float(k) * r * 1.74f,
                                     z0 + r * (2 * float(i) - float(rows[k]) + 1)}));
        // The profile runs from the axis, 35 cm inside, out to the mouth. With the shift the ends
        // reach 399, within the 8 m of the Thing.
        it.copies(places,
                  lathe({{-360, 0}, {-395, r * 0.84f}, {-395, r}, {395, r}, {395, r * 0.84f}, {360, 0}}, 9),
                  skin, 1.2f);
    };
    heap(256, -118, 27, {4, 3}, rust), heap(256, 118, 36, {3, 2}, grey), heap(406, -118, 20, {5, 4, 3}, grey),
        heap(406, 118, 27, {4, 3}, rust);
    return it.file();
}
const Asset pipe_rack(prop("sf/ind_tubos"), make_pipe_rack);

}  // namespace
}  // namespace standin
