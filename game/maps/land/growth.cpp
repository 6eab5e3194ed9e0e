// What grows on a map, what burnt down, and what lies about.
#include <algorithm>
#include <set>

#include "engine/base/exact.h"
#include "game/maps/land/land_build.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

struct Patch {
    Vec3 center;
    double radius;
};
// Laid out for a map of size 1. Users multiply the centers by size_mult but the radii only by its
// root: at size 4 the first one lies at (-400, 128) with a radius of 44 m.
constexpr Patch FORESTS[] = {{{-100, 0, 32}, 22},  {{100, 0, 32}, 22}, {{-30, 0, 72}, 11},
                             {{30, 0, 72}, 11},    {{0, 0, -108}, 14}, {{-100, 0, -100}, 14},
                             {{100, 0, -100}, 14}, {{-88, 0, 96}, 14}, {{88, 0, 96}, 14}};
constexpr Patch MEADOWS[] = {{{-25, 0, 30}, 9}, {{25, 0, 30}, 9},   {{-70, 0, -82}, 11}, {{70, 0, -82}, 11},
                             {{0, 0, -40}, 8},  {{-78, 0, 10}, 10}, {{78, 0, 10}, 10}};

Vec3 round(Vec3 center, double angle, double away) {
    return center + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
}
// The root spreads the points evenly over the disc; without it they would crowd at the center. The
// angle is drawn before the distance.
Vec3 within(Rng& rng, Vec3 center, double radius) {
    const double angle = rng.real() * kTurn;
    const double away = std::sqrt(rng.real()) * radius;
    return round(center, angle, away);
}
// Two statements, since C++ leaves open which argument of a call is evaluated first, and x has to
// be drawn before z on every machine.
Vec3 in_square(Rng& rng, double half) {
    const double x = rng.real(-half, half);
    const double z = rng.real(-half, half);
    return Vec3(x, 0, z);
}

}  // namespace

// Fills m.burn_zones, which burn_at() reads, so it has to run before whatever asks for burnt
// ground. Each try draws a radius and a point whether it succeeds or not. After 600 tries the map
// keeps what it has, which may be fewer than wanted.
void LandBuild::_pick_burn_zones() {
    const size_t wanted = m.size_mult < 1.5 ? 2 : 8;
    for (int i = 0; i < 600 && m.burn_zones.size() < wanted; ++i) {
        const double radius = b.rng.real(10, 22) * std::sqrt(m.size_mult);
        const Vec3 p = in_square(b.rng, m.half - 30);
        const bool free = room._clear_of_features(p, radius + 4) &&
                          m.river.river_dist(p) >= m.river.river_bank + radius &&
                          std::ranges::all_of(m.burn_zones, [&](const BurnZone& other) {
                              // Leaves at least 25 m between the rims of two zones.
                              return flat_distance(p, other.center) >= radius + other.radius + 25;
                          });
        if (free) m.burn_zones.push_back({p, radius});
    }
}

// Draws a number only on burnt ground, so moving a burn zone shifts the random numbers of all that
// is built later from b.rng.
std::string_view LandBuild::_tree_kind(Vec3 p) {
    if (m.burn_at(p) <= 0.4) return {};
    return b.rng.real() < 0.4 ? "queimado" : "queimada";
}

// Only the London isle is tested; elsewhere the answer is true at once. There, eight points on a
// circle of 2.5 m round the trunk must all lie outside the footprints. Takes no random numbers.
bool LandBuild::crown_ok(Vec3 p) const {
    constexpr double kCrown = 2.5;  // [m] beyond what is kept clear of trunks
    const LondonIsle isle = m.london();
    if (flat_distance(p, isle.center) > isle.radius) return true;
    for (int i = 0; i < 8; ++i)
        if (b.in_footprint(round(p, i * kTurn / 8, kCrown))) return false;
    return true;
}

void LandBuild::forests() {
    if (m.drawn_coast) return _photo_forests();
    auto ok = [&](Vec3 p) { return room._forest_ok(p); };
    const ForestOptions sparse{
        .spacing = 6.5, .area_per_tree = 42, .kind = [&](Vec3 p) { return _tree_kind(p); }};
    const double spread = std::sqrt(m.size_mult);
    // The fixed patches come first, and small maps stop after them. Larger ones add up to 14
    // patches at random points.
    for (const Patch& it : FORESTS) forest(b, it.center * float(m.size_mult), it.radius * spread, ok, sparse);
    for (const Patch& it : MEADOWS) tall_grass(b, it.center * float(m.size_mult), it.radius * spread, ok);
    if (m.size_mult < 1.5) return;
    for (int i = 0; i < 14; ++i) {
        const Vec3 p = in_square(b.rng, m.half - 30);
        // A point that fails is not drawn again, so a crowded map simply gets fewer patches.
        if (!room._forest_ok(p) || !room._clear_of_features(p, 14)) continue;
        // Of the 14 tries, numbers 0, 3, 6, 9 and 12 are for meadows, the others for forests.
        if (i % 3 == 0)
            tall_grass(b, p, b.rng.real(9, 14), ok);
        else
            forest(b, p, b.rng.real(10, 18), ok, sparse);
    }
}

