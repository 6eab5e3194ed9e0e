#include "game/content/world_looks.h"

#include <algorithm>

#include "engine/base/cache.h"
#include "engine/tree/game.h"
#include "game/content/characters.h"
#include "game/content/real_textures.h"

namespace game {
namespace {

struct Worn {
    std::string_view material;
    Pattern pattern;
    Color color = {};  // none: the material's own
};
constexpr Worn WORLD_SURFACES[] = {{"mundo_ardosia", Pattern::SLATE},
                                   {"mundo_asfalto", Pattern::ASPHALT},
                                   {"mundo_assoalho", Pattern::FLOOR_WOOD},
                                   {"mundo_concreto", Pattern::CONCRETE},
                                   {"mundo_folhas", Pattern::FOLIAGE},
                                   {"mundo_ladrilho", Pattern::FLOOR_TILE},
                                   {"mundo_liso", Pattern::PLAIN},
                                   {"mundo_madeira", Pattern::WOOD},
                                   {"mundo_metal", Pattern::METAL},
                                   {"mundo_parede", Pattern::WALL_IN},
                                   {"mundo_pedra", Pattern::STONE},
                                   {"mundo_pintura", Pattern::PAINT},
                                   {"mundo_reboco", Pattern::PLASTER},
                                   {"mundo_tecido", Pattern::AWNING},
                                   {"mundo_telha", Pattern::ROOF},
                                   {"mundo_tijolo", Pattern::BRICK},
                                   {"Pedra", Pattern::CASTLE, {0.66f, 0.57f, 0.42f}},
                                   {"PedraClara", Pattern::CASTLE, {0.78f, 0.7f, 0.54f}},
                                   {"Ardosia", Pattern::SLATE, {0.2f, 0.25f, 0.25f}},
                                   {"Concreto", Pattern::CONCRETE, {0.42f, 0.41f, 0.4f}}};

struct Looks {
    Cache<std::tuple<uint32_t, Pattern>, MaterialPtr> by_color{Lifetime::owner};
    Cache<uint32_t, MaterialPtr> lamps{Lifetime::owner};
};

// The glass of a lamp shines at night.
MaterialPtr lamp_look(const Material& own) {
    return Game::current().state<Looks>().lamps.get(color_key(own.color("albedo_color")), [&] {
        MaterialPtr it = copy_of(own);
        it->set("emission_color", Color{1, 0.84f, 0.56f});
        it->set("emission_energy", 2.4f);
        it->set("by_night", 1);
        return it;
    });
}

}  // namespace

MaterialPtr world_look(const MaterialPtr& own) {
    if (!own || own->program != "standard" || own->texture("albedo_tex")) return own;
    if (own->name == "lampada") return lamp_look(*own);
    const auto worn = std::ranges::find(WORLD_SURFACES, own->name, &Worn::material);
    if (worn == std::end(WORLD_SURFACES)) return own;
    const Color color = worn->color == Color{} ? own->color("albedo_color") : worn->color;
    return Game::current().state<Looks>().by_color.get({color_key(color), worn->pattern}, [&] {
        auto it = std::make_shared<Material>();
        it->program = RealTextures::SURFACE_SHADER;
        it->set("base_color", color);
        it->set("pattern", int(worn->pattern));
        RealTextures::apply(*it, worn->pattern);
        it->mark_pattern = int(worn->pattern);
        it->mark_color = color;
        return it;
    });
}

}  // namespace game
