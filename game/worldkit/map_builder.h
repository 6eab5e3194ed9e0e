#pragma once
// The kit that every map is built with, from a seed, in code. One is made for every match:
//
//     MapBuilder b(root, 4242);
//     b.setup_environment();
//     MapBody& rock = b.box({4, 0.5f, 2}, {2, 1, 2}, MapBuilder::ROCK);
//     rock.climb = true;
//     b.flush();                       // what was built becomes objects under the root
//
// Building only writes records, and every machine must write the same: it draws from `rng` alone, one draw a
// statement, in a fixed order, and takes its sines from engine/base/exact.h. Nothing may depend on the clock,
// the settings or the network. A detail that may be left out draws from a generator of its own; so does what
// was added to a map later, or it writes the state of `rng` back.
//
// Positions and sizes in metres; a rotation triple is pitch, yaw, roll.
#include <deque>
#include <functional>
#include <memory>
#include <span>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/rng.h"
#include "engine/tree/ref.h"
#include "game/worldkit/map_records.h"

namespace engine {
class Material;
class Placed;
class SunLight;
struct Environment;
}  // namespace engine

namespace game {

class MapBuilder {
public:
    using P = Pattern;

    explicit MapBuilder(uint64_t seed = 1337);  // records alone, without a game
    explicit MapBuilder(Placed& root, uint64_t seed = 1337);
    ~MapBuilder();
    MapBuilder(const MapBuilder&) = delete;

    Placed* const root = nullptr;  // at the world's origin
    Rng rng;
    Rng grass_rng;  // so that the grass setting changes nothing else

    // --- primitives: solid, to see, or both ----------------------------------------------------------------
    MapBody& box(Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0), P pattern = P::by_color,
                 bool visible = true);
    MapBody& group_body();  // at the origin; takes many shapes
    void box_shape(MapBody& group, Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0),
                   P pattern = P::by_color, bool visible = true);
    void visual_box(Vec3 center, Vec3 size, Color color, Vec3 rotation = Vec3(0), P pattern = P::by_color);
    void visual_cylinder(Vec3 center, double radius, double height, Color color, Vec3 rotation = Vec3(0),
                         P pattern = P::by_color, int segments = 12);
    void plane(Vec3 center, Vec2 size, Color color, double yaw = 0, double lift = 0.01,
               P pattern = P::by_color);
    void road(Vec3 a, Vec3 b, double width, Color color, double lift = 0.01);
    void road_strip(std::span<const Vec3> points, double width, Color color, double lift = 0.01);
    void wall_line(Vec3 a, Vec3 b, double height, double thickness, Color color, P pattern = P::by_color,
                   bool follow_ground = false);
    void ramp(Vec3 start, double width, double height, double length, Color color, double yaw = 0);
    // Fills the gap under what stands on a slope. `bounds` are those of a prop whose base is its place.
    void foundation(Vec3 base, double yaw, double width, double depth, Color color, P pattern = P::by_color);
    void foundation(Vec3 base, double yaw, const Aabb& bounds, Color color, P pattern = P::by_color);
    void sign(std::string text, Vec3 at, double scale);
    void glowing_box(Vec3 center, Vec3 size, Color color);  // of a lamp; casts no shadow
    MapLight& light(Vec3 at, Color color, double energy, double range, double attenuation);

    static P pattern_for(Color color);

    // --- placement -----------------------------------------------------------------------------------------
    std::function<double(Vec3)> ground_height;  // none: 0 everywhere
    double terrain_height(Vec3 point) const { return ground_height ? ground_height(point) : 0; }

    void _mark_urban_disc(Vec3 center, double radius);  // paved ground
    void _mark_urban_line(Vec3 a, Vec3 b, double width);
    void _mark_footprint(Vec3 base, const Mat3& basis, Vec3 lo, Vec3 hi);
    bool in_footprint(Vec3 point) const;
    bool near_urban(Vec3 point, double distance = 6) const;
    void _add_passage(Vec3 point);  // of doors and stairs: props keep clear of it
    Vec3 _off_passage(Vec3 position) const;

    // --- what has been built -------------------------------------------------------------------------------
    std::vector<MapMaterial> materials;
    std::vector<MapMesh> meshes;
    std::vector<MapPart> parts;
    std::deque<MapBody> bodies;  // they stay where they are: callers add marks
    std::vector<MapText> texts;
    std::vector<MapLight> lights;
    std::shared_ptr<MapSpots> spots;
    std::vector<BuiltHouse> built;
    std::vector<NavLink> nav_links;
    std::vector<InteriorSpot> interior_spots;
    std::vector<RoomSpot> room_spots;
    std::vector<ZipRoof> zip_roofs;
    std::vector<Vec3> cat_spots;
    int material_of(Color color, P pattern = P::by_color, bool curved = false);
    int64_t records_hash() const;  // of all of it

    // --- the match's sky and light, and objects from records ----------------------------------------------
    std::shared_ptr<Environment> environment;
    Ref<SunLight> sun_light;
    std::shared_ptr<Material> sky_mat;
    void setup_environment();   // first, once
    void indoor_environment();  // after it: no sky, sun or fog
    static void add_fill_lights(Placed& parent, bool night);
    std::shared_ptr<Material> mat(Color color, P pattern = P::by_color, bool curved = false);
    static std::shared_ptr<Material> _vc_mat(P pattern, bool curved);  // coloured by the vertices
    void flush();                                                      // again after building more

    static constexpr std::string_view SKY_DIR = "assets/realistic/sky/",
                                      SKY_CLEAR = "kloofendal_38d_partly_cloudy_puresky.hdr",
                                      SKY_OVERCAST = "kloofendal_overcast_puresky.hdr",
                                      SKY_MIST = "kloofendal_misty_morning_puresky.hdr";
    static constexpr float SUN_ELEVATION = 37.6f, SUN_AZIMUTH = 36.2f;  // degrees; from north to east
    static Vec3 toward_sun(float elevation = SUN_ELEVATION);

    // --- of the current game -------------------------------------------------------------------------------
    static const MapSpots& last_spots();  // of the last builder that had a root
    static bool in_tall_grass(Vec3 point) { return last_spots().in_tall_grass(point); }
    static bool leve();  // light mode: fewer details; stays until set again
    static void set_leve(bool on);
    static bool wants_leve();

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

    static constexpr double WALL_T = 0.3;   // m, thickness of walls
    static constexpr double FLOOR_H = 3.0;  // a storey
    static constexpr double STAIR_W = 2.2, STAIR_LAND = 1.8;
    static constexpr double ZIP_MIN_H = 9.0;  // lowest roof with a rope
    static constexpr double PASSAGE_R = 1.5;
    static constexpr double WOOD_THIN = 0.45;    // thinner wood lets bullets through,
    static constexpr float WOOD_THROUGH = 0.7f;  // with this share of their damage

private:
    using Cell = uint64_t;
    int material_of(const MapMaterial& material);
    void part(const MapForm& form, const Transform& at, Color color, P pattern, bool curved = false);

    std::unordered_set<Cell> urban_, footprints_;
    std::unordered_map<Cell, std::vector<Vec3>> passages_;
    std::shared_ptr<Material> made_material(int number);
    struct Made;  // what the records have become
    std::shared_ptr<Made> made_;
};

}  // namespace game
