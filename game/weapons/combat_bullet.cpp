// The way of one bullet: its drop, the soft layers that it passes, the body that it strikes, and a second one
// behind.
#include <algorithm>

#include "engine/base/prof.h"
#include "game/core/sound/sfx.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/ball_shot.h"
#include "game/weapons/combat.h"
#include "game/weapons/shot_line.h"

namespace game {
namespace {

constexpr BodyLayers kStopsBullets = collision::world | collision::bullets | collision::doors;

float drop_speed(std::string_view family) {  // [m/s]
    if (family == "pistol") return 220;
    if (family == "smg") return 250;
    if (family == "rifle") return 360;
    if (family == "sniper") return 650;
    return 0;
}

struct Flight {
    std::vector<Vec3> path;
    std::vector<const Body*> passed;  // the shooter, and what it has gone through

    // Onward from `from`, which lies on the path.
    Hit next(Vec3 from) const {
        const float gone = glm::distance(path.front(), from);
        for (size_t i = 1; i < path.size(); ++i) {
            if (glm::distance(path.front(), path[i]) <= gone) continue;
            if (Hit hit = Combat::meet(from, path[i], {.mask = kStopsBullets, .without = passed})) return hit;
            from = path[i];
        }
        return {};
    }
};

// Leaves and planks take their share of it; the factor that remains.
float pass_soft_layers(Flight& flight, Hit& hit, Object* parent) {
    float left = 1;
    for (int layer = 0; layer < Combat::MAX_SOFT_LAYERS && hit && hit.body->soft < 1; ++layer) {
        left *= hit.body->soft;
        Combat::spawn_impact(parent, hit.point, hit.normal);
        float pitch = luck(0.95f, 1.1f);
        Sfx::play_at(parent, hit.point, Sfx::impact("madeira"), -6, pitch, 40);
        flight.passed.push_back(hit.body);
        hit = flight.next(hit.point);
    }
    return left;
}

struct Bullet {
    Fighter& shooter;
    Vec3 from, dir;

    DamageResult apply(Placed& struck, Damageable& body, Vec3 at, const Damage& def, float factor) const {
        float damage = Combat::damage_at(def, glm::distance(from, at)) * factor *
                       Combat::mode_damage_scale() * shooter.damage_mult();
        DamageResult result;
        {
            ShotLine line(dir);
            if (def.model == "sniper" && Mode::current().sniper_bomb) {
                Damage deadly = def;
                deadly.sniper_bomb = true;
                result = body.take_damage(damage, at, &shooter, deadly);
            } else {
                result = body.take_damage(damage, at, &shooter, def);
            }
        }
        auto* solid = dynamic_cast<Body*>(&struck);
        if (result && solid && solid->kind() == Body::Kind::character) {
            ProfScope prof("sangue");
            Combat::spawn_blood(shooter.parent(), at, dir, result.headshot ? 1.6f : 1.0f, &struck);
        }
        return result;
    }
};

// Met by whoever walks there alone.
bool lets_through(const Hit& hit, bool blade) {
    if (hit.body->kind() == Body::Kind::character) {
        const auto* fighter = dynamic_cast<const Fighter*>(hit.body);
        return fighter && !shape_of(*fighter).upright();
    }
    const auto* car =
        hit.body->kind() == Body::Kind::rigid ? dynamic_cast<const VehicleBody*>(hit.body) : nullptr;
    return car && !blade && hit.shape == car->open_cab;
}

}  // namespace

Hit Combat::meet(Vec3 from, Vec3 to, const Query& query, bool blade) {
    constexpr float kIn = 0.02f;  // [m]: a ray does not meet the body in which it begins
    constexpr int kMost = 12;
    const float far = glm::distance(from, to);
    const Vec3 way = (to - from) / std::max(far, 1e-6f);
    float gone = 0;
    for (int i = 0; i < kMost && gone < far; ++i) {
        Hit hit = PhysicsWorld::of_current().ray(from + way * gone, to, query);
        if (!hit) return {};
        hit.distance += gone;
        if (!lets_through(hit, blade)) return hit;
        gone = hit.distance + kIn;
    }
    return {};
}

float Combat::drop_at(const Damage& def, float distance) {
    const float speed = drop_speed(def.model);
    if (speed == 0 || def.range < DROP_MIN_RANGE || !Mode::current().bullet_drop) return 0;
    const float time = distance / speed;
    return DROP_G * time * time / 2;
}

std::vector<Vec3> Combat::bullet_path(Vec3 from, Vec3 dir, const Damage& def) {
    if (drop_at(def, def.range) == 0) return {from, from + dir * def.range};
    const int segments = static_cast<int>(std::ceil(def.range / DROP_STEP));
    std::vector<Vec3> path{from};
    for (int i = 1; i <= segments; ++i) {
        float distance = def.range * float(i) / float(segments);
        path.push_back(from + dir * distance - Vec3(0, drop_at(def, distance), 0));
    }
    return path;
}

ShotResult Combat::fire_bullet(Fighter& shooter, Vec3 from, Vec3 dir, const Damage& def) {
    Events::current().noise({from});
    Flight flight{bullet_path(from, dir, def), {&shooter}};
    ShotResult shot{.end = flight.path.back()};
    Hit hit = flight.next(from);
    const float through = pass_soft_layers(flight, hit, shooter.parent());
    if (!hit) return shot;
    shot.end = hit.point;
    shot.hit = true;
    shot.normal = hit.normal;
    if (flight.path.size() > 2) dir = normalise(hit.point - from);

    if (auto* ball = dynamic_cast<BallBody*>(hit.body)) {
        push_ball(*ball, dir, hit.point);
        return shot;
    }
    Placed& struck = owner_of(*hit.body);
    auto* body = dynamic_cast<Damageable*>(&struck);
    const bool burnt_out = body && !body->is_alive() && dynamic_cast<VehicleBody*>(&struck);
    if (!body || burnt_out) return shot;
    shot.target = true;
    const Bullet bullet{shooter, from, dir};
    if (!game::is_ally(shooter, *body)) shot.result = bullet.apply(struck, *body, hit.point, def, through);
    if (!def.penetrate) return shot;

    // It goes on behind the first body, an ally's too, and wounds one more without killing.
    flight.passed.push_back(hit.body);
    if (auto* whole = dynamic_cast<Body*>(&struck)) flight.passed.push_back(whole);
    Hit second = flight.next(hit.point + dir * 0.05f);
    if (!second) return shot;
    shot.end = second.point;
    Placed& behind = owner_of(*second.body);
    auto* other = dynamic_cast<Damageable*>(&behind);
    if (!other || game::is_ally(shooter, *other)) return shot;
    Damage weak = def;
    weak.non_lethal = true;
    weak.head_kill = false;
    shot.pierced = bullet.apply(behind, *other, second.point, weak, 0.5f);
    return shot;
}

}  // namespace game
