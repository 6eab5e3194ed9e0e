// What stands behind houses and before shops: gas, rubbish, washing, tables.
#include "engine/base/exact.h"
#include "standin/kit/grain.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Builds household and shop goods, each maker filling a Thing (size in metres, solids in
// centimetres) and returning its finished bytes to an Asset. Two makers take arguments and are
// bound through lambdas: make_line hangs clothes or sheets from two cords, and make_heap turns a
// Heap into covered pallets. For each stack of a heap, one Drape gives the sheet as well as the
// points where cords or stones lie, so these follow its outline. Settings such as image and crease
// may come after the solids but must be made before file().
constexpr Age kYard{.dirt = 0.5f, .splash = 0.6f, .streaks = 0.4f};

Bytes make_gas() {
    Thing it("botijao", {0.36f, 0.48f, 0.36f});
    const int blue = it.finish(
                  aged(coated({.color = {0.05f, 0.13f, 0.22f}, .gloss = 0.45f, .rust = 0.45f, .chips = 0.7f},
                              2301),
                       kYard)),
              brass_skin = it.finish(metal({0.45f, 0.3f, 0.1f}, 0.35f, 0.5f, 2302));
    // Profiles are pairs of height and radius from the bottom up; a radius of 0 at the end closes
    // the top.
    it.add(turned_up(
               {{0, 13}, {5, 13}, {5, 15}, {8, 17.6f}, {18, 18}, {27, 17.6f}, {34, 14.5f}, {38, 8}, {39, 0}},
               24),
           blue);
    // The profile returns to its first point, since the collar is a tube with a wall and not a
    // filled body. It begins at 33, sunk into the shoulder. The block is longer than the collar is
    // wide, so one cut opens two opposite hand holes and the next cut the other two.
    Solid collar = cut(turned_up({{33, 11}, {48, 11}, {48, 9.8f}, {33, 9.8f}, {33, 11}}, 24),
                       block({0, 42, 0}, {30, 7, 9}));
    it.add(cut(collar, block({0, 42, 0}, {9, 7, 30})), blue);
    it.add(turned_up({{38, 2.6f}, {42, 2.6f}, {43, 1.7f}, {45, 1.7f}, {45.5f, 0}}, 10), brass_skin);
    it.add(rod({0, 42, 0}, {6, 42, 0}, 1.2f, 8), brass_skin, 0.5f);
    it.image = 512;
    return it.file();
}
const Asset gas(prop("botijao"), make_gas);

Bytes make_bag() {
    Thing it("saco_lixo", {0.65f, 0.6f, 0.6f});
    const int skin = it.finish(
        aged(moulded(Vec3(0.012f), 0.28f, 0.5f, 2311), {.dirt = 0.3f, .splash = 0.3f, .streaks = 0.1f}));
    Solid bag = turned_up({{0, 20},
                           {3, 28},
                           {12, 32},
                           {24, 31},
                           {34, 25},
                           {42, 14},
                           {47, 6},
                           {49, 4},
                           {52, 7},
                           {58, 10},
                           {60, 6},
                           {58, 0}},
                          22);
    // Divided first, because dents can only move points that are there; then broad dents, and
    // small ones over them.
    it.add(dented(dented(divided(bag, 9), 3.4f, 13, 2312), 1.6f, 5, 2313), skin);
    it.add(lathe({{-1, 4.2f}, {-1, 5.4f}, {1, 5.4f}, {1, 4.2f}, {-1, 4.2f}}, 10)
               .turned({0, 0, 1}, 90)
               .moved({0, 49, 0}),
           it.finish(moulded({0.4f, 0.3f, 0.03f}, 0.5f, 0.3f, 2314)), 0.4f);
    it.crease = 50;
    it.image = 512;
    return it.file();
}
const Asset bag(prop("saco_lixo"), make_bag);

