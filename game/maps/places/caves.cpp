// Caves: passages between rocks that lean over them. One has lamps, one is dark, in one lives a bear.
#include "engine/base/exact.h"
#include "game/maps/places/port.h"
#include "game/maps/places/site.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using P = Pattern;

// [m] half of a passage; from its middle to any rock, for two to pass.
constexpr double CAVE_R = 4, kRoom = 1.4;
constexpr float kRoof = 3.1f;  // [m] over the floor: its rocks are round below and rest on those of the walls
constexpr std::string_view ROCKS[] = {"rocha_a", "rocha_b", "rocha_c"};

double _path_dist(std::span<const Vec3> path, Vec3 p) {
    double least = kInfinity;
    for (size_t i = 1; i < path.size(); ++i)
        least = std::min(least, double(distance_to_segment(flat(p), flat(path[i - 1]), flat(path[i]))));
    return least;
}

// Walls, roof and boulders all draw from the builder's one generator, so another draw or another
// order changes everything placed afterwards. path is only a view, so the vector behind it has to
// outlive the Cave. b is set from s and has to be declared after it.
struct Cave {
    Site s;
    std::span<const Vec3> path;

    MapBuilder& b = s.b;
    Vec3 size(std::string_view rock) const { return b.prop_box(rock).size(); }
    double luck(double from, double to) { return b.rng.real(from, to); }
    double turn() { return b.rng.real() * kTurn; }

    Vec3 floor(Vec3 p, double lift = 0) const { return Vec3(p.x, b.terrain_height(p) + lift, p.z); }
    bool in_the_way(std::string_view rock, Vec3 at, double yaw, double scale) const;
    void _rock_along(std::string_view rock, Vec3 at, Vec3 axis, double scale, bool over_it = false);
    void passage(double inner, bool lamps);
    void boulders(double inner, double r);
    void _bear_lair();
    bool on_quay(Vec3 p) const;  // of the port beside it
};

// Tests four points around p, 4 m off in x and z, so a rock beside the quay counts as on it. Where
// the map has no drawn coast the answer is no.
bool Cave::on_quay(Vec3 p) const {
    constexpr float kReach = 4;  // [m] of a rock
    for (float x : {-kReach, kReach})
        for (float z : {-kReach, kReach})
            if (s.places.m.drawn_coast && porto_floor(p + Vec3(x, 0, z)) > -kInfinity) return true;
    return false;
}

// Where the passage bends, the rock of one stretch would stand in another.
bool Cave::in_the_way(std::string_view rock, Vec3 at, double yaw, double scale) const {
    const Vec3 half = size(rock) * float(scale / 2);
    const Mat3 inward = glm::transpose(from_yaw(float(yaw)));
    constexpr int kSteps = 6;  // between two points
    for (size_t i = 1; i < path.size(); ++i)
        for (int k = 0; k <= kSteps; ++k) {
            const Vec3 p = glm::abs(inward * flat(lerp(path[i - 1], path[i], float(k) / kSteps) - at));
            const double x = std::max(p.x - half.x, 0.0f), z = std::max(p.z - half.z, 0.0f);
            if (x * x + z * z < kRoom * kRoom) return true;
        }
    return false;
}

// Lays the longer side of the rock along the axis, bent by up to 0.15 rad. The bend is drawn
// before the test, so a rock that is left out uses up as many draws as one that stands. Roof rocks
// pass over_it, since the test ignores height and would refuse them.
void Cave::_rock_along(std::string_view rock, Vec3 at, Vec3 axis, double scale, bool over_it) {
    const Vec3 shape = size(rock);
    const double bent = luck(-0.15, 0.15);
    const double yaw = yaw_front(axis) - (shape.x > shape.z ? kTurn / 4 : 0) + bent;
    if (over_it || !in_the_way(rock, at, yaw, scale)) game::prop(b, rock, at, yaw, scale);
}

void Cave::passage(double inner, bool lamps) {
    constexpr double kFirstLamp = 6, kLampGap = 12;  // [m]
    double walked = 0, due = kFirstLamp;
    const size_t last = path.size() - 1;
    for (size_t i = 0; i <= last; ++i) {
        // The direction runs from the point before to the point after, which halves a bend. At
        // both ends the point itself stands in for the missing neighbour.
        const Vec3 p = floor(path[i]),
                   ahead = normalise(flat(path[std::min(i + 1, last)] - path[i > 0 ? i - 1 : 0])),
                   side = glm::cross(ahead, kUp);
        if (i > 0) walked += flat_distance(path[i - 1], path[i]);
        for (int s : {-1, 1}) {
            const std::string_view rock = ROCKS[(i + (s > 0)) % 3];
            const double scale = luck(4.2, 5.2);
            const double thick = std::min(size(rock).x, size(rock).z) * scale;
            // Moves the rock out by half its thickness, less 0.3 m. With inner = 4 and a rock 3 m
            // thick its middle is at 5.2 and its face at 3.7.
            _rock_along(rock, p + side * float(s * (inner + thick / 2 - 0.3)) - Vec3(0, 0.4f, 0), ahead,
                        scale);
        }
        // The first and the last point get no roof, so the ends stay open. A roof rock lies along
        // side, across the passage, to rest on both walls.
        if (i > 0 && i < last) {
            const bool long_one = i % 2 == 0;
            _rock_along(long_one ? "rocha_c" : "rocha_a", p + Vec3(0, kRoof, 0), side, long_one ? 5.8 : 6.9,
                        true);
        }
        if (!lamps || i == last || walked < due) continue;
        // Counts on from when the lamp was due, not from where it hangs, so delays do not add up.
        // With points 5 m apart the lamps come at 10, 20 and 30 m, for dues of 6, 18 and 30.
        due += kLampGap;
        const Vec3 lamp = p + side * float(inner - 0.6) + Vec3(0, 2.4f, 0);
        b.light(lamp, {1, 0.7f, 0.4f}, 2.2, 9, 1);
        b.glowing_box(lamp - Vec3(0, 0.25f, 0), {0.18f, 0.3f, 0.18f}, {0.95f, 0.75f, 0.4f});
        const Vec3 hook = lamp + side * 0.9f + Vec3(0, 0.35f, 0);  // in the rock
        b.visual_box((lamp + hook) * 0.5f, {0.04f, 0.04f, glm::distance(lamp, hook)}, {0.12f, 0.11f, 0.1f},
                     to_euler(looking_along(hook - lamp)), P::METAL);
        b.visual_box(lamp - Vec3(0, 0.05f, 0), {0.03f, 0.14f, 0.03f}, {0.12f, 0.11f, 0.1f}, Vec3(0),
                     P::METAL);
    }
}

