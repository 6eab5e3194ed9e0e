#include "tools/simulate/loot_map.h"

#include <algorithm>
#include <cstdio>
#include <fstream>

#include "game/loot/chest.h"
#include "game/loot/strewing.h"
#include "game/match/game_mode.h"
#include "game/shared/world_items.h"

namespace game {
namespace {

constexpr int kSide = 1400;  // pixels

Color color_of(const std::string& type) {
    if (type == "weapon") return {1, 0.25f, 0.2f};
    if (type == "ammo") return {0.7f, 0.7f, 0.7f};
    if (type == "bandage" || type == "armor" || type == "medkit") return {0.3f, 1, 0.4f};
    return {0.4f, 0.7f, 1};
}
Color color_of(const Chest& chest) {
    if (chest.premium) return {1, 0.85f, 0.2f};
    return chest.kind == "padrao" ? Color{1, 0.55f, 0.1f} : Color{0.9f, 0.4f, 1};
}

// Does a way lead to it from some way off, on at least two sides?
bool can_be_reached(const MatchNavigation& ways, const Chest& chest) {
    constexpr float kFrom = 30;  // [m]
    const GameMap& map = GameMap::current();
    const Vec3 there = chest.world_position();
    int sides = 0;
    for (int i = 0; i < 8 && sides < 2; ++i) {
        Vec3 from = there + kFrom * from_yaw_forward(float(i) * kPi / 4);
        from.y = map.terrain_height(from);
        sides += map.coast_dist(from) < 0 && ways.mesh()->reaches(from, ways.nav_closest(there));
    }
    return sides == 2;
}

}  // namespace

bool write_loot_map(const GameMode& match, const std::string& path) {
    const GameMap& map = *match.map;
    const float half = map.minimap_half(), k = kSide / (2 * half);
    Image picture(kSide, kSide);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            const Vec3 p{(float(x) + 0.5f) / k - half, 0, (float(y) + 0.5f) / k - half};
            picture.set(x, y, map.coast_dist(p) > 0 ? Color{0.08f, 0.14f, 0.2f} : Color{0.16f, 0.2f, 0.13f});
        }
    auto dot = [&](Vec3 p, Color color, int size) {
        const int x = int((p.x + half) * k), y = int((p.z + half) * k);
        for (int i = -size; i <= size; ++i)
            for (int j = -size; j <= size; ++j)
                if (x + i >= 0 && y + j >= 0 && x + i < kSide && y + j < kSide)
                    picture.set(x + i, y + j, color);
    };
    const std::vector<WorldItem*> things = Things::current().all<WorldItem>();
    const std::vector<Chest*>& chests = Chest::closed();
    for (const WorldItem* it : things) dot(it->world_position(), color_of(it->item.type), 1);
    int lost = 0;
    for (const Chest* it : chests) {
        dot(it->world_position(), color_of(*it), 3);
        if (!match.navigation.mesh() || can_be_reached(match.navigation, *it)) continue;
        const Vec3 p = it->world_position();
        if (++lost <= 60)
            std::printf("    no way to the chest at %.0f %.1f %.0f\n", double(p.x), double(p.y), double(p.z));
    }
    std::printf("%zu chests, %d of them out of reach on foot, and %zu things\n", chests.size(), lost,
                things.size());

    for (const LootTier& tier : Strewing::LOOT_TIERS)
        for (const MapPlace& place : map.all_places()) {
            if (std::ranges::find(tier.places, place.name) == tier.places.end()) continue;
            const float r = std::max(1.6f * place.r, tier.radius);
            auto inside = [&](const Placed* it) {
                return flat_distance(it->world_position(), place.pos) <= r;
            };
            std::printf("    %-20s %3d chests of %d to %d, %3d things (spots of %d to %d)\n",
                        place.name.c_str(), int(std::ranges::count_if(chests, inside)), tier.chests_min,
                        tier.chests_max, int(std::ranges::count_if(things, inside)), tier.ground_min,
                        tier.ground_max);
        }
    const std::vector<std::byte> file = write_png(picture);
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    return bool(out.flush());
}

}  // namespace game
