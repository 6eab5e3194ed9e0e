// The zoo: within a brick wall four pens with animals of stone, an aviary and the ticket office. Each pen has lost some of
// its bars, and that is the way in.
#include "engine/base/exact.h"
#include "game/maps/places/iron_fence.h"
#include "game/maps/places/site.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// A pen is placed by shares of the zoo's half width and half depth, so it moves with the radius.
// animal must equal a kind in ANIMALS, since _statue uses the search result unchecked.
struct Pen {
    double x, z;  // in halves of the zoo
    const char* title;
    std::string_view animal;
};
// Pens are 0.62 hx wide and 0.5 hz deep. They leave an aisle from -0.19 to 0.19 hx, where the
// aviary stands, and 0.15 hz between the two rows.
constexpr Pen PENS[] = {{-0.5, -0.45, "LEOES", "leao"},
                        {0.5, -0.45, "ELEFANTES", "elefante"},
                        {-0.5, 0.2, "GIRAFAS", "girafa"},
                        {0.5, 0.2, "URSOS", "urso"}};

// --- animals of stone --------------------------------------------------------------------------------------

struct Block {
    // In metres from the ground between the feet; pitch is in radians about the x axis.
    Vec3 middle, size;
    float pitch = 0;
};
struct Legs {
    Vec3 size;
    float x, z;  // of one; the others mirror it
};
struct Animal {
    std::string_view kind;
    Legs legs;
    std::vector<Block> blocks;  // z toward the head
};
// The legs reach a little into the body so that no gap shows: the elephant's body begins at 2 -
// 0.9 = 1.1 m and its legs end at 1.2 m. Keep that overlap when changing sizes.
const Animal ANIMALS[] = {
    {"elefante",
     {{0.6f, 1.2f, 0.6f}, 0.6f, 1.1f},
     {{{0, 2, 0}, {1.8f, 1.8f, 3.2f}},
      {{0, 2.4f, 2}, {1.2f, 1.2f, 1}},
      {{0, 1.4f, 2.6f}, {0.35f, 1.8f, 0.35f}, -0.25f},
      {{0.8f, 2.5f, 1.8f}, {0.1f, 1, 0.9f}},
      {{-0.8f, 2.5f, 1.8f}, {0.1f, 1, 0.9f}}}},
    {"girafa",
     {{0.22f, 1.8f, 0.22f}, 0.3f, 0.7f},
     {{{0, 2.2f, 0}, {0.9f, 1, 2}},
      {{0, 3.6f, 1.1f}, {0.35f, 2.6f, 0.35f}, 0.35f},
      {{0, 4.9f, 1.6f}, {0.45f, 0.4f, 0.9f}}}},
    {"leao",
     {{0.25f, 0.7f, 0.25f}, 0.3f, 0.7f},
     {{{0, 0.95f, 0}, {0.9f, 0.9f, 2}},
      {{0, 1.45f, 1.05f}, {1.2f, 1.1f, 0.7f}},
      {{0, 1.3f, 1.45f}, {0.6f, 0.55f, 0.5f}}}},
    {"urso",
     {{0.4f, 0.6f, 0.4f}, 0.4f, 0.7f},
     {{{0, 1, 0}, {1.2f, 1.2f, 2}}, {{0, 1.4f, 1.2f}, {0.8f, 0.8f, 0.7f}}}},
};

void _statue(const Site& s, std::string_view kind) {
    constexpr Color stone{0.62f, 0.6f, 0.56f};
    const Animal& it = *std::ranges::find(ANIMALS, kind, &Animal::kind);
    s.places._begin_group();
    for (const Block& block : it.blocks)
        s.box(block.middle, block.size, stone, P::CONCRETE, {block.pitch, 0, 0});
    for (float x : {-it.legs.x, it.legs.x})
        for (float z : {-it.legs.z, it.legs.z})
            s.box({x, it.legs.size.y / 2, z}, it.legs.size, stone, P::CONCRETE);
    s.places._end_group();
}

// --- cages -------------------------------------------------------------------------------------------------

