/*
 * Bakes a navigation mesh from the geometry under root and asks it for ways to the map's chests.
 * First random pairs of chests show how far ways fare and what they cost; then each chest is tried
 * by itself from points around it, and the misses are tallied under the nearest place. The doorway
 * links have to be added before the first question, or the mesh would not know them. Results go to
 * the log alone.
 */
#include "tools/gallery/reach_trial.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "game/match/match_navigation.h"

namespace gallery {

using namespace game;

namespace {

// Between chests, wherever they are: how many of the ways arrive, by how far apart the ends are.
void try_far_ways(const NavMesh& ways, const std::vector<ChestSpot>& chests) {
    // Ways are sorted into bands by the flat distance of their ends: 700 m falls into band 2, told
    // as "from 600 m". The last band is open, so 1700 m lands in band 4 as well. `chests` must not
    // be empty.
    constexpr int kWays = 3000, kBands = 5;
    constexpr float kBand = 300, kNear = 2;  // [m]
    struct Band {
        int count = 0, arrived = 0;
        int64_t microseconds = 0;
    } bands[kBands];
    Rng rng(7);
    const auto any = [&] { return chests[size_t(rng.whole(0, int(chests.size()) - 1))].pos; };
    for (int i = 0; i < kWays; ++i) {
        const Vec3 from = any(), to = any();
        Band& band = bands[std::min(int(flat_distance(from, to) / kBand), kBands - 1)];
        const int64_t began = Clock::microseconds();
        const std::vector<Vec3> way = ways.path(from, to);
        band.microseconds += Clock::microseconds() - began;
        ++band.count;
        // A way that is not empty may still stop short of its goal, so its last point is what
        // decides.
        band.arrived += !way.empty() && glm::distance(way.back(), to) < kNear;
    }
    // A band without ways has a count of 0; std::max keeps the division from failing.
    for (int i = 0; i < kBands; ++i)
        say("from {} m: {} of {} ways arrive, {:.2f} ms each", float(i) * kBand, bands[i].arrived,
            bands[i].count, double(bands[i].microseconds) / 1000 / std::max(bands[i].count, 1));
}

}  // namespace

void try_reach(const Placed& root, const MapBuilder& b, const GameMap& map) {
    const NavGeometry geometry = nav_geometry(root);
    const std::vector<IVec2> fine = MatchNavigation::tiles_with_houses(b);
    const int64_t began = Clock::milliseconds();
    NavMesh ways(bake_tiles(geometry, nav::COARSE_CELL, fine), nav::COARSE_CELL);
    say("{} tiles, {} of them with houses, baked in {} ms", ways.tiles().size(), fine.size(),
        Clock::milliseconds() - began);
    std::vector<NavMesh::Link> doorways;
    for (const NavLink& link : b.nav_links) doorways.push_back({link.from, link.to});
    ways.add_links(doorways);
    try_far_ways(ways, b.spots->chest_spots);
    struct Tally {
        int chests = 0;
        std::string missed = {};
        int count = 0;
    };
    std::map<std::string, Tally> places;
    const std::vector<MapPlace> all = map.all_places();
    for (const ChestSpot& chest : b.spots->chest_spots) {
        // The distance to a place is taken to its edge: 100 m from the middle of one with r 80 is
        // 20, and beats 50 m from one with r 10, which is 40. Inside a place it is negative. On a
        // map without places the name stays empty.
        const MapPlace* nearest = nullptr;
        for (const MapPlace& place : all)
            if (!nearest || flat_distance(place.pos, chest.pos) - place.r <
                                flat_distance(nearest->pos, chest.pos) - nearest->r)
                nearest = &place;
        Tally& tally = places[nearest ? nearest->name : ""];
        ++tally.chests;
        // From open ground nearby: far ways are another matter.
        constexpr int kAround = 8;
        constexpr float kNear = 45;  // [m]
        bool reached = false;
        Vec3 end = kNowhere;  // of the way that comes nearest
        // Eight directions, 45 degrees apart, until one of them reaches the chest.
        for (int i = 0; i < kAround && !reached; ++i) {
            const Vec3 out = from_yaw_front(2 * kPi * float(i) / kAround) * kNear;
            Vec3 from = chest.pos + out;
            from.y = map.terrain_height(from);
            const auto ground = ways.closest(from);
            // A start counts only if the mesh has a point less than 3 m from it, seen from above.
            // If all eight are left out, the chest is told as missed, without a "to".
            if (!ground || flat_distance(*ground, from) >= 3) continue;
            reached = ways.reaches(*ground, chest.pos);
            // Serves the report only: among the tries made, the end that came nearest to the chest
            // shows where the ways break off.
            const std::vector<Vec3> way = ways.path(*ground, chest.pos);
            if (!way.empty() &&
                (!somewhere(end) || glm::distance(way.back(), chest.pos) < glm::distance(end, chest.pos)))
                end = way.back();
        }
        if (reached) continue;
        ++tally.count;
        // Gives for example " (120 8.5 -40 to 118.0 4.2 -39.0)": the chest, then that nearest end.
        tally.missed += fmt::format(" ({:.0f} {:.1f} {:.0f}", chest.pos.x, chest.pos.y, chest.pos.z);
        if (somewhere(end)) tally.missed += fmt::format(" to {:.1f} {:.1f} {:.1f}", end.x, end.y, end.z);
        tally.missed += ")";
    }
    for (const auto& [name, tally] : places)
        say("reach {}: {} of {} chests{}", name, tally.chests - tally.count, tally.chests,
            tally.missed.empty() ? "" : ", not" + tally.missed);
}

}  // namespace gallery
