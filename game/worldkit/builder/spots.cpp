/*
 * Chooses where chests and ground loot go in a building and on its roof. Each chooser gathers
 * candidate points in the building's own x and z, drops the unfit ones, sorts the rest by score
 * and takes them greedily, writing world positions to the shared spots. Nothing is drawn at random
 * here. `_chest_spots` has to run before `_ground_loot_spots`, which reads `chests` to keep loot
 * away from them, and both need zones, blocks and furniture in place.
 */
#include "game/worldkit/builder/spots.h"

#include "engine/base/exact.h"
#include "game/worldkit/builder/rooms.h"

namespace game {
namespace {

using Map = MapBuilder;

// In the building's own coordinates, where the front is at positive z. The highest score is tried
// first, so a distance to be kept small goes in negated.
struct Point {
    double x = 0, z = 0, score = 0;
    bool at_front = false;  // of its room: what stands there faces the back
};
double distance(double ax, double az, double bx, double bz) { return exact::hypot(ax - bx, az - bz); }
template <class A, class B>
double distance(const A& a, const B& b) {
    return distance(a.x, a.z, b.x, b.z);
}
// Equal scores keep their order, so that every machine chooses the same.
void best_first(std::vector<Point>& points) {
    std::ranges::stable_sort(points, [](const Point& a, const Point& b) { return a.score > b.score; });
}

float facing_in(const BuildingContext& c, const Point& p) {
    return static_cast<float>(p.at_front ? c.yaw + kPi : c.yaw);
}

Point front_door(const BuildingContext& c) { return {_door_u(c.width), c.inner_z()}; }

bool on_stairs(const BuildingContext& c, const Point& p, double margin) {
    return c.stairs.exists && c.stairs.rect.grown(margin).contains(p.x, p.z);
}

// On furniture, a wall, a doorway or no floor at all, or behind things that nobody gets past.
bool _spot_blocked(const BuildingContext& c, const FloorRect& rect, int storey) {
    // A storey beyond the end of `walks` has no walking test, and the overlaps below decide alone.
    const bool planned = static_cast<size_t>(storey) < c.walks.size();
    if (planned && !c.walks[static_cast<size_t>(storey)].comes_near(rect.x(), rect.z())) return true;
    return std::ranges::any_of(
               c.blocks,
               [&](const RoomBlock& it) { return it.storey == storey && it.rect.overlaps(rect); }) ||
           std::ranges::any_of(
               c.gaps, [&](const Furniture& it) { return it.storey == storey && it.rect.overlaps(rect); }) ||
           std::ranges::any_of(c.furniture, [&](const Furniture& it) {
               // Furniture keeps 0.35 m free around it, while blocks and gaps count at their own
               // size.
               return it.storey == storey && it.rect.grown(0.35).overlaps(rect);
           });
}

bool buried(const BuildingContext& c, const Point& p, int storey) {  // a house set into a slope
    const double floor = c.base.y + storey * c.storey_height;
    return c.b.terrain_height(c.world(p.x, 0, p.z)) > floor + 0.05;
}

// `zones` serves all storeys alike, so a storey without a block of its own counts as undivided and
// is searched as one room from wall to wall.
std::vector<FloorRect> rooms_of(const BuildingContext& c, int storey) {
    bool laid_out = std::ranges::any_of(c.blocks, [&](const RoomBlock& it) { return it.storey == storey; });
    if (laid_out) return c.zones;
    return {{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()}};
}

// --- loot --------------------------------------------------------------------------------------------------

struct LootSearch {
    const BuildingContext& c;
    int storey;
    // Starts with the storey's chests and grows with each item laid, so that one list keeps loot
    // 1.5 m from both.
    std::vector<Point> taken;

