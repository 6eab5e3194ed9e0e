/*
 * Shows a bomb round on the HUD in two steps. fill() copies what is needed from the mode, the
 * player, the fighters and the map into the panel's members, and draw() then paints from those
 * members without changing them. What the player may not know is held back while filling: the
 * charge's place goes through known_charge(), and the health of remote fighters is replaced by a
 * full share. The drawing methods branch on the phase and bomb_state strings, so these must match
 * the words the mode writes.
 */
#include "game/hud/bomb_panel.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/core/teams.h"
#include "game/hud/hud.h"
#include "game/hud/kill_feed_lines.h"
#include "game/player/player.h"
#include "game/shared/bot.h"
#include "game/shared/network.h"

namespace game {
namespace {

constexpr Color BOMB_MINE = Teams::BOMB_MINE, BOMB_ENEMY = Teams::BOMB_ENEMY;
constexpr Color kGold{1, 0.85f, 0.4f}, kCharge{1, 0.4f, 0.25f};
constexpr float kNameLines[] = {3, -6, 12, -15, 21};
constexpr float kTop = 46, kBoxWidth = 74, kBoxHeight = 44;  // units

}  // namespace

// The order matters: bomb and team must be set before fill_sides() sorts the fighters and before
// fill_map() asks known_charge(), as both read them. If the mode has no bomb view, bomb keeps its
// former content.
void BombPanel::fill(const Hud& hud) {
    MatchPanel::fill(hud);
    const Mode& mode = Mode::current();
    if (const BombView* view = mode.bomb_view()) bomb = *view;
    team = hud.player.team;
    playing = mode.state == Mode::State::PLAYING;
    carries = bomb.bomb_carrier && bomb.bomb_carrier.get() == &hud.player;
    clock = hud.player.time;
    fill_sides(hud);
    fill_map(hud);
}

// Rebuilds both lists from the mode's fighters, skipping empty references. On a dedicated server
// the local player is left out as well.
void BombPanel::fill_sides(const Hud& hud) {
    own.clear();
    others.clear();
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one) continue;
        const bool me = one.get() == &hud.player, mine = one->team == team;
        if (me && Network::current().dedicated()) continue;
        const auto* bot = dynamic_cast<const BotSoldier*>(one.get());
        const bool remote = bot && bot->puppet;  // the health of fighters of other machines is not known
        // The carrier is marked on the player's own side only, so the other side's roster does not
        // give it away. The divisor is at least 1, which avoids dividing by zero: 75 of 100 gives
        // a share of 0.75.
        Member member{one->display_name, one->alive, me, mine && bomb.bomb_carrier == one,
                      remote ? 1 : one->health / std::max(one->max_health, 1.0f)};
        std::vector<Member>& side = mine ? own : others;
        // The player goes to the front of the list, and the roster draws the front entry nearest
        // to the score box.
        side.insert(me ? side.begin() : side.end(), std::move(member));
    }
}

void BombPanel::fill_map(const Hud& hud) {
    const GameMap& map = GameMap::current();
    // The namespace is spelled out because the member fill() would otherwise hide the free
    // function of that name.
    game::fill(people, hud.player);
    map_name = map.map_name;
    map_half = map.half;
    map_picture = map.minimap_texture;
    callouts = map.pois;
    sites.clear();
    // A map without a bomb plan leaves sites empty, since the entries of the previous fill were
    // cleared just before.
    if (const BombPlan* plan = map.bomb_plan())
        for (const auto& [letter, site] : plan->sites) sites[letter] = site.center;
    charge = known_charge();
}

// Defenders learn where the charge is once it is planted.
Vec3 BombPanel::known_charge() const {
    // A planted charge is known to both sides, so this test precedes the one that sends defenders
    // away with kNowhere. Attackers also learn where it lies on the ground or, failing that, where
    // its carrier stands.
    if (bomb.bomb_state == "plantada") return bomb.bomb_pos;
    if (!attacks()) return kNowhere;
    if (bomb.bomb_state == "chao") return bomb.bomb_pos;
    return bomb.bomb_carrier ? bomb.bomb_carrier->world_position() : kNowhere;
}

void BombPanel::draw(const HudPaint& hud) const {
    draw_scores(hud);
    draw_status(hud);
    draw_action(hud);
    draw_banner(hud);
    // Not shown in the phase "fim", when draw_banner() has the say, nor while the match is not
    // being played.
    if (!alive && bomb.phase != "fim" && playing)
        hud.tell(HudColumn::for_the_dead, Weight::state, "Voce morreu  -  volta no proximo round",
                 {22, kGold, true});
    draw_map(hud);
    draw_squad(hud, squad, MAP);
    if (shop.near) draw_shop_key(hud, "[N] Loja");
    if (alive && carries) {
        const Vec2 at = _mm_origin(hud, MAP) + Vec2(0, -12 * hud.s);
        hud.take({at.x, at.y - 18 * hud.s, 40 * hud.s, 20 * hud.s});
        hud.text(at, "C4", {20, kCharge, true});
    }
    draw_kill_feed(hud, feed);
    draw_money(hud, shop.money);
}

