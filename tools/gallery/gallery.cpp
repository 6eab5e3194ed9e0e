#include "tools/gallery/gallery.h"

#include <algorithm>

namespace gallery {

std::vector<Entry>& scenes() {
    static std::vector<Entry> all;
    return all;
}

Registrar::Registrar(const char* name, const char* shows, void (*build)(Placed&)) {
    auto& all = scenes();
    Entry it{name, shows, build};
    all.insert(std::upper_bound(all.begin(), all.end(), it,
                                [](const Entry& a, const Entry& b) { return a.name < b.name; }),
               it);
}

namespace {
struct Root : Placed {
    void (*build)(Placed&) = nullptr;
    void ready() override { build(*this); }
};
}  // namespace

void register_all(Game& game) {
    for (const Entry& it : scenes())
        game.register_scene(it.name, [it] {
            auto root = make<Root>();
            root->name = it.name;
            root->build = it.build;
            return root;
        });
}

Camera& look_from(Placed& root, Vec3 eye, Vec3 at, float fov) {
    Camera& camera = root.add<Camera>();
    camera.fov = fov;
    camera.set_position(eye);
    camera.look_at(at);
    camera.make_current();
    return camera;
}

SunLight& sunshine(Placed& root, Vec3 toward_sun) {
    Environment& air = *Scene::of_current().environment;
    air = {};
    air.background = Environment::Background::sky;
    air.sky = std::make_shared<Material>();
    air.sky->program = "sky";
    air.ambient_from_sky = 1;
    air.ambient_energy = 1.3f;
    air.exposure = 0.85f;
    air.fog_density = 0.0018f;
    SunLight& sun = root.add<SunLight>();
    sun.look_at(-toward_sun);
    sun.energy = 3.4f;
    sun.color = {1, 0.95f, 0.86f, 1};
    sun.shadows = true;
    sun.shadow_distance = 60;
    return sun;
}

MeshObject& floor(Placed& root, float size, Color color) {
    MeshObject& it = root.add<MeshObject>(make_mesh(plane_surface({size, size})));
    it.change().material = make_material(color, 0.85f);
    return it;
}

}  // namespace gallery
