#pragma once
// One small scene per facility. A file of this folder registers its scenes:
//
//     GALLERY("shadows", "Soft sun shadows with stable edges") { root.add<MeshObject>(...); }
//
// `root` is the scene's root object, inside the tree. Look at them with
//     build/bin/snapshot shadows out.png          or, in a window, build/bin/gallery shadows
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/graphics.h"

namespace game {
class MapBuilder;
class BuiltMap;
}  // namespace game

namespace gallery {

using namespace engine;

struct Entry {
    std::string name, shows;
    std::function<void(Placed& root)> build;
};
std::vector<Entry> scenes();  // by name, the worlds of tools/worlds among them
void register_all(Game& game);

struct Registrar {
    Registrar(const char* name, const char* shows, void (*build)(Placed&));
};

// A camera that looks from one point to another, made current.
Camera& look_from(Placed& root, Vec3 eye, Vec3 at, float fov = 60);
// A camera over a built map; or from EYE=x,y,z to AT=x,y,z, of which there may be several, for a second each. A
// height "+1.7" is above the ground. WEATHER=chuva lets it rain. With WALK=1 the player stands at the first point
// and is moved by the keys. SPEED=12 carries the camera on towards AT, over hill and dale.
void look_round(Placed& root, game::BuiltMap& map, Vec3 eye, Vec3 at);
void put_player(Placed& root, Vec3 feet, Vec3 toward);
std::vector<Vec3> points_of(const char* variable, const game::MapBuilder& b);  // such as EYE
// A second at each; the last aim is kept.
void look_from_each(Placed& root, std::vector<Vec3> eyes, std::vector<Vec3> aims);
// Sun, sky colour and a floor to stand on.
SunLight& sunshine(Placed& root, Vec3 toward_sun = {0.5f, 0.8f, 0.4f});
MeshObject& floor(Placed& root, float size = 20, Color color = {0.45f, 0.45f, 0.43f, 1});
// One of the surfaces in assets/realistic/textures, so many metres wide.
MaterialPtr surface_set(const std::string& name, float metres);

}  // namespace gallery

#define GALLERY_NUMBERED(name, shows, number)                                           \
    static void build_##number(::engine::Placed& root);                                 \
    static const ::gallery::Registrar registrar_##number(name, shows, &build_##number); \
    static void build_##number([[maybe_unused]] ::engine::Placed& root)
#define GALLERY_EXPANDED(name, shows, number) GALLERY_NUMBERED(name, shows, number)
#define GALLERY(name, shows) GALLERY_EXPANDED(name, shows, __COUNTER__)
