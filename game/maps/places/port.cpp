// The port: quays and two piers, warehouses, a yard of containers, two cranes to climb and five ships, of which the large ones
// are boarded by gangways.
#include "game/maps/places/port.h"

#include "game/maps/places/cargo.h"
#include "game/maps/places/kerb.h"
#include "game/maps/places/ships.h"
#include "game/maps/places/wear.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double PORTO_Y = 0.3;  // [m] of all quays
// It lies 4 m in from the piers' edge at 700 + 104 = 804.
constexpr double kPier = 800;    // [m] along x: gangways to the large ships begin there
constexpr Color PORTO_LARANJA{0.85f, 0.36f, 0.12f};
constexpr std::string_view kKinds[] = {"arma", "suporte", "cura"};

struct Quay {
    double x, z, wide, along;  // its lower corner and its size
    bool moors;
};
// The first three leave the ground open round a bear's den.
constexpr Quay PORTO_CAIS[] = {{612, 40, 88, 32, false},   {639, 72, 61, 58, false},
                               {612, 130, 88, 316, false}, {700, 108, 104, 98, true},
                               {700, 206, 16, 146, true},  {700, 352, 104, 94, true},
                               {700, 40, 50, 68, false}};

// x and z are its middle, unlike those of a quay: the first hall, 70 wide at 742, covers 707 to
// 777 and so stays on the quay that ends at 804.
struct Warehouse {
    double x, z, wide, along;
    Color roof;
};
constexpr Color kRust{0.42f, 0.26f, 0.18f}, kGrey{0.55f, 0.56f, 0.58f}, kPale{0.62f, 0.63f, 0.64f};
constexpr Warehouse PORTO_GALPOES[] = {
    {742, 157, 70, 24, kRust}, {737, 414, 70, 20, kRust}, {650, 220, 30, 20, kGrey},
    {676, 244, 14, 34, kGrey}, {628, 295, 20, 50, kPale}, {651, 295, 20, 50, kPale},
    {674, 295, 20, 50, kPale}, {724, 62, 28, 14, kGrey},  {724, 90, 28, 18, kGrey}};

// x and z are the ship's middle; with a yaw of 0 its length runs along z.
struct Moored {
    double x, z;
    Ship ship;
    double yaw;
};
const Moored PORTO_NAVIOS[] = {{850, 155, {135, 28, {0.2f, 0.3f, 0.24f}}, 0},
                               {836, 396, {140, 30, {0.55f, 0.16f, 0.14f}}, 0},
                               {757, 230, {56, 14, {0.88f, 0.88f, 0.86f}}, kTurn / 4 + 0.15},
                               {736, 323, {40, 10, {0.5f, 0.42f, 0.32f}}, 0},
                               {723, 466, {70, 18, {0.5f, 0.36f, 0.3f}}, kTurn / 4}};

// x and z are its foot, a metre in from the quay's edge, and it climbs toward the -z of its own
// yaw. The third starts at z = 445 and ends at 459, past the hull's side at 466 - 9 = 457.
struct Gangway {  // from a pier onto a small ship
    double x, z, run, yaw;
};
constexpr Gangway kGangways[] = {{757, 205, 19, kTurn / 2}, {736, 353, 14, 0}, {730, 445, 14, kTurn / 2}};

// x and z are its upper end, on the edge of a quay; the yaw turns its own +z out over the water.
// The first stands at 716, where the quay of 700 + 16 ends.
struct Slip {  // a ramp from the water onto a quay
    double x, z, yaw;
};
constexpr Slip kSlips[] = {
    {716, 276, kTurn / 4}, {804, 198, kTurn / 4}, {804, 440, kTurn / 4}, {750, 74, kTurn / 4}, {656, 446, 0}};

// The site's floor is the quays' surface, so a slab is sunk by half its height: its top lies at 0
// and its bottom 5 m below. The slabs are built inside one group and so share a body; wear, lines
// and ramps follow after the group is closed.
void lay_quays(const Site& s) {
    constexpr double kHigh = 5;
    s.places._begin_group();
    for (const Quay& it : PORTO_CAIS) {
        const Site quay = s.within(Vec3(it.x, 0, it.z));
        quay.box(Vec3(it.wide / 2, -kHigh / 2, it.along / 2), Vec3(it.wide, kHigh, it.along),
                 {0.6f, 0.6f, 0.58f}, P::CONCRETE);
        quay.footprint(0, 0, it.wide, it.along);
    }
    s.places._end_group();
    for (const Quay& it : PORTO_CAIS)
        wear(s.b, {s(Vec3(it.x + it.wide / 2, 0, it.z + it.along / 2)),
                   Vec2(it.wide, it.along),
                   0,
                   {0.6f, 0.6f, 0.58f}});
    for (const Quay& it : PORTO_CAIS) {
        if (!it.moors) continue;
        // The frame starts at the quay's +x edge, so negative x leads inland: the painted line
        // lies 1 m in, the bollards 2 m.
        const Site edge = s.within(Vec3(it.x + it.wide, 0, it.z));
        edge.seen(Vec3(-1, 0.02, it.along / 2), Vec3(0.4, 0.02, it.along), OBRA_AMARELO, P::PAINT);
        // The first stands 6 m from the corner, the rest 18 m apart: on a quay of 98 m they come
        // to 6, 24, 42, 60, 78 and 96.
        for (double z = 6; z < it.along; z += 18)
            edge.seen_cylinder(Vec3(-2, 0.4, z), 0.35, 0.8, {0.2f, 0.2f, 0.22f}, P::METAL, 8);
    }
    constexpr double kDown = 3.6, kRun = 8;  // [m] below the quay, where one can swim; out of it
    // The frame lies 3.6 m below the quay's edge and the ramp starts 8 m out from it, so a rise of
    // 3.6 over a run of 8 ends at the edge.
    for (const Slip& it : kSlips)
        s.within(Vec3(it.x, -kDown, it.z), it.yaw)
            .ramp(Vec3(0, -0.15, kRun), 3, kDown, kRun, Map::CONCRETE.darkened(0.2f));
}