    // Tries 25 lattice points, nearest first to the wished point or, without one, to the room's
    // middle. In a room 4 m wide, 3.1 m are left inside the margins, and the outermost points are
    // 0.45 + 0.15 * 3.1 = 0.915 m from its edges. Gives nothing if the margins eat up the room or
    // no point is free.
    std::optional<Point> _free_floor_point(const FloorRect& room, const Point* preferred) const {
        FloorRect inside = room.grown(-0.45);
        if (inside.empty()) return {};
        Point aim = preferred ? *preferred : Point{inside.x(), inside.z()};
        std::vector<Point> points;
        constexpr double lattice[] = {0.5, 0.3, 0.7, 0.15, 0.85};
        for (double fx : lattice)
            for (double fz : lattice) {
                Point p{lerp(inside.x0, inside.x1, fx), lerp(inside.z0, inside.z1, fz)};
                p.score = -distance(p, aim);
                points.push_back(p);
            }
        best_first(points);
        for (const Point& p : points) {
            if (on_stairs(c, p, 1) || (storey == 0 && distance(p, front_door(c)) < 1.2)) continue;
            if (std::ranges::any_of(taken, [&](const Point& t) { return distance(t, p) < 1.5; })) continue;
            if (!_spot_blocked(c, FloorRect::around(p.x, p.z, 0.7, 0.7), storey) && !buried(c, p, storey))
                return p;
        }
        return {};
    }