void BombPanel::draw_scores(const HudPaint& hud) const {
    // The clock box is 120 units wide around the screen's centre, from -60 to 60. The 74 unit
    // score boxes adjoin it, from -134 to -60 and from 60 to 134, with the player's side on the
    // left.
    const float s = hud.s, left = hud.c.x - 60 * s, top = kTop * s;
    draw_side(hud, team, left - kBoxWidth * s, BOMB_MINE);
    // Gives the other side only because teams are numbered 0 and 1.
    draw_side(hud, 1 - team, left + 120 * s, BOMB_ENEMY);
    hud.panel({left, top, 120 * s, kBoxHeight * s});
    const Color color = bomb.phase == "plantada" ? Color{1, 0.3f, 0.25f}
                        : bomb.phase == "compra" ? Color{0.6f, 0.9f, 1}
                                                 : white(1);
    hud.centered(top + 31 * s, clock_text(bomb.phase_t), 26, color, true);
    std::string round = printf_text("ROUND %d  -  %s", bomb.round_no, map_name);
    // Too long a map name would run under the score boxes, so the line then falls back to the
    // round number alone.
    if (hud.width(round, 13, true) > 120 * s)
        round = printf_text("ROUND %d", bomb.round_no);  // between the sides
    hud.tell(HudColumn::under_clock, Weight::state, round, {13, white(0.7f), true});
}

void BombPanel::draw_side(const HudPaint& hud, int side, float x, Color color) const {
    const float s = hud.s, top = kTop * s;
    const Rect r{x, top, kBoxWidth * s, kBoxHeight * s};
    hud.panel(r);
    hud.take({r.x, r.y + r.h, r.w, 16 * s});
    hud.p.rect({r.x + 2, r.y + 2, r.w - 4, 3 * s}, color);
    hud.text({x, top + 35 * s}, printf_text("%d", bomb.score[side == 1]),
             {30, white(1), true, Align::center, r.w});
    hud.text({x, top + 58 * s}, side == bomb.attackers ? "ATAQUE" : "DEFESA",
             {11, color.with_alpha(0.95f), true, Align::center, r.w});
    _draw_bomb_roster(hud, side == team, x, color);
}

void BombPanel::_draw_bomb_roster(const HudPaint& hud, bool mine, float x, Color color) const {
    const float s = hud.s, top = kTop * s, pitch = 42 * s;
    const std::vector<Member>& side = mine ? own : others;
    for (size_t i = 0; i < side.size(); ++i) {
        const Member& it = side[i];
        // Both rosters grow away from the clock. With s = 1 the own boxes start at x - 42, x - 84
        // and so on, the others at x + 78, x + 120. Boxes of 38 in steps of 42 leave gaps of 4.
        const float left = mine ? x - float(i + 1) * pitch : x + (kBoxWidth + 4) * s + float(i) * pitch;
        const Rect r{left, top, 38 * s, kBoxHeight * s};
        hud.panel(r);
        if (it.alive) hud.p.rect(r.grown(-1), color.with_alpha(0.28f));
        if (it.alive && it.me) hud.p.rect_outline(r, white(0.75f), 1.5f);
        const std::string letter = to_upper(first_letters(it.name, 1));
        const float mark = it.carrier ? hud.width("C4", 10, true) + 3 * s : 0;  // no accent lies on it
        // Narrows the space in which the letter is centred until its right edge stays clear of the
        // mark. With a box of 38, a mark of 15 and a letter of 16, room is min(38, 2 * 23 - 16) =
        // 30, so the letter spans 7 to 23, just where the mark's share begins. Without a mark the
        // full 38 remains.
        const float room = std::min(r.w, 2 * (r.w - mark) - hud.width(letter, 22, true, true));
        hud.text({r.x, top + 28 * s}, letter,
                 {22, white(it.alive ? 1 : 0.28f), true, Align::center, room, true});
        if (!it.alive) {
            const Rect x_mark = r.grown(-8 * s);
            const Vec2 a{x_mark.x, x_mark.y}, b{x_mark.x + x_mark.w, x_mark.y + x_mark.h};
            hud.p.line(a, b, {1, 0.3f, 0.25f, 0.9f}, 2 * s);
            hud.p.line({b.x, a.y}, {a.x, b.y}, {1, 0.3f, 0.25f, 0.9f}, 2 * s);
        } else if (mine) {
            draw_bar(hud, {r.x + 3 * s, r.y + r.h - 7 * s, r.w - 6 * s, 4 * s}, it.health, black(0.6f),
                     it.health > 0.35f ? Color{0.45f, 0.95f, 0.5f} : Color{1, 0.35f, 0.25f});
        }
        if (it.carrier)
            hud.text({r.x, top + 10 * s}, "C4", {10, {1, 0.55f, 0.3f}, true, Align::right, r.w - 2 * s});
    }
}

