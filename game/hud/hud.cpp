#include "game/hud/hud.h"

#include "engine/base/clock.h"
#include "engine/base/printf_text.h"
#include "engine/base/prof.h"
#include "engine/scene/resources.h"
#include "game/core/music.h"
#include "game/core/settings.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {

void Hud::enter() {
    fill_parent();
    feedback_ = &add<CombatFeedback>();
    player.weapon->hit_confirmed.connect(*this,
                                         [this](bool killed, bool headshot) { _on_hit(killed, headshot); });
    Match::set_hud(this);
    fill_view(view_, player);
}

void Hud::leave() {
    if (&Match::hud() == this) Match::set_hud(nullptr);
}

void Hud::_on_hit(bool killed, bool headshot) {
    feedback_->hit(killed, headshot);
    if (!killed) return;
    ++kills;
    headshots += headshot;
    if (!Match::mode().exists())
        kill_mark(headshot, player.weapon->def.name);  // in a match the kill feed tells
}

void Hud::kill_mark(bool headshot, std::string_view weapon, std::string_view victim, float dist) {
    feedback_->kill_mark(headshot, weapon, victim, dist);
}

void Hud::pickup_flash(std::string_view text, Color color) {
    pickup_text_ = text;
    pickup_color_ = color;
    pickup_left_ = 1.6f;
}

void Hud::enemy_downed() {
    feedback_->enemy_downed();
    pickup_flash("Inimigo no chao usando a seringa!", {1, 0.65f, 0.3f, 1});
}

std::string Hud::money_str(int amount) {
    std::string digits = std::to_string(std::abs(int64_t(amount)));
    for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(size_t(at), ".");
    return "$ " + digits;
}

void Hud::frame(float dt) {
    pickup_left_ -= dt;
    fill_vitals(view_.vitals, player);
    if (player.last_hit_time != last_hit_time_) {
        last_hit_time_ = player.last_hit_time;
        feedback_->add_blood(player.last_hit_amount);
        view_.vitals.hit_by_himself = glm::distance(player.last_hit_from, player.world_position()) < 0.3f;
    }
    if (!player.alive) feedback_->clear_blood();
    feedback_->update(dt, view_.vitals);
    if (player.alive) _update_clean_hud(dt);
    Music::tension(false);  // only a planted charge makes it hot
    throttle(dt);
}

// A repaint at most every 11 ms, preferably on frames that carry no step.
void Hud::throttle(float dt) {
    repaint_left_ -= dt;
    bool stepped = std::exchange(last_step_, game().step_number()) != game().step_number();
    if (repaint_left_ > 0 || (stepped && repaint_left_ >= -0.012f)) return;
    fill_view(view_, player);
    repaint();
    repaint_left_ = 0.011f;
}

void Hud::_update_clean_hud(float dt) {
    if (!GameSettings::v("hud_clean").flag()) {
        compass_.alpha = gadgets_.alpha = 1;
        return;
    }
    float yaw = player.rotation().y;
    float turned = angle_difference(std::exchange(last_yaw_, yaw), yaw) / std::max(dt, 0.001f);
    if (std::abs(turned) > 1.2f) compass_.left = HUD_SHOW_TIME;

    const Weapon& weapon = *player.weapon;
    std::string state = printf_text("%d|%s|%s|%d|%d", weapon.current, weapon.grenade_kind,
                                    player.is_healing() ? "1" : "0", player.bandages(), player.plates());
    if (state != gadget_state_ || Input::of_current().held("scoreboard")) gadgets_.left = HUD_SHOW_TIME;
    gadget_state_ = std::move(state);
    compass_.update(dt);
    gadgets_.update(dt);
}

void Hud::paint(Painter& p) {
    ProfScope timed("hud");
    const HudPaint hud(p, size());
    if (player.alive) draw_instruments(hud);
    if (feedback_->medal) draw_kill_mark(hud, *feedback_->medal);
    draw_net_status(hud, view_.vitals, view_.net);
    // Markers in the world stand here. Below the loading view come the score table while its key is held,
    // then the mode's own panels, which end with the prompts.
    const ModeHooks& mode = Match::mode();
    if (!mode.exists()) {
        // All performance figures are seven lines.
        float figures = GameSettings::v("show_fps").whole() > 1 ? 10 * float(ui()->font_size(15)) : 0;
        return draw_training(hud, view_.vitals, kills, headshots, figures);
    }
    if (mode.phase == ModeHooks::Phase::LOADING) return draw_loading_of(hud, mode);
    draw_prompts(hud);
}

void Hud::draw_loading_of(const HudPaint& hud, const ModeHooks& mode) {
    if (mode.has_loading_screen()) return;
    if (loading_.tip.empty()) {
        loading_.tip = pick_tip(game().fx_rng);
        loading_.background = load_texture("assets/ui/menu_bg.png");
    }
    loading_.title = mode.mode_id() == "br" ? "BATTLE ROYALE" : "ZONA DE CONTROLE";
    loading_.doing = mode.loading_text();
    loading_.clock = double(Clock::milliseconds()) / 1000;
    draw_loading(hud, loading_);
}

void Hud::draw_instruments(const HudPaint& hud) {
    draw_underwater(hud, view_.vitals);
    feedback_->draw_low_health(hud, view_.vitals);
    draw_scope(hud, view_.weapon);
    feedback_->draw_screen_blood(hud);
    if (view_.vehicle.driving) {
        draw_vehicle(hud, view_.vehicle);
    } else {
        draw_crosshair(hud, view_.weapon, feedback_->marker);
        draw_weapon_panel(hud, view_.weapon, gadgets_.alpha);
    }
    CombatFeedback::draw_damage_direction(hud, view_.vitals);
    draw_compass(hud, view_.vitals.heading, view_.objective, compass_.alpha);
    draw_healing(hud, view_.heal);
    draw_fuse(hud, view_.weapon.cook_left);
}

void Hud::draw_prompts(const HudPaint& hud) const {
    const float s = hud.s;
    if (!interact_text.empty()) {
        float width = hud.width(interact_text, 19, true);
        hud.panel({hud.c.x - width / 2 - 14 * s, hud.c.y + 70 * s, width + 28 * s, 34 * s});
        hud.centered(hud.c.y + 94 * s, interact_text, 19, white(1), true);
    }
    if (pickup_left_ > 0)
        hud.centered(hud.c.y + 140 * s, "+ " + pickup_text_, 18,
                     pickup_color_.with_alpha(clamp01(pickup_left_)), true);
}

}  // namespace game
