#pragma once
// The kit that every map is built with, from a seed, in code. One is made for every match:
//
//     MapBuilder b(4242);
//     b.box({4, 0.5f, 2}, {2, 1, 2}, MapBuilder::ROCK).climb = true;
//     building(b, {0, 0, -20}, {12, 6, 10}, MapBuilder::WALL_A);      // building.h
//     prop(b, "crate", {3, 0, 3});                                    // props.h
//
// Building only writes records; game/worldkit/scene makes objects of them. Every machine must write the same: a
// build takes its random numbers only from `rng`, one in each statement and in a fixed order, and its sines from
// engine/base/exact.h. Nothing may depend on the clock, the settings or the network. A detail that may be left out
// has a random generator of its own; so has a part that was added to a map later, unless it restores the state of
// `rng`.
//
// The builder itself knows shapes, and where there is room. Everything else is done by functions beside it:
//
//     building.h   houses, with floors.h, rooms.h, furniture.h, spots.h, facade.h
//     terrain.h    the ground        trees.h, grass.h   what grows on it
//     props.h      the catalogue, cars, containers, clutter
//
// Positions and sizes in metres; a rotation triple is pitch, yaw, roll.
#include <array>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/rng.h"
#include "game/worldkit/builder/map_records.h"
#include "game/worldkit/builder/model_pieces.h"

namespace game {

inline constexpr double kTurn = 2 * 3.14159265358979;  // [rad] all the way round

class GrassField;

class MapBuilder : public MapRecords {
public:
    using P = Pattern;

    explicit MapBuilder(uint64_t seed = 1337);
    MapBuilder(const MapBuilder&) = delete;

    Rng rng;
    Rng grass_rng;          // its own, so that the grass setting changes nothing else
    int grass_setting = 2;  // 0 to 3
    bool leve = false;      // light mode: less to see, the same to walk on, to open and to hide behind

    // Calls work(i) for each i below count. In a match several threads do it; such work must take no random numbers.
    std::function<void(size_t count, const std::function<void(size_t)>& work)> each =
        [](size_t count, const std::function<void(size_t)>& work) {
            for (size_t i = 0; i < count; ++i) work(i);
        };

