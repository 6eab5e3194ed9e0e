// Where bots go: snipers to a height that sees the zone, all others behind the walls inside it.
#include "engine/physics/physics.h"
#include "game/core/tables/weapon_data.h"
#include "game/match/zone/zone_mode.h"
#include "game/shared/bodies.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

Hit look(Vec3 from, Vec3 to) { return PhysicsWorld::of_current().ray(from, to, {.mask = collision::world}); }

}  // namespace

ObjectiveSpot ZoneMode::get_objective_spot(const Fighter& bot) {
    const Vec3 zone = zone_pos();
    const WeaponDef* gun = WeaponData::DEFS.find(bot.weapon_id);
    if (gun && gun->model == "sniper")
        if (const auto spot = sniper_spot(zone)) return *spot;
    return spot_in_zone(zone);
}

std::optional<ObjectiveSpot> ZoneMode::sniper_spot(Vec3 zone) {
    constexpr int kTries = 10;
    Rng& rng = game().fx_rng;
    std::optional<ObjectiveSpot> best;
    double most = -1e9;
    for (int i = 0; i < kTries; ++i) {
        const float angle = float(rng.real(0, 2 * kPi));
        const float away = float(rng.real(25, 55));  // [m]
        const Vec3 p = navigation.nav_closest(zone + away * from_yaw_forward(angle));
        if (look(p + Vec3(0, 1.4f, 0), zone + Vec3(0, 3, 0))) continue;
        const bool hidden = BuiltMap::in_tall_grass(p);
        const double score = 0.5 * p.y + 4 * hidden + rng.real(0, 2);
        if (score > most) most = score, best = {p, hidden};
    }
    return best;
}

ObjectiveSpot ZoneMode::spot_in_zone(Vec3 zone) {
    constexpr int kTries = 6, kRays = 8;
    constexpr double kCoreShare = 0.35;
    constexpr float kInside = 0.8f, kWallNear = 1.8f;  // share of the radius; [m]
    Rng& rng = game().fx_rng;
    ObjectiveSpot best{zone, false};
    double most = -1;
    for (int i = 0; i < kTries; ++i) {
        const float radius =
            kInside * (rng.real() < kCoreShare ? ZoneView::HOT_RADIUS : ZoneView::ZONE_RADIUS);
        const float angle = float(rng.real(0, 2 * kPi));
        const float way = radius * std::sqrt(float(rng.real()));
        const Vec3 p = navigation.nav_closest(zone + way * from_yaw_forward(angle)),
                   hip = p + Vec3(0, 0.8f, 0);
        double walls = 0;
        for (int k = 0; k < kRays; ++k) {
            const Hit hit = look(hip, hip + kWallNear * from_yaw_forward(radians(45) * float(k)));
            walls += hit && hit.body->kind() != Body::Kind::character;
        }
        const double score = walls + rng.real();
        if (score > most) most = score, best = {p, score >= 1};
    }
    return best;
}

}  // namespace game
