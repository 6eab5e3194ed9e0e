#include "game/hud/minimap.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/mode.h"
#include "game/shared/touch.h"

namespace game {
namespace {

constexpr Color kShooter{1, 0.2f, 0.2f};
constexpr float kNameLines[] = {4, 15, -7};

Vec2 ground_way(Vec3 way) { return {way.x, way.z}; }

void draw_ground(const HudPaint& hud, const LocalMap& map, Vec2 middle, float k) {
    if (!map.ground) return;
    const Vec2 at = ground_way(map.ground_center - map.center);
    const float half = map.ground_half;
    hud.p.push_transform(middle, map.yaw, Vec2(k));
    hud.p.picture(map.ground, {at.x - half, at.y - half, 2 * half, 2 * half}, {0.82f, 0.86f, 0.82f, 0.95f});
    hud.p.pop();
}

void draw_view_cone(const HudPaint& hud, Vec2 middle, float reach) {
    constexpr int kRim = 9;
    constexpr float kOpening = 0.62f;  // [rad] to each side
    std::vector<Vec2> points{middle};
    std::vector<Color> colors{{0.45f, 1, 0.45f, 0.45f}};
    for (int i = 0; i < kRim; ++i) {
        const float angle = lerp(-kOpening, kOpening, float(i) / (kRim - 1));
        points.push_back(middle + reach * Vec2(std::sin(angle), -std::cos(angle)));
        colors.push_back({0.45f, 1, 0.45f, 0});
    }
    hud.p.polygon(points, colors);
}

}  // namespace

Vec2 _mm_origin(const HudPaint& hud, float size) {
    return {24 * hud.s, touch_wanted() ? 24 * hud.s : hud.h - (34 + size) * hud.s};
}

void fill(MapPeople& it, const Player& me) {
    it.me = me.world_position();
    it.alive = me.alive;
    it.yaw = me.rotation().y;
    it.allies.clear();
    it.shooters.clear();
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || one.get() == &me || !one->alive) continue;
        if (is_ally(*one, me))
            it.allies.push_back(one->world_position());
        else if (one->time - one->last_shot_time < MapPeople::SHOT_SEEN)
            it.shooters.push_back(one->world_position());
    }
}

// --- all of it, north up -----------------------------------------------------------------------------------

FixedMap::FixedMap(const HudPaint& hud, float size, float half)
    : hud(hud), k(size * hud.s / (2 * half)), half_(half) {
    const Vec2 corner = _mm_origin(hud, size);
    r = {corner.x, corner.y, size * hud.s, size * hud.s};
    hud.take(r.grown(3));
    hud.p.rect(r.grown(3), black(0.5f));
}

void FixedMap::square(Vec3 place, float size, Color color) const {
    const Vec2 middle = at(place);
    const float side = size * hud.s;
    hud.p.rect({middle.x - side / 2, middle.y - side / 2, side, side}, color);
}

void FixedMap::dots(const std::vector<Vec3>& places, float radius, Color color) const {
    for (Vec3 place : places) hud.p.disc(at(place), radius * hud.s, color);
}

void FixedMap::finish(const MapPeople& people) const {
    dots(people.shooters, 3.5f, kShooter);
    if (people.alive) {
        const Vec2 me = at(people.me), ahead = ground_way(from_yaw_forward(people.yaw)) * hud.s;
        const Vec2 side{-ahead.y, ahead.x};
        hud.p.polygon({me + 9.0f * ahead, me - 5.0f * ahead + 5.0f * side, me - 5.0f * ahead - 5.0f * side},
                      white(1));
    }
    hud.p.rect_outline(r, white(0.25f));
}

void MapNames::put(Vec2 place, std::string_view name, std::span<const float> lines, HudPaint::Text look) {
    const float s = hud_.s, high = float(hud_.pixels(look.size)),
                wide = hud_.width(name, look.size, look.bold) + 4 * s;
    const float left = std::clamp(place.x - wide / 2, map_.x, std::max(map_.x, map_.x + map_.w - wide));
    for (float line : lines) {
        const Rect r{left, place.y + line * s - 0.8f * high, wide, high};
        const bool free = std::ranges::none_of(taken_, [&](const Rect& it) { return overlap(r, it); });
        if (!free || r.y < map_.y || r.y + r.h > map_.y + map_.h) continue;
        taken_.push_back(r);
        look.align = Align::center, look.width = wide;
        return hud_.text({left, place.y + line * s}, name, look);
    }
}

void put_words(MapNames& names, const std::vector<MapWord>& words, const std::function<Vec2(Vec3)>& at,
               float k) {
    constexpr float kLines[] = {-4, 10, -18, 24};
    for (const MapWord& it : words)
        names.put(at(it.at) - Vec2(0, it.up * k), it.text, kLines, {12, it.color, true});
}

// --- what is near ------------------------------------------------------------------------------------------

void fill(LocalMap& it, const Player& me) {
    const GameMap& map = GameMap::current();
    it.span = Mode::current().map_span;
    fill(it.people, me);
    const Fighter* watched = me.alive ? nullptr : Cameras::current().watched();
    it.center = watched ? watched->world_position() : it.people.me;
    it.yaw = it.people.yaw;
    const bool from_above = bool(map.top_tex);
    it.ground = from_above ? map.top_tex : map.minimap_texture;
    it.ground_center = from_above ? map.top_center : Vec3(0);
    it.ground_half = from_above ? map.top_half : map.minimap_half();
    it.places = map.pois;
    std::erase_if(it.places, [&](const MapPlace& place) {  // the arena's own name says nothing
        return to_upper(place.name) == to_upper(map.map_name);
    });
}

void draw_local_map(const HudPaint& hud, const LocalMap& map, float size) {
    const float s = hud.s, side = size * s, k = side / map.span;
    const Vec2 corner = _mm_origin(hud, size), middle = corner + Vec2(side / 2);
    const Rect r{corner.x, corner.y, side, side};
    auto turned = [&](Vec2 way) {
        const float c = std::cos(map.yaw), d = std::sin(map.yaw);
        return Vec2(way.x * c - way.y * d, way.x * d + way.y * c);
    };
    auto at = [&](Vec3 place) { return middle + k * turned(ground_way(place - map.center)); };

    hud.take(r);
    hud.p.push_clip(r);
    hud.p.rect(r, {0.06f, 0.08f, 0.07f, 0.85f});
    draw_ground(hud, map, middle, k);
    const Vec2 north = middle + (side / 2 - 11 * s) * turned({0, -1});
    MapNames names(hud, r, 11, white(0.75f));
    names.keep_free({north.x - 6 * s, north.y - 7 * s, 12 * s, 14 * s});
    put_words(names, map.words, at, k);
    for (const MapPlace& place : map.places)
        if (r.contains(at(place.pos))) names.put(at(place.pos), place.name, kNameLines);
    for (Vec3 shooter : map.people.shooters) hud.p.disc(at(shooter), 4 * s, kShooter);
    draw_view_cone(hud, middle, 0.42f * side);
    hud.p.polygon({middle + Vec2(0, -8) * s, middle + Vec2(6, 6) * s, middle + Vec2(0, 3) * s,
                   middle + Vec2(-6, 6) * s},
                  {0.55f, 1, 0.55f});
    hud.text(north + Vec2(-20, 5) * s, "N", {14, white(0.85f), true, Align::center, 40 * s});
    hud.p.rect_outline(r, white(0.22f), 1.5f);
    hud.p.pop();
}

}  // namespace game
