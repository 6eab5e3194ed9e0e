#include "game/hud/zone_panel.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/core/teams.h"
#include "game/hud/hud.h"
#include "game/hud/kill_feed_lines.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Color kFree{1, 0.85f, 0.3f};

}  // namespace

std::string ZonePanel::score_str(float score) {
    const float whole = std::round(score);
    return std::abs(score - whole) < 1e-3f ? printf_text("%d", int(whole)) : printf_text("%.1f", score);
}

void ZonePanel::fill(const Hud& hud) {
    MatchPanel::fill(hud);
    const Mode& mode = Mode::current();
    const Player& me = hud.player;
    if (const ZoneView* view = mode.zone_view()) zone = *view;
    owner = mode.zone_owner;
    name = mode.zone_name();
    place = mode.zone_pos();
    inside = alive && mode.is_in_zone(me.world_position());
    in_core = inside && mode.is_in_hot(me.world_position());
    distance = glm::distance(place, me.world_position());
    marked = alive && somewhere(place) && !me.weapon->is_scoped() && distance > ZoneView::ZONE_RADIUS;
    if (marked) spot = ScreenSpot::of(place + 4.0f * kUp);

    const GameMap& map = GameMap::current();
    game::fill(people, me);
    map_half = map.half;
    map_picture = map.minimap_texture;
    bases = map.bases;
    places = map.pois;
}

void ZonePanel::draw(const HudPaint& hud) const {
    draw_scores(hud);
    draw_marker(hud);
    draw_map(hud);
    draw_squad(hud, squad, kSmallMap);
    draw_kill_feed(hud, feed);
    draw_money(hud, shop.money);
    if (shop.near) draw_shop_key(hud, "[N] Abrir loja");
}

Color ZonePanel::owner_color() const { return owner >= 0 ? Teams::color(owner) : kFree; }

void ZonePanel::draw_scores(const HudPaint& hud) const {
    const float s = hud.s, step = 158 * s;
    for (int team = 0; team < ZoneView::TEAM_COUNT; ++team) {
        const Rect r{hud.c.x + float(team - 1) * step - 75 * s, 52 * s, 150 * s, 30 * s};
        draw_score(hud, r,
                   {.label = to_upper(Teams::team_name(team)),
                    .score = score_str(zone.scores[team]),
                    .share = zone.scores[team] / ZoneView::SCORE_TO_WIN,
                    .color = Teams::color(team),
                    .mine = team == 0});
    }
    const auto tell = [&](Weight weight, float y, std::string_view text, float size, Color color, bool bold) {
        hud.tell(HudColumn::under_clock, weight, text, {size, color, bold, y * s});
    };
    tell(Weight::state, 104,
         printf_text("ZONA: %s  -  muda em %s", to_upper(name), clock_text(zone.zone_timer)), 16,
         {1, 0.9f, 0.5f}, true);
    if (owner == -1)
        tell(Weight::state, 126, "Zona livre", 16, white(0.8f), false);
    else if (owner == -2)
        tell(Weight::state, 126, "ZONA CONTESTADA", 16, {1, 0.5f, 0.4f}, false);
    else
        tell(Weight::state, 126,
             printf_text("Equipe %s pontuando%s", Teams::team_name(owner),
                         zone.zone_hot ? " (x2 centro)" : ""),
             16, Teams::color(owner), false);
    if (inside)
        tell(Weight::state, 152, in_core ? "VOCÊ ESTÁ NO CENTRO QUENTE (x2)" : "VOCÊ ESTÁ NA ZONA", 19, kFree,
             true);
    if (!zone.next_zone_name.empty())
        tell(Weight::hint, 174, "Proxima zona: " + zone.next_zone_name, 15, white(0.8f), false);
}

void ZonePanel::draw_marker(const HudPaint& hud) const {
    if (!marked) return;
    const Vec2 at = spot.within(hud, 190, 160);
    hud.diamond(at, 12 * hud.s, owner_color(), 0.4f);
    // above it: below would be the crosshair of whoever walks there
    mark_text(hud, at - Vec2(0, 18) * hud.s, printf_text("%dm", int(distance)), {15, white(1), true});
}

void ZonePanel::draw_map(const HudPaint& hud) const {
    const FixedMap map(hud, kSmallMap, map_half);
    hud.p.push_clip(map.r);
    hud.p.rect(map.r, {0.17f, 0.26f, 0.14f, 0.85f});
    hud.p.picture(map_picture, map.r, white(0.9f));
    for (Vec3 base : bases) hud.p.line(map.at(base), map.at(Vec3(0)), {0.35f, 0.36f, 0.38f, 0.9f}, 3 * hud.s);
    for (const MapPlace& it : places) map.square(it.pos, 16, {0.5f, 0.5f, 0.45f, 0.6f});
    for (size_t team = 0; team < bases.size(); ++team)
        map.square(bases[team], 14, Teams::color(int(team)).with_alpha(0.85f));

    if (somewhere(place)) {
        const float radius = ZoneView::ZONE_RADIUS * map.k;
        hud.p.disc(map.at(place), radius, owner_color().with_alpha(0.3f));
        hud.p.ring(map.at(place), radius, owner_color(), 2);
        hud.p.disc(map.at(place), ZoneView::HOT_RADIUS * map.k, {1, 0.3f, 0.2f, 0.5f});
        if (somewhere(zone.next_zone_pos)) hud.p.ring(map.at(zone.next_zone_pos), radius, white(0.8f), 1.5f);
    }
    map.dots(people.allies, 3, Teams::color(0));
    map.finish(people);
    hud.text({map.r.x + 6 * hud.s, map.r.y + 16 * hud.s}, name, {12, white(0.8f)});
    hud.p.pop();
}

}  // namespace game