    // --- shapes: solid, to see, or both --------------------------------------------------------------------
    MapBody& box(Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0), P pattern = P::by_color,
                 bool visible = true);
    MapBody& group_body();  // at the origin; takes many shapes
    void box_shape(MapBody& group, Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0),
                   P pattern = P::by_color, bool visible = true);
    void visual_box(Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0), P pattern = P::by_color);
    MapBody& cylinder(Vec3 base, double radius, double height, Color color, int segments = 10,
                      P pattern = P::by_color);
    void visual_cylinder(Vec3 center, double radius, double height, Color color, Vec3 rotation = Vec3(0),
                         P pattern = P::by_color, int segments = 12);
    void plane(Vec3 center, Vec2 size, Color color, double yaw = 0, double lift = 0.01,
               P pattern = P::by_color);
    void road(Vec3 a, Vec3 b, double width, Color color, double lift = 0.01);
    void road_strip(std::span<const Vec3> points, double width, Color color, double lift = 0.01);
    void wall_line(Vec3 a, Vec3 b, double height, double thickness, Color color, P pattern = P::by_color,
                   bool follow_ground = false);
    void ramp(Vec3 start, double width, double height, double length, Color color, double yaw = 0);
    MapBody& invisible_wall(Vec3 center, Vec3 size);
    // Fills the gap under a thing that stands on a slope. `bounds`: of a prop whose base is at its place.
    void foundation(Vec3 base, double yaw, double width, double depth, Color color, P pattern = P::by_color);
    void foundation(Vec3 base, double yaw, const Aabb& bounds, Color color, P pattern = P::by_color);
    void sign(std::string text, Vec3 at, double scale);
    void glowing_box(Vec3 center, Vec3 size, Color color);  // of a lamp; casts no shadow
    MapLight& light(Vec3 at, Color color, double energy, double range, double attenuation);

    // Any form in any material.
    MapPart& _add_part(const MapForm& form, const Transform& at, int material);
    int material_of(Color color, P pattern = P::by_color, bool curved = false);
    int material_of(const MapMaterial& material);
    static P pattern_for(Color color);

    // One more copy of a model that is drawn in crowds, such as a tree.
    void _batch(std::string_view model, const Transform& at);
    void occluder_quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d);  // a large wall that hides what is behind it

    // --- placement -----------------------------------------------------------------------------------------
    std::function<double(Vec3)> ground_height;  // used until there is terrain; empty: 0 everywhere
    double terrain_height(Vec3 point) const;

    void _mark_urban_disc(Vec3 center, double radius);  // paved ground
    void _mark_urban_line(Vec3 a, Vec3 b, double width);
    void _mark_footprint(Vec3 base, const Mat3& basis, Vec3 lo, Vec3 hi);
    bool in_footprint(Vec3 point) const;
    bool near_urban(Vec3 point, double distance = 6) const;
    void _add_passage(Vec3 point);  // of doors and stairs: props keep clear of it
    Vec3 _off_passage(Vec3 position) const;

    // Bounding boxes of models that differ from the catalogue's, as the game data has them. The same on every
    // machine.
    std::map<std::string, Aabb, std::less<>> measured;
    Aabb prop_box(std::string_view id) const;  // empty for none

    // The meshes of a place that is one model; none where there is no such file. A match reads them from the game data.
    std::function<std::vector<ModelPiece>(std::string_view file)> pieces_of = [](std::string_view) {
        return std::vector<ModelPiece>();
    };

    // --- what has been built, besides the MapRecords -------------------------------------------------------
    std::shared_ptr<MapSpots> spots;                 // shared, since they outlive the builder
    std::vector<std::array<Vec3, 2>> _wire_anchors;  // both ends of a facade; wires() strings them
    std::vector<std::shared_ptr<const GrassField>> grass_fields;  // grass.h
    int64_t records_hash() const;                                 // a hash of all records

    // --- the palette ---------------------------------------------------------------------------------------
    static constexpr Color GRASS{0.42f, 0.6f, 0.3f}, CONCRETE{0.72f, 0.7f, 0.66f},
        ASPHALT{0.3f, 0.31f, 0.33f}, DIRT{0.66f, 0.53f, 0.38f}, SAND{0.86f, 0.76f, 0.58f},
        WOOD{0.56f, 0.38f, 0.24f}, ROOF{0.8f, 0.42f, 0.25f}, WALL_A{0.96f, 0.88f, 0.74f},
        WALL_B{0.93f, 0.74f, 0.47f}, WALL_C{0.88f, 0.55f, 0.4f}, STONE{0.78f, 0.74f, 0.66f},
        PAVING{0.72f, 0.64f, 0.53f}, TEAL{0.16f, 0.56f, 0.58f}, RED{0.75f, 0.27f, 0.22f},
        BLUE{0.24f, 0.45f, 0.7f}, GREEN{0.3f, 0.52f, 0.34f}, YELLOW{0.92f, 0.7f, 0.26f},
        GRAY{0.55f, 0.57f, 0.6f}, ROCK{0.62f, 0.6f, 0.55f}, BRICK{0.7f, 0.38f, 0.28f};
    static constexpr Color WALL_COLORS[] = {
        WALL_A, WALL_B, WALL_C, {0.94f, 0.66f, 0.55f}, {0.97f, 0.8f, 0.62f}, {0.9f, 0.84f, 0.72f}};
    static constexpr Color INNER_COLORS[] = {{0.86f, 0.84f, 0.78f},
                                             {0.8f, 0.76f, 0.66f},
                                             {0.74f, 0.8f, 0.76f},
                                             {0.84f, 0.78f, 0.72f},
                                             {0.76f, 0.78f, 0.82f}};
    static constexpr Color ACCENTS[] = {
        TEAL, TEAL, {0.82f, 0.42f, 0.24f}, {0.25f, 0.45f, 0.72f}, {0.4f, 0.6f, 0.38f}, {0.85f, 0.65f, 0.2f}};
    static constexpr Color CONTAINER_COLORS[] = {{0.2f, 0.33f, 0.52f},  {0.62f, 0.3f, 0.18f},
                                                 {0.28f, 0.4f, 0.26f},  {0.5f, 0.2f, 0.17f},
                                                 {0.17f, 0.42f, 0.42f}, {0.66f, 0.48f, 0.18f}};

    static constexpr double WALL_T = 0.3;   // [m] thickness of walls
    static constexpr double FLOOR_H = 3.0;  // a storey
    static constexpr double STAIR_W = 2.2, STAIR_LAND = 1.8;
    static constexpr double ZIP_MIN_H = 9.0;  // lowest roof with a rope
    static constexpr double PASSAGE_R = 1.5;
    static constexpr double WOOD_THIN = 0.45;    // thinner wood lets bullets through,
    static constexpr float WOOD_THROUGH = 0.7f;  // with this share of their damage

    static constexpr BodyLayers SOLID_LAYER = collision::world, COVER_LAYER = collision::cover,
                                BULLET_LAYER = collision::bullets;

private:
    using Cell = uint64_t;
    std::unordered_set<Cell> urban_, footprints_;
    std::unordered_map<Cell, std::vector<Vec3>> passages_;
    std::unordered_map<std::string, int> model_numbers_;
    std::unordered_multimap<int64_t, int> material_numbers_;  // by what fingerprint_of() says
};

}  // namespace game