// Tells at most one thing, picked by phase. That the charge lies on the ground is told to
// attackers alone, in keeping with known_charge().
void BombPanel::draw_status(const HudPaint& hud) const {
    const auto tell = [&hud](std::string_view text, Color color) {
        hud.tell(HudColumn::under_clock, Weight::state, text, {17, color, true, 130 * hud.s});
    };
    if (bomb.phase == "compra")
        tell(printf_text("COMPRE SUAS ARMAS [N]  -  o round comeca em %d s", int(std::ceil(bomb.phase_t))),
             kGold);
    else if (bomb.phase == "plantada")
        tell("BOMBA ARMADA NO BOMBSITE " + bomb.bomb_site, {1, 0.35f, 0.25f});
    else if (bomb.phase == "jogo" && bomb.bomb_state == "chao" && attacks())
        tell("A C4 CAIU! Pegue ela no chao (marcada no mapa)", kGold);
}

void BombPanel::draw_action(const HudPaint& hud) const {
    const float s = hud.s;
    if (bomb.action_hint.empty() && bomb.action_kind.empty()) return;
    const Rect bar{hud.c.x - 140 * s, hud.c.y + 104 * s, 280 * s, 10 * s};
    // The callback holds hud by reference and the panel through this, so it may run only while
    // both exist; bar is copied. Hint and progress bar are independent, and either one alone is
    // enough to get here.
    hud.stand(HudColumn::under_crosshair, Weight::state, {bar.x, bar.y - 30 * s, bar.w, 40 * s},
              [this, &hud, bar](float) {
                  if (!bomb.action_hint.empty())
                      hud.centered(bar.y - 14 * hud.s, bomb.action_hint, 18, {1, 0.9f, 0.5f}, true);
                  if (!bomb.action_kind.empty())
                      draw_bar(hud, bar, bomb.action_progress, black(0.6f),
                               bomb.action_kind == "armar" ? kCharge : BOMB_MINE);
              });
}

void BombPanel::draw_banner(const HudPaint& hud) const {
    const BombView::Banner& banner = bomb.round_banner;
    // A negative winner means that there is no result to announce.
    if (bomb.phase != "fim" || banner.winner < 0) return;
    // The band is 86 units high for title and text, and 122 when a best play adds a third line at
    // 104.
    const Rect band{0, hud.first_of(HudColumn::over_crosshair), hud.w,
                    (banner.best.empty() ? 86 : 122) * hud.s};
    hud.stand(HudColumn::over_crosshair, Weight::state, band, [this, &hud, band](float) {
        const BombView::Banner& it = bomb.round_banner;
        const float s = hud.s;
        const Color color = it.winner == team ? BOMB_MINE : BOMB_ENEMY;
        hud.p.rect(band, black(0.55f));
        hud.p.rect({0, band.y, hud.w, 3 * s}, color);
        hud.centered(band.y + 40 * s, it.title, 32, color, true);
        hud.centered(band.y + 70 * s, it.text, 18, white(1));
        if (!it.best.empty())
            hud.centered(band.y + 104 * s, "MELHOR JOGADA:  " + it.best, 20, {1, 0.84f, 0.35f}, true);
    });
}

void BombPanel::draw_map(const HudPaint& hud) const {
    const float s = hud.s;
    const FixedMap map(hud, MAP, map_half);
    // Keeps everything up to the matching pop() inside the map's frame, so no return may be put
    // between the two.
    hud.p.push_clip(map.r);
    hud.p.picture(map_picture, map.r, white(0.92f));
    MapNames names(hud, map.r, 9, white(0.75f));
    for (const auto& [letter, place] : sites) {
        hud.text(map.at(place) + Vec2(-20, 7) * s, letter, {20, white(1), true, Align::center, 40 * s});
        names.keep_free({map.at(place).x - 7 * s, map.at(place).y - 8 * s, 14 * s, 16 * s});
    }
    // Runs after the sites have reserved their space with keep_free(). Callouts named like a site
    // are skipped, as its letter is already drawn.
    for (const MapPlace& it : callouts)
        if (!sites.contains(it.name)) names.put(map.at(it.pos), it.name, kNameLines);
    map.dots(people.allies, 3.2f, BOMB_MINE);
    // A planted charge blinks in steps of 0.3 s: at 0.7 s the quotient is 2, even, and it shows;
    // at 1.0 s it is 3 and it is hidden. In other states it stays lit.
    const bool lit = bomb.bomb_state != "plantada" || int(clock / 0.3f) % 2 == 0;
    if (somewhere(charge) && lit) {
        const Vec2 at = map.at(charge);
        hud.p.rect({at.x - 5 * s, at.y - 4 * s, 10 * s, 8 * s}, {1, 0.3f, 0.2f});
    }
    map.finish(people);
    hud.p.pop();
}

}  // namespace game
