#pragma once
// How the HUD answers combat: blood at the edges, the arc toward an attacker, the vignette with its
// heartbeat, the broken shield, the white of a flash.
#include <optional>
#include <vector>

#include "engine/scene/sound.h"
#include "engine/ui/control.h"
#include "game/hud/aim.h"
#include "game/hud/kill_medal.h"
#include "game/hud/vitals.h"

namespace game {

class CombatFeedback : public Object {  // a child of the HUD; its sounds hang under it
public:
    static constexpr float BLOOD_TIME = 3.2f;  // [s]
    static constexpr size_t MOST_BLOOD = 22;
    static constexpr float LOW_HEALTH = 35;
    static constexpr float ARMOR_BREAK_TIME = 0.55f;

    HitMarker marker;
    std::optional<KillMedal> medal;
    float armor_break_left = 0;

    void hit(bool killed, bool headshot);
    void kill_mark(bool headshot, std::string_view weapon, std::string_view victim, float dist);
    void armor_break();
    void enemy_downed();
    void flash_blind(float seconds, Control& over);
    void add_blood(float amount);
    void clear_blood() { blood_.clear(); }
    void update(float dt, const VitalsView& vitals);

    static float low_health_k(const VitalsView& vitals);           // 0 healthy, 1 nearly gone
    static float heart_rate(float k) { return 1.1f + 0.65f * k; }  // beats a second

    void draw_low_health(const HudPaint& hud, const VitalsView& vitals) const;
    void draw_screen_blood(const HudPaint& hud) const;
    static void draw_damage_direction(const HudPaint& hud, const VitalsView& vitals);
    void draw_armor_break(const HudPaint& hud) const;

private:
    struct Splat {
        Vec2 pos;  // shares of the screen
        float size, rot, t, a;
    };
    SoundPlayer& player(SoundPlayer*& held, float volume_db);
    std::vector<Splat> blood_;
    int streak_ = 0;
    double last_kill_ = -100;  // [s] of running time: streaks go on in a pause
    SoundPlayer *kill_sound_ = nullptr, *crack_ = nullptr, *down_ = nullptr, *heart_ = nullptr,
                *ring_ = nullptr;
    Ref<Control> flash_;
    Running flash_fade_;
};

}  // namespace game