    // Lays nothing when the room has no free point, so a storey may get less than is asked for
    // here. A point found joins `taken` at once, which sends the next item in the same room
    // elsewhere.
    void add(std::string_view kind, const FloorRect& room, const Point* preferred = nullptr) {
        std::optional<Point> p = _free_floor_point(room, preferred);
        if (!p) return;
        taken.push_back(*p);
        double y = storey * c.storey_height + (storey == 0 ? 0.14 : 0.1);
        c.b.spots->ground_loot_spots.push_back({c.world(p->x, y, p->z), kind, true});
    }
};

// Needs at least one zone. A single room gets all three kinds; of four rooms the first gets `arma`
// and `cura`, the second and third a `suporte` each, and the fourth nothing.
void loot_below(LootSearch& search) {
    const std::vector<FloorRect>& rooms = search.c.zones;
    search.add("arma", rooms[0]);
    search.add("cura", rooms[0]);
    if (rooms.size() == 1) search.add("suporte", rooms[0]);
    for (size_t i = 1; i < std::min<size_t>(rooms.size(), 3); ++i) search.add("suporte", rooms[i]);
}

void loot_above(LootSearch& search) {
    const BuildingContext& c = search.c;
    const std::vector<Point> chests = search.taken;
    auto without_chest = std::ranges::find_if(c.zones, [&](const FloorRect& room) {
        return std::ranges::none_of(chests,
                                    [&](const Point& p) { return room.grown(0.8).contains(p.x, p.z); });
    });
    search.add("suporte", without_chest == c.zones.end() ? c.zones.back() : *without_chest);

    const FloorRect* bath = nullptr;
    for (const RoomBlock& it : c.blocks)
        if (it.storey == search.storey && !it.bathroom.empty()) bath = &it.bathroom;
    if (!bath) return search.add("cura", c.zones[0]);
    // The point in front lies on the line from the bathroom's middle to the building's, half a
    // diagonal and 1.3 m along. A bathroom of 2 by 1.5 m centred at (4, 3) is 5 m out with a half
    // diagonal of 1.25 m, so the share is 1 - 2.55 / 5 = 0.49 and the point (1.96, 1.47). If no
    // zone holds it, no `cura` is laid.
    double away = exact::hypot(bath->x(), bath->z()), half = exact::hypot(bath->width(), bath->depth()) / 2;
    double share = away > 0 ? 1 - (half + 1.3) / away : 0;  // of the way out, toward the building's middle
    Point front{bath->x() * share, bath->z() * share};
    for (const FloorRect& room : c.zones)
        if (room.grown(0.3).contains(front.x, front.z)) return search.add("cura", room, &front);
}

}  // namespace

// Damaged buildings get none, nor do roofs without a way up; a ladder does not count on a pitched
// roof. The corner farthest from the way up wins, and a building longer than 13 m may get a second
// one.
void roof_chest_spots(BuildingContext& c) {
    bool ladder = c.ladder_u && !c.pitched;
    if (c.damage > 0 || !(c.stairs.to_roof || ladder)) return;
    Point access = c.stairs.exists ? Point{c.stairs.rect.x(), c.stairs.rect.z()}
                                   : Point{c.width / 2, -c.depth / 2 + 1.6};
    std::vector<Point> corners, taken;
    for (double x : {-1.0, 1.0})
        for (double z : {-1.0, 1.0}) {
            Point p{x * (c.inner_x() - 0.75), z * (c.inner_z() - 0.55), 0, z > 0};
            if (on_stairs(c, p, 1)) continue;
            p.score = distance(p, access);
            corners.push_back(p);
        }
    best_first(corners);
    for (const Point& p : corners) {
        if (taken.size() >= (c.long_side() > 13 ? 2u : 1u)) break;
        if (!taken.empty() && distance(p, taken[0]) < CHEST_GAP) continue;
        taken.push_back(p);
        ChestSpot& spot = c.b.spots->chest_spots.emplace_back();
        spot.pos = c.world(p.x, c.height + 0.1, p.z);
        spot.yaw = facing_in(c, p);
        spot.on_roof = spot.rare = true;
        spot.roof = {round_i(c.base.x), round_i(c.base.y), round_i(c.base.z)};
        // Storeys count from 0, so `c.storeys` stands for the roof above the last one.
        c.roof_chests.push_back({c.storeys, p.x, p.z});
    }
}

void _chest_spots(BuildingContext& c, int storeys) {
    const FloorRect inside{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()};
    const Point stairs =
        c.stairs.exists ? Point{c.stairs.rect.x(), c.stairs.rect.z()} : Point{0, c.inner_z()};
    for (int f = 0; f < storeys; ++f) {
        std::vector<Point> corners, taken;
        for (const FloorRect& room : rooms_of(c, f))
            for (double x : {-1.0, 1.0})
                for (double z : {-1.0, 1.0}) {
                    // Keeps the chest's middle 0.62 m off the room's sides and 0.42 m off its
                    // front and back: a room 4 m wide around x = 2 has its corners at x = 0.62 and
                    // 3.38.
                    Point p{room.x() + x * (room.width() / 2 - 0.62),
                            room.z() + z * (room.depth() / 2 - 0.42), 0, z > 0};
                    if (!inside.contains(p.x, p.z) || on_stairs(c, p, 1.2)) continue;
                    if (f == 0 && distance(p, front_door(c)) < 2.8) continue;
                    if (_spot_blocked(c, FloorRect::around(p.x, p.z, 1.1, 0.72), f) || buried(c, p, f))
                        continue;
                    // On the ground floor the corner farthest back wins, upstairs the one farthest
                    // from the stairs.
                    p.score = f == 0 ? -p.z : distance(p, stairs);
                    corners.push_back(p);
                }
        best_first(corners);
        for (const Point& p : corners) {
            if (taken.size() >= (f == 0 || c.long_side() > 13 ? 2u : 1u)) break;
            if (std::ranges::any_of(taken, [&](const Point& t) { return distance(t, p) < CHEST_GAP; }))
                continue;
            taken.push_back(p);
            c.b.spots->chest_spots.push_back(
                {c.world(p.x, f * c.storey_height + 0.1, p.z), facing_in(c, p), true});
            c.chests.push_back({f, p.x, p.z});
        }
    }
}

void _ground_loot_spots(BuildingContext& c, int storeys) {
    // These are half sizes: less than 2.4 m inside in either direction means no loot.
    if (c.inner_x() < 1.2 || c.inner_z() < 1.2) return;
    for (int f = 0; f < storeys; ++f) {
        LootSearch search{c, f, {}};
        for (const FloorSpot& chest : c.chests)
            if (chest.storey == f) search.taken.push_back({chest.x, chest.z});
        f == 0 ? loot_below(search) : loot_above(search);
    }
}

}  // namespace game
