#pragma once
// Health, armour and breath, and the remedy that the player is using.
#include <string_view>

#include "game/hud/hud_paint.h"

namespace game {

class Player;

struct VitalsView {
    bool alive = true, match_over = false;
    float health = 100, max_health = 100, armor = 0;
    int armor_bars = 3;  // cells of 50 points
    bool tac_sprinting = false;
    float tac_sprint = 1;    // share left while sprinting
    float tac_cooldown = 0;  // share left of the wait
    float speed = 0;         // [m/s] on the ground
    std::string_view state_name;
    float clock = 0;           // [s] on the player's clock
    float since_hit = 99;      // [s]
    float hit_bearing = 0;     // [rad] of the last attacker: 0 ahead, to the right positive
    bool hit_by_self = false;  // no arc points at an attacker
    bool underwater = false, swimming = false;
    float oxygen = 10, oxygen_max = 10;
    bool has_revida = false;
    bool downed = false, syringe_on = false;
    float downed_left = 0, downed_wait = 0;  // [s]
    float syringe_time = 6, downed_time = 20;
};
void fill(VitalsView& view, const Player& player);
void draw_vitals(const HudPaint& hud, Vec2 corner, float width, const VitalsView& vitals);
void draw_underwater(const HudPaint& hud, const VitalsView& vitals);
void draw_bar(const HudPaint& hud, Rect r, float share, Color back, Color front);
Color health_color(float share);

struct HealView {
    bool on = false, plate = false;
    float done = 0;  // share
    int points = 0;
};
void fill(HealView& view, const Player& player);
void draw_healing(const HudPaint& hud, const HealView& heal);

}  // namespace game
