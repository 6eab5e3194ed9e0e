/*
 * Draws the map from above with a dot for each loose thing and chest, and checks on the navigation
 * mesh whether each can be got at. Ways gathers road points and the tops of climbs once and is
 * then asked about every chest and thing. What is hard or impossible to reach is printed, followed
 * by the counts for each place beside the range its tier allows. Everything is read as it stands
 * at the call, so the loot must be lying there by then; the return value speaks only of the
 * picture's file.
 */
#include "tools/simulate/loot_map.h"

#include <fmt/core.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <map>

#include "game/loot/chest.h"
#include "game/loot/reach.h"
#include "game/loot/strewing.h"
#include "game/match/game_mode.h"
#include "game/shared/world_items.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {
namespace {

constexpr int kSide = 1400;  // pixels

Color color_of(const std::string& type) {
    if (type == "weapon") return {1, 0.25f, 0.2f};
    if (type == "ammo") return {0.7f, 0.7f, 0.7f};
    if (type == "bandage" || type == "armor" || type == "medkit") return {0.3f, 1, 0.4f};
    return {0.4f, 0.7f, 1};
}
// Premium is tested first, so it decides the colour whatever the kind.
Color color_of(const Chest& chest) {
    if (chest.premium) return {1, 0.85f, 0.2f};
    return chest.kind == "padrao" ? Color{1, 0.55f, 0.1f} : Color{0.9f, 0.4f, 1};
}

// How one gets to a chest from the nearest road. Bots walk; people climb and swim too.
class Ways {
public:
    // Keeps references to the map and the mesh, so it must not outlive the match, which needs a
    // mesh by now.
    explicit Ways(const GameMode& match) : map_(*match.map), mesh_(*match.navigation.mesh()) {
        // A road of 35 m gives points at 0, 10, 20 and 30 m; its very end is left out.
        for (const RoadLine& road : map_.road_lines())
            for (float s = 0; s < road.len; s += kEvery) roads_.push_back(map_.line_sample(road, s).point);
        for (const MapLadder& it : map_.b->ladders) tops_.push_back(it.foot + Vec3(0, it.height, 0));
        for (const MapRope& it : map_.b->ropes) tops_.push_back(it.roof);
        for (const MapZipline& it : map_.b->ziplines) tops_.push_back(it.a), tops_.push_back(it.b);
    }
    // Tries the plainest way first and returns an empty text if none is found. The texts are
    // literals, so the views stay valid as keys of the map in write_loot_map().
    std::string_view to(Vec3 chest) const {
        constexpr float kClimb = 40, kFromTop = 2.5f;  // [m]
        const auto nearest =
            std::ranges::min_element(roads_, {}, [&](Vec3 p) { return glm::distance(p, chest); });
        // Only the nearest point is tried, and without roads there is none.
        if (nearest != roads_.end() && mesh_.reaches(*nearest, chest)) return "on foot";
        for (int i = 0; i < 8; ++i) {  // from beside it, where a road is far
            Vec3 from = chest + kBeside * from_yaw_forward(float(i) * kPi / 4);
            // The probe is put on the ground, as the chest's own height may be that of a roof.
            from.y = map_.terrain_height(from);
            const auto ground = mesh_.closest(from);
            // The mesh point must lie within 3 m of the probe. Otherwise it could be on the very
            // roof the chest stands on, which reaches the chest but proves no way up.
            if (ground && flat_distance(*ground, from) < 3 && mesh_.reaches(*ground, chest)) return "on foot";
        }
        for (const Vec3 top : tops_) {
            if (glm::distance(top, chest) > kClimb) continue;
            const auto step = mesh_.closest(top);
            const bool leads = step && glm::distance(*step, top) < kFromTop && mesh_.reaches(*step, chest);
            // Either the mesh leads on from the top, or the chest is so close to the top that no
            // mesh is needed.
            if (leads || glm::distance(top, chest) < kFromTop) return "by a ladder or a rope";
        }
        return "";
    }

