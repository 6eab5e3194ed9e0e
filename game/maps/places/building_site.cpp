// The building site: three raw buildings, a scaffold, machines, and two cranes, one of which can be climbed.
#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

struct Shell {
    double x, z;
    Vec3 size;
    double yaw;
};
// The heights below are whole storeys, 8, 3 and 2 of them, and _andaime relies on it to lay its
// levels.
constexpr double kStorey = 3.2;
constexpr Shell OBRA_PREDIO{150, -212, {30, 25.6f, 22}, 0.6}, OBRA_COMPRIDO{212, -116, {40, 9.6f, 16}, 0.55},
    OBRA_LAJE{305, -214, {22, 6.4f, 24}, 0};
// Only the jib turns by yaw; the mast and the platform stay square to the site.
struct Crane {
    double x, z, high, yaw;  // where its jib points
    bool climbed;
};
constexpr Crane OBRA_GRUAS[] = {{190, -176, 45, 0.61, true}, {359, -208, 38, -kTurn / 4, false}};
struct Machine {
    double x, z, yaw;
};
constexpr Machine OBRA_MAQUINAS[] = {{112, -166, 0.3}, {113, -152, 0.3}, {224, -264, 1.2}, {232, -262, 1.4}};

void shell(const Site& s, const Shell& it) {
    s.house(Vec3(0), it.size, {0.66f, 0.66f, 0.64f}, 0, P::CONCRETE,
            {.damage = 0.55, .pitched = false, .doors = 2, .finish = BuildingFinish::raw});
    s.plane(Vec3(0), {it.size.x + 10, it.size.z + 10}, Map::DIRT, 0.03, P::DIRT);
}

// The sides at +z and -z get poles, rails and planks. size.x must be at least 2.5, since the loop
// divides by spans. A width of 30 gives 12 spans and 13 poles.
void _andaime(const Site& s, Vec3 size) {
    constexpr Color steel{0.55f, 0.55f, 0.57f};
    const int levels = round_i(size.y / kStorey), spans = trunc_i(size.x / 2.5);
    for (double side : {1.0, -1.0}) {
        const double z = side * (size.z / 2 + 1);
        for (int i = 0; i <= spans; ++i)
            s.seen(Vec3(size.x * (double(i) / spans - 0.5), size.y / 2, z), Vec3(0.06, size.y, 0.06), steel,
                   P::METAL);
        for (int i = 0; i <= levels; ++i) {
            s.seen(Vec3(0, kStorey * i + 0.05, z), Vec3(size.x, 0.06, 0.06), steel, P::METAL);
            // Shifted toward the wall, so the planks fill 0.2 to 1 m off it, inside the poles.
            s.seen(Vec3(0, kStorey * i + 0.02, z - 0.4 * side), Vec3(size.x, 0.05, 0.8), Map::WOOD, P::WOOD);
        }
    }
}

void _grua(const Site& s, const Crane& it) {
    constexpr double kHalf = 0.9;  // [m] of the mast
    const double h = it.high;
    const Color yellow = OBRA_AMARELO;
    // The four posts share one body, whose layers are those for solid things and bullets. seen()
    // draws a post and box_shape() gives it its shape, a little thicker.
    MapBody& mast = s.b.group_body();
    mast.layer = Map::SOLID_LAYER | Map::BULLET_LAYER;
    for (double x : {-kHalf, kHalf})
        for (double z : {-kHalf, kHalf}) {
            s.seen(Vec3(x, h / 2, z), Vec3(0.18, h, 0.18), yellow, P::METAL);
            s.b.box_shape(mast, s.at(x, h / 2, z), Vec3(0.2, h, 0.2), yellow, Vec3(0), P::METAL, false);
        }
    for (double y = 0; y < h; y += 3)
        for (int side = 0; side < 4; ++side)
            s.within(Vec3(0), side * kTurn / 4).seen(Vec3(0, y, kHalf), {1.8f, 0.1f, 0.1f}, yellow, P::METAL);
    s.box({0, 0.6f, 0}, {4, 1.2f, 4}, Map::CONCRETE, P::CONCRETE);

    const Site top = s.within(Vec3(0, h, 0));  // its hatch lies over the ladder, at -z
    // These plates leave a hole from -0.8 to 0.8 in x and -2 to -0.6 in z; the ladder at z -1.05
    // comes up through it. Moving one needs the other moved.
    top.box({0, 0.15f, 0.7f}, {4, 0.3f, 2.6f}, yellow.darkened(0.2f), P::METAL);
    for (float x : {-1.4f, 1.4f})
        top.box({x, 0.15f, -1.3f}, {1.2f, 0.3f, 1.4f}, yellow.darkened(0.2f), P::METAL);
    top.box({1.2f, 1.4f, 1.2f}, {1.6f, 2.2f, 1.6f}, {0.85f, 0.85f, 0.82f}, P::METAL);
    // A player who comes up with the key held would walk off an open side.
    for (int side = 0; side < 4; ++side)
        top.within(Vec3(0), side * kTurn / 4).box({0, 0.8f, 1.95f}, {4, 1, 0.08f}, yellow, P::METAL);

    const Site jib = top.within(Vec3(0), it.yaw);
    // The beam is 1.4 * h long and begins at the mast, so its middle lies at 0.7 * h: a crane of
    // 45 m has 63 m of it.
    jib.seen(Vec3(0, 2.8, 0.7 * h), Vec3(1.2, 1.2, 1.4 * h), yellow, P::METAL);
    jib.seen({0, 2.8f, -7}, {1.4f, 1, 14}, yellow, P::METAL);
    jib.seen({0, 2, -12}, {2.4f, 2, 3}, Map::CONCRETE, P::CONCRETE);
    jib.seen({0, 5.5f, 0}, {0.6f, 5, 0.6f}, yellow, P::METAL);
    // The rope hangs 0.7 * h down from the jib's 2.8 m. On the crane of 45 m its end is 16.3 m
    // over the ground.
    jib.seen(Vec3(0, 2.8 - 0.35 * h, 0.84 * h), Vec3(0.04, 0.7 * h, 0.04), {0.15f, 0.15f, 0.15f});
    s.footprint(-2.5, -2.5, 2.5, 2.5);
    // Leaves after the footprint, so a crane that isn't climbed still has one but gets no ladder
    // and no chests.
    if (!it.climbed) return;
    s.ladder({0, 0, -1.05f}, h + 0.3, kTurn / 2);
    top.chest({-1.2f, 0.35f, -1}, 0, true);
    top.chest({1.2f, 0.35f, -1.2f}, kTurn / 2, true);
}

