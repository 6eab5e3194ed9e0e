#include "game/hud/vitals.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "game/player/player.h"
#include "game/shared/mode.h"

namespace game {

Color health_color(float share) {
    return share > 0.5f    ? Color{0.4f, 0.92f, 0.5f, 1}
           : share > 0.25f ? Color{1, 0.8f, 0.3f, 1}
                           : Color{1, 0.3f, 0.25f, 1};
}

void draw_bar(const HudPaint& hud, Rect r, float share, Color back, Color front) {
    hud.p.rect(r, back);
    hud.p.rect({r.x, r.y, r.w * clamp01(share), r.h}, front);
}

void fill(VitalsView& it, const Player& me) {
    it.alive = me.alive;
    it.match_over = Mode::current().state == Mode::State::ENDED;
    it.health = me.health;
    it.max_health = me.max_health;
    it.armor = me.armor;
    it.armor_bars = Mode::current().armor_bars;
    it.tac_sprinting = me.is_tac_sprinting;
    it.tac_sprint = me.tac_sprint_timer / Player::TAC_SPRINT_TIME;
    it.tac_cooldown = me.tac_sprint_cooldown / Player::TAC_SPRINT_COOLDOWN;
    it.speed = glm::length(flat(me.velocity));
    it.state_name = me.get_state_name();
    it.clock = me.time;
    it.since_hit = me.time - me.last_hit_time;
    Vec3 attacker = me.world().inverse()(me.last_hit_from);
    it.hit_bearing = yaw_front({attacker.x, 0, -attacker.z});
    it.underwater = me.underwater;
    it.swimming = me.swimming;
    it.oxygen = me.oxygen;
    it.has_revida = me.has_revida && Mode::current().tokens_work();
    it.downed = me.downed;
    it.syringe_on = me.syringe_on;
    it.downed_left = me.downed_left;
    it.downed_wait = me.downed_wait;
    it.syringe_time = Player::SYRINGE_TIME;
    it.downed_time = Player::DOWNED_WAIT;
}

void draw_vitals(const HudPaint& hud, Vec2 corner, float width, const VitalsView& it) {
    const float s = hud.s;
    float cell = width / float(it.armor_bars);
    for (int i = 0; i < it.armor_bars; ++i)
        draw_bar(hud, {corner.x + float(i) * cell, corner.y, cell - 4 * s, 10 * s},
                 (it.armor - 50 * float(i)) / 50, black(0.5f), {0.35f, 0.68f, 1, 1});

    float health = it.health / std::max(it.max_health, 1.0f);
    Rect bar{corner.x, corner.y + 16 * s, width, 18 * s};
    draw_bar(hud, bar, health, black(0.55f), health_color(health));
    hud.text({bar.x + 6 * s, bar.y + 14 * s}, std::to_string(int(std::ceil(it.health))),
             {14, black(0.8f), true});

    const Color gold{1, 0.8f, 0.2f, 1};
    Rect sprint{corner.x, corner.y + 40 * s, width, 5 * s};
    if (it.tac_sprinting)
        draw_bar(hud, sprint, it.tac_sprint, black(0.45f), gold);
    else if (it.tac_cooldown > 0)
        draw_bar(hud, sprint, 1 - it.tac_cooldown, black(0.45f), {0.6f, 0.6f, 0.6f, 1});
    else
        draw_bar(hud, sprint, 1, black(0.45f), gold.with_alpha(0.55f));
}

void fill(HealView& it, const Player& me) {
    it.on = me.is_healing();
    it.plate = me.heal_kind == "plate";
    it.done = 1 - me.heal_timer / std::max(me.heal_total, 0.01f);
    const float cures = me.heal_kind == "medkit" ? me.max_health - me.health : Player::BANDAGE_HEAL;
    it.points = int(std::ceil(it.plate ? Player::PLATE_ARMOR : cures));
}

void draw_healing(const HudPaint& hud, const HealView& heal) {
    if (!heal.on) return;
    Color color = heal.plate ? Color{0.4f, 0.7f, 1, 1} : Color{0.45f, 1, 0.55f, 1};
    hud.progress(hud.c, 30 * hud.s, heal.done, color, 4 * hud.s, 6 * hud.s, black(0.45f));
    hud.tell(HudColumn::under_crosshair, Weight::state,
             printf_text(heal.plate ? "VESTINDO PLACA  +%d" : "CURANDO  +%d", heal.points),
             {18, color, true, hud.c.y + 62 * hud.s});
}

void draw_underwater(const HudPaint& hud, const VitalsView& it) {
    const float s = hud.s;
    if (it.underwater) {
        hud.p.rect({0, 0, hud.w, hud.h}, {0.03f, 0.2f, 0.22f, 0.42f});
        // Frames of whole pixels, each fainter than the one around it: no line or edge shows between them.
        constexpr int kFrames = 6;
        const float wide = std::round(0.02f * hud.h);
        for (int i = 0; i < kFrames; ++i)
            hud.p.rect_outline(Rect{0, 0, hud.w, hud.h}.grown(-float(i) * wide),
                               {0, 0.05f, 0.07f, 0.06f * float(kFrames - i) / kFrames}, wide);
    }
    if (!it.swimming) return;
    if (it.oxygen < it.oxygen_max - 0.05f) {
        const Rect bar{hud.c.x - 100 * s, hud.h - 150 * s, 200 * s, 7 * s};
        const float share = it.oxygen / it.oxygen_max;
        hud.stand(HudColumn::under_crosshair, Weight::danger, {bar.x, bar.y - 22 * s, bar.w, 30 * s},
                  [&hud, bar, share](float) {
                      draw_bar(hud, bar, share, white(0.18f),
                               share > 0.25f ? Color{0.45f, 0.85f, 1, 1} : Color{1, 0.35f, 0.3f, 1});
                      hud.centered(bar.y - 9 * hud.s, share > 0 ? "FOLEGO" : "AFOGANDO!", 14, white(0.9f));
                  });
    } else if (!it.underwater) {
        hud.tell(HudColumn::under_crosshair, Weight::hint, "[C] MERGULHAR",
                 {15, white(0.7f), false, hud.h - 140 * s});
    }
}

}  // namespace game
