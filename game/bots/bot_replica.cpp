#include "game/bots/bot_replica.h"

#include <algorithm>

#include "game/bots/bot.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/doors.h"
#include "game/shared/mode.h"
#include "game/worldkit/glass_panes.h"

namespace game {
namespace {

constexpr float kRare = 0.2f;        // [s] between the states of a fighter far away
constexpr float kRareDelay = 0.35f;  // [s]
constexpr float kAwaits = 0.3f;      // [s]
constexpr float kCatchUp = 0.2f;     // of the time, once the fighter is near again
constexpr double kFresh = 1;         // [s] that a state proves its fighter to be alive
constexpr size_t kMostSnaps = 16;
constexpr float kJump = 15;      // [m] that nobody runs in a step
constexpr float kFastest = 150;  // [m/s]

}  // namespace

void BotReplica::hide() {
    me.set_visible(false);
    me.set_collides(false);
    seen_ = false;
}

bool BotReplica::push(double at, const Replica::State& state) {
    if (!snaps_.empty()) {
        const float since = float(at - snaps_.back().at);
        if (since < -1)
            snaps_.clear();  // they were dated by another clock
        else if (since <= 0)
            return false;
        rare_ = since > kRare ? kRareDelay : std::max(rare_ - kCatchUp * since, 0.0f);
    }
    snaps_.push_back({state, at});
    if (snaps_.size() > kMostSnaps) snaps_.pop_front();
    return true;
}

void BotReplica::rides(double at, VehicleBody& car, Vec3 spot) {
    if (!snaps_.empty() && snaps_.back().at == at) snaps_.back().on = &car, snaps_.back().spot = spot;
}

// The two are never quite where they are on that machine, and would push each other.
void BotReplica::stand_on(VehicleBody* car) {
    if (on_ == car) return;
    if (on_) on_->ignore(me, false);
    on_ = car;
    if (on_) on_->ignore(me);
}

void BotReplica::step(float dt) {
    me.time += dt;
    if (snaps_.empty()) return;
    const double shown = shown_.step(dt, seconds_now() - kShownLate - rare_);
    const Snap *a = &snaps_.back(), *b = a;
    for (size_t i = 1; i < snaps_.size(); ++i)
        if (snaps_[i].at >= shown) {
            a = &snaps_[i - 1], b = &snaps_[i];
            break;
        }
    // States of a fighter far away come rarely, and a lost one would stop it for half a second: it goes on as it went.
    if (a == b && rare_ > 0 && snaps_.size() > 1) a = &snaps_[snaps_.size() - 2];
    const float between = float(b->at - a->at);  // [s]
    float t = between <= 0 ? 0 : std::clamp(float(shown - a->at) / between, 0.0f, 2.0f);
    const bool jumps = glm::distance(a->place, b->place) > kFastest * between;
    if (jumps) t = std::floor(t);
    Vec3 place = lerp(a->place, b->place, t);
    const Vec3 from = a->on == b->on ? a->spot : b->spot;
    const float yaw = angle_blend(a->yaw, b->yaw, t);
    Snap state = *b;  // a copy: applying it may empty the list
    state.pitch = lerp(a->pitch, b->pitch, t);
    stand_on(state.on.get());
    if (on_) place = on_->world()(lerp(from, state.spot, t)) + on_->velocity() * dt;  // it moves after this
    if (!me.vehicle) {
        const bool far = !on_ && glm::distance(place, me.feet()) > kJump;
        me.set_position(place);
        me.set_rotation({0, yaw, 0});
        if (far) me.cut();
        // The legs go on while a late state is awaited.
        if (jumps || float(shown - b->at) > std::max(kAwaits, between))
            me.velocity = Vec3(0);
        else if (a != b)
            me.velocity = (on_ ? on_->world().basis * (state.spot - from) : b->place - a->place) / between;
    }
    apply_state(state, dt);
    if (!me.vehicle) return;
    if (me.alive && me.vehicle->alive)
        me.driving._seat();
    else
        me.puppet_exit_vehicle();
}

void BotReplica::apply_state(const Replica::State& state, float dt) {
    const uint16_t flags = state.flags;
    const bool lives = flags & NF_ALIVE, aboard = flags & NF_PLANE;
    me.set_light((flags & NF_LIGHT) && lives && !aboard);
    if (me.alive && !lives) return me.puppet_die(!seen_);  // one that was never seen leaves no body
    if (!me.alive) {
        if (lives && !lies_dead() && seconds_now() - snaps_.back().at < kFresh) revive();
        return;
    }
    if (!seen_ || aboard != (me.sky_state == SkyState::PLANE)) {
        seen_ = true;
        me.set_visible(!aboard);
        me.set_collides(!aboard && !me.vehicle);
    }
    take_posture(state, dt);
    if (me.sky_state == SkyState::CHUTE)
        me.sky_drop.show_canopy();
    else
        me.sky_drop.lose_canopy(me.sky_state == SkyState::FREEFALL);
    if (me.is_climbing) GlassPanes::check(me.feet(), me.parent());
    open_doors_ahead();
    take_weapon(state.weapon);
    glow(flags & NF_HOT);
    me.footsteps(dt);
    me.animate(dt);
}

// A state says only to which side the fighter leans; the body takes as long for it as there.
void BotReplica::take_posture(const Replica::State& state, float dt) {
    const float leant = me.lean;
    take_flags(me, state.flags);
    me.lean = toward(leant, me.lean, PlayerRules::LEAN_SPEED * dt);
    me.aim_pitch = me.net_code >= 0 ? state.pitch : me.is_aiming ? bot_pitch_ : 0;
}

void BotReplica::shoots_at(Vec3 point) {
    const Vec3 way = point - me.eye_point();
    bot_pitch_ = std::atan2(way.y, glm::length(flat(way)));
}

// On the machine that plays the fighter, the door through which it runs is open already.
void BotReplica::open_doors_ahead() const {
    constexpr float kAhead = 0.25f, kReach = 1.7f, kSeen = 110;  // [s], [m], [m]
    const Vec3 chest = me.feet() + kUp, way = flat(me.velocity) * kAhead;
    if (me.vehicle || glm::length(way) < 0.2f || me.to_camera() > kSeen) return;
    if (PhysicsWorld::of_current().ray(chest, chest + way, {.mask = collision::doors}))
        Doors::current().open_near(chest, kReach, me);
}

void BotReplica::take_weapon(int index) {
    const std::string_view id = WeaponData::from_wire(index);
    if (id == me.weapon_id || WeaponData::get_def(id).mesh.empty()) return;
    me.body->_show_knife(id == "faca");
    if (id == "faca")
        me.weapon_id = id;
    else
        me.set_weapon(id, "?", me.chosen_skin(id));
}

// Some outfits glow while their wearer is on a streak, and trail ash while they run.
void BotReplica::glow(bool hot) {
    const OutfitDef* it = OUTFITS.find(me.outfit);
    if (!it || !it->react) return;
    if (hot != hot_ || !sparks_) {
        hot_ = hot;
        const float energy = Outfits::react_energy(me.outfit, hot ? 5 : 0);
        for (MeshObject* part : me.body->find_all<MeshObject>())
            if (part->skeleton()) part->change().params["glow_energy"] = energy;
        if (!sparks_) {
            sparks_ = &me.add(RankRewards::plaxens(it->glow, it->ash ? 30 : 1, 1.2f, 0.05f, 0.5f, -0.6f));
            sparks_->set_position({0, 1.1f, 0});
            sparks_->set_active(false);
        }
    }
    const bool trails = it->ash && hot && glm::length(me.velocity) > 2;
    if (trails != sparks_->active()) sparks_->set_active(trails);
}

bool BotReplica::lies_dead() const { return !me.alive && me.time - died_at_ <= Replica::LIES; }

void BotReplica::died() {
    died_at_ = me.time;
    snaps_.clear();
}

void BotReplica::revive() {
    const Snap newest = snaps_.back();
    snaps_ = {newest};
    const bool named = me.shows_name();
    me.respawn_at(newest.place);
    me.set_rotation({0, newest.yaw, 0});
    me.set_visible(true);
    me.show_name(named);
    if (me.habits().shield) me.give_spawn_shield();
}

}  // namespace game
