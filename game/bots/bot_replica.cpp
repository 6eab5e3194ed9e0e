// As the replica of somebody whom another machine plays he decides nothing: he is where the last states put him,
// a tenth of a second behind, and shows what they say.
#include <algorithm>

#include "game/bots/bot.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bodies.h"
#include "game/shared/doors.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/combat.h"
#include "game/worldkit/glass_panes.h"

namespace game {
namespace {

constexpr float kRare = 0.2f;        // [s] between states of somebody far away
constexpr float kRareDelay = 0.35f;  // [s]
constexpr float kCatchUp = 0.2f;     // of the time, once he is near again
constexpr double kFresh = 1;         // [s]: a state tells that somebody lives
constexpr size_t kMostSnaps = 16;
constexpr float kJump = 15;      // [m] that nobody runs in a step
constexpr float kFastest = 150;  // [m/s]

}  // namespace

void Bot::net_hide() {
    set_visible(false);
    set_collides(false);
    remote_.seen = false;
}

void Bot::net_push(double at, Vec3 place, float yaw, uint16_t flags, int weapon) {
    auto& snaps = remote_.snaps;
    if (!snaps.empty()) {
        const float since = float(at - snaps.back().at);
        if (since < -1)
            snaps.clear();  // another clock
        else if (since <= 0)
            return;
        remote_.rare = since > kRare ? kRareDelay : std::max(remote_.rare - kCatchUp * since, 0.0f);
    }
    snaps.push_back({at, place, yaw, flags, weapon});
    if (snaps.size() > kMostSnaps) snaps.pop_front();
}

void Bot::replica_step(float dt) {
    time += dt;
    const auto& snaps = remote_.snaps;
    if (snaps.empty()) return;
    const double shown = remote_.shown.step(dt, seconds_now() - kShownLate - remote_.rare);
    const Snap *a = &snaps.back(), *b = a;
    for (size_t i = 1; i < snaps.size(); ++i)
        if (snaps[i].at >= shown) {
            a = &snaps[i - 1], b = &snaps[i];
            break;
        }
    // Of somebody far away each lost state would stop him for half a second: he goes on as he went.
    if (a == b && remote_.rare > 0 && snaps.size() > 1) a = &snaps[snaps.size() - 2];
    float t = b->at <= a->at ? 0 : std::clamp(float((shown - a->at) / (b->at - a->at)), 0.0f, 2.0f);
    if (glm::distance(a->place, b->place) > kFastest * float(b->at - a->at)) t = std::floor(t);  // a jump
    const Vec3 place = lerp(a->place, b->place, t), way = place - feet();
    const float yaw = angle_blend(a->yaw, b->yaw, t);
    const Snap state = *b;  // what it says may empty the list
    if (!vehicle) {
        set_position(place);
        set_rotation({0, yaw, 0});
        if (glm::length(way) > kJump)
            velocity = Vec3(0), cut();
        else
            velocity = way / std::max(dt, 0.001f);
    }
    apply_state(state.flags, state.weapon, dt);
    if (vehicle) vehicle->alive&& alive ? _seat() : puppet_exit_vehicle();
}

void Bot::apply_state(uint16_t flags, int weapon, float dt) {
    remote_.flags = flags;
    const bool lives = flags & NF_ALIVE, aboard = flags & NF_PLANE;
    set_light((flags & NF_LIGHT) && lives && !aboard);
    if (alive && !lives) return puppet_die(!remote_.seen);  // whoever was never seen leaves no body
    if (!alive) {
        if (lives && time - remote_.died_at > 1.5f && seconds_now() - remote_.snaps.back().at < kFresh)
            revive_replica();
        return;
    }
    if (!remote_.seen || aboard != (sky_state == SkyState::PLANE)) {
        remote_.seen = true;
        set_visible(!aboard);
        set_collides(!aboard && !vehicle);
    }
    sky_state = aboard                ? SkyState::PLANE
                : flags & NF_FREEFALL ? SkyState::FREEFALL
                : flags & NF_CHUTE    ? SkyState::CHUTE
                                      : SkyState::NONE;
    if (flags & NF_CHUTE)
        show_canopy();
    else if (canopy_)
        lose_canopy(flags & NF_FREEFALL);
    _set_crouch(flags & NF_CROUCH);
    is_aiming = flags & NF_AIM;
    is_climbing = flags & NF_CLIMB;
    if (is_climbing) GlassPanes::check(feet(), parent());
    open_doors_ahead();
    downed = flags & NF_DOWN;
    take_weapon(weapon);
    glow(flags & NF_HOT);
    footsteps(dt);
    animate(dt);
}

// On his own machine the door through which he runs is open.
void Bot::open_doors_ahead() {
    constexpr float kAhead = 0.25f, kReach = 1.7f, kSeen = 110;  // [s], [m], [m]
    const Vec3 chest = feet() + kUp, way = flat(velocity) * kAhead;
    if (vehicle || glm::length(way) < 0.2f || to_camera() > kSeen) return;
    if (PhysicsWorld::of_current().ray(chest, chest + way, {.mask = collision::doors}))
        Doors::current().open_near(chest, kReach, *this);
}

void Bot::take_weapon(int index) {
    const std::string_view id = WeaponData::from_wire(index);
    if (id == weapon_id || WeaponData::get_def(id).mesh.empty()) return;
    body->_show_knife(id == "faca");
    if (id == "faca")
        weapon_id = id;
    else
        set_weapon(id, "?", chosen_skin(id));
}

// Some outfits glow while their wearer is on a streak, and trail ash as he runs.
void Bot::glow(bool hot) {
    const OutfitDef* it = OUTFITS.find(outfit);
    if (!it || !it->react) return;
    if (hot != remote_.hot || !remote_.sparks) {
        remote_.hot = hot;
        const float energy = Outfits::react_energy(outfit, hot ? 5 : 0);
        for (MeshObject* part : body->find_all<MeshObject>())
            if (part->skeleton()) part->change().params["glow_energy"] = energy;
        if (!remote_.sparks) {
            remote_.sparks = &add(RankRewards::plaxens(it->glow, it->ash ? 30 : 1, 1.2f, 0.05f, 0.5f, -0.6f));
            remote_.sparks->set_position({0, 1.1f, 0});
            remote_.sparks->set_active(false);
        }
    }
    const bool trails = it->ash && hot && glm::length(velocity) > 2;
    if (trails != remote_.sparks->active()) remote_.sparks->set_active(trails);
}

void Bot::puppet_fire(std::span<const Vec3> ends) {
    if (!alive) return;
    last_shot_time = time;
    _play_shot();
    gun_.flash = BotBody::FLASH_TIME;
    body->shot(def->recoil, look_tiro, luck(-kPi, kPi));
    after(*this, 0.05f, [this] { body->hide_flash(); });
    Combat::show_shot(*this, body->muzzle(), ends, look_tiro);
}

void Bot::puppet_die(bool instant) {
    if (instant) remote_.snaps.clear();  // the dead may have been about to return
    if (!alive) return;
    const bool crouched = is_crouching && !downed, in_air = is_skydiving();
    remote_.died_at = time;
    remote_.snaps.clear();
    const bool limp = !instant && collapse();
    sky_state = SkyState::NONE;
    set_inactive();
    if (limp || !(instant || in_air)) fall(limp, crouched, false);
}

void Bot::revive_replica() {
    const Snap newest = remote_.snaps.back();
    remote_.snaps = {newest};
    const bool named = _shows_name;
    respawn_at(newest.place);
    set_rotation({0, newest.yaw, 0});
    set_visible(true);
    show_name(named);
    if (habits().shield) give_spawn_shield();
}

void Bot::puppet_enter_vehicle(VehicleBody& car) { take_seat(car); }

void Bot::puppet_exit_vehicle() {
    if (vehicle) leave_seat();
}

void Bot::net_return() {
    constexpr float kLongAgo = -100;  // [s]
    remote_.died_at = kLongAgo;
}

// The machine that played him is gone, and this one is the host now.
void Bot::net_take_over() {
    if (!puppet) return;
    puppet = false;
    remote_.snaps.clear();
    drop_everything();
    is_aiming = is_climbing = false;
    if (!alive) return;
    if (std::exchange(downed, false)) _set_crouch(false);  // nobody here knows when he would get up
    ammo = def->mag;
    health = std::max(health, 100.0f);
    if (sky_state == SkyState::PLANE) return;  // the mode seats him
    set_visible(true);
    set_collides(!vehicle);
    if (!is_skydiving()) {
        find_footing();
        return cut();
    }
    const bool under_chute = sky_state == SkyState::CHUTE;
    drop_from_sky(Mode::current().clamp_to_map(feet(), PlayerRules::INLAND).value_or(feet()));
    if (under_chute) sky_state = SkyState::CHUTE;
}

void Bot::find_footing() {
    if (!alive || vehicle || is_skydiving()) return;
    const Vec3 ground = nav_closest(feet());
    if (const float above = feet().y - ground.y; above > 3 || above < -1)
        teleport_to(ground + Vec3(0, 0.1f, 0));
}

}  // namespace game
