#pragma once
// What the player carries, as loot items, and what happens to an item that the player takes.
#include <string>
#include <vector>

#include "game/shared/loot_item.h"

namespace game {

class Player;

std::string pickup_sound(const LootItem& item);  // the id of the sound

namespace kit {

std::vector<LootItem> all_of(Player& me);  // guns, then the backpack slot by slot, then the backpack itself
// What the player leaves at death; a grenade that has just been thrown still flies.
std::vector<LootItem> left_by(Player& me);
bool can_take(const Player& me, const LootItem& item);
// Returns what is left of it; nothing happens when that is everything. What it replaces falls beside the player.
LootItem take(Player& me, const LootItem& item);
void drop(Player& me, LootItem item);  // out of the player's own kit, beside them

}  // namespace kit
}  // namespace game
