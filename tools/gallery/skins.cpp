// Paint jobs for guns: one of each pattern.
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

GALLERY("skins", "Weapon skins: one of each pattern") {
    using namespace gallery;
    look_from(root, {0, 0.1f, 3.1f}, {0, 0.06f, 0}, 40);
    sunshine(root, {0.4f, 0.7f, 0.9f});
    struct Skin {
        int pattern;
        Color c1, c2, c3;
        float metal, rough;
        Color glow, glow2;
        float energy, flow;
    };
    const Color none{0, 0, 0, 1};
    const Skin skins[] = {
        {0, {0.85f, 0.86f, 0.88f}, none, none, 1, 0.1f, none, none, 0, 0},
        {1, {0.16f, 0.22f, 0.12f}, {0.32f, 0.36f, 0.2f}, {0.25f, 0.18f, 0.11f}, 0.05f, 0.75f, none, none, 0, 0},
        {2, {0.85f, 0.42f, 0.08f}, {0.05f, 0.04f, 0.03f}, {0.95f, 0.85f, 0.65f}, 0.1f, 0.5f, none, none, 0, 0},
        {3, {0.3f, 0.31f, 0.33f}, {0.5f, 0.51f, 0.53f}, {0.14f, 0.14f, 0.15f}, 0.1f, 0.7f, none, none, 0, 0},
        {4, {0.03f, 0.03f, 0.035f}, {0.16f, 0.16f, 0.18f}, {0.1f, 0.1f, 0.1f}, 0.35f, 0.35f, none, none, 0, 0},
        {5, {0.04f, 0.045f, 0.06f}, {0.3f, 0.9f, 1}, none, 0.4f, 0.3f, {0.25f, 0.85f, 1}, {0.8f, 0.25f, 1}, 3, 1},
        {6, {0.97f, 0.83f, 0.54f}, {0.86f, 0.68f, 0.38f}, {0.97f, 0.83f, 0.54f}, 1, 0.3f, none, none, 0, 0},
        {7, {0.97f, 0.83f, 0.54f}, {0.86f, 0.68f, 0.38f}, none, 1, 0.26f, {1, 0.45f, 0.08f}, {1, 0.85f, 0.35f}, 5, 0.5f},
        {8, {0.56f, 0.58f, 0.62f}, {0.09f, 0.09f, 0.1f}, none, 1, 0.34f, none, none, 0, 0},
        {9, {0.3f, 0.04f, 0.03f}, {0.04f, 0.02f, 0.02f}, none, 0.6f, 0.3f, {1, 0.3f, 0.03f}, none, 2.5f, 0},
        {10, {0.05f, 0.08f, 0.2f}, {0.8f, 0.82f, 0.86f}, {0.7f, 0.1f, 0.08f}, 0.2f, 0.42f, none, none, 0, 0},
        {11, {0.36f, 0.2f, 0.09f}, {0.8f, 0.62f, 0.34f}, {0.08f, 0.05f, 0.03f}, 0.1f, 0.7f, none, none, 0, 0},
        {12, {0.02f, 0.03f, 0.05f}, {0.06f, 0.08f, 0.12f}, none, 0.8f, 0.26f, {0.15f, 0.85f, 1}, {0.7f, 0.2f, 1}, 4.5f, 1},
        {13, {0.015f, 0.015f, 0.025f}, {0.05f, 0.05f, 0.08f}, none, 0.85f, 0.22f, {0.95f, 0.92f, 1}, {0.55f, 0.2f, 1}, 4.6f, 0.9f},
    };
    const char* guns[] = {"r_ak47", "r_m4a1", "r_scarl", "r_groza", "r_mp5"};
    int i = 0;
    for (const Skin& skin : skins) {
        ModelPtr model = load_model(std::string("assets/guns/") + guns[i % 5] + ".glb");
        if (!model) return;
        Placed& gun = root.add(build_model(*model));
        gun.set_position({-1.05f + 1.05f * float(i % 3), 0.72f - 0.29f * float(i / 3), 0});
        gun.set_yaw(0.25f);
        for (MeshObject* part : gun.find_all<MeshObject>()) {
            auto& look = part->change();
            look.surface_materials.resize(part->mesh()->surfaces.size());
            for (size_t s = 0; s < look.surface_materials.size(); ++s) {
                const Material* own = part->mesh()->surfaces[s].material.get();
                auto paint = std::make_shared<Material>();
                paint->program = "skin_arma";
                paint->set("pattern", skin.pattern);
                paint->set("c1", skin.c1), paint->set("c2", skin.c2), paint->set("c3", skin.c3);
                paint->set("metal", skin.metal), paint->set("rough", skin.rough);
                paint->set("glow", skin.glow), paint->set("glow2", skin.glow2);
                paint->set("glow_energy", skin.energy), paint->set("flow", skin.flow);
                if (own && own->texture("albedo_tex")) paint->set("base_tex", own->texture("albedo_tex"));
                if (own && own->texture("normal_tex")) paint->set("normal_tex", own->texture("normal_tex")), paint->set("has_normal", 1);
                look.surface_materials[s] = paint;
            }
        }
        ++i;
    }
}
