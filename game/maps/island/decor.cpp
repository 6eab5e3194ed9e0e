// Towers, tanks, tables and washing that make the country look lived in. They draw from a generator of their own.
#include "engine/base/exact.h"
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

struct Decor {
    std::string_view model;
    double radius;  // [m] that it needs
    int count;
    bool solid;
    std::vector<std::string_view> places;
};
const std::vector<Decor> DECOR = {
    {"torre_agua", 10, 1, true, {"Fazenda Grande", "Vila Antiga", "Vinhedo"}},
    {"torre_neve", 4, 1, true, {"Deposito", "Cidade Destruida"}},
    {"tanque_ferrugem", 6, 2, true, {"Fabrica"}},
    {"tanque_ferrugem", 6, 1, true, {"Deposito", "Pedreira", "Base Leste"}},
    {"torre_antenas", 3.5, 1, true, {"Base Sul", "Base Oeste", "Base Leste", "Fabrica", "Posto", "Mosteiro"}},
    {"poste_gotico", 1, 6, false, {"Cemiterio", "Mosteiro", "Vila Antiga"}},
    {"mesa_madeira", 1.6, 3, true, {"Fazenda", "Fazenda Grande", "Vinhedo", "Zoologico", "Vila Central"}},
};

void water_tank(Map& b, Vec3 q, Rng& g) {
    for (float x : {-0.55f, 0.55f})
        for (float z : {-0.55f, 0.55f})
            b.box(q + Vec3(x, 1, z), {0.12f, 2, 0.12f}, Map::WOOD, Vec3(0), P::WOOD);
    b.visual_box(q + Vec3(0, 2.02f, 0), {1.5f, 0.08f, 1.5f}, Map::WOOD, Vec3(0), P::WOOD);
    prop(b, "caixa_azul", q + Vec3(0, 2.06f, 0), g.real() * kTurn, 1, false);
    b.box(q + Vec3(0, 2.5f, 0), {1.3f, 1, 1.3f}, Map::WOOD, Vec3(0), P::WOOD, false);
}

// Equipment for exercise in a few large rooms on the ground.
void gyms(Map& b, const Island& island) {
    int left = 7;
    for (const RoomSpot& room : std::vector(b.room_spots)) {
        const Vec3 c = room.floor;
        const double ground = b.terrain_height(c);
        if (left == 0) return;
        if (room.width < 6 || room.depth < 6 || c.y - ground > 1.5 ||
            island.island_dist(c) < island.island_r || trunc_i(std::abs(3 * double(c.x) + c.z)) % 9 != 0)
            continue;
        prop(b, "academia", Vec3(c.x, ground + 0.02, c.z), yaw_front(room.basis * Vec3(0, 0, 1)), 1, false);
        --left;
    }
}

void london_furniture(LandBuild& v, const Island& island, Rng& g) {
    auto spot = [&](double k) -> std::optional<Vec3> {
        for (int i = 0; i < 40; ++i) {
            const double angle = g.real() * kTurn;
            const double away = g.real(60, island.island_r - 18);
            const Vec3 p = island.island_c + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
            bool free = island.island_dist(p) <= island.island_r - 16 && !v.b.in_footprint(p) &&
                        island.roads.road_dist(p) >= k && island.coast_dist(p) <= -island.beach_width(p) - 4;
            for (int n = 0; n < 8 && free; ++n) {
                const double turn = n * kTurn / 8;
                free = !v.b.in_footprint(p + Vec3(exact::cos(turn) * k, 0, exact::sin(turn) * k));
            }
            if (free && !v.room.in_a_tree(p, k)) return Vec3(p.x, v.b.terrain_height(p), p.z);
        }
        return {};
    };
    if (const auto p = spot(9)) prop(v.b, "fonte_gotica", *p, g.real() * kTurn);
    for (int i = 0; i < 8; ++i)
        if (const auto p = spot(2)) prop(v.b, i < 5 ? "mesa_madeira" : "cabine_tel", *p, g.real() * kTurn);
}

}  // namespace

void _decor_pacote2(LandBuild& v, const Island& island) {
    Rng g(3119);
    const std::vector<MapPlace> all = island.all_places();
    auto put = [&](std::string_view model, std::string_view name, double radius, int count, bool solid) {
        const auto place = std::ranges::find(all, name, &MapPlace::name);
        if (place == all.end()) return;
        for (int i = 0; i < count; ++i)
            if (const auto p = v.room._livre(place->pos, 0.45 * place->r, place->r + 16, radius, g)) {
                prop(v.b, model, *p, g.real() * kTurn, 1, solid);
                const Vec3 taken(0.7 * radius, 0, 0.7 * radius);
                v.b._mark_footprint(*p, Mat3(1), -taken, taken);  // the next one stands beside it
            }
    };
    for (const Decor& it : DECOR)
        for (std::string_view place : it.places) put(it.model, place, it.radius, it.count, it.solid);
    constexpr std::string_view kTarps[] = {"coberto_a", "coberto_b", "coberto_c", "coberto_d", "coberto_e"};
    for (std::string_view place : {"Mosteiro", "Vila Antiga", "Cemiterio", "Deposito"})
        for (int i = 0; i < 3; ++i) {
            const std::string_view tarp = kTarps[g.u32() % 5];
            put(tarp, place, 1.3, 1, true);
        }
    for (Vec3 house : island.houses) {
        if (g.real() < 0.6)
            if (const auto p = v.room._livre(house, 8.5, 13, 1.5, g)) water_tank(v.b, *p, g);
        if (g.real() < 0.5)
            if (const auto p = v.room._livre(house, 8.5, 14, 3.6, g)) {
                const std::string_view line = g.real() < 0.5 ? "varal_a" : "varal_b";
                prop(v.b, line, *p, g.real() * kTurn, 1, false);
            }
    }
    gyms(v.b, island);
    london_furniture(v, island, g);
}

}  // namespace game
