#include "game/core/tables/outfits.h"

#include <vector>

#include "engine/tree/game.h"

namespace game {
namespace {

// clang-format off
constexpr OutfitDef kOutfits[] = {  // random picks hang on the order
    {.id = "selva_recruta", .name = "Recruta Selva", .base = "skins/jogador", .pattern = 1,
     .c1 = {0.17f, 0.23f, 0.12f}, .c2 = {0.33f, 0.37f, 0.2f}, .c3 = {0.24f, 0.17f, 0.1f}},
    {.id = "deserto_sentinela", .name = "Sentinela do Deserto", .base = "skins/swat", .pattern = 1,
     .c1 = {0.66f, 0.55f, 0.38f}, .c2 = {0.5f, 0.4f, 0.26f}, .c3 = {0.78f, 0.7f, 0.54f}},
    {.id = "floresta_patrulha", .name = "Patrulha da Floresta", .base = "skins/swat_guy", .pattern = 1,
     .c1 = {0.12f, 0.2f, 0.1f}, .c2 = {0.24f, 0.32f, 0.16f}, .c3 = {0.08f, 0.1f, 0.07f}},
    {.id = "artico_fantasma", .name = "Fantasma Artico", .base = "skins/gas_mask", .pattern = 1,
     .c1 = {0.86f, 0.88f, 0.9f}, .c2 = {0.62f, 0.66f, 0.7f}, .c3 = {0.4f, 0.43f, 0.47f}},
    {.id = "urbano_operador", .name = "Operador Urbano", .base = "skins/swat_guy", .pattern = 3,
     .c1 = {0.3f, 0.31f, 0.33f}, .c2 = {0.5f, 0.51f, 0.53f}, .c3 = {0.14f, 0.14f, 0.15f}},
    {.id = "noturno", .name = "Noturno", .base = "skins/swat", .pattern = 0, .c1 = {0.06f, 0.065f, 0.07f},
     .c2 = {0.06f, 0.065f, 0.07f}, .c3 = {0.06f, 0.065f, 0.07f}},
    {.id = "areia_digital", .name = "Areia Digital", .base = "skins/swat_guy", .pattern = 3,
     .c1 = {0.7f, 0.6f, 0.42f}, .c2 = {0.55f, 0.45f, 0.3f}, .c3 = {0.4f, 0.32f, 0.2f}},
    {.id = "cacador_mato", .name = "Cacador do Mato", .base = "skins/jogador", .pattern = 2,
     .c1 = {0.3f, 0.27f, 0.18f}, .c2 = {0.08f, 0.07f, 0.05f}, .c3 = {0.08f, 0.07f, 0.05f}},
    {.id = "marinha", .name = "Marinha", .base = "skins/swat", .pattern = 1, .c1 = {0.1f, 0.16f, 0.3f},
     .c2 = {0.18f, 0.27f, 0.45f}, .c3 = {0.06f, 0.08f, 0.14f}},
    {.id = "carbono", .name = "Carbono", .base = "skins/jogador", .pattern = 3,
     .c1 = {0.04f, 0.04f, 0.045f}, .c2 = {0.14f, 0.14f, 0.16f}, .c3 = {0.09f, 0.09f, 0.1f}, .metal = 0.3f},
    {.id = "pantano", .name = "Pantano", .base = "skins/gas_mask", .pattern = 1,
     .c1 = {0.2f, 0.22f, 0.14f}, .c2 = {0.3f, 0.27f, 0.18f}, .c3 = {0.12f, 0.12f, 0.1f}},
    {.id = "coiote", .name = "Coiote", .base = "skins/swat", .pattern = 0, .c1 = {0.42f, 0.34f, 0.24f},
     .c2 = {0.42f, 0.34f, 0.24f}, .c3 = {0.42f, 0.34f, 0.24f}},
    {.id = "vermelho_sangue", .name = "Vermelho Sangue", .base = "skins/gas_mask", .pattern = 0,
     .c1 = {0.26f, 0.05f, 0.05f}, .c2 = {0.26f, 0.05f, 0.05f}, .c3 = {0.26f, 0.05f, 0.05f}},
    {.id = "mata_noturna", .name = "Mata Noturna", .base = "skins/jogador", .pattern = 1,
     .c1 = {0.08f, 0.1f, 0.07f}, .c2 = {0.18f, 0.2f, 0.14f}, .c3 = {0.24f, 0.24f, 0.22f}},
    {.id = "cromo", .name = "Cromo", .base = "skins/gas_mask", .pattern = 0, .c1 = {0.85f, 0.86f, 0.88f},
     .c2 = {0.85f, 0.86f, 0.88f}, .c3 = {0.85f, 0.86f, 0.88f}, .metal = 0.9f},
    {.id = "neon", .name = "Neon", .base = "skins/swat_guy", .pattern = 4, .c1 = {0.04f, 0.045f, 0.06f},
     .c2 = {0.3f, 0.9f, 1.0f}, .c3 = {0.3f, 0.9f, 1.0f}, .glow = {0.3f, 0.9f, 1.0f}, .glow_energy = 3.0f},
    {.id = "ouro", .name = "Ouro", .base = "skins/swat_guy", .pattern = 0, .c1 = {1.0f, 0.75f, 0.25f},
     .c2 = {1.0f, 0.75f, 0.25f}, .c3 = {1.0f, 0.75f, 0.25f}, .metal = 0.9f},
    {.id = "brasa", .name = "Brasa", .base = "skins/swat", .pattern = 4, .c1 = {0.07f, 0.065f, 0.06f},
     .c2 = {1.0f, 0.42f, 0.08f}, .c3 = {1.0f, 0.42f, 0.08f}, .glow = {1.0f, 0.38f, 0.05f},
     .glow_energy = 3.0f},
    {.id = "lenda_brasa", .name = "Lenda da Brasa", .base = "skins/jogador", .pattern = 4,
     .c1 = {0.12f, 0.09f, 0.05f}, .c2 = {1.0f, 0.6f, 0.15f}, .c3 = {1.0f, 0.6f, 0.15f}, .metal = 0.5f,
     .glow = {1.0f, 0.5f, 0.1f}, .glow_energy = 4.5f},
    {.id = "veias_cinza", .name = "Veias de Cinza", .base = "skins/swat", .pattern = 4,
     .c1 = {0.1f, 0.1f, 0.1f}, .c2 = {0.8f, 0.8f, 0.78f}, .c3 = {0.8f, 0.8f, 0.78f},
     .glow = {0.85f, 0.85f, 0.8f}, .glow_energy = 2.0f, .rank = true, .react = true},
    {.id = "veias_brasa", .name = "Veias de Brasa", .base = "skins/gas_mask", .pattern = 4,
     .c1 = {0.05f, 0.045f, 0.04f}, .c2 = {1.0f, 0.42f, 0.08f}, .c3 = {1.0f, 0.42f, 0.08f},
     .glow = {1.0f, 0.36f, 0.05f}, .glow_energy = 4.5f, .rank = true, .react = true, .ash = true},
    {.id = "general", .name = "General", .base = "skins/swat_guy", .pattern = 4,
     .c1 = {0.9f, 0.72f, 0.35f}, .c2 = {1.0f, 0.55f, 0.15f}, .c3 = {1.0f, 0.55f, 0.15f}, .metal = 0.8f,
     .glow = {1.0f, 0.5f, 0.1f}, .glow_energy = 5.0f, .rank = true, .react = true, .ash = true},
};
// clang-format on

}  // namespace

const Catalogue<OutfitDef> OUTFITS{kOutfits};

std::string_view Outfits::display_name(std::string_view id) {
    const OutfitDef* outfit = OUTFITS.find(id);
    return outfit ? outfit->name : std::string_view();
}

std::string_view Outfits::base_of(std::string_view id) {
    const OutfitDef* outfit = OUTFITS.find(id);
    return outfit ? outfit->base : std::string_view();
}

std::string Outfits::pick_for_bot(std::string_view skin) {
    Rng& rng = Game::current().fx_rng;
    if (rng.real() > 0.35) return {};
    std::vector<std::string_view> all, own;
    for (const OutfitDef& outfit : OUTFITS) {
        if (outfit.rank) continue;
        all.push_back(outfit.id);
        if (outfit.base == skin) own.push_back(outfit.id);
    }
    const auto& from = !own.empty() && rng.real() < 0.5 ? own : all;
    return std::string(from[size_t(rng.whole(0, int(from.size()) - 1))]);
}

float Outfits::react_energy(std::string_view id, int streak) {
    const OutfitDef* outfit = OUTFITS.find(id);
    return outfit ? outfit->glow_energy * lerp(0.15f, 1.0f, clamp01(float(streak) / 5)) : 0;
}

void Outfits::apply(Material& tint, std::string_view id) {
    const OutfitDef* outfit = OUTFITS.find(id);
    if (!outfit) return;
    tint.set("outfit_on", 1);
    tint.set("pattern", outfit->pattern);
    tint.set("c1", outfit->c1);
    tint.set("c2", outfit->c2);
    tint.set("c3", outfit->c3);
    tint.set("metal", outfit->metal);
    tint.set("glow_color", outfit->glow);
    tint.set("glow_energy", outfit->glow_energy);
}

}  // namespace game
