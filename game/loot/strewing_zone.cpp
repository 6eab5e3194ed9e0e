// The special zone with its two golden chests and better guns, and two more golden chests elsewhere.
#include "game/loot/loot_tables.h"
#include "game/loot/strewing.h"
#include "game/shared/luck.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

void Strewing::_spawn_premium() {
    constexpr float kLargePlace = 18, kInland = 10;  // [m]
    std::vector<MapPlace> places = map_.all_places();
    std::erase_if(places, [](const MapPlace& it) { return it.r < kLargePlace; });
    if (places.empty()) return;
    Game::current().fx_rng.shuffle(places);
    const float r = luck(ZONE_R_MIN, ZONE_R_MAX) * map_.half / 360;
    Vec3 center = places[0].pos;
    std::vector<ChestPlace> best;
    for (size_t i = 0; i < std::min<size_t>(places.size(), 12) && best.size() < 2; ++i) {
        const float angle = luck(0, 2 * kPi);
        const Vec3 off = luck(0, 0.4f * r) * Vec3(std::cos(angle), 0, std::sin(angle));
        const Vec3 point = map_.land_point(places[i].pos + off, kInland);
        std::vector<ChestPlace> spots = hiding_spots(point, r);
        if (spots.size() > best.size()) best = std::move(spots), center = point;
    }
    loot_zone = {center, r};
    for (const ChestPlace& it : best) _place_chest(it.pos, it.yaw, true);
    for (size_t i = best.size(); i < 2; ++i) _place_premium(center, r);

    const FreeFloor::Houses houses = floor_._buildings_in(center, r);
    for (int i = 0; i < ZONE_EXTRA_GUNS; ++i)
        if (const auto spot = floor_._loot_group_spot(center, r, houses))
            to_.put_item(LootTables::random_weapon(1), *spot);

    int loose = 0;
    for (const MapPlace& it : places) {
        if (loose == 2) break;
        if (flat_distance(it.pos, center) <= r + it.r) continue;
        _place_premium(it.pos, it.r);
        ++loose;
    }
}

// Two in houses, far from each other if that can be.
std::vector<ChestPlace> Strewing::hiding_spots(Vec3 center, float r) const {
    std::vector<ChestSpot> spots = chest_spots(true);
    std::erase_if(spots, [&](const ChestSpot& it) { return flat_distance(it.pos, center) > 0.92f * r; });
    Game::current().fx_rng.shuffle(spots);
    std::vector<ChestPlace> found;
    for (const float apart : {0.45f * r, 12.0f})
        for (const ChestSpot& it : spots) {
            if (!found.empty() && glm::distance(it.pos, found[0].pos) < apart) continue;
            const std::optional<Vec3> floor = floor_._chest_fits(it.pos, it.yaw);
            if (!floor || (!found.empty() && *floor == found[0].pos)) continue;
            found.push_back({*floor, it.yaw});
            if (found.size() == 2) return found;
        }
    return found;
}

void Strewing::_place_premium(Vec3 center, float r) {
    std::vector<ChestSpot> spots = chest_spots(false);
    std::erase_if(spots, [&](const ChestSpot& it) { return flat_distance(it.pos, center) > r; });
    Game::current().fx_rng.shuffle(spots);
    for (const ChestSpot& it : spots)
        if (const auto floor = floor_._chest_fits(it.pos, it.yaw)) return _place_chest(*floor, it.yaw, true);
    if (const auto wall = floor_._wall_spot(center, 0.8f * r))
        return _place_chest(wall->pos, wall->yaw, true);
    if (const auto spot = floor_._loot_spot(center, 0.7f * r))
        _place_chest(FreeFloor::_settle(*spot), luck(0, 2 * kPi), true);
}

}  // namespace game
