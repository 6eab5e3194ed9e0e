#include "game/core/inventory.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

// clang-format off
constexpr ItemInfo kItems[] = {
    {"ammo_leve", "Municao leve", "LEVE", 60, 220, {0.7f, 0.45f, 0.22f}},
    {"ammo_fuzil", "Municao de fuzil", "FUZIL", 60, 220, {0.25f, 0.55f, 1.0f}},
    {"ammo_sniper", "Municao de sniper", "SNIPER", 20, 50, {0.3f, 0.9f, 0.3f}},
    {"ammo_foguete", "Foguetes RPG", "FOGUETE", 4, 0, {0.75f, 0.8f, 0.45f}},
    {"ammo_escopeta", "Cartuchos", "CARTUCHO", 16, 220, {0.95f, 0.2f, 0.15f}},
    {"bandage", "Pilulas", "PILULAS", 10, 10, {1.0f, 0.45f, 0.45f}},
    {"plate", "Placa de colete", "PLACA", 5, 5, {0.35f, 0.68f, 1.0f}},
    {"mag_rapido", "Carregador rapido", "RAPIDO", 1, 1, {0.5f, 0.9f, 1.0f}},
    {"optic_1x", "Red Dot", "RED DOT", 1, 0, {0.45f, 0.95f, 0.9f}},
    {"optic_holo", "Mira Holografica", "HOLOGRAFICA", 1, 0, {0.45f, 0.95f, 0.9f}},
    {"optic_2x", "Mira 2x", "MIRA 2X", 1, 0, {0.45f, 0.95f, 0.9f}},
    {"optic_4x", "Mira 4x", "MIRA 4X", 1, 0, {0.45f, 0.95f, 0.9f}},
    {"optic_8x", "Mira 8x", "MIRA 8X", 1, 0, {0.45f, 0.95f, 0.9f}},
    {"medkit", "Kit medico (cura tudo)", "KIT MEDICO", 2, 2, {1.0f, 0.3f, 0.55f}},
    {"vant", "VANT (radar)", "VANT", 1, 1, {1.0f, 0.25f, 0.25f}},
    {"lanterna", "Lanterna", "LANTERNA", 1, 1, {1.0f, 0.92f, 0.55f}},
    {"visao_noturna", "Visao noturna", "VISAO NOT.", 1, 1, {0.35f, 1.0f, 0.4f}},
    {"seringa", "Seringa (levanta ao morrer)", "SERINGA", 1, 1, {0.4f, 0.95f, 0.75f}},
    {"mag_leve", "Carregador leve (pistola/SMG)", "CARREG. LEVE", 1, 0, {0.95f, 0.75f, 0.35f}},
    {"mag_fuzil", "Carregador de fuzil", "CARREG. FUZIL", 1, 0, {0.45f, 0.85f, 0.5f}},
    {"mag_sniper", "Carregador de sniper", "CARREG. SNIPER", 1, 0, {0.55f, 0.6f, 1.0f}},
};
// clang-format on

// Grenades stand after the plates.
const std::vector<ItemInfo>& all_items() {
    static const std::vector<ItemInfo> all = [] {
        std::vector<ItemInfo> items;
        for (const ItemInfo& it : kItems) {
            items.push_back(it);
            if (it.id != "plate") continue;
            for (const GrenadeKind& kind : WeaponData::GRENADES)
                items.push_back({kind.id, kind.name, kind.short_name, kind.max, kind.max, kind.color});
        }
        return items;
    }();
    return all;
}

constexpr BackpackKind kBackpacks[] = {{"mochila", 5}, {"mochila_militar", 10}};

}  // namespace

const Catalogue<ItemInfo> Inventory::ITEMS{all_items()};
const Catalogue<BackpackKind> Inventory::BACKPACKS{kBackpacks};

}  // namespace game
