// What hides a bot from an enemy, and the nearest place that does.
#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/weapons/combat.h"
#include "game/wildlife/bear.h"

namespace game {

constexpr float kEyes = shape_of(Posture::stands).eyes;  // what a cover has to hide, and from where

Bot::Cover Bot::_blocked(Vec3 from, Vec3 to) const {
    const Hit wall = Combat::meet(from, to, {.mask = collision::world, .self = this});
    if (wall && !dynamic_cast<Fighter*>(&Combat::owner_of(*wall.body))) return Cover::hard;
    const Hit leaves = PhysicsWorld::of_current().ray(from, to, {.mask = collision::cover, .self = this});
    return leaves ? Cover::sight : Cover::none;
}

bool Bot::_covered_from(Vec3 threat) const {
    return _blocked(threat + kEyes * kUp, eye_point()) == Cover::hard;
}

Vec3 Bot::_find_cover(Vec3 threat, float farthest) {
    ProfScope prof("bots_cobertura");
    constexpr int kTries = 24;
    constexpr float kRings[] = {2.5f, 4.5f, 7, 10};  // [m]
    const Vec3 eye = threat + kEyes * kUp, me = feet();
    const float to_threat = glm::distance(me, threat);
    Vec3 best = kNowhere;
    float lowest = kInfinity;
    for (int i = 0; i < kTries; ++i) {
        const float angle = 2 * kPi * float(i) / kTries + luck(0, 0.25f);
        const Vec3 there = nav_closest(me + from_yaw_forward(angle) * (kRings[i % 4] * farthest / 10));
        const float way = glm::distance(me, there);
        if (way >= lowest || way > farthest + 1 || std::abs(there.y - me.y) > 3 || Bear::wakes_at(there))
            continue;

        const Cover standing = _blocked(eye, there + kEyes * kUp);
        Cover kind = standing;
        if (standing != Cover::hard && can_crouch())
            kind = std::max(kind, _blocked(eye, there + shape_of(Posture::crouches).eyes * kUp));
        if (kind == Cover::none) continue;
        float score = way;
        if (kind == Cover::sight) score += 6;
        if (standing < kind) score += 1.5f;
        if (glm::distance(there, threat) < to_threat - 4) score += 8;
        if (score >= lowest) continue;
        lowest = score, best = there;
        mind_.cover_crouch = standing < kind;
    }
    return best;
}

}  // namespace game