Bytes make_sign() {
    Thing it("placa_cavalete", {0.65f, 1, 0.6f});
    const int wood =
        it.finish(aged(timber({.along = {0, 1, 0}, .grey = 0.2f, .varnish = 0.4f}, 2321), kYard));
    const Finish slate =
        coated({.color = Vec3(0.018f, 0.022f, 0.02f), .gloss = 0, .rust = 0, .chips = 0.1f}, 2322);
    // The writing has the same lean as the boards. Each line of text takes this basis and goes
    // through this transform, so offsets such as 22 and -16 count along the slope and not straight
    // up.
    const Transform face = {about_axis({1, 0, 0}, radians(-14.5f)), Vec3(0, 56, 16)};
    Finish text =
        written(slate, Vec3(0.6f, 0.6f, 0.55f), "CAFÉ", {face.basis, face(Vec3(0, 22, 0))}, 13, 0.35f);
    text = written(text, Vec3(0.6f, 0.42f, 0.1f), "PÃO QUENTE", {face.basis, face(Vec3(0, 2, 0))}, 7, 0.35f);
    text = written(text, Vec3(0.6f, 0.6f, 0.55f), "R$ 3,00", {face.basis, face(Vec3(0, -16, 0))}, 9, 0.35f);
    const int board_skin = it.finish(aged(text, {.dirt = 0.2f, .splash = 0.3f}));
    Solid wing = cut(block({0, 50, 0}, {65, 102, 2.6f}, 0.4f), block({0, 53, 0}, {55, 82, 9}));
    Solid field = block({0, 53, 0}, {56, 83, 1});
    for (float s : {1.0f, -1.0f}) {
        // The second wing is the first turned by half a circle, so the two lean towards each
        // other. A top at 101 comes in by 101 * sin(14.5 degrees) = 25.3 of the 28, and the wings
        // nearly meet.
        const Transform lean{from_yaw(s > 0 ? 0 : kPi) * about_axis({1, 0, 0}, radians(-14.5f)),
                             Vec3(0, 1, s * 28)};
        it.add(wing.placed(lean), wood), it.add(field.placed(lean), board_skin);
    }
    it.image = 512;
    return it.file();
}
const Asset sign(prop("placa_cavalete"), make_sign);

Bytes make_roof_tank() {
    Thing it("caixa_agua", {1.4f, 1.3f, 1.4f});
    const int blue = it.finish(
                  aged(moulded({0.03f, 0.12f, 0.3f}, 0.5f, 0.6f, 2331), {.dirt = 0.5f, .streaks = 0.8f})),
              grey = it.finish(aged(moulded(Vec3(0.3f), 0.5f, 0.4f, 2332)));
    std::vector<Vec2> wall{{0, 50}};
    // Four ribs, each 12 high and standing out by 3. Their middles are 24 apart, so the heights
    // keep rising from point to point. The wall widens upwards: 52 + 18 * 0.13 = 54.3 at the
    // lowest rib, 63.7 at the highest.
    for (float y : {18.0f, 42.0f, 66.0f, 90.0f})
        wall.insert(wall.end(), {{y - 6, 52 + y * 0.13f},
                                 {y - 3, 55 + y * 0.13f},
                                 {y + 3, 55 + y * 0.13f},
                                 {y + 6, 52 + y * 0.13f}});
    wall.insert(wall.end(),
                {{106, 67}, {108, 70}, {113, 70}, {115, 66}, {124, 40}, {126, 22}, {130, 20}, {130, 0}});
    it.add(turned_up(wall, 28), blue);
    it.add(bent_pipe({{50, 96, 0}, {66, 96, 0}, {66, 0, 0}}, 2.4f, 5, 7), grey);
    return it.file();
}
const Asset roof_tank(prop("caixa_agua"), make_roof_tank);

Bytes make_table() {
    Thing it("mesa_madeira", {1.8f, 0.78f, 1.5f});
    const int wood = it.finish(aged(timber({.along = {1, 0, 0}, .grey = 0.7f, .size = 1.3f}, 2341),
                                    {.dirt = 0.4f, .moss = 0.2f})),
              leg = it.finish(aged(timber({.along = {0, 1, 0}, .grey = 0.8f, .size = 1.3f}, 2342),
                                   {.dirt = 0.5f, .splash = 0.8f}));
    for (int i = 0; i < 4; ++i)
        it.add(board({0, 75.5f, -28.5f + 19.0f * float(i)}, {180, 5, 18.2f}, uint32_t(i + 5), 0.7f), wood);
    for (float s : {-1.0f, 1.0f}) {
        // s + 20 gives 19 and 21. Without the shift a negative float would be turned into an
        // unsigned number, which is undefined.
        it.add(board({0, 43, s * 62}, {172, 5, 25}, uint32_t(s + 20), 0.7f), wood);
        for (float x : {-62.0f, 62.0f}) {
            it.add(beam({x, 0, s * 20}, {x, 73, s * 14}, 9, 9, {1, 0, 0}, 3), leg);
            it.add(beam({x, 0, s * 66}, {x, 41, s * 58}, 9, 8, {1, 0, 0}, 4), leg, 0.8f);
        }
    }
    // Crosses the legs of the table and of both benches at this x, and so ties the three together.
    for (float x : {-62.0f, 62.0f}) it.add(beam({x, 36, -66}, {x, 36, 66}, 7, 9, {1, 0, 0}, 6), leg, 0.8f);
    return it.file();
}
const Asset table(prop("pacote2/mesa_madeira"), make_table);

