/*
 * Loads textures by path, reading low_textures anew at each request.
 */
#include "engine/scene/resources.h"
#include "game/core/settings.h"

namespace game {

TexturePtr GameSettings::tex(std::string_view path, bool srgb) {
    return load_texture(path, srgb, v("low_textures").flag());
}

}  // namespace game