void _pen(const Site& s, Vec2 size, const Pen& pen) {
    constexpr Color iron{0.25f, 0.25f, 0.26f};
    constexpr double kHigh = 2.8, kFirst = 0.3, kApart = 0.45, kGap = 3.5, kLeast = 0.3;  // [m]
    // This is the map's own generator, so one draw more or less here changes what is built after
    // it.
    Rng& rng = s.b.rng;
    const double hx = size.x / 2, hz = size.y / 2;
    // One side of the four loses bars; the corners run round the pen, so side 0 faces -z, 1 +x, 2
    // +z and 3 -x.
    const int broken = int(rng.u32() % 4);
    const Vec3 corners[] = {Vec3(-hx, 0, -hz), Vec3(hx, 0, -hz), Vec3(hx, 0, hz), Vec3(-hx, 0, hz)};
    IronFence fence(s.b);
    for (int side = 0; side < 4; ++side) {
        const Vec3 from = corners[side], way = corners[(side + 1) % 4] - from, ahead = normalise(way);
        const double length = glm::length(way);
        // On the broken side the opening begins at 40% of the length: 20 m gives a gap from 8 to
        // 11.5 m. On the others both values equal the length, so the bars run through and the
        // second stretch below is empty.
        const double gap = side == broken ? 0.4 * length : length,
                     after = side == broken ? gap + kGap : length;
        auto on_ground = [&](double along) {
            const Vec3 p = from + ahead * float(along);
            return s.ground(p.x, p.z);
        };
        for (double along = kFirst; along < length; along += kApart)
            if (along < gap || along > after) fence.bar(on_ground(along), 0.04, kHigh, 6);
        // One solid panel stands for the bars on each side of the opening. The kLeast test drops
        // empty stretches, and also negative ones, which arise when a broken side is too short to
        // hold the whole gap.
        for (auto [begin, end] : {std::pair(0.0, gap), std::pair(after, length)}) {
            if (end - begin <= kLeast) continue;
            const Vec3 a = on_ground(begin), z = on_ground(end);
            // An upright box has to cover sloping ground: ends at 1.0 and 1.4 m give a panel from
            // 1.0 to 4.2 m, with its middle at 2.6 m.
            const double low = std::min(a.y, z.y), high = std::max(a.y, z.y) + kHigh;
            Vec3 middle = (a + z) * 0.5f;
            middle.y = float((low + high) / 2);
            // way is in the site's own axes while the panel is in the world's, hence the added
            // s.yaw.
            fence.solid(middle, Vec3(0.12, high - low, end - begin), s.yaw + yaw_front(way));
        }
        const Vec3 a = on_ground(0), z = on_ground(length);
        // The rail runs the full length, over the opening too, and is only visual, so it does not
        // bar the way in.
        Vec3 rail = (a + z) * 0.5f;
        rail.y += 2.85f;
        s.b.visual_box(rail, Vec3(0.08, 0.08, length), iron, Vec3(0, s.yaw + yaw_front(way), 0), P::METAL);
        const Vec3 middle = from + way * 0.5f;
        // A strip 1 m wide along the whole side, opening included; zoologico() asks for footprints
        // before it plants a tree.
        s.within(middle, yaw_front(way)).footprint(-0.5, -length / 2, 0.5, length / 2);
    }
    fence.place(iron);
    s.sign(pen.title, Vec3(0, 3.6, hz));
    // Keeps the statue near the middle, within 40% of the half width and 30% of the half depth.
    const double x = 0.4 * rng.real(-hx, hx);
    const double z = 0.3 * rng.real(-hz, hz);
    const double yaw = rng.real() * kTurn;
    _statue(s.on(x, z, yaw), pen.animal);
    rock(s.b, s.ground(0.5 * hx, -0.4 * hz) - Vec3(0, 0.2f, 0), 1.6);
    bush(s.b, s.ground(-0.6 * hx, 0.5 * hz), 1.2);
}

void _aviary(const Site& s, double radius) {
    constexpr Color iron{0.28f, 0.3f, 0.27f};
    constexpr int kBars = 40, kHoops = 6, kPieces = 12;
    constexpr double kHigh = 4, kSquashed = 0.6;  // [m]; the height of the dome, in radii
    // turn counts whole turns, not radians, so bar i of 40 stands at i / 40.
    auto around = [&](double turn, double y = 0) {
        return Vec3(exact::cos(turn * kTurn) * radius, y, exact::sin(turn * kTurn) * radius);
    };
    IronFence cage(s.b);
    // Leaving out bars 2, 3 and 4 opens the cage from bar 1 to bar 5, a tenth of a turn, or about
    // 3.4 m at a radius of 5.5 m. The middle of the door is bar 3, which aviary_with_its_chest()
    // relies on.
    for (int i = 0; i < kBars; ++i)
        if (i < 2 || i > 4) cage.bar(s(around(double(i) / kBars)), 0.04, kHigh, 6);  // else the door
    cage.place(iron);
    for (int i = 0; i < kBars; ++i)
        s.beam(around(double(i) / kBars, kHigh), around((i + 1.0) / kBars, kHigh), Vec2(0.1f), iron);
    // Each hoop spans the cage from one side to the other, so six of them spread over half a turn
    // cover the dome.
    for (int hoop = 0; hoop < kHoops; ++hoop) {
        auto on_hoop = [&](int piece) {
            // up runs from zero to half a turn: the cosine carries the point from one rim across
            // to the opposite one while the sine lifts it. At radius 5.5 the top is at 4 + 0.6 *
            // 5.5 = 7.3 m.
            const double up = kTurn / 2 * piece / kPieces;
            return around(hoop / (2.0 * kHoops)) * float(exact::cos(up)) +
                   Vec3(0, kHigh + kSquashed * radius * exact::sin(up), 0);
        };
        for (int i = 0; i < kPieces; ++i) s.beam(on_hoop(i), on_hoop(i + 1), Vec2(0.1f), iron);
    }
    s.cylinder(Vec3(0), 1.4, 0.5, Map::STONE, 12, P::STONE);
    s.footprint(-radius, -radius, radius, radius);
}

// --- what people come through ------------------------------------------------------------------------------