// Where the quays end over water, but for those places where one goes aboard or comes out of the sea.
void edge_quays(const Site& s) {
    // kIn sets the kerb back from the edge, kOut is how far past the kerb the ground is probed,
    // and kPassage is the radius kept open round a passage.
    constexpr float kIn = 0.15f, kOut = 1, kPassage = 4;  // [m]
    std::vector<Vec3> passages;
    for (const Slip& it : kSlips) passages.push_back(s(Vec3(it.x, 0, it.z)));
    for (const Gangway& it : kGangways) passages.push_back(s(Vec3(it.x, 0, it.z)));
    // The same point from which porto starts the ramp to a large ship; the two formulas must
    // change together, or the opening no longer meets the ramp.
    for (const Moored& it : PORTO_NAVIOS)
        if (it.ship.big()) passages.push_back(s(Vec3(kPier, 0, it.z - 0.15 * it.ship.length)));
    for (const Quay& it : PORTO_CAIS) {
        const Vec3 middle = s(Vec3(it.x + it.wide / 2, 0, it.z + it.along / 2));
        const Vec3 half(it.wide / 2 - kIn, 0, it.along / 2 - kIn);
        for (Vec3 out : {Vec3(1, 0, 0), Vec3(-1, 0, 0), Vec3(0, 0, 1), Vec3(0, 0, -1)}) {
            // out * half picks the side, and swapping the x and z of out gives the direction along
            // it: for out = (1, 0, 0) the kerb runs over the whole depth in z.
            const Vec3 edge = middle + out * half, along = Vec3(out.z, 0, out.x) * half;
            kerb(s.b, edge - along, edge + along, [&](Vec3 p) {
                const Vec3 beyond = p + out * kOut;
                // True leaves the kerb out: another quay goes on there, the ground lies less than
                // 1 m below, or a passage is near. On the first quay's side at x = 700 the probe
                // falls at 700.85, inside the quay that starts at 700, so no kerb divides the two.
                return porto_floor(beyond) > p.y - 1 || s.b.terrain_height(beyond) > p.y - 1 ||
                       std::ranges::any_of(passages, [&](Vec3 o) { return flat_distance(o, p) < kPassage; });
            });
        }
    }
}

void build_warehouses(const Site& s) {
    for (const Warehouse& it : PORTO_GALPOES) {
        // The house is planned with its long side as its width, so a hall that is longer in z gets
        // its sizes swapped and a quarter turn: 14 by 34 is built as 34 by 14, turned.
        const bool along_x = it.wide >= it.along;
        const double wide = std::max(it.wide, it.along), deep = std::min(it.wide, it.along);
        const SiteHouse hall = s.house(Vec3(it.x, 0, it.z), Vec3(wide, 6, deep), {0.66f, 0.66f, 0.64f},
                                       along_x ? 0 : kTurn / 4, P::METAL,
                                       {.plain = true,
                                        .pitched = true,
                                        .doors = 2,
                                        .roof_color = it.roof,
                                        .roof_pat = P::METAL,
                                        .sem_moveis = true,
                                        .finish = BuildingFinish::steel});
        hall.stock(4, {"arma", "suporte", "cura", "arma", "suporte", "cura"});
        store_cargo(hall);
    }
}

void _guindaste_porto(const Site& s) {
    constexpr double kHigh = 26;
    const Color orange = PORTO_LARANJA;
    for (double x : {-6.0, 6.0}) {
        for (double z : {-5.0, 5.0}) s.box(Vec3(x, kHigh / 2, z), Vec3(1, kHigh, 1), orange, P::METAL);
        s.seen(Vec3(x, 25, 0), {1.2f, 1.4f, 11}, orange, P::METAL);
    }
    s.box({0, 27.5f, 0}, {14, 3, 11}, orange.darkened(0.15f), P::METAL);
    // The jib reaches from x = 7 to 53; from the crane at 795 that is as far as 848, over the hull
    // of the ship at 850.
    s.seen({30, 28, 0}, {46, 1.6f, 2.4f}, orange, P::METAL);
    s.seen({-12, 28, 0}, {12, 1.4f, 2}, orange, P::METAL);
    s.seen({-16, 26.5f, 0}, {4, 3, 4}, Map::CONCRETE, P::CONCRETE);
    s.seen({4, 24, 3.5f}, {3, 2.5f, 2.5f}, {0.85f, 0.85f, 0.82f}, P::METAL);
    s.seen({34, 18.2f, 0}, {0.05f, 18.4f, 0.05f}, {0.15f, 0.15f, 0.15f});
    s.footprint(-7, -6, 7, 6);
    // The cross box has its top at 27.5 + 1.5 = 29. The ladder stands at 5.8, outside the legs
    // that end at 5.5, and leads to 29.1, where the chest stands too.
    s.ladder({0, 0, 5.8f}, 29.1);
    s.chest({-4, 29.1f, -3}, 0, true);
}

