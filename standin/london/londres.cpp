// London as one model: streets between rows of town houses, a market hall, a church, squares with their hedges. It
// leaves room for the houses that the game builds itself, and lies open towards the bridge, by way of a gate.
//
// Drawn as a plan, x to the right and z down, in metres about its middle. Its ground lies 12 cm over the island's,
// which shows its grass wherever nothing is paved.
#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/kit/grain.h"
#include "standin/london/kit/houses.h"

namespace standin {
namespace {

// Heights of the walked-on surfaces, with the pavement as zero: a street lies 8 cm lower, which is
// the kerb one sees. Plates of the ground reach down to kBelow, so their rims close the steps
// between the levels.
constexpr float kStreet = -0.08f, kPavement = 0, kBelow = -0.25f;  // [m]
constexpr float kAvenue = 0.07f;  // the game lays its own asphalt a finger higher
constexpr float kRamp = 163.3f;   // from the middle to where the bridge comes down

// `line` is the middle of the carriageway and `wide` its full width. `pavement` counts for one
// side: ground() lays a band of wide + 2 * pavement, for the first street 6.5 + 2 * 2.6 = 11.7 m,
// and the carriageway is cut out of it.
struct Street {
    std::vector<Vec2> line;
    float wide, pavement;
};
// Streets may cross freely. Where two overlap, ground() gives the crossing to the one that stands
// first here, and lines() leaves out the dashes around it.
const std::vector<Street> kStreets = {
    {{{-75.5f, 8}, {-75.5f, -38}, {-63.5f, -50}, {46, -50}, {56, -60.5f}, {77, -60.5f}}, 6.5f, 2.6f},
    {{{-78.5f, 49.3f}, {16, 49.3f}, {30, 50.5f}, {44, 51.8f}, {77, 51.8f}}, 6, 2.6f},
    {{{74, 54.8f}, {74, -63.7f}}, 6, 2.6f},
    {{{28, -53}, {28, 53}}, 7, 2.4f},
    {{{-36.5f, -25}, {31, -25}}, 6, 2.4f},
    {{{-34, -53}, {-34, -5.5f}}, 5, 2},
    {{{-78.7f, -8.5f}, {-31.5f, -8.5f}}, 6, 2.4f},
    {{{-43.5f, -8.5f}, {-43.5f, 15.8f}}, 5, 2},
    {{{-18, 7}, {77, 7}}, 7, 2.5f},
    {{{71, -1.5f}, {122, -1.5f}}, 5, 2},
    // Past the tall houses behind the quarter.
    {{{74, -60},
      {74, -75},
      {79, -82.5f},
      {88, -77},
      {100, -61},
      {110, -42},
      {115, -28},
      {119.5f, -12},
      {122, -2},
      {121.5f, 14},
      {115, 32},
      {104, 47},
      {92, 52},
      {74, 51.8f}},
     5,
     2}};

// `size` is the full extent of the house in x and z, not half of it.
struct Plot {  // for a house of the game
    Vec2 middle, size;
};
// Nothing is built on these here. ground() paves them with a margin of 1.8 m, so the first reaches
// from 56 - 10.5 - 1.8 = 43.7 to 68.3 in x, and lamps() keeps the middle of their sides free.
constexpr Plot kPlots[] = {
    {{56, -32}, {21, 21}}, {{4, 30}, {21, 17}},  {{-88, 58}, {21, 17}}, {{16, 68}, {13, 21}},
    {{-60, 62}, {21, 9}},  {{-4, 58}, {21, 9}},  {{-20, -34}, {21, 9}}, {{-46, -18}, {17, 9}},
    {{-6, -10}, {9, 17}},  {{38, -24}, {9, 13}}, {{60, -50}, {13, 9}},  {{66, -12}, {9, 13}},
    {{110, -10}, {9, 9}},  {{14, -62}, {9, 9}},  {{42, -2}, {9, 9}},    {{42, 42}, {9, 9}},
    {{82, -10}, {9, 9}},   {{-22, 58}, {9, 9}},  {{82, -62}, {9, 9}}};

// The place in this list gives a row the name of its piece, quadra_1 for the first, so putting one
// in between renames all that follow.
const Row kRows[] = {{{-58, -69}, {-28, -57.5f}, Row::south, Row::stock, 3, false, true, 1},
                     {{-22, -69}, {6, -57.5f}, Row::south, Row::brick, 3, false, true, 2},
                     {{22, -69}, {44, -57.5f}, Row::south, Row::stucco, 3, true, false, 3},
                     {{-69, -43}, {-40, -31.5f}, Row::north, Row::stucco, 3, false, true, 4},
                     {{-42, 33}, {-12, 44}, Row::south, Row::brick, 3, true, true, 5},
                     {{34.5f, 14}, {45, 34}, Row::west, Row::stock, 3, true, false, 6},
                     {{59, 13}, {68.5f, 46}, Row::east, Row::stucco, 4, false, true, 7},
                     {{49.5f, -8}, {59, 1.5f}, Row::south, Row::brick, 2, true, false, 8},
                     {{34, -45}, {43, -33.5f}, Row::west, Row::stucco, 2, true, false, 9},
                     {{27, 58}, {46, 69}, Row::north, Row::brick, 3, false, true, 10},
                     {{50, 58}, {70, 69}, Row::north, Row::stock, 3, true, false, 11},
                     {{-46, 56}, {-29, 66.5f}, Row::north, Row::stucco, 3, true, false, 12},
                     {{80, 13}, {91, 45}, Row::west, Row::brick, 3, false, true, 13},
                     {{80, -53}, {91, -19}, Row::west, Row::stock, 4, true, true, 14}};

// Paved besides the streets: squares, yards, where the wheel and the clock tower stand.
const std::vector<Patch> kSquares = {rectangle({0.5f, -20}, {22.5f, 3}), rectangle({91, -17}, {106, 1}),
                                     rectangle({-77, 52}, {-70, 82}),    rectangle({-70, 51}, {-50, 58}),
                                     rectangle({21, 52}, {72, 59}),      rectangle({-72, 80}, {-44, 104}),
                                     rectangle({-116, -35}, {-99, -18}), rectangle({-99, -29}, {-78, -25}),
                                     rectangle({-28, -69}, {-22, -56}),  rectangle({-31, -86}, {-19, -69})};

// Draws the whole quarter into one Town. Its methods share two settings of that Town: `piece`, the
// name under which new shapes are filed, and `place`, the frame in which their coordinates are
// read. A method names its piece before it draws, and one that sets a place puts it back to the
// identity at its end, since the next one counts on plan coordinates. model() calls them in turn,
// adds the rows of houses and hands the result out.
class Quarter {
public:
    Model model();

private:
    // Members are initialised in the order in which they stand, and both `houses` and the looks
    // below start from this one, so it has to come first.
    Town t;
    Houses houses{t};
    // The game picks its surfaces by these names, so a changed name changes what the player sees.
    // After the colour come roughness, metallic and alpha, where they differ from the defaults:
    // the glass has an alpha of 0.3, the gold is 0.85 metallic.
    const MaterialPtr road = t.look("M_Mobl1_Road01", {0.3f, 0.31f, 0.33f}),
                      paving = t.look("calcada__concreto", {0.66f, 0.63f, 0.57f}),
                      stone = t.look("mundo_pedra", {0.78f, 0.74f, 0.65f}),
                      brick = t.look("muro__tijolo", {0.62f, 0.45f, 0.38f}),
                      hedge = t.look("sebe__grama__nocol", {0.22f, 0.36f, 0.15f}),
                      lawn = t.look("canteiro__grama", {0.5f, 0.6f, 0.4f}),
                      line = t.look("faixa__nocol", {0.7f, 0.7f, 0.67f}),
                      wood = t.look("mundo_madeira", {0.4f, 0.27f, 0.16f}),
                      gold = t.look("dourado", {0.75f, 0.52f, 0.16f}, 0.3f, 0.85f),
                      green = t.look("pintura_verde", {0.02f, 0.09f, 0.05f}, 0.4f),
                      yellow = t.look("pintura_amarela", {0.62f, 0.42f, 0.05f}, 0.5f),
                      light = t.look("lampada", {0.9f, 0.86f, 0.72f}, 0.4f),
                      red = t.look("pintura_vermelha", {0.5f, 0.02f, 0.02f}, 0.35f),
                      glass = t.look("vidro", {0.5f, 0.6f, 0.62f}, 0.06f, 0, 0.3f);

