// Shelters beside the roads, with a chest and something on the ground. They draw from a generator of their own.
#include "game/maps/island/outback.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

// p must lie on the ground, as the level test compares with p.y. line is the road that the shelter
// belongs to; its edge is about 5 m away, so the 9 m are asked of the other roads. The 3.5 m hold
// for its own as well, which a bend can bring closer.
bool _shelter_ok(const LandBuild& v, Vec3 p, int line) {
    constexpr double kApart = 70, kLevel = 1.8;  // [m]
    if (!v.room._clear_of_features(p, 8) || v.m.near_sea(p, 10) || v.m.roads.road_dist(p, line) < 9 ||
        v.m.roads.road_dist(p) < 3.5 ||
        std::ranges::any_of(v.m.shelters, [&](Vec3 it) { return glm::distance(it, p) < kApart; }) ||
        std::ranges::any_of(v.bridge_spans, [&](const BridgeSpan& it) {
            // Half the bridge and 14 m more: one of 20 m keeps shelters 24 m from its centre.
            return flat_distance(p, it.center) < it.length / 2 + 14;
        }))
        return false;
    // Nine points over a square of 9 m, its corners and middle included.
    for (float x : {-4.5f, 0.0f, 4.5f})
        for (float z : {-4.5f, 0.0f, 4.5f}) {
            const Vec3 rim = p + Vec3(x, 0, z);
            if (v.b.in_footprint(rim) || std::abs(v.b.terrain_height(rim) - p.y) > kLevel) return false;
        }
    return true;
}

// Up to the door of a hut on a slope. It ends before the road.
void door_ramp(Map& b, Vec3 p, float yaw) {
    // 2.3 m to the front wall and at most 2.6 m of ramp make 4.9 m, just within the 5 m between a
    // shelter's middle and the road's edge.
    constexpr double kFront = 2.3, kStep = 0.15, kLongest = 2.6, kSunk = 0.1;  // [m]
    auto below = [&](double away) {
        return p.y - b.terrain_height(p + from_yaw(yaw) * Vec3(0, 0, kFront + away));
    };
    if (below(0.5) < kStep) return;
    // Twice the drop found 1.5 m out: 0.6 m gives a ramp of 1.2 m. Past a drop of 1.3 m the length
    // stays at 2.6 m and the ramp gets steeper. The rise is measured again at the foot, and a
    // little more sinks it into the ground.
    const double length = std::clamp(2 * below(1.5), 0.8, kLongest), rise = below(length) + kSunk;
    b.ramp(p + from_yaw(yaw) * Vec3(0, -rise, kFront + length), 2, rise, length, Map::WOOD.darkened(0.15f),
           yaw);
}

