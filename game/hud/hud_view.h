#pragma once
// What the HUD shows, as plain records filled anew for each repaint. Every panel can be painted with made-up
// ones.
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/image.h"
#include "engine/tree/placed.h"

namespace game {
using namespace engine;

struct VitalsView {
    bool alive = true;
    float health = 100, max_health = 100, armor = 0;
    int armor_bars = 3;  // cells of 50 points
    bool tac_sprinting = false;
    float tac_sprint = 1;    // share left while sprinting
    float tac_cooldown = 0;  // share left of the wait
    float speed = 0;         // m/s on the ground
    std::string_view state_name;
    float heading = 0;            // degrees from north over east
    float clock = 0;              // the player's own, s
    float since_hit = 99;         // s
    float hit_bearing = 0;        // of the last attacker: 0 ahead, to the right positive, rad
    bool hit_by_himself = false;  // no arc points at him
    bool underwater = false, swimming = false;
    float oxygen = 10, oxygen_max = 10;
    bool has_revida = false;
    bool downed = false, syringe_on = false;
    float downed_left = 0, downed_wait = 0;  // s
    float syringe_time = 6, downed_time = 20;
};

struct HealView {
    bool on = false, plate = false;
    float done = 0;  // share
    int points = 0;
};

struct GadgetView {
    std::string_view item;  // "faca" is the knife
    std::string key;        // label under it
    int count = 1;
    bool active = false;
};

struct WeaponView {
    enum class Hand : uint8_t { gun, knife, grenade } hand = Hand::gun;
    std::string_view name;
    int ammo = 0, magazine = 0, reserve = 0;
    bool automatic = false;  // now
    bool can_be_automatic = false;
    bool has_rarity = false;
    Color rarity;
    TexturePtr portrait;
    int grenades = 0;
    bool endless_grenades = false;
    struct Other {  // the gun slot that is not in hand
        int number = 2;
        std::string_view name;  // empty: no gun
        int ammo = 0, magazine = 0;
    } other;
    std::vector<GadgetView> gadgets;
    bool reloading = false;
    float reload_done = 0;
    float cook_left = -1;  // s

    // --- aim -----------------------------------------------------------------------------------------------
    float ads = 0, spread = 0;  // rad
    bool sprinting = false, scoped = false;
    int optic_zoom = 0;
    bool adjustable = false;  // the "8x"
    int scope_zoom = 8;
    Vec2 kick{0};  // pitch, yaw, rad
    bool uses_breath = false, holding_breath = false, breath_tired = false;
    float breath = 1;  // share
};

struct VehicleView {
    bool driving = false;
    int kmh = 0;
    std::string name;
    float health = 1;
    bool lights = false;
};

struct ObjectiveView {  // on the compass
    bool shown = false;
    float bearing = 0;  // degrees
    Color color{1, 0.85f, 0.3f, 1};
};

struct NetView {
    bool online = false, reconnecting = false;
    int retry_seconds = 0;
    std::string next_host;
    bool next_is_me = false, shows_next = false;
    int ping = -1;  // ms
};

struct LoadingView {
    std::string_view title = {}, tip = {};
    std::string_view doing = {};  // empty: the map
    TexturePtr background = {};
    double clock = 0;  // s
};

struct HudView {
    VitalsView vitals;
    HealView heal;
    WeaponView weapon;
    VehicleView vehicle;
    ObjectiveView objective;
    NetView net;
};

}  // namespace game
