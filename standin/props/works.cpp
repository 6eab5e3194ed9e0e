// What stands about in factories and yards: a hall, a platform, a generator, a cabinet, a road block, sandbags.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds the models for factories and yards, each in its own maker that an Asset constant binds to
// a path. A maker opens a Thing with its size in metres, turns finishes into skin numbers, adds
// solids measured in centimetres under those numbers, and returns file() at the end. Finishes are
// layered: first a coat, then words and marks on it, then ageing with this shared setting. They
// read spots in metres, so 0.24 in a mask and 24 in a block are the same height.
const Age kYard{.dirt = 0.4f, .splash = 0.6f, .streaks = 0.8f};

int paint(Thing& it, Vec3 color, uint32_t seed, float rust = 0.5f) {
    return it.finish(
        aged(coated({.color = color, .gloss = 0.25f, .rust = rust, .chips = 0.5f}, seed), kYard));
}

// Sheet with a rib every quarter of a metre.
Finish ribbed(Finish base) {
    return [=](const Spot& s) {
        Paint out = base(s);
        // Takes the axis that runs across the ribs: x on walls that face along z, z on the others.
        // So the ribs stand upright on the end walls and follow the arch over the hall.
        const float along = std::abs(s.normal.z) > 0.7f ? s.position.x : s.position.z,
                    rib = 0.5f + 0.5f * float(exact::sin(double(along) * 8 * kPi));
        out.height += 0.02f * rib;
        out.color *= 0.75f + 0.25f * rib;
        return out;
    };
}

// From the left foot of the hall over its top to the right one; `in` centimetres within the outer skin.
Outline arch(float in) {
    constexpr float kHalf = 800, kWall = 380, kTop = 1070;
    constexpr int kSteps = 12;
    Outline line{{in - kHalf, 0}};
    for (int i = 0; i <= kSteps; ++i) {
        // Half an ellipse on two upright walls. Step 0 has the angle pi and gives (in - 800, 380),
        // step 6 gives the top at 1070 - in, step 12 the head of the right wall. Width and top
        // shrink alike, so two arches keep their distance at the feet and at the top.
        const double a = double(kPi) * (1 - double(i) / kSteps);
        line.push_back(
            {(kHalf - in) * float(exact::cos(a)), kWall + (kTop - kWall - in) * float(exact::sin(a))});
    }
    line.push_back({kHalf - in, 0});
    return line;
}
Solid ring(float outer, float inner, float z0, float z1) {
    Outline all = arch(outer);
    const Outline back = arch(inner);
    // The inner arch is added backwards, so the outline goes over the hall and returns beneath
    // without crossing itself. `outer` has to be the smaller number, since both count inwards from
    // the skin.
    all.insert(all.end(), back.rbegin(), back.rend());
    return extrude(all, z0, z1);
}
// Closes the hall, but for a gate from x0 to x1.
Solid end_wall(float x0, float x1, float high, float z) {
    Outline all = arch(8);
    // The arch ends at its right foot, so the gate's corners follow from right to left and the
    // outline closes at the left foot. The gate is thus a notch from the floor and not a hole; it
    // needs x0 < x1, both between -792 and 792.
    all.insert(all.end(), {{x1, 0}, {x1, high}, {x0, high}, {x0, 0}});
    return extrude(all, z - 4, z + 4);
}

