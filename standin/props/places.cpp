// Larger things that one walks about in: a bus shelter, a park fountain, the ruin of a hut.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds three models from plain numbers, and a constant after each maker ties it to an asset
// path. A maker opens a Thing with its size in metres, registers finishes, and then adds solids
// measured in centimetres under the numbers those finishes gave, so a finish must be registered
// before the first solid that wears it. The finishes written here as functions read positions in
// metres. Glass and water go in through plain() with a material of their own. file() comes last
// and gives the bytes of all that was added.
Bytes make_bus_shelter() {
    Thing it("parada_moderna", {4.6f, 3.36f, 2});
    it.wear = 0.02f;
    Age age{.dirt = 0.5f, .splash = 0.6f, .streaks = 0.6f};
    int steel = it.finish(aged(
        coated({.color = {0.16f, 0.17f, 0.18f}, .gloss = 0.5f, .rust = 0.25f, .chips = 0.45f}, 1901), age));
    int roof = it.finish(
        aged(coated({.color = {0.42f, 0.43f, 0.42f}, .gloss = 0.4f, .rust = 0.2f, .chips = 0.3f}, 1902),
             {.dirt = 0.7f, .streaks = 0.6f}));
    int wood = it.finish(
        aged(timber({{0.3f, 0.18f, 0.09f}, {0.15f, 0.08f, 0.04f}, {1, 0, 0}, 0.4f, 0.3f}, 1903), age));
    Vec3 blue{0.02f, 0.08f, 0.22f}, pale(0.55f);
    // The second word is written over the result of the first. The lettering plane at z 84 lies
    // half a centimetre before the face of the board added further down (82 + 1.5 = 83.5), and the
    // two lines sit 8 above and below its middle at 300, so board and letters must move together.
    int sign = it.finish(aged(written(written(moulded(blue, 0.4f, 0.5f, 1904), pale, "ÔNIBUS",
                                              facing({0, 0, 1}, {196, 308, 84}), 8.5f, 0.1f),
                                      pale, "CENTRO", facing({0, 0, 1}, {196, 292, 84}), 6, 0.1f),
                              {.dirt = 0.3f, .splash = 0, .streaks = 0.3f}));
    // A poster in its lit case and a plan of the lines.
    Finish poster = [](const Spot& s) {
        float y = s.position.y, z = s.position.z;
        Paint out;
        // The picture depends on y and z alone, so both faces of the case show the same one. The
        // horizon waves between 1.00 and 1.10 m.
        float sea = 1.05f + 0.05f * float(exact::sin(double(z) * 9)),
              sun = glm::length(Vec2(z + 0.12f, y - 1.62f));
        out.color = y < sea ? lerp(Vec3(0.02f, 0.14f, 0.2f), Vec3(0.04f, 0.3f, 0.32f), (y - 0.4f))
                            : lerp(Vec3(0.62f, 0.25f, 0.07f), Vec3(0.55f, 0.42f, 0.2f), y - sea);
        // The disc spans y from 1.42 to 1.82, clear of the highest wave at 1.10, so the second
        // test decides only if the sun is lowered or the sea raised.
        if (sun < 0.2f && y > sea) out.color = {0.75f, 0.6f, 0.3f};
        out.roughness = 0.3f;
        return out;
    };
    // The picture may run through the case, but letters read one way only, so each face gets its
    // own. The planes at -214 and -206 lie half a centimetre outside the two panes at -213.5 and
    // -206.5.
    Finish text = written(poster, Vec3(0.6f), "VERÃO", facing({-1, 0, 0}, {-214, 78, 4}), 17, 0.05f);
    text = written(text, Vec3(0.6f), "VERÃO", facing({1, 0, 0}, {-206, 78, 4}), 17, 0.05f);
    int picture = it.finish(aged(text, {.dirt = 0.2f, .splash = 0, .streaks = 0.1f}));
    for (float x : {-210.0f, -70.0f, 70.0f, 210.0f}) it.add(block({x, 128, -72}, {9, 256, 9}, 0.8f), steel);
    for (float x : {-210.0f, 70.0f}) it.add(block({x, 256, 0}, {8, 12, 190}, 0.8f), steel, 0.7f);
    it.add(block({-70, 256, 0}, {8, 12, 190}, 0.8f).add(block({210, 256, 0}, {8, 12, 190}, 0.8f)), steel,
           0.7f);
    // The quarter turn lays the 460 of extrusion along x and the outline's own x along z. The
    // slope is 6 in 200.
    it.add(extrude(outline({{-100, 262, 2}, {100, 268, 2}, {100, 276, 3}, {-100, 270, 3}}), -230, 230, 1)
               .turned({0, 1, 0}, -90),
           roof, 0.8f);
    // The rails leave the glass its room: they fill 27.5 to 32.5 and 223.5 to 228.5, and a pane
    // 190 high about 128 runs from 33 to 223.
    for (float y : {30.0f, 226.0f}) it.add(block({0, y, -72}, {412, 5, 5}, 0.6f), steel, 0.7f);
    MaterialPtr glass = plain_material("vidro", {0.5f, 0.6f, 0.58f}, 0.06f, 0, 0.22f);
    glass->two_sided = true;
    // Each pane is centred between two posts. They stand 140 apart and are 9 thick, which leaves
    // 131 for a width of 130.
    for (float x : {-140.0f, 0.0f, 140.0f}) it.plain(pane({x, 128, -72}, {130, 190}), glass);
    it.plain(pane({210, 128, -16}, {104, 190}, {1, 0, 0}), glass);
    it.add(block({210, 30, -16}, {5, 5, 108}, 0.6f)
               .add(block({210, 226, -16}, {5, 5, 108}, 0.6f))
               .add(block({210, 128, 38}, {6, 256, 6}, 0.6f)),
           steel, 0.7f);
    // The cutter is 30 deep against 16 for the case, so it breaks through both faces and leaves a
    // frame. Its opening of 112 by 178 is the size of the panes below; change them together.
    it.add(cut(block({-210, 120, 4}, {16, 200, 132}, 2), block({-210, 120, 4}, {30, 178, 112})), steel);
    for (float s : {-1.0f, 1.0f})
        it.add(pane({-210 + s * 3.5f, 120, 4}, {112, 178}, {s, 0, 0}), picture, 1.2f);
    it.add(block({-210, 11, 4}, {12, 22, 100}, 1), steel, 0.6f);
    // Boards 9 wide at steps of 10.5 leave gaps of 1.5. Their undersides are at 44.2, just over
    // the bearers, whose tops are at 42.6 + 1.5 = 44.1.
    for (int i = 0; i < 4; ++i)
        it.add(board({10, 46, -52 + 10.5f * float(i)}, {250, 3.6f, 9}, uint32_t(i + 3), 0.1f), wood);
    for (float x : {-90.0f, 10.0f, 110.0f})
        it.add(block({x, 22, -37}, {5, 44, 7}, 0.6f).add(block({x, 42.6f, -36}, {5, 3, 42}, 0.5f)), steel);
    it.add(rod({196, 262, 77}, {196, 336, 77}, 3, 9), steel);
    it.add(block({196, 300, 82}, {52, 42, 3}, 0.8f), sign, 1.3f);
    return it.file();
}
const Asset bus_shelter(prop("pacote/parada_moderna"), make_bus_shelter);

