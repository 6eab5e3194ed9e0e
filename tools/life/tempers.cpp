/*
 * Plays the local fighter with the skills of Islander, bent to one way of playing that is fixed at
 * construction. The overrides change where to go and which offers to take. Driving replaces
 * Islander::step while the player sits in a vehicle, whereas the knife runs after it and overrules
 * its buttons. home_ is set once and never cleared, so a Temper is good for one match.
 */
#include "tools/life/tempers.h"

#include <algorithm>

#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {

Temper::Temper(Way way) : way_(way) {
    // Both are inherited, and the other ways keep the values they came with.
    if (way == fumbles) late = 0.7f, astray = 0.6f;
}

void Temper::step(float dt) {
    auto* me = dynamic_cast<Player*>(Fighter::local());
    const bool plays = me && Mode::present() && Mode::current().state == Mode::State::PLAYING && me->alive;
    if (plays && way_ == rides && me->sky_state == SkyState::PLANE) return;
    if (me && !me->alive && Cameras::current().watched()) watch(dt);
    // Set before Islander::step, because choose_goal measures from it when somebody lingers.
    if (plays && !me->is_skydiving() && !somewhere(home_)) home_ = me->feet();
    if (plays && me->vehicle && way_ == drives) return drive(*me, dt);
    Islander::step(dt);
    if (plays && way_ == stabs && !me->is_skydiving()) stab(*me, dt);
}

void Temper::stab(Player& me, float dt) {
    constexpr float kReach = 1.9f;  // [m]
    const float beat = std::fmod(me.time, 1);
    hold("weapon_3", beat < 0.1f);
    hold("ads", false);
    hold("fire", false);
    // Without an enemy the walking stays as Islander::step left it.
    if (!enemy()) return;
    const Vec3 there = enemy()->world_position();
    face(me, there + Vec3(0, 1.1f, 0), dt);
    const bool near = flat_distance(there, me.feet()) < kReach;
    hold("move_forward", !near);
    hold("sprint", !near);
    // Five clicks a second: at beat 0.25 the remainder is 0.05 and fire is down, at 0.35 it is
    // 0.15 and fire is up.
    hold("fire", near && std::fmod(beat, 0.2f) < 0.1f);
}

// Through everybody, now from behind and now through their eyes.
void Temper::watch(float dt) {
    constexpr float kEach = 0.7f;  // [s]
    watches_ += dt;
    const bool now = std::fmod(watches_, kEach) < 0.1f;
    hold("jump", now);
    // Goes with every fifth jump, so once in 3.5 s.
    hold("interact", now && std::fmod(watches_, 5 * kEach) < kEach);
}

Vec3 Temper::choose_goal(const Player& me) {
    constexpr float kAbout = 45;  // [m]
    const Vec3 here = me.feet();
    const Mode& mode = Mode::current();
    // Compares by order in the enum: all ways after fumbles leave the fire first, and the cases
    // below start from clear ground.
    if (way_ > fumbles && !mode.is_clear_of_fire(here)) return mode.zone_pos();
    switch (way_) {
        case lingers: {
            const Vec3 goal = Islander::choose_goal(me);
            if (flat_distance(goal, home_) < kAbout) return goal;
            // Too far from home: take a point 0.6 * 45 = 27 m from it in a random direction
            // instead.
            const float turn = float(Game::current().fx_rng.real(0, 2 * kPi));
            return Navigation::current().nav_closest(home_ + 0.6f * kAbout * from_yaw_forward(turn));
        }
        case hides: return hideout(here);
        case rides: return here;
        // Straight away from the world's origin: from (30, 0, 40) the direction is (0.6, 0, 0.8)
        // and the goal (54, 0, 72).
        case swims: return here + 40.0f * normalise(flat(here));
        case drives:
            if (const VehicleBody* car = nearest_car(here)) return car->exit_point();
            return Islander::choose_goal(me);
        case stabs:
            if (enemy()) return enemy()->world_position();
            return Islander::choose_goal(me);
        default: return Islander::choose_goal(me);
    }
}

bool Temper::takes_what_is_offered() const {
    // Must match the start of the prompt on the HUD, key and wording alike.
    if (way_ == drives && HudCalls::current().interact_text.starts_with("[F] Dirigir")) return true;
    return Islander::takes_what_is_offered();
}

Vec3 Temper::hideout(Vec3 here) const {
    std::optional<Vec3> nearest;
    for (const MapPlace& place : GameMap::current().all_places())
        if ((place.name == "Bunker" || place.name == "Casinha") &&
            Mode::current().is_clear_of_fire(place.pos) &&
            (!nearest || flat_distance(place.pos, here) < flat_distance(*nearest, here)))
            nearest = place.pos;
    // With no such place outside the fire, the middle of the zone has to do.
    return nearest ? Navigation::current().nav_closest(*nearest) : Mode::current().zone_pos();
}

// Null if no car qualifies; choose_goal then leaves the choice to Islander.
VehicleBody* Temper::nearest_car(Vec3 here) const {
    VehicleBody* nearest = nullptr;
    for (VehicleBody* car : VehicleBody::all())
        if (car->alive && !car->driver && !car->is_water_only() && !car->drowned() &&
            (!nearest ||
             flat_distance(car->world_position(), here) < flat_distance(nearest->world_position(), here)))
            nearest = car;
    return nearest;
}

// Along the roads, to and fro within the next circle; backward for a moment from whatever the car ran into.
void Temper::drive(Player& me, float dt) {
    constexpr float kThere = 10, kStuck = 2, kBacks = 1.5f;
    const Vec3 here = me.feet();
    while (!route_.empty() && flat_distance(route_.front(), here) < kThere) route_.erase(route_.begin());
    if (route_.empty()) {
        const Vec3 zone = Mode::current().zone_pos();
        const float turn = float(Game::current().fx_rng.real(0, 2 * kPi));
        const Vec3 goal = zone + 150.0f * from_yaw_forward(turn);
        route_ = GameMap::current().road_route(here, goal);
        // No road leads there, so head straight for it.
        if (route_.empty()) route_ = {goal};
    }
    const Vec3 way = normalise(flat(route_.front() - here));
    const float side =
        glm::dot(way, me.vehicle->rotation().y == 0 ? Vec3(1, 0, 0) : me.vehicle->world().basis[0]);
    stuck_ = me.vehicle->speed() < 1 ? stuck_ + dt : 0;
    backs_ -= dt;
    // A car that stays wedged backs for 1.5 s while stuck_ counts anew, tries forward for about
    // 0.5 s, then backs again.
    if (stuck_ > kStuck) backs_ = kBacks, stuck_ = 0;
    const bool back = backs_ > 0;
    hold("move_forward", !back);
    hold("move_back", back);
    // The sides swap in reverse, so that the nose still swings towards the way.
    hold("move_left", back ? side > 0.1f : side < -0.1f);
    hold("move_right", back ? side < -0.1f : side > 0.1f);
    hold("interact", false);
}

}  // namespace game