Bytes make_hall() {
    Thing it("ind_hangar", {16, 10.7f, 24});
    it.image = 1536;
    it.wear = 0.06f;
    it.most = 2900;
    const Finish sheet =
        coated({.color = {0.2f, 0.26f, 0.25f}, .gloss = 0.2f, .rust = 0.6f, .chips = 0.4f}, 1601);
    const Finish numbered =
        written(ribbed(sheet), Vec3(0.5f, 0.48f, 0.42f), "H-3", at({0, 780, 1194}), 130, 0.35f);
    // Bands of clear sheet let light in near the top.
    const Finish lit = marked(numbered, moulded({0.42f, 0.46f, 0.43f}, 0.4f, 0.9f, 1604), [](const Spot& s) {
        // A band lies where z / 4 is near a whole number: at z = 4, along is 1.5 and its fraction
        // 0.5. With 0.12 to both sides, a band is 0.96 m long in every 4 m.
        const float along = s.position.z / 4 + 0.5f;
        return std::abs(s.normal.z) < 0.5f && std::abs(std::abs(s.position.x) - 4.6f) < 0.9f &&
                       std::abs(along - std::floor(along) - 0.5f) < 0.12f
                   ? 0.9f
                   : 0.0f;
    });
    const int skin = it.finish(aged(lit, kYard)), steel = paint(it, {0.1f, 0.12f, 0.13f}, 1602),
              gate = paint(it, {0.36f, 0.13f, 0.05f}, 1603);
    // Six pieces, each 400 long, stand 400 apart from -1000 to 1000 and so join into the 24 m of
    // the hall.
    it.copies(row({0, 0, -1000}, {0, 0, 1000}, 6), ring(0, 8, -200, 200), skin);
    it.copies(row({0, 0, -1160}, {0, 0, 1160}, 7), ring(8, 34, -9, 9), steel, 0.5f);
    it.add(end_wall(-350, 350, 560, 1190), skin);
    it.add(end_wall(250, 410, 230, -1190), skin);
    // Its gate stands open, one half to each side.
    for (float x : {-530.0f, 530.0f}) {
        it.add(block({x, 282, 1196}, {350, 560, 6}), gate, 0.6f);
        Solid frame;  // each half is braced
        for (float y : {20.0f, 282.0f, 544.0f}) frame.add(block({x, y, 1200}, {346, 12, 5}));
        for (float side : {-168.0f, 168.0f}) frame.add(block({x + side, 282, 1200}, {12, 536, 5}));
        frame.add(beam({x - 160, 28, 1200}, {x + 160, 274, 1200}, 4, 10))
            .add(beam({x - 160, 536, 1200}, {x + 160, 290, 1200}, 4, 10));
        it.add(frame, steel, 0.4f);
    }
    it.add(block({0, 572, 1196}, {1420, 16, 7}), steel, 0.4f);
    return it.file();
}
const Asset hall(prop("sf/ind_hangar"), make_hall);

Bytes make_platform() {
    Thing it("ind_suporte", {6, 4.3f, 3});
    it.wear = 0.05f;
    it.most = 2900;
    constexpr float kDeck = 320;
    const int frame = paint(it, {0.11f, 0.14f, 0.16f}, 1611), yellow = paint(it, {0.43f, 0.26f, 0.03f}, 1612),
              deck = it.finish(aged(zinc(1613), kYard));
    // The deck leaves room for the stairs at its front.
    it.add(block({0, kDeck - 4, -64}, {600, 8, 172}).add(block({200, kDeck - 4, 86}, {200, 8, 128})), deck);
    std::vector<Transform> posts;
    for (float x : {-288.0f, 0.0f, 288.0f})
        for (float z : {-138.0f, 12.0f}) posts.push_back(at({x, 0, z}));
    for (float x : {112.0f, 288.0f}) posts.push_back(at({x, 0, 138}));
    it.copies(posts, i_beam({0, 0, 0}, {0, kDeck - 8, 0}, 18, 16, 2).add(block({0, 2, 0}, {32, 4, 32})),
              frame);
    for (float z : {-138.0f, 12.0f})
        it.add(i_beam({-298, kDeck - 17, z}, {298, kDeck - 17, z}, 18, 14, 2), frame, 0.5f);
    std::vector<Transform> treads;
    // Each tread is 20 higher and 25 further on. Being 6 thick, the first has its top at 20 and
    // the last at 317 + 3 = 320, level with the deck, so the count must follow any change of
    // kDeck.
    for (int i = 0; i < 16; ++i) treads.push_back(at({-287.5f + 25 * float(i), 17 + 20 * float(i), 86}));
    it.copies(treads, block({}, {30, 6, 112}), deck);
    for (float z : {28.0f, 144.0f}) it.add(beam({-296, 4, z}, {100, kDeck - 6, z}, 4, 22), frame, 0.5f);
    // This rail and the next one leave the deck's edge near x 100 open between z 22 and 148, where
    // the stairs arrive.
    it.add(railing({{-298, kDeck, 20},
                    {-298, kDeck, -148},
                    {298, kDeck, -148},
                    {298, kDeck, 148},
                    {104, kDeck, 148}},
                   109, 200),
           yellow, 0.6f);
    it.add(railing({{-298, kDeck, 22}, {98, kDeck, 22}}, 109, 200), yellow, 0.6f);
    it.add(rod({-290, 112, 146}, {104, kDeck + 108, 146}, 2.1f, 6), yellow, 0.6f);
    for (float t : {0.03f, 0.35f, 0.67f}) {
        const Vec3 foot = lerp(Vec3(-290, 8, 146), Vec3(104, kDeck, 146), t);
        it.add(rod(foot, foot + Vec3(0, 106, 0), 2, 6), yellow, 0.6f);
    }
    return it.file();
}
const Asset platform(prop("sf/ind_suporte"), make_platform);

