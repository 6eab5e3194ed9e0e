#include "game/hud/royale_panel.h"

#include <algorithm>
#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "game/hud/hud.h"
#include "game/hud/kill_feed_lines.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/touch.h"

namespace game {
namespace {

constexpr Color kNext = white(0.95f), kLoot{1, 0.8f, 0.2f}, kDrop{1, 0.45f, 0.1f}, kRaid{1, 0.2f, 0.1f},
                kShot{1, 0.25f, 0.2f}, kMine{1, 0.9f, 0.3f}, kOthers{0.8f, 0.85f, 0.95f, 0.75f};

constexpr int kCells = 8;  // of the grid, each way

float pulse(float clock, float rate) { return 0.5f + 0.5f * std::sin(rate * clock); }

}  // namespace

struct RoyalePanel::Map {
    const HudPaint& hud;
    Vec2 origin;     // of the world's middle on the screen
    float k;         // pixels of a metre
    float turn = 0;  // [rad]
    Vec2 at(Vec3 p) const {
        const float c = std::cos(turn), s = std::sin(turn);
        return origin + k * Vec2(p.x * c - p.z * s, p.x * s + p.z * c);
    }
};

void RoyalePanel::fill(const Hud& hud) {
    MatchPanel::fill(hud);
    const Mode& mode = Mode::current();
    const Player& me = hud.player;
    if (const RoyaleView* view = mode.royale_view()) royale = *view;
    storm = mode.storm().value_or(StormView());
    time = mode.match_time, clock = me.time;
    kills = me.kills;
    const bool falls = me.is_skydiving();
    on_foot = alive && !falls;
    burns = alive && !me.arrives() && !mode.is_in_zone(me.world_position());
    in_next = mode.is_safe(me.world_position());
    whole_map = alive ? falls : !Cameras::current().watched();
    big_map = Screens::current().is_open(Screen::map);
    hurt = on_foot && !me.downed && me.bandages() > 0 && me.health < 0.5f * me.max_health && !me.is_healing();
    climbing = me.wall_climbing, climb_left = me.climb_left();

    const GameMap& map = GameMap::current();
    if (places.empty()) {
        places = map.all_places();
        std::erase_if(places, [](const MapPlace& it) { return it.name == "Abrigo"; });
    }
    map_half = map.minimap_half();
    map_picture = map.minimap_texture, top_picture = map.top_tex, top_half = map.top_half;
    game::fill(people, me);
    game::fill(local, me);
    local.places = places;
    local.words.clear();
    if (const auto& it = royale.loot_zone; it.r > 0)
        local.words.push_back({it.pos, it.r, "LOOT", {1, 0.85f, 0.3f}});
}

void RoyalePanel::draw(const HudPaint& hud) const {
    const float s = hud.s;
    if (burns) draw_warning(hud);
    const Vec2 corner = _mm_origin(hud, kSmallMap);
    const Rect r{corner.x, corner.y, kSmallMap * s, kSmallMap * s};
    if (whole_map) {
        draw_island(hud, r, false);
    } else {
        draw_local_map(hud, local, kSmallMap);
        draw_local_marks(hud);
    }
    hud.p.rect_outline(r.grown(1), HUD_PLAXEN.with_alpha(0.85f), std::max(1.0f, 1.5f * s));
    if (on_foot) {
        draw_squad(hud, squad, kSmallMap);
        draw_notes(hud);
    }
    draw_kill_feed(hud, feed);
    draw_counters(hud);
    draw_clock(hud);
    draw_returns(hud);
    if (climbing) draw_climb(hud);
    if (big_map) draw_big_map(hud);
}

void RoyalePanel::draw_big_map(const HudPaint& hud) const {
    constexpr float kLegend = 275;  // units that it needs on the right
    const float s = hud.s;
    const float side = 0.88f * std::min(hud.w, hud.h), middle = hud.c.x - side / 2;
    const float beside = std::max(hud.w - (22 + kLegend) * s - side, 8 * s);
    const Rect all{std::min(middle, beside), hud.c.y - side / 2, side, side};
    const Vec2 legend{all.x + side + 22 * s, all.y};
    hud.take({legend.x, legend.y + 128 * s, hud.w - legend.x, 220 * s});
    hud.settle();  // what the panels tell lies below the map
    hud.p.rect({0, 0, hud.w, hud.h}, black(0.62f));
    draw_island(hud, all, true);
    draw_legend(hud, legend);
}

void RoyalePanel::draw_climb(const HudPaint& hud) const {
    const float s = hud.s;
    const Rect bar{hud.c.x - 70 * s, hud.c.y + 118 * s, 140 * s, 6 * s};
    hud.stand(HudColumn::under_crosshair, Weight::state, {bar.x, bar.y - 18 * s, bar.w, 24 * s},
              [this, &hud, bar](float) {
                  draw_bar(hud, bar, climb_left, black(0.55f), {0.95f, 0.8f, 0.35f});
                  hud.centered(bar.y - 6 * hud.s, "ESCALANDO", 15, white(0.85f), true);
              });
}

// --- what the player stands in -----------------------------------------------------------------------------

void RoyalePanel::draw_warning(const HudPaint& hud) const {
    struct Look {
        Color tint, edge;
        std::string_view text;
    };
    constexpr Look kLooks[] = {
        {{1, 0.38f, 0.08f, 0.16f}, {1, 0.35f, 0.03f}, "VOCÊ ESTÁ NO FOGO!  (-%d/s)"},
        {{0.75f, 0.9f, 1, 0.14f}, {0.7f, 0.95f, 1}, "VOCÊ ESTÁ NA NEVASCA!  (-%d/s)"},
        {{0.25f, 0.35f, 1, 0.1f}, {0.35f, 0.45f, 1}, "VOCÊ ESTÁ NA TEMPESTADE!  (-%d/s)"}};
    const Look& look = kLooks[std::clamp(storm.look, 0, 2)];
    const float flash = storm.look == 2 ? clamp01(1 - (time - royale.zone_hit_at) / 0.25f) : 0;
    const Rect all{0, 0, hud.w, hud.h};
    hud.p.rect(all, look.tint.with_alpha(look.tint.a + 0.35f * flash));
    const float edge = storm.look == 1 ? 0.5f + 0.1f * std::sin(2 * clock)
                                       : 0.45f + 0.12f * std::sin(5 * clock) + 0.4f * flash;
    hud.vignette(look.edge.with_alpha(edge));
    if (storm.look == 0) draw_plaxens(hud, clock);
    const Color words = storm.look == 0 ? Color{1, 0.55f, 0.2f} : zone_color();
    hud.tell(HudColumn::under_clock, Weight::danger, printf_text(look.text, int(royale.storm_dps)),
             {20, words, true, 170 * hud.s});
}

void RoyalePanel::draw_counters(const HudPaint& hud) const {
    const float s = hud.s;
    const Rect box{hud.w - 250 * s, 14 * s, 230 * s, 40 * s};
    hud.panel(box);
    hud.text({box.x + 14 * s, box.y + 28 * s}, printf_text("VIVOS  %d", royale.alive_count),
             {20, white(1), true});
    hud.text({box.x, box.y + 28 * s}, printf_text("ABATES  %d", kills),
             {20, {1, 0.85f, 0.35f}, true, Align::right, box.w - 14 * s});
}

void RoyalePanel::draw_clock(const HudPaint& hud) const {
    constexpr float kOver = 9000;  // [s] after the last phase
    if (royale.storm_time_left >= kOver) return;
    const int left = int(std::ceil(royale.storm_time_left));
    const std::string text = royale.phase < 0 ? printf_text("A zona segura aparece em %d s", left)
                             : royale.shrinking
                                 ? printf_text("O FOGO ESTÁ AVANÇANDO  %d:%02d", left / 60, left % 60)
                                 : printf_text("O fogo avanca em %d:%02d", left / 60, left % 60);
    hud.tell(HudColumn::under_clock, Weight::state, text,
             {18, royale.shrinking ? Color{1, 0.55f, 0.2f} : white(0.9f), true, 66 * hud.s});
}

// Beside the small map.
void RoyalePanel::draw_notes(const HudPaint& hud) const {
    const float s = hud.s, top = _mm_origin(hud, kSmallMap).y;
    const bool above = top > hud.h / 2;  // otherwise it is a phone, which has a button below the map
    const float x = (above ? 24 : 36 + kSmallMap) * s;
    if (hurt)
        hud.tell(HudColumn::under_crosshair, Weight::hint, "[5] CURAR",
                 {16, {1, 0.6f, 0.55f}, true, hud.c.y + 160 * s});
    if (royale.uav_left > 0) {
        const float y = above ? top - 8 * s : top + 60 * s;
        hud.take({x, y - 14 * s, kSmallMap * s, 18 * s});
        hud.text({x, y}, printf_text("VANT NO AR: %ds", int(std::ceil(royale.uav_left))),
                 {13, {1, 0.5f, 0.45f}, true});
    }
    const RoyaleView::Contract& task = royale.contract;
    if (task.name.empty()) return;
    const Rect card{x, above ? top - 62 * s : top, kSmallMap * s, 40 * s};
    hud.take(card);
    hud.p.rect(card, {0.05f, 0.07f, 0.09f, 0.6f});
    hud.p.rect({card.x, card.y, 3 * s, card.h}, HUD_PLAXEN);
    hud.text({card.x + 10 * s, card.y + 16 * s}, "CONTRATO: " + to_upper(task.name), {12, ACCENT, true});
    hud.text({card.x + 10 * s, card.y + 33 * s}, printf_text(task.txt, task.goal), {12, white(0.85f), true});
    hud.text({card.x, card.y + 33 * s}, printf_text("%d/%d", task.n, task.goal),
             {13, white(1), true, Align::right, card.w - 8 * s});
}

void RoyalePanel::draw_returns(const HudPaint& hud) const {
    constexpr Color kGold{1, 0.8f, 0.35f};
    const float s = hud.s;
    const auto state = [&](std::string_view text, float size, Color color) {
        hud.tell(HudColumn::under_clock, Weight::state, text, {size, color, true, 86 * s});
    };
    if (royale.resurge_left >= 0) {
        hud.tell(HudColumn::for_the_dead, Weight::state,
                 printf_text("VOCE VOLTA EM %d s", int(std::ceil(royale.resurge_left))), {32, kGold, true});
        if (royale.last_wave)
            hud.tell(HudColumn::for_the_dead, Weight::hint, "ULTIMA ONDA: voce volta com um fuzil",
                     {18, {1, 0.9f, 0.6f}, true, hud.first_of(HudColumn::for_the_dead) + 40 * s});
    } else if (!royale.resurgence || !alive) {
        return;
    } else if (royale.resurge_open && royale.resurge_safe_left > 0) {
        state(printf_text("FIQUE VIVO MAIS %d s: se morrer antes, fica fora",
                          int(std::ceil(royale.resurge_safe_left))),
              16, kGold);
    } else if (royale.resurge_open) {
        state("RESSURGIMENTO ABERTO: se morrer, volta", 14, {0.6f, 1, 0.6f});
    } else {
        state("RESSURGIMENTO ENCERRADO: morreu, ficou fora", 14, {1, 0.5f, 0.35f});
    }
}

// --- the maps ----------------------------------------------------------------------------------------------

// The burning outside, the circle's edge, the next circle, and what else the sky brings.
void RoyalePanel::draw_zones(const Map& map, float beyond, float shade, float uav) const {
    const HudPaint& hud = map.hud;
    if (royale.phase >= 0) {
        const Vec2 middle = map.at(flat(storm.center));
        const float radius = storm.radius * map.k;
        hud.p.ring(middle, radius + beyond / 2, zone_color().scaled(0.85f).with_alpha(shade), beyond);
        hud.p.ring(middle, radius, zone_color(), 2);
        if (royale.next.radius < storm.radius - 1)
            hud.p.ring(map.at(flat(royale.next.center)), royale.next.radius * map.k, kNext, 2);
    }
    if (const auto& it = royale.loot_zone; it.r > 0) {
        hud.p.disc(map.at(it.pos), it.r * map.k, {1, 0.76f, 0.15f, 0.22f});
        hud.p.ring(map.at(it.pos), it.r * map.k, kLoot.with_alpha(0.95f), 2);
    }
    if (const auto& it = royale.raid; it.r > 0) {
        hud.p.disc(map.at(it.pos), it.r * map.k, {1, 0.1f, 0.05f, 0.18f + 0.2f * pulse(clock, 6.2f)});
        hud.p.ring(map.at(it.pos), it.r * map.k, kRaid.with_alpha(0.95f), 2.5f);
    }
    for (const RoyaleView::Supply& it : royale.supplies)
        if (!it.opened) {
            const Vec2 at = map.at(it.target);
            const float side = 10 * hud.s;
            hud.p.rect({at.x - side / 2, at.y - side / 2, side, side},
                       kDrop.with_alpha(0.6f + 0.4f * std::sin(5 * clock)));
        }
    if (royale.uav_left > 0)
        for (Vec3 it : royale.uav_points)
            hud.diamond(map.at(it), 4 / HudPaint::DIAMOND_CORE * hud.s, {1, 0.15f, 0.12f, uav}, 0.5f * uav);
}

// Dashes from the player to the nearest point of the next circle.
void RoyalePanel::draw_way_in(const Map& map) const {
    if (royale.phase < 0 || !on_foot || in_next) return;
    const Vec3 center = flat(royale.next.center), me = flat(people.me);
    const Vec3 edge = center + normalise(me - center) * royale.next.radius;
    const Vec2 from = map.at(me), way = map.at(edge) - from;
    const int pieces = std::max(int(glm::length(way) / (6 * map.hud.s)), 1);
    for (int i = 0; i < pieces; i += 2)
        map.hud.p.line(from + way * (float(i) / float(pieces)), from + way * (float(i + 1) / float(pieces)),
                       white(0.85f), 2);
}

void RoyalePanel::draw_local_marks(const HudPaint& hud) const {
    const float side = kSmallMap * hud.s, k = side / local.span;
    const Vec2 corner = _mm_origin(hud, kSmallMap);
    Map map{hud, corner + Vec2(side / 2), k, local.yaw};
    map.origin -= map.at(flat(local.center)) - map.origin;
    hud.p.push_clip({corner.x, corner.y, side, side});
    draw_zones(map, 2.5f * side, 0.38f, 1);
    draw_way_in(map);
    hud.p.pop();
}

// Each above its square, or on the nearest line where no other name stands.
void RoyalePanel::draw_names(const Map& map, Rect r, bool big) const {
    constexpr float kLines[] = {-8, 17, -21, 30, -34, 43}, kDropLines[] = {-10, 22, -24};
    MapNames names(map.hud, r, 13, white(0.95f));
    const float s = map.hud.s, cell = r.w / kCells;
    for (int i = 0; big && i < kCells; ++i) {  // letters and numbers of the grid
        names.keep_free({r.x + cell * float(i), r.y, 18 * s, 20 * s});
        names.keep_free({r.x, r.y + cell * float(i) + 20 * s, 16 * s, 16 * s});
    }
    put_words(
        names, local.words, [&map](Vec3 place) { return map.at(place); }, map.k);
    if (!big) return;
    for (const RoyaleView::Supply& it : royale.supplies)
        if (!it.opened) names.put(map.at(it.target), "DROP", kDropLines, {14, {1, 0.6f, 0.2f}});
    for (const MapPlace& place : places) names.put(map.at(place.pos), place.name, kLines);
}

void RoyalePanel::draw_island(const HudPaint& hud, Rect r, bool big) const {
    const float s = hud.s, k = r.w / (2 * map_half);
    const Map map{hud, {r.x + r.w / 2, r.y + r.h / 2}, k};
    hud.take(r);
    hud.p.push_clip(r);
    hud.p.rect(r, black(0.6f));
    if (top_picture) {
        const float half = top_half * k;
        hud.p.picture(top_picture, {map.origin.x - half, map.origin.y - half, 2 * half, 2 * half},
                      {0.85f, 0.88f, 0.85f, 0.97f});
    } else if (map_picture) {
        hud.p.picture(map_picture, r, white(0.95f));
    }
    for (const MapPlace& place : places) {
        const Vec2 at = map.at(place.pos);
        hud.p.rect({at.x - 4 * s, at.y - 4 * s, 8 * s, 8 * s}, {0.95f, 0.9f, 0.8f, 0.7f});
    }
    draw_names(map, r, big);
    const float sweep = std::clamp(royale.uav_sweep, 0.35f, 1.0f);  // each one fades
    draw_zones(map, 1.5f * r.w, 0.4f, sweep);
    if (big) draw_grid(hud, r);
    draw_flights(map);
    for (Vec3 it : people.shooters) hud.p.disc(map.at(it), 3 * s, kShot);
    if (alive) {
        draw_way_in(map);
        const Vec3 ahead3 = from_yaw_forward(people.yaw);
        const Vec2 me = map.at(people.me), ahead = Vec2(ahead3.x, ahead3.z) * s, across{-ahead.y, ahead.x};
        hud.p.polygon(
            {me + 9.0f * ahead, me - 5.0f * ahead + 5.0f * across, me - 5.0f * ahead - 5.0f * across},
            white(1));
    }
    hud.p.pop();
    hud.p.rect_outline(r, white(0.35f), 1.5f);
}

void RoyalePanel::draw_grid(const HudPaint& hud, Rect r) const {
    const float s = hud.s, cell = r.w / kCells;
    for (int i = 0; i <= kCells; ++i) {
        const float at = cell * float(i);
        hud.p.line({r.x + at, r.y}, {r.x + at, r.y + r.h}, white(0.12f));
        hud.p.line({r.x, r.y + at}, {r.x + r.w, r.y + at}, white(0.12f));
        if (i == kCells) break;
        hud.text({r.x + at + 5 * s, r.y + 18 * s}, std::string(1, char('A' + i)), {15, white(0.65f), true});
        hud.text({r.x + 5 * s, r.y + at + 34 * s}, std::to_string(i + 1), {15, white(0.65f), true});
    }
}

void RoyalePanel::draw_flights(const Map& map) const {
    const HudPaint& hud = map.hud;
    for (const RoyaleView::Flight& it : royale.planes) {
        const Color color = it.mine ? kMine : kOthers;
        const Vec2 at = map.at(it.pos), way = Vec2(it.dir.x, it.dir.z) * (4 * map_half * map.k);
        hud.p.line(at - way, at + way, color.with_alpha(0.35f), 1.5f);
        hud.p.disc(at, (it.mine ? 4.5f : 3.5f) * hud.s, color);
    }
    for (const RoyaleView::Supply& it : royale.supplies) {
        if (somewhere(it.plane)) hud.p.disc(map.at(it.plane), 4 * hud.s, {1, 0.55f, 0.15f});
        const Vec2 drop = map.at(it.target) - Vec2(5 * hud.s);
        if (!it.opened) hud.p.rect_outline({drop.x, drop.y, 10 * hud.s, 10 * hud.s}, black(0.8f), 1.5f);
    }
}

void RoyalePanel::draw_legend(const HudPaint& hud, Vec2 at) const {
    const float s = hud.s;
    if (at.x + 150 * s > hud.w) return;
    float y = at.y + 150 * s;
    hud.text({at.x, y}, printf_text("VIVOS: %d", royale.alive_count), {24, white(1), true});
    y += 34 * s;
    const std::pair<Color, std::string_view> rows[] = {
        {kNext, "Proxima zona"},        {ZONE_COLORS[0], "Fogo"}, {kLoot, "Area de loot (2 baus premium)"},
        {kDrop, "Drop de suprimentos"}, {kRaid, "Bombardeio"},    {kShot, "Tiro por perto"}};
    hud.p.push_clip({at.x, at.y, hud.w - 8 * s - at.x, hud.h});
    for (const auto& [color, text] : rows) {
        hud.p.rect({at.x, y - 12 * s, 14 * s, 14 * s}, color);
        hud.text({at.x + 22 * s, y}, text, {15, white(0.85f)});
        y += 26 * s;
    }
    hud.p.pop();
}

}  // namespace game