void _maquina(const Site& s) {
    const Color yellow = OBRA_AMARELO;
    s.box({0, 1, 0}, {2.4f, 0.8f, 6}, yellow.darkened(0.15f), P::PAINT);
    s.box({0, 2.1f, 2}, {2.3f, 1.5f, 1.8f}, yellow, P::PAINT);
    s.seen({0, 2.4f, 2.92f}, {2, 0.8f, 0.05f}, {0.2f, 0.3f, 0.35f}, P::PLAIN);
    s.box({0, 2, -1}, {2.5f, 1.4f, 3.6f}, yellow, P::METAL);
    for (float x : {-1.15f, 1.15f})
        for (float z : {-1.8f, 1.9f})
            s.seen_cylinder({x, 0.55f, z}, 0.55, 0.4, {0.08f, 0.08f, 0.08f}, P::by_color, 10,
                            {0, 0, float(kTurn / 4)});
    s.footprint(-1.5, -3.2, 1.5, 3.2);
}

}  // namespace

// Both arguments go unused: the tables above hold world coordinates, and on() makes a site at
// each.
void Places::canteiro_obras(Vec3, double) {
    const Site world(*this, Vec3(0));
    for (const Shell& it : {OBRA_PREDIO, OBRA_COMPRIDO, OBRA_LAJE}) shell(world.on(it.x, it.z, it.yaw), it);
    // Must use the place and yaw of the same shell, or the scaffold would stand apart from its
    // building.
    _andaime(world.on(OBRA_PREDIO.x, OBRA_PREDIO.z, OBRA_PREDIO.yaw), OBRA_PREDIO.size);
    for (const Crane& it : OBRA_GRUAS) _grua(world.on(it.x, it.z), it);
    for (const Machine& it : OBRA_MAQUINAS) _maquina(world.on(it.x, it.z, it.yaw));
    for (Vec2 p : {Vec2(182, -185), Vec2(230, -188), Vec2(262, -160), Vec2(170, -150)}) {
        const Site pile = world.on(p.x, p.y);
        // The turn comes from the position and not from the rng, so the piles differ without a
        // draw here.
        pile.prop("pallet", Vec3(0), 0.1 * p.x, 1.3);
        pile.prop("ind_sacos", {2.5f, 0, 1.5f}, 0.1 * p.y);
        pile.loot({-2, 0.14f, 1.8f}, "suporte");
        pile.loot({1.5f, 0.14f, -2.2f}, "arma");
    }
    world.prop("ind_tubos", 250, -140, 0.6);
    world.prop("ind_cacamba", 130, -190, 0.6);
    Site office = world.on(275, -165, 0.3);
    // Set before the chests are placed, and on this site alone; world keeps its own setting.
    office.indoors = true;
    office.prop("conteiner_c", Vec3(0));
    office.chest({0, 0.1f, 3.8f});  // before its doors
    office.chest({4, 0.1f, 0}, kTurn / 4);
    struct Loot {
        double x, z;
        std::string_view kind;
    };
    for (const Loot& it : {Loot{140, -175, "suporte"}, Loot{200, -160, "suporte"}, Loot{300, -185, "arma"},
                           Loot{330, -240, "arma"}, Loot{260, -230, "suporte"}})
        world.on(it.x, it.z).loot({0, 0.14f, 0}, it.kind);
    for (const auto& [a, z] : {std::pair(Vec3(120, 0, -140), Vec3(175, 0, -100)),
                               std::pair(Vec3(240, 0, -145), Vec3(300, 0, -170))})
        _fence_chain(a, z);
    world.on(230, -150).sign("CANTEIRO DE OBRAS", {0, 3, 0}, 1.2);
}

}  // namespace game