Bytes make_generator() {
    Thing it("ind_gerador", {2.6f, 1.9f, 1.4f});
    Finish coat = coated({.color = {0.43f, 0.27f, 0.04f}, .gloss = 0.35f, .rust = 0.4f, .chips = 0.5f}, 1621);
    coat = written(coat, Vec3(0.02f), "GERADOR 2", at({40, 139, 68}), 12);
    coat = written(coat, Vec3(0.02f), "380 V", facing({0, 0, -1}, {60, 139, -68}), 9);
    coat = marked(
        coat, moulded(Vec3(0.02f), 0.6f, 0.5f, 1624), [](const Spot& s) {  // hazard stripes at its foot
            // The sum of x and z serves all four sides, as one of the two is constant on each; y
            // slants the stripes. A stripe and its gap take 1/7 m, about 14 cm. The body begins at
            // 0.16, so 8 cm of the band show.
            const float along = (s.position.x + s.position.z + s.position.y) * 7;
            return s.position.y < 0.24f && std::abs(s.normal.y) < 0.5f && along - std::floor(along) < 0.5f
                       ? 0.9f
                       : 0.0f;
        });
    const int skin = it.finish(aged(coat, kYard)), dark = it.finish(moulded(Vec3(0.02f), 0.5f, 0.6f, 1622)),
              steel = it.finish(rusty(0.5f, 1623));
    for (float z : {-56.0f, 56.0f}) it.add(block({0, 8, z}, {260, 16, 20}, 1), steel);
    it.add(block({0, 88, 0}, {250, 144, 132}, 3), skin);
    Solid side;
    // Made for the front alone and copied with a half turn for the back. Body, door, panel and
    // slits end at z 66, 67, 67.5 and 68.1, so no two of these faces fall into one plane.
    for (float x : {-84.0f, -28.0f, 28.0f, 84.0f}) {
        side.add(block({x, 83, 66}, {53, 106, 2}, 0.6f));
        side.add(block({x, 83, 66.8f}, {45, 98, 1.4f}, 0.6f));  // stiffened
        for (float y : {44.0f, 122.0f})
            side.add(rod({x - 26, y - 5, 67.4f}, {x - 26, y + 5, 67.4f}, 1.3f, 6));
    }
    it.copies({at({}), at({}, 180)}, side, skin);
    Solid slits;
    for (float x : {-84.0f, -28.0f, 28.0f, 84.0f})
        for (int i = 0; i < 6; ++i) slits.add(block({x, 92 + 6 * float(i), 67.4f}, {40, 2.4f, 1.4f}));
    for (float x : {-62.0f, 50.0f}) slits.add(block({x, 64, 68}, {3, 11, 2}, 0.5f));
    it.copies({at({}), at({}, 180)}, slits, dark, 0.6f);
    for (float x : {-126.0f, 126.0f}) it.add(block({x, 92, 0}, {3, 110, 104}), dark, 0.6f);
    it.add(bent_pipe({{-80, 158, 20}, {-80, 184, 20}, {-46, 184, 20}}, 6, 9, 10), steel);
    it.add(turned_up({{159, 17}, {165, 17}, {167, 12}, {167, 0}}, 16, {-80, 0, 20}), steel);
    // Eyes to lift it by, the filler of its tank, a hood over the fan.
    for (float x : {-104.0f, 104.0f})
        for (float z : {-48.0f, 48.0f})
            it.add(
                bent_pipe({{x - 6, 159, z}, {x - 6, 170, z}, {x + 6, 170, z}, {x + 6, 159, z}}, 1.5f, 4, 7),
                steel);
    it.add(turned_up({{159, 7}, {164, 7}, {165, 8.5f}, {169, 8.5f}, {170, 0}}, 16, {70, 0, 30}), dark);
    it.add(block({30, 163, -20}, {90, 8, 60}, 2), skin);
    return it.file();
}
const Asset generator(prop("sf/ind_gerador"), make_generator);

