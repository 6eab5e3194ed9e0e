#pragma once
// What is found where, by weighted tables. Offline and on the host. All chances come from the game's fx_rng.
#include <vector>

#include "game/shared/loot_item.h"

namespace game {

class ChestBody;

class LootTables {
public:
    struct Weight {
        std::string_view id;
        int weight;
    };
    // The order of the rows matters: the same random number must give the same gun.
    static constexpr Weight WEAPON_WEIGHTS[] = {
        {"kriss", 8}, {"mark23", 8}, {"ump45", 13}, {"mp5", 12}, {"shotgun", 9}, {"benelli", 6},
        {"ak47", 15}, {"m4a1", 13},  {"scar", 8},   {"awm", 4},  {"barrett", 2}, {"magnum", 8}};
    static constexpr Weight AMMO_WEIGHTS[] = {{"leve", 34}, {"fuzil", 34}, {"sniper", 13}, {"escopeta", 19}};
    static constexpr Weight OPTIC_WEIGHTS[] = {{"1x", 34}, {"holo", 26}, {"2x", 22}, {"4x", 25}, {"8x", 13}};
    static constexpr float CHEST_UAV_CHANCE = 0.06f;  // of each gadget in a plain chest
    static constexpr float CHEST_MILITARY_CHANCE = 0.015f, SUPPLY_MILITARY_CHANCE = 0.3f;

    static LootItem random_weapon(int bonus = 0);  // `bonus`: added to its rarity
    static int random_rarity(int bonus = 0);
    static std::string random_optic(int largest_zoom = 8);
    static LootItem random_ammo();
    static LootItem random_mag();
    static LootItem random_item();  // for any free spot; at night there are also lamps and goggles
    static LootItem random_of(std::string_view kind);   // for a spot of one kind: "arma", "cura", "suporte"
    static LootItem ammo_for(std::string_view weapon);  // no item for guns whose rounds are never found

    static std::vector<LootItem> in_chest(const ChestBody& chest);
};

}  // namespace game