void outer_wall(const Site& s, double hx, double hz) {
    // The lines leave three openings at fixed metres: 5 m in the +x side, 10 m for the gate in the
    // +z side and 5 m in the -x side. The last needs hz above 11, or its line would turn back on
    // itself.
    const double lines[][4] = {{-hx, -hz, hx, -hz}, {hx, -hz, hx, 0},   {hx, 5, hx, hz},     {hx, hz, 5, hz},
                               {-5, hz, -hx, hz},   {-hx, hz, -hx, -6}, {-hx, -11, -hx, -hz}};
    for (const auto& [x0, z0, x1, z1] : lines) {
        s.b.wall_line(s.at(x0, 0, z0), s.at(x1, 0, z1), 2.4, 0.4, Map::BRICK, P::BRICK, true);
        // Some lines run backwards, so the corners are sorted before the margin of half a metre is
        // added.
        s.footprint(std::min(x0, x1) - 0.5, std::min(z0, z1) - 0.5, std::max(x0, x1) + 0.5,
                    std::max(z0, z1) + 0.5);
    }
}

void gate(const Site& s) {
    // The pillars stand at the two ends of the 10 m opening in outer_wall(); change both together.
    for (double x : {-5.0, 5.0}) s.box(Vec3(x, 2.5, 0), {0.9f, 5, 0.9f}, Map::STONE, P::STONE);
    s.seen({0, 5.2f, 0}, {11, 1, 0.4f}, Map::GREEN.darkened(0.2f), P::PAINT);
    s.sign("ZOOLOGICO", {0, 5.3f, 0.3f}, 1.6);
    s.footprint(-3, -22, 3, 6);  // no tree stands in the way
}

void ticket_office(const Site& s) {
    constexpr double kWide = 7, kDeep = 6, kInner = kWide / 2 - Map::WALL_T;
    const SiteHouse it = s.house(Vec3(0), Vec3(kWide, 3.3, kDeep), Map::WALL_C, kTurn / 2, P::by_color,
                                 {.doors = 1, .sem_moveis = true});
    // The counter is built only if its place passes the stair test. The tested half width, kInner
    // - 0.6, is the distance from x = -0.6 to the inner face of the wall on the -x side.
    if (Places::_off_stair(it, {-0.6f, 0.2f}, Vec2(kInner - 0.6, 0.35)))
        it.in.box({-0.6f, 0.52f, 0.2f}, {5.2f, 1.05f, 0.6f}, Map::WOOD, P::WOOD);
    it.stock(1, {});
    it.in.loot({0.5f, 0.14f, -1.3f}, "arma");
    it.in.loot({-0.8f, 0.14f, 1.4f}, "cura");
}

void aviary_with_its_chest(const Site& s) {
    // The angle of bar 3, the middle of the door that _aviary leaves open.
    constexpr double kRadius = 5.5, kDoor = kTurn * 3 / 40;
    Site it = s;
    it.indoors = true;
    _aviary(it, kRadius);
    auto toward = [](double angle, double away, double y) {
        return Vec3(exact::cos(angle) * away, y, exact::sin(angle) * away);
    };
    // Opposite the door, 3.6 m out: clear of the stone basin of radius 1.4 and inside the bars at
    // 5.5, with its front toward the middle.
    const Vec3 chest = toward(kDoor + kTurn / 2, 3.6, 0.1);
    it.chest(chest, yaw_front(-chest));
    it.loot(toward(kDoor + kTurn / 4, 2.6, 0.14), "arma");
    it.loot(toward(kDoor - kTurn / 4, 2.6, 0.14), "cura");
}

}  // namespace

// Trees come last because they are tested against the footprints that the walls, pens, gate and
// aviary have left. A radius of 100 gives half sizes of 88 and 78 m.
void Places::zoologico(Vec3 c, double r) {
    const double hx = 0.88 * r, hz = 0.78 * r;
    const Site s = Site(*this, flat(c)).on(0, 0);
    s.plane(Vec3(0), Vec2(2 * hx, 2 * hz), Map::DIRT.lightened(0.05f), 0.02, P::DIRT);
    outer_wall(s, hx, hz);
    gate(s.on(0, hz));
    ticket_office(s.on(11, hz - 5));
    for (const Pen& pen : PENS) _pen(s.on(pen.x * hx, pen.z * hz), Vec2(0.62 * hx, 0.5 * hz), pen);
    aviary_with_its_chest(s.on(0, -0.15 * hz));
    tall_grass(b, s.ground(-0.2 * hx, 0.55 * hz), 6);
    tall_grass(b, s.ground(0.65 * hx, -0.8 * hz), 5);
    // At most five trees: a spot on a footprint is given up, not drawn again. The factor 0.85
    // keeps them off the outer wall.
    for (int i = 0; i < 5; ++i) {
        const double x = b.rng.real(-hx, hx);
        const double z = b.rng.real(-hz, hz);
        const double size = b.rng.real(0.9, 1.3);
        const Vec3 p = s.ground(0.85 * x, 0.85 * z);
        if (!b.in_footprint(p)) tree(b, p, size, "pinheiro");
    }
}

}  // namespace game
