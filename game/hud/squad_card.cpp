#include "game/hud/squad_card.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/hud/minimap.h"
#include "game/player/player.h"
#include "game/shared/bot.h"
#include "game/shared/game_map.h"
#include "game/shared/mode_views.h"
#include "game/shared/touch.h"

namespace game {
namespace {

constexpr Color kPlates{0.62f, 0.55f, 1};
constexpr float kPlate = 50;  // points of one

void draw_own(const HudPaint& hud, const SquadView& squad, Rect r) {
    const float s = hud.s;
    const VitalsView& it = squad.vitals;
    hud.take(r);
    hud.p.rect(r, {0.05f, 0.07f, 0.09f, 0.5f});
    hud.p.rect({r.x, r.y, r.w, 2 * s}, HUD_PLAXEN.with_alpha(0.9f));
    hud.text({r.x + 8 * s, r.y + 17 * s}, to_upper(squad.name),
             {.size = 15, .color = white(1), .bold = true, .width = r.w - 56 * s, .typed = true});

    const float health = it.health / std::max(it.max_health, 1.0f), wide = r.w - 16 * s;
    const Color color = health > 0.5f    ? HP_WHITE
                        : health > 0.25f ? Color{1, 0.62f, 0.2f}
                                         : Color{1, 0.3f, 0.25f};
    draw_bar(hud, {r.x + 8 * s, r.y + 24 * s, wide, 7 * s}, health, white(0.12f), color);
    hud.text({r.x, r.y + 17 * s}, printf_text("%d", int(std::ceil(it.health))),
             {13, color, true, Align::right, r.w - 8 * s});

    const float gap = 3 * s, plate = (wide - gap * float(it.armor_bars - 1)) / float(it.armor_bars);
    for (int i = 0; i < it.armor_bars; ++i)
        draw_bar(hud, {r.x + 8 * s + float(i) * (plate + gap), r.y + 35 * s, plate, 5 * s},
                 (it.armor - kPlate * float(i)) / kPlate, white(0.1f), kPlates);

    const float sprint = it.tac_sprinting ? it.tac_sprint : it.tac_cooldown > 0 ? 1 - it.tac_cooldown : 0;
    hud.p.rect({r.x + 8 * s, r.y + 44 * s, wide * clamp01(sprint), 2 * s},
               it.tac_sprinting ? Color{1, 0.8f, 0.2f} : white(0.35f));
}

void draw_mate(const HudPaint& hud, const SquadView::Mate& mate, int number, Rect r) {
    const float s = hud.s, left = r.x + 24 * s, wide = r.w - 32 * s;
    hud.take(r);
    hud.p.rect(r, {0.02f, 0.03f, 0.03f, 0.25f});
    const Color color = white(mate.alive ? 0.9f : 0.35f);
    hud.text({r.x + 8 * s, r.y + 15 * s}, printf_text("%d", number), {11, mate.alive ? ACCENT : color, true});
    hud.text({left, r.y + 15 * s}, mate.name,
             {.size = 13, .color = color, .width = r.w - 30 * s, .typed = true});
    if (!mate.alive) return hud.p.rect({left, r.y + 10 * s, wide, s}, {1, 0.3f, 0.25f, 0.6f});
    draw_bar(hud, {left, r.y + 19 * s, wide, 3 * s}, mate.health, white(0.1f), HP_WHITE);
    if (mate.armor > 0) hud.p.rect({left, r.y + 23 * s, wide * clamp01(mate.armor), 2 * s}, kPlates);
}

// They stand above the player's card. A phone has its movement stick there, so they go beside the map, below a contract:
// as long as the screen is wide enough for that and the buttons at the top.
Vec2 mate_row(const HudPaint& hud, float map_size, int number) {
    constexpr float kContract = 70, kButtons = 530;  // units
    const float s = hud.s, row = 30 * float(number);
    if (touch_wanted() && hud.c.x > (map_size + kButtons) * s)
        return _mm_origin(hud, map_size) + Vec2(map_size + 12, kContract + row) * s;
    return _squad_origin(hud, map_size) - Vec2(0, 80 + row) * s;
}

}  // namespace

std::string _area_name(Vec3 place) {
    const GameMap& map = GameMap::current();
    if (Mode::current().bomb_view()) {
        const std::string_view site = map.site_at(place);
        return site.empty() ? to_upper(map.map_name) : "BOMBSITE " + std::string(site);
    }
    const std::vector<MapPlace> places = map.all_places();
    auto distance = [&](const MapPlace& it) { return glm::distance(it.pos, place); };
    const auto nearest = std::ranges::min_element(places, {}, distance);
    return nearest == places.end() ? "" : to_upper(nearest->name);
}

void fill(SquadView& it, const Player& me) {
    it.alive = me.alive;
    it.name = me.display_name;
    it.area = _area_name(me.world_position());
    fill(it.vitals, me);
    it.mates.clear();
    const Mode& mode = Mode::current();
    for (const Ref<Fighter>& one : mode.combatants) {
        if (!one || one.get() == &me || !is_ally(*one, me) || it.mates.size() == SquadView::MOST_MATES)
            continue;
        if (mode.squads_are_people && !is_person(*one)) continue;
        const float most = one->max_health > 0 ? one->max_health : 100;
        it.mates.push_back({one->display_name, one->alive, one->health / most,
                            one->armor / (kPlate * float(std::max(mode.armor_bars, 1)))});
    }
}

Vec2 _squad_origin(const HudPaint& hud, float map_size) {
    return {(touch_wanted() ? 24 : 36 + map_size) * hud.s, hud.h - 34 * hud.s};
}

void draw_squad(const HudPaint& hud, const SquadView& squad, float map_size) {
    if (!squad.alive) return;
    const float s = hud.s;
    const Vec2 at = _squad_origin(hud, map_size);
    hud.text({24 * s, at.y + 18 * s}, squad.area, {13, white(0.8f), true, Align::center, map_size * s});
    draw_own(hud, squad, {at.x, at.y - 50 * s, 230 * s, 50 * s});
    for (size_t i = 0; i < squad.mates.size(); ++i) {
        const Vec2 row = mate_row(hud, map_size, int(i));
        draw_mate(hud, squad.mates[i], int(i) + 1, {row.x, row.y, 230 * s, 26 * s});
    }
}

}  // namespace game
