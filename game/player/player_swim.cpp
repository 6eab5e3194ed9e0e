/*
 * Carries a player through deep water. step() asks in_deep_water() first, then sets a level speed
 * and a rise, moves the body, and passes on to breath, posture and splashes. When the water gets
 * too shallow, end() puts the swimming state, the counters and the underwater view back. brake()
 * and breathe() are public and also work on a player who is not swimming.
 */
#include "game/player/player_swim.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "game/player/player.h"
#include "game/shared/causes.h"
#include "game/shared/mode.h"
#include "game/shared/water.h"

namespace game {
namespace {

using P = PlayerRules;
constexpr float kStands = 1.15f;  // [m] of water over the feet in which the player can stand again
constexpr float kTreads = 0.9f;   // the same where there is no ground: the player may reach up for an edge
constexpr float kReachUp = 0.45f;
constexpr float kBrake = 45;     // [m/s2] after a fall into water: the player goes under before coming up
constexpr float kMuffled = 650;  // [Hz]
constexpr float kEyesUnder = 0.05f;

EnvironmentPtr murky() {  // the air of the map, with water in it
    auto it = std::make_shared<Environment>(*Graphics::of_current().environment);
    it->fog_density = 0.13f;
    it->fog_color = Color{0.1f, 0.27f, 0.3f}.scaled(0.35f + 0.65f * it->exposure);
    it->fog_from_sky = 0, it->fog_sun_scatter = 0.02f;
    it->volumetric = false;
    return it;
}

}  // namespace

std::string_view Swim::name() const { return me.swimming ? "Nadando" : ""; }

void Swim::end() {
    me.swimming = me.diving = false;
    drowning_ = stroke_ = 0;
    _set_underwater(false);
}

// Going in takes SWIM_DEPTH of water, but a swimmer is measured against kStands or kTreads
// instead, so a rise towards an edge does not end the swim at once. water_test is checked before
// it is called.
bool Swim::in_deep_water() const {
    const Water& water = Water::get();
    const float least = !me.swimming ? P::SWIM_DEPTH : me.is_on_floor() ? kStands : kTreads;
    return water.water_test && water.water_y - me.feet().y > least && water.water_test(me.feet());
}

bool Swim::step(float dt, Vec2 input) {
    if (!in_deep_water()) {
        // breathe() can set underwater without swimming, so either flag calls for the clean-up.
        if (me.swimming || me.underwater) end();
        return false;
    }
    if (!me.swimming) go_in();
    me.diving = me._pressed("crouch");
    if (!me.diving && me._pressed("jump") && me.try_mantle(false)) return true;  // out, over the edge

    constexpr float kStrokes = 6;  // [m/s2]
    const Vec3 level = toward(flat(me.velocity), me.wished_way(input) * P::SWIM_SPEED, kStrokes * dt);
    me.velocity = {level.x, toward(me.velocity.y, wished_rise(), kBrake * dt), level.z};
    me.move(dt);
    me.forget_fall();

    if (!breathe(dt, nullptr)) return true;
    me.update_lean(dt);
    me.set_height(P::STAND_HEIGHT);
    Placed& head = me.head();
    head.set_position({head.position().x, toward(head.position().y, P::EYE_STAND, 3 * dt), 0});
    splash_along(dt);
    return true;
}

void Swim::brake(float dt) {
    if (!Water::in_water(me.feet()) || (me.is_on_floor() && !me.swimming)) return;
    const Vec3 level = flat(me.velocity);
    const float speed = glm::length(level), most = me.swimming ? P::SWIM_SPEED : P::TAC_SPRINT_SPEED;
    // Scales the level part and leaves the fall alone. If 20 m/s may drop to 15.5 in this step,
    // the factor is 0.775 and 0.225 of the level speed is taken off.
    if (speed > most) me.velocity += level * (toward(speed, most, kBrake * dt) / speed - 1);
}

void Swim::go_in() {
    // Kept aside so that the speed of the fall survives whatever ending the other activity does to
    // it.
    const Vec3 speed = me.velocity;
    me.end_activity();
    me.cancel_heal();
    me.is_crouching = me.is_prone = false;
    me.swimming = true;
    me.velocity = speed;
    me._splash(-4);
}

// The rise is proportional to the distance still to go. At the surface it is 5 times that, so the
// full 3 m/s holds until 0.6 m away and then fades. A dive with no bottom within reach aims 3 m
// below the feet.
float Swim::wished_rise() {
    const float feet = me.feet().y;
    float target = Water::get().water_y - P::SWIM_FEET + 0.03f * std::sin(1.6f * me.time);
    if (me.diving) {
        const Hit bottom = me.ray(me.feet() + Vec3(0, 0.5f, 0), me.feet() - Vec3(0, 6, 0));
        target = bottom ? bottom.point.y + 0.08f : feet - 3;
        return std::clamp((target - feet) * 3, -P::DIVE_SPEED, P::DIVE_SPEED);
    }
    if (me._pressed("jump")) target += kReachUp;
    return std::clamp((target - feet) * 5, -3.0f, 3.0f);
}

// Water closes over the ears and the eyes.
void Swim::_set_underwater(bool on) {
    if (on == me.underwater) return;
    me.underwater = on;
    Hearing::of_current().main().low_pass = on ? kMuffled : 0;
    me.camera->environment = on ? murky() : nullptr;
    if (on) me._splash(-10);
}

bool Swim::breathe(float dt, Object* hunter) {
    const bool under = me.camera->world_position().y < Water::get().water_y - kEyesUnder;
    _set_underwater(under && Water::in_water(me.feet()));
    // Writes into the environment the camera already holds, since _set_underwater() does nothing
    // while the state stays the same.
    if (me.underwater) *me.camera->environment = *murky();  // lightning fades and day breaks down here too
    if (!me.underwater) {
        drowning_ = 0;
        return true;
    }
    me.oxygen = std::max(me.oxygen - dt, 0.0f);
    if (me.oxygen > 0 || Mode::current().state == Mode::State::ENDED) return true;
    drowning_ += dt;
    if (drowning_ < 1) return true;
    // Damage falls once a second, the first a full second after the air is gone. Subtracting 1
    // keeps the remainder, so the pace does not depend on dt.
    drowning_ -= 1;
    me.health -= P::DROWN_DPS;
    me.since_damage = 0;
    me.shake(0.01f);
    if (me.health > 0) return true;
    Damage drowned;
    drowned.name = cause::drowned;
    me.die(hunter, false, drowned);
    return false;
}

void Swim::splash_along(float dt) {
    const float speed = glm::length(flat(me.velocity));
    // At rest a splash comes about every 1.7 s, at 4 m/s every 0.6 s.
    stroke_ += (0.6f + 0.25f * speed) * dt;
    if (stroke_ < 1) return;
    stroke_ = 0;
    me._splash(speed > 0.5f ? -14 : -22);
}

}  // namespace game
