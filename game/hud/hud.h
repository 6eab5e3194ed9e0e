#pragma once
// The heads-up display. Here stand its update, its repaint as one ordered list, and the calls by which the game
// reports to the screen. Each panel has a header and a source of its own.
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/control.h"
#include "game/hud/combat_feedback.h"
#include "game/hud/compass.h"
#include "game/hud/loading_view.h"
#include "game/hud/net_status.h"
#include "game/hud/panel.h"
#include "game/hud/sky_prompts.h"
#include "game/hud/vehicle_panel.h"
#include "game/hud/weapon_panel.h"
#include "game/hud/world_markers.h"
#include "game/shared/hud_calls.h"
#include "game/shared/screens.h"

namespace game {

class ChatBox;
class Player;

class Hud : public Control, public HudCalls {
public:
    // [s] that panels stay after their last change, where the player has chosen the clean HUD
    static constexpr float HUD_SHOW_TIME = 4;

    explicit Hud(Player& player) : player(player) { pointer = Pointer::ignored; }
    Player& player;                // with the weapon; outlives the HUD
    int kills = 0, headshots = 0;  // as the player's weapon has confirmed them
    ChatBox* chat = nullptr;       // only online; stands above the backpack

    // Painted after the soldier's own panels, in the order in which they were added.
    template <class P>
    P& add_panel() {
        auto made = std::make_unique<P>();
        P& it = *made;
        panels_.push_back(std::move(made));
        return it;
    }

    // --- reported by the game ------------------------------------------------------------------------------
    void kill_mark(bool headshot, std::string_view weapon, std::string_view victim = {},
                   float dist = -1) override;
    void pickup_flash(std::string_view text, Color color) override;
    void armor_break() override { feedback_->armor_break(); }
    void enemy_downed() override;
    void flash_blind(float seconds) override { feedback_->flash_blind(seconds, *this); }
    void mark_view() override;
    void chat_line(std::string_view who, std::string_view text) override;

    static std::string money_str(int amount);

    void enter() override;
    void leave() override;
    void step(float dt) override { Pings::current().tick(dt); }
    void frame(float dt) override;
    void paint(Painter& p) override;

private:
    void _on_hit(bool killed, bool headshot);
    void _update_clean_hud(float dt);
    void _intro_tick();
    void open_held();
    void throttle(float dt);
    void draw_instruments(const HudPaint& hud);
    void draw_prompts(const HudPaint& hud) const;
    void fill_all();

    // The soldier's own panels.
    VitalsView vitals_;
    HealView heal_;
    AimView aim_;
    WeaponView weapon_;
    VehicleView vehicle_;
    CompassView compass_;
    SkyView sky_;
    NetView net_;
    LoadingView loading_;
    MarkersView markers_;
    std::vector<std::unique_ptr<HudPanel>> panels_;
    OpenScreen map_{Screen::map}, table_{Screen::table};

    CombatFeedback* feedback_ = nullptr;
    std::string pickup_text_;
    Color pickup_color_;
    float pickup_left_ = 0;  // [s]
    float repaint_left_ = 0;
    int64_t last_step_ = 0;
    bool intro_done_ = false;
    struct Fading {  // of panels that are not needed now
        float alpha = 1, left = HUD_SHOW_TIME;
        void update(float dt) {
            left -= dt;
            alpha = toward(alpha, left > 0 ? 1.0f : 0.0f, 3 * dt);
        }
    } compass_fade_, gadgets_fade_;
    float last_yaw_ = 0;
    std::string gadget_state_;
};

}  // namespace game
