#pragma once
// What a fighter is seen doing. The player and the bots keep it up to date; the kill cam's recorder, the
// spectator and the network copy it whole.
#include <cstdint>
#include <string>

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
    bool flashlight_on = false, night_vision_on = false;
    float aim_pitch = 0;         // [rad], upward
    float last_shot_time = -10;  // [s] on the fighter's own clock
    int streak = 0;              // kills without dying

    // In hand: "faca" and "granada" too.
    std::string weapon_id, optic, gun_skin;
    bool reloading = false;
};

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
};
inline constexpr int HOT_STREAK = 3;

constexpr uint16_t net_flags(const Doing& it) {
    const bool low = it.is_crouching || it.is_prone || it.is_working;
    int flags = it.alive * NF_ALIVE | low * NF_CROUCH | it.is_aiming * NF_AIM |
                (it.flashlight_on && it.alive) * NF_LIGHT | (it.streak >= HOT_STREAK) * NF_HOT |
                it.downed * NF_DOWN | it.is_climbing * NF_CLIMB;
    if (it.sky_state != SkyState::NONE) flags |= NF_PLANE << (int(it.sky_state) - 1);
    return uint16_t(flags);
}

}  // namespace game
