#include <map>

#include "engine/scene/resources.h"
#include "game/core/settings.h"

namespace game {

TexturePtr GameSettings::tex(std::string_view path, bool srgb) {
    constexpr int kSmallest = 512;  // pixels; narrower ones stay as they are
    TexturePtr whole = load_texture(path, srgb);
    if (!whole || !v("low_textures").flag() || whole->image.width < kSmallest || !whole->mipmaps)
        return whole;
    static std::map<TexturePtr, TexturePtr> halves;  // shared by all games, like the textures
    TexturePtr& half = halves[whole];
    if (!half) {
        half = std::make_shared<Texture>(*whole);
        half->image = whole->image.halved();
    }
    return half;
}

}  // namespace game