// Cloth that hangs from a line in x and y, its upper edge at 0, swaying a little.
Solid hanging(const Outline& shape, uint32_t seed) {
    return divided(extrude(shape, -0.5f, 0.5f), 11).shaped([=](Vec3 p) {
        // The sway grows from a factor of 2 at the line to 8 at 60 cm below it, and stays there.
        // The noise changes three times slower along y than along x, which makes upright folds. It
        // leaves z out, so both faces of the cloth move together and its thickness stays.
        const float low = clamp01(-p.y / 60), wave = lumps({p.x / 15, p.y / 45, 4}, seed) - 0.5f;
        return Vec3(p.x, p.y, p.z + wave * (2 + 6 * low));
    });
}

Bytes make_line(const char* name, Vec3 size, bool shirts) {
    Thing it(name, size);
    // Half the width, and the height, in centimetres: 220 and 190 for 4.4 by 1.9 m. No part
    // follows size.z; the arms are 100 long whatever it says, so callers should pass 1.
    const float half = size.x * 50, high = size.y * 100, line = high - 9;
    const int wood = it.finish(
                  aged(timber({.along = {0, 1, 0}, .grey = 0.8f}, 2351), {.dirt = 0.4f, .splash = 0.8f})),
              cord = it.finish(cloth(Vec3(0.4f), 0.2f, 2352));
    for (float s : {-1.0f, 1.0f}) {
        it.add(turned_up({{0, 4.2f}, {high - 2, 3.4f}, {high, 2}, {high, 0}}, 9, {s * (half - 5), 0, 0}),
               wood);
        it.add(board({s * (half - 5), high - 8, 0}, {5, 5, 100}, 3, 0.2f), wood, 0.7f);
    }
    const float ends = half - 5;
    for (float z : {-42.0f, 42.0f})
        it.add(pipe(curve({{-ends, line, z}, {0, line - 7, z}, {ends, line, z}}, 5), 0.35f, 4), cord, 0.3f);
    const Vec3 colors[] = {{0.55f, 0.53f, 0.48f}, {0.42f, 0.05f, 0.04f}, {0.05f, 0.12f, 0.3f},
                           {0.5f, 0.34f, 0.06f},  {0.08f, 0.22f, 0.12f}, {0.3f, 0.3f, 0.33f}};
    int skins[6];
    for (int i = 0; i < 6; ++i)
        skins[i] = it.finish(aged(cloth(colors[i], 1.2f, uint32_t(2360 + i)),
                                  {.dirt = 0.1f, .splash = 0.1f, .streaks = 0.05f}));
    const Outline shirt = outline({{-19, -62, 2},
                                   {19, -62, 2},
                                   {20, -24},
                                   {34, -30, 2},
                                   {38, -16, 2},
                                   {18, 0},
                                   {7, -1},
                                   {0, -6, 3},
                                   {-7, -1},
                                   {-18, 0},
                                   {-38, -16, 2},
                                   {-34, -30, 2},
                                   {-20, -24}},
                                  45),
                  trousers = outline(
                      {{-20, -92, 1}, {-4, -92, 1}, {0, -30}, {4, -92, 1}, {20, -92, 1}, {17, 0}, {-17, 0}},
                      45),
                  sheet = outline({{-62, -118, 1}, {62, -118, 1}, {62, 0}, {-62, 0}}, 45),
                  towel = outline({{-24, -78, 1}, {24, -78, 1}, {24, 0}, {-24, 0}}, 45);
    // Counts on across both lines. Form, colour and sway all follow from it, so the second line
    // does not simply repeat the first.
    int n = 0;
    for (float z : {-42.0f, 42.0f}) {
        float x = -ends + (shirts ? 45.0f : 72.0f) + (z > 0 ? 12.0f : 0.0f);
        while (x < ends - (shirts ? 38 : 30)) {
            const bool wide = !shirts && (n % 3 != 2) && x < ends - 64;
            const Outline& form = shirts ? (n % 3 == 1 ? trousers : shirt) : wide ? sheet : towel;
            // The height follows the cord's sag in two straight slopes, 7 lower at the middle,
            // plus 1. Steps of 5 through 6 skins meet each one before any comes again, so
            // neighbours on a line differ in colour.
            it.add(hanging(form, uint32_t(2370 + n)).moved({x, line - 7 * (1 - std::abs(x) / ends) + 1, z}),
                   skins[(n * 5 + (z > 0 ? 2 : 0)) % 6], 0.8f);
            // Has to come before ++n, as the step depends on the piece just hung. Shirts reach 38
            // to each side and trousers 20, so 66 leaves 8 between trousers and the next shirt,
            // and 82 leaves 6 between two shirts.
            x += shirts ? (n % 3 == 1 ? 66.0f : 82.0f) : wide ? 112.0f : 62.0f;
            ++n;
        }
    }
    it.crease = 60;
    return it.file();
}
const Asset washing(prop("pacote2/varal_a"), [] { return make_line("varal_a", {4.4f, 1.9f, 1}, true); });
const Asset sheets(prop("pacote2/varal_b"), [] { return make_line("varal_b", {4, 1.8f, 1}, false); });

