#include "game/hud/score_table.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "game/core/teams.h"
#include "game/hud/hud.h"
#include "game/hud/zone_panel.h"
#include "game/player/player.h"
#include "game/shared/bot.h"

namespace game {
namespace {

constexpr Color kOrange{1, 0.62f, 0.2f};
constexpr float kRow = 26, kHeads = 70;  // units

std::string title_of(const Mode& mode, int team) {
    const DuelView* duel = mode.duel_view();
    if (duel && duel->gun_game)
        return printf_text("%s  -  %d abates com cada arma", mode.title(), duel->ladder.kills);
    if (duel) return printf_text("MATA-MATA  -  %d abates vence", duel->kills_to_win);
    if (const BombView* bomb = mode.bomb_view())
        return printf_text("SEU TIME %d  x  %d INIMIGOS   -   round %d", bomb->score[team == 1],
                           bomb->score[team != 1], bomb->round_no);
    if (const ZoneView* zone = mode.zone_view())
        return printf_text("VERDE %s   -   AZUL %s   -   LARANJA %s", ZonePanel::score_str(zone->scores[0]),
                           ZonePanel::score_str(zone->scores[1]), ZonePanel::score_str(zone->scores[2]));
    return std::string(mode.title());
}

void draw_columns(const HudPaint& hud, Rect r, float y, const std::string (&texts)[3],
                  const HudPaint::Text (&looks)[3]) {
    constexpr float kFromRight[] = {290, 200, 110};
    for (int i = 0; i < 3; ++i) {
        HudPaint::Text look = looks[i];
        look.align = Align::center;
        look.width = 90 * hud.s;
        hud.text({r.x + r.w - kFromRight[i] * hud.s, y}, texts[i], look);
    }
}

}  // namespace

void ScoreTable::fill(const Hud& hud) {
    open = Screens::current().is_open(Screen::table);
    if (!open) return;
    const Mode& mode = Mode::current();
    const DuelView* duel = mode.duel_view();
    ranked = duel;
    title = title_of(mode, hud.player.team);
    rows.clear();
    for (const Ref<Fighter>& one : mode.combatants)
        if (one && !has_left(*one))
            rows.push_back({one->display_name, ranked ? white(1) : Teams::color(one->team), one->kills,
                            one->deaths, one->team, one.get() == &hud.player});
    std::ranges::stable_sort(rows, [this](const Row& a, const Row& b) {
        if (!ranked && a.team != b.team) return a.team < b.team;
        return a.kills > b.kills;
    });
    goal = std::max({1, duel ? duel->kills_to_win : 1, rows.empty() ? 0 : rows.front().kills});
}

void ScoreTable::draw(const HudPaint& hud) const {
    if (!open) return;
    const float s = hud.s;
    const float high = std::min((90 + kRow * float(rows.size())) * s, hud.h - 40 * s);
    const Rect r{hud.c.x - WIDTH / 2 * s, std::max((hud.h - high) / 2, 20 * s), WIDTH * s, high};
    hud.settle();  // the table lies over the panels of the match
    hud.p.rect(r, {0.03f, 0.04f, 0.05f, 0.94f});
    hud.p.rect({r.x, r.y, r.w, 4 * s}, kOrange);
    hud.text({r.x + 20 * s, r.y + 40 * s}, title, {24, white(1), true});
    const HudPaint::Text head{15, white(0.6f)};
    draw_columns(hud, r, r.y + kHeads * s, {"ABATES", "MORTES", "A/M"}, {head, head, head});

    float y = r.y + (kHeads + kRow) * s;
    for (size_t i = 0; i < rows.size() && y <= r.y + r.h - 6 * s; ++i, y += kRow * s)
        draw_row(hud, rows[i], int(i) + 1, {r.x, y - 19 * s, r.w, kRow * s});
}

void ScoreTable::draw_row(const HudPaint& hud, const Row& row, int place, Rect r) const {
    constexpr Color kMedals[] = {{1, 0.8f, 0.25f}, {0.78f, 0.8f, 0.85f}, {0.8f, 0.52f, 0.28f}};
    const float s = hud.s, y = r.y + 19 * s;
    if (ranked) hud.p.rect({r.x, r.y, r.w * clamp01(float(row.kills) / float(goal)), r.h}, white(0.05f));
    if (row.me) hud.p.rect(r, kOrange.with_alpha(0.18f));
    if (ranked)
        hud.text({r.x + 20 * s, y}, printf_text("%d", place),
                 {18, place <= 3 ? kMedals[place - 1] : white(0.5f), true});
    hud.text({r.x + (ranked ? 56 : 20) * s, y}, row.name,
             {18, row.color, row.me, Align::left, 280 * s, true});
    draw_columns(hud, r, y,
                 {printf_text("%d", row.kills), printf_text("%d", row.deaths),
                  printf_text("%.1f", float(row.kills) / float(std::max(row.deaths, 1)))},
                 {{18, white(1), true}, {18, white(0.8f)}, {16, white(0.65f)}});
}

}  // namespace game