// Where the island's picture has forests. Each cell draws, at sea too, so that a changed coast shifts nothing.
void LandBuild::_photo_forests() {
    constexpr double PHOTO_TREE_STEP = 7.5;  // [m]
    for (double x = -m.half; x < m.half; x += PHOTO_TREE_STEP)
        for (double z = -m.half; z < m.half; z += PHOTO_TREE_STEP) {
            const double px = x + b.rng.real(0, PHOTO_TREE_STEP);
            const double pz = z + b.rng.real(0, PHOTO_TREE_STEP);
            // Position and roll are drawn before any test, so that a cell which stays empty takes
            // its three numbers too.
            const double roll = b.rng.real();
            const Vec3 p(px, 0, pz);
            if (m.forest_at(p) <= 0.5 || m.coast_dist(p) >= -4 || !room._forest_ok(p)) continue;
            // 82 % of the cells that pass become trees, 15 % bushes, and 3 % wood on the ground,
            // half of it "tronco_caido" and half "toco".
            if (roll < 0.82) {
                if (!crown_ok(p)) continue;
                // Drawn in a line of its own because _tree_kind() may draw as well, and the order
                // of two draws within one call would be open.
                const double size = b.rng.real(0.95, 1.5);
                tree(b, p, size, _tree_kind(p));
            } else if (roll < 0.97) {
                bush(b, p, b.rng.real(0.9, 1.6));
            } else {
                const double yaw = b.rng.real() * kTurn;
                const double size = b.rng.real(0.9, 1.3);
                fallen_log(b, roll < 0.985 ? "tronco_caido" : "toco", p, yaw, size);
            }
        }
}

void LandBuild::_burn_details() {
    for (const BurnZone& zone : m.burn_zones) {
        // A zone with a radius of 10 m gets 12 tries for trunks and 3 for fallen wood. Tries that
        // fail are not repeated, so zones by roads or buildings end up barer.
        for (int i = 0; i < trunc_i(1.2 * zone.radius); ++i) {
            const Vec3 p = within(b.rng, zone.center, 0.85 * zone.radius);
            if (!room._forest_ok(p) || m.burn_at(p) <= 0.5) continue;
            const double size = b.rng.real(0.85, 1.3);
            tree(b, p, size, b.rng.real() < 0.4 ? "queimado" : "queimada");
        }
        for (int i = 0; i < trunc_i(zone.radius / 3); ++i) {
            const Vec3 p = within(b.rng, zone.center, 0.8 * zone.radius);
            if (!room._forest_ok(p)) continue;
            const std::string_view log = b.rng.real() < 0.5 ? "tronco_caido" : "toco";
            const double yaw = b.rng.real() * kTurn;
            const double size = b.rng.real(0.9, 1.3);
            fallen_log(b, log, p, yaw, size);
        }
    }
}

void LandBuild::_scatter() {
    // Grows with the area: 230 things at size 1, 920 at size 2. The limit on tries ends the loop
    // on a map with too little free ground.
    const int wanted = trunc_i(230 * m.size_mult * m.size_mult);
    constexpr double kCell = 7;     // [m]: a tree in each at most
    constexpr double kDoorway = 6;  // [m] from a door no bale lies
    std::set<std::pair<int, int>> taken;
    for (int placed = 0, tries = 0; placed < wanted && tries < 25 * wanted; ++tries) {
        const Vec3 p = in_square(b.rng, m.half - 5);
        // On a map with a drawn coast the forests of the picture are left out, since
        // _photo_forests() fills them.
        if (!room._forest_ok(p) || b.spots->in_tall_grass(p) || (m.drawn_coast && m.forest_at(p) > 0.3))
            continue;
        const double roll = b.rng.real();
        if (roll < 0.6) {
            // The crown is tested first, so that a spot without room does not use up its cell.
            // Rounding down keeps the cells on both sides of zero apart: x = -3 falls in cell -1,
            // x = 3 in cell 0.
            if (!crown_ok(p) || !taken.insert({floor_i(p.x / kCell), floor_i(p.z / kCell)}).second) continue;
            const double size = b.rng.real(0.9, 1.5);
            tree(b, p, size, _tree_kind(p));
        } else if (roll < 0.8) {
            if (m.burn_at(p) > 0.3) continue;
            bush(b, p, b.rng.real(0.8, 1.4));
        } else if (roll < 0.88) {
            const double yaw = b.rng.real() * kTurn;
            // A bale that would lie at a door is left out but still counts as placed.
            if (!room.at_a_door(p, kDoorway)) prop(b, "fardo_feno", on_ground(p, -0.1), yaw);
        } else {
            rock(b, on_ground(p, -0.25), b.rng.real(0.8, 1.6));
        }
        ++placed;
    }
}