// text_file() gives a list of buffers where file() gives a single one, hence the other return
// type.
std::vector<Bytes> make_plastic_chair() {
    Thing it("plastic_monobloc_chair_01", {0.57f, 0.82f, 0.55f});
    const int white =
        it.finish(aged(moulded(Vec3(0.62f), 0.45f, 0.7f, 2381), {.dirt = 0.5f, .splash = 0.4f}));
    it.add(block({0, 42, 2}, {44, 2, 42}, 0.8f), white);
    Solid back =
        extrude(outline({{-22, 0, 2}, {22, 0, 2}, {25, 36, 12}, {-25, 36, 12}}, 30), -1, 1, 0.5f,
                {rounded_rect({-12, 18}, {5, 24}, 2.4f, 45), rounded_rect({-4, 18}, {5, 26}, 2.4f, 45),
                 rounded_rect({4, 18}, {5, 26}, 2.4f, 45), rounded_rect({12, 18}, {5, 24}, 2.4f, 45)});
    it.add(back.turned({1, 0, 0}, -12).moved({0, 45, -18}), white);
    for (float s : {-1.0f, 1.0f}) {
        it.add(loft({{{s * 20, 42, 16}, {s * 25, 42, 16}, {s * 25, 42, 23}, {s * 20, 42, 23}},
                     {{s * 25, 0, 22}, {s * 28, 0, 22}, {s * 28, 0, 27}, {s * 25, 0, 27}}})
                   .scaled({1, 1, 1}),
               white);
        it.add(beam({s * 26.5f, 0, 24}, {s * 23, 62, 16}, 4, 2.4f, {0, 0, 1}), white, 0.8f);
        it.add(beam({s * 26.5f, 0, -25}, {s * 22, 62, -21}, 4, 2.4f, {0, 0, 1}), white, 0.8f);
        it.add(block({s * 24.5f, 63, -3}, {5, 2, 40}, 0.8f), white, 0.8f);
    }
    it.image = 512;
    return it.text_file();
}
const Asset plastic_chair(furniture("plastic_monobloc_chair_01"), make_plastic_chair);

// Goods on pallets under sheets, whose hems leave what stands below to be seen.
struct Heap {
    const char* name;
    Vec3 size;
    Vec3 color;
    // In centimetres, unlike size above. The y of a middle has to be 0, because make_heap sets the
    // stones at size.y + 4 without adding it.
    std::vector<std::pair<Vec3, Vec3>> stacks;  // middle on the ground, size
    // Finishes and stacks take this number and the few after it, so the seeds of the heaps are
    // kept 10 apart.
    uint32_t seed;
    bool stones = false;  // hold the sheets, in place of cords
};

