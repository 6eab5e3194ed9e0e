#pragma once
// What a map consists of, as plain records in the order in which it was built. Scene objects, bodies, the map
// picture and the world's hash are made from them, so a world can be built and compared without any of that.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "game/core/tables/pattern.h"

namespace game {
using namespace engine;

struct MapForm {
    enum class Kind : uint8_t { box, cylinder, plane, mesh };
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
};

struct MapMesh {
    std::vector<Vec3> positions, normals;
    std::vector<Vec2> uv;
    std::vector<uint32_t> indices;  // front faces are clockwise
};

struct MapMaterial {
    Color color;
    Pattern pattern = Pattern::PLAIN;
    bool curved = false;    // cylinders: the picture is blended round them
    bool glows = false;     // shines by itself and takes no light
    float road_length = 0;  // m
    bool operator==(const MapMaterial&) const = default;
};

struct MapPart {  // something to see
    MapForm form;
    Transform at;
    int material = 0;
    bool shadow = true;
};

struct MapBody {  // something solid, with the marks that others read
    struct Piece {
        MapForm form;
        Transform at;                   // in the body
        std::string_view surface = {};  // where it differs from the body's
    };
    Transform at;
    std::vector<Piece> shapes;
    std::string_view surface = {};  // "madeira", "metal", ...; empty counts as "concreto"
    float soft = 1;                 // factor on a bullet's damage through it; 1: not soft
    bool climb = false, see_through = false, terrain = false;
    uint32_t layer = 1;
};

struct MapText {  // stands upright and turns to the camera
    std::string text;
    Vec3 at{0};
    float pixel_size = 0.01f;  // m
};

struct MapLight {
    Vec3 at{0};
    Color color;
    float energy = 1, range = 5, attenuation = 1, specular = 0.5f;
    float fade_begin = 0, fade_length = 10;  // m from the camera; 0: never
    float fog_share = 1;
};

// --- spots: what the rules of a match find on the map -----------------------------------------------------

struct ChestSpot {
    Vec3 pos{0};
    float yaw = 0;
    bool inside = false, roof = false, rare = false, abrigo = false;
};
struct GroundLootSpot {
    Vec3 pos{0};
    std::string_view kind;  // "arma", "cura", "suporte"
    bool inside = false, abrigo = false;
};
struct LightSpot {
    Vec3 pos{0};
    std::string_view kind;  // "casa", "poste", "vela"
};
struct FillSpot {  // one a storey
    Vec3 pos{0};
    float range = 5;  // m
};
struct GrassZone {     // tall enough to hide in
    Vec2 center{0};    // x, z
    float radius = 0;  // m
};
struct MapSpots {
    std::vector<ChestSpot> chest_spots;
    std::vector<GroundLootSpot> ground_loot_spots;
    std::vector<LightSpot> light_spots;
    std::vector<FillSpot> fill_spots;
    std::vector<GrassZone> tall_grass_zones;
    bool in_tall_grass(Vec3 point) const;
};

struct BuiltHouse {
    Vec3 base{0}, size{0};
    float yaw = 0;
};
struct NavLink {
    Vec3 from{0}, to{0};
};
struct InteriorSpot {
    Transform at;  // at mid height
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

}  // namespace game
