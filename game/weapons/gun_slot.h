#pragma once
// A gun as a fighter carries it, and as the thing that it is on the ground.
#include <optional>
#include <string>
#include <vector>

#include "game/shared/loot_item.h"

namespace game {

struct GunSlot {
    std::string id = {};
    int ammo = 0;  // while it is in hand, the weapon's own `ammo` counts
    std::string optic = {};
    bool mag = false;  // an extended magazine
    std::string skin = {};
    std::optional<int> rarity = {};  // of what was found
    bool silencer = false;
    bool quick = false;  // a quick-reload magazine
    bool semi = false;   // single shots chosen
};

LootItem as_item(const GunSlot& gun);  // without its quick-reload magazine, which lies by itself
GunSlot as_gun(const LootItem& item);  // with what fits it
void put_down(const GunSlot& gun, std::vector<LootItem>& things);  // all that it comes to

}  // namespace game
