#include <map>

#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "game/core/settings.h"

namespace game {
namespace {

constexpr int kSmallest = 512;  // pixels; narrower ones stay as they are

// The whole picture is not kept: light textures are for machines with little memory.
TexturePtr half_of(std::string_view path, bool srgb) {
    auto file = Files::read(path);
    if (!file) return nullptr;
    auto size = image_size(*file);
    if (!size || size->x < kSmallest) return nullptr;
    auto whole = read_image(*file);
    return whole ? make_texture(std::string(path), whole->halved(), srgb) : nullptr;
}

}  // namespace

TexturePtr GameSettings::tex(std::string_view path, bool srgb) {
    if (!v("low_textures").flag()) return load_texture(path, srgb);
    static std::map<std::pair<std::string, bool>, TexturePtr>
        halves;  // shared by all games, like the textures
    auto [it, is_new] = halves.try_emplace({std::string(path), srgb});
    if (is_new) it->second = half_of(path, srgb);
    return it->second ? it->second : load_texture(path, srgb);
}

}  // namespace game