Bytes make_fountain() {
    Thing it("fonte_lago", {5.8f, 2.6f, 5.8f});
    it.wear = 0.02f;
    Finish granite = stone({.light = {0.42f, 0.39f, 0.34f},
                            .dark = {0.24f, 0.22f, 0.19f},
                            .rough = 0.12f,
                            .size = 0.5f,
                            .lichen = 0.35f},
                           1911);
    // The angle is counted in stones, so whole numbers are joints. The distance to the nearest
    // one, times the radius and 0.39 (a sixteenth of a turn in radians), is an arc in metres,
    // which keeps a joint 12 mm wide at any radius. The limit of 2.3 m keeps joints off most of
    // the basin's floor.
    Finish joints = [=](const Spot& s) {  // the basin is laid of sixteen stones
        Paint out = granite(s);
        float a = float(exact::atan2(double(s.position.x), double(s.position.z))) / (2 * kPi) * 16,
              r = glm::length(Vec2(s.position.x, s.position.z));
        if (r > 2.3f && std::abs(a - std::round(a)) * r * 0.39f < 0.006f)
            out.color *= 0.35f, out.height -= 0.004f;
        return out;
    };
    int rim = it.finish(aged(joints, {.dirt = 0.5f, .splash = 0.6f, .streaks = 0.8f, .moss = 0.4f}));
    int carved = it.finish(aged(granite, {.dirt = 0.5f, .splash = 0, .streaks = 1, .moss = 0.45f}));
    // Pairs are height, then radius. The outline climbs the outside, crosses the lip and goes down
    // the inside to the floor at 18, where radius 0 closes it. There is no underside, as it rests
    // on the ground.
    it.add(turned_up({{0, 290},
                      {9, 290},
                      {12, 284},
                      {44, 278},
                      {47, 284},
                      {52, 290},
                      {58, 288},
                      {60, 280},
                      {60, 258},
                      {56, 252},
                      {20, 250},
                      {18, 0}},
                     32),
           rim);
    // This starts at 18, on the basin's floor. The next two pieces start at 150 and 212, a little
    // below the bowl floors at 152 and 215, so no gap shows where they meet.
    it.add(turned_up({{18, 62},
                      {30, 62},
                      {34, 52},
                      {52, 40},
                      {58, 44},
                      {62, 40},
                      {84, 22},
                      {104, 20},
                      {124, 27},
                      {130, 34},
                      {134, 28},
                      {142, 36},
                      {150, 78},
                      {160, 104},
                      {165, 107},
                      {168, 104},
                      {162, 96},
                      {154, 60},
                      {152, 0}},
                     24),
           carved);
    it.add(turned_up({{150, 20},
                      {158, 21},
                      {162, 14},
                      {184, 10},
                      {200, 14},
                      {206, 12},
                      {212, 30},
                      {218, 46},
                      {221, 47},
                      {222, 44},
                      {217, 34},
                      {215, 0}},
                     18),
           carved);
    it.add(
        turned_up({{212, 8}, {224, 9}, {230, 13}, {238, 13.5f}, {246, 9}, {252, 5}, {257, 4}, {260, 0}}, 12),
        carved);
    MaterialPtr water = plain_material("agua", {0.05f, 0.13f, 0.12f}, 0.04f, 0, 0.72f);
    // Each sheet is a little wider than the bowl at its level, so its edge hides in the stone: at
    // 43 the basin's wall stands at about 251 and the water reaches 253. The upper sheet also runs
    // inward to 14, inside the stem there. The outer radius comes first, as on the bowl floors, so
    // that the sheets face up.
    it.plain(turned_up({{43, 253}, {43, 0}}, 32), water),
        it.plain(turned_up({{161, 95}, {161, 14}}, 24), water);
    // Water that runs over both bowls, as thin threads.
    MaterialPtr fall = plain_material("agua_corrente", {0.72f, 0.8f, 0.82f}, 0.1f, 0, 0.35f);
    fall->two_sided = true;
    for (int i = 0; i < 12; ++i) {
        double a = i * kPi / 6;
        Vec3 out{float(exact::cos(a)), 0, float(exact::sin(a))}, side{-out.z, 0, out.x};
        // A ribbon of five rows that moves out evenly and drops with the square of t, as falling
        // water does. From the lower bowl, halfway along, it is 117 out and 136.25 high; it ends
        // at 44, just over the water at 43.
        auto thread = [&](float r, float y0, float y1, float wide) {
            Solid s;
            for (int k = 0; k < 5; ++k) {
                float t = float(k) / 4, w = wide * (1 - 0.45f * t);
                Vec3 p = out * (r + 22 * t) + Vec3(0, lerp(y0, y1, t * t), 0);
                s.points.push_back(p - side * w), s.points.push_back(p + side * w);
            }
            // Each row has two points, so k steps by 2 over four quads, and the last one uses
            // points 6 to 9.
            for (uint32_t k = 0; k < 8; k += 2)
                s.faces.push_back({k, k + 1, k + 3}), s.faces.push_back({k, k + 3, k + 2});
            it.plain(s, fall, 60);
        };
        // The small upper bowl gets a thread in every second direction, six in all. They end 68
        // out at 163, just above the lower bowl's water at 161.
        if (i % 2 == 0) thread(46, 221, 163, 3);
        thread(106, 167, 44, 4.5f);
    }
    return it.file();
}
const Asset fountain(prop("pacote2/fonte_lago"), make_fountain);

