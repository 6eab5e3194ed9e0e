// What a bot runs from before it thinks of anything else: grenades, burning ground, the fire that closes in.
#include "game/bots/bot.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/combat.h"
#include "game/weapons/grenade.h"

namespace game {
namespace {

constexpr float kEdge = 0.6f, kWide = 1.5f;  // [m] that a bot keeps from the edge of a fire and of a blast

}  // namespace

bool Bot::_flee_fire() {
    if (Mode::current().is_clear_of_fire(feet())) {
        flee_.fire_t = 0;
        return false;
    }
    if (!advances()) {
        _set_tactic(Tactic::ADVANCE);
        mind_.fight_time = 0;
        mind_.cover_pos = mind_.flank_to = kNowhere;
    }
    _set_crouch(false);
    flee_.fire_t -= mind_.thought_after;
    const bool stuck = glm::distance(feet(), flee_.from) < 0.15f;
    flee_.from = feet();
    if (stuck && is_on_floor()) velocity.y = JUMP_VELOCITY;
    if (flee_.fire_t <= 0 || stuck || _arrived()) {
        flee_.fire_t = luck(5, 7);
        _go(Mode::current().fire_way_out(feet()));
    }
    return true;
}

bool Bot::_flee_grenade() {
    constexpr float kFresh = 0.35f;  // [s]
    if (flee_.nade_t > 0) {
        flee_.nade_t -= mind_.thought_after;
        return true;
    }
    for (const Ref<Grenade>& fire : Grenade::live_fires()) {
        if (!fire || flat_distance(fire->world_position(), feet()) >= Grenade::FIRE_RADIUS + kEdge) continue;
        run_from(fire->world_position(), Grenade::FIRE_RADIUS, 1.2f);
        return true;
    }
    for (const Ref<Grenade>& it : Grenade::live_frags()) {
        if (!it || it->_done || it->_t < kFresh || flee_.seen == it) continue;
        if (glm::distance(it->world_position(), feet()) > it->danger() + kWide) continue;
        const bool own = it->thrower == this;
        if (it->thrower && !own && Combat::is_ally(*this, *it->thrower)) continue;
        constexpr float kFlies = 2.5f;  // [m/s]
        if (own && glm::dot(it->velocity(), normalise(it->world_position() - feet())) > kFlies) continue;
        flee_.seen = it;
        flee_.knows = own || notices(*it);
        if (!flee_.knows) continue;
        run_from(it->world_position(), it->danger(), 1.6f);
        return true;
    }
    return false;
}

bool Bot::notices(const Grenade& grenade) {
    if (!chance(0.6f + 0.4f * skill)) return false;
    const Body* left_out[] = {this, &grenade};
    return !PhysicsWorld::of_current().ray(grenade.world_position() + Vec3(0, 0.2f, 0), eye_point(),
                                           {.mask = collision::world, .without = left_out});
}

// Before it goes on, the bot waits until grenades that it threw or saw fall have gone off, and fires have burnt
// down.
bool Bot::leads_into_blast(Vec3 way) const {
    auto toward = [&](Vec3 danger, float radius) {
        const Vec3 there = danger - feet();
        return glm::length(there) < radius && glm::dot(way, flat(there)) > 0;
    };
    for (const Ref<Grenade>& fire : Grenade::live_fires())
        if (fire && toward(fire->world_position(), Grenade::FIRE_RADIUS + 2 * kEdge)) return true;
    auto goes_off = [&](const Ref<Grenade>& it, Vec3 there) {
        if (!it || it->_done) return false;
        const bool fire = Grenade::row_of(it->kind).work == GrenadeKind::Work::fire;
        return toward(there, it->danger() + (fire ? kEdge : kWide));
    };
    if (flee_.own && (goes_off(flee_.own, flee_.own_at) || goes_off(flee_.own, flee_.own->world_position())))
        return true;
    return flee_.knows && flee_.seen && goes_off(flee_.seen, flee_.seen->world_position());
}

void Bot::run_from(Vec3 danger, float radius, float seconds) {
    _set_crouch(false);
    _set_tactic(Tactic::ADVANCE);
    _go(_escape_point(danger, radius));
    flee_.nade_t = seconds;
}

// Straight away from the danger, or as little to the side as the place allows.
Vec3 Bot::_escape_point(Vec3 danger, float radius) const {
    Vec3 away = flat(feet() - danger);
    away = glm::length(away) < 0.1f ? from_yaw_forward(luck(0, 2 * kPi)) : normalise(away);
    Vec3 best = feet();
    float farthest = -1;
    for (float turn : {0.0f, 60.0f, -60.0f, 120.0f, -120.0f, 180.0f}) {
        const Vec3 there = nav_closest(danger + from_yaw(radians(turn)) * away * (radius + 3));
        const float distance = flat_distance(there, danger);
        if (distance >= radius + 1) return there;
        if (distance > farthest) farthest = distance, best = there;
    }
    return best;
}

}  // namespace game
