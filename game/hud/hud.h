#pragma once
// The heads-up display. Here stand its update, its repaint as one ordered list, and the calls by which the
// game reports events to the screen; each panel has its file and paints the records of hud_view.h.
#include <string>

#include "engine/ui/control.h"
#include "game/hud/combat_feedback.h"
#include "game/shared/match.h"

namespace game {

class Player;

class Hud : public Control, public HudCalls {
public:
    static constexpr float HUD_SHOW_TIME = 4;  // s that idle panels stay with the clean HUD

    explicit Hud(Player& player) : player(player) { pointer = Pointer::ignored; }
    Player& player;                // with his weapon; outlives the HUD
    int kills = 0, headshots = 0;  // confirmed by his weapon

    // --- reported by the game ------------------------------------------------------------------------------
    void kill_mark(bool headshot, std::string_view weapon, std::string_view victim = {},
                   float dist = -1) override;
    void pickup_flash(std::string_view text, Color color) override;
    void armor_break() override { feedback_->armor_break(); }
    void enemy_downed() override;
    void flash_blind(float seconds) override { feedback_->flash_blind(seconds, *this); }

    static std::string money_str(int amount);

    void enter() override;
    void leave() override;
    void frame(float dt) override;
    void paint(Painter& p) override;

private:
    void _on_hit(bool killed, bool headshot);
    void _update_clean_hud(float dt);
    void throttle(float dt);
    void draw_instruments(const HudPaint& hud);
    void draw_prompts(const HudPaint& hud) const;
    void draw_loading_of(const HudPaint& hud, const ModeHooks& mode);

    HudView view_;
    CombatFeedback* feedback_ = nullptr;
    std::string pickup_text_;
    Color pickup_color_;
    float pickup_left_ = 0;  // s
    float repaint_left_ = 0;
    int64_t last_step_ = 0;
    float last_hit_time_ = -10;  // on the player's clock
    struct Fading {              // of panels that nobody needs now
        float alpha = 1, left = HUD_SHOW_TIME;
        void update(float dt) {
            left -= dt;
            alpha = toward(alpha, left > 0 ? 1.0f : 0.0f, 3 * dt);
        }
    } compass_, gadgets_;
    float last_yaw_ = 0;
    std::string gadget_state_;
    LoadingView loading_;  // its tip and picture stay
};

// hud_fill.cpp: what the panels show of the player now.
void fill_vitals(VitalsView& view, const Player& player);  // in every frame: the heart is heard
void fill_view(HudView& view, const Player& player);       // all of it, for a repaint

}  // namespace game
