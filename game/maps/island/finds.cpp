// What somebody finds who lands where builders leave little or nothing. It draws from a generator of its own.
#include "engine/base/exact.h"
#include "game/maps/island/outback.h"

namespace game {
namespace {

struct Finds {
    std::string_view place;
    double reach;  // [m] from its middle
    int chests, things;
};
constexpr Finds FINDS[] = {{"Ruinas", 16, 2, 6},       {"Deposito", 18, 4, 9},          {"Posto", 16, 1, 4},
                           {"Castelo", 13, 0, 7},      {"Cidade Destruida", 66, 0, 30}, {"Fabrica", 18, 1, 4},
                           {"Vila Central", 18, 0, 4}, {"Fazenda", 17, 1, 4},           {"Estadio", 30, 0, 3},
                           {"Cemiterio", 22, 0, 4},    {"Base Oeste", 11, 0, 3},        {"Praia", 24, 0, 3}};
constexpr std::string_view kKinds[] = {"arma", "cura", "suporte"};

}  // namespace

void leave_finds(LandBuild& v, const Island& island) {
    constexpr double kChestRoom = 0.9, kThingRoom = 0.45, kLevel = 0.25;  // [m]
    Rng g(60126);
    const std::vector<MapPlace> places = island.all_places();
    auto free_spot = [&](const MapPlace& place, double reach, double room) -> std::optional<Vec3> {
        for (int i = 0; i < 60; ++i) {
            const double angle = g.real() * kTurn;
            const double away = reach * std::sqrt(g.real());
            Vec3 p = place.pos + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
            p.y = float(v.b.terrain_height(p));
            const bool level = std::abs(v.b.terrain_height(p + Vec3(room, 0, 0)) - p.y) < kLevel &&
                               std::abs(v.b.terrain_height(p + Vec3(0, 0, room)) - p.y) < kLevel;
            if (level && !v.room.is_taken(p, room) && !v.room.at_a_door(p, 1.5)) return p;
        }
        return {};
    };
    for (const Finds& it : FINDS) {
        const auto place = std::ranges::find(places, it.place, &MapPlace::name);
        if (place == places.end()) continue;
        for (int i = 0; i < it.chests; ++i)
            if (const auto p = free_spot(*place, it.reach, kChestRoom))
                v.b.spots->chest_spots.push_back(
                    {.pos = *p + Vec3(0, 0.1f, 0), .yaw = float(g.real() * kTurn)});
        for (int i = 0; i < it.things; ++i)
            if (const auto p = free_spot(*place, it.reach, kThingRoom))
                v.b.spots->ground_loot_spots.push_back(
                    {.pos = *p + Vec3(0, 0.14f, 0), .kind = kKinds[i % 3]});
    }
}

}  // namespace game
