#pragma once
// A gun as a fighter carries it, and the same gun as an item on the ground.
#include <optional>
#include <string>
#include <vector>

#include "game/shared/loot_item.h"

namespace game {

struct GunSlot {
    std::string id = {};
    int ammo = 0;  // rounds in the magazine; while the gun is in hand, `ammo` of the weapon counts
    std::string optic = {};
    bool mag = false;  // an extended magazine
    std::string skin = {};
    std::optional<int> rarity = {};  // if the gun was found
    bool silencer = false;
    bool quick = false;  // a quick-reload magazine
    bool semi = false;   // the player has set it to single shots
    float pause = 0;     // [s] until its next shot; in hand, `fire_cooldown` of the weapon counts
};

LootItem as_item(const GunSlot& gun);  // without its quick-reload magazine, which is an item of its own
GunSlot as_gun(const LootItem& item);  // leaves out parts that do not fit it
void put_down(const GunSlot& gun, std::vector<LootItem>& things);  // adds all items that it becomes

}  // namespace game
