/*
 * Puts the small island behind the game's map interface. A factory wrapped around the existing one
 * hands the map out by id, and the constructor copies the bases and places that the land has
 * worked out. The build coroutine then raises the land in the builder, paints the minimap from it
 * and installs the water test. Height queries follow the builder once there is one, while coast
 * and road queries go to the land's own formulas.
 */
#include "tools/worlds/played/small_island_map.h"

#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "game/shared/makers.h"
#include "game/shared/water.h"

using namespace game;

void SmallIslandMap::serve(Game& game) {
    auto& makers = game.state<Makers>();
    // The earlier factory moves into the new one and answers every id but "ilha". Assigning
    // makers.map after this call would drop the island again.
    makers.map = [others = std::move(makers.map)](std::string_view id) -> std::unique_ptr<GameMap> {
        if (id == "ilha") return std::make_unique<SmallIslandMap>();
        return others(id);
    };
}

SmallIslandMap::SmallIslandMap() {
    half = view_half = float(SmallIsland::HALF);
    map_name = "ILHOTA";
    bases = land_.bases;
    pois = land_.pois;
}

Sequence SmallIslandMap::build(MapBuilder& builder) {
    b = &builder;
    // The land appends pens, balls and lairs to this record, so without the reset a second build
    // would list them twice.
    found = {};
    if (on_progress) on_progress(0.1f, "Construindo a ilha");
    // The land is built in one go without yielding, so this is the point at which the progress
    // message can reach the screen.
    co_await engine::frames();
    land_.build(builder, found);
    draw_minimap();
    // The test captures this map by pointer, so the map must live for as long as the water uses
    // it.
    Water::get() = {float(SmallIsland::SEA_Y), [this](Vec3 p) { return is_water(p); }};
}

std::vector<MapPlace> SmallIslandMap::all_places() const {
    constexpr float kHouse = 11;  // [m]
    std::vector<MapPlace> all = pois;
    for (Vec3 house : land_.houses) all.push_back({"Casinha", house, kHouse});
    return all;
}

float SmallIslandMap::terrain_height(Vec3 p) const {
    return b ? float(b->terrain_height(p)) : float(land_._height_at(p));
}

std::string_view SmallIslandMap::ground_surface(Vec3 p) const {
    // Coast distance is negative on land: 5 m inland gives -5, which is above -8 and so sand,
    // while 20 m inland asks the roads.
    return land_.coast_dist(p) > -SmallIsland::BEACH ? "areia" : land_.roads.ground_surface(p);
}

void SmallIslandMap::freeze_water() {
    constexpr float kWide = 3 * float(SmallIsland::HALF), kThick = 1;  // [m]
    Graphics::of_current().set_global("water_ice", 1.0f);
    Water::get().water_test = {};
    auto ice = make<StaticBody>();
    ice->name = "Gelo";
    ice->surface = "neve";
    ice->set_layers(MapBuilder::SOLID_LAYER | MapBuilder::BULLET_LAYER, 0);
    // The centre lies half the 1 m thickness below SEA_Y, which puts the upper face level with the
    // water it replaces.
    ice->add_shape(box_shape({kWide, kThick, kWide}),
                   {Mat3(1), {0, float(SmallIsland::SEA_Y) - kThick / 2, 0}});
    Game::current().scene()->add(std::move(ice));
}

void SmallIslandMap::draw_minimap() {
    constexpr int kPicture = 200;  // pixels a side
    constexpr Color kSea{0.13f, 0.33f, 0.5f}, kSand{0.66f, 0.6f, 0.44f}, kLow{0.2f, 0.3f, 0.16f},
        kHigh{0.5f, 0.5f, 0.34f}, kRoad{0.36f, 0.35f, 0.33f};
    const float cell = 2 * half / kPicture;
    Image image(kPicture, kPicture);
    for (int j = 0; j < kPicture; ++j)
        for (int i = 0; i < kPicture; ++i) {
            // Samples the middle of each pixel: with 400 m over 200 pixels a cell is 2 m, and
            // pixel 0 stands for -199.
            const Vec3 p(-half + (float(i) + 0.5f) * cell, 0, -half + (float(j) + 0.5f) * cell);
            const float coast = coast_dist(p);
            // The first match wins, so sand covers a road near the shore. Land off the road blends
            // with height and reaches the high colour at 20 m.
            const Color ground = coast > 0                            ? kSea
                                 : coast > -float(SmallIsland::BEACH) ? kSand
                                 : land_.roads.road_dist(p) < 0
                                     ? kRoad
                                     : lerp(kLow, kHigh, clamp01(terrain_height(p) / 20));
            image.set(i, j, ground.with_alpha(1));
        }
    minimap_texture = make_texture("minimapa", std::move(image), true, false);
}