    // Is there anywhere to stand from where a hand gets to it?
    bool can_be_taken(const Placed& thing) const {
        const Vec3 there = thing.world_position();
        for (int i = 0; i <= 16; ++i) {
            // Tries the spot itself, then eight directions at 1 m and the same eight at 1.8 m, as
            // i runs on past a full circle.
            const float away = i == 0 ? 0.0f : i <= 8 ? 1.0f : 1.8f;
            const auto feet = mesh_.closest(there + away * from_yaw_forward(float(i) * kPi / 4));
            // Measured from the mesh point and not from the probe, for the mesh may have moved it
            // out of reach.
            if (feet && glm::distance(*feet, there) < INTERACT_REACH && can_touch(*feet, thing)) return true;
        }
        return false;
    }

private:
    static constexpr float kEvery = 10, kBeside = 45;  // [m]
    const GameMap& map_;
    const NavMesh& mesh_;
    std::vector<Vec3> roads_, tops_;
};

}  // namespace

bool write_loot_map(const GameMode& match, const std::string& path) {
    const GameMap& map = *match.map;
    // k is pixels per metre: a half width of 350 m gives 1400 / 700 = 2.
    const float half = map.minimap_half(), k = kSide / (2 * half);
    Image picture(kSide, kSide);
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            // The centre of the pixel in metres, with the origin in the middle of the picture: at
            // k = 2 the first column lies at -349.75. dot() goes the opposite way.
            const Vec3 p{(float(x) + 0.5f) / k - half, 0, (float(y) + 0.5f) / k - half};
            picture.set(x, y, map.coast_dist(p) > 0 ? Color{0.08f, 0.14f, 0.2f} : Color{0.16f, 0.2f, 0.13f});
        }
    auto dot = [&](Vec3 p, Color color, int size) {
        const int x = int((p.x + half) * k), y = int((p.z + half) * k);
        // Paints a square of 2 * size + 1 pixels, 3 for things and 7 for chests, and clips it at
        // the edge.
        for (int i = -size; i <= size; ++i)
            for (int j = -size; j <= size; ++j)
                if (x + i >= 0 && y + j >= 0 && x + i < kSide && y + j < kSide)
                    picture.set(x + i, y + j, color);
    };
    const std::vector<WorldItem*> things = Things::current().all<WorldItem>();
    const std::vector<Chest*>& chests = Chest::closed();
    // Things come before the chests, whose larger dots must stay visible on top.
    for (const WorldItem* it : things) dot(it->world_position(), color_of(it->item.type), 1);
    std::map<std::string_view, int> reached;
    const Ways ways(match);
    for (const Chest* it : chests) {
        const Vec3 p = it->world_position();
        dot(p, color_of(*it), 3);
        const std::string_view how = ways.to(p);
        ++reached[how];
        if (how != "on foot")
            fmt::print("    {} to the chest at {:.0f} {:.1f} {:.0f}\n", how.empty() ? "no way" : how, p.x,
                       p.y, p.z);
    }
    fmt::print("{} chests and {} things\n", chests.size(), things.size());
    for (const WorldItem* it : things)
        if (const Vec3 p = it->world_position(); !ways.can_be_taken(*it))
            fmt::print("    no hand gets to the {} at {:.0f} {:.1f} {:.0f}\n", it->item.type, p.x, p.y, p.z);
    for (const auto& [how, count] : reached)
        fmt::print("    {} chests reached {}\n", count, how.empty() ? "by no way that is known" : how);

    for (const LootTier& tier : Strewing::LOOT_TIERS)
        for (const MapPlace& place : map.all_places()) {
            if (std::ranges::find(tier.places, place.name) == tier.places.end()) continue;
            // A place with r = 30 and a tier radius of 40 is counted within 48 m, one with r = 20
            // within 40 m. Circles may overlap, so the rows need not add up to the totals.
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
    // Flushing brings out errors that the buffer would hide; a file that could not be opened also
    // ends up false here.
    return bool(out.flush());
}

}  // namespace game
