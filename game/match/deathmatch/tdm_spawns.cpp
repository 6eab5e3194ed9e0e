// Where fighters appear: on open ground, far from their enemies.
#include "engine/physics/physics.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/matches.h"
#include "game/shared/navigation.h"

namespace game {
namespace {

constexpr float kLift = 0.1f;  // [m] above the ground
// [m] each team its own way: of two people who appear at the very same point, on two machines, each would be pushed to
// the same side, again and again.
constexpr float kAside = 0.15f;

bool blocked(Vec3 from, Vec3 to) {
    return bool(PhysicsWorld::of_current().ray(from, to, {.mask = collision::world}));
}

bool sees(Vec3 enemy, Vec3 spawn) {
    constexpr float kEyes = shape_of(Posture::stands).eyes, kBeforeHim = 0.7f;  // [m]
    const Vec3 eye = enemy + Vec3(0, kEyes, 0), there = spawn + Vec3(0, kEyes, 0);
    return !blocked(eye + kBeforeHim * normalise(there - eye), there);
}

}  // namespace

std::vector<Vec3> TdmMode::enemies_of(int team) const {
    std::vector<Vec3> enemies;
    for (const Ref<Fighter>& one : combatants)
        if (one && one->alive && one->team != team) enemies.push_back(one->world_position());
    return enemies;
}

// At least three quarters as far from the nearest enemy as the best point is, and out of everybody's sight where
// there is such a place.
Vec3 TdmMode::spawn_point(int team) {
    constexpr float kShare = 0.75f;
    const std::vector<Vec3> enemies = enemies_of(team);
    std::vector<std::pair<float, Vec3>> points;
    float best = 0;
    for (Vec3 spawn : map->spawns) {
        float nearest = enemies.empty() ? 1 : kInfinity;
        for (Vec3 enemy : enemies) nearest = std::min(nearest, flat_distance(spawn, enemy));
        points.emplace_back(nearest, spawn);
        best = std::max(best, nearest);
    }
    std::erase_if(points, [&](const auto& it) { return it.first < kShare * best; });
    const auto seen = std::partition(points.begin(), points.end(), [&](const auto& it) {
        return std::ranges::none_of(enemies, [&](Vec3 enemy) { return sees(enemy, it.second); });
    });
    if (seen != points.begin()) points.erase(seen, points.end());
    // Machines that draw alike, since their match has one seed, still choose different places for their players.
    const int drawn = game().fx_rng.whole(0, int(points.size()) - 1);
    const int own = team >= FIRST_GUEST_TEAM ? team - FIRST_GUEST_TEAM + 1 : 0;
    const Vec3 point = points[size_t(drawn + own) % points.size()].second;
    const Vec3 ground = state == Mode::State::LOADING ? point : Navigation::current().nav_closest(point);
    return ground + kAside * from_yaw_forward(float(team)) + Vec3(0, kLift, 0);
}

// Any way that lies open before the fighter; the back is not turned to the nearest enemy.
float TdmMode::spawn_yaw(const Fighter& who) {
    constexpr int kWays = 12;
    constexpr float kOpen = 8;  // [m]
    const Vec3 feet = who.world_position(), eye = feet + shape_of(Posture::stands).eyes * kUp;
    const std::vector<Vec3> enemies = enemies_of(who.team);
    const auto nearest =
        std::ranges::min_element(enemies, {}, [&](Vec3 enemy) { return flat_distance(enemy, feet); });
    const Vec3 danger = nearest == enemies.end() ? Vec3(0) : flat(*nearest - feet);
    const float first = float(game().fx_rng.real(0, 2 * kPi));
    for (bool any : {false, true})
        for (int i = 0; i < kWays; ++i) {
            const float yaw = std::remainder(first + float(i) * 2 * kPi / kWays, 2 * kPi);
            const Vec3 way = from_yaw_forward(yaw);
            if ((any || glm::dot(way, danger) >= 0) && !blocked(eye + 0.7f * way, eye + kOpen * way))
                return yaw;
        }
    return first;
}

Vec3 TdmMode::_random_spot() {
    Rng& rng = game().fx_rng;
    const Vec3 spawn = map->spawns[size_t(rng.whole(0, int(map->spawns.size()) - 1))];
    const float x = float(rng.real(-2, 2)), z = float(rng.real(-2, 2));
    return Navigation::current().nav_closest(spawn + Vec3(x, 0, z));
}

void TdmMode::clear_spawns() {
    constexpr size_t kFewest = 8;
    std::vector<Vec3> clear;
    for (Vec3 spawn : map->spawns)
        if (const Vec3 place = _clear_spawn_near(spawn); somewhere(place)) clear.push_back(place);
    if (clear.size() >= kFewest) map->spawns = std::move(clear);
}

Vec3 TdmMode::_clear_spawn_near(Vec3 point) const {
    for (float away : {0.0f, 1.5f, 3.0f})
        for (int i = 0; i < (away > 0 ? 8 : 1); ++i) {
            const float angle = float(i) * 2 * kPi / 8;
            const Vec3 wished = point + away * Vec3(std::cos(angle), 0, std::sin(angle));
            const Vec3 ground = Navigation::current().nav_closest(wished);
            if (flat_distance(ground, wished) < 1 && ground.y < map->spawn_max_y && _spawn_is_clear(ground))
                return ground + Vec3(0, kLift, 0);
        }
    return kNowhere;
}

// Open sky, room for a body, and no corner that only one way leads out of.
bool TdmMode::_spawn_is_clear(Vec3 ground) const {
    // [m] Of the room around a body, not of the body.
    constexpr float kSky = 100, kRoom = 2.2f, kWide = 0.9f, kTall = 2.1f, kOverSteps = 0.4f, kWalls = 4,
                    kTallWall = 1.2f;
    constexpr int kRays = 12, kFewestWalls = 8;
    if (blocked(ground + Vec3(0, 0.5f, 0), ground + Vec3(0, map->indoor ? kRoom : kSky, 0))) return false;
    static const ShapePtr body = capsule_shape(kWide, kTall);
    if (PhysicsWorld::of_current().overlaps(*body, {Mat3(1), ground + (kOverSteps + kTall / 2) * kUp},
                                            {.mask = collision::world}))
        return false;
    const Vec3 middle = ground + kTallWall * kUp;
    int walls = 0;
    for (int i = 0; i < kRays; ++i) {
        const float angle = float(i) * 2 * kPi / kRays;
        walls += blocked(middle, middle + kWalls * Vec3(std::cos(angle), 0, std::sin(angle)));
    }
    return walls < kFewestWalls;
}

}  // namespace game