// Gives up after 200 tries, so a cramped place may get fewer than eighteen. placed counts only the
// rocks that stand, and so the three shapes take turns without gaps.
void Cave::boulders(double inner, double r) {
    constexpr int kMost = 18, kTries = 200;
    constexpr double kAway = 7;  // [m] from the passage
    size_t placed = 0;
    for (int i = 0; i < kTries && placed < kMost; ++i) {
        const double angle = turn();
        const double away = luck(inner + kAway, 0.9 * r);
        const Vec3 p = s.at(exact::cos(angle) * away, 0, exact::sin(angle) * away);
        // The draw keeps away only from the middle of the place, so the distance to the passage
        // itself is tested here.
        if (_path_dist(path, p) < inner + kAway || on_quay(p)) continue;
        const double yaw = turn();
        const double scale = luck(2.5, 6);
        game::prop(b, ROCKS[placed++ % 3], Vec3(p.x, b.terrain_height(p) - 0.6, p.z), yaw, scale);
    }
}

// A chamber that the passage reaches from -x.
void Cave::_bear_lair() {
    constexpr int kRing = 14;
    const Vec3 middle = floor(s.center);
    auto around = [&](double angle, double away, double y) {
        return middle + Vec3(exact::cos(angle) * away, y, exact::sin(angle) * away);
    };
    for (int i = 0; i < kRing; ++i) {
        // Halfway round is the angle of -x, where the passage comes in.
        if (i == kRing / 2) continue;
        const double angle = kTurn * i / kRing;
        const double scale = luck(4.5, 5.5);
        const Vec3 p = around(angle, 10.5, -0.5);
        // The ring may still meet the passage beside that gap, so each rock is tested against the
        // path as well.
        if (!in_the_way(ROCKS[i % 3], p, angle, scale)) game::prop(b, ROCKS[i % 3], p, angle, scale);
    }
    // Five rocks around and one over the middle close the chamber above. They skip the test, as
    // the roof of the passage does.
    for (int i = 0; i < 5; ++i)
        game::prop(b, i % 2 ? "rocha_a" : "rocha_c", around(kTurn * i / 5, 5, 3.9), kTurn * i / 5, 6.8);
    game::prop(b, "rocha_b", middle + Vec3(0, 4.6f, 0), 0, 6);
    for (int i = 0; i < 8; ++i) {  // bones
        const double angle = turn();
        const double away = luck(2, 7);
        const double length = luck(0.3, 0.7);
        b.visual_box(floor(around(angle, away, 0), 0.06), Vec3(0.08, 0.08, length), {0.85f, 0.82f, 0.72f},
                     Vec3(0, angle, 0), P::PLAIN);
    }
    s.places.found.bear_lairs.push_back(middle);
    for (Vec3 p : {Vec3(4, 0, 3), Vec3(3, 0, -4)})
        b.spots->chest_spots.push_back(
            {.pos = floor(middle + p, 0.1), .yaw = p.z > 0 ? 0 : kPi, .inside = true});
}

}  // namespace

// A path of fewer than two points builds nothing, neither sign nor chest. The chest needs that
// check too, as it goes to the last point but one; the sign hangs over the first.
void Places::caves(Vec3 c, double r, double inner, bool lamps, const char* label) {
    const std::vector<Vec3>& path = m.cave_path(c);
    if (path.size() < 2) return;
    Cave it{Site(*this, flat(c)), path};
    it.passage(inner, lamps);
    it.boulders(inner, r);
    b.sign(label, it.floor(path.front(), 6.5), 1.4);
    b.spots->chest_spots.push_back({.pos = it.floor(path[path.size() - 2], 0.1), .inside = true});
}
void Places::cavernas(Vec3 c, double r) { caves(c, r, CAVE_R, true, "CAVERNAS"); }
void Places::caverna_escura(Vec3 c, double r) { caves(c, r, 0.8 * CAVE_R, false, "CAVERNA ESCURA"); }
void Places::caverna_urso(Vec3 c, double r) {
    caves(c, r, CAVE_R, false, "TOCA DO URSO");
    // Built after the passage, with the same path, so that the ring can leave the passage open.
    Cave{Site(*this, flat(c)), m.cave_path(c)}._bear_lair();
}

}  // namespace game