// A sheet over a stack: nearly flat on top, then in folds down to its hem.
class Drape {
public:
    Drape(Vec3 middle, Vec3 size, uint32_t seed) : middle_(middle), size_(size), seed_(seed) {}

    // A point of it: down is 0 at the upper edge and 1 at the hem.
    Vec3 at(float round, float down, float out = 0) const {
        const double a = 2 * kPi * double(round);
        const auto c = float(exact::cos(a)), s = float(exact::sin(a));
        auto eighth = [](float v) { return v * v * v * v * v * v * v * v; };
        // With a power of 8 the outline is a rectangle with rounded corners, 1 cm outside the
        // stack: a width of 98 gives 50 at round 0. The even power drops the signs, and c and s
        // are never both 0, so pow never meets a 0.
        const float edge = float(
            exact::pow(double(eighth(c / (size_.x / 2 + 1)) + eighth(s / (size_.z / 2 + 1))), -1.0 / 8));
        const float shift = float(seed_ % 7);
        // 9 and 14 are whole numbers of waves, so the folds join up where round goes from 1 back
        // to 0.
        const float fold = 0.6f * float(exact::sin(a * 9 + double(shift))) +
                           0.4f * float(exact::sin(a * 14 + double(shift) * 2));
        const float corner = 4 * c * c * s * s;  // where cloth is left over
        // fold stays between -1 and 1, so the hem stands out by at least 2.5 - 2.2 = 0.3 and does
        // not slip inside the upper edge. Only near the corners, where corner nears 1, are up to 5
        // more added.
        const float away = edge + out + down * (2.5f + 2.2f * fold + 5 * corner * corner);
        const float hem = size_.y * 0.36f - 7 * corner + 3 * fold;
        return middle_ + Vec3(c * away, lerp(size_.y - 2, hem, down), -s * away);
    }
    Solid sheet() const {
        constexpr int kRound = 56;
        std::vector<std::vector<Vec3>> rings;
        for (float down : {1.0f, 0.7f, 0.4f, 0.14f, 0.0f}) {
            std::vector<Vec3>& ring = rings.emplace_back();
            for (int i = 0; i < kRound; ++i) ring.push_back(at(float(i) / kRound, down));
        }
        for (float in : {0.93f, 0.55f, 0.2f}) {
            std::vector<Vec3> ring;
            // rings[4] is the upper edge, made with down = 0, so this index depends on the list
            // above. Drawn in to 0.93, 0.55 and 0.2 of its width, it makes the top.
            for (const Vec3 p : rings[4]) {
                const Vec3 q = lerp(middle_, p, in);
                ring.push_back({q.x, middle_.y + size_.y + 3.5f * (lumps(q / 17.0f, seed_) - 0.5f), q.z});
            }
            rings.push_back(std::move(ring));
        }
        return loft(rings);
    }

private:
    Vec3 middle_, size_;
    uint32_t seed_;
};