Bytes make_cabinet() {
    Thing it("ind_caixa_eletrica", {1, 1.9f, 0.6f});
    Finish coat = coated({.color = {0.23f, 0.27f, 0.27f}, .gloss = 0.3f, .rust = 0.45f, .chips = 0.5f}, 1631);
    coat = marked(coat, moulded({0.55f, 0.36f, 0.02f}, 0.5f, 0.7f, 1633), [](const Spot& s) {
        return s.normal.z > 0.5f && std::abs(s.position.x - 0.235f) < 0.17f &&
                       std::abs(s.position.y - 1.48f) < 0.12f
                   ? 1.0f
                   : 0.0f;
    });
    coat = written(coat, Vec3(0.015f), "PERIGO", at({23.5f, 153, 26}), 7);
    coat = written(coat, Vec3(0.015f), "ALTA TENSÃO", at({23.5f, 142, 26}), 4);
    const int skin = it.finish(aged(coat, kYard)), dark = it.finish(moulded(Vec3(0.02f), 0.5f, 0.6f, 1632)),
              foot = it.finish(aged(concrete(), kYard));
    it.add(block({0, 5, 0}, {100, 10, 60}, 1), foot);
    it.add(block({0, 96, -1}, {94, 174, 48}, 1), skin);
    it.add(block({0, 186.5f, 0}, {100, 7, 58}, 1), skin);
    for (float x : {-23.5f, 23.5f}) {
        it.add(block({x, 96, 24}, {45, 164, 2}, 0.6f), skin);
        for (int i = 0; i < 6; ++i) it.add(block({x, 28 + 5 * float(i), 25.4f}, {28, 2, 1.2f}), dark, 0.6f);
    }
    it.add(block({5, 102, 26}, {3, 13, 2.4f}, 0.6f), dark);
    return it.file();
}
const Asset cabinet(prop("sf/ind_caixa_eletrica"), make_cabinet);

Bytes make_road_block() {
    Thing it("ind_bloqueio", {3, 1, 0.6f});
    const Finish white = moulded({0.6f, 0.58f, 0.53f}, 0.55f, 0.8f, 1641),
                 red = moulded({0.42f, 0.035f, 0.02f}, 0.55f, 0.8f, 1642);
    // Left of the middle the remainder is -1 and not 1, but that is also true, so the bands go on
    // alternating: x = -0.3 gives -1 and red, x = 0.3 gives 0 and white.
    const int skin = it.finish(aged(
        marked(white, red, [](const Spot& s) { return floor_i(s.position.x / 0.5f) % 2 ? 0.95f : 0.0f; }),
        kYard));
    const Outline section = outline(
        {{-30, 0}, {30, 0}, {30, 10}, {15, 34, 5}, {9, 100, 3}, {-9, 100, 3}, {-15, 34, 5}, {-30, 10}});
    it.add(bar(section, -150, -1, 1.5f).add(bar(section, 1, 150, 1.5f)), skin);
    return it.file();
}
const Asset road_block(prop("sf/ind_bloqueio"), make_road_block);

Bytes make_sacks() {
    Thing it("ind_sacos", {2.2f, 0.9f, 0.9f});
    it.crease = 70;
    it.most = 2000;
    const Finish jute = cloth({0.3f, 0.235f, 0.15f}, 1.6f, 1651);
    const int skin = it.finish(aged(
        [=](const Spot& s) {
            Paint out = jute(s);
            out.color *= 0.78f + 0.4f * unit(cell_bits(s.part, 3, 4, 1652));
            return out;
        },
        kYard));
    constexpr int kWide[] = {5, 5, 4, 3}, kPainted = 8;  // few are painted, and lie in many places
    std::vector<Transform> places[kPainted];
    int number = 0;
    for (int course = 0; course < 4; ++course)
        for (int i = 0; i < kWide[course]; ++i)
            for (float z : {-21.5f, 21.5f}) {
                // The top course has a single row, laid at z 0. The skip comes before number
                // grows, so the numbers have no gaps: 28 sacks below, 3 on top.
                if (course == 3 && z > 0) continue;
                // A chance value from -1 to 1 that depends only on the sack's number and k, so
                // each build gives the same pile.
                auto by = [&](int k) { return unit(cell_bits(number, k, 0, 1653)) * 2 - 1; };
                const float x = (float(i) - float(kWide[course] - 1) / 2) * 43.5f;
                // Steps of 3 through 8 lists visit them all before one repeats (0, 3, 6, 1, 4, 7,
                // 2, 5), so sacks that follow each other come from different lists.
                places[number * 3 % kPainted].push_back(
                    {about_axis({0, 0, 1}, radians(by(2) * 5)) * from_yaw(radians(by(1) * 7)),
                     Vec3(x + 2 * by(3), 11.5f + 21.5f * float(course), course == 3 ? 0 : z)});
                ++number;
            }
    const Solid sack = cushion({}, {42, 23, 47}, 8, 1.6f, 3).shaped([](Vec3 p) {  // its ends are sewn
        // 0 in the middle and 1 at the ends, where the sack keeps 86% of its width and 55% of its
        // height and sags by 1.4.
        const float end = std::abs(p.z) / 23.5f;
        return Vec3(p.x * (1 - 0.14f * end * end), p.y * (1 - 0.45f * end * end * end) - 1.4f * end * end,
                    p.z);
    });
    for (const std::vector<Transform>& some : places) it.copies(some, sack, skin);
    return it.file();
}
const Asset sacks(prop("sf/ind_sacos"), make_sacks);

}  // namespace
}  // namespace standin
