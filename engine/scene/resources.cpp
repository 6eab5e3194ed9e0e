#include "engine/scene/resources.h"

#include <fmt/format.h>

#include <map>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/scene/scene.h"

namespace engine {

namespace {

template <class T>
using Shelf = std::map<std::string, std::shared_ptr<T>, std::less<>>;
Shelf<Texture> textures;
Shelf<Model> models;
Shelf<Aabb> boxes;
Shelf<Sound> sounds;

constexpr const char* kAbsent = "no such file";

// Loads at the first request; what cannot be had is reported once and stays null.
template <class T, class Load>
std::shared_ptr<T> from_shelf(Shelf<T>& shelf, std::string_view path, std::string_view key, Load load) {
    if (auto found = shelf.find(key); found != shelf.end()) return found->second;
    Result<T> it = load();
    bool expected = std::is_same_v<T, Sound> && !it && it.why() == kAbsent;  // a missing recording is silence
    if (!it && !expected) complain("Missing or damaged: {} ({})", path, it.why());
    return shelf.emplace(key, it ? std::make_shared<T>(std::move(*it)) : nullptr).first->second;
}

auto files_beside(std::string_view path) {
    std::string folder(path.substr(0, path.find_last_of('/') + 1));
    return [folder](std::string_view name) { return Files::read(folder + std::string(name)); };
}

constexpr size_t kWorthSimplifying = 600;  // triangles

void prepare_to_draw(Model& model) {
    for (ModelNode& node : model.nodes) {
        if (!node.mesh) continue;
        for (Surface& surface : node.mesh->surfaces)
            if (surface.triangles() > kWorthSimplifying && surface.levels.empty()) make_levels(surface);
    }
}

}  // namespace

TexturePtr load_texture(std::string_view path, bool srgb) {
    return from_shelf(textures, path, fmt::format("{}{}", path, srgb ? "" : " as numbers"),
                      [&]() -> Result<Texture> {
                          auto file = Files::read(path);
                          if (!file) return Error{file.why()};
                          auto image = read_image(*file);
                          if (!image) return Error{image.why()};
                          Texture texture;
                          texture.name = path;
                          texture.image = std::move(*image);
                          texture.srgb = srgb;
                          return texture;
                      });
}

ModelPtr load_model(std::string_view path) {
    return from_shelf(models, path, path, [&]() -> Result<Model> {
        auto file = Files::read(path);
        if (!file) return Error{file.why()};
        GltfOptions options;
        options.pictures = Scene::has_display();
        options.beside = files_beside(path);
        auto model = read_gltf(*file, std::string(path), options);
        if (model && Scene::has_display()) prepare_to_draw(*model);
        return model;
    });
}

Aabb model_bounds(std::string_view path) {
    std::shared_ptr<Aabb> box = from_shelf(boxes, path, path, [&]() -> Result<Aabb> {
        auto file = Files::read(path);
        if (!file) return Error{file.why()};
        GltfOptions options;
        options.beside = files_beside(path);
        return gltf_bounds(*file, options);
    });
    return box ? *box : Aabb{};
}

SoundPtr load_sound(std::string_view path) {
    return from_shelf(sounds, path, path, [&]() -> Result<Sound> {
        for (const char* ending : {".wav", ".mp3", ".ogg"}) {
            std::string name = std::string(path) + ending;
            if (!Files::exists(name)) continue;
            auto file = Files::read(name);
            if (!file) return Error{file.why()};
            auto sound = read_sound(*file);
            if (sound) sound->name = path;
            return sound;
        }
        return Error{kAbsent};
    });
}

void forget_resources() {
    textures.clear();
    models.clear();
    boxes.clear();
    sounds.clear();
}

std::unique_ptr<Placed> build_model(const Model& model) {
    auto root = make<Placed>();
    root->name = model.name;
    std::vector<Placed*> made;
    for (const ModelNode& node : model.nodes) {
        std::unique_ptr<Placed> it;
        if (node.is_skeleton)
            it = make<Skeleton>(model.skeletons[size_t(node.skeleton)]);
        else if (node.mesh)
            it = make<MeshObject>(node.mesh);
        else
            it = make<Placed>();
        it->name = node.name;
        it->set_local(node.local);
        Object* above = node.parent < 0 ? root.get() : made[size_t(node.parent)];
        if (node.bone >= 0)
            if (auto* skeleton = dynamic_cast<Skeleton*>(above))
                above = &above->add<BoneMount>(skeleton->data().bones[size_t(node.bone)].name);
        made.push_back(&above->add(std::move(it)));
    }
    for (size_t i = 0; i < made.size(); ++i) {
        const ModelNode& node = model.nodes[i];
        if (!node.skin || node.skeleton < 0) continue;
        for (size_t k = 0; k < made.size(); ++k)
            if (model.nodes[k].is_skeleton && model.nodes[k].skeleton == node.skeleton)
                static_cast<MeshObject*>(made[i])->set_skin(static_cast<Skeleton*>(made[k]), node.skin);
    }
    if (!model.clips.empty()) root->add<ClipPlayer>().clips = model.clips;
    return root;
}

void copy_below(const Object& from, Object& to) {
    for (const Object* child : from.children()) {
        auto* placed = dynamic_cast<const Placed*>(child);
        if (!placed) continue;
        std::unique_ptr<Placed> copy;
        if (auto* mesh = dynamic_cast<const MeshObject*>(placed)) {
            auto it = make<MeshObject>(mesh->mesh());
            it->change() = mesh->look();
            copy = std::move(it);
        } else {
            copy = make<Placed>();
        }
        copy->name = placed->name;
        copy->set_local(placed->local());
        copy->set_visible(placed->visible());
        for (int group = 0; group < int(Group::count); ++group)
            if (placed->is_in(Group(group))) copy->join(Group(group));
        copy_below(*placed, to.add(std::move(copy)));
    }
}

}  // namespace engine
