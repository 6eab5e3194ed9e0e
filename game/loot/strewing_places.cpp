// Without spots: round the houses of each place, on upper floors, along the roads and on roofs.
#include "game/loot/loot_tables.h"
#include "game/loot/strewing.h"
#include "game/shared/luck.h"
#include "game/shared/navigation.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {
namespace {

Rng& rng() { return Game::current().fx_rng; }
Vec3 direction(float angle) { return {std::cos(angle), 0, std::sin(angle)}; }
Vec3 walkable(Vec3 point) { return Navigation::current().nav_closest(point); }

}  // namespace

std::vector<ChestSpot> Strewing::chest_spots(bool inside_only) const {
    std::vector<ChestSpot> found;
    for (const ChestSpot& it : built_.spots->chest_spots)
        if (!it.on_roof && (it.inside || !inside_only)) found.push_back(it);
    return found;
}

Sequence Strewing::by_places() {
    for (const MapPlace& place : map_.all_places()) {
        const bool base = place.name.starts_with("Base");
        const float k = place.r * place.r / (22 * 22);
        const FreeFloor::Houses houses = floor_._buildings_in(place.pos, place.r);
        int budget = int(float(rng().whole(7, 10) + 3 * base) * k);
        if (!houses.empty()) budget = std::min(budget, 6 * int(houses.size()) + 12);
        things_round(place, budget, houses);
        const int chests = int(float(rng().whole(2, 3) + base) * std::sqrt(k));
        chests_in(place, int(float(chests) * CHEST_MULT + luck(0, 1)));
        upper_floors(place);
        co_await engine::frames();
    }
}

void Strewing::things_round(const MapPlace& place, int budget, const FreeFloor::Houses& houses) {
    while (budget > 0) {
        const std::optional<Vec3> middle = floor_._loot_group_spot(place.pos, place.r, houses);
        const int size = std::min(rng().whole(2, 3), budget);
        budget -= size;
        if (!middle) continue;
        for (int i = 0; i < size; ++i) {
            const float angle = 2 * kPi * (float(i) + luck(0, 0.5f)) / float(size);
            const Vec3 spot = walkable(*middle + 0.9f * direction(angle));
            put(LootTables::random_item(), floor_._dry_or(spot, *middle));
        }
    }
}

void Strewing::chests_in(const MapPlace& place, int count) {
    std::vector<ChestSpot> lists[2];  // inside, outside
    for (const ChestSpot& it : chest_spots(false))
        if (flat_distance(it.pos, place.pos) <= place.r) lists[!it.inside].push_back(it);
    for (auto& list : lists) rng().shuffle(list);
    for (; count > 0; --count) {
        float yaw = luck(0, 2 * kPi);
        const int first = luck(0, 1) < 0.85f ? 0 : 1;
        std::optional<Vec3> floor;
        for (const int which : {first, 1 - first})
            for (auto& list = lists[which]; !floor && !list.empty(); list.pop_back())
                yaw = list.back().yaw, floor = floor_._chest_fits(list.back().pos, yaw);
        if (!floor)
            if (const auto wall = floor_._wall_spot(place.pos, 0.8f * place.r))
                floor = wall->pos, yaw = wall->yaw;
        if (!floor)
            if (const auto spot = floor_._loot_spot(place.pos, 0.72f * place.r))
                floor = FreeFloor::_settle(*spot);
        if (floor) _place_chest(*floor, yaw);
    }
}

void Strewing::upper_floors(const MapPlace& place) {
    constexpr float kAboveGround = 1.5f, kSame = 0.5f;  // [m]
    for (const RoomSpot& room : built_.room_spots) {
        if (flat_distance(room.floor, place.pos) > place.r ||
            std::ranges::any_of(floors_done_, [&](Vec3 it) { return glm::distance(it, room.floor) < kSame; }))
            continue;
        floors_done_.push_back(room.floor);
        if (room.floor.y - map_.terrain_height(room.floor) < kAboveGround) continue;
        for (int count = rng().whole(1, 2); count > 0; --count) {
            const float x = luck(-0.3f, 0.3f) * room.width;
            const Vec3 local(x, 0.5f, luck(-0.3f, 0.3f) * room.depth);
            put(LootTables::random_item(), FreeFloor::_settle(room.floor + room.basis * local));
        }
        if (luck(0, 1) >= 0.45f * CHEST_MULT) continue;
        for (const ChestSpot& it : chest_spots(true)) {
            if (std::abs(it.pos.y - room.floor.y) > 1 ||
                flat_distance(it.pos, room.floor) > std::max(room.width, room.depth))
                continue;
            const std::optional<Vec3> floor = floor_._chest_fits(it.pos, it.yaw);
            if (!floor) continue;
            _place_chest(*floor, it.yaw);
            break;
        }
    }
}

void Strewing::along_roads() {
    constexpr float kBeside = 1.6f, kFarOff = 4;  // [m]
    const std::vector<RoadLine>& lines = map_.road_lines();
    if (lines.empty()) return;
    for (int tries = 12 + bots_ / 3; tries > 0; --tries) {
        const RoadLine& line = lines[rng().u32() % lines.size()];
        const GameMap::OnLine on = map_.line_sample(line, luck(0, 1) * (line.len > 0 ? line.len : 100));
        const float side = luck(0, 1) < 0.5f ? -1.0f : 1.0f;
        const Vec3 off = side * (line.w / 2 + kBeside) * normalise(Vec3(on.direction.z, 0, -on.direction.x));
        const Vec3 spot = walkable(on.point + off);
        if (!floor_._is_dry(spot) || flat_distance(spot, on.point + off) > kFarOff) continue;
        put(LootTables::random_item(), spot);
        put(LootTables::random_item(), floor_._dry_or(walkable(spot + 1.1f * on.direction), spot));
    }
}

void Strewing::on_roofs() {
    constexpr float kFallen = 0.4f;  // [m]
    std::vector<std::vector<ChestSpot>> roofs;
    for (const ChestSpot& it : built_.spots->chest_spots) {
        if (!it.on_roof) continue;
        auto same = std::ranges::find_if(roofs, [&](const auto& roof) { return roof[0].roof == it.roof; });
        if (same == roofs.end()) same = roofs.emplace(same);
        same->push_back(it);
    }
    for (auto& corners : roofs) {
        if (luck(0, 1) > ROOF_CHEST_CHANCE) continue;
        rng().shuffle(corners);
        for (const ChestSpot& it : corners) {
            const std::optional<Vec3> floor = floor_._chest_fits(it.pos, it.yaw);
            if (!floor || floor->y < it.pos.y - kFallen) continue;
            _place_chest(*floor, it.yaw);
            break;
        }
    }
}

}  // namespace game
