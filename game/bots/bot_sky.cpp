#include "game/bots/bot_sky.h"

#include <algorithm>

#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"
#include "game/vehicles/aircraft.h"
#include "game/weapons/combat.h"

namespace game {

using P = PlayerRules;

void BotSkyDrop::board(Placed& plane) {
    fall_ = {};
    fall_.plane = &plane;
    me.sky_state = SkyState::PLANE;
    const float across = luck(-3, 3), along = luck(2, 8);
    fall_.seat = {across, -8, along};
    me.set_world_position(plane.world()(fall_.seat));
    me.cut();
    me.set_visible(false);
    me.set_collides(false);
}

void BotSkyDrop::jump(Vec3 toward) {
    if (me.sky_state != SkyState::PLANE) return;
    fall_ = {};
    fall_.target = toward;
    fall_.chute_height = luck(P::CHUTE_AUTO_HEIGHT, P::CHUTE_AUTO_HEIGHT + 35);
    fall_.cuts_high = me.chance(0.1f + 0.3f * me.skill);
    fall_.cuts_low = me.chance(0.15f + 0.35f * me.skill);
    fall_.think = luck(0.2f, 0.7f), fall_.scan = luck(0.5f, 2);
    fall_.weave = luck(0, 2 * kPi);
    fall_.probe = luck(0, 0.5f);
    me.sky_state = SkyState::FREEFALL;
    me.velocity = Vec3(0);
    me.set_visible(true);
    me.set_collides(true);
    me.body->_play("Idle", 0);
}

void BotSkyDrop::drop(Vec3 toward) {
    me.sky_state = SkyState::PLANE;
    jump(toward);
    fall_.probe = 0;
}

void BotSkyDrop::step(float dt) {
    ProfScope prof("bots_ceu");
    me.time += dt;
    if (me.sky_state == SkyState::PLANE) {
        if (fall_.plane) me.set_world_position(fall_.plane->world()(fall_.seat));
        return;
    }
    fall_.think -= dt;
    if (fall_.think <= 0) {
        fall_.think = luck(0.35f, 0.6f);
        if (std::isfinite(fall_.ground)) decide_in_air();
    }
    steer_in_air(dt);

    fall_.probe -= dt;
    if (fall_.probe <= 0 || me.feet().y - fall_.ground < 30) {
        probe_ground();
        fall_.probe = (me.feet().y - fall_.ground > 90 ? 0.5f : 0.2f) * luck(0.6f, 1.4f);
        if (!std::isfinite(fall_.ground)) turn_back();
    }
    const Vec3 next = me.feet() + me.velocity * dt;
    if (next.y <= fall_.ground + 0.05f) return land({next.x, fall_.ground + 0.05f, next.z});
    me.set_position(next);
    if (me.sky_state == SkyState::FREEFALL && next.y - fall_.ground < fall_.chute_height) open_chute();
    if (me.flat_speed() > 0.5f)
        me.set_yaw(angle_blend(me.rotation().y, yaw_forward(me.velocity), ease(4, dt)));
    me.animate(dt);
}

// There is nothing to land on: the bot is beyond the edge of the world.
void BotSkyDrop::turn_back() {
    fall_.probe = 0;  // feels for the ground again in the next step
    fall_.dive = false;
    fall_.target = Mode::current().clamp_to_map(me.feet(), P::INLAND).value_or(Vec3(0));
    if (me.sky_state == SkyState::FREEFALL && me.feet().y < P::CHUTE_AUTO_HEIGHT) open_chute();
    if (me.feet().y < GameMap::BOTTOM) me.take_damage(9999, me.feet(), nullptr, {});
}

void BotSkyDrop::steer_in_air(float dt) {
    const bool chute = me.sky_state == SkyState::CHUTE;
    const float distance = flat_distance(fall_.target, me.feet());
    Vec3 wish{0};
    if (distance > 0.5f) {
        const float turn =
            std::sin(0.8f * me.time + fall_.weave) * std::clamp((distance - 15) / 60, 0.0f, 0.5f);
        const float most = chute ? P::CHUTE_MOVE : P::FREEFALL_MOVE * (fall_.dive ? 0.5f : 1);
        wish = from_yaw(turn) * me._flat_to(fall_.target) * std::min(most, 0.8f * distance);
    }
    const Vec3 level = toward(flat(me.velocity), wish, (chute ? 8.0f : 12.0f) * dt);
    const float fall = chute ? P::CHUTE_FALL : fall_.dive ? P::FREEFALL_DIVE_SPEED : P::FREEFALL_SPEED;
    me.velocity = {level.x, toward(me.velocity.y, -fall, (chute ? 40.0f : 30.0f) * dt), level.z};
    if (canopy_ && wish != Vec3(0) && me.flat_speed() > 1) sway_canopy(normalise(wish), dt);
}

void BotSkyDrop::decide_in_air() {
    const float height = me.feet().y - fall_.ground, distance = flat_distance(fall_.target, me.feet());
    fall_.scan -= 0.5f;
    if (fall_.scan <= 0 && height > 40) {
        fall_.scan = luck(1.5f, 2.5f);
        review_landing();
    }
    // [m] that the parachute carries the bot.
    const float glide = fall_.chute_height / P::CHUTE_FALL * P::CHUTE_MOVE;
    if (me.sky_state == SkyState::FREEFALL) {
        const float spare = std::max(height - fall_.chute_height, 0.0f);
        fall_.dive = distance < spare / P::FREEFALL_DIVE_SPEED * P::FREEFALL_MOVE * 0.5f + 0.6f * glide;
        const bool too_far = distance > spare / P::FREEFALL_SPEED * P::FREEFALL_MOVE + glide;
        if (too_far && height < P::CHUTE_MIN_HEIGHT && fall_.cuts == 0) open_chute();
    } else if (fall_.cuts == 0 && fall_.cuts_high && distance < 22 && height > 38) {
        fall_.cuts = 1;
        fall_.chute_height = luck(16, 24);
        cut_chute();
    } else if (fall_.cuts <= 1 && fall_.cuts_low && height > 4 && height < 11) {
        fall_.cuts = 2;
        fall_.chute_height = -1;
        cut_chute();
    }
}

// No bot lands in the fire, and a careful one not beside an enemy.
void BotSkyDrop::review_landing() {
    Mode& mode = Mode::current();
    if (!mode.is_safe(fall_.target, 5)) {
        fall_.target = mode.fire_way_out(me.feet());
        return;
    }
    for (const Ref<Fighter>& it : mode.combatants) {
        if (!it || it == &me || it->team == me.team || !it->alive) continue;
        const Vec3 there = it->world_position();
        if (std::abs(there.y - fall_.target.y) > 50 || flat_distance(there, fall_.target) > 26) continue;
        if (!me.chance(0.3f + 0.5f * me.skill)) return;
        const float away = luck(45, 90);
        const Vec3 other = fall_.target + from_yaw_forward(luck(0, 2 * kPi)) * away;
        fall_.target = mode.clamp_to_map(other, 25).value_or(other);
        return;
    }
}

void BotSkyDrop::open_chute() {
    me.sky_state = SkyState::CHUTE;
    me.velocity.y = std::max(me.velocity.y, -P::CHUTE_JOLT);
    show_canopy();
}

void BotSkyDrop::cut_chute() {
    me.sky_state = SkyState::FREEFALL;
    fall_.dive = true;
    lose_canopy(true);
}

void BotSkyDrop::show_canopy() {
    constexpr float kRaised = 1.7f;  // [m]
    if (canopy_) return;
    canopy_ = &me.add(Player::build_chute());
    canopy_->set_position(canopy_->position() + Vec3(0, kRaised, 0));
    Aircraft::inflate(*canopy_);
}

void BotSkyDrop::lose_canopy(bool into_the_wind) {
    if (!canopy_) return;
    into_the_wind ? Player::fling_chute(*canopy_) : canopy_->free();
    canopy_ = nullptr;
}

void BotSkyDrop::sway_canopy(Vec3 wished, float dt) {
    const float turns = glm::cross(normalise(flat(me.velocity)), wished).y;
    const float roll = canopy_->rotation().z;
    canopy_->set_rotation({0, 0, roll + (std::clamp(1.2f * turns, -0.3f, 0.3f) - roll) * ease(4, dt)});
}

// A lake carries the bot as the ground does.
void BotSkyDrop::probe_ground() {
    const Vec3 afloat{me.feet().x, Water::get().water_y - P::SWIM_FEET, me.feet().z};
    fall_.ground = solid_below();
    if (fall_.ground < afloat.y && Water::in_water(afloat)) fall_.ground = afloat.y;
}

// Other fighters below the bot are no ground. Where there is none, it lies infinitely deep.
float BotSkyDrop::solid_below() const {
    constexpr float kReach = 600;  // [m]
    const Body* left_out[5] = {&me};
    const Vec3 from = me.feet() + Vec3(0, 1, 0), bottom = me.feet() - Vec3(0, kReach, 0);
    for (size_t i = 1; i < std::size(left_out); ++i) {
        const Hit hit =
            PhysicsWorld::of_current().ray(from, bottom, {.mask = collision::world, .without = left_out});
        if (!hit) break;
        if (hit.body->kind() != Body::Kind::character) return hit.point.y;
        left_out[i] = hit.body;
    }
    return -kInfinity;
}

void BotSkyDrop::land(Vec3 place) {
    end();
    me.set_position(place);
    me.set_out();
}

void BotSkyDrop::end() {
    lose_canopy(false);
    me.sky_state = SkyState::NONE;
    fall_ = {};
    me.velocity = Vec3(0);
    me.leave_floor();
    me.set_visible(true);
}

void BotSkyDrop::fall_to_ground() {
    const float ground = solid_below();
    const Vec3 place{me.feet().x, std::isfinite(ground) ? ground + 0.05f : me.feet().y, me.feet().z};
    end();
    me.set_position(place);
    me.cut();
}

}  // namespace game