// Kinds draw different amounts from g: none for hut and ruin, one for wreck, three for rocks, then
// one more for the loot. A draw added or removed changes the shelters that follow. p is a copy, so
// raising the hut leaves the caller's point on the ground.
void _shelter(Map& b, Vec3 p, float yaw, int kind, Rng& g) {
    enum { hut, ruin, wreck, rocks };
    auto on_floor = [&](Vec3 local) { return p + from_yaw(yaw) * local; };
    auto at = [&](double x, double z, double lift = 0) {
        const Vec3 q = on_floor(Vec3(x, 0, z));
        return Vec3(q.x, b.terrain_height(q) + lift, q.z);
    };
    Vec3 chest{0}, loot[2];
    if (kind == hut) {
        // 25 points from wall to wall; the floor takes the height of the highest.
        for (double x = -2.5; x <= 2.5; x += 1.25)  // its floor lies over the ground
            for (double z = -2.3; z <= 2.3; z += 1.15) p.y = std::max(p.y, float(at(x, z).y));
        // Comes after the loop, since the ramp measures its drop from the raised floor.
        door_ramp(b, p, yaw);
        building(b, p, {5, 3, 4.6f}, Map::WOOD, yaw, P::WOOD,
                 {.pitched = true, .doors = 1, .sem_moveis = true});
        chest = on_floor({1.2f, 0.1f, -1.5f});
        loot[0] = on_floor({-1, 0.14f, 0.6f}), loot[1] = on_floor({1, 0.14f, 0.9f});
    } else if (kind == ruin) {
        auto wall = [&](Vec3 from, Vec3 to, double height) {
            b.wall_line(from, to, height, 0.5, Map::STONE.darkened(0.15f), P::STONE, true);
        };
        // Three walls; the side toward the road, local +z, stays open.
        wall(at(-3.5, -3), at(3.5, -3), 2.2);
        wall(at(-3.5, -3), at(-3.5, 1.5), 1.6);
        wall(at(3.5, -3), at(3.5, 0.2), 1.1);
        chest = at(0, -2.2, 0.1), loot[0] = at(-2, 0, 0.14), loot[1] = at(1.8, -0.5, 0.14);
    } else if (kind == wreck) {
        const double turn = g.real(-0.3, 0.3);
        prop(b, "broken_car", at(0, 1), yaw + kTurn / 4 + turn);
        sandbags(b, at(-3.6, -1), yaw + kTurn / 4, 2.4);
        chest = at(0.5, -2.2, 0.1), loot[0] = at(-2.4, -2.6, 0.14), loot[1] = at(2.8, -1.4, 0.14);
    } else {
        rock(b, at(-2.8, -1.5, -0.3), g.real(1.3, 1.8));
        rock(b, at(2.6, -2.2, -0.3), g.real(1.1, 1.6));
        prop(b, "caixote", at(0.6, 0.8), g.real() * kTurn);
        chest = at(0, -1.6, 0.1), loot[0] = at(-1.6, 0.6, 0.14), loot[1] = at(1.8, 0.4, 0.14);
    }
    b.spots->chest_spots.push_back({.pos = chest, .yaw = yaw, .inside = kind == hut, .abrigo = true});
    // The first find is fixed; this draw decides the second.
    const std::string_view second = g.real() < 0.5 ? "arma" : "suporte";
    for (int i : {0, 1})
        b.spots->ground_loot_spots.push_back(
            {.pos = loot[i], .kind = i ? second : "cura", .inside = kind == hut, .abrigo = true});
}

}  // namespace

void _road_shelters(LandBuild& v) {
    constexpr int kKinds = 4;
    constexpr Vec3 kReach{5, 0, 4};  // [m]
    Rng g(90120);
    // Parts built below may draw from the builder's generator. Its state is put back at the end,
    // so that shelters do not change the random numbers of later steps.
    const uint64_t state = v.b.rng.state();
    const std::vector<RoadLine>& lines = v.m.roads.road_lines();
    for (int number = 0; number < std::ssize(lines); ++number) {
        const RoadLine& line = lines[size_t(number)];
        double s = g.real(40, 90);
        while (s < line.len - 20) {
            const GameMap::OnLine on = Roads::line_sample(line, s);
            const Vec3 middle = on.point, way = on.direction;
            Vec3 side = glm::cross(way, kUp) * (g.real() < 0.5 ? 1.0f : -1.0f);
            auto beside = [&] {
                const Vec3 p = middle + side * (line.w / 2 + 5);
                return Vec3(p.x, v.b.terrain_height(p), p.z);
            };
            // If the drawn side fails, the other is tried. If that fails too, the search goes on
            // 15 m further along, with a new draw for the side.
            if (!_shelter_ok(v, beside(), number)) side = -side;
            const Vec3 p = beside();
            if (!_shelter_ok(v, p, number)) {
                s += 15;
                continue;
            }
            s += g.real(90, 120);
            const int kind = int(g.u32() % kKinds);
            _shelter(v.b, p, yaw_front(-side), kind, g);
            // Stored at once, because the next test asks for 70 m to the shelters of this road and
            // of those before it.
            v.m.shelters.push_back(p);
            // No tree grows in a shelter.
            v.b._mark_footprint(p, from_yaw(yaw_front(-side)), kReach * -1.0f, kReach);
        }
    }
    v.b.rng.set_state(state);
}

}  // namespace game
