// A building's order of work, and what it plans before anything stands. The order of its random draws is the
// order below; a draw is made even where its value goes nowhere.
#include "game/worldkit/builder/building.h"

#include "engine/base/hash.h"
#include "game/worldkit/builder/building_context.h"
#include "game/worldkit/builder/facade.h"
#include "game/worldkit/builder/floors.h"
#include "game/worldkit/builder/furniture.h"
#include "game/worldkit/builder/house_light.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/rooms.h"
#include "game/worldkit/builder/spots.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr WindowStyle WINDOW_STYLES[] = {
    {0.55, 0.95, 2.15, 1}, {0.8, 0.9, 2.2, 2}, {0.42, 0.45, 2.3, 1}, {0.45, 1.35, 2.05, 1}};

// What is chosen by the place alone, so that it draws nothing.
void choose_by_place(BuildingContext& c) {
    int inner = std::abs(trunc_i(c.base.x * 7.0) + trunc_i(c.base.z * 3.0)) % 5;
    c.inner = Map::INNER_COLORS[inner].darkened(static_cast<float>(0.4 * c.damage));
    c.hash = stable_hash(IVec3(round_i(c.base.x), round_i(c.base.y), round_i(c.base.z)));
    if (!c.has(BuildingFinish::house) || c.pattern == P::CASTLE) {
        c.inner = c.wall.lightened(0.3f);
        c.inner_pattern = c.pattern;
    }
    c.no_door = (!c.favela && c.hash % 10 < 3) || c.has(BuildingFinish::raw);
    c.door_style = static_cast<int>(c.hash / 10 % 4);
    if (c.damage < 0.3 && c.hash / 7 % 3 == 0)
        c.b.cat_spots.push_back(c.world(0.18 * c.width, 0.06, 0.18 * c.depth));
    c.window = WINDOW_STYLES[c.favela ? 0 : c.hash / 40 % 4];
}

void choose_roof(BuildingContext& c) {
    bool by_chance = c.storeys == 1 && c.b.rng.real() < 0.45;
    c.pitched = c.options.pitched.value_or(by_chance && c.damage == 0);
}

// Where a flight fits, and whether it leads to the roof.
void plan_stairs(BuildingContext& c) {
    StairPlan& s = c.stairs;
    const double fh = c.storey_height, w = c.width, d = c.depth, t = Map::WALL_T, land = Map::STAIR_LAND;
    const double across = c.short_side() < 8.5 ? 1.45 : 1.85;
    s.run = fh * (c.long_side() < 8.5 ? 1.18 : 1.42);
    bool fits_z = d - 2 * t >= s.run + 2 * land && w >= across + 1.6,
         fits_x = w - 2 * t >= s.run + 2 * land && d >= across + 1.6, roomy_z = d - 2 * t >= s.run + 4.4;
    s.along_z = fits_z && (roomy_z || !fits_x) && !(c.options.escada_x && fits_x);
    if (!fits_z && !fits_x) s.along_z = d > w;  // a low house makes do with shorter landings
    double free = (s.along_z ? d : w) - 2 * t - s.run;
    s.exists = c.storeys > 1 ? fits_z || fits_x
                             : !c.pitched && c.long_side() - 2 * t >= 1.5 * fh + 2.9 && c.short_side() >= 4.6;
    if (s.exists) {
        s.to_roof = !c.pitched;
        s.flights = s.to_roof ? c.storeys : c.storeys - 1;
        s.alternating = s.along_z && c.storeys >= 3 && c.short_side() >= 8 && w >= 2 * across + 1.6;
        int strips = s.alternating ? 2 : 1;
        if (s.along_z) {
            double x = -w / 2 + t, z = -d / 2 + t + std::clamp(free - 2.2, land, 2.2);
            s.rect = {x, z, x + strips * across, z + s.run};
            for (int i = 0; i < strips; ++i)
                s.strips.push_back({x + i * across, z, x + (i + 1) * across, z + s.run});
        } else {
            double x = w / 2 - t - std::min(land, free - 1), z = -d / 2 + t;
            s.rect = {x - s.run, z, x, z + across};
            s.strips = {s.rect};
        }
    }
    bool needs_ladder = c.storeys > 1 && !s.exists && !c.pitched && c.damage == 0;
    if (c.options.ladder.value_or(needs_ladder)) c.ladder_u = d / 2 - 1.6;
}

// Two pots and, by chance, ivy. The ground before the door must be level for pots.
void dress_entrance(BuildingContext& c) {
    Rng& rng = c.b.rng;
    const double door = _door_u(c.width);
    Vec3 ahead = c.world(door, 0, c.depth / 2 + 1.2);
    bool level = std::abs(c.b.terrain_height(ahead) - c.base.y) <= 0.25;
    for (double x : {-1.85, 1.85}) {
        double turn = rng.real() * 2 * kPi;
        rng.next();
        rng.next();
        if (c.width >= 8 && level)
            prop(c.b, "vaso_barro", c.world(door + x, 0, c.depth / 2 + 0.45), turn, 0.75, false);
    }
    if (rng.real() >= 0.6) return;
    int side = 1 + static_cast<int>(rng.u32() % 3);
    double end = rng.real() < 0.5 ? -1 : 1;
    double wide = side == 2 ? c.width : c.depth, away = (side == 2 ? c.depth : c.width) / 2;
    const double u = end * (wide / 2 - 0.7), high = std::min(c.height - 0.4, 6.5),
                 spread = -end * std::min(0.6 * wide, 5.0);
    _climber(c.b, c.place, side * kPi / 2, u, away, high, spread);
    constexpr double kStem = 0.9, kHangs = 1.6;  // [m] to each side; down from its top
    c.overgrown = {{side, u, kStem, 0, high},
                   {side, u + spread / 2, std::abs(spread) / 2 + 0.4, high - kHangs, high + 0.4}};
}

