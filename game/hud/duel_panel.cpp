#include "game/hud/duel_panel.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/hud/hud.h"
#include "game/hud/kill_feed_lines.h"
#include "game/player/player.h"

namespace game {
namespace {

constexpr Color kGold{1, 0.85f, 0.4f};

}  // namespace

void DuelPanel::fill(const Hud& hud) {
    MatchPanel::fill(hud);
    const Mode& mode = Mode::current();
    if (const DuelView* view = mode.duel_view()) duel = *view;
    leads = duel.leader && duel.leader.get() == &hud.player;
    leader = duel.leader ? duel.leader->display_name : "";
    playing = mode.state == Mode::State::PLAYING;
    since_spawn = mode.match_time - duel.spawned_at;
    shield_left = hud.player.shield_left();
    game::fill(map, hud.player);
}

void DuelPanel::draw(const HudPaint& hud) const {
    draw_scores(hud);
    draw_goal(hud);
    draw_local_map(hud, map, kSmallMap);
    draw_squad(hud, squad, kSmallMap);
    draw_hints(hud);
    draw_kill_feed(hud, feed);
}

void DuelPanel::draw_scores(const HudPaint& hud) const {
    const float s = hud.s, wide = 210 * s, most = float(std::max(duel.score_max, 1));
    const float apart = 35 * s;  // of each from the middle
    draw_score(hud, {hud.c.x - apart - wide, 52 * s, wide, 34 * s},
               {.label = printf_text("VOCE  -  %dº", duel.place),
                .score = printf_text("%d", duel.score),
                .share = float(duel.score) / most,
                .color = {1, 0.62f, 0.2f},
                .score_size = 22,
                .mine = true});
    hud.centered(77 * s, clock_text(duel.time_left), 20, {1, 0.9f, 0.5f}, true);
    if (leader.empty()) return;
    const int score = leads ? duel.score : duel.leader_score;
    draw_score(hud, {hud.c.x + apart, 52 * s, wide, 34 * s},
               {.label = leads ? "VOCE LIDERA" : Accents::fix("LIDER: ") + to_upper(leader),
                .score = printf_text("%d", score),
                .share = float(score) / most,
                .color = leads ? Color{0.4f, 0.85f, 0.45f} : Color{0.85f, 0.3f, 0.3f},
                .score_size = 22,
                .typed = !leads});
}

void DuelPanel::draw_goal(const HudPaint& hud) const {
    const float s = hud.s;
    const auto tell = [&hud](Weight weight, std::string_view text, HudPaint::Line look) {
        hud.tell(HudColumn::under_clock, weight, text, look);
    };
    if (!duel.gun_game)
        return tell(Weight::state,
                    printf_text("MATA-MATA  -  cada um por si  -  %d abates vence", duel.kills_to_win),
                    {15, white(0.75f)});
    const DuelView::Ladder& it = duel.ladder;
    tell(Weight::state,
         printf_text("ARMA %d DE %d:  %s   (%d/%d abates)", std::min(it.lvl + 1, it.steps), it.steps,
                     to_upper(it.weapon), it.n, it.kills),
         {17, kGold, true});
    if (!it.next.empty()) tell(Weight::hint, "Proxima: " + it.next, {14, white(0.65f), false, 128 * s});
}

void DuelPanel::draw_hints(const HudPaint& hud) const {
    if (alive) {
        if (shop.near && since_spawn < SHOP_HINT) draw_shop_key(hud, "[N] Trocar armas");
        if (shield_left > 0)
            hud.tell(HudColumn::under_crosshair, Weight::state,
                     printf_text("PROTEGIDO %.1fs  (atirar tira a protecao)", shield_left),
                     {18, {0.45f, 0.85f, 1}, true, 0.62f * hud.h});
    } else if (playing) {  // after the countdown only the kill cam is left
        hud.tell(HudColumn::for_the_dead, Weight::state,
                 duel.respawn_timer > 0 ? printf_text("Renasce em %d...", int(std::ceil(duel.respawn_timer)))
                 : GameInputSounds::fingers_active() ? "[TOQUE] Renascer"
                                                     : "[ESPACO] Renascer",
                 {26, kGold, true});
    }
}

}  // namespace game