Bytes make_ruin() {
    Thing it("ruina_pedra", {6.5f, 2.9f, 6});
    it.image = 1536;
    it.wear = 0.025f;
    it.most = 2900;
    // Rubble masonry: courses of uneven height, stones of uneven length.
    Finish rock = stone({.light = {0.36f, 0.32f, 0.26f},
                         .dark = {0.17f, 0.15f, 0.125f},
                         .rough = 0.35f,
                         .size = 0.6f,
                         .lichen = 0.5f},
                        1921);
    Finish masonry = [=](const Spot& s) {
        Paint out = rock(s);
        Vec3 p = s.position;
        bool top = s.normal.y > 0.7f;
        // On upright faces a course follows the height and a stone runs along whichever horizontal
        // axis the face spans. On tops the courses go along the wall instead, one every 0.21 / 0.7
        // = 0.3 m; beyond 2.6 m in x the wall is taken to run along z.
        float along = std::abs(s.normal.x) > std::abs(s.normal.z) ? p.z : p.x,
              up = top ? (std::abs(p.x) > 2.6f ? p.z : p.x) * 0.7f : p.y;
        if (top) along = std::abs(p.x) > 2.6f ? p.x : p.z;
        // The shift comes before courses and stones are picked, so joints, tones and relief all
        // wander together.
        along += (lumps(p * 7.0f, 1922) - 0.5f) * 0.035f, up += (lumps(p * 7.0f, 1923) - 0.5f) * 0.032f;
        // Courses are a fixed 0.21 m high and look uneven through the shift above. Each has one
        // stone length, from 0.2 to 0.48 m, and the next line slides each course by its own share
        // of a stone so that upright joints don't line up.
        float row = up / 0.21f, course = std::floor(row),
              length = 0.2f + 0.28f * unit(cell_bits(int(course), 3, 1, 1924));
        float place = along / length + unit(cell_bits(int(course), 7, 2, 1925)), stone_at = std::floor(place);
        // Distances to the nearest joint, turned back into metres: a row of 3.1 gives 0.1 * 0.21 =
        // 0.021. The mortar is full up to 8 mm and gone at 22 mm.
        float u = std::min(place - stone_at, 1 - place + stone_at) * length,
              v = std::min(row - course, 1 - row + course) * 0.21f, edge = std::min(u, v);
        float tone = unit(cell_bits(int(course), int(stone_at), 5, 1926)),
              joint = smoothstep(0.022f, 0.008f, edge);
        out.color *= 0.72f + 0.55f * tone;
        out.color = lerp(out.color, Vec3(0.27f, 0.235f, 0.18f) * (0.6f + 0.5f * lumps(p * 60.0f, 1927)),
                         joint * 0.7f);
        out.height += 0.018f * smoothstep(0.0f, 0.045f, edge) + 0.012f * tone * (1 - joint);
        return out;
    };
    int wall = it.finish(aged(masonry, {.dirt = 0.5f, .splash = 0.5f, .streaks = 0.4f, .moss = 0.5f}));
    int loose = it.finish(aged(rock, {.dirt = 0.5f, .splash = 0.4f, .moss = 0.45f})),
        beam_skin = it.finish(aged(timber({.along = {0, 1, 0}, .grey = 0.9f, .size = 1.5f}, 1928),
                                   {.dirt = 0.5f, .moss = 0.3f}));
    // Each wall by its broken upper edge, in (along, height); a step every stone or so.
    auto broken = [&](std::vector<Vec2> edge, uint32_t seed) {
        // The outline runs along the ground from left to right and back along the top, so the
        // points of `edge` must come in rising x. Steps are 22 to 48 wide, and the loop stops
        // within 8 of the end so as not to leave a sliver.
        Outline out{{edge.front().x, 0}, {edge.back().x, 0}};
        float x = edge.back().x;
        for (int i = 0; x > edge.front().x + 8; ++i) {
            float next = std::max(edge.front().x, x - 22 - 26 * unit(cell_bits(i, 1, 0, seed))), y = 0;
            for (size_t k = 1; k < edge.size(); ++k)
                if (x <= edge[k].x && x >= edge[k - 1].x)
                    y = lerp(edge[k - 1].y, edge[k].y, (x - edge[k - 1].x) / (edge[k].x - edge[k - 1].x));
            y += 16 * unit(cell_bits(i, 2, 0, seed)) - 8;
            out.push_back({x, y});
            out.push_back({next, y + 6 * unit(cell_bits(i, 3, 0, seed)) - 3});
            // The small step on makes each riser lean slightly instead of putting two points at
            // one x.
            x = next - 0.6f;
        }
        return out;
    };
    auto build = [&](const Outline& side, Transform place, const std::vector<Outline>& holes = {}) {
        // The extrusion has points only along its outline and holes, so it is divided before it is
        // dented.
        Solid s = extrude(side, -22, 22, 0, holes);
        it.add(dented(divided(s, 85), 4.5f, 60, 1929).placed(place), wall);
    };
    build(broken({{-322, 190}, {-240, 282}, {-60, 262}, {90, 238}, {200, 150}, {322, 205}}, 3),
          at({0, 0, -276}), {{{-110, 95}, {-40, 95}, {-40, 185}, {-110, 185}}});
    build(broken({{-255, 205}, {-120, 150}, {-20, 52}, {60, 30}}, 4), at({300, 0, 0}, 90));
    build(broken({{-255, 200}, {-100, 232}, {40, 170}, {255, 245}}, 5), at({-300, 0, 0}, -90),
          {{{-30, 100}, {35, 100}, {35, 160}, {-30, 160}}});
    // The front is built as two pieces in one place; the gap from -90 to 70 is the way in.
    build(broken({{-322, 240}, {-230, 210}, {-90, 120}}, 6), at({0, 0, 276}));
    build(broken({{70, 60}, {180, 82}, {322, 40}}, 7), at({0, 0, 276}));
    for (int i = 0; i < 26; ++i) {  // what fell
        auto by = [&](int k) { return unit(cell_bits(i, k, 0, 1930)); };
        Vec3 p = i < 14   ? Vec3(190 + 110 * by(1), 0, 40 + 190 * by(2))
                 : i < 20 ? Vec3(-20 + 150 * by(1), 0, 190 + 60 * by(2))
                          : Vec3(-200 + 360 * by(1), 0, -220 + 40 * by(2));
        Vec3 size(22 + 26 * by(3), 14 + 14 * by(4), 20 + 18 * by(5));
        // Both turns go about the origin, so the move comes last. Lifting by 0.38 of the height
        // instead of half sinks a stone 20 high by 2.4 into the ground.
        it.add(dented(block({}, size, 3), 4, 16, uint32_t(i + 9))
                   .turned({0, 1, 0}, by(6) * 180)
                   .turned({0, 0, 1}, by(7) * 24 - 12)
                   .moved(p + Vec3(0, size.y * 0.38f, 0)),
               loose, 0.7f);
    }
    it.add(beam({-270, 170, -180}, {120, 12, 110}, 17, 17, {0, 0, 1}, 5), beam_skin);
    it.add(beam({-262, 150, 90}, {30, 10, -60}, 14, 14, {0, 0, 1}, 6), beam_skin);
    return it.file();
}
const Asset ruin(prop("ruina_pedra"), make_ruin);

}  // namespace
}  // namespace standin
