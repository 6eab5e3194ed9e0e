#include "game/hud/hud.h"

#include "engine/base/printf_text.h"
#include "engine/base/prof.h"
#include "game/core/settings.h"
#include "game/core/sound/music.h"
#include "game/hud/chat_box.h"
#include "game/hud/match_intro.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/events.h"
#include "game/shared/game_map.h"
#include "game/shared/loading.h"
#include "game/shared/mode_views.h"
#include "game/shared/network.h"
#include "game/shared/notes.h"
#include "game/shared/shop.h"
#include "game/weapons/weapon.h"

namespace game {

void Hud::enter() {
    fill_parent();
    feedback_ = &add<CombatFeedback>();
    player.weapon->hit_confirmed.connect(*this,
                                         [this](bool killed, bool headshot) { _on_hit(killed, headshot); });
    Events& events = Events::current();
    events.hurt.connect(*this, [this](const Hurt& it) {
        if (&it.victim != &player) return;
        feedback_->add_blood(it.amount);
        vitals_.hit_by_self = it.by == &player;
    });
    events.armor_broken.connect(*this, [this](const Hurt& it) {
        if (it.by == &player && &it.victim != &player) armor_break();
    });
    events.downed.connect(*this, [this](const Hurt& it) {
        if (it.by == &player && &it.victim != &player) enemy_downed();
    });
    events.marked.connect(*this, [](const Marker& it) { Pings::current().add(it); });
    HudCalls::make_current();
    if (Graphics::has_display()) warm_scopes();
    fill_all();
}

void Hud::leave() { HudCalls::step_down(); }

void Hud::_on_hit(bool killed, bool headshot) {
    feedback_->hit(killed, headshot);
    if (!killed) return;
    ++kills;
    headshots += headshot;
    if (!Mode::present()) kill_mark(headshot, player.weapon->def.name);  // in a match the kill feed tells
}

void Hud::kill_mark(bool headshot, std::string_view weapon, std::string_view victim, float dist) {
    feedback_->kill_mark(headshot, weapon, victim, dist);
    if (MatchIntro* banner = find<MatchIntro>()) banner->free();  // which stands where the medal does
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

void Hud::mark_view() {
    const auto target = Mode::present() ? Pings::probe(player) : std::nullopt;
    if (target) Events::current().marked({target->pos, target->kind, target->label, player.display_name});
}

void Hud::chat_line(std::string_view who, std::string_view text) {
    if (chat) chat->add_line(who, text);
}

std::string Hud::money_str(int amount) {
    std::string digits = std::to_string(std::abs(int64_t(amount)));
    for (int at = int(digits.size()) - 3; at > 0; at -= 3) digits.insert(size_t(at), ".");
    return "$ " + digits;
}

void Hud::frame(float dt) {
    open_held();
    _intro_tick();
    pickup_left_ -= dt;
    fill(vitals_, player);  // in every frame: the heart is heard
    if (!player.alive) feedback_->clear_blood();
    feedback_->update(dt, vitals_);
    if (player.alive) _update_clean_hud(dt);
    Music::tension(Mode::current().tense && player.alive);
    throttle(dt);
}

// The large map and the table of scores are open for as long as their keys are held.
void Hud::open_held() {
    const Input& input = Input::of_current();
    const Mode& mode = Mode::current();
    const bool plays =
        Mode::present() && mode.state != Mode::State::LOADING && !Screens::current().is_open(Screen::chat);
    map_.set(plays && mode.royale_view() && input.held("map_big"));
    table_.set(plays && !mode.bag_for_score && input.held("scoreboard"));
}

void Hud::_intro_tick() {
    constexpr float kAfter = 1.2f;  // [s] of the match
    const Mode& mode = Mode::current();
    if (intro_done_ || !Mode::present() || mode.state != Mode::State::PLAYING || mode.match_time < kAfter ||
        Loading::present() || !Screens::current().may_draw_hud())
        return;
    intro_done_ = true;
    if (const std::string line = mode.intro_line(); !line.empty())
        MatchIntro::show_on(*this, std::string(mode.title()), GameMap::current().map_name, line);
    if (mode.shows_flight && player.sky_state == SkyState::PLANE) Cameras::current().show_intro();
}

// A repaint at most every 11 ms, preferably on frames that carry no step.
void Hud::throttle(float dt) {
    repaint_left_ -= dt;
    bool stepped = std::exchange(last_step_, game().step_number()) != game().step_number();
    if (repaint_left_ > 0 || (stepped && repaint_left_ >= -0.012f)) return;
    fill_all();
    repaint();
    repaint_left_ = 0.011f;
}

void Hud::fill_all() {
    fill(vitals_, player);
    fill(heal_, player);
    fill(aim_, player);
    fill(weapon_, player);
    fill(vehicle_, player);
    fill(compass_, player);
    fill(sky_, player);
    fill(net_);
    fill(markers_, player);
    for (const auto& panel : panels_) panel->fill(*this);
}

void Hud::_update_clean_hud(float dt) {
    if (!GameSettings::v("hud_clean").flag()) {
        compass_fade_.alpha = gadgets_fade_.alpha = 1;
        return;
    }
    float yaw = player.rotation().y;
    float turned = angle_difference(std::exchange(last_yaw_, yaw), yaw) / std::max(dt, 0.001f);
    if (std::abs(turned) > 1.2f) compass_fade_.left = HUD_SHOW_TIME;

    const Weapon& weapon = *player.weapon;
    std::string state = printf_text("%d|%s|%s|%d|%d", weapon.current, weapon.grenade_kind,
                                    player.is_healing() ? "1" : "0", player.bandages(), player.plates());
    if (state != gadget_state_ || Input::of_current().held("scoreboard")) gadgets_fade_.left = HUD_SHOW_TIME;
    gadget_state_ = std::move(state);
    compass_fade_.update(dt);
    gadgets_fade_.update(dt);
}

void Hud::paint(Painter& p) {
    ProfScope timed("hud");
    const HudPaint hud(p, size());
    // Texts below a shop or the backpack would shine through.
    const Screens& screens = Screens::current();
    const bool covered = !screens.may_draw_hud();
    if (player.alive && !covered) draw_instruments(hud);
    if (player.alive && covered && screens.may_walk()) {  // the player walks on, and may be shot at
        feedback_->draw_low_health(hud, vitals_);
        feedback_->draw_screen_blood(hud);
        CombatFeedback::draw_damage_direction(hud, vitals_);
    }
    if (!covered) {
        if (feedback_->medal) draw_kill_mark(hud, *feedback_->medal);
        feedback_->draw_armor_break(hud);
        draw_markers(hud, markers_);
    }
    if (const MatchIntro* banner = find<MatchIntro>()) hud.take(banner->band());
    for (const Ref<Control>& note : Notes::current().all)
        if (note && note->visible_on_screen()) hud.take(note->screen_rect());
    if (chat) chat->draw(hud);
    draw_net_status(hud, vitals_, net_);
    if (Mode::current().state == Mode::State::LOADING) {
        if (Loading::present()) return;
        fill(loading_, game().fx_rng);
        return draw_loading(hud, loading_);
    }
    if (covered) return;
    for (const auto& panel : panels_) panel->draw(hud);
    if (Mode::present() && screens.may_draw_texts()) draw_prompts(hud);
}

void Hud::draw_instruments(const HudPaint& hud) {
    draw_underwater(hud, vitals_);
    feedback_->draw_low_health(hud, vitals_);
    draw_scope(hud, aim_);
    feedback_->draw_screen_blood(hud);
    if (vehicle_.driving) {
        draw_vehicle(hud, vehicle_);
    } else if (!sky_.opening) {
        draw_crosshair(hud, aim_, feedback_->marker);
        draw_weapon_panel(hud, weapon_, gadgets_fade_.alpha);
    }
    CombatFeedback::draw_damage_direction(hud, vitals_);
    draw_compass(hud, compass_, compass_fade_.alpha);
    draw_healing(hud, heal_);
    draw_fuse(hud, weapon_.cook_left);
    draw_sky_prompts(hud, sky_);
}

void Hud::draw_prompts(const HudPaint& hud) const {
    const float s = hud.s;
    if (!interact_text.empty()) {
        const float width = hud.width(interact_text, 19, true);
        const Rect box{hud.c.x - width / 2 - 14 * s, hud.c.y + 70 * s, width + 28 * s, 34 * s};
        hud.stand(HudColumn::under_crosshair, Weight::state, box, [&hud, box, text = interact_text](float) {
            hud.panel(box);
            hud.centered(box.y + 24 * hud.s, text, 19, white(1), true);
        });
    }
    if (pickup_left_ > 0)
        hud.tell(HudColumn::under_crosshair, Weight::news, "+ " + pickup_text_,
                 {18, pickup_color_.with_alpha(clamp01(pickup_left_)), true});
}

}  // namespace game
