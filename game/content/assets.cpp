#include "game/content/assets.h"

#include <optional>
#include <tuple>

#include "engine/base/cache.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/content/characters.h"
#include "game/content/real_textures.h"
#include "game/core/settings.h"

namespace game {
namespace {

struct Height {
    std::string_view name;
    float metres;
};
constexpr Height kHeights[] = {
    {"arvore_cipreste", 9.5f}, {"arvore_pinheiro", 8.0f}, {"arvore_oliveira", 5.0f},
    {"arvore_carvalho", 7.0f}, {"arbusto", 1.6f},         {"fardo_feno", 1.7f},
    {"fonte", 2.6f},           {"broken_car", 1.95f},
};
constexpr float kSmallest = 0.001f;  // [m] nothing is measured by less

struct Sized {  // a model as the world takes it
    ModelPtr model;
    float scale = 1;
};
struct Shelves {  // of the game, whatever it plays
    Cache<std::string, bool> custom{Lifetime::owner};
    Cache<std::string, ModelPtr> models{Lifetime::owner};
    Cache<std::string, Sized> sized{Lifetime::owner};
    Cache<std::tuple<uint32_t, Pattern>, MaterialPtr> materials{Lifetime::owner};
    std::optional<bool> light_textures;  // that the materials have
};
Shelves& shelves() { return Game::current().state<Shelves>(); }

std::string file_of(std::string_view folder, std::string_view name) {
    return std::string(folder) + std::string(name) + ".glb";
}

float largest(const Aabb& box) {
    Vec3 size = box.empty() ? Vec3(0) : box.size();
    return std::max({size.x, size.y, size.z});
}

float scale_of(std::string_view name, const Model& model) {
    for (const Height& row : kHeights)
        if (row.name == name) return row.metres / std::max(model.bounds().size().y, kSmallest);
    // Whatever takes a plain model's place takes its size too.
    std::string plain = file_of(Assets::DIR, name);
    if (!Files::exists(plain)) return 1;
    ModelPtr before = load_model(plain);
    float wanted = before ? largest(before->bounds()) : 0, own = largest(model.bounds());
    return wanted > kSmallest && own > kSmallest ? wanted / own : 1;
}

Pattern pattern_of(std::string_view material_name) {
    std::string name = to_lower(material_name);
    auto has = [&](const char* word) { return name.find(word) != std::string::npos; };
    if (has("wood")) return Pattern::WOOD;
    return has("grey") || has("black") || has("metal") ? Pattern::PAINT : Pattern::PLAIN;
}

// Adds the boxes of an object's mesh and of all below it; `at` is where its parent stands.
void add_meshes(const Object& object, Transform at, Aabb& box) {
    if (auto* placed = dynamic_cast<const Placed*>(&object)) at = at * placed->local();
    if (auto* mesh = dynamic_cast<const MeshObject*>(&object); mesh && mesh->mesh())
        box.add(mesh->mesh()->bounds.moved_by(at));
    for (const Object* child : object.children()) add_meshes(*child, at, box);
}

void upgrade(Material& material) {
    auto keep = [&](const char* param, float value, float low, float high) {
        if (float inside = std::clamp(value, low, high); inside != value) material.set(param, inside);
    };
    Color color = material.color("albedo_color");
    Color inside{std::clamp(color.r, 0.04f, 0.92f), std::clamp(color.g, 0.04f, 0.92f),
                 std::clamp(color.b, 0.04f, 0.92f), color.a};
    if (inside != color) material.set("albedo_color", inside);
    if (!material.texture("roughness_tex")) keep("roughness", material.real("roughness", 1), 0.15f, 0.85f);
    if (material.texture("normal_tex")) keep("normal_scale", material.real("normal_scale", 1), 0.8f, 1.4f);
}

}  // namespace

uint32_t color_key(Color c) {
    auto byte = [](float v) { return uint32_t(round_i(clamp01(v) * 255)); };
    return byte(c.r) << 24 | byte(c.g) << 16 | byte(c.b) << 8 | byte(c.a);
}

bool Assets::is_custom(std::string_view name) {
    return shelves().custom.get(std::string(name), [&] { return Files::exists(file_of(CUSTOM_DIR, name)); });
}

std::string Assets::file(std::string_view name) {
    for (std::string_view folder : {CUSTOM_DIR, GUNS_DIR, DIR})
        if (std::string file = file_of(folder, name); Files::exists(file)) return file;
    return {};
}

ModelPtr Assets::scene(std::string_view name) {
    return shelves().models.get(std::string(name), [&]() -> ModelPtr {
        const std::string path = file(name);
        return path.empty() ? nullptr : load_model(path);
    });
}

std::unique_ptr<Placed> Assets::instance(std::string_view name) {
    if (is_real(name)) return real_instance(name);
    if (!is_custom(name) && !name.starts_with("r_")) {
        ModelPtr model = scene(name);
        if (model) pbr_upgrade(*model);
        auto plain = model ? build_model(*model) : make<Placed>();
        plain->name = name;
        stylize(*plain);
        return plain;
    }
    const Sized& sized = shelves().sized.get(std::string(name), [&] {
        Sized it{scene(name)};
        if (!it.model) return it;
        pbr_upgrade(*it.model);
        bool character = name.starts_with("skins/");
        if (character) it.model = with_one_body(it.model);
        it.scale = character ? character_scale(*it.model) : scale_of(name, *it.model);
        return it;
    });
    auto holder = make<Placed>();
    holder->name = name;
    if (sized.model) holder->add(build_model(*sized.model)).set_scale(sized.scale);
    return holder;
}

void Assets::stylize(Placed& model) {
    for (MeshObject* part : model.find_all<MeshObject>()) {
        if (!part->mesh()) continue;
        const std::vector<Surface>& surfaces = part->mesh()->surfaces;
        auto& painted = part->change().surface_materials;
        painted.resize(surfaces.size());
        for (size_t i = 0; i < surfaces.size(); ++i) {
            const Material* own = surfaces[i].material.get();
            if (own && own->texture("albedo_tex")) continue;  // it has its own picture
            bool plain = own && own->program == "standard";
            painted[i] = material(plain ? own->color("albedo_color") : Color{0.7f, 0.7f, 0.7f},
                                  pattern_of(own ? own->name : std::string()));
        }
    }
}

MaterialPtr Assets::material(Color color, Pattern pattern) {
    return shelves().materials.get({color_key(color), pattern}, [&] {
        auto it = std::make_shared<Material>();
        it->program = SURFACE_SHADER;
        it->set("base_color", color);
        it->set("pattern", int(pattern));
        it->set("object_space", 1);  // most of what wears it moves
        RealTextures::apply(*it, pattern, 1);
        return it;
    });
}

bool Assets::renew_textures() {
    const bool light = GameSettings::v("low_textures").flag();
    if (std::exchange(shelves().light_textures, light).value_or(light) == light) return false;
    shelves().materials.clear();
    RealTextures::forget_sets();
    return true;
}

void Assets::pbr_upgrade(const Model& model) {
    for (const ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        for (const Surface& surface : node.mesh->surfaces)
            if (surface.material && surface.material->program == "standard") upgrade(*surface.material);
    }
}

Aabb Assets::bounds(const Placed& model) {
    Aabb box;
    for (const Object* child : model.children()) add_meshes(*child, model.local(), box);
    return box.empty() ? Aabb{Vec3(0), Vec3(0)} : box;
}

Aabb Assets::bounds_in(const Placed& node, const Object& above) {
    Transform at = &node == &above ? node.local().inverse() : Transform();
    for (const Object* o = node.parent(); &node != &above && o && o != &above; o = o->parent())
        if (auto* placed = dynamic_cast<const Placed*>(o)) at = placed->local() * at;
    Aabb box;
    add_meshes(node, at, box);
    return box.empty() ? Aabb{Vec3(0), Vec3(0)} : box;
}

}  // namespace game
