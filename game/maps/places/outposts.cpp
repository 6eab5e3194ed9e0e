// Small places by the roads, and the military post round the stadium.
#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// Builds a roadside stop and a military post whose tents and vehicles stand at fixed world
// positions round the stadium. Places::ponto works in one frame turned towards the middle of the
// map. Places::posto_militar uses a world frame for tents and vehicles and a second one, at the
// given point and turned to the stadium, for the control post and its barriers. Choices that vary
// come from coordinates, not from random draws.
constexpr Color OLIVE{0.28f, 0.35f, 0.24f};
// The tents have the same centres as the first seven squares of OUTLYING, which asks for level
// ground there; move both together.
constexpr Vec2 POSTO_TENDAS[] = {{-9, -123}, {52, -118}, {-61, -94}, {-90, -52},
                                 {-109, 5},  {129, -33}, {129, 29}},
               kArmoured[] = {{82, 96}, {120, 77}};
constexpr std::string_view kKinds[] = {"arma", "suporte", "cura"};

// An army tent; its door is at +z.
void _tenda(Site s) {
    constexpr double W = 6, L = 9, H = 1.9, T = 0.08, kRidge = 3.4, kDoor = 2.4;  // [m]
    // Rise is 1.5 over a half width of 3, so pitch is about 0.46 and slope 3.35, plus 0.25 for the
    // overhang.
    const double rise = kRidge - H, slope = exact::hypot(W / 2, rise) + 0.25,
                 pitch = exact::atan2(rise, W / 2);
    s.indoors = true;
    s.plane({0, 0.02f, 0}, Vec2(W - 0.2, L - 0.2), Map::WOOD.darkened(0.2f), 0.04, P::WOOD);
    for (double side : {-1.0, 1.0}) {
        s.box(Vec3(side * W / 2, H / 2, 0), Vec3(T, H, L), OLIVE, P::PAINT);
        // Centred at 2.1 and 1.8 wide, each front panel runs from 1.2 to 3 and leaves the 2.4
        // doorway open.
        s.box(Vec3(side * (W + kDoor) / 4, H / 2, L / 2), Vec3((W - kDoor) / 2, H, T), OLIVE, P::PAINT);
        // Two stacked boards fill the gable in steps: 4.5 wide from 1.9 to 2.7, then 1.92 wide up
        // to 3.3.
        s.seen(Vec3(0, 2.3, side * L / 2), Vec3(0.75 * W, 0.8, T), OLIVE, P::PAINT);
        s.seen(Vec3(0, 3, side * L / 2), Vec3(0.32 * W, 0.6, T), OLIVE, P::PAINT);
        s.box(Vec3(side * W / 4, 2.7, 0), Vec3(slope, T, L + 0.4), OLIVE.darkened(0.08f), P::PAINT,
              Vec3(0, 0, -side * pitch));
    }
    s.box(Vec3(0, H / 2, -L / 2), Vec3(W, H, T), OLIVE, P::PAINT);
    s.footprint(-4.5, -6, 4.5, 7);
    for (float z : {-2.0f, 0.5f}) s.prop("caixa_militar", {-2.3f, 0.04f, z}, kTurn / 4);
    s.chest({1.4f, 0.14f, -3.7f});
    // The kind follows from the position, so a tent keeps it from run to run. A centre of (129,
    // 29) gives 932, and 932 % 3 = 2 picks "cura". Without abs a negative sum could give a
    // negative index.
    s.loot({0.8f, 0.14f, 1.8f}, kKinds[std::abs(trunc_i(7.0 * s.center.x + s.center.z)) % 3]);
    s.loot({-0.6f, 0.14f, 3}, "suporte");
}

void control_post(const Site& s) {
    constexpr std::string_view kPost = "militar_controle";
    s.prop(kPost, Vec3(0));
    std::vector<ChestSpot>& chests = s.b.spots->chest_spots;
    // The list is shared with other places, so only the chests added from here on are marked rare.
    // If the model is too small for spots, none are added and the loop does nothing.
    const size_t before = chests.size();
    s.places._model_spots(s.center, s.yaw, kPost, 2, kKinds);
    for (size_t i = before; i < chests.size(); ++i) chests[i].rare = true;
}

}  // namespace