void record_outside(BuildingContext& c) {
    float yaw = static_cast<float>(c.yaw);
    if (c.damage < 0.5)
        c.b.interior_spots.push_back(
            {{c.place.basis, c.world(0, c.height / 2, 0)}, Vec3(c.width - 0.1, c.height, c.depth - 0.1)});
    roof_chest_spots(c);
    if (c.height >= Map::ZIP_MIN_H && !c.pitched && !c.favela && c.damage < 0.4)
        c.b.zip_roofs.push_back({c.base, yaw, static_cast<float>(c.width), static_cast<float>(c.depth),
                                 static_cast<float>(c.base.y + c.height)});
}

// One comes as high as the floors hold between the flights.
void find_ways_in_ruin(BuildingContext& c) {
    constexpr double kEdge = 0.3;  // [m] bots keep further from a drop than from a wall
    const FloorRect inside{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()};
    bool reached = true;
    for (int storey = 0; storey < c.storeys; ++storey) {
        std::vector<FloorRect> solid;
        if (c.stairs.exists) solid.push_back(c.stairs.rect);
        for (const Furniture& gap : c.gaps)
            if (gap.storey == storey) solid.push_back(gap.rect.grown(kEdge));
        for (const Furniture& rubble : c.furniture)
            if (rubble.storey == storey) solid.push_back(rubble.rect);
        std::vector<FloorPoint> points;  // in the order in which one comes there
        if (storey == 0) points.push_back({_door_u(c.width), inside.z1 - 0.7});
        for (const FloorSpot& way : c.ways)
            if (way.storey == storey && reached) points.push_back({way.x, way.z});
        const FloorPoint next = points.empty() ? FloorPoint{} : points.back();  // the foot of the next flight
        c.walks.emplace_back(inside.grown(-kEdge), solid, points);
        reached = reached && !points.empty() && c.walks.back().comes_near(next.x, next.z);
    }
}

void fill_inside(BuildingContext& c) {
    if (c.options.sem_moveis || (c.plain && !c.options.moveis_ate)) return light_house(c, 0);
    int reached = c.stairs.exists || c.storeys == 1 ? c.storeys : 1, furnished = 0;
    if (c.damage == 0) {
        furnished = std::min(c.stairs.exists ? c.storeys : 1, c.options.moveis_ate.value_or(c.storeys));
        _rooms(c, furnished);
        _furnish(c, furnished);
        _room_details(c, furnished);
    } else {
        find_ways_in_ruin(c);
    }
    light_house(c, furnished);
    _chest_spots(c, reached);
    _ground_loot_spots(c, furnished);
}

}  // namespace

BuildingContext::BuildingContext(MapBuilder& builder, Vec3 place_of_base, Vec3 size, Color color, double turn,
                                 P look, const BuildingOptions& chosen)
    : b(builder),
      body(builder.group_body()),
      options(chosen),
      base(place_of_base),
      yaw(turn),
      place{from_yaw(static_cast<float>(turn)), place_of_base},
      width(size.x),
      depth(size.z),
      height(size.y),
      storeys(std::max(1, round_i(size.y / Map::FLOOR_H))),
      storey_height(height / storeys),
      damage(chosen.damage),
      favela(chosen.favela),
      plain(chosen.plain),
      wall(color.darkened(static_cast<float>(0.45 * damage))),
      pattern(look == P::by_color ? P::PLASTER : look) {
    body.at = place;
}

BuildingResult building(MapBuilder& b, Vec3 base, Vec3 size, Color color, double yaw, P pattern,
                        const BuildingOptions& options) {
    BuildingContext c(b, base, size, color, yaw, pattern, options);
    b._mark_footprint(base, c.place.basis, Vec3(-c.width / 2, 0, -c.depth / 2),
                      Vec3(c.width / 2, 0, c.depth / 2));
    b.built.push_back({base, size, static_cast<float>(yaw)});
    c.accent = Map::ACCENTS[b.rng.u32() % 6];
    if (options.founded)
        b.foundation(base, yaw, c.width, c.depth, (c.favela ? Map::BRICK : Map::STONE).darkened(0.15f),
                     c.favela ? P::BRICK : P::by_color);
    if (c.pattern == P::WOOD) c.body.soft = Map::WOOD_THROUGH;
    constexpr float kMortar = 0.4f;  // the share of bricks that is none; from afar they are one colour
    const Color far_wall = c.pattern == P::BRICK ? lerp(c.wall, Map::STONE, kMortar) : c.wall;
    b.far_blocks.push_back(
        {base, Vec3(c.width, c.height * (1 - 0.4 * c.damage), c.depth), static_cast<float>(yaw), far_wall});
    choose_by_place(c);
    const size_t hung = b.decals.size();
    if (!c.plain)
        _decorate_walls(b,
                        {c.place, c.width, c.depth, c.storeys, c.storey_height, c.damage, c.favela, c.hash});
    if (c.has(BuildingFinish::steel)) keep_stains(c, hung);
    choose_roof(c);

    plan_stairs(c);
    outer_walls(c);
    build_floors(c);
    build_flights(c);
    build_roof(c);
    if (c.damage > 0)
        _rubble(c);
    else if (!c.favela && c.dressed())
        dress_entrance(c);
    clear_openings(c, hung);
    record_outside(c);
    if (c.damage < 0.5 && c.dressed()) _facade_details(c);

    fill_inside(c);
    return {base.y + c.height, c.stairs.rect};
}

}  // namespace game