Bytes make_heap(const Heap& heap) {
    Thing it(heap.name, heap.size);
    const int canvas = it.finish(
                  aged(cloth(heap.color, 0.6f, heap.seed), {.dirt = 0.6f, .splash = 0.3f, .streaks = 0.5f})),
              rope = it.finish(cloth({0.3f, 0.24f, 0.14f}, 0.3f, heap.seed + 1)),
              wood = it.finish(aged(timber({.along = {1, 0, 0}, .grey = 0.4f}, heap.seed + 2))),
              grey = it.finish(aged(stone({}, heap.seed + 4)));
    uint32_t seed = heap.seed;
    for (const auto& [middle, size] : heap.stacks) {
        const Drape drape(middle, size, ++seed);
        it.add(drape.sheet(), canvas);
        for (float z : {-0.4f, 0.0f, 0.4f})
            it.add(block(middle + Vec3(0, 4, z * size.z), {size.x, 8, 9}), wood, 0.5f);
        it.add(block(middle + Vec3(0, 9.5f, 0), {size.x + 3, 3, size.z + 3}), wood, 0.6f);
        // Crates side by side, with gaps between their boards.
        const float high = size.y * 0.62f - 11;
        it.add(block(middle + Vec3(0, 11 + high / 2, 0), {size.x - 9, high, size.z - 9}), wood, 0.4f);
        constexpr int kBoards = 3;
        for (int i = 0; i < kBoards; ++i) {
            // The boards end a little above the hem, as the sheet hides the rest. A height of 117
            // puts their middles at 18.7, 31.4 and 44.1, each 10.2 high with 2.5 between. A stack
            // of 44 or less would leave them no height; the lowest in kHeaps is 58.
            const float y = 13 + (size.y * 0.42f - 11) * (float(i) + 0.45f) / kBoards;
            it.add(board(middle + Vec3(0, y, 0),
                         {size.x - 3, (size.y * 0.42f - 11) / kBoards - 2.5f, size.z - 3},
                         seed * 5 + uint32_t(i)),
                   wood, 0.8f);
        }
        if (heap.stones) {
            for (int i = 0; i < 5; ++i) {
                const Vec3 p = lerp(middle, drape.at(0.11f + 0.19f * float(i), 0), 0.72f);
                it.add(dented(ball({p.x, size.y + 4, p.z}, {9, 6, 8}, 9), 2, 8, uint32_t(i + 2)), grey, 0.6f);
            }
            continue;
        }
        std::vector<Vec3> belt, over;
        // The points stop at 39/40, as the last argument of the pipe closes the loop. They lie 0.8
        // outside the cloth and the cord's radius is 1.1, so it sinks in slightly and shows no
        // gap.
        for (int i = 0; i < 40; ++i) belt.push_back(drape.at(float(i) / 40, 0.5f, 0.8f));
        it.add(pipe(belt, 1.1f, 5, true), rope, 0.5f);
        // Up from the belt, over the top and down to the belt again. 0.2 and 0.7 are half a turn
        // apart, so the cord crosses the middle in a straight line.
        for (float down : {0.5f, 0.25f, 0.0f}) over.push_back(drape.at(0.2f, down, 1));
        over.push_back(middle + Vec3(0, size.y + 2, 0));
        for (float down : {0.0f, 0.25f, 0.5f}) over.push_back(drape.at(0.7f, down, 1));
        it.add(pipe(over, 1.1f, 5), rope, 0.5f);
    }
    it.crease = 60;
    it.hidden = true;
    return it.file();
}
const Heap kHeaps[] = {{"coberto_a",
                        {2, 1.2f, 1.5f},
                        {0.035f, 0.13f, 0.07f},
                        {{{-42, 0, 0}, {98, 117, 124}}, {{52, 0, 6}, {74, 82, 104}}},
                        2401},
                       {"coberto_b",
                        {1.6f, 1, 1.6f},
                        {0.03f, 0.1f, 0.24f},
                        {{{-22, 0, -18}, {96, 97, 102}}, {{38, 0, 34}, {68, 58, 74}}},
                        2411},
                       {"coberto_c",
                        {2.2f, 1.5f, 1.4f},
                        {0.2f, 0.13f, 0.07f},
                        {{{-51, 0, 0}, {98, 147, 118}}, {{55, 0, 0}, {90, 120, 108}}},
                        2421},
                       {"coberto_d",
                        {1.4f, 1.6f, 1.4f},
                        {0.2f, 0.21f, 0.2f},
                        {{{-16, 0, -16}, {88, 157, 90}}, {{34, 0, 30}, {58, 92, 62}}},
                        2431},
                       {"coberto_e",
                        {2.2f, 0.9f, 1.6f},
                        {0.16f, 0.17f, 0.1f},
                        {{{-49, 0, 4}, {100, 80, 130}}, {{53, 0, -8}, {92, 60, 116}}},
                        2441,
                        true}};
// The path repeats the heap's own name, so index and path have to change together. kHeaps holds
// vectors and is filled at start-up; it stands above these constants and is thus ready before
// them.
const Asset heap_a(prop("pacote2/coberto_a"), [] { return make_heap(kHeaps[0]); });
const Asset heap_b(prop("pacote2/coberto_b"), [] { return make_heap(kHeaps[1]); });
const Asset heap_c(prop("pacote2/coberto_c"), [] { return make_heap(kHeaps[2]); });
const Asset heap_d(prop("pacote2/coberto_d"), [] { return make_heap(kHeaps[3]); });
const Asset heap_e(prop("pacote2/coberto_e"), [] { return make_heap(kHeaps[4]); });

}  // namespace
}  // namespace standin