void Places::ponto(Vec3 c, double) {
    const Site s(*this, flat(c), yaw_front(-flat(c)));
    s.on(0, 0).plane(Vec3(0), {24, 20}, Map::DIRT, 0.03, P::DIRT);
    s.on(-4.5, -2).house(Vec3(0), {8, 3.4f, 7}, Map::WALL_COLORS[std::abs(trunc_i(c.x)) % 6], 0, P::PLASTER,
                         {.pitched = true, .doors = 1});
    s.on(6, -3)
        .house(Vec3(0), {5, 3, 4.6f}, Map::WOOD, 0, P::WOOD,
               {.pitched = true, .doors = 1, .sem_moveis = true})
        .stock(1, {"suporte"});
    s.prop("car_carcaca", 5.5, 5, 1.2);
    s.prop("caixote", -1, 5.5, -1);
    s.prop("caixote", -2.2, 6.2, -2.2);
    s.on(0, 9.5).sign(_name_of(c), {0, 2.6f, 0}, 0.9);
}

void Places::posto_militar(Vec3 c, double) {
    constexpr double kInland = -6, kDry = -2, kRoadside = 2.5;  // [m] from the sea; that barriers make way
    const auto field = std::ranges::find(m.extra_pois, "estadio", &MapPlace::kind);
    const Vec3 stadium = field == m.extra_pois.end() ? Vec3(0) : flat(field->pos);
    const Site world(*this, Vec3(0));
    _begin_group();
    for (Vec2 p : POSTO_TENDAS) _tenda(world.on(p.x, p.y, yaw_front(stadium - Vec3(p.x, 0, p.y))));
    for (Vec2 p : kArmoured) {
        // Swapping the coordinates and negating one gives a direction at right angles to out, so
        // the vehicle stands side-on to the stadium.
        const Vec3 out = Vec3(p.x, 0, p.y) - stadium;
        const Site car = world.on(p.x, p.y, yaw_front(Vec3(out.z, 0, -out.x)));
        car.prop("blindado", Vec3(0));
        car.footprint(-3, -5, 3, 5);
    }
    const Site s(*this, flat(c), yaw_front(stadium - flat(c)));
    if (m.coast_dist(c) < kInland) control_post(s.on(0, 0));
    struct Thing {
        std::string_view name;
        double x, z, turn;
    };
    constexpr Thing things[] = {{"barrier_single", -7, 9, kTurn / 4},
                                {"barrier_single", -2.5, 10, kTurn / 4},
                                {"barrier_single", 2.5, 10, kTurn / 4},
                                {"barrier_single", 7, 9, kTurn / 4},
                                {"ind_sacos", -9, 4, -0.9},
                                {"ind_sacos", 9, 4, 0.9},
                                {"ind_sacos", -9, -2, -0.9},
                                {"caixa_militar", -6, -7, -6},
                                {"caixa_militar", -4.8, -7.4, -4.8},
                                {"caixa_militar", 6, -6, 6}};
    for (const Thing& it : things) {
        // Moves back in steps of 0.5, at most 2.5 in all: from z = 9 it can end at 6.5. The last
        // position is checked again below, and the thing is left out if it is still on the road or
        // too near the sea.
        double z = it.z;  // before the road that passes here
        while (z > it.z - kRoadside && m.roads.road_dist(s.at(it.x, 0, z)) < 1) z -= 0.5;
        const Vec3 at = s.at(it.x, 0, z);
        if (m.coast_dist(at) < kDry && m.roads.road_dist(at) >= 1) s.prop(it.name, it.x, z, it.turn);
    }
    // Closes the group opened before the tents; a return added in between would leave it open.
    _end_group();
    s.on(0, 12).sign("POSTO MILITAR", {0, 2.4f, 0});
}

}  // namespace game
