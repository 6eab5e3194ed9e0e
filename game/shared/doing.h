#pragma once
// What a fighter is seen doing. The player and the bots keep it up to date; the kill cam's recorder, the
// spectator and the network copy it whole.
#include <cstdint>
#include <string>

#include "engine/base/math.h"
#include "game/shared/posture.h"

namespace game {

enum class MoveState : uint8_t { NORMAL, SLIDING, MANTLING, ZIPLINE, VEHICLE };  // the numbers travel
enum class SkyState : uint8_t { NONE, PLANE, FREEFALL, CHUTE };

struct Doing {
    bool alive = true, downed = false;
    MoveState state = MoveState::NORMAL;
    SkyState sky_state = SkyState::NONE;
    bool is_crouching = false, is_prone = false;
    bool is_climbing = false;  // climbs over a ledge, a ladder or a rock face
    bool is_aiming = false;
    bool is_working = false;  // plants or defuses the charge
    bool swimming = false, underwater = false;
    float lean = 0;  // round a corner: -1 left to 1 right
    bool flashlight_on = false, night_vision_on = false;
    float aim_pitch = 0;         // [rad], upward
    float last_shot_time = -10;  // [s] on the fighter's own clock
    int streak = 0;              // kills without dying

    // In hand: "faca" and "granada" too.
    std::string weapon_id, optic, gun_skin;
    bool reloading = false, silenced = false;
};

constexpr Posture posture_of(const Doing& it) {
    if (it.state == MoveState::VEHICLE) return Posture::sits;
    if (it.sky_state == SkyState::FREEFALL) return Posture::falls;
    if (it.sky_state == SkyState::CHUTE || it.state == MoveState::ZIPLINE) return Posture::hangs;
    if (it.downed) return Posture::wounded;
    if (it.swimming) return it.underwater ? Posture::dives : Posture::swims;
    if (it.is_climbing && !it.is_crouching) return Posture::climbs;  // into a low gap one ducks
    if (it.is_prone) return Posture::lies;
    return it.is_crouching || it.is_working ? Posture::crouches : Posture::stands;
}
constexpr Shape shape_of(const Doing& it) { return shape_of(posture_of(it)); }

// From the feet to the eyes, for a body that faces that way.
inline engine::Vec3 eyes_of(const Doing& it, float yaw) {
    return engine::from_yaw(yaw) * shape_of(it).leaning(it.lean);
}

// The same in a few bits, as messages carry it.
enum : uint16_t {
    NF_ALIVE = 1,
    NF_CROUCH = 2,
    NF_PLANE = 4,
    NF_FREEFALL = 8,
    NF_CHUTE = 16,
    NF_AIM = 32,
    NF_LIGHT = 64,
    NF_HOT = 128,
    NF_DOWN = 256,
    NF_CLIMB = 512,
    NF_LEAN_LEFT = 1024,
    NF_LEAN_RIGHT = 2048,
    NF_LIE = 4096,
    NF_SWIM = 8192,
    NF_DIVE = 16384,
    NF_SILENCED = 32768,
    NF_HANG = NF_LEAN_LEFT | NF_LEAN_RIGHT,  // nobody leans both ways: on a cable or a rope
};
inline constexpr int HOT_STREAK = 3;

constexpr uint16_t net_flags(const Doing& it) {
    constexpr float kLeans = 0.35f;  // with less the head is hardly beside the body
    const bool low = it.is_crouching || it.is_prone || it.is_working, rides = it.state == MoveState::ZIPLINE;
    int flags = it.alive * NF_ALIVE | low * NF_CROUCH | it.is_aiming * NF_AIM |
                (it.flashlight_on && it.alive) * NF_LIGHT | (it.streak >= HOT_STREAK) * NF_HOT |
                it.downed * NF_DOWN | it.is_climbing * NF_CLIMB | rides * NF_HANG | it.is_prone * NF_LIE |
                it.swimming * NF_SWIM | it.underwater * NF_DIVE | it.silenced * NF_SILENCED;
    if (it.lean < -kLeans) flags |= NF_LEAN_LEFT;
    if (it.lean > kLeans) flags |= NF_LEAN_RIGHT;
    if (it.sky_state != SkyState::NONE) flags |= NF_PLANE << (int(it.sky_state) - 1);
    return uint16_t(flags);
}

// What the flags say of how a fighter holds itself and of its gun. Any flags may come: of those that exclude each other
// one counts.
constexpr void take_flags(Doing& it, uint16_t flags) {
    const auto has = [flags](int flag) { return (flags & flag) == flag; };
    it.sky_state = has(NF_PLANE)      ? SkyState::PLANE
                   : has(NF_FREEFALL) ? SkyState::FREEFALL
                   : has(NF_CHUTE)    ? SkyState::CHUTE
                                      : SkyState::NONE;
    it.downed = has(NF_DOWN);
    it.swimming = has(NF_SWIM) && !it.downed;
    it.underwater = has(NF_DIVE);
    it.is_climbing = has(NF_CLIMB);
    it.is_prone = has(NF_LIE) && !it.swimming;
    it.is_crouching = has(NF_CROUCH) && !it.is_prone && !it.swimming;
    if (it.state != MoveState::VEHICLE) it.state = has(NF_HANG) ? MoveState::ZIPLINE : MoveState::NORMAL;
    it.lean = has(NF_HANG) || it.is_prone ? 0 : float(has(NF_LEAN_RIGHT)) - float(has(NF_LEAN_LEFT));
    it.is_aiming = has(NF_AIM), it.silenced = has(NF_SILENCED);
}

}  // namespace game