void fill_yard(const Site& s) {
    // Counts sixteen stands, in eight rows from z = 330 to 428, and decides the container's kind,
    // whether a second lies on it and which loot lies beside it.
    int i = 0;
    for (double z = 330; z < 440; z += 14)
        for (double x : {628.0, 650.0}) {
            s.prop(CONTAINERS[size_t(i % 4)], Vec3(x, 0, z), kTurn / 4);
            // Stands 0, 3, 6, 9, 12 and 15 carry a second container, the next in the list. kKinds
            // has three entries as well, so the loot beside these stacks is its first kind.
            if (i % 3 == 0) s.prop(CONTAINERS[size_t((i + 1) % 4)], Vec3(x, CONTAINER_SIZE.y, z), kTurn / 4);
            s.loot(Vec3(x + 10, 0.14, z), kKinds[i % 3]);
            ++i;
        }
    for (Vec2 p : {Vec2(640, 120), Vec2(690, 190), Vec2(760, 190), Vec2(770, 370), Vec2(705, 330)})
        s.chest({p.x, 0.1f, p.y});
}

// Along the edges of the quays, and between the halls.
void light_quays(const Site& s) {
    constexpr Vec2 kAt[] = {{616, 60},  {644, 110}, {616, 160}, {616, 212}, {616, 262}, {616, 345},
                            {616, 390}, {616, 435}, {692, 60},  {692, 110}, {692, 160}, {692, 205},
                            {662, 330}, {692, 352}, {692, 395}, {692, 435}, {714, 112}, {745, 112},
                            {775, 112}, {714, 202}, {745, 202}, {775, 202}, {703, 240}, {703, 300},
                            {722, 357}, {752, 357}, {782, 357}, {752, 441}, {782, 441}, {745, 46}};
    // An even sum of the coordinates gives a quarter turn, an odd one none: 616 + 60 is even, 745
    // + 112 odd. Moving a lamp by one metre therefore turns it too.
    for (Vec2 p : kAt) s.decor("poste_cidade", {p.x, 0, p.y}, int(p.x + p.y) % 2 ? 0 : kTurn / 4);
}

}  // namespace

// p is a point of the world, and its height is ignored. The bounds are inclusive, so a point on
// the seam of two quays is found in the first of them; as all are equally high, this makes no
// difference.
double porto_floor(Vec3 p) {
    for (const Quay& it : PORTO_CAIS)
        if (p.x >= it.x && p.x <= it.x + it.wide && p.z >= it.z && p.z <= it.z + it.along) return PORTO_Y;
    // A test such as floor > height fails on this value, so edge_quays needs no separate case for
    // open water.
    return -kInfinity;
}

// The centre and the radius are ignored: the tables hold world coordinates, so a caller cannot
// move the port.
void Places::porto(Vec3, double) {
    // s has its floor on the quays, sea at height 0, where the ships are placed; hence PORTO_Y is
    // taken off a deck's height to get a ramp's rise.
    const Site s(*this, Vec3(0, PORTO_Y, 0), 0, true), sea(*this, Vec3(0), 0, true);
    lay_quays(s);
    edge_quays(s);
    build_warehouses(s);
    for (Vec2 p : {Vec2(795, 147), Vec2(790, 380)}) _guindaste_porto(s.within({p.x, 0, p.y}));
    fill_yard(s);
    light_quays(s);
    for (const Moored& it : PORTO_NAVIOS) {
        _navio(sea.within(Vec3(it.x, 0, it.z), it.yaw), it.ship);
        if (!it.ship.big()) continue;
        // The run goes from kPier to 1 m inside the hull: 850 - 14 + 1 - 800 = 37 m for the first
        // ship.
        s.ramp(Vec3(kPier, 0, it.z - 0.15 * it.ship.length), 3, it.ship.deck() - PORTO_Y,
               it.x - it.ship.width / 2 + 1 - kPier, {0.4f, 0.4f, 0.42f}, -kTurn / 4);
    }
    // The rise comes from the third row of PORTO_NAVIOS for each of them, so that row must stay a
    // small ship when the table is changed.
    for (const Gangway& it : kGangways)
        s.ramp(Vec3(it.x, 0, it.z), 2.4, PORTO_NAVIOS[2].ship.deck() - PORTO_Y, it.run, {0.4f, 0.4f, 0.42f},
               it.yaw);
    s.sign("PORTO", {612, 3, 240}, 1.6);
}

}  // namespace game