    // Towards the bridge: metres out from the middle, and to the side.
    static Vec2 out(float ahead, float aside = 0) {
        // The avenue's direction as a unit vector, about (-0.94, 0.34), so `ahead` is in true
        // metres: out(48) is about (-45.1, 16.4). A positive `aside` goes towards smaller z.
        // along_avenue() repeats the direction, and the two must agree.
        const Vec2 way = glm::normalize(Vec2(-66, 24));
        return way * ahead + Vec2(-way.y, way.x) * aside;
    }
    // `from` and `to` are metres out from the middle, `half` is half the width: (63, 99, 16) gives
    // a plate 36 m long and 32 m wide about the point 81 m out.
    static Patch along_avenue(float from, float to, float half) {
        return turned_rectangle(out((from + to) / 2), glm::normalize(Vec2(-66, 24)), {(to - from) / 2, half});
    }
    void ground();
    void avenue();
    void lines();
    void gate();
    void market();
    void church();
    void bank();
    void square();
    void gardens();
    void furniture();

    // One mesh for all of it: a small one high up would be taken for a loose detail.
    void gilded(const std::function<void()>& draw) {
        // The name is put back afterwards, so the caller goes on in its own piece. The place is
        // left alone: what is drawn here still stands in the caller's frame, as the ball on the
        // gate does.
        const std::string piece = std::exchange(t.piece, "dourados");
        draw();
        t.piece = piece;
    }
    void leaves(Vec3 low, Vec3 high);
    void hedge_row(Vec2 from, Vec2 to, float high = 1.1f, float thick = 0.7f);
    void garden_wall(Vec2 from, Vec2 to, float high = 1.7f);
    void planter(Vec2 middle, float yaw, float length = 2.6f);
    void bench(Vec2 middle, float yaw);
    void rubble_skip(Vec2 middle, float yaw);
    void road_works(Vec2 middle, float yaw);
    void lamp(Vec2 foot);
    void lamps();
};

// --- the ground --------------------------------------------------------------------------------------------

void Quarter::ground() {
    // Cut out of the streets and then laid as pavement, so that a street running into it ends at
    // its edge instead of crossing it.
    const Patch forecourt = along_avenue(63, 99, 16);
    // The bridge's ramp, and what avenue() lays.
    std::vector<Patch> taken{along_avenue(kRamp, kRamp + 20, 9.2f), along_avenue(56, kRamp + 1, 4.5f)};
    // What the present pass has laid. finish() turns it into plates and empties it, while `taken`
    // goes on growing through both passes.
    std::vector<Patch> laid;
    // First come, first served: whatever is already taken is cut out of the new pieces, and what
    // remains is taken from then on. So no two calls pave the same spot. Pieces within one call
    // are not cut against one another and must not overlap by themselves.
    auto lay = [&](std::vector<Patch> pieces) {
        for (const Patch& other : taken) pieces = without(pieces, other);
        taken.insert(taken.end(), pieces.begin(), pieces.end());
        laid.insert(laid.end(), pieces.begin(), pieces.end());
    };
    auto finish = [&](const std::string& piece, float top, const MaterialPtr& look) {
        t.piece = piece;
        // Has to wait until the pass is complete, since a later patch may put a corner on the edge
        // of an earlier one, and has to come before the plates are made from the corners.
        stitch(laid);
        for (const Patch& it : laid) t.slab(it, kBelow, top, look);
        laid.clear();
    };
    // The avenue inside the city is an ordinary street up to 56 m out. Beyond that its strip is in
    // `taken` from the start, because avenue() draws it at other heights.
    lay(without({along_avenue(12, 56, 4.5f)}, forecourt));
    for (const Street& it : kStreets) lay(without(street(it.line, it.wide), forecourt));
    finish("ruas", kStreet, road);

    // These lie across the avenue, but its strip is taken, so only the sides remain: between 12
    // and 56 m out that is 8 - 4.5 = 3.5 m of pavement left and right.
    lay({forecourt}), lay({along_avenue(12, 64, 8)}), lay({along_avenue(98, kRamp + 6, 13)});
    // Needs every carriageway to be laid before it. Of a band 11.7 m wide the 6.5 m in the middle
    // are then gone and 2.6 m remain on each side; laid street by street, the pavement of one
    // would run across the next.
    for (const Street& it : kStreets) lay(street(it.line, it.wide + 2 * it.pavement));
    for (const Patch& it : kSquares) lay({it});
    // Margin around houses, in metres. It may reach over streets and other paving, as lay() keeps
    // just what is still free.
    constexpr Vec2 kRound(1.8f);
    for (const Plot& it : kPlots)
        lay({rectangle(it.middle - it.size * 0.5f - kRound, it.middle + it.size * 0.5f + kRound)});
    for (const Row& it : kRows) lay({rectangle(it.low - kRound, it.high + kRound)});
    finish("calcadas", kPavement, paving);
}

// Under the asphalt that the game lays, and from there down into the city.
void Quarter::avenue() {
    // The raised part begins kEnd metres out. From there to kDown the road falls by 15 cm over 10
    // m to the level of the streets. The kerbs lie inside kHalf, which is the width that ground()
    // leaves open, so both numbers must go together.
    constexpr float kHalf = 4.5f, kEnd = 66, kDown = 56, kKerb = 0.22f;
    t.piece = "avenida";
    // Narrower than the opening by one kerb on each side: 4.5 - 0.22 = 4.28 m from the middle.
    t.slab(along_avenue(kEnd, kRamp + 1, kHalf - kKerb), kBelow, kAvenue, road);
    for (float side : {-1.0f, 1.0f}) {
        // The middle line of the kerb, 4.39 m aside. With half of its 22 cm to either side it
        // fills the gap from 4.28 to 4.5 m, and its top stands 5 cm over the plate.
        const Vec2 a = out(kEnd, side * (kHalf - kKerb / 2)), z = out(kRamp + 1, side * (kHalf - kKerb / 2));
        t.slab(turned_rectangle((a + z) * 0.5f, glm::normalize(z - a), {glm::distance(a, z) / 2, kKerb / 2}),
               kBelow, kAvenue + 0.05f, paving);
    }
    auto at = [](Vec2 p, float y) { return Vec3(p.x, y, p.y); };
    // The slope down into the city, over the full width. ground() leaves this stretch empty, so
    // its far edge has to meet the street that ends at 56 m, in height as well as in width.
    t.polygon({at(out(kEnd, -kHalf), kAvenue), at(out(kEnd, kHalf), kAvenue), at(out(kDown, kHalf), kStreet),
               at(out(kDown, -kHalf), kStreet)},
              kUp, road);
}

void Quarter::lines() {
    // Paint lies 2 cm over the street, since two faces in one plane would flicker.
    constexpr float kOver = 0.02f, kDash = 1.6f, kGap = 3.4f, kWide = 0.12f;
    t.piece = "faixas";
    auto strip = [&](Vec2 from, Vec2 to, float wide) {
        const Vec2 way = glm::normalize(to - from), side = Vec2(-way.y, way.x) * (wide / 2);
        auto at = [](Vec2 p) { return Vec3(p.x, kStreet + kOver, p.y); };
        t.polygon({at(from - side), at(to - side), at(to + side), at(from + side)}, kUp, line);
    };
    // Begins at 56 m, not at 63 as in ground(): from there on the avenue rises, and strips drawn
    // at the one height of the streets would vanish under it.
    const Patch forecourt = along_avenue(56, 99, 16);
    for (size_t i = 0; i < kStreets.size(); ++i)
        for (size_t k = 1; k < kStreets[i].line.size(); ++k) {
            const Vec2 a = kStreets[i].line[k - 1], z = kStreets[i].line[k];
            const float length = glm::distance(a, z);
            auto is_free = [&](Vec2 p) {  // no other street crosses here
                if (holds(forecourt, p) || holds(along_avenue(10, 70, 6), p)) return false;
                // Other streets count as 5 m wider than they are, so dashes stop 2.5 m before
                // their edge. The street itself is passed over by its index, or no point on it
                // would ever be free.
                for (size_t other = 0; other < kStreets.size(); ++other)
                    for (const Patch& it : street(kStreets[other].line, kStreets[other].wide + 5))
                        if (other != i && holds(it, p)) return false;
                return true;
            };
            // Dashes of 1.6 m, one every 5 m, beginning 1 m after the corner. A stretch of 106 m
            // has room for 21, at 1, 6 and so on up to 101. One of 2.6 m or less gets none, so two
            // equal points in a line never lead to a division by zero.
            for (float s = 1; s + kDash < length; s += kDash + kGap) {
                const Vec2 from = lerp(a, z, s / length), to = lerp(a, z, (s + kDash) / length);
                // Both ends are tested, not what lies between them; at 1.6 m a dash is too short
                // to span a street.
                if (is_free(from) && is_free(to)) strip(from, to, kWide);
            }
        }
    // `wide` repeats the width of the street that is crossed and has to follow it when that
    // changes.
    struct Crossing {
        Vec2 middle, way;  // of the street; one walks across it
        float wide;
    };
    for (const Crossing& it : {Crossing{{28, -30.5f}, {0, 1}, 7},
                               {{28, 13.5f}, {0, 1}, 7},
                               {{-34, -12.8f}, {0, 1}, 5},
                               {{21.5f, 7}, {1, 0}, 7},
                               {{-34, 49.3f}, {1, 0}, 6},
                               {{74, 13}, {0, 1}, 6},
                               {{22, -50}, {1, 0}, 6.5f},
                               {{-28, -50}, {1, 0}, 6.5f}})
        for (float s = -it.wide / 2 + 0.5f; s < it.wide / 2; s += 1.1f) {
            // Bars lie along the street and follow one another across it. For 7 m they sit at -3,
            // -1.9, -0.8, 0.3, 1.4 and 2.5: six bars 55 cm wide with gaps as wide, and 2.6 m long.
            const Vec2 p = it.middle + Vec2(-it.way.y, it.way.x) * s;
            strip(p - it.way * 1.3f, p + it.way * 1.3f, 0.55f);
        }
}

// --- what one knows it by ----------------------------------------------------------------------------------

// An arch over the avenue, with a way through for those on foot on each side.
void Quarter::gate() {
    t.piece = "portal";
    const Vec2 at = out(48);
    // From here to the end of the method x runs across the avenue and y = 0 is the pavement.
    t.place = {from_yaw(exact::atan2(at.x, at.y)), {at.x, 0, at.y}};  // z leads out to the bridge
    constexpr float kDeep = 1.7f, kHigh = 6.6f, kTop = 10.2f;
    const float piers[] = {-10.4f, -5.2f, 5.2f, 10.4f};
    for (float x : piers) {
        // The inner piers are thicker. Their faces come to lie at 4 and 6.4 m, those of the outer
        // ones at 9.5 and 11.3, and the arches below are given just these numbers, so a change
        // here must be made there too.
        const float half = std::abs(x) > 8 ? 0.9f : 1.2f;
        t.box({x - half - 0.15f, -0.2f, -kDeep - 0.15f}, {x + half + 0.15f, 0.9f, kDeep + 0.15f}, stone,
              Town::below);
        t.box({x - half, 0.9f, -kDeep}, {x + half, kHigh, kDeep}, stone, Town::below);
        for (float z : {-kDeep - 0.45f, kDeep + 0.45f}) {  // columns before them
            t.box({x - 0.5f, -0.2f, z - 0.5f}, {x + 0.5f, 0.95f, z + 0.5f}, stone, Town::below);
            // Rises from 0.95 by 6.6 - 1.45 = 5.15 m to 6.1, where the capital begins.
            t.drum({x, 0.95f, z}, 0.38f, kHigh - 1.45f, houses.trim, 14, 0.33f);
            t.box({x - 0.5f, kHigh - 0.5f, z - 0.5f}, {x + 0.5f, kHigh, z + 0.5f}, houses.trim, Town::above);
        }
    }
    // Round arches between the piers, in front and behind, with their vault.
    auto arch = [&](float from, float to, float spring) {
        constexpr int kSteps = 10;
        const float middle = (from + to) / 2, half = (to - from) / 2;
        // Point i of a flattened half circle, from `from` at i = 0 to `to` at kSteps. It rises by
        // 0.62 of half the span: the middle arch from 3.9 to 3.9 + 4 * 0.62 = 6.38 m, which has to
        // stay below kHigh, where the beam lies.
        auto p = [&](int i, float z) {
            const double turn = double{kPi} * i / kSteps;
            return Vec3(middle - half * float(exact::cos(turn)),
                        spring + half * 0.62f * float(exact::sin(turn)), z);
        };
        for (int i = 0; i < kSteps; ++i) {
            for (float z : {-kDeep, kDeep}) {
                const Vec3 a = p(i, z), b = p(i + 1, z);
                // Fills the wall above the curve, and goes 10 cm into the beam so that no slit
                // shows beneath it.
                t.polygon({a, b, {b.x, kHigh + 0.1f, z}, {a.x, kHigh + 0.1f, z}}, {0, 0, z}, stone);
            }
            // `in` tells which way the vault faces: towards the middle of the opening and down.
            // The extra half metre keeps it pointing down at the feet of the arch, where a.y
            // equals the spring.
            const Vec3 a = p(i, -kDeep), b = p(i + 1, -kDeep),
                       in(middle - (a.x + b.x) / 2, spring - a.y - 0.5f, 0);
            t.quad(a, b - a, {0, 0, 2 * kDeep}, in, houses.trim);
        }
    };
    arch(-4, 4, 3.9f), arch(-9.5f, -6.4f, 3.4f), arch(6.4f, 9.5f, 3.4f);
    t.box({-11.9f, kHigh, -kDeep - 1.05f}, {11.9f, kHigh + 0.35f, kDeep + 1.05f}, houses.trim);
    t.box({-11.5f, kHigh + 0.35f, -kDeep - 0.7f}, {11.5f, kHigh + 1.5f, kDeep + 0.7f}, stone, Town::below);
    t.box({-11.9f, kHigh + 1.5f, -kDeep - 1.1f}, {11.9f, kHigh + 1.8f, kDeep + 1.1f}, houses.trim);
    t.box({-6, kHigh + 1.8f, -kDeep}, {6, kTop, kDeep}, stone, Town::below);
    t.box({-6.3f, kTop, -kDeep - 0.3f}, {6.3f, kTop + 0.25f, kDeep + 0.3f}, houses.trim);
    for (float x : {-10.5f, 10.5f}) t.drum({x, kHigh + 1.8f, 0}, 0.5f, 1.1f, houses.trim, 10, 0.75f);
    // The gilded ball is filed apart, the stone foot after the comma is in "portal" again. The
    // ball's lowest point is at kTop + 0.6 and the foot reaches kTop + 0.8, so it sits 20 cm deep
    // in it.
    gilded([&] {
        t.add(ball({0, kTop + 1.5f, 0}, {0.9f, 0.9f, 0.9f}, 14), gold);
    }),
        t.drum({0, kTop + 0.2f, 0}, 0.7f, 0.6f, stone, 10);
    // Without this everything drawn later would stand turned, around the gate.
    t.place = {};
}

// A hall of iron and glass, open to all sides, with its stalls.
void Quarter::market() {
    t.piece = "mercado";
    const Vec2 low(-6, -43), high(21, -31);
    const float eaves = 4.6f, ridge = 8.2f, middle = (low.y + high.y) / 2;
    t.slab(rectangle(low - 1.0f, high + 1.0f), -0.2f, 0.02f, paving);
    constexpr int kBays = 6;
    // Six bays need seven frames, here 27 / 6 = 4.5 m apart. A frame is a pair of posts with
    // rafters up to the ridge, braces and a tie between the eaves.
    for (int i = 0; i <= kBays; ++i) {
        const float x = lerp(low.x, high.x, float(i) / kBays);
        for (float z : {low.y, high.y}) {
            t.drum({x, 0, z}, 0.24f, 0.8f, green, 8), t.drum({x, 0.8f, z}, 0.13f, eaves - 0.8f, green, 8);
            const Vec3 head(x, eaves, z), top(x, ridge, middle);
            t.beam(head, top, {0.14f, 0.2f}, green);
            // Turns the braces towards the inside of the hall on both sides.
            const float in = z < middle ? 1.0f : -1.0f;
            t.beam({x, eaves - 1.2f, z}, {x, eaves + 0.1f, z + 1.4f * in}, {0.08f, 0.08f}, green);
        }
        t.beam({x, eaves, low.y}, {x, eaves, high.y}, {0.07f, 0.07f}, green);
    }
    for (float z : {low.y, high.y}) t.beam({low.x, eaves, z}, {high.x, eaves, z}, {0.2f, 0.3f}, green);
    t.beam({low.x, ridge, middle}, {high.x, ridge, middle}, {0.25f, 0.3f}, green);
    for (float side : {-1.0f, 1.0f}) {  // slates below, panes above
        const float half = (high.y - low.y) / 2 + 0.5f;
        // `share` runs down the slope, 0 at the ridge and 1 at the edge of the roof, half a metre
        // outside the posts. The 12 cm lift the skin off the rafters.
        auto at = [&](float x, float share) {
            return Vec3(x, lerp(ridge, eaves - 0.1f, share) + 0.12f, middle + side * half * share);
        };
        auto sheet = [&](float from, float to, const MaterialPtr& look) {
            const Vec3 a = at(low.x - 0.5f, from), u(high.x - low.x + 1, 0, 0), v = at(low.x - 0.5f, to) - a;
            const Vec3 up(0, half, side * (ridge - eaves));
            // Two faces 6 cm apart, one looking up and one down, so the roof is there for someone
            // standing under it as well.
            t.quad(a, u, v, up, look), t.quad(a - Vec3(0, 0.06f, 0), u, v, -up, look);
        };
        // The two sheets must share the 0.45 where they meet. The first 4 percent, 26 cm to each
        // side, stay open along the ridge beam.
        sheet(0.45f, 1, houses.slate), sheet(0.04f, 0.45f, glass);
    }
    // Stalls in two lines: one hides behind them.
    for (int i = 0; i < 5; ++i)
        for (float z : {low.y + 3.2f, high.y - 3.2f}) {
            // Stalls stand 5 m apart, from x = -2.8 to 17.2, and 3.2 m inside the posts.
            const float x = low.x + 3.2f + 5 * float(i);
            t.box({x - 1.3f, 0, z - 0.6f}, {x + 1.3f, 0.95f, z + 0.6f}, wood, Town::below);
            t.box({x - 1.4f, 0.95f, z - 0.7f}, {x + 1.4f, 1.0f, z + 0.7f}, green);
            for (int k = 0; k < 4; ++k) {
                const float at = x - 1.05f + 0.7f * float(k);
                t.box({at - 0.28f, 1, z - 0.45f}, {at + 0.28f, 1.2f, z + 0.45f}, wood, Town::below);
                const Vec3 fruit[] = {
                    {0.6f, 0.08f, 0.03f}, {0.75f, 0.42f, 0.05f}, {0.2f, 0.4f, 0.06f}, {0.7f, 0.6f, 0.1f}};
                t.box({at - 0.24f, 1.2f, z - 0.41f}, {at + 0.24f, 1.26f, z + 0.41f},
                      t.look("frutas__nocol", fruit[(k + i) % 4], 0.6f), Town::below);
            }
        }
}

void Quarter::church() {
    t.piece = "igreja";
    // Its tower looks down the street at the west end; the nave lies along x behind it.
    const float x0 = -69, x1 = -57.5f, z0 = -29, z1 = -15, eaves = 6.5f, ridge = 12, middle = (x0 + x1) / 2;
    using Opening = Houses::Opening;
    // Windows every 2.6 m as long as 1.2 m are left from the start of one to the end of the wall,
    // which keeps 30 cm beside it. A wall of 14 m gets five, at 1.6, 4.2, 6.8, 9.4 and 12.
    auto lancets = [&](float length) {
        std::vector<Opening> all;
        for (float x = 1.6f; x + 1.2f < length; x += 2.6f)
            all.push_back({Opening::sash, x, 1.9f, 0.9f, 3.4f});
        return all;
    };
    // Walls are drawn flat, to the right from a foot at the origin, and turned into place. `at` is
    // therefore the corner to the left as seen from outside: a quarter turn of 1 starts at z1 and
    // runs towards z0.
    auto side = [&](int quarter, Vec3 at) { t.place = {from_yaw(radians(90.0f * float(quarter))), at}; };
    side(1, {x1, 0, z1}), houses.wall({0, -0.2f}, {z1 - z0, eaves}, lancets(z1 - z0), stone);
    side(3, {x0, 0, z0}), houses.wall({0, -0.2f}, {z1 - z0, eaves}, lancets(z1 - z0), stone);
    side(2, {x1, 0, z0}),
        houses.wall({0, -0.2f}, {x1 - x0, eaves}, {{Opening::sash, 4.3f, 1.9f, 2.9f, 4.2f}}, stone);
    // No openings, because the tower stands before this one.
    side(0, {x0, 0, z1}), houses.wall({0, -0.2f}, {x1 - x0, eaves}, {}, stone);
    t.place = {};
    houses.fill({x0, 0, z0}, {x1, eaves + 0.5f, z1});
    // Triangles that close the nave between the eaves and the ridge, each facing away from it.
    for (float z : {z0, z1})
        t.polygon({{x0, eaves, z}, {x1, eaves, z}, {middle, ridge, z}}, {0, 0, z == z0 ? -1.0f : 1.0f},
                  stone);
    for (float s : {-1.0f, 1.0f}) {
        // The roof hangs over by 40 cm, and `drop` carries it on at the same pitch: 0.4 * 5.5 /
        // 5.75 = 0.38 m below the eaves. The direction it faces is the slope turned by a right
        // angle.
        const float half = (x1 - x0) / 2 + 0.4f, drop = 0.4f * (ridge - eaves) / ((x1 - x0) / 2);
        t.quad({middle, ridge + 0.1f, z0 - 0.3f}, {s * half, eaves - ridge - drop, 0}, {0, 0, z1 - z0 + 0.6f},
               {s * (ridge - eaves), half, 0}, houses.slate);
    }
    // Buttresses, and the tower with its spire before the south end.
    for (float z = z0 + 1; z < z1; z += 2.6f) {
        t.box({x0 - 0.7f, -0.2f, z - 0.3f}, {x0, 4.8f, z + 0.3f}, stone, Town::below);
        t.box({x1, -0.2f, z - 0.3f}, {x1 + 0.7f, 4.8f, z + 0.3f}, stone, Town::below);
    }
    // `z` is the middle of the tower. It stands 1.4 m inside the nave, so there is no gap between
    // the two.
    const float half = 2.6f, top = 19, z = z1 + half - 1.4f;
    for (int quarter = 0; quarter < 4; ++quarter) {
        // First to the middle of the tower, then a quarter turn further for each wall, then to
        // that wall's left corner. So one description serves four times: x along the wall, y up, z
        // outwards.
        t.place = Transform{Mat3(1), {middle, 0, z}} *
                  Transform{from_yaw(radians(90.0f * float(quarter))),
                            from_yaw(radians(90.0f * float(quarter))) * Vec3(-half, 0, half)};
        std::vector<Opening> openings{{Opening::sash, half - 0.5f, 7, 1, 2.2f},
                                      {Opening::sash, half - 1.3f, 14, 1, 3},
                                      {Opening::sash, half + 0.3f, 14, 1, 3}};
        // The first wall looks away from the nave, the one place where a door leads outside.
        if (quarter == 0) openings.push_back({Opening::door, half - 0.7f, 0, 1.4f, 3.2f});
        houses.wall({0, -0.2f}, {2 * half, top}, openings, stone);
        for (float y : {5.4f, 12.6f, top})
            t.box({-0.1f, y, 0}, {2 * half + 0.1f, y + 0.25f, 0.16f}, houses.trim);
        // A quarter of the spire. In the wall's frame the point (half, -half) is the axis of the
        // tower, so the tips of all four meet there, 33 m up.
        t.polygon({{0, top + 0.2f, 0}, {2 * half, top + 0.2f, 0}, {half, top + 14, -half}}, {0, half, 13.8f},
                  houses.slate);
        // One at the left corner of each wall, which makes four.
        t.box({-0.25f, top + 0.25f, -0.5f}, {0.5f, top + 2.2f, 0.25f}, stone);  // pinnacles
    }
    t.place = {};
    houses.fill({middle - half, 0, z - half}, {middle + half, top, z + half});
    gilded([&] { t.add(ball({middle, top + 14.1f, z}, Vec3(0.25f), 8), gold); });
}

// Columns carry its front: one stands behind them.
void Quarter::bank() {
    t.piece = "banco";
    const Vec2 low(-27, -19), high(-14, -8);
    houses.row({low, high, Row::south, Row::stone, 2, false, false, 5});
    // Named again after row(), so that the porch goes into this piece whatever name was left
    // there.
    t.piece = "banco";
    const float front = -4.6f, top = 7.2f;
    t.box({low.x, -0.2f, high.y}, {high.x, 0.02f, front}, paving);
    for (int i = 0; i < 6; ++i) {
        // Six columns make five gaps, 11.8 / 5 = 2.36 m from one to the next.
        const float x = lerp(low.x + 0.6f, high.x - 0.6f, float(i) / 5);
        t.box({x - 0.55f, 0, front - 1.1f}, {x + 0.55f, 0.35f, front}, houses.trim, Town::below);
        // Reaches from 0.35 to 6.85 m, where the capital begins; the 0.7 are the heights of base
        // and capital together.
        t.drum({x, 0.35f, front - 0.55f}, 0.42f, top - 0.7f, houses.trim, 14, 0.36f);
        t.box({x - 0.55f, top - 0.35f, front - 1.1f}, {x + 0.55f, top, front}, houses.trim, Town::above);
    }
    t.box({low.x - 0.2f, top, high.y - 0.1f}, {high.x + 0.2f, top + 0.9f, front + 0.2f}, stone);
    const float middle = (low.x + high.x) / 2;
    // The gables lie at -4.4 and -7.7, and the test against -6 tells front from back. If the bank
    // is moved, that number has to move too.
    for (float z : {front + 0.2f, high.y + 0.3f})
        t.polygon({{low.x - 0.2f, top + 0.9f, z}, {high.x + 0.2f, top + 0.9f, z}, {middle, top + 3.2f, z}},
                  {0, 0, z > -6 ? 1.0f : -1.0f}, stone);
    for (float s : {-1.0f, 1.0f})
        t.quad({middle, top + 3.3f, high.y + 0.2f}, {s * 7.1f, -2.5f, 0}, {0, 0, front - high.y + 0.3f},
               {s * 2.5f, 7.1f, 0}, houses.slate);
}

// --- squares -----------------------------------------------------------------------------------------------

// Cut straight once, and grown since.
void Quarter::leaves(Vec3 low, Vec3 high) {
    constexpr float kCell = 0.3f, kGrown = 0.09f;  // [m]
    const Vec3 size = high - low;
    auto grown = [&](Vec3 p) {
        // Displaced by where the point lies in the city, not in its box, so two planters of the
        // same size grow differently. As nothing but the position counts, a corner that two sides
        // share moves the same way in both and the hedge stays closed.
        const Vec3 at = t.place(p) * 3.1f;
        const Vec3 off(lumps(at, 71) - 0.5f, lumps(at, 72) - 0.5f, lumps(at, 73) - 0.5f);
        return p + off * (2 * kGrown);
    };
    for (int side = 0; side < 5; ++side) {  // all but the lowest
        // Sides 0 and 1 are the low ends of x and z, 2 and 3 their high ends, 4 is the top. `u`
        // and `v` are the two axes that span the side.
        const int axis = side == 4 ? 1 : side % 2 * 2, u = (axis + 1) % 3, v = (axis + 2) % 3;
        const float end = side < 2 ? low[axis] : high[axis];
        Vec3 out(0);
        out[axis] = side < 2 ? -1.0f : 1.0f;
        // The count depends on the length along that axis alone, so neighbouring sides have the
        // same points on their common edge. A hedge 0.7 m thick has round(2.33) = 2 cells across;
        // a very thin one still gets one.
        const int nu = std::max(1, round_i(size[u] / kCell)), nv = std::max(1, round_i(size[v] / kCell));
        auto at = [&](int i, int k) {
            Vec3 p(0);
            p[axis] = end, p[u] = low[u] + size[u] * float(i) / float(nu),
            p[v] = low[v] + size[v] * float(k) / float(nv);
            return grown(p);
        };
        for (int i = 0; i < nu; ++i)
            for (int k = 0; k < nv; ++k) {
                const Vec3 a = at(i, k), b = at(i + 1, k), c = at(i + 1, k + 1), d = at(i, k + 1);
                // Split in two, since four corners moved separately no longer lie in one plane.
                for (const auto& [p, q, r] : {std::tuple(a, b, c), {a, c, d}}) {
                    const Vec3 n = normalise(glm::cross(q - p, r - p));
                    // `u` and `v` follow the axis in turn, so the cross product points along it,
                    // which is inwards on the low sides; there it is reversed.
                    t.polygon({p, q, r}, glm::dot(n, out) < 0 ? -n : n, hedge);
                }
            }
    }
}

// The ends may come in either order. Half the thickness is added at the ends as well, so rows that
// share a corner close it: from x = 46.8 to 50.5 becomes 46.45 to 50.85. Meant for rows along x or
// z; a slanting one would fill the whole rectangle between its ends.
void Quarter::hedge_row(Vec2 from, Vec2 to, float high, float thick) {
    const Vec2 low = glm::min(from, to) - thick / 2, up = glm::max(from, to) + thick / 2;
    leaves({low.x, -0.15f, low.y}, {up.x, high, up.y});
}

// Like hedge_row() it runs along x or z and reaches beyond its ends, here by 14 cm, so that walls
// join at corners.
void Quarter::garden_wall(Vec2 from, Vec2 to, float high) {
    constexpr float kHalf = 0.14f;
    const Vec2 low = glm::min(from, to) - kHalf, up = glm::max(from, to) + kHalf;
    t.box({low.x, -0.2f, low.y}, {up.x, high, up.y}, brick, Town::below);
    t.box({low.x - 0.05f, high, low.y - 0.05f}, {up.x + 0.05f, high + 0.08f, up.y + 0.05f}, houses.trim);
}

// `length` lies along x before the turn. leaves() has to run while the place is still set, as it
// reads it for the shapes of the leaves.
void Quarter::planter(Vec2 middle, float yaw, float length) {
    t.place = {from_yaw(yaw), {middle.x, 0, middle.y}};
    const Vec3 half(length / 2, 0, 0.5f);
    t.box(-half - Vec3(0, 0.2f, 0), half + Vec3(0, 0.75f, 0), stone, Town::below);
    // Starts 5 cm below the rim of the trough at 0.75, which hides that the leaves have no
    // underside.
    leaves(-half + Vec3(0.12f, 0.7f, 0.12f), half + Vec3(-0.12f, 1.25f, -0.12f));
    t.place = {};
}

// The back is on the side of smaller z, so with a yaw of 0 one looks towards larger z, with kPi
// the other way and with kPi / 2 towards larger x.
void Quarter::bench(Vec2 middle, float yaw) {
    t.place = {from_yaw(yaw), {middle.x, 0, middle.y}};
    for (float x : {-0.8f, 0.8f})
        t.box({x - 0.04f, -0.15f, -0.28f}, {x + 0.04f, 0.42f, 0.25f}, houses.iron, Town::below);
    t.box({-0.95f, 0.42f, -0.25f}, {0.95f, 0.47f, 0.27f}, wood);
    t.box({-0.95f, 0.55f, -0.3f}, {0.95f, 0.9f, -0.25f}, wood);
    t.place = {};
}

// A column in the middle of it all, with a gilded flame on top.
void Quarter::square() {
    t.piece = "praca";
    const Vec3 c(11.5f, 0, -8.5f);
    // Four steps, half a metre narrower and 18 cm higher each time. The last ends at 0.72, where
    // the plinth begins.
    for (int i = 0; i < 4; ++i) {
        const float half = 4 - 0.5f * float(i);
        t.box(c + Vec3(-half, -0.1f, -half), c + Vec3(half, 0.18f * float(i + 1), half), stone, Town::below);
    }
    t.box(c + Vec3(-1.5f, 0.72f, -1.5f), c + Vec3(1.5f, 3.6f, 1.5f), stone, Town::below);
    t.box(c + Vec3(-1.75f, 3.6f, -1.75f), c + Vec3(1.75f, 3.9f, 1.75f), houses.trim);
    // From here up, each part stands on the top of the one before: 3.9 + 0.5 = 4.4, + 13 = 17.4, +
    // 0.6 = 18. A changed height moves all that is above it, the flame included.
    t.drum(c + Vec3(0, 3.9f, 0), 1.25f, 0.5f, houses.trim, 20, 1.0f);
    t.drum(c + Vec3(0, 4.4f, 0), 0.95f, 13, stone, 20, 0.8f);
    t.drum(c + Vec3(0, 17.4f, 0), 0.8f, 0.6f, houses.trim, 20, 1.25f);
    t.box(c + Vec3(-1.4f, 18, -1.4f), c + Vec3(1.4f, 18.25f, 1.4f), houses.trim);
    gilded([&] {
        t.drum(c + Vec3(0, 18.25f, 0), 0.35f, 0.7f, gold, 12, 0.75f);
        t.drum(c + Vec3(0, 18.95f, 0), 0.75f, 1.7f, gold, 12, 0.02f);
    });
    for (Vec2 at : {Vec2(4, -16), {19, -16}, {4, -1}, {19, -1}}) planter(at, 0, 4);
    for (float x : {6.5f, 16.5f}) bench({x, -15}, 0), bench({x, -2}, kPi);
    for (float z : {-12.0f, -5.0f}) bench({2.2f, z}, kPi / 2), bench({20.8f, z}, -kPi / 2);
}

void Quarter::gardens() {
    t.piece = "jardim_leste";
    // The gaps are the entrances and have to match the paths below. Between 27 and 31 the hedges'
    // own thickness leaves 3.3 m for a path of 2 m.
    for (float x : {46.8f, 57.2f}) hedge_row({x, 14}, {x, 27}), hedge_row({x, 31}, {x, 45});
    for (float z : {14.0f, 45.0f}) hedge_row({46.8f, z}, {50.5f, z}), hedge_row({53.5f, z}, {57.2f, z});
    // The two paths overlap about (52, 29), at one height; the floor of the bandstand covers that
    // spot.
    t.slab(rectangle({51, 13}, {53, 46}), kBelow, -0.06f, paving),
        t.slab(rectangle({46, 28}, {58, 30}), kBelow, -0.06f, paving);
    // A bandstand.
    const Vec3 c(52, 0, 29);
    t.drum(c - Vec3(0, 0.1f, 0), 3.1f, 0.4f, stone, 8);
    for (int i = 0; i < 8; ++i) {
        const double turn = 2 * double{kPi} * i / 8;
        // Posts stand on the floor at 0.3 and end at 3.2, where the roof begins. At 2.75 m from
        // the middle they are within the floor's 3.1.
        t.drum(c + Vec3(2.75f * float(exact::cos(turn)), 0.3f, 2.75f * float(exact::sin(turn))), 0.07f, 2.9f,
               houses.iron, 6);
    }
    t.piece = "igreja";  // a small roof that stood alone would be taken for a loose detail
    t.drum(c + Vec3(0, 3.2f, 0), 3.4f, 1.7f, houses.slate, 8, 0.3f);
    t.drum(c + Vec3(0, 3.1f, 0), 3.3f, 0.12f, houses.trim, 8);
    t.piece = "jardim_leste";
    for (Vec2 at : {Vec2(49, 20), {55, 20}, {49, 38}, {55, 38}}) bench(at, at.x < 52 ? kPi / 2 : -kPi / 2);

    t.piece = "jardim_sul";  // between the avenue and the shops
    garden_wall({-40, 30.5f}, {-28, 30.5f}, 1.1f), garden_wall({-24, 30.5f}, {-13, 30.5f}, 1.1f);
    hedge_row({-38, 27}, {-27, 27}), hedge_row({-24, 23}, {-12, 23}), hedge_row({-12, 23}, {-12, 29});
    bench({-32, 28.6f}, kPi), bench({-18, 28.6f}, kPi);

    t.piece = "jardim_oeste";  // low ones beside the gate
    hedge_row({-69, -1}, {-62, -1}, 0.9f), hedge_row({-58, -1}, {-51, -1}, 0.9f),
        hedge_row({-69, -1}, {-69, 6}, 0.9f);
    hedge_row({-61, 37}, {-51, 37}, 0.9f), hedge_row({-51, 31}, {-51, 37}, 0.9f);
    hedge_row({-92, 10}, {-83, 10}, 0.9f), hedge_row({-93, 10}, {-93, 19}, 0.9f);

    t.piece = "quintais";  // yards behind the houses: walls to run along and to climb over
    for (float x : {-58.0f, -43.0f, -28.5f}) garden_wall({x, -84}, {x, -70.5f});
    // The back walls stop 3 m before the next side wall. With the 14 cm that both add, 2.72 m stay
    // open as a way from yard to yard.
    garden_wall({-58, -84}, {-46, -84}), garden_wall({-43, -84}, {-31.5f, -84});
    for (float x : {-21.5f, -8.0f, 6.0f}) garden_wall({x, -84}, {x, -70.5f});
    garden_wall({-18.5f, -84}, {-10, -84}), garden_wall({-8, -84}, {3, -84});
    for (float z : {13.0f, 29.0f, 45.0f}) garden_wall({92.8f, z}, {103, z});
    garden_wall({103, 13}, {103, 26}), garden_wall({103, 29}, {103, 42});
    for (float x : {27.0f, 46.0f, 70.0f}) garden_wall({x, 70.8f}, {x, 82});
    garden_wall({27, 82}, {43, 82}), garden_wall({46, 82}, {67, 82});
    garden_wall({-56, -29.5f}, {-38.5f, -29.5f}, 1.5f);
}

void Quarter::furniture() {
    t.piece = "mobiliario";
    for (Vec2 at : {Vec2(23.3f, 2.5f),
                    {-37.3f, -12.2f},
                    {32.4f, -15},
                    {70, 11.5f},
                    {-48, 53.5f},
                    {2, -45.7f},
                    {78, -24}}) {
        t.drum({at.x, -0.1f, at.y}, 0.27f, 0.25f, houses.iron, 10);  // for letters
        t.drum({at.x, 0.15f, at.y}, 0.24f, 1.3f, red, 12),
            t.drum({at.x, 1.45f, at.y}, 0.29f, 0.16f, red, 12, 0.12f);
    }
    for (Vec2 at : {Vec2(-20, 1), {33.2f, 25}, {23, -45.3f}, {-71, -20}, {12, 53.6f}, {60, 55.4f}}) {
        const Vec3 p(at.x, 0, at.y);  // newspapers
        t.box(p - Vec3(1.1f, 0.1f, 0.8f), p + Vec3(1.1f, 2.2f, 0.8f), green, Town::below);
        t.box(p + Vec3(-1.3f, 2.2f, -1), p + Vec3(1.3f, 2.35f, 1), green),
            t.box(p + Vec3(-0.5f, 2.35f, -0.4f), p + Vec3(0.5f, 2.7f, 0.4f), green);
    }
    // Those near x = 32.6 and beyond 69 stand along streets that run in z and are turned to follow
    // them; the condition in the call decides it, so a new one elsewhere lies along x.
    for (Vec2 at : {Vec2(-60, -45.6f),
                    {-14, -45.7f},
                    {10, -45.7f},
                    {36, -45.8f},
                    {32.6f, 38},
                    {70, 30},
                    {70, 37},
                    {78.3f, 25},
                    {78.3f, 40},
                    {-55, 45.3f},
                    {-24, 45.3f},
                    {40, 56.5f},
                    {66, 56.5f},
                    {60, 3},
                    {-26, -20.8f},
                    {19, -20.8f}})
        planter(at, std::abs(at.x - 32.6f) < 1 || at.x > 69 ? kPi / 2 : 0);
    // Not points in space: x and z are the place in the plan, and y is the turn in degrees. The
    // same holds for the list after it.
    for (const Vec3 it :
         {Vec3(-80.2f, 90, -33), {56.5f, 0, 47.2f}, {78.3f, 90, -33}, {-37.5f, 90, -34}, {96, 30, 3}})
        rubble_skip({it.x, it.z}, radians(it.y));
    for (const Vec3 it : {Vec3(-2, 0, -47.8f), {25.5f, 90, 30}, {50, 0, 9.5f}, {-60, 0, 47.3f}, {72, 90, 36}})
        road_works({it.x, it.z}, radians(it.y));
    for (int i = -3; i <= 3; ++i)  // no car gets into the square
        for (float x : {0.8f, 22.2f})
            t.drum({x, -0.1f, -8.5f + 2.6f * float(i)}, 0.12f, 1.0f, houses.iron, 8, 0.09f);
}

void Quarter::rubble_skip(Vec2 middle, float yaw) {
    t.place = {from_yaw(yaw), {middle.x, 0, middle.y}};
    // Half lengths at the bottom and at the brim: the ends lean outwards by 0.6 m, the long sides
    // stand upright.
    constexpr float kHigh = 1.25f, kLow = 1.3f, kTop = 1.9f, kHalf = 0.85f;  // [m]
    for (float s : {-1.0f, 1.0f}) {
        t.polygon({{-kLow, -0.05f, s * kHalf},
                   {kLow, -0.05f, s * kHalf},
                   {kTop, kHigh, s * kHalf},
                   {-kTop, kHigh, s * kHalf}},
                  {0, 0, s}, yellow);
        t.quad({s * kLow, -0.05f, -kHalf}, {0, 0, 2 * kHalf}, {s * (kTop - kLow), kHigh + 0.05f, 0},
               {s, -0.4f, 0}, yellow);
        t.box({-kTop, kHigh - 0.08f, s * kHalf - 0.05f}, {kTop, kHigh, s * kHalf + 0.05f}, yellow);
        // Ribs on the outside of the long sides. The choice by `s` keeps the lower corner the
        // smaller one in z: 0.85 to 0.91 on one side, -0.91 to -0.85 on the other.
        for (float x : {-0.9f, 0.0f, 0.9f})
            t.box({x - 0.04f, 0, s > 0 ? kHalf : -kHalf - 0.06f},
                  {x + 0.04f, kHigh, s > 0 ? kHalf + 0.06f : -kHalf}, yellow);
    }
    // The rubble is four triangles about a peak off the middle, with corners 25 cm under the brim.
    // They reach 1.8 m out, while the leaning ends stand at about 1.78 at that height, so no slit
    // is left.
    t.polygon({{-kTop + 0.1f, 1, -kHalf}, {kTop - 0.1f, 1, -kHalf}, {0.6f, 1.4f, 0.1f}}, kUp, brick);
    t.polygon({{-kTop + 0.1f, 1, -kHalf}, {0.6f, 1.4f, 0.1f}, {-kTop + 0.1f, 1, kHalf}}, kUp, brick);
    t.polygon({{kTop - 0.1f, 1, -kHalf}, {kTop - 0.1f, 1, kHalf}, {0.6f, 1.4f, 0.1f}}, kUp, brick);
    t.polygon({{-kTop + 0.1f, 1, kHalf}, {0.6f, 1.4f, 0.1f}, {kTop - 0.1f, 1, kHalf}}, kUp, brick);
    t.place = {};
}

// Slabs in heaps between striped boards, at the kerb: cars get by.
void Quarter::road_works(Vec2 middle, float yaw) {
    // Stands on the asphalt, so y = 0 is the street here and not the pavement.
    t.place = {from_yaw(yaw), {middle.x, kStreet, middle.y}};
    for (int i = 0; i < 5; ++i) {
        // Pushes the slabs 0, 5, 10, 0 and 5 cm aside, so the heaps look stacked by hand. The
        // centimetre between 0.21 and the thickness of 0.2 keeps their faces out of one plane.
        const float shift = 0.05f * float(i % 3), y = 0.21f * float(i);
        t.box({-1.7f + shift, y, -0.6f + shift}, {-0.1f + shift, y + 0.2f, 0.5f + shift}, paving);
        if (i < 4) t.box({0.3f - shift, y, -0.55f}, {1.8f - shift, y + 0.2f, 0.55f - shift}, paving);
    }
    for (float z : {-0.9f, 0.9f}) {
        for (float x : {-1.9f, 1.9f})
            t.box({x - 0.04f, 0, z - 0.04f}, {x + 0.04f, 1.05f, z + 0.04f}, houses.iron, Town::below);
        // Eight fields of 0.525 m, red at the odd ones, make a board of 4.2 m from -2.1 to 2.1, a
        // little past its posts.
        for (int i = 0; i < 8; ++i)
            t.box({-2.1f + 0.525f * float(i), 0.72f, z - 0.03f},
                  {-2.1f + 0.525f * float(i + 1), 1.0f, z + 0.03f}, i % 2 ? red : houses.trim);
    }
    t.place = {};
}

void Quarter::lamp(Vec2 foot) {
    // Begins 10 cm under the pavement, so no foot hovers. The heights below count from there: the
    // post ends at 3.8, the lantern at 4.32, and the cap sits on that.
    const Vec3 p(foot.x, -0.1f, foot.y);
    t.piece = "postes";
    t.drum(p, 0.16f, 0.7f, houses.iron, 8, 0.11f),
        t.drum(p + Vec3(0, 0.7f, 0), 0.07f, 3.1f, houses.iron, 8, 0.05f);
    t.box(p + Vec3(-0.35f, 3.45f, -0.025f), p + Vec3(0.35f, 3.5f, 0.025f), houses.iron);
    t.drum(p + Vec3(0, 4.32f, 0), 0.28f, 0.22f, houses.iron, 6, 0.04f);
    // The glass is a piece of its own. The name stays set when the method returns, so whoever
    // draws next has to choose one.
    t.piece = "lanternas";
    t.drum(p + Vec3(0, 3.8f, 0), 0.13f, 0.52f, light, 6, 0.23f);
}

void Quarter::lamps() {
    constexpr float kEvery = 21, kAside = 0.55f;  // [m]
    const Patch avenue = along_avenue(8, 99, 9);
    for (const Street& own : kStreets)
        for (size_t k = 1; k < own.line.size(); ++k) {
            const Vec2 a = own.line[k - 1], z = own.line[k], way = glm::normalize(z - a),
                       aside(-way.y, way.x);
            // Rounded down and then spread evenly: 106 m give 5 lamps, 21.2 m apart, the first at
            // 10.6. A stretch shorter than 21 m has none, and the division by `count` below is not
            // reached.
            const int count = int(glm::distance(a, z) / kEvery);
            for (int i = 0; i < count; ++i) {
                const float side = i % 2 ? 1.0f : -1.0f;
                const Vec2 p =
                    lerp(a, z, (float(i) + 0.5f) / float(count)) + aside * (side * (own.wide / 2 + kAside));
                // Tests the lamp's own street too. That one is widened by 0.4 m on each side and
                // the lamp stands 0.55 m from the edge, so it passes by 15 cm; kAside must stay
                // above 0.4.
                const bool in_the_way = std::ranges::any_of(kStreets, [&](const Street& it) {
                    return std::ranges::any_of(street(it.line, it.wide + 0.8f),
                                               [&](const Patch& patch) { return holds(patch, p); });
                });
                // Near a house and close to the middle of one of its sides. For a house of 9 by 9
                // m the reach is 4.5 + 2.5 = 7 m: a lamp off by (1, 5) is dropped, one off by (2,
                // 5) stays.
                const bool before_a_door = std::ranges::any_of(kPlots, [&](const Plot& it) {
                    const Vec2 off = glm::abs(p - it.middle), near = it.size * 0.5f + 2.5f;
                    return off.x < near.x && off.y < near.y && std::min(off.x, off.y) < 1.5f;
                });
                if (!in_the_way && !before_a_door && !holds(avenue, p)) lamp(p);
            }
        }
    // The avenue's own lamps, set by hand 0.7 m beyond the road's edge and not tested. The loop
    // above keeps clear of the avenue to leave it to these.
    for (float ahead : {22.0f, 40.0f, 62.0f})
        for (float side : {-5.2f, 5.2f}) lamp(out(ahead, side));
}

Model Quarter::model() {
    ground(), avenue(), lines();
    gate(), market(), church(), bank(), square(), gardens(), furniture(), lamps();
    int number = 0;
    for (const Row& it : kRows) {
        // Set anew for each row, which also ends the piece that lamps() left behind.
        t.piece = "quadra_" + std::to_string(++number);
        houses.row(it);
    }
    return t.model("londres");
}

// Each call makes a new Quarter, so nothing from an earlier run is in the model.
const Asset londres("assets/realistic/props/mapas/londres.glb", [] { return write_glb(Quarter().model()); });

}  // namespace
}  // namespace standin
