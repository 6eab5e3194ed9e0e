#pragma once
// The parts of a map, as plain records in the order in which they were built. Scene objects, bodies, the map's
// picture and the world's hash are made from them, so a world can be built and compared without any of those.
//
// A new kind of record is a struct of at most 12 fields here, a list of it in MapRecords, and what it becomes
// in game/worldkit/scene.
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/layers.h"
#include "engine/base/math.h"
#include "game/core/tables/pattern.h"
#include "game/shared/collision.h"

namespace game {
using namespace engine;

// --- what is seen and what is solid ------------------------------------------------------------------------

struct MapForm {
    enum class Kind : uint8_t { box, cylinder, plane, mesh, sphere, capsule };
    Kind kind = Kind::box;
    Vec3 size{1};    // a cylinder's: top radius, height, bottom radius; a plane's: width, 0, depth
    int number = 0;  // of a cylinder's sides; of a mesh in the builder's list
    bool operator==(const MapForm&) const = default;

    static MapForm box(Vec3 size) { return {Kind::box, size}; }
    static MapForm cylinder(double top, double bottom, double height, int sides) {
        return {Kind::cylinder, Vec3(top, height, bottom), sides};
    }
    static MapForm plane(double width, double depth) { return {Kind::plane, Vec3(width, 0, depth)}; }
    static MapForm mesh(int number) { return {Kind::mesh, Vec3(1), number}; }
    static MapForm sphere(double radius) { return {Kind::sphere, Vec3(radius, 2 * radius, radius)}; }
    static MapForm capsule(double radius, double height) {  // over both ends
        return {Kind::capsule, Vec3(radius, height, radius)};
    }
};

struct MapMesh {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uv = {};
    std::vector<uint32_t> indices = {};  // front faces are clockwise
};

struct MapParameter {  // of a material program, or a value that all of them read
    std::string name = {};
    std::variant<float, Vec2, Vec3, Color, std::string> value = {};  // the last: an image of the game data
    bool operator==(const MapParameter&) const = default;
};

struct MapMaterial {
    Color color = {};
    Pattern pattern = Pattern::PLAIN;
    bool curved = false;    // cylinders: the picture is blended round them
    bool glows = false;     // shines by itself and takes no light
    float road_length = 0;  // [m]
    // Anything else, such as water: its program of shaders/ with its parameters. Only the colour counts then.
    std::string program = {};
    std::vector<MapParameter> parameters = {};
    bool transparent = false, two_sided = false;
    bool operator==(const MapMaterial&) const = default;
};

struct MapPart {  // something to see
    MapForm form = {};
    Transform at = {};
    int material = 0;
    bool shadow = true;
    bool keep_shadow = false;  // however small it is
    bool building = false;     // is not drawn where the far blocks are
    float until = 0;           // [m] from the camera, for things too thin to be seen from afar; 0: no limit
};

struct MapBody {  // something solid, with the marks that others read
    struct Piece {
        MapForm form = {};
        Transform at = {};              // in the body
        std::string_view surface = {};  // where it differs from the body's
    };
    Transform at = {};
    std::vector<Piece> shapes = {};
    std::string_view surface = {};  // "madeira", "metal", ...; empty counts as "concreto"
    float soft = 1;                 // factor on a bullet's damage through it; 1: not soft
    bool climb = false, see_through = false, terrain = false;
    BodyLayers layer = collision::world;
};

struct MapText {
    std::string text = {};
    Vec3 at{0};
    float pixel_size = 0.01f;  // [m]
    int font_size = 64;        // pixels
    float outline = 12;        // pixels
    Color color = {};
    bool painted = false;  // read from its +z only; the others stand upright and turn to the camera
    Mat3 basis{1};         // of a painted one
    bool lit = false;      // dark at night
    float until = 0;       // [m] from the camera; 0: far away
};

struct MapLight {
    Vec3 at{0};
    Color color = {};
    float energy = 1, range = 5, attenuation = 1, specular = 0.5f;
    float fade_begin = 0, fade_length = 10;  // [m] from the camera; 0: never
    float fog_share = 1;
    float cone = 0;        // [degrees] from its axis, downward; 0: it shines all round
    bool shadows = false;  // where the player has them switched on
};

struct MapSmoke {  // as seen from far away: it rises from burnt ruins, or over a fire
    Vec3 at{0};
    float size = 1;
    bool fire = false;  // the flames, not their smoke
};

struct MapFog {  // a bank of fog, an ellipsoid
    Vec3 center{0}, size{1};
    Color color = {};
    float density = 0.01f;
};

struct MapDecal {  // on a wall; a picture of the wall atlas
    Vec3 center{0}, half_width{1, 0, 0}, half_height{0, 1, 0}, normal{0, 0, 1};
    int picture = 0;
};

// --- models ------------------------------------------------------------------------------------------------

struct MapProp {  // one of the catalogue, with the marks of a body
    std::string id = {};
    Transform at = {};  // turned, not scaled
    float scale = 1;
    bool collide = true;
    std::string_view surface = {};
    float soft = 1;
    bool climb = false, see_through = false;
    std::vector<MapParameter> recolour = {};  // by the names of its materials
};

struct MapShell {  // a model stretched to a size, only to be looked at: a building that is a solid block
    std::string id = {};
    Transform at = {};  // the middle of its base
    Vec3 size{1};       // of all of it, in its own frame
    Color tint = {};
    bool shadow = true;
};

struct SceneryDress {  // how a model's meshes are shown where their file is not to decide
    static constexpr int kOwn = -1;
    struct Part {
        int node = 0;  // in the file
        bool hidden = false, shadow = true;
        int material = kOwn;  // in the list
        float until = 450;    // [m] from the camera
    };
    std::vector<Part> parts = {};
    float runs = 0;  // [m] its first clip runs while the camera is so near; 0: never
};
// A whole place that was modelled elsewhere, only to be looked at; its solid parts are bodies.
struct MapScenery {
    std::string file = {};
    Transform at = {};  // scaled too
    float until = 450;  // [m] from the camera
    std::shared_ptr<const SceneryDress> dress = {};
};

struct MapInstance {  // a plant or another model without a body, drawn with all others of its kind
    int model = 0;    // its name in `models`
    Transform at = {};
};

struct MapLeaves {  // ivy and flowers on a wall
    std::string_view kind = {};
    std::vector<Vec3> points = {};
    Vec3 normal{0, 0, 1};
    Vec2 sizes{0.5f, 1};  // [m] smallest and largest card
    uint32_t seed = 0;
};

// --- the ground --------------------------------------------------------------------------------------------

struct MapTerrain {  // n cells a side, n + 1 heights, from (-half, -half) on, row by row
    int n = 0;       // 0: none
    double half = 0, step = 0, collide_half = 0;  // [m]
    std::vector<float> heights = {};
    std::vector<Color> tints = {};
    double height(Vec3 point) const;  // exactly that of its triangles
};

struct MapTuft {                        // of grass
    static constexpr float kCell = 20;  // [m]
    uint16_t x = 0, z = 0;              // 0 to 65535 across the cell
    uint16_t yaw = 0;                   // 65536 a turn
    uint16_t size = 0, height = 0;      // thousandths; the height beside the size
    int8_t rise_x = 0, rise_z = 0;      // of the ground under it, in 64ths of a metre a metre
    float y = 0;                        // [m]
};
struct MapGrass {  // the tufts that one call has scattered in one cell
    enum class Kind : uint8_t { tall, field, london };
    Kind kind = Kind::field;
    IVec2 cell{0};
    std::vector<MapTuft> tufts = {};
};

// --- things that move or break -----------------------------------------------------------------------------

struct MapDoor {
    Transform hinge = {};
    Color color = {};
    float width = 1.4f, height = 2.2f;
    int style = 0;
};
struct MapLadder {
    Vec3 foot{0};
    float yaw = 0, height = 3;
};
struct MapZipline {
    Vec3 a{0}, b{0};
};
struct MapRope {  // from a post's tip on a roof down to the ground
    Vec3 tip{0};
    float ground = 0;
    Vec3 roof{0};  // where its rider stands at the top
};
struct MapPane {  // of glass, upright
    Vec3 center{0}, normal{0, 0, 1};
    float half_width = 0.5f, half_height = 0.5f;
    IVec2 block{0};  // all panes of a building are drawn with one block, of 96 m
    bool breaks = true;
};

// --- for the picture from afar -----------------------------------------------------------------------------

struct MapOccluder {
    Vec3 a{0}, b{0}, c{0}, d{0};
};
struct FarBlock {  // stands in for a building farther than 350 m
    Vec3 base{0}, size{0};
    float yaw = 0;
    Color wall = {};
};

// --- spots: what the rules of a match find on the map ------------------------------------------------------

struct ChestSpot {
    Vec3 pos{0};
    float yaw = 0;
    bool inside = false, rare = false, abrigo = false;
    IVec3 roof{0};  // which building's roof it is on
    bool on_roof = false;
};
struct GroundLootSpot {
    Vec3 pos{0};
    std::string_view kind = {};  // "arma", "cura", "suporte"
    bool inside = false, abrigo = false;
};
struct BuiltHouse {
    Vec3 base{0}, size{0};
    float yaw = 0;
};
struct LightSpot {
    Vec3 pos{0};
    std::string_view kind = {};  // "casa", "poste", "vela", "farol", "lanternas" beside a post
    BuiltHouse house = {};       // the room that it lights; without a size: none
};
struct FillSpot {  // one a storey
    Vec3 pos{0};
    float range = 5;        // [m]
    BuiltHouse house = {};  // the storey
};
struct GrassZone {     // tall enough to hide in
    Vec2 center{0};    // x, z
    float radius = 0;  // [m]
};
struct MapSpots {
    std::vector<ChestSpot> chest_spots = {};
    std::vector<GroundLootSpot> ground_loot_spots = {};
    std::vector<LightSpot> light_spots = {};
    std::vector<FillSpot> fill_spots = {};
    std::vector<GrassZone> tall_grass_zones = {};
    bool in_tall_grass(Vec3 point) const;
};

struct NavLink {
    Vec3 from{0}, to{0};
};
struct InteriorSpot {
    Transform at = {};  // at mid height
    Vec3 size{0};
};
struct RoomSpot {
    Vec3 floor{0};  // its centre
    Mat3 basis{1};
    float width = 0, depth = 0;
};
struct ZipRoof {  // tall and flat
    Vec3 pos{0};
    float yaw = 0, w = 0, d = 0, roof_y = 0;
};

// --- all of it ---------------------------------------------------------------------------------------------

struct MapRecords {
    std::vector<MapMaterial> materials;
    std::vector<MapMesh> meshes;
    std::vector<MapPart> parts;
    std::deque<MapBody> bodies;  // a deque, since callers keep references and add marks
    std::vector<MapText> texts;
    std::vector<MapLight> lights;
    std::vector<MapSmoke> smokes;
    std::vector<MapFog> fogs;
    std::vector<MapDecal> decals;

    std::deque<MapProp> props;  // a deque for the same reason
    std::vector<MapShell> shells;
    std::vector<MapScenery> scenery;
    std::vector<std::string> models;
    std::vector<MapInstance> instances;
    std::vector<MapLeaves> leaves;

    MapTerrain ground;
    std::vector<MapGrass> grass;

    std::vector<MapDoor> doors;
    std::vector<MapLadder> ladders;
    std::vector<MapZipline> ziplines;
    std::vector<MapRope> ropes;
    std::vector<MapPane> panes;

    std::vector<MapOccluder> occluders;
    std::vector<FarBlock> far_blocks;
    std::vector<MapParameter> values;  // that every material program can read
    bool indoor = false;               // no sky, sun or fog

    std::vector<BuiltHouse> built;
    std::vector<NavLink> nav_links;
    std::vector<InteriorSpot> interior_spots;
    std::vector<RoomSpot> room_spots;
    std::vector<ZipRoof> zip_roofs;
    std::vector<Vec3> cat_spots;
};

}  // namespace game
