#include "engine/scene/resources.h"

#include <algorithm>
#include <atomic>

#include "engine/base/cache.h"
#include "engine/base/log.h"
#include "engine/data/card_only.h"
#include "engine/data/gltf_outline.h"
#include "engine/data/gltf_packed.h"
#include "engine/data/shadow_levels.h"
#include "engine/files/beginning.h"
#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"

namespace engine {

namespace {

struct TextureKey {
    std::string path;
    bool light = false, srgb = true;
    auto operator<=>(const TextureKey&) const = default;
};
Cache<std::string, Result<IVec2>> sizes{Lifetime::run};  // of pictures
Cache<TextureKey, TexturePtr> textures{Lifetime::run};
Cache<std::string, ModelPtr> models{Lifetime::run};
Cache<std::string, Aabb> boxes{Lifetime::run};
Cache<std::string, SoundPtr> sounds{Lifetime::run};

// Nothing for what cannot be had, which is reported.
template <class T>
std::shared_ptr<T> shared(Result<T> it, std::string_view path) {
    Window::keep_alive();
    if (it) return std::make_shared<T>(std::move(*it));
    complain("Missing or damaged: {} ({})", path, it.why());
    return nullptr;
}

constexpr int kLightFrom = 512;  // pixels
std::atomic<bool> spared = false;

Result<IVec2> size_of(const std::string& path) {
    if (spared && Files::exists(path)) return IVec2(1);
    auto file = Files::read(path);
    if (!file) return Error{file.why()};
    return image_size(*file);
}

Result<Image> picture_of(const std::string& path, bool light) {
    auto file = Files::read(path);
    if (!file) return Error{file.why()};
    auto image = read_image(*file);
    return image && light && image->width >= kLightFrom ? image->halved() : image;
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
            if (surface.triangles() > kWorthSimplifying && surface.levels.empty()) make_all_levels(surface);
    }
}

Result<Model> read_packed(const std::string& path) {
    auto file = Files::read(path);
    if (!file) return Error{file.why()};
    GltfOptions options;
    options.pictures = Graphics::has_display();
    options.beside = files_beside(path);
    if (!options.pictures) return read_gltf(*file, path, options);
    return read_gltf_packed(*file, path, options, [path] { return Files::read(path); });
}

Result<Model> read_model(const std::string& path) {
    Result<Model> model = read_packed(path);
    if (model && Graphics::has_display()) prepare_to_draw(*model);
    return model;
}

Result<Aabb> read_bounds(const std::string& path) {
    if (const auto head = read_beginning(path, kGltfHead))
        if (const size_t end = gltf_text_end(*head); end > 0)
            if (const auto text = read_beginning(path, end))
                if (const std::optional<Aabb> box = gltf_outline(*text)) return *box;
    auto file = Files::read(path);
    if (!file) return Error{file.why()};
    GltfOptions options;
    options.beside = files_beside(path);
    return gltf_bounds(*file, options);
}

constexpr const char* kSoundEndings[] = {".wav", ".mp3", ".ogg"};

SoundPtr sound_of(const std::string& path) {
    for (const char* ending : kSoundEndings) {
        if (!Files::exists(path + ending)) continue;
        auto file = Files::read(path + ending);
        if (!file) return shared<Sound>(Error{file.why()}, path);
        auto sound = read_sound(*file);
        if (sound) sound->name = path;
        return shared(std::move(sound), path);
    }
    return nullptr;  // a missing recording is silence
}

enum class Kind { model, sound, picture };
Kind kind_of(std::string_view path) {
    if (path.ends_with(".glb") || path.ends_with(".gltf")) return Kind::model;
    return std::ranges::any_of(kSoundEndings, [&](const char* end) { return path.ends_with(end); })
               ? Kind::sound
               : Kind::picture;
}
std::string without_ending(std::string_view path) { return std::string(path.substr(0, path.rfind('.'))); }

}  // namespace

void spare_pictures() { spared = true; }

TexturePtr load_texture(std::string_view path, bool srgb, bool light) {
    TextureKey key{std::string(path), light, srgb};
    return textures.get(key, [&]() -> TexturePtr {
        const auto size = shared(sizes.get(key.path, [&] { return size_of(key.path); }), path);
        if (!size) return nullptr;
        const bool halved = light && size->x >= kLightFrom;
        TexturePtr texture = texture_of_file([path = key.path, light] { return picture_of(path, light); });
        texture->name = key.path;
        texture->image.width = halved ? size->x / 2 : size->x;
        texture->image.height = halved ? std::max(size->y / 2, 1) : size->y;
        if (spared) texture->image = Image(1, 1);
        texture->srgb = srgb;
        texture->may_lose = srgb || path.ends_with(".jpg");  // PNG masks hold distances
        return texture;
    });
}

ModelPtr load_model(std::string_view path) {
    std::string name(path);
    return models.copy(name, [&] { return shared(read_model(name), name); });
}

Aabb model_bounds(std::string_view path) {
    std::string name(path);
    return boxes.get(name, [&] {
        auto box = shared(read_bounds(name), name);
        return box ? *box : Aabb{};
    });
}

SoundPtr load_sound(std::string_view path) {
    std::string name(path);
    return sounds.get(name, [&] { return sound_of(name); });
}

bool request(std::string_view path) {
    if (!Files::exists(path)) return false;
    if (ready(path)) return true;
    std::string name(path);
    switch (kind_of(path)) {
        case Kind::model: models.make_ahead(name, [name] { return shared(read_model(name), name); }); break;
        case Kind::sound:
            name = without_ending(path);
            sounds.make_ahead(name, [name] { return sound_of(name); });
            break;
        case Kind::picture: sizes.make_ahead(name, [name] { return size_of(name); });
    }
    return true;
}

bool ready(std::string_view path) {
    std::string name(path);
    switch (kind_of(path)) {
        case Kind::model: return models.ready(name);
        case Kind::sound: return sounds.ready(without_ending(path));
        default: return sizes.ready(name);
    }
}

void forget_resources() { AnyCache::clear_all(); }

std::unique_ptr<Placed> build_model(const Model& model) {
    std::vector<Placed*> made;
    return build_model(model, made);
}

std::unique_ptr<Placed> build_model(const Model& model, std::vector<Placed*>& made) {
    auto root = make<Placed>();
    root->name = model.name;
    made.clear();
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