// Ferns, in the shade of the forests and by the water.
void LandBuild::_samambaias() {
    // A generator of its own, so that the ferns can change without shifting what b.rng gives to
    // later steps.
    Rng own(5150);
    auto plant = [&](Vec3 p) {
        const Vec3 foot = on_ground(p, -0.03);
        // Here `foot` already has its ground height: ferns stand at least 0.35 m above the water.
        if (!room._clear_of_features(p, 0) || m.roads.road_dist(p) < 2.5 || b.in_footprint(p) ||
            foot.y < River::WATER_Y + 0.35)
            return;
        const double size = own.real(0.8, 1.4);
        const double yaw = own.real() * kTurn;
        b._batch("arbusto_samambaia", {from_yaw(float(yaw)) * Mat3(float(size)), foot});
    };
    const std::vector<Vec3>& river = m.river.river();
    // Every second point, on one side chosen at random. The first and last points are skipped
    // because the direction needs both neighbours; a map without a river skips the loop. With a
    // bank of 10 m the ferns stand 9 to 18 m from the middle.
    for (size_t i = 1; i + 1 < river.size(); i += 2) {
        const Vec3 right = glm::cross(normalise(river[i + 1] - river[i - 1]), kUp);
        const double side = own.real() < 0.5 ? -1 : 1;
        plant(river[i] + right * float(side * (m.river.river_bank + own.real(-1, 8))));
    }
    for (const Patch& it : FORESTS) {
        const double radius = it.radius * std::sqrt(m.size_mult);
        for (int i = 0; i < trunc_i(0.5 * radius); ++i)
            if (const Vec3 p = within(own, it.center * float(m.size_mult), radius); room._forest_ok(p))
                plant(p);
    }
}

void LandBuild::_tea_trees() {
    constexpr double kOffBridge = 16;  // [m]
    // Its own generator again, so nothing built from b.rng depends on these trees.
    Rng own(71956);
    const LondonIsle isle = m.london();
    const std::vector<Vec3>& river = m.river.river();
    for (size_t i = 1; i + 1 < river.size(); i += 2) {
        const Vec3 way = normalise(river[i + 1] - river[i - 1]), right = glm::cross(way, kUp);
        for (double side : {-1.0, 1.0}) {
            // Each side of the river gets a tree at about three in ten of the points, before the
            // tests below thin them out.
            if (own.real() > 0.3) continue;
            const double away = m.river.river_bank + own.real(1.5, 6);
            const double along = own.real(-3, 3);
            const Vec3 p = river[i] + right * float(side * away) + way * float(along);
            const double kInside = m.half - 4;
            if (std::abs(p.x) > kInside || std::abs(p.z) > kInside || !room._clear_of_features(p, 2) ||
                flat_distance(p, isle.landing) < kOffBridge || flat_distance(p, isle.head) < kOffBridge ||
                b.terrain_height(p) < River::WATER_Y + 0.4 || b.spots->in_tall_grass(p) ||
                m.roads.road_dist(p) < 3)
                continue;
            tree(b, p, own.real(0.85, 1.15), "cha");
        }
    }
    for (Vec3 house : m.houses)
        for (int left = own.whole(0, 2); left > 0; --left) {
            const double angle = own.real() * kTurn;
            // The ring from 11.5 to 15 m is measured from the middle of the house.
            const Vec3 p = round(house, angle, own.real(11.5, 15));
            if (std::abs(p.x) > m.half - 4 || std::abs(p.z) > m.half - 4 || !room._clear_of_features(p, 2) ||
                m.river.river_dist(p) < m.river.river_bank || m.roads.road_dist(p) < 3)
                continue;
            tree(b, p, own.real(0.8, 1.1), "cha");
        }
}

void LandBuild::grass() {
    // Only the Room is copied. The second function below holds the Land by reference, so the Land
    // must live until the grass has grown.
    const auto kept = std::make_shared<Room>(room);  // the build is over before the grass grows
    grass_field(
        b, m.half, [kept](Vec3 p) { return kept->_grass_ok(p); }, m.size_mult < 1.5 ? 1 : 0.8,
        [&land = m](Vec3 middle) { return land.coast_dist(middle) < 16; });
}

}  // namespace game
